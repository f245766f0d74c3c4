/*
 * Holds the lobby's running messages in order of priority and start, and picks the one to show now
 * or later. Login replaces the list, while Update and Remove change it by id. The two getters take
 * the first match, so the list must be sorted again after entries are added or replaced. Their
 * pointers lead into the vector and must not be kept across a change.
 */
#include "model/player/marquee_model.h"

#include <algorithm>
#include <tuple>

#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtLogin kAll("MarqueeModel.Parse", [](const Protocol::response1002& reply) {
  Singleton<MarqueeModel>::Ref().Parse(reply.marquees());
});

static MarqueeModel::Marquee Read(const Protocol::Marquee& record) {
  return {record.mid(), record.st(), record.et(), record.interval(), record.msg(), record.priority()};
}

void MarqueeModel::Parse(const google::protobuf::RepeatedPtrField<Protocol::Marquee>& marquees) {
  _messageList.clear();
  for (const Protocol::Marquee& marquee : marquees) _messageList.push_back(Read(marquee));
  Sort();
}

// A message with an empty id is appended each time. A known one is overwritten in place, and
// sorting follows because its priority or start may differ.
void MarqueeModel::Update(const Protocol::Marquee& marquee) {
  const auto known = std::ranges::find(_messageList, marquee.mid(), &Marquee::mId);
  if (marquee.mid().empty() || known == _messageList.end())
    _messageList.push_back(Read(marquee));
  else
    *known = Read(marquee);
  Sort();
}

void MarqueeModel::Remove(std::string_view id) {
  const auto known = std::ranges::find(_messageList, id, &Marquee::mId);
  if (!id.empty() && known != _messageList.end()) _messageList.erase(known);
}

// Negating the priority puts the highest first: priority and start 5/200, 5/100, 1/50 become
// 5/100, 5/200, 1/50. Full ties keep their order.
void MarqueeModel::Sort() {
  std::ranges::stable_sort(_messageList, {},
                           [](const Marquee& one) { return std::tuple(-one.priority, one.st); });
}

const MarqueeModel::Marquee* MarqueeModel::GetFirstValidMarquee() const {
  const auto found = std::ranges::find_if(_messageList, IsValid);
  return found == _messageList.end() ? nullptr : &*found;
}

// Searches in list order, so priority counts before start. With no match delayTime becomes 0.
const MarqueeModel::Marquee* MarqueeModel::GetUpcomingMarquee(int64_t& delayTime) const {
  const int64_t now = Singleton<TimeTools>::Ref().GetServerTime();
  const auto found = std::ranges::find_if(_messageList, [&](const Marquee& one) { return now < one.st; });
  delayTime = found == _messageList.end() ? 0 : found->st - now;
  return found == _messageList.end() ? nullptr : &*found;
}

bool MarqueeModel::IsValid(const Marquee& marquee) {
  return Singleton<TimeTools>::Ref().IsDuringPeriod(marquee.st, marquee.et);
}

}  // namespace Game
