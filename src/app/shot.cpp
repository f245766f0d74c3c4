/*
 * Puts a single layer or template into a small world of its own, to be saved as pictures or tried
 * in a window. Shot and Try share a Stage, which opens the window, loads bundles and tables
 * through StandFor, signs in if an account is given, and shows the sample through OpenSample.
 * Whether a server stands behind the screen is kept in ShotOf::HasServers: SignIn sets it, and it
 * decides whether a made-up player is needed and whether there are answers to wait for. World time
 * advances in fixed steps, so a picture shows the same moment on a slow machine as on a fast one.
 */
#include "app/shot.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <functional>
#include <memory>
#include <thread>

#include "app/sample_player.h"
#include "battle/core/stage.h"
#include "battle/perform/card_shots.h"
#include "battle/perform/pvp_scene.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/assets/late_reader.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/graphics/render_texture.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "engine/window/input.h"
#include "engine/window/window.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/scripts/lua_manager.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "model/cards/card_model.h"
#include "model/player/player_model.h"
#include "net/ask.h"
#include "net/login_controller.h"
#include "net/login_model.h"
#include "net/update_heartbeat.h"
#include "proto/proto_Request/LoginRequest.pb.h"
#include "publisher/sdk_manager.h"
#include "tasks/tutorial_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/scene_type.h"
#include "ui/stack/scenes.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

// World time of one step, whatever the step really takes.
constexpr float kFrame = 1 / 60.f;

/// A frame with all its pictures, however long they take.
void Step(engine::World& world, float seconds) {
  engine::LateReader::Get().Finish();
  world.Step(seconds);
}

/// Goes on unseen, which takes a fraction of the time, and shows the last frame.
void Run(engine::World& world, float seconds) {
  engine::Pace().draws = false;
  // Starts at one frame because the last one is drawn below: two frames' time makes one unseen
  // step and one drawn. However short the time, that last step is made, so there is something to
  // save.
  for (float passed = kFrame; passed < seconds; passed += kFrame) Step(world, kFrame);
  engine::Pace().draws = true;
  Step(world, kFrame);
}

/// An empty scene with something to stand on: sheets and veils look different over nothing. What belongs to
/// the battle is shown over its stage.
void MakeScene(engine::World& world, bool battle) {
  AssetBundleManager& assets = AssetBundleManager::Instance();
  if (battle) {
    // The hero table must have been read by now, which is why StandFor loads the tables before it
    // makes the scene.
    assets.LoadAssetBundle("Assets/HotRes/Battleground/Theatre.bundle");
    for (const auto& [hero, row] :
         Cfg_Hero_JsonReader::DataInFile())  // a sample names their pictures without loading them
      assets.LoadAssetBundle(fmt::format("Assets/HotRes/Char/Char_H{}_S0.bundle", hero));
    // No battle runs: its scene must not open its screens.
    const PVP::OnStage<PVP::ScreenStage> quiet(std::make_unique<PVP::ScreenStage>());
    world.LoadSceneNow(SceneType::PVPScene.Name);
    world.Step(kFrame);
  } else {
    world.LoadSceneNow(SceneType::CommonScene.Name);
    engine::Template::Parse(R"(<template root="Canvas" sorting_order="-1"><Image style="wall"/></template>)",
                            "Wall")
        ->Make();
  }
}

}  // namespace

