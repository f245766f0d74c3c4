/*
 * Turns the text of a score into the bytes of an Ogg Vorbis file. Reading comes first: each line
 * either changes a setting or adds notes, placed in beats, to one flat list, while the latest
 * voice is kept so that a following line can go on with it. Only then is anything played, so a
 * setting holds for the whole score wherever it stands. Playing calls the instrument of each note,
 * mixes the results into two channels, adds the echo and sets the loudness last.
 */
#include "sound_maker.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <iterator>
#include <sstream>
#include <stdexcept>

#include "instruments.h"
#include "ogg_writer.h"

namespace pack {
namespace {

// Bounds the sound in both cases: a longer length in beats is cut to it, and a score without a
// length grows no further.
constexpr float kLongest = 120;  // seconds

struct Stereo {
  Samples left, right;
  explicit Stereo(size_t count) : left(count), right(count) {}
};

// The whole word has to be a number: "3x" and an empty text both throw, which is how a missing
// value is noticed.
float Number(std::string_view text) {
  float number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size())
    throw std::runtime_error(fmt::format("\"{}\" is no number", text));
  return number;
}

/// "C4", "F#3", "Bb5".
float Pitch(std::string_view name) {
  // Semitones above the C of the same octave. A and B come out highest because octaves are counted
  // from C.
  constexpr std::array<int, 7> kTones = {9, 11, 0, 2, 4, 5, 7};  // A to G
  size_t at = 1;
  if (name.size() < 2 || name[0] < 'A' || name[0] > 'G')
    throw std::runtime_error(fmt::format("no note {}", name));
  int tone = kTones[static_cast<size_t>(name[0] - 'A')];
  // The tone may leave 0 to 11 here: Cb4 becomes -1, which the formula below turns into the pitch
  // of B3.
  if (name[at] == '#') ++tone, ++at;
  if (name[at] == 'b') --tone, ++at;
  const float octave = Number(name.substr(at));
  // In Hz, from A4 as 440. C5 has tone 0 and octave 5, so the exponent is (0 - 9 + 12) / 12 = 0.25
  // and the result about 523.
  return 440 * std::exp2((static_cast<float>(tone - 9) + 12 * (octave - 4)) / 12);
}

std::vector<std::string> Words(const std::string& text) {
  std::istringstream stream(text);
  return {std::istream_iterator<std::string>(stream), {}};
}

/// "(C5 B4)x4" written out.
std::vector<std::string> Unfold(const std::vector<std::string>& words) {
  std::vector<std::string> all;
  // Where the open group begins in `all`, or npos while none is open. There is one such place, so
  // groups do not nest.
  size_t open = std::string::npos;
  for (std::string word : words) {
    if (word.starts_with('(')) {
      open = all.size();
      word.erase(0, 1);
    }
    const size_t close = word.find(")x");
    if (close == std::string::npos) {
      all.push_back(word);
      continue;
    }
    if (open == std::string::npos) throw std::runtime_error("a ) without a (");
    const int times = static_cast<int>(Number(std::string_view(word).substr(close + 2)));
    all.push_back(word.substr(0, close));
    // A copy, since a vector cannot insert a range of itself. For "(C5 B4)x4" it holds C5 and B4,
    // which already stand there once, so three more rounds make eight words.
    const std::vector<std::string> group(all.begin() + static_cast<ptrdiff_t>(open), all.end());
    for (int i = 1; i < times; ++i) all.insert(all.end(), group.begin(), group.end());
    open = std::string::npos;
  }
  return all;
}

class Score {
 public:
  explicit Score(const std::string& text) {
    std::istringstream lines(text);
    std::string line;
    for (std::size_t number = 1; std::getline(lines, line); ++number) {
      try {
        // A comment needs the blank before its '#', otherwise the sharp in "F#3" would cut the
        // line.
        ReadLine(line.substr(0, line.find(" #")));
      } catch (const std::exception& fault) {
        throw ScoreFault(number, fault.what());
      }
    }
    if (notes_.empty()) throw ScoreFault(1, "nothing plays");
  }

