/*
 * Draws posts and the answers under them. UIUpdateOnce fills a post from the start, while
 * UIUpdatePart renews only likes and answers and leaves the text folded or unfolded as it was.
 * Clicks either send a request through FriendController or change how much is in sight and then
 * call Resize. Answer rows come from UxShareManager and go back through DoRecycle, so a row must
 * drop its old names and post before its next use. Names are objects of their own laid over the
 * answer's text, which keeps room for them with blanks.
 */
#include "social/moment_items.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/task_tables.h"
#include "engine/motion/tween.h"
#include "engine/ui/layout.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/utility.h"
#include "model/player/player_model.h"
#include "social/friend_controller.h"
#include "social/official_profile.h"
#include "social/post_dialogs.h"
#include "social/words.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIFriendGroupMomentReplyItem)
DESCRIBED(UIFriendGroupMomentItem)
DESCRIBED(UIOfficialCircleMomentItem)

// ---------------------------------------------------------------- an answer

void UIFriendGroupMomentReplyItem::SetReply(const MomentModel::Moment& moment,
                                            const MomentModel::Reply& reply, MomentModel::CircleType circle) {
  moment_ = moment;
  reply_ = reply;
  circle_ = circle;
  widths_ = -1;  // other words, even when the names are as wide
  // The nickname that came with the answer is handed on as the last argument, beside the id, for
  // GetNickNameById to choose from.
  const auto name = [&](PlayerNameFactory::Holder& holder, engine::Object* root, int64_t id,
                        const std::string& then) {
    constexpr int kSize = 20;
    PlayerNameFactory::OnCreatePlayerName(
        holder, root, UIFriendGroupMomentItemBase::GetNickNameById(static_cast<int>(id), then),
        static_cast<int>(id), kSize, "#7a4a2a");
    if (holder->PlayName()) holder->PlayName()->SetOfficial(Cfg_OfficialCircle_JsonReader::IsOfficial(id));
  };
  name(_playerNameBase, PlayerNameRoot.Get(), reply_.ReviewerId, reply_.NickName);
  PlayerAtNameRoot->SetActive(reply_.AtId > 0);
  // The row may have shown an addressed answer before, so without an AtId the second name is given
  // back.
  if (reply_.AtId > 0)
    name(_atPlayerNameBase, PlayerAtNameRoot.Get(), reply_.AtId, reply_.AtNickName);
  else
    PlayerNameFactory::OnReleasePlayerName(_atPlayerNameBase);
  Compose();
}

void UIFriendGroupMomentReplyItem::Compose() {
  // A name that is not there yet counts as 0 wide.
  const auto width = [](const PlayerNameFactory::Holder& holder) {
    return holder && holder->PlayName() ? engine::PreferredSize(holder->PlayName()->Object(), 0) : 0.f;
  };
  const float first = width(_playerNameBase), second = width(_atPlayerNameBase);
  // LateUpdate comes here every frame, and nearly all the work is skipped while the names keep
  // their width. The -1 set elsewhere matches no sum of widths and so forces a new text.
  if (widths_ == first + second && !ContentTxt->text.empty()) return;
  widths_ = first + second;
  const std::string from = RoomFor(first);
  if (reply_.AtId <= 0) return ContentTxt->SetText(Format(MomentWord(5), from, reply_.ReviewerContent));
  const std::string pattern = MomentWord(6);
  ContentTxt->SetText(Format(pattern, from, RoomFor(second), reply_.ReviewerContent));
  // The words in front of the second name. Were the pattern "{0} to {1}: {2}", this would be the
  // first name's room followed by " to ".
  const std::string before = Format(pattern.substr(0, pattern.find("{1}")), from);
  const engine::Vec2 place = PlayerNameRoot->AnchoredPosition();
  const engine::TextStyle style = ContentTxt->Style();  // blanks at the end have no width
  // The bar gives the blanks before it a width, and its own is taken off again. If the words with
  // the bar measure 57 and the bar 3, 54 remain; with a unit of 0.5 the second name stands 27 to
  // the right of the first.
  const float words = engine::PreferredWidth(before + "|", style) - engine::PreferredWidth("|", style);
  PlayerAtNameRoot->SetAnchoredPosition({place.x + words * ContentTxt->unit, place.y});
}

