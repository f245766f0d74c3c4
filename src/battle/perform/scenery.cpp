/*
 * Chooses the place of a battle and dresses the stage and the way there for it. Scenery and
 * SceneryDress each ask SettingOfBattle when they awake, so setting, curtain, colour and pictures
 * agree without telling one another. Scenery fills itself from a template, SceneryDress changes
 * the image beside it, and HangsFromAbove follows the shape of the window.
 */
#include "battle/perform/scenery.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "battle/core/pvp_scene_model.h"
#include "engine/core/template.h"
#include "engine/graphics/camera.h"
#include "engine/ui/image.h"
#include "engine/ui/names.h"
#include "foundation/singleton.h"
#include "model/player/tutorial_model.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {

DESCRIBED(Scenery)
DESCRIBED(SceneryDress)
DESCRIBED(HangsFromAbove)

namespace {

// The row number is the result of SettingOfBattle, so a new or moved row changes where earlier
// battles are seen again.
constexpr BattlePlace kBattlePlaces[] = {
    {"town", "Setting_Town", "Curtain_Town", "#a83a2c", "scene.valance", "UI_Common_VS_town"},
    {"wood", "Setting_Wood", "Curtain_Wood", "#2f6d48", "scene.valance.wood", "UI_Common_VS_wood"},
    {"harbour", "Setting_Harbour", "Curtain_Harbour", "#2b5687", "scene.valance.harbour",
     "UI_Common_VS_harbour"},
    {"roofs", "Setting_Roofs", "Curtain_Roofs", "#6a3c8c", "scene.valance.roofs", "UI_Common_VS_roofs"},
    {"fair", "Setting_Fair", "Curtain_Fair", "#b8446a", "scene.valance.fair", "UI_Common_VS_fair"},
    {"attic", "Setting_Attic", "Curtain_Attic", "#b57a2c", "scene.valance.attic", "UI_Common_VS_attic"},
};

const BattlePlace& PlaceOfBattle() {
  return kBattlePlaces[Scenery::SettingOfBattle(std::size(kBattlePlaces))];
}

}  // namespace

std::span<const BattlePlace> BattlePlaces() {
  return kBattlePlaces;
}

bool Parse(std::string_view text, Scenery::Part& out) {
  return engine::ParseName(text, {"setting", "curtain"}, out);
}

bool Parse(std::string_view text, SceneryDress::Part& out) {
  return engine::ParseName(text, {"colour", "valance", "poster"}, out);
}

size_t Scenery::SettingOfBattle(size_t count) {
  const PvpSceneModel& battle = Battle();
  if (battle.battleType == PVP::BattleType::PVPTutorial && !battle.IsSpectator())
    return static_cast<size_t>(Singleton<TutorialModel>::Ref().CurTutorialLevel() - TutorialModel::Level1) %
           count;
  size_t rest = 0;
  // The remainder of the whole number, taken digit by digit so that a long ID cannot overflow:
  // "125" with 6 places goes 1, 0, 5. An empty ID gives 0.
  for (const char digit : battle.battleID)
    rest = (rest * 10 + static_cast<unsigned char>(digit - '0')) % count;
  return rest;
}

void Scenery::Awake() {
  Show(PlaceOfBattle());
}

void Scenery::Show(const BattlePlace& place) {
  // A copy of the list, since destroying a child may change the one that is walked.
  for (engine::Object* old : std::vector(Object().Children().begin(), Object().Children().end()))
    old->Destroy();
  if (const auto shown = engine::FindTemplate(Shows == Part::Setting ? place.setting : place.curtain))
    shown->Make(&Object());
}

void SceneryDress::Awake() {
  const SceneType& next = GameSceneManager::Instance().NextSceneType();
  auto* image = Get<engine::Image>();
  if (!image || next == SceneType::HomeScene || next == SceneType::LoginScene) return;
  const BattlePlace& place = PlaceOfBattle();
  if (Shows == Part::Colour)
    engine::Parse(place.colour, image->color);
  else
    image->sprite = engine::FindSprite(Shows == Part::Valance ? place.valance : place.poster);
}

void HangsFromAbove::Awake() {
  low_ = Object().LocalPosition().y;
}

void HangsFromAbove::LateUpdate() {
  constexpr float kHalfStage = 360;
  const engine::Vec2 screen = engine::ScreenSize();
  if (screen == screen_) return;
  screen_ = screen;
  // A window of 1600 by 1200 with Narrowest 2 gives 0.5, so 180 units higher; at 2 to 1 and wider
  // it is 0. The sum starts from low_, so resizing does not add up.
  const float higher = std::max(0.0f, Narrowest * screen.y / screen.x - 1) * kHalfStage;
  engine::Vec3 place = Object().LocalPosition();
  place.y = low_ + higher * Share * Object().LocalScale().y;
  Object().SetLocalPosition(place);
}

}  // namespace Game
