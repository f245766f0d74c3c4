#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/math.h"
#include "foundation/base_model.h"
#include "ui/stack/bundle.h"

namespace Game {

struct Cfg_Dialog_JsonData;

/// One of the answers that he may give.
struct StoryOptionNode {
  int nextID = 0;
  std::string content, funcName;
  std::vector<std::string> parameters;
};

/// The nodes of the story that is told: `Singleton<StoryModel>`.
class StoryModel : public BaseModel {
 public:
  enum class StoryNodeType { Dialog, Options };
  enum class StoryPortraitState { Normal, Shading };
  struct StoryPortraitNode {
    std::string portraitPath, emojiPath;  // pictures; empty: none
    StoryPortraitState portraitState{};
    bool flipH = false;
    engine::Vec2 emojiPos{0};
  };
  struct StoryDialogNode {
    std::string name, content, vocalPath;
  };
  using StoryOptionNode = ::Game::StoryOptionNode;
  struct StoryNode {
    int id = 0;
    StoryNodeType type{};
    StoryPortraitNode left, middle, right;
    StoryDialogNode dialog;                                 // of a dialog node
    std::array<std::optional<StoryOptionNode>, 3> options;  // of an options node
    int nextID = 0;
    std::string bgMusic, cgPath;
    std::string funcName;  // what happens when he goes on from here; empty: nothing
    std::vector<std::string> parameters;
  };

  /// Loads the rows of one story. False when there are none.
  bool Init(int triggerId);
  const StoryNode* First() const { return nodes_.empty() ? nullptr : &nodes_.front(); }
  const StoryNode* Next(int nextId) const { return nextId > 0 ? Find(nextId) : nullptr; }
  const StoryNode* Find(int id) const;
  static bool CanJump(const StoryNode& node) {
    return node.type != StoryNodeType::Options && node.funcName.empty();
  }
  /// The next node at which he has to act; none: the story ends.
  const StoryNode* Jump(const StoryNode& node) const;

 private:
  std::vector<StoryNode> nodes_;
};

/// Tells stories, and does what happens in them: `Singleton<StoryController>`.
class StoryController {
 public:
  enum class StoryType { ChangeName = 1 };
  /// The open story goes on at this node.
  static constexpr engine::Event<int> TriggerNextEvent{"StoryController.TriggerNextEvent"};

  /// False when there is no such story: then the callback runs at once.
  bool Trigger(StoryType type, Action callback);
  void Trigger(int storyNodeId);
  void ExcuteTriggeredEvent(std::string_view funcName, std::vector<std::string> parameters, int nextNodeId);
  void OnForcePlayerChangeNickName(const std::string& node);
  static void CloseStoryLayer();
};

}  // namespace Game
