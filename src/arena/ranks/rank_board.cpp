/*
 * Shows a ranking list with its months, countdown, winners and the player's own row. Ask,
 * OnValueChange and AskAgain only send a request; the drawing happens in OnRefreshRankInfo, which
 * keeps the reply in _rankData, from where the helpers and the list's rows read it. The months are
 * rebuilt before the time left is shown, because that depends on the place chosen in the dropdown.
 * The same row class draws the list's entries and the player's own record.
 */
#include "arena/ranks/rank_board.h"

#include <algorithm>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "arena/ranks/ui_lobby_arena_normal_rank_layer.h"
#include "config/rank_tables.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "foundation/utility.h"
#include "model/battles/match_level_model.h"
#include "model/cards/collecting_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Request/RankRequest.pb.h"
#include "proto/proto_Response/RankRespose.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "social/friend_controller.h"
#include "ui/dialogs/doors.h"
#include "ui/parts/picture.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(UILobbyArenaNormalRankItem)
DESCRIBED(RankBoard)

// ---- A row ----

void UILobbyArenaNormalRankItem::ShowPersonalInfo(const Protocol::NewArenaRank& row) {
  userId_ = row.userid();
  ShowPlace(row.order());
  int avatar = 0, frame = 0;
  CollectingModel::ParseAvatar(row.avatar(), avatar, frame);
  // A row may be filled again with another player, so the avatar is made once and afterwards only
  // gets new values. Creation can fail, hence the second test.
  if (!avatar_) avatar_ = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, imgIcon.Get());
  if (avatar_) {
    avatar_->Init(avatar, frame);
    avatar_->SetClickAction([this](PlayerAvatar*) { OnClick(); });
  }
  PlayerNameFactory::OnCreatePlayerName(name_, PlayerNameRoot.Get(), row.nickname(), row.userid(), 22,
                                        "#7F4913");
  textSign->SetText(Utility::Trimmed(row.signature()));
  textStar->SetText(std::to_string(row.star()));
  textScore->SetText(std::to_string(row.score()));

  // Of badge, score and star exactly one is shown: the badge for ranked and standard, the score
  // for the peak list, the star for all others. The texts are set in any case.
  const bool has_badge = row.ty() == Protocol::RANKING_RANK || row.ty() == Protocol::STANDARD_RANK;
  const bool has_score = row.ty() == Protocol::PEAK_RANK;
  imgGrade->Object().SetActive(has_badge);
  imgScore->SetActive(has_score);
  imgStar->SetActive(!has_badge && !has_score);
  // Cleared before the early returns below, or a row that is filled again would keep the badge of
  // the player before.
  imgMaxLevelObj->SetActive(false);
  SetPicture(imgGrade, "");  // none before the first star
  if (!has_badge || row.rank() <= 0) return;
  // The same points mean different ranks in the two modes, so the scale follows the type of the
  // row.
  const auto rank = MatchLevelModel::GetRankDataFromPoint(
      row.rank(), row.ty() == Protocol::RANKING_RANK ? MatchLevelModel::kRanked : MatchLevelModel::kStandard);
  if (!rank.cfgData) return;
  // A rank that needs no more points is the last one; only there does the number of points appear
  // beside the badge.
  imgMaxLevelObj->SetActive(rank.needPoint == 0);
  textMaxLevelNum->SetText(std::to_string(rank.currPoint));
  SetPicture(imgGrade, rank.cfgData->rankIcon);
}

// The first places get a coloured plate, one for each entry of PlaceColors; the others get plain
// text. With three colours, place 1 takes the colour at index 0 and place 4 shows as "4". A
// negative place means not on the list.
void UILobbyArenaNormalRankItem::ShowPlace(int place) {
  const bool has_plate = place > 0 && place <= std::ssize(PlaceColors);
  imgRanking->Object().SetActive(has_plate);
  textRanking->Object().SetActive(!has_plate);
  if (has_plate) imgRanking->color = PlaceColors[static_cast<size_t>(place - 1)];
  textPlace->SetText(std::to_string(place));
  textRanking->SetText(place < 0 ? LanguageMgr::LanguageUI("ui_lobby_arena_ranking_not_on_the_list")
                                 : std::to_string(place));
}

void UILobbyArenaNormalRankItem::OnClick() {
  // A row without a user and the player's own row do not react.
  if (!userId_ || userId_ == Singleton<PlayerModel>::Ref().AccountInfo.userId) return;
  // The screen of the lists opens the answer; the tab of a card does not.
  if (Object().GetAbove<UILobbyArenaNormalRankLayer>() &&
      !LayerType::UI_Lobby_Social_Info_Layer.Path().empty())
    Singleton<FriendController>::Ref().OnReq1901(userId_);
  else
    ShowProfile(userId_);
}

void UILobbyArenaNormalRankItem::OnDestroy() {
  // The name and the avatar come from shared factories and are handed back here; the avatar may
  // never have been made.
  PlayerNameFactory::OnReleasePlayerName(name_);
  if (avatar_) avatar_->DoRecycle();
}

// ---- The list ----

void RankBoard::Ask(int rankType, int rankId) {
  rankType_ = rankType;
  rankId_ = rankId;
  // Makes the next reply set the list up anew instead of refreshing the rows in place.
  begins_anew_ = true;
  // Set silently, so that the change does not count as the player's choice and send a second
  // request through OnValueChange.
  DropdownDate->SetValueSilently(0);
  // Once a reply has been shown, it stays on the screen until the next one replaces it.
  if (!_rankData) {  // nobody knows yet
    MyRecord->Object().SetActive(false);
    for (const auto& winner : Winners) SetPicture(winner, "");
  }
  Singleton<RankController>::Ref().OnReq3000(rankType, rankId, "");
}

