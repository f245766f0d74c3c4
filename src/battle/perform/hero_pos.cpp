/*
 * Puts a hero's figure, bar and shadow on one place of the battle and keeps them in step with his
 * state. LoadRole ties role and place together, makes figure and bar, then fills the actor with
 * pictures and anchors; most other methods build on what it has set. RefreshRoleStatus changes
 * between figure and tombstone, and BindFx uses the figure's anchors for effects. LateUpdate draws
 * the shadow after the moving figure. Where a part has not been made or assigned, the methods
 * mostly do without it.
 */
#include "battle/perform/hero_pos.h"

#include <algorithm>

#include "battle/core/battle_state.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/perform/bind_info.h"
#include "battle/perform/fallen_hero.h"
#include "battle/perform/hurt_value_normal.h"
#include "battle/view/hero_bar.h"
#include "battle/view/hero_panel_buff.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/debug_model.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "ui/dialogs/toast_manage.h"

namespace Game {

DESCRIBED(HeroPos)

namespace {

constexpr const char* kActor = "Char_Common_BattleUnit_Actor_Prefab";
constexpr std::string_view kModelEnd = "Bip.prefab";
constexpr float kOutOfStep = 0.29f;      // seconds by which each place breathes later than the one before
constexpr float kShadowShrinks = 0.35f;  // for each unit that the figure is in the air

// Cuts only the ending, so "a/X0_Bip.prefab" gives "a/X0_", to which the names of the other assets
// are added. A path with another ending stays whole.
std::string Prefix(const std::string& characterPath) {
  return characterPath.ends_with(kModelEnd) ? characterPath.substr(0, characterPath.size() - kModelEnd.size())
                                            : characterPath;
}

// Bears a mark that was never assigned, and leaves one alone that is already as wanted.
void Show(const engine::Ref<engine::Object>& mark, bool show) {
  if (mark && mark->ActiveSelf() != show) mark->SetActive(show);
}

}  // namespace

// "a/X0_Bip.prefab" with Atk gives "a/X0_Atk.png", and in state 2 "a/X0_T2_Atk.png".
std::string HeroPos::PosePath(const std::string& characterPath, GameActor::ActorAction pose, int state) {
  const std::string look = state > 0 ? "T" + std::to_string(state) + "_" : "";
  return Prefix(characterPath) + look + GameActor::kActionNames[pose] + ".png";
}

// The two target marks are looked up once, here. Without an object to search they stay empty, and
// the methods that show them return at once.
void HeroPos::Awake() {
  UpdateShadow();
  const engine::Object* marks = Target ? Target.Get() : MarkPointTarget.Get();
  if (!marks) return;
  heroTarget_ = marks->Find("UI_Battle_TargetIndicator");
  heroTargetEnd_ = marks->Find("UI_Battle_TargetIndicator_End");
}

// Falls back to the place's own object, so callers get something to hang things on even when
// neither reference is assigned.
engine::Object& HeroPos::Stand() const {
  return container ? *container : heroMainTransform ? *heroMainTransform : Object();
}

// ---------------------------------------------------------------- the hero

bool HeroPos::LoadRole(const PVP::RolePtr& role, bool isEnemy) {
  if (!role) return false;
  bindRole = role;
  IsEnemy = isEnemy;
  // Set before the figure is loaded, so that the role finds its place even when LoadRole returns
  // false for want of a figure.
  role->heroPos = this;
  engine::Object* figure =
      AssetBundleManager::Instance().LoadPrefabNotPool(LoadConfigMgr::GetResourceCode(kActor));
  if (!figure) {
    engine::LogWarning("load character failed: path: {0}", role->CharacterPath);
    return false;
  }
  Actor = figure->Get<GameActor>();
  if (!Actor) {
    engine::LogWarning("load character failed: path: {0} do not have GameActor Component",
                       role->CharacterPath);
    figure->Destroy();
    return false;
  }
  figure->SetParent(&Stand());
  figure->ResetLocal();
  figure->SetLocalScale(Mirrored());
  // Only what is below the figure is gathered. Bar and tombstone hang on Stand() beside it, so
  // ShowFigure does not touch them.
  heroRendereres_.clear();
  for (engine::Drawable* part : figure->GetAllBelow<engine::Drawable>(true))
    heroRendereres_.emplace_back(part);
  MarkPointTarget = figure;
  HeadBip = Actor->HeadBipObj;
  MiddleBip = Actor->MiddleBipObj;
  Actor->bindRole = role;
  Actor->Style = role->Cfg ? role->Cfg->heroType : 0;
  if (HeadBip) HeadBip->SetLocalScale(1);
  if (MiddleBip) MiddleBip->SetLocalScale(1);
  heroBar = HeroBar::Create(&Stand(), role);
  UpdateShadow();
  LoadRoleFrameSprite();
  RefreshDebugModelSetting();
  RefreshRoleBar(role);
  return true;
}

void HeroPos::ReLoadRole(const PVP::RolePtr& role, bool isEnemy, bool isInBattleScene) {
  if (!role) return;
  if (isInBattleScene) {
    // LoadRole does not remove what is there, so the old figure, bar and tombstone have to go
    // first, or two of them would share one stand.
    if (Actor) Actor->Object().DestroyNow();
    if (heroBar) heroBar->Object().DestroyNow();
    DropTombstone();
    LoadRole(role, isEnemy);
  } else {
    RefreshRoleBar(role);
  }
  // Comes last because it works on the figure and bar just made. With true, a dead hero gets his
  // tombstone without PlayCard, and a living one has no rising shown.
  RefreshRoleStatus(role->Status(), true);
}

void HeroPos::LoadRoleFrameSprite() {
  if (!Actor || !bindRole) return;
  AssetBundleManager& assets = AssetBundleManager::Instance();
  const std::string& path = bindRole->CharacterPath;
  // There already, unless he came after the scene was loaded.
  assets.LoadAssetBundle(path.substr(0, path.rfind('/')) + std::string(AssetBundleModel::AssetBundleSuffix));
  const std::string anchorPath = Prefix(path) + "Bip_Asset.asset";
  const auto anchorAsset = assets.LoadAsset<TextAsset>(anchorPath);
  if (!anchorAsset) engine::LogWarning("{0} not found", anchorPath);
  const auto anchors =
      anchorAsset ? ReadAnchors(anchorAsset->text) : std::vector<GameActor::ActorActionFrame>();
  auto& frames = Actor->ActorFrame;
  // Cuts off the special states of an earlier load, so that those added below begin at index Count
  // again.
  frames.resize(GameActor::Count);
  for (int pose = 0; pose < GameActor::Count; ++pose) {
    const auto i = static_cast<size_t>(pose);
    // Replaces the whole frame, sprite included, so the sprite has to be set after it. A pose that
    // the asset lacks keeps the anchors it had.
    if (i < anchors.size()) frames[i] = anchors[i];
    frames[i].ActionSprite =
        assets.LoadAsset<engine::Sprite>(PosePath(path, static_cast<GameActor::ActorAction>(pose)));
  }
  // Pose p of state s lands at s * Count + p: with four poses, Cast (3) of state 2 is at 11. These
  // frames carry a sprite only; their anchors stay zero.
  const size_t states = bindRole->Cfg ? bindRole->Cfg->specialState.size() : 0;
  for (int state = 1; state <= static_cast<int>(states); ++state)
    for (int pose = 0; pose < GameActor::Count; ++pose)
      frames.push_back({.ActionSprite = assets.LoadAsset<engine::Sprite>(
                            PosePath(path, static_cast<GameActor::ActorAction>(pose), state))});
  // Place 3 starts 3 * 0.29 = 0.87 seconds into its movement and its limbs 8.7 into theirs. A
  // negative Pos counts as 0.
  const float ahead = kOutOfStep * static_cast<float>(std::max(bindRole->Pos, 0));
  Puppet* limbs = Actor->puppet();
  if (limbs) limbs->Become(Prefix(path) + "Puppet_Asset.asset", Prefix(path) + "Puppet.png");
  Actor->SetAction(GameActor::Idle);
  Actor->PlayAction(GameActor::Idle, true);
  if (auto* moves = Actor->transformAnimationAtlas()) moves->PassTime = ahead;
  if (limbs) limbs->PassTime = 10 * ahead;  // not all of them look round at once
}

// Buffs without a row in the table, or hidden by it, are passed over. The text takes the last of
// Seqvalues with its fraction cut off, and stays empty when there is no pattern or no value.
void HeroPos::RefreshRoleBar(const PVP::RolePtr& role) {
  if (!role || !heroBar || !heroBar->heroPanelBuff) return;
  for (const PVP::StatePtr& state : role->Buffs) {
    const auto* record = Cfg_SkillState_JsonReader::GetConfig(state->StateCfgId);
    if (!record || record->hide == 1 || record->hidestatusbar == 1) continue;
    std::string value;
    if (!record->state_value.empty() && !state->Seqtypes.empty() && !state->Seqvalues.empty())
      value = Format(record->state_value, static_cast<int>(state->Seqvalues.back()));
    heroBar->heroPanelBuff->AddBuff(state->StateCfgId, state->NowStack, static_cast<int>(state->NowDuration),
                                    value);
  }
}

void HeroPos::RefreshDebugModelSetting() {
  if (Actor) Actor->Object().SetActive(Singleton<DebugModel>::Ref().IsShowPlayer());
}

// ---------------------------------------------------------------- out of the play, and back

void HeroPos::ShowFigure(bool show) {
  // Switches the drawing only. The figure's object stays active, so its anchors can still be used
  // while the hero lies dead.
  for (const auto& part : heroRendereres_)
    if (part) part->SetEnabled(show);
}

void HeroPos::ShowTombstone(bool isReconnect) {
  // A second report of the same death leaves the stone that already lies here.
  if (DeadFxObj) return;
  const std::string path = Battle().GetTombstoneAssetPath(!IsEnemy);
  DeadFxObj = path.empty() ? nullptr : AssetBundleManager::Instance().LoadPrefab<RecycleAsset>(path);
  if (!DeadFxObj) return;
  engine::Object& stone = DeadFxObj->Object();
  stone.SetParent(&Stand());
  stone.ResetLocal();
  stone.SetLocalScale(Mirrored());
  // An asset that is no FallenHero simply lies there. A FallenHero also gets the puppet, or null
  // where the picture is none, and the hero's face, or null without an icon.
  auto* fallen = dynamic_cast<FallenHero*>(DeadFxObj.Get());
  if (!fallen) return;
  const std::string face = bindRole->Cfg ? bindRole->Cfg->GetBattleLifeIcon(bindRole->Skin()) : "";
  fallen->Fall(Actor ? Actor->puppet() : nullptr,
               face.empty() ? nullptr : AssetBundleManager::Instance().LoadAsset<engine::Sprite>(face),
               IsEnemy, isReconnect);
}

void HeroPos::DropTombstone() {
  if (DeadFxObj) DeadFxObj->DoRecycle();
  DeadFxObj = nullptr;
}

void HeroPos::RefreshRoleStatus(PVP::RoleStatus state, bool isReconnect) {
  if (!bindRole) return;
  const bool dead = state == PVP::RoleStatus::Die;
  if (heroBar) heroBar->ChangeRoleBarState(dead);
  if (dead) {
    ShowTombstone(isReconnect);
    ShowFigure(false);
    // Only a death that happens now calls PlayCard; after a reconnect nothing is waiting for it.
    if (!isReconnect) Singleton<PvpNCardController>::Ref().PlayCard();
    return;
  }
  // Let go before Rise, so that DropTombstone below finds nothing to recycle and the rising can
  // play to its end. After a reconnect, or with a plain stone, DropTombstone takes it away at
  // once.
  if (auto* fallen = dynamic_cast<FallenHero*>(DeadFxObj.Get()); fallen && !isReconnect) {
    DeadFxObj = nullptr;
    fallen->Rise();
  }
  DropTombstone();
  ShowFigure(true);
}

// ---------------------------------------------------------------- effects and marks

void HeroPos::BindFx(RecycleAsset& fxObj, bool IsBindTransform) {
  // The BindInfo chooses the anchor; without one it is the middle of the figure, and where that
  // gives nothing, the stand.
  const BindInfo* info = fxObj.Get<BindInfo>();
  engine::Object* anchor = info ? info->GetRoleBindPosition(bindRole) : GetMiddleBip();
  if (!anchor) anchor = &Stand();
  engine::Object& effect = fxObj.Object();
  const bool follows = IsBindTransform || (info && info->Follows);
  // MarkPointTarget is the figure's outer object, while the movement happens in ObjRoot below it.
  // An effect that follows has to hang on the latter, or it would stay behind when the hero leaps.
  if (follows && anchor == MarkPointTarget.Get() && Actor && Actor->ObjRoot) anchor = Actor->ObjRoot.Get();
  effect.SetParent(follows ? anchor : nullptr);
  effect.SetLayer(Stand().Layer(), true);  // he may stand above the darkened battle
  effect.SetLocalRotation({1, 0, 0, 0});
  // Below the figure an effect inherits the mirroring, so 1 is enough. A free one has no parent
  // and needs the -1 of an enemy itself.
  effect.SetLocalScale(follows ? engine::Vec3(1) : Mirrored());
  engine::Vec3 place = anchor->Position();
  // The depth is replaced, not added to: a stand at z 5 with an offset of -1 gives 4, however deep
  // the anchor lies.
  if (info) place.z = Stand().Position().z + info->GetZOffset();
  effect.SetPosition(place);
}

void HeroPos::ShowNumber(int change, const std::string& hurtState, bool isCrit) {
  if (auto* number =
          dynamic_cast<HurtValueNormal*>(ToastManage::Play(ToastManage::HurtValueNormal, GetMiddleBip())))
    number->Init(std::to_string(change), hurtState, isCrit);
}

// The sound comes with each blow, the effect only with a break and while effects are switched on.
// The false still lets the effect follow the figure if its BindInfo says so.
void HeroPos::ShowShieldHit(bool breaks) {
  AudioMgr::PlayEffect(breaks ? "ShieldBreak" : "ShieldHit");
  if (!breaks || !Singleton<DebugModel>::Ref().IsShowFx()) return;
  const std::string path = LoadConfigMgr::GetResourceCode("Battle_ShieldBreak");
  if (RecycleAsset* effect =
          path.empty() ? nullptr : AssetBundleManager::Instance().LoadPrefab<RecycleAsset>(path))
    BindFx(*effect, false);
}

// Outside the player's turn a call changes nothing, not even to hide the mark. HideAllFx does not
// ask whose turn it is.
void HeroPos::ShowReadyFx1(bool isShow) {
  if (Battle().CheckTurnMe()) Show(ReadyFx1, isShow);
}

void HeroPos::ShowReadyFx2(bool isShow) {
  if (Battle().CheckTurnMe()) Show(ReadyFx2, isShow);
}

void HeroPos::ShowReadySuperSkilFx(bool isShow) {
  Show(ReadySuperSkillFx, isShow);
}

void HeroPos::HideAllFx() {
  Show(ReadyFx1, false);
  Show(ReadyFx2, false);
  Show(ReadySuperSkillFx, false);
}

void HeroPos::SetHeroTargetEffect(bool isShow, bool, float, bool) {
  if (!heroTarget_) return;
  heroTarget_->SetActive(isShow);
  heroTarget_->SetLayer(Stand().Layer(), true);  // he may stand above the darkened battle
}

void HeroPos::PlayHeroTargetEnd() {
  if (!heroTargetEnd_) return;
  heroTargetEnd_->SetActive(false);  // from its beginning
  heroTargetEnd_->SetActive(true);
}

// ---------------------------------------------------------------- shadow

void HeroPos::UpdateShadow() {
  if (!shadowRoot) return;
  // An empty or inactive container has no hero to cast a shadow.
  const bool stands = container && container->Active() && !container->Children().empty();
  shadowRoot->SetActive(stands);
  if (stands) shadowRoot->SetLocalPosition(container->LocalPosition());
}

void HeroPos::LateUpdate() {
  if (!shadowRoot || !shadowRoot->ActiveSelf() || !container || !Actor || !Actor->ObjRoot) return;
  const engine::Vec3 moved = Actor->ObjRoot->LocalPosition();
  // The figure's own x runs the other way for an enemy: 2 forward becomes -2 here. Height is left
  // out, so the shadow stays on the ground during a leap.
  shadowRoot->SetLocalPosition(container->LocalPosition() + engine::Vec3(moved.x * Mirrored().x, 0, 0));
  // One unit up gives 0.65; from about 2.3 units on it stays at 0.2. Below the ground it keeps its
  // full size.
  shadowRoot->SetLocalScale(std::max(0.2f, 1 - kShadowShrinks * std::max(moved.y, 0.0f)));
}

}  // namespace Game