std::string UIFriendGroupMomentReplyItem::RoomFor(float width) const {
  constexpr std::string_view kBlank = "\u00a0";  // no line ends there
  const engine::TextStyle style = ContentTxt->Style();
  // One blank measured between two bars, less the bars themselves, in the units of the layout.
  const float blank =
      (engine::PreferredWidth("|\u00a0|", style) - engine::PreferredWidth("||", style)) * ContentTxt->unit;
  std::string room;
  // Rounds up so that the text does not begin under the name: a width of 50 with blanks of 4 gives
  // 12.5, hence 13. A blank without width gives no room instead of a division by zero.
  for (int i = blank > 0 ? static_cast<int>(std::ceil(width / blank)) : 0; i > 0; --i) room += kBlank;
  return room;
}

void UIFriendGroupMomentReplyItem::LateUpdate() {
  // A name can get its width after SetReply, so the text is checked each frame while the row is in
  // use.
  if (moment_) Compose();
}

void UIFriendGroupMomentReplyItem::OnItemClicked() {
  if (!moment_) return;
  // Somebody else's answer opens the reply layer addressed to him; the player's own leads to the
  // question whether to delete it.
  if (reply_.ReviewerId != Singleton<PlayerModel>::Ref().AccountInfo.userId)
    return UIFriendGroupMomentItem::ShowMomentReplyLayer(
        *moment_, circle_, reply_.Avatar,
        UIFriendGroupMomentItemBase::GetNickNameById(static_cast<int>(reply_.ReviewerId), reply_.NickName),
        reply_.ReviewerContent, static_cast<int>(reply_.ReviewerId));
  // The callback holds its own copies of the post and the id, because the row may show another
  // answer by the time the player decides.
  UITools::ShowConfirm(
      LanguageMgr::LanguageUI("system_1"), MomentWord(27), LanguageMgr::LanguageUI("system_11"),
      [moment = moment_, id = reply_.ReplyId, circle = circle_] {
        Singleton<FriendController>::Ref().OnReq1937(moment->TweetId, id, moment->PublisherId, moment->Type,
                                                     circle, [] { ToastManage::MakeUIText(MomentWord(28)); });
      });
}

void UIFriendGroupMomentReplyItem::Release() {
  PlayerNameFactory::OnReleasePlayerName(_playerNameBase);
  PlayerNameFactory::OnReleasePlayerName(_atPlayerNameBase);
  // Without a post, LateUpdate and clicks do nothing until the next SetReply.
  moment_ = nullptr;
  widths_ = -1;
}

void UIFriendGroupMomentReplyItem::OnRecycle() {
  RecycleAsset::OnRecycle();
  Release();
}

void UIFriendGroupMomentReplyItem::OnDestroy() {
  Release();
}

// ---------------------------------------------------------------- a post

void UIFriendGroupMomentItem::UIUpdateOnce() {
  // True means folded: the text is cut and the button offers the rest.
  _more = true;
  _moreComments = false;
  if (LikeEffectObj) LikeEffectObj->SetActive(false);
  ShowReplys(NextPage(0));
  ShowWords();
  ShowLikes();
}

void UIFriendGroupMomentItem::UIUpdatePart() {
  ShowLikes();
  const int shown = static_cast<int>(replys_.size());
  // The flag is used up here, so it widens the page once. With 5 of 5 answers in sight and one
  // more arrived, NextPage gives 30, ShowReplys cuts that to 6, and the new answer shows.
  ShowReplys(std::exchange(_moreComments, false) ? NextPage(shown) : shown);
}

/// So many answers are in sight after the next tap on "more".
int UIFriendGroupMomentItem::NextPage(int shown) {
  // From 0 it goes to 5, then 30, then 80; ShowReplys limits it to the answers there are.
  return shown + (shown < 5 ? 5 : shown < 30 ? 25 : 50);
}

void UIFriendGroupMomentItem::ShowWords() {
  const auto* post = dynamic_cast<const MomentModel::TweetModel*>(_moment.get());
  const std::string words = post ? post->Content : std::string();
  // The whole text goes in first, even if it is cut below, as its lines can only be counted once
  // it is laid out.
  ContentTxt->SetText(words);
  engine::LayoutNow(Object());  // it has its width now
  const auto lines = ContentTxt->Layout().Lines();
  const bool is_long = static_cast<int>(lines.size()) > Max_Lines();
  MoreOrLessObj->SetActive(is_long);
  if (!is_long) return;
  MoreOrLessTxt->SetText(MomentWord(_more ? 1 : 2));
  if (!_more) return;
  size_t end = 0;
  // The line start is counted in characters but the string in bytes, so UTF-8 continuation bytes
  // are passed over. For "éa" cut after one character, the loop skips the second byte of "é" and
  // stops at 2, never inside a character.
  for (int left = lines[static_cast<size_t>(Max_Lines())].first; end < words.size(); ++end)
    if ((static_cast<unsigned char>(words[end]) & 0xC0) != 0x80 && left-- == 0) break;
  // A line break right before the cut would leave an empty line at the end.
  if (end > 0 && words[end - 1] == '\n') --end;
  ContentTxt->SetText(std::string_view(words).substr(0, end));
}

