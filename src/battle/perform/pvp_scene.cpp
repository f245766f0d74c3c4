/*
 * Runs the scene of a battle: it lays the battlefield, plays its music and steps the states that
 * time the replay. Awake puts States on the stage, through which the battle calls back into the
 * scene; Start then loads what is seen and asks for the control layer. Once that layer has come,
 * LoadUILayerFinish starts the fight, unless a lesson comes first or a recording is running
 * already. Without states, the state calls do nothing and GetState answers None.
 */
#include "battle/perform/pvp_scene.h"

#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/scene_states.h"
#include "battle/perform/pvp_fight_root.h"
#include "config/battle_tables.h"
#include "engine/core/log.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/asset_bundle_model.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/fmod_component.h"
#include "model/player/reports.h"
#include "model/player/teacher.h"
#include "model/player/tutorial_model.h"
#include "publisher/game_recorder_manager.h"

namespace Game {

DESCRIBED(PvpScene)

class PvpScene::States final : public PVP::SceneStates {
 public:
  explicit States(PvpScene& scene) : scene_(&scene) {}
  void ShowPlainBackground() override {
    if (scene_) scene_->ShowPlainBackground();
  }
  void LoadUILayerFinish() override {
    if (scene_) scene_->LoadUILayerFinish();
  }

