#pragma once

#include <string_view>
#include <vector>

namespace pack {

constexpr int kSampleRate = 44100;

struct Note {
  float pitch = 440;      // Hz
  float glides_to = 440;  // for those that can: air, paper, pipe
  float seconds = 1;      // held; what rings on is added
  float volume = 1;
  unsigned number = 0;  // in the score: makes equal notes sound a little different
};

using Samples = std::vector<float>;
using Instrument = Samples (*)(const Note&);

/// The orchestra of a paper theatre; null for an unknown name:
///   lute harp bass   plucked strings, warm, soft and low
///   wood block drum  wooden bars, a clapped block, a small frame drum
///   bell             soft and long
///   pipe             a breathed whistle
///   voice            a puppet that mumbles, one syllable a note
///   paper air        rustling card, and the draught of something passing; the pitch is their brightness
Instrument FindInstrument(std::string_view name);

}  // namespace pack
