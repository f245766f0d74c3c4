/*
 * Keeps a pointer, not owned, to the answering screens; while null, `Get` gives a shared default.
 */
#include "foundation/screens.h"

namespace Game {

static Screens* g_screens = nullptr;

Screens& Screens::Get() {
  static Screens nobody;
  return g_screens ? *g_screens : nobody;
}

void Screens::AnsweredBy(Screens* screens) {
  g_screens = screens;
}

}  // namespace Game
