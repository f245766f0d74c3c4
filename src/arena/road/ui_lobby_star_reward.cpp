/*
 * Draws the star road as a scrolling list of rewards and lets the player take the one that waits.
 * The screen keeps how far the road is lit in rows, and each row works out from that number its
 * own share of the line and whether the player's head stands in it. A tap on a waiting reward
 * sends a request, and the later event redraws the list and lets the road grow. Rewards, stars and
 * level are read afresh from the shared arena model, which may still be empty.
 */
#include "arena/road/ui_lobby_star_reward.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string>

#include "arena/new_arena_controller.h"
#include "config/item_tables.h"
#include "config/rank_tables.h"
#include "engine/core/log.h"
#include "engine/motion/tween.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/cards/collecting_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "model/player/reports.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/award_controller.h"
#include "ui/parts/picture.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UILobbyStarRewardItem)
DESCRIBED(UILobbyStarReward)

namespace {

using Status = NewArenaModel::StarRewardStatus;
using Step = Cfg_ArenaStarTotal_JsonReader::Step;

// Null as long as the model holds no arena data, so callers test it before use.
const NewArenaModel::NewArena* Road() {
  return Singleton<NewArenaModel>::Ref().newArena.get();
}

/// The part of the way between two steps that the player's stars cover.
float GetFillAmount(int stars, int from, int to) {
  // Two steps with equal totals give 0 instead of a division by zero. With 23 stars between 20 and
  // 30 it gives 0.3.
  return to <= from ? 0
                    : std::clamp(static_cast<float>(stars - from) / static_cast<float>(to - from), 0.f, 1.f);
}

/// How far the road is lit, in rows: up to the gift that waits, else as far as the stars go.
float Come() {
  const auto* road = Road();
  if (!road) return 0;
  // Total of the last reward passed, where the stretch to the next one begins.
  int before = 0;
  for (size_t i = 0; i < road->starRewards.size(); ++i) {
    const auto& reward = *road->starRewards[i];
    // A star stands in the middle of its row, hence the half.
    const float row = static_cast<float>(i) + 0.5f;
    if (reward.status == Status::Available) return row;
    // The stretch runs from the middle of the row before to the middle of this one. With the
    // reward for 10 stars taken, the next at 20 and 15 stars owned, row 1 gives 1.5 - 1 + 0.5 =
    // 1.0, the border between both rows.
    if (reward.status == Status::None)
      return row - 1 + GetFillAmount(road->star, before, reward.cfg->totalStar);
    before = reward.cfg->totalStar;
  }
  // With everything taken the road is lit past the last star, down to the end of the last row.
  return static_cast<float>(road->starRewards.size());
}

std::string OwnAvatar() {
  return CollectingModel::AvatarPath(Singleton<PlayerModel>::Ref().BaseInfo.avatarID);
}

}  // namespace

// ---------------------------------------------------------------- a reward

void UILobbyStarRewardItem::Init(Reward starReward) {
  // Shared ownership keeps the reward alive for this row even if the model lets go of it.
  _starReward = std::move(starReward);
  RefreshStatus();
}

void UILobbyStarRewardItem::RefreshStatus() {
  const Cfg_ArenaStarTotal_JsonData& cfg = *_starReward->cfg;
  const Status status = _starReward->status;
  // Also the index into TitleColors and StarColors, so their order must stay received, available,
  // not reached.
  const size_t look = status == Status::Received ? 0 : status == Status::Available ? 1 : 2;
  ImgStatusReceived->Object().SetActive(look == 0);
  ImgStatusAvailable->Object().SetActive(look == 1);
  ImgStatusNone->Object().SetActive(look == 2);
  // Goes by the stars and not by the status: a reward may have its stars and still not be ready to
  // take.
  const bool reached = Road() && Road()->star >= cfg.totalStar;
  Lock->SetActive(!reached);
  InLine->SetActive(reached);
  // The colour lists are filled from outside this code; one that is too short leaves the text's
  // colour as it is.
  if (look < TitleColors.size()) TextAwardDes->color = TitleColors[look];
  if (look < StarColors.size()) TextStarLv->color = TextStarNum->color = StarColors[look];
  ImgStarIcon->color = ImgIcon->color = engine::Color(1, 1, 1, look == 0 ? 0.6f : 1);
  TextAwardDes->SetText(cfg.awardName());
  TextStarNum->SetText(std::to_string(cfg.totalStar));
  // The level shown is one below the configured one, as in RefreshStar, so level 1 reads as 0.
  TextStarLv->SetText(Format(LanguageMgr::LanguageUI("UI_StarRoad_Tips02"), cfg.lv - 1));
  SetPicture(ImgIcon, cfg.awardIcon);
}

