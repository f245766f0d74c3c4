#include "net/login_model.h"

namespace Game {

LoginModel::LoginModel() = default;

const LoginModel::ServerInfo* LoginModel::FindServerInfo(std::string_view name) const {
  for (const ServerInfo& server : ServerInfos)
    if (server.name == name) return &server;
  return nullptr;
}

}  // namespace Game
