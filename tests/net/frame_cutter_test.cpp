/*
 * Feeds byte streams to the frame cutter and checks which payloads come out and which fault ends
 * the stream; a last test covers the recognition of written IP addresses. Bytes are copied into
 * the space that Free gives, and PackMessage is then told their count and hands over the frames
 * that are complete. A frame is a four-byte length, highest byte first, and the payload; the
 * length counts its own four bytes, so an empty payload has length 4.
 */
#include "net/frame_cutter.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

#include "net/address.h"

namespace Game {
namespace {

using Fault = FrameCutter::Fault;

std::string Framed(const std::string& payload) {
  return FrameCutter::Prefix(payload.size()) + payload;
}

struct Cut {
  std::vector<std::string> payloads;
  Fault fault = Fault::None;
};

/// Feeds the stream in pieces of this size.
Cut Feed(std::string_view stream, size_t piece, size_t capacity = 1 << 20) {
  FrameCutter cutter(capacity);
  Cut cut;
  // Ends at the first fault, so what follows a bad length is not fed.
  while (!stream.empty() && cut.fault == Fault::None) {
    const auto free = cutter.Free();
    // A piece may be larger than the free space, and the rest then waits for the next round.
    const size_t count = std::min({piece, stream.size(), free.size()});
    EXPECT_GT(count, 0u);
    std::memcpy(free.data(), stream.data(), count);
    stream.remove_prefix(count);
    cut.fault =
        cutter.PackMessage(count, [&](std::string payload) { cut.payloads.push_back(std::move(payload)); });
  }
  return cut;
}

TEST(FrameCutter, DeliversWholeFramesWhereverTheStreamIsSplit) {
  const std::vector<std::string> payloads = {"one", "", std::string(70000, 'x'), "last"};
  std::string stream;
  for (const std::string& payload : payloads) stream += Framed(payload);
  // Pieces of 1 to 3 bytes split the length itself, and the largest brings all frames in one call.
  for (size_t piece : {1, 2, 3, 4, 5, 7, 11, 4096, 1 << 20})
    EXPECT_EQ(Feed(stream, piece).payloads, payloads) << piece;
  const std::string small = Framed("one") + Framed("") + Framed("three");
  // The three frames take 7 + 4 + 9 = 20 bytes. The first and the last split leave one part empty,
  // so a count of 0 must be accepted too.
  for (size_t at = 0; at <= small.size(); ++at) {
    FrameCutter cutter(64);
    std::vector<std::string> got;
    for (const std::string_view part :
         {std::string_view(small).substr(0, at), std::string_view(small).substr(at)}) {
      std::copy(part.begin(), part.end(), cutter.Free().begin());
      EXPECT_EQ(
          cutter.PackMessage(part.size(), [&](std::string payload) { got.push_back(std::move(payload)); }),
          Fault::None);
    }
    EXPECT_EQ(got, (std::vector<std::string>{"one", "", "three"})) << at;
  }
}

struct LengthCase {
  const char* name;
  int32_t length;
  Fault fault;
};
class FrameLength : public testing::TestWithParam<LengthCase> {};
TEST_P(FrameLength, IsCheckedAfterTheFramesBeforeIt) {
  // Unsigned, so that the shifts give the plain bytes of negative lengths: -16 goes out as FF FF
  // FF F0.
  const auto length = static_cast<uint32_t>(GetParam().length);
  std::string stream = Framed("good");
  for (int shift : {24, 16, 8, 0}) stream += static_cast<char>(length >> shift);
  // The good frame and the bad length arrive in one piece, and the good one must still be
  // delivered.
  const Cut cut = Feed(stream, stream.size());
  EXPECT_EQ(cut.payloads, std::vector<std::string>{"good"});
  EXPECT_EQ(cut.fault, GetParam().fault);
}
// Lengths below 4 cannot hold their own prefix. The upper limit is the default capacity of Feed:
// 1048576 fits and merely waits for its payload, one more is refused.
INSTANTIATE_TEST_SUITE_P(Net, FrameLength,
                         testing::Values(LengthCase{"zero", 0, Fault::TooShort},
                                         LengthCase{"three", 3, Fault::TooShort},
                                         LengthCase{"negative", -16, Fault::TooShort},
                                         LengthCase{"lowest", INT32_MIN, Fault::TooShort},
                                         LengthCase{"highest", INT32_MAX, Fault::TooLong},
                                         LengthCase{"one_too_many", 1048577, Fault::TooLong},
                                         LengthCase{"longest", 1048576, Fault::None}),
                         [](const auto& row) { return row.param.name; });

TEST(FrameCutter, TakesAFrameThatFillsTheBuffer) {
  // With the prefix this is exactly the capacity, reached after 16 pieces of 65536 bytes. The
  // buffer must be free again before "next" can come in.
  const std::string payload((1 << 20) - 4, 'x');
  EXPECT_EQ(Feed(Framed(payload) + Framed("next"), 65536).payloads,
            (std::vector<std::string>{payload, "next"}));
}

TEST(Address, KnowsWrittenAddresses) {
  for (const char* host : {"127.0.0.1", "10.0.0.255", "game-1.2.3.4.example", "999.1.1.1"})
    EXPECT_TRUE(IsIPAddress(host)) << host;
  for (const char* host :
       {"", "localhost", "1.2.3", "1.2.3.", "1.2.3.4444", "1234.1.1.1", "x1.2.3.4", "1.2.3.4x", "::1"})
    EXPECT_FALSE(IsIPAddress(host)) << host;
}

}  // namespace
}  // namespace Game
