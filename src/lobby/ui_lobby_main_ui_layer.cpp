/*
 * Runs the lobby: the panels of the chosen mode, the favourite hero, the latest posts, the badges
 * and the doors to other screens. OnEnter reads the stored mode and InitUI builds from it; OnPause
 * stops the timers, and OnResume starts them again and renews what may have changed meanwhile.
 * Greetings follow one another through a single slot, popUp_, which ShowPopUp empties only while
 * the lobby is on top. The order is score, comeback award, notices, tutorial awards, tutorial, and
 * each step starts the next. InitLobbyData and SyncStatus both go by
 * MainUIModel::CurrentSelectLobby, so it must be set before them.
 */
#include "lobby/ui_lobby_main_ui_layer.h"

#include <algorithm>
#include <utility>

#include "arena/new_arena_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/world.h"
#include "engine/services/settings.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "lobby/main_ui_controller.h"
#include "lobby/notice_controller.h"
#include "lobby/panels/match_level_info.h"
#include "lobby/service/score_in_market.h"
#include "model/battles/match_level_model.h"
#include "model/battles/new_arena_model.h"
#include "model/cards/card_detail_model.h"
#include "model/cards/card_model.h"
#include "model/offers/activity_model.h"
#include "model/people/moment_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "model/player/reports.h"
#include "model/player/tutorial_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/active_task_controller.h"
#include "shop/shop_controller.h"
#include "social/friend_controller.h"
#include "tasks/achieve_task_controller.h"
#include "tasks/tutorial_controller.h"
#include "ui/award/award.h"
#include "ui/award/award_queue.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/common_red_point.h"
#include "ui/parts/html_color.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/titled_layer.h"

namespace Game {

DESCRIBED(UILobbyMainUILayer)

namespace {

// Timers are started and cancelled by name; OnPause relies on these three.
constexpr const char* kMomentsTimer = "CheckMomentsRefresh";
constexpr const char* kScoreTimer = "CheckScoreInMarket";
constexpr const char* kTutorialTimer = "CheckTriggerTutorial";
// Players with this many stars or more get no tutorial here: 99 still does, 100 does not.
constexpr int kExperiencedStars = 100;
constexpr double kStartSeconds = 1;      // between two presses that count
constexpr float kCurtainSeconds = 0.6f;  // until the lobby has been seen

/// None when the card is unknown or no hero.
std::shared_ptr<const HeroCard> FindHero(int heroId) {
  return std::dynamic_pointer_cast<const HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(heroId));
}

// The user id is part of the key, so accounts on one device keep their modes apart. The lobby
// shots write the same key by hand and must follow any change.
std::string LobbyTypeKey() {
  return "PVPSelectType_A_" + std::to_string(Singleton<PlayerModel>::Ref().AccountInfo.userId);
}

MainUIModel& MainUI() {
  return Singleton<MainUIModel>::Ref();
}

/// "#top;#bottom"
engine::MaterialPtr Gradient(const std::string& colors) {
  // "#ff0000;#0000ff" runs from red to blue. Without a semicolon, or with a half that cannot be
  // parsed, there is no material.
  const size_t middle = colors.find(';');
  engine::Color top, bottom;
  if (middle == std::string::npos || !ParseHtmlColor(colors.substr(0, middle), top) ||
      !ParseHtmlColor(colors.substr(middle + 1), bottom))
    return nullptr;
  return engine::MakeMaterial("gradient", {top.r, top.g, top.b, top.a},
                              {bottom.r, bottom.g, bottom.b, bottom.a});
}

// Gives TitledLayer its way of making top bars without having to know the lobby. The value itself
// means nothing; initialising it runs the lambda before the program starts.
const bool kTopBars = [] {
  TitledLayer::CreateTopBars = [](const TopBarsWish& wish) {
    return UILobbyMainUILayer::CreateUITopBars(wish.owner, wish.parent, wish.title, wish.state_mask,
                                               wish.on_back);
  };
  return true;
}();

}  // namespace

