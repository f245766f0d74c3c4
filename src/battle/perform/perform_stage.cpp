// What is seen and heard of a performance: the attacker's leap, the effects of his skill, how they meet the
// others, and the dark that falls for a super skill. All of it may be missing; the battle goes on by its own
// clock.

#include <algorithm>

#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/core/stage.h"
#include "battle/core/team.h"
#include "battle/perform/card_effect.h"
#include "battle/perform/hero_pos.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "battle/perform/shaken_camera.h"
#include "battle/perform/super_skill_ref.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/motion/tween.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/debug_model.h"
#include "foundation/fmod_component.h"
#include "foundation/singleton.h"

namespace Game {

namespace {

using PVP::RolePtr;
using PVP::TeamPtr;

// Names for running tweens. Whoever starts a new fade or push first kills the one under the same
// name, so that two never pull at the same value.
constexpr const char* kFade = "BattlegroundFadeIn";
constexpr const char* kPush = "BattleEyePush";
constexpr engine::Vec3 kCutInPlace{0, 2, 13.82f};
constexpr float kAlone = 0.7f;  // seconds until a super skill strikes
constexpr int kCostly = 3;      // mana
// Alpha 0 makes the sheet start unseen; Dusk then raises only the alpha, up to kDusk.
constexpr engine::Color kEvening{0.08f, 0.04f, 0.16f, 0};
constexpr float kDusk = 0.5f, kDuskStays = 0.6f;
constexpr float kSlow = 0.2f, kSlowFor = 0.5f, kBackIn = 0.3f;  // the last blow; real seconds

engine::Object* Find(std::string_view name) {
  return engine::World::Get().Find(name);
}

HeroPos* StandOf(const RolePtr& role) {
  return role ? role->heroPos.Get() : nullptr;
}

template <class T = RecycleAsset>
T* Take(const std::string& path) {
  return path.empty() ? nullptr : AssetBundleManager::Instance().LoadPrefab<T>(path);
}

/// Answers the effect when it is one that shows the card.
CardEffect* BindEffect(const std::string& path, const RolePtr& role, int card) {
  // Null does not mean that nothing is shown: a plain effect is bound to the hero too, but only a
  // CardEffect is answered.
  HeroPos* place = StandOf(role);
  if (!place || !Singleton<DebugModel>::Ref().IsShowFx()) return nullptr;
  RecycleAsset* effect = Take(path);
  if (!effect) return nullptr;
  place->BindFx(*effect, false);
  auto* of_card = dynamic_cast<CardEffect*>(effect);
  if (of_card) of_card->ShowCard(card);
  return of_card;
}

/// From the attacker to each of the targets, when it is something that flies.
void Launch(const std::string& path, const PVP::SkillOpening& opening) {
  const int card = opening.skill->skill_id;
  CardEffect* effect = BindEffect(path, opening.attacker, card);
  // One effect is bound before the loop and another after each target but the last, so three
  // targets get three and none is left over at the attacker. An effect that does not fly is shown
  // once, however many targets there are, and also when there are none.
  for (const RolePtr& target : opening.targets) {
    if (!effect || !effect->Flies()) return;
    if (HeroPos* place = StandOf(target); place && place->GetMiddleBip())
      effect->FlyTo(place->GetMiddleBip()->Position());
    if (target != opening.targets.back()) effect = BindEffect(path, opening.attacker, card);
  }
}

// Picture and sound are independent: with effects switched off, the sound still plays. Without a
// side the effect stands unmirrored in the centre of the fight.
void ShowOnSide(const std::string& path, const std::string& sound, const TeamPtr& side, int card) {
  if (!path.empty() && Singleton<DebugModel>::Ref().IsShowFx()) {
    if (RecycleAsset* effect = Take(path)) {
      if (auto* of_card = dynamic_cast<CardEffect*>(effect)) of_card->ShowCard(card);
      const bool mirrored = side && side != Battle().GetMyTeam();
      engine::Object& object = effect->Object();
      object.SetParent(nullptr);
      // Clears the old placement first; done later, it would wipe out the scale and position set
      // below.
      object.ResetLocal();
      object.SetLocalScale({mirrored ? -1 : 1, 1, 1});
      object.SetPosition(side ? Battle().GetTeamCenter(side) : Battle().GetFightCenter());
    }
  }
  if (!sound.empty()) AudioMgr::PlayEffectPath(sound);
}

// --- the eye

/// Towards the stage by so many units, and back after `stay` seconds.
void PushEye(float by, float in, float stay, bool real_time = false) {
  engine::Object* sway = Find("Sway");
  if (!sway) return;
  // The new push starts from wherever the last one left the eye and ends at Z 0, so broken pushes
  // do not add up. A super skill's push takes 0.35 seconds in, 0.7 of waiting and 0.4 back, 1.45
  // in all.
  engine::KillTweens(kPush);
  engine::Sequence push;
  push.Append(engine::MoveLocalTo(*sway, engine::Axis::Z, by, in).SetEase(engine::Ease::OutCubic))
      .Wait(stay)
      .Append(engine::MoveLocalTo(*sway, engine::Axis::Z, 0, 0.4f).SetEase(engine::Ease::InOutQuad));
  push.SetId(kPush).SetRealTime(real_time);
}

// --- the dark

/// A sheet behind all who play, before all that is scenery.
engine::Drawable* Night(bool make) {
  engine::Object* root = Find("sceneObjRoot");
  if (!root) return nullptr;
  engine::Object* night = root->Find("Battle_Night");
  if (!night && make)
    night = AssetBundleManager::Instance().LoadPrefabNotPool(LoadConfigMgr::GetResourceCode("Battle_Night"),
                                                             root);
  if (!night) return nullptr;
  // Gives the sheet the name that is searched for above, so that the next call finds it instead of
  // loading a second one.
  night->SetName("Battle_Night");
  return night->GetBelow<engine::Drawable>(true);
}

void BattlegroundFadeOut() {
  if (!Singleton<DebugModel>::Ref().IsShowScene()) return;
  // A fade towards light may still be running; at its end it would switch off the sheet that is
  // made black here.
  engine::KillTweens(kFade);
  engine::Drawable* night = Night(true);
  if (!night) return;
  night->Object().SetActive(true);
  night->color = engine::Color(0, 0, 0, 1);
}

void BattlegroundFadeIn() {
  engine::Drawable* night = Night(false);
  if (!night || !night->Object().ActiveSelf()) return;
  engine::KillTweens(kFade);
  // The sheet may be gone before the half second is over, hence the Ref and the test inside.
  engine::FadeTo(*night, 0, 0.5f).SetId(kFade).OnComplete(night, [night = engine::Ref(night)] {
    if (night) night->Object().SetActive(false);
  });
}

/// While a costly card is played: the scenery stands back, and those who act in the light.
void Dusk() {
  if (!Singleton<DebugModel>::Ref().IsShowScene()) return;
  engine::Drawable* night = Night(true);
  if (!night) return;
  // A hidden sheet starts from kEvening. One above 0.5, such as the full black of a super skill,
  // is left alone together with its running fade. A fainter one, say at 0.3, goes on from there to
  // 0.5.
  if (!night->Object().ActiveSelf())
    night->color = kEvening;
  else if (night->color.a > kDusk)
    return;  // darker already
  engine::KillTweens(kFade);
  night->Object().SetActive(true);
  engine::Sequence dusk;
  dusk.Append(engine::FadeTo(*night, kDusk, 0.12f))
      .Wait(kDuskStays)
      .Append(engine::FadeTo(*night, 0, 0.4f))
      .Then(night, [night] { night->Object().SetActive(false); });
  dusk.SetId(kFade);
}

// --- the last blow

bool IsLastBlow(const RolePtr& defender) {
  const TeamPtr side = Battle().GetTeam(defender->TeamId);
  return side &&
         std::ranges::all_of(side->Roles, [](const RolePtr& role) { return !role || role->CurHp <= 0; });
}

/// Time nearly stands still. Not for those who look on: replays have a speed of their own.
void SlowDown() {
  if (Battle().IsSpectator()) return;
  auto& time = engine::World::Get().Time;
  // Any other speed means that time is already being slowed or is set by someone else; a further
  // hit on a beaten team therefore changes nothing.
  if (time.scale != 1) return;
  time.scale = kSlow;
  BattlegroundFadeOut();  // only who plays is seen
  PushEye(1.1f, 0.12f, kSlowFor, true);
  // Waits 0.5 seconds and climbs from 0.2 to 1 in 0.3. Both run in real time: on the slowed clock
  // the wait alone would last 0.5 / 0.2 = 2.5 seconds.
  engine::ValueTo([] { return engine::World::Get().Time.scale; },
                  [](float scale) { engine::World::Get().Time.scale = scale; }, 1, kBackIn)
      .SetDelay(kSlowFor)
      .SetRealTime()
      .OnKill({}, [] { BattlegroundFadeIn(); });
}

class Performances final : public PVP::PerformStage {
 public:
  // Answers how many seconds the strike should wait: kAlone when the portrait is shown, 0 when it
  // could not be loaded. The dark stays until EndSuperSkill is called.
  float BeginSuperSkill(const RolePtr& attacker, int skin) override {
    AudioMgr::PlayEffect("FinalAttack");
    if (HeroPos* place = StandOf(attacker))
      if (RecycleAsset* gathers = Take(LoadConfigMgr::GetResourceCode("Hero_Com_Cast_SuperSkillEffect")))
        place->BindFx(*gathers, false);
    const bool enemy = !Battle().IsMyTeam(attacker->TeamId);
    auto* portrait = Take<SuperSkillRef>(LoadConfigMgr::GetResourceCode(
        enemy ? "Hero_Com_Cast_Fx_UniqueSkill_Enemy" : "Hero_Com_Cast_Fx_UniqueSkill"));
    if (portrait) {
      // Without a parent the local position set next is a place in the world.
      portrait->Object().SetParent(nullptr);
      portrait->Object().SetLocalPosition(kCutInPlace);
      const auto picture = [](const std::string& path) {
        return path.empty() ? nullptr : AssetBundleManager::Instance().LoadAsset<engine::Sprite>(path);
      };
      if (const auto& hero = attacker->Cfg)
        portrait->SetPortrait(picture(hero->GetSuperSkillPortrait(skin)),
                              picture(hero->GetPeakPortrait(skin)));
      PushEye(0.7f, 0.35f, kAlone);
    }
    BattlegroundFadeOut();
    return portrait ? kAlone : 0;
  }

