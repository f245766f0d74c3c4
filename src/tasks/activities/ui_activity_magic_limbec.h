/*
 * Declares the subscription page that the activity dialog shows in one of its tabs. Taps arrive
 * through the public click methods, while the private ones repaint from _magicItem, which OnEnter
 * and the award event replace. Apart from that item the page keeps little state: the discount read
 * in Awake, the icon path of the last repaint and the mark of a fresh purchase.
 */
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/offers/activity_model.h"
#include "model/offers/task_events.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"
#include "ui/tiles/common_hero_voice.h"

namespace Game {

/// The glue pot: whoever has subscribed takes a gift out of it every day.
class UIActivityMagicLimbec : public UIView<UIActivityMagicLimbec> {
 public:
  // Whoever opens the page must put the item under this same name and type, or OnEnter finds none.
  static constexpr Extra<ActivityModel::Item> kActivityItem{"activityItem"};

  static constexpr std::string_view kViewPath = LayerType::Magiclimbec;
  // The price text, the goto button and the payment all use this one number, so the price shown
  // belongs to what is bought.
  static constexpr int RECHARGEID = 12;

  void Awake() override;
  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override;

  // Despite its name it pays nothing: it claims the waiting gift. Payment starts in
  // OnCallBackOnReCharge.
  void OnClickSubPay() { OnClickAward(); }
  void OnClickAward();
  void OnCallBackOnReCharge();  // subscribes
  void OnClickGotoShop();
  void OnClickTisps();
  void OnClickDiscountTips();
  void OnClickAwardTips(int index);
  void AwardAnimationCallBack();  // a mark of the award's animation
  void SetRechargeData(int chargeID);
  static void ShowSDK_JaTipsWindow(Action callbackClick);

 private:
  using Status = ActivityModel::ActivityStatus;

  bool IsLapsed() const;
  // Dereferences _magicItem without a test, so callers check it first.
  int SetCurrTaskStatus();  // gives the occasion for the voice
  void SetAwardIconStatus(bool receive, const std::string& rightIcon);
  void SetDiscountShow(bool show);
  void SetCoolTime(bool showRunTime);
  void ShowRunTime();
  void RefreshLeftTime();
  void SetBuyMagicData();
  void RefreshActivityAward(int activityId);

  engine::Ref<engine::Image> ImgDiscount, ImgLeftFrame, ImgRightFrame, ImgLeft, ImgRight, ImgPot;
  engine::Ref<engine::Text> TextTitle, TextDiscount, TextCool, TextGift, TextShop, TextLeft, TextRight,
      TextTips, TextBtn, TextGoto, TextDays;
  engine::Ref<engine::Object> AwardTipsObj, CoolObj, DaysObj;
  engine::Ref<engine::Button> BuyButton, GotoButton;
  engine::Ref<CommonHeroVoice> Voice;

  // May be null before the first OnEnter and after a refresh that no longer finds the activity.
  ActivityModel::Item _magicItem;
  int _discountValue = 0;
  bool paidHere_ = false;  // the gift of a new subscription hops out
  // Kept from the last repaint for AwardAnimationCallBack, which gets no arguments.
  std::string _awardItemIconPath;

  // RefreshActivityAward has no caller in the class; it is tied to kActivityAwardTaken here, and
  // without that entry a claim would leave the page unchanged.
  DESCRIBE(UIActivityMagicLimbec, IUIView,
           FIELDS(ImgDiscount, ImgLeftFrame, ImgRightFrame, ImgLeft, ImgRight, TextTitle, TextDiscount,
                  TextCool, TextGift, TextShop, TextLeft, TextRight, TextTips, TextBtn, TextGoto, TextDays,
                  AwardTipsObj, CoolObj, DaysObj, ImgPot, BuyButton, GotoButton, Voice),
           METHODS(OnClickSubPay, OnClickAward, OnCallBackOnReCharge, OnClickGotoShop, OnClickTisps,
                   OnClickDiscountTips, OnClickAwardTips, AwardAnimationCallBack),
           EVENTS(RefreshActivityAward, kActivityAwardTaken))
};

}  // namespace Game
