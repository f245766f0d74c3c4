#pragma once

#include <functional>
#include <string>

#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "model/people/social_events.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Game {

/// Base of the feed's rows, each of which shows a post: who has written it, when, and a way to take it down.
/// A newer state of the same post changes only what may differ.
class UIFriendGroupMomentItemBase : public engine::ListItem {
 public:
  using Done = std::function<void()>;

  MomentModel::CircleType CircleType{};  // of the list that shows it

  const MomentModel::Moment& Moment() const { return _moment; }
  void SetMoment(MomentModel::Moment moment);

  /// Draws what this kind of post has of its own.
  virtual void UIUpdateOnce() {}
  /// The same for a newer state of the post that is shown.
  virtual void UIUpdatePart() {}
  virtual std::string GetDeleteTips() const = 0;
  /// The row may show another post by now.
  virtual void OnRequestDeleteMoment(const MomentModel::Moment& moment, Done callback) = 0;
  /// Its writer is not looked up, and it is neither answered nor taken down.
  virtual bool IsInteractionForbbidden() const { return false; }

  void OnDeleteClicked();
  virtual void OnAvatarClicked(int userId);
  void OnDestroy() override;

  /// A friend under the name he has now, others under the one that stands there.
  static std::string GetNickNameById(int id, const std::string& defaultNickName);

 protected:
  void OnUpdateMomentEvent(const MomentModel::Moment& moment);
  /// An avatar below `parent`, made when there is none. A tap tells who he is.
  void CreateAvatar(const std::string& avatar, int userId, engine::Object* parent,
                    engine::Ref<PlayerAvatar>& playerAvatar);
  PlayerName* Name() const { return _playerNameBase ? _playerNameBase->PlayName() : nullptr; }

  engine::Ref<engine::Object> AvatarTrans, PlayerNameRoot, DeleteObj;
  engine::Ref<engine::Text> TimeTxt;
  MomentModel::Moment _moment;

 private:
  engine::Ref<PlayerAvatar> _playerAvatar;
  PlayerNameFactory::Holder _playerNameBase;

  DESCRIBE(UIFriendGroupMomentItemBase, engine::ListItem,
           FIELDS(AvatarTrans, PlayerNameRoot, TimeTxt, DeleteObj), METHODS(OnDeleteClicked),
           EVENTS(OnUpdateMomentEvent, kMomentChanged))
};

}  // namespace Game
