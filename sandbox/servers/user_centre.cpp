/*
 * Answers the client's HTTP requests on the loop. Answer sends each one by its path to a built-in
 * reply, then to a page that a feature has put into `pages`, and last to File. What Answer has
 * changed on the way, such as a login's account, must be kept by the store before the reply
 * leaves. Offer ties two of these paths together: LoginWeb names the new version, and File hands
 * out its list and bundles ahead of those in the folder.
 */
#include "sandbox/servers/user_centre.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>
#include <random>
#include <sstream>

#include "engine/text/traditional.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/servers/store.h"

namespace sandbox {
namespace {

using nlohmann::json;

// 32 hex digits of 4 bits each make 128 random bits. 16 divides the range of random_device evenly,
// so no digit is favoured.
std::string NewToken() {
  std::random_device random;
  std::string token;
  for (int i = 0; i < 32; ++i) token += "0123456789abcdef"[random() % 16];
  return token;
}

}  // namespace

UserCentre::UserCentre(Loop& loop, const Clock& clock, uint16_t port, Accounts& accounts, Store& store,
                       std::filesystem::path resources)
    : http(loop, port), clock_(clock), accounts_(accounts), store_(store), resources_(std::move(resources)) {}

// The reply is made first, because making it may note changes, and goes out only when Commit() has
// kept them. Otherwise the client gets a 503 instead, and no token that a restart could forget.
void UserCentre::LetIn() {
  http.Serve([this](const HttpRequest& request) {
    HttpReply reply = Answer(request);
    return store_.Commit() ? reply : HttpReply{.status = 503};
  });
}

HttpReply UserCentre::Answer(const HttpRequest& request) {
  if (request.path == "/usercenter/getSvrList") return {.body = ServerList()};
  if (request.path == "/usercenter/loginWeb") return {.body = LoginWeb(request.Field("data"))};
  if (request.path == "/usercenter/getNewNotify") return {.body = Notices(request.Field("data"))};
  // Without a giftCode the request falls through to `pages`, where a feature can judge the code
  // itself.
  if (request.path == "/usercenter/receiveCdKey" && answers.giftCode)
    return {.body = json{{"code", *answers.giftCode}}.dump()};
  if (request.path == "/usercenter/log") return {.body = "{}"};
  const auto page = pages.find(request.path);
  return page != pages.end() ? page->second(request) : File(request.path);
}

std::string UserCentre::ServerList() const {
  json list = json::array();
  for (const Server& server : answers.servers)
    list.push_back({{"serverId", server.id}, {"name", server.name}, {"status", server.status}});
  json reply = {{"svrlist", list},
                {"iswhitelist", answers.iswhitelist},
                {"hideweb", 0},
                {"isLog", answers.isLog},
                {"debugInfo", answers.debugInfo}};
  if (!answers.obbUrl.empty()) reply["obbUrl"] = answers.obbUrl;
  return reply.dump();
}

// A body that doesn't parse doesn't throw: it counts as no language, and then only notices for
// everybody are told. A notice for "Chinese" reaches "ChineseTraditional", too, as only the
// beginning has to match.
std::string UserCentre::Notices(const std::string& body) const {
  const json request = json::parse(body, nullptr, false);
  const bool has_language =
      request.is_object() && request.contains("language") && request["language"].is_string();
  const std::string language = has_language ? request["language"].get<std::string>() : "";
  const auto words = [&](const std::string& text) {
    return language == "ChineseTraditional" ? engine::ToTraditional(text) : text;
  };
  json list = json::array();
  for (const Notice& notice : answers.notices)
    if (language.starts_with(notice.language))
      list.push_back({{"ty", std::to_string(notice.type)},
                      {"title", words(notice.title)},
                      {"content", words(notice.content)}});
  return list.dump();
}

std::string UserCentre::LoginWeb(const std::string& body) {
  const json request = json::parse(body, nullptr, false);
  constexpr size_t kLongestName = 256;
  // Refused before Enter(), so that a malformed or overlong uuid leaves the accounts untouched.
  if (!request.is_object() || !request.contains("uuid") || !request["uuid"].is_string() ||
      request["uuid"].get_ref<const std::string&>().size() > kLongestName)
    return R"({"code":-1})";
  Accounts::Account& account = accounts_.Enter(request["uuid"].get<std::string>());
  // Each login replaces the token of the one before. This happens whatever answers.code says,
  // which is merely passed on.
  account.token = NewToken();
  account.login_time = clock_.Now();
  const std::string here = "http://127.0.0.1:" + std::to_string(http.Port());
  const int server = request.value("svrId", 0);
  // An unknown server is no error: its number goes back as it came, with an empty name.
  const auto chosen = std::ranges::find(answers.servers, server, &Server::id);
  return json{{"code", answers.code},
              {"ip", answers.gameHost},
              {"port", answers.gamePort},
              {"userId", account.player->actinfo().userid()},
              {"loginTime", account.login_time},
              {"loginToken", account.token},
              {"localIp", "127.0.0.1"},
              {"serverID", server},
              {"serverName", chosen == answers.servers.end() ? "" : chosen->name},
              {"desct", answers.desct},
              {"descc", answers.descc},
              {"maintainUrl", answers.maintainUrl},
              {"maintainImgUrl", answers.maintainImgUrl},
              {"resVersion", answers.resVersion},
              {"resUrl", answers.resUrl.empty() ? here : answers.resUrl},
              {"payNotifyUrl", here + "/usercenter/pay"}}
      .dump();
}

void UserCentre::Offer(Release release) {
  // Copied before the move, which may leave release.version empty.
  answers.resVersion = release.version;
  release_ = std::move(release);
}

HttpReply UserCentre::File(const std::string& path) const {
  constexpr std::string_view kBundles = "/Assetbundles/Android/";
  constexpr float kDownload = 1;  // seconds: else its progress would never be seen here
  if (!release_.version.empty() && path.starts_with(kBundles)) {
    const std::string name = path.substr(kBundles.size());
    if (name == "updateFiles") return {.body = release_.list};
    // A bundle that the release doesn't have is looked for in the folder below.
    if (const auto news = release_.bundles.find(name); news != release_.bundles.end())
      return {.body = news->second, .seconds = kDownload};
  }
  // Without its leading slash the path can be appended; an absolute one would replace resources_.
  // Normalizing moves any ".." that leads out to the front: "/a/../../b" becomes "../b" and gets a
  // 404.
  const std::filesystem::path relative = std::filesystem::path(path).relative_path().lexically_normal();
  if (resources_.empty() || relative.empty() || *relative.begin() == "..") return {.status = 404};
  std::ifstream file(resources_ / relative, std::ios::binary);
  // Opening a folder as a stream can succeed on Linux, hence the second question.
  if (!file || std::filesystem::is_directory(resources_ / relative)) return {.status = 404};
  std::stringstream body;
  body << file.rdbuf();
  return {.body = body.str()};
}

}  // namespace sandbox
