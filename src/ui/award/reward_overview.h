#pragma once

#include <vector>

#include "config/item_tables.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/list_view.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// One reward of an overview; comes up from below.
class UICommonRewardOverviewItem : public engine::Component {
 public:
  /// `animTime` 0 or less: stands there at once. Else it comes after `delayTime`; a delay below 0 leaves it
  /// waiting.
  void Init(int itemId, int num, engine::Vec3 position, float animTime, float delayTime);
  /// Fills the tile that is there when it suits the item, else takes another one.
  void InitRewardItem(int itemId, int num, engine::Vec3 position, engine::Object* parent);
  void DoRecycle();
  void PlayRewardAnim();

  void OnDestroy() override { DoRecycle(); }

 private:
  static constexpr float INIT_ALPHA_VALUE = 0.7f;
  static constexpr float Y_OFFSET = 40;

  float animTime = 0, moveToY = 0;
  engine::Ref<engine::Object> awardObj;  // the tile
  engine::Ref<engine::Object> RewardTrans;
  engine::Ref<engine::CanvasGroup> CanvasGrp;

  DESCRIBE(UICommonRewardOverviewItem, engine::Component, FIELDS(RewardTrans, CanvasGrp))
};

/// A row of an overview.
class UICommonRewardOverviewLineItem : public engine::ListItem {
 public:
  void OnUpdateItem(int index) override { InitLineItems(index); }
  void InitLineItems(int index);

 private:
  static constexpr int maxVisibleLines_ = 3;  // come with their animation
  static constexpr float ITEM_ANIM_TIME = 0.25f;

  engine::Ref<engine::Object> RewardItemPrefab;
  std::vector<engine::Ref<engine::Object>> Boxes;

  DESCRIBE(UICommonRewardOverviewLineItem, engine::ListItem, FIELDS(RewardItemPrefab, Boxes))
};

/// A long list of rewards to look through. Opened by UITools::ShowRewardOverviewDialog.
class UICommonRewardOverviewLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<std::vector<CfgAwardItem>> ItemCardListKey{
      "ItemCardListKey"};  // std::vector<CfgAwardItem>
  static constexpr Extra<int> ConstraintColumnCountKey{"ConstraintColumnCountKey"};

  void Awake() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnClose() { CloseSelf(); }

 private:
  static constexpr float DELAY_TIME = 0.1f;
  static constexpr float TITLE_ANIM_TIME = 0.22f;
  static constexpr float ITEM_ANIM_TIME = 0.25f;
  static constexpr int MAX_LINES = 4;
  static constexpr float TitleOffsetY = 30;

  void InitUI();
  void SetTouchEnabled(bool enabled);

  int constraintColumnCount_ = 5;
  engine::Vec3 titleTransInitPos_{0};
  std::vector<CfgAwardItem> itemCardList_;
  engine::Ref<engine::CanvasGroup> TitleCanvasGrp;
  engine::Ref<engine::ListView> ScrollView;
  engine::Ref<engine::Object> TitleTrans;
  engine::Ref<engine::Button> CloseButton;

  DESCRIBE(UICommonRewardOverviewLayer, BaseDialogLayer,
           FIELDS(TitleCanvasGrp, ScrollView, TitleTrans, CloseButton), METHODS(OnClose))
};

}  // namespace Game
