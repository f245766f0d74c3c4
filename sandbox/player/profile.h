#pragma once

namespace Protocol {
class response1608;
}

namespace sandbox {

class SavedAccount;
class Sandbox;

/// What `viewer` sees of a player who exists.
Protocol::response1608 ProfileOf(Sandbox& servers, int user, const SavedAccount& viewer);

/// Has `who` the other one in a list: as somebody he follows, a fan, a recent rival or a visitor?
bool Knows(const SavedAccount& who, const SavedAccount& other);

}  // namespace sandbox
