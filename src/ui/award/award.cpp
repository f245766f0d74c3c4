/*
 * Turns a server message about something granted or taken into writes to the bag, events for the
 * features and screens for the player. Each constructor copies the messages into storage that
 * copies of an Award share. Present runs the whole chain, Take only the bag and the events. The
 * bag is written before anything is told, because the totals that are told are read back from it.
 */
#include "ui/award/award.h"

#include "foundation/message_center.h"
#include "model/player/item_model.h"
#include "model/player/player_events.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/award_controller.h"
#include "ui/parts/resource_anim_controller.h"

namespace Game {

namespace {

/// What is held of an item now, and how much of it came. More may have come, or gone, while he looked at it.
void TellOf(const Protocol::AwardMsg& real, const Protocol::AwardMsg& origin) {
  // An award without a bag item, or with an id the item table lacks, tells nobody. With 10 held
  // and 5 granted, the features hear 15 and 5 once Keep has run.
  const auto* item = real.has_bagitem() ? Cfg_Item_JsonReader::GetConfig(real.bagitem().itemid()) : nullptr;
  if (item)
    AwardController::ExcuteDispatchMessage(item->GetItemType(), item->itemId,
                                           Singleton<ItemModel>::Ref().GetNum(item->itemId),
                                           origin.bagitem().itemnum());
}

}  // namespace

Award::Award(const Protocol::CAwardMsg& award) : messages_(std::make_shared<Awards>()), gladdens_(false) {
  // A message with none of the three parts is not stored, so IsNothing holds and Show goes
  // straight to its callback.
  if (award.has_originaward() || award.has_realaward() || award.has_convertmsg()) *messages_->Add() = award;
  model_->Init(award);
}

Award::Award(const Awards& awards) : messages_(std::make_shared<Awards>(awards)) {
  model_->Init(awards);
}

Award::Award(const AwardResults& results) : messages_(std::make_shared<Awards>()) {
  for (const Protocol::AwardResult& result : results)
    if (result.has_award()) *messages_->Add() = result.award();
  model_->Init(results);
}

Award::Award(const Protocol::ConvertMsg& conversion)
    : messages_(std::make_shared<Awards>()), gladdens_(false) {
  *messages_->Add()->mutable_convertmsg() = conversion;
}

bool Award::IsNothing() const {
  return messages_->empty();
}

const Award& Award::Keep() const {
  Singleton<ItemModel>::Ref().ParseAwards(*messages_);
  return *this;
}

void Award::Tell() const {
  for (const Protocol::CAwardMsg& award : *messages_) {
    if (!award.has_convertmsg()) {
      TellOf(award.realaward(), award.originaward());
      continue;
    }
    const Protocol::ConvertMsg& conversion = award.convertmsg();
    TellOf(conversion.realaward(), conversion.originaward());
    TellOf(conversion.torealaward(), conversion.tooriginaward());
  }
}

void Award::Take() const {
  Keep().Tell();
}

void Award::Present(const Action& then, const std::string& title, bool conversions) const {
  // Mark comes before Keep: it looks for a hero the bag lacks, and after the write a new one would
  // count as owned.
  Mark();
  Keep();
  // The copy shares the messages and the model, so they outlive a temporary Award until the last
  // screen has closed.
  Show(title, conversions, [award = *this, then] {
    award.Tell();
    if (then) then();
  });
}

bool Award::LetFly(const Action& landed) const {
  // Once a flight has started, nothing is told here; only the fallback below tells and runs landed
  // itself.
  if (!IsNothing() && Singleton<ResourceAnimController>::Ref().Play((*messages_)[0], landed)) return true;
  Tell();
  MessageCenter::DispatchMessage(kWarOrderChanged);  // applause is counted there
  if (landed) landed();
  return false;
}

void Award::Show(const std::string& title, bool conversions, const Action& then) const {
  if (!IsNothing())
    Singleton<AwardController>::Ref().ShowCommonAward(model_, conversions ? Conversions() : ConvertMsgs(),
                                                      title, then);
  else if (then)
    then();
}

void Award::Mark() const {
  if (!gladdens_) return;
  AwardController::SetNewGoldHeroCard(*model_);
  AwardController::SetGoldCardRare(*model_);
}

ConvertMsgs Award::Conversions() const {
  ConvertMsgs conversions;
  for (const Protocol::CAwardMsg& award : *messages_)
    if (award.has_convertmsg()) *conversions.Add() = award.convertmsg();
  return conversions;
}

}  // namespace Game
