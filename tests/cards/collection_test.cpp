/*
 * Checks the card, item, collectable, talent and flash card models without a server or any screen.
 * The fixture loads the config tables, sets the clock, parses a protobuf text into a login reply
 * and hands it to FillModels; tests then push awards through the item model and read the effects
 * back from the card models. All of these models are singletons, so a test leaves traces unless
 * they are cleared. Many expected numbers follow from the login text in the constructor, so a
 * change there moves expectations throughout the fixture's tests.
 */
#include <google/protobuf/text_format.h>

#include "config/cfg_mgr.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/time_tools.h"
#include "model/cards/card_detail.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"
#include "model/cards/flash_card_model.h"
#include "model/cards/talent_model.h"
#include "model/player/red_point_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "tests/ui/stage.h"

namespace Game {
namespace {

/// A player who owns Odo, Ilka, a piece of equipment, a battle item and a few coins.
class Collection : public GameStage {
 protected:
  // The server time is in milliseconds while table dates are in seconds: 1'700'000'000 lies
  // between the 1'600'000'000 and 1'800'000'000 that serve as past and future below. The login
  // holds odd records on purpose: card 1001 and item 120600 come twice, Runa has roleState 1 and
  // so stays locked, and hero 9 has no table row.
  Collection() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Singleton<TimeTools>::Ref().UpdateServerTime(1'700'000'000'000);
    Login(R"(
      tutorials {tutorialID: 5}
      cards {cardId: 1001 star: 3 maxStar: 4}
      cards {cardId: 1001 star: 9}
      roles {roleuid: "odo" rolecfgid: 1001 rolelv: 2 skins: 10011 skin: 10011 flashCard: 6301
             talents {talentId: 10011 state: 2}}
      roles {roleuid: "ilka" rolecfgid: 1003 rolelv: 10}
      roles {roleuid: "runa" rolecfgid: 1002 rolelv: 4 roleState: 1}
      roles {roleuid: "nobody" rolecfgid: 9}
      equips {equipId: 2001 equipLv: 3}
      bagitems {itemid: 120600 itemnum: 100}
      bagitems {itemid: 120600 itemnum: 7}
      bagitems {itemid: 3001 itemnum: 2}
      bagitems {itemid: 5001 itemnum: 11}
    )");
  }
  // The singletons outlive the fixture, so they are emptied by hand. The tables go too, because
  // some tests edit rows in place and the next constructor loads them again.
  ~Collection() override {
    cards.Clear();
    bag.InitItems({});
    Singleton<RedPointModel>::Ref().Clear();
    Singleton<CfgMgr>::Ref().Clear();
  }

  // A helper because ASSERT_TRUE returns from the function around it, which a constructor does not
  // allow. A text that does not parse is a fatal failure, and gtest then skips the test body.
  static void Login(const std::string& player) {
    Protocol::response1002 reply;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(player, reply.mutable_pyr()));
    FillModels(reply);
  }
  // Takes the path of a server award. The item numbers in realAward are what is held afterwards,
  // not what is added.
  void Award(const std::string& text) {
    Protocol::CAwardMsg award;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &award));
    bag.ParseAward(award);
  }

  // Members are built before the constructor body runs, so this also records what the login logs.
  engine::LogRecorder log;
  CardModel& cards = Singleton<CardModel>::Ref();
  ItemModel& bag = Singleton<ItemModel>::Ref();
};

