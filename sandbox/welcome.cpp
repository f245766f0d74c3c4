#include "sandbox/welcome.h"

#include <algorithm>

#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/mail.h"
#include "sandbox/words.h"

namespace sandbox {
namespace {

using namespace Protocol;

/// A present for everyone who comes for the first time.
void Welcome(Change& change) {
  constexpr int kTibo = 1005, kPromptBook = 2003, kCoins = 120600, kTickets = 120608;
  const auto& roles = change.player.roles();
  if (std::ranges::any_of(roles, [](const Role& role) { return role.rolecfgid() == kTibo; })) return;
  response1604 push;
  for (const auto& [item, count] : {std::pair{kTibo, 1}, {kPromptBook, 1}, {kCoins, 500}, {kTickets, 3}})
    *push.add_awards() = change.Give(item, count);
  change.Push(1604, push);
  change.MustHear(push.awards());
}

/// His client tells what he does as soon as the lobby stands. He shall see it first.
void WelcomeInTheLobby(Sandbox& servers, int user, int tries) {
  constexpr float kBetween = 0.1f, kCurtain = 1.6f;
  const Session* session = servers.game.Find(user);
  if (!session || tries == 0) return;
  if (!session->doing)
    return servers.clock.Later(kBetween, [=, &servers] { WelcomeInTheLobby(servers, user, tries - 1); });
  servers.clock.Later(kCurtain, [=, &servers] {
    if (servers.game.Find(user)) Change::Make(servers, user, Welcome);
  });
}

const Serves kWelcome([](Sandbox& servers) {
  constexpr int kTries = 600;
  if (!servers.welcomes) return;
  servers.game.AfterLogin(
      [&servers](Session& session) { WelcomeInTheLobby(servers, session.UserId(), kTries); });
});

}  // namespace

/// With all that the first hero needs to grow, learn something and dress up, and his shield to grow with him.
void WriteWelcome(Change& change) {
  constexpr Words kTitle{"欢迎来到剧院", "Welcome to the theatre"};
  constexpr Words kText{
      "钥匙在门垫下面，茶在后台。\n奥多把行李箱留在了我这儿：备用的牌、天赋石，还有一身新戏服。"
      "拿去用吧。祝你第一晚好运！\n\n舞台监督",
      "The key is under the mat, the tea backstage.\nOdo has left his trunk with me: spare cards, "
      "talent stones and a new costume. It is all yours. Break a leg tonight!\n\n"
      "The Stage Manager"};
  constexpr int kCoins = 120600, kOdo = 1001, kOdosStones = 5001, kGardenGate = 10011, kServingTray = 2001;
  Write(change.player,
        {.title = kTitle.For(change.saved),
         .content = kText.For(change.saved),
         .items = {{kCoins, 200}, {kOdo, 2}, {kOdosStones, 4}, {kServingTray, 2}, {kGardenGate, 1}}},
        change.Now());
}

}  // namespace sandbox
