#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/battle_state.h"
#include "battle/core/battle_types.h"

namespace Protocol {
class AttributeEvent;
class BCard;
class CardGroupEvent;
class ReplaceCellEvent;
class StateEvent;
}  // namespace Protocol
namespace Game {
struct Cfg_SkillEffect_JsonData;
}

namespace PVP {

/// What the event changes; none for a kind that we don't know.
std::optional<FrameEvent> KindOf(const Protocol::AttributeEvent& event);

/// A number of a hero or a side changes, or a hit lands. Its step applies it.
struct AttribEventInfo final : FrameEventInfo {
  std::string installerCellID;  // whose look the effect has; empty: the attacker's
  int effectValue = 0;          // afterwards
  int ShowValue = 0;            // the change
  std::string hurtState;        // letters for the number's look, see AttributeEvent
  const Game::Cfg_SkillEffect_JsonData* SkillEffectData = nullptr;
};

/// Cards move.
struct CardEventInfo final : FrameEventInfo {
  explicit CardEventInfo(const Protocol::CardGroupEvent& event);
  ~CardEventInfo() override;
  void Play() override;

  TeamType teamType = TeamType::My;
  std::vector<Protocol::BCard> Cards;
};

/// One step of a performance: what shows together.
struct SkillEffectPerform {
  using Event = std::shared_ptr<FrameEventInfo>;

  void AddRoleEvent(const Protocol::AttributeEvent& event);

  bool IsSingleEffectPerform = false;  // of one event that came without a package
  int64_t DamageUid = 0;               // names the package
  int SkillEffectCfgId = 0;
  const Game::Cfg_SkillEffect_JsonData* SkillEffectData = nullptr;  // length, sound, pose; may be none
  std::vector<Event> mEventList;
  std::vector<AttribEventInfo> mAttribEventList;
};

}  // namespace PVP

namespace Game {

class FightSkillPerformPlayer;

/// All that one use of a skill does, step by step. The server's events fill it; once it is complete it waits
/// for its turn, and then plays frame by frame.
class FightPerform {
 public:
  enum class PerformStep { Building, BuildCompleted, PlayingOrignPerform, PlayingEvent, PlayEnd };
  using Steps = std::vector<std::shared_ptr<PVP::SkillEffectPerform>>;

  FightPerform(std::string_view skillUid, int skillCfgId);
  ~FightPerform();

  /// The open package, when `damageUid` is 0 or its own; else a new step.
  PVP::SkillEffectPerform& CreateOrGetBuildingSkillEffectPerform(int64_t damageUid);
  void FinishBuildingSkillEffectPerform() { open_ = nullptr; }

  // Into the open package, or as a step of their own.
  void AddRoleEvent(const Protocol::AttributeEvent& event);
  void AddEvent(PVP::SkillEffectPerform::Event event);

  /// One frame. True once it is over.
  bool OnPlaying();
  void OnDispose();

  const Steps& GetSteps() const { return steps_; }

  std::string SkillUid;
  int SkillCfgId = 0;
  std::string AttackerUid;     // a cell; of what a whole side does, its team id
  bool IsSkillPerform = true;  // shows the attacker and the skill itself, not only what it does
  PerformStep Step = PerformStep::Building;

 private:
  template <class Add>
  void AddToStep(Add add);

  Steps steps_;
  std::shared_ptr<PVP::SkillEffectPerform> open_;
  std::unique_ptr<FightSkillPerformPlayer> player_;
};

}  // namespace Game
