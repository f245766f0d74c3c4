/*
 * Builds a login reply by hand and passes it to FillModels, so that screens have a player to show
 * without a server. The ids tie its parts together: roles, cards, copies, equipment and lineups
 * refer to each other by number, and a change in one loop has to be followed in the others.
 */
#include "app/sample_player.h"

#include <string>
#include <utility>

#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

void SignInSomebody() {
  constexpr int64_t kEvening = 1797955200000;  // of December 2026
  // Comes before the friends, whose offline times are counted back from the server time. A fixed
  // time keeps those the same in every run.
  Singleton<TimeTools>::Ref().UpdateServerTime(kEvening);
  Protocol::response1002 reply;
  Protocol::Player& player = *reply.mutable_pyr();
  player.mutable_actinfo()->set_userid(10001);
  player.mutable_actinfo()->set_nickname("MarenHolt");
  player.mutable_baseinfo()->set_avatar("102_201");
  player.mutable_baseinfo()->set_playerlv(12);
  player.mutable_baseinfo()->set_favouritecardid(1003);
  player.mutable_active()->set_pstate(1);
  constexpr int kOnline = 8, kPlaying = 25;
  const std::pair<const char*, int> friends[] = {
      {"Wren Adair", kOnline}, {"阿澈", 0}, {"Tobin Reed", 0}, {"林小满", kPlaying}, {"Old Teo", 0}};
  for (int i = 0; i < 5; ++i) {
    Protocol::Friend& one = *player.add_friends();
    one.set_friendid(10002 + i);
    one.set_name(friends[i].first);
    one.set_avatarid(std::to_string(106 + i) + "_200");
    one.set_stars(14 + 9 * i);
    one.set_status(friends[i].second);
    one.set_offlinetime(static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime()) - 5400 * i);
    one.set_attention(true);
    one.set_activestate(i > 0);
  }
  const int levels[] = {2, 10, 1, 7, 3};
  // One index makes a hero's role, talent, card and copies. For i = 2 that is role "2" of hero
  // 1003 at level 1, talent 10031 in state 2, a card with 6 stars and 6 copies.
  for (int i = 0; i < 12; ++i) {
    Protocol::Role& role = *player.add_roles();
    role.set_roleuid(std::to_string(i));
    role.set_rolecfgid(1001 + i);
    role.set_rolelv(levels[i % 5]);
    role.set_flashcard(i == 0 ? 6301 : 0);
    Protocol::Talent& talent = *role.add_talents();
    talent.set_talentid((1001 + i) * 10 + 1);
    talent.set_state(i % 3);
    Protocol::Card& card = *player.add_cards();
    card.set_cardid(1001 + i);
    // Runs 0, 3, 6, 2, 5, 1, 4 and then from the start, so twelve cards show every number of stars
    // from 0 to 6.
    card.set_star(i * 3 % 7);
    card.set_maxstar(card.star());
    Protocol::BagItem& copies = *player.add_bagitems();
    copies.set_itemid(1001 + i);
    copies.set_itemnum(i * 3);
  }
  for (int i = 0; i < 6; ++i) {
    Protocol::Equip& equip = *player.add_equips();
    equip.set_equipid(2001 + i);
    equip.set_equiplv(1 + i);
    player.add_bagitems()->set_itemid(2001 + i);  // no spare copies
    Protocol::BagItem& item = *player.add_bagitems();
    item.set_itemid(3001 + i);
    item.set_itemnum(2);
  }
  for (const auto& [item, num] :
       {std::pair{120600, 24'680}, {120601, 1'360}, {120604, 96}, {120606, 3}, {120607, 45}, {5002, 24}}) {
    Protocol::BagItem& currency = *player.add_bagitems();
    currency.set_itemid(item);
    currency.set_itemnum(num);
  }
  // One entry for each lineup: the loop below reads as many as it makes.
  const char* names[] = {"Sunrise", "Night Shift", "", "Three Doors", "", "", ""};
  for (int number = 0; number < 7; ++number) {
    Protocol::Lineup& lineup = *player.add_lineups();
    lineup.set_itype(1);
    lineup.set_lineupid(number);
    lineup.set_used(number == 0);
    lineup.set_name(names[number]);
    for (int place = 0; place < 4; ++place) {
      Protocol::LineupMember& member = *lineup.add_members();
      // Turns the first four roles by one place per lineup: lineup 0 has 0, 1, 2, 3 and lineup 1
      // has 1, 2, 3, 0.
      member.set_roleuid(std::to_string((place + number) % 4));
      member.set_equipid(2001 + place);
      // The talent must belong to the role in this place, by the formula used for the roles above:
      // lineup 0 has role "1" here, hero 1002, and so talent 10021.
      if (place == 1) member.set_talentid((1001 + (place + number) % 4) * 10 + 1);
    }
    lineup.add_itemsid(3001);
    lineup.add_itemsid(3002);
  }
  player.add_tutorials()->set_tutorialid(5);
  FillModels(reply);
}

}  // namespace Game
