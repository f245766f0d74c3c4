/*
 * Adds to the tabbed dialog a preview of the player's avatar and frame, with name, hint and count
 * for the open tab. ShowChoice redraws them from CollectingModel after a tab change, a choice or
 * an unlock. When the dialog sends its choice, TellPicture keeps the pair until the answer
 * arrives, so that a reconnect can send it again.
 */
#include "cards/collecting/ui_profile_avatar_layer.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "foundation/after_event.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/text_format.h"
#include "model/player/player_model.h"
#include "model/player/requests.h"
#include "net/connection_events.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(UIProfileAvatarLayer)

namespace {

/// Avatar and frame are sent as the dialog closes, maybe on a broken line.
std::optional<std::pair<int, int>> picture_unheard;

void TellPicture(int avatar, int frame) {
  picture_unheard = {avatar, frame};
  ChangeAvatar(avatar, frame, [] { picture_unheard.reset(); });
}
const AfterEvent kTellAgain(kReconnected, [] {
  if (const auto picture = picture_unheard) TellPicture(picture->first, picture->second);
});
// Otherwise a pair still waiting could be sent for the next account that logs in.
const AtLogout kForgetPicture("UIProfileAvatarLayer", [] { picture_unheard.reset(); });

}  // namespace

void UIProfileAvatarLayer::OnEnter(const IntentPtr& intent) {
  // Made before the base opens the first tab, because ShowChoice leaves the preview out while
  // playerAvatar_ is null.
  playerAvatar_ = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, AvatarTrans.Get());
  TxtPlayer->SetText(Singleton<PlayerModel>::Ref().AccountInfo.nickname);
  CollectingDialog::OnEnter(intent);
  RedPointController::CreateRedPoint(AvatarRedPoint.Get(), RedPointConst::playerAvatar);
  RedPointController::CreateRedPoint(AvatarFrameRedPoint.Get(), RedPointConst::playerAvatarFrame);
}

void UIProfileAvatarLayer::InitItems() {
  Singleton<CollectingModel>::Ref().InitAvatar();
}

void UIProfileAvatarLayer::ShowType(CollectingType type) {
  // The base sets type_ first, and ShowChoice reads it through Type().
  CollectingDialog::ShowType(type);
  ShowChoice();
}

void UIProfileAvatarLayer::OnUnlocked(CollectingType type, int id) {
  // The base marks the item as owned in the model, so the count that follows includes it.
  CollectingDialog::OnUnlocked(type, id);
  ShowChoice();
}

void UIProfileAvatarLayer::ShowChoice() {
  CollectingModel& things = Singleton<CollectingModel>::Ref();
  if (playerAvatar_)
    playerAvatar_->Init(things.GetInUsingID(CollectingType::Avatar),
                        things.GetInUsingID(CollectingType::AvatarFrame));
  const auto& items = things.Get(Type());
  // Negative when nothing of this kind is chosen; name and hint are then empty.
  const int place = things.IndexOfInUsing(Type());
  TxtName->SetText(place < 0 ? "" : items[static_cast<size_t>(place)].Name);
  TxtTips->SetText(place < 0 ? "" : items[static_cast<size_t>(place)].Tips);
  const auto owned =
      std::ranges::count(items, CollectingStatus::Activated, &CollectingModel::CollectingItem::Status);
  const bool avatars = Type() == CollectingType::Avatar;  // of these, only what is his is shown
  TxtCount->SetText(Format(LanguageMgr::LanguageUI(avatars ? "collecting_avatars" : "collecting_count"),
                           owned, items.size()));
  // The same row lengths as PerRow in the base: 5 avatars or 4 frames still show the hint, one
  // more hides it.
  const size_t in_a_row = avatars ? 5 : 4;
  More->SetActive(items.size() <= in_a_row);  // below a single row there is room for a hint
}

void UIProfileAvatarLayer::SendChoice() {
  const CollectingModel& things = Singleton<CollectingModel>::Ref();
  TellPicture(things.GetInUsingID(CollectingType::Avatar), things.GetInUsingID(CollectingType::AvatarFrame));
}

void UIProfileAvatarLayer::OnExit() {
  CollectingDialog::OnExit();
  if (playerAvatar_) playerAvatar_->DoRecycle();
  // Null from here on, so that ShowChoice does not touch a recycled avatar.
  playerAvatar_ = nullptr;
}

}  // namespace Game
