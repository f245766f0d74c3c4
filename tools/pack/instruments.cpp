/*
 * Synthesises one note at a time as a single channel of floats at kSampleRate. FindInstrument
 * turns a name into a function; the plucked ones share Pluck, several struck ones share Strike,
 * and the rest build their sound sample by sample from oscillators, noise and filters. All
 * changing state lives within the call, so the same Note gives the same samples. Note::volume is
 * not applied here. Pluck and Glide divide by the pitch, so it must be above zero.
 */
#include "instruments.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <span>

namespace pack {
namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;
constexpr float kRate = kSampleRate;

/// The same noise at every run.
class Noise {
 public:
  // The product spreads neighbouring note numbers far apart. A state of 0 would stay 0 for good
  // under the shifts below, hence the | 1.
  explicit Noise(const Note& note)
      : state_((static_cast<uint32_t>(note.pitch * 977) + note.number * 2654435761u) | 1) {}
  float operator()() {
    state_ ^= state_ << 13;
    state_ ^= state_ >> 17;
    state_ ^= state_ << 5;
    return static_cast<float>(static_cast<int32_t>(state_)) / 2147483648.0f;
  }

 private:
  uint32_t state_;
};

size_t Count(float seconds) {
  return static_cast<size_t>(std::max(seconds, 0.0f) * kRate);
}

/// Takes the band around a pitch, which may move, out of what it is fed.
class Band {
 public:
  /// `narrow`: how many times its pitch is wider than the band.
  void Tune(float pitch, float narrow) {
    // The tangent runs off to infinity at half the sample rate, so the pitch is held at 17640 Hz
    // at most.
    const float turn = std::tan(kTurn / 2 * std::min(pitch, kRate * 0.4f) / kRate);
    loss_ = 1 / narrow;
    first_ = 1 / (1 + turn * (turn + loss_));
    second_ = turn * first_;
  }
  // Tune has to come before the first sample, because first_ starts at 0 and is a divisor here.
  // Tune leaves low_ and band_ alone, so a filter can be retuned while it sounds.
  float operator()(float in) {
    const float rest = in - low_;
    const float band = first_ * band_ + second_ * rest;
    const float low = low_ + second_ * band_ + second_ * second_ / first_ * rest;
    band_ = 2 * band - band_;
    low_ = 2 * low - low_;
    // Scaling by loss_ brings the gain at the pitch to 1, however narrow the band.
    return band * loss_;
  }

