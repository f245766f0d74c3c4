/*
 * Paints a week of daily sign-in gifts and sends the claim for today's. SignPage reads the sign-in
 * record of its activity, gives each tile a day and a state, and sets the large button to match. A
 * tap on the button is passed to the tile of the current day, so both ways of claiming share the
 * tile's choice dialogs and flying money. The tile sends request 2507 and doesn't mark itself;
 * kSignInChanged brings the repaint, and the tile sees from its old state that it has just been
 * stamped.
 */
#include "tasks/activities/ui_lobby_sign.h"

#include <algorithm>

#include "config/guide_tables.h"
#include "config/item_tables.h"
#include "config/task_tables.h"
#include "engine/ui/button.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/offers/active_task_model.h"
#include "model/player/reports.h"
#include "shop/active_task_controller.h"
#include "ui/award/award_controller.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/tiles/item_icons.h"

namespace Game {

DESCRIBED(UISignItem)
DESCRIBED(SignPage)
DESCRIBED(UILobbySign)
DESCRIBED(UILobbySign2)

namespace {

constexpr int kTappedDay = 1001;  // of the guide
constexpr int kLastDay = 7;

/// What the fox says.
enum SignState { kCanBeStamped = 1002, kIsStamped = 1003, kStamped = 3001 };

/// Money flies to its counter.
struct Flight {
  int item, event;
};
// An award item not listed here is claimed without a flight.
constexpr Flight kFlights[] = {
    {Constant::DiamondItemId, 25}, {Constant::CoinItemId, 24}, {Constant::AppearanceItemId, 26}};

}  // namespace

// ---------------------------------------------------------------- a day

void UISignItem::Awake() {
  // Swaps the pictures for the second look. RefreshUI reads these members, so the swap has to come
  // before the first Show.
  if (!IsSign2) return;
  later_ = signed_;
  laterBig_ = "UI_Lobby_Activity_RefreshIconBgNormalBig";
  today_ = "UI_Lobby_Activity_RefreshIconBgNormal";
}

void UISignItem::Show(int activityId, int day, int state) {
  // Compared before the fields are overwritten. The day must match too: when a tile passes from
  // day 3 to day 10, a Signed state is no new stamp.
  const bool stamped_now = day == day_ && state_ == Today && state == Signed;
  activityId_ = activityId;
  day_ = day;
  state_ = state;
  // Cleared on every call, since SetAwardIcon sets only what it finds and a tile may be given
  // another day. A leftover targetedItem_ would open the wrong choice.
  shownItem_ = optionalItem_ = targetedItem_ = targetedNum_ = 0;
  awardName_ = awardDesc_ = "";
  RefreshUI();
  // Comes after RefreshUI, which switches the stamp's object on.
  if (stamped_now) StampObj->Play("stamp");
}

void UISignItem::RefreshUI() {
  const auto* row = Cfg_SignInReward_JsonReader::GetConfig(day_);
  if (!row) return;
  // Goes by the row's own day number, not by day_.
  const bool is_last = row->signInDays == kLastDay;
  TextDay->SetText(Format(LanguageMgr::LanguageUI("UI_Sign_Day"), row->signInDays));
  // For a day not yet signed this is only a blank, which SetAwardIcon replaces with the amount if
  // there is more than one.
  TextNum->SetText(state_ == Signed ? LanguageMgr::LanguageUI("UI_Sign_Tips03") : "");
  SetPicture(ImgBg, state_ == Signed ? signed_ : state_ == Today ? today_ : is_last ? laterBig_ : later_);
  ImgIcon->Object().SetActive(state_ != Signed);
  Scene->SetActive(state_ != Signed);
  StampObj->Object().SetActive(state_ == Signed);
  GlowObj->SetActive(state_ == Today);
  SetAwardIcon(row->award);
  // Has to follow SetAwardIcon, which sets Fortune by the item and could switch it off again for
  // the last day.
  if (is_last) Fortune->SetActive(true);
  // Light words for the dark backgrounds: signed days, and in the second look also later days,
  // which there share the signed picture. The last day has its own large picture and keeps dark
  // words.
  const bool on_dusk = state_ == Signed || (state_ == Later && IsSign2 && !is_last);
  TextDay->color = TextNum->color =
      on_dusk ? engine::Color(0.66f, 0.78f, 0.76f, 1) : engine::Color(0.14f, 0.1f, 0.15f, 1);
}

void UISignItem::SetAwardIcon(int award) {
  // A signed day hides its icon, so nothing is looked up and the item fields stay 0.
  if (state_ == Signed) return;
  // The tile has room for one item, so with several lines the last known one gives icon, name and
  // amount. The targeted and optional ids are kept even if another line follows, so the choice is
  // still offered.
  for (const CfgAwardItem& line : Cfg_Award_JsonReader::BuildAwardItemList(award)) {
    const auto* item = Cfg_Item_JsonReader::GetConfig(line.id);
    if (!item) continue;
    shownItem_ = line.id;
    awardName_ = item->itemName();
    awardDesc_ = item->itemDesc();
    if (item->GetItemType() == ItemType::TargetedCard) {
      targetedItem_ = line.id;
      targetedNum_ = line.num;
    } else if (item->GetItemType() == ItemType::Optional) {
      optionalItem_ = line.id;
    }
    SetPicture(ImgIcon, item->icon);
    Fortune->SetActive(IsFortune(*item, line.num));
    TextNum->SetText(line.num > 1 ? std::to_string(line.num) : "");
  }
}

void UISignItem::Claim(int chosen) {
  // The flight starts from the icon's present place and is registered before the request goes out.
  if (const auto* flight = std::ranges::find(kFlights, shownItem_, &Flight::item);
      flight != std::end(kFlights))
    Singleton<ResourceAnimController>::Ref().AddEvent(
        ResourceAnimController::CreateResourceEvent(flight->event, ImgIcon->Object().Position()), true);
  // The 0 stands where the magic page passes a task id: a sign-in day has none.
  Singleton<ActiveTaskController>::Ref().OnReq2507(activityId_, 0, chosen);
}

void UISignItem::OnClickAward() {
  // Day 0 means that Show has not been called yet.
  if (day_ == 0) return;
  ActiveTaskModel& model = Singleton<ActiveTaskModel>::Ref();
  // Reset on every tap, so that an earlier optional choice doesn't mark this claim; only the
  // optional branch below raises it.
  model.IsOptionalItemReward = false;
  if (state_ == Later) {
    OnClickAwardTips();
  } else if (state_ == Today) {
    // The choice is answered later, when the tile may be gone, so the callbacks test this
    // reference before they claim.
    const engine::Ref<UISignItem> self(this);
    // A targeted card goes before an optional item if the award holds both. Without either, the
    // claim goes out at once with 0 for no choice.
    if (targetedItem_ > 0)
      AwardController::ShowTargetedChoice(targetedItem_, targetedNum_, [self](int chosen) {
        if (self) self->Claim(chosen);
      });
    else if (optionalItem_ > 0)
      AwardController::ShowTargetedChoice(optionalItem_, -1, [self, &model](int chosen) {
        model.IsOptionalItemReward = true;
        if (self) self->Claim(chosen);
      });
    else
      Claim(0);
  }
  ReportStep(kTappedDay);
}

void UISignItem::OnClickAwardTips() {
  // The icon is hidden on signed days, so those show no tips.
  if (ImgIcon->Object().Active()) UITools::ShowItemTips(awardName_, awardDesc_);
}

// ---------------------------------------------------------------- a week

void SignPage::OnEnter(const BundlePtr& bundle) {
  if (bundle) activityItem_ = bundle->Get(kActivityItem);
  OnRefreshUI();
  SetHeroVoice();
}

void SignPage::OnLeave() {
  // With the item gone, a sign-in event that comes after leaving is ignored by OnRefreshEvent.
  activityItem_ = nullptr;
  Voice->StopVoice();
}

bool SignPage::IsOpenToday() const {
  return activityItem_ && activityItem_->signStats && activityItem_->signStats->signStats == 1;
}

void SignPage::OnRefreshUI() {
  if (!activityItem_ || !activityItem_->signStats) return;
  SetTitleBg();
  SetSevenDayData();
  SetEnableBtn();
}

void SignPage::SetTitleBg() {
  if (const auto* row = Cfg_SignInReward_JsonReader::GetConfig(activityItem_->signStats->signId))
    TextTitle->SetText(row->title());
}

void SignPage::SetSevenDayData() {
  const auto& stamps = *activityItem_->signStats;
  constexpr int kFirstWeek = 1;
  // Section 1 covers days 1 to 7, any other section days 8 to 14.
  const int offset = stamps.section == kFirstWeek ? 0 : kLastDay;
  for (int i = 0; i < static_cast<int>(signItem.size()) && i < kLastDay; ++i) {
    const int day = offset + i + 1;
    // The record's own status is used as the tile state for the current day, so its numbers must
    // match UISignItem::State. In section 2 with signId 10 and status 1, days 8 and 9 are Signed,
    // 10 is Today and 11 to 14 are Later.
    const int state = day < stamps.signId    ? UISignItem::Signed
                      : day == stamps.signId ? stamps.signStats
                                             : UISignItem::Later;
    signItem[static_cast<size_t>(i)]->Show(activityItem_->id, day, state);
  }
}

void SignPage::SetEnableBtn() {
  const bool open = IsOpenToday();
  constexpr int64_t kDay = 86400;
  const int64_t end = activityItem_->eventCfg->endDate;
  // An end date of 0 means no end. With a day or less to go there is no tomorrow to promise, so
  // the closed button says what a signed tile says: 80000 seconds left count as last, 90000 don't.
  const bool is_last = end && end - Singleton<TimeTools>::Ref().GetServerTime() <= kDay;
  SetPicture(ImgBtn, open ? "Activity_SIGN_btn" : "Activity_SIGN_btn1");
  ImgBtn->Get<engine::Button>()->interactable = open;
  TextBtn->SetText(LanguageMgr::LanguageUI(open      ? "UI_Sign_Stamp"
                                           : is_last ? "UI_Sign_Tips03"
                                                     : "UI_Sign_Tomorrow"));
  TextBtn->color = open ? engine::Color(0.14f, 0.1f, 0.15f, 1) : engine::Color(0.804f, 0.804f, 0.804f, 1);
  RedPointController::CreateRedPoint(RedPointTran.Get(), RedPointType::Img, open);
}

void SignPage::SetHeroVoice() {
  if (!activityItem_) return;
  Voice->SetHeroIcon(activityItem_->eventCfg->roleImage(), "bubble.high");
  Voice->SetLayerType(activityItem_->eventCfg->triggerVoice);
  // Without a sign-in record the voice invites to stamp, as if the day were open.
  Voice->PlayHeroVoice(!activityItem_->signStats || IsOpenToday() ? kCanBeStamped : kIsStamped);
}

void SignPage::OnRefreshEvent() {
  if (!activityItem_ || !Object().Active()) return;
  OnRefreshUI();
  Voice->PlayHeroVoice(kStamped);
}

void SignPage::OnClickAward() {
  if (!activityItem_ || !activityItem_->signStats) return;
  const auto today = std::ranges::find_if(
      signItem, [&](const auto& tile) { return tile->Day() == activityItem_->signStats->signId; });
  // A day already signed is not passed on, so the button can't claim it twice.
  if (today != signItem.end() && (*today)->GetState() != UISignItem::Signed) (*today)->OnClickAward();
}

void UILobbySign2::OnEnter(const BundlePtr& bundle) {
  // The base sets activityItem_, which the dates below need.
  UILobbySign::OnEnter(bundle);
  if (!activityItem_) return;
  const auto date = [](int64_t time) {
    return TimeTools::ConvertToDateTime(time).ToString("yyyy/MM/dd HH:mm:ss");
  };
  TextTips->SetText(Format(LanguageMgr::LanguageUI("UI_Sign_Tips08"),
                           date(activityItem_->eventCfg->startDate), date(activityItem_->eventCfg->endDate)));
}

}  // namespace Game
