#pragma once

#include <string_view>
#include <vector>

#include "foundation/singleton.h"

namespace Game {

/// Some singletons must exist before there is any connection; and a logout clears some of the models. Those
/// in start_up.cpp keep their order, all others follow. A feature enters its type in its own source file:
///
///   static const AtStart<MomentModel> kMomentsStart("MomentModel");
///   static const AtLogout kShopForgets("ShopModel", [] { Singleton<ShopModel>::Ref().Clear(); });
class StartUp {
 public:
  using Step = void (*)();
  static void Enter(std::string_view name, Step touch);
  static void EnterLogout(std::string_view name, Step clear);

  /// Makes the singletons that listen from the start.
  static void TouchSingletons();
  /// At a logout, and when everything is loaded anew after an update.
  static void ClearModels();

  /// The names that are due and that nobody has entered.
  static std::vector<std::string_view> Missing();
};

template <class T>
struct AtStart {
  explicit AtStart(std::string_view name) {
    StartUp::Enter(name, [] { Singleton<T>::Ref(); });
  }
};

struct AtLogout {
  AtLogout(std::string_view name, StartUp::Step clear) { StartUp::EnterLogout(name, clear); }
};

}  // namespace Game