UIMainUITopBars* UILobbyMainUILayer::CreateUITopBars(BaseLayer* parentBaseLayer, engine::Object* parent,
                                                     const std::string& title, int stateMask,
                                                     UIMainUITopBars::PreBack onPreBack,
                                                     UIMainUITopBars::Action callback,
                                                     UIMainUITopBars::Action chanName) {
  auto* bar = AssetBundleManager::Instance().LoadPrefab<UIMainUITopBars>(
      LoadConfigMgr::GetResourceCode(TOP_BAR_ASSET_PATH));
  // Callers must expect null when the prefab cannot be loaded.
  if (!bar) return nullptr;
  UITools::AddChildToParent(parent, &bar->Object());
  bar->Object().Stretch();
  bar->Init(parentBaseLayer, title, stateMask, std::move(onPreBack), std::move(callback),
            std::move(chanName));
  return bar;
}

// ---------------------------------------------------------------- life

void UILobbyMainUILayer::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  // InitUI and SyncStatus go by this mode, so it is read before either of them.
  MainUI().CurrentSelectLobby = static_cast<MainUIModel::PVPType>(engine::Settings::GetInt(LobbyTypeKey()));
  InitUI();
  SyncStatus();
}

void UILobbyMainUILayer::InitUI() {
  // Made only when there is none, so a second call keeps the bar; OnExit gives it back.
  if (!topBars_)
    topBars_ = CreateUITopBars(
        this, TopTrans.Get(), "",
        UIMainUITopBars::PlayerInfo | UIMainUITopBars::CommonResourceInfo | UIMainUITopBars::BtnRootInfo);
  if (topBars_) topBars_->StartCheeseEvent();
  OnRefreshActiveTotalExp();
  InitLobbyData();
  Voice->SetOpenTouch(true);
  LoadPortrait(Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId);
  // Needs the top bar and the season pass in place, since it sets the coins on one and the
  // progress on the other.
  ShowResourceAnim();
  ActivityShow->OnInitUI();
  AchieveTaskItem->OnEnter(nullptr);
  CreateRedPoints();
  Welcome();
  StartMoments();
  Singleton<ShopController>::Ref().OnReq1741();  // so that the shop opens at once
}

void UILobbyMainUILayer::OnPause() {
  BaseLayer::OnPause();
  ActivityShow->OnPause();
  // Posts, score and tutorial must not act while another layer covers the lobby; OnResume starts
  // them again as needed.
  CancelInvoke(kMomentsTimer);
  CancelInvoke(kScoreTimer);
  CancelInvoke(kTutorialTimer);
}

void UILobbyMainUILayer::OnResume() {
  BaseLayer::OnResume();
  ActivityShow->OnResume();
  SyncStatus();
  CreateRedPoints();  // two badges tell of the career, and the tree keeps only one of them up to date
  StartMoments();
  GoOn();
  // The flag falls only when the check runs. If a pause cancels the timer first, the next resume
  // tries again.
  if (_triggeredScore) Invoke(kScoreTimer, 1, 0, [this] { CheckScoreInMarket(); });
  StartIdleTimer();
  // Lifts the lock between two presses, so the start button answers at once after a return.
  clickTime = 0;
  EffectTrans->SetActive(true);
}

void UILobbyMainUILayer::EnableLayer(bool enable) {
  BaseLayer::EnableLayer(enable);
  EffectTrans->SetActive(false);  // OnResume shows it again
}

void UILobbyMainUILayer::OnExit() {
  BaseLayer::OnExit();
  if (topBars_) topBars_->DoRecycle();
  // Cleared so that the next InitUI makes a new bar and does not use the recycled one.
  topBars_ = nullptr;
}

void UILobbyMainUILayer::SyncStatus() {
  // Every mode has its own idle state to report; a stored number outside the three reports
  // nothing.
  switch (MainUI().CurrentSelectLobby) {
    case MainUIModel::PVPType::Normal:
      return ReportDoing(Constant::EnumGameModelType::StandardModeIdle);
    case MainUIModel::PVPType::Arena:
      return ReportDoing(Constant::EnumGameModelType::ArenaIdle);
    case MainUIModel::PVPType::Rank:
      return ReportDoing(Constant::EnumGameModelType::RankIdle);
  }
}

