/*
 * Sets up card tiles and card details on the test stage and checks what they show: names, frames,
 * levels, talents, progress and marks. The fixture loads the config tables and fills the models
 * from a player written in protobuf text format; its destructor empties both again. A test takes a
 * tile from UxShareManager, gives it a card with Init and reads the named parts below the tile.
 * Later changes reach the tile through further calls, through messages or through frames that Step
 * runs, and DoRecycle hands it back for the next request.
 */
#include <google/protobuf/text_format.h>

#include "cards/card_controller.h"
#include "config/cfg_mgr.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "foundation/message_center.h"
#include "lobby/player_controller.h"
#include "model/cards/card_detail.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "tests/ui/stage.h"
#include "ui/award/common_card_detail.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/tiles/common_card_item.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {
namespace {

class CardTiles : public GameStage {
 protected:
  // The tests below count on these numbers. Hero 1001 has uid "odo", level 2, talent 10011 and 13
  // copies in the bag; 1003 is at level 10; 1004 and 1011 have no role; 500 of item 120600 are the
  // coins that one test takes away.
  CardTiles() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Fill(R"(tutorials {tutorialID: 5}
            cards {cardId: 1001 star: 3}
            roles {roleuid: "odo" rolecfgid: 1001 rolelv: 2 talents {talentId: 10011 state: 2}}
            roles {roleuid: "ilka" rolecfgid: 1003 rolelv: 10}
            equips {equipId: 2001 equipLv: 3}
            bagitems {itemid: 120600 itemnum: 500}
            bagitems {itemid: 1001 itemnum: 13}
            bagitems {itemid: 3001 itemnum: 2})");
  }
  // An empty text parses to a player without roles, cards or items, so the models are overwritten
  // with nothing while the tables are still loaded; the tables go last.
  ~CardTiles() override {
    Fill("");
    Singleton<CfgMgr>::Ref().Clear();
  }
  // ASSERT_TRUE returns from its function and so needs one that returns void, which a constructor
  // is not. A text that does not parse leaves the models unfilled, and googletest then skips the
  // body of a test whose constructor failed this way.
  static void Fill(const std::string& player) {
    Protocol::response1002 reply;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(player, reply.mutable_pyr()));
    FillModels(reply);
  }
  // T has to be the component that belongs to the share name; Item and Simple keep such pairs
  // together.
  template <class T>
  T* Tile(std::string_view share) {
    return UxShareManager::CreateShareUI<T>(share, LayerManager::GetInstance().GetRootCanvas());
  }
  CommonCardItem* Item() { return Tile<CommonCardItem>(UxShareManager::CommonCardItem); }
  CommonCardSimple* Simple() { return Tile<CommonCardSimple>(UxShareManager::CommonCardSimple); }

  // Some parts carry the suffix "_AutoReSize" in the template, so a plain name is tried first and
  // the longer one second. The result is null if neither exists, and the helpers below dereference
  // it, so a name used with them must be in the template.
  static engine::Object* Part(const CommonCardBase* tile, std::string_view name) {
    engine::Object* part = tile->Object().FindBelow(name);
    return part ? part : tile->Object().FindBelow(std::string(name) + "_AutoReSize");
  }
  static bool Shows(const CommonCardBase* tile, std::string_view name) { return Part(tile, name)->Active(); }
  static std::string Words(const CommonCardBase* tile, std::string_view name) {
    return Part(tile, name)->Get<engine::Text>()->text;
  }
  // Gives "" for an image without a sprite, so an empty picture can be compared like a name.
  static std::string Picture(const CommonCardBase* tile, std::string_view name) {
    const auto& sprite = Part(tile, name)->Get<engine::Image>()->sprite;
    return sprite ? sprite->name : "";
  }
};

// An empty rarity or level means that the part is hidden, not that it shows an empty text.
struct KindCase {
  int id;
  const char *name, *frame, *rarity, *level;
};

