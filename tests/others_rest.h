#pragma once

/// Whether every other thread of the program has nothing to do: it waits for a message, a connection or a
/// clock.
bool OthersRest();
