#pragma once

#include "engine/ui/toggle.h"
#include "model/people/social_events.h"
#include "net/connection_events.h"
#include "social/person_cells.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// After a battle: shall the rival become a friend? The player can say that he doesn't want to be asked
/// again.
class UIFriendBattleRequest : public BaseDialogLayer {
 public:
  static constexpr auto kFriendID = DialogExtra::kRival;

  void OnEnter(const IntentPtr& intent) override;
  void OnClickSend();
  void OnClickCheckBox();
  void OnCloseLayer() { CloseSelf(); }

 private:
  void Ask();
  void OnSearchFriendEvent(const FriendModel::Friend& one);

  int friendID_ = 0;
  engine::Ref<UIFriendItem> friendItem;
  engine::Ref<engine::Object> Nobody;  // stands there until the server has told who he is
  engine::Ref<engine::Toggle> ToggleCheckBox;

  DESCRIBE(UIFriendBattleRequest, BaseDialogLayer, FIELDS(friendItem, Nobody, ToggleCheckBox),
           METHODS(OnClickSend, OnClickCheckBox, OnCloseLayer),
           EVENTS(OnSearchFriendEvent, kFriendFound, Ask, kReconnected))
};

}  // namespace Game
