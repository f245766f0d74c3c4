/*
 * Fills the player's side of the battle screen once and then keeps it in step with the model.
 * Start calls Fill; after that the battle's events and the buttons call small handlers, which
 * mostly read Battle() anew instead of keeping copies. Widgets that a screen may lack go through
 * Show, which passes over empty references. The hand count and its warning shake share one tween
 * id, so that the shake can be found and stopped from anywhere. Replay speed works on the time of
 * the whole world, which OnDestroy must therefore set back.
 */
#include "battle/control/pvp_control_ui_layer.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "battle/control/battle_role_info_tips.h"
#include "battle/control/debug_controller.h"
#include "battle/control/stage_view.h"
#include "battle/core/fight_controller.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_history_card_controller.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/core/team.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "battle/view/card_library_layer.h"
#include "config/load_config_mgr.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/motion/tween.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/debug_model.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/sys_log_manager.h"
#include "model/player/teacher.h"
#include "model/player/tutorial_model.h"
#include "net/login_model.h"
#include "publisher/sdk_manager.h"
#include "ui/dialogs/doors.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Game {

DESCRIBED(PvpControlUILayer)

namespace {

constexpr engine::Color kMaskDark{0, 0, 0, 0.706f}, kMaskClear{0, 0, 0, 0};
constexpr engine::Color kEmpty{1, 0, 0, 1};  // the pile's badge
constexpr engine::Color kFull{1, 0.753f, 0.188f, 1};
constexpr engine::Vec3 kPop{1.2f, 1.2f, 1.2f};
// Indexed by tv_speed_, which starts at 1 and so at normal speed. The pips count along the same
// index, so another speed here needs another pair of pips to be seen.
constexpr std::array kTvSpeeds{0.5f, 1.0f, 2.0f};
constexpr float kTvPause = 0.0001f;  // not 0: what waits for time must not divide by it
// The id of the shake that warns of a full hand. UpdateMyTeamMaxCardNum asks by it whether the
// shake runs already, and OnDestroy stops it by it.
constexpr const char* kFullHand = "UpdateMyTeamMaxCardNumAnim";

// Signed, because it is compared with a limit that is added up in int.
int MyHand() {
  return static_cast<int>(Cards().GetCards(PVP::TeamType::My).size());
}

// An empty reference is passed over, and an object that is already in the wanted state is not
// touched, so refreshes may call this as often as they like.
void Show(const engine::Ref<engine::Object>& object, bool show) {
  if (object && object->ActiveSelf() != show) object->SetActive(show);
}
// The inner call hands over a Ref to the plain object, for which the overload above is preferred
// to this template; that is why it does not call itself.
template <class T>
void Show(const engine::Ref<T>& widget, bool show) {
  if (widget) Show(engine::Ref<engine::Object>(widget->Object()), show);
}

void Pop(engine::Text& text, int number, float grow, float shrink) {
  UITools::PlayTextChangeScaleAnim(&text, number, kPop, engine::Vec3(1), grow, shrink);
}

}  // namespace

// The base class enters first. Whether the buttons show is read here once, because the event for
// it tells only of later changes.
void PvpControlUILayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // The sheet lies over the stage: it must let touches through to the buttons on the heroes' bars.
  if (auto* touches = PanelBlockTouch->Get<engine::Image>()) touches->takes_touches = false;
  BattleRoleInfoTips::StayBelow(*arrwoArea);
  OnShowBattleUIChange();
}

void PvpControlUILayer::Start() {
  Fill();
  Singleton<HeroVoiceTipsController>::Ref().Start();
  if (BtnDebug) SysPlatform::HideDebugCompent(&BtnDebug->Object());
  if (SysPlatform::IsDebug()) SysLogManager::Collect();  // from now on
  // Only one who plays the trial himself gets its view. An empty path or a prefab that does not
  // load leaves the battle without it.
  if (Battle().battleType == PVP::BattleType::Trial && !Battle().IsWatch) {
    const std::string path = LoadConfigMgr::GetResourceCode(LayerType::UIBattleTrialModeView);
    engine::Object* view = path.empty() ? nullptr : UITools::LoadPrefab(path, TrialModeView.Get());
    if (view) view->SetAnchoredPosition({0, 0});
  }
  // The battle may be over before this layer starts. Its result is then taken from the model here
  // instead of from the event; OnBattleResult still decides whether to show it.
  if (!Battle().IsTv && Battle().battleResult.HasResult) OnBattleResult();
  Show(TutorialCardLibTips, !Battle().IsSpectator() && Teacher::Get().Explain(TutorialType::CardLibrary));
  if (TutorialModel::IsNewbie() && !Battle().IsSpectator()) Teacher::Get().EnterBattle();
}

