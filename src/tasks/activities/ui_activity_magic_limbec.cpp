/*
 * Runs the page of a subscription whose pot gives out gifts, turning the activity's status and the
 * remaining subscription time into pictures, texts and a voice line. OnEnter takes the activity
 * item from the bundle, and SetCurrTaskStatus repaints from it and returns the line to speak. A
 * claim goes out as request 2507 and changes nothing here by itself; the repaint comes with
 * RefreshActivityAward, which fetches the item anew. Buying goes through Payment, and paidHere_
 * carries the purchase over to the repaint that finds a gift waiting.
 */
#include "tasks/activities/ui_activity_magic_limbec.h"

#include <algorithm>

#include "config/guide_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/shop_tables.h"
#include "config/task_tables.h"
#include "engine/core/log.h"
#include "engine/motion/tween.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/player/reports.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/active_task_controller.h"
#include "shop/payment.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIActivityMagicLimbec)

namespace {

constexpr int kTookGift = 1005;  // of the guide

std::string PriceText() {
  return Cfg_Recharge_JsonReader::GetRechargeAmountText(UIActivityMagicLimbec::RECHARGEID);
}

/// What the cook says.
enum LimbecState {
  // The four values from 1001 to 1005 are returned by SetCurrTaskStatus and follow the state of
  // the pot; 2001 and 3001 mark something that has just happened and are played directly. kCold
  // shares its number with kTookGift, but one goes to PlayHeroVoice and the other to ReportStep.
  kCooking = 1001,
  kReady = 1002,
  kEmpty = 1003,
  kCold = 1005,
  kSubscribed = 2001,
  kBrewTaken = 3001
};

}  // namespace

void UIActivityMagicLimbec::Awake() {
  _discountValue = LoadConfigMgr::GetGlobalInt("distillerMagicDustDiscount");
}

void UIActivityMagicLimbec::OnEnter(const BundlePtr& bundle) {
  // Without a bundle the item of the last visit stays. An item without magic data leaves the
  // widgets as they were, and the handlers below test for it again because _magicItem is set by
  // then.
  if (bundle) _magicItem = bundle->Get(kActivityItem);
  if (!_magicItem || !_magicItem->magic) return;
  TextTitle->SetText(_magicItem->name);
  RefreshLeftTime();
  Voice->SetHeroIcon(LoadConfigMgr::GetResourceCode("UI_Lobby_Activity_DistillerChar"), "bubble.high");
  Voice->SetLayerType(_magicItem->eventCfg->triggerVoice);
  // The repaint happens inside the argument, so the page is complete before the voice starts.
  Voice->PlayHeroVoice(SetCurrTaskStatus());
}

void UIActivityMagicLimbec::OnLeave() {
  // A purchase made during this visit must not make a gift hop on a later one. The dialog may call
  // OnEnter again without OnLeave when its list is refreshed, and the flag outlives that.
  paidHere_ = false;
  CancelInvoke("ShowRunTime");
  Voice->StopVoice();
}

bool UIActivityMagicLimbec::IsLapsed() const {
  // Exactly zero seconds left already counts as lapsed.
  return SubscribedFor() <= 0;
}

// ---------------------------------------------------------------- what it shows

int UIActivityMagicLimbec::SetCurrTaskStatus() {
  // If the current task isn't in the list, the award is 0 and the page is still painted, with
  // whatever the award lookups give for 0.
  const auto task = std::ranges::find(_magicItem->activityTask, _magicItem->curTaskId,
                                      &ActivityModel::ActivityTask::taskId);
  const int award = task == _magicItem->activityTask.end() ? 0 : task->taskCfg->awardID;
  const auto [item, count] = ActivityModel::GetAwardData(award);
  const std::vector<CfgAwardItem> gifts = Cfg_Award_JsonReader::BuildAwardItemList(award);
  // Received means here that a gift is waiting, and Finished that it has been taken: the first
  // shows the ready pot and the button, the second the countdown to the next one.
  const Status status = _magicItem->curStatus;
  const bool lapsed = IsLapsed();
  _awardItemIconPath = item ? item->icon : "";

  // A waiting gift outranks a lapsed subscription, so the pot looks ready even when no time is
  // left. The returned voice line follows the same order, with Finished in between.
  SetPicture(ImgPot, status == Status::Received ? "pot.ready" : lapsed ? "pot.cold" : "pot.cooking");
  SetDiscountShow(false);
  AwardTipsObj->SetActive(status == Status::None);
  TextGift->SetText(status == Status::None ? LanguageMgr::LanguageUI("UI_MagicDistiller_06") : "");
  TextShop->SetText(LanguageMgr::LanguageUI("UI_MagicDistiller_07"));
  TextTips->SetText(status == Status::Received   ? LanguageMgr::LanguageUI("UI_MagicDistiller_02")
                    : status == Status::Finished ? LanguageMgr::LanguageUI("UI_MagicDistiller_01")
                                                 : "");
  // Called for every status, since this also stops the timer left over from an earlier Finished.
  SetCoolTime(status == Status::Finished);
  DaysObj->SetActive(status != Status::None);
  if (status != Status::None) RefreshLeftTime();

  BuyButton->Object().SetActive(status == Status::Received);
  TextBtn->SetText(LanguageMgr::LanguageUI(lapsed ? "UI_MagicDistiller_04" : "UI_MagicDistiller_05"));
  GotoButton->Object().SetActive(lapsed);
  if (lapsed) SetRechargeData(RECHARGEID);

  // The exchange runs only when a gift is waiting, because && stops before it otherwise. So the
  // flag survives repaints that come before the gift and is used up by the first one that finds
  // it, and the gift hops once.
  const bool hops = status == Status::Received && std::exchange(paidHere_, false);
  // With a hop due, the icons are first drawn dull, and AwardAnimationCallBack redraws them bright
  // as it starts the growth.
  SetAwardIconStatus(status == Status::Received && !hops, _awardItemIconPath);
  if (hops) AwardAnimationCallBack();
  constexpr size_t kDust = 1;  // comes second in the award
  // An award of one line has no index 1, so the text is cleared instead of reading past the end.
  // With two lines, the second holding 20, the text is built from 20.
  TextLeft->SetText(gifts.size() > kDust
                        ? Format(LanguageMgr::LanguageUI("UI_MagicDistiller_Reward_3"), gifts[kDust].num)
                        : "");
  TextRight->SetText("x" + std::to_string(count));
  return status == Status::Received   ? kReady
         : status == Status::Finished ? kEmpty
         : lapsed                     ? kCold
                                      : kCooking;
}

