#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "shop/draws/draw_card_record_model.h"
#include "ui/parts/paged_view.h"
#include "ui/parts/tab_group.h"
#include "ui/stack/titled_layer.h"

namespace Game {

/// One card that was drawn.
class UIDrawCardRecordItem : public engine::Component {
 public:
  void Init(const DrawCardRecordModel::DrawCardRecordItem& record);

 private:
  engine::Ref<engine::Image> Icon, TypeIcon, RarityIcon;
  engine::Ref<engine::Text> DescText, UpText, TimeText;
  engine::Ref<engine::Object> NewObj;

  DESCRIBE(UIDrawCardRecordItem, engine::Component,
           FIELDS(Icon, TypeIcon, RarityIcon, DescText, UpText, TimeText, NewObj))
};

/// What the player has drawn so far. Each kind of pools has a tab.
class UIDrawCardRecordsLayer : public TitledLayer {
 public:
  inline static const LayerType kLayer{"UI_Lobby_DrawCard_Records_Prefab"};
  static constexpr Extra<int> CardPoolTypeKey{"CardPoolType"};

  std::string TopBarTitle() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

 private:
  void OnTabSelected(const UITabEntry& entry);

  int _cardPoolType = 0;
  engine::Ref<::Game::UITabGroup> UITabGroup;
  engine::Ref<PagedView> Records;

  DESCRIBE(UIDrawCardRecordsLayer, TitledLayer, FIELDS(UITabGroup, Records))
};

}  // namespace Game