  void EndSuperSkill() override { BattlegroundFadeIn(); }

  void OpenSkill(const PVP::SkillOpening& opening) override {
    const Cfg_SkillDefine_JsonData& skill = *opening.skill;
    // An opening may come without an attacker; then -1 stands for his state, and only the dusk and
    // the effects of the two sides remain.
    const int state = opening.attacker ? opening.attacker->SpecialStateFlag : -1;
    if (skill.mp >= kCostly) Dusk();
    // A stand without an actor loses more than the movement: the flying effect and the skill's own
    // sound are skipped as well.
    if (HeroPos* place = StandOf(opening.attacker); place && place->Actor) {
      if (!skill.skillAnim.empty())
        place->Actor->PlayAction(skill.skillAnim == "Attack" ? GameActor::Atk : GameActor::Cast, true);
      Launch(skill.GetSkillFx(opening.skin, state), opening);
      const std::string sound = skill.GetSkillAudio(opening.skin, -1);
      if (!sound.empty()) FmodComponent::PlayAudio(sound);
    }
    ShowOnSide(skill.GetLeftFx(opening.skin, state), skill.GetLeftAudio(opening.skin, -1), opening.attackers,
               skill.skill_id);
    ShowOnSide(skill.GetRightFx(opening.skin, state), skill.GetRightAudio(opening.skin, -1),
               opening.defenders, skill.skill_id);
  }

