#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/ref.h"
#include "engine/core/value.h"

namespace Game {

struct Product;

/// Everything that costs real money is paid here: `Singleton<Payment>`.
///
///   Singleton<Payment>::Ref().Pay({.recharge = row->id}, {this, [this](bool paid) { ... }});
///
/// A waiting icon covers the screen until the goods or a refusal come. After a minute it goes with a word
/// about it; whatever comes later still counts. The goods themselves are a message of the server.
class Payment {
 public:
  struct Goods {
    int recharge = 0;      // a row of the recharge table
    int shop = 0;          // the parcel that it buys; 0: the recharge itself
    bool monthly = false;  // paid month by month
    bool operator==(const Goods&) const = default;
  };
  /// Once for each order that was begun, unless its owner is gone. `paid`: the goods come.
  struct Answer {
    Answer() = default;
    Answer(engine::Owner owner, std::function<void(bool paid)> call)
        : owner(std::move(owner)), call(std::move(call)) {}
    engine::Owner owner;
    std::function<void(bool paid)> call;
  };

  /// False: nothing was begun. It is not on sale, was tapped twice within three seconds, or has been paid for
  /// and is still on its way; or there is no service to pay with, and the player was told so.
  bool Pay(const Goods& goods, Answer answer = {});
  /// Paid for less than a minute ago, and not here yet: it can't be bought again until then.
  bool IsOnItsWay(const Goods& goods) const;
  /// The server has delivered a recharge.
  void Delivered(int recharge);

 private:
  struct Order {
    Goods goods;
    std::shared_ptr<Product> product;
    Answer answer;
    double paid_at = 0;  // 0: not yet
    bool is_delivered = false;
  };
  void OnPaymentCallbackEvent(const std::string& status, const std::string& id, bool paid);

  std::vector<Order> orders_;  // oldest first
  Goods latest_;               // and when it was accepted; these times are real seconds
  double accepted_at_ = -1e9;
};

}  // namespace Game
