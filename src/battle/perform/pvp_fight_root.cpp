/*
 * Puts the heroes of the model on the places of the stage and handles those places as a group:
 * showing, moving, sorting and bowing. Awake notes where the template has the places; Init, called
 * by the scene or else by Start, loads each hero with the effects of his states. A list of moves
 * ends with sorting, since drawing follows the order of siblings, and a rebuilt battle sends the
 * places home through an event. Places may be null.
 */
#include "battle/perform/pvp_fight_root.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/core/team.h"
#include "battle/perform/pvp_scene.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/singleton.h"

namespace Game {

DESCRIBED(PvpFightRoot)

using PVP::CardType;

void PvpFightRoot::Awake() {
  // A null place gets an entry too, so that homes_ and heroPositions keep the same indexes.
  for (const auto& place : heroPositions)
    homes_.push_back(place ? place->Object().LocalPosition() : engine::Vec3(0));
  // RefreshBattle is static and can be called after this root is gone, so the function holds a Ref
  // and asks it first.
  DebugModel::RefreshBattle = [root = engine::Ref(this)](DebugModel::Shown what) {
    if (root) root->Refresh(what);
  };
}

void PvpFightRoot::Refresh(DebugModel::Shown what) {
  const DebugModel& switches = Singleton<DebugModel>::Ref();
  switch (what) {
    case DebugModel::Shown::Players:
      for (const auto& place : heroPositions)
        if (place) place->RefreshDebugModelSetting();
      return;
    case DebugModel::Shown::Scene:
      if (const PvpScene* scene = PvpScene::Instance())
        scene->sceneObjRoot->SetActive(switches.IsShowScene());
      return;
    case DebugModel::Shown::Cards:
      Singleton<PvpNCardController>::Ref().HideCardArea(!switches.IsShowCard());
      Singleton<PvpNCardController>::Ref().HideEnemyCardArea(!switches.IsShowCard());
      return;
    case DebugModel::Shown::Effects:
      for (const auto& place : heroPositions) {
        if (!place || !place->bindRole) continue;
        for (const PVP::StatePtr& state : place->bindRole->Buffs)
          if (state->StateEffectObj) state->StateEffectObj->Object().SetActive(switches.IsShowFx());
      }
  }
}

void PvpFightRoot::Init() {
  // Set before the count is checked: when that fails, Start does not try and warn a second time.
  loaded_ = true;
  if (heroPositions.size() != PVP::kHeroPlaces) {
    engine::LogWarning("do not have 8 hero position,check the scene file!");
    return;
  }
  const auto& teams = Battle().teamList;
  for (size_t team = 0; team < teams.size(); ++team) {
    if (!teams[team]) continue;
    for (const PVP::RolePtr& role : teams[team]->Roles) {
      if (!role) continue;
      // Pos comes from the model and is checked before it becomes an index; a wrong one costs only
      // this hero his place, with a warning.
      const bool known = role->Pos >= 0 && role->Pos < PVP::kHeroPlaces;
      HeroPos* place = known ? heroPositions[static_cast<size_t>(role->Pos)].Get() : nullptr;
      if (place)
        engine::Guard(role->Name, [&] {  // the battle begins also without him
          // Places from MAX_TEAM_HERO_COUNT on are the rival's: with 4 to a side, Pos 5 gives
          // true.
          place->LoadRole(role, role->Pos >= MAX_TEAM_HERO_COUNT);
          for (const PVP::StatePtr& state : role->Buffs) PvpBuffController::CreateStateEffect4Role(state);
        });
      else
        engine::LogWarning("role id: {0}, teamIndex {1}, has wrong position:{2}", role->Id, team, role->Pos);
    }
  }
}

void PvpFightRoot::Start() {
  if (!loaded_) Init();
}

void PvpFightRoot::ChangeLayer(engine::Object* root, int layer) {
  if (!root || root->Layer() == engine::RenderLayer("UI")) return;
  root->SetLayer(layer);
  for (engine::Object* child : root->Children()) ChangeLayer(child, layer);
}

engine::Object* PvpFightRoot::GetSuperSkillTarget(CardType ty) const {
  switch (ty) {
    case CardType::OtherAll:
    case CardType::SkillAll:
      return OtherAllTargetAnim.Get();
    case CardType::OtherRandom:
      return OtherRandomTargetAnim.Get();
    case CardType::MyAll:
      return MyAllTargetAnim.Get();
    default:
      return nullptr;
  }
}

void PvpFightRoot::PlaySuperSkillTargetEnd(CardType ty) const {
  engine::Object* end = ty == CardType::OtherAll || ty == CardType::SkillAll ? OtherAllTargetAnimEnd.Get()
                        : ty == CardType::OtherRandom                        ? OtherRandomTargetAnimEnd.Get()
                        : ty == CardType::MyAll                              ? MyAllTargetAnimEnd.Get()
                                                                             : nullptr;
  if (!end) return;
  end->SetActive(false);  // from its beginning
  end->SetActive(true);
}

void PvpFightRoot::SetHerosActive(bool active) {
  for (const auto& place : heroPositions)
    if (place) place->Object().SetActive(active);
}

void PvpFightRoot::TakeABow(bool iWon) {
  constexpr float kApart = 0.09f, kBows = 0.9f;  // seconds
  for (size_t place = 0; place < heroPositions.size(); ++place) {
    const engine::Ref<HeroPos> hero = heroPositions[place];
    // With iWon only places 0 to 3 pass the first test, without it only 4 to 7; of these, the
    // living bow.
    if ((place < MAX_TEAM_HERO_COUNT) != iWon || !hero || !hero->bindRole || !hero->bindRole->IsAlive())
      continue;
    // Neighbours follow one another by kApart: place 6 is the third of its side, so it cheers
    // after 0.18 s and bows after 1.08 s.
    for (const auto& [movement, start] : {std::pair("Cheer", 0.0f), std::pair("Bow", kBows)})
      Invoke(fmt::format("{} {}", movement, place), start + kApart * static_cast<float>(place % 4), 0,
             [hero, movement] {
               if (hero && hero->Actor) hero->Actor->PlayMovement(movement);
             });
  }
  const std::string applause = LoadConfigMgr::GetResourceCode("Battle_Applause");
  if (iWon && !applause.empty())
    if (auto* paper = AssetBundleManager::Instance().LoadPrefab<RecycleAsset>(applause)) {
      paper->Object().SetParent(nullptr);
      paper->Object().ResetLocal();
    }
}

void PvpFightRoot::MovePosition(const std::vector<std::string>& roleuids) {
  for (size_t i = 0; i < roleuids.size(); ++i) {
    if (roleuids[i].empty()) continue;
    // The index in the list is the place to go to. Empty and unknown UIDs are passed over, and an
    // index of 4 or more is refused below.
    const auto found = std::ranges::find_if(heroPositions, [&](const auto& place) {
      return place && place->bindRole && place->bindRole->UID == roleuids[i];
    });
    if (found != heroPositions.end()) MovePosition(found->Get(), static_cast<int>(i));
  }
  SortPlaces();
}

/// Who stands farther back is drawn first.
void PvpFightRoot::SortPlaces() {
  std::vector<engine::Object*> places;
  for (const auto& place : heroPositions)
    if (place) places.push_back(&place->Object());
  // Higher z stands farther back. Each place in turn becomes the last sibling, so the nearest ends
  // up last; equal z keeps the order of heroPositions.
  std::ranges::stable_sort(places, std::ranges::greater(),
                           [](const engine::Object* one) { return one->LocalPosition().z; });
  for (engine::Object* place : places) place->SetAsLastSibling();
}

void PvpFightRoot::PutPlacesHome() {
  for (size_t i = 0; i < heroPositions.size(); ++i)
    if (heroPositions[i]) heroPositions[i]->Object().SetLocalPosition(homes_[i]);
  SortPlaces();
}

void PvpFightRoot::MovePosition(HeroPos* heroPos, int index) {
  if (!heroPos || index < 0 || index >= MAX_TEAM_HERO_COUNT) return;
  const auto i = static_cast<size_t>(index);
  const auto place = static_cast<float>(index);
  // The place comes from homes_, not from where the hero stands now, so repeated moves do not add
  // up. Without homes, a spacing of 1.6 gives x 3.2, 1.6, 0 and -1.6 for indexes 0 to 3, each a
  // little nearer than the one before.
  heroPos->Object().SetLocalPosition(
      i < homes_.size() ? homes_[i] : engine::Vec3(PositionSpacing * (2 - place), 0, place * -0.001f));
}

}  // namespace Game
