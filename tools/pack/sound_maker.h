#pragma once

#include <cstddef>
#include <stdexcept>
#include <string>

namespace pack {

/// Counts up whenever the same score would give other bytes: kept results are then made anew.
constexpr int kSoundVersion = 3;

struct ScoreFault : std::runtime_error {
  ScoreFault(std::size_t line, const std::string& what) : std::runtime_error(what), line(line) {}
  std::size_t line;
};

/// Plays a score and returns it as an Ogg Vorbis file. Throws ScoreFault when it cannot be read. A score has
/// settings and one line for each voice, '#' begins a comment:
///
///   tempo 108          beats a minute; 60 unless told, so that a beat is a second
///   length 48 loop     in beats; the end of a loop rings on into its beginning. Without: until all is still
///   room 0.3           echo
///   level 0.7          loudest moment, of 1
///
///   lute at=6 step=0.5 volume=0.6 pan=-0.3 : C4 E4+G4 . A4 - - | (C5 B4)x4 F4>F5
///     : D4 F4 A4                                and so on, from where the voice has got to
///
/// Every word of a voice is one step long: a note, a chord, '.' a rest, '-' holds the last one on. '>'
/// glides, '!' behind a note stresses it, '|' only divides. Voices begin at a beat; `at` moves them.
std::string MakeSound(const std::string& score);

}  // namespace pack