// 1001 takes its level 2 from the player's role, while 1011 has no role and shows 1. Equipment
// 2001 shows no level although the player holds it at level 3.
TEST_F(CardTiles, EachKindHasItsLook) {
  for (const KindCase& row :
       {KindCase{1001, "折门奥多", "flashcard_0_yellow_small", "ui_common_card_silvericon", "2"},
        KindCase{1011, "四开女王", "flashcard_0_yellow_small", "ui_common_card_goldicon", "1"},
        KindCase{2001, "端茶盘", "flashcard_0_equip_small", "ui_common_card_silvericon", ""},
        KindCase{3001, "蜂蜜润喉茶", "flashcard_0_item_small", "", ""}}) {
    CommonCardItem* tile = Item();
    tile->Init(row.id);
    EXPECT_EQ(Words(tile, "TextName"), row.name);
    EXPECT_EQ(Picture(tile, "ImgFrameBg"), row.frame);
    // A hidden part counts as "", whatever picture or text it still holds.
    EXPECT_EQ(Shows(tile, "ImgCardRare") ? Picture(tile, "ImgCardRare") : "", row.rarity) << row.id;
    EXPECT_EQ(Shows(tile, "TextLv") ? Words(tile, "TextLv") : "", row.level) << row.id;
    EXPECT_EQ(Shows(tile, "TalentObj"), tile->GetItemType() == ItemType::Hero);
  }
}

// One card shows the faces in turn, so TranMp has to be set anew by each Init. The ids are joined
// in the order of the faces: the hero's own id would add "1003 " and fail, and so would a skill
// out of order.
TEST_F(CardTiles, HeroesBearNoPriceTheirSkillsDo) {
  auto* card = Tile<CommonCardDetail>(UxShareManager::CommonCardDetail);
  std::string priced;
  for (const CardDetailPtr& face : CreateCardDetail(1003, 0, 0, false)) {
    card->Init(face);
    if (card->Object().FindBelow("TranMp")->Active()) priced += std::to_string(face->id) + " ";
  }
  EXPECT_EQ(priced, "10033 10031 10032 ");
}

/// Whoever makes somebody rare also has to draw him alone.
TEST_F(CardTiles, OnRareCardsSomebodyStandsBeforeALight) {
  constexpr int kRare = 2;
  const auto expect = [](const std::string& picture) {
    EXPECT_TRUE(engine::FindSprite(BeforeLight(picture))) << picture << ": \"shines\" in assets/pictures";
  };
  int rare = 0;
  // Cards with a rarity below 2 are passed over. One that is no HeroCard is looked up as a skill
  // under its own id and needs one picture.
  for (const auto& card : Singleton<CardModel>::Ref().GetUnActive()) {
    if (card->rare < kRare) continue;
    ++rare;
    const auto* hero = dynamic_cast<const HeroCard*>(card.get());
    if (!hero) {
      expect(Cfg_SkillDefine_JsonReader::GetConfig(card->id)->image);
      continue;
    }
    // A hero needs six pictures per skin: the settlement icon and those of five skills in that
    // costume. The skill ids are the card id times ten plus 0 to 4, so 1003 would ask for 10030 to
    // 10034.
    for (const int skin : hero->cfg->skins) {
      expect(hero->cfg->GetBattleSettlementIcon(skin));
      for (int skill = 0; skill < 5; ++skill)
        expect(InCostume(Cfg_SkillDefine_JsonReader::GetConfig(card->id * 10 + skill)->image, skin));
    }
  }
  // Without this the test would also pass on an empty card list.
  EXPECT_GT(rare, 15);
}

// Values given to Init win over the player's own: level 7 instead of 2, talent 10012 instead of
// 10011. They have to be gone once the tile has been through DoRecycle.
TEST_F(CardTiles, OverridesHoldUntilTheTileIsReused) {
  CommonCardItem* tile = Item();
  tile->Init(1001, 7, 10011, 6301, 10012);
  EXPECT_EQ(Words(tile, "TextLv"), "7");
  EXPECT_EQ(Picture(tile, "ImgIcon"), "hero_10011_portrait");
  EXPECT_EQ(Picture(tile, "ImgFrameBg"), "flashcard_1_yellow_small");
  EXPECT_EQ(Picture(tile, "TalentIcon"), "talent.10012.mark");
  tile->Init(4711);
  EXPECT_EQ(Words(tile, "TextLv"), "7") << "an unknown card leaves the tile as it is";
  tile->ShowProgress(true);
  tile->DoRecycle();
  // The checks that follow mean something only if the pool returns the very same tile, hence the
  // assertion.
  ASSERT_EQ(Item(), tile);
  tile->Init("odo");
  EXPECT_EQ(Words(tile, "TextLv"), "2");
  EXPECT_EQ(Picture(tile, "TalentIcon"), "talent.10011.mark");
  EXPECT_FALSE(Shows(tile, "TranProcress"));
  tile->DoRecycle();
  ASSERT_EQ(Item(), tile);
  // Before recycling, the unknown 4711 kept the old card on the tile; after it there is no card to
  // keep, so the tile must stay blank and not bring back "odo".
  tile->Init(4711);
  EXPECT_FALSE(tile->GetBaseCard());
  EXPECT_FALSE(Part(tile, "ImgIcon")->Get<engine::Image>()->Enabled()) << "not the last card either";
  EXPECT_EQ(Words(tile, "TextName"), "");
}

