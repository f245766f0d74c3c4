#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "foundation/extra.h"
#include "model/cards/card_model.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

/// A row of heroes. Gives its tiles back when it goes.
class UICustomCardGroupItem : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Object>> Place;
  std::vector<engine::Ref<CommonCardItem>> tiles;  // on their places; some may rest

  void OnDestroy() override;

  DESCRIBE(UICustomCardGroupItem, engine::Component, FIELDS(Place))
};

/// Asks for one of the player's heroes.
///
///   Bundle().Put(UICustomHeroCardItemsLayer::kTitle, ..).Put(UICustomHeroCardItemsLayer::kOKButtonTxt, ..)
///       .Put(UICustomHeroCardItemsLayer::kCallback, [](int heroId) { ... })
///       .Put(UICustomHeroCardItemsLayer::kActiveOnly, true)       // else those follow that he does not own; he cannot choose them
///       .Put(UICustomHeroCardItemsLayer::kGrayIfUnactive, true)
///       .Put(UICustomHeroCardItemsLayer::kDefaultType, 0)          // a HeroType; 0: all
///       .Put(UICustomHeroCardItemsLayer::kMaxItemsPerLine, 5)
class UICustomHeroCardItemsLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<std::string> kTitle{"Title"};
  static constexpr Extra<std::string> kOKButtonTxt{"OKButtonTxt"};
  static constexpr Extra<std::function<void(int)>> kCallback{"Callback"};
  static constexpr Extra<bool> kActiveOnly{"ActiveOnly"};
  static constexpr Extra<bool> kGrayIfUnactive{"GrayIfUnactive"};
  static constexpr Extra<int> kDefaultType{"DefaultType"};
  static constexpr Extra<int> kMaxItemsPerLine{"MaxItemsPerLine"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

  void OnToggleValueChanged(engine::Toggle* toggle);
  void OnOKClicked();
  void OnCloseClicked() { CloseSelf(); }

 private:
  void ShowCards(bool from_start);
  void FillRow(UICustomCardGroupItem& row, const std::vector<CardModel::Card>& cards);
  void OnCardItemSelected(const CardModel::Card& card);

  int selectedCard_ = 0, maxItemsPerLine_ = 1;
  bool activeOnly_ = true, grayIfUnactive_ = true;
  std::function<void(int)> callback_;

  engine::Ref<engine::Text> TitleTxt, OKButtonTxt;
  engine::Ref<engine::Selectable> OKBtn;  // once somebody is chosen
  engine::Ref<engine::ListView> Cards;
  std::vector<engine::Ref<engine::Toggle>> Types;  // in the order of HeroType

  DESCRIBE(UICustomHeroCardItemsLayer, BaseDialogLayer, FIELDS(TitleTxt, OKButtonTxt, OKBtn, Cards, Types),
           METHODS(OnToggleValueChanged, OnOKClicked, OnCloseClicked))
};

}  // namespace Game
