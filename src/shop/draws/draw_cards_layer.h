/*
 * Declares a face-down card and the layer that deals as many of them as it has places. The card
 * knows nothing of the layer: it reports that the next may be dealt, that it was tapped and that
 * its turn has ended through the three callbacks of Init. The layer follows them with separate
 * counters for dealt, tapped and finished cards, because several cards can be turning at the same
 * time.
 */
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/award/award_extras.h"
#include "ui/award/award_model.h"
#include "ui/award/card_detail_cell.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// One drawn card that lies face down until it is tapped.
class UIDrawCardItem : public engine::Component {
 public:
  using Action = std::function<void()>;

  /// `onPrepareNextAnimEvent`: the next one may be dealt. `rarity`: it shines at least as much.
  void Init(std::optional<AwardDetail> awardDetail, int rarity, Action onPrepareNextAnimEvent,
            std::function<void(UIDrawCardItem&)> onDrawCardEvent, Action onDrawCardAnimFinishedEvent);
  // Empty for a place that got no card.
  const std::optional<AwardDetail>& Detail() const { return detail_; }

  void PlayAnim(std::string_view animState);
  // `skipScale` is for a card that was just shown on the screen for new cards: the back shrinks at
  // once and the new mark appears.
  void PlayDrawCardAnim(bool skipScale);

  // Listed under METHODS, as are the other handlers without arguments, so it can be called by
  // name. Before Init it does nothing.
  void OnPrepareNextAnim() {
    if (onPrepareNext_) onPrepareNext_();
  }
  void OnPrepareAnimFinished();
  void OnDrawCardAnimFinished() {
    if (onFinished_) onFinished_();
  }
  // Needs Init first, since onDraw_ is called without a test for empty.
  void OnDrawCardClicked();
  void Awake() override;
  /// Rays that reach behind its neighbours.
  engine::Object& BackEffects() const { return *BackEffectTrans; }

  static constexpr std::string_view DEFAULT_ANIM_STATE = "Idle", DRAW_CARD_ANIM_STATE = "DrawCard";

 private:
  // The back shrinks to 95 percent in 0.1 seconds, and the effects wait 0.4 seconds from the start
  // of the turn.
  static constexpr float SCALE_TO = 0.95f, SCALE_TIME = 0.1f, DELAY_TIME = 0.4f;

  // `rarity` must be at least 2, because the look is chosen by rarity - 2.
  void ShowEffects(int rarity);

  std::optional<AwardDetail> detail_;
  // A lower bound for the shine; the award's own rarity can raise it.
  int _rarity = 0;
  Action onPrepareNext_, onFinished_;
  std::function<void(UIDrawCardItem&)> onDraw_;
  engine::Ref<engine::Image> CardBack, RarityIcon;
  engine::Ref<engine::Animator> Animator;
  engine::Ref<UICardDetailCell> CardDetailCell;
  engine::Ref<engine::Button> Touch;
  engine::Ref<engine::Text> CountText;
  engine::Ref<engine::Object> BackEffectTrans, FrontEffectTrans, TipsEffectTrans;  // looks from rarity 2 on
  engine::Ref<engine::Object> NewObj;

  DESCRIBE(UIDrawCardItem, engine::Component,
           FIELDS(CardBack, RarityIcon, Animator, CardDetailCell, Touch, CountText, BackEffectTrans,
                  FrontEffectTrans, TipsEffectTrans, NewObj),
           METHODS(OnPrepareNextAnim, OnPrepareAnimFinished, OnDrawCardAnimFinished, OnDrawCardClicked))
};

/// Drawn cards face down on a table, without a show: for those who draw often.
class UIDrawCardsLayer : public BaseDialogLayer {
 public:
  // Whoever opens the layer puts the awards and the callback into the intent under these keys.
  static constexpr auto AwardKey = DrawExtra::kAward;
  static constexpr auto CallBackKey = DrawExtra::kCallBack;

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnCloseClicked();

 private:
  // Both belong to the bottom part, which grows from half to full size in 0.2 seconds; despite the
  // name no alpha changes.
  static constexpr float SCALE_FROM = 0.5f, ALPHA_FADE_TIME = 0.2f;

  void InitUI();
  void ResetUI();
  void OnPrepareNextAnim();
  void OnDrawCardEvent(UIDrawCardItem& item);
  void OnDrawCardAnimFinished();
  void ShowTips(bool show) { TipsObj->SetActive(show); }
  /// As many as have a place.
  int CardCount() const { return static_cast<int>(std::min(_cardDetailList.size(), UIDrawCardItems.size())); }

  std::shared_ptr<AwardModel> _awardModel;
  // OnEnter cuts it to the number of places, and OnExit empties it.
  std::vector<AwardDetail> _cardDetailList;
  // Emptied by whichever of OnCloseClicked and OnExit takes it first.
  std::function<void()> _callback;
  int _curAnimIndex = 0;  // the next one to be dealt
  // Cards tapped, and cards whose turn has ended. The first governs the tips, the second the OK
  // button.
  int _openCardCount = 0, shownCardCount_ = 0;
  // Keeps the bottom part from appearing a second time.
  bool _onDrawCardFinished = false;
  // Its size sets how many cards can be shown at most.
  std::vector<engine::Ref<UIDrawCardItem>> UIDrawCardItems;
  engine::Ref<engine::Object> TipsObj, BottomTrans, GridTrans, RaysTrans;
  engine::Ref<engine::Button> BtnOK;

  DESCRIBE(UIDrawCardsLayer, BaseDialogLayer,
           FIELDS(UIDrawCardItems, TipsObj, BottomTrans, GridTrans, RaysTrans, BtnOK),
           METHODS(OnCloseClicked))
};

}  // namespace Game
