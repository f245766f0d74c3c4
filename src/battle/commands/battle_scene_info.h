#pragma once

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/commands/battle_command.h"
#include "battle/core/battle_types.h"
#include "engine/core/math.h"
#include "engine/core/object.h"
#include "engine/motion/animator.h"
#include "foundation/base_model.h"

namespace Protocol {
class AttributeEvent;
class StateEvent;
}  // namespace Protocol
namespace google::protobuf {
class Message;
}

// What the commands of battle_command.h speak of.

namespace Game {

namespace Info {

/// A place made of objects one in the other: Scale/Rotate/Container/RoleModel.
struct SlotNode {
  engine::Ref<engine::Object> Slot, Scale, Rotate, Container, RoleModel;
  engine::Ref<engine::Animator> Animator;
};

/// A hero on such a place.
struct Role : SlotNode {
  static constexpr std::string_view CMD_BEHAVIOR = "CMD_BEHAVIOR";

  explicit Role(engine::Object* slot);
  void SwitchStatus(int status);
  void SwitchStatus();  // to the first of `Statuss`
  /// Replaces what he does; none: nothing.
  void AddBehaviorNode(engine::Object* go);
  bool IsCanBehavior() const;  // what he does has begun, or he does nothing
  bool IsEqualBehavior(const engine::Object* go) const;

  int MaxHP = 0, CurHP = 0;
  std::array<engine::Vec3, 4> PosSelfs{};  // by BattleModel::ERolePos
  std::vector<int> Statuss;                // of BattleModel::ERoleStat
  std::map<std::string, engine::Ref<engine::Object>, std::less<>> GObjects;
};

struct SlotInfo {
  std::shared_ptr<Info::Role> Role;
};
struct SceneInfo {
  std::array<engine::Vec3, 3> PosScenes{};
  std::array<engine::Ref<engine::Object>, 1> Cameras;
};
struct ChangeValue {
  int RoleSelf = 0;
  float Value = 0;
  std::string Key;
};

}  // namespace Info

/// The environments of commands and what they act on: `Singleton<BattleModel>`.
struct BattleModel {
  enum class ERoleStat { NONE = -1, NORMAL_IDLE, BATTLE_IDLE, DEAD, HIT, STORY_IDLE };
  enum class ERolePos { ORIGIN, FRONT, BACK, HIT, ENUM_SIZE };
  enum class EShowOpt { SHOW, HIDE, ONLY_SHOW, ONLY_HIDE, ALL_SHOW, ALL_HIDE };
  using EValue = PVP::EValue;

  BattleEnvTree EnvTree;
  Info::SceneInfo SceneInfo;
  std::vector<Info::SlotInfo> SlotInfos;
};

/// Events by the skill that they belong to.
class BattleEventModel : public BaseModel {
 public:
  using Event = std::shared_ptr<const google::protobuf::Message>;
  using Events = std::vector<Event>;

  void AddAttributeEvent(const Protocol::AttributeEvent& event, bool isClean);
  void AddStateEvent(const Protocol::StateEvent& event, bool isClean);
  void AddEvent(Event event, std::string_view key);
  const Events* GetEvents(std::string_view key) const;  // none for an unknown skill
  const std::shared_ptr<Events>& GetEvents() const { return events_; }
  std::shared_ptr<Events> GetEventsQueue();  // none when there is none
  void CleanEvents();

 private:
  void Add(Event event, const std::string& skill, bool isClean);

  std::map<std::string, Events, std::less<>> bySkill_;
  std::shared_ptr<Events> events_ = std::make_shared<Events>();
  std::deque<std::shared_ptr<Events>> queue_;
};

/// A line-up for trying things out, as the scene sets it.
class BattleRoleTempModel : public engine::Component {
 public:
  struct RoleRes {
    std::string Id, CharacterPath;
    int Pos = 0;
  };
  std::vector<RoleRes> TeamA, TeamB;

  DESCRIBE(BattleRoleTempModel, engine::Component)
};

}  // namespace Game
