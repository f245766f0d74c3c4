/*
 * Pins down how messages look on the wire by comparing protobuf objects with bytes written as hex.
 * Make builds a message from its name and text form, Bytes and Hex translate between hex and raw
 * bytes, and two tables of WireCase drive the parameterized tests: WireForm demands the exact
 * bytes in both directions, LenientForm only that other encodings read as the same message. The
 * remaining tests cover unknown fields, absent records, broken text, cut messages and the names of
 * records and messages.
 */
#include "protocol/messages.h"

#include <google/protobuf/any.pb.h>
#include <google/protobuf/text_format.h>
#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <memory>
#include <set>

#include "engine/core/log.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace {

using namespace Protocol;
using google::protobuf::DescriptorPool;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

/// "08 01" = two bytes.
std::string Bytes(std::string_view hex) {
  std::string bytes;
  // Two digits and a space make three characters, so the last pair needs no space after it. An
  // empty text gives no bytes.
  for (size_t at = 0; at < hex.size(); at += 3) {
    bytes += static_cast<char>(std::stoi(std::string(hex.substr(at, 2)), nullptr, 16));
  }
  return bytes;
}

std::string Hex(std::string_view bytes) {
  std::string hex;
  // Unsigned, since a byte such as 0xa0 would otherwise be negative and index outside the digits.
  // Digits are lower case, as the tables have to write them.
  for (const unsigned char byte : bytes) {
    hex += (hex.empty() ? "" : " ") + std::string(1, "0123456789abcdef"[byte / 16]) +
           "0123456789abcdef"[byte % 16];
  }
  return hex;
}

std::unique_ptr<Message> Make(const std::string& type, const std::string& text = "") {
  // Finds only messages whose generated code is linked into this program. A wrong name or text
  // throws, so a mistake in a table cannot pass for an empty message.
  const auto* descriptor = DescriptorPool::generated_pool()->FindMessageTypeByName("Protocol." + type);
  if (!descriptor) throw std::runtime_error("no message " + type);
  // The factory keeps the prototype; New makes a separate message that the caller owns.
  std::unique_ptr<Message> message(
      google::protobuf::MessageFactory::generated_factory()->GetPrototype(descriptor)->New());
  if (!google::protobuf::TextFormat::ParseFromString(text, message.get())) throw std::runtime_error(text);
  return message;
}

struct WireCase {
  const char* type;
  const char* text;
  const char* hex;
};

// Types come more than once in a table, as request1959 does, and gtest wants unique names, so the
// index is added.
std::string NameOf(const testing::TestParamInfo<WireCase>& row) {
  return std::string(row.param.type) + "_" + std::to_string(row.index);
}

/// What the servers speak: numbers, types and the order on the wire.
class WireForm : public testing::TestWithParam<WireCase> {};

TEST_P(WireForm, IsWrittenAndRead) {
  const auto message = Make(GetParam().type, GetParam().text);
  // Comparing bytes and not messages also catches a changed field number or type, which writing
  // and reading with the same schema would hide.
  EXPECT_EQ(Hex(message->SerializeAsString()), GetParam().hex);
  const auto read = Make(GetParam().type);
  ASSERT_TRUE(Parse(Bytes(GetParam().hex), *read));
  EXPECT_EQ(read->ShortDebugString(), message->ShortDebugString());
}