// The order matters: manifest, bundles, tables, then the scene that reads them. The key decides
// between the battle's stage and the plain wall.
void StandFor(const std::string& key, engine::World& world) {
  Singleton<AssetBundleModel>::Ref().InitResourcePath();
  AssetBundleManager& assets = AssetBundleManager::Create();
  bool ready = false;
  assets.LoadMainManifestAsync([&] { ready = true; });
  // The manifest reports through its callback while the world steps. After 100 steps, about 1.7
  // seconds of world time, the wait is given up.
  for (int i = 0; i < 100 && !ready; ++i) world.Step(kFrame);
  for (const char* bundle : {"cfg", "shaders", "ui/ui_maincommon", "ui/ui_common", "materials", "audio",
                             "lua", "ui/ui_lobby", "ui/ui_battle"})
    assets.LoadAssetBundle(std::string("assets/hotres/") + bundle + ".bundle");
  Singleton<LoadConfigMgr>::Ref().LoadAll();
  LuaManager::Instance().Init();
  Singleton<CardModel>::Ref().InitUnActiveCardItem();
  UseSceneTemplates();
  HangCurtains();
  MakeScene(world, key.starts_with("battle") || key.starts_with("UI_Battle_"));
  // SignIn finds this object by its name and takes the DoOnMainThread from it. It persists because
  // samples may change the scene.
  engine::Object& queue = engine::Object::Create("StartUp");
  queue.Persist();
  queue.Add<DoOnMainThread>();
  engine::Input::Get().Move({780, 240});  // tips open beside it
  world.Step(kFrame);
}

bool OpenSample(const std::string& key) {
  const auto& all = LayerType::All();
  const auto known = std::ranges::find_if(all, [&](const LayerType* type) { return type->Name() == key; });
  // A listed type brings its path along. Any other key is tried as the name of a template.
  const LayerType type = known != all.end() ? **known : LayerType(key);
  EnterCardShots();
  const auto sample = ShotOf::All().find(key);
  // A sample may open something that has no path of its own, so the key is refused only when both
  // are lacking.
  if (type.Path().empty() && sample == ShotOf::All().end()) {
    engine::LogError("There is no template {}", key);
    return false;
  }
  // After a real sign-in the models hold the server's player, who must not be overwritten.
  if (!ShotOf::HasServers()) SignInSomebody();
  // He knows his way about: no hint covers the screen.
  using Hint = TutorialController::TutorialType;
  for (const Hint hint : {Hint::EditLineup, Hint::Lineup})
    Singleton<TutorialController>::Ref().SetTriggeredTutorial(hint);
  // A sample brings its own way of opening, with arguments that suit the layer. It comes before
  // the plain attempt below.
  if (sample != ShotOf::All().end()) {
    sample->second.open();
    return true;
  }
  LayerManager::SetEnableLayerAnim(false);
  if (LayerManager::ShowLayer(Intent::Make(type))) return true;
  // No layer: a part of one.
  return AssetBundleManager::Instance().LoadPrefabNotPool(type.Path(),
                                                          LayerManager::GetInstance().GetRootCanvas());
}

