// How a draft is shown for its pictures: both sides have picked, and the clock runs.

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "arena/draft/ui_peak_stage1_view.h"
#include "arena/peak_controller.h"
#include "config/hero_tables.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

// Must differ from the player's own id, by which sides and turns are told apart.
constexpr int kRival = 9114;

struct Picks {
  std::vector<int> heroes, equips, items;
};

// Everything is of level 5, and each hero has one talent made from his id: 1003 gets 10031. Items
// are bare ids.
void Fill(Protocol::Peak& side, int user, const char* name, const char* avatar, const Picks& picks) {
  side.set_userid(user);
  side.set_nickname(name);
  side.set_avatar(avatar);
  for (const int hero : picks.heroes) {
    Protocol::Role& role = *side.add_roles();
    role.set_rolecfgid(hero);
    role.set_rolelv(5);
    role.add_talents()->set_talentid(hero * 10 + 1);
  }
  for (const int id : picks.equips) {
    Protocol::Equip& equip = *side.add_equips();
    equip.set_equipid(id);
    equip.set_equiplv(5);
  }
  side.mutable_items()->Add(picks.items.begin(), picks.items.end());
}

int ServerNow() {
  return static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
}

/// `turn`: seconds left of the player's (above 0) or of his rival's time.
void Draft(int stage, const Picks& mine, const Picks& theirs, int turn, const PeakModel::Ids& ready = {}) {
  const PlayerModel::Account& me = Singleton<PlayerModel>::Ref().AccountInfo;
  PeakModel& peak = Singleton<PeakModel>::Ref();
  Protocol::PeakStage match;
  match.set_stage(stage);
  match.set_firstuserid(me.userId);
  Fill(*match.mutable_left(), me.userId, me.nickname.c_str(), "103_201", mine);
  Fill(*match.mutable_right(), kRival, "Orla Finch", "114_200", theirs);
  peak.ParsePeakStage(match);
  google::protobuf::RepeatedField<int32_t> cards;
  google::protobuf::RepeatedPtrField<Protocol::HeroTalent> talents;
  std::vector<int> heroes;  // three of each of four classes
  // A hero is taken while fewer than three of his type are in the list, so the fourth of a type is
  // passed over. Type 5 is left out altogether.
  for (const auto& [id, hero] : Cfg_Hero_JsonReader::DataInFile())
    if (hero.heroType != 5 && std::ranges::count_if(heroes, [&](int other) {
                                return Cfg_Hero_JsonReader::GetConfig(other)->heroType == hero.heroType;
                              }) < 3)
      heroes.push_back(id);
  for (const int id : heroes) {
    cards.Add(id);
    Protocol::HeroTalent& talent = *talents.Add();
    talent.set_heroid(id);
    talent.set_talentid(id * 10 + 1);
  }
  // Eight pieces of equipment and four items; with twelve heroes that makes a pool of 24.
  for (int id = 2001; id <= 2008; ++id) cards.Add(id);
  for (int id = 3001; id <= 3004; ++id) cards.Add(id);
  // Only stage 2 hands over the talents; the others get an empty list.
  peak.ParseCardPool(cards, stage == 2 ? talents : google::protobuf::RepeatedPtrField<Protocol::HeroTalent>(),
                     5);
  // The sign tells whose turn it is, the amount how long it lasts: -24 gives the rival 24 seconds
  // from now. With 0 it is the rival's, and already over.
  const int end = ServerNow() + std::abs(turn);
  peak.ParseTurn(turn > 0 ? me.userId : kRival, 30, end);
  if (stage == 2) peak.ParseReadyUserID(ready, 60, end);
  if (stage) PeakController::ShowPeakMainLayer();
}

// Call it after Draft: the message reaches only a screen that is open by then.
void Look(int card, int user) {
  Singleton<PeakModel>::Ref().ParseSelectCard(card, user);
  MessageCenter::DispatchMessage(PeakController::ProtRsp1472);
}

constexpr float kSettled = 2;  // seconds until the sparks of who begins have gone out
// These constants enter themselves under their names as the program starts. The functions in them
// run later, when the picture is taken, and may use models and tables by then.
const ShotOf kMine(
    "UI_Lobby_PeakMainLayer_Prefab",
    [] {
      Draft(1, {{1003, 1001}, {2001}}, {{1002, 1009}, {2003}}, 19);
      Look(1014, Singleton<PlayerModel>::Ref().AccountInfo.userId);
    },
    kSettled);
// The player has picked a third hero and the rival only two, so it is the rival's turn.
const ShotOf kTheirs(
    "draft.theirs",
    [] {
      Draft(1, {{1003, 1001, 1014}, {2001}}, {{1002, 1009}, {2003}}, -24);
      Look(1008, kRival);
    },
    kSettled);
// Heroes are complete, four on each side; the equipment is under way, with 5 seconds left.
const ShotOf kEquipment(
    "draft.equipment",
    [] {
      Draft(1, {{1003, 1001, 1014, 1007}, {2001, 2004, 2006}, {3001}},
            {{1002, 1009, 1008, 1006}, {2003, 2005, 2007}, {3004}}, 5);
      Look(2002, Singleton<PlayerModel>::Ref().AccountInfo.userId);
    },
    kSettled);
// Here the layer opens first and the model is filled after it, so the message has to tell it to
// look again. The time it carries lies 5 hours and 1 minute ahead.
const ShotOf kPool("UI_Lobby_Peak_CardPool_Prefab", [] {
  PeakController::ShowPeakCardPoolLayer();
  Draft(0, {}, {}, 0);
  MessageCenter::DispatchMessage(PeakController::ProtRsp1453, ServerNow() + 5 * 3600 + 60);
});
// Nothing is picked yet. It waits 4 seconds instead of 2.
const ShotOf kDealt("draft.intro", [] { Draft(1, {}, {}, 42); }, 4);
// Both teams are complete with four heroes, four pieces of equipment and two items. Only `ready`
// differs between the two pictures made from it.
void Lineup(const PeakModel::Ids& ready) {
  Draft(2, {{1003, 1001, 1014, 1007}, {2001, 2004, 2006, 2002}, {3001, 3002}},
        {{1002, 1009, 1008, 1006}, {2003, 2005, 2007, 2008}, {3004, 3003}}, 43, ready);
}
const ShotOf kLineup("UI_Lobby_PeakStage_3_Prefab", [] { Lineup({}); }, kSettled);
const ShotOf kReady(
    "draft.ready",
    [] {
      PeakModel::Ids both;  // the rival was first: nobody waits for him
      both.Add(kRival);
      both.Add(Singleton<PlayerModel>::Ref().AccountInfo.userId);
      Lineup(both);
    },
    kSettled);

}  // namespace

}  // namespace Game
