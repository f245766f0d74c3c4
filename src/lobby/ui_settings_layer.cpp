/*
 * Fills the dialog with the stored settings and writes changes back as the player makes them,
 * except the resolution, which waits in resolution_ until the dialog is destroyed. OnEnter learns
 * whether a battle is running, has Init fill the controls, and only then listens to the language
 * lists. fight_ picks the lobby or the battle form, and ShowWaysOut narrows the battle buttons to
 * the kind of battle. Buttons that lead to another screen or out of the battle close the dialog,
 * then hand over to a controller.
 */
#include "lobby/ui_settings_layer.h"

#include "battle/control/debug_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "lobby/player_controller.h"
#include "lobby/settings_controller.h"
#include "model/player/player_model.h"
#include "model/player/reports.h"
#include "model/player/tutorial_model.h"
#include "net/login_controller.h"
#include "publisher/game_recorder_manager.h"
#include "publisher/sdk_manager.h"
#include "tasks/tutorial_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UISettingsLayer)

namespace {

// The same numbers come from the buttons as `sign` and go to the recorder to be saved, so
// renumbering them would misread choices already stored.
constexpr int kByHand = 1, kOff = 2, kEveryBattle = 3;

SettingsController& Settings() {
  return Singleton<SettingsController>::Ref();
}

void Show(const std::vector<engine::Ref<engine::Object>>& all, bool show) {
  for (const auto& one : all) one->SetActive(show);
}

// The options go in before the value, since the value is an index into them. Setting it silently
// keeps the filling from passing for a choice by the player.
void Choose(engine::Dropdown& list, const std::vector<std::string>& names, int chosen) {
  list.SetOptions(names);
  list.SetValueSilently(chosen);
}

const ShotOf kInLobby("UI_Common_Setting_Prefab", [] {
  LayerManager::ShowLayer(LayerType::UI_SettingsLayer_Prefab, LayerKind::PopUpTapOutside);
});
const ShotOf kInBattle("settings.battle", [] {
  LayerManager::ShowLayer(LayerType::UI_SettingsLayer_Prefab, LayerKind::PopUpTapOutside,
                          Bundle().Put(UISettingsLayer::kIsFight, true));
});

}  // namespace

void UISettingsLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Must be read before Init, which picks the form and the ways out by it.
  fight_ = intent->Extras().Get(kIsFight);
  Init();
  // From here on the player changes them.
  SwitchLang->OnValueChanged.Add(this, [this](int index) { OnClickLang(index); });
  SwitchVLang->OnValueChanged.Add(this, [this](int index) { OnClickVLang(index); });
}

void UISettingsLayer::Init() {
  const LanguageMgr& languages = Singleton<LanguageMgr>::Ref();
  Choose(*SwitchLang, languages.SupportLangName, Settings().GetLang());
  Choose(*SwitchVLang, languages.SupportVLangName, Settings().GetVocalLang());
  // With a single voice language there is nothing to choose, so the row appears from two upwards.
  VoicesRow->SetActive(languages.SupportVLangName.size() > 1);
  const GameRecorderManager& recorder = GameRecorderManager::Instance();
  // A device that cannot record shows as off, and the saved choice is left untouched.
  OnResetRecordBtnTxt(recorder.JudgeMechineSupportRecording() ? recorder.GetPlayerRecorderData() : kOff);
  SliderMusic->SetValueSilently(Settings().GetMusic());
  SliderSound->SetValueSilently(Settings().GetSound());
  SliderResolution->SetValueSilently(Settings().GetResolutionValue());
  SwitchFps->SetOnSilently(Settings().GetFps() == Constant::FRAME_RATE_60);
  LobbyForm->SetActive(!fight_);
  BattleForm->SetActive(fight_);
  const PlayerModel& player = Singleton<PlayerModel>::Ref();
  TextPlayer->SetText(player.AccountInfo.nickname);
  const bool has_publisher = SysPlatform::IsUsingSDK();  // who answers for accounts and questions
  BtnUserCenter->SetActive(has_publisher);
  BtnCustomer->SetActive(has_publisher);
  Prompter->SetActive(!has_publisher);  // in the place of their buttons
  ShowWaysOut();
}

void UISettingsLayer::ShowWaysOut() {
  // At most one of surrender, trial and exit shows, because watching rules out the first two and a
  // trial rules out surrender. In a tutorial that is neither watched nor a trial, none of the
  // three does.
  const PvpSceneModel& battle = Battle();
  const bool tutorial = Singleton<TutorialModel>::Ref().IsTutorialLevel();
  const bool trial = battle.battleType == PVP::BattleType::Trial, watching = battle.IsSpectator();
  BtnSurrender->SetActive(fight_ && !watching && !tutorial && !trial);
  BtnTrial->SetActive(trial && !watching);
  BtnExit->SetActive(fight_ && watching);
  BtnGameRule->SetActive(!tutorial);
  // The first match wins: a trial that is being watched reads "settings_watching", not
  // "settings_trial".
  TextBattle->SetText(LanguageMgr::LanguageUI(watching   ? "settings_watching"
                                              : trial    ? "settings_trial"
                                              : tutorial ? "settings_tutorial"
                                                         : "settings_battle"));
}

void UISettingsLayer::OnDestroy() {
  BaseDialogLayer::OnDestroy();
  // Empty when the slider was not moved or ended on the stored value. Otherwise the value is
  // stored first, because ResetResolution takes no argument and has to find it in the settings.
  if (!resolution_) return;
  Settings().SetResolutionValue(*resolution_);
  Settings().ResetResolution();
}

