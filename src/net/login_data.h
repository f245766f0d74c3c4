#pragma once

#include <string_view>
#include <vector>

namespace Protocol {
class response1002;
}

namespace Game {

/// The login reply fills the models of all features, each step reading what the ones before it have filled.
/// login_data.cpp keeps the order; a feature enters its steps in its own source file, where `pyr` is always
/// there (but for MarqueeModel.Parse, which every reply runs):
///
///   static const AtLogin kCards("CardModel.InitCardInfos", [](const Protocol::response1002& reply) {
///     Singleton<CardModel>::Ref().InitCardInfos(reply.pyr().cards());
///   });
///
/// Records that may be missing (`standard`, `ranking`, `newArena`, `active`, `newPeak`) are asked for with
/// `has_...()`: without one the model keeps what it has.
struct AtLogin {
  using Step = void (*)(const Protocol::response1002&);
  AtLogin(std::string_view name, Step step);
};

/// Runs the steps that have been entered.
void FillModels(const Protocol::response1002& reply);

}  // namespace Game
