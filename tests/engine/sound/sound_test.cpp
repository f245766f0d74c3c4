/*
 * Runs sound banks, events and sources against clips made in memory, so no sound files are needed.
 * The fixture first installs a clip source that notes the names it is asked for, then loads a
 * bank; tests start sounds, move time on with Step and check playback states or the noted names.
 * Sound is shared by the whole program, so the destructor has to undo what was set, or it would
 * reach into the next test.
 */
#include "engine/sound/sound.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <future>
#include <set>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/world.h"

namespace engine {
namespace {

// There are two values per step of 1/44100 second: half a second gives 22050 * 2 = 44100 samples.
// Their value of 1000 stays far below the loudness that the listener test waits for.
SoundClipPtr Clip(std::string name, float seconds) {
  auto clip = std::make_shared<SoundClip>();
  clip->name = std::move(name);
  clip->length = seconds;
  clip->samples.assign(static_cast<size_t>(seconds * 44100) * 2, 1000);
  return clip;
}

// Tune and Track share the clip tune, which the fixture makes 2 seconds long; the other clips last
// half a second. The clip lost is the one for which the source returns null.
constexpr const char* kBank = R"(
  bus:/Master/Sfx
  event:/Hit  hit_1 hit_2 hit_3 Power=0.5..1   # one of three
  event:/Lost lost
  bus:/Master/Music
  event:/Tune tune loop fade=1
  event:/Track tune
)";

class SoundTest : public testing::Test {
 protected:
  SoundTest() {
    Sound::SetClipSource([this](std::string_view name) {
      asked.emplace_back(name);
      return name == "lost" ? nullptr : Clip(std::string(name), name == "tune" ? 2 : 0.5f);
    });
    Sound::LoadBank("bank", kBank);
  }
  ~SoundTest() override {
    Sound::UnloadBank("bank");
    // The clip source has captured this, so it must not outlive the fixture.
    Sound::SetClipSource(nullptr);
    Sound::SetBusVolume("bus:/Master/Music", 1);
  }
  void Step(int tenths) {
    for (int i = 0; i < tenths; ++i) world.Step(0.1f);
  }
  World world;
  std::vector<std::string> asked;
};

/// The game loads a sound's bank before each of its sounds.
TEST_F(SoundTest, VariationsTakeTurns) {
  // Loading the bank again must not reset whose turn it is. With two clips, six starts without
  // equal neighbours mean a strict left, right, left.
  for (int i = 0; i < 6; ++i) {
    Sound::LoadBank("steps", "event:/Step left right");
    SoundEvent::Create("event:/Step").Start();
  }
  Sound::UnloadBank("steps");
  for (size_t i = 1; i < asked.size(); ++i) EXPECT_NE(asked[i], asked[i - 1]);
  EXPECT_EQ(asked.size(), 6);
}

TEST_F(SoundTest, SourcesPlayTheirClipAndOthersOverIt) {
  Object& object = Object::Create("speaker");
  SoundSource& source = object.Add<SoundSource>();
  source.Play();  // without a clip: nothing
  EXPECT_FALSE(source.IsPlaying());
  source.clip = Clip("a", 1);
  source.Play();
  Step(5);
  // Without the restart the one-second clip would end five steps later; nine more steps prove that
  // it began anew.
  source.Play();  // again from the beginning
  Step(9);
  EXPECT_TRUE(source.IsPlaying());
  Step(1);
  EXPECT_FALSE(source.IsPlaying());

  source.Play();
  Step(8);
  // The clip has 0.2 seconds left here and the one over it lasts 0.5, so playing ends at 1.3
  // seconds instead of 1.0.
  source.PlayOneShot(Clip("b", 0.5f), 0.5f);
  Step(4);
  EXPECT_TRUE(source.IsPlaying());  // the one over it
  Step(1);
  EXPECT_FALSE(source.IsPlaying());

  source.loop = true;
  source.Play();
  world.Time.scale = 0;  // game time stands still, sound does not
  Step(100);
  EXPECT_TRUE(source.IsPlaying());
  // Switching the object off ends even a looping sound, and switching it on does not resume it.
  object.SetActive(false);
  object.SetActive(true);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, EventsKeepTheirTime) {
  using State = SoundEvent::State;
  SoundEvent track = SoundEvent::Create("event:/Track");
  EXPECT_TRUE(track.IsValid());
  EXPECT_EQ(track.PlaybackState(), State::Stopped);
  EXPECT_TRUE(track.Start());
  Step(10);
  // The 50 steps of the pause do not count: 10 before it and 9 + 1 after it make up the 2 seconds
  // of the clip.
  track.SetPaused(true);
  Step(50);
  EXPECT_EQ(track.PlaybackState(), State::Playing);
  track.SetPaused(false);
  Step(9);
  EXPECT_EQ(track.PlaybackState(), State::Playing);
  Step(1);
  EXPECT_EQ(track.PlaybackState(), State::Stopped);
  EXPECT_TRUE(track.IsValid());
  EXPECT_TRUE(track.Start());
  EXPECT_EQ(track.PlaybackState(), State::Playing);

