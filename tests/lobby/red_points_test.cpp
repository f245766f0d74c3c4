/*
 * Tests the tree of red points, in which a place shows the sum of what lies below it, and the
 * badges that display it. The tree tests build a RedPointManager of their own and set its leaves
 * directly. The RedPoints tests work on the shared one: Mark feeds a server message through the
 * network dispatcher, Count reads the resulting number, and badges made by RedPointController
 * follow it. One extra leaf, kGuests, belongs to the tests and takes its number from g_guests
 * whenever kGuestsCame is dispatched.
 */
#include <fmt/format.h>

#include "engine/core/template.h"
#include "foundation/message_center.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Response/CommonResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tests/ui/stage.h"
#include "ui/parts/common_red_point.h"
#include "ui/parts/red_point_controller.h"

namespace Game {
namespace {

using enum RedPointType;

constexpr engine::Event<> kGuestsCame{"RedPointsTest.GuestsCame"};
// Must be 0 outside the last test, because the guests count towards Lobby.Setting, whose total
// other tests compare with exact numbers.
int g_guests = 0;
const RedPointLeaf kGuests(
    "Lobby.Setting.Guests", [] { return RedPoint{RedImgAndNum, g_guests}; }, kGuestsCame);

// The number of a place is the plain sum; its look depends on the leaves that have points. In
// these rows the later of two differing looks wins, so a plain image yields to a red number but
// replaces the new font that stands before it. Red and green numbers together are the exception
// and become a plain image. A leaf with 0 points has no say, as the new font in the sixth row
// shows.
TEST(RedPointTree, APlaceAddsUpWhatLiesBelowIt) {
  struct Case {
    RedPoint card_up, card_back, emoji;
    int sum;
    RedPointType look;
  };
  for (const Case& row : {
           Case{{GreenImgAndNum, 2}, {}, {}, 2, GreenImgAndNum},
           Case{{GreenImgAndNum, 2}, {Img, 1}, {}, 3, Img},
           Case{{RedImgAndNewFont, 2}, {Img, 1}, {}, 3, Img},
           Case{{Img, 1}, {RedImgAndNum, 1}, {}, 2, RedImgAndNum},
           Case{{RedImgAndNum, 1}, {RedImgAndNewFont, 1}, {}, 2, RedImgAndNewFont},
           Case{{RedImgAndNewFont, 0}, {Img, 1}, {GreenImgAndFreeFont, 1}, 2, GreenImgAndFreeFont},
           Case{{RedImgAndNum, 1}, {GreenImgAndNum, 1}, {}, 2, Img},
           Case{{}, {}, {}, 0, Img},
       }) {
    // A fresh tree for each row, so that no number or look is left over from the row before.
    RedPointManager tree;
    tree.SetInvoke(RedPointConst::cardUpCollect, row.card_up.num, row.card_up.type);
    tree.SetInvoke(RedPointConst::cardBack, row.card_back.num, row.card_back.type);
    tree.SetInvoke(RedPointConst::emoji, row.emoji.num, row.emoji.type);
    const RedPointNode& collection = *tree.GetLeafRedPointNode(RedPointConst::collect);
    EXPECT_EQ(collection.pointNum, row.sum);
    EXPECT_EQ(collection.redPointType, row.look) << row.sum;
    // The sum goes on upwards: the parent of the collection carries the same number, since nothing
    // else in this tree has points.
    EXPECT_EQ(collection.parent->pointNum, row.sum);
  }
}

// Numbers set on an inner place or on an unknown path are dropped, and the unknown path does not
// become a node. An accepted 5 on an inner place would break the rule that it equals the sum of
// its leaves.
TEST(RedPointTree, OnlyLeavesTakeNumbers) {
  RedPointManager tree;
  tree.SetInvoke(RedPointConst::collect, 5, Img);
  tree.SetInvoke(RedPointConst::lobby, 5, Img);
  tree.SetInvoke("Lobby.Nothing", 5, Img);
  EXPECT_EQ(tree.GetLeafRedPointNode(RedPointConst::collect)->pointNum, 0);
  EXPECT_FALSE(tree.GetLeafRedPointNode("Lobby.Nothing"));
  std::string leaves;
  // The list goes down through CardCollet to its leaves and leaves out CardCollet itself, which is
  // an inner place.
  for (const RedPointNode* leaf : tree.GetLeafRedPointNodeList(RedPointConst::collect))
    leaves += RedPointManager::GetLeafRedNodeFullPathName(*leaf) + " ";
  EXPECT_EQ(leaves,
            "Lobby.Collect.CardUpCollect Lobby.Collect.CardCollet.CardBack Lobby.Collect.CardCollet.Emoji "
            "Lobby.Collect.CardCollet.Monument ");
}

class RedPoints : public GameStage {
 protected:
  // These tests share one tree, so each begins by announcing a change of the marks.
  RedPoints() { MessageCenter::DispatchMessage(kMarksChanged); }