// ---------------------------------------------------------------- what greets him

void UILobbyMainUILayer::PopUp(Action show) {
  // There is one slot, so a later greeting replaces one still waiting. If the lobby is covered
  // when the timer fires, the greeting stays in the slot until GoOn tries again.
  popUp_ = std::move(show);
  Invoke("PopUp", 0, 0, [this] { ShowPopUp(); });
}

void UILobbyMainUILayer::ShowPopUp() {
  // The slot is emptied before the call, because a greeting may itself call PopUp; clearing it
  // afterwards would wipe out the one that follows.
  if (popUp_ && IsOnTop()) std::exchange(popUp_, {})();
}

bool UILobbyMainUILayer::IsOnTop() const {
  return LayerManager::GetCurLayerIntent() == intent_;
}

void UILobbyMainUILayer::GoOn() {
  Invoke("GoOn", kCurtainSeconds, 0, [this] {
    // Waiting awards go first. If one of them covers the lobby, ShowPopUp finds it not on top and
    // keeps the greeting for the next resume.
    AwardQueue::GoOn();
    ShowPopUp();
  });
}

void UILobbyMainUILayer::Welcome() {
  GoOn();
  // A lobby that is merely being rebuilt skips the score, the comeback award and the notices.
  if (LayerManager::IsRebuilding()) return ShowTutorialAwards();
  // Put straight into the slot, not through PopUp, so that it waits for the curtain delay GoOn has
  // just begun.
  popUp_ = [this] {
    CheckScoreInMarket();
    // Goes through PopUp because the score check may have opened something above the lobby.
    PopUp([this] { ShowComebackAward(); });
  };
}

void UILobbyMainUILayer::ShowComebackAward() {
  // Once the server's clock has passed the award time there is nothing to show and the notices
  // come next. At the very same second the award is still shown.
  if (Singleton<PlayerModel>::Ref().AccountInfo.comebackAwardTime <
      Singleton<TimeTools>::Ref().GetServerTime())
    return ShowNotices();
  ActiveTaskController::ShowBackRewardLayer(Owned(this, [this] { ShowNotices(); }));
}

void UILobbyMainUILayer::ShowNotices() {
  if (!Singleton<PBNetMgr>::Ref().IsConnected()) {  // one complaint about the net is enough
    // Written to the slot without PopUp, whose timer would come straight back here for as long as
    // the connection is down.
    popUp_ = [this] { ShowNotices(); };             // when the lobby is on top again
    return;
  }
  Singleton<NoticeController>::Ref().GetNotice(this, [this] {
    // The answer takes time and he may have opened another screen by then, so the notices have to
    // wait for the lobby too.
    PopUp([this] {
      const Action next = Owned(this, [this] { ShowTutorialAwards(); });
      // The same step is given for both callbacks, so the chain goes on whichever of them is
      // called.
      Singleton<NoticeController>::Ref().AutoShowNoticeLayer(next, next);
    });
  });
}

void UILobbyMainUILayer::ShowTutorialAwards() {
  TutorialModel& tutorial = Singleton<TutorialModel>::Ref();
  if (!tutorial.Awards || tutorial.Awards->empty()) return CheckTutorial();
  const auto awards = tutorial.Awards;
  // Cleared before they are shown, so that a later pass through here does not show them twice; the
  // local copy is what the window uses.
  tutorial.ClearAwards();
  const Award won(*awards);  // in the bag since the act ended, and it may hold more by now
  won.Mark();
  won.Show("", true, Owned(this, [this] { CheckTutorial(); }));
}

void UILobbyMainUILayer::CheckTutorial() {
  const auto& arena = Singleton<NewArenaModel>::Ref().newArena;
  // The chain of greetings ends here for experienced players and while no arena record has come.
  // The idle flag then stays as it was.
  if (!arena || arena->star >= kExperiencedStars) return;
  PopUp([this] {
    Voice->StopVoice();  // now the prompter speaks
    Singleton<TutorialController>::Ref().CheckTriggerTutorial(TutorialController::TutorialType::Idle, "01");
    // From now on Update and OnResume keep the idle timer going.
    _triggeredTutorial = true;
    StartIdleTimer();
  });
}

