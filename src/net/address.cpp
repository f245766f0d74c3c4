#include "net/address.h"

#include <algorithm>
#include <cctype>

namespace Game {
namespace {

bool IsDigit(char c) {
  return c >= '0' && c <= '9';
}
bool IsWord(char c) {
  return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
}

}  // namespace

bool IsIPAddress(std::string_view host) {
  for (size_t start = 0; start < host.size(); ++start) {
    if (!IsDigit(host[start]) || (start > 0 && IsWord(host[start - 1]))) continue;
    size_t at = start;
    int groups = 0;
    while (groups < 4) {
      size_t digits = 0;
      while (at < host.size() && IsDigit(host[at])) ++at, ++digits;
      if (digits < 1 || digits > 3) break;
      if (++groups == 4) break;
      if (at == host.size() || host[at] != '.') break;
      ++at;
    }
    if (groups == 4 && (at == host.size() || !IsWord(host[at]))) return true;
  }
  return false;
}

}  // namespace Game