void UILobbyStarRewardItem::ShowRoad(int row, int rows, float come) {
  // Rows travelled into this row: 0 at its upper edge, 0.5 at its star, 1 at its lower edge.
  const float here = come - static_cast<float>(row);
  // Each half of the row has its own picture. At 0.75 the upper half is full (1.5, cut to 1) and
  // the lower one is at 0.5.
  RoadBefore->fill = std::clamp(here * 2, 0.f, 1.f);
  RoadBehind->fill = std::clamp(here * 2 - 1, 0.f, 1.f);
  // The lower edge belongs to the next row, so no two rows show the head at once. The last row has
  // no next one and keeps it at 1 as well.
  const bool is_here = here >= 0 && (here < 1 || row + 1 == rows);
  SetPicture(Walker, is_here ? HeadOf(OwnAvatar()) : "");
  constexpr float kMiddle = 50, kBend = 17;  // as `road` in tools/art/draw.py winds
  const float side = row % 2 ? -1.f : 1.f, at = std::min(here, 1.f);
  Way->SetLocalScale(engine::Vec3(side, 1, 1));
  // The cosine follows the bend. In an even row x goes from 67 over 50 to 33, and the odd row
  // after it starts at 33, so the head doesn't jump between rows. It moves down by the row's own
  // height.
  Walker->Object().SetAnchoredPosition(
      {kMiddle + side * kBend * std::cos(at * std::numbers::pi_v<float>), -at * Object().Size().y});
  const bool is_reached = _starReward && Road() && Road()->star >= _starReward->cfg->totalStar;
  RoadStar->sprite = engine::FindSprite(is_reached ? "icon.star.road" : "icon.star.off");
  const bool is_next = _starReward && _starReward->status == Status::Available;
  RoadStar->Object().SetLocalScale(engine::Vec3(is_next ? 1.35f : 1));
  RoadEnd->SetActive(row + 1 < rows);
}

void UILobbyStarRewardItem::OnClickItem() {
  if (!_starReward) return;
  // Only a waiting reward is claimed; taken and unreached ones just explain themselves.
  if (_starReward->status == Status::Available) return Claim();
  const engine::Vec2 size = ImgIcon->Object().Size();
  UITools::ShowAwardTips(_starReward->cfg->awardDesc(), ImgIcon->Object().Position(), {size.x / 2, 0});
}

