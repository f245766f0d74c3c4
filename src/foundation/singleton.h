#pragma once

#include <memory>
#include <vector>

namespace Game {

/// The one instance of `T`: made on first use, on the main thread, and kept until the process ends.
/// Every controller, model and plain manager is reached through it:
///
///   Singleton<MailController>::Ref().OnReq1801();
template <class T>
class Singleton {
 public:
  Singleton() = delete;

  static T& Ref() {
    if (!s_instace) s_instace = new T;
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