struct BarCase {
  const char* name;
  int id, held;
  const char *count, *needed;
  bool full, arrow;
};

// At level 2, hero 1001 needs 4 copies: 13 fill the bar and raise the arrow, 3 do neither. At the
// top level the bar is full for good, but the arrow stays away since there is nothing to rise to.
TEST_F(CardTiles, TheBarTellsWhatTheNextLevelNeeds) {
  for (const BarCase& row : {BarCase{"enough of everything", 1001, 13, "13", "/4", true, true},
                             BarCase{"too few copies", 1001, 3, "3", "/4", false, false},
                             BarCase{"top level", 1003, 99, "99", "/Max", true, false}}) {
    CommonCardItem* tile = Item();
    tile->Init(row.id);
    tile->ShowProgress(true);
    tile->FullUIProgress(row.held, false);
    EXPECT_EQ(Words(tile, "TextProcressA") + Words(tile, "TextProcress"),
              std::string(row.count) + row.needed);
    EXPECT_EQ(Shows(tile, "ImgProcressFull"), row.full) << row.name;
    EXPECT_EQ(Shows(tile, "ImgProcress"), !row.full) << row.name;
    // ShowProgress went by the 13 copies in the bag and raised the arrow for 1001, so the row with
    // 3 copies also proves that DoProcress takes it down again.
    tile->DoProcress(row.held, tile->GetCardLvlUpConsumeNum(), -1, true);
    EXPECT_EQ(Shows(tile, "ImgProcressLevelUp"), row.arrow) << row.name;
  }
  CommonCardItem* tile = Item();
  tile->Init(1001);
  tile->ShowProgress(true);
  EXPECT_TRUE(Shows(tile, "ImgProcressLevelUp"));
  // The award states the new stock, not an addition: with itemnum unset it reads as 0, and the 500
  // coins are gone. The copies still suffice, so the arrow falls for want of coins alone.
  Singleton<ItemModel>::Ref().ParseAward([] {
    Protocol::AwardMsg spent;
    spent.mutable_bagitem()->set_itemid(120600);
    return spent;
  }());
  tile->ShowProgress(true);
  EXPECT_FALSE(Shows(tile, "ImgProcressLevelUp")) << "the coins are missing";

  tile->Init(2001);
  tile->ShowProgress(true);
  EXPECT_EQ(Words(tile, "TextNotLvUp"), "已获得");
  tile->Init(1004);
  tile->SetUnActive(true);
  tile->ShowProgress(true);
  EXPECT_EQ(Words(tile, "TextNotLvUp"), "未获得");
  EXPECT_TRUE(Shows(tile, "ImgMask"));
  EXPECT_FALSE(Shows(tile, "TranStar"));
}

// The count starts at 1 and four copies fly in, so the label has to pass through 1, 2, 3, 4 and 5
// within 90 steps, and the callback has to come once.
TEST_F(CardTiles, CopiesComeInOneByOne) {
  CommonCardItem* tile = Item();
  int done = 0;
  tile->Init(1001, 1, 4, true, true, 0.1f, 1, [&] { ++done; });
  std::string seen = Words(tile, "TextProcressA");
  for (int i = 0; i < 90; ++i) {
    Step();
    const std::string now = Words(tile, "TextProcressA");
    // Appends the label only when it differs from the tail of the same length. With "12" seen,
    // another "2" adds nothing and "3" makes "123"; a skipped number would leave a gap.
    if (now != seen.substr(seen.size() - now.size())) seen += now;
  }
  EXPECT_EQ(seen, "12345");
  EXPECT_EQ(done, 1);
  EXPECT_TRUE(Shows(tile, "ImgProcressFull"));
  EXPECT_FALSE(tile->Object().GetBelow<UICommonCardFlowEffect>()) << "the effect is back in its pool";
}