// A tag is the field number times 8 plus the wire type: "a0 01" is 160, field 20 as a number. In
// the first case "b1 09" is 49 + 9 * 128 = 1201. A negative int32 is extended to 64 bits and takes
// ten bytes. A zero inside a list is written, as in "62 04 00 00 00 00", while a plain field that
// is zero is not, so AGREE gives no bytes at all. Maps have one entry here, because the order of
// their entries is not fixed.
INSTANTIATE_TEST_SUITE_P(
    Messages, WireForm,
    testing::Values(
        WireCase{"Lv1Msg",
                 "fields { uid: 0x1234567800000007 cmdid: 1201 tm: 1537977600 } lv2msg: '\\x08\\x01'",
                 "0a 13 08 87 80 80 80 80 cf 95 9a 12 28 b1 09 38 80 da ae dd 05 12 02 08 01"},
        // Fields go by number, whatever their order in the schema.
        WireCase{"response1001", "userId: 1 serverTime: 2 delayTime: 3", "18 02 20 03 28 01"},
        WireCase{"response1502", "endType: 1 res: 1", "08 01 a0 01 01"},
        WireCase{"response1119", "endType: 1 br {} winGoldCount: 1", "82 01 00 a0 01 01 a8 01 01"},
        WireCase{"response2202", "packAwards {} battleCount: 3 lups {}", "30 03 3a 00 42 00"},
        WireCase{"request1130", "ty: 2 requserid: 1", "08 01 18 02"},
        WireCase{"request1932", "reviewerAvaterStar: 1 reviewerNickName: 'r'", "42 01 72 48 01"},
        WireCase{"Reply", "avatarStars: 1 nickName: 'r'", "32 01 72 48 01"},
        WireCase{"SwapInfo", "avatarStars: 1 status: 2", "28 02 58 01"},
        WireCase{"BCell", "roleuid: 'r' pos: 1", "08 01 a2 01 01 72"},
        WireCase{"BCard", "level: 2 states {} cellid: 'c'", "32 01 63 3a 00 48 02"},
        WireCase{"BState", "disable: 1 seqtype: 'x' seqvalue: 1", "52 01 78 5a 04 00 00 80 3f 60 01"},
        WireCase{"StateEvent", "disable: 1 seqtype: 'x' seqvalue: 0", "5a 01 78 62 04 00 00 00 00 68 01"},
        // Records are there or not, even when they are empty.
        WireCase{"Player", "newShop {}", "d2 01 00"}, WireCase{"FriendOpt", "friend {}", "1a 00"},
        WireCase{"response1609", "cheese {}", "52 00"},
        WireCase{"response1444", "lineup {} lables: [1, 2]", "82 01 00 92 01 02 01 02"},
        // Lists of numbers are packed; defaults are left out.
        WireCase{"BTeam", "initItems: [1, 2]", "6a 02 01 02"},
        WireCase{"request1902", "friendIDs: 5 status: 2", "0a 01 05 10 02"},
        WireCase{"request1904", "friendIDs: [7, 8] status: 2", "0a 02 07 08 10 02"},
        WireCase{"ShowLineup", "members {} itemsid: 1", "12 00 1a 01 01"},
        WireCase{"request1471", "carId: 0 state: 2", "10 02"},
        WireCase{"request1959", "operation: REFUSE", "10 01"},
        WireCase{"request1959", "operation: AGREE", ""},
        WireCase{"request2064", "activeLv: 5 awardType: 1", "08 05 10 01"},
        WireCase{"request2702", "chapter: 1 taskId: 7", "08 01 10 07"},
        WireCase{"Ranking", "totalTimes: 1", "80 01 01"},
        WireCase{"ArenaReward", "receiveState: -1", "10 ff ff ff ff ff ff ff ff ff 01"},
        WireCase{"request2102", "redPos { key: 4 value { redPosValue: 1 redPos { key: 9 value: 3 } } }",
                 "0a 0c 08 04 12 08 08 01 1a 04 08 09 10 03"},
        WireCase{"response1616", "unlocks { key: 'a' value: 2 }", "0a 05 0a 01 61 10 02"}),
    NameOf);

/// What the servers may also send, and how it reads.
class LenientForm : public testing::TestWithParam<WireCase> {};

TEST_P(LenientForm, IsRead) {
  const auto read = Make(GetParam().type);
  ASSERT_TRUE(Parse(Bytes(GetParam().hex), *read));
  const auto expected = Make(GetParam().type, GetParam().text);
  // Messages are compared, not bytes: writing again would give the packed and merged form, not the
  // one that was read.
  EXPECT_TRUE(google::protobuf::util::MessageDifferencer::Equals(*read, *expected))
      << read->ShortDebugString();
}

// "b0 01" is field 22 as a single number, given once for each element. Both forms may mix: "10 06"
// adds 6 to field 2, and "12 01 07" adds a packed 7 to the same list. In the last case one part of
// pyr brings userId and the other subExpires, and both survive, while nowtime goes from 1 to 2.
INSTANTIATE_TEST_SUITE_P(
    Messages, LenientForm,
    testing::Values(
        // Lists of numbers, one by one.
        WireCase{"Base", "myCollects: [3, 4]", "b0 01 03 b0 01 04"},
        WireCase{"BState", "seqvalue: 1", "5d 00 00 80 3f"},
        WireCase{"response1444", "lables: [1, 2]", "90 01 01 90 01 02"},
        WireCase{"response1453", "cards: [6, 7]", "10 06 12 01 07"},
        // The last value of a key counts.
        WireCase{"RedPosMessage", "redPos { key: 5 value: 2 }", "1a 04 08 05 10 01 1a 04 08 05 10 02"},
        WireCase{"response1444", "difficultUpStars { key: 5 value: 2 }",
                 "8a 01 04 08 05 10 01 8a 01 04 08 05 10 02"},
        // A record that comes twice is merged, a number takes the last value.
        WireCase{"response1002", "pyr { actinfo { userId: 7 subExpires: 5 } } nowtime: 2",
                 "58 01 52 04 0a 02 18 07 52 04 0a 02 30 05 58 02"}),
    NameOf);

TEST(Messages, KeepFieldsThatTheyDoNotKnow) {
  GameResult result;
  // "18 02" is field 3 with the value 2. "fa 01" is field 31, which holds the one byte 'x'. It is
  // read first but written last, as unknown fields follow the known ones.
  const std::string known = Bytes("18 02"), unknown = Bytes("fa 01 01 78");
  ASSERT_TRUE(Parse(unknown + known, result));
  EXPECT_EQ(result.killroles(), 2);
  EXPECT_EQ(Hex(result.SerializeAsString()), Hex(known + unknown));
}