void PvpControlUILayer::Update() {
  // The voice controller is a singleton without a frame of its own here: this layer starts it,
  // drives it and ends it.
  Singleton<HeroVoiceTipsController>::Ref().Update();
  // Numbers jump over the hand, but never over a question.
  if (engine::Camera* numbers = StageView::NumbersCamera())
    numbers->depth = LayerManager::GetCurLayerIntent() == GetIntent() ? 4 : 1;
}

void PvpControlUILayer::OnDestroy() {
  Teacher::Get().LeaveBattle();
  Singleton<HeroVoiceTipsController>::Ref().OnDestroy();
  engine::World::Get().Time.scale = 1;  // whatever a replay has made of it
  // The shake repeats without end and moves a text of this layer, so it must not outlive it.
  engine::KillTweens(kFullHand);
  Singleton<LoginModel>::Ref().Waitbattle = 0;
  // Empty if Fill found no team of the player's and left before a name was made.
  if (name_) PlayerNameFactory::OnReleasePlayerName(name_);
  BaseDialogLayer::OnDestroy();
}

void PvpControlUILayer::Fill() {
  EnableTurnButton(false);
  // Taken before UpdateMyTeamMaxCardNum below can start the shake. Read later, it might be a place
  // in the middle of a jolt, and the count would come to rest there.
  hand_count_place_ = TxtCurCardNum->Object().LocalPosition();
  Singleton<PvpHistoryCardController>::Ref().Init(HistoryCardPanel.Get(), PanelCardHistoryPreview.Get());
  // Stands before the check for a team, so the controls for watching are set up even if there is
  // no team to show.
  ShowWatchControls();
  const PVP::TeamPtr team = Battle().GetMyTeam();
  if (!team) return;
  TxtMyPower->SetText(std::to_string(team->Mananow));
  TxtMyPowerAll->SetText(std::to_string(team->Manamax));
  ShowMana();
  if (const auto back = UITools::LoadObject<engine::Sprite>(team->cardLibraryPath))
    CardLibIcon->sprite = back;
  TxtCardLibNum->SetText(std::to_string(team->CardNum));
  if (auto* avatar = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, MyHead.Get())) {
    avatar->RemoveClick();
    avatar->Init(team->avatarID, team->avatarFrameID);
  }
  TxtCurCardNum->SetText(std::to_string(MyHand()));
  UpdateMyTeamMaxCardNum();

  // Stays 0 if TeamId does not begin with a number that fits an int. Reading stops at the first
  // other character: "1042" and "1042x" both give 1042.
  int id = 0;
  std::from_chars(team->TeamId.data(), team->TeamId.data() + team->TeamId.size(), id);
  PlayerNameFactory::OnCreatePlayerName(name_, PlayerNameRoot.Get(), team->Nickname, id, 20, "#AE9177");
  if (name_) name_->SetPlayerNameData({.name = team->Nickname, .playerId = id});
}

// --- counts

void PvpControlUILayer::Refresh() {
  // The events bound to this bring no numbers along; all counts are read from the team, so one
  // call too many does no harm to them.
  const PVP::TeamPtr team = Battle().GetMyTeam();
  if (!team) return;
  Hand().CheckCardPower();
  Pop(*TxtMyPower, team->Mananow, 0.3f, 0.25f);
  Pop(*TxtMyPowerAll, team->Manamax, 0.3f, 0.25f);
  ShowMana();
  Pop(*TxtCardLibNum, team->CardNum, 0.22f, 0.1f);
  Pop(*TxtCurCardNum, MyHand(), 0.22f, 0.1f);
  ShowLibrary(team->CardNum);
  // With no mana left this can only switch the effect off. Mana gained during a turn does not
  // switch it on from here; RefreshAllFx does that when it is called.
  if (team->Mananow == 0) RefreshManaFx();
}

void PvpControlUILayer::ShowMana() {
  const PVP::TeamPtr team = Battle().GetMyTeam();
  if (MyMana && team) MyMana->Show(team->Mananow, team->Manamax);
}

