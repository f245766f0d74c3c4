/*
 * The parts of the comments screen. UICardCommentItemBase fills what a short row and the full view
 * have in common and leaves the words to its subclasses; the row reports taps to its owner, and
 * the detail view adds editing and removal. UICardCommentView holds the state they depend on: the
 * card, the order and the comment that lies open. Rows and detail view hear of likes by
 * themselves, without going through the list view.
 */
#pragma once

#include <functional>
#include <string>

#include "cards/card_controller.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "model/people/social_events.h"
#include "net/connection_events.h"
#include "ui/parts/paged_view.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Game {

/// One comment: who wrote it when, the words, and who likes it.
class UICardCommentItemBase : public engine::Component {
 public:
  using Comment = CardCommentModel::Item;

  void Init(int cardId, const Comment& comment);
  void OnLikeButtonClicked();
  void OnAvatarClicked();  // who is he?

  void OnDestroy() override;

  /// "3 days ago", put into `format`.
  static std::string TimeText(int time, const std::string& format);

 protected:
  // Needs comment_ to be set; its callers test that first. An override has to call this one too,
  // or the common fields keep the last comment's contents.
  virtual void InitUI();
  // Called from InitUI, so the subclass decides how much of the words is shown.
  virtual void SetContentTxt(const std::string& content) = 0;

  int cardId_ = 0;
  // Shared with whoever passed it in, so a change made here is seen there too. Null until Init has
  // been given one.
  Comment comment_;
  engine::Ref<engine::Text> ContentTxt;

 private:
  void OnCardCommentLikesChanged(int cardId, int commentId, bool liked, int likes);
  // Apart from InitUI, so that a like redraws just the number and the mark.
  void ShowLikes();

  engine::Ref<engine::Text> TimeTxt, LikeNumTxt;
  // LikeEffectObj is optional and has to be tested before use; the other three are used without a
  // test.
  engine::Ref<engine::Object> AvatarTrans, PlayerNameRoot, Liked, LikeEffectObj;
  engine::Ref<PlayerAvatar> avatar_;
  PlayerNameFactory::Holder name_;

  DESCRIBE(UICardCommentItemBase, engine::Component,
           FIELDS(ContentTxt, TimeTxt, LikeNumTxt, AvatarTrans, PlayerNameRoot, Liked),
           OPTIONAL(LikeEffectObj), METHODS(OnLikeButtonClicked, OnAvatarClicked),
           EVENTS(OnCardCommentLikesChanged, CardController::CardCommentLikesChanged))
};

/// A row of the list: only the first words.
class UICardCommentItem : public UICardCommentItemBase {
 public:
  // The row only reports the tap; the view knows what lies open and so decides whether to open or
  // close.
  std::function<void(const Comment&)> onTapped;

  void SetOpen(bool open) { Glow->SetActive(open); }
  void OnClick() {
    if (onTapped) onTapped(comment_);
  }

 private:
  void SetContentTxt(const std::string& content) override;

  engine::Ref<engine::Object> Glow;

  DESCRIBE(UICardCommentItem, UICardCommentItemBase, FIELDS(Glow), METHODS(OnClick))
};

/// All of it. Its author may change it here, or tear it up.
class UICardCommentDetailView : public UICardCommentItemBase {
 public:
  void OnEditClicked();
  void OnDeleteClicked();

 private:
  void InitUI() override;
  void SetContentTxt(const std::string& content) override;
  // Takes the change only if card and author are those of the comment now shown.
  void OnCommentChanged(int cardId, const Comment& comment);

  engine::Ref<engine::Text> StarTips, StarTxt, EditTimeTxt;
  // Active only when the comment shown is the player's own.
  engine::Ref<engine::Object> MyButtons;

  DESCRIBE(UICardCommentDetailView, UICardCommentItemBase, FIELDS(StarTips, StarTxt, EditTimeTxt, MyButtons),
           METHODS(OnEditClicked, OnDeleteClicked),
           EVENTS(OnCommentChanged, CardController::MyCommentChangedEvent))
};

/// What players say about a card, in one of four orders.
class UICardCommentView : public UIView<UICardCommentView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::UI_Lobby_Card_Comments_View;
  using Comment = CardCommentModel::Item;

  /// To write a comment, or to change this one.
  static void ShowPostCardCommentLayer(int cardId, const std::string& comment);

  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override;
  void OnDestroy() override;

  void OnOrderClicked();
  void OnEditMyCommentClicked();

 private:
  void OnReconnected();  // answers may have gone with the line
  void RefreshList();
  void ShowRows(bool reset);
  void ShowCount();
  void Open(const Comment& comment);  // none: closes

  void OnRefreshCommentList(int cardId, CardCommentType searchType);
  void OnPostCommentSucceed(int cardId, const Comment& comment);
  void OnQueryMyComment(int cardId);
  void OnMyCommentChanged(int cardId);
  void OnRemoveComment(int cardId, int userId, int place);
  void OnSearchSocialEvent(engine::Args found);

  int cardId_ = 0;
  // OnEnter does not reset it, so the order picked last also holds for the next card entered.
  CardCommentType searchType_ = CardCommentType::History;
  // Set by RefreshList and cleared when a first page in the wanted order comes; it tells
  // OnReconnected whether to ask again.
  bool waits_ = false;  // for their first page
  // The same object that Detail shows; null while that is closed.
  Comment open_;
  engine::Color NormalColor{0.5f, 0.5f, 0.5f, 1}, HighlightColor = engine::Color::White;
  engine::Ref<PagedView> Comments;
  engine::Ref<engine::Text> OrderTxt, CountTxt, MyCommentTxt;
  engine::Ref<UICardCommentDetailView> Detail;

  // In EVENTS a handler stands before the message it answers. LoadMoreCommentsEvent goes to
  // ShowCount, so for a later page this view renews just the number.
  DESCRIBE(UICardCommentView, IUIView,
           FIELDS(NormalColor, HighlightColor, Comments, OrderTxt, CountTxt, MyCommentTxt, Detail),
           METHODS(OnOrderClicked, OnEditMyCommentClicked),
           EVENTS(OnRefreshCommentList, CardController::RefreshCommentListEvent, ShowCount,
                  CardController::LoadMoreCommentsEvent, OnPostCommentSucceed,
                  CardController::PostCommentSucceedEvent, OnQueryMyComment,
                  CardController::QueryMyCommentEvent, OnMyCommentChanged,
                  CardController::MyCommentChangedEvent, OnRemoveComment, CardController::RemoveCardComment,
                  OnSearchSocialEvent, kSocialFound, OnReconnected, kReconnected))
};

}  // namespace Game
