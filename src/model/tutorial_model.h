#pragma once

#include <vector>

#include "foundation/base_model.h"

namespace Protocol {
class response1002;
}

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

 private:
  std::vector<Tutorial> tutorials_;
};

}  // namespace Game
