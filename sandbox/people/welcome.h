#pragma once

#include "sandbox/people/mail.h"

namespace sandbox {

/// A first letter, with a few coins. Goes out with the first login; who has to learn the game finds it in the
/// lobby, with his present.
Letter WelcomeLetter();

}  // namespace sandbox
