#pragma once

namespace sandbox {

class Change;

/// A first letter, with a few coins. Goes out with the login.
void WriteWelcome(Change& change);

}  // namespace sandbox
