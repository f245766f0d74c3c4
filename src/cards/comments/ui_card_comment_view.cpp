/*
 * Draws the comments on one card: a paged list of shortened rows, one comment opened in full, and
 * the player's own. Taps send requests through CardController, and the display follows when its
 * messages come back with the model already updated. The order picked is kept in searchType_; a
 * first page in another order makes the view ask again for its own. Items are shared by pointer
 * with the model, so what is written into one is seen wherever it is held.
 */
#include "cards/comments/ui_card_comment_view.h"

#include <algorithm>
#include <utility>

#include "cards/comments/ui_card_post_comment.h"
#include "cards/details/ui_card_detail_info_layer.h"
#include "engine/ui/scroll_view.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "foundation/utility.h"
#include "model/people/requests.h"
#include "model/player/player_model.h"
#include "ui/dialogs/doors.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UICardCommentItemBase)
DESCRIBED(UICardCommentItem)
DESCRIBED(UICardCommentDetailView)
DESCRIBED(UICardCommentView)

namespace {

std::string Word(int number) {
  return LanguageMgr::LanguageUI("UI_Lobby_InfoContent_Prefab_" + std::to_string(number));
}

bool IsMine(const CardCommentModel::Item& comment) {
  return comment && comment->CommentId == Singleton<PlayerModel>::Ref().AccountInfo.userId;
}

}  // namespace

// ---- One comment ----

void UICardCommentItemBase::Init(int cardId, const Comment& comment) {
  cardId_ = cardId;
  comment_ = comment;
  // The component is filled again for other comments, and the effect of the last like must not
  // show on the next.
  if (LikeEffectObj) LikeEffectObj->SetActive(false);
  if (comment_) InitUI();
}

void UICardCommentItemBase::InitUI() {
  // Made once and kept for later comments; if it could not be made, the next Init tries again.
  if (!avatar_)
    avatar_ = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, AvatarTrans.Get());
  if (avatar_) {
    avatar_->Init(comment_->AvatarID, comment_->AvatarFrameID);
    avatar_->SetClickAction([this](PlayerAvatar*) { OnAvatarClicked(); });
  }
  PlayerNameFactory::OnCreatePlayerName(name_, PlayerNameRoot.Get(), comment_->NickName, comment_->CommentId,
                                        18, "#754727");
  TimeTxt->SetText(TimeText(comment_->PublishTime, Word(14)));
  SetContentTxt(comment_->Comment);
  ShowLikes();
}

void UICardCommentItemBase::ShowLikes() {
  LikeNumTxt->SetText(std::to_string(comment_->Likes));
  Liked->SetActive(comment_->IsLike);
}

std::string UICardCommentItemBase::TimeText(int time, const std::string& format) {
  constexpr int64_t kDay = 86400, kMonth = 30, kYear = 365;
  const int64_t days = (Singleton<TimeTools>::Ref().GetServerTime() - time) / kDay;
  // Rounds up to the period that has begun: 30 days give 59/30 = 1 month, 45 days give 74/30 = 2,
  // and 400 days give 764/365 = 2 years. Below 30 days TimeTools finds the words.
  const auto begun = [&](int64_t length) { return (days + length - 1) / length; };
  const std::string text =
      days >= kYear    ? Format(LanguageMgr::LanguageUI("common_time_format_a-few-years-ago"), begun(kYear))
      : days >= kMonth ? Format(LanguageMgr::LanguageUI("common_time_format_a-few-months-ago"), begun(kMonth))
                       : TimeTools::TimeText(time);
  return format.empty() ? text : Format(format, text);
}

void UICardCommentItemBase::OnLikeButtonClicked() {
  // Asks for the opposite of the present state and leaves the display alone until the answer
  // comes.
  if (comment_) Singleton<CardController>::Ref().OnReq4004(cardId_, comment_->CommentId, !comment_->IsLike);
}

void UICardCommentItemBase::OnCardCommentLikesChanged(int cardId, int commentId, bool liked, int likes) {
  if (!comment_ || cardId != cardId_ || commentId != comment_->CommentId) return;
  // Set, not counted: comment_ may be the very object GiveALike has already changed, and counting
  // again would turn 5 into 7 instead of 6.
  if (likes >= 0) {
    comment_->IsLike = liked;
    comment_->Likes = likes;
  } else if (comment_->IsLike != liked) {  // it lies open, but the list has turned to others
    // The model did not hold it, so it is counted here; the test of IsLike keeps a repeated answer
    // from counting twice.
    comment_->Like(liked);
  }
  ShowLikes();
  if (LikeEffectObj) LikeEffectObj->SetActive(liked);
  if (liked) AudioMgr::PlayEffect("ItemGet");
}