 private:
  float loss_ = 1, first_ = 0, second_ = 0, low_ = 0, band_ = 0;
};

struct String {
  float brightness;  // 0..1 of the pluck
  float ring;        // seconds until a string of 220 Hz has nearly died away
  float pluck;       // where it is plucked, as a share of its length
  float release;     // seconds after it is let go
};

/// A string as a loop of its own sound, which loses its highs at each round.
Samples Pluck(const Note& note, const String& string) {
  // The loop, the reading between two samples and the averaging must together delay by exactly one
  // period. At 440 Hz that is 100.23 samples: length is 99, the loop holds 100, early takes off
  // 0.27 and the mean of two neighbours adds 0.5.
  const float period = kRate / note.pitch;
  const auto length = static_cast<size_t>(period - 0.5f);
  const float early = 1.5f + static_cast<float>(length) - period;  // share of a sample that it is too long
  std::vector<float> loop(length + 1);
  Noise noise(note);
  float smooth = 0;
  for (float& sample : loop) sample = smooth += (noise() - smooth) * string.brightness;
  const auto apart = static_cast<size_t>(string.pluck * static_cast<float>(length));
  const std::vector<float> whole = loop;
  float mean = 0;
  // Subtracting a copy shifted by the plucking point weakens the overtones that have a node there.
  // The copy in `whole` is needed because the loop is overwritten as it is read.
  for (size_t i = 0; i < loop.size(); ++i) mean += loop[i] -= whole[(i + apart) % loop.size()];
  mean /= static_cast<float>(loop.size());
  for (float& sample : loop) sample -= mean;

  const float ring = string.ring * std::sqrt(220 / note.pitch);
  // The share that survives one round, chosen so that a thousandth is left after `ring` seconds. A
  // lute at 220 Hz makes 704 rounds in 3.2 seconds, which gives about 0.990.
  const float kept = std::pow(0.001f, period / kRate / ring);
  const float seconds = std::min(note.seconds + string.release, ring * 1.2f);
  Samples out(Count(seconds));
  float last = 0;
  size_t at = 0;
  Band body_low, body_high;
  body_low.Tune(190, 3);
  body_high.Tune(520, 3);
  for (size_t i = 0; i < out.size(); ++i) {
    const size_t next = (at + 1) % loop.size();
    const float sample = loop[at] + (loop[next] - loop[at]) * early;
    loop[at] = kept * (0.5f * sample + 0.5f * last);
    last = sample;
    at = next;
    // The body colours only what is heard; it is not fed back into the loop, so it cannot change
    // how the string dies away.
    out[i] = sample + 0.8f * body_low(sample) + 0.5f * body_high(sample);
  }
  return out;
}

struct Partial {
  float ratio, volume, seconds;  // until it has nearly died away
};

/// Something struck: partials that die away, each in its own time.
Samples Strike(const Note& note, std::span<const Partial> partials, float knock, float longest) {
  float ring = 0;
  for (const Partial& partial : partials) ring = std::max(ring, partial.seconds);
  Samples out(Count(std::min(ring, longest)));
  for (const Partial& partial : partials) {
    const float pitch = note.pitch * partial.ratio;
    // Partials above 17640 Hz are left out, as those beyond half the sample rate would fold back
    // as false lower tones.
    if (pitch > kRate / 2.5f) continue;
    const float kept = std::pow(0.001f, 1 / (partial.seconds * kRate));
    float volume = partial.volume;
    for (size_t i = 0; i < out.size(); ++i, volume *= kept)
      out[i] += volume * std::sin(kTurn * pitch * static_cast<float>(i) / kRate);
  }
  Noise noise(note);
  float smooth = 0;
  const size_t end = std::min(out.size(), Count(0.012f));
  for (size_t i = 0; i < end; ++i) {
    const float falls = 1 - static_cast<float>(i) / static_cast<float>(end);
    out[i] += knock * falls * falls * (smooth += (noise() - smooth) * 0.35f);
  }
  return out;
}

Samples Lute(const Note& note) {
  return Pluck(note, {0.55f, 3.2f, 0.18f, 0.5f});
}
Samples Harp(const Note& note) {
  return Pluck(note, {0.25f, 4.5f, 0.4f, 1.2f});
}
Samples Bass(const Note& note) {
  return Pluck(note, {0.12f, 2.6f, 0.3f, 0.15f});
}

Samples Wood(const Note& note) {
  const float ring = 0.9f * std::sqrt(440 / note.pitch);
  const std::array<Partial, 3> bars = {
      {{1, 1, ring}, {3.93f, 0.28f, ring * 0.3f}, {9.2f, 0.1f, ring * 0.12f}}};
  return Strike(note, bars, 0.25f, 2);
}
Samples Block(const Note& note) {
  constexpr std::array<Partial, 3> kHollow = {{{1, 1, 0.09f}, {1.48f, 0.5f, 0.06f}, {2.7f, 0.3f, 0.03f}}};
  return Strike(note, kHollow, 0.6f, 0.2f);
}
Samples Bell(const Note& note) {
  // At 880 Hz it rings for 2.8 seconds and the first two partials beat 2.64 times a second. Below
  // about 504 Hz it would ring beyond 3.5 seconds, where Strike cuts it off.
  const float ring = 2.8f * std::pow(880 / note.pitch, 0.4f);
  const std::array<Partial, 6> cup = {{{1, 1, ring},
                                       {1.003f, 0.5f, ring},  // beats slowly with the first
                                       {2.01f, 0.35f, ring * 0.6f},
                                       {2.76f, 0.22f, ring * 0.4f},
                                       {5.4f, 0.1f, ring * 0.2f},
                                       {8.93f, 0.05f, ring * 0.1f}}};
  return Strike(note, cup, 0.05f, 3.5f);
}

Samples Drum(const Note& note) {
  Samples out(Count(0.45f));
  Noise noise(note);
  float turn = 0, smooth = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const float time = static_cast<float>(i) / kRate;
    // The skin starts at 1.9 times its pitch and settles within about a tenth of a second. The
    // phase is summed step by step, because multiplying a moving pitch by the time would give the
    // wrong frequency.
    turn += kTurn * note.pitch * (1 + 0.9f * std::exp(-time * 45)) / kRate;
    smooth += (noise() - smooth) * 0.2f;
    out[i] = std::sin(turn) * std::exp(-time * 13) + 0.7f * smooth * std::exp(-time * 55);
  }
  return out;
}

/// Rises, stays and falls within the note; shares of its length.
float Swell(float share, float rise, float fall) {
  // Both slopes are quarter sine waves. Rise and fall together must not exceed 1, or the slopes
  // would overlap and the level would jump.
  if (share < rise) return std::sin(share / rise * kTurn / 4);
  if (share > 1 - fall) return std::sin((1 - share) / fall * kTurn / 4);
  return 1;
}

float Glide(const Note& note, float share) {
  // Covers equal musical intervals in equal times: halfway from 440 to 880 Hz it stands at 622. A
  // steady note needs glides_to equal to pitch.
  return note.pitch * std::pow(note.glides_to / note.pitch, share);
}

