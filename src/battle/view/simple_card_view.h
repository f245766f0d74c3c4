#pragma once

#include <functional>
#include <string>

#include "battle/core/battle_card.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"

namespace Game {

/// A card of a battle as one line: its picture, its name, and the talent that has brought it.
class UIBattleSimpleCardView : public RecycleAsset {
 public:
  using Clicked = std::function<void(const PVP::CardPtr&)>;
  static constexpr const char* BATTLE_SIMPLE_CARD = "UI_Battle_SimpleCard_Prefab";

  /// From the pool; none when there is no such template.
  static UIBattleSimpleCardView* CreateSimpleCardView(engine::Object* parent);
  void Init(Clicked clicked) { clicked_ = std::move(clicked); }
  const PVP::CardPtr& card() const { return card_; }
  void SetCard(const PVP::CardPtr& card);
  void OnClicked();

  void OnRecycle() override;

 private:
  static std::string GetBackgroundPath(const PVP::Card& card);
  void SetTalent(const PVP::Card& card);

  engine::Ref<engine::Image> Background, Icon, TalentIcon;
  engine::Ref<engine::Text> Title;
  PVP::CardPtr card_;  // also while it is pooled: what differs is drawn anew
  Clicked clicked_;

  DESCRIBE(UIBattleSimpleCardView, RecycleAsset, FIELDS(Background, Icon, TalentIcon, Title),
           METHODS(OnClicked))
};

}  // namespace Game
