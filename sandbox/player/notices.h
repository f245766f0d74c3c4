#pragma once

#include <vector>

namespace Protocol {
class Marquee;
}

namespace sandbox {

class Change;

/// What scrolls across the lobby: other lines every day. A client shows one at a time, so that each has its
/// own.
std::vector<Protocol::Marquee> Notices(const Change& change);
/// For whoever is here already: in place of those that he has.
void TellNotices(Change& change);

}  // namespace sandbox