TEST_F(Collection, ComesWithTheLogin) {
  // Odo, Ilka, equipment 2001 and battle item 3001. Runa is locked, hero 9 is unknown, and coins
  // and talent stones are no cards.
  EXPECT_EQ(cards.Get().size(), 4u);
  const auto odo = std::dynamic_pointer_cast<HeroCard>(cards.Get("odo"));
  ASSERT_TRUE(odo);
  // The role uid and the item id lead to the same object, not to two copies.
  EXPECT_EQ(odo, cards.GetBaseCardByItemID(1001));
  EXPECT_EQ(odo->star(), 3) << "the first record counts";
  EXPECT_EQ(odo->cfgLvUp, Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(1001, 2));
  EXPECT_EQ(odo->inUseTalentID, 10011);
  EXPECT_EQ(odo->flashCardType(), 1);
  EXPECT_EQ(odo->FindSkin(10011)->status, CollectingStatus::InUse);
  // The login lists 10011 alone; 10010, the hero id times ten, is had without being listed.
  EXPECT_EQ(odo->FindSkin(10010)->status, CollectingStatus::Activated);
  EXPECT_TRUE(cards.Get("ilka")->IsMaxLevel());
  // Odo 2, Ilka 10 and the equipment 3. Runa's level 4 is left out because she is locked.
  EXPECT_EQ(cards.GetTotalCardLv(), 2 + 10 + 3);

  EXPECT_FALSE(cards.Get(1002));
  EXPECT_EQ(cards.GetUnActive(1002)->lv, 4) << "a locked hero is shown as it is";
  // The login mentions neither 1004 nor 3002, yet both exist as cards that are not owned.
  EXPECT_TRUE(cards.GetUnActive(1004));
  EXPECT_TRUE(cards.GetUnActive(3002));
  EXPECT_FALSE(cards.Get(""));
  EXPECT_TRUE(log.Has("There is no hero 9"));

  // The second record of 120600 is neither added, which would give 107, nor put in place of the
  // first.
  EXPECT_EQ(bag.GetMyCoin(), 100);
  EXPECT_EQ(bag.GetMyDiamond(), 0);
  // An amount of zero is enough even for an item the player does not hold.
  EXPECT_TRUE(bag.IsEnough(1, 0));
  EXPECT_FALSE(bag.IsEnough(120600, 101));
  // With the flag set, the search goes beyond bag items to owned skins and heroes; the locked hero
  // 1002 still does not count.
  EXPECT_TRUE(bag.Contains(10011, true));
  EXPECT_FALSE(bag.Contains(10011, false));
  EXPECT_TRUE(bag.Contains(1001, true));
  EXPECT_FALSE(bag.Contains(1002, true));
}

// The new date lies after the fixture's clock. Cards that are not owned are sorted into released
// and unreleased by InitUnActiveCardItem, so it has to run again after the edit; GetBaseCard finds
// the card in either place.
TEST_F(Collection, UnreleasedCardsStandApart) {
  Cfg_Hero_JsonReader::DataInFile().Get(1004)->beginDate = 1'800'000'000;
  cards.InitUnActiveCardItem();
  EXPECT_FALSE(cards.GetUnActive(1004));
  EXPECT_EQ(cards.GetBaseCard(1004), cards.GetUnActive2(1004));
}

// 1003 is also Ilka's hero id, so a lookup that followed para1 would return her card instead of
// the item's.
TEST_F(Collection, ABattleItemHasItsOwnCardWhateverSkillItNames) {
  Cfg_Item_JsonReader::DataInFile().Get(3001)->para1 = 1003;
  EXPECT_EQ(cards.GetBaseCardByItemID(3001)->id, 3001);
}

std::vector<int> Ids(const CardModel::Cards& list) {
  std::vector<int> ids;
  for (const CardModel::Card& card : list) ids.push_back(card->id);
  return ids;
}

TEST_F(Collection, ListsShowWhatIsOwnedFirst) {
  using enum CardItemType;
  EXPECT_EQ(Ids(cards.Query("all", false, false)), (std::vector{1001, 1003, 2001, 3001}));
  // With the third argument true, cards that are not owned follow the owned ones, hence the
  // inactive card at index 2.
  const CardModel::Cards& heroes = cards.Query("heroes", false, true, {HeroCard});
  EXPECT_EQ(Ids({heroes.begin(), heroes.begin() + 2}), (std::vector{1001, 1003}));
  EXPECT_EQ(heroes[2]->active, false);
  EXPECT_EQ(Ids(cards.Query("magic", false, false, {HeroType::Magic})), std::vector{1003});
  // The class filter applies to heroes alone: 3001 has no class and comes in by its card type.
  EXPECT_EQ(Ids(cards.Query("mixed", false, false, {HeroType::Magic}, {ItemCard})),
            (std::vector{1003, 3001}));

  // A query under a known name refills the same list, so the reference taken above stays valid and
  // now shows equipment.
  cards.Query("heroes", false, false, {EquipCard});
  EXPECT_EQ(Ids(heroes), std::vector{2001}) << "whoever holds the list sees it filled anew";
  cards.ClearQueryResult("heroes");
  EXPECT_TRUE(heroes.empty());

  const auto make = [](int id, int lv) {
    // Needs the namespace, since the using enum above brings in an enumerator HeroCard that hides
    // the class.
    auto card = std::make_shared<Game::HeroCard>(id);
    card->lv = lv;
    return card;
  };
  EXPECT_TRUE(CardModel::SortFunc(make(1003, 9), make(1003, 5))) << "the higher level";
  EXPECT_TRUE(CardModel::SortFunc(make(1001, 1), make(1003, 9))) << "the class comes first";
}

