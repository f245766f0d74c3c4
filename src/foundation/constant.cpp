/*
 * Builds the addresses of the user centre on demand. The paths share one prefix taken from
 * AppInfo, so a changed scheme, host or port shows in the next call.
 */
#include "foundation/constant.h"

#include <fmt/format.h>

#include "foundation/app_info.h"

namespace Game {

std::string Constant::LOGIN_URL_PREFIX() {
  // Ends without a slash, which is why the paths below begin with one.
  return fmt::format("{}://{}:{}", AppInfo::loginScheme, AppInfo::loginUrl, AppInfo::loginPort);
}
std::string Constant::DEFAULT_SERVERLIST_URL() {
  return LOGIN_URL_PREFIX() + "/usercenter/getSvrList";
}
std::string Constant::DEFAULT_LOGINWEB_URL() {
  return LOGIN_URL_PREFIX() + "/usercenter/loginWeb";
}
std::string Constant::DEFAULT_GETNOTICE_URL() {
  return LOGIN_URL_PREFIX() + "/usercenter/getNewNotify";
}
std::string Constant::DEFAULT_CDKEY_URL() {
  return LOGIN_URL_PREFIX() + "/usercenter/receiveCdKey";
}
std::string Constant::DEFAULT_LOG_URL() {
  return LOGIN_URL_PREFIX() + "/usercenter/log";
}

}  // namespace Game