void UIFriendGroupMomentItem::ShowLikes() {
  const bool liked = _moment->IsLike();
  LikeNumTxt->SetText(std::to_string(_moment->LikeNum()));
  LikeNumTxt->color =
      liked ? engine::Color{0.839f, 0.29f, 0.173f, 1} : engine::Color{0.141f, 0.102f, 0.149f, 1};
  LikeIcon->color.a = liked ? 1 : 0.5f;
  SetPicture(LikeButton->Object().Get<engine::Image>(),
             liked ? "button.quiet.pressed" : "button.quiet.normal");
}

void UIFriendGroupMomentItem::ShowReplys(int count) {
  const std::vector<MomentModel::Reply>& all = _moment->Replys;
  const int total = static_cast<int>(all.size());
  count = std::min(count, total);
  CommentsObj->SetActive(total > 0);
  // Surplus rows go back from the end, so those that stay keep their places.
  for (; static_cast<int>(replys_.size()) > count; replys_.pop_back())
    if (replys_.back()) replys_.back()->DoRecycle();
  while (static_cast<int>(replys_.size()) < count) {
    auto* made = UxShareManager::CreateShareUI<UIFriendGroupMomentReplyItem>(UxShareManager::MomentReplyItem,
                                                                             CommentsObj.Get());
    // If no row can be made, the post shows fewer answers than asked for.
    if (!made) break;
    replys_.emplace_back(made);
  }
  // Rows are filled anew by position, old ones too. There are never more of them than answers,
  // which keeps the index in range.
  for (size_t i = 0; i < replys_.size(); ++i) replys_[i]->SetReply(_moment, all[i], CircleType);
  MoreCommentsObj->SetActive(count < total);
  // Rows made just now were added to the same parent, so the button has to move behind them.
  MoreCommentsObj->SetAsLastSibling();
  // With 12 answers and 5 in sight it names 7.
  MoreCommentsTxt->SetText(Format(LanguageMgr::LanguageUI("circle_more_replies"), total - count));
}

void UIFriendGroupMomentItem::Resize() {
  // The new height must be worked out before SizeChanged tells of it.
  engine::LayoutNow(Object());
  SizeChanged();
}

std::string UIFriendGroupMomentItem::GetDeleteTips() const {
  return MomentWord(24);
}

void UIFriendGroupMomentItem::OnRequestDeleteMoment(const MomentModel::Moment& moment, Done callback) {
  Singleton<FriendController>::Ref().OnReq1936(moment->TweetId, moment->Type, CircleType,
                                               std::move(callback));
}

void UIFriendGroupMomentItem::OnLikeButtonClicked() {
  // A like is given once; tapping a liked post sends nothing.
  if (_moment && !_moment->IsLike())
    Singleton<FriendController>::Ref().OnReq1939(_moment->PublisherId, _moment->TweetId, _moment->Type,
                                                 CircleType);
}

void UIFriendGroupMomentItem::OnLiked(const std::string& tweetId) {
  if (!_moment || tweetId.empty() || tweetId != _moment->TweetId) return;
  // A pop still running is ended first, or two would pull at the same scale.
  engine::KillTweens(LikeIcon->Object(), true);
  engine::Sequence pop;
  pop.Append(engine::ScaleTo(LikeIcon->Object(), 1.3f, 0.08f))
      .Append(engine::ScaleTo(LikeIcon->Object(), 1, 0.12f));
  pop.SetTarget(LikeIcon->Object());
  if (LikeEffectObj) LikeEffectObj->SetActive(true);
  AudioMgr::PlayEffect("ItemGet");
}

void UIFriendGroupMomentItem::OnCommentClicked() {
  if (!_moment || IsInteractionForbbidden()) return;
  const auto* post = dynamic_cast<const MomentModel::TweetModel*>(_moment.get());
  // An atId of 0 addresses the post itself and nobody in particular.
  ShowMomentReplyLayer(*_moment, CircleType, _moment->Avatar,
                       GetNickNameById(_moment->PublisherId, _moment->NickName), post ? post->Content : "",
                       0);
}

