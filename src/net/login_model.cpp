/*
 * Holds what the user centre and the device say about a login, and turns it into request bodies
 * and back. The Create methods write JSON from the fields, and the Parse methods read replies into
 * them, so a login request carries what earlier replies have left. Read, Get and Need do the
 * checking: a missing optional member falls back to a default, while a wrong type or a missing
 * required member throws. LoginController catches those errors for the server list and the web
 * login. A parsed login also passes the game server's address to LoginController.
 */
#include "net/login_model.h"

#include <fmt/format.h>

#include <cmath>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "config/load_config_mgr.h"
#include "config/settings_tables.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "foundation/app_info.h"
#include "foundation/constant.h"
#include "foundation/create_json.h"
#include "foundation/external_api.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "net/check_download_mgr.h"
#include "net/login_controller.h"
#include "publisher/sdk_manager.h"

namespace Game {
namespace {

using Json = nlohmann::json;

/// None when the text is no JSON.
Json Read(std::string_view text) {
  return Json::parse(text, nullptr, /*allow_exceptions=*/false);
}

/// The member, or `otherwise` when it is missing or null. The error of a wrong type names only the key: a
/// reply may hold the login token.
template <class T>
T Get(const Json& from, const char* key, T otherwise) {
  // On a value that is no object, `find` gives the end, so such a value counts as a missing member
  // and not as an error.
  const auto member = from.find(key);
  if (member == from.end() || member->is_null()) return otherwise;
  // Numbers are tested as double before the conversion, so one that is too large throws and does
  // not wrap: 2147483647 passes, 2147483648 does not. A fraction passes and is cut, 2.7 to 2. A
  // boolean is no number here and throws.
  bool fits = member->is_string();
  if constexpr (std::is_same_v<T, int>)
    fits = member->is_number() && std::abs(member->get<double>()) <= INT32_MAX;
  if (!fits) throw std::runtime_error(fmt::format("\"{}\" has another type", key));
  return member->get<T>();
}

// Only the key has to be there: a member that is null passes the test and gives 0.
int Need(const Json& from, const char* key) {
  if (!from.is_object() || !from.contains(key))
    throw std::runtime_error(fmt::format("\"{}\" is missing", key));
  return Get(from, key, 0);
}

}  // namespace

// Device, version and channel are read once, when the model is made, so the publisher's SDK
// manager must be able to name its channel by then. The version is joined from two parts, as in
// "1.2_345".
LoginModel::LoginModel()
    : version(AppInfo::BundleVersion + "_" + AppInfo::SvnVersion),
      channel(std::string(Constant::ChannelPrefix) + SDKManager::GetInstance().GetChannelId()),
      phoneUuid(ExternalAPI::GetDeviceID()),
      deviceModel(engine::Device::Model()),
      deviceName(engine::Device::Name()),
      deviceSysName(engine::Device::SystemText()) {}

std::string LoginModel::Language() {
  return Singleton<LanguageMgr>::Ref().GetLanguage();
}

std::string LoginModel::CreateGetSrvListReq() const {
  return CreateJson()
      .Begin()
      .Join("gameid", gameid)
      .Join("version", version)
      .Join("channel", channel)
      .Join("phoneUuid", phoneUuid)
      .Join("language", Language())
      .End()
      .ToString();
}

// Not const, as it first copies the account's id into UUID. It sends three resource versions side
// by side: the one from the last login reply, the one in the settings and the one in the installed
// config, which is empty when there is no such entry.
std::string LoginModel::CreateLoginWebReq(int serverId) {
  const SDKData& account = Singleton<SDKData>::Ref();
  UUID = account.Uuid;
  const auto* installed = LoadConfigMgr::GetGlobalConfig("version");
  CreateJson body;
  body.Begin()
      .Join("gameid", gameid)
      .Join("version", version)
      .Join("channel", channel)
      .Join("phoneUuid", phoneUuid)
      .Join("language", Language())
      .Join("svrId", serverId)
      .Join("uuid", UUID)
      .Join("deviceModel", deviceModel)
      .Join("deviceName", deviceName)
      .Join("deviceSysName", deviceSysName)
      .Join("serverResVersion", resVersion)
      .Join("resVersion", engine::Settings::GetText("ResVersion"))
      .Join("cfgResVersion", installed ? installed->value : "")
      .Join("token", account.Token)
      .Join("extra", account.Extra);
  // Added while the object is still open, and only when the server list has asked for it with
  // debugInfo.
  if (debugInfo == 1) body.Join("debugInfo", CheckDownloadMgr::DownloadDebugInfo());
  return body.End().ToString();
}

std::string LoginModel::CreateCdKeyRequest(const std::string& code) const {
  return CreateJson().Begin().Join("userId", userId).Join("cdKeyCode", code).End().ToString();
}

std::string LoginModel::CreateLogReq(int step, const std::string& info) {
  return CreateJson()
      .Begin()
      .Join("phoneUuid", ExternalAPI::GetDeviceID())
      .Join("step", step)
      .Join("info", info)
      .End()
      .ToString();
}

void LoginModel::ParseServerList(std::string_view reply) {
  // Emptied before parsing, so a new reply never adds to the old list. If an entry throws, those
  // before it remain and the fields below keep their old values.
  ServerInfos.clear();
  const Json list = Read(reply);
  if (list.is_discarded()) throw std::runtime_error("no JSON");
  if (list.is_null()) return;
  const auto servers = list.find("svrlist");
  if (servers == list.end() || !servers->is_array()) throw std::runtime_error("\"svrlist\" is missing");
  for (const Json& server : *servers)
    AddServerInfo({Need(server, "serverId"), Get<std::string>(server, "name", ""), Need(server, "status"),
                   Get<std::string>(server, "svrOpenDate", "")});
  iswhitelist = Need(list, "iswhitelist");
  hideweb = Need(list, "hideweb");
  // From here on a missing member keeps the present value. For the log switch, true goes in as 1
  // and comes back as true; only an explicit number other than 1 turns it off.
  debugInfo = Get(list, "debugInfo", debugInfo);
  obbUrl = Get(list, "obbUrl", obbUrl);
  Constant::IsLog = Get(list, "isLog", Constant::IsLog ? 1 : 0) == 1;
}

// Members are handled in two ways: those with an empty text or 0 as default belong to this reply
// alone and are reset when missing, while those that name themselves as default survive from
// earlier replies.
void LoginModel::ParseLoginWeb(std::string_view reply) {
  const Json login = Read(reply);
  if (login.is_discarded()) throw std::runtime_error("no JSON");
  if (login.is_null()) return;
  if (!login.is_object()) throw std::runtime_error("no object");
  const std::string none;
  ip = Get(login, "ip", none);
  port = Get(login, "port", 0);
  userId = Get(login, "userId", 0);
  loginTime = Get(login, "loginTime", 0);
  loginToken = Get(login, "loginToken", none);
  code = Get(login, "code", 0);
  desct = Get(login, "desct", none);
  descc = Get(login, "descc", none);
  appUrl = Get(login, "appUrl", none);
  resVersion = Get(login, "resVersion", none);
  resUrl = Get(login, "resUrl", none);
  payNotifyUrl = Get(login, "payNotifyUrl", payNotifyUrl);
  serverID = Get(login, "serverID", serverID);
  serverName = Get(login, "serverName", serverName);
  localIp = Get(login, "localIp", localIp);
  maintainUrl = Get(login, "maintainUrl", maintainUrl);
  maintainImgUrl = Get(login, "maintainImgUrl", maintainImgUrl);
  // Reached only when all members were of the right type. Without an address the controller keeps
  // the one it had, along with its port.
  if (!ip.empty()) Singleton<LoginController>::Ref().SetServerInfo(ip, port);
}

int LoginModel::ParseCdKeyResult(std::string_view reply) const {
  const Json result = Read(reply);
  // Text that is no JSON, or a plain null, gives -1; an object without "code" throws, so callers
  // have to be ready for both.
  return result.is_discarded() || result.is_null() ? -1 : Need(result, "code");
}

void LoginModel::AddServerInfo(ServerInfo info) {
  ServerInfos.push_back(std::move(info));
}

// The first match wins if names repeat. The pointer leads into ServerInfos and must not be kept
// across ParseServerList, which clears the list.
const LoginModel::ServerInfo* LoginModel::FindServerInfo(std::string_view name) const {
  for (const ServerInfo& server : ServerInfos)
    if (server.name == name) return &server;
  return nullptr;
}

const LoginModel::ServerInfo* LoginModel::FindServer(int id) const {
  for (const ServerInfo& server : ServerInfos)
    if (server.serverId == id) return &server;
  return nullptr;
}

}  // namespace Game
