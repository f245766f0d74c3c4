/*
 * Shows one collectable with up to two prices and buys it at the one that is tapped. The item and
 * an optional callback come in with the intent. A purchase only sends a request; the dialog stays
 * open until the kCollectableUnlocked message closes it. When the player is short, Buy turns to
 * AskForMore instead, and the callback runs on exit whether or not anything was bought.
 */
#include "cards/collecting/ui_buy_options_layer.h"

#include <string>

#include "cards/collecting_controller.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/cards/collecting_model.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIBuyOptionsLayer)

void UIBuyOptionsLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  item_ = intent->Extras().Get(kBuyOptionsModel);
  callback_ = intent->Extras().Get(kCallBack);
  TxtName->SetText(item_.Name);
  ShowPicture();
  ShowPrice(0, {item_.ConsumeID1, item_.ConsumeNum1});
  ShowPrice(1, {item_.ConsumeID2, item_.ConsumeNum2});
}

void UIBuyOptionsLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // Emptied before the call, so that it cannot run a second time.
  if (const Action callback = std::exchange(callback_, {})) callback();
}

void UIBuyOptionsLayer::ShowPicture() {
  const auto type = static_cast<CollectingType>(item_.Type);
  const auto scale = [&]() -> float {
    switch (type) {
      case CollectingType::Emoji:
      case CollectingType::Tombstone:
        return 1;
      case CollectingType::CardBack:
      case CollectingType::FlashCard:
        return 0.82f;
      case CollectingType::Skin:
        return 0.54f;
      case CollectingType::Avatar:
        return 0.9f;
      case CollectingType::AvatarFrame:
        return 0.5f;
      default:
        // Other kinds get scale 0, which makes the picture vanish.
        return 0;
    }
  };
  SetPicture(Icon, item_.IconPath);
  // Avatars get a fixed size of 128, which the scale of 0.9 brings to 115.2; other pictures keep
  // their own size before scaling.
  if (type == CollectingType::Avatar)
    Icon->Object().SetSize(engine::Vec2(128));
  else
    Icon->SetNativeSize();
  Icon->Object().SetLocalScale(scale());
  SmallBackground->SetActive(type == CollectingType::Emoji || type == CollectingType::Tombstone ||
                             type == CollectingType::Avatar || type == CollectingType::AvatarFrame);
  BigBackground->SetActive(type == CollectingType::Skin);
}

void UIBuyOptionsLayer::ShowPrice(size_t place, const Price& price) {
  // An item ID of 0 means that there is no such price, and its option is hidden.
  Option[place]->SetActive(price.item > 0);
  SetPicture(ImgCost[place], price.Icon());
  TxtNum[place]->SetText(std::to_string(price.count));
  TxtHave[place]->SetText(Format(LanguageMgr::LanguageUI("buy_options_have"), price.Held()));
  if (!price.Has()) engine::Parse("ember", TxtHave[place]->color);
  const bool leads_to_more = !price.Has() && price.IsMoney();
  TxtPay[place]->SetText(LanguageMgr::LanguageUI(leads_to_more ? "buy_options_more" : "buy_options_pay"));
}

void UIBuyOptionsLayer::Buy(int option) {
  const Price price =
      option == 1 ? Price{item_.ConsumeID1, item_.ConsumeNum1} : Price{item_.ConsumeID2, item_.ConsumeNum2};
  // The request counts kinds from 1, so CollectingType value 3 goes out as 4; HearUnlocked takes
  // the 1 off again.
  if (price.Has())
    return Singleton<CollectingController>::Ref().OnReq1611(item_.ItemID, option, item_.Type + 1);
  if (price.IsMoney()) CloseSelf();
  price.AskForMore();
}

}  // namespace Game
