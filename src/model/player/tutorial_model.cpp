/*
 * Holds what the server reports about the tutorial levels and derives from it the level the player
 * has reached. At login the old records are dropped and the reply's records pass one by one
 * through Update, which keeps a single record for each id.
 */
#include "model/player/tutorial_model.h"

#include <algorithm>

#include "foundation/singleton.h"
#include "model/battles/new_arena_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtLogin kTutorials("TutorialModel.InitTutorial", [](const Protocol::response1002& reply) {
  Singleton<TutorialModel>::Ref().InitTutorial(reply.pyr().tutorials());
});

TutorialModel::TutorialPtr TutorialModel::ParseTutorial(const Protocol::Tutorial& record) {
  return std::make_shared<Tutorial>(Tutorial{.id = record.tutorialid(), .curTryNum = record.num()});
}

TutorialModel::TutorialPtr TutorialModel::Get(int id) const {
  const auto found = std::ranges::find_if(tutorials_, [&](const TutorialPtr& one) { return one->id == id; });
  return found == tutorials_.end() ? nullptr : *found;
}

TutorialModel::TutorialPtr TutorialModel::Update(const TutorialPtr& record) {
  if (!record) return nullptr;
  const TutorialPtr known = Get(record->id);
  if (!known) {
    Add(record);
    return record;
  }
  // The stored object is changed in place, so whoever holds its pointer sees the new count too.
  ++known->curSameLayerTryNum;
  known->curTryNum = record->curTryNum;
  return known;
}

void TutorialModel::InitTutorial(const google::protobuf::RepeatedPtrField<Protocol::Tutorial>& records) {
  Clear();
  for (const Protocol::Tutorial& one : records) Update(ParseTutorial(one));
}

void TutorialModel::Clear() {
  ClearCurTutorial();
  tutorials_.clear();
}

int TutorialModel::CurTutorialLevel() const {
  // From the top down: a record for 5 wins over one for 3, and without a record above 1 the answer
  // is 1.
  for (int level = Count; level > Level1; --level)
    if (Get(level)) return level;
  return Level1;
}

bool TutorialModel::IsNewbie() {
  const auto& arena = Singleton<NewArenaModel>::Ref().newArena;
  // Missing arena data counts as no win.
  return !arena || arena->winBattleCount < 1;
}

}  // namespace Game
