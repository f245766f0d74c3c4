/*
 * Shows one post as a single text, its nickname and content set into a localised pattern, and
 * opens the WorldChannel tab on a tap; a null post leaves the text empty.
 */
#include "lobby/panels/ui_lobby_main_moment_item.h"

#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "social/friend_controller.h"

namespace Game {

DESCRIBED(UILobbyMainMomentItem)

void UILobbyMainMomentItem::SetMoment(std::shared_ptr<TweetModel> moment) {
  // The parameter is empty after this move, so the text has to be built from _moment.
  _moment = std::move(moment);
  ContentTxt->SetText(_moment ? Format(LanguageMgr::LanguageUI("UI_Lobby_MainLayer_Prefab_17"),
                                       _moment->NickName, _moment->Content)
                              : "");
}

void UILobbyMainMomentItem::OnItemClicked() {
  FriendController::ShowCircleLayer(FriendController::CircleTab::WorldChannel);
}

}  // namespace Game