  Stereo Play() const {
    const float beat = 60 / tempo_;
    const float end = length_ == 0 ? kLongest : std::min(length_ * beat, kLongest);
    const auto most = static_cast<size_t>(end * kSampleRate);
    // With a length the buffers have their full size from the start, which the wrapping of a loop
    // below relies on.
    Stereo out(length_ == 0 ? 0 : most);  // grows with its notes
    size_t last = 0;
    for (const Placed& placed : notes_) {
      Note note = placed.note;
      note.seconds *= beat;
      const Samples samples = placed.instrument(note);
      const auto start = static_cast<size_t>(placed.at * beat * kSampleRate);
      // Takes effect only without a length; otherwise the buffers already hold `most` samples.
      if (const size_t needed = std::min(start + samples.size(), most); needed > out.left.size()) {
        out.left.resize(needed);
        out.right.resize(needed);
      }
      // The small start value also keeps a silent note from dividing by zero.
      float peak = 1e-6f;  // so that a volume means the same to every instrument
      for (const float sample : samples) peak = std::max(peak, std::abs(sample));
      // The squares of both factors add up to the same power at every pan: 0 gives each side about
      // 0.71 of the volume, -1 gives all of it to the left.
      const float left = note.volume / peak * std::sqrt(0.5f - placed.pan / 2);
      const float right = note.volume / peak * std::sqrt(0.5f + placed.pan / 2);
      // The last hundredth of a second of each note fades out, so that a note cut short does not
      // click.
      const size_t fades = std::min<size_t>(samples.size(), kSampleRate / 100);
      for (size_t i = 0; i < samples.size(); ++i) {
        size_t at = start + i;
        if (at >= out.left.size()) {
          // What rings past the end is dropped, or in a loop added to the beginning.
          if (!loop_) break;
          at %= out.left.size();
        }
        const size_t rest = samples.size() - i;
        const float sample =
            rest < fades ? samples[i] * static_cast<float>(rest) / static_cast<float>(fades) : samples[i];
        out.left[at] += sample * left;
        out.right[at] += sample * right;
        last = std::max(last, at);
      }
    }
    if (length_ == 0) {
      // An echo needs room to die away, so one second is added for it; Level trims what stays
      // silent.
      const size_t count = std::min(most, last + static_cast<size_t>(room_ > 0 ? kSampleRate : 1));
      out.left.resize(count);
      out.right.resize(count);
    }
    // The echo has to come before Level, which measures the peak of the finished mix.
    if (room_ > 0) Echo(out);
    Level(out);
    return out;
  }

 private:
  struct Placed {
    Instrument instrument = nullptr;
    Note note;  // its length in beats
    float at = 0, pan = 0;
  };

  void ReadLine(const std::string& line) {
    // The added blank lets a line that begins with ':' match too. It also shifts the match by one,
    // so the result is the index of the colon itself in `line`.
    const size_t colon = (" " + line).find(" :");
    const auto head = Words(line.substr(0, colon));
    if (colon != std::string::npos) {
      // Without a head the voice keeps its instrument, its step and the beat it has reached.
      if (!head.empty()) voice_ = ReadVoice(head);
      if (!voice_.instrument) throw std::runtime_error("no voice goes on here");
      return ReadNotes(Unfold(Words(line.substr(colon + 1))));
    }
    if (head.empty() || head[0].starts_with('#')) return;
    if (head.size() < 2) throw std::runtime_error(fmt::format("{} says nothing", head[0]));
    const float value = Number(head[1]);
    if (head[0] == "tempo")
      tempo_ = value;
    else if (head[0] == "room")
      room_ = value;
    else if (head[0] == "level")
      level_ = value;
    else if (head[0] == "length")
      length_ = value, loop_ = head.size() > 2 && head[2] == "loop";
    else
      throw std::runtime_error(fmt::format("no setting {}", head[0]));
  }

  /// The place of its first note, and what all its notes share.
  static Placed ReadVoice(const std::vector<std::string>& head) {
    Placed voice{FindInstrument(head[0])};
    if (!voice.instrument) throw std::runtime_error(fmt::format("no instrument {}", head[0]));
    for (size_t i = 1; i < head.size(); ++i) {
      // Without '=' the value becomes empty, and Number reports it.
      const size_t equals = std::min(head[i].find('='), head[i].size());
      const std::string name = head[i].substr(0, equals);
      const float value = Number(std::string_view(head[i]).substr(std::min(equals + 1, head[i].size())));
      if (name == "at")
        voice.at = value;
      else if (name == "step")
        voice.note.seconds = value;
      else if (name == "volume")
        voice.note.volume = value;
      else if (name == "pan")
        voice.pan = std::clamp(value, -1.0f, 1.0f);
      else
        throw std::runtime_error(fmt::format("a voice has no {}", name));
    }
    return voice;
  }

  void ReadNotes(const std::vector<std::string>& words) {
    size_t last = notes_.size();  // where the latest chord begins
    for (const std::string& word : words) {
      if (word == "|") continue;
      if (word == "-") {
        // Every note of the latest chord grows by one step: "A4 - -" at step=0.5 lasts 1.5 beats.
        // After a rest, or at the start of a line, the range is empty and '-' only lets time pass.
        for (size_t i = last; i < notes_.size(); ++i) notes_[i].note.seconds += voice_.note.seconds;
      } else {
        last = notes_.size();
        if (word != ".") AddChord(word, voice_);
      }
      voice_.at += voice_.note.seconds;
    }
  }

