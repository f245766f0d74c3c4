/*
 * Declares the page that lists a profile's battles and the row it is built from, which only holds
 * its tiles.
 */
#pragma once

#include <vector>

#include "engine/ui/list_view.h"
#include "lobby/profile/ui_battle_profile_item.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// Two battles side by side.
class UIProfileBattleRecordGroupItem : public engine::Component {
 public:
  // Must hold two tiles: OnEnter makes one row for two battles but multiplies the row index by
  // this size, so one tile would leave battles out and three would leave rows empty.
  std::vector<engine::Ref<UIBattleProfileItem>> BattleItem;

  DESCRIBE(UIProfileBattleRecordGroupItem, engine::Component, FIELDS(BattleItem))
};

/// The battles of a profile, the newest first.
class UIProfileBattleRecordView : public UIView<UIProfileBattleRecordView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::ProfileBattleRecord;

  void OnEnter(const BundlePtr& bundle) override;

 private:
  engine::Ref<engine::ListView> Records;
  engine::Ref<engine::Object> EmptyObj;

  DESCRIBE(UIProfileBattleRecordView, IUIView, FIELDS(Records, EmptyObj))
};

}  // namespace Game
