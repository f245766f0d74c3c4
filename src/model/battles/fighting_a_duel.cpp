/*
 * Makes a duel out of a battle record, and a text to share out of a duel. OfRecord() sorts the two
 * sides so that the viewer's goes into the publisher fields and the opponent's into the reviewer
 * fields. GenerateALink() reads the sides from there and fills the places of a translated text,
 * which depend on the order and number of the values.
 */
#include "model/battles/fighting_a_duel.h"

#include <algorithm>
#include <array>
#include <vector>

#include "config/hero_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/security_tool.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/cards/card_model.h"
#include "model/cards/collection_cards.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

namespace {

using Lineup = google::protobuf::RepeatedPtrField<Protocol::ShowLineupMember>;

// The hero ids set the length. Equipment and skins belong to the hero at the same index and may be
// fewer, which leaves the field unset; talents are found by hero id instead, so their order does
// not matter.
void FillLineup(Lineup& lineup, const Protocol::BattleRecordLineup& record) {
  for (int i = 0; i < record.roleids_size(); ++i) {
    Protocol::ShowLineupMember& member = *lineup.Add();
    member.set_rolecfgid(record.roleids(i));
    if (i < record.equipids_size()) member.set_equipid(record.equipids(i));
    const auto talent =
        std::ranges::find(record.herotalents(), record.roleids(i), &Protocol::HeroTalent::heroid);
    if (talent != record.herotalents().end()) member.set_talentid(talent->talentid());
    if (i < record.skins_size()) member.set_skin(record.skins(i));
  }
}

// Card 0 stands for none and gives an empty text without asking the model.
std::string CardName(int card) {
  return card ? Singleton<CardModel>::Ref().GetCardName(card) : std::string();
}

/// Four heroes with their talents, then what they carry.
std::array<std::string, 8> GetLineUpMemberNames(const Lineup& lineup) {
  // Hero i and what he carries stand four places apart, the second hero at 1 and 5. Missing heroes
  // leave their places empty and those after the fourth are left out, so there are always eight.
  std::array<std::string, 8> names;
  for (int i = 0; i < std::min(lineup.size(), 4); ++i) {
    const auto* talent = Cfg_HeroTalent_JsonReader::GetConfig(lineup[i].talentid());
    names[i] = CardName(lineup[i].rolecfgid()) + (talent ? fmt::format(" [{}]", talent->name()) : "");
    names[i + 4] = CardName(lineup[i].equipid());
  }
  return names;
}

}  // namespace

FightingADuelModel::Duel FightingADuelModel::OfRecord(const Protocol::BattleRecord& record, int viewer) {
  constexpr int kOver = 4, kBattle = 1;
  auto duel = std::make_shared<Protocol::FightingADuel>();
  duel->set_time(record.time());
  duel->set_battletype(record.ty());
  duel->set_status(kOver);
  duel->set_winner(record.winnerid());
  duel->set_tvid(record.tvid());
  duel->set_tweettype(kBattle);
  // Without two sides only the general fields are filled, and the duel goes back without players.
  if (record.lineups_size() < 2) return duel;
  // With players 3 and 7 and viewer 7, first is 1 and the opponent is lineup 0. A viewer who is in
  // neither lineup also gets the second one as the publisher's.
  const int first = record.lineups(0).userid() == viewer ? 0 : 1;
  const Protocol::BattleRecordLineup &mine = record.lineups(first), &theirs = record.lineups(1 - first);
  duel->set_publisherid(mine.userid());
  duel->set_avatar(mine.avatar());
  duel->set_nickname(mine.nickname());
  FillLineup(*duel->mutable_publisherlineup(), mine);
  *duel->mutable_publisherlineupitem() = mine.itemids();
  duel->set_reviewerid(theirs.userid());
  duel->set_revieweravatar(theirs.avatar());
  duel->set_reviewernickname(theirs.nickname());
  FillLineup(*duel->mutable_reviewerlineup(), theirs);
  *duel->mutable_reviewerlineupitem() = theirs.itemids();
  return duel;
}

std::string FightingADuelModel::GenerateALink(const Protocol::FightingADuel& duel) {
  // Without a tvid there is nothing to point to, and the caller gets an empty text.
  if (duel.tvid().empty()) return {};
  const PlayerModel::Account& me = Singleton<PlayerModel>::Ref().AccountInfo;
  // In the order that the text counts on.
  std::vector<std::string> values{SecurityTool::Base64::Encrypt(fmt::format("{}:{}:{}", duel.publisherid(),
                                                                            duel.tvid(), duel.reviewerid())),
                                  me.nickname, std::to_string(me.userId)};
  // Each side adds 11 values: the name, eight for the lineup and two items. With the three before
  // them that makes 25, the second side starting at index 14.
  const auto add = [&](const std::string& name, const Lineup& lineup, const auto& items) {
    values.push_back(name);
    for (const std::string& member : GetLineUpMemberNames(lineup)) values.push_back(member);
    // A missing item still takes its place as an empty text; otherwise every later value would
    // slip forward.
    for (int i = 0; i < 2; ++i) values.push_back(i < items.size() ? CardName(items[i]) : std::string());
  };
  add(duel.nickname(), duel.publisherlineup(), duel.publisherlineupitem());
  add(duel.reviewernickname(), duel.reviewerlineup(), duel.reviewerlineupitem());
  return FillPlaces(LanguageMgr::LanguageUI("UI_Share_Format"), values);
}

}  // namespace Game
