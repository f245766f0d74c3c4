/*
 * Sends letters to an account and checks what taking them gives, when they disappear and in which
 * language they read. Changes are made on the servers' side through Make; results are read from
 * messages on the open connection or from the player that ComeBack gets with a new login. Months
 * end when a test moves the clock.
 */
#include <algorithm>

#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Request/MailRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/MailResponse.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/people/mail.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kMiniPack = 7003;

class Letters : public testing::Test {
 protected:
  // Lets the first login finish, so that what it sets off is over before a test makes its changes.
  Letters() { anna->Settle(); }
  void Make(const std::function<void(Change&)>& work) {
    servers.loop.Do([&] { Change::Make(servers, anna->id, work); });
  }
  /// What he finds when he signs in anew.
  Player ComeBack() {
    // The new player signs in before the old one is dropped, as the assignment comes last.
    anna = std::make_unique<RawPlayer>(servers, "anna");
    return anna->Get<response1002>(1002).pyr();
  }

  Sandbox servers{{.data = GameStage::Data(), .clock_stands_at = 1800471600}};
  std::unique_ptr<RawPlayer> anna = std::make_unique<RawPlayer>(servers, "anna");
};

TEST_F(Letters, OpenTheirBoxes) {
  Make([](Change& change) {
    // Each of the two packs is opened as the letter is taken and gives one card. The pack given
    // directly stays closed until the next login.
    Send(change, {.title = "Thanks", .items = {{kCoins, 5}, {kMiniPack, 2}}});
    change.Give(kMiniPack, 1);  // as older versions did
  });
  request1802 take;
  take.set_mailid(anna->Get<response1804>(1804).mail(0).mailid());
  anna->Send(1802, take);
  EXPECT_EQ(anna->Get<response1802>(1802).awards_size(), 3) << "the coins and two cards";
  const Player player = ComeBack();
  EXPECT_EQ(Held(player, kMiniPack), 0);
  EXPECT_EQ(anna->Get<response1604>(1604).awards_size(), 1) << "the card that was in the old one";
}

TEST_F(Letters, GoWhenTheirTimeIsOver) {
  Make([](Change& change) {
    Send(change, {.title = "Read"});
    Send(change, {.title = "Missed", .items = {{kCoins, 5}}});
  });
  // The days add up: both letters are there on day 29, one on day 31 and none on day 38.
  for (const auto& [days, left] : {std::pair{29, 2}, {2, 1}, {7, 0}}) {
    servers.loop.Do([&] { servers.clock.Advance(days * Clock::kDay); });
    const Player player = ComeBack();
    EXPECT_EQ(std::ranges::count_if(
                  player.mails(),
                  [](const Mail& mail) { return mail.title() == "Read" || mail.title() == "Missed"; }),
              left);
  }
}

TEST_F(Letters, OfANewSeasonComeOnce) {
  Make([](Change& change) { change.player.mutable_active()->set_allexp(100); });
  servers.loop.Do([&] { servers.clock.Advance(servers.clock.NextMonth() - servers.clock.Now()); });
  const Player player = ComeBack();
  EXPECT_TRUE(std::ranges::any_of(
      player.mails(), [](const Mail& mail) { return mail.content().starts_with("The season is over"); }));
  anna->Settle();
  EXPECT_FALSE(anna->Heard(1804)) << "it has come with the login";
}

TEST_F(Letters, OfANewSeasonCountTheTasksThatWereDoneInTheOldOne) {
  Make([](Change& change) {
    constexpr int kOften = 1000;
    // The steps are written directly, so their points are still uncounted when the season ends. If
    // they went to the new season, allexp would not be 0.
    for (Task& task : *change.saved.mutable_pass_tasks()->mutable_monthtasks(0)->mutable_tasks())
      task.set_step(kOften);
  });
  servers.loop.Do([&] { servers.clock.Advance(servers.clock.NextMonth() - servers.clock.Now()); });
  EXPECT_EQ(ComeBack().active().allexp(), 0);
}

TEST_F(Letters, AreReadInTodaysLanguage) {
  Make([](Change& change) { change.player.mutable_active()->set_allexp(100); });
  servers.loop.Do([&] { servers.clock.Advance(servers.clock.NextMonth() - servers.clock.Now()); });
  // Empty work is enough: the visit itself brings the change of season and its letter.
  Make([](Change&) {});  // a new season
  struct Case {
    const char *language, *welcome, *season;
  };
  for (const Case& each : {Case{"Chinese", "欢迎来到剧院", "赛季结束了"},
                           {"ChineseTraditional", "歡迎來到劇院", "賽季結束了"},
                           {"English", "Welcome to the theatre", "The season is over"}}) {
    // The letters stay the same while the language changes. Without Forget, a list in the language
    // before could be read as the answer.
    anna->Forget();
    request1011 choice;
    choice.set_languagestr(each.language);
    anna->Send(1011, choice);
    const response1804 letters = anna->Get<response1804>(1804);
    EXPECT_EQ(letters.mail(0).title(), each.welcome);
    EXPECT_TRUE(std::ranges::any_of(letters.mail(), [&](const Mail& mail) {
      return mail.content().starts_with(each.season);
    })) << "a letter that lists what he got";
  }
}

}  // namespace
}  // namespace sandbox
