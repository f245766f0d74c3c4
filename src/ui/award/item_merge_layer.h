#pragma once

#include <string_view>
#include <vector>

#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "foundation/recycle_asset.h"
#include "ui/award/award_layers.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

/// The dust that flies when dust becomes a card, in the colour of its kind.
class UIMagicDustAsh : public engine::Component {
 public:
  void SetColor(engine::Color color);

  DESCRIBE(UIMagicDustAsh, engine::Component)
};

/// Magic dust turns into copies of a card: the more of it, the grander.
class UIItemMergeLayer : public AwardChainLayer {
 public:
  static constexpr Extra<int> MagicDustItemIdKey{"MagicDustItemId"};
  static constexpr Extra<std::shared_ptr<AwardModel>> AwardKey{"Award"};
  static constexpr Extra<Action> OnClickCallBackKey{"OnClickCallBack"};

  void OnEnter(const IntentPtr& intent) override;
  void OnDestroy() override;
  // Marks of the layer's animation.
  void PlayCardScaleAnim();
  void PlayAnimCallback();
  void OnClickClose() { CloseSelf(); }

 private:
  struct Effect {
    int size = 0;  // 0 to 2
    float seconds = 0.6f;
  };
  static Effect EffectFor(int dust);
  void ShowEffect(int size);
  void FillBar(float seconds);

  static constexpr float vfxDelayTime = 1.1f;  // until the dust arrives

  int itemColorType_ = 0;  // 0: all colours
  int itemNum_ = 0;        // copies gained
  bool isNew_ = false;     // the first of them is the card itself
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Object> vfxParent, CardTran, CardMaskVfx;
  engine::Ref<engine::Text> TextCardNum, TextItemNum;
  engine::Ref<CommonCardItem> card_;
  engine::Ref<RecycleAsset> vfxObj;
  engine::Ref<engine::Animator> _animMain;

  DESCRIBE(UIItemMergeLayer, AwardChainLayer,
           FIELDS(Icon, vfxParent, CardTran, CardMaskVfx, TextCardNum, TextItemNum, _animMain),
           METHODS(PlayCardScaleAnim, PlayAnimCallback, OnClickClose))
};

}  // namespace Game
