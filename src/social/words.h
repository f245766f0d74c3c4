/*
 * Looks up interface texts by a key made of a fixed prefix and a number, so that MomentWord(6)
 * reads "UI_Lobby_FriendGroup_Moments_Prefab_6", and shows a text as a toast from its key alone.
 */
#pragma once

#include <string>
#include <string_view>

#include "foundation/language_mgr.h"
#include "ui/dialogs/toast_manage.h"

// Texts that several of the friends' screens show.

namespace Game {

inline std::string MomentWord(int number) {
  return LanguageMgr::LanguageUI("UI_Lobby_FriendGroup_Moments_Prefab_" + std::to_string(number));
}
inline std::string ExchangeWord(int number) {
  return LanguageMgr::LanguageUI("UI_Lobby_FriendGroup_CardExchange_Prefab_" + std::to_string(number));
}

inline void Tell(std::string_view key) {
  ToastManage::MakeUIText(LanguageMgr::LanguageUI(key));
}

}  // namespace Game