  /// The server marks these ids; none: the type as a whole.
  static void Mark(RedPosType type, const std::vector<int>& ids) {
    // Wraps the marks as the server does: the inner message is serialized into the outer one,
    // whose command id 2102 decides who handles it. Going through the dispatcher covers the
    // decoding as well as the counting.
    Protocol::response2102 push;
    Protocol::RedPosMessage& marks = (*push.mutable_redpos())[static_cast<int>(type)];
    // False when no ids are given; the presence of the type in the map is then enough for one
    // point.
    marks.set_redposvalue(!ids.empty());
    for (const int id : ids) (*marks.mutable_redpos())[id] = 1;
    Protocol::Lv1Msg message;
    message.mutable_fields()->set_cmdid(2102);
    message.set_lv2msg(push.SerializeAsString());
    EXPECT_TRUE(Singleton<PBNetMgr>::Ref().Dispatcher().OnDispatch(message.SerializeAsString()));
  }
  // The path must exist, because the node is used without a check for null.
  static int Count(std::string_view path) {
    return Singleton<RedPointManager>::Ref().GetLeafRedPointNode(path)->pointNum;
  }
  engine::Object& Place() {
    return engine::Object::Create("Place", LayerManager::GetInstance().GetRootCanvas());
  }
};

// Marks disappear locally as soon as they are reported as seen. Of the ids 101 and 999 only the
// first is marked, so the shop goes from 2 to 1 and the unknown id takes nothing away. The next
// push brings three ids and the count is 3, not 4, because 102 is no longer among them.
TEST_F(RedPoints, WhatWasSeenGoesBeforeTheServerAnswers) {
  Mark(RedPosType::ClientDealNotify, {});
  Mark(RedPosType::CardShop, {101, 102});
  EXPECT_EQ(Count(RedPointConst::setting), 1);
  EXPECT_EQ(Count(RedPointConst::shop), 2);
  RedPointController::OnSyncStateRedPosProto(RedPosType::ClientDealNotify, 0);
  RedPointController::OnSyncStateRedPosProto(RedPosType::CardShop, std::vector{101, 999});
  EXPECT_EQ(Count(RedPointConst::setting), 0);
  EXPECT_EQ(Count(RedPointConst::shop), 1);
  Mark(RedPosType::CardShop, {103, 104, 105});  // replaces the rest
  EXPECT_EQ(Count(RedPointConst::shop), 3);
}

// A badge starts hidden while its place has no points, appears with the first mark, and is right
// at once when it is created later. After DoRecycle it no longer reacts, even though its object
// can still be read.
TEST_F(RedPoints, ABadgeFollowsItsPlaceUntilItGoes) {
  engine::Object& first = Place();
  engine::Object& second = Place();
  CommonRedPoint* badge = RedPointController::CreateRedPoint(&first, RedPointConst::shop);
  EXPECT_FALSE(badge->Object().ActiveSelf());
  Mark(RedPosType::CardShop, {101});
  EXPECT_TRUE(badge->Object().ActiveSelf());
  // Another screen's badge shows the same, and takes over when the first one is gone.
  CommonRedPoint* other = RedPointController::CreateRedPoint(&second, RedPointConst::shop);
  EXPECT_TRUE(other->Object().ActiveSelf());
  badge->DoRecycle();
  // Asks for a badge on a place that already has one; the existing badge must go on following the
  // number.
  RedPointController::CreateRedPoint(&second, RedPointConst::shop);
  RedPointController::OnSyncStateRedPosProto(RedPosType::CardShop, 101);
  EXPECT_FALSE(other->Object().ActiveSelf());
  other->DoRecycle();
  Mark(RedPosType::CardShop, {101});
  EXPECT_FALSE(other->Object().ActiveSelf());
}

// A leaf declared in one line is enough to get a badge from a template and to raise the sums above
// it. A misspelt path is caught when the template is parsed, long before a badge would stay
// silent.
TEST_F(RedPoints, ALeafAloneBringsItsBadgeUpToTheLobby) {
  using engine::Template;
  const auto parse = [](std::string_view place) {
    return Template::Parse(fmt::format(R"(<template><Button name="Guests" rect="0 0 200 60"
        ShowsRedPoint.Of="{}"/></template>)",
                                       place),
                           "Guests");
  };
  EXPECT_FALSE(parse("Lobby.Setting.Gusets")->IsSound());
  const engine::Object& screen =
      *parse("Lobby.Setting.Guests")->Make(LayerManager::GetInstance().GetRootCanvas());
  Step();
  // The badge is hidden at this point, so the search has to include inactive objects.
  const auto* badge = screen.GetBelow<CommonRedPoint>(true);
  ASSERT_TRUE(badge);
  EXPECT_FALSE(badge->Object().ActiveSelf());
  const RedPointNode& lobby =
      *Singleton<RedPointManager>::Ref().GetLeafRedPointNode(RedPointConst::setting)->parent;
  // Other places in the shared tree may hold points from earlier tests, so the lobby is compared
  // with its former number.
  const int before = lobby.pointNum;
  // The number changes before the message goes out, because the leaf reads it when the message
  // arrives.
  g_guests = 2;
  MessageCenter::DispatchMessage(kGuestsCame);
  EXPECT_TRUE(badge->Object().ActiveSelf());
  EXPECT_EQ(badge->Object().GetBelow<engine::Text>()->text, "2");
  const engine::Object& button = *screen.Find("Guests");
  // Turns the badge's origin into the button's own coordinates. Measured from the middle, a button
  // of 200 by 60 has its upper right corner at 100, 30, so more than 80 and 20 means close to it.
  const engine::Vec3 place = button.WorldToLocal(badge->Object().LocalToWorld({}));
  EXPECT_GT(place.x, 80) << "on the upper right corner";
  EXPECT_GT(place.y, 20);
  EXPECT_EQ(Count(RedPointConst::setting), 2);
  EXPECT_EQ(lobby.pointNum, before + 2);
  g_guests = 0;
  MessageCenter::DispatchMessage(kGuestsCame);
  EXPECT_FALSE(badge->Object().ActiveSelf());
}

}  // namespace
}  // namespace Game
