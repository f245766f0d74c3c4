#pragma once

#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "engine/sound/sound.h"

namespace Game {

/// A player of its own for events without a bank of their own, beside the FmodComponent.
class FmodMgr : public engine::Component {
 public:
  static FmodMgr& instance();
  static void Create() { instance().Init(); }

  void Init();  // loads the master banks
  /// "UI/Click" plays "event:/UI/Click"; nobody keeps track of it.
  void Play(std::string_view path);
  /// Watched until it has stopped.
  void addToUpdateAttribute(const engine::SoundEvent& event);

  void Awake() override;
  void Start() override;

 private:
  engine::Routine Watch();

  float updateTime = 0.5f;  // seconds between checks
  std::vector<engine::SoundEvent> soundList_;

  DESCRIBE(FmodMgr, engine::Component)
};

}  // namespace Game
