#pragma once

namespace sandbox {

class Sandbox;

/// What somebody does now, a game state; 0: he is away. Also for those who live here.
int DoingOf(Sandbox& servers, int user);

}  // namespace sandbox
