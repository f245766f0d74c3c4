/*
 * Lets the player edit the own name and signature in two dialogs that share the same refusal and
 * word filter. Each dialog starts with the current value from PlayerModel, and its confirm handler
 * checks the trimmed text step by step, leaving at the first check that fails. Text that passes
 * goes to PlayerController, and the dialog closes in the reply action. An unchanged text closes
 * the dialog without a request.
 */
#include "lobby/profile/profile_text_dialogs.h"

#include <string>
#include <string_view>

#include "config/load_config_mgr.h"
#include "config/word_tables.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/utility.h"
#include "lobby/player_controller.h"
#include "model/player/player_model.h"
#include "social/friend_controller.h"
#include "ui/dialogs/price.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(ProfileRenameDialog)
DESCRIBED(ProfileSignDialog)

namespace {

/// The field shakes its head.
void Refuse(engine::InputField& field, std::string_view key) {
  constexpr float kSeconds = 0.3f;
  // A second refusal within the 0.3 seconds would otherwise start its shake from a displaced
  // position.
  engine::KillTweens(field.Object(), true);  // back in its place first
  engine::ShakeLocal(field.Object(), kSeconds, {.strength = 8});
  AudioMgr::PlayEffect("UiCardError");
  ToastManage::MakeUIText(LanguageMgr::LanguageUI(key));
}

/// False, and the field shows the text with the words covered, when there are some that nobody may use.
bool CheckWords(engine::InputField& field, const std::string& text) {
  std::string covered;
  // Replace tells whether it found something, and only then is covered used. The field then holds
  // the starred text, which the next press of confirm reads.
  if (!Cfg_NameFilter_JsonReader::Replace(text, covered, '*')) return true;
  field.SetText(covered);
  Refuse(field, "profile_21");
  return false;
}

}  // namespace

// ---------------------------------------------------------------- the name

void ProfileRenameDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  NameInputField->SetText(Singleton<PlayerModel>::Ref().AccountInfo.nickname);
  ShowPrice();
}

void ProfileRenameDialog::ShowPrice() {
  const PlayerModel& player = Singleton<PlayerModel>::Ref();
  DiamendTxt->SetText(std::to_string(LoadConfigMgr::GetGlobalInt("renamedCost")));
  // Exactly one of the two is visible: the plain words while the change is free, the price
  // afterwards. The holdings and exchanges events call this again, so the button follows the
  // player's state.
  ConfirmTxt->Object().SetActive(player.IsReNameFirst());
  DiamendImg->SetActive(!player.IsReNameFirst());
  // Grey, yet it tells why when it is pressed.
  SetPicture(ConfirmNameBtn->Object().Get<engine::Image>(),
             player.IsNeedLimitConfirm() ? "button.primary.disabled" : "button.primary.normal");
}

bool ProfileRenameDialog::CheckCondition() {
  const Price price{Constant::DiamondItemId, LoadConfigMgr::GetGlobalInt("renamedCost")};
  // Asking for more only makes the offer. The result comes from a fresh look at the holdings, so
  // the caller goes on only when the price can be paid.
  if (!price.Has()) price.AskForMore(this);
  return price.Has();
}

void ProfileRenameDialog::OnClickConfirm() {
  const PlayerModel& player = Singleton<PlayerModel>::Ref();
  const std::string name = Utility::Trimmed(NameInputField->text);
  if (name.empty()) return;
  // The checks of the account, limit and price, come before those of the text. Only the limit
  // refuses with a shake here; a lack of diamonds leads to the offer.
  if (player.IsNeedLimitConfirm()) return Refuse(*NameInputField, "profile_20");
  if (!player.IsReNameFirst() && !CheckCondition()) return;
  if (name == player.AccountInfo.nickname) return CloseSelf();
  if (Utility::CheckSpecialChar(name)) return ToastManage::MakeUIText(LanguageMgr::LanguageUI("profile_11"));
  // The length is what CalculatePlaces returns, not the number of bytes, and a name of exactly the
  // maximum passes.
  if (Utility::CalculatePlaces(name) > LoadConfigMgr::GetGlobalInt("maxCharNiceName"))
    return Refuse(*NameInputField, "profile_10");
  if (!CheckWords(*NameInputField, name)) return;
  // The dialog stays open while the request is under way, since CloseSelf is called only from this
  // action.
  Singleton<PlayerController>::Ref().OnReq1602(name, {this, [this] {
                                                        AudioMgr::PlayEffect("Btn001");
                                                        CloseSelf();
                                                      }});
}

// ---------------------------------------------------------------- the signature

void ProfileSignDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  NameInputField->SetText(Singleton<PlayerModel>::Ref().BaseInfo.sign);
  // Called by hand so that the counter fits the text just set, before the player types anything.
  OnTyped();
}

void ProfileSignDialog::OnTyped() {
  // Counts the trimmed text, as OnClickConfirm does, so outer blanks do not use up the limit
  // shown.
  TxtLength->SetText(fmt::format("{} / {}", Utility::CalculatePlaces(Utility::Trimmed(NameInputField->text)),
                                 LoadConfigMgr::GetGlobalInt("maxCharSign")));
}

void ProfileSignDialog::OnClickConfirm() {
  const std::string sign = Utility::Trimmed(NameInputField->text);
  // An empty text is ignored without a message, so a signature cannot be removed here.
  if (sign.empty()) return;
  if (sign == Singleton<PlayerModel>::Ref().BaseInfo.sign) return CloseSelf();
  if (Utility::CalculatePlaces(sign) > LoadConfigMgr::GetGlobalInt("maxCharSign"))
    return Refuse(*NameInputField, "profile_12");
  if (!CheckWords(*NameInputField, sign)) return;
  // Runs later, as the reply action: the toggle and the field are read at that moment, not when
  // confirm was pressed.
  const auto accepted = [this] {
    if (ToggleShareFriendGroup->IsOn())
      Singleton<FriendController>::Ref().OnReq1931(NameInputField->text);  // as he typed it
    AudioMgr::PlayEffect("Btn001");
    CloseSelf();
  };
  Singleton<PlayerController>::Ref().OnReq1606(sign, {this, accepted});
}

}  // namespace Game
