#include "arena/draft/draft_card.h"
#include "arena/draft/ui_peak_stage1_view.h"
#include "arena/peak_controller.h"
#include "engine/ui/button.h"
#include "foundation/message_center.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"
#include "tests/app/road.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/tiles/team_lineup_drag_action.h"

namespace Game {
namespace {

/// A tournament played by hand, while the line breaks and the program ends at the worst moments.
class DraftRoad : public Road {
 protected:
  DraftRoad() { servers.battle_times.pace = 0.05f; }

  void SignIn() {
    Start();
    visitor->WaitFor("BtnStart");
    if (Visitor::Find("UserNameField")) visitor->Type("UserNameField", "Maren");
    visitor->Tap("BtnStart");
    ASSERT_TRUE(visitor->WaitFor("PlayerInfoRoot"));
  }
  void Restart() {
    visitor.reset();
    client.reset();
    SignIn();
  }
  /// Until the server has told the draft anew.
  void BreakLine() {
    bool told = false;
    const auto handler = MessageCenter::AddMsgListener(
        Stage() == 1 ? PeakController::ProtRsp1473 : PeakController::ProtRsp1480,
        MessageHandler([&](engine::Args) { told = true; }));
    servers.loop.Do([&] { servers.game.CloseAll(); });
    EXPECT_TRUE(visitor->WaitUntil("the draft again", [&] { return told; }, 40));
    MessageCenter::RemoveMsgListener(Stage() == 1 ? PeakController::ProtRsp1473 : PeakController::ProtRsp1480,
                                     handler);
    visitor->Watch(0.5f);
  }
  template <class Work>
  void OnServer(Work work) {
    servers.loop.Do([&] {
      sandbox::Change::Make(servers, Singleton<PlayerModel>::Ref().AccountInfo.userId,
                            [&](sandbox::Change& change) { work(change); });
    });
  }

  int Stage() const { return peak().peakStageObj.peakStage ? peak().peakStageObj.peakStage->stage() : 0; }
  int Picked() const {
    if (!Stage()) return 0;
    const Protocol::Peak& mine = peak().peakStageObj.peakStage->left();
    return mine.roles_size() + mine.equips_size() + mine.items_size();
  }
  static PeakModel& peak() { return Singleton<PeakModel>::Ref(); }

  static bool MayTake() {
    const engine::Object* button = Visitor::Find("BtnOk");
    return button && button->Get<engine::Button>()->interactable;
  }
  static void TapFreeCard() {
    for (DraftCard* card : LayerManager::GetInstance().GetRootCanvas()->GetAllBelow<DraftCard>())
      if (card->Object().Active() && card->GetState() == DraftCard::State::Free) return card->OnClickCard();
  }

  /// The next card that he may take, with his finger on it.
  bool Mark() {
    if (!visitor->WaitUntil(
            "his turn", [&] { return Stage() != 1 || (peak().IsTurnMy() && Visitor::Find("BtnOk")); }, 60) ||
        Stage() != 1)
      return false;
    // While the cards are being dealt, taps count for nothing.
    return visitor->WaitUntil("a card", [] {
      TapFreeCard();
      return MayTake();
    });
  }
  void Take() {
    const int before = Picked();
    visitor->Tap("BtnOk");
    visitor->WaitUntil("the card", [&] { return Picked() > before || Stage() != 1; });
  }
};

TEST_F(DraftRoad, LeadsBackToEachStepAndCostsOneEntry) {
  SignIn();
  OnServer([](sandbox::Change& change) { change.Open("duelModeSwitch"); });
  visitor->Watch(1);
  visitor->Tap("ImgLobbyType");
  visitor->Tap("Bill_arena");
  visitor->Watch(0.5f);
  visitor->Tap("StartBtn");
  visitor->Tap("BtnFree");
  ASSERT_TRUE(visitor->WaitUntil("a draft", [&] { return Stage() == 1; }, 40));
  EXPECT_EQ(peak().State(), PeakModel::PrePeakState::Start) << "the free entry is used up now, not before";

  ASSERT_TRUE(Mark());
  visitor->Watch(0.3f);  // the server knows it
  BreakLine();
  ASSERT_TRUE(Visitor::Find("BtnOk")->Get<engine::Button>()->interactable) << "what he had marked still is";
  Take();
  EXPECT_EQ(Picked(), 1);
  Restart();
  ASSERT_TRUE(visitor->WaitFor("BtnOk"));
  EXPECT_GE(Picked(), 1);

  ASSERT_TRUE(Mark());
  LayerManager::GetInstance().GetRootCanvas()->GetBelow<UIPeakStage1View>()->OnClickOK();
  TapFreeCard();
  EXPECT_FALSE(MayTake()) << "one at a time";
  while (!visitor->Lost() && Mark()) Take();
  ASSERT_TRUE(
      visitor->WaitUntil("the lineup", [&] { return Stage() == 2 && Visitor::Find("TranDrag"); }, 40));
  visitor->Watch(0.5f);
  const auto mine = [&]() -> const Protocol::Peak& { return peak().peakStageObj.peakStage->left(); };
  const auto drag = [&](std::string_view kind, size_t from, size_t to) {
    std::vector<engine::Object*> places;
    for (auto* place : LayerManager::GetInstance().GetRootCanvas()->GetAllBelow<TeamLineupDragAction>())
      if (place->Object().Name() == kind) places.push_back(&place->Object());
    ASSERT_EQ(places.size(), 4u) << kind;
    visitor->Drag(Visitor::PlaceOf(*places[from]), Visitor::PlaceOf(*places[to]));
    visitor->Watch(0.5f);
  };
  const int moved = mine().roles(2).rolecfgid(), worn = mine().equips(3).equipid();
  drag("HeroBox", 2, 0);
  drag("EquipBox", 3, 1);
  BreakLine();
  EXPECT_EQ(mine().roles(0).rolecfgid(), moved);
  EXPECT_EQ(mine().equips(1).equipid(), worn);
  Restart();
  ASSERT_TRUE(visitor->WaitFor("TranDrag"));
  EXPECT_EQ(mine().roles(0).rolecfgid(), moved);
  EXPECT_EQ(mine().equips(1).equipid(), worn);
  visitor->Tap("BtnOk");
  EXPECT_TRUE(visitor->WaitUntil(
      "the battle", [] { return GameSceneManager::Instance().CurSceneType() == SceneType::PVPScene; }, 40));
}

}  // namespace
}  // namespace Game
