/*
 * Builds a made-up battle and opens it as named samples, some still and some moving.
 * BeginSampleBattle fills the battle and card models from a message like the server's,
 * LaySampleHands gives the card controller its places on the canvas and creates the views, and
 * after that Tell can replay card events. That order matters, since views are made from the cards
 * in the model and the motions reach for those views. The models and controllers are singletons,
 * so each sample starts by replacing the battle left by the one before. The two ShotOf tables at
 * the end tie the names to their openers.
 */
#include "battle/around/sample_battle.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>

#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_history_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/perform/pvp_fight_root.h"
#include "battle/view/card_library_layer.h"
#include "battle/view/pvp_card_view.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/window/input.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/singleton.h"
#include "model/player/player_model.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/sample_words.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

using PVP::TeamType;

constexpr std::array kMine{1001, 1003, 1004, 1011}, kTheirs{1002, 1005, 1015, 1013};
// Ids above 10000 are a hero's id times ten plus a digit: 10031 belongs to hero 1003. 3001 has no
// hero behind it.
constexpr std::array kHand{10011, 10030, 10031, 10041, 3001, 10032, 10013, 10042, 10111, 10012};

// Gives, say, "101_1002". AddTeam and Card must both build the id here, or a card would not find
// its hero's cell; the history sample also cuts the team off at the underscore.
std::string Cell(const std::string& team, int hero) {
  return team + "_" + std::to_string(hero);
}

void AddTeam(Protocol::response1111& start, const std::string& id, const std::string& name,
             const std::array<int, 4>& heroes) {
  Protocol::BTeam& team = *start.add_teams();
  team.set_teamid(id);
  team.set_nickname(name);
  team.set_mananow(2);
  team.set_manamax(6);
  team.set_cardnum(11);
  team.set_playerlv(4);
  team.set_avatar("102_201");
  for (int emoji = 6001; emoji <= 6011; ++emoji) team.add_mycollects(emoji);
  // Health and anger vary with the place so that the bars differ: the four heroes lack 0, 5, 10
  // and 15 health and have 0, 30, 60 and 90 anger.
  for (int place = 0; place < 4; ++place) {
    const auto* level = Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(heroes[place], 5);
    Protocol::BCell& cell = *team.add_cells();
    cell.set_heroid(heroes[place]);
    cell.set_cellid(Cell(id, heroes[place]));
    cell.set_roleuid(cell.cellid());
    cell.set_pos(place + 1);
    cell.set_lv(5);
    // 40 health and 10 attack stand in when the table has no entry for level 5.
    cell.set_hpmax(level ? level->hpMax : 40);
    cell.set_hpnow(cell.hpmax() - place * 5);
    cell.set_atk(level ? level->attack : 10);
    cell.set_anger(30 * place);
    cell.set_angermax(100);
    Protocol::BCard& super = *team.add_bigskills();
    // Hero 1002 gets card 10023 here; the rival's super motion plays an id of the same form.
    super.set_cardid(heroes[place] * 10 + 3);
    super.set_uid(id + "_" + std::to_string(place + 1));
    super.set_cellid(cell.cellid());
  }
}

// Makes a card record with the uid "skill" plus the number, so the number must differ between
// cards of one battle. An id missing from the table costs 0.
Protocol::BCard Card(int id, int number, const std::string& team) {
  const auto* skill = Cfg_SkillDefine_JsonReader::GetConfig(id);
  Protocol::BCard card;
  card.set_cardid(id);
  card.set_uid("skill" + std::to_string(number));
  card.set_mp(skill ? skill->mp : 0);
  card.set_ty(static_cast<int>(PVP::CardEventType::NewCard));
  // Dividing by ten gives the hero: 10042 leads to 1004. Smaller ids get no cell and so belong to
  // nobody.
  if (id > 10000) card.set_cellid(Cell(team, id / 10));
  return card;
}

engine::Object& Area(const char* xml) {
  return *engine::Template::Parse(xml, "Area")->Make(LayerManager::GetInstance().GetRootCanvas());
}

void ShowHand(TeamType side) {
  auto& player = Singleton<PvpNCardController>::Ref();
  // The views come first, since sorting and sibling order concern the views of these cards.
  for (const PVP::CardPtr& card : Cards().GetCards(side)) player.CreateCardView(card, side);
  PVP::Stage::Cards().PlaySortCardAnim(side, false, nullptr);
  player.ReOrderCardSibling(side);
}

// The hand must hold more than `place` cards and its views must exist already, so call this only
// after LaySampleHands; nothing is checked.
PvpBaseCardView& ViewOf(TeamType side, size_t place) {
  return *Cards().GetCards(side)[place]->CardView;
}

