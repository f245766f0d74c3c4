/*
 * Checks the notices and the gift codes of the user centre, first the stored list and the parser
 * alone, then the way through the network. The later tests let the client ask a server that runs
 * beside them: its answers are set on the server's own loop, and the client is stepped with Until
 * until its callback has run. Titles of opened notices are kept in a local file, which therefore
 * has to be gone before and after each of those tests.
 */
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "foundation/constant.h"
#include "foundation/file_tools.h"
#include "foundation/language_mgr.h"
#include "lobby/notice_controller.h"
#include "model/player/red_point_model.h"
#include "net/http_mgr.h"
#include "net/login_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tests/login/login_flow.h"
#include "ui/dialogs/toast_manage.h"

namespace Game {
namespace {

TEST(LocalNoticeEntity, ReadsWhatItWritesAndNothingElse) {
  NoticeModel::LocalNoticeEntity opened;
  for (int count : {0, 1, 3}) {
    opened.localNoticeEntitys.clear();
    // The titles grow with their index, to 4, 104 and 204 bytes, as the sign in them takes three
    // bytes in UTF-8 and the digit one.
    for (int i = 0; i < count; ++i)
      opened.localNoticeEntitys.push_back({std::string(100u * i, 'x') + "灯" + char('0' + i)});
    const std::string bytes = opened.Write();
    const auto read = NoticeModel::LocalNoticeEntity::Read(bytes);
    ASSERT_TRUE(read) << count;
    ASSERT_EQ(read->localNoticeEntitys.size(), opened.localNoticeEntitys.size());
    for (const auto& one : opened.localNoticeEntitys) EXPECT_TRUE(read->Find(one.title));
    // Each shorter beginning of the bytes must be refused, so a file that was cut off while being
    // written does not pass for a smaller list.
    for (size_t length = 0; length < bytes.size(); ++length)
      EXPECT_FALSE(NoticeModel::LocalNoticeEntity::Read(bytes.substr(0, length))) << length;
    for (size_t place = 0; place < bytes.size(); ++place) {
      std::string damaged = bytes;
      damaged[place] = static_cast<char>(~damaged[place]);
      NoticeModel::LocalNoticeEntity::Read(damaged);  // another title, or none: never a crash
    }
  }
}

TEST(NoticeModel, TakesWhatItUnderstands) {
  NoticeModel model;
  // The array mixes good and bad on purpose: a type given as a string, a date that is no number,
  // one beyond 32 bits, an element that is no object and a title that is a number. Bad fields fall
  // back to 0 or an empty string, and the 7 is dropped, which leaves two notices.
  model.ParseNotice(
      R"([{"ty":"2","title":"a","startDate":"abc","endDate":"9999999999"},7,{"title":5,"content":"b"}])");
  ASSERT_EQ(model.notices.size(), 2u);
  EXPECT_EQ(model.notices[0].ty, NoticeModel::NoticeTypeEnum::Events);
  EXPECT_EQ(model.notices[0].startDate, 0);
  EXPECT_EQ(model.notices[0].endDate, 9999999999);
  EXPECT_EQ(model.notices[0].status, NoticeModel::NoticeStatus::On);
  EXPECT_EQ(model.notices[1].title, "");
  EXPECT_EQ(model.notices[1].content, "b");
  for (const char* reply : {"", "{}", "null", "[{"}) model.ParseNotice(reply);
  EXPECT_EQ(model.notices.size(), 2u) << "the old ones stay";
}

class UserCentrePages : public LoginFlow {
 protected:
  UserCentrePages() { FileTools::RemoveFile(NoticeModel::LocalNoticeEntityFile()); }
  // The model and the file both outlive a test, so both are removed here, and the badge is counted
  // again after the model has gone.
  ~UserCentrePages() override {
    Singleton<NoticeModel>::Del();
    RedPointLeaf::Count(RedPointConst::notice);
    FileTools::RemoveFile(NoticeModel::LocalNoticeEntityFile());
  }
  // Asks for the notices, waits for the callback and returns the number of unread ones. The
  // callback writes to a local variable, so the wait must come before the return.
  int Fetch() {
    bool told = false;
    notices.GetNotice(host.Get(), [&] { told = true; });
    EXPECT_TRUE(Until([&] { return told; }));
    return Singleton<NoticeModel>::Ref().noticeRedPointNum;
  }
  NoticeController& notices = Singleton<NoticeController>::Ref();
};

TEST_F(UserCentrePages, OpenedNoticesStayReadUntilTheyAreGone) {
  const auto serve = [&](std::vector<sandbox::UserCentre::Notice> list) {
    servers.loop.Do([&] { servers.centre.answers.notices = std::move(list); });
  };
  serve({{1, "one", "..."}, {2, "two", "..."}, {3, "one", "again"}});
  EXPECT_EQ(Fetch(), 3);
  int closed = 0;
  // The first callback belongs to closing the layer, the second to having nothing to show. The
  // wrong one sets 100, which no later comparison would accept. Opening the first notice brings
  // the unread from 3 to 1, because the third bears the same title and counts as read with it.
  notices.AutoShowNoticeLayer([&] { ++closed; }, [&] { closed = 100; });
  EXPECT_TRUE(Until([&] { return Singleton<NoticeModel>::Ref().noticeRedPointNum == 1; }))
      << "the first lies open";
  Find("CloseBtn")->Get<engine::Button>()->OnClick();
  Step(2);
  EXPECT_EQ(closed, 1);

  Singleton<NoticeModel>::Del();  // the game has been closed and starts again
  EXPECT_EQ(Fetch(), 1);
  // An empty reply also makes the client forget the titles it had kept, which is why "one" counts
  // as new at the end.
  serve({});
  EXPECT_EQ(Fetch(), 0);
  // Now the callbacks have changed places. Nothing is waited for, so the second must run within
  // the call and bring the count from 1 to 2.
  notices.AutoShowNoticeLayer([&] { closed = 100; }, [&] { ++closed; });
  EXPECT_EQ(closed, 2);
  serve({{1, "one", "..."}});
  EXPECT_EQ(Fetch(), 1) << "it is new once more";
}

TEST_F(UserCentrePages, AGiftCodeIsTakenOrTheFieldKeepsIt) {
  const auto say = [&](int code) { servers.loop.Do([&] { servers.centre.answers.giftCode = code; }); };
  const auto toast = [&] {
    const auto* shown = world.FindComponent<GameManaTips>();
    return shown ? shown->text->text : "";
  };
  LayerManager::ShowLayer(LayerType::UI_MainLobby_CdKey_Prefab, LayerKind::PopUpTapOutside);
  Step(2);
  auto* field = Find("CdKeyInputField")->Get<engine::InputField>();
  auto* layer = LayerManager::GetLayer<BaseLayer>(LayerType::UI_MainLobby_CdKey_Prefab);
  // With an empty field the layer answers by itself, before any answer has been set on the server.
  layer->Call("OnClickCdKeyReceive");
  Step(2);
  EXPECT_EQ(toast(), LanguageMgr::LanguageUI("UI_CdKey_Input_Null"));
  // The quotation mark has to survive both the request and the message that repeats the code.
  field->SetText("CRANE\"-1");
  say(-1);
  layer->Call("OnClickCdKeyReceive");
  EXPECT_TRUE(Until([&] { return toast().ends_with("  CRANE\"-1"); }));
  EXPECT_EQ(field->text, "CRANE\"-1");
  say(0);
  layer->Call("OnClickCdKeyReceive");
  EXPECT_TRUE(Until([&] { return !Shows(LayerType::UI_MainLobby_CdKey_Prefab); }));
}

TEST_F(UserCentrePages, AGiftCodeBringsOneLetterHoweverOftenItIsTyped) {
  int user = 0;
  // Reads the letters from the player's record on the server, on the server's loop. The lambda
  // writes to a local, so Do must have finished when it returns.
  const auto letters = [&] {
    int count = 0;
    servers.loop.Do([&] { count = servers.accounts.Find(user)->player->mails_size(); });
    return count;
  };
  // The account is made directly on the server, and the client is merely told its number, so no
  // login is played through.
  servers.loop.Do([&] { user = servers.accounts.Enter("Frida").player->actinfo().userid(); });
  Singleton<LoginModel>::Ref().userId = user;
  const int before = letters();
  const auto redeem = [&](const std::string& code) {
    LoginModel& login = Singleton<LoginModel>::Ref();
    // Stands for "no answer yet", so it must differ from whatever the server may reply.
    int answer = -100;
    Singleton<HttpMgr>::Ref().HttpPost(
        host.Get(), Constant::DEFAULT_CDKEY_URL(), login.CreateCdKeyRequest(code),
        [&](const std::string& reply) { answer = login.ParseCdKeyResult(reply); });
    EXPECT_TRUE(Until([&] { return answer != -100; })) << code;
    return answer;
  };
  const int unknown = redeem("MOON");
  EXPECT_GT(unknown, 0);
  EXPECT_NE(LanguageMgr::LanguageErrorCode(unknown), "");
  // Blanks around the code and small letters make no difference, so the next call is the same code
  // again and is refused, with another number than an unknown one.
  EXPECT_EQ(redeem(" lantern "), 0);
  const int again = redeem("LANTERN");
  EXPECT_GT(again, 0);
  EXPECT_NE(again, unknown);
  EXPECT_EQ(letters(), before + 1);
}

}  // namespace
}  // namespace Game
