/*
 * Fills the shared message dialogs from the extras of their intent and runs the caller's callbacks
 * once they are answered. OnEnter copies texts and callbacks out of the bundle into labels and
 * members, and a button's handler later passes the stored callback to Answer. The order of closing
 * and answering matters to callers: the plain alert runs its callback while it is still open, the
 * other dialogs close first. ShowIcon and Answer are the helpers they share.
 */
#include "ui/dialogs/common_dialogs.h"

#include <algorithm>
#include <utility>

#include "engine/ui/layout.h"
#include "foundation/language_mgr.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/auto_scale_text.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(AlertDialogLayer)
DESCRIBED(ConfirmDialogLayer)
DESCRIBED(UIAlertDialogLayer)
DESCRIBED(CommonDialogLayer)
DESCRIBED(CommonScrollDialog)

namespace {

/// Runs an answer once, however often its button is hit.
void Answer(Action& action) {
  // The member is emptied before the call, so a second tap, or a callback that leads back to the
  // same handler, finds nothing to run. The local copy keeps the callable alive meanwhile.
  if (const Action once = std::exchange(action, {})) once();
}

/// A picture on the button in place of its words.
void ShowIcon(const std::string& path, const engine::Ref<engine::Image>& icon,
              const engine::Ref<engine::Text>& words) {
  // An empty path, a template without an icon and a picture that is not found all end as null. The
  // icon is then hidden and the button keeps its words.
  const engine::SpritePtr sprite = path.empty() || !icon ? nullptr : engine::FindSprite(path);
  if (icon) icon->Object().SetActive(sprite != nullptr);
  if (!sprite) return;
  icon->sprite = sprite;
  icon->SetNativeSize();
  if (words) words->Object().SetActive(false);
}

}  // namespace

// ---------------------------------------------------------------- alert

void AlertDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  MessageText->SetText(extras.Get(DialogExtra::kMsg));
  callback_ = extras.Get(DialogExtra::kCallback);
  ShowIcon(extras.Get(DialogExtra::kIconPath), ButtonIcon, ButtonText);
}

void AlertDialogLayer::OnClickOK() {
  SetAnswered();
  Answer(callback_);
  CloseSelf();
}

// ---------------------------------------------------------------- question

void ConfirmDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  MessageText->SetText(extras.Get(DialogExtra::kMsg));
  const std::string title = extras.Get(DialogExtra::kTitle), button = extras.Get(DialogExtra::kButtonText);
  TitleText->SetText(title);
  TitleText->Object().Parent()->SetActive(!title.empty());  // an empty ribbon says nothing
  // Without a given text the button keeps the words of its template. Given both a text and an icon
  // that is found, the icon wins, as ShowIcon hides the words set here.
  if (!button.empty() && ButtonText) ButtonText->SetText(button);
  ShowIcon(extras.Get(DialogExtra::kIconPath), ButtonIcon, ButtonText);
  callback_ok_ = extras.Get(DialogExtra::kCallbackOK);
  callback_cancel_ = extras.Get(DialogExtra::kCallbackCancel);
  callback_close_ = extras.Get(DialogExtra::kCallbackClose);
}

void ConfirmDialogLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // An exit while LayerManager rebuilds its layers does not count as closing, so the callback is
  // kept.
  if (!LayerManager::IsRebuilding()) Answer(callback_close_);
}

void ConfirmDialogLayer::OnClickOK() {
  // Both answers leave their members before the dialog closes, so a tap on OK followed by one on
  // Cancel runs only the first. The chosen one waits in a local until CloseSelf has been called.
  Action answer = std::exchange(callback_ok_, {});
  callback_cancel_ = {};
  CloseSelf();
  Answer(answer);
}

void ConfirmDialogLayer::OnClickCancel() {
  Action answer = std::exchange(callback_cancel_, {});
  callback_ok_ = {};
  CloseSelf();
  Answer(answer);
}

// ---------------------------------------------------------------- alert with a title

