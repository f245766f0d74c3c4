#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/describe.h"

namespace Game {

/// Numbers and texts as bytes, one behind the other, low bytes first; for scripts:
///
///   buffer = ByteBuffer.New(); buffer:WriteInt(7); buffer:WriteString('seven'); bytes = buffer:ToBytes()
///
/// What is read comes from the front. Behind the last byte there are only zeros and empty texts.
class ByteBuffer {
 public:
  explicit ByteBuffer(std::string_view bytes = {}) : bytes_(bytes) {}

  void WriteByte(int value) { Write(static_cast<uint8_t>(value)); }
  void WriteShort(int value) { Write(static_cast<uint16_t>(value)); }
  void WriteInt(int value) { Write(value); }
  void WriteLong(int64_t value) { Write(value); }
  void WriteFloat(float value) { Write(value); }
  void WriteDouble(double value) { Write(value); }
  void WriteString(std::string_view text);  // behind its length, an int
  int ReadByte() { return Read<uint8_t>(); }
  int ReadShort() { return Read<uint16_t>(); }
  int ReadInt() { return Read<int>(); }
  int64_t ReadLong() { return Read<int64_t>(); }
  float ReadFloat() { return Read<float>(); }
  double ReadDouble() { return Read<double>(); }
  std::string ReadString();
  std::string ToBytes() const { return bytes_; }

 private:
  template <class T>
  void Write(T value) {
    bytes_.append(reinterpret_cast<const char*>(&value), sizeof(value));
  }
  template <class T>
  T Read();

  std::string bytes_;
  size_t read_ = 0;

  DESCRIBE_RECORD(ByteBuffer,
                  METHODS(WriteByte, WriteShort, WriteInt, WriteLong, WriteFloat, WriteDouble, WriteString,
                          ReadByte, ReadShort, ReadInt, ReadLong, ReadFloat, ReadDouble, ReadString, ToBytes))
};

}  // namespace Game
