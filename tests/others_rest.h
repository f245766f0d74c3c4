#pragma once

namespace engine {
class World;
}

/// Whether every other thread of the program has nothing to do: it waits for a message, a connection or a
/// clock.
bool OthersRest();

/// Until they do, or a second has passed.
void WaitForOthers();

/// Each frame of this world now ends once all others rest, or a second has passed. So however busy the
/// machine is, the game's time never runs ahead of connections and servers.
void LetOthersWork(engine::World& world);
