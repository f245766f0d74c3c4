// How the screens around a battle are shown for their pictures.

#include <string>

#include "battle/around/sample_battle.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/core/component.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/battles/new_arena_model.h"
#include "model/people/social_events.h"
#include "net/login_controller.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "publisher/sdk_manager.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/sample_words.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

void Fall(PVP::Role& hero) {
  // Health and status are both set by hand, because no fight runs here that would bring one into
  // line with the other.
  hero.CurHp = 0;
  hero.SetStatus(PVP::RoleStatus::Die);
}

/// The end of a practice battle.
void Result(bool won) {
  // The sample battle comes first, since the numbers below are written into it, and the layer is
  // shown last, when both results are in place.
  BeginSampleBattle();
  PvpSceneModel& battle = Battle();
  Protocol::GameResult result;
  (*result.mutable_excas())[720] = 85;
  result.set_killroles(won ? 4 : 2);
  result.set_wingold(won ? 200 : 40);
  result.set_firstwingold(won ? 60 : 0);
  result.set_battlebonusgold(won ? 40 : 0);
  // In the lost battle three of my four heroes lie fallen, the first, the second and the fourth.
  if (!won)
    for (const int fallen : {0, 1, 3}) Fall(*battle.GetMyTeam()->Roles[fallen]);
  battle.SetBattleGameResult(result, {});
  battle.SetBattleResult(won, false, PVP::BattleType::Training);
  Singleton<PvpSceneController>::Ref().ShowBattleResultLayer(PVP::BattleType::Training, won);
}

/// After a standard battle: my fourth point of this season, or one lost.
void Ranked(PVP::Screen screen, int before = 9) {
  BeginSampleBattle();
  PvpSceneModel& battle = Battle();
  battle.battleType = PVP::BattleType::Standard;
  battle.GetMyTeam()->isDifficultUp = true;
  google::protobuf::RepeatedPtrField<Protocol::BattleShowLog> lines;
  Protocol::GameResult result;
  // One row for each line of the log: damage, healing, damage blocked. The fifth row is for the
  // items of the side.
  const int work[][3] = {{22, 0, 64}, {112, 0, 0}, {6, 58, 10}, {47, 0, 12}, {18, 14, 0}};
  for (const PVP::TeamType side : PVP::kSides) {
    const PVP::TeamPtr team = battle.GetTeam(side);
    team->rank = 3;
    team->Items = {3001, 3002};
    team->isAI = side == PVP::TeamType::Other;
    Protocol::GrStar& stars = *result.add_star();
    // The message wants a number where the team keeps text, so the sample's TeamId has to be
    // numeric: std::stoi throws otherwise.
    stars.set_teamid(std::stoi(team->TeamId));
    for (size_t i = 0; i < 5; ++i) {
      Protocol::BattleShowLog& line = *lines.Add();
      line.set_teamid(team->TeamId);
      // The fifth line stays without a cellid, and by that the details screen knows the items from
      // a hero.
      if (i < 4) line.set_cellid(team->Roles[i]->CellId);
      if (i < 4) {
        // The four heroes had 30, 26, 22 and 18 stars and win 1, 2, 3 and 4. The side's total is
        // thus 96 + 10 = 106, with 10 as its change.
        const int had = 30 - 4 * static_cast<int>(i), won = static_cast<int>(i) + 1;
        (*stars.mutable_cardoriginalstars())[team->Roles[i]->Id] = had;
        (*stars.mutable_cardstars())[team->Roles[i]->Id] = won;
        stars.set_stars(stars.stars() + had + won);
        stars.set_tfstars(stars.tfstars() + won);
      }
      line.set_dam(work[i][0]);
      line.set_heal(work[i][1]);
      line.set_obs(work[i][2]);
    }
  }
  battle.ParseBattleShowLog(lines);
  for (const PVP::RolePtr& role : battle.GetAllRoles())
    if (role->Pos % 4 < (battle.IsMyTeam(role->TeamId) ? 2 : 4)) {
      // Of my side those with Pos % 4 of 0 or 1 fall, of the rival's side all. The rounds run from
      // 3 to 6 with the place. The entry added last is the one that ShowLastBlow takes for the end
      // of the battle.
      Fall(*role);
      battle.Falls.push_back(
          {.cellid = role->CellId, .round = 3 + role->Pos % 4, .skill = 10021, .blow = 34});
    }
  // The score after the battle is 11 in both cases, so `before` decides the outcome: the usual 9
  // makes a victory, 12 a defeat.
  battle.SetBattleResult(before < 11, false, battle.battleType);
  // My fourth hero has won 4 stars, and 2 of them are put down to the hard battle. ShowStars
  // splits such a change into 4 - 2 = 2 and a bonus of 2.
  battle.SetBattleGameResult(result, {{battle.GetMyTeam()->Roles[3]->Id, 2}});  // a hard one
  Protocol::Ranking season;
  season.set_rank(3);
  season.set_score(11);
  season.set_maxscore(11);
  NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  arena.ParseStandard(season);
  // The new season and the old score have to be in the model before the screen is shown, so Show
  // stays the last step.
  arena.SaveLastStandardScore(before);
  arena.SaveLables({0, 3});
  PVP::Stage::Screens().Show(screen, {{PVP::ScreenStage::kBattleType.key, battle.battleType}});
}

