#pragma once

#include <map>
#include <string>
#include <vector>

#include "cards/collecting/ui_collecting_item.h"
#include "model/cards/card_events.h"
#include "net/connection_events.h"
#include "ui/parts/tab_group.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Base of the dialogs that show kinds of collectables, a tab for each. What the player chooses stays in
/// CollectingModel while they are open; they send it when they close. New ones that were in sight count as
/// seen then.
class CollectingDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  /// What he has got in the meantime, in the shop for instance, is here too.
  void OnResume() override;
  /// A battle begins while it is open: it comes back later, but never closes.
  void OnSaveInstanceState(Bundle& outState) override;
  void OnClose() { CloseSelf(); }

 protected:
  /// Fills CollectingModel with the kinds that it shows, and leaves what he has chosen among them.
  virtual void InitItems() = 0;
  /// Tells the server what he wears now.
  virtual void SendChoice() = 0;
  virtual void ShowType(CollectingType type);
  CollectingType Type() const { return type_; }
  virtual engine::ListView& ListOf(CollectingType type) { return *List; }

  virtual void OnUnlocked(CollectingType type, int id);
  /// What he has bought while the answer was lost is his here too.
  void OnReconnected();

  engine::Ref<engine::ListView> List;

 private:
  engine::Ref<UITabGroup> Tabs;  // `TabIndex`: a CollectingType
  CollectingType type_ = CollectingType::CardBack;
  std::map<CollectingType, std::vector<int>> seen_;

  DESCRIBE(CollectingDialog, BaseDialogLayer, FIELDS(List, Tabs), METHODS(OnClose),
           EVENTS(OnUnlocked, kCollectableUnlocked, OnReconnected, kReconnected))
};

}  // namespace Game
