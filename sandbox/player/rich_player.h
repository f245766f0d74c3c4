#pragma once

namespace sandbox {

class Change;

/// Gives a beginner's account something to show on every screen: for tests, pictures, and whoever works on a
/// screen. Nothing that playing does not bring: a test watches over it.
void MakeRich(Change& change);

}  // namespace sandbox
