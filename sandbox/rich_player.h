#pragma once

namespace sandbox {

class Change;

/// Gives a new account something to show on every screen: for tests, pictures, and whoever works on a screen.
void MakeRich(Change& change);

}  // namespace sandbox
