/*
 * Plays generated sounds on a stepped clock and checks when their ends are told, which sound
 * replaces which, and how a voice lowers the music. The suite packs silent clips and a text bank
 * once; each fixture then points the lookup tables at them and creates both sound managers in a
 * new world. Wait moves the time, so clip lengths and waits decide each result.
 */
#include "engine/core/log.h"
#include "engine/motion/tween.h"
#include "engine/sound/sound.h"
#include "foundation/audio_mgr.h"
#include "foundation/fmod_component.h"
#include "foundation/tables.h"
#include "tests/foundation/content.h"

namespace {

using namespace Game;

/// Silence of 16 bits, one channel, 8000 samples a second.
std::string Wave(float seconds) {
  // Two bytes for each sample: half a second gives 4000 samples and 8000 bytes.
  const uint32_t size = static_cast<uint32_t>(seconds * 8000) * 2;
  // Writes the low byte first, as WAV requires: 8000 in two bytes is 40 1F in hex.
  const auto number = [](uint32_t value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> (8 * i));
    return text;
  };
  // The RIFF size leaves out its own eight leading bytes: 36 of header and the samples, so 8036
  // for half a second.
  return "RIFF" + number(36 + size, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
         number(8000, 4) + number(16000, 4) + number(2, 2) + number(16, 2) + "data" + number(size, 4) +
         std::string(size, '\0');
}

const std::string kBank = "Assets/HotRes/Audio/Master.bank@";

class SoundManagers : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    content = new TestContent;
    content->Write("Audio/click.wav", Wave(0.5f));
    content->Write("Audio/tune.wav", Wave(2));
    content->Write("Audio/line.wav", Wave(3));
    // An event line names the event, its clip and whether it loops. Rain, Login and Track share
    // the tune of 2 seconds, but only Track ends by itself.
    content->Write("Audio/Master.bank",
                   "bus:/Master/Sfx\nevent:/Click click\nevent:/Rain tune loop\n"
                   "bus:/Master/Music\nevent:/Login tune loop\nevent:/Track tune\n");
    content->Pack();
  }
  static void TearDownTestSuite() {
    delete content;
    content = nullptr;
  }
  SoundManagers() {
    engine::Settings::Open("");
    Tables::ResourceCode = [](std::string_view key) -> std::optional<std::string_view> {
      return key == "Fmod_Master" ? "Assets/HotRes/Audio/Master.bank" : "";
    };
    Tables::Audio = [](std::string_view key) -> std::optional<Tables::Sound> {
      static const std::string click = kBank + "event:/Click", login = kBank + "event:/Login";
      if (key == "Click") return Tables::Sound{"Assets/HotRes/Audio/click.wav", click};
      if (key == "Login") return Tables::Sound{"Assets/HotRes/Audio/tune.wav", login};
      // This key is found but its path names no bank, unlike an unknown key, which gives nothing
      // at all.
      if (key == "Bad") return Tables::Sound{"", "no bank"};
      return std::nullopt;
    };
    TestContent::Load(world).LoadAssetBundle("assets/hotres/audio.bundle");
    AudioMgr::Create();
    FmodComponent::Create();
    Wait(0.1f);
  }
  // The table hooks and the loaded bank are static, so they would otherwise carry over to the next
  // test.
  ~SoundManagers() override {
    Tables::ResourceCode = nullptr, Tables::Audio = nullptr;
    engine::Sound::UnloadBank("master");
  }
  void Wait(float seconds) {
    // Adding a half rounds to the nearest count, as 2.9 seconds times 20 may fall just below 58 in
    // floating point and lose a step.
    for (int i = 0; i < static_cast<int>(seconds * 20 + 0.5f); ++i) world.Step(0.05f);
  }

  inline static TestContent* content = nullptr;
  engine::World world;
};

// Failed keys give -1 and use up no number, so the first sound that plays is 0. A stopped sound is
// forgotten at once, one that ended by itself only at the next tidying.
TEST_F(SoundManagers, KeysPlayOnceAndAreKnownByTheirNumber) {
  engine::LogRecorder log;
  EXPECT_EQ(FmodComponent::PlayAudioByKey("Nothing"), -1);
  EXPECT_EQ(FmodComponent::PlayAudioByKey("Bad"), -1);
  EXPECT_TRUE(log.Has("LoadBanks fail : "));
  const int first = FmodComponent::PlayAudioByKey("Click");
  const int second = FmodComponent::PlayAudioByKey("Click");
  EXPECT_EQ(first, 0);
  EXPECT_EQ(second, 1);
  EXPECT_TRUE(FmodComponent::StopAudio(first));
  EXPECT_FALSE(FmodComponent::StopAudio(first));
  Wait(1);
  EXPECT_TRUE(FmodComponent::PausedAudio(second, true));  // ended, but known until the next tidying
  Wait(125);
  EXPECT_FALSE(FmodComponent::StopAudio(second));

  int finished = 0;
  // Rain would loop forever, so the 1 limits it to a second. The event that is not in the bank has
  // its end told too, so that a caller does not wait in vain.
  FmodComponent::PlayLoopAudio(kBank + "event:/Rain", 1, {}, [&] { ++finished; });
  FmodComponent::PlayLoopAudio(kBank + "event:/Lost", 1, {}, [&] { ++finished; });
  Wait(1.1f);
  EXPECT_EQ(finished, 2);
}

