#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"
#include "foundation/base_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class Marquee;
}

namespace Game {

inline constexpr engine::Event<> kMarqueeUpdated{"MarqueeController.MarqueeUpdateEvent"};
inline constexpr engine::Event<> kMarqueeRemoved{"MarqueeController.MarqueeRemoveEvent"};

/// What scrolls across the lobby: `Singleton<MarqueeModel>`.
class MarqueeModel : public BaseModel {
 public:
  struct Marquee {
    std::string mId;         // empty: no later one replaces it
    int64_t st = 0, et = 0;  // first and last second of the server's time
    int interval = 0;        // seconds from one run to the next
    std::string msg;
    int priority = 0;  // higher comes first, then the earlier one
  };

  /// All of them, with every login.
  void Parse(const google::protobuf::RepeatedPtrField<Protocol::Marquee>& marquees);
  void Update(const Protocol::Marquee& marquee);
  void Remove(std::string_view id);
  void Clear() { _messageList.clear(); }

  /// None when nothing is on.
  const Marquee* GetFirstValidMarquee() const;
  /// The first that is still to come, and the seconds until then; none.
  const Marquee* GetUpcomingMarquee(int64_t& delayTime) const;
  static bool IsValid(const Marquee& marquee);

 private:
  void Sort();

  std::vector<Marquee> _messageList;
};

}  // namespace Game
