#pragma once

namespace sandbox {

class Change;

/// Those whom this player follows offer him cards, two each day.
void LetPeopleOffer(Change& change);

}  // namespace sandbox
