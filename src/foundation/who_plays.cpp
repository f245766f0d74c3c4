/*
 * Passes the question on to a registered function, and answers with defaults until one is set.
 */
#include "foundation/who_plays.h"

namespace Game {

static WhoPlays (*g_answer)() = nullptr;

WhoPlays WhoPlays::Now() {
  return g_answer ? g_answer() : WhoPlays();
}

void WhoPlays::AnsweredBy(WhoPlays (*answer)()) {
  g_answer = answer;
}

}  // namespace Game
