#include <map>

#include "cards/card_model.h"
#include "cards/item_model.h"
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "foundation/constant.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tests/ui/stage.h"
#include "ui/award_controller.h"
#include "ui/award_items.h"
#include "ui/ui_tools.h"

namespace Game {
namespace {

using Layers = LayerManager;

constexpr int kCoin = Constant::CoinItemId, kDiamond = Constant::DiamondItemId;
constexpr int kGoldHero = 1003, kHero = 1002, kEquip = 2001, kBattleItem = 3001, kSkin = 10011;
constexpr int kUnknown = 987654;

void Fill(Protocol::AwardMsg& award, int item, int num) {
  award.mutable_bagitem()->set_itemid(item);
  award.mutable_bagitem()->set_itemnum(num);
}

/// Adds an award of `gained` pieces of an item, of which the player then holds `held`.
Protocol::CAwardMsg& Add(Awards& awards, int item, int gained, int held) {
  Protocol::CAwardMsg& award = *awards.Add();
  Fill(*award.mutable_originaward(), item, gained);
  Fill(*award.mutable_realaward(), item, held);
  return award;
}

/// A spare card, turned into diamonds.
void AddConverted(Awards& awards, int item) {
  Protocol::ConvertMsg& conversion = *Add(awards, item, 1, 1).mutable_convertmsg();
  Fill(*conversion.mutable_originaward(), item, -1);
  Fill(*conversion.mutable_realaward(), item, 1);
  Fill(*conversion.mutable_tooriginaward(), kDiamond, 5);
  Fill(*conversion.mutable_torealaward(), kDiamond, 25);
}

class AwardScreens : public GameStage {
 protected:
  AwardScreens() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Singleton<CardModel>::Ref().InitUnActiveCardItem();
    AwardController::OnClear();
    Layers::ShowLayer(LayerType::UI_CommonRootLayer, 3072);
    for (const char* event : kEvents) UITools::ReceiveMessage(event, tell_);
  }
  ~AwardScreens() override {
    for (const char* event : kEvents) UITools::RemoveMessage(event, tell_);
    Singleton<CardModel>::Ref().Clear();
    Singleton<ItemModel>::Ref().InitItems({});
    Singleton<CfgMgr>::Ref().Clear();
  }

  static void Own(int item) {
    Awards awards;
    Add(awards, item, 1, 1);
    Singleton<ItemModel>::Ref().ParseAwards(awards);
  }
  static AwardController& Awarder() { return Singleton<AwardController>::Ref(); }
  Action Note(std::string what) {
    return [this, what] { told += what + " "; };
  }
  static std::string Top() {
    const IntentPtr top = Layers::GetCurLayerIntent();
    return top ? top->LayerType.Name() : "";
  }
  /// What the player sees, screen after screen, closing each in this way.
  std::string Walk(const std::function<void()>& close = [] { Layers::CloseLayer(); }) {
    std::string seen;
    for (int i = 0; i < 20 && Top() != LayerType::UI_CommonRootLayer.Name(); ++i) {
      seen += Top() + " ";
      Step(2);
      close();
    }
    return seen;
  }
  std::string told;

 private:
  static constexpr const char* kEvents[] = {"CardController.OnRefreshCard",
                                            "PlayerController.RefreshPlayerInfo",
                                            "PlayerController.PlayerTalentStoneNumChangedEvent"};
  const MessageHandler tell_{[this](engine::Args args) {
    told += fmt::format("{}:{}+{} ", args[0].ToInt(), args[1].ToInt(), args[2].ToInt());
  }};
};

const std::string kHeroScreen = "UI_Hero_Activating_Prefab ", kEquipScreen = "UI_Equip_Activating_Prefab ",
                  kItemScreen = "UI_Item_Activating_Prefab ", kSkinScreen = "UI_Skin_Activating_Prefab ",
                  kList = "UI_Lobby_Basic_ItemList_Prefab ",
                  kConversions = "UI_Lobby_Basic_AwardConvert_Overview_Prefab ";

struct Closing {
  const char* name;
  void (*close)();
};
class AwardChain : public AwardScreens, public testing::WithParamInterface<Closing> {};

TEST_P(AwardChain, GoesThroughItsScreensAndTellsAtTheEnd) {
  Own(kHero);
  Awards awards;
  Add(awards, kGoldHero, 1, 1);
  Add(awards, kCoin, 50, 150);
  AddConverted(awards, kHero);
  Awarder().ShowCommonAward(awards, true, "", true, Note("done"));
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetItem(kCoin)->num, 150);  // before the first screen
  EXPECT_EQ(told, "");
  EXPECT_EQ(Walk(GetParam().close), kHeroScreen + kList + kConversions);
  EXPECT_EQ(told, "1003:1+1 120600:150+50 1002:1+-1 120601:25+5 done ");
  EXPECT_TRUE(AwardController::ExistsNewGoldHeroCard);
}

INSTANTIATE_TEST_SUITE_P(
    Ui, AwardChain,
    testing::Values(Closing{"back", [] { Layers::CloseLayer(); }},
                    Closing{"by_type",
                            [] { Layers::CloseLayerJustName(Layers::GetCurLayerIntent()->LayerType); }},
                    Closing{"down_to_it", [] { Layers::CloseLayerByName(Layers::GetCurLayerIntent()); }},
                    Closing{"rebuilt_first",
                            [] {
                              Layers::RefreshAllLayer();
                              Layers::CloseLayer();
                            }}),
    [](const auto& row) { return std::string(row.param.name); });

}  // namespace
}  // namespace Game
