/*
 * Decides when to ask for a rating, sends the player to the store and judges by his absence
 * whether he rated. GotoScoreInMarket runs through the conditions, marks the one that held as used
 * and opens the dialog with two actions. OnGotoMarket leaves a mark in the settings, which
 * OnApplicationPause looks for when the app pauses and returns. The settings keys carry the user
 * id, so accounts on one device don't mix, while the two gold card flags are static members of
 * AwardController.
 */
#include "lobby/service/score_in_market.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "foundation/app_info.h"
#include "foundation/date_time.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "foundation/utility.h"
#include "lobby/main_ui_controller.h"
#include "lobby/settings_controller.h"
#include "model/battles/new_arena_model.h"
#include "model/battles/peak_model.h"
#include "model/offers/activity_model.h"
#include "model/offers/shop_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/award_controller.h"

namespace Game {

DESCRIBED(ScoreInMarket)
DESCRIBED(UILobbyMainScoreDialog)

namespace {

using engine::Settings::GetInt;
using engine::Settings::SetInt;

int User() {
  return Singleton<PlayerModel>::Ref().AccountInfo.userId;
}
int Now() {
  return static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
}

// What is kept of each account.
std::string HasRated() {
  // For user 42 this is "42HaveScoreInMarket". Changing the text of one of these keys loses what
  // devices have already stored under it.
  return fmt::format("{}HaveScoreInMarket", User());
}
std::string InStore() {
  return fmt::format("{}GotoMarket", User());
}
std::string LastInvitation() {
  return fmt::format("CloseDayTime{}", User());
}
std::string RunVictories() {
  return fmt::format("ArenaBttleWinNum{}", User());
}
std::string UsedBy(const std::string& name) {
  return fmt::format("FinishContionName{}{}", User(), name);
}

void StartCooling() {
  SetInt(LastInvitation(), Now());
}

}  // namespace

ScoreInMarket& ScoreInMarket::Instance() {
  static engine::Ref<ScoreInMarket> one;
  if (!one) {
    engine::Object& object = engine::Object::Create("ScoreInMarket");
    object.Persist();
    one = object.Add<ScoreInMarket>();
    engine::LogInfo("ScoreInMarket Created!");
  }
  return *one;
}

void ScoreInMarket::GotoScoreInMarket(bool forceDisplay) {
  // This switch holds for a forced display too; the checks below don't.
  if (!Singleton<PlayerModel>::Ref().GetFunctionIsOpen(PlayerModel::FunctionType::Func_GuideScore)) return;
  if (!forceDisplay) {
    // The order matters: JudgeShowScoreInMarket starts the cooling time when it succeeds, so it
    // must not run for someone who has already rated.
    if (JudgeHaveScoreInMarket() || !JudgeShowScoreInMarket()) return;
    // Relies on _saveName, which the successful condition has just left behind. A forced display
    // uses up no condition.
    SaveFinishContion();
    engine::Settings::Save();
  }
  Singleton<MainUIController>::Ref().OnShowGotoMarketDialog([] { Instance().OnGotoMarket(); },
                                                            OnCloseCallbackReset);
}

bool ScoreInMarket::JudgeHaveScoreInMarket() const {
  return GetInt(HasRated()) == 1;
}

// ---------------------------------------------------------------- what went well

bool ScoreInMarket::JudgeShowScoreInMarket() {
  // The order is the priority: the search stops at the first condition that holds, and only this
  // one is used up. The names become part of settings keys, so a renamed one would count as unused
  // again.
  const std::pair<const char*, Condition> conditions[] = {
      {"NewGoldHeroCard", &ScoreInMarket::ExitsNewGoldHeroCard},
      {"GoldCardRare", &ScoreInMarket::ExitsGoldCardRare},
      {"TaskOpenBattleSeriresWin", &ScoreInMarket::ExistTaskOpenBattleSeriresWin},
      {"ArenaBattleSeriresWin", &ScoreInMarket::ExistArenaBattleSeriresWin},
      {"Sign7DaysAndFirstWin", &ScoreInMarket::ExistSign7DaysAndFirstWin}};
  return std::ranges::any_of(conditions, [this](const auto& condition) {
    // Set before the call because the conditions read it to see whether they have been used. After
    // a success it keeps the name for SaveFinishContion.
    _saveName = condition.first;
    return (this->*condition.second)();
  });
}

bool ScoreInMarket::ExitsNewGoldHeroCard() {
  // Once this condition is used, the flag is dropped. During the cooling time alone it stays set,
  // so the card can still count at a later check.
  if (RecordFinishOneShow(_saveName)) AwardController::ExistsNewGoldHeroCard = false;
  if (!AwardController::ExistsNewGoldHeroCard || !JudgeThreeDayCoolingTimesIsReset()) return false;
  StartCooling();
  return true;
}

bool ScoreInMarket::ExitsGoldCardRare() {
  if (RecordFinishOneShow(_saveName)) AwardController::ExistsGoldCardRare = false;
  if (!AwardController::ExistsGoldCardRare || !JudgeThreeDayCoolingTimesIsReset()) return false;
  StartCooling();
  return true;
}

bool ScoreInMarket::ExistTaskOpenBattleSeriresWin() {
  constexpr int kWins = 5;  // in a row
  NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  // Five wins suffice, but only if the condition is unused and the cooling time is over.
  if (RecordFinishOneShow(_saveName) || !JudgeThreeDayCoolingTimesIsReset() ||
      arena.GetBattleWinCount("TaskSeriesWinNum") < kWins)
    return false;
  StartCooling();
  arena.RecordTaskOpenBattleWinCount(false);
  return true;
}

bool ScoreInMarket::ExistArenaBattleSeriresWin() {
  const PeakModel& draft = Singleton<PeakModel>::Ref();
  if (RecordFinishOneShow(_saveName) || !JudgeThreeDayCoolingTimesIsReset() || !draft.NewPeak) return false;
  // The number of wins is noted while the reward waits to be claimed, and this check then says no.
  // A later check in another state compares the noted number, so the invitation can't come before
  // the claim.
  if (draft.State() == PeakModel::PrePeakState::RewardUnclaimed) {
    SetInt(RunVictories(), draft.GetWinNum());
    return false;
  }
  const int wins = LoadConfigMgr::GetGlobalInt("evaluateArenaVictory");
  // A setting of 0 turns this condition off; otherwise every count, even 0, would be enough.
  if (wins == 0 || GetInt(RunVictories()) < wins) return false;
  StartCooling();
  // The noted wins are spent, so they can't count for another run.
  SetInt(RunVictories(), 0);
  return true;
}

bool ScoreInMarket::ExistSign7DaysAndFirstWin() {
  constexpr int kLastDay = 7, kSigned = 2;
  const NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  const bool signed_in =
      std::ranges::any_of(Singleton<ActivityModel>::Ref().ActivityList, [](const auto& activity) {
        return activity->signStats && activity->signStats->signId == kLastDay &&
               activity->signStats->signStats == kSigned;
      });
  // All must hold together: day 7 signed, the first win available, and no free discount of the day
  // in the shop.
  if (RecordFinishOneShow(_saveName) || !JudgeThreeDayCoolingTimesIsReset() || !signed_in ||
      !arena.newArena || arena.newArena->firstWinSt != NewArenaModel::FirstWinStatus::Available ||
      ShopModel::IsDayFreeDiscount())
    return false;
  StartCooling();
  return true;
}

bool ScoreInMarket::RecordFinishOneShow(const std::string& name) const {
  // The stored value is the time of use, but here it serves only as a yes or no.
  return GetInt(UsedBy(name)) > 0;
}

void ScoreInMarket::SaveFinishContion() const {
  SetInt(UsedBy(_saveName), Now());
}

bool ScoreInMarket::JudgeThreeDayCoolingTimesIsReset() const {
  constexpr int kDay = 86400;
  const int last = GetInt(LastInvitation());
  // Whole days count: 200000 seconds are 2 days, enough for a guideCooling of 2 but not of 3. A
  // stored 0 means that no invitation has been made yet.
  return last == 0 || (Now() - last) / kDay >= LoadConfigMgr::GetGlobalInt("guideCooling");
}

// ---------------------------------------------------------------- to the store and back

void ScoreInMarket::OnGotoMarket() {
  // Must be set before the store opens, since OnApplicationPause ignores a pause without this
  // mark.
  SetInt(InStore(), 1);
  Utility::OpenURL("https://play.google.com/store/apps/details?id=" + AppInfo::ApplicationIdentifier);
}

void ScoreInMarket::OnCloseCallbackReset() {
  // Both flags go, whichever condition led to the dialog, so a card won before it can't bring up
  // the next one.
  AwardController::ExistsNewGoldHeroCard = AwardController::ExistsGoldCardRare = false;
}

void ScoreInMarket::OnApplicationPause(bool paused) {
  if (GetInt(InStore()) != 1) return;
  const int64_t now = DeviceTimeMs();
  engine::LogInfo("ScoreInMarket :{}, {}, {}, {}", User(), Now(), now / 1000, paused);
  // Each call stores its time, so on return the difference is the length of the absence: 1000000
  // ms to 1025400 ms gives 25 seconds. The difference found on pausing is not used.
  const int64_t away = (now - std::exchange(_lastPause, now)) / 1000;
  if (paused) return;
  Singleton<SettingsController>::Ref().ResetResolution();
  engine::LogInfo("ScoreInMarket OnApplicationPause  pauseSec:{}", away);
  // Strictly longer: with leaveGameTime 20, 25 seconds store 1, while 20 store 0 and the player
  // can be invited again.
  SetInt(HasRated(), away > LoadConfigMgr::GetGlobalInt("leaveGameTime"));
  // Ends the visit, so later pauses are not taken for one.
  SetInt(InStore(), 0);
  engine::Settings::Save();
}

// ---------------------------------------------------------------- the question

void UILobbyMainScoreDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Without extras both actions stay as they are; the click methods test them before calling.
  if (const auto& extras = intent->GetExtras()) {
    _clickClose = extras->Get(kCloseAction);
    _clickGotoMarket = extras->Get(kGotoMarketAction);
  }
  constexpr const char* kPlatform = "GooglePlay";
  TxtTitle->SetText(Format(LanguageMgr::LanguageUI("UI_MainUI_Score_01"), kPlatform));
  TxtDes->SetText(Format(LanguageMgr::LanguageUI("UI_MainUI_Score_02"), kPlatform));
}

void UILobbyMainScoreDialog::OnExit() {
  BaseDialogLayer::OnExit();
  _clickClose = {};
}

void UILobbyMainScoreDialog::OnClickCloseLayer() {
  if (_clickClose) _clickClose();
  CloseSelf();
}

void UILobbyMainScoreDialog::OnClickGotoMarket() {
  // Copied before closing, so the call below doesn't depend on what closing does to the dialog.
  // The close action therefore runs first, then the way to the store.
  const Action go = _clickGotoMarket;
  OnClickCloseLayer();
  if (go) go();
}

}  // namespace Game
