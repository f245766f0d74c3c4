/*
 * Logs a raw client into servers run inside the test and checks which lineups may be saved and how
 * a talent is bought, worn and given back. The tests edit copies of the lineups that came with the
 * login and send them through Save, while Ask sends the talent requests. What the servers hold
 * afterwards is read from their replies or through Fighter, which asks the stored account. The
 * talent test is one long chain in which the steps build on the stones, the talent and the lineup
 * left by those before.
 */
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/LineupRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/LineupResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battle/guests.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

class LineupServer : public testing::Test {
 protected:
  // The members are built before this body runs, so the login has been sent and its reply can be
  // taken here. player stays as it was at login; later saves don't change it.
  LineupServer() { player = me.Get<response1002>(1002).pyr(); }

  // Returns the error code, 0 if the lineup was accepted, and puts the answered lineup into saved,
  // which the next call overwrites.
  int Save(const Lineup& lineup) {
    request1201 request;
    *request.mutable_linedata() = lineup;
    me.Send(1201, request);
    int errcode = 0;
    saved = me.Get<response1201>(1201, &errcode).linedata();
    return errcode;
  }
  // Both types have to be named at the call, since Request appears in no parameter; they must be
  // the pair that belongs to number.
  template <class Response, class Request>
  int Ask(int number, Response& reply) {
    Request request;
    request.set_rolecfgid(kOdo);
    request.set_talentid(kHinges);
    me.Send(number, request);
    int errcode = 0;
    reply = me.Get<Response>(number, &errcode);
    return errcode;
  }
  // Built anew from the stored account at each call, so it shows what a battle would begin with
  // now.
  battle::Room::Guest Fighter() {
    return servers.loop.Do([&] { return battle::GuestOf(*servers.accounts.Find(me.id)->player); });
  }

  // A talent's number is its hero's times ten plus a place: 1001 * 10 + 1 = 10011.
  static constexpr int kOdo = 1001, kHinges = 10011, kStones = 5001;
  Sandbox servers{{.data = GameStage::Data()}};
  // Has to stand below servers, which it connects to and must not outlive.
  RawPlayer me{servers, "Ada"};
  Player player;
  Lineup saved;
};

TEST_F(LineupServer, TheSavedLineupFights) {
  Lineup lineup = player.lineups(2);
  // Eleven characters but 33 bytes in UTF-8. It must pass although 17 plain letters are refused
  // below, so length can't be counted in bytes.
  const std::string name = "비오는밤의작은종이극장";  // as long as the client lets it be
  lineup.set_name(name);
  // Moves the first hero to the last place, so that Fighter can tell the new order from the old.
  std::swap(*lineup.mutable_members(0), *lineup.mutable_members(3));
  EXPECT_EQ(Save(lineup), 0);
  EXPECT_EQ(saved.used(), 1);
  EXPECT_EQ(saved.name(), name);
  EXPECT_EQ(Fighter().lineup.members[3].hero, kOdo);
  EXPECT_EQ(RawPlayer(servers, "Ada").Get<response1002>(1002).pyr().lineups(2).name(), name);
}

TEST_F(LineupServer, RefusesWhatMayNotGoOnStage) {
  const Lineup good = player.lineups(0);
  // Each entry spoils one thing in a fresh copy of a good lineup, so a refusal can only come from
  // that.
  const std::pair<const char*, std::function<void(Lineup&)>> cases[] = {
      {"a hero twice",
       [](Lineup& lineup) { lineup.mutable_members(1)->set_roleuid(lineup.members(0).roleuid()); }},
      {"no hero", [](Lineup& lineup) { lineup.mutable_members(1)->clear_roleuid(); }},
      {"equipment twice",
       [](Lineup& lineup) { lineup.mutable_members(1)->set_equipid(lineup.members(0).equipid()); }},
      {"strange equipment", [](Lineup& lineup) { lineup.mutable_members(1)->set_equipid(2010); }},
      {"a talent not learned", [](Lineup& lineup) { lineup.mutable_members(0)->set_talentid(kHinges); }},
      {"an item twice", [](Lineup& lineup) { lineup.set_itemsid(1, lineup.itemsid(0)); }},
      {"coins as an item", [](Lineup& lineup) { lineup.set_itemsid(1, 120600); }},
      {"a place of the season ticket", [](Lineup& lineup) { lineup.set_lineupid(5); }},
      {"no such place", [](Lineup& lineup) { lineup.set_lineupid(-1); }},
      {"a long name", [](Lineup& lineup) { lineup.set_name(std::string(17, 'x')); }},
  };
  for (const auto& [name, spoil] : cases) {
    Lineup lineup = good;
    spoil(lineup);
    EXPECT_NE(Save(lineup), 0) << name;
  }
  // Shows that the lineup itself was fine; otherwise the refusals would prove nothing.
  EXPECT_EQ(Save(good), 0);
}

TEST_F(LineupServer, TalentsArePaidOnceAndLeaveTheLineupsWhenForgotten) {
  response1620 learned;
  // The extra parentheses keep the comma between the template arguments from splitting the macro's
  // own arguments.
  EXPECT_NE((Ask<response1620, request1620>(1620, learned)), 0) << "without stones";
  servers.loop.Do([&] { return Give(*servers.accounts.Find(me.id)->player, servers.tables, kStones, 20); });
  EXPECT_EQ((Ask<response1620, request1620>(1620, learned)), 0);
  // originaward tells the change, negative for a cost, and realaward what is left: at a price of 5
  // they would be -5 and 15.
  const int price = -learned.cost().originaward().bagitem().itemnum();
  EXPECT_GT(price, 0);
  EXPECT_EQ(learned.cost().realaward().bagitem().itemnum(), 20 - price);
  EXPECT_NE((Ask<response1620, request1620>(1620, learned)), 0) << "a double tap";

  Lineup lineup = player.lineups(0);
  for (LineupMember& member : *lineup.mutable_members())
    if (member.roleuid() == player.roles(0).roleuid()) member.set_talentid(kHinges);
  EXPECT_EQ(Save(lineup), 0);
  EXPECT_EQ(Fighter().lineup.members[0].talent, kHinges);
  EXPECT_EQ(me.Get<response1621>(1621).talent().talentid(), kHinges)
      << "his own, in any lineup that he joins";
  Lineup bare = lineup;
  for (LineupMember& member : *bare.mutable_members()) member.clear_talentid();
  EXPECT_EQ(Save(bare), 0);
  EXPECT_EQ(me.Get<response1621>(1621).talent().talentid(), 0) << "until he takes it off";
  EXPECT_EQ(Save(lineup), 0);

  response1622 forgotten;
  EXPECT_EQ((Ask<response1622, request1622>(1622, forgotten)), 0);
  // The full price has come back, so he holds all 20 stones again.
  EXPECT_EQ(forgotten.back().realaward().bagitem().itemnum(), 20);
  EXPECT_EQ(Fighter().lineup.members[0].talent, 0);
  // Learned again first, so that the refusal below is about forgetting twice and not about a
  // talent that he doesn't have.
  EXPECT_EQ((Ask<response1620, request1620>(1620, learned)), 0);
  EXPECT_NE((Ask<response1622, request1622>(1622, forgotten)), 0) << "once in a period";
}

}  // namespace
}  // namespace sandbox
