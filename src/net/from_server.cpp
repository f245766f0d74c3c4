/*
 * Maps message numbers to handlers that FromServer objects enter as they are constructed. The
 * tables are function-local statics, made at first use, so the order in which static objects are
 * initialised does not matter.
 */
#include "net/from_server.h"

#include <unordered_map>

namespace Game {
namespace {

// Features enter theirs while the program's static objects are made.
std::unordered_map<int, OnMessage>& Entered() {
  static std::unordered_map<int, OnMessage> entered;
  return entered;
}
std::vector<int>& Twice() {
  static std::vector<int> numbers;
  return numbers;
}

}  // namespace

FromServer::FromServer(int number, OnMessage hear) {
  // emplace leaves an existing entry untouched and reports false.
  if (!Entered().emplace(number, std::move(hear)).second) Twice().push_back(number);
}

const OnMessage* FromServer::Find(int number) {
  const auto found = Entered().find(number);
  return found == Entered().end() ? nullptr : &found->second;
}

const std::vector<int>& FromServer::Doubled() {
  return Twice();
}

}  // namespace Game
