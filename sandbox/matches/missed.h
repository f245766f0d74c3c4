#pragma once

#include <string>

namespace sandbox {

class Change;
class Running;
class Sandbox;

// How battles ended, for players whose connection or program ended at the same time. See Change::MustHear.

/// For somebody who has lost his connection and still looks at the stage, or at what he did before it: tells
/// the end once more, with what he has by now. False when there is nothing to tell.
bool TellMissed(Change& change);

/// For somebody who has started anew: writes a letter about each.
void WriteOfMissed(Change& change);

/// For everybody who played a battle that cannot go on after the servers have ended: it has no winner, and
/// costs nobody anything.
void WriteOfStopped(Sandbox& servers, const std::string& battle, const Running& running);

}  // namespace sandbox