TEST(Messages, KnowWhichRecordsAreThere) {
  Player player;
  ASSERT_TRUE(Parse(Bytes("d2 01 00"), player));
  EXPECT_TRUE(player.has_newshop());
  EXPECT_FALSE(player.has_newarena());
  // Reading an absent record gives the default one, so only has_newarena tells the two apart.
  EXPECT_EQ(player.newarena().starlv(), 0);
}

TEST(Messages, SurviveANameCutInsideACharacter) {
  response1910 push;
  // Three bytes of a whole character, then the first byte of another. That is no valid UTF-8,
  // which a proto3 `string` refuses when it is parsed; `bytes` takes it as it is.
  push.add_friends()->mutable_friend_()->set_name("\xe5\xbc\xa0\xe4");
  response1910 read;
  ASSERT_TRUE(Parse(push.SerializeAsString(), read));
  EXPECT_EQ(read.friends(0).friend_().name(), "\xe5\xbc\xa0\xe4");
}

/// One field declared as `string` by mistake would cost players whole messages.
TEST(Messages, HoldEveryTextOfPlayersAsBytes) {
  const std::set<std::string> texts = {
      "name",          "nickname",        "username", "atnickname", "reviewernickname",
      "leftname",      "rightname",       "sign",     "signature",  "rightsignature",
      "lookusernames", "reviewercontent", "content",  "comment",    "tweet"};
  int found = 0;
  const auto check = [&](const google::protobuf::FileDescriptor& file) {
    for (int m = 0; m < file.message_type_count(); ++m) {
      for (int f = 0; f < file.message_type(m)->field_count(); ++f) {
        const FieldDescriptor& field = *file.message_type(m)->field(f);
        // In C++ `string` and `bytes` share this type, so both get here and the check below tells
        // them apart. Names are compared in lower case without underscores.
        if (field.cpp_type() != FieldDescriptor::CPPTYPE_STRING || !texts.contains(field.lowercase_name()))
          continue;
        EXPECT_EQ(field.type(), FieldDescriptor::TYPE_BYTES) << field.full_name();
        ++found;
      }
    }
  };
  // Relative to the working directory, so the test has to run from the root of the project. The
  // schemas are known to the pool by their path below this folder.
  const std::filesystem::path schemas = "src/protocol";
  for (const auto& entry : std::filesystem::recursive_directory_iterator(schemas)) {
    if (entry.path().extension() != ".proto") continue;
    const std::string name = entry.path().lexically_relative(schemas).string();
    const auto* schema = DescriptorPool::generated_pool()->FindFileByName(name);
    if (schema) check(*schema);  // what nobody uses is not linked
  }
  // Keeps the test from passing when it has looked at nothing, for instance because no schema was
  // found in the pool.
  EXPECT_GT(found, 50);
}

TEST(Entries, AreKnownByTheTextAfterTheLastSlash) {
  TurnEvent turn;
  turn.set_mp(3);
  google::protobuf::Any entry = Pack(turn);
  EXPECT_EQ(entry.type_url(), "type.googleapis.com/Protocol.TurnEvent");

  struct Case {
    const char* url;
    const char* name;
  };
  // Whatever stands before the last slash is ignored, but without a slash there is no name. The
  // extra letter in the last case shows that the whole name counts, not its beginning.
  for (const auto& [url, name] :
       {Case{"type.googleapis.com/Protocol.TurnEvent", "Protocol.TurnEvent"},
        Case{"any/thing/Protocol.TurnEvent", "Protocol.TurnEvent"}, Case{"Protocol.TurnEvent", ""},
        Case{"servers/", ""}, Case{"x/Protocol.TurnEvents", "Protocol.TurnEvents"}}) {
    entry.set_type_url(url);
    EXPECT_EQ(RecordName(entry), name) << url;
    TurnEvent read;
    // RecordName has to agree with protobuf's own UnpackTo, or a record would be named as one type
    // and refused as that type.
    EXPECT_EQ(entry.UnpackTo(&read), RecordName(entry) == "Protocol.TurnEvent") << url;
  }
}

TEST(Messages, AreRefusedWhenTheyAreCut) {
  Friend player;
  player.set_name("Ada");
  const std::string body = player.SerializeAsString();
  Friend read;
  // Has to exist before the parse whose complaint it should catch.
  const engine::LogRecorder log;
  // The text alone takes three bytes, and a tag and a length stand before it, so three bytes
  // cannot hold the field.
  EXPECT_FALSE(Parse(std::string_view(body).substr(0, 3), read));
  EXPECT_TRUE(log.Has("Protocol.Friend"));
}

// A known number is followed by a name; an unknown one stands alone, so a log line can be written
// for it too.
TEST(Messages, AreNamedByNumberForLogs) {
  EXPECT_EQ(MessageName(1002), "1002 Login");
  EXPECT_EQ(MessageName(3000), "3000 Rank");
  EXPECT_EQ(MessageName(1470), "1470 Arena");  // pushed: no request
  EXPECT_EQ(MessageName(77), "77");
}

}  // namespace
