#pragma once

#include <string_view>

namespace Game {

/// Four groups of one to three digits between points, anywhere in the text: such a host is taken as it is.
bool IsIPAddress(std::string_view host);

}  // namespace Game
