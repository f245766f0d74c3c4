/*
 * Fills a feed row from a post and keeps it in step with later news. SetMoment draws what the rows
 * have in common, then lets the subclass add its own through UIUpdateOnce. A kMomentChanged event
 * arrives in OnUpdateMomentEvent, which swaps the stored post and calls the smaller UIUpdatePart.
 * The avatar and the name holder stay with the row from post to post and are given back in
 * OnDestroy.
 */
#include "social/moment_row.h"

#include <utility>

#include "engine/ui/layout.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/cards/collecting_model.h"
#include "model/player/player_model.h"
#include "social/friend_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(UIFriendGroupMomentItemBase)

void UIFriendGroupMomentItemBase::SetMoment(MomentModel::Moment moment) {
  _moment = std::move(moment);
  if (!_moment) return;
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  CreateAvatar(_moment->Avatar, _moment->PublisherId, AvatarTrans.Get(), _playerAvatar);
  PlayerNameFactory::OnCreatePlayerName(_playerNameBase, PlayerNameRoot.Get(), _moment->NickName,
                                        _moment->PublisherId, 22, "#421B0A");
  TimeTools::SetTimeText(*TimeTxt, _moment->Time);
  DeleteObj->SetActive(_moment->PublisherId == me);
  UIUpdateOnce();
}

void UIFriendGroupMomentItemBase::OnUpdateMomentEvent(const MomentModel::Moment& moment) {
  // The event is about one post, so a row that is empty or shows another id leaves it alone.
  if (!moment || !_moment || moment->TweetId != _moment->TweetId) return;
  _moment = moment;
  UIUpdatePart();
  // The changed content is laid out before SizeChanged is called, so that the new height is there
  // to be read.
  engine::LayoutNow(Object());
  SizeChanged();
}

void UIFriendGroupMomentItemBase::CreateAvatar(const std::string& avatar, int userId, engine::Object* parent,
                                               engine::Ref<PlayerAvatar>& playerAvatar) {
  if (!playerAvatar)
    playerAvatar = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, parent);
  if (!playerAvatar) return;
  int picture = 0, frame = 0;
  CollectingModel::ParseAvatar(avatar, picture, frame);
  playerAvatar->Init(picture, frame);
  // Set anew on each call, because a reused avatar would otherwise still answer with the earlier
  // writer's id. The reference is tested at the tap, as the row may be gone by then.
  playerAvatar->SetClickAction([row = engine::Ref<UIFriendGroupMomentItemBase>(this), userId](PlayerAvatar*) {
    if (row) row->OnAvatarClicked(userId);
  });
}

std::string UIFriendGroupMomentItemBase::GetNickNameById(int id, const std::string& defaultNickName) {
  const FriendModel::Friend* known = Singleton<FriendModel>::Ref().FindById(id);
  return known && !known->name.empty() ? known->name : defaultNickName;
}

void UIFriendGroupMomentItemBase::OnAvatarClicked(int userId) {
  if (!IsInteractionForbbidden() && userId != Singleton<PlayerModel>::Ref().AccountInfo.userId)
    Singleton<FriendController>::Ref().OnReq1901(userId);
}

void UIFriendGroupMomentItemBase::OnDeleteClicked() {
  if (IsInteractionForbbidden()) return;
  UITools::ShowConfirm(
      LanguageMgr::LanguageUI("system_1"), GetDeleteTips(), LanguageMgr::LanguageUI("system_11"),
      Owned(this, [this, asked = _moment] {
        // A post above it may have gone meanwhile: then the row shows the next one.
        OnRequestDeleteMoment(_moment->TweetId == asked->TweetId ? _moment : asked, [] {
          ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Lobby_FriendGroup_Moments_Prefab_28"));
        });
      }));
}

void UIFriendGroupMomentItemBase::OnDestroy() {
  ListItem::OnDestroy();
  PlayerNameFactory::OnReleasePlayerName(_playerNameBase);
  if (_playerAvatar) _playerAvatar->DoRecycle();
}

}  // namespace Game