  SoundEvent tune = SoundEvent::Create("event:/Tune");
  tune.Start();
  Step(50);
  // The bank gives Tune fade=1, so it still plays after 0.9 seconds and has stopped after 1.1.
  EXPECT_TRUE(tune.Stop(SoundEvent::StopMode::FadeOut));
  Step(9);
  EXPECT_EQ(tune.PlaybackState(), State::Playing);
  Step(2);
  EXPECT_EQ(tune.PlaybackState(), State::Stopped);
  tune.Start();
  EXPECT_TRUE(tune.Stop(SoundEvent::StopMode::Immediate));
  EXPECT_EQ(tune.PlaybackState(), State::Stopped);
  tune.Release();
  EXPECT_FALSE(tune.IsValid());
  EXPECT_FALSE(tune.Start());
  EXPECT_FALSE(tune.Stop(SoundEvent::StopMode::Immediate));
  // Unloading a bank makes the events created from it invalid, even one that is playing.
  Sound::UnloadBank("bank");
  EXPECT_FALSE(track.IsValid());
  Sound::LoadBank("bank", "event:/Track tune");
  EXPECT_TRUE(SoundEvent::Create("event:/Track").IsValid());
}

TEST_F(SoundTest, ClipsOfAnEventAlternate) {
  for (int i = 0; i < 50; ++i) {  // as the game plays its sounds: the bank is asked for each time
    Sound::LoadBank("bank", kBank);
    SoundEvent::Create("event:/Hit").Start();
  }
  // One request per start: the source is asked again even for a clip it has given before.
  ASSERT_EQ(asked.size(), 50u);
  for (size_t i = 1; i < asked.size(); ++i) EXPECT_NE(asked[i], asked[i - 1]);
  EXPECT_EQ(std::set<std::string>(asked.begin(), asked.end()).size(), 3u);
}

TEST_F(SoundTest, TheSameSoundAtOnceIsHeardOnce) {
  constexpr int kLoud = 8000;  // sounds of others may still end
  std::promise<int> loudest;
  const bool heard = Sound::SetListener([&, told = false](std::span<const int16_t> samples) mutable {
    const int peak = *std::ranges::max_element(samples);
    // A promise can be set once, a second set_value throws, hence the flag.
    if (peak >= kLoud && !std::exchange(told, true)) loudest.set_value(peak);
  });
  ASSERT_TRUE(heard);
  SoundSource& source = Object::Create("speaker").Add<SoundSource>();
  auto blow = std::make_shared<SoundClip>(*Clip("blow", 1));
  std::ranges::fill(blow->samples, kLoud);
  for (int hero = 0; hero < 4; ++hero) source.PlayOneShot(blow);
  // Two blows added up would reach 16000. The wait ends with the first loud block of samples, and
  // needs no world step.
  EXPECT_LT(loudest.get_future().get(), 2 * kLoud);
  // The listener refers to the local promise and has to go before it does.
  Sound::SetListener(nullptr);
  Step(9);
  EXPECT_TRUE(source.IsPlaying());
}

TEST_F(SoundTest, MissingSoundsAreWarnings) {
  LogRecorder log;
  EXPECT_FALSE(SoundEvent::Create("event:/Nothing").IsValid());
  EXPECT_TRUE(log.Has("No sound bank has event:/Nothing"));
  SoundEvent lost = SoundEvent::Create("event:/Lost");
  // A missing clip is no failure of Start, but the event is stopped at once.
  EXPECT_TRUE(lost.Start());
  EXPECT_EQ(lost.PlaybackState(), SoundEvent::State::Stopped);
  EXPECT_TRUE(log.Has("There is no sound lost"));
  // Of four lines three are wrong: B merely lists two clips, as Step does above. Lines are counted
  // from 1, so C is reported as broken:3.
  Sound::LoadBank("broken", "event:/A\nevent:/B b loud\nevent:/C c volume=x\nsomething\n");
  EXPECT_EQ(log.Count(LogLevel::Error), 3);
  EXPECT_TRUE(log.Has("broken:3: "));
  EXPECT_EQ(DecodeSound("noise", "not a sound"), nullptr);
  Sound::UnloadBank("broken");
}

}  // namespace
}  // namespace engine
