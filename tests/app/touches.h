#pragma once

#include <string>

namespace Game {

/// Complains about what takes touches and has no use for them: a picture or a label over a button, a list or
/// a place to drop something, and a veil beside a dialog that closes there. `where` begins the complaints.
void ExpectTouchesToArrive(const std::string& where);

}  // namespace Game
