/*
 * Checks the asset manager against real bundles: how assets are found, how pooled prefabs come and
 * go, when bundles leave memory and which folder wins. The suite packs one set of small files and
 * shares it, while each test gets its own world and a manager that has read the manifest.
 * Asynchronous loads advance with the steps of that world, so tests step it before they count
 * answers. A test that alters the shared files or a static path must put them back for those that
 * follow.
 */
#include "engine/assets/late_reader.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/graphics/sprite.h"
#include "engine/motion/animation.h"
#include "engine/motion/tween.h"
#include "engine/sound/sound.h"
#include "engine/text/text_layout.h"
#include "engine/ui/video_player.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/message_center.h"
#include "foundation/recycle_asset.h"
#include "tests/foundation/content.h"
#include "tools/pack/asset_tree.h"

namespace {

constexpr engine::Event<> kNews{"X.News"};

using namespace Game;
using engine::Sprite;

// Counts what the pool calls on it. Tile.prefab names this type as its root and fills `picture`
// through FIELDS, so both sides must agree on the names.
class PooledTile : public RecycleAsset {
 public:
  void OnReset() override { ++resets; }
  void OnRecycle() override { ++returns; }
  void OnNews() { ++news; }
  int resets = 0, returns = 0, news = 0;
  engine::SpritePtr picture;
  DESCRIBE(PooledTile, RecycleAsset, FIELDS(picture), EVENTS(OnNews, kNews))
};
DESCRIBED(PooledTile)

constexpr const char* kTile = "Assets/HotRes/UI/UI_Lobby/Tile.prefab";
constexpr const char* kClick =
    "Assets/HotRes/UI/UI_Common/UI_Common_TouchEffect/UI_Common_Fx_Click_Prefab.prefab";

class Assets : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    content = new TestContent;
    content->Write("UI/UI_Common/icon.coin.svg", kSquare);
    content->Write("UI/UI_Common/Extra.txt", "words");
    content->Write("UI/UI_Common/Intro.film", "picture icon.coin 12");
    content->Write("UI/UI_Common/Pop.anim", R"(<animation><state name="pop" length="2"/></animation>)");
    content->Write("UI/UI_Common/UI_Common_TouchEffect/UI_Common_Fx_Click_Prefab.prefab", "<template/>");
    content->Write("UI/UI_Lobby/Tile.prefab", R"(<template root="PooledTile" picture="Portrait"/>)");
    // A real font, read relative to the working directory, so the tests have to run from the root
    // of the project.
    content->Write("UI/UI_Lobby/Sign.ttf", pack::ReadFile("assets/HotRes/UI/UI_Common/display.ttf"));
    content->Write("Audio/Tune.sound", "length 3\nlute : A4 C5 E5\n");
    content->Write("SglPic/Portrait.svg", kSquare);
    // The bare file is the plain picture, @1 and @2 are its variants, and a path asks for them
    // with a bar: `Set.png|2` finds set@2.
    content->Write("SglPic/Set.svg", kSquare);
    content->Write("SglPic/Set@1.svg", kSquare);
    content->Write("SglPic/Set@2.svg", kSquare);
    content->Pack();
  }
  static void TearDownTestSuite() {
    delete content;
    content = nullptr;
  }
  void Steps(int count) {
    for (int i = 0; i < count; ++i) world.Step(0.02f);
  }
  AssetBundleModel& Model() { return Singleton<AssetBundleModel>::Ref(); }

  inline static TestContent* content = nullptr;
  engine::World world;
  // Declared after `world`, as members are initialised in this order and loading the manifest
  // steps the world.
  AssetBundleManager& assets = TestContent::Load(world);
};

