#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// A language of one line for the presentation of a battle:
//
//   PLAY_EFFECT PLAYABLE_PATH:a/b ROLE_SELF:$target POS_OFFSET_Y:0.5 SET=speed:2 SET=tag:hit
//
// A command's word, then its attributes; those of one name before '=' form a group. Words behind '$' are
// replaced first, by what an environment says. Battles are played from the server's events: nothing runs
// commands yet.

namespace Game {

/// A command that cannot be read or completed; says why.
struct BattleCommandFault : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct CommandValue;
using CommandValues = std::map<std::string, CommandValue, std::less<>>;
struct CommandValue : std::variant<int32_t, float, std::string, std::shared_ptr<CommandValues>> {
  using variant::variant;
  std::string ToText() const;
};

/// Named values, environment within environment.
class BattleEnvTree {
 public:
  struct Env {
    int Parent = -1;  // none
    CommandValues Values;
  };

  int NewEnv(int envID);  // a root, unless it is there already
  int NewEnvToParent(int parentID);
  const Env* Query(int envID) const;
  void Insert(int envID, std::string_view key, CommandValue value);
  /// From this environment or the nearest one above it; none when nobody has it.
  const CommandValue* AtValue(int envID, std::string_view key) const;
  /// The environment that has it, or the id at which the way up has left the tree.
  int AtEnvID(int envID, std::string_view key) const;
  void Clear() { envs_.clear(); }

 private:
  std::map<int, Env> envs_;
  int last_ = 0;  // of the ids given out
};

enum class ECmd {
  SET,
  BEHAVIOR_EFFECT,
  BEHAVIOR_ACTION,
  PLAY_EFFECT,
  EVENT_STAT,
  EVENT_MOV,
  EVENT_VAL,
  ROLE_SHOW,
  ADD_NODE,
  CMD_FINISH,
};

namespace Cmd {

struct Base {
  virtual ~Base() = default;
  ECmd CmdID = ECmd::CMD_FINISH;
  int EnvID = 0;  // whoever runs it sets it
};
struct Set : Base {
  CommandValues EnvVars;
};
struct BehaviorEffect : Base {
  std::string PlayablePath, AssetPath;
  int RoleSelf = 0, Camera = 0;
  CommandValues EnvVars;
};
struct BehavitorAction : Base {
  std::string PlayablePath, AssetPath, RoleAction;
  int RoleSelf = 0;
};
struct PlayEffect : Base {
  std::string PlayablePath, AssetPath;
  int RoleSelf = 0, PosScene = 0, PosSelf = 0;
  float PosOffsetX = 0, PosOffsetY = 0, PosOffsetZ = 0;
  int Camera = 0;
  CommandValues EnvVars;
};
struct EventStat : Base {
  int RoleSelf = 0, AddStatus = 0, SubStatus = 0;
};
struct EventMov : Base {
  int RoleSelf = 0;
  std::string BonePath;
  int RoleTarget = 0, PosTarget = 0, PosScene = 0;
  float PosOffsetX = 0, PosOffsetY = 0, PosOffsetZ = 0, TimeMov = 0;
};
struct EventVal : Base {
  int RoleSelf = 0;
  std::map<std::string, float, std::less<>> Weight;
};
struct ShowHide : Base {
  int ShowOpt = 0, RoleSelf = 0;
  std::string BonePath;
};
struct AddNode : Base {
  int RoleSelf = 0, NodeOpt = 0;
  std::string NodeTag, BonePath, AssetPath;
};

}  // namespace Cmd

struct BattleDSLParse {
  /// The attributes of a text without its command word.
  static CommandValues Parse(std::string_view attributes);
  static CommandValue ParseValue(std::string_view text);
};

struct BattleCommandParse {
  /// None for a word that is no command.
  static std::unique_ptr<Cmd::Base> Parse(std::string_view fullCommand);
};

struct BattleCommandBuild {
  /// Puts values in the place of their names, also where these bring names of their own.
  static std::string Build(const BattleEnvTree& environments, int envID, std::string command);
  static std::string Build(int envID, std::string command);  // with those of BattleModel
};

/// Command templates of a line-up, by skill.
class BattleCommandTemp {
 public:
  struct SkillInfo {
    int ID = 0;
    std::string Set, Behavior;
  };
  struct SlotInfo {
    int SlotID = 0;
    std::string RoleID;
    std::vector<SkillInfo> Commands;
  };

  /// A skill that two heroes have belongs to the first.
  static void Init(const std::vector<SlotInfo>& slotInfos);
  static std::vector<std::string> GetHeroIds() { return roleIDs_; }
  static std::vector<int> GetHeroSkills(std::string_view heroID);

 private:
  inline static std::vector<std::string> roleIDs_;  // in the order of their first slot
  inline static std::map<std::string, std::vector<int>, std::less<>> roleCommands_;
  inline static std::map<int, std::array<std::string, 2>> commands_;  // Set and Behavior
};

}  // namespace Game
