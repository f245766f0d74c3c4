#pragma once

namespace Protocol {
class response2506;
}

namespace sandbox {

class SavedAccount;

/// All activities as the client wants them.
Protocol::response2506 ActivitiesOf(const SavedAccount& account);

}  // namespace sandbox