TEST_F(Collection, WhatIsNewIsMarkedUntilSeen) {
  // The mark for a new skin is filed under its hero, 1003, and the skin's own id.
  Award("realAward {bagitem {itemid: 10031 itemnum: 1}}");
  RedPointModel& marks = Singleton<RedPointModel>::Ref();
  EXPECT_TRUE(marks.GetRedPointNumFromLocal(RedPosType::Skin, 1003, 10031));
  Award("realAward {bagitem {itemid: 6302 itemnum: 1}}");
  EXPECT_EQ(bag.GetNewFlashCardNum(1003), 1);
  EXPECT_TRUE(bag.ExistsNewAddItem(6302));
  bag.RemoveNewAddCard(ItemType::FlashCard, 6302);
  EXPECT_EQ(bag.GetNewAddItemNum(ItemType::FlashCard), 0);

  // Stars unlock lines at 1, 3, 5, 8 and 12, and the picture at 10.
  google::protobuf::RepeatedPtrField<Protocol::Card> stars;
  stars.Add()->set_cardid(1001);
  stars[0].set_cardtype(3);
  stars[0].set_maxstar(9);
  cards.ParseCardInfo(stars);
  const auto line = [&](int i) { return marks.GetRedPointNumFromLocal(RedPosType::Voice, 1001, i); };
  EXPECT_FALSE(line(0) || line(1) || line(4));
  EXPECT_TRUE(line(2) && line(3)) << "from 4 stars to 9";
  EXPECT_FALSE(marks.GetRedPointNumFromLocal(RedPosType::Picture, 1001, 1001));
  stars[0].set_maxstar(10);
  cards.ParseCardInfo(stars);
  EXPECT_TRUE(marks.GetRedPointNumFromLocal(RedPosType::Picture, 1001, 1001));
}

TEST_F(Collection, CollectablesAreListedOnceTheyCanBeHad) {
  CollectingModel& looks = Singleton<CollectingModel>::Ref();
  looks.Init();
  const auto& backs = looks.Get(CollectingType::CardBack);
  ASSERT_EQ(backs.size(), 8u);
  EXPECT_EQ(backs[0].Status, CollectingStatus::Activated) << "everybody has it";
  EXPECT_EQ(backs[1].Status, CollectingStatus::Unlocked) << "for sale";
  // Eight card backs at five to a line fill one line and begin a second.
  EXPECT_EQ(looks.GetTotalLines(CollectingType::CardBack, 5), 2);

  const std::vector<int> worn{6102, 6001, 6003};
  // One flat list holds every kind; each id is sorted by its type, and the emojis keep their
  // order.
  looks.Parse(worn);
  EXPECT_EQ(looks.GetInUsingID(CollectingType::CardBack), 6102);
  EXPECT_EQ(looks.EmojisInUsing(), (std::vector{6001, 6003}));
  const CollectingModel::EmojiIcon first = *looks.GetInUsingEmojiAtIndex(0);
  EXPECT_EQ(looks.AddInUsingEmoji(first), -1) << "it is in its slot";
  EXPECT_EQ(looks.RemoveInUsingEmoji(first), 0);
  EXPECT_EQ(looks.AddInUsingEmoji(first), 0);
  // An empty list resets the card back to 0, while the emoji list keeps its length of two.
  looks.Parse({});
  EXPECT_EQ(looks.GetInUsingID(CollectingType::CardBack), 0);
  EXPECT_EQ(looks.EmojisInUsing().size(), 2u);
  // The fixture's destructor does not reset this singleton.
  looks.Clear();
}

