#pragma once

#include <string_view>

#include "battle/core/battle_types.h"
#include "engine/core/event.h"

namespace google::protobuf {
class Any;
}
namespace PVP {
class Once;
}
namespace Protocol {
class ShowChooseCardEvent;
class ShowChooseOneEvent;
}  // namespace Protocol

namespace Game {

/// Offers of cards that a side must answer: `Singleton<PvpChooseCardController>`. Shows one event at a time;
/// the battle scene rests in `ChooseCard` meanwhile.
class PvpChooseCardController {
 public:
  /// `CanTouchUI` may have changed.
  static constexpr engine::Event<> TouchUIEvent{"PvpChooseCardController.TouchUIEvent"};

  void AddChooseCardEventCache(const google::protobuf::Any& event);
  void PlayChooseCardEvent();

  /// The player has tapped an offered card.
  void ChooseOneCard(const PVP::CardPtr& card);
  void ExecuteChooseCard4AddCard(std::string_view cardUID, PVP::TeamType side);
  void ExecuteChooseCard4Effect(const PVP::CardPtr& card, PVP::TeamType side, std::string_view defcellId);
  void ShowRoleTarget(const PVP::CardPtr& card, PVP::TeamType side);
  void ShowSelectTarget(const PVP::CardPtr& card, PVP::TeamType side);

  void ShowOrHideChooseCards(PVP::TeamType side, bool isShow);
  void ShowMaskDialog();
  void ShowMaskNoButtonDialog();
  void SetIsShowChooseLayer(PVP::TeamType side, bool show);
  void ClearAllChooseCard(PVP::TeamType side);

  bool CanTouchUI() const { return canTouchUI_; }  // false while the player has to answer
  bool IsShowChooseLayer() const { return isShowChooseLayer_; }
  bool IsPlaying() const { return isPlaying_; }  // an event is being shown
  void Clear();

 private:
  void PlayNextChooseCardEvent();
  // An event has been shown when its `next` has run.
  void DoShowChooseCardEvent(const Protocol::ShowChooseCardEvent& event, const PVP::Once& next);
  void DoShowChooseOneEvent(const Protocol::ShowChooseOneEvent& event, const PVP::Once& next);
  void ShowTaken(const PVP::CardPtr& card, PVP::TeamType side, int kind, const PVP::Once& next);
  void TakeIntoHand(const PVP::CardPtr& card, PVP::TeamType side);
  void PlayNextCard(PVP::TeamType side);
  void LockTouch(PVP::TeamType side);
  void UnLockTouch(PVP::TeamType side);
  void SetCanTouchUI(bool can);

  bool canTouchUI_ = true;
  bool isShowChooseLayer_ = false;
  bool isPlaying_ = false;
};

}  // namespace Game