void UIFriendGroupMomentItem::ShowMomentReplyLayer(const MomentModel::MomentBaseModel& moment,
                                                   MomentModel::CircleType circle, const std::string& avatar,
                                                   const std::string& nickName, const std::string& content,
                                                   int atId) {
  LayerManager::ShowLayer(LayerType::FriendGroupReplyMomentLayer, LayerKind::PopUpOnBlur,
                          Bundle()
                              .Put(UIFriendGroupReplyMoment::kTweetId, moment.TweetId)
                              .Put(UIFriendGroupReplyMoment::kPublisherId, moment.PublisherId)
                              .Put(UIFriendGroupReplyMoment::kAtId, atId)
                              .Put(UIFriendGroupReplyMoment::kAvatar, avatar)
                              .Put(UIFriendGroupReplyMoment::kNickName, nickName)
                              .Put(UIFriendGroupReplyMoment::kContent, content)
                              .Put(UIFriendGroupReplyMoment::kTweetType, static_cast<int>(moment.Type))
                              .Put(UIFriendGroupReplyMoment::kCircleType, static_cast<int>(circle)));
}

void UIFriendGroupMomentItem::OnMoreOrLessClicked() {
  if (!_moment) return;
  _more = !_more;
  ShowWords();
  Resize();
}

void UIFriendGroupMomentItem::OnMoreReplyClicked() {
  if (!_moment) return;
  ShowReplys(NextPage(static_cast<int>(replys_.size())));
  Resize();
}

/// The player has answered. His words come with the newer state of the post, at the end.
void UIFriendGroupMomentItem::OnReplyAdded(const std::string& tweetId) {
  // Set only if all the answers were in sight. Otherwise the count stays, and the new one waits
  // behind the button. UIUpdatePart takes the flag up.
  if (_moment && tweetId == _moment->TweetId) _moreComments = replys_.size() >= _moment->Replys.size();
}

void UIFriendGroupMomentItem::OnReplyRemoved(const std::string& tweetId, const std::string& replyId) {
  if (!_moment || tweetId != _moment->TweetId) return;
  const auto is_it = [&](const engine::Ref<UIFriendGroupMomentReplyItem>& row) {
    return row->ReplyId() == replyId;
  };
  const int shown = static_cast<int>(replys_.size());
  // The rows still hold the answers they were last given, so they tell whether the removed one was
  // in sight. If so, 5 rows become 4; if not, 5 stay.
  ShowReplys(std::ranges::any_of(replys_, is_it) ? shown - 1 : shown);
  Resize();
}

void UIFriendGroupMomentItem::OnDestroy() {
  UIFriendGroupMomentItemBase::OnDestroy();
  // The rows are shared, so they are handed back when the post goes.
  for (const auto& row : replys_)
    if (row) row->DoRecycle();
}

// ---------------------------------------------------------------- a post of the company

void UIOfficialCircleMomentItem::UIUpdateOnce() {
  const auto* post = dynamic_cast<const MomentModel::OfficicalTweetModel*>(_moment.get());
  const std::string picture = post ? post->ImagePath : std::string();
  AttachedPic->Object().SetActive(!picture.empty());
  if (!picture.empty()) {
    SetPicture(AttachedPic, picture);
    // The width has to be known before the height can follow from it.
    engine::LayoutNow(Object());
    const engine::Vec2 size = AttachedPic->sprite ? AttachedPic->sprite->VisibleSize() : engine::Vec2(0);
    // Keeps the picture's proportions: 600 wide with a sprite of 800 by 400 gives 600 * 400 / 800
    // = 300. Without a sprite the height is 0.
    AttachedPic->Object().GetOrAdd<engine::LayoutElement>().preferred_height =
        size.x > 0 ? AttachedPic->Object().Size().x * size.y / size.x : 0;
  }
  // Comes after the picture, because it lays out the whole post and needs that height.
  UIFriendGroupMomentItem::UIUpdateOnce();
  if (PlayerName* name = Name()) name->SetOfficial(true);
}

void UIOfficialCircleMomentItem::OnAvatarClicked(int) {
  // A post of another kind has no profile to show, and the tap does nothing.
  if (const auto* post = dynamic_cast<const MomentModel::OfficicalTweetModel*>(_moment.get()))
    UIOfficialCircleProfileLayer::ShowOfficialIDProfile({post->NickName, post->Avatar, post->Profile});
}

}  // namespace Game
