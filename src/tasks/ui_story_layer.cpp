/*
 * Plays a story node by node and lets a new player choose his name. Draw copies a node, sets
 * portraits, background and music, then either types out a line through Say or fills the option
 * buttons. A tap or a chosen option asks StoryModel for the next node, or hands a named function
 * to StoryController, whose TriggerNextEvent leads back to Draw. A null node ends the
 * conversation, and OnExit then runs the callback taken from the intent. The name layer checks
 * what was typed before it asks for the change, and hands over to its own callback in the same
 * way.
 */
#include "tasks/ui_story_layer.h"

#include <algorithm>
#include <utility>

#include "config/load_config_mgr.h"
#include "config/word_tables.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/utility.h"
#include "model/player/player_model.h"
#include "model/player/requests.h"
#include "publisher/analytics.h"
#include "publisher/sdk_manager.h"
#include "tasks/tutorial_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UIStoryPortraitItem)
DESCRIBED(UIStoryLayer)
DESCRIBED(UITutorialChangeNameLayer)

namespace {

constexpr const char* kTyping = "typing";

/// The length of a text up to its next letter.
size_t AfterNextLetter(const std::string& text, size_t from) {
  // In UTF-8 the bytes after the first of a letter have the form 10xxxxxx. The loop runs past
  // them, so a letter is not cut in half: in "é", two bytes long, 0 becomes 2. From the end of the
  // text it stays at the end.
  constexpr unsigned char kMore = 0x80, kMask = 0xc0;
  do ++from;
  while (from < text.size() && (static_cast<unsigned char>(text[from]) & kMask) == kMore);
  return std::min(from, text.size());
}

}  // namespace

void UIStoryPortraitItem::Show(const StoryModel::StoryPortraitNode& node) {
  constexpr engine::Color kShade{0.545f, 0.545f, 0.588f, 1};
  const bool shaded = node.portraitState == StoryModel::StoryPortraitState::Shading;
  for (const auto& [image, path] : {std::pair{Portrait, node.portraitPath}, {Emoji, node.emojiPath}}) {
    SetPicture(image, path);
    image->color = shaded ? kShade : engine::Color::White;
  }
  Portrait->Object().SetLocalScale({node.flipH ? -1.0f : 1.0f, 1, 1});
  Emoji->Object().SetAnchoredPosition(node.emojiPos);
  // The last sibling is drawn on top of the others.
  if (!shaded) Object().SetAsLastSibling();
}

// ---------------------------------------------------------------- the conversation

void UIStoryLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  callback_ = intent->Extras().Get(CallbackKey);
  for (int i = 0; i < static_cast<int>(Options.size()); ++i)
    Options[i]->OnClick.Set(this, [this, i] { OnOptionClicked(i); });
  Draw(Singleton<StoryModel>::Ref().First());
}

void UIStoryLayer::OnExit() {
  BaseDialogLayer::OnExit();
  AudioMgr::FadeVocal();
  // Emptied before it is called, so it runs once at most, even if it leads back here.
  if (const Action next = std::exchange(callback_, {})) next();
}

void UIStoryLayer::Draw(const Node* node) {
  if (!node) return Close();
  node_ = *node;
  AudioMgr::FadeVocal();
  Left->Show(node_.left);
  Middle->Show(node_.middle);
  Right->Show(node_.right);
  const bool asks = node_.type == StoryModel::StoryNodeType::Options;
  DialogObj->SetActive(!asks);
  OptionLayout->SetActive(asks);
  JumpButton->Object().SetActive(StoryModel::CanJump(node_));
  Background->Object().SetActive(!node_.cgPath.empty());
  if (!node_.cgPath.empty()) SetPicture(Background, node_.cgPath);
  // Nodes that name the same track as the one before let it play on instead of starting it again.
  if (node_.bgMusic != bgMusic_) {
    bgMusic_ = node_.bgMusic;
    FmodComponent::StopBGM();
    FmodComponent::PlayBGM(bgMusic_);
  }
  if (!asks) return Say(node_.dialog);
  for (size_t i = 0; i < Options.size(); ++i) {
    // Buttons without an option of their own are hidden, whether the list is too short or the
    // entry is unset.
    const auto* option = i < node_.options.size() && node_.options[i] ? &*node_.options[i] : nullptr;
    Options[i]->Object().SetActive(option != nullptr);
    if (option) Options[i]->Object().GetBelow<engine::Text>(true)->SetText(option->content);
  }
  MessageCenter::DispatchMessage(OptionViewAppearedEvent);
}

void UIStoryLayer::Say(const StoryModel::StoryDialogNode& line) {
  constexpr float kWithoutVoice = 5, kFaster = 2.5f;
  // The name stands on the left only if the left portrait exists and is not shaded. A speaker in
  // the middle has his name on the right.
  const bool on_left =
      !node_.left.portraitPath.empty() && node_.left.portraitState == StoryModel::StoryPortraitState::Normal;
  NameLeft->SetActive(on_left);
  NameRight->SetActive(!on_left);
  (on_left ? HeroNameLeft : HeroNameRight)->SetText(line.name);
  line_ = line.content;
  said_ = 0;
  VocalWords->SetText("");
  NextEffect->SetActive(false);
  const float spoken = line.vocalPath.empty() ? 0 : AudioMgr::PlayVocal(line.vocalPath);
  size_t letters = 0;
  for (size_t at = 0; at < line_.size(); at = AfterNextLetter(line_, at)) ++letters;
  // An empty line is finished at once; below it would divide by zero.
  if (!letters) return SaidAll();
  // Letters run 2.5 times as fast as the voice. Twenty letters with a voice of 4 seconds take 0.08
  // seconds each, 1.6 in all; without a voice, 0.1 each.
  const float letter = (spoken > 0 ? spoken : kWithoutVoice) / kFaster / static_cast<float>(letters);
  Invoke(kTyping, letter, letter, [this] {
    said_ = AfterNextLetter(line_, said_);
    VocalWords->SetText(line_.substr(0, said_));
    if (said_ == line_.size()) SaidAll();
  });
}