/// A hand with its first card lifted.
void Hand() {
  BeginSampleBattle();
  LaySampleHands();
  // Place 4 is the fifth card, so the hand needs at least five.
  static_cast<PvpCardView&>(ViewOf(TeamType::My, 4)).OnPointerEnter({});
}

/// The server's events about cards, as they are replayed.
void Tell(TeamType side, PVP::CardEventType how, std::initializer_list<int> ids,
          const std::string& use = {}) {
  std::vector<Protocol::BCard> cards;
  const std::string team = Battle().GetTeam(side)->TeamId;
  // Kept between calls: the first card told of is number 81, clear of the samples' own 1 to 10 and
  // the rival's 51 to 57.
  static int number = 80;
  for (const int id : ids) {
    cards.push_back(Card(id, ++number, team));
    // With `use` given, the event speaks of a card that is already known by that uid instead of a
    // new one.
    if (!use.empty()) cards.back().set_uid(use);
    // Replaces the NewCard type that Card has put in.
    cards.back().set_ty(static_cast<int>(how));
  }
  auto& player = Singleton<PvpNCardController>::Ref();
  player.AddCard2Cache(std::move(cards), use, side);
  player.Start();
  player.PlayCard();
}

void Play(TeamType side) {
  const PVP::CardPtr card = Cards().GetCards(side)[3];
  // Passes the card's own uid along, so the event names the fourth card in the hand and not a
  // fresh copy.
  Tell(side, PVP::CardEventType::RemoveCard, {std::stoi(card->SkillId)}, card->Id);
}

void Library() {
  BeginSampleBattle();
  const PVP::TeamPtr team = Battle().GetMyTeam();
  google::protobuf::RepeatedPtrField<Protocol::BCard> cards;
  int number = 200;
  // Two ids appear twice; the running number still gives each copy its own uid.
  for (const int id : {10011, 10011, 10012, 10014, 10031, 10032, 10032, 10041, 10042, 3001, 3002})
    *cards.Add() = Card(id, ++number, team->TeamId);
  team->SetCardLibraryDatas(cards);
  PVP::Team::LibraryChanges changes;
  // Called after the library is set, as the changes shown by the layer concern the cards just put
  // in.
  team->TryGenerateCardLibraryHandlerParams(changes);
  LayerManager::ShowLayer(LayerType::UIBattleCardLibraryLayer, LayerKind::PopUpTapOutside,
                          Bundle().Put(UIBattleCardLibraryLayer::CardLibraryItemHandlerParamsKey, changes));
}

void History() {
  BeginSampleBattle();
  PvpCardModel& model = Cards();
  for (const TeamType side : PVP::kSides)
    for (const PVP::CardPtr& card : model.GetCards(side)) {
      card->HistoryPower = card->Power;
      card->HistoryDesc = SampleWords("造成13点伤害", "Hit for 13");
      // The limit counts the list that both sides share: starting from empty, with the player's
      // side first, he adds four and the rival three more.
      if (model.HistoryCards.size() < (side == TeamType::My ? 4 : 7)) model.HistoryCards.push_back(card);
    }
  LayerManager::ShowLayer(LayerType::UIBattleCardHistoryLayer, LayerKind::PopUpTapOutside);
}

/// The wordiest cards, to see whether they can be read.
void Faces() {
  BeginSampleBattle();
  const PVP::TeamPtr team = Battle().GetMyTeam();
  std::vector<const Cfg_SkillDefine_JsonData*> skills;
  for (const auto& [id, skill] : Cfg_SkillDefine_JsonReader::DataInFile())
    if (id > 10000 || (id >= 3001 && id < 4000)) skills.push_back(&skill);
  // Longest description first. The length is in bytes, so a Chinese character in UTF-8 usually
  // counts as three.
  std::ranges::sort(skills, std::greater(), [](const auto* skill) { return skill->skillDesc().size(); });
  // Goes to the front whatever its length, so it is among the 18 shown.
  skills.insert(skills.begin(), Cfg_SkillDefine_JsonReader::GetConfig(10014));  // brought by a talent
  for (size_t i = 0; i < 18 && i < skills.size(); ++i) {
    Protocol::BCard record = Card(skills[i]->skill_id, static_cast<int>(i), team->TeamId);
    // The wordiest skills may belong to heroes who are not in this battle, so their cards are
    // given in turn to the four who are.
    if (skills[i]->skill_id > 10000) record.set_cellid(Cell(team->TeamId, kMine[i % 4]));
    const PVP::CardPtr card = PvpCardModel::ParseCardData(record, TeamType::My);
    auto* view = AssetBundleManager::Instance().LoadPrefab<PvpCardView>(
        LoadConfigMgr::GetResourceCode(PvpCardModel::CardPrefabPath));
    view->Object().SetParent(LayerManager::GetInstance().GetRootCanvas());
    view->SetIsTipsInfo(true);
    view->Init(card, false);
    view->Object().SetLocalScale(0.68f);
    // Two rows of nine, 172 apart: card 0 stands at x -690 and card 8 at 686, both at y 540; card
    // 9 begins the lower row.
    view->Object().SetAnchoredPosition({-690 + 172.f * static_cast<float>(i % 9), i < 9 ? 540.f : 200.f});
  }
}