void UIAlertDialogLayer::Show(const std::string& msg, const std::string& okButtonText, Action callback,
                              UIAlertActionStyle alertActionStyle, const std::string& title,
                              const std::string& desc, const std::string& alertTips,
                              const std::string& cancelButtonText) {
  // Empty texts are put in as they are. OnEnter replaces an empty title or button text and hides
  // an empty description or tip.
  LayerManager::ShowLayer(LayerType::UIAlertDialogLayer, LayerKind::DialogTapOutside,
                          Bundle()
                              .Put(TitleKey, title)
                              .Put(DescriptionKey, desc)
                              .Put(MessageKey, msg)
                              .Put(AlertTipsKey, alertTips)
                              .Put(CancelButtonTextKey, cancelButtonText)
                              .Put(OKButtonTextKey, okButtonText)
                              .Put(UIAlertActionStyleKey, alertActionStyle)
                              .Put(CallbackKey, std::move(callback)));
}

void UIAlertDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Without a bundle the template's texts stay, and callback_ stays empty, so OK merely closes.
  if (!intent->GetExtras()) return;
  const Bundle& extras = intent->Extras();
  const auto text = [&](Extra<std::string> extra, std::string_view usual) {
    std::string given = extras.Get(extra);
    return given.empty() ? LanguageMgr::LanguageUI(usual) : given;
  };
  TitleText->SetText(text(TitleKey, "system_1"));

  const std::string description = extras.Get(DescriptionKey);
  DescriptionText->SetText(description);
  // The height is measured from the description just set, so this has to follow SetText. Handing
  // it to the layout element reserves that much room above the message.
  Description->preferred_height = AutoScaleText::AutoResize(DescriptionText.Get(), AutoScaleText::Vertical).y;
  Description->Object().SetActive(!description.empty());

  MessageText->SetText(extras.Get(MessageKey));
  const std::string tips = extras.Get(AlertTipsKey);
  Tips->SetActive(!tips.empty());
  TipsText->SetText(tips);

  // Default shows both buttons; OK leaves only the one, and the cancel text is then not looked up.
  const bool cancels = extras.Get(UIAlertActionStyleKey) == Default;
  CancelButton->SetActive(cancels);
  if (cancels) CancelButtonText->SetText(text(CancelButtonTextKey, "common_btn_cancel_withSpace"));
  OKButtonText->SetText(text(OKButtonTextKey, "common_btn_ok_withSpace"));
  callback_ = extras.Get(CallbackKey);
}

void UIAlertDialogLayer::OnOKClicked() {
  CloseSelf();
  Answer(callback_);
}

// ---------------------------------------------------------------- messages

void CommonDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  MessageText->SetText(intent->Extras().Get(DialogExtra::kMsg));
}

void CommonScrollDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  const std::string button = extras.Get(DialogExtra::kButtonText);
  const std::string title = extras.Get(kCommonScrollDialogTitle);
  const std::string body = extras.Get(kCommonScrollDialogBody);
  // Each empty text leaves the template's own in place. The alignment is read only along with a
  // body.
  if (!button.empty()) ButtonText->SetText(button);
  if (!title.empty()) TitleText->SetText(title);
  if (!body.empty()) {
    BodyText->SetText(body);
    BodyText->align = extras.Get(kTextAnchor);
  }
  callback_ok_ = extras.Get(DialogExtra::kCallbackOK);
  FitText();
}

// Takes the room that the text leaves empty in Body away from Panel. With a Panel of 800 and a
// Body of 600, a text of 450 leaves 150 unused and the panel becomes 650; a text of 10 would give
// 210, so it stops at 220. A text taller than Body makes the difference negative, and the panel
// keeps its height.
void CommonScrollDialog::FitText() {
  constexpr float kLeast = 220;  // a sheet with a title and a button
  // Body's size and the text's width, on which its preferred height depends, must be settled
  // before they are measured.
  engine::LayoutNow(*Body);
  const float unused = Body->Size().y - BodyText->PreferredHeight();
  if (unused > 0) Panel->SetHeight(std::max(kLeast, Panel->Size().y - unused));
}

void CommonScrollDialog::OnClickOK() {
  CloseSelf();
  Answer(callback_ok_);
}

void CommonScrollDialog::OnClickClose() {
  AutoClose();
}

}  // namespace Game