void UILobbyStarRewardItem::Claim() {
  constexpr auto kModule = NewArenaModel::AreanRewardType::StarReward;
  NewArenaController& arena = Singleton<NewArenaController>::Ref();
  const Cfg_ArenaStarTotal_JsonData& cfg = *_starReward->cfg;
  // The callback of the choice below runs later and takes this copy along, so it depends on
  // neither the row nor its reward.
  const int code = cfg.awardCode;
  // Without an award number, or with an unknown one, award and item stay null and the kind is
  // None.
  const auto* award = cfg.commonAward ? Cfg_Award_JsonReader::GetConfig(cfg.commonAward) : nullptr;
  const auto* item = award ? Cfg_Item_JsonReader::GetConfig(award->itemId1) : nullptr;
  const ItemType kind = item ? item->GetItemType() : ItemType::None;
  const bool is_special = cfg.choiceAward1 > 0 || cfg.unlock != 0;

  // Only an award of a single item flies, and only if it is one of the three listed.
  if (award && award->itemId2 == 0) {  // money flies from its picture
    static constexpr std::pair<int, int> kFlights[] = {
        {Constant::AppearanceItemId, 21}, {Constant::DiamondItemId, 20}, {Constant::CoinItemId, 19}};
    for (const auto& [money, flight] : kFlights)
      if (award->itemId1 == money)
        Singleton<ResourceAnimController>::Ref().AddEvent(
            ResourceAnimController::CreateResourceEvent(flight, ImgIcon->Object().Position()), true);
  }

  // Comes before the test for a missing award, since such steps are claimed without looking at the
  // common award.
  if (is_special) {
    arena.OnReq1446(kModule, code);
  } else if (!award) {
    engine::LogWarning("the star road names award {}, which does not exist", cfg.commonAward);
  } else if (kind == ItemType::BlindBox || kind == ItemType::MiniDrawBox || kind == ItemType::ItemPack) {
    arena.OnReq1447(kModule, code, 0, Constant::EnumAnimType::None);
  } else if (kind == ItemType::TargetedCard || kind == ItemType::Optional) {
    // An Optional item passes -1 in place of a number; a TargetedCard passes the amount in the
    // award.
    const int count = kind == ItemType::Optional ? -1 : award->itemNum1;
    const auto choices = Singleton<ItemModel>::Ref().GetTargetedItems(award->itemId1, count);
    if (!choices || choices->empty())  // he has it all, and the road goes on
      arena.OnReq1447(kModule, code, 0, Constant::EnumAnimType::Merge);
    else
      AwardController::ShowTargetedChoice(award->itemId1, count, [code](int chosen) {
        Singleton<NewArenaController>::Ref().OnReq1447(kModule, code, chosen, Constant::EnumAnimType::Merge);
      });
  } else {
    arena.OnReq1446(kModule, code);
  }
  // Reported for the tap itself, whichever branch ran; a choice may still be open.
  ReportStep(1101);
}

// ---------------------------------------------------------------- the screen

std::string UILobbyStarReward::TopBarTitle() {
  return LanguageMgr::LanguageUI("ui_lobby_arena_match");
}

bool UILobbyStarReward::OnViewWillDismiss() {
  ReportStep(1102);
  return false;
}

void UILobbyStarReward::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  SetPicture(ImgBg, "SglPic_PVPStarBGImage");
  SetPicture(Traveller, FigureOf(BustOf(OwnAvatar())));
  // Must be set before ShowList, whose rows read it while they are drawn.
  come_ = Come();
  ShowList();
  constexpr int kRowsBefore = 2;
  // Keeps two rows in sight above the current one: with row 6 current the list starts at row 4,
  // and never below 0.
  LoopListView->MoveToItem(std::max(0, CurrentIndex() - kRowsBefore), 10);
  // Measures where the current row stands, so it comes after the move.
  SetJumpButtons();
  RefreshStar();
  ReportDoing(Constant::EnumGameModelType::Idle);
}

void UILobbyStarReward::ShowList() {
  const int rows = Road() ? static_cast<int>(Road()->starRewards.size()) : 0;
  LoopListView->InitListView(rows, [this, rows](engine::ListView& list, int index) -> engine::Object* {
    // The list may ask after the model has changed; an index beyond the present rewards gets no
    // row.
    if (!Road() || index >= static_cast<int>(Road()->starRewards.size())) return nullptr;
    engine::Object* made = list.NewItem("UI_Lobby_PVPNew_StarRewardItem_Prefab");
    if (auto* row = made ? made->Get<UILobbyStarRewardItem>() : nullptr) {
      row->Init(Road()->starRewards[static_cast<size_t>(index)]);
      row->ShowRoad(index, rows, come_);
    }
    return made;
  });
}

/// Also what he took before the line broke, without hearing of it.
void UILobbyStarReward::Refresh() {
  RefreshStar();
  LoopListView->RefreshShownItems();
  SetJumpButtons();  // the next gift may stand out of sight
}

void UILobbyStarReward::OnClaimed() {
  Refresh();
  // The road grows to the next star.
  engine::KillTweens(*this);
  // Starts from the length now drawn, so a second claim during the growth goes on from there.
  // Every step redraws the shown rows because each derives its line and head from come_.
  engine::ValueTo(
      *this, [this] { return come_; },
      [this](float come) {
        come_ = come;
        LoopListView->RefreshShownItems();
      },
      Come(), 0.4f);
}

