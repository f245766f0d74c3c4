#pragma once

#include <functional>
#include <vector>

#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "ui/award/award_model.h"

namespace Game {

/// One drawn card in its paper lantern. A tap lights it, so that a shadow shows who is inside; then it opens.
class UIDrawCardBoxItem : public engine::Component {
 public:
  using Action = std::function<void(UIDrawCardBoxItem&)>;

  /// `onDrawCardEvent`: it was tapped; `onLit`: the shadow has been seen, somebody must open it; then the
  /// end.
  void Init(Action onDrawCardEvent, Action onLit, Action onDrawCardAnimFinishedEvent);
  void Reset();  // closed and dark
  /// It hangs in its place and may be tapped.
  void OnPrepareAnimFinished();

  /// In the colour of the card's rarity.
  void Light(const ::Game::AwardDetail& detail);
  void PlayDrawCardAnim();

  const ::Game::AwardDetail& AwardDetail() const { return detail_; }
  bool Interactive() const { return interactive_; }
  void SetInteractive(bool interactive);
  bool IsNew() const { return isNew_; }
  void SetNew(bool isNew) { isNew_ = isNew; }
  float Speed = 1;  // of lighting and opening
  /// What shines behind all boxes hangs there.
  void PutRaysOn(engine::Object& wall);

  void OnDrawCardClicked();
  void OnLit() { onLit_(*this); }
  void OnDrawCardAnimFinished() { onFinished_(*this); }
  void OnDestroy() override { ReturnTile(); }

 private:
  static constexpr std::string_view DRAW_CARD_ANIM_STATE_DEFAULT = "Stone_1",
                                    DRAW_CARD_ANIM_STATE = "Stone_2";

  int Rarity() const;
  void MakeTile();
  void ShowCount();
  void ReturnTile();

  ::Game::AwardDetail detail_;
  Action onDrawCardEvent_, onLit_, onFinished_;
  engine::Ref<RecycleAsset> tile_;
  bool interactive_ = true, isNew_ = false;

  engine::Ref<engine::Animator> Animator;
  engine::Ref<engine::Button> Touch;
  engine::Ref<engine::Image> Lit, Shadow, CardShadow, WingLeft, WingRight;
  engine::Ref<engine::Object> GlowTrans, BackEffectTrans, FrontEffectTrans, ItemTrans, CountTrans;
  engine::Ref<engine::Image> CountIcon;
  engine::Ref<engine::Text> CountDesc, CountText;

  DESCRIBE(UIDrawCardBoxItem, engine::Component,
           FIELDS(Speed, Animator, Touch, Lit, Shadow, CardShadow, WingLeft, WingRight, GlowTrans,
                  BackEffectTrans, FrontEffectTrans, ItemTrans, CountTrans, CountIcon, CountDesc, CountText),
           METHODS(OnDrawCardClicked, OnLit, OnDrawCardAnimFinished))
};

}  // namespace Game
