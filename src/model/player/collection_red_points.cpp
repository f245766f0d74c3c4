/*
 * Registers, through the constructors of its static objects, what lights the collection's red
 * points and what puts them out. The leaves keep no count of their own: their functions ask the
 * models, and the events listed with them name the changes after which the answer may differ. The
 * table at the end serves the other direction, taking one item that the player has seen out of its
 * model's new ones.
 */
#include <vector>

#include "config/item_tables.h"
#include "foundation/singleton.h"
#include "model/cards/card_events.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"
#include "model/player/item_model.h"
#include "model/player/player_events.h"
#include "model/player/red_point_events.h"
#include "model/player/red_point_model.h"

// What the red points of the collection count, and what is forgotten once the player has looked at it.

namespace Game {
namespace {

const RedPointLeaf kCards(
    RedPointConst::cardUpCollect,
    [] {
      const CardModel& cards = Singleton<CardModel>::Ref();
      // This count hides all the others: with 2 here and 3 new cards the point is green and says
      // 2. The 3 are added to the remaining marks only once this is 0.
      if (const int better = cards.GetRedPointNum(); better > 0)
        return RedPoint{RedPointType::GreenImgAndNum, better};
      const RedPointModel& marks = Singleton<RedPointModel>::Ref();
      return RedPoint{RedPointType::Img,
                      cards.GetNewAddCardNum() + marks.GetRedPointNumByRedPosType(RedPosType::Collection) +
                          marks.GetHeroUnlockVoicesRedPointNum() + marks.GetHeroSkinsRedPointNum() +
                          marks.GetHeroIllustrationRedPointNum()};
    },
    kMarksChanged, kEntriesChanged, kCardGained, kCardUpgraded, kSurplusConverted, kHoldingsChanged,
    kCollectableUnlocked, kTalentForgotten);

// The type is a template argument, so the function inside needs no capture and all these leaves
// share one list of events.
template <CollectingType type>
struct NewLooks : RedPointLeaf {
  explicit NewLooks(std::string_view path)
      : RedPointLeaf(
            path, [] { return RedPoint{RedPointType::Img, CollectingModel::GetRedPointNum(type)}; },
            kMarksChanged, kCardGained, kHoldingsChanged, kCollectableUnlocked) {}
};
const NewLooks<CollectingType::CardBack> kCardBacks(RedPointConst::cardBack);
const NewLooks<CollectingType::Emoji> kEmojis(RedPointConst::emoji);
const NewLooks<CollectingType::Tombstone> kMonuments(RedPointConst::monument);
const NewLooks<CollectingType::Avatar> kAvatars(RedPointConst::playerAvatar);
const NewLooks<CollectingType::AvatarFrame> kFrames(RedPointConst::playerAvatarFrame);

template <ItemType type>
void ForgetItem(int item, const std::vector<int>&) {
  Singleton<ItemModel>::Ref().RemoveNewAddCard(type, item);
}
// Cards are forgotten in CardModel, the other kinds in ItemModel. The two enums differ in names:
// Face goes with Emotion, CardBg with CardBack.
const RedPointSeen kSeenCollections[] = {
    {RedPosType::Collection,
     [](int card, const std::vector<int>&) { Singleton<CardModel>::Ref().RemoveNewAddCard(card); }},
    {RedPosType::Avatar, ForgetItem<ItemType::Avatar>},
    {RedPosType::AvatarFrame, ForgetItem<ItemType::AvatarFrame>},
    {RedPosType::Face, ForgetItem<ItemType::Emotion>},
    {RedPosType::CardBg, ForgetItem<ItemType::CardBack>},
    {RedPosType::Monument, ForgetItem<ItemType::Monument>},
    {RedPosType::FlashCard, ForgetItem<ItemType::FlashCard>}};

}  // namespace
}  // namespace Game
