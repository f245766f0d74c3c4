#pragma once

#include "battle/core/scene_states.h"
#include "battle/core/stage.h"

/// The whole stage answers at once and shows nothing, and is in the battle scene. As long as it lives.
struct NoPictures {
  struct InTheBattleScene : PVP::ScreenStage {
    bool IsBattleScene() override { return true; }
  };

  PVP::SceneStates* states = new PVP::SceneStates;
  PVP::OnStage<PVP::CardStage> cards{new PVP::CardStage};
  PVP::OnStage<PVP::HeroStage> heroes{new PVP::HeroStage};
  PVP::OnStage<PVP::PerformStage> performs{new PVP::PerformStage};
  PVP::OnStage<PVP::ScreenStage> screens{new InTheBattleScene};
  PVP::OnStage<PVP::SceneStage> scene{states};
};
