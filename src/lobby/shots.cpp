/*
 * Sets up the lobby and the screens around it with made-up data, so that --shot has something to
 * picture. The helpers build protobuf messages and hand them to the models, much as answers of a
 * server would arrive. Open joins them in a fixed order: the models first, then the stored mode,
 * then the screen, and the posts last. Each ShotOf pairs a name with the steps that lead to its
 * picture; several change the models again after Open and then dispatch an event or open a dialog,
 * so that the change is seen.
 */
#include <google/protobuf/any.pb.h>

#include "config/load_config_mgr.h"
#include "engine/services/settings.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "lobby/main_ui_controller.h"
#include "lobby/panels/star_info.h"
#include "lobby/panels/ui_main_ui_star_reward.h"
#include "lobby/ui_lobby_main_ui_layer.h"
#include "model/battles/arena_events.h"
#include "model/battles/new_arena_model.h"
#include "model/battles/peak_model.h"
#include "model/offers/achieve_task_model.h"
#include "model/offers/active_task_model.h"
#include "model/offers/activity_model.h"
#include "model/people/moment_model.h"
#include "model/player/item_model.h"
#include "model/player/marquee_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Response/CommonResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/curtain_up.h"
#include "ui/parts/living_hero.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/sample_words.h"
#include "ui/stack/shot_of.h"

// The lobby on a lively evening, for --shot.