 private:
  engine::Ref<PvpScene> scene_;
};

void PvpScene::Awake() {
  BaseScene::Awake();
  // A second scene gives way to the first. It returns before states_ is set, so its Start and
  // Update find null and do nothing.
  if (instance_) {
    Object().Destroy();
    return;
  }
  instance_ = this;
  auto states = std::make_unique<States>(*this);
  // The pointer is kept before the move, as stage_ then owns the states.
  states_ = states.get();
  stage_ = std::make_unique<PVP::OnStage<PVP::SceneStage>>(std::move(states));
  states_->SetState(PVP::SceneState::LoadingRes, false);
  CameraOrignPos = SceneCameraRoot->Object().Position();
}

void PvpScene::OnDestroy() {
  // Cleared first, so that a call during the stage's end finds null instead of dying states.
  states_ = nullptr;
  stage_.reset();
}

void PvpScene::Start() {
  if (!states_) return;
  if (Battle().battleType == PVP::BattleType::PVPTutorial)
    ReportTutorialStep(0, Singleton<TutorialModel>::Ref().CurTutorialLevel());
  SendBattleType();
  AudioMgr::StopLoopEffect();
  // The order counts: InitBattleBg finds audioIDs_, InitMusic copies them into the list, and
  // PlayBgMusic draws from it.
  InitBattleBg();
  InitMusic();
  PlayBgMusic();
  // A recorded battle begins at once.
  states_->SetState(Battle().IsTv ? PVP::SceneState::PostMsg : PVP::SceneState::LoadingRes, false);
  if (auto* places = fightRoot->Get<PvpFightRoot>()) places->Init();
  Singleton<PvpSceneController>::Ref().ShowPvpControlUILayer();
  GameRecorderManager::Instance().JudgeShowRecorder();
}

void PvpScene::Update() {
  if (states_) states_->Update();
}

PVP::SceneState PvpScene::GetState() const {
  return states_ ? states_->GetState() : PVP::SceneState::None;
}
void PvpScene::SetState(PVP::SceneState state, bool pushOldState) {
  if (states_) states_->SetState(state, pushOldState);
}
void PvpScene::PopState() {
  if (states_) states_->PopState();
}

void PvpScene::LoadUILayerFinish() {
  // A beginner first learns what he sees, and the battle waits for it.
  const bool waits = Battle().battleType == PVP::BattleType::PVPTutorial && Teacher::Get().ExplainsLevel();
  // A recording has been in PostMsg since Start, so it is not begun a second time here.
  if (!waits && !Battle().IsTv) StartFight();
  // What is seen again goes on without the servers.
  if (!Battle().IsBattleExist && !Battle().IsTv) Singleton<PvpSceneController>::Ref().ShowReloginAlert();
}

void PvpScene::StartFight() {
  if (auto* places = fightRoot ? fightRoot->Get<PvpFightRoot>() : nullptr) places->SetHerosActive(true);
  if (GetState() == PVP::SceneState::Pause) PopState();
  // The opening hands are on their way already: what the server says next waits until they have come.
  const bool are_dealt = GetState() == PVP::SceneState::CardShow;
  // The dealing is taken off, PostMsg is put in its place, and CardShow goes on top again with
  // PostMsg remembered. When it is popped, the replay goes on with the messages.
  if (are_dealt) PopState();
  SetState(PVP::SceneState::PostMsg, false);
  if (are_dealt) SetState(PVP::SceneState::CardShow, true);
}

int PvpScene::ModeOf(PVP::BattleType type) {
  using Mode = Constant::EnumGameModelType;
  const auto mode = [type] {
    switch (type) {
      case PVP::BattleType::PVE:
        return Mode::PVEBattle;
      case PVP::BattleType::PVPFriend:
      case PVP::BattleType::UnlimitVs:
      case PVP::BattleType::ArenaVs:
      case PVP::BattleType::Arena2Vs:
        return Mode::FriendBattle;
      case PVP::BattleType::Peak:
        return Mode::ArenaBattle;
      case PVP::BattleType::Ranking:
        return Mode::RankBattle;
      case PVP::BattleType::Trial:
        return Mode::Trial;
      case PVP::BattleType::Psw_FairVs:
      case PVP::BattleType::Psw_UnlimitVs:
      case PVP::BattleType::Psw_ArenaVs:
      case PVP::BattleType::Psw_Arena2Vs:
        return Mode::PswMatchBattle;
      case PVP::BattleType::Activity_Battle:
        return Mode::ActivityBattle;
      default:
        return Mode::StandardModeBattle;
    }
  };
  return static_cast<int>(mode());
}

void PvpScene::SendBattleType() {
  using Mode = Constant::EnumGameModelType;
  // Watching and replaying come before the kind of battle: a watched ranking battle is reported as
  // WatchBattle.
  ReportDoing(Battle().IsWatch ? Mode::WatchBattle
              : Battle().IsTv  ? Mode::TvBattle
                               : static_cast<Mode>(ModeOf(Battle().battleType)));
}

void PvpScene::InitBattleBg() {
  for (const auto& [id, row] : Cfg_BattleScene_JsonReader::DataInFile()) {
    // The first row in use decides; later ones are not looked at.
    if (row.isActive != 1) continue;
    audioIDs_ = row.audio_id;
    AssetBundleManager& assets = AssetBundleManager::Instance();
    // The bundle is named after the folder of the prefab: a scene_path "a/b/c" gives "a/b" and the
    // suffix. It is loaded before the prefab in it.
    assets.LoadAssetBundle(row.scene_path.substr(0, row.scene_path.rfind('/')) +
                           std::string(AssetBundleModel::AssetBundleSuffix));
    engine::Object* ground = assets.LoadPrefabNotPool(row.scene_path, sceneObjRoot.Get());
    if (engine::Object* curtain = ground ? ground->FindBelow("Location") : nullptr)
      assets.LoadPrefabNotPool(row.sceneCurtain_path, curtain);
    return;
  }
  engine::LogWarning("no battlefield is in use");
}

void PvpScene::InitMusic() {
  randomMusicsRm.clear();
  randomMusics = audioIDs_;
}

void PvpScene::PlayBgMusic() {
  // With both lists empty there would be nothing to draw from in GetBgMusic. EndFight breaks the
  // chain in which each piece calls for the next.
  if ((randomMusics.empty() && randomMusicsRm.empty()) || GetState() == PVP::SceneState::EndFight) return;
  FmodComponent::PlayBGMByKey(GetBgMusic(), this, [this] { PlayBgMusic(); });
}

std::string PvpScene::GetBgMusic() {
  // Every piece once, then any.
  if (randomMusics.empty()) randomMusics = randomMusicsRm;
  // Both ends of the distribution count, hence size() - 1: for three pieces it draws 0, 1 or 2.
  const size_t index = std::uniform_int_distribution<size_t>(0, randomMusics.size() - 1)(random_);
  std::string key = randomMusics[index];
  randomMusics.erase(randomMusics.begin() + static_cast<std::ptrdiff_t>(index));
  randomMusicsRm.push_back(key);
  return key;
}

void PvpScene::ShowPlainBackground() {
  PVP::Stage::Performs().EndSuperSkill();
}

}  // namespace Game
