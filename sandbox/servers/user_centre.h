#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "sandbox/servers/accounts.h"
#include "sandbox/servers/clock.h"
#include "sandbox/servers/http_server.h"
#include "sandbox/servers/release.h"

namespace sandbox {

class Store;

/// Stand-in for the user centre and the resource server: server list, web login, bundles.
class UserCentre {
 public:
  struct Server {
    int id;
    std::string name;
    int status = 1;
  };
  struct Notice {
    int type;  // 1 notice, 2 event, 3 special
    std::string title;
    std::string content;
    std::string language;  // how those begin to whom it is told: "Chinese"; empty: everybody
  };
  /// What it says to everyone; change it on the loop.
  struct Answers {
    std::vector<Server> servers = {{1, "内网"}};
    int iswhitelist = 0;  // 1: a tester, who sees the build number
    int isLog = 1;
    int debugInfo = 0;
    std::string obbUrl;

    int code = 1;  // of the web login: 1 come in, 20 maintenance, 30 and 40 updates, -1 and -2 stay out
    std::string desct;
    std::string descc;
    std::string maintainUrl;
    std::string maintainImgUrl;
    std::string resVersion;  // another one than the client has makes it update
    std::string resUrl;      // empty: here
    std::string gameHost = "127.0.0.1";
    int gamePort = 0;

    std::vector<Notice> notices;
    std::optional<int> giftCode;  // to every gift code: 0 received, else an error code; none: as it deserves
  };

  /// `resources` is what the resource server hands out: a folder as the packer writes it.
  UserCentre(Loop& loop, const Clock& clock, uint16_t port, Accounts& accounts, Store& store,
             std::filesystem::path resources);
  /// Once it has all its pages. Who comes earlier waits.
  void LetIn();

  /// Everybody who signs in from now on is asked to take it.
  void Offer(Release release);

  Answers answers;
  /// What features answer here, by the path of the request.
  std::map<std::string, HttpServer::Handler> pages;
  HttpServer http;

 private:
  HttpReply Answer(const HttpRequest& request);
  std::string ServerList() const;
  std::string Notices(const std::string& body) const;
  std::string LoginWeb(const std::string& body);
  HttpReply File(const std::string& path) const;

  const Clock& clock_;
  Accounts& accounts_;
  Store& store_;
  std::filesystem::path resources_;
  Release release_;
};

}  // namespace sandbox
