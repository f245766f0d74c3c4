/*
 * Rebuilds the tutorial records and the arena wins from each login reply, and derives from the
 * records how far the player has come.
 */
#include "model/tutorial_model.h"

#include <algorithm>

#include "foundation/singleton.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtLogin kTutorials("TutorialModel.InitTutorial", [](const Protocol::response1002& reply) {
  Singleton<TutorialModel>::Ref().InitTutorial(reply);
});

void TutorialModel::InitTutorial(const Protocol::response1002& reply) {
  tutorials_.clear();
  for (const Protocol::Tutorial& one : reply.pyr().tutorials())
    tutorials_.push_back({one.tutorialid(), one.num()});
  ArenaWins = reply.pyr().newarena().winbattlecount();
}

bool TutorialModel::IsTutorialLevel() const {
  return std::ranges::none_of(tutorials_, [](const Tutorial& one) { return one.id == Count; });
}

int TutorialModel::CurTutorialLevel() const {
  // Ids 2 and 4 give 4, and no records give 1. An id above 5 is passed over.
  int level = Level1;
  for (const Tutorial& one : tutorials_)
    if (one.id <= Count) level = std::max(level, one.id);
  return level;
}

}  // namespace Game
