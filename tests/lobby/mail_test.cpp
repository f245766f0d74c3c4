#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/ui/button.h"
#include "foundation/message_center.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "lobby/mail/mail_controller.h"
#include "lobby/mail/ui_mail_layer.h"
#include "model/people/mail_model.h"
#include "model/player/item_model.h"
#include "model/player/red_point_tree.h"
#include "net/connection_events.h"
#include "proto/proto_Response/MailResponse.pb.h"
#include "tests/receive.h"
#include "tests/ui/stage.h"
#include "ui/parts/resource_anim_controller.h"

namespace Game {
namespace {

class Mails : public GameStage {
 protected:
  Mails() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    Singleton<TimeTools>::Ref().UpdateServerTime(int64_t{1000} * kNow);
  }
  ~Mails() override {
    Singleton<ResourceAnimController>::Ref().Clear();
    model.ParseInitMails({});
    MailController::RefreshRedPoint();
    Singleton<CfgMgr>::Ref().Clear();
  }

  static constexpr int kNow = 1'800'000'000, kCoins = 120600;

  /// Each a second newer than the one before it.
  MailModel::Messages Write(int count, int coins = 0, int64_t left = 90'000) {
    MailModel::Messages mails;
    for (int i = 0; i < count; ++i) {
      Protocol::Mail& mail = *mails.Add();
      mail.set_mailid(std::to_string(++written));
      mail.set_title("Letter " + mail.mailid());
      mail.set_status(1);
      mail.set_createdate(written);
      mail.set_enddate((kNow + left) * 1000);
      if (coins == 0) continue;
      Protocol::BagItem& gift = *mail.add_attachment();
      gift.set_itemid(kCoins);
      gift.set_itemnum(coins);
      mail.set_attachmentstatus(1);
    }
    return mails;
  }
  void Push(const MailModel::Messages& mails) {
    Protocol::response1804 push;
    *push.mutable_mail() = mails;
    Receive(1804, push);
  }
  /// What the server says once it has happened.
  template <class Reply>
  static Reply About(const std::string& id, int status, int attachments) {
    Reply reply;
    reply.mutable_mail()->set_mailid(id);
    reply.mutable_mail()->set_status(status);
    reply.mutable_mail()->set_attachmentstatus(attachments);
    return reply;
  }
  /// "2 1 - - -": the ids in their order, and the rows without a mail.
  std::string Rows() {
    std::string rows;
    for (const auto& mail : model.GetAll()) rows += (mail->isNull ? "-" : mail->id) + " ";
    return rows;
  }
  bool Pressable(const char* button) { return Find(button)->Get<engine::Button>()->interactable; }

