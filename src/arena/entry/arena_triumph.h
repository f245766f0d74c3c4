#pragma once

#include "engine/core/component.h"
#include "model/battles/arena_events.h"
#include "model/player/player_events.h"

namespace Game {

/// The sun rises behind the player's hero in the lobby while the prize of seven wins waits.
class ArenaTriumph : public engine::Component {
 public:
  void Start() override { Refresh(); }

 private:
  void Refresh();

  engine::Ref<engine::Object> Sun, Scraps;  // the scraps rain once, whenever they are shown

  DESCRIBE(ArenaTriumph, engine::Component, FIELDS(Sun, Scraps),
           EVENTS(Refresh, kArenaTold, Refresh, kDraftRunEnded, Refresh, kLobbyTypeChosen))
};

}  // namespace Game
