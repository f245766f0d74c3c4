#include "protocol/messages.h"

#include <gtest/gtest.h>

#include "proto/proto_Share/ShareData.pb.h"

namespace {

using namespace Protocol;

std::string Bytes(std::initializer_list<int> bytes) { return {bytes.begin(), bytes.end()}; }

TEST(Envelope, HasTheWireFormOfTheServers) {
  Lv1Msg envelope;
  envelope.mutable_fields()->set_uid(0x1234567800000007);
  envelope.mutable_fields()->set_cmdid(1201);
  envelope.mutable_fields()->set_tm(1537977600);
  envelope.set_lv2msg(Bytes({0x08, 0x01}));
  EXPECT_EQ(envelope.SerializeAsString(),
            Bytes({0x0a, 0x13, 0x08, 0x87, 0x80, 0x80, 0x80, 0x80, 0xcf, 0x95, 0x9a, 0x12, 0x28,
                   0xb1, 0x09, 0x38, 0x80, 0xda, 0xae, 0xdd, 0x05, 0x12, 0x02, 0x08, 0x01}));
}

TEST(Messages, AreNamedByNumberForLogs) {
  EXPECT_EQ(MessageName(1002), "1002 Login");
  EXPECT_EQ(MessageName(3000), "3000 Rank");
  EXPECT_EQ(MessageName(1470), "1470 Arena");  // pushed: no request
  EXPECT_EQ(MessageName(77), "77");
}

}  // namespace
