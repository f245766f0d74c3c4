/*
 * Keeps a pointer, not owned, to the battle that answers; until then `Get` gives a shared default.
 */
#include "foundation/running_battle.h"

namespace Game {

static RunningBattle* g_running_battle = nullptr;

RunningBattle& RunningBattle::Get() {
  static RunningBattle none;
  return g_running_battle ? *g_running_battle : none;
}

void RunningBattle::AnsweredBy(RunningBattle& battle) {
  g_running_battle = &battle;
}

}  // namespace Game