  // `placed` is a copy, so the stress of one chord does not reach the next. All notes of a chord
  // share its place and length.
  void AddChord(std::string_view word, Placed placed) {
    if (word.ends_with('!')) {
      word.remove_suffix(1);
      placed.note.volume *= 1.4f;
    }
    while (!word.empty()) {
      const size_t end = std::min(word.find('+'), word.size());
      const std::string_view name = word.substr(0, end);
      const size_t glide = name.find('>');
      placed.note.pitch = Pitch(name.substr(0, glide));
      placed.note.glides_to = glide == name.npos ? placed.note.pitch : Pitch(name.substr(glide + 1));
      // The index in the list, so each note of a score has a number of its own.
      placed.note.number = static_cast<unsigned>(notes_.size());
      notes_.push_back(placed);
      word.remove_prefix(std::min(end + 1, word.size()));
    }
  }

  /// A small wooden room. A loop is heard twice, and the second time kept: its echoes then fit its beginning.
  void Echo(Stereo& out) const {
    constexpr std::array<size_t, 4> kWays = {1557, 1617, 1491, 1422};  // samples to the walls and back
    constexpr std::array<size_t, 2> kScatter = {225, 556};
    int side = 0;
    for (Samples* channel : {&out.left, &out.right}) {
      // The right side has slightly longer ways, so that the two echoes differ.
      const size_t wider = side++ ? 23 : 0;
      std::array<Samples, 4> combs;
      std::array<float, 4> dull{};
      for (size_t i = 0; i < combs.size(); ++i) combs[i].resize(kWays[i] + wider);
      std::array<Samples, 2> scatter;
      for (size_t i = 0; i < scatter.size(); ++i) scatter[i].resize(kScatter[i] + wider);
      const size_t count = channel->size();
      Samples heard(count);
      for (size_t i = 0; i < count * (loop_ ? 2 : 1); ++i) {
        const float in = (*channel)[i % count];
        float sum = 0;
        // Each buffer is a ring whose place holds what was written one round ago. It is read,
        // dulled by mixing it with its predecessor, and fed back at 0.78, below 1 so that the echo
        // dies out.
        for (size_t c = 0; c < combs.size(); ++c) {
          float& place = combs[c][i % combs[c].size()];
          sum += place;
          dull[c] = place * 0.65f + dull[c] * 0.35f;
          place = in + dull[c] * 0.78f;
        }
        // Spreads the echoes out in time: what comes out is the late value less the new one, while
        // half of the late value goes round again.
        for (Samples& each : scatter) {
          float& place = each[i % each.size()];
          const float late = place;
          place = sum + late * 0.5f;
          sum = late - sum;
        }
        heard[i % count] = sum * 0.25f;
      }
      for (size_t i = 0; i < count; ++i) (*channel)[i] += heard[i] * room_;
    }
  }

  /// Brings the loudest moment to its level, rounding off lonely peaks before.
  void Level(Stereo& out) const {
    float peak = 1e-6f;
    for (const Samples* channel : {&out.left, &out.right})
      for (const float sample : *channel) peak = std::max(peak, std::abs(sample));
    // The peak lands exactly on level_, as both tanh then cancel out. A sample at half the peak
    // comes to about 0.66 of the level, so quiet parts gain against the peaks.
    constexpr float kDrive = 1.3f;
    for (Samples* channel : {&out.left, &out.right})
      for (float& sample : *channel) sample = level_ * std::tanh(kDrive * sample / peak) / std::tanh(kDrive);
    // A fade or a trim would break the seam between end and beginning.
    if (loop_) return;
    size_t heard = out.left.size();  // silence at the end says nothing
    while (heard > 1 && std::abs(out.left[heard - 1]) + std::abs(out.right[heard - 1]) < 0.002f) --heard;
    if (length_ == 0) {
      out.left.resize(heard);
      out.right.resize(heard);
    }
    // The last fiftieth of a second fades to zero, counted backwards from the final sample.
    const size_t fades = std::min<size_t>(out.left.size(), kSampleRate / 50);
    for (size_t i = 0; i < fades; ++i) {
      const float quiet = static_cast<float>(i) / static_cast<float>(fades);
      out.left[out.left.size() - 1 - i] *= quiet;
      out.right[out.right.size() - 1 - i] *= quiet;
    }
  }

  float tempo_ = 60, length_ = 0, room_ = 0, level_ = 0.7f;
  bool loop_ = false;
  Placed voice_;  // the latest, with the place and length of its next note
  std::vector<Placed> notes_;
};

}  // namespace

std::string MakeSound(const std::string& score) {
  const Stereo sound = Score(score).Play();
  return WriteOgg(sound.left, sound.right);
}

}  // namespace pack
