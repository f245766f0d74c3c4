#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace sandbox {

class Change;

struct Page {
  int count;                    // of entries on all pages
  std::vector<size_t> entries;  // places in the list as it is today
};

/// Players read long lists page by page, and what comes and goes meanwhile they are told, or see when they
/// begin anew. So all pages show the list as it was with the first one, without what has gone since: nothing
/// comes twice, and nothing is left out. `ids`: of the whole list today. Who has moved in it needs another
/// one.
Page TurnTo(Change& change, const std::string& list, int page, size_t size,
            const std::vector<std::string>& ids);

}  // namespace sandbox
