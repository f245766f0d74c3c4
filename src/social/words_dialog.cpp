/*
 * Checks what the player has typed before a derived dialog may send it. Ending an edit measures
 * the text and switches the submit button; a press on that button runs the word filter, and
 * OnSubmit is reached only when the filter replaces nothing.
 */
#include "social/words_dialog.h"

#include <algorithm>

#include "config/load_config_mgr.h"
#include "config/word_tables.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/utility.h"
#include "ui/dialogs/toast_manage.h"

namespace Game {

DESCRIBED(UIFriendGroupMomentBase)

void UIFriendGroupMomentBase::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  InitUI();
  ContentInputField->Focus();
}

void UIFriendGroupMomentBase::InitUI() {
  ContentInputField->SetText("");
  if (OverWordsLimitTxt) OverWordsLimitTxt->SetText("");
}

void UIFriendGroupMomentBase::SetSubmitButtonEnabled(bool enabled) {
  SubmitButton->interactable = enabled;
}

void UIFriendGroupMomentBase::OnInputFieldEndEdit() {
  // Positive when the text is too long: with a limit of 100, 103 places give 3, which shows the
  // warning and disables the button, while exactly 100 give 0 and pass.
  const int over =
      Utility::CalculatePlaces(Content()) - LoadConfigMgr::GetGlobalInt("maxCharFriendGroupMoment");
  if (OverWordsLimitTxt)
    OverWordsLimitTxt->SetText(over > 0 ? LanguageMgr::LanguageUI("UI_Lobby_FriendGroup_Post_Moment_Prefab_6")
                                        : "");
  SetSubmitButtonEnabled(over <= 0 && (AllowEmpty || !Content().empty()));
}

void UIFriendGroupMomentBase::OnSubmitClicked() {
  const std::string words = Content();
  if (words.empty() && !AllowEmpty) return;
  std::string covered;
  // Empty words skip the filter. After a hit the masked text goes back into the field and nothing
  // is sent, so the player has to press again.
  if (words.empty() || !Cfg_NameFilter_JsonReader::Replace(Utility::Trimmed(words), covered, '*'))
    return OnSubmit();
  constexpr float kSeconds = 0.3f;
  ContentInputField->SetText(covered);
  engine::KillTweens(ContentInputField->Object(), true);  // back in its place first
  engine::ShakeLocal(ContentInputField->Object(), kSeconds, {.strength = 8});
  AudioMgr::PlayEffect("UiCardError");
  ToastManage::MakeUIText(LanguageMgr::LanguageUI("profile_21"));
}

}  // namespace Game