void UIActivityMagicLimbec::SetAwardIconStatus(bool receive, const std::string& rightIcon) {
  const char* frame = receive ? "UI_Lobby_Activity_DistillerIconBg1" : "UI_Lobby_Activity_DistillerIconBg2";
  SetPicture(ImgLeftFrame, frame);
  SetPicture(ImgRightFrame, frame);
  SetPicture(ImgLeft,
             receive ? "UI_Lobby_Activity_DistillerMagicDust" : "UI_Lobby_Activity_DistillerMagicDustBlue");
  // Without an icon path the right side keeps the blue diamond even while a gift waits, since an
  // award may have no item to show.
  SetPicture(ImgRight, receive && !rightIcon.empty() ? rightIcon : "UI_Lobby_Activity_DistillerDiamondBlue");
  const engine::Color words =
      receive ? engine::Color(0.14f, 0.1f, 0.15f, 1) : engine::Color(0.66f, 0.78f, 0.76f, 1);
  TextLeft->color = TextRight->color = words;
}

// Takes no arguments, so that it can be called by name as well as from SetCurrTaskStatus; the icon
// therefore comes from the member that the last repaint filled. The frames shrink to 0.2 at once
// and grow back to 1, and OutBack carries them a little past full size before they settle.
void UIActivityMagicLimbec::AwardAnimationCallBack() {
  SetAwardIconStatus(true, _awardItemIconPath);
  for (const auto& gift : {ImgLeftFrame, ImgRightFrame}) {
    gift->Object().SetLocalScale(engine::Vec3(0.2f));
    engine::ScaleTo(gift->Object(), 1, 0.5f).SetEase(engine::Ease::OutBack);
  }
}

void UIActivityMagicLimbec::SetDiscountShow(bool show) {
  SetPicture(ImgDiscount,
             show ? "UI_Lobby_Basic_DistillerDiscountLabel" : "UI_Lobby_Basic_DistillerDiscountLabelGray");
  // The configured value is the part taken off, and the label shows what remains: 30 gives "70%".
  TextDiscount->SetText(std::to_string(100 - _discountValue) + "%");
  TextDiscount->color = show ? engine::Color(1, 0.886f, 0.416f, 1) : engine::Color(0.9f, 0.9f, 0.9f, 1);
}

void UIActivityMagicLimbec::RefreshLeftTime() {
  constexpr int64_t kDay = 86400;
  // Whole days, rounded down: 90000 seconds show 1 and 80000 show 0. A subscription that ended
  // days ago would give a negative number, so it is held at 0.
  TextDays->SetText(Format(LanguageMgr::LanguageUI("UI_Shop_UIActivityMagicLimbec_3"),
                           std::max<int64_t>(0, SubscribedFor() / kDay)));
}

void UIActivityMagicLimbec::SetCoolTime(bool showRunTime) {
  TextCool->SetText("");
  CoolObj->SetActive(showRunTime);
  // The old timer goes first in either case, so repeated repaints never leave two running.
  CancelInvoke("ShowRunTime");
  if (!showRunTime) return;
  constexpr float kMinute = 60;
  // Fills the text at once, as it was emptied above.
  ShowRunTime();
  Invoke("ShowRunTime", 0, kMinute, [this] { ShowRunTime(); });
}