// Remembers between calls whether the library was empty. With counts of 2, 0 and 12 the badge
// turns red at 0, and at 12 it turns white again and the effect plays; from 12 to 11 nothing
// plays.
void PvpControlUILayer::ShowLibrary(int cards) {
  ImgCardLibNum->color = cards ? engine::Color::White : kEmpty;
  if (cards && library_was_empty_) {
    // Played cards have been shuffled back into it.
    Fx_CardLibResetEffect->SetActive(false);
    // Switched off just before, so that this is a real change even if the effect is still active
    // from the last time.
    Fx_CardLibResetEffect->SetActive(true);
  }
  library_was_empty_ = cards == 0;
}

// Corrects the shown count to CardLibraryNum at once, without the jump that Refresh gives it.
// library_was_empty_ is left alone, so the effect of a refilled library stays a matter for
// ShowLibrary.
void PvpControlUILayer::CheckCardLibraryNum() {
  const PVP::TeamPtr team = Battle().GetMyTeam();
  if (!team || team->CardNum == team->CardLibraryNum) return;
  team->CardNum = team->CardLibraryNum;
  TxtCardLibNum->SetText(std::to_string(team->CardNum));
  ImgCardLibNum->color = team->CardNum < 1 ? kEmpty : engine::Color::White;
}

void PvpControlUILayer::RefreshManaFx() {
  const PVP::TeamPtr team = Battle().GetMyTeam();
  Show(Fx_ManaFlowEffect, team && team->Mananow != 0 && Battle().CheckTurnMe());
}

// Exactly one of the two back lights is on, as both follow from the same question.
void PvpControlUILayer::RefreshAllFx() {
  RefreshManaFx();
  Show(Fx_BlueBackLightEffect, Battle().CheckTurnMe());
  Show(Fx_RedBackLightEffect, !Battle().CheckTurnMe());
}

void PvpControlUILayer::OnRefreshCurCardNum() {
  Pop(*TxtCurCardNum, MyHand(), 0.22f, 0.1f);
  UpdateMyTeamMaxCardNum();
}

// The limit is the global number plus what the HandLimit states of each role in the team add. With
// 10 and a role that adds 2, a hand of 11 stays white, while 12 cards turn the count yellow and
// make it shake.
void PvpControlUILayer::UpdateMyTeamMaxCardNum() {
  int most = LoadConfigMgr::GetGlobalInt("cardsNowMaxNum");
  if (const PVP::TeamPtr team = Battle().GetMyTeam())
    for (const PVP::RolePtr& role : team->Roles)
      most += static_cast<int>(role->GetBuffValueAdd(PVP::StateType::HandLimit));
  engine::Object& count = TxtCurCardNum->Object();
  if (MyHand() < most) {
    engine::KillTweens(kFullHand);
    TxtCurCardNum->color = engine::Color::White;
    // A shake that is killed may leave the text off its place, so it is put back.
    count.SetLocalPosition(hand_count_place_);
  } else if (!engine::IsTweening(kFullHand)) {
    TxtCurCardNum->color = kFull;
    // Begun only if none runs yet; a second one on the same text would pull against the first. One
    // round is 1.6 seconds of shaking and 1 of rest, repeated until it is killed by its id.
    engine::Sequence shake;
    shake.Append(engine::ShakeLocal(count, 1.6f, {.strength = 3, .vibrato = 15, .whole_units = true}))
        .Wait(1);
    shake.SetTarget(count).SetLoops(-1).SetId(kFullHand);
  }
}

// One skill that finds the library empty several times is told of once: the ids A, A, B give two
// notices. In the opponent's turn nothing is said, and nothing is remembered either.
void PvpControlUILayer::OnEmptyCardLib(const std::string& skillId) {
  if (Battle().CheckTurnMe() && skillId != empty_skill_) {
    AudioMgr::PlayEffect("UiCardError");
    ToastManage::MakeUIText(LanguageMgr::LanguageUI("ui_battle_9"));
  }
  if (Battle().CheckTurnMe()) empty_skill_ = skillId;
}

// --- what plays next

void PvpControlUILayer::OnPlayDealCard() {
  Singleton<PvpNCardController>::Ref().PlayCard();
}
void PvpControlUILayer::OnSkillEnd() {
  Singleton<FightController>::Ref().TryPlayAllFight();
}

void PvpControlUILayer::OnOtherSuperSkill(int op, const std::string&, const std::string& cell) {
  if (op == 1)
    Net().ShowRoleSuperSkillReady(cell);
  else
    Net().HideRoleSuperSkillReady(cell);
}