Samples Pipe(const Note& note) {
  Samples out(Count(note.seconds + 0.06f));
  Noise noise(note);
  Band breath;
  float turn = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const float time = static_cast<float>(i) / kRate;
    const float share = static_cast<float>(i) / static_cast<float>(out.size());
    const float trembles = 0.006f * std::clamp(time * 3 - 0.5f, 0.0f, 1.0f) * std::sin(kTurn * 5.2f * time);
    const float pitch = Glide(note, share) * (1 + trembles);
    turn += kTurn * pitch / kRate;
    breath.Tune(pitch, 8);
    // A rise of 50 milliseconds as a share of the note: 0.05 for one second, while a tenth of a
    // second would give 0.5 and is held at 0.4. That leaves room for the fall.
    const float edge = std::min(0.05f / std::max(note.seconds, 0.05f), 0.4f);
    const float tone = std::sin(turn) + 0.18f * std::sin(2 * turn) + 0.09f * std::sin(3 * turn);
    out[i] = (tone + 0.4f * breath(noise())) * Swell(share, edge, std::max(edge, 0.2f));
  }
  return out;
}

/// Pulses of the throat through the hollows of a mouth, which moves on from the vowel before.
Samples Voice(const Note& note) {
  constexpr std::array<std::array<float, 3>, 5> kVowels = {
      {{780, 1250, 2600}, {480, 1900, 2600}, {310, 2250, 3000}, {500, 880, 2500}, {340, 760, 2300}}};
  // The second index equals the first one of the next number: note 0 goes from vowel 3 to 0, note
  // 1 from 0 to 2.
  const auto& from = kVowels[(note.number * 7 + 3) % kVowels.size()];
  const auto& to = kVowels[(note.number * 7 + 10) % kVowels.size()];
  const float small = std::pow(note.pitch / 140, 0.3f);  // high voices live in small heads
  Samples out(Count(note.seconds));
  Noise noise(note);
  std::array<Band, 3> mouth;
  float turn = 0, smooth = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const float time = static_cast<float>(i) / kRate;
    const float share = static_cast<float>(i) / static_cast<float>(out.size());
    const float pitch = Glide(note, share) * (1 + 0.012f * std::sin(kTurn * 6 * time));
    turn += pitch / kRate;
    turn -= std::floor(turn);
    // Tuning costs a tangent for each filter, so the mouth moves only every 64 samples, about 1.5
    // milliseconds, and arrives after 60.
    if (i % 64 == 0) {
      const float moved = std::min(time / 0.06f, 1.0f);
      for (size_t f = 0; f < mouth.size(); ++f)
        mouth[f].Tune((from[f] + (to[f] - from[f]) * moved) * small, 7);
    }
    smooth += (1 - 2 * turn + 0.08f * noise() - smooth) * 0.45f;
    const float sum = mouth[0](smooth) + 0.6f * mouth[1](smooth) + 0.3f * mouth[2](smooth);
    out[i] = (sum + 0.08f * smooth) * Swell(share, 0.12f, 0.35f);
  }
  return out;
}

Samples Paper(const Note& note) {
  Samples out(Count(note.seconds));
  Noise noise(note);
  Band card, edge;
  float crackle = 0, wanted = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const float share = static_cast<float>(i) / static_cast<float>(out.size());
    const float pitch = Glide(note, share);
    if (i % 90 == 0) {  // it gives way in little jerks
      const float jerk = noise();
      // About one jerk in three passes 0.35; the others leave a faint rustle. A new one comes
      // every 2 milliseconds or so, and crackle follows it smoothly to avoid clicks.
      wanted = jerk > 0.35f ? jerk : 0.15f;
    }
    crackle += (wanted - crackle) * 0.02f;
    card.Tune(pitch, 1.2f);
    edge.Tune(pitch * 2.6f, 2.5f);
    const float grain = noise() * crackle;
    out[i] = (card(grain) + 0.6f * edge(grain)) * Swell(share, 0.08f, 0.6f);
  }
  return out;
}

Samples Air(const Note& note) {
  Samples out(Count(note.seconds));
  Noise noise(note);
  Band draught;
  for (size_t i = 0; i < out.size(); ++i) {
    const float share = static_cast<float>(i) / static_cast<float>(out.size());
    draught.Tune(Glide(note, share), 2.2f);
    out[i] = draught(noise()) * Swell(share, 0.45f, 0.5f);
  }
  return out;
}

struct Named {
  std::string_view name;
  Instrument play;
};
constexpr std::array<Named, 11> kOrchestra = {{{"lute", &Lute},
                                               {"harp", &Harp},
                                               {"bass", &Bass},
                                               {"wood", &Wood},
                                               {"block", &Block},
                                               {"drum", &Drum},
                                               {"bell", &Bell},
                                               {"pipe", &Pipe},
                                               {"voice", &Voice},
                                               {"paper", &Paper},
                                               {"air", &Air}}};

}  // namespace

Instrument FindInstrument(std::string_view name) {
  const auto found = std::ranges::find(kOrchestra, name, &Named::name);
  return found == kOrchestra.end() ? nullptr : found->play;
}

}  // namespace pack