void UIActivityMagicLimbec::ShowRunTime() {
  // The timer may fire when the item has been replaced or has no tasks, and tasks(0) needs at
  // least one.
  if (!_magicItem || !_magicItem->magic || _magicItem->magic->tasks().empty()) return;
  int days = 0, hours = 0, minutes = 0;
  const int64_t next = _magicItem->magic->tasks(0).time();
  TimeTools::Convert(next, days, hours, minutes);
  engine::LogUsual("curTime:{}. TasksTime:{}", Singleton<TimeTools>::Ref().GetServerTime(), next);
  TextCool->SetText(Format(LanguageMgr::LanguageUI("UI_MagicDistiller_11"), hours, minutes));
  // Once the subscription has run out, each tick asks for the activities again through request
  // 2506, so the page doesn't stay on a countdown that no longer applies.
  if (IsLapsed()) Singleton<ActiveTaskController>::Ref().OnReq2506();
}

void UIActivityMagicLimbec::RefreshActivityAward(int activityId) {
  // The event may concern another activity, or come while this page is hidden behind another tab.
  if (!_magicItem || !Object().Active() || activityId != _magicItem->id) return;
  // The old item may be out of date after the claim. If the activity is gone, _magicItem becomes
  // null and the other handlers then do nothing.
  _magicItem = Singleton<ActivityModel>::Ref().Find(activityId);
  if (!_magicItem || !_magicItem->magic) return;
  // The returned line is dropped on purpose: the one for a gift just taken is played instead.
  SetCurrTaskStatus();
  Voice->PlayHeroVoice(kBrewTaken);
}

// ---------------------------------------------------------------- taking, subscribing

void UIActivityMagicLimbec::OnClickAward() {
  if (!_magicItem || !_magicItem->magic || IsLapsed()) return;
  const auto& tasks = _magicItem->magic->tasks();
  // The current task must also be among the tasks of the magic data, which is a different list
  // from the activityTask used for painting.
  if (std::ranges::count(tasks, _magicItem->curTaskId, &Protocol::ActivityTask::taskid) == 0) return;
  Singleton<ActiveTaskController>::Ref().OnReq2507(_magicItem->id, _magicItem->curTaskId, 0);
  ReportStep(kTookGift);
}

void UIActivityMagicLimbec::OnCallBackOnReCharge() {
  if (!_magicItem || !_magicItem->magic) return;
  // A trial goes straight to payment; otherwise the price is shown and has to be confirmed first.
  if (_magicItem->magic->istrial()) return SetBuyMagicData();
  UITools::ShowConfirm(Format(LanguageMgr::LanguageUI("UI_MagicDistiller_13"), PriceText()),
                       Owned(this, [this] { SetBuyMagicData(); }));
}

void UIActivityMagicLimbec::SetBuyMagicData() {
  const auto hear = [this](bool paid) {
    if (!paid)
      paidHere_ = false;
    else if (Object().Active())
      Voice->PlayHeroVoice(kSubscribed);
  };
  // The gift may be there before the publisher has answered.
  if (Singleton<Payment>::Ref().Pay({.recharge = RECHARGEID, .monthly = true}, {this, hear}))
    paidHere_ = true;
}

void UIActivityMagicLimbec::SetRechargeData(int chargeID) {
  const auto* row = Cfg_Recharge_JsonReader::GetRechargeConfig(chargeID);
  // Without a row, or with a status other than 0, the button keeps the text it had.
  if (row && row->status == 0)
    TextGoto->SetText(Format(LanguageMgr::LanguageUI("UI_MagicDistiller_12"),
                             Cfg_Recharge_JsonReader::GetRechargeAmountText(chargeID)));
}

// ---------------------------------------------------------------- explanations

void UIActivityMagicLimbec::OnClickGotoShop() {
  UITools::ShowBuyCurrencyDialog(UITools::CurrencyType::Diamond);
}

void UIActivityMagicLimbec::OnClickTisps() {
  UITools::ShowActiviyScrollDialog(LanguageMgr::LanguageUI("UI_MagicDistiller_19"),
                                   LanguageMgr::LanguageUI("UI_MagicDistiller_20"), {},
                                   LanguageMgr::LanguageUI("UI_MagicDistiller_21"));
}

// Uses nothing of the page, so it can be shown without one; the callback is handed on to the
// dialog.
void UIActivityMagicLimbec::ShowSDK_JaTipsWindow(Action callbackClick) {
  UITools::ShowActiviyScrollDialog(LanguageMgr::LanguageUI("UI_MagicDistiller_16"),
                                   LanguageMgr::LanguageUI("UI_MagicDistiller_25"), std::move(callbackClick),
                                   LanguageMgr::LanguageUI("UI_MagicDistiller_18"), true);
}

void UIActivityMagicLimbec::OnClickDiscountTips() {
  UITools::ShowItemTips(LanguageMgr::LanguageUI("UI_MagicDistiller_23"),
                        LanguageMgr::LanguageUI("UI_MagicDistiller_24"));
}

void UIActivityMagicLimbec::OnClickAwardTips(int index) {
  // The index is part of both text keys, so 1 reads RewardTitle_1 and Reward_1. A new index needs
  // both texts.
  const std::string place = std::to_string(index);
  UITools::ShowItemTips(LanguageMgr::LanguageUI("UI_MagicDistiller_RewardTitle_" + place),
                        LanguageMgr::LanguageUI("UI_MagicDistiller_Reward_" + place));
}

}  // namespace Game
