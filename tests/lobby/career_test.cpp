#include "config/task_tables.h"
#include "engine/ui/text.h"
#include "model/offers/achieve_task_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"
#include "tasks/achieve_task_controller.h"
#include "tasks/career/ui_lobby_achieve.h"
#include "tests/login/login_flow.h"

namespace Game {
namespace {

using State = AchieveTaskModel::AchieveAwardState;

/// A player whose first chapter is nearly through.
class Career : public LoginFlow {
 protected:
  Career() {
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
  }
  int Ready() const {
    int ready = 0;
    const auto chapter = model.GetAchievementTaskByChapter(model.curMaxChapter);
    for (const Protocol::Task& task : chapter->tasks())
      ready += AchieveTaskModel::StateOf(task) == State::Available;
    return ready;
  }

  AchieveTaskModel& model = Singleton<AchieveTaskModel>::Ref();
};

TEST_F(Career, AChapterIsClaimedTaskByTaskAndTheNextOneOpens) {
  EXPECT_EQ(model.curMaxChapter, 1);
  Change([](sandbox::Change& change) {
    change.player.mutable_newarena()->set_winbattlecount(1);
    change.player.mutable_baseinfo()->set_logindays(3);
    for (auto& role : *change.player.mutable_roles()) role.set_rolelv(8);
  });
  ASSERT_TRUE(Until([&] { return Ready() == 3; }));
  EXPECT_TRUE(AchieveTaskController::GetAvailableReward());
  AchieveTaskController::OpenAchieveLayer();
  Step(5);
  auto& screen = *LayerManager::GetLayer<UILobbyAchieve>(LayerType::UI_Lobby_Career_Prefab);
  const std::vector<UILobbyAchieveItem*> rows = screen.Object().GetAllBelow<UILobbyAchieveItem>();
  rows.at(0)->OnClickTaskAward();
  rows.at(0)->OnClickTaskAward();  // twice
  const std::string done = LanguageMgr::LanguageUI("UI_AchieveTaskFinishTips");
  for (const UILobbyAchieveItem* row : rows)
    EXPECT_NE(row->Object().FindBelow("TextPrpgress")->Get<engine::Text>()->text.find(done), done.npos);
  ASSERT_TRUE(Until([&] { return Ready() == 2; })) << "the others still wait";
  rows.at(1)->OnClickTaskAward();
  rows.at(2)->OnClickTaskAward();
  ASSERT_TRUE(Until([&] { return Ready() == 1; })) << "the final one is left";
  screen.Object().GetBelow<UILobbyAchieveFinalItem>()->OnClickTaskAward();
  ASSERT_TRUE(Until([&] { return model.curMaxChapter == 2; }));
  EXPECT_TRUE(Singleton<AchieveTaskController>::Ref().PreChapter());
  EXPECT_EQ(model.curChapter, 1);
  EXPECT_TRUE(AchieveTaskController::NextChapter());
  EXPECT_FALSE(AchieveTaskController::NextChapter());
  EXPECT_TRUE(Singleton<AchieveTaskController>::Ref().PreChapter());
  AchieveTaskController::OpenAchieveLayer();
  EXPECT_EQ(model.curChapter, 2) << "the lobby tells of this one";

  told.clear();
  Singleton<PBNetMgr>::Ref().DisConnect();
  model.Clear();
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  EXPECT_EQ(model.curChapter, 2);
  EXPECT_TRUE(Singleton<AchieveTaskController>::Ref().PreChapter()) << "it is asked for";
  ASSERT_TRUE(Until([&] { return model.curChapter == 1; }));
  EXPECT_EQ(model.curMaxChapter, 2);
  for (const Protocol::Task& task : model.GetAchievementTaskByChapter(1)->tasks())
    EXPECT_EQ(AchieveTaskModel::StateOf(task), State::Received) << task.id();

  servers.loop.Do([&] { servers.game.CloseAll(); });  // he goes on where he was
  ASSERT_TRUE(UntilTold("back "));
  EXPECT_EQ(model.curChapter, 1);
  EXPECT_TRUE(AchieveTaskController::NextChapter());
}

}  // namespace
}  // namespace Game
