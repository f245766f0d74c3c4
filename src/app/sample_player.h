#pragma once

namespace Game {

/// Fills the models as the login does, with a player who has some of everything: for pictures of screens.
void SignInSomebody();

}  // namespace Game
