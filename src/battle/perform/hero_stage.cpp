// What the models ask of the heroes' pictures. Outside of the battle scene, and for heroes who stand nowhere,
// all of it does nothing.

#include "battle/control/super_skill_tap.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/core/stage.h"
#include "battle/perform/hero_chat_tips_controller.h"
#include "battle/perform/hero_voice_and_tips.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "battle/perform/pvp_fight_root.h"
#include "battle/view/hero_bar.h"
#include "battle/view/hero_panel_buff.h"
#include "engine/core/world.h"
#include "foundation/singleton.h"
#include "ui/dialogs/toast_manage.h"

namespace Game {

namespace {

using PVP::RolePtr;

// Null both without a role and for a role without a place, so one test covers both in the methods
// below.
HeroPos* PlaceOf(const RolePtr& role) {
  return role ? role->heroPos.Get() : nullptr;
}

// Searched by name at each call and not kept, so no pointer outlives the scene it came from. Null
// when the scene has no such object.
PvpFightRoot* FightRoot() {
  const engine::Object* root = engine::World::Get().Find("fightRoot");
  return root ? root->Get<PvpFightRoot>() : nullptr;
}

// Passes each request on to the hero's place, his bar or his voice. Mostly the role leads to its
// place through heroPos; only what concerns the whole field, or a place by its number, goes
// through the fight root.
class Heroes final : public PVP::HeroStage {
 public:
  // Goes by the number of the place and not by heroPos, which a newly built role need not have
  // yet; LoadRole sets it on the way. Numbers from MAX_TEAM_HERO_COUNT on belong to the enemy,
  // whose figures are mirrored.
  void ReLoadRole(const RolePtr& role) override {
    PvpFightRoot* root = FightRoot();
    // A negative Pos becomes a huge number here and fails the test against the size below.
    const auto index = static_cast<size_t>(role->Pos);
    if (HeroPos* place =
            root && index < root->heroPositions.size() ? root->heroPositions[index].Get() : nullptr)
      place->ReLoadRole(role, role->Pos >= PVP::MAX_TEAM_HERO_COUNT, true);
  }
  // A place calls PlayCard itself when its hero dies. Without one it has to happen here, or a
  // death off the stage would not lead to PlayCard.
  void RefreshRoleStatus(const RolePtr& role) override {
    if (HeroPos* place = PlaceOf(role))
      place->RefreshRoleStatus(role->Status(), false);
    else if (!role->IsAlive())
      Singleton<PvpNCardController>::Ref().PlayCard();  // nobody to wait for
  }
  void StopVoice(const RolePtr& role) override {
    if (role && role->heroVoiceAndTips) role->heroVoiceAndTips->Stop();
  }
  // Does not silence the line being spoken. It only keeps the answer from following, and the
  // action runs when that line ends.
  void EndDialogue() override { Singleton<HeroChatTipsController>::Ref().Clear(); }
  void StopTips(const RolePtr& role) override { StopVoice(role); }
  void DoHeroDieVoice(const RolePtr& role) override {
    Singleton<HeroVoiceTipsController>::Ref().DoHeroDieVoice(role->CellId);
  }
  void ResetIdleVoice() override { Singleton<HeroVoiceTipsController>::Ref().ResetTime(); }
  void BindFx(const RolePtr& role, RecycleAsset& effect, bool bind) override {
    if (HeroPos* place = PlaceOf(role)) place->BindFx(effect, bind);
  }

