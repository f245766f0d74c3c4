#pragma once

#include <functional>
#include <string>

#include "engine/ui/image.h"
#include "foundation/recycle_asset.h"

namespace Game {

/// A player's picture in its frame: UxShareManager::Avatar.
class PlayerAvatar : public RecycleAsset {
 public:
  using Action = std::function<void(PlayerAvatar*)>;

  /// The items of both; see CollectingModel::ParseAvatar.
  void Init(int avatarID, int avatarFrameID);
  /// Asset paths. An empty one changes nothing.
  void Init(const std::string& avatarPath, const std::string& avatarFramePath);

  void SetClickAction(Action action) { clickAction_ = std::move(action); }
  void OnClick(PlayerAvatar* avatar);
  /// Who is here leans out of his frame; who is away stays inside.
  void LeanOut(bool here);
  /// It lets touches through until it is taken from its pool again.
  void RemoveClick();

  void Awake() override;
  void OnReset() override;

  int avatarID = 0, avatarFrameID = 0;

 private:
  engine::Ref<engine::Image> AvatarIcon, AvatarFrameIcon;
  engine::Ref<engine::Image> Head;          // over the frame
  engine::SpritePtr nobody_, plain_frame_;  // as the template has them
  Action clickAction_;

  DESCRIBE(PlayerAvatar, RecycleAsset, METHODS(OnClick), OPTIONAL(AvatarIcon, AvatarFrameIcon, Head))
};

}  // namespace Game
