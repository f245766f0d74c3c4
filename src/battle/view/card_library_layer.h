#pragma once

#include <functional>
#include <vector>

#include "battle/core/team.h"
#include "battle/view/simple_card_view.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "net/connection_events.h"
#include "ui/stack/base_layer.h"

namespace Game {

class PvpCardView;

/// What one hero still has in the library; the last column holds what belongs to nobody.
class UIBattleCardLibraryColumnItem : public engine::Component {
 public:
  using Steps = std::vector<PVP::CardLibraryItemHandlerParam>;

  UIBattleSimpleCardView::Clicked onClicked;

  /// Leads the lines from what they showed to what there is now. No steps: empty.
  void Apply(const Steps& steps);
  void ShowOwner(const PVP::RolePtr& hero);

  void OnDestroy() override { Empty(); }

 private:
  void Empty();
  void Do(const PVP::CardLibraryItemHandlerParam& step);

  engine::Ref<engine::Object> EmptyObj, LayoutTrans;
  engine::Ref<engine::Image> ImgOwner;
  engine::Ref<engine::Text> TextOwner, TextCount;
  std::vector<engine::Ref<UIBattleSimpleCardView>> views;  // from top to bottom

  DESCRIBE(UIBattleCardLibraryColumnItem, engine::Component,
           FIELDS(EmptyObj, LayoutTrans, ImgOwner, TextOwner, TextCount))
};

struct UIBattleCardLibraryGroupItem : engine::Component {
  std::vector<engine::Ref<UIBattleCardLibraryColumnItem>> Columns;  // by the heroes' places
  DESCRIBE(UIBattleCardLibraryGroupItem, engine::Component, FIELDS(Columns))
};

/// The cards that the player may still draw. Follows the battle while it is open; a tapped card shows large
/// on the other half of the screen.
class UIBattleCardLibraryLayer : public BaseDialogLayer {
 public:
  /// PVP::Team::LibraryChanges: from nothing to what there is.
  static constexpr Extra<PVP::Team::LibraryChanges> CardLibraryItemHandlerParamsKey{
      "UIBattleCardLibraryLayer.CardLibraryItemHandlerParams"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

  void OnClicked(const PVP::CardPtr& card);
  void OnPressed(const PVP::CardPtr& card);
  void OnPressReleased() { DropCardView(); }
  void OnTouchToCloseClicked();
  void OnCloseLayer();

 private:
  void OnCardLibraryChangedEvent();
  void InitUI(const PVP::Team::LibraryChanges& groups);
  void InitCardView(const PVP::CardPtr& card);
  void SetZoomPoint();
  void DropCardView();

  // Of the template.
  engine::Ref<UIBattleCardLibraryGroupItem> GroupItem;
  engine::Ref<engine::Object> ZoomTrans, TouchToCloseButton;
  engine::Ref<engine::Text> TextTitle;
  engine::Vec2 ZoomPoint{0};

  engine::Ref<PvpCardView> cardView_;  // the large one

  DESCRIBE(UIBattleCardLibraryLayer, BaseDialogLayer,
           FIELDS(GroupItem, ZoomTrans, TouchToCloseButton, TextTitle, ZoomPoint),
           METHODS(OnTouchToCloseClicked, OnCloseLayer),
           EVENTS(OnCardLibraryChangedEvent, PVP::Team::CardLibraryChangedEvent, OnCloseLayer, kReconnected))
};

}  // namespace Game