const ShotOf kRank("UI_Battle_Result_Rank_Prefab", [] { Ranked(PVP::Screen::ResultRank); }, 3);
const ShotOf kRankLost("result.rank.lost", [] { Ranked(PVP::Screen::ResultRank, 12); }, 3);
const ShotOf kDetails("UI_Battle_ResultInfoLayer_Prefab", [] { Ranked(PVP::Screen::ResultInfo); }, 3);
const ShotOf kDetailsLost("result.details.lost", [] { Ranked(PVP::Screen::ResultInfo, 12); }, 3);
// The two messages follow after Ranked has called for the screen, whose handlers compare the
// sender with RivalId(). That is why the id is taken from the rival's TeamId: with another one the
// screen would ignore both.
const ShotOf kApplauded(
    "result.applause",
    [] {
      Ranked(PVP::Screen::ResultInfo);
      SocialModel::Social rival;
      rival.UserID = std::stoi(Battle().GetOtherTeam()->TeamId);
      MessageCenter::DispatchMessage(kFollowed, rival.UserID);
      MessageCenter::DispatchMessage(kApplause, rival);
    },
    3);
// Ranks and signatures are written into both teams before the loading layer is created, so that it
// finds them there.
const ShotOf kPoster("UI_Common_VsLayer_Prefab", [] {
  BeginSampleBattle();
  PvpSceneModel& battle = Battle();
  battle.battleType = PVP::BattleType::Standard;
  battle.GetMyTeam()->rank = battle.GetOtherTeam()->rank = 3;
  battle.GetMyTeam()->signature = SampleWords("十连胜，不信问我的英雄", "Ten wins in a row, ask my heroes");
  battle.GetOtherTeam()->signature = SampleWords("请别看我的牌", "Please don't look at my cards");
  GameSceneManager::Instance().CreateLoadingLayer(SceneType::VsScene);
});
const ShotOf kReturn("Ux_ReconnectBattle_Dialog_Prefab", [] {
  UITools::ShowReConnectBattleDialog(SampleWords("好戏继续", "The Show Goes On"),
                                     SampleWords("正在回到你的座位", "Back to your seat"), {}, {});
});
/// Signs in at the servers of --loginPort, and looks on at somebody's battle: at two rivals', as long as
/// nobody else plays.
class Onlooker : public engine::Component {
 public:
  // The Uuid is set before the login starts, since the login is to run under that name. The
  // callback for the socket's state does nothing: the way goes on in OnSignedIn.
  void Start() override {
    Singleton<SDKData>::Ref().Uuid = "Onlooker";
    Singleton<LoginController>::Ref().StartLogin(this, 1, [](ClientSocket::EStatus) {});
  }

 private:
  void OnSignedIn(bool) { Singleton<PvpSceneController>::Ref().Req1130(0, 1); }

  // Binds OnSignedIn to the login's answer, so the request to look on is not sent before that
  // answer has come.
  DESCRIBE(Onlooker, engine::Component, EVENTS(OnSignedIn, LoginController::ProtRsp1002))
};
DESCRIBED(Onlooker)
const ShotOf kLookingOn("watch.rivals", [] {
  // The answer to the login comes long after this function has returned, so the component needs an
  // object of its own that persists until then.
  engine::Object& onlooker = engine::Object::Create("Onlooker");
  onlooker.Persist();
  onlooker.Add<Onlooker>();
});
const ShotOf kVictory("UI_Battle_ResultLayer_Prefab", [] { Result(true); }, 4);
const ShotOf kDefeat("battle.defeat", [] { Result(false); }, 4);

}  // namespace

}  // namespace Game
