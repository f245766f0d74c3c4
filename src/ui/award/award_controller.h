#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/singleton.h"
#include "ui/award/award.h"

namespace Protocol {
class ItemRecord;
}

namespace Game {

class BaseLayer;
class IUIView;

using ItemRecords = google::protobuf::RepeatedPtrField<Protocol::ItemRecord>;

/// Shows awards, and has the names by which scripts and older callers take them; `Award` is the short way.
/// `Singleton<AwardController>`, main thread only.
///
/// An award is a chain of screens: an activation screen for every card that is new, the list of the rest,
/// what was converted because the player had it already, and at last the caller's callback. The bag holds the
/// award before the first screen opens (`flushBag`), the features hear of it after the last one has closed.
/// Every callback runs exactly once, however the screens are closed, and at once when there is nothing to
/// show. An award that comes while another is shown waits until that one is through; a screen whose scene
/// ends comes again in the lobby, unless another player has signed in.
class AwardController {
 public:
  using Card = NewCardActivatingModel::CardPtr;
  using OnChosen = std::function<void(int)>;

  // --- the bag. Refresh writes and tells, NotDispatchMessage only writes, DispatchMessage only tells.
  static void RefreshAward(const Protocol::CAwardMsg& award);
  static void RefreshAward(const Awards& awards);
  static void RefreshAward(const AwardResults& results);
  static void RefreshAward(const Protocol::ConvertMsg& conversion);
  static void RefreshAwardNotDispatchMessage(const Protocol::CAwardMsg& award);
  static void RefreshAwardNotDispatchMessage(const Awards& awards);
  static void RefreshAwardNotDispatchMessage(const Protocol::ConvertMsg& conversion);
  static void DispatchMessage(const Protocol::CAwardMsg& award);
  static void DispatchMessage(const Awards& awards);
  static void DispatchMessage(const Protocol::ConvertMsg& conversion);
  /// Tells of one item: the event of its kind with id, count and what was added.
  static void ExcuteDispatchMessage(ItemType itemType, int itemID, int itemNum, int addedNum);
  /// Writes and tells at once; gives what there is to show, none for no awards.
  static std::shared_ptr<AwardModel> OnRefreshAward(const Protocol::CAwardMsg& award);
  static std::shared_ptr<AwardModel> OnRefreshAward(const Awards& awards);
  static std::shared_ptr<AwardModel> OnRefreshAward(const AwardResults& results);

  // --- what the store-rating prompt wants to know; set until it or the next login clears them
  inline static bool ExistsNewGoldHeroCard = false;  // a gold hero that the player did not have
  inline static bool ExistsGoldCardRare = false;     // an award of rarity 4
  static void SetNewGoldHeroCard(const AwardModel& awardModel);
  static void SetGoldCardRare(const AwardModel& awardModel);
  static void OnClear();

  // --- showing
  using ModelPtr = std::shared_ptr<AwardModel>;
  void ShowCommonAward(const AwardResults& results, bool flushBag, const std::string& title,
                       bool convertPreview, Action callback = {});
  void ShowCommonAward(const Awards& awards, bool flushBag, const std::string& title, bool convertPreview,
                       Action callback = {});
  void ShowCommonAward(const Protocol::CAwardMsg& award, bool flushBag, const std::string& title,
                       Action callback = {});
  void ShowCommonAward(const ModelPtr& awardModel, const ConvertMsgs& convertMsgs, const std::string& title,
                       Action callback);
  /// An award in two parts, such as a box and what was in it.
  void ShowSegmentedAwards(int awardId, int multiAwardId, const AwardResults& part1,
                           const AwardResults& part2, const Awards& awards, Action callbackEvent);
  /// Dust turned into a card; the bag is written when the screen has closed.
  void ShowMergeAward(int itemId, const Awards& awards, bool flushBag, Action callback);
  void ShowMergeAward(int itemId, const AwardResults& results, bool flushBag, Action callback);
  static void ShowItemMergeLayer(int itemId, const ModelPtr& awardModel, Action callback);

  // What is no card has no reveal: where nothing else was drawn the list of awards tells it.
  /// The extra is what came with a draw besides its cards; id 0: nothing.
  static void ShowSingleDrawCardLayer(const AwardResults& results, CfgAwardItem extraAwardItem, bool flushBag,
                                      Action callback);
  static void ShowDrawCardsLayer(const AwardResults& results, bool flushBag, bool convertPreview,
                                 Action callback);
  static void ShowDrawCardsLayer(const Protocol::CAwardMsg& award, bool flushBag, Action callback);
  static void ShowDrawCardsLayer(const ModelPtr& awardModel, Action callback);
  /// The view of the drawn cards; none when it cannot be shown.
  static IUIView* ShowDrawCardsLayer(const AwardResults& results, CfgAwardItem extraAwardItem, int shopId,
                                     bool flushBag, Action callback);

  static void ShowAwardConvertOverviewLayer(const Protocol::ConvertMsg& convertMsg, bool flushBag,
                                            Action callback);
  static void ShowAwardConvertOverviewLayer(const ConvertMsgs& convertMsgs, Action callback);
  /// Without those of the little extra, which do not need telling.
  static ConvertMsgs LimitSpecialAwardConvert(const ConvertMsgs& convertMsgs);
  static void ShowItemListLayer(const ModelPtr& awardModel, const std::string& title, Action callback);

  // --- activation screens, one after the other. A new list drops what still waits.
  void Enqueue(Card card);
  Card Dequeue();  // none: all shown
  void ShowNewCardActivatingLayer(const std::vector<Card>& cards, Action callback);
  void DequeueNewActivatingCard(Action callback);
  /// None, and the callback at once, for a card without such a screen. The parent is what shows the card
  /// already: its screen opens over that, and does not wait until that has closed.
  static BaseLayer* ShowNewCardActivatingLayer(const Card& card, Action callback,
                                               engine::Component* parent = nullptr);

  // --- choosing one of several. Tips: shown in place of receiving.
  static void ShowSelectItemLayer(const ItemRecords& items, OnChosen callback, const std::string& tips = {});
  static void ShowSelectAwardLayer(int itemId, const ItemRecords& items, Action onEmptyCallBack,
                                   OnChosen callback, const std::string& tips, bool bottomTip, bool isSmall);
  /// What so many of this item may become; -1: it is a present that leaves the choice. Nobody is called when
  /// there is nothing to choose from, or nothing is chosen.
  static void ShowTargetedChoice(int itemId, int itemNum, OnChosen callback);

 private:
  std::deque<Card> newCardActivatingQueue;
  int list_ = 0;  // which one is in the queue
};

}  // namespace Game
