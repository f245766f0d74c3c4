/*
 * Plays short films made of named pictures and checks which picture shows at which time, which
 * events are raised and how faulty film texts are reported. The fixture supplies tiny sprites by
 * name, the player puts them on an image, and steps of the world move its time on.
 */
#include "engine/ui/video_player.h"

#include "engine/core/log.h"
#include "engine/graphics/sprite.h"
#include "tests/engine/ui/stage.h"

namespace {

using namespace engine;

class Films : public Stage {
 protected:
  Films() {
    // Any name gives a single white pixel except "lost", which stands for a picture that cannot be
    // found. The source is global, so the destructor takes it back.
    SetSpriteSource([](std::string_view name) {
      return name == "lost" ? nullptr : MakeSprite(std::string(name), 1, 1, std::vector<uint8_t>(4, 255));
    });
  }
  ~Films() override { SetSpriteSource(nullptr); }
};

TEST_F(Films, ShowTheirPicturesInTimeAndTellTheEndOnce) {
  Object& screen = Make(R"(<Image name="Canvas" rect="0 0 100 50"/>)");
  auto& player = screen.Add<VideoPlayer>();
  const auto* image = screen.Find("Canvas")->Get<Image>();
  player.screen = screen.Find("Canvas")->Get<Image>();
  std::string heard;
  player.OnPrepared.Add(&player, [&] { heard += "prepared "; });
  player.OnEnded.Add(&player, [&] { heard += "ended "; });
  player.Play();
  EXPECT_EQ(heard, "") << "there is no film";

  // At 10 pictures a second, "one" lasts two counts and the others one each: 0.2 + 0.1 + 0.1 = 0.4
  // seconds.
  player.clip = VideoClip::Parse("rate 10  # a second\npicture one 2\npicture lost\npicture two\n", "film");
  ASSERT_TRUE(player.clip);
  EXPECT_NEAR(player.clip->Length(), 0.4, 1e-5);
  player.Play();
  EXPECT_EQ(heard, "prepared ");
  std::string seen;
  // Looks at 0, 0.07, 0.14, 0.21, 0.28 and 0.35 seconds. The third and fourth of these steps fall
  // in or next to the missing picture, whose time from 0.2 to 0.3 keeps showing "one"; "two" shows
  // at 0.35, and 0.42 is past the end. The limit of 10 keeps a film that never ends from hanging
  // the test.
  for (int i = 0; i < 10 && player.IsPlaying(); ++i) {
    seen += image->sprite->name + " ";
    world.Step(0.07f);
  }
  EXPECT_EQ(seen, "one one one one one two ") << "a missing picture leaves the last one";
  EXPECT_EQ(heard, "prepared ended ");

  player.Play();
  // A film that is stopped raises no end event, even when a second passes that would have finished
  // it.
  player.Stop();
  world.Step(1);
  EXPECT_EQ(heard, "prepared ended prepared ");
}

TEST_F(Films, NameTheirFaults) {
  LogRecorder log;
  // Each line has its own fault: a rate of zero, a picture without a name, an endless length and
  // an unknown word. Parsing goes on after a fault, so all four are logged with their line
  // numbers, and then the lack of pictures.
  EXPECT_FALSE(VideoClip::Parse("rate 0\npicture\npicture a inf\nwhat\n", "film"));
  for (const char* fault : {"film:1: not a line", "film:2: not a line", "film:3: not a line",
                            "film:4: not a line", "film: a film without pictures"})
    EXPECT_TRUE(log.Has(fault)) << fault;
}

}  // namespace