TEST_F(Collection, FacesTellWhatALevelBrings) {
  const auto faces = CreateCardDetail(1001, -1, 0, false);
  ASSERT_GE(faces.size(), 4u);
  EXPECT_EQ(faces[0]->ty, CardDetailType::SuperCard);
  EXPECT_EQ(faces[1]->ty, CardDetailType::HeroCard);
  const auto gains = CreateHeroCardUpgradeTipsCells(1001, 2, faces);
  EXPECT_GE(GetSkillAddedAttack(gains[0]), 0);
  EXPECT_EQ(GetSkillAddedAttack(gains[1]), 0) << "the hero himself has no such number";
  int grown = 0;  // not every level raises every number
  // Stops at 9, because a cell compares a level with the one after it and 10 is the highest, as
  // Ilka shows.
  for (int level = 1; level < 10; ++level)
    for (const auto& cell : CreateHeroCardUpgradeTipsCells(1001, level, faces))
      grown += GetSkillAddedAttack(cell);
  EXPECT_GT(grown, 0);
}

TEST_F(Collection, AwardsTellWhatIsHeldAfterwards) {
  const auto odo = cards.Get("odo");
  // originAward says what was gained, 5, and realAward what is held then, 100 + 5. The conversion
  // likewise sets totals: stones from 11 to 0, battle items from 2 to 6.
  Award(R"(originAward {bagitem {itemid: 120600 itemnum: 5}} realAward {bagitem {itemid: 120600 itemnum: 105}}
           convertMsg {realAward {bagitem {itemid: 5001 itemnum: 0}}
                       toRealAward {bagitem {itemid: 3001 itemnum: 6}}})");
  EXPECT_EQ(bag.GetMyCoin(), 105);
  EXPECT_EQ(bag.GetItem(5001)->num, 0);
  EXPECT_EQ(cards.Get(3001)->num, 6);

  // The uid differs but the hero is the same, so the existing card is updated in place. It keeps
  // its flash card, which the message leaves out, and is not marked as new.
  Award(R"(realAward {role {roleuid: "other" rolecfgid: 1001 rolelv: 5 arenaWinCount: 8}})");
  EXPECT_EQ(cards.Get("odo"), odo) << "whoever shows the card sees the change";
  EXPECT_EQ(odo->lv, 5);
  EXPECT_EQ(odo->arenaWinCount, 8);
  EXPECT_EQ(odo->flashCard, 6301);
  EXPECT_FALSE(cards.GetAddNewCard(1001));

  Award(R"(realAward {role {roleuid: "linde" rolecfgid: 1004 rolelv: 1 roleState: 1 skins: 10041}})");
  // Looks the card up on each call, so it also tests whatever object the rebuild below leaves in
  // place.
  const auto has_costume = [&] { return static_cast<HeroCard&>(*cards.GetUnActive(1004)).OwnSkin(10041); };
  EXPECT_TRUE(has_costume());
  cards.InitUnActiveCardItem();
  EXPECT_TRUE(has_costume()) << "also after the next battle";
  // The same role without roleState 1 unlocks the hero: she moves to the owned cards and is marked
  // as new.
  Award(R"(realAward {role {roleuid: "linde" rolecfgid: 1004 rolelv: 1}})");
  EXPECT_TRUE(cards.Get(1004));
  EXPECT_FALSE(cards.GetUnActive(1004));
  EXPECT_TRUE(cards.GetAddNewCard(1004));
  Award(R"(realAward {bagitem {itemid: 99 itemnum: 1}})");
  EXPECT_FALSE(bag.GetItem(99)) << "no table knows it";
}

TEST_F(Collection, TalentStonesPayForTheNextTalents) {
  const TalentModel& talents = Singleton<TalentModel>::Ref();
  struct Case {
    int stones, affordable;
  };
  EXPECT_EQ(talents.GetHeroMaxTalentNum(1001), 2);
  EXPECT_EQ(talents.GetHeroLearnedTalentNum(1001), 1);
  EXPECT_EQ(talents.GetLearningNextTalentConsumeNum(1001), 12);
  // The next talent costs 12, so 11 stones are one short. A thousand still buy just one, as one of
  // the two talents is learned already.
  for (const Case& row : {Case{11, 0}, Case{12, 1}, Case{1000, 1}}) {
    Award("realAward {bagitem {itemid: 5001 itemnum: " + std::to_string(row.stones) + "}}");
    EXPECT_EQ(talents.GetHeroUnlockableTalentNum(1001), row.affordable) << row.stones;
  }
  EXPECT_FALSE(talents.CanForgetTalent(10011, false));
  auto& cfg = *Cfg_HeroTalent_JsonReader::DataInFile().Get(10011);
  // Opens a window around the fixture's clock. Inside it a learned talent can be forgotten, unless
  // the second argument is true.
  cfg.talentForgetStart = 1'600'000'000;
  cfg.talentForgetEnd = 1'800'000'000;
  EXPECT_TRUE(talents.CanForgetTalent(10011, false));
  EXPECT_FALSE(talents.CanForgetTalent(10011, true));
  EXPECT_FALSE(talents.CanForgetTalent(10012, false)) << "not learned";
}

