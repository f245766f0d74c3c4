#pragma once

#include <string>

#include "model/social_events.h"
#include "net/reply_action.h"

namespace Protocol {
class response1901;
class response1910;
class response1975;
}  // namespace Protocol

namespace Game {

/// The player and the others: `Singleton<FriendController>`.
class FriendController {
 public:
  static constexpr int PID1901 = 1901, PID1902 = 1902, PID1903 = 1903, PID1910 = 1910, PID1931 = 1931, PID1975 = 1975;

  // Bus events.
  static constexpr auto SearchSocialEvent = kSocialFound;
  static constexpr auto AddFansEvent = kFollowed;
  static constexpr auto BePraisedEvent = kApplause;

  FriendController();

  void OnReq1901(int userId);  // who is he?
  void OnReq1902(int userId, int status, ReplyAction callback = {});  // follow him: status 2
  void OnReq1903(int userId, ReplyAction callback = {});              // no longer
  void OnReq1931(const std::string& text);                            // a post of mere words
  void OnReq1975(int userId);              // applause

 private:
  void OnRsp1901(const Protocol::response1901& reply);
  void OnRsp1910(const Protocol::response1910& push);
  void OnRsp1975(const Protocol::response1975& push);
};

}  // namespace Game
