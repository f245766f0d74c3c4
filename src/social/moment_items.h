#pragma once

#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "foundation/recycle_asset.h"
#include "social/moment_row.h"

namespace Game {

/// An answer under a post: a line of words that begins with a name, or with two. A tap answers it in turn, or
/// takes back what the player has said himself.
class UIFriendGroupMomentReplyItem : public RecycleAsset {
 public:
  void SetReply(const MomentModel::Moment& moment, const MomentModel::Reply& reply,
                MomentModel::CircleType circle);
  const std::string& ReplyId() const { return reply_.ReplyId; }
  void OnItemClicked();

  void LateUpdate() override;  // the marks behind names come when the server has told them
  void OnRecycle() override;
  void OnDestroy() override;

 private:
  void Compose();
  /// So many blanks as the name over them takes up.
  std::string RoomFor(float width) const;
  void Release();

  MomentModel::Moment moment_;
  MomentModel::Reply reply_;
  MomentModel::CircleType circle_{};
  float widths_ = -1;  // of both names, when the line was composed

  engine::Ref<engine::Text> ContentTxt;
  engine::Ref<engine::Object> PlayerNameRoot, PlayerAtNameRoot;  // lie over the line
  PlayerNameFactory::Holder _playerNameBase, _atPlayerNameBase;

  DESCRIBE(UIFriendGroupMomentReplyItem, RecycleAsset, FIELDS(ContentTxt, PlayerNameRoot, PlayerAtNameRoot),
           METHODS(OnItemClicked))
};

/// A post of words with its likes and answers.
class UIFriendGroupMomentItem : public UIFriendGroupMomentItemBase {
 public:
  void UIUpdateOnce() override;
  void UIUpdatePart() override;
  std::string GetDeleteTips() const override;
  void OnRequestDeleteMoment(const MomentModel::Moment& moment, Done callback) override;
  /// More lines than these wait for a tap.
  virtual int Max_Lines() const { return 3; }

  void OnLikeButtonClicked();
  void OnCommentClicked();
  void OnMoreOrLessClicked();
  void OnMoreReplyClicked();
  void OnDestroy() override;

  /// To answer a post, or somebody under it: `atId`, else 0.
  static void ShowMomentReplyLayer(const MomentModel::MomentBaseModel& moment, MomentModel::CircleType circle,
                                   const std::string& avatar, const std::string& nickName,
                                   const std::string& content, int atId);

 protected:
  void Resize();

  engine::Ref<engine::Text> ContentTxt;

 private:
  void ShowWords();
  void ShowLikes();
  void ShowReplys(int count);
  static int NextPage(int shown);
  void OnReplyAdded(const std::string& tweetId);
  void OnReplyRemoved(const std::string& tweetId, const std::string& replyId);
  void OnLiked(const std::string& tweetId);

  bool _more = true;           // only the first lines are shown
  bool _moreComments = false;  // all answers were in sight when the player gave his: it will be, too
  std::vector<engine::Ref<UIFriendGroupMomentReplyItem>> replys_;

  engine::Ref<engine::Text> MoreOrLessTxt, LikeNumTxt, MoreCommentsTxt;
  engine::Ref<engine::Object> MoreOrLessObj, CommentsObj, MoreCommentsObj, LikeEffectObj;
  engine::Ref<engine::Image> LikeIcon;
  engine::Ref<engine::Button> LikeButton;

  DESCRIBE(UIFriendGroupMomentItem, UIFriendGroupMomentItemBase,
           FIELDS(ContentTxt, MoreOrLessTxt, LikeNumTxt, MoreCommentsTxt, MoreOrLessObj, CommentsObj,
                  MoreCommentsObj, LikeIcon, LikeButton),
           OPTIONAL(LikeEffectObj),
           METHODS(OnLikeButtonClicked, OnCommentClicked, OnMoreOrLessClicked, OnMoreReplyClicked),
           EVENTS(OnReplyAdded, kReplyAdded, OnReplyRemoved, kReplyRemoved, OnLiked, kPostLiked))
};

/// A post of the company: always whole, perhaps with a picture. Its writer's face tells who he is.
class UIOfficialCircleMomentItem : public UIFriendGroupMomentItem {
 public:
  void UIUpdateOnce() override;
  int Max_Lines() const override { return 1 << 30; }
  void OnAvatarClicked(int userId) override;

 private:
  engine::Ref<engine::Image> AttachedPic;

  DESCRIBE(UIOfficialCircleMomentItem, UIFriendGroupMomentItem, FIELDS(AttachedPic))
};

}  // namespace Game