  void ShowHit(const PVP::SkillHit& hit) override {
    const Cfg_SkillEffect_JsonData& effect = *hit.effect;
    // Taken and cleared in one step, before the early return below, so that a single Shake makes a
    // single hit heavy.
    const bool shakes = std::exchange(shakes_, false);
    // Dropping the last digit of the effect's id gives the card's number: 12345 becomes 1234.
    BindEffect(effect.GetHitFx(hit.skin, hit.specialState), hit.defender, effect.id / 10);
    const std::string sound = effect.GetHitAudio(hit.skin, -1);
    if (!sound.empty()) AudioMgr::PlayEffectPathDelay(sound, hit.delay);
    HeroPos* place = StandOf(hit.defender);
    if (place && !Battle().CheckTurnMe()) place->SetHeroTargetEffect(false);  // the rival's aim
    GameActor* actor = place ? place->Actor.Get() : nullptr;
    ColorAnimationAtlas* colors = actor ? actor->colorAnimationAtlas() : nullptr;
    if (colors && colors->HasAnimation(effect.colorAnim)) colors->PlayAnimation(effect.colorAnim, true);
    // Without a movement the hit also has no cry and never counts as the last blow.
    if (effect.hitAnim.empty()) return;
    const bool last = hit.defender->CurHp <= 0 && IsLastBlow(hit.defender);
    // After Shake this sound has already been played once.
    if (last && !shakes) AudioMgr::PlayEffect("HitHeavy");
    if (actor && effect.hitAnim == "Hit")
      actor->PlayMovement(hit.defender->CurHp <= 0 ? "Fatal" : shakes ? "Heavy" : "Hit");
    else if (actor)
      actor->PlayMovement(effect.hitAnim);
    Singleton<HeroVoiceTipsController>::Ref().DoHeroHurtVoice(hit.defender->CellId, hit.delay);
    if (!last) return;
    BindEffect(LoadConfigMgr::GetResourceCode("Battle_LastBlow"), hit.defender, 0);
    SlowDown();
  }

  void Shake() override {
    // Meant for the next ShowHit, so Shake has to be called before it. The flag is set even when
    // the effect or its camera is missing, and the hit is heavy all the same.
    shakes_ = true;
    // Comes back to its pool by itself.
    const RecycleAsset* effect =
        Take(LoadConfigMgr::GetResourceCode("Char_Common_BattleUnit_ShakenInstance_Prefab"));
    const auto* shake = effect ? effect->Get<ShakenInstance>() : nullptr;
    if (shake && !ShakenCamera::Find(shake->AffectCameraIndex))
      engine::LogWarning("RegShakenInstance to Index:({0}) error! camera not found.",
                         shake->AffectCameraIndex);
    AudioMgr::PlayEffect("HitHeavy");
  }

 private:
  bool shakes_ = false;  // the blow that is shown next
};

// The class is hidden in this namespace; this object, built when the program starts, is what hands
// it to the battle.
const PVP::OnStage<PVP::PerformStage> kPerforms(std::make_unique<Performances>());

}  // namespace

}  // namespace Game
