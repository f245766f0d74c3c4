#include "sandbox/people/welcome.h"

#include <algorithm>

#include "foundation/constant.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/people/words.h"
#include "sandbox/player/start_player.h"
#include "sandbox/state.pb.h"

namespace sandbox {
namespace {

using namespace Protocol;

constexpr Words kWelcomeLetter[] = {
    {"欢迎来到剧院", "Welcome to the theatre"},
    {"钥匙在门垫下面，茶在后台。\n奥多把行李箱留在了我这儿：备用的牌、天赋石，还有一身新戏服。"
     "拿去用吧。祝你第一晚好运！\n\n舞台监督",
     "The key is under the mat, the tea backstage.\nOdo has left his trunk with me: spare cards, "
     "talent stones and a new costume. It is all yours. Break a leg tonight!\n\n"
     "The Stage Manager"}};
const Sayings kWelcomeWords(kWelcomeLetter);

/// He comes from the tutorial, whose last act has brought draw tickets already.
bool HasPlayedActs(const Player& player) {
  return player.tutorials_size() > 1;
}

/// A present for everyone who comes for the first time.
void Welcome(Change& change) {
  constexpr int kTibo = 1005, kPromptBook = 2003;
  const auto& roles = change.player.roles();
  if (std::ranges::any_of(roles, [](const Role& role) { return role.rolecfgid() == kTibo; })) return;
  response1604 push;
  for (const auto& [item, count] : {std::pair{kTibo, 1}, {kPromptBook, 1}, {kCoins, 500}, {kDrawTickets, 3}})
    if (item != kDrawTickets || !HasPlayedActs(change.player)) *push.add_awards() = change.Give(item, count);
  change.Push(1604, push);
  change.MustHear(push.awards());
  if (HasPlayedActs(change.player)) Send(change, WelcomeLetter());
}

bool IsInLobby(const Session& session) {
  using Mode = Game::Constant::EnumGameModelType;
  const auto doing = static_cast<Mode>(session.doing);
  return doing == Mode::StandardModeIdle || doing == Mode::ArenaIdle || doing == Mode::RankIdle;
}

/// His client tells what he does as soon as the lobby stands, and shows presents that it has by then before
/// the notices.
void WelcomeInTheLobby(Sandbox& servers, const std::weak_ptr<Session>& guest) {
  constexpr float kBetween = 0.1f;
  const auto here = guest.lock();
  if (!here || !here->account) return;
  if (!IsInLobby(*here))
    return servers.clock.Later(kBetween, [=, &servers] { WelcomeInTheLobby(servers, guest); });
  Change::Make(servers, here->UserId(), Welcome);
}

const Serves kWelcome([](Sandbox& servers) {
  if (!servers.welcomes) return;
  servers.game.AfterLogin(
      [&servers](Session& session) { WelcomeInTheLobby(servers, session.weak_from_this()); });
});

}  // namespace

/// With all that the first hero needs to grow, learn something and dress up, and his shield to grow with him.
Letter WelcomeLetter() {
  constexpr int kOdo = 1001, kOdosStones = 5001, kGardenGate = 10011, kServingTray = 2001;
  return {.title = kWelcomeLetter[0].english,
          .content = kWelcomeLetter[1].english,
          .items = {{kCoins, 200}, {kOdo, 2}, {kOdosStones, 4}, {kServingTray, 2}, {kGardenGate, 1}}};
}

}  // namespace sandbox
