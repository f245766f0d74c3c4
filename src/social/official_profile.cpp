/*
 * Opens the dialog about an official writer and fills it. ShowOfficialIDProfile packs the profile
 * into the bundle under kOfficialIDProfile, and OnEnter takes it out under the same key, so the
 * layer should be opened through that method. The avatar is created on entering and recycled on
 * leaving.
 */
#include "social/official_profile.h"

#include <utility>

#include "model/cards/collecting_model.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIOfficialCircleProfileLayer)

void UIOfficialCircleProfileLayer::ShowOfficialIDProfile(OfficialIDProfile profile) {
  LayerManager::ShowLayer(LayerType::UI_Lobby_OfficialCircle_Profile, LayerKind::PopUpTapOutside,
                          Bundle().Put(UIOfficialCircleProfileLayer::kOfficialIDProfile, std::move(profile)));
}

void UIOfficialCircleProfileLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const auto profile = intent->Extras().Get(kOfficialIDProfile);
  Name->SetText(profile.Name);
  Description->SetText(profile.Description);
  _playerAvatar = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, AvatarTrans.Get());
  // Name and description are already set by now, so without an avatar the dialog still shows its
  // words.
  if (!_playerAvatar) return;
  int picture = 0, frame = 0;
  CollectingModel::ParseAvatar(profile.Avatar, picture, frame);
  _playerAvatar->Init(picture, frame);
}

void UIOfficialCircleProfileLayer::OnExit() {
  BaseDialogLayer::OnExit();
  if (_playerAvatar) _playerAvatar->DoRecycle();
}

}  // namespace Game