namespace {

/// Frames in real time until something is so; false after seconds in vain.
bool WaitUntil(engine::World& world, const std::function<bool()>& is_so) {
  using Clock = std::chrono::steady_clock;
  // The limit is ten seconds of real time, while each round advances the world by one fixed frame.
  // The condition is asked before the clock, so what is already so costs no frame. The short sleep
  // leaves the processor to others.
  for (const auto end = Clock::now() + std::chrono::seconds(10); !is_so(); Step(world, kFrame)) {
    if (Clock::now() > end) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return true;
}

/// Until the server has answered whatever it was asked: it answers in order.
void WaitForAnswers(engine::World& world) {
  if (!ShotOf::HasServers()) return;
  constexpr int kRounds = 2;  // an answer may lead to another question
  for (int i = 0; i < kRounds; ++i) {
    // Shared with the callback, because an answer may come after the wait has been given up and
    // this round's variables are gone.
    const auto answered = std::make_shared<bool>();
    // A question asked last serves as a marker: once it is answered, so are those before it. The
    // second round covers what the first answers led to.
    Ask(Protocol::request1001(), {[answered] { *answered = true; }});
    if (!WaitUntil(world, [&] { return *answered; })) engine::LogWarning("The server does not answer");
  }
}

// Needs the "StartUp" object of StandFor. A user id above 0 in the player model is the sign of
// success, and the result stays in HasServers for all that follows.
bool SignIn(engine::World& world, const std::string& account) {
  StartUp::TouchSingletons();  // they hear what is told at the login
  Singleton<SDKData>::Ref().Uuid = account;
  Singleton<LoginModel>::Ref().randomName = account;  // who is new is called so
  Singleton<LoginController>::Ref().StartLogin(world.Find("StartUp")->Get<DoOnMainThread>(), 1,
                                               [](ClientSocket::EStatus) {});
  ShotOf::HasServers() =
      WaitUntil(world, [] { return Singleton<PlayerModel>::Ref().AccountInfo.userId > 0; });
  if (!ShotOf::HasServers()) engine::LogError("{} could not sign in", account);
  WaitForAnswers(world);
  return ShotOf::HasServers();
}

/// The world with all tables and the sample on its stage.
struct Stage {
  // The data folder is set before the settings are opened, and the language before there is a
  // window or any table is loaded.
  Stage(const ShotSettings& settings, engine::Window::Face face) : account(settings.account) {
    if (!settings.data.empty()) engine::Device::SetBuiltInFolder(settings.data);
    engine::Settings::Open("");
    if (!settings.language.empty()) engine::Settings::SetText("Language", settings.language);
    window = engine::Window::Open({.width = settings.width, .height = settings.height, .face = face});
  }

  // StandFor comes before SignIn, which needs its queue, and SignIn before OpenSample, which would
  // otherwise make up a player. The last wait lets the screen receive what it asked for when it
  // opened.
  bool Open(const std::string& key) {
    if (!window) return false;
    window->Show(world);
    StandFor(key, world);
    if (!account.empty() && !SignIn(world, account)) return false;
    if (!OpenSample(key)) return false;
    WaitForAnswers(world);
    return true;
  }

  const std::string account;
  // Declared before the window, so it is destroyed after it: the window shows this world.
  engine::World world;
  std::unique_ptr<engine::Window> window;
};

}  // namespace

bool Shot(const std::string& key, const std::string& picture, const ShotSettings& settings) {
  Stage stage(settings, engine::Window::Face::Offscreen);
  if (!stage.Open(key)) return false;
  if (settings.frames.empty()) {
    const auto sample = ShotOf::All().find(key);
    // A sample can lengthen the wait but not shorten it: with 1 second in the settings and 3 in
    // the sample, the picture comes after 3.
    Run(stage.world, std::max(settings.seconds, sample != ShotOf::All().end() ? sample->second.seconds : 0));
    // A loading icon would cover the screen for good, unless it is itself the sample. Two more
    // frames let it vanish, the second of them drawn.
    if (!ShotOf::HasServers() && UITools::IsCommonLoadingIcon() &&
        key != LayerType::CommonLoadingIcon.Name()) {  // nobody will answer
      UITools::HideCommonLoadingIcon();
      Run(stage.world, 2 * kFrame);
    }
    return engine::SavePicture(picture);
  }
  constexpr int kStep = 10;
  const std::filesystem::path file = picture;
  int now = 0;
  for (const int at : settings.frames) {
    // The time runs on from picture to picture: 0, 80, 160 takes no step, then eight, then eight
    // more. A number between two steps is rounded up, 85 to 90, so the list should ascend.
    for (; now < at; now += kStep) Step(stage.world, kStep / 1000.f);
    // At least four digits keep the files in order: 80 gives "out-0080.png".
    const auto name = fmt::format("{}-{:04}{}", file.stem().string(), at, file.extension().string());
    if (!engine::SavePicture((file.parent_path() / name).string())) return false;
  }
  return true;
}

bool Try(const std::string& key, const ShotSettings& settings) {
  Stage stage(settings, engine::Window::Face::Screen);
  if (!stage.Open(key)) return false;
  while (stage.window->Pump()) {
    const engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();  // none between two scenes
    const bool closed = canvas && canvas->Children().empty();
    // An empty canvas means that the sample has been closed. A missing one does not count, or a
    // tap during a change of scene would open it a second time.
    if (closed && engine::Input::Get().PointerPressed()) OpenSample(key);
    stage.world.Step(kFrame);
    stage.window->Present();
  }
  return true;
}

}  // namespace Game
