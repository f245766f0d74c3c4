/*
 * Shows one finished battle as a row of a list, seen from a given user's side. Show first returns
 * the borrowed tiles and name, then keeps what a later click needs and draws result, lineups and
 * opponent. A click on the video button passes the checks for a record, its age and a cooldown
 * before the watch dialog opens. Reset serves both reuse and destruction of the row.
 */
#include "lobby/profile/ui_battle_profile_item.h"

#include "battle/core/pvp_scene_model.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/world.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/battles/battle_names.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "social/friend_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {

DESCRIBED(UIBattleProfileItem)

namespace {

constexpr int kSecondsOfADay = 24 * 60 * 60;

int DaysKept() {
  return LoadConfigMgr::GetGlobalInt("fightRecordTimeLimit");
}

// With a limit of 7 days, an age of 604800 seconds is exactly 7 and still allowed, while 691200
// seconds is 8 and forbidden.
bool IsVideoForbidden(int time) {
  return (Singleton<TimeTools>::Ref().GetServerTime() - time) / kSecondsOfADay > DaysKept();
}

}  // namespace

std::string UIBattleProfileItem::MatchTypeText(int battleType) {
  return NameOf(static_cast<PVP::BattleType>(battleType));
}

void UIBattleProfileItem::Show(const Protocol::BattleRecord& record, int userId) {
  // A reused row still holds tiles and a name from its former battle; without this, new ones would
  // be added beside them.
  Reset();
  userId_ = userId;
  time_ = record.time();
  tvid_ = record.tvid();
  duel_ = FightingADuelModel::OfRecord(record, userId);
  // There are only two outcomes here: any winner other than this user counts as a defeat.
  const bool won = record.winnerid() == userId;
  SetPicture(Result, won ? "UI_Lobby_Profile_4Win" : "UI_Lobby_Profile_4defeat");
  BattleResultTxt->SetText(
      LanguageMgr::LanguageUI(won ? "UI_ProfileLayer_Prefab_16" : "UI_ProfileLayer_Prefab_17"));
  BattleResultTxt->color = won ? VictoryColor : DefeatColor;
  MatchTypeTxt->SetText(MatchTypeText(record.ty()));
  TimeTools::SetTimeText(*TimeTxt, record.time());
  // The grey button can still be pressed; the click then explains how long records are kept.
  SetPicture(PlayVideoButton->Object().Get<engine::Image>(),
             IsVideoForbidden(time_) ? "button.secondary.disabled" : "button.secondary.normal");
  // Beside the result of a battle, whose scene still stands, none can begin.
  PlayVideoButton->Object().SetActive(Screens::Get().Where() != Screens::Place::Battle);

  const Protocol::BattleRecordLineup *mine = nullptr, *theirs = nullptr;
  // Sorts by user id, not by position. If several lineups belong to other players, the last one is
  // shown on the right.
  for (const Protocol::BattleRecordLineup& lineup : record.lineups())
    (lineup.userid() == userId ? mine : theirs) = &lineup;
  if (mine) CreateLineup(*mine, *LeftLineupTrans);
  // Each evening has another star.
  const int heroes = mine ? mine->roleids_size() : 0, place = heroes ? record.time() / 60 % heroes : 0;
  // The hero is chosen by the minute of the battle, so a redraw picks the same one. With four
  // heroes, 6060 / 60 = 101 and 101 % 4 = 1, the second hero. Without heroes, place stays 0 and no
  // remainder by zero is taken.
  const auto* star = heroes ? Cfg_Hero_JsonReader::GetConfig(mine->roleids(place)) : nullptr;
  // The list of skins may be shorter than that of heroes; a hero beyond its end gets skin 0.
  const int skin = star && place < mine->skins_size() ? mine->skins(place) : 0;
  SetPicture(Star, star ? InMood(star->GetPeakPortrait(skin), won ? Mood::Triumphant : Mood::Hurt) : "");
  // Without an opponent the right side and the name stay empty, as Reset left them.
  if (!theirs) return;
  CreateLineup(*theirs, *RightLineupTrans);
  PlayerNameFactory::OnCreatePlayerName(playerNameBase_, PlayerNameRoot.Get(), theirs->nickname(),
                                        theirs->userid(), 16, "#7C421F");
}

void UIBattleProfileItem::CreateLineup(const Protocol::BattleRecordLineup& lineup, engine::Object& parent) {
  for (int i = 0; i < lineup.roleids_size(); ++i) {
    auto* tile = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, &parent);
    if (!tile) return;
    tile->Init(lineup.roleids(i), -1, i < lineup.skins_size() ? lineup.skins(i) : -1);
    tile->HideLv(true);  // his, not those of the player's own heroes
    tile->HideStar();
    tile->HideRarity(true);
    tile->SetTalentActive(false);
  }
}

void UIBattleProfileItem::Reset() {
  // The cooldown belongs to the battle shown, so a reused row starts without one.
  _clickTVTime = kLongAgo;
  PlayerNameFactory::OnReleasePlayerName(playerNameBase_);
  // Searches the whole row, so the tiles of both lineups go back without a list of them being
  // kept.
  for (CommonCardSimple* tile : Object().GetAllBelow<CommonCardSimple>()) tile->DoRecycle();
}

void UIBattleProfileItem::OnPlayVideoButtonClicked() {
  // Without a record id, or while a recording is already playing, the press is ignored silently.
  if (tvid_.empty() || Battle().IsTv) return;
  if (IsVideoForbidden(time_)) {
    AudioMgr::PlayEffect("UiCardError");
    ToastManage::MakeUIText(Format(LanguageMgr::LanguageUI("UI_ProfileLayer_Prefab_18"), DaysKept()));
    return;
  }
  const double now = engine::World::Get().Time.now;
  // With a cooldown of 5, a press at 100 blocks those up to and including 105. kLongAgo lies so
  // far back that the first press passes.
  if (now - _clickTVTime <= LoadConfigMgr::GetGlobalInt("friendWatchCooldownTime")) return;
  _clickTVTime = now;
  // The dialog gets the id of the logged-in player, which differs from userId_ when the row
  // belongs to somebody else's profile.
  FriendController::ShowWatchTvDialog(duel_, Singleton<PlayerModel>::Ref().AccountInfo.userId);
}

}  // namespace Game
