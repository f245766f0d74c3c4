/*
 * Chains calls that append to one string: Begin clears it, End closes it, ToString reads it.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Game {

/// Writes one flat JSON object, member by member: `CreateJson().Begin().Join("gameid", 0).End().ToString()`.
class CreateJson {
 public:
  CreateJson& Begin();
  CreateJson& Join(std::string_view key, int64_t value);
  CreateJson& Join(std::string_view key, std::string_view value);
  // Without this overload a literal 0 would fit int64_t and const char* equally well and not
  // compile.
  CreateJson& Join(std::string_view key, int value) { return Join(key, static_cast<int64_t>(value)); }
  // The text must not be null.
  CreateJson& Join(std::string_view key, const char* value) { return Join(key, std::string_view(value)); }
  CreateJson& End();
  const std::string& ToString() const { return json_; }

 private:
  std::string json_;
};

}  // namespace Game
