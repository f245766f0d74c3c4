/*
 * Finds a saying by its English text, so that it can be given in the reader's language; unknown
 * texts come back unchanged.
 */
#include "sandbox/words.h"

#include <map>

namespace sandbox {
namespace {

// Being a local static, the map exists before its first use, even while other globals are still
// being built.
std::map<std::string, const Words*, std::less<>>& All() {
  static std::map<std::string, const Words*, std::less<>> all;
  return all;
}

}  // namespace

Sayings::Sayings(std::span<const Words> all) {
  // Only the address is kept, so the Words must outlive the map.
  for (const Words& words : all) All()[words.english] = &words;
}

std::string Sayings::For(const std::string& words, const SavedAccount& reader) {
  const auto known = All().find(words);
  return known == All().end() ? words : known->second->For(reader);
}

}  // namespace sandbox
