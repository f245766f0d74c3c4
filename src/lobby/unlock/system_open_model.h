#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "foundation/base_model.h"

namespace Game {

struct Cfg_SystemOpen_JsonData;

/// Features that open one after the other, from Cfg_SystemOpen_Json: `Singleton<SystemOpenModel>`.
class SystemOpenModel : public BaseModel {
 public:
  enum class EnumSystemID {
    Training = 200001,
    LineUp,
    ArenaAward,
    Task,
    Shop,
    GameLevel,
    CardShop,
  };
  /// The screen on which it is celebrated.
  enum class EnumTriggerLayer { MainLayer = 1, ShopLayer, BattleLayer, BattleResultLayer };

  struct SystemOpen {
    EnumSystemID id{};
    bool isOpen = false;
    const Cfg_SystemOpen_JsonData* cfg = nullptr;  // never none
  };
  using SystemOpenPtr = std::shared_ptr<SystemOpen>;

  /// One entry for each row; open is what the player's rank in the arena has opened.
  void Init(int arenaSegment);
  void Clear();

  const std::vector<SystemOpenPtr>& Get() const { return _systemOpenList; }
  SystemOpenPtr Get(EnumSystemID id) const;
  /// What is due on a screen, and has not been opened yet.
  std::vector<SystemOpenPtr> GetSystemOpen(EnumTriggerLayer triggerLayer, int arenaSegment) const;
  SystemOpenPtr Update(EnumSystemID id, bool isOpen);

  bool IsPlayingSystemOpen = false;
  std::deque<std::pair<SystemOpenPtr, std::function<void()>>>
      SystemOpenAnimList;  // wait for the one that plays

 private:
  std::vector<SystemOpenPtr> _systemOpenList;
};

}  // namespace Game