TEST_F(SoundManagers, MusicTellsOfItsEndUntilAnotherPlays) {
  int ends = 0;
  FmodComponent::PlayBGM(kBank + "event:/Track", {}, [&] {
    ++ends;
    // Starting the next music from inside the end callback has to work. Login loops, so no further
    // end comes during the 5 seconds.
    FmodComponent::PlayBGMByKey("Login");
  });
  Wait(1.9f);
  EXPECT_EQ(ends, 0);
  Wait(5);
  EXPECT_EQ(ends, 1);
  FmodComponent::PlayBGM(kBank + "event:/Track", {}, [&] { ++ends; });
  FmodComponent::StopBGM();
  Wait(1);
  EXPECT_EQ(ends, 1);
}

TEST_F(SoundManagers, AVoiceTurnsTheMusicDownUntilItEnds) {
  FmodComponent::SetBgVolume(0.8f);
  int ends = 0;
  const auto end = [&] { ++ends; };
  EXPECT_FLOAT_EQ(AudioMgr::PlayVocal("Assets/HotRes/Audio/line.wav", {}, end), 3);
  Wait(1);
  // The voice brings the music to three tenths of the set volume: 0.8 becomes 0.24.
  EXPECT_NEAR(FmodComponent::GetBGMVolume(), 0.24f, 1e-4);
  AudioMgr::PlayVocal("Assets/HotRes/Audio/line.wav", {}, end);  // the first one's end is never told
  // The first voice would have ended 2 seconds into this wait, the second has 0.1 seconds to go,
  // so an end told here would be the wrong one.
  Wait(2.9f);
  EXPECT_EQ(ends, 0);
  Wait(1);
  EXPECT_EQ(ends, 1);
  EXPECT_NEAR(FmodComponent::GetBGMVolume(), 0.8f, 1e-4);

  AudioMgr::PlayVocal("Assets/HotRes/Audio/line.wav", {}, end);
  // Fading a voice out brings the music back but does not count as its end.
  AudioMgr::FadeVocal();
  Wait(4);
  EXPECT_EQ(ends, 1);
  EXPECT_NEAR(FmodComponent::GetBGMVolume(), 0.8f, 1e-4);

  AudioMgr::PlayVocal("Assets/HotRes/Audio/line.wav", {}, end);
  Wait(3.2f);  // the music is coming back
  FmodComponent::SetBgVolume(0);
  Wait(1);
  EXPECT_EQ(FmodComponent::GetBGMVolume(), 0) << "what the player sets holds at once";
  EXPECT_EQ(ends, 2);

  // A clip that is missing has length 0 and its end is told at once, without a frame.
  EXPECT_EQ(AudioMgr::PlayVocal("Assets/HotRes/Audio/none.wav", {}, end), 0);
  EXPECT_EQ(ends, 3);
}

TEST_F(SoundManagers, ClipsOfEffectsAndMusicTellTheirEnd) {
  std::string told;
  // The pointer is captured by value because the parameter is gone once tell returns.
  const auto tell = [&](const char* what) { return [&told, what] { told += what; }; };
  AudioMgr::PlayEffectPath("Assets/HotRes/Audio/click.wav", {}, tell("first "));
  // A second effect from the same clip replaces the first, whose end is then never told.
  AudioMgr::PlayEffectPath("Assets/HotRes/Audio/click.wav", {}, tell("second "));
  Wait(0.6f);
  EXPECT_EQ(told, "second ");

  AudioMgr::PlayMusic("Login", false, false, {}, tell("music "));
  Wait(0.7f);
  // Login is already playing, so it is not restarted: the new callback is told at once, and the
  // first one still comes 2 seconds after the original start.
  AudioMgr::PlayMusic("Login", false, false, {}, tell("same "));  // goes on
  EXPECT_EQ(told, "second same ");
  Wait(2.2f);
  EXPECT_EQ(told, "second same music ");

  AudioMgr::PlayLoopEffect("Click");
  Wait(3);
  EXPECT_TRUE(AudioMgr::IsLoopEffectPlaying());
  AudioMgr::FadeLoopEffect();
  Wait(0.5f);
  EXPECT_FALSE(AudioMgr::IsLoopEffectPlaying());
}

}  // namespace