namespace Game {
namespace {

using PVPType = MainUIModel::PVPType;

// Fills the season pass, both season records, the arena road and the peak run. It needs no open
// screen, so kStars and kBars use it without the lobby.
void PlaySeason() {
  Protocol::Active pass;
  pass.set_allexp(570);
  pass.set_seasonid(1);
  pass.set_pstate(1);
  // Pairs of level and award type: type 1 reaches level 4, type 2 stops at level 3.
  for (const auto& [level, type] : {std::pair{1, 1}, {2, 1}, {3, 1}, {4, 1}, {1, 2}, {2, 2}, {3, 2}}) {
    Protocol::ActiveRecord& record = *pass.add_awards();
    record.set_activelv(level);
    record.set_awardtype(type);
    record.set_receivestate(1);
  }
  Singleton<ActiveTaskModel>::Ref().ParseActive(pass);

  Protocol::Ranking season;
  season.set_score(14);
  season.set_maxscore(14);
  season.set_rank(4);
  season.set_month("2026-12");
  season.set_extrarate(1);
  season.set_freetimes(3);
  NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  arena.ParseRanking(season);
  // The same message serves the standard record. Only the score and the extra rate change; the
  // highest score of 14, the rank, the month and the free times carry over.
  season.set_score(39);
  season.set_extrarate(0);
  arena.ParseStandard(season);
  Protocol::NewArena road;
  road.set_stars(4);
  road.set_starlv(3);
  arena.ParseNewArena(road);

  Protocol::NewPeak run;
  run.set_currstate(2);
  run.set_nextrefreshtime(1);
  run.set_monthtotalwins(23);
  // The field is repeated, so each call appends one result and the order is kept.
  for (const int result : {1, 1, 0, 1}) run.add_battleresult(result);
  Singleton<PeakModel>::Ref().SetNewPeak(run);
}

void BeginChapter() {
  Protocol::AchievementTask chapter;
  chapter.set_chapter(2);
  Protocol::Task& last = *chapter.add_tasks();
  last.set_id(1102);
  last.set_step(1);  // stars
  AchieveTaskModel& career = Singleton<AchieveTaskModel>::Ref();
  career.UpdateAchievementTask(chapter);
  // Set by hand from the same message, so that the highest chapter and the one just passed in are
  // both 2.
  career.curMaxChapter = chapter.chapter();
}

// The duel mode gets 2 here, while the caller picks the value for peak. A shot that wants other
// values must set them after Open, which calls this with 2.
void OpenFunctions(int ranked) {
  auto& functions = Singleton<PlayerModel>::Ref().functionSweitchMap;
  functions["duelModeSwitch"] = 2;
  functions["peakModSwitch"] = ranked;
}

void Announce() {
  const int64_t now = Singleton<TimeTools>::Ref().GetServerTime();
  Protocol::Marquee news;
  news.set_mid("week");
  // The times are taken from the server's clock: begun a minute ago and over in an hour, so the
  // news is current whenever the shot is taken.
  news.set_st(static_cast<int>(now - 60));
  news.set_et(static_cast<int>(now + 3600));
  news.set_interval(60);
  news.set_msg(SampleWords("点灯周：周日之前，每场排位赛金币翻倍",
                           "Lantern week: double coins in every ranked battle until Sunday"));
  Singleton<MarqueeModel>::Ref().Update(news);

  ActivityModel& activities = Singleton<ActivityModel>::Ref();
  Protocol::SignStats days;
  days.set_signid(3);
  days.set_section(1);
  activities.ParseSignActivity(1, &days);
  activities.ParseCommonActivity(3, {});
  activities.SetInitActivity();
  // Comes last, when the sign-in days and the common activity are both in the model.
  activities.InitActiviyConfig();
}

void Post() {
  google::protobuf::RepeatedPtrField<google::protobuf::Any> posts;
  // One post in Latin letters and one in Chinese, whatever the language of the shot, so that both
  // scripts are seen side by side.
  for (const auto& [name, words] :
       {std::pair{"Tobin", "Ten wins in a row! The owl owes me a coin."}, {"林小满", "今晚一起排位吗？"}}) {
    Protocol::Tweet post;
    post.set_nickname(name);
    post.set_content(words);
    // Parse takes a list of Any, so each tweet is packed into one together with its type.
    posts.Add()->PackFrom(post);
  }
  constexpr auto kWorld = MomentModel::CircleType::WorldChannel;
  Singleton<MomentModel>::Ref().Parse(0, posts.size(), posts, kWorld);
  // The lobby fills its post items in a handler and not while it opens, so filling the model alone
  // would not show them.
  MessageCenter::DispatchMessage(kMomentsRefreshed, kWorld);
}

// Returns the lobby, or null if it is not there; shots that go on to use it check first.
UILobbyMainUILayer* Open(PVPType mode) {
  PlaySeason();
  BeginChapter();
  OpenFunctions(2);
  Announce();
  const int user = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  // UILobbyMainUILayer::OnEnter reads the mode from this key, so it must be written before the
  // layout is shown. Prefix and user id have to match LobbyTypeKey there, or the shot opens in
  // another mode.
  engine::Settings::SetInt("PVPSelectType_A_" + std::to_string(user), static_cast<int>(mode));
  Singleton<MainUIController>::Ref().ShowMainUILayout();
  // Follows the layout, because the event is of use only to a lobby that is already there.
  Post();
  return LayerManager::GetLayer<UILobbyMainUILayer>(LayerType::UI_Lobby_Main_Prefab);
}

const ShotOf kRanked(
    "UI_Lobby_Main_Prefab",
    [] {
      // A tap on the hero, so that he speaks in the picture.
      if (auto* lobby = Open(PVPType::Rank)) lobby->OnDialogClicked();
    },
    3);
const ShotOf kStandard("lobby.standard", [] { Open(PVPType::Normal); });
const ShotOf kTapped(
    "lobby.tapped",
    [] {
      // The tapped animation starts two seconds after the lobby has opened, and once only.
      if (auto* lobby = Open(PVPType::Normal))
        lobby->Invoke("Tap", 2, 0, [lobby] { lobby->Object().GetBelow<LivingHero>()->Play("calm.tapped"); });
    },
    3);
const ShotOf kPrize("lobby.season", [] {
  Open(PVPType::Normal);
  NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  // Works on a copy of what PlaySeason stored, so last month's score of 19 is added and the other
  // values stay.
  Protocol::Ranking season = *arena.ranking;
  season.set_lastmonthscore(19);
  arena.ParseRanking(season);
  MessageCenter::DispatchMessage(kArenaTold);
});
const ShotOf kArena("lobby.arena", [] { Open(PVPType::Arena); });
const ShotOf kSeven(
    "lobby.seven",
    [] {
      Open(PVPType::Arena);
      Protocol::NewPeak run;
      run.set_currstate(3);
      run.set_currmultiple(2);
      // Seven ones and a single zero. This fresh run takes the place of the one from PlaySeason,
      // whose month total is not carried over.
      for (const int result : {1, 1, 1, 0, 1, 1, 1, 1}) run.add_battleresult(result);
      Singleton<PeakModel>::Ref().SetNewPeak(run);
      MessageCenter::DispatchMessage(kArenaTold);
    },
    2);
const ShotOf kMenu("lobby.menu", [] {
  if (auto* lobby = Open(PVPType::Rank))
    if (auto* bar = lobby->Object().GetBelow<UIMainUITopBars>()) bar->Call("OnClickOtherBtn");
});
const ShotOf kStars("UI_MianUI_StarReward_Prefab", [] {
  PlaySeason();
  engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
  // Here the panel hangs straight on the root canvas, without a lobby below it.
  if (auto* panel = UIMainUIStarReward::Load(*canvas)) panel->OnEnter(nullptr);
  if (engine::Object* arc = UITools::LoadPrefab(LoadConfigMgr::GetResourceCode("UI_Lobby_StarArc"), canvas)) {
    arc->SetAnchoredPosition({500, 0});
    arc->Get<StarInfo>()->StarNum = 3;
  }
});
/// The curtain closes over it.
const ShotOf kCurtain("lobby.curtain", [] {
  // The lobby's own curtain is put away first, so that the one of the loading layer is what
  // closes.
  if (auto* lobby = Open(PVPType::Rank)) lobby->Object().GetBelow<CurtainUp>()->Object().SetActive(false);
  GameSceneManager::Instance().CreateLoadingLayer(SceneType::LoadingScene);
});
const ShotOf kModes("UI_MainUI_LobbyType_Prefab", [] {
  Open(PVPType::Rank);
  Singleton<MainUIController>::Ref().OnShowSelectLobbyDialog();
});
const ShotOf kLocked("lobby.modes.locked", [] {
  Open(PVPType::Normal);
  // Open has set both switches to 2, so they are lowered after it and before the dialog opens.
  OpenFunctions(1);
  Singleton<PlayerModel>::Ref().functionSweitchMap["duelModeSwitch"] = 1;  // there are stars enough for it
  Singleton<MainUIController>::Ref().OnShowSelectLobbyDialog();
});
/// All forms of the bar, one below the other.
const ShotOf kBars("lobby.bars", [] {
  PlaySeason();
  engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
  const std::pair<int, std::string> forms[] = {{7, ""},
                                               {72, SampleWords("邮件", "Mail")},
                                               {24, SampleWords("好友", "Friends")},
                                               {138, SampleWords("持光伊尔卡", "Ilka of the Rays")}};
  float top = 0;
  for (const auto& [mask, title] : forms) {
    engine::Object& place = engine::Object::Create("Bar", canvas);
    place.MakeRect();
    // Anchored to both ends of the top edge with no extra width, so each bar is as wide as the
    // canvas and hangs down from its top.
    place.SetAnchors({0, 1}, {1, 1});
    place.SetPivot({0.5f, 1});
    place.SetSizeDelta({0, 74});
    place.SetAnchoredPosition({0, -top});
    // The bar with mask 72 gets a last action that does nothing but is not empty; the others get
    // an empty one.
    UILobbyMainUILayer::CreateUITopBars(nullptr, &place, title, mask, {}, {},
                                        mask == 72 ? [] {} : UIMainUITopBars::Action());
    // Bars are 74 high and start at 0, 120, 240 and 360, which leaves a gap of 46 between them.
    top += 120;
  }
  Protocol::AwardMsg stones;
  stones.mutable_bagitem()->set_itemid(5003);
  stones.mutable_bagitem()->set_itemnum(36);
  // The stones are put in the bag before the event names their id, so that whoever hears it finds
  // the 36 there.
  Singleton<ItemModel>::Ref().ParseAward(stones);
  MessageCenter::DispatchMessage(kTalentStoneShown, 5003);
});

}  // namespace
}  // namespace Game