void UILobbyMainUILayer::StartIdleTimer() {
  const float seconds = LoadConfigMgr::GetGlobalFloat("newbieStayTime");
  // A configured time of 0 turns the idle hint off.
  if (_triggeredTutorial && seconds > 0)
    Invoke(kTutorialTimer, seconds, 0, [this] { CheckTriggerTutorial(); });
}

void UILobbyMainUILayer::CheckTriggerTutorial() {
  // Leaves the flag up, so the next touch or resume starts another wait. Only a hint that is
  // really given lowers it.
  if (!IsOnTop() || MainUIModel::IsExistRedInMainUI()) return;
  _triggeredTutorial = false;
  Voice->StopVoice();
  Singleton<TutorialController>::Ref().TriggerTutorial(TutorialController::TutorialType::Idle);
}

void UILobbyMainUILayer::Update() {
  // Each touch starts the wait over, so the hint comes only after the whole time without one.
  if (_triggeredTutorial && engine::Input::Get().PointerPressed()) StartIdleTimer();
}

void UILobbyMainUILayer::CheckScoreInMarket() {
  _triggeredScore = false;
  ScoreInMarket::Instance().GotoScoreInMarket(false);
}

// ---------------------------------------------------------------- the mode

void UILobbyMainUILayer::InitLobbyData() {
  // All three panels leave before one enters, so no panel of the former mode stays behind.
  ArenaVicOrDef->OnLeave();
  matchInfo->OnLeave();
  standard->OnLeave();
  SetBackgroudParams();
  // The mode's number is the index, so the order of ModeSettings must follow PVPType.
  for (size_t i = 0; i < ModeSettings.size(); ++i)
    ModeSettings[i]->SetActive(i == static_cast<size_t>(MainUI().CurrentSelectLobby));
  InitStartBtn();

  const NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  // The standard and the ranked panel read the same two keys and differ only in battle type and
  // record.
  const auto season = [](PVP::BattleType type, const NewArenaModel::RankingPtr& record) {
    auto bundle = std::make_shared<Bundle>();
    bundle->Put(MatchLevelModel::BattleTypeKey, static_cast<int>(type))
        .Put(MatchLevelInfo::kRankData, record);
    return bundle;
  };
  switch (MainUI().CurrentSelectLobby) {
    case MainUIModel::PVPType::Normal:
      return standard->OnEnter(season(PVP::BattleType::Standard, arena.standard));
    case MainUIModel::PVPType::Rank:
      return matchInfo->OnEnter(season(PVP::BattleType::Ranking, arena.ranking));
    case MainUIModel::PVPType::Arena:
      return ArenaVicOrDef->OnEnter(nullptr);
  }
}

void UILobbyMainUILayer::SetBackgroudParams() {
  MainUIModel::ModeParams mode;
  MainUI().TryGetModeParams(mode);
  // A mode without a path of its own keeps the picture that is there; the title is set in any
  // case.
  if (!mode.backgroundPath.empty()) SetPicture(ImgBackground, mode.backgroundPath);
  if (!mode.modeIcon.empty()) SetPicture(ImgLobbyType, mode.modeIcon);
  TxtLobbyType->SetText(mode.title);
  TxtLobbyType->material = Gradient(mode.titleFontColor);
  // Switching between modes with the same effect lets it run on without a restart.
  if (mode.effectPath == effectPath_) return;
  effectPath_ = mode.effectPath;
  if (effectGo_) effectGo_->DestroyNow();
  if (!effectPath_.empty())
    effectGo_ = AssetBundleManager::Instance().LoadPrefabNotPool(effectPath_, EffectTrans.Get());
}

