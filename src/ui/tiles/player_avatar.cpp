/*
 * Puts a portrait and a frame on a pooled widget, from ids by way of CollectingModel's paths or
 * from paths directly. Awake keeps the template's sprites and OnReset puts them back, since an
 * Init with an empty path would otherwise go on showing the last player's picture.
 */
#include "ui/tiles/player_avatar.h"

#include "model/cards/collecting_model.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(PlayerAvatar)

void PlayerAvatar::Init(int avatar, int frame) {
  avatarID = avatar;
  avatarFrameID = frame;
  Init(CollectingModel::AvatarPath(avatar), CollectingModel::AvatarFramePath(frame));
}

void PlayerAvatar::Init(const std::string& avatarPath, const std::string& avatarFramePath) {
  const auto show = [](engine::Image* image, const std::string& path) {
    if (image && !path.empty()) image->sprite = UITools::LoadObject<engine::Sprite>(path);
  };
  show(AvatarIcon.Get(), avatarPath);
  show(AvatarFrameIcon.Get(), avatarFramePath);
  // No head found leaves Head as it is; a head equal to the portrait itself passes an empty path,
  // as OnReset does.
  if (const std::string head = HeadOf(avatarPath); !head.empty())
    SetPicture(Head, head == avatarPath ? "" : head);
}

void PlayerAvatar::LeanOut(bool here) {
  if (Head) Head->Object().SetActive(here);
}

void PlayerAvatar::OnClick(PlayerAvatar* avatar) {
  // Runs a copy, so a handler that replaces or clears clickAction_ does not destroy the function
  // it is running in.
  if (const Action action = clickAction_) action(avatar);
}

void PlayerAvatar::RemoveClick() {
  if (AvatarIcon) AvatarIcon->takes_touches = false;
}

void PlayerAvatar::Awake() {
  if (AvatarIcon) nobody_ = AvatarIcon->sprite;
  if (AvatarFrameIcon) plain_frame_ = AvatarFrameIcon->sprite;
}

void PlayerAvatar::OnReset() {
  RecycleAsset::OnReset();
  clickAction_ = nullptr;
  LeanOut(true);
  SetPicture(Head, "");
  if (AvatarFrameIcon) AvatarFrameIcon->sprite = plain_frame_;
  if (!AvatarIcon) return;
  AvatarIcon->sprite = nobody_;
  AvatarIcon->takes_touches = true;
}

}  // namespace Game
