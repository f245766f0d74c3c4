#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace Game {

/// All singletons that there are. Only tests take them together: each starts the game anew, in one process.
class Singletons {
 public:
  static void DelAll() {
    for (const auto del : std::exchange(Dels(), {})) del();
  }

 private:
  template <class T>
  friend class Singleton;
  static std::vector<void (*)()>& Dels() {
    static auto& dels = *new std::vector<void (*)()>;
    return dels;
  }
};

/// The one instance of `T`: made on first use, on the main thread, and kept until the process ends.
/// Every controller, model and plain manager is reached through it:
///
///   Singleton<MailController>::Ref().OnReq1801();
template <class T>
class Singleton {
 public:
  Singleton() = delete;

  static T& Ref() {
    if (!s_instace) {
      s_instace = new T;
      Singletons::Dels().push_back(&Del);
    }
    return *s_instace;
  }
  static T& Create() { return Ref(); }

  /// The next `Ref()` makes a fresh one. The old one stays valid for whoever still holds it.
  static void Del() {
    if (s_instace) dropped_.emplace_back(s_instace);
    s_instace = nullptr;
  }

 private:
  inline static T* s_instace = nullptr;
  inline static auto& dropped_ = *new std::vector<std::unique_ptr<T>>;
};

}  // namespace Game