void UILobbyMainUILayer::InitStartBtn() {
  MainUIModel::StartGameParams start;
  MainUI().TryGetStartGameParams(start);
  SetPicture(ImgStarGame, start.buttonAssetPath);
  TxtStarGame->SetText(start.buttonTxt);
  const engine::MaterialPtr& words = start.free ? FreeMat : NormalMat;
  // The materials set on the layer come first; the gradient from the button's own colours serves
  // when the fitting one is missing.
  TxtStarGame->material = words ? words : Gradient(start.buttonTxtFontColor);
  // The glow is tied to the wording of the button. The check for an empty text keeps a missing
  // translation from matching an empty label.
  StarAwardEffectObj->SetActive(!start.buttonTxt.empty() &&
                                start.buttonTxt == LanguageMgr::LanguageUI("UI_Rotation_Btn04"));
}

void UILobbyMainUILayer::OnRefreshLobby(int lobbyType) {
  MainUI().CurrentSelectLobby = static_cast<MainUIModel::PVPType>(lobbyType);
  engine::Settings::SetInt(LobbyTypeKey(), lobbyType);  // at once: a program may end in any way
  engine::Settings::Save();
  InitLobbyData();
}

void UILobbyMainUILayer::OnFriendFight(FriendModel::EnumFriendMode mode, FriendModel::EnumFriendFight status,
                                       int userId, const std::string& name, const std::string& avatar) {
  Singleton<FriendController>::Ref().OnSendFriendFightEvent(mode, status, userId, name, avatar);
}

void UILobbyMainUILayer::OnMatching(int itype, int battleType, bool haveBattle) {
  const auto type = static_cast<PVP::BattleType>(battleType);
  // Anything but a cancel opens the match layer. A cancel leads back to the lineup choice, unless
  // the battle was ranked, one has been found already, or that dialog has no path or is open.
  if (itype != static_cast<int>(NewArenaModel::MatchType::CancelMatch))
    NewArenaController::ShowPVPMatchLayer(type);
  else if (type != PVP::BattleType::Ranking && !haveBattle &&
           !LayerType::TeamLineupChooseDialog.Path().empty() &&
           !LayerManager::IsOpen(LayerType::TeamLineupChooseDialog))
    Singleton<MainUIController>::Ref().OnEnterTeamLineupChoose();  // back to where he came from
}

void UILobbyMainUILayer::OnUnlockFunc(int function) {
  static constexpr const char* kWords[] = {"UI_MainUI_UnlockTaskTips", "UI_MainUI_UnlockRotationTips",
                                           "UI_MainUI_UnlockPeakTips"};
  // Functions count from 1, so 1 picks the first text and 3 the last; other numbers show nothing.
  if (function >= 1 && function <= 3) ToastManage::MakeUIText(LanguageMgr::LanguageUI(kWords[function - 1]));
}

// ---------------------------------------------------------------- the favourite hero

void UILobbyMainUILayer::LoadPortrait(int heroId) {
  const auto hero = FindHero(heroId);
  // An unknown hero leaves the former portrait and name in place.
  if (!hero || !hero->cfg) return;
  const auto& last = Battle().battleResult;
  const std::string calm = hero->cfg->GetPeakPortrait(hero->activeSkinID);
  // The triumphant picture needs a result, a win, and that he played himself; after watching a
  // battle the hero stays calm.
  Portrait->sprite = UITools::LoadObject<engine::Sprite>(
      last.HasResult && last.IsWin && !Battle().IsSpectator() ? InMood(calm, Mood::Triumphant) : calm);
  HeroName->SetText(hero->cfg->hero_name());
}

void UILobbyMainUILayer::OnFavouriteHeroChanged(int heroId) {
  LoadPortrait(heroId);
  // Otherwise the former hero would go on speaking over the new portrait.
  Voice->StopVoice();
}

void UILobbyMainUILayer::OnRefreshSkinEvent(const std::shared_ptr<BaseCard>& card) {
  const int favourite = Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId;
  // Other heroes' skins do not show in the lobby, so only the favourite's reloads the portrait.
  if (card && card->id == favourite) LoadPortrait(favourite);
}

void UILobbyMainUILayer::OnDialogClicked() {
  const auto hero = FindHero(Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId);
  if (!hero) return;
  // The voices are kept from tap to tap and made anew only when the favourite has changed.
  if (!heroVoices_ || heroVoices_->Id != hero->id) {
    heroVoices_ = std::make_shared<HeroVoices>(hero.get());
    Voice->SetHeroVoices(heroVoices_);
  }
  Voice->OnClickHeroVoice();
}

