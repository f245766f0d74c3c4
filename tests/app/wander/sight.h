#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/object.h"
#include "engine/core/ref.h"

namespace Game {

/// What would take a tap right now.
struct Target {
  engine::Ref<engine::Object> object;
  engine::Vec2 place;     // of the screen, where nothing lies over it
  std::string name;       // the same on each visit: "Goods/Row/BuyBtn", or "...#2" for the second one
  bool leaves = false;    // sounds like a way out
  bool promises = false;  // a lit button that is not the chosen one among several
};

/// What a player sees, read off the scene.
class Sight {
 public:
  /// The name of the uppermost screen or dialog.
  static std::string Layer();
  /// The rest of a long list is much the same.
  static std::vector<Target> Targets(int of_one_kind = 3);
  /// What bears a badge; the name tells its number, too.
  static std::vector<Target> Badges();
  /// What looks broken to anybody: lists without rows, texts without words, dialogs that nothing closes.
  static std::vector<std::string> Faults();
  /// Texts in the language that the player has not chosen.
  static std::vector<std::string> ForeignWords();

  /// Everything in sight, as it looks now.
  Sight();
  /// Objects that look different in the other one, or are not there.
  std::vector<const void*> Differences(const Sight& other) const;

 private:
  std::unordered_map<const void*, size_t> looks_;
};

}  // namespace Game
