/*
 * Shows one season ticket reward as a tile and carries a tap on it through to the claim request.
 * OnInit stores the entry and its row, which the helpers read back, so it has to run first. The
 * look follows the claim state that ActiveTasks() gives for the level and row. A tap asks for that
 * state afresh and ends in a tip, a toast or Claim, which picks the request by the award's first
 * item. Once claimed, OnRewardsReceivedEvent reads the state again and turns the tile over.
 */
#include "shop/ticket/ui_war_order_reward_item.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "config/item_tables.h"
#include "config/task_tables.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/reports.h"
#include "shop/active_task_controller.h"
#include "ui/award/award_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_effects.h"
#include "ui/parts/ui_tools.h"
#include "ui/tiles/item_icons.h"

namespace Game {

DESCRIBED(UIWarOrderRewardItem)

namespace {

constexpr int kClaimsReward = 501;  // of the guide
constexpr engine::Color kBright{1, 1, 1, 1}, kDim{0.5f, 0.5f, 0.5f, 1};

/// Money flies to its counter.
struct Flight {
  int item, event;
};
constexpr Flight kFlights[] = {
    {Constant::CoinItemId, 16}, {Constant::DiamondItemId, 17}, {Constant::AppearanceItemId, 21}};

}  // namespace

// Null when the level has nothing in this row. OnInit then sets _level to 0, and a tap returns
// early on that, so the helpers behind it can use Row() without a check.
const Cfg_ActiveReward_JsonData* UIWarOrderRewardItem::Row() const {
  return _awardType == AwardType::Normal ? _activeLevelReward.normalReward : _activeLevelReward.forPayReward;
}

bool UIWarOrderRewardItem::IsBig() const {
  const auto type = _awardType == AwardType::Normal ? _activeLevelReward.normallevelRewardType
                                                    : _activeLevelReward.forPaylevelRewardType;
  return type == ActiveTaskModel::LevelRewardType::Big;
}

// A choice counts by itself; otherwise one fitting line of the common award is enough. Lines whose
// item has no config are passed over.
bool UIWarOrderRewardItem::IsFortune() const {
  return Row()->choiceAward1 > 0 ||
         std::ranges::any_of(Cfg_Award_JsonReader::BuildAwardItemList(Row()->commonAward),
                             [](const auto& line) {
                               const auto* item = Cfg_Item_JsonReader::GetConfig(line.id);
                               return item && Game::IsFortune(*item, line.num);
                             });
}

void UIWarOrderRewardItem::OnInit(const Reward& entry, AwardType awardType, Style style) {
  _activeLevelReward = entry;
  _awardType = awardType;
  _specType = style;
  _rewardReceived = false;
  _awardState = AwardState::None;
  SkinObj->SetActive(false);
  SmallObj->SetActive(false);
  TextNum->SetText("");
  // Has to follow the three assignments above, which it reads. An empty cell and a Milestone both
  // keep this plain look.
  SetRewardsState(AwardState::None);

  const bool is_free = awardType == AwardType::Normal;
  const char* backgrounds[2][2] = {{"UI_Lobby_BattlePass_PassBG2", "UI_Lobby_BattlePass_RewardBG"},
                                   {"UI_Lobby_BattlePass_NormalBG2", "UI_Lobby_BattlePass_RewardBG1"}};
  // The first index is 1 for the free row, the second is 1 for a Milestone: a free Milestone takes
  // backgrounds[1][1], UI_Lobby_BattlePass_RewardBG1.
  SetPicture(ImgBg, backgrounds[is_free][style == Milestone]);

  const auto* row = Row();
  _level = row ? entry.level : 0;
  if (_level < 1) {
    SetPicture(ImgSmallIcon, "UI_Lobby_BattlePass_Air");
    UIGray::Recovery(ImgSmallIcon.Get());
    SmallObj->SetActive(true);
    return;
  }
  _awardState = ActiveTasks().GetLevelRewardState(_level, _awardType);
  _rewardReceived = _awardState == AwardState::Received;
  if (style == InColumn) SetRewardsState(_awardState);
  const int count = is_free ? entry.param1 : entry.param2;
  // A free reward with a param1 of 3 gets a number, one with 1 stays bare, and a big one shows
  // none whatever its count.
  if (!IsBig() && count > 1)
    TextNum->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_BattlePass_Prefab_8"), count));
  LoadNormalRewardIcon();
}

void UIWarOrderRewardItem::SetRewardsState(AwardState state) {
  HighlightObj->SetActive(state == AwardState::CanReceived);
  DisabledObj->SetActive(state == AwardState::Received);
  const bool is_lit = state == AwardState::CanReceived;
  // Words stand on paper where the reward can be taken, and on dusk elsewhere.
  const engine::Color words = is_lit || _specType == Milestone ? engine::Color(0.14f, 0.1f, 0.15f, 1)
                                                               : engine::Color(1, 0.95f, 0.84f, 1);
  TextNum->color = words;
  // A big picture is raised by 10 while it can be taken in a column, and put back to 0 in every
  // other case.
  if (IsBig()) SkinObj->SetAnchoredPosition({0, is_lit && _specType == InColumn ? 10.0f : 0.0f});
  if (is_lit)
    SetPicture(ImgHighlight, _awardType == AwardType::Normal ? "UI_Lobby_BattlePass_NormalBGActive1"
                                                             : "UI_Lobby_BattlePass_PassBGActive1");
}

void UIWarOrderRewardItem::LoadNormalRewardIcon() {
  const std::string& picture = Row()->awardIcon;
  const engine::Ref<engine::Image>& icon = Icon();
  SetPicture(icon, picture);
  (IsBig() ? SkinObj : SmallObj)->SetActive(!picture.empty());
  Fortune->SetActive(IsFortune());
  if (IsBig()) {
    const bool is_reached = _awardState == AwardState::CanReceived || _awardState == AwardState::Received;
    SkinSheet->color = is_reached ? kBright : kDim;
  }
  // Grey is kept for a column reward in state None. The tile may have been grey before, so the
  // other cases must restore it.
  if (_awardState != AwardState::None || _specType != InColumn) return UIGray::Recovery(icon.Get());
  UIGray::SetUIGray(icon.Get());
  icon->color.g = 0.6f;  // what is still to come keeps enough of its colour to tempt
}

// ---------------------------------------------------------------- claimed

void UIWarOrderRewardItem::SetRewardReceived(bool received) {
  if (_level < 1) return;
  // The caller's value sets just the flag; the look comes from the state that the next call reads.
  _rewardReceived = received;
  OnRewardsReceivedEvent();
}

void UIWarOrderRewardItem::OnRewardsReceivedEvent() {
  // Stores the fresh state and keeps the old one, so the turn runs just for the change from
  // CanReceived to Received. A second call finds Received already stored and merely sets the look.
  const AwardState before = std::exchange(_awardState, ActiveTasks().GetLevelRewardState(_level, _awardType));
  const AwardState now = _awardState == AwardState::Received ? AwardState::Received : AwardState::CanReceived;
  UIGray::Recovery(Icon().Get());
  if (before != AwardState::CanReceived || now != AwardState::Received) return SetRewardsState(now);
  // It turns over, and comes back with its stamp.
  constexpr float kHalf = 0.11f;
  // The width shrinks to 0 in 0.11 seconds, the look changes there, and the tile opens again in
  // another 0.11.
  engine::ScaleTo(Object(), {0, 1, 1}, kHalf).SetEase(engine::Ease::InQuad).OnKill(this, [this, now] {
    SetRewardsState(now);
    engine::ScaleTo(Object(), 1, kHalf);
  });
}

// ---------------------------------------------------------------- a tap

void UIWarOrderRewardItem::OnRewardsClicked() {
  if (_level < 1) return;
  // Asked anew because _awardState dates from the last OnInit or event.
  if (ActiveTasks().GetLevelRewardState(_level, _awardType) != AwardState::CanReceived) return ShowTips();
  // The question is about the level below: a tap at level 5 asks about 4. On a yes, nothing is
  // claimed.
  if (ActiveTasks().ExistsAwardItem(_level - 1, _awardType))
    return ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_BattlePass_Tips05"));
  Claim();
  ReportStep(kClaimsReward);
}

void UIWarOrderRewardItem::ShowTips() const {
  const engine::Object& at = Icon()->Object();
  // Leads from the pivot to the middle of the icon's height. At a height of 80, a pivot of 1 gives
  // -40 and a pivot of 0 gives 40; a centred one needs no shift.
  const float pivot = at.Pivot().y, half = at.Size().y / 2;
  UITools::ShowAwardTips(Row()->awardDesc(), at.Position(),
                         {at.Size().x / 2, pivot == 1   ? -half
                                           : pivot == 0 ? half
                                                        : 0});
}

void UIWarOrderRewardItem::QueueFlight(int firstItem) const {
  const auto* flight = std::ranges::find(kFlights, firstItem, &Flight::item);
  if (flight == std::end(kFlights)) return;
  Singleton<ResourceAnimController>::Ref().AddEvent(
      ResourceAnimController::CreateResourceEvent(flight->event, Icon()->Object().Position()), true);
}

void UIWarOrderRewardItem::Claim() {
  ActiveTaskController& tickets = Singleton<ActiveTaskController>::Ref();
  const auto* row = Row();
  const auto* award = Cfg_Award_JsonReader::GetConfig(row->commonAward);
  if (award) QueueFlight(award->itemId1);
  // A row with a choice of its own goes this way even when its common award has no config.
  if (row->choiceAward1 >= 1) return tickets.OnReq2064(_level, _awardType);
  if (!award) return;
  const auto* item = Cfg_Item_JsonReader::GetConfig(award->itemId1);
  using Anim = ActiveTaskController::AnimType;
  // Copies the level and row instead of holding on to the tile, so a choice made later still
  // claims the reward that was tapped, even if the tile has been given another entry since.
  const auto claim = [level = _level, track = _awardType](Anim anim) {
    return [=](int chosen) { Singleton<ActiveTaskController>::Ref().OnReq2065(level, track, chosen, anim); };
  };
  switch (item ? item->GetItemType() : ItemType::None) {
    case ItemType::BlindBox:
    case ItemType::MiniDrawBox:
    case ItemType::ItemPack:
      // There is nothing to choose, so the handler is called on the spot with 0.
      return claim(Anim::None)(0);
    case ItemType::Optional:
      return AwardController::ShowTargetedChoice(award->itemId1, -1, claim(Anim::None));
    case ItemType::TargetedCard:
      return AwardController::ShowTargetedChoice(award->itemId1, award->itemNum1, claim(Anim::Merge));
    default:
      return tickets.OnReq2064(_level, _awardType);
  }
}

}  // namespace Game
