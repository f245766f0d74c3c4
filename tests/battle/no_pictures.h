#pragma once

#include "battle/core/scene_states.h"
#include "battle/core/stage.h"

/// The whole stage answers at once and shows nothing, and is in the battle scene. As long as it lives.
struct NoPictures {
  struct InTheBattleScene : PVP::ScreenStage {
    bool IsBattleScene() override { return true; }
  };

  PVP::OnStage<PVP::CardStage> cards{std::make_unique<PVP::CardStage>()};
  PVP::OnStage<PVP::HeroStage> heroes{std::make_unique<PVP::HeroStage>()};
  PVP::OnStage<PVP::PerformStage> performs{std::make_unique<PVP::PerformStage>()};
  PVP::OnStage<PVP::ScreenStage> screens{std::make_unique<InTheBattleScene>()};
  std::unique_ptr<PVP::SceneStates> made = std::make_unique<PVP::SceneStates>();
  PVP::SceneStates* states = made.get();
  PVP::OnStage<PVP::SceneStage> scene{std::move(made)};
};