/// Carries the third card over the stage, and lets it go again after a second.
class Finger : public engine::Component {
 public:
  void Update() override {
    // Takes the time before this frame is added, so the first update sees exactly 0 and the
    // pointer enters just once.
    const float now = time_;
    time_ += engine::World::Get().Time.delta;
    auto& view = static_cast<PvpCardView&>(ViewOf(TeamType::My, 2));
    if (now < 0.3f) {
      if (now == 0) view.OnPointerEnter({});
    } else if (now < 1.3f) {
      if (!view.IsAnimDrag) view.Reset(nullptr);
      // Runs from 0 to 1 between 0.3 and 1.1 seconds. After that no more drag events are sent, and
      // the card rests until it is let go at 1.3.
      const float share = (now - 0.3f) / 0.8f;
      engine::PointerEvent event;
      event.camera = engine::Camera::Main();
      // From 42% to 74% of the width, in an arc: the height goes from 40% to about 62% and ends
      // near 51%.
      event.position =
          engine::ScreenSize() * engine::Vec2(0.42f + 0.32f * share, 0.4f + 0.22f * std::sin(share * 2.6f));
      if (share < 1) view.AnimDrag(*LayerManager::GetInstance().GetRootCanvas(), event);
    } else if (view.IsAnimDrag) {
      view.Reset(nullptr);
    }
  }

 private:
  float time_ = 0;
  DESCRIBE(Finger, engine::Component)
};
DESCRIBED(Finger)

/// Motions, for `--frames`.
std::map<std::string, std::function<void()>> Motions() {
  const auto with_hand = [](int cards, std::function<void()> then) {
    // Captures by value, because the opener is run long after with_hand has returned.
    return [=] {
      BeginSampleBattle(cards);
      LaySampleHands();
      then();
    };
  };
  return {
      {"battle.card.draw",
       with_hand(3, [] { Tell(TeamType::My, PVP::CardEventType::NewCard, {3001, 10041}); })},
      {"battle.card.lift",
       with_hand(7, [] { static_cast<PvpCardView&>(ViewOf(TeamType::My, 2)).OnPointerEnter({}); })},
      {"battle.card.drag", with_hand(7, [] { LayerManager::GetInstance().GetRootCanvas()->Add<Finger>(); })},
      {"battle.card.play", with_hand(5, [] { Play(TeamType::My); })},
      {"battle.card.rival", with_hand(5, [] { Play(TeamType::Other); })},
      {"battle.card.rival.super", with_hand(5,
                                            [] {
                                              // Plays card 10023 under a uid that no card in the
                                              // sample hands has, as a super is not held in the
                                              // hand.
                                              Tell(TeamType::Other, PVP::CardEventType::RemoveCard,
                                                   {kTheirs[0] * 10 + 3}, "skill900");
                                            })},
      {"battle.card.peek", with_hand(5, [] { ViewOf(TeamType::Other, 3).Zoom(nullptr); })},
      {"battle.card.deal",
       [] {
         // With 0 cards both hands stay empty, the rival's too; laying them still gives the
         // controller its places, which the dealing needs.
         BeginSampleBattle(0);
         LaySampleHands();
         Tell(TeamType::My, PVP::CardEventType::InitCardBegin, {10011, 10031, 10041, 3001});
       }},
      {"battle.card.dead",
       [] {
         BeginSampleBattle(5);
         // The fight root is set up only if the scene has one.
         if (const engine::Object* places = engine::World::Get().Find("fightRoot"))
           places->Get<PvpFightRoot>()->Init();
         LaySampleHands();
         Tell(TeamType::My, PVP::CardEventType::DeadCard, {10031});
       }},
      {"battle.card.history",
       [] {
         // Looked up when the motion is opened, not when this table is built, so the order in
         // which the shots are registered doesn't matter.
         ShotOf::All()["UI_Battle_MainLayer_Prefab"].open();
         auto& history = Singleton<PvpHistoryCardController>::Ref();
         for (const TeamType side : PVP::kSides)
           for (const PVP::CardPtr& card : Cards().GetCards(side)) {
             // Tests the code of the last character: '0' is 48, so uids ending in 0, 3, 6 or 9 are
             // left out and the rest go into the history.
             if (card->Id.back() % 3 == 0) continue;
             history.SaveHistoryCardInfo(card);
             // Takes the card apart again: "skill51" gives 51, and "101_1002" gives team "101".
             history.AddHistoryCardForWait(Card(std::stoi(card->SkillId), std::stoi(card->Id.substr(5)),
                                                card->OwnerCellId.substr(0, card->OwnerCellId.find('_'))),
                                           side, card);
             history.ExecuteHistoryCard();
           }
         // Steps the world through 1.5 seconds first, so that the history has time to settle
         // before the press.
         for (int frame = 0; frame < 90; ++frame) engine::World::Get().Step(1 / 60.f);
         engine::Input::Get().Press({134, 98});  // and held
       }},
      {"battle.card.overflow",
       with_hand(10, [] { Tell(TeamType::My, PVP::CardEventType::CardOverflow, {10011, 10031}); })},
  };
}