TEST_F(Assets, AreFoundByPathByPlaceAndByKey) {
  assets.LoadAssetBundle("Assets/HotRes/UI/UI_Common.bundle");
  // Case does not matter in a path, and asking for .png finds a picture written as .svg.
  const auto coin = assets.LoadAsset<Sprite>("ASSETS/hotres/UI/UI_Common/icon.coin.png");
  ASSERT_TRUE(coin);
  EXPECT_EQ(coin->name, "icon.coin");
  EXPECT_EQ(engine::FindSprite("icon.coin"), coin);
  const auto pop = engine::FindAnimation("Pop");
  ASSERT_TRUE(pop);
  EXPECT_EQ(pop->states[0].length, 2);
  const auto film = assets.LoadAsset<engine::VideoClip>("assets/hotres/ui/ui_common/intro.film");
  ASSERT_TRUE(film);
  EXPECT_EQ(film->Length(), 1);
  EXPECT_FALSE(assets.LoadAsset<TextAsset>("assets/hotres/ui/ui_common/icon.coin.png"));
  EXPECT_EQ(assets.LoadAsset<TextAsset>("assets/hotres/ui/ui_common/extra.txt")->text, "words");

  EXPECT_EQ(engine::FindSprite("Portrait")->name, "portrait");  // its own bundle, not loaded before
  struct Case {
    const char* name;
    const char* found;
  };
  // The text after the bar picks the variant: 0 or something that is no number gives the plain
  // picture, while a number without a file, such as 9 or -2, gives null, shown here as an empty
  // name.
  for (const Case& row : {Case{"|2", "set@2"}, Case{"|0", "set"}, Case{"|x", "set"}, Case{"|9", ""},
                          Case{"|-2", ""}, Case{"", "set"}}) {
    const auto sprite = assets.LoadAsset<Sprite>(std::string("Assets/HotRes/SglPic/Set.png") + row.name);
    EXPECT_EQ(sprite ? sprite->name : "", row.found) << row.name;
  }
  EXPECT_FALSE(assets.LoadAsset<Sprite>("Assets/HotRes/SglPic/Set.png|1|2"));

  engine::LogRecorder log;
  EXPECT_FALSE(assets.LoadAsset<Sprite>("Assets/HotRes/SglPic/None.png"));
  EXPECT_TRUE(log.Has("LoadABFromFile assets/hotres/sglpic/none.bundle fail"));
}

TEST_F(Assets, BundlesBringTheirFonts) {
  const engine::TextStyle sign{.font = "sign", .size = 20}, usual{.size = 20};
  assets.LoadAssetBundle("Assets/HotRes/UI/UI_Lobby.bundle");
  engine::LogRecorder log;
  EXPECT_NE(engine::PreferredWidth("Wendmark", sign), engine::PreferredWidth("Wendmark", usual));
  EXPECT_FALSE(log.Has("sign"));
}

TEST_F(Assets, SoundsTellTheirLengthBeforeTheyAreRead) {
  assets.LoadAssetBundle("Assets/HotRes/Audio.bundle");
  const auto tune = assets.LoadAsset<engine::SoundClip>("Assets/HotRes/Audio/Tune.ogg");
  ASSERT_TRUE(tune);
  EXPECT_EQ(tune->length, 3);
  EXPECT_TRUE(tune->samples.empty());
  engine::LateReader::Get().Finish();
  // Three seconds give 3 * 44100 * 2 = 264600 numbers, and they are there once the late reader has
  // finished.
  EXPECT_EQ(tune->samples.size(), 3u * 44100 * 2);
}

TEST_F(Assets, TwoLoadsOfOneBundleAtATimeBothAnswer) {
  int answers = 0;
  const auto count = [&](std::shared_ptr<const Sprite> sprite) { answers += sprite ? 1 : 0; };
  assets.LoadAssetAsync<Sprite>("Assets/HotRes/SglPic/Portrait.png", {}, count);
  assets.LoadAssetAsync<Sprite>("Assets/HotRes/SglPic/Portrait.png", {}, count);
  assets.LoadAssetAsync<Sprite>("Assets/HotRes/SglPic/Set.png|1", {}, count);
  world.Step(0.02f);
  EXPECT_TRUE(assets.LoadAsset<Sprite>("Assets/HotRes/SglPic/Set.png"));  // meanwhile at once
  assets.LoadAssetAsync<Sprite>("Assets/HotRes/SglPic/None.png", {}, count);
  engine::Object& screen = engine::Object::Create("screen");
  // This request belongs to `screen`, which is gone before the picture arrives, so its callback
  // must stay silent; a call would make the sum 4.
  assets.LoadAssetAsync<Sprite>("Assets/HotRes/SglPic/Portrait.png", screen, count);
  screen.DestroyNow();
  Steps(20);
  // Two portraits and one Set@1 make 3; None.png has no bundle, and an answer with null would add
  // nothing.
  EXPECT_EQ(answers, 3);
  EXPECT_EQ(world.Routines.Count(), 0u);
}

