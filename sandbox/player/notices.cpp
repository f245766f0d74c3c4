/*
 * Picks two of the fixed lines for the day and gives them their times, as a list that TellNotices
 * pushes one message at a time. Which lines come depends on the day alone, their start on the
 * moment of the call, and their language on the account in the change.
 */
#include "sandbox/player/notices.h"

#include "proto/proto_Response/MarqueeResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/people/words.h"
#include "sandbox/state.pb.h"

namespace sandbox {

using namespace Protocol;

std::vector<Marquee> Notices(const Change& change) {
  constexpr Words kNotices[] = {
      {"今晚开演：灯街剧团。后排的观众请不要喂狐狸。",
       "On tonight: the Lamp Street Players. Please don't feed the fox from the back rows."},
      {"衣帽间捡到一只左手手套和半句台词。失主请找舞台监督。",
       "Found in the cloakroom: a left glove and half a line. Ask the Stage Manager."},
      {"灯油是今天新换的，请放心打到第九回合。", "Fresh oil in the lamps tonight. Round nine may come."},
      {"三排七座的观众：您的伞在台上演得很好。",
       "Row three, seat seven: your umbrella is doing very well on stage."},
      {"后台招聘：会喊“好”的人。工作时间：谢幕。",
       "Wanted backstage: somebody to shout bravo. Hours: curtain call."},
      {"纸做的演员请远离茶壶。说的就是船长。",
       "Paper actors, keep away from the kettle. Captain, that means you."},
      {"道具间少了一颗骰子。它会自己滚回来的。", "A die is missing from the props room. It will roll back."}};
  constexpr int kEvery = 90, kADay = 2, kFirstLasts = 5 * 60;  // seconds
  std::vector<Marquee> notices;
  for (int i = 0; i < kADay; ++i) {
    const size_t day = static_cast<size_t>(change.servers.clock.Today());
    // Each day goes on in the ring where the day before stopped: with seven lines, day 10 takes 20
    // % 7 = 6 and 21 % 7 = 0, day 11 takes 1 and 2.
    const Words& notice = kNotices[(day * kADay + i) % std::size(kNotices)];
    Marquee& marquee = notices.emplace_back();
    marquee.set_mid("notice" + std::to_string(notices.size()));
    const int from = change.Now() + i * kFirstLasts;
    marquee.set_st(from);
    // The first ends a second before the other begins: called at 1000, it runs from 1000 to 1299,
    // the other from 1300 to midnight.
    marquee.set_et(i + 1 < kADay ? from + kFirstLasts - 1 : change.servers.clock.Midnight());
    marquee.set_interval(kEvery);
    marquee.set_msg(notice.For(change.saved));
  }
  return notices;
}

void TellNotices(Change& change) {
  for (const Marquee& notice : Notices(change)) {
    response2401 push;
    *push.mutable_marquee() = notice;
    change.Push(2401, push);
  }
}

}  // namespace sandbox