// Stars, the red point and the new label share one corner. The stars show while nothing else is
// due, give way to the red point once the stones arrive, and stay hidden under the new label.
TEST_F(CardTiles, OneMarkAtATimeLiesOnTheCorner) {
  CommonCardItem* tile = Item();
  tile->Init(1003);
  tile->RefreshRedPoint();
  EXPECT_TRUE(Shows(tile, "TranStar"));
  Protocol::AwardMsg stones;
  stones.mutable_bagitem()->set_itemid(5003);
  stones.mutable_bagitem()->set_itemnum(100);
  Singleton<ItemModel>::Ref().ParseAward(stones);
  tile->RefreshRedPoint();
  EXPECT_FALSE(Shows(tile, "TranStar"));
  EXPECT_EQ(Part(tile, "RedPointTrans")->GetBelow<engine::Text>()->text, "2");
  tile->SetNew(CommonCardItem::NewLabel);
  EXPECT_TRUE(tile->GetIsNewAddCard());
  EXPECT_FALSE(Shows(tile, "TranStar"));
}

TEST_F(CardTiles, TilesFollowWhatHappensToTheirCard) {
  const auto use = [](CollectingType kind, int card, int value) {
    MessageCenter::DispatchMessage(kCollectableUsed, kind, card, value);
  };
  CommonCardItem* tile = Item();
  CommonCardSimple* simple = Simple();
  tile->Init(1001);
  simple->Init(1001);
  // From here the tile ignores talents put to use, while the simple one still follows. The message
  // about 1003 must reach neither, as both show 1001.
  tile->SetAutoRefreshTalent(false);
  use(CollectingType::Talent, 1001, 10012);
  use(CollectingType::Talent, 1003, 10031);
  EXPECT_EQ(Picture(tile, "TalentIcon"), "talent.10011.mark");
  EXPECT_EQ(Picture(simple, "TalentIcon"), "talent.10012.mark");
  tile->GetBaseCard()->flashCard = 6301;
  // The switch covers talents only: the tile that ignored 10012 still takes over the new flash
  // card.
  use(CollectingType::FlashCard, 1001, 6301);
  EXPECT_EQ(Picture(tile, "ImgFrameBg"), "flashcard_1_yellow_small");
  EXPECT_EQ(Picture(simple, "ImgFrameBg"), "flashcard_1_yellow_tiny");
  simple->SetAutoRefreshTalent(false);
  MessageCenter::DispatchMessage(kTalentForgotten, CollectingType::Talent, 1001, 10013, false);
  EXPECT_EQ(Picture(simple, "TalentIcon"), "talent.10012.mark") << "he has forgotten another one";
  // A forgotten talent comes off even with the automatic refresh switched off, but only from a
  // tile that shows it: simple loses 10012 and the other tile keeps 10011.
  MessageCenter::DispatchMessage(kTalentForgotten, CollectingType::Talent, 1001, 10012, true);
  EXPECT_EQ(Picture(tile, "TalentIcon"), "talent.10011.mark");
  EXPECT_EQ(Picture(simple, "TalentIcon"), "ui_common_talent_smallicondefault");
}

TEST_F(CardTiles, TheNextSceneHasThemReady) {
  CardController::AddPreLoadCommonCardItem();
  PlayerController::AddPreLoadCommonCardSimple();
  GameSceneManager::Instance().PreLoad();
  // Counted after PreLoad has filled the pools. If they held fewer than 4 and 64 tiles, the rest
  // would be created now and the number would grow.
  const size_t objects = world.LiveObjects();
  for (int i = 0; i < 4; ++i) Item();
  for (int i = 0; i < 64; ++i) Simple();
  EXPECT_EQ(world.LiveObjects(), objects);
}

// The words in heard record which actions ran and in what order. A press held for 40 frames gives
// "long " and, on release, "end ", but no "click "; the next short tap clicks again.
TEST_F(CardTiles, ALongPressIsNoClick) {
  CommonCardSimple* tile = Simple();
  tile->Init(1001);
  std::string heard;
  tile->SetClickAction([&](CommonCardSimple* own) { heard += own == tile ? "click " : "other "; });
  tile->SetLongClickAction([&](CommonCardSimple*) { heard += "long "; });
  tile->SetLongClickCancelAction([&](CommonCardSimple*) { heard += "end "; });
  Step(2);
  Tap("Touch");
  // Press takes a point and not a part, so this one has to lie on the tile.
  engine::Input::Get().Press({780, 360});
  Step(40);
  engine::Input::Get().Release({780, 360});
  Step(2);
  Tap("Touch");
  EXPECT_EQ(heard, "click long end click ");
  tile->SetInteractable(false);
  Tap("Touch");
  EXPECT_EQ(heard, "click long end click ");
  // An inactive tile is darkened too: 110 of 255 is about 0.4314.
  EXPECT_NEAR(Part(tile, "ImgFrameBg")->Get<engine::Image>()->color.r, 0.4314f, 1e-4f);
}

}  // namespace
}  // namespace Game