// --- the opening hand

void PvpControlUILayer::OnReConnectInitCard() {
  if (!Battle().GetMyTeam()) return;
  LayerManager::CloseDownTo(LayerType::AlertDialogLayer);
  // The stage is darkened only if InitCards reports true; otherwise the mask stays as it was.
  if (Singleton<PvpInitCardController>::Ref().InitCards()) DarkenStage(true);
  DoFxCountDownEffect(false);
}

void PvpControlUILayer::OnClearInitCard() {
  DarkenStage(false);
}

// The mask is first made dark and solid again, since OnHideInitCard may have left it clear.
// Without that, the next cards to choose from would lie over a bright stage that takes touches.
void PvpControlUILayer::DarkenStage(bool dark) {
  OnHideInitCard(false);
  Show(PanelMask, dark);
}

// Leaves the mask active and only makes it clear, so the same call with false brings it back.
// Taking it away is done by DarkenStage.
void PvpControlUILayer::OnHideInitCard(bool hidden) {
  PanelMask->color = hidden ? kMaskClear : kMaskDark;
  PanelMask->takes_touches = !hidden;  // he looks at the stage, and may ask about its heroes
}

// --- connection and end

void PvpControlUILayer::OnDisconnect() {
  PVP::Stage::Screens().Close(PVP::Screen::SuperSkill);
  PVP::Stage::Screens().Close(PVP::Screen::DirectivitySkill);
}

// Pops nothing but a pause, so a scene that is in another state when the connection returns keeps
// it.
void PvpControlUILayer::OnReconnect() {
  if (PVP::Stage::Scene().GetState() == PVP::SceneState::Pause) PVP::Stage::Scene().PopState();
}

// Also bound to the event that the battle no longer exists. Outside a replay it does nothing.
void PvpControlUILayer::OnReconnectTimeOut() {
  if (Battle().IsTv) PVP::Stage::Scene().SetState(PVP::SceneState::Pause, true);
}

// Looks twice: now, whether the result is to be shown at once, and again when the delayed call
// runs, because the scene may have reached EndFight by then. The result itself is read only at
// that second moment.
void PvpControlUILayer::OnBattleResult() {
  if (!Battle().battleResult.IsShowResultImmd) return;
  Invoke("result", 2, 0, [] {
    if (PVP::Stage::Scene().GetState() == PVP::SceneState::EndFight) return;  // he has seen it
    const BattleResult& result = Battle().battleResult;
    Net().ShowBattleResultLayer(result.type, result.IsWin, result.ResultExternData);
  });
}

// --- hints

void PvpControlUILayer::OnShowKeyWord(const PVP::CardPtr& card) {
  // Without a card the type counts as 0, but costs is false anyway, so the tip is hidden.
  const auto type = static_cast<SkillType>(card ? card->CfgSkillType : 0);
  const bool costs =
      card && type != SkillType::ATTACK && type != SkillType::SPECIAL && type != SkillType::ITEM;
  Show(TutorialManaTips, costs && TutorialModel::IsNewbie());
}

void PvpControlUILayer::OnCardReset() {
  Show(TutorialManaTips, false);
}
void PvpControlUILayer::OnShowCardHistoryMask(bool show) {
  Show(PanelCardHistoryPreview, show);
}
void PvpControlUILayer::OnShowBattleUIChange() {
  Show(BtnRoot, Singleton<DebugModel>::Ref().IsShowBattleUI());
}

// --- buttons

void PvpControlUILayer::OnClickWin() {
  Singleton<DebugController>::Ref().OnClickWin();
}

void PvpControlUILayer::OnClickSetting() {
  ShowSettings(true);
}

void PvpControlUILayer::OnClickDebug() {
  LayerManager::ShowLayer(LayerType::UI_Debug_Dialog_Prefab, LayerKind::PopUpTapOutside);
}
void PvpControlUILayer::OnClickHelp() {
  Net().ShowBattleStatusHelpLayer();
}
void PvpControlUILayer::OnClickHistory() {
  Net().ShowBattleCardHistoryLayer();
}
void PvpControlUILayer::ShowFightLog() {
  Net().ShowFightLog();
}