void UIStoryLayer::SaidAll() {
  CancelInvoke(kTyping);
  VocalWords->SetText(line_);
  // This mark is also the state of the line: OnDialogClicked takes it as the sign that everything
  // has been said.
  NextEffect->SetActive(true);
}

void UIStoryLayer::OnDialogClicked() {
  if (!NextEffect->ActiveSelf()) return SaidAll();
  if (node_.funcName.empty()) return Draw(Singleton<StoryModel>::Ref().Next(node_.nextID));
  Singleton<StoryController>::Ref().ExcuteTriggeredEvent(node_.funcName, node_.parameters, node_.nextID);
}

void UIStoryLayer::OnOptionClicked(int option) {
  MessageCenter::DispatchMessage(OptionClickedEvent);
  if (node_.type != StoryModel::StoryNodeType::Options || !node_.options[option]) return;
  // Copied, because Draw overwrites node_ while the option is still in use.
  const StoryModel::StoryOptionNode chosen = *node_.options[option];
  if (chosen.funcName.empty()) return Draw(Singleton<StoryModel>::Ref().Next(chosen.nextID));
  Singleton<StoryController>::Ref().ExcuteTriggeredEvent(chosen.funcName, chosen.parameters, chosen.nextID);
}

void UIStoryLayer::OnJumpClicked() {
  if (StoryModel::CanJump(node_)) Draw(Singleton<StoryModel>::Ref().Jump(node_));
}

void UIStoryLayer::OnTriggerNextEvent(int node) {
  // Zero and below leave the current node standing. A positive number that Find does not know
  // closes the layer through Draw.
  if (node > 0) Draw(Singleton<StoryModel>::Ref().Find(node));
}

void UIStoryLayer::Close() {
  // Typing stops first, and listeners hear of the end while the layer is still there.
  CancelInvoke(kTyping);
  MessageCenter::DispatchMessage(ViewWillDismiss);
  CloseSelf();
}

// ---------------------------------------------------------------- the name

void UITutorialChangeNameLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  callback_ = intent->Extras().Get(kCallback);
  NameInputField->OnChange.Set(this, [this](const std::string&) { OnInputFieldEndEdit(); });
  OnInputFieldEndEdit();
}

void UITutorialChangeNameLayer::OnExit() {
  BaseDialogLayer::OnExit();
  if (const Action next = std::exchange(callback_, {})) next();
}

/// The server may have taken the name, and only its answer was lost: another one would cost diamonds.
void UITutorialChangeNameLayer::OnReconnectEvent() {
  if (!Singleton<PlayerModel>::Ref().BaseInfo.isNewbie) CloseSelf();
}

void UITutorialChangeNameLayer::OnInputFieldEndEdit() {
  // This looks at the raw text, so blanks alone still show the button; OnConfirmClicked trims them
  // and does nothing.
  ConfirmButton->Object().SetActive(!NameInputField->text.empty());
}

void UITutorialChangeNameLayer::OnRandomClicked() {
  const auto* names = Cfg_NameRandom_JsonReader::Get<Cfg_NameRandom_JsonReader>();
  NameInputField->SetText(names ? names->CreateRandomName() : "");
  TutorialController::LogByStep(10605);
}

void UITutorialChangeNameLayer::Refuse(const char* text, bool sound) {
  if (sound) AudioMgr::PlayEffect("UiCardError");
  ToastManage::MakeUIText(LanguageMgr::LanguageUI(text));
  engine::ShakeLocal(NameInputField->Object(), 0.3f, {.strength = 8});
}

void UITutorialChangeNameLayer::OnConfirmClicked() {
  TutorialController::LogByStep(10606);
  const std::string name = Utility::Trimmed(NameInputField->text);
  if (name.empty()) return;
  if (Utility::CheckSpecialChar(name)) return Refuse("profile_11", false);
  // A limit of zero or less switches this check off.
  if (const int most = LoadConfigMgr::GetGlobalInt("maxCharNiceName");
      most > 0 && Utility::CalculatePlaces(name) > most)
    return Refuse("profile_10", true);
  if (std::string masked; Cfg_NameFilter_JsonReader::Replace(name, masked, '*')) {
    // He gets the masked name to look at and has to confirm again; it is not sent by itself.
    NameInputField->SetText(masked);
    return Refuse("profile_21", true);
  }
  // The layer stays open after the tap and closes only in this callback, or on a reconnect that
  // finds him no longer a newbie.
  ChangeName(name, {this, [this] {
                      AudioMgr::PlayEffect("Btn001");
                      CloseSelf();
                    }});
  TrackingIOSDKManager::Register(Singleton<SDKData>::Ref().Uuid);
}

}  // namespace Game
