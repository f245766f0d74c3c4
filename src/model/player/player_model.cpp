/*
 * Holds what is known of the signed-in player and answers questions about it. Login hooks
 * registered at static initialisation hand the login reply to the singleton, which replaces
 * account, basics and counters; later answers change single parts of them. Limits on renames and
 * card exchanges are read from one list of counters searched by key. Stamina is a copy of what
 * ItemModel holds, so it has to be refreshed after the bag changes.
 */
#include "model/player/player_model.h"

#include <algorithm>
#include <array>

#include "config/load_config_mgr.h"
#include "config/settings_tables.h"
#include "engine/services/crash_report.h"
#include "foundation/after_event.h"
#include "foundation/constant.h"
#include "foundation/message_center.h"
#include "foundation/running_battle.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "model/cards/collecting_model.h"
#include "model/player/item_model.h"
#include "model/player/player_events.h"
#include "net/ask.h"
#include "net/connection_events.h"
#include "net/login_data.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

namespace {

// The place in this array is the rarity minus one, and the lookups in both directions rely on it,
// so reordering the keys would mix up the limits.
constexpr std::array<std::string_view, 3> kExchangesByRarity = {
    "friendCopperCardExchangeCount", "friendSilverCardExchangeCount", "friendGoldCardExchangeCount"};

}  // namespace

static const AtStart<PlayerModel> kStartPlayerModel("PlayerModel");
// The flag exists for its initialiser, which registers the answer once at start-up. The inner
// function reads the model when it is called, so it tells the player of that moment, with id 0
// before the first login.
static const bool kTells = [] {
  WhoPlays::AnsweredBy([] {
    const PlayerModel& player = Singleton<PlayerModel>::Ref();
    return WhoPlays{player.AccountInfo.userId, player.AccountInfo.nickname, player.BaseInfo.playerLv,
                    player.BaseInfo.vipLevel};
  });
  return true;
}();
// This zeroes the stamina time that ParsePlayerInfo fills from the same reply, so it has to run
// before that hook; run after it, the server's time would be lost.
static const AtLogin kCheese("PlayerModel.InitCheeseData", [](const Protocol::response1002&) {
  Singleton<PlayerModel>::Ref().InitCheeseData();
});
// The crash report is signed after parsing, because the user id comes from this reply.
static const AtLogin kPlayerInfo("PlayerModel.ParsePlayerInfo", [](const Protocol::response1002& reply) {
  PlayerModel& player = Singleton<PlayerModel>::Ref();
  player.ParsePlayerInfo(reply);
  engine::SignCrashReport(std::to_string(player.AccountInfo.userId));
});
static const AtLogin kCools("PlayerModel.AddCoolDown", [](const Protocol::response1002& reply) {
  Singleton<PlayerModel>::Ref().AddCoolDown(reply);
});

// Sent without values, which tells listeners that anything may have changed, since no single item
// explains what differs after a reconnection.
static const AfterEvent kAnew(kReconnected, [] { MessageCenter::DispatchMessage(kHoldingsChanged); });

std::string_view PlayerModel::GetFunctionName(FunctionType type) {
  // In the order of FunctionType, whose values are the indices. A new function needs its name at
  // the same place here.
  static constexpr std::array<std::string_view, 7> kNames = {"exchangeCodeSwitch",
                                                             "guideSwitch",
                                                             "duelModeSwitch",
                                                             "peakModSwitch",
                                                             "taskSwitch",
                                                             "signInAwardSwitch",
                                                             "crystalExtractPurchaseSwitch"};
  const auto index = static_cast<size_t>(type);
  // A negative type turns into a huge index in the cast, so this one comparison catches both ends.
  return index < kNames.size() ? kNames[index] : std::string_view();
}

PlayerModel::FunctionState PlayerModel::GetFunctionState(FunctionType type) const {
  const auto found = functionSweitchMap.find(GetFunctionName(type));
  // A function the server has not named counts as closed. Numbers outside the enum are pulled to
  // its ends: 5 becomes Used, -1 becomes Close.
  return found == functionSweitchMap.end() ? FunctionState::Close
                                           : static_cast<FunctionState>(std::clamp(found->second, 0, 2));
}

int PlayerModel::GetFunctionParameter(FunctionType type) {
  const auto* row = Cfg_FunctionSwitch_JsonReader::GetConfig(GetFunctionName(type));
  return row ? row->parameter : 0;
}

void PlayerModel::ParsePlayerInfo(const Protocol::response1002& reply) {
  const Protocol::Account& account = reply.pyr().actinfo();
  const Protocol::Base& base = reply.pyr().baseinfo();
  // Filled by position, in the order the fields of Account are declared. Two neighbours of the
  // same type, such as the two uuids, could be swapped without an error from the compiler.
  AccountInfo = {account.uuid(),     account.deviceuuid(), account.userid(),
                 account.nickname(), account.subexpires(), account.comebackawardtime()};
  // Replaces the whole struct, so fields not listed fall back to their defaults. The assignments
  // below must therefore follow it, and a new field of Base needs one too.
  BaseInfo = {base.viplevel(), base.playerlv(), base.battlecount(), base.newhandchangename()};
  BaseInfo.isQuestionnaire = base.questionnaire() == 1;
  BaseInfo.sign = base.signature();
  BaseInfo.favouriteCardId = base.favouritecardid();
  BaseInfo.logCount = base.beatpoints();
  // The limit comes from the configuration while the count comes from the reply. Until both are
  // set here they are 0, and IsLogLimited holds.
  BaseInfo.maxLog = LoadConfigMgr::GetGlobalInt("maxNumOfNewPlayerLog");
  CollectingModel::ParseAvatar(base.avatar(), BaseInfo.avatarID, BaseInfo.avatarFrameID);
  CheeseData.cheeseUpdateTime = base.cheeseupdatetime();
  Singleton<CollectingModel>::Ref().Hear(
      std::vector<int>(base.mycollects().begin(), base.mycollects().end()));
}

