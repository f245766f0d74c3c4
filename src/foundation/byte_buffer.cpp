/*
 * Appends values to a byte string and reads them back through a cursor that moves only forward,
 * and gives scripts a New function to make buffers.
 */
#include "foundation/byte_buffer.h"

#include <algorithm>
#include <cstring>

#include "foundation/scripts/lua_classes.h"

namespace Game {

DESCRIBED(ByteBuffer)

static const ScriptRecord<ByteBuffer> kForScripts;
static const bool kMadeByScripts = [] {
  LuaClasses::AddExtras("ByteBuffer",
                        {{{"New", +[](std::string_view bytes) { return ByteBuffer(bytes); }}, false}});
  return true;
}();

template <class T>
T ByteBuffer::Read() {
  T value{};
  if (bytes_.size() - read_ < sizeof(value)) {
    // Too few bytes use up the remainder, so later reads also give zero.
    read_ = bytes_.size();
    return value;
  }
  std::memcpy(&value, bytes_.data() + read_, sizeof(value));
  read_ += sizeof(value);
  return value;
}

void ByteBuffer::WriteString(std::string_view text) {
  Write(static_cast<int>(text.size()));
  bytes_ += text;
}

std::string ByteBuffer::ReadString() {
  // A negative length counts as 0, and substr shortens one that is too large.
  const auto size = static_cast<size_t>(std::max(ReadInt(), 0));
  std::string text = bytes_.substr(read_, size);
  read_ += text.size();
  return text;
}

}  // namespace Game
