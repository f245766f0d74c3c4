/*
 * Plays short scores through MakeSound and DecodeSound and judges the samples by loudness,
 * steepness and pitch, not value by value. Two channels lie in turn at 44100 frames a second, so a
 * second is 88200 values and an index moves by two to stay in one channel. Faulty scores have to
 * throw a ScoreFault with the line and the reason.
 */
#include "tools/pack/sound_maker.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>

#include "engine/sound/sound.h"

namespace pack {
namespace {

std::vector<int16_t> Play(const std::string& score) {
  const auto clip = engine::DecodeSound("score", MakeSound(score));
  return clip ? clip->samples : std::vector<int16_t>();
}

int Loudest(const std::vector<int16_t>& samples, size_t from, size_t to) {
  int loudest = 0;
  for (size_t i = from; i < std::min(to, samples.size()); ++i)
    loudest = std::max(loudest, std::abs(samples[i]));
  return loudest;
}

TEST(SoundMaker, PlaysNotesWhereTheyStand) {
  // At tempo 120 a step of 2 beats lasts one second: notes fill seconds 0, 2 and 3, the dot is
  // silent in second 1, and 8 beats make 4 seconds.
  const auto samples =
      Play("tempo 120\nlevel 0.5\nlength 8\nblock step=2 : C5 . | (C5)x2  # the second rests\n");
  ASSERT_EQ(samples.size(), 4u * 44100 * 2);
  EXPECT_NEAR(Loudest(samples, 0, samples.size()), 0.5 * 32767, 500);  // compression moves it a little
  const size_t second = 44100 * 2;
  EXPECT_GT(Loudest(samples, 0, second), 10000);
  const size_t blurred = 2 * 1024;  // beside a note
  EXPECT_LT(Loudest(samples, second + blurred, 2 * second - blurred), 10);
  EXPECT_GT(Loudest(samples, 2 * second, 3 * second), 10000);
  EXPECT_GT(Loudest(samples, 3 * second, 4 * second), 10000);
}

TEST(SoundMaker, ALoopHasNoSeam) {
  // A long whistle that begins before the end sounds on in the beginning, and its wave is whole there.
  const auto samples = Play("length 4 loop\npipe at=3 step=2 : A3\n");
  // Without a tempo, 4 beats last 4 seconds here. The note runs from second 3 to 5, so its second
  // half wraps into second 0.
  ASSERT_EQ(samples.size(), 4u * 44100 * 2);
  EXPECT_GT(Loudest(samples, 0, 44100), 10000);
  EXPECT_EQ(Loudest(samples, 44100 * 3, 44100 * 5), 0);
  int steepest = 0;
  // Two values back is the previous frame of the same channel. The jump from the last frame to the
  // first may be no steeper than the steepest one inside.
  for (size_t i = 2; i < samples.size(); ++i)
    steepest = std::max(steepest, std::abs(samples[i] - samples[i - 2]));
  EXPECT_LE(std::abs(samples[0] - samples[samples.size() - 2]), steepest);
  EXPECT_LT(steepest, 2000);
}

TEST(SoundMaker, InstrumentsAreInTune) {
  for (const char* instrument : {"lute", "harp", "bass", "wood", "bell", "pipe"}) {
    const auto samples = Play(std::string(instrument) + " : A4\n");
    // How well the sound fits itself, moved on by 100 periods of a slightly wrong pitch.
    const auto fits = [&](double cents) {
      // 20 periods of 440 Hz are 2005 frames. For 25 cents more it is 1976, over a quarter of a
      // period off, which lowers the sum.
      const auto moved = static_cast<size_t>(std::lround(44100 / 440.0 * 20 * std::exp2(-cents / 1200)));
      double sum = 0;
      for (size_t i = 8000; i < 16000; ++i)
        sum += static_cast<double>(samples[2 * i]) * samples[2 * (i + moved)];
      return sum;
    };
    EXPECT_GT(fits(0), fits(25)) << instrument;
    EXPECT_GT(fits(0), fits(-25)) << instrument;
  }
}

TEST(SoundMaker, FaultsAreNamedWithTheirLine) {
  struct Case {
    const char* score;
    std::size_t line;
    const char* fault;
  };
  for (const Case& row :
       {Case{"\nkazoo : A4", 2, "no instrument kazoo"}, Case{"lute : A4 H4", 1, "no note H4"},
        Case{"lute loud=1 : A4", 1, "a voice has no loud"}, Case{"tempo fast", 1, "\"fast\" is no number"},
        Case{"\n\n : A4", 3, "no voice goes on here"}, Case{"tempo 60", 1, "nothing plays"}}) {
    try {
      // A score that passes without a throw reaches the failure below.
      MakeSound(row.score);
      ADD_FAILURE() << row.score;
    } catch (const ScoreFault& error) {
      EXPECT_STREQ(error.what(), row.fault);
      EXPECT_EQ(error.line, row.line);
    }
  }
}

}  // namespace
}  // namespace pack
