#include "battle/control/pvp_role_click.h"

#include <string>

#include "battle/control/stage_view.h"
#include "battle/core/battle_events.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/pvp_super_skill_model.h"
#include "battle/core/stage.h"
#include "battle/view/pvp_base_card_view.h"
#include "engine/graphics/hit_box.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/motion/tween.h"
#include "engine/ui/event_system.h"
#include "engine/window/input.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "ui/stack/layer_manager.h"

namespace Game {

using PVP::CardType;
using PVP::RolePtr;

namespace {

PvpCardModel& Cards() {
  return Singleton<PvpCardModel>::Ref();
}
PvpSceneModel& Scene() {
  return Singleton<PvpSceneModel>::Ref();
}
PvpSceneController& Net() {
  return Singleton<PvpSceneController>::Ref();
}

/// The whole sides that a super skill may be aimed at.
constexpr CardType kZones[] = {CardType::MyAll, CardType::OtherAll, CardType::OtherRandom};

/// The dialogs that only ask let taps through to the heroes; so does the sheet below all other widgets.
bool IsOverWidget(engine::Vec2 screen) {
  bool sheet = false, other = false;
  for (const engine::EventSystem::Hit& hit : engine::EventSystem::HitAll(screen)) {
    const std::string& name = hit.graphic->Object().Name();
    if (name == LayerType::UIBattleSuperSkillDialogLayer.Name() ||
        name == LayerType::UIBattleDirectivitySkillDialogLayer.Name())
      return false;
    if (name == "PanelTouch" && !sheet)
      sheet = true;
    else
      other = true;
  }
  return other;
}

bool Crosses(const engine::Object* area, const engine::Ray& ray) {
  const auto* box = area ? area->Get<engine::HitBox>() : nullptr;
  return box && box->DistanceOn(ray) >= 0;
}

/// Its mark shines: it may be chosen.
bool IsOffered(const engine::Object* area) {
  return area && !area->Children().empty() && area->Children().front()->ActiveSelf();
}

const CardType* OfferedZone(const engine::Ray& ray) {
  for (const CardType& zone : kZones)
    if (const engine::Object* area = StageView::Zone(zone); IsOffered(area) && Crosses(area, ray))
      return &zone;
  return nullptr;
}

RolePtr RoleAt(int place) {
  for (const RolePtr& role : Scene().GetAllRoles())
    if (role->Pos == place) return role;
  return nullptr;
}

/// The first hero whom the ray hits; `offered`: among those who may be chosen.
RolePtr HeroOn(const engine::Ray& ray, bool offered) {
  for (int place = 0; place < PVP::kHeroPlaces; ++place) {
    const engine::Object* area = StageView::TapArea(place);
    if (Crosses(area, ray) && (!offered || IsOffered(area)))
      if (RolePtr role = RoleAt(place)) return role;
  }
  return nullptr;
}

void Shrink(engine::Object* figure, float scale) {
  if (figure) engine::ScaleTo(*figure, scale, 0.3f).SetEase(engine::Ease::OutExpo);
}

}  // namespace

void PvpRoleClick::Update() {
  for (const engine::InputEvent& event : engine::Input::Get().Events()) {
    using Kind = engine::InputEvent::Kind;
    if (event.kind == Kind::Press && !down_) {
      pointer_ = event.pointer;
      Press(event.position);
    } else if (event.pointer == pointer_ && down_ &&
               (event.kind == Kind::Release || event.kind == Kind::Cancel)) {
      down_ = false;
      Shrink(figure_.Get(), 1);
      figure_ = nullptr;
      if (event.kind == Kind::Release) Release(event.position);
    }
  }
}

/// What lies under a point: a place, a zone, or nothing.
static int TouchedAt(const engine::Ray& ray) {
  if (const CardType* zone = OfferedZone(ray)) return static_cast<int>(*zone);
  int touched = 0;
  for (int place = 0; place < PVP::kHeroPlaces; ++place)
    if (RoleAt(place) && Crosses(StageView::TapArea(place), ray)) touched = place + 1;
  return touched;
}

void PvpRoleClick::Press(engine::Vec2 screen) {
  const engine::Camera* camera = StageView::SceneCamera();
  touched_ = 0;
  if (!camera || IsOverWidget(screen)) return;
  down_ = true;
  touched_ = TouchedAt(camera->ScreenToRay(screen));
  if (touched_ < 1 || touched_ > PVP::kHeroPlaces) return;
  figure_ = StageView::Figure(touched_ - 1);
  Shrink(figure_.Get(), 0.9f);
}

void PvpRoleClick::Release(engine::Vec2 screen) {
  const engine::Camera* camera = StageView::SceneCamera();
  if (!camera) return;
  const engine::Ray ray = camera->ScreenToRay(screen);
  if (TouchedAt(ray) == touched_) Tap(ray);
}

void PvpRoleClick::Tap(const engine::Ray& ray) {
  if (Singleton<PvpCardController>::Ref().CheckGameFinish()) return;
  if (HasSelectSuperSkill()) return DoSuperSkillRayHit(ray);
  if (HasDirectivitySkill()) return DoDirectivitySkill(ray);
  if (HasChooseCard()) return DoChooseCardRayHit(ray);
  DoHeroTipsRayHit(ray);
}

bool PvpRoleClick::HasSelectSuperSkill() {
  return PvpSuperSkillModel::GetSelectSkill() != nullptr;
}
bool PvpRoleClick::HasDirectivitySkill() {
  return Cards().UseDirectivityCard != nullptr;
}
bool PvpRoleClick::HasChooseCard() {
  return Cards().GetCurChooseCard() != nullptr;
}

// ---------------------------------------------------------------- a super skill

void PvpRoleClick::DoSuperSkillRayHit(const engine::Ray& ray) {
  if (Singleton<PvpCardController>::Ref().CheckLockCardTouch()) return;
  const CardType* zone = OfferedZone(ray);
  const RolePtr role = zone ? nullptr : HeroOn(ray, true);
  if (zone) StageView::PlayZoneEnd(*zone);
  if (role) StageView::PlayTargetEnd(role->Pos);
  const PVP::SuperSkillPtr skill = PvpSuperSkillModel::GetSelectSkill();
  DoCancelSuperSkill();
  if (zone || role) skill->ExecuteSuperSkill(role);
}

void PvpRoleClick::DoCancelSuperSkill() {
  PVP::Stage::Screens().Close(PVP::Screen::SuperSkill);
  Net().CancelSuperSkill();
}

// ---------------------------------------------------------------- a card of the hand

void PvpRoleClick::DoDirectivitySkill(const engine::Ray& ray) {
  if (Singleton<PvpChooseCardController>::Ref().IsShowChooseLayer()) return;
  const RolePtr role = HeroOn(ray, true);
  if (!role) return DoCancelDirectivitySkill();
  const PVP::CardPtr card = Cards().UseDirectivityCard;
  if (!card->CardView) return;
  Singleton<PvpCardController>::Ref().HideAllHeroReadyAction();
  Net().ClearAllTargetAction();
  StageView::PlayTargetEnd(role->Pos);
  Cards().UseDirectivityCard = nullptr;
  card->CardView->PlayCard(PVP::TeamType::My, role);
  PVP::Stage::Screens().Close(PVP::Screen::DirectivitySkill);
}

void PvpRoleClick::DoCancelDirectivitySkill() {
  PVP::Stage::Screens().Close(PVP::Screen::DirectivitySkill);
  MessageCenter::DispatchMessage(PVP::CardEvent::CancelDirectivityCardEvent);
}

// ---------------------------------------------------------------- a card that was offered

void PvpRoleClick::DoChooseCardRayHit(const engine::Ray& ray) {
  if (Singleton<PvpCardController>::Ref().CheckLockCardTouch()) return;
  const CardType* zone = OfferedZone(ray);
  const RolePtr role = zone ? nullptr : HeroOn(ray, true);
  if (!zone && !role) return DoCancelChooseCard();
  const PVP::CardPtr card = Cards().GetCurChooseCard();
  Singleton<PvpChooseCardController>::Ref().ExecuteChooseCard4Effect(card, PVP::TeamType::My,
                                                                     role ? role->CellId : std::string());
  ClearChooseCardEffect();
}

void PvpRoleClick::DoCancelChooseCard() {
  ClearChooseCardEffect();
  auto& choice = Singleton<PvpChooseCardController>::Ref();
  choice.ShowMaskDialog();
  choice.ShowOrHideChooseCards(PVP::TeamType::My, true);
}

void PvpRoleClick::ClearChooseCardEffect() {
  Cards().ClearCurChooseCard();
  Net().ClearAllTargetAction();
  PVP::Stage::Screens().Close(PVP::Screen::ChooseCard);
}

// ---------------------------------------------------------------- who is this?

void PvpRoleClick::DoHeroTipsRayHit(const engine::Ray& ray) {
  const PVP::DragState drag = Cards().CurDragState;
  if (Singleton<PvpChooseCardController>::Ref().IsShowChooseLayer() ||
      Singleton<PvpCardController>::Ref().CheckLockCardTouch() ||
      (drag != PVP::DragState::None && drag != PVP::DragState::DragEnd))
    return;
  if (const RolePtr role = HeroOn(ray, false)) ShowHeroInfoTipsDialog(role);
}

void PvpRoleClick::ShowHeroInfoTipsDialog(const RolePtr& role) {
  if (!LayerType::UIBattleRoleInfoTips.Path().empty())
    LayerManager::ShowLayer(LayerType::UIBattleRoleInfoTips, 76, Bundle().PutObject("role", role));
}

}  // namespace Game
