#pragma once

#include <memory>
#include <string>

#include "cards/comments/card_comment_model.h"
#include "engine/core/event.h"
#include "model/cards/card_events.h"
#include "net/reply_action.h"
#include "ui/award/award_model.h"

namespace Protocol {
class response1306;
}

namespace Game {

/// What the player does with the cards of the collection: `Singleton<CardController>`.
class CardController {
 public:
  static constexpr int PID1301 = 1301, PID1303 = 1303, PID1304 = 1304, PID1305 = 1305, PID1306 = 1306,
                       PID1307 = 1307, PID1308 = 1308, PID4000 = 4000, PID4001 = 4001, PID4002 = 4002,
                       PID4003 = 4003, PID4004 = 4004, PID4005 = 4005;

  static constexpr auto EventCardUpgrade = kCardUpgraded;
  static constexpr auto EventRefreshCard = kCardGained;
  static constexpr auto EventRefreshSkin = kSkinChanged;
  static constexpr auto CardOverFlowConvertSuccessEvent = kSurplusConverted;
  using HeroRank = std::shared_ptr<const Protocol::response1306>;
  static constexpr engine::Event<HeroRank> EventRefreshHeroRank{"CardController.OnRefreshHeroRank"};

  // Comments, with the card first. Those about the player's own one bring it, or none.
  using Comment = CardCommentModel::Item;
  static constexpr engine::Event<int, CardCommentType> RefreshCommentListEvent{
      "CardController.RefreshCommentListEvent"};
  static constexpr engine::Event<> LoadMoreCommentsEvent{"CardController.LoadMoreCommentsEvent"};
  static constexpr engine::Event<int, Comment> PostCommentSucceedEvent{
      "CardController.PostCommentSucceedEvent"};
  static constexpr engine::Event<int, Comment> MyCommentChangedEvent{"CardController.MyCommentChangedEvent"};
  static constexpr engine::Event<int, Comment> QueryMyCommentEvent{"CardController.QueryMyCommentEvent"};
  /// Whose it was, and where it stood in the list (-1: nowhere).
  static constexpr engine::Event<int, int, int> RemoveCardComment{"CardController.RemoveCardComment"};
  /// Whose, whether the player likes it now, and how many do.
  static constexpr engine::Event<int, int, bool, int> CardCommentLikesChanged{
      "CardController.CardCommentLikesChanged"};

  /// A hero gains a level ...
  void OnReq1301(const std::string& roleUID, ReplyAction action = {});
  /// ... or equipment does.
  void OnReq1303(int id, ReplyAction action = {});
  /// The hero puts on this skin; 0: the first one.
  void OnReq1304(const std::string& roleUID, int skinID, ReplyAction action = {});
  /// Copies that no level needs any more become something else.
  void OnReq1305(int itemID, ReplyAction action = {});
  /// Who plays a hero best.
  void OnReq1306(const std::string& month, int id, ReplyAction action = {});
  /// What a card's stars have earned.
  void OnReq1307(int cardID, int ty, ReplyAction action = {});

  // --- comments on cards: write, change, tear up, read the own one, like, read a page
  void OnReq4000(int cardId, const std::string& comment, ReplyAction action = {});
  void OnReq4001(int cardId, const std::string& comment, ReplyAction action = {});
  void OnReq4002(int cardId, ReplyAction action = {});
  void OnReq4003(int cardId, ReplyAction action = {});
  void OnReq4004(int cardId, int commentId, bool likeOp, ReplyAction action = {});
  void OnReq4005(int cardId, CardCommentType searchType, int pageIndex, ReplyAction action = {});

  // --- screens
  /// Everything about a card.
  static void ShowCardDetailInfoLayer(const std::shared_ptr<BaseCard>& baseCard);
  /// What the next level brings and costs. `preview`: only shows it.
  static void ShowCardUpgradeDialog(int id, bool preview);
  static void ShowHeroSkinDialog(int heroID);

  /// The next scene has the tiles of the first cards ready.
  static void AddPreLoadCommonCardItem();
};

}  // namespace Game