void UICardCommentItemBase::OnAvatarClicked() {
  if (comment_ && !IsMine(comment_)) LookUp(comment_->CommentId);
}

void UICardCommentItemBase::OnDestroy() {
  if (avatar_) avatar_->DoRecycle();
  PlayerNameFactory::OnReleasePlayerName(name_);
}

void UICardCommentItem::SetContentTxt(const std::string& content) {
  // Counted in letters, not bytes, so that no UTF-8 letter is cut in half.
  constexpr size_t SHORT_REVIEW_LENGTH = 27;
  size_t letters = 0, end = 0;
  for (; end < content.size(); ++end) {
    // Continuation bytes look like 10xxxxxx and are not counted. The loop stops at the first byte
    // of the 28th letter: 30 letters of three bytes are cut at byte 81, while exactly 27 letters
    // run to the end and get no dots.
    const bool begins = (static_cast<unsigned char>(content[end]) & 0xC0) != 0x80;
    if (begins && letters++ == SHORT_REVIEW_LENGTH) break;
  }
  ContentTxt->SetText(
      end == content.size() ? content : content.substr(0, end) + LanguageMgr::LanguageUI("common_dots"));
}

// ---- All of it ----

void UICardCommentDetailView::InitUI() {
  UICardCommentItemBase::InitUI();
  StarTxt->SetText(std::to_string(comment_->Star));
  StarTips->SetText(Format(Word(16), Singleton<CardModel>::Ref().GetCardName(cardId_)));
  EditTimeTxt->SetText(TimeText(comment_->EditTime, Word(15)));
  MyButtons->SetActive(IsMine(comment_));
}

void UICardCommentDetailView::SetContentTxt(const std::string& content) {
  ContentTxt->SetText(content);
  // Otherwise a long comment could open at the place to which the one before it had been scrolled.
  if (auto* view = ContentTxt->Object().GetAbove<engine::ScrollView>()) view->ScrollToStart();
}

void UICardCommentDetailView::OnCommentChanged(int cardId, const Comment& comment) {
  // The new words are copied into the object held here, since ParseMyComment has put another one
  // into the model. The list view's open_ points to this same object and so stays in step.
  if (cardId != cardId_ || !comment || !comment_ || comment->CommentId != comment_->CommentId) return;
  *comment_ = *comment;
  InitUI();
}

void UICardCommentDetailView::OnEditClicked() {
  // The month of publishing decides, not that of the last edit.
  if (!Singleton<TimeTools>::Ref().IsCurMonth(comment_->PublishTime))
    return ToastManage::MakeUIText(Word(26));
  UICardCommentView::ShowPostCardCommentLayer(cardId_, comment_->Comment);
}

void UICardCommentDetailView::OnDeleteClicked() {
  // Confirming only sends the request; the comment leaves the screen when OnRemoveComment hears
  // the answer.
  UITools::ShowConfirm(LanguageMgr::LanguageUI("system_1"), Word(24), LanguageMgr::LanguageUI("system_11"),
                       Owned(this, [this] { Singleton<CardController>::Ref().OnReq4002(cardId_); }));
}

// ---- The list ----

void UICardCommentView::ShowPostCardCommentLayer(int cardId, const std::string& comment) {
  LayerManager::ShowLayer(
      LayerType::UI_Lobby_Post_Card_Comment, LayerKind::PopUpOnBlur,
      Bundle().Put(UICardPostComment::kCardId, cardId).Put(UICardPostComment::kComment, comment));
}

void UICardCommentView::OnEnter(const BundlePtr& bundle) {
  const auto card = bundle ? bundle->Get(UICardDetailInfoLayer::BaseCardKey) : nullptr;
  cardId_ = card ? card->id : 0;
  Open(nullptr);
  CountTxt->SetText("");
  Comments->Init<UICardCommentItem>(
      Singleton<CardCommentModel>::Ref().Pages(),
      [this](UICardCommentItem& row, const Comment& comment) {
        row.Init(cardId_, comment);
        // Compared by author, not by pointer: the open comment may be the player's own entry,
        // whose listed row is a separate copy.
        row.SetOpen(open_ && open_->CommentId == comment->CommentId);
        row.onTapped = [this](const Comment& tapped) {
          AudioMgr::PlayEffect("Btn001");
          Open(open_ && open_->CommentId == tapped->CommentId ? nullptr : tapped);
        };
      },
      [this](int page, engine::ListPager::Finished finished) {
        Singleton<CardController>::Ref().OnReq4005(cardId_, searchType_, page, {this, std::move(finished)});
      });
  Comments->Object().SetActive(false);  // the last card's comments may still be there
  // Shows at once what the model knows; the answer to 4003 corrects it.
  OnQueryMyComment(cardId_);
  if (!Singleton<CardCommentModel>::Ref().MyComment(cardId_))
    Singleton<CardController>::Ref().OnReq4003(cardId_);
  RefreshList();
}