TEST_F(Assets, PooledInstancesAreReset_ReturnedAndTakenAgain) {
  assets.LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  // With `true` the instance is made in advance: it waits inactive below the recycle root, and
  // OnReset is not called until somebody takes it.
  PooledTile* tile = assets.LoadPrefab<PooledTile>(kTile, true);
  ASSERT_TRUE(tile);
  EXPECT_TRUE(tile->picture);
  EXPECT_EQ(tile->resets, 0);
  EXPECT_FALSE(tile->Object().Active());
  EXPECT_EQ(tile->Object().Parent(), AssetBundleManager::RecycleRootTranform());
  MessageCenter::DispatchMessage(kNews);

  EXPECT_EQ(assets.LoadPrefab<PooledTile>("assets/hotres/ui/ui_lobby/tile.prefab"), tile);
  EXPECT_EQ(tile->resets, 1);
  EXPECT_TRUE(tile->Object().Active());
  EXPECT_EQ(tile->Object().Parent(), nullptr);
  MessageCenter::DispatchMessage(kNews);
  EXPECT_EQ(tile->news, 1);  // a free one hears nothing
  PooledTile* other = assets.LoadPrefab<PooledTile>(kTile);
  EXPECT_NE(other, tile);

  const int returns = other->returns;
  other->Object().Destroy();
  other->DoRecycle();  // too late: it has been told to go
  // Had it entered the pool, a later load could hand out an object about to be destroyed.
  EXPECT_EQ(other->returns, returns);

  engine::Object& screen = engine::Object::Create("screen");
  tile->Object().SetParent(&screen);
  engine::MoveLocalTo(tile->Object(), {5, 0, 0}, 0.01f);
  // Unlike DestroyNow, Destroy leaves the object in place until the world steps, which gives
  // DoRecycle time to move the tile out of the screen.
  screen.Destroy();
  tile->DoRecycle();  // saved from a screen that closes, and what moved it stops
  Steps(2);
  EXPECT_FALSE(tile->Object().Destroying());
  EXPECT_FALSE(engine::IsTweening(tile->Object()));
  tile->Object().DestroyNow();  // a free one that is gone is made anew
  PooledTile* again = nullptr;
  assets.LoadPrefabAsync<PooledTile>(kTile, {}, [&](PooledTile* made) { again = made; });
  Steps(5);
  ASSERT_TRUE(again);
  // A newly made instance is reset too when it is handed out, so OnReset prepares new and reused
  // ones alike.
  EXPECT_EQ(again->resets, 1);
}

TEST_F(Assets, KeptPoolsAreTrimmedOthersForgottenAtASceneChange) {
  assets.LoadAssetBundle("assets/hotres/ui/ui_common.bundle");
  std::vector<RecycleAsset*> clicks;
  for (int i = 0; i < 3; ++i) clicks.push_back(assets.LoadPrefab<RecycleAsset>(kClick));
  // They go back in the order 0, 1, 2. Release trims this pool to two by dropping 0, and the next
  // load takes 1: the pool gives out the one that has waited longest.
  for (RecycleAsset* click : clicks) click->DoRecycle();
  assets.LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
  assets.LoadPrefab<PooledTile>(kTile, true);
  assets.Release();
  ASSERT_EQ(Model().AssetRecyclePool.size(), 1u);
  EXPECT_EQ(Model().AssetRecyclePool.begin()->second.FreeCount(), 2u);
  EXPECT_EQ(assets.LoadPrefab<RecycleAsset>(kClick), clicks[1]);  // the oldest has gone
}

TEST_F(Assets, BundlesGoByTheirLoadType) {
  const auto loaded = [&](const char* name) { return Model().GetAssetBundleInfo(name)->AB != nullptr; };
  assets.LoadAssetBundle("assets/hotres/ui/ui_common.bundle");
  // Release treats the three bundles differently: the common one stays, that of the portrait goes,
  // and ManualRelease keeps Set until ReleaseManualReleaseAb is called.
  const auto portrait = assets.LoadAsset<Sprite>("Assets/HotRes/SglPic/Portrait.png");
  assets.LoadAsset<Sprite>("Assets/HotRes/SglPic/Set.png", AssetBundleModel::LoadType::ManualRelease);
  assets.Release();
  EXPECT_TRUE(loaded("assets/hotres/ui/ui_common.bundle"));
  EXPECT_FALSE(loaded("assets/hotres/sglpic/portrait.bundle"));
  EXPECT_TRUE(loaded("assets/hotres/sglpic/set.bundle"));
  assets.ReleaseManualReleaseAb();
  EXPECT_FALSE(loaded("assets/hotres/sglpic/set.bundle"));

  EXPECT_EQ(portrait->size.x, 8);  // what was taken lives on, and is found again
  // The same object comes back while `portrait` still owns it, so the picture does not exist twice
  // after its bundle is read again.
  EXPECT_EQ(assets.LoadAsset<Sprite>("Assets/HotRes/SglPic/Portrait.png"), portrait);
  assets.ReleaseForRestartGame();
  EXPECT_TRUE(Model().AssetBundleInfos.empty());
}