void UILobbyStarReward::RefreshStar() {
  const auto* road = Road();
  if (!road) return;
  // Each of the three may be null: there is no next step at the top, for instance.
  const Step here = Cfg_ArenaStarTotal_JsonReader::FindStep(road->starLv),
             next = Cfg_ArenaStarTotal_JsonReader::FindStep(road->starLv + 1),
             last = Cfg_ArenaStarTotal_JsonReader::FindStep(road->starLv - 1);
  // At the top level the bar covers the step just finished and so stays full. Otherwise 23 stars
  // between 20 and 25 fill it to 0.6, and the tip names the 2 that are left.
  const Step from = next ? here : last, to = next ? next : here;
  ImgSlice->fill = from && to ? GetFillAmount(road->star, from->totalStar, to->totalStar) : 0;
  TextNextLvTips->SetText(
      next ? Format(LanguageMgr::LanguageUI("UI_StarRoad_Tips01"), next->totalStar - road->star) : "");
  TxtMaxLevel->SetText(next ? "" : LanguageMgr::LanguageUI("UI_StarReward_MaxLevelTips"));
  ImgStar->Object().SetActive(next != nullptr);
  TextTotalStar->SetText(next ? std::to_string(road->star) : "");
  TextStarLv->SetText(std::to_string(road->starLv - 1));
}

int UILobbyStarReward::CurrentIndex() const {
  if (!Road()) return 0;
  const auto& rewards = Road()->starRewards;
  // The order matters: a gift that waits wins over the first unreached one, wherever they stand.
  // If all are taken the last row counts, and an empty road gives 0.
  for (const Status status : {Status::Available, Status::None}) {
    const auto found = std::ranges::find(rewards, status, [](const auto& reward) { return reward->status; });
    if (found != rewards.end()) return static_cast<int>(found - rewards.begin());
  }
  return std::max(0, static_cast<int>(rewards.size()) - 1);
}

void UILobbyStarReward::OnClickRank() {
  NewArenaController::ShowNewArenaNormalRankLayer();
}

void UILobbyStarReward::OnClickMoveToStartPos() {
  // Without rows on screen there is no position to measure from.
  if (LoopListView->ShownCount() == 0) return;
  LoopListView->StopMovement();
  const float most = std::max(0.f, LoopListView->Content->Size().y - LoopListView->ViewSize().y);
  // The corner is relative to the view, so the offset is added: 300 scrolled and a corner at -120
  // lead to 180. The clamp keeps the list from running past either end.
  const float to =
      std::clamp(LoopListView->Offset().y + LoopListView->ItemCorner(CurrentIndex()).y, 0.f, most);
  engine::ValueTo(
      *LoopListView, [list = LoopListView] { return list->Offset().y; },
      [list = LoopListView](float y) { list->SetOffset({0, y}); }, to, 0.4f)
      .OnComplete(this, [this] { SetJumpButtons(); });
}

void UILobbyStarReward::OnScrollValueChanged(engine::Vec2 position) {
  constexpr float kThreshold = 0.01f;
  // Compares with the position last acted on, not last seen, so many tiny moves still add up. The
  // start value -1 lets the first position from 0 up through.
  if (std::abs(position.y - _scrollBarValue) <= kThreshold) return;
  _scrollBarValue = position.y;
  SetJumpButtons();
}

void UILobbyStarReward::SetJumpButtons() {
  constexpr float kTolerance = 10;
  const int current = CurrentIndex();
  const float top = LoopListView->ItemCorner(current).y;
  // The upper button shows when the current row begins more than 10 above the view, the lower one
  // when it ends more than 10 below. A row 200 high at 650 in a view of 800 ends at 850, past 810.
  TopJumpButton->SetActive(top < -kTolerance);
  BottomJumpButton->SetActive(top + LoopListView->ItemSize(current) >
                              LoopListView->ViewSize().y + kTolerance);
}

}  // namespace Game
