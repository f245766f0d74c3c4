#include "net/login_data.h"

#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {
namespace {

struct Row {
  std::string_view name;
  AtLogin::Step step = nullptr;
};

// Features enter their steps while the program's static objects are made: these rows need none of that.
constinit Row g_steps[] = {
    {"AwardController.OnClear"},
    {"NoticeModel.Clear"},
    {"CardModel.Clear"},
    {"NewArenaModel.Clear"},
    {"PlayerNameModel.Clear"},
    {"ActivityModel.Clear"},
    {"RedPointModel.Clear"},

    {"PlayerModel.InitCheeseData"},
    {"PlayerModel.ParsePlayerInfo"},  // actinfo, baseinfo
    {"PlayerModel.AddCoolDown"},      // cools
    {"CardModel.InitCardInfos"},      // cards
    {"TalentModel.Init"},
    {"CardModel.InitHeroCards"},   // roles
    {"CardModel.InitEquipCards"},  // equips
    {"ItemModel.InitItems"},       // bagitems
    {"FlashCardModel.Init"},       // bagitems
    {"AchieveTaskModel.Init"},     // bagitems
    {"CardModel.InitUnActiveCardItem"},
    {"TeamLineupModel.InitTeamLineup"},       // lineups
    {"NewArenaModel.ParseStandard"},          // standard
    {"NewArenaModel.ParseRanking"},           // ranking
    {"NewArenaModel.ParseNewArena"},          // newArena
    {"ActiveTaskModel.ParseActive"},          // active
    {"PeakModel.NewPeak"},                    // newPeak
    {"MailModel.Add"},                        // mails
    {"FriendModel.InitAddFriend"},            // friends, recentOpponents, applyFriends
    {"TutorialModel.InitTutorial"},           // tutorials
    {"MomentModel.CardExchangeData.Parse"},   // swaps
    {"MomentModel.FightingADuelData.Parse"},  // duels
    {"ShopModel.ParseDrawCardTimes"},         // newShop.drawCardTimes
    {"ShopModel.Init"},                       // newShop.drawCards
    {"AchieveTaskModel.ParseBaseCostMoney"},  // newShop.currencyNum
    {"NoticeModel.InitActivityUserData"},     // activitys
    {"AchieveTaskModel.ParseAchieve"},        // tasks
    {"AchieveTaskController.InitAchievementTask"},
};
constinit Row g_marquees = {"MarqueeModel.Parse"};

/// A model that stumbles over its part leaves the others theirs.
void Run(const Row& row, const Protocol::response1002& reply) {
  if (row.step) engine::Guard(row.name, [&] { row.step(reply); });
}

}  // namespace

AtLogin::AtLogin(std::string_view name, Step step) {
  if (name == g_marquees.name) {
    g_marquees.step = step;
    return;
  }
  for (Row& row : g_steps) {
    if (row.name != name) continue;
    row.step = step;
    return;
  }
  engine::LogError("{} has no place in the order of the login", name);
}

void FillModels(const Protocol::response1002& reply) {
  if (reply.has_pyr())
    for (const Row& row : g_steps) Run(row, reply);
  Run(g_marquees, reply);
}

}  // namespace Game