TEST_F(Assets, AThousandSceneChangesLeaveNothingBehind) {
  size_t objects = 0, living = 0, mapped = 0;
  assets.LoadAssetBundle("assets/hotres/ui/ui_common.bundle");
  for (int scene = 0; scene < 1000; ++scene) {
    assets.Release();
    world.LoadSceneNow("Lobby");
    assets.LoadAssetBundle("assets/hotres/ui/ui_lobby.bundle");
    // The first call parks a tile, the second takes it and the third, finding the pool empty,
    // makes another.
    for (int i = 0; i < 3; ++i) assets.LoadPrefab<PooledTile>(kTile, i == 0);
    assets.LoadPrefab<RecycleAsset>(kClick);  // its owner lets it die with the scene
    RecycleAsset* click = assets.LoadPrefab<RecycleAsset>(kClick);
    ASSERT_TRUE(click);
    click->DoRecycle();
    assets.LoadAssetAsync<Sprite>("Assets/HotRes/SglPic/Portrait.png", {}, [](auto) {});
    Steps(4);
    // The third scene is the yardstick, after the first two have filled pools and maps. The counts
    // at the end must equal it, so a leak of one object a scene would show as 997 too many.
    if (scene == 2)
      objects = world.LiveObjects(), living = AssetBundle::LiveAssets(), mapped = Model().AssetPathMap.size();
  }
  EXPECT_EQ(world.LiveObjects(), objects);
  EXPECT_EQ(AssetBundle::LiveAssets(), living);
  EXPECT_EQ(Model().AssetPathMap.size(), mapped);
  EXPECT_LE(Model()
                .AssetRecyclePool
                    ["assets/hotres/ui/ui_common/ui_common_toucheffect/ui_common_fx_click_prefab.prefab"]
                .totalCount(),
            3u);
}

TEST_F(Assets, DownloadedBundlesWinAndAMissingManifestStillAnswers) {
  const std::string name = "assets/hotres/sglpic/portrait.bundle";
  const auto downloaded = content->Persistent() / "Assetbundles/Android";
  EXPECT_EQ(AssetBundleModel::GetResBasePath(name), (content->Bundles() / name).string());
  std::filesystem::create_directories((downloaded / name).parent_path());
  std::ofstream(downloaded / name) << "newer";
  std::ofstream(downloaded / "Android");  // empty: does not count
  EXPECT_EQ(AssetBundleModel::GetResBasePath(name), (downloaded / name).string());
  EXPECT_EQ(AssetBundleModel::GetGlobeManifestPath(), (content->Bundles() / "Android").string());
  // The folders are shared by the suite, so the download must go before another test loads the
  // portrait.
  std::filesystem::remove_all(downloaded);

  const std::string built_in = std::exchange(AssetBundleModel::GlobeManifestPath, "/nowhere/Android");
  engine::LogRecorder log;
  bool answered = false;
  assets.LoadMainManifestAsync([&] { answered = true; });
  Steps(4);
  // The callback comes even when reading fails; whoever waits for the manifest would otherwise
  // wait forever.
  EXPECT_TRUE(answered);
  EXPECT_TRUE(log.Has("Fail load Mainmanifest's  all assets at /nowhere/Android"));
  AssetBundleModel::GlobeManifestPath = built_in;
}

TEST_F(Assets, ABundleThatWasReplacedIsReadAnew) {
  const std::string name = "Assets/HotRes/UI/UI_Common.bundle";
  const auto words = [&] {
    assets.LoadAssetBundle(name);
    const std::string text = assets.LoadAsset<TextAsset>("Assets/HotRes/UI/UI_Common/Extra.txt")->text;
    assets.UnloadAssetbundle(name);
    return text;
  };
  EXPECT_EQ(words(), "words");
  content->Write("UI/UI_Common/Extra.txt", "other words");
  content->Pack();
  EXPECT_EQ(words(), "other words");
  // Puts back the first text for tests that run later on the same content.
  content->Write("UI/UI_Common/Extra.txt", "words");
  content->Pack();
}

}  // namespace