void RankBoard::OnValueChange() {
  AudioMgr::PlayEffect("Btn001");
  begins_anew_ = true;
  const auto month = static_cast<size_t>(DropdownDate->value);
  // The dropdown and _months share their indices. The check covers a list that is still empty, and
  // a negative value too, which becomes huge as size_t.
  if (month < _months.size()) Singleton<RankController>::Ref().OnReq3000(rankType_, rankId_, _months[month]);
}

void RankBoard::AskAgain() {
  // Unlike the other two requests this leaves begins_anew_ alone, so the list is only refreshed.
  // Place 0 asks with an empty month, the running season, and thus follows when a new one begins;
  // place 2 asks for _months[2] by name.
  const auto month = static_cast<size_t>(DropdownDate->value);
  if (rankType_)
    Singleton<RankController>::Ref().OnReq3000(rankType_, rankId_,
                                               month > 0 && month < _months.size() ? _months[month] : "");
}

void RankBoard::OnRefreshRankInfo(const Reply& reply) {
  if (!reply) return;
  // Kept before anything is drawn, since the helpers below read _rankData and not the argument.
  _rankData = reply;
  ShowMonths();
  ShowTimeLeft();
  ShowWinners();
  if (reply->has_selfrank()) {
    MyRecord->Object().SetActive(true);
    MyRecord->ShowPersonalInfo(reply->selfrank());
  }
  // The list can call this later, while scrolling, so it reads from the kept reply; a captured
  // reference to the argument could be dead by then.
  const auto fill = [this](engine::ListView& list, int index) {
    engine::Object* made = list.NewItem("Item");
    if (auto* row = made ? made->Get<UILobbyArenaNormalRankItem>() : nullptr)
      row->ShowPersonalInfo(_rankData->ranks(index));
    return made;
  };
  // The exchange clears the flag, so one request for a new list leads to one fresh setup.
  if (std::exchange(begins_anew_, false))
    LoopListView->InitListView(reply->ranks_size(), fill);
  else
    LoopListView->ShowRows(reply->ranks_size(), fill);
  constexpr int kFirstPlayer = 10000;  // below live those who are no players
  // The set asks for each player once, even if he stands in several rows. An id of 9999 is left
  // out, 10000 is asked for.
  std::set<int> users;
  for (const Protocol::NewArenaRank& row : reply->ranks())
    if (row.userid() >= kFirstPlayer) users.insert(row.userid());
  PlayerNameFactory::OnReqProtePlayerName(std::vector<int>(users.begin(), users.end()));
}

void RankBoard::ShowWinners() {
  for (int i = 0; i < std::ssize(Winners); ++i) {
    int avatar = 0, frame = 0;
    // With fewer rows than winners the avatar stays 0, which clears the picture of the earlier
    // list.
    if (i < _rankData->ranks_size())
      CollectingModel::ParseAvatar(_rankData->ranks(i).avatar(), avatar, frame);
    SetPicture(Winners[static_cast<size_t>(i)],
               avatar ? FigureOf(BustOf(CollectingModel::AvatarPath(avatar))) : "");
  }
}

/// Another one may have begun: a chosen month stays chosen, and the first is always the newest.
void RankBoard::ShowMonths() {
  const auto place = static_cast<size_t>(DropdownDate->value);
  // Remembered by name and before the clearing below, because a new month moves the others: the
  // one at place 1 may be at place 2 afterwards. Place 0 is remembered as empty.
  const std::string chosen = place > 0 && place < _months.size() ? _months[place] : "";
  std::vector<std::string> names;
  _months.clear();
  for (const std::string& month : _rankData->months()) {
    const size_t dash = month.find('-');
    // Skipped in both lists, so that a place in the dropdown always names the same entry in
    // _months.
    if (dash == month.npos) continue;
    _months.push_back(month);
    names.push_back(
        Format(LanguageMgr::LanguageUI("UI_Lobby_PVPNew_14"), month.substr(0, dash), month.substr(dash + 1)));
  }
  DropdownDate->SetOptions(std::move(names));
  const auto now = std::ranges::find(_months, chosen);
  // An empty name is never found, since every entry has a dash, so this leaves the value alone
  // when the newest was chosen.
  if (now != _months.end()) DropdownDate->SetValueSilently(static_cast<int>(now - _months.begin()));
}

void RankBoard::ShowTimeLeft() {
  const bool has_end = _rankData->nextrefreshtime() > 0;
  // The first month is the running one. For any later one the title says that the season is over,
  // and the countdown is hidden.
  const bool is_past = DropdownDate->value > 0;
  CountDownTitleTxt->Object().SetActive(has_end);
  CountDownTxt->Object().SetActive(has_end && !is_past);
  CountDownTitleTxt->SetText(
      LanguageMgr::LanguageUI(is_past ? "UI_SeasonRank_Finish" : "UI_Lobby_PVPNew_12"));
  constexpr int64_t kHour = 3600, kDay = 24 * kHour;
  // Never below zero, even if the server's time has passed the end. With 93600 seconds left the
  // text gets 1 day and 2 hours; minutes are dropped.
  const int64_t left =
      std::max<int64_t>(0, _rankData->nextrefreshtime() - Singleton<TimeTools>::Ref().GetServerTime());
  CountDownTxt->SetText(
      Format(LanguageMgr::LanguageUI("UI_Lobby_PVPNew_17"), left / kDay, left % kDay / kHour));
}

}  // namespace Game
