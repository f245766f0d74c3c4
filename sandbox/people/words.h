#pragma once

#include <span>
#include <string>

#include "sandbox/state.pb.h"

namespace Game {
struct Cfg_Language_JsonData;
}

namespace sandbox {

/// What somebody here says, in both languages.
struct Words {
  const char* chinese;
  const char* english;

  std::string For(const SavedAccount& reader) const;
};

/// A text of the tables, in his language.
std::string TextFor(const Game::Cfg_Language_JsonData& text, const SavedAccount& reader);

/// What those who live here have to say. It is kept in English, and everybody reads it in his own language:
///
///     const Sayings kSayings(kRemarks);
///     review.set_comment(kRemarks[3].english);   ...   Sayings::For(review.comment(), reader)
class Sayings {
 public:
  explicit Sayings(std::span<const Words> all);
  /// The same for what stands in a table.
  static void Know(const std::string& english, const std::string& chinese);
  /// As it is kept, whatever the language that it was said in.
  static std::string InEnglish(const std::string& words);
  /// Whatever language they are in. The words of players stay as they are.
  static std::string For(const std::string& words, const SavedAccount& reader);
};

}  // namespace sandbox