  void SetHeroTargetEffect(const RolePtr& role, bool show) override {
    if (HeroPos* place = PlaceOf(role)) place->SetHeroTargetEffect(show);
  }
  void SetHeroTargetEffectForSuperSkill(const RolePtr& role, bool show) override {
    if (HeroPos* place = PlaceOf(role)) place->SetHeroTargetEffectForSuperSkill(show);
  }
  // These marks belong to the fight root and not to a hero, so the kind of card selects them.
  void SuperSkillTargetEffect(PVP::CardType kind, bool show) override {
    const PvpFightRoot* root = FightRoot();
    if (engine::Object* mark = root ? root->GetSuperSkillTarget(kind) : nullptr) mark->SetActive(show);
  }
  void ShowReadyFx1(const RolePtr& role, bool show) override {
    if (HeroPos* place = PlaceOf(role)) place->ShowReadyFx1(show);
  }
  void ShowReadyFx2(const RolePtr& role, bool show) override {
    if (HeroPos* place = PlaceOf(role)) place->ShowReadyFx2(show);
  }
  void ShowReadySuperSkilFx(const RolePtr& role, bool show) override {
    if (HeroPos* place = PlaceOf(role)) place->ShowReadySuperSkilFx(show);
  }
  void HideAllFx(const RolePtr& role) override {
    if (HeroPos* place = PlaceOf(role)) place->HideAllFx();
  }
  void ShowHeroBar(const RolePtr& role, bool show) override {
    HeroPos* place = PlaceOf(role);
    if (place && place->heroBar) place->heroBar->Object().SetActive(show);
  }
  // Figure and bar are lifted separately, since the bar has its own way to do it. BindFx and
  // SetHeroTargetEffect read the stand's layer at the time of their call, so they come after the
  // lift if their effects are to stand above, too.
  void Lift(const RolePtr& role, bool lifted) override {
    HeroPos* place = PlaceOf(role);
    if (!place) return;
    PvpFightRoot::ChangeLayer(&place->Object(), engine::RenderLayer(lifted ? "SelectTarget" : "Default"));
    if (place->heroBar) place->heroBar->Lift(lifted);
  }

  // Each link from place to bar to button may be missing, for instance when LoadRole found no
  // figure and made no bar.
  void EnableSuperSkillButton(const RolePtr& role, bool enable) override {
    HeroPos* place = PlaceOf(role);
    if (place && place->heroBar && place->heroBar->superSkillTap)
      place->heroBar->superSkillTap->EnableSuperSkillButton(enable);
  }

  void RefreshHp(const RolePtr& role, bool shield) override {
    HeroPos* place = PlaceOf(role);
    if (!place) return;
    // The bar is optional: without it the progress is skipped, but the blow to the shield below is
    // still shown.
    if (HeroBarHp* bar = place->heroBar ? place->heroBar->heroBarHp.Get() : nullptr)
      shield ? bar->SetShielProgress() : bar->SetProgress();
    // Only a loss counts as a blow: a change of -30 with 20 left is a hit, with 0 left a break. A
    // shield that grows or stays the same moves the bar alone.
    if (shield && role->ChangeShield < 0) place->ShowShieldHit(role->Shield <= 0);
  }
  void RefreshAnger(const RolePtr& role) override {
    HeroPos* place = PlaceOf(role);
    if (place && place->heroBar && place->heroBar->heroBarMp) place->heroBar->heroBarMp->SetProgress();
  }
  void ShowBuff(const RolePtr& role, int state, int stacks, int duration, const std::string& value) override {
    HeroPos* place = PlaceOf(role);
    if (place && place->heroBar && place->heroBar->heroPanelBuff)
      place->heroBar->heroPanelBuff->AddBuff(state, stacks, duration, value);
  }
  void HideBuff(const RolePtr& role, int state) override {
    HeroPos* place = PlaceOf(role);
    if (place && place->heroBar && place->heroBar->heroPanelBuff)
      place->heroBar->heroPanelBuff->RemoveBuff(state);
  }
  void ShowHurtValue(const RolePtr& role, int change, const std::string& state, bool crit) override {
    if (HeroPos* place = PlaceOf(role)) place->ShowNumber(change, state, crit);
  }
  void ShowWords(const RolePtr& role, const std::string& text) override {
    HeroPos* place = PlaceOf(role);
    if (place && place->GetHeadBip()) ToastManage::MakeBattleUIText(text, place->GetMiddleBip());
  }

  // The position of the place, not of the figure, so it stays the same while the hero leaps.
  // Nullopt keeps "stands nowhere" apart from a place at the origin.
  std::optional<engine::Vec3> PositionOf(const RolePtr& role) override {
    const HeroPos* place = PlaceOf(role);
    return place ? std::optional(place->Object().Position()) : std::nullopt;
  }
  // Asks by number and so also answers for a place without a hero. A negative index turns into a
  // huge one and gives nullopt.
  std::optional<engine::Vec3> PositionOfPlace(int index) override {
    const PvpFightRoot* root = FightRoot();
    const auto i = static_cast<size_t>(index);
    return root && i < root->heroPositions.size() && root->heroPositions[i]
               ? std::optional(root->heroPositions[i]->Object().Position())
               : std::nullopt;
  }
};

// Built along with the program's other globals, without a call from anywhere, and takes over
// ownership of the one Heroes object.
const PVP::OnStage<PVP::HeroStage> kHeroes(std::make_unique<Heroes>());

}  // namespace

}  // namespace Game
