#pragma once

#include <memory>
#include <string>

#include "ui/award/award_model.h"
#include "ui/stack/bundle.h"

namespace Protocol {
class ConvertMsg;
}

namespace Game {

using ConvertMsgs = google::protobuf::RepeatedPtrField<Protocol::ConvertMsg>;

/// What the server has granted, or taken as a price, in whichever message it came.
///
///   Award(reply.cost()).Take();
///   Award(reply.awards()).Present([] { MessageCenter::DispatchMessage(kBought); });
///
/// It is made before the bag holds it: what the bag lacks then is new to the player, and shows itself. Every
/// callback runs exactly once, and at once when there is nothing to show.
class Award {
 public:
  explicit Award(const Protocol::CAwardMsg& award);
  explicit Award(const Awards& awards);
  explicit Award(const AwardResults& results);
  explicit Award(const Protocol::ConvertMsg& conversion);

  bool IsNothing() const;

  /// Into the bag; the features hear of it at once.
  void Take() const;
  /// Into the bag and onto the screen; the features hear of it when the last screen has closed.
  void Present(const Action& then = {}, const std::string& title = {}, bool conversions = true) const;

  // The single steps.
  const Award& Keep() const;  // into the bag, without a word
  void Tell() const;          // to the features
  /// The first of it flies to its counter. False: no screen has asked for a flight, and the counter just
  /// changes.
  bool LetFly(const Action& landed = {}) const;
  /// A screen for every card that is new, the list of the rest, and what was converted because the player had
  /// it already.
  void Show(const std::string& title, bool conversions, const Action& then) const;
  /// For the store-rating prompt: whether there was something to be glad of.
  void Mark() const;

  const Awards& Messages() const { return *messages_; }
  const std::shared_ptr<AwardModel>& Model() const { return model_; }
  ConvertMsgs Conversions() const;

 private:
  std::shared_ptr<Awards> messages_;
  std::shared_ptr<AwardModel> model_ = std::make_shared<AwardModel>();
  bool gladdens_ = true;  // prices and conversions don't
};

}  // namespace Game
