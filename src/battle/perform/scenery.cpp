#include "battle/perform/scenery.h"

#include <algorithm>

#include "battle/core/pvp_scene_model.h"
#include "engine/core/template.h"
#include "engine/graphics/camera.h"
#include "engine/ui/image.h"
#include "foundation/singleton.h"
#include "model/player/tutorial_model.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {

DESCRIBED(Scenery)
DESCRIBED(SceneryDress)
DESCRIBED(HangsFromAbove)

size_t Scenery::SettingOfBattle(size_t count) {
  const PvpSceneModel& battle = Battle();
  if (battle.battleType == PVP::BattleType::PVPTutorial && !battle.IsSpectator())
    return static_cast<size_t>(Singleton<TutorialModel>::Ref().CurTutorialLevel() - TutorialModel::Level1) %
           count;
  size_t rest = 0;
  for (const char digit : battle.battleID)
    rest = (rest * 10 + static_cast<unsigned char>(digit - '0')) % count;
  return rest;
}

void Scenery::Awake() {
  if (!Settings.empty()) Show(SettingOfBattle(Settings.size()));
}

void Scenery::Show(size_t setting) {
  for (engine::Object* old : std::vector(Object().Children().begin(), Object().Children().end()))
    old->Destroy();
  if (const auto shown = engine::FindTemplate(Settings[setting])) shown->Make(&Object());
}

void SceneryDress::Awake() {
  const SceneType& next = GameSceneManager::Instance().NextSceneType();
  const bool is_home = next == SceneType::HomeScene || next == SceneType::LoginScene;
  const auto here = [is_home](const auto& list) {
    return is_home ? 0 : Scenery::SettingOfBattle(list.size());
  };
  auto* image = Get<engine::Image>();
  if (!image) return;
  if (!Colors.empty()) image->color = Colors[here(Colors)];
  if (!Sprites.empty()) image->sprite = engine::FindSprite(Sprites[here(Sprites)]);
}

void HangsFromAbove::Awake() {
  low_ = Object().LocalPosition().y;
}

void HangsFromAbove::LateUpdate() {
  constexpr float kHalfStage = 360;
  const engine::Vec2 screen = engine::ScreenSize();
  if (screen == screen_) return;
  screen_ = screen;
  const float higher = std::max(0.0f, Narrowest * screen.y / screen.x - 1) * kHalfStage;
  engine::Vec3 place = Object().LocalPosition();
  place.y = low_ + higher * Share * Object().LocalScale().y;
  Object().SetLocalPosition(place);
}

}  // namespace Game