TEST_F(Collection, FrontsAreNamedByColourAndStyle) {
  EXPECT_EQ(FlashCardModel::SmallCardFront(2, 1), "Assets/HotRes/SglPic/FlashCard/FlashCard_1_Red_Small.png");
  EXPECT_EQ(FlashCardModel::CardFront("Item", 0, "Tiny"),
            "Assets/HotRes/SglPic/FlashCard/FlashCard_0_Item_Tiny.png");
  EXPECT_EQ(FlashCardModel::GetTypeByItemID(1001), 0) << "a hero, no front";
  EXPECT_EQ(FlashCardModel::GetUnlockableFlashCardNum(1003), 0);
  Award("realAward {bagitem {itemid: 6302 itemnum: 1}}");
  EXPECT_EQ(FlashCardModel::GetUnlockableFlashCardNum(1003), 0) << "owned";
}

// One text with the expected return value and what both output arguments must hold afterwards.
struct AvatarCase {
  const char* name;
  const char* text;
  bool read;
  int avatar, frame;
};
class AvatarText : public testing::TestWithParam<AvatarCase> {};

TEST_P(AvatarText, NamesPictureAndFrame) {
  int avatar = 0;
  // Starts at 7 so that an untouched frame can be told from one read as 0: "100" leaves the 7,
  // "x_y" turns it into 0.
  int frame = 7;
  EXPECT_EQ(CollectingModel::ParseAvatar(GetParam().text, avatar, frame), GetParam().read);
  EXPECT_EQ(avatar, GetParam().avatar);
  EXPECT_EQ(frame, GetParam().frame);
}
INSTANTIATE_TEST_SUITE_P(Texts, AvatarText,
                         testing::Values(AvatarCase{"both", "100_201", true, 100, 201},
                                         AvatarCase{"no_frame", "100", true, 100, 7},
                                         AvatarCase{"no_number", "x_y", true, 0, 0},
                                         AvatarCase{"empty", "", false, 0, 7}),
                         [](const auto& row) { return std::string(row.param.name); });

TEST_F(Collection, CollectablesWaitForTheirDates) {
  constexpr int64_t kPast = 1'600'000'000, kFuture = 1'800'000'000;
  struct Case {
    CollectingStatus before;
    int64_t begin, purchase;
    CollectingStatus now;
  };
  using enum CollectingStatus;
  // A future begin date hides an item, a future purchase date alone locks it, and two past dates
  // unlock it. What is activated or in use stays so whatever the dates.
  for (const Case& row : {Case{Hide, kFuture, kPast, Hide}, Case{Hide, kPast, kFuture, Locked},
                          Case{Hide, kPast, kPast, Unlocked}, Case{Activated, kFuture, kFuture, Activated},
                          Case{InUse, kFuture, kFuture, InUse}})
    EXPECT_EQ(CollectingModel::CheckStatus(row.before, row.begin, row.purchase), row.now);
}

TEST_F(Collection, AvatarsHavePictures) {
  // 100 is an avatar id that leads to the picture of hero 1001, while 1003 is a hero id used
  // directly. An id that is neither gives an empty path.
  EXPECT_EQ(CollectingModel::AvatarPath(100), "Assets/HotRes/SglPic/Hero/Hero_1001_Avatar.png");
  EXPECT_EQ(CollectingModel::AvatarPath(1003), "Assets/HotRes/SglPic/Hero/Hero_1003_Avatar.png");
  EXPECT_EQ(CollectingModel::AvatarPath(9), "");
  EXPECT_EQ(CollectingModel::AvatarFramePath(201), "Assets/HotRes/UI/UI_Common/Icons/frame.moon.png");
}

}  // namespace
}  // namespace Game