  MailModel& model = Singleton<MailModel>::Ref();
  int written = 0;
};

TEST_F(Mails, TheirBadgeCountsAlsoAfterABattleWasLeft) {
  model.ParseInitMails(Write(1));
  MessageCenter::ClearALLMsgListener();
  Push(Write(2));
  const RedPointNode& badge = *Singleton<RedPointManager>::Ref().GetLeafRedPointNode(RedPointConst::mail);
  EXPECT_EQ(badge.pointNum, 3);
  Receive(1803, About<Protocol::response1803>("2", 1, 0));
  EXPECT_EQ(badge.pointNum, 2);
  model.ParseInitMails(Write(5));  // with a new login
  MessageCenter::DispatchMessage(kReconnected);
  EXPECT_EQ(badge.pointNum, 5);
}

TEST_F(Mails, TheNewestComesFirstAndFiveRowsAreAlwaysThere) {
  struct Case {
    int login, pushed, removed;  // the newest ones
    const char* rows;
    int unread;
  };
  for (const Case& row : {Case{0, 0, 0, "- - - - - ", 0},
                          {2, 0, 0, "2 1 - - - ", 2},
                          {7, 0, 0, "7 6 5 4 3 2 1 ", 7},
                          {3, 1, 0, "4 3 2 1 - ", 4},
                          {3, 3, 0, "6 5 4 3 2 1 ", 6},
                          {5, 0, 1, "4 3 2 1 - ", 4},
                          {6, 0, 1, "5 4 3 2 1 ", 5},
                          {60, 0, 0, nullptr, 50}}) {
    SCOPED_TRACE(row.login * 100 + row.pushed * 10 + row.removed);
    written = 0;
    model.ParseInitMails(Write(row.login));
    if (row.pushed) Push(Write(row.pushed));
    for (int i = 0; i < row.removed; ++i)
      Receive(1803, About<Protocol::response1803>(std::to_string(written - i), 2, 2));
    model.SortMails();
    if (row.rows) EXPECT_EQ(Rows(), row.rows);
    EXPECT_EQ(model.GetRedPoint(), row.unread);
  }
}

TEST_F(Mails, AnOpenLetterKnowsWhatALostAnswerHasTold) {
  MailModel::Messages mails = Write(2, 30);
  model.ParseInitMails(mails);
  Singleton<MailController>::Ref().ShowMailLayer();
  Step(2);
  Find("LoopListView")->GetBelow<UIMailItem>()->OnReadMailClicked();
  Step(2);
  ASSERT_TRUE(Pressable("BtnReceiveAttachment"));
  const std::string open = model.curSelectMailID;
  for (Protocol::Mail& mail : mails)
    if (mail.mailid() == open) mail.set_attachmentstatus(2);
  model.ParseInitMails(mails);  // the new login
  MessageCenter::DispatchMessage(kHoldingsChanged);
  Step(2);
  EXPECT_FALSE(Pressable("BtnReceiveAttachment"));
  EXPECT_EQ(model.curSelectMailID, open) << "it stays open";
}

TEST_F(Mails, AMailOfHalfASecondIsOver) {
  MailModel::Mail mail;
  mail.endDate = int64_t{1000} * kNow + 500;
  mail.UpdateMailSurvivalDay();
  EXPECT_TRUE(mail.isExpired);
  mail.endDate = int64_t{1000} * (kNow + 90'000);
  mail.UpdateMailSurvivalDay();
  EXPECT_FALSE(mail.isExpired);
  EXPECT_EQ(mail.leftDate, Format(LanguageMgr::LanguageUI("mail_7"), 1, 1));
}

TEST_F(Mails, ALetterWhoseTimeEndsWhileItIsOpenOffersNothingMore) {
  constexpr int kLeft = 60;
  model.ParseInitMails(Write(1, 20, kLeft));
  Singleton<MailController>::Ref().ShowMailLayer();
  Step(2);
  Tap("BtnMail");
  ASSERT_TRUE(Pressable("BtnReceiveAttachment"));
  Singleton<TimeTools>::Ref().UpdateServerTime(int64_t{1000} * (kNow + kLeft));
  Tap("BtnReceiveAttachment");
  EXPECT_FALSE(Pressable("BtnReceiveAttachment"));
  EXPECT_TRUE(Find("ExpiredObj")->Active());
}

TEST_F(Mails, AGiftIsTakenAndItsLetterThrownAway) {
  model.ParseInitMails(Write(1, 20));
  Singleton<MailController>::Ref().ShowMailLayer();
  Step(2);
  EXPECT_TRUE(Find("BtnReadAll")->Active());
  Tap("BtnMail");
  EXPECT_TRUE(Pressable("BtnReceiveAttachment"));
  Tap("BtnRemoveMail");  // refused: its gift would be lost
  EXPECT_EQ(Rows(), "1 - - - - ");

  auto taken = About<Protocol::response1802>("1", 2, 2);
  Protocol::CAwardMsg& award = *taken.add_awards();
  for (auto* part : {award.mutable_originaward(), award.mutable_realaward()}) {
    part->mutable_bagitem()->set_itemid(kCoins);
    part->mutable_bagitem()->set_itemnum(20);
  }
  Receive(1802, taken);
  EXPECT_EQ(Singleton<ItemModel>::Ref().GetMyCoin(), 20);
  EXPECT_FALSE(Pressable("BtnReceiveAttachment"));
  EXPECT_FALSE(Find("BtnReadAll")->Active());
  EXPECT_EQ(model.GetRedPoint(), 0);

  Receive(1803, About<Protocol::response1803>("1", 2, 2));
  Step();
  EXPECT_FALSE(Find("PanelObj")->Active());
  EXPECT_TRUE(Find("NoMails")->Active());
}

TEST_F(Mails, AfterAnExpiredOneOthersCanBeThrownAway) {
  auto mails = Write(1);
  mails.MergeFrom(Write(1, 20, -5));  // the newer one
  model.ParseInitMails(mails);
  Singleton<MailController>::Ref().ShowMailLayer();
  Step(2);
  EXPECT_FALSE(Find("BtnReadAll")->Active()) << "nothing would come of it";
  const auto rows = Find("LoopListView")->GetAllBelow<UIMailItem>();
  ASSERT_GE(rows.size(), 2u);
  rows[0]->OnReadMailClicked();
  EXPECT_FALSE(Pressable("BtnRemoveMail"));
  rows[1]->OnReadMailClicked();
  EXPECT_TRUE(Pressable("BtnRemoveMail"));
}

}  // namespace
}  // namespace Game