const ShotOf kMotions(Motions());
const ShotOf kCards({{"UI_Battle_Card_Prefab", Hand},
                     {"UI_Battle_Card_Enemy_Prefab", Hand},
                     {"battle.card.faces", Faces},
                     {"UI_Battle_CardLibrary_Layer_Prefab", Library},
                     {"UI_Battle_CardHistory_Dialog_Prefab", History}});

}  // namespace

// Lays out a battle in its fourth round with `cards` cards for the player. His team id is his own
// account's user id, the rival's is fixed.
void BeginSampleBattle(int cards) {
  const std::string me = std::to_string(Singleton<PlayerModel>::Ref().AccountInfo.userId);
  const std::string rival = "101";
  Protocol::response1111 start;
  start.set_reconnect(1);
  start.set_battletype(1);
  start.set_battleid("1_1_1");
  start.set_teamid(me);
  AddTeam(start, me, "MarenHolt", kMine);
  AddTeam(start, rival, "Orla Finch", kTheirs);
  PvpSceneModel& battle = Battle();
  // Clears what an earlier sample left before the new battle is read in.
  battle.ClearAllBattle();
  battle.Init(start);
  battle.halfRoundNum = 8;
  battle.RoundNum = 4;
  battle.SetCurrentTeamID(me);
  PvpCardModel& hands = Cards();
  // Beyond ten cards the ids repeat from the start, each with a new number.
  for (int i = 0; i < cards; ++i) hands.AddCard(Card(kHand[i % kHand.size()], i + 1, me), TeamType::My);
  for (int i = 0; i < 7 && cards > 0; ++i)
    hands.AddCard(Card(kTheirs[i % 4] * 10 + i / 4, i + 51, rival), TeamType::Other);
}

// Needs a battle from BeginSampleBattle. The areas hang on the root canvas; the templates of zero
// size serve only to have their position read.
void LaySampleHands() {
  auto& player = Singleton<PvpNCardController>::Ref();
  PvpNCardController::Area mine, theirs;
  mine.Cards = Area(R"(<template name="Cards" stretch="0 0 0 42"/>)");
  mine.Effects = Area(R"(<template name="Effects" stretch="0 0 0 42"/>)");
  mine.StartPos = Area(R"(<template rect="308 648 0 0" dock="left bottom"/>)").Position();
  theirs.Cards = Area(R"(<template name="TheirCards" stretch="-256 -10 256 10" pivot="0.5 1"/>)");
  theirs.Effects = Area(R"(<template name="TheirEffects" stretch="-256 -10 256 10" pivot="0.5 1"/>)");
  theirs.StartPos = Area(R"(<template rect="1290 44 0 0" dock="right top"/>)").Position();
  mine.ShowPos = Area(R"(<template rect="780 235 0 0" dock="center middle"/>)").Position();
  theirs.ShowPos = Area(R"(<template rect="780 344 0 0" dock="center middle"/>)").Position();
  // Both sides get their places before any view is made, since the hands are shown with them.
  player.InitMyCardAnimPos(mine);
  player.InitEnemyCardAnimPos(theirs);
  ShowSampleHands();
}

void ShowSampleHands() {
  for (const TeamType side : PVP::kSides) ShowHand(side);
}

// Opens the file's own Card to other code, so that cards made elsewhere follow the same rules for
// uid and cell.
Protocol::BCard SampleCard(int id, int number, const std::string& team) {
  return Card(id, number, team);
}

}  // namespace Game