void UICardCommentView::OnReconnected() {
  // The answer is compared with what the model holds, so a post, edit or removal whose own answer
  // was lost is still announced.
  Singleton<CardController>::Ref().OnReq4003(cardId_);
  // Only while the first page is still owed; a list that has come is kept.
  if (waits_) RefreshList();
}

void UICardCommentView::OnLeave() {
  Open(nullptr);
}

void UICardCommentView::OnDestroy() {
  Singleton<CardCommentModel>::Ref().Clear();
}

void UICardCommentView::RefreshList() {
  // CurMonth is 1 and History 4, so the texts are 20 to 23.
  OrderTxt->SetText(Word(19 + static_cast<int>(searchType_)));
  waits_ = true;
  Singleton<CardController>::Ref().OnReq4005(cardId_, searchType_, 0);
}

void UICardCommentView::ShowCount() {
  const CardCommentModel& model = Singleton<CardCommentModel>::Ref();
  // A comment of his own that Parse puts into an empty list is not in the total: total 0 with one
  // row shows 1.
  CountTxt->SetText(Format(LanguageMgr::LanguageUI("card_reviews"), std::max(model.Total(), model.Count())));
}

void UICardCommentView::ShowRows(bool reset) {
  ShowCount();
  Comments->Object().SetActive(true);
  Comments->ShowRows(reset);
}

void UICardCommentView::Open(const Comment& comment) {
  // Set before the rows are drawn below, since they are compared with it to decide which one
  // glows.
  open_ = comment;
  Detail->Object().SetActive(comment != nullptr);
  MyCommentTxt->color = IsMine(comment) ? HighlightColor : NormalColor;
  if (comment) Detail->Init(cardId_, comment);
  Comments->ShowRows();
}

void UICardCommentView::OnOrderClicked() {
  // After History (4) it goes back to CurMonth (1), passing over Error (0).
  searchType_ = searchType_ == CardCommentType::History
                    ? CardCommentType::CurMonth
                    : static_cast<CardCommentType>(static_cast<int>(searchType_) + 1);
  RefreshList();
}

void UICardCommentView::OnEditMyCommentClicked() {
  const Comment mine = Singleton<CardCommentModel>::Ref().MyComment(cardId_);
  if (!mine) return ShowPostCardCommentLayer(cardId_, "");
  // Closes his own comment if it lies open; with another's open, or none, it turns to his.
  Open(open_ && IsMine(open_) ? nullptr : mine);
}

// ---- What the server has answered ----

void UICardCommentView::OnRefreshCommentList(int cardId, CardCommentType searchType) {
  if (cardId != cardId_) return;
  // The screen around it asks for its count, and the answer took the place of what was listed.
  if (searchType != searchType_) return RefreshList();
  waits_ = false;
  ShowRows(true);
}

void UICardCommentView::OnQueryMyComment(int cardId) {
  if (cardId == cardId_)
    MyCommentTxt->SetText(Word(Singleton<CardCommentModel>::Ref().MyComment(cardId_) ? 17 : 18));
}

void UICardCommentView::OnMyCommentChanged(int cardId) {
  // ParseMyComment has already written the new words into the listed row, so drawing again is
  // enough.
  if (cardId == cardId_) Comments->ShowRows();
}

void UICardCommentView::OnPostCommentSucceed(int cardId, const Comment& comment) {
  if (cardId != cardId_) return;
  OnQueryMyComment(cardId);
  ShowRows(true);
  Open(comment);
}

void UICardCommentView::OnSearchSocialEvent(engine::Args found) {
  if (!Object().Active()) return;  // somebody else has asked
  if (found.empty()) return ToastManage::MakeUIText(LanguageMgr::LanguageUI("friend_63"));
  ShowPerson(found[0].To<SocialModel::Social>());
}

void UICardCommentView::OnRemoveComment(int cardId, int, int place) {
  if (cardId != cardId_) return;
  ToastManage::MakeUIText(Word(25));
  OnQueryMyComment(cardId);
  Open(nullptr);
  // At -1 no row has gone, but Remove may have lowered the total.
  if (place >= 0)
    ShowRows(false);
  else
    ShowCount();
}

}  // namespace Game
