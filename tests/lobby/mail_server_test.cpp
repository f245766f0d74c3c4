#include "lobby/mail/mail_controller.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "sandbox/change.h"
#include "sandbox/people/mail.h"
#include "tests/login/login_flow.h"

namespace Game {
namespace {

/// A player with mails, and the server that sends them.
class MailServer : public LoginFlow {
 protected:
  MailServer() {
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
  }
  /// The id of a new mail with these things in it, once it has arrived.
  std::string Send(std::vector<std::pair<int, int>> items) {
    std::string id;
    const auto handler = MessageCenter::AddMsgListener(kMailsArrived, MessageHandler([&](engine::Args args) {
                                                         id = args[0].To<MailModel::Mails>().at(0)->id;
                                                       }));
    Change(
        [&](sandbox::Change& change) { sandbox::Send(change, {"A letter", "With something in it", items}); });
    EXPECT_TRUE(Until([&] { return !id.empty(); }));
    MessageCenter::RemoveMsgListener(kMailsArrived.name, handler);
    return id;
  }
  static int Coins() { return Singleton<ItemModel>::Ref().GetMyCoin(); }
  bool IsTaken(const std::string& id) {
    const auto mail = mails.Get(id);
    return mail && mail->attachmentStatus == MailModel::EnumAttachmentStatus::Received;
  }

  MailModel& mails = Singleton<MailModel>::Ref();
  MailController& mail = Singleton<MailController>::Ref();
};

TEST_F(MailServer, AGiftIsPaidOnceAlsoAfterComingBack) {
  const int before = Coins();
  const std::string id = Send({{120600, 500}});
  for (int tap = 0; tap < 3; ++tap) mail.OnReq1802(id, 0, Constant::EnumAnimType::None);
  EXPECT_TRUE(Until([&] { return IsTaken(id); }));
  Step(30);
  EXPECT_EQ(Coins(), before + 500);

  told.clear();
  Singleton<PBNetMgr>::Ref().DisConnect();
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  EXPECT_EQ(Coins(), before + 500);
  EXPECT_TRUE(IsTaken(id));
  bool gone = false;
  mail.OnReq1803(id, [&] { gone = true; });
  EXPECT_TRUE(Until([&] { return gone; }));
  EXPECT_FALSE(mails.Get(id));
}

TEST_F(MailServer, EverythingIsTakenOneLetterAfterTheOther) {
  const int before = Coins();
  const std::vector<std::string> sent = {Send({{120600, 100}}), Send({}), Send({{120600, 20}, {120601, 5}})};
  mail.ShowMailLayer();
  Step(2);
  LayerManager::GetLayer<BaseLayer>(LayerType::Ux_MailLayer_Prefab)->Call("OnClickOpenAllMail");
  // He closes what shows him his gifts, as often as it comes.
  EXPECT_TRUE(UntilLater([&] {
    if (!Shows(LayerType::Ux_MailLayer_Prefab)) LayerManager::CloseLayer();
    return !mails.IsAutoOpenMail;
  }));
  EXPECT_GE(Coins(), before + 120);
  EXPECT_EQ(mails.GetRedPoint(), 0);
  EXPECT_FALSE(mail.CheckHaveAttachment());
  for (const std::string& id : sent) EXPECT_EQ(mails.Get(id)->status, MailModel::EnumMailStatus::Read);
}

}  // namespace
}  // namespace Game
