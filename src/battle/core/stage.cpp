/*
 * Points each part of the stage at a do-nothing object, so Stage's accessors have something to
 * return before any picture has entered.
 */
#include "battle/core/stage.h"

namespace PVP {

// There before any other static object enters a part.
namespace {
template <class Part>
union Quiet {
  constexpr Quiet() : part() {}
  // Leaves the part undestroyed, so calls during program exit still reach a living object.
  ~Quiet() {}
  Part part;
};
constinit Quiet<CardStage> g_cards;
constinit Quiet<HeroStage> g_heroes;
constinit Quiet<PerformStage> g_performs;
constinit Quiet<ScreenStage> g_screens;
constinit Quiet<SceneStage> g_scene;
}  // namespace

constinit CardStage* Stage::cards = &g_cards.part;
constinit HeroStage* Stage::heroes = &g_heroes.part;
constinit PerformStage* Stage::performs = &g_performs.part;
constinit ScreenStage* Stage::screens = &g_screens.part;
constinit SceneStage* Stage::scene = &g_scene.part;

}  // namespace PVP
