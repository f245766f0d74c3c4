/*
 * Fills a one-page profile from the PlayerProfile that the opening intent carries. OnEnter keeps
 * it, decides whether it is the logged-in player's own, then shows identity, ranks and the hero
 * list; without a profile it stops there. The tab callback feeds one shared List, and the hero and
 * equipment rows are built when their tab finds them empty. Name, sign and avatar events redraw
 * the identity from PlayerModel, not from the kept profile. OnExit gives the avatar back and
 * clears the profile's caches.
 */
#include "lobby/profile/profile_layer.h"

#include <numeric>

#include "cards/collecting_controller.h"
#include "config/rank_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "lobby/player_controller.h"
#include "lobby/profile/ui_battle_profile_item.h"
#include "lobby/profile/ui_profile_item.h"
#include "model/battles/match_level_model.h"
#include "model/player/player_model.h"
#include "model/player/player_profile.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/picture.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(ProfileLayer)

std::string ProfileLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("profile_1");
}

void ProfileLayer::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  profile_ = intent->Extras().Get(kProfile);
  if (!profile_) return;
  // Decided once per entry. It switches the OwnOnly object, lets the click handlers open their
  // dialogs and lets ShowChange redraw.
  own_ = profile_->userId == Singleton<PlayerModel>::Ref().AccountInfo.userId;
  ShowIdentity();
  ShowRanks();
  // The callback is handed over before a tab is selected, so that selecting Hero can already fill
  // the list.
  Lists->Collect([this](UITabEntry& one) { ShowList(one.TabIndex); });
  Lists->SelectTabEntry(Hero);
}

void ProfileLayer::ShowIdentity() {
  NameTxt->SetText(profile_->nickname);
  SignTxt->SetText(profile_->sign);
  IDTxt->SetText(Format(LanguageMgr::LanguageUI("UI_ProfileLayer_Prefab_19"), profile_->userId));
  OwnOnly->SetActive(own_);
  ImgHeart->SetActive(profile_->attention);
  // The avatar is borrowed once and then only given new data. Creation may yield null, so each use
  // tests it.
  if (!playerAvatar_)
    playerAvatar_ = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, AvatarTrans.Get());
  if (playerAvatar_) playerAvatar_->Init(profile_->avatarID, profile_->avatarFrameID);
  // The first pair spells out its type, and the braced ones below take theirs from it. A new row
  // needs only a text and a number.
  for (const auto& [text, number] : {std::pair(TotalLoginDaysTxt, profile_->loginDays),
                                     {TotalHerosTxt, profile_->roleCollect},
                                     {TotalEquipsTxt, profile_->equipCollect},
                                     {TotalEmotionsTxt, profile_->emojiCollect},
                                     {PeekWinNumsTxt, profile_->accWins},
                                     {PeekAllWinNumTxt, profile_->totalWins},
                                     {ArenaWinNumsTxt, profile_->winCount},
                                     {ArenaStarsTxt, profile_->stars}})
    text->SetText(std::to_string(number));
}

/// What the player has changed in the dialogs above.
void ProfileLayer::ShowChange() {
  // The events tell of the logged-in player, so somebody else's page must not take over these
  // values.
  if (!own_) return;
  const PlayerModel& player = Singleton<PlayerModel>::Ref();
  NameTxt->SetText(player.AccountInfo.nickname);
  SignTxt->SetText(player.BaseInfo.sign);
  if (playerAvatar_) playerAvatar_->Init(player.BaseInfo.avatarID, player.BaseInfo.avatarFrameID);
}

void ProfileLayer::ShowRanks() {
  std::vector<std::string> months;  // of the seasons, as they come: this one first
  // Takes what follows the first dash: "2026-12" gives "12" for the localized format. A month
  // without a dash is left out, so the options may be fewer than the records.
  for (const Protocol::ArenaRecord& season : profile_->standardRecords)
    if (const size_t dash = season.month().find('-'); dash != std::string::npos)
      months.push_back(
          Format(LanguageMgr::LanguageUI("UI_ProfileLayer_Prefab_21"), season.month().substr(dash + 1)));
  DropdownDate->SetOptions(std::move(months));

  // Only the first ranked record counts. The pointer looks into profile_, which stays alive while
  // the page holds it.
  const Protocol::ArenaRecord* ranked =
      profile_->rankRecords.empty() ? nullptr : &profile_->rankRecords.front();
  // The order is that of UnOpenFunObj and OpenFunObj, which both need three entries. A ranked
  // record without a victory still counts as not opened.
  const bool open[] = {profile_->winCount > 0, profile_->accWins > 0, ranked && ranked->winbattlecount() > 0};
  for (size_t i = 0; i < std::size(open); ++i) {
    UnOpenFunObj[i]->SetActive(!open[i]);
    OpenFunObj[i]->SetActive(open[i]);
  }
  TxtAllWinInfo[0]->SetText(std::to_string(profile_->stars));
  TxtAllWinInfo[1]->SetText(std::to_string(profile_->totalWins));
  // Below this line ranked cannot be null, because open[2] requires it.
  if (!open[2]) return;
  const auto rank = MatchLevelModel::GetRankDataFromPoint(ranked->score(), MatchLevelModel::kRanked);
  if (!rank.cfgData) return;
  SetPicture(ImgRankBg, rank.cfgData->rankIconBig);
  // A needPoint of 0 is taken as the highest rank, and only there is the number visible. A score
  // of 1250 with a totalPoint of 1200 shows 1250 - 1200 + 1 = 51.
  const bool highest = rank.needPoint == 0;
  MaxRankLevelTxt->Object().SetActive(highest);
  MaxRankLevelTxt->SetText(std::to_string(ranked->score() - rank.cfgData->totalPoint + 1));
}

void ProfileLayer::ShowList(int type) {
  // Rows get indices instead of copies of the records. The lambda holds its own shared pointer, so
  // the records live as long as the list keeps it.
  if (type == BattleRecord) {
    std::vector<size_t> places(profile_->records.size());
    std::iota(places.begin(), places.end(), size_t{0});
    engine::FillList<UIBattleProfileItem>(
        *List, places,
        [profile = profile_](UIBattleProfileItem& row, size_t place) {
          row.Show(profile->records[place], profile->userId);
        },
        "BattleItem");
    return;
  }
  // This must stay a reference: the rows created on the next line land in the same container that
  // FillList reads. Every type besides Hero and BattleRecord is treated as equipment.
  auto& cards = type == Hero ? profile_->roleProfiles : profile_->equipProfiles;
  if (cards.empty()) type == Hero ? profile_->CreateRoleProfiles() : profile_->CreateEquipProfiles();
  engine::FillList<UIProfileItem>(
      *List, cards, [](UIProfileItem& row, const PlayerProfile::ItemProfile& card) { row.Show(card); },
      "ProfileItem");
}

void ProfileLayer::OnClickAvatar() {
  if (own_) CollectingController::ShowAvatarLayer();
}
void ProfileLayer::OnClickName() {
  if (own_) Singleton<PlayerController>::Ref().ShowReNameLayer(profile_->nickname);
}
void ProfileLayer::OnClickSign() {
  if (own_) Singleton<PlayerController>::Ref().ShowSignLayer(profile_->sign);
}

void ProfileLayer::OnExit() {
  TitledLayer::OnExit();
  // Setting it to null after the recycling makes a later ShowIdentity borrow a new avatar instead
  // of touching the returned one.
  if (playerAvatar_) playerAvatar_->DoRecycle();
  playerAvatar_ = nullptr;
  if (profile_) profile_->ClearCaches();
}

}  // namespace Game
