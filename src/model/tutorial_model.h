#pragma once

#include <memory>
#include <vector>

#include "foundation/base_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class CAwardMsg;
class response1002;
}  // namespace Protocol

namespace Game {

/// How far the player has come in the tutorial levels: `Singleton<TutorialModel>`.
class TutorialModel : public BaseModel {
 public:
  struct Tutorial {
    int id = 0;  // the level, 1 to 4; 5: all are done
    int curTryNum = 0;
  };
  enum TutorialLevel { Level1 = 1, Level2, Level3, Level4, Count };

  void InitTutorial(const Protocol::response1002& reply);
  bool IsTutorialLevel() const;
  int CurTutorialLevel() const;

  int ArenaWins = 0;
  /// What waits to be shown in the lobby; none: nothing.
  std::shared_ptr<const google::protobuf::RepeatedPtrField<Protocol::CAwardMsg>> Awards;
  void ClearAwards() { Awards.reset(); }

 private:
  std::vector<Tutorial> tutorials_;
};

}  // namespace Game