void UISettingsLayer::OnValueChangeMusic(float value) {
  if (value != Settings().GetMusic()) Settings().SetMusic(value);
}
void UISettingsLayer::OnValueChangeSound(float value) {
  if (value != Settings().GetSound()) Settings().SetSound(value);
}
void UISettingsLayer::OnValueChangeResolution(float value) {
  // Cleared first, so that returning to the stored value drops an earlier pick. With 0.8 stored, a
  // drag to 0.5 is kept for later, and a drag back to 0.8 leaves nothing to apply.
  resolution_.reset();
  if (value != Settings().GetResolutionValue()) resolution_ = value;
}

void UISettingsLayer::OnClickFPS() {
  AudioMgr::PlayEffect("Btn001");
  Settings().SetFps(SwitchFps->IsOn() ? Constant::FRAME_RATE_60 : Constant::FRAME_RATE_30);
}

void UISettingsLayer::OnClickLang(int index) {
  // The index comes from a list filled with SupportLangName, so both vectors must keep the same
  // order. An index without an entry here is ignored.
  const auto& offered = Singleton<LanguageMgr>::Ref().SupportLangShot;
  if (index < 0 || index >= static_cast<int>(offered.size())) return;
  AudioMgr::PlayEffect("Btn001");
  Settings().SetLang(LanguageMgr::GetLanguageByShort(offered[index]));
}

void UISettingsLayer::OnClickVLang(int index) {
  // As for the texts, but through the voice lists, which may be shorter and ordered differently.
  const auto& offered = Singleton<LanguageMgr>::Ref().SupportVLangShot;
  if (index < 0 || index >= static_cast<int>(offered.size())) return;
  AudioMgr::PlayEffect("Btn001");
  Settings().SetVocalLang(LanguageMgr::GetLanguageByShort(offered[index]));
}

// ---------------------------------------------------------------- recording

void UISettingsLayer::OnClickRecordBtn(int sign) {
  GameRecorderManager& recorder = GameRecorderManager::Instance();
  // Either refusal returns before anything is saved, so the stored choice and the buttons stay as
  // they were.
  if (recorder.ForceCloseRecording())
    return ToastManage::MakeUIText(LanguageMgr::LanguageUI("ui_common_tip_1"));
  if (!recorder.JudgeMechineSupportRecording())
    return ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Common_Settimg_NosupportRecord"));
  // Saved before JudgeShowRecorder, which is not given the new choice.
  recorder.SavePlayerRecorderData(sign);
  recorder.JudgeShowRecorder();
  OnResetRecordBtnTxt(sign);
}

void UISettingsLayer::OnResetRecordBtnTxt(int sign) {
  // Each choice has an "on" and an "off" look, and exactly one of the two shows. Off (2) lights
  // neither choice, while 3 lights only the automatic one.
  Show(BtnAutoRecordOn, sign == kEveryBattle);
  Show(BtnAutoRecordOff, sign != kEveryBattle);
  Show(BtnPlayRecordOn, sign == kByHand);
  Show(BtnPlayRecordOff, sign != kByHand);
}

// ---------------------------------------------------------------- account and ways out

void UISettingsLayer::OnClickUserCenter() {
  // Nothing after this call touches the dialog's own fields, so the order holds even if closing
  // destroys it at once. The other handlers that close first keep to the same rule.
  OnCloseLayer();
  Singleton<PlayerController>::Ref().ShowUserCenter();
}

void UISettingsLayer::OnClickSwitchAccount() {
  // Goes out before either branch below drops the account.
  ReportDoing(Constant::EnumGameModelType::Offline);
  OnCloseLayer();
  if (SysPlatform::IsUsingSDK())
    SDKManager::GetInstance().DoLogout();
  else
    Singleton<LoginController>::Ref().ClearData();  // the account is the name that is typed there
}

void UISettingsLayer::OnClickCustomer() {
  OnCloseLayer();
  Singleton<PlayerController>::Ref().ShowCustomer(true);
}

void UISettingsLayer::OnClickGameRule() {
  OnCloseLayer();
  LayerManager::ShowLayer(LayerType::UI_Rule_Dialog_Prefab, LayerKind::PopUpTapOutside);
}

void UISettingsLayer::OnClickLeave() {
  // The dialog is not closed here, and Quit runs only from the confirmation.
  UITools::ShowConfirm(LanguageMgr::LanguageUI("system_10"), [] { UITools::Quit(); });
}

// Mind the names: surrender goes to the controller's OnClickExit, while this class's own
// OnClickExit is for spectators and calls OnClickExitWatch.
void UISettingsLayer::OnClickSurrenderButton() {
  OnCloseLayer();
  Singleton<DebugController>::Ref().OnClickExit();
}
void UISettingsLayer::OnClickExitTrialMode() {
  OnCloseLayer();
  Singleton<DebugController>::Ref().OnExitTrialMode();
}
void UISettingsLayer::OnClickExit() {
  OnCloseLayer();
  Singleton<DebugController>::Ref().OnClickExitWatch();
}
void UISettingsLayer::OnClickSkipTutorial() {
  OnCloseLayer();
  Singleton<TutorialController>::Ref().OnReq2203();
  SDKManager::AddSDKEvents("reportSkipGuide");
}

}  // namespace Game