// The library opens in either case; the changes go along only if the team could work them out.
// They are moved into the bundle, so they must not be read after that.
void PvpControlUILayer::OnCardLibraryClicked() {
  Bundle extras;
  PVP::Team::LibraryChanges changes;
  if (const PVP::TeamPtr team = Battle().GetMyTeam();
      team && team->TryGenerateCardLibraryHandlerParams(changes))
    extras.Put(UIBattleCardLibraryLayer::CardLibraryItemHandlerParamsKey, std::move(changes));
  LayerManager::ShowLayer(LayerType::UIBattleCardLibraryLayer, LayerKind::PopUpTapOutside, std::move(extras));
  // Once the player has opened the library himself, the tip counts as explained and is taken away
  // at once.
  Teacher::Get().SetExplained(TutorialType::CardLibrary);
  Show(TutorialCardLibTips, false);
}

void PvpControlUILayer::OnPressHistoryCard() {
  Singleton<PvpHistoryCardController>::Ref().IsHold = true;
}
void PvpControlUILayer::OnReleaseHistoryCard() {
  Singleton<PvpHistoryCardController>::Ref().IsHold = false;
}
// The hold is cleared before the card is carried out. OnReleaseHistoryCard alone only lets go,
// with nothing carried out.
void PvpControlUILayer::OnPressEndHistoryCard() {
  OnReleaseHistoryCard();
  Singleton<PvpHistoryCardController>::Ref().ExecuteHistoryCard();
}

// --- watching and replays

void PvpControlUILayer::OnClickWatcherList() {
  if (!Battle().GetWatcherRequser().empty()) Net().ShowWatcherListLayer();
}

void PvpControlUILayer::ShowWatchControls() {
  // A spectator gets a fixed text on this button. OnWatchersChanged, called at the end, returns at
  // once for him and so does not overwrite it.
  if (Battle().IsSpectator()) {
    Show(BtnWatcher, !Battle().IsTv);
    if (TxtWatcherNum) TxtWatcherNum->SetText(LanguageMgr::LanguageUI("ui_battle_8"));
  }
  Show(btnTurn, !Battle().IsTv);
  Show(TvGroup, Battle().IsTv);
  Show(BtnTvFast, Battle().IsTv);
  ShowTvSpeed();
  OnWatchersChanged();
}

// For a player the button is there only while someone watches. When the last one leaves, the open
// list is closed too.
void PvpControlUILayer::OnWatchersChanged() {
  if (Battle().IsSpectator() || !BtnWatcher) return;
  const size_t watchers = Battle().GetWatcherRequser().size();
  Show(BtnWatcher, watchers > 0);
  if (TxtWatcherNum && watchers) TxtWatcherNum->SetText(std::to_string(watchers));
  if (!watchers) PVP::Stage::Screens().Close(PVP::Screen::WatcherList, true);
}

// Goes round: from the start at index 1 to 2, then 0, then 1 again, which is normal, double, half
// and normal speed. During a pause the choice is shown, but time stays held until the replay goes
// on.
void PvpControlUILayer::OnClickBtnFast() {
  tv_speed_ = (tv_speed_ + 1) % static_cast<int>(kTvSpeeds.size());
  ShowTvSpeed();
}

void PvpControlUILayer::OnClickBtnPlayPause() {
  tv_status_ = tv_status_ == TVPlayStatus::On ? TVPlayStatus::Off : TVPlayStatus::On;
  ShowTvSpeed();
}

// At index 1 the lit pips 0 and 1 show and the unlit ones from 2 on. Both lists may be empty or of
// different length, as each is walked by its own size.
void PvpControlUILayer::ShowTvSpeed() {
  const bool plays = tv_status_ == TVPlayStatus::On;
  for (size_t pip = 0; pip < TvPipOn.size(); ++pip) Show(TvPipOn[pip], static_cast<int>(pip) <= tv_speed_);
  for (size_t pip = 0; pip < TvPipOff.size(); ++pip) Show(TvPipOff[pip], static_cast<int>(pip) > tv_speed_);
  if (TextTvSpeed) TextTvSpeed->SetText(fmt::format("{}x", kTvSpeeds[tv_speed_]));
  Show(TvPlaying, plays);
  Show(TvPaused, !plays);
  // The scale holds for the whole world, so it is touched in a replay only; a live battle also
  // comes through here from ShowWatchControls.
  if (Battle().IsTv) engine::World::Get().Time.scale = plays ? kTvSpeeds[tv_speed_] : kTvPause;
}

}  // namespace Game
