/*
 * Hands out the Teacher last given to AnsweredBy, before that one with the defaults.
 */
#include "model/player/teacher.h"

namespace Game {

static Teacher* g_teacher = nullptr;

Teacher& Teacher::Get() {
  static Teacher none;
  return g_teacher ? *g_teacher : none;
}

void Teacher::AnsweredBy(Teacher& teacher) {
  g_teacher = &teacher;
}

}  // namespace Game
