// What the foundation shows on widgets.

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <chrono>

#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/app_info.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/avg_fps_counter.h"
#include "foundation/component_extensions.h"
#include "foundation/debug_model.h"
#include "foundation/security_tool.h"
#include "foundation/server_state.h"
#include "foundation/singleton.h"
#include "sandbox/servers/http_server.h"
#include "tests/others_rest.h"
#include "tests/patience.h"

namespace {

using namespace Game;

TEST(FrameRate, IsShownWhileTestersWantIt) {
  engine::World world;
  engine::Object& object = engine::Object::Create("rate");
  auto& text = object.Add<engine::Text>();
  AvgFPSCounter& counter = object.Add<AvgFPSCounter>();
  Singleton<DebugModel>::Ref().SetIsShowFPS(false);
  for (int i = 0; i < 60; ++i) world.Step(1 / 60.0f);
  EXPECT_EQ(text.text, "");
  Singleton<DebugModel>::Ref().SetIsShowFPS(true);
  for (int i = 0; i < 60; ++i) world.Step(1 / 60.0f);  // makes up for the time while it was off
  for (int i = 0; i < 65; ++i) world.Step(1 / 60.0f);
  EXPECT_TRUE(text.text == "60fps(16ms)" || text.text == "62fps(16ms)") << text.text;
  Singleton<DebugModel>::Ref().SetIsShowFPS(false);
  EXPECT_FALSE(text.Enabled());

  counter.InitFPS(4);
  std::vector<int> rates;
  for (int ms : {10, 20, 30, 40, 50}) counter.UpdateFPS(ms), rates.push_back(counter.AvgFPS);
  EXPECT_EQ(rates, (std::vector<int>{100, 66, 50, 40, 28}));
}

TEST(ServerState, IsSeenInDebugBuildsOnly) {
  engine::World world;
  const std::string type = AppInfo::BuildType;
  for (const char* build : {"Release", "DEBUG"}) {
    AppInfo::BuildType = build;
    engine::Object& label = engine::Object::Create("label");
    label.Add<engine::Text>();
    label.Add<ServerState>();
    EXPECT_EQ(label.Active(), AppInfo::IsDebug());
    EXPECT_EQ(label.Get<engine::Text>()->text, "_Android_" + AppInfo::SvnVersion);
  }
  AppInfo::BuildType = type;
}

TEST(Clicks, AreAddedOrReplaced) {
  engine::World world;
  engine::Object& object = engine::Object::Create("button");
  auto& button = object.Add<engine::Button>();
  std::string told;
  ComponentExtensions::addClickCallback(&button, {}, [&] { told += "a"; }, false);
  ComponentExtensions::addClickCallback(&button, {}, [&] { told += "b"; }, false);
  button.OnClick();
  ComponentExtensions::addClickCallback(&button, {}, [&] { told += "c"; }, true);
  button.OnClick();
  EXPECT_EQ(told, "abc");
  ComponentExtensions::addClickCallback(nullptr, {}, {}, false);
}

TEST(DownloadedPicture, MakesRoomForItself) {
  engine::World world;
  sandbox::Loop loop;
  sandbox::HttpServer server(loop, 0, [](const sandbox::HttpRequest&) {
    return sandbox::HttpReply{
        .body = SecurityTool::Base64::Decrypt("iVBORw0KGgoAAAANSUhEUgAAAAIAAAABCAIAAAB7QOjdAAAADUlEQVR4nGP4z8"
                                              "AARAAI/gH/xp559wAAAABJRU5ErkJggg==")};
  });
  engine::Object* item = engine::Template::Parse(R"(
    <template rect="0 0 400 10"><node name="Frame" rect="0 0 300 10"><Image name="Picture" rect="0 0 300 10"/></node>
      <Text name="Words" rect="0 0 300 10" text="One line" font_size="20"/></template>)",
                                                 "item")
                             ->Make();
  auto* image = item->GetBelow<engine::Image>();
  AssetBundleManager::Instance().DownFromURLSprite(fmt::format("http://127.0.0.1:{}/a.png", server.Port()),
                                                   image);
  const auto limit = std::chrono::steady_clock::now() + kPatience;
  while (!image->sprite && std::chrono::steady_clock::now() < limit)
    if (OthersRest()) world.Step(0.001f);
  loop.Stop();
  ASSERT_TRUE(image->sprite);
  const float words = item->GetBelow<engine::Text>()->PreferredHeight();
  EXPECT_EQ(image->Object().Size(), engine::Vec2(300, 150));
  EXPECT_EQ(item->Find("Frame")->Size(), engine::Vec2(300, 186));
  EXPECT_EQ(item->Size(), engine::Vec2(400, 150 + words + 46));
}

}  // namespace