// The new name and the rename counter change together, so GetReNameState already reflects this
// rename afterwards.
void PlayerModel::ParsePlayerInfoReNameData(std::string nickName, const Protocol::CoolDown& cd) {
  AccountInfo.nickname = std::move(nickName);
  UpdateCoolDown(cd);
}

// ---------------------------------------------------------------- what has a limit

void PlayerModel::AddCoolDown(const Protocol::response1002& reply) {
  // The login reply brings the full list, so counters of an earlier login must not survive it.
  _Cools.clear();
  for (const Protocol::CoolDown& entry : reply.pyr().cools()) _Cools.push_back({entry.what(), entry.count()});
}

const PlayerModel::CoolDown& PlayerModel::UpdateCoolDown(const Protocol::CoolDown& cd) {
  auto known = std::ranges::find(_Cools, cd.what(), &CoolDown::what);
  // A key not seen before is appended, and the iterator is taken from insert because growing the
  // vector invalidates the old one. For the same reason the returned reference holds only until
  // the list next changes.
  if (known == _Cools.end()) known = _Cools.insert(known, {cd.what(), 0});
  known->count = cd.count();
  return *known;
}

// The pointer leads into the list itself, so it should not be kept across UpdateCoolDown or a
// login.
const PlayerModel::CoolDown* PlayerModel::GetCoolDownByKey(std::string_view key) const {
  const auto known = std::ranges::find(_Cools, key, &CoolDown::what);
  return key.empty() || known == _Cools.end() ? nullptr : &*known;
}

PlayerModel::RenameState PlayerModel::GetReNameState() const {
  const CoolDown* renames = GetReNameCoolDown();
  // A missing counter and -1 both mean that the free rename is still there. 0 leaves the paid one,
  // and any other count, such as 1, means no more.
  if (!renames || renames->count == -1) return RenameState::ReName_First;
  return renames->count == 0 ? RenameState::ReName_ChangeOne : RenameState::ReName_ChangeMore;
}

int PlayerModel::GetCardExchangeCount() const {
  const CoolDown* exchanges = GetCoolDownByKey("Card_Swap_Limit");
  return exchanges ? exchanges->count : 0;
}

int PlayerModel::GetCardExchangeCount(int rarity) const {
  // Checked before indexing: rarity 1 reads place 0 and rarity 3 place 2, while 0 would reach
  // before the array.
  if (rarity < 1 || rarity > static_cast<int>(kExchangesByRarity.size())) return 0;
  const CoolDown* exchanges = GetCoolDownByKey(kExchangesByRarity[rarity - 1]);
  return exchanges ? exchanges->count : 0;
}

// The reverse of the lookup above: the silver key stands at place 1 and gives rarity 2.
int PlayerModel::GetRarityByCardExchangeKey(std::string_view key) {
  const auto known = std::ranges::find(kExchangesByRarity, key);
  return known == kExchangesByRarity.end() ? 0 : static_cast<int>(known - kExchangesByRarity.begin()) + 1;
}

// ---------------------------------------------------------------- stamina

void PlayerModel::InitCheeseData() {
  CheeseData.cheeseNum = 0;
  CheeseData.cheeseUpdateTime = 0;
  // An interval of 0 marks limits that were not read yet. Amount and time are reset before this
  // return, so they start afresh at each login.
  if (CheeseData.cheeseIncreaseInterval != 0) return;  // the limits of the first login stay
  CheeseData.cheeseMaxNum = LoadConfigMgr::GetGlobalInt("cheeseMaxNum");
  CheeseData.cheeseIncreaseInterval = LoadConfigMgr::GetGlobalInt("cheeseIncreaseInterval");
}

void PlayerModel::ParseCheese(const Protocol::CheeseAward& cheese) {
  // The award has to reach the bag first, because RefreshCheese copies the amount from there and
  // would otherwise show the old one.
  Singleton<ItemModel>::Ref().ParseAward(cheese.award());
  CheeseData.cheeseUpdateTime = cheese.cheeseupdatetime();
  RefreshCheese();
}

void PlayerModel::RefreshCheese() {
  if (const ItemModel::Item* held = Singleton<ItemModel>::Ref().GetItem(Constant::CheeseItemId))
    CheeseData.cheeseNum = held->num;
}

// ---------------------------------------------------------------- battles

bool PlayerModel::IsMyTeam(std::string_view teamId) {
  return RunningBattle::Get().IsMyTeam(teamId);
}

// Compares the user id in decimal as a team id, so 10001 is looked up as "10001".
bool PlayerModel::IsMyTeam(int userId) {
  return IsMyTeam(std::to_string(userId));
}

void PlayerModel::Base::LogStep(int stepId) {
  // The count is raised here as soon as a step is sent, without waiting for an answer. With a
  // limit of 3 and a count of 2, one more step goes out and the next is dropped.
  if (IsLogLimited()) return;
  Protocol::request1618 request;
  request.set_stepid(stepId);
  Ask(request);
  ++logCount;
}

}  // namespace Game