// ---------------------------------------------------------------- the season pass, and what a battle has won

void UILobbyMainUILayer::OnRefreshActiveTotalExp() {
  // The pass panel is always handed a bundle, an empty one if the intent came without.
  if (!intent_->GetExtras()) intent_->PutExtras(Bundle());
  WarOrderItem->OnEnter(intent_->GetExtras());
}

void UILobbyMainUILayer::OnResetTaskProgressFunc() {
  WarOrderItem->SetProgressInfo();
}

void UILobbyMainUILayer::OnUpdateActiveTask(engine::Args order) {
  constexpr int kAboveScreens = 21;
  // No order or a low one such as 5 gives 21; a higher one such as 30 is taken as it is.
  WarOrderItem->UpSortingOrder(std::max(kAboveScreens, order.empty() ? 0 : order[0].To<int>()));
}

// Lets the gold and the pass points of the last battle fly to their places. Watched battles and
// types that are not rated are left out.
void UILobbyMainUILayer::ShowResourceAnim() {
  PvpSceneModel& battle = Battle();
  auto& result = battle.battleResult;
  if (battle.IsTvForResource || battle.IsWatchForResource || !result.GameResult) return;
  constexpr PVP::BattleType kRated[] = {PVP::BattleType::Training, PVP::BattleType::Standard,
                                        PVP::BattleType::Peak, PVP::BattleType::Ranking};
  if (std::ranges::count(kRated, result.type) == 0) return;
  const Protocol::GameResult& won = *result.GameResult;
  const int gold =
      won.wingold() + won.fsgold() + won.goldenpassgold() + won.firstwingold() + won.difficultupgold();
  ResourceAnimController& flights = Singleton<ResourceAnimController>::Ref();
  constexpr int kPassFlight = 12, kCoinFlight = 13;
  if (gold > 0) {
    const int coins = Singleton<ItemModel>::Ref().GetMyCoin();
    // The purse already holds the winnings, so the bar first steps back: 500 coins with 30 won
    // show 470. The result never falls below 0, and the inner max keeps the upper bound of clamp
    // from dropping under the lower one.
    if (topBars_) topBars_->SetCoin(std::clamp(coins - gold, 0, std::max(0, coins)));
    flights.AddEventID(kCoinFlight, false);
    flights.Play(coins, gold);
  }
  int exp = 0;
  for (const auto* gained : {&won.excas(), &won.incas()})
    if (!gained->empty()) exp += gained->begin()->second;
  if (exp > 0) {
    WarOrderItem->SetProgressInfo();
    flights.AddEventID(kPassFlight, false);
    // Passes the new total and the gain: 570 before and 30 won give 600 and 30.
    flights.Play(exp + result.lastExp, exp);
  }
  // Dropped once shown, so that entering the lobby again does not repeat the flight.
  result.GameResult.reset();
}

// ---------------------------------------------------------------- posts

void UILobbyMainUILayer::StartMoments() {
  const float configured = LoadConfigMgr::GetGlobalFloat("worldMomentsRefreshCheckInterval");
  // Asks at once and then at the configured interval, or every 10 seconds if that is 0 or less.
  Invoke(kMomentsTimer, 0, configured > 0 ? configured : 10, [this] { CheckMomentsRefresh(); });
}

void UILobbyMainUILayer::CheckMomentsRefresh() {
  // A hint that ends below his circle brings the lobby back to life: what he has read there must stay.
  if (LayerManager::IsOpen(LayerType::CircleLayer)) return;
  Singleton<FriendController>::Ref().OnReq1933(0, false, MomentModel::CircleType::WorldChannel);
}

