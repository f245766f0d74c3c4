/*
 * Tries out small views one at a time, among them icons, badges, tips, trails, effects, linked
 * text and a hero's voice bubble. The tests make a view through the share manager or add a
 * component to a bare object, feed it input or data, advance frames with Step and read back the
 * objects. Models, tables and language are shared, so the fixture logs in an empty player and
 * clears the tables when it goes, and the test of linked text puts the language back.
 */
#include <algorithm>
#include <cctype>

#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/assets/bundle_file.h"
#include "engine/assets/picture_data.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "foundation/audio_mgr.h"
#include "model/cards/card_detail_model.h"
#include "model/cards/card_model.h"
#include "model/player/player_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "tests/ui/stage.h"
#include "ui/award/common_award.h"
#include "ui/dialogs/battle_card_tip_item.h"
#include "ui/parts/animator_tools.h"
#include "ui/parts/common_red_point.h"
#include "ui/parts/effect_tools.h"
#include "ui/parts/game_system_info.h"
#include "ui/parts/hyperlink_text.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/touch_events.h"
#include "ui/parts/ui_effects.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/common_hero_voice.h"
#include "ui/tiles/item_icons.h"

namespace Game {
namespace {

class SmallViews : public GameStage {
 protected:
  SmallViews() { Singleton<LoadConfigMgr>::Ref().LoadAll(); }
  ~SmallViews() override {
    Login([](Protocol::Player&) {});
    Singleton<CfgMgr>::Ref().Clear();
  }
  static void Login(const std::function<void(Protocol::Player&)>& fill) {
    Protocol::response1002 reply;
    fill(*reply.mutable_pyr());
    FillModels(reply);
  }
  template <class T>
  static T* Make(std::string_view share) {
    return UxShareManager::CreateShareUI<T>(share, LayerManager::GetInstance().GetRootCanvas());
  }
  static engine::Image* Picture(const engine::Component* view, std::string_view name) {
    return view->Object().FindBelow(name)->Get<engine::Image>();
  }
};

TEST_F(SmallViews, IconsShowANumberFromTwoOn) {
  auto* item = Make<UICommonItemIcon>(UxShareManager::ItemIcon);
  auto* stone = Make<UICommonTalentItemIcon>(UxShareManager::CommonTalentStoneIconItem);
  for (const int num : {1, 2}) {
    item->Init(120600, num);
    stone->Init(5003, num);
    EXPECT_EQ(item->Object().Find("textItemNum")->ActiveSelf(), num > 1);
    EXPECT_EQ(stone->Object().Find("Num")->ActiveSelf(), num > 1);
  }
  EXPECT_EQ(item->Object().Find("textItemNum")->Get<engine::Text>()->text, "2");
}

TEST_F(SmallViews, ButtonsReportTheirStepsUpToALimit) {
  Login([](Protocol::Player& player) { player.mutable_baseinfo()->set_beatpoints(48); });
  engine::Object& object = engine::Object::Create("Step", LayerManager::GetInstance().GetRootCanvas());
  auto& button = object.Add<engine::Button>();
  auto& log = object.Add<UILog>();
  std::string counted;
  // Starts at the 48 of the login. Step 0 does not count, the next two make 49 and 50, and the
  // fourth click stays at the limit of 50.
  for (const int step : {0, 7, 7, 7}) {
    log.StepId = step;
    button.OnPointerClick({});
    counted += std::to_string(Singleton<PlayerModel>::Ref().BaseInfo.logCount) + " ";
  }
  EXPECT_EQ(counted, "48 49 50 50 ");
}

/// Elsewhere they break anywhere, and so make fewer lines.
TEST_F(SmallViews, LinkedWordsAreKeptWholeInEnglish) {
  engine::Object& object = engine::Object::Create("Terms", LayerManager::GetInstance().GetRootCanvas());
  object.MakeRect();
  auto& terms = object.Add<HyperlinkText>();
  LanguageMgr& language = Singleton<LanguageMgr>::Ref();
  const std::string before = language.GetLanguage();
  std::vector<float> heights;
  for (const char* spoken : {"ChineseSimplified", "English"}) {
    language.SetLanguage(spoken);
    // The space added in the second round makes the text differ from the first, so it cannot be
    // mistaken for text already laid out.
    terms.SetText(std::string("<a href=terms>") + "mmmm mmmm mmmm</a>" + (heights.empty() ? "" : " "));
    // At 55 percent of the one-line width, about 6.6 letters and a space, two words of four
    // letters do not fit together: kept whole they need three lines, where breaking anywhere gets
    // by with two.
    object.SetSize({terms.PreferredWidth() * 0.55f, 300});
    heights.push_back(terms.PreferredHeight());
  }
  language.SetLanguage(before);
  EXPECT_LT(heights[0], heights[1]);
}

TEST_F(SmallViews, APlaceForAnIconGivesItBackOnce) {
  engine::Object& row = engine::Object::Create("Row", LayerManager::GetInstance().GetRootCanvas());
  auto& first = engine::Object::Create("First", &row).Add<UICommonAwardIcon>();
  auto& second = engine::Object::Create("Second", &row).Add<UICommonAwardIcon>();
  first.SetItem({120600, 2});
  UICommonAwardIcon::Dispose(row);
  second.SetItem({120601, 3});  // takes the icon that has come free
  // The same item as before the icon was given back: the place must fetch a new icon and neither
  // trust its memory nor touch the one that now belongs to second.
  first.SetItem({120600, 2});
  for (const UICommonAwardIcon* place : {&first, &second}) {
    ASSERT_EQ(place->Object().Children().size(), 1u);
    EXPECT_EQ(place->Object().GetBelow<UICommonItemIcon>()->ItemId, place == &first ? 120600 : 120601);
  }
}

TEST_F(SmallViews, AThingFollowsTheFingerAndGlidesBack) {
  engine::Object& thing = engine::Object::Create("Thing", LayerManager::GetInstance().GetRootCanvas());
  thing.MakeRect();
  thing.SetSize({100, 100});
  thing.Add<engine::Image>();
  auto& handler = thing.Add<UIEventHandler>();
  const engine::Vec3 home = thing.Position();
  const auto on_screen = [&] {
    const engine::Vec3 at = engine::Camera::Main()->WorldToScreen(thing.Position());
    // The screen position counts y from below, input from above; 720 is the screen's height.
    return fmt::format("{:.0f},{:.0f}", at.x, 720 - at.y);
  };
  // The press is in the middle of the screen, which is the middle of the thing too, so its centre
  // is expected right under the finger.
  engine::Input::Get().Press({780, 360});
  Step();
  for (const float x : {900.f, 1000.f}) {
    engine::Input::Get().Move({x, 500});
    Step();
    EXPECT_EQ(on_screen(), fmt::format("{:.0f},500", x));
  }
  engine::Input::Get().Release({1000, 500});
  Step();
  bool there = false;
  handler.MoveBackToBeginDrag([&] { there = true; });
  Step(6);
  // One check for two things: after 6 frames dragging is still off and the callback has not run;
  // after 14 both have changed.
  EXPECT_FALSE(handler.IsEnableDrag || there);
  Step(8);
  EXPECT_TRUE(handler.IsEnableDrag && there);
  EXPECT_LT(glm::length(thing.Position() - home), 1e-3f);
}

/// An animated template plays once, every time from its start, and tells of its end.
TEST_F(SmallViews, AnAnimatedTemplateGoesBackToItsPool) {
  const std::string path = AssetBundleManager::Instance().FindPath("UI_Common_Toast_Tips_Prefab");
  const auto& pool = Singleton<AssetBundleModel>::Ref().GetAssetRecyclePool(path);
  std::string told;
  const auto say = [&](const char* word) { return [&told, word] { told += word; }; };
  int frames = 0;
  for (const bool again : {false, true}) {
    AnimatorTools* shown =
        AnimatorTools::CreateAnimator(path, say("end "), {say("a"), say("b"), say("c"), say("d")});
    ASSERT_TRUE(shown);
    // FreeCount is 0 while the object is in use, so the loop below can wait for it to rise to know
    // that the animation has ended.
    EXPECT_EQ(pool.FreeCount(), 0u);
    shown->AddCallBackEvent({});  // changes nothing
    shown->CallBack1();
    shown->CallBack3();
    int lasted = 0;
    for (; lasted < 1000 && !pool.FreeCount(); ++lasted) Step();
    // The second round uses the object from the pool; an equal number of frames shows that it
    // began at the start and not where it had stopped.
    EXPECT_TRUE(!again || lasted == frames) << lasted << " " << frames;
    frames = lasted;
    // Back in the pool the object has lost its callbacks, so this logs nothing; each round gives
    // just a, c and end.
    shown->CallBack1();  // forgotten
  }
  EXPECT_GT(frames, 10);
  EXPECT_EQ(told, "acend acend ");
}

/// Each in its own stretch of space, for as long as it is enabled.
TEST_F(SmallViews, EffectsOfTheWorldStandApart) {
  // The counter is static and runs on between effects, so it gets a known start: each enabled
  // effect moves it by 10 and stands there, the first at 1010.
  UI3DEffect::LocalXIndex = 1000;
  std::vector<engine::Object*> frames;
  const auto eyes = [&] {
    Step();
    std::string places;
    for (const engine::Camera* camera : engine::Camera::All())
      if (camera->Object().Name() == "UIEffectCamera")
        places += fmt::format("{}{} ", camera->Object().LocalPosition().x,
                              camera->Object().Children().size() == 1 ? "" : "?");
    return places;
  };
  for (int i = 0; i < 3; ++i) {
    engine::Object& frame = engine::Object::Create("Frame", LayerManager::GetInstance().GetRootCanvas());
    frame.MakeRect();
    frame.SetSize({64, 64});
    frame.Add<UI3DEffect>([](UI3DEffect& effect) { effect.effectPrefab = "UI_Common_Fx_Click_Prefab"; });
    frames.push_back(&frame);
  }
  EXPECT_EQ(eyes(), "1010 1020 1030 ");
  frames[0]->SetActive(false);
  EXPECT_EQ(eyes(), "1020 1030 ");
  frames[0]->SetActive(true);
  // An effect enabled again gets the next place, 1040, and not its old 1010.
  EXPECT_EQ(eyes(), "1020 1030 1040 ");
}

TEST_F(SmallViews, ATrailHasAPointForEachFrame) {
  engine::Object& comet = engine::Object::Create("Comet");
  auto& line = comet.Add<engine::LineRenderer>();
  auto& trail = comet.Add<TrailEx>([](TrailEx& made) { made.time = 0.5f; });
  line.in_world = true;
  for (int i = 1; i <= 3; ++i) {
    comet.SetPosition({i, 0, 0});
    Step();
  }
  // Half a second at 60 frames a second is 30 points, and one more makes 31; a full second makes
  // 61 below.
  ASSERT_EQ(line.points.size(), 31u);
  EXPECT_EQ(
      fmt::format("{} {} {} {}", line.points[0].x, line.points[1].x, line.points[2].x, line.points[3].x),
      "3 2 1 0");
  trail.time = 1;
  Step();
  ASSERT_EQ(line.points.size(), 61u);
  // A new length starts the trail afresh: the oldest point is at 3, where the comet stands, and
  // not at 0.
  EXPECT_EQ(line.points.back().x, 3);
}

TEST_F(SmallViews, TalentStonesWearTheMetalOfTheirHero) {
  // The player owns no hero, so the metal cannot depend on having one.
  Login([](Protocol::Player&) {});
  auto* stone = Make<UICommonTalentItemIcon>(UxShareManager::CommonTalentStoneIconItem);
  const std::pair<int, const char*> metals[] = {{5002, "copper"}, {5001, "silver"}, {5003, "gold"}};
  for (const auto& [id, metal] : metals) {
    stone->Init(id, 1);
    EXPECT_EQ(Picture(stone, "RarityIcon")->sprite->name, std::string("ui_common_talentprism") + metal);
  }
}

TEST_F(SmallViews, AnIconTellsAboutItsItemUnlessToldNotTo) {
  auto* item = Make<UICommonItemIcon>(UxShareManager::ItemIcon);
  Step(2);
  const auto tips = [&] { return Find("ItemTips") || Find("TextDesc"); };
  item->Init(120600, 1);
  item->SetShowTips(false);
  Tap("ImageFrameBg");
  EXPECT_FALSE(tips());
  item->SetShowTips(true);
  Tap("ImageFrameBg");
  EXPECT_TRUE(tips());
  Tap("ImageFrameBg");
  Step();
  EXPECT_FALSE(tips()) << "a tap beside them takes them away";

  engine::Object& other = engine::Object::Create("Other", item->Object().Parent());
  other.MakeRect();
  other.SetSize({80, 80});
  other.SetAnchoredPosition({300, 0});
  other.Add<engine::Image>();
  int taps = 0;
  other.Add<engine::Button>().OnClick.Add(item, [&] { ++taps; });
  Tap("ImageFrameBg");
  EXPECT_TRUE(tips());
  Tap("Other");
  Step();
  EXPECT_FALSE(tips());
  EXPECT_EQ(taps, 0) << "and goes no further";
}

TEST_F(SmallViews, AnIconIsExplainedWhereItWasTappedThoughTheMouseHasMovedOn) {
  auto* item = Make<UICommonItemIcon>(UxShareManager::ItemIcon);
  item->Init(120600, 1);
  Step(2);
  const engine::Vec2 middle{780, 360}, upper_edge{780, 5};
  engine::Input& input = engine::Input::Get();
  input.Click(middle);
  input.Move(upper_edge);  // still in the frame of the tap, as when frames are slow
  Step();
  input.Move(upper_edge);
  Step(2);
  ASSERT_TRUE(Find("TipsBg"));
  EXPECT_NEAR(Find("TipsBg")->AnchoredPosition().y, -10, 0.5f);
}

TEST_F(SmallViews, AnUnknownItemIsAWarning) {
  engine::LogRecorder log;
  Make<UICommonItemIcon>(UxShareManager::ItemIcon)->Init(4711, 1);
  Make<ItemIconBig>(UxShareManager::ItemIconBig)->Init(4712, 1);
  EXPECT_TRUE(log.Has("UICommonItemIcon.Init Failed! 4711 is not exist in item table."));
  // The big icon reports itself as ItemIcon, without the Big of its class.
  EXPECT_TRUE(log.Has("ItemIcon.Init Failed! 4712 is not exist in item table."));
}

TEST_F(SmallViews, APlaceHasOneBadge) {
  engine::Object& place = engine::Object::Create("Place", LayerManager::GetInstance().GetRootCanvas());
  engine::Object& glow = engine::Object::Create("Glow", &place);
  RedPointController::CreateRedPoint(&place, RedPointType::RedImgAndNum, 0);
  EXPECT_FALSE(place.GetBelow<CommonRedPoint>(true));
  struct Case {
    RedPointType type;
    int num;
    const char* words;
  };
  // Covers both sides of the limit: 99 is written out, 100 becomes dots. The plain image has no
  // words, and the new sign does not show its number 5. Each call replaces the badge of the one
  // before, so the count below stays 1.
  for (const Case& row :
       {Case{RedPointType::RedImgAndNum, 99, "99"}, Case{RedPointType::GreenImgAndNum, 100, "..."},
        Case{RedPointType::Img, 1, ""}, Case{RedPointType::RedImgAndNewFont, 5, "新"}}) {
    RedPointController::CreateRedPoint(&place, row.type, row.num, &glow);
    ASSERT_EQ(place.GetAllBelow<CommonRedPoint>().size(), 1u);
    EXPECT_EQ(place.GetBelow<engine::Text>()->text, row.words);
    EXPECT_TRUE(glow.ActiveSelf());
  }
  // The glow is not passed here, yet goes out: it has to be remembered from the earlier calls.
  RedPointController::CreateRedPoint(&place, RedPointType::Img, 0);
  EXPECT_FALSE(place.GetBelow<CommonRedPoint>());
  EXPECT_FALSE(glow.ActiveSelf());
}

TEST_F(SmallViews, ANoteIsAsHighAsItsText) {
  auto* tip = Make<BattleCardTipItem>(UxShareManager::CardTipItem);
  const engine::Object& panel = *tip->Object().Find("root");
  const auto* words = panel.Find("txtDesc")->Get<engine::Text>();
  const engine::Object& title = *panel.Find("txtName");
  // Measured before the first fill, since the expected height below is the panel's own, plus what
  // the text has grown by, plus 50.
  const float own_text = words->Object().Size().y, own_panel = panel.Size().y;
  tip->FillUI("Title", "", "");
  tip->Refresh();
  EXPECT_EQ(panel.Size().y, 56);
  EXPECT_EQ(title.AnchoredPosition().y, -26);
  for (int frame = 0; frame < 2; ++frame) {  // the second time the text is drawn at double size
    // Needed so that both rounds are measured from the same own height of the panel.
    tip->OnReset();
    tip->FillUI("Title", "", std::string(300, 'w'));
    tip->Refresh();
    EXPECT_NEAR(panel.Size().y, own_panel + words->PreferredHeight() - own_text + 50, 0.5f);
    EXPECT_EQ(title.AnchoredPosition().y, -22);
    Step(2);
  }
}

TEST_F(SmallViews, AHeroSaysWhatItsStarsHaveUnlocked) {
  Login([](Protocol::Player& player) {
    Protocol::Role& hero = *player.add_roles();
    hero.set_rolecfgid(1001);
    hero.set_rolelv(1);
    Protocol::Card& card = *player.add_cards();
    card.set_cardid(1001);
    card.set_star(4);
  });
  const CardModel& cards = Singleton<CardModel>::Ref();
  HeroVoices voices(static_cast<const HeroCard*>(cards.Get(1001).get()));
  ASSERT_EQ(voices.VoiceList.size(), 4u) << "two for 1 and 3 stars, its likes and dislikes";
  // Next goes round: with four voices the following three differ from the first, and the fifth
  // call gives the first again.
  const VoiceItem* first = voices.Next();
  for (int i = 0; i < 3; ++i) EXPECT_NE(voices.Next(), first);
  EXPECT_EQ(voices.Next(), first);
  EXPECT_TRUE(HeroVoices(static_cast<const HeroCard*>(cards.GetUnActive(1002).get())).VoiceList.empty());
}

/// How many pixels of a sign in the battle's corner are light, in a part of it from its left to its right.
int Light(std::string key, float from, float to) {
  static const auto bundle = engine::BundleFile::Open(
      GameStage::Data() / "Assetbundles/Android/assets/hotres/ui/ui_maincommon.bundle");
  // The path into the bundle is in small letters, so the sign's name is brought to them as well.
  std::ranges::transform(key, key.begin(), [](unsigned char letter) { return std::tolower(letter); });
  const auto picture =
      engine::DecodePicture(bundle->Read("assets/hotres/ui/ui_maincommon/battle/" + key + ".png"), 1);
  int light = 0;
  // A picture that could not be decoded counts as 0 light pixels, which the checks for more than 0
  // then catch.
  for (int i = 0; picture && i < picture->pixel_width * picture->pixel_height; ++i) {
    // The column as a share of the width, from 0 up to just below 1, so a part from 0 to 1 takes
    // in the whole picture.
    const float x = static_cast<float>(i % picture->pixel_width) / static_cast<float>(picture->pixel_width);
    const uint8_t* pixel = &picture->pixels[static_cast<size_t>(i) * 4];
    if (x >= from && x < to && pixel[0] > 160) ++light;
  }
  return light;
}

TEST_F(SmallViews, ABetterLineLightsMoreBarsAndTheChargeFillsAnEmptyBattery) {
  const auto line = [](int ping) { return Light(std::string(GameSystemInfo::WifiSign(ping)), 0, 1); };
  // Each better line must have more than one and a half times the light of the next: if 300 gives
  // 100 pixels, 50 needs at least 151.
  EXPECT_GT(line(50), line(300) * 3 / 2);
  EXPECT_GT(line(300), line(999) * 3 / 2);
  EXPECT_GT(line(999), 0);
  for (const float charge : {1.f, 0.15f, 0.05f}) {
    const std::string sign(GameSystemInfo::BatterySign(charge));
    EXPECT_GT(Light(sign, 0, 0.1f), 0) << charge;
    // The left edge is lit, but the stretch from 0.2 to 0.7 has less than half of all light, so
    // even at full charge the sign is an empty battery.
    EXPECT_LT(Light(sign, 0.2f, 0.7f), Light(sign, 0, 1) / 2) << charge;
  }
}

TEST_F(SmallViews, TheBubbleOpensWhileAHeroSpeaks) {
  engine::LogRecorder log;
  auto* hero = Make<CommonHeroVoice>(UxShareManager::HeroVoice);
  engine::Object& bubble = *hero->Object().Find("DialogBox");
  const auto* words = bubble.Find("VoiceWords")->Get<engine::Text>();
  hero->SetHeroIcon("Assets/HotRes/SglPic/Hero/Hero_1003_Bust.png");
  Step(2);
  // An empty voice path keeps the bubble shut even though there are words.
  hero->OnVoicePlayStart("", "Nothing");
  EXPECT_FALSE(bubble.ActiveSelf());
  hero->OnVoicePlayStart("Assets/HotRes/Audio/Voice/none.wav", "Good evening");
  EXPECT_TRUE(bubble.ActiveSelf());
  EXPECT_EQ(bubble.Size().y, 78);
  Step(2);
  EXPECT_EQ(words->text, "Good evening");
  hero->OnVoicePlayStart("Assets/HotRes/Audio/Voice/none.wav", std::string(200, 'w'));
  EXPECT_GT(bubble.Size().y, 100);
  hero->StopVoice();
  EXPECT_FALSE(bubble.ActiveSelf());

  AudioMgr::Create();
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/audio.bundle");
  constexpr const char* kHello = "Assets/HotRes/Audio/Voice/Voice_Bright_Hello.ogg";
  // It closes with the voice; words that nobody speaks stay until they can have been read.
  for (const bool spoken : {true, false}) {
    hero->OnVoicePlayStart(spoken ? kHello : "none.ogg", std::string(60, 'w'));
    EXPECT_TRUE(bubble.ActiveSelf());
    // 4.5 seconds are past the voice but not past the reading time of 60 letters; 4 more end that,
    // too.
    Step(45, 0.1f);
    EXPECT_EQ(bubble.ActiveSelf(), !spoken);
    Step(40, 0.1f);
    EXPECT_FALSE(bubble.ActiveSelf());
  }
  hero->OnVoicePlayStart(kHello, "Good evening");
  // Plays the same clip for somebody else, so its name does not tell the two apart, and the bubble
  // must still close within 7 seconds.
  AudioMgr::PlayVocal(kHello);
  Step(70, 0.1f);
  EXPECT_FALSE(bubble.ActiveSelf()) << "somebody else has interrupted him";

  hero->PlayHeroVoice(7001);
  EXPECT_TRUE(log.Has("PlayerHeroVoice layerType is Zero!!!"));
  // Touch is opened before the press, which shrinks the portrait to 0.97 until the finger is
  // lifted.
  hero->SetOpenTouch(true);
  const engine::Vec3 middle = hero->Object().LocalToWorld({0, 0, 0});
  const engine::Vec3 screen = engine::Camera::Main()->WorldToScreen(middle);
  engine::Input::Get().Press({screen.x, 720 - screen.y});
  Step(60);
  EXPECT_NEAR(hero->Object().FindBelow("Portrait")->LocalScale().x, 0.97f, 1e-3f);
  engine::Input::Get().Release({screen.x, 720 - screen.y});
  Step(60);
  EXPECT_NEAR(hero->Object().FindBelow("Portrait")->LocalScale().x, 1, 1e-3f);
}

TEST_F(SmallViews, WordsWithoutAStyleAreReadOnPaper) {
  const auto made = engine::Template::Parse(
      R"(<template><Text text="A"/><Text style="centre" text="B"/><Text color="#ffffff" text="C"/></template>)",
      "Words");
  const auto words = made->Make()->GetAllBelow<engine::Text>();
  ASSERT_EQ(words.size(), 3u);
  // Text without a colour is dark with or without a style; a colour of its own wins.
  EXPECT_LT(words[0]->color.r, 0.2f);
  EXPECT_LT(words[1]->color.r, 0.2f);
  EXPECT_EQ(words[2]->color.r, 1);
}

}  // namespace
}  // namespace Game
