/*
 * Copies the state of the battle model into one new message, with the player's side as publisher
 * and the other side as reviewer. Time, type, ids and winner are set even when a team is missing;
 * name, avatar, lineup and items are filled only for a team that exists. The model itself is only
 * read.
 */
#include "battle/core/told_battle.h"

#include "battle/core/pvp_scene_model.h"
#include "foundation/time_tools.h"
#include "model/cards/collection_cards.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

namespace {

// 0 stands both for a missing team and for a TeamId that cannot be read as a number.
int IdOf(const PVP::TeamPtr& team) {
  int64_t id = 0;
  return team && engine::ParseText(team->TeamId, id) ? static_cast<int>(id) : 0;
}

using Lineup = google::protobuf::RepeatedPtrField<Protocol::ShowLineupMember>;

void FillLineup(Lineup& lineup, const std::vector<PVP::RolePtr>& roles) {
  for (const PVP::RolePtr& role : roles) {
    Protocol::ShowLineupMember& member = *lineup.Add();
    member.set_rolecfgid(role->Id);
    member.set_talentid(role->TalentID);
    member.set_skin(role->SkinID);
    // A role without equipment leaves the field unset.
    if (const auto equip = role->HaveEquip()) member.set_equipid(equip->id);
  }
}

}  // namespace

FightingADuelModel::Duel DuelOfThisBattle() {
  const PvpSceneModel& battle = Battle();
  const PVP::TeamPtr mine = battle.GetMyTeam();
  const PVP::TeamPtr theirs = battle.GetOtherTeam();
  constexpr int kOver = 4, kBattle = 1;
  auto duel = std::make_shared<Protocol::FightingADuel>();
  duel->set_time(static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime()));
  duel->set_battletype(static_cast<int>(battle.battleType));
  duel->set_status(kOver);
  duel->set_tweettype(kBattle);
  duel->set_tvid(battle.battleID);
  duel->set_publisherid(IdOf(mine));
  duel->set_reviewerid(IdOf(theirs));
  // The winner is read back from the two ids, so they have to be set first. Whatever does not
  // count as IsWin goes to the other side.
  duel->set_winner(battle.battleResult.IsWin ? duel->publisherid() : duel->reviewerid());
  if (mine) {
    duel->set_avatar(mine->avatar());
    duel->set_nickname(mine->Nickname);
    FillLineup(*duel->mutable_publisherlineup(), mine->Roles);
    duel->mutable_publisherlineupitem()->Add(mine->Items.begin(), mine->Items.end());
  }
  if (theirs) {
    duel->set_revieweravatar(theirs->avatar());
    duel->set_reviewernickname(theirs->Nickname);
    FillLineup(*duel->mutable_reviewerlineup(), theirs->Roles);
    duel->mutable_reviewerlineupitem()->Add(theirs->Items.begin(), theirs->Items.end());
  }
  return duel;
}

}  // namespace Game
