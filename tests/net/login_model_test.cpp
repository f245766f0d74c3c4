/*
 * Checks the JSON texts exchanged with the user centre: how requests are written, and how the
 * server list, the login reply and the gift code result are read. Most calls go to a LoginModel of
 * the test's own, but reading also changes shared state, namely the log switch in Constant and the
 * server address in LoginController. Unreadable replies to the login and the server list end in a
 * std::runtime_error.
 */
#include "net/login_model.h"

#include <gtest/gtest.h>

#include "engine/services/settings.h"
#include "foundation/app_info.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "net/login_controller.h"
#include "publisher/sdk_manager.h"

namespace Game {
namespace {

class UserCentreTexts : public testing::Test {
 protected:
  UserCentreTexts() { engine::Settings::Open(""); }
  // Reading a server list can switch the log off for the whole program, so it is switched on again
  // for later tests.
  ~UserCentreTexts() override { Constant::IsLog = true; }
  LoginModel model;
};

TEST_F(UserCentreTexts, RequestsHoldTheirMembersInOrder) {
  const std::string client = R"({"gameid":0,"version":"2.1_30014","channel":"ch_2000","phoneUuid":")";
  EXPECT_TRUE(model.CreateGetSrvListReq().starts_with(client));
  // The quote has to come out escaped, or the request would no longer be valid JSON.
  Singleton<SDKData>::Ref().Uuid = "a\"b";
  // Fixed values, so that the end of the text does not depend on the device.
  model.deviceModel = model.deviceName = model.deviceSysName = "d";
  const std::string login = model.CreateLoginWebReq(3);
  EXPECT_TRUE(login.starts_with(client));
  EXPECT_TRUE(login.ends_with(
      R"("svrId":3,"uuid":"a\"b","deviceModel":"d","deviceName":"d","deviceSysName":"d","serverResVersion":"",)"
      R"("resVersion":"","cfgResVersion":"","token":"","extra":""})"))
      << login;
  model.userId = 5;
  EXPECT_EQ(model.CreateCdKeyRequest("K"), R"({"userId":5,"cdKeyCode":"K"})");
}

TEST_F(UserCentreTexts, TheServerListIsRead) {
  model.ParseServerList(R"({"svrlist":[{"serverId":2,"name":"East","status":1},{"serverId":3,"status":0}],
                            "iswhitelist":1,"hideweb":0,"isLog":0,"obbUrl":"u"})");
  EXPECT_EQ(model.FindServerInfo("East")->serverId, 2);
  // A server without a name is still listed, with an empty one; an unknown number finds nothing.
  EXPECT_EQ(model.FindServer(3)->name, "");
  EXPECT_FALSE(model.FindServer(4));
  EXPECT_TRUE(model.IsWhitelist());
  EXPECT_FALSE(Constant::IsLog);
  // Has neither isLog nor obbUrl, and both keep what the first reply set.
  model.ParseServerList(R"({"svrlist":[],"iswhitelist":0,"hideweb":0})");
  EXPECT_FALSE(Constant::IsLog);  // as it was
  EXPECT_EQ(model.obbUrl, "u");
}

TEST_F(UserCentreTexts, ALoginKeepsWhatItDoesNotMention) {
  model.ParseLoginWeb(R"({"code":1,"ip":"10.0.0.2","port":7,"resVersion":"5","payNotifyUrl":"pay"})");
  model.ParseLoginWeb(R"({"code":20})");
  EXPECT_EQ(model.code, 20);
  // resVersion is the exception: a reply without it empties it, while the pay address and the
  // server's IP stay.
  EXPECT_EQ(model.resVersion, "");
  EXPECT_EQ(model.payNotifyUrl, "pay");
  EXPECT_EQ(Singleton<LoginController>::Ref().GetServerIP(), "10.0.0.2");
}

TEST_F(UserCentreTexts, ComplaintsNeverQuoteTheReply) {
  // They fail in different ways: no JSON, a wrong type, a port out of range, a list in place of an
  // object, a string without its end, and nothing at all. The message may say what is wrong, but
  // must not carry the reply's content, such as a token.
  for (const char* reply :
       {"<html>secret</html>", R"({"code":"secret"})", R"({"port":1e300,"loginToken":"secret"})",
        R"(["secret"])", R"({"ip":{"secret":1}})", R"({"loginToken":"secret)", ""}) {
    try {
      model.ParseLoginWeb(reply);
      ADD_FAILURE() << reply;
    } catch (const std::runtime_error& error) {
      EXPECT_EQ(std::string(error.what()).find("secret"), std::string::npos) << error.what();
    }
    EXPECT_THROW(model.ParseServerList(reply), std::runtime_error) << reply;
  }
}

TEST_F(UserCentreTexts, GiftCodesAreAnsweredByNumber) {
  EXPECT_EQ(model.ParseCdKeyResult(R"({"code":0})"), 0);
  // Text that is no JSON counts as the result -1, but JSON without a code throws.
  EXPECT_EQ(model.ParseCdKeyResult("<html>"), -1);
  EXPECT_THROW(model.ParseCdKeyResult("{}"), std::runtime_error);
}

}  // namespace
}  // namespace Game
