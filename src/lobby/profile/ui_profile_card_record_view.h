#pragma once

#include <vector>

#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "lobby/profile/ui_profile_item.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// Two of them side by side.
class UIProfileCardGroupItem : public engine::Component {
 public:
  std::vector<engine::Ref<UIProfileItem>> profileItem;

  DESCRIBE(UIProfileCardGroupItem, engine::Component, FIELDS(profileItem))
};

/// The cards of a profile, the one with the most victories first. Three buttons choose which ones count.
class UIProfileCardRecordView : public UIView<UIProfileCardRecordView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::ProfileCardRecordLayer;

  void OnEnter(const BundlePtr& bundle) override;

  void OnClickCardType();
  void OnClickSeason();
  void OnClickBattleType();

 private:
  void Draw();

  int selectCardType_ = -1;    // -1 all, 0 heroes, 1 equipment, 2 items
  int selectSeason_ = -1;      // -1 all, 0 this one, 1 the last one
  int selectBattleType_ = -1;  // -1 all, 0 standard, 1 ranked
  int curSeason_ = 0;          // of the day when the view was opened first

  engine::Ref<engine::Text> TxtCardType, TxtSeason, TxtBattleType, TxtCount;
  engine::Ref<engine::ListView> Cards;
  engine::Ref<engine::Object> EmptyObj;

  DESCRIBE(UIProfileCardRecordView, IUIView,
           FIELDS(TxtCardType, TxtSeason, TxtBattleType, TxtCount, Cards, EmptyObj),
           METHODS(OnClickCardType, OnClickSeason, OnClickBattleType))
};

}  // namespace Game
