#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/award/award.h"
#include "ui/stack/base_layer.h"

namespace Game {

class AwardModel;

/// A dialog of the award chain: what comes next runs exactly once, however it closes, but not while all
/// layers are only built anew.
class AwardChainLayer : public BaseDialogLayer {
 public:
  void OnExit() override;

 protected:
  void SetNext(Action next) { next_ = std::move(next); }

 private:
  Action next_;

  DESCRIBE(AwardChainLayer, BaseDialogLayer)
};

/// Everything that was won.
class UIItemListLayer : public AwardChainLayer {
 public:
  static constexpr Extra<std::string> TitleKey{"Title"};
  static constexpr Extra<std::shared_ptr<AwardModel>> AwardKey{"Award"};
  static constexpr Extra<Action> OnClickCallBackKey{"OnClickCallBack"};

  void Awake() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnClickConfirm() { CloseSelf(); }
  void OnClickNext() { OnClickConfirm(); }

 private:
  static constexpr std::string_view EFFECT_ITEM = "GetItemEffect";
  static constexpr float POS_Y = 35;  // of the tiles, when one row is enough

  void FillItems(const AwardModel& awards);
  void Arrange(int count);

  engine::Vec2 defaultPos_{0};
  engine::Ref<engine::Text> Title;
  engine::Ref<engine::ScrollView> ItemScrollRect;
  engine::Ref<engine::Object> ContentTrans, EffectTrans, Company;
  engine::Ref<engine::GridLayout> Grid;

  DESCRIBE(UIItemListLayer, AwardChainLayer,
           FIELDS(Title, ItemScrollRect, ContentTrans, Grid, EffectTrans, Company),
           METHODS(OnClickConfirm, OnClickNext))
};

/// What the player had already, and what it has turned into.
class UIAwardConvertOverviewLayer : public AwardChainLayer {
 public:
  static constexpr Extra<ConvertMsgs> ConvertMsgsKey{"ConvertMsgs"};
  static constexpr Extra<Action> CallbackKey{"Callback"};
  static constexpr size_t MAX_ITEM = 5;  // different things that are shown as given up

  void OnEnter(const IntentPtr& intent) override;
  void OnOKClicked() { CloseSelf(); }

 private:
  void CreateAwardItem(int itemID, int itemNum, engine::Object& parent, bool tipsWhenClicked);

  engine::Ref<engine::Object> FromTrans, ToTrans;

  DESCRIBE(UIAwardConvertOverviewLayer, AwardChainLayer, FIELDS(FromTrans, ToTrans), METHODS(OnOKClicked))
};

}  // namespace Game