void UILobbyMainUILayer::OnRefreshMomentListEvent(MomentModel::CircleType circle) {
  // The lobby shows the world channel alone; news from other circles is ignored.
  if (circle != MomentModel::CircleType::WorldChannel) return;
  const auto posts = Singleton<MomentModel>::Ref().Match<MomentModel::TweetModel>(
      MomentModel::CircleType::WorldChannel, MomentItems.size());
  for (size_t i = 0; i < MomentItems.size(); ++i) {
    // With two posts and three items, the third is emptied and hidden, so no old post lingers.
    MomentItems[i]->SetMoment(i < posts.size() ? posts[i] : nullptr);
    MomentItems[i]->Object().SetActive(i < posts.size() && posts[i]);
  }
}

// ---------------------------------------------------------------- badges

void UILobbyMainUILayer::CreateRedPoints() {
  // Counts come first, so that the badges made below start from present numbers.
  RedPointLeaf::CountAll();
  static constexpr std::string_view kEntries[] = {RedPointConst::shop, RedPointConst::drawCarl,
                                                  RedPointConst::collect, RedPointConst::achieveTask};
  // The places in RedTransfrom must follow the order of kEntries. A shorter list on the layer just
  // gets fewer badges, and a place without a highlight gets no glow.
  for (size_t i = 0; i < std::size(kEntries) && i < RedTransfrom.size(); ++i) {
    CommonRedPoint* badge = RedPointController::CreateRedPoint(
        RedTransfrom[i].Get(), kEntries[i], i < HighlightEffect.size() ? HighlightEffect[i].Get() : nullptr);
    if (badge) badge->ShowRedPoint();  // a new one would leave its glow to the next change
  }
  RedPointController::CreateRedPoint(SignRedPointTran.Get(), RedPointConst::active);
  RedPointController::CreateRedPoint(RankingRedPointTran.Get(), RedPointConst::ranking);
  RedPointController::CreateRedPoint(TaskRedPointTran.Get(), RedPointConst::task);
}

void UILobbyMainUILayer::RefreshActivity() {
  // Brought up to date before ActivityShow and the badges are drawn again.
  Singleton<ActivityModel>::Ref().InitActiviyConfig();
  ActivityShow->OnInitUI();
  AchieveTaskItem->OnEnter(nullptr);
  CreateRedPoints();
}

void UILobbyMainUILayer::OnRefreshPlayerInfo(engine::Args gain) {
  // Called with a gain, the portrait is left alone; without one the whole player may have changed.
  if (gain.empty())
    LoadPortrait(Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId);  // perhaps after a new login
  OnRefreshSignEvent();
}

// ---------------------------------------------------------------- doors

void UILobbyMainUILayer::OnClickStartGame() {
  // Closes a running hint even when the press itself turns out not to count.
  Singleton<TutorialController>::Ref().CloseTutorial(true);
  const double now = engine::World::Get().Time.now;
  // After a press at 10.0 one at 10.8 is dropped and one at 11.2 counts. Dropped presses do not
  // move clickTime, so quick tapping cannot prolong the lock; 0 means there was no press yet.
  if (clickTime > 0 && now - clickTime <= kStartSeconds) return;
  clickTime = now;
  Singleton<MainUIController>::Ref().OnEnterGameScene();
}

// The badge is set to zero only when it shows something, so opening the dialog without news sends
// nothing.
void UILobbyMainUILayer::OnClickSelectLobbyType() {
  Singleton<MainUIController>::Ref().OnShowSelectLobbyDialog();
  // The dialog has shown the news already.
  if (Singleton<RedPointModel>::Ref().GetRedPointNumByRedPosType(RedPosType::Ranking) > 0)
    RedPointController::OnSyncStateRedPosProto(RedPosType::Ranking, 0);
}

void UILobbyMainUILayer::OnClickEnterShop() {
  Singleton<MainUIController>::Ref().OnShowShopLayer();
}
void UILobbyMainUILayer::OnClickEnterDrawCard() {
  Singleton<MainUIController>::Ref().OnShowCardPool(0);
}
void UILobbyMainUILayer::OnClickEnterCard() {
  Singleton<MainUIController>::Ref().OnShowCollect();
}
void UILobbyMainUILayer::OnClickEnterCareer() {
  AchieveTaskController::OpenAchieveLayer();
}
void UILobbyMainUILayer::OnClickEnterTask() {
  ActiveTaskController::ShowTaskLayer();
}

}  // namespace Game
