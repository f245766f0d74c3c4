/*
 * Holds the state of the battle that runs: the sides with their heroes, mana and looks, whose turn
 * it is, who watches, and at the end the result. Init builds it from the server's record, side by
 * side, and ClearAllBattle empties it. Heroes are kept by side in teamList, by cell id in
 * roleDict_ and in one list in roles_, and the three share the same objects. What counts as "my"
 * side follows from Me(), which gives the watched player for a spectator, so the queries answer
 * from his point of view.
 */
#include "battle/core/pvp_scene_model.h"

#include <algorithm>
#include <array>
#include <random>

#include "battle/core/battle_events.h"
#include "battle/core/battle_status_model.h"
#include "battle/core/once.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/stage.h"
#include "config/collectable_tables.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/audio_mgr.h"
#include "foundation/battle_end.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "model/cards/collecting_model.h"
#include "model/cards/collection_cards.h"
#include "model/cards/flash_card_model.h"
#include "model/offers/active_task_model.h"
#include "model/people/social_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

using PVP::Role;
using PVP::RoleStatus;
using PVP::Team;

namespace {

// The lobby shows what the last battle has brought: not to the next account.
const AtLogout kForgetPvpSceneModel("PvpSceneModel", [] { Battle().battleResult.GameResult.reset(); });
// These three are run by Init, which leaves them out when the player comes back to the battle he
// was in. Emojis, thanks and the fallen thus outlast a lost connection.
const AtNewBattle kNoEmojis([] { Singleton<CollectingModel>::Ref().ClearBattleEmojis(); });
const AtNewBattle kNobodyPraised([] { Singleton<SocialModel>::Ref().thanks = {}; });
const AtNewBattle kNobodyFell([] { Battle().Falls.clear(); });
// Run by ClearAllBattle. Without it a looping sound would go on after its battle.
const AtBattleEnd kSilence("AudioMgr", [] {
  AudioMgr::StopAllLoopEffect();
  AudioMgr::StopEffect();
});

/// The text before the last slash of either kind.
std::string GetFileDirectory(const std::string& fullPath) {
  // "hero/lin/a.prefab" gives "hero/lin". Without a slash find_last_of returns npos and the text
  // comes back whole; an empty path stays empty.
  return fullPath.substr(0, fullPath.find_last_of("\\/"));
}

// Replaces the list and does not add to it, so reading a record again does not double the states.
void ReadStates(const google::protobuf::RepeatedPtrField<Protocol::BState>& states, PVP::States& buffs) {
  buffs.clear();
  for (const Protocol::BState& state : states) buffs.push_back(PvpBuffController::ParseState(state));
}

/// None for a hero that no table has: the battle goes on without him.
PVP::RolePtr ParseCellData(const Protocol::BCell& cell) {
  // Asked before the hero is built, because his name, model and card front all come from this
  // record.
  const Cfg_Hero_JsonData* hero = Cfg_Hero_JsonReader::GetConfig(cell.heroid());
  if (!hero) {
    engine::LogWarning("Hero {} is left out: no table has the id {}", cell.cellid(), cell.heroid());
    return nullptr;
  }
  auto role = std::make_shared<Role>();
  role->Id = cell.heroid();
  role->CellId = cell.cellid();
  role->UID = cell.roleuid();
  role->Lv = cell.lv();
  role->SkinID = cell.skin();
  role->BaseHp = cell.hpmax();
  role->CurHp = cell.hpnow();
  role->Anger = cell.anger();
  role->MaxAnger = cell.angermax();
  // Both members point at the table's own record, which is shared by all heroes of this id and
  // must not be changed for one of them.
  role->HeroData = role->Cfg = hero;
  role->CharacterPath = hero->GetModel(cell.skin());
  role->BaseAtk = cell.atk();
  role->Name = hero->hero_name();
  role->FlashCard = cell.flashcard();
  role->TalentID = cell.talentid();
  role->FlashCardPath =
      FlashCardModel::CardFront(hero->heroType, FlashCardModel::GetTypeByItemID(role->FlashCard), false);
  for (const Protocol::Equip& equip : cell.equips())
    role->Equips.push_back(std::make_shared<EquipCard>(equip.equipid(), equip.equiplv(), equip.flashcard()));
  // A battle that is rejoined may list heroes who have already fallen. With 0 health a hero begins
  // as Die, with 1 as Alive.
  role->SetStatus(cell.hpnow() < 1 ? RoleStatus::Die : RoleStatus::Alive);
  return role;
}

/// The one look that all ten cards of a side wear: four heroes, their equipment and two items. Else 0.
int SameLook(const Team& team) {
  std::vector<int> looks;
  for (const PVP::RolePtr& role : team.Roles) {
    // Heroes hold the id of a card item, which is turned into its look here. The looks of the two
    // items in FlashCards have been turned already by ReadLooks.
    looks.push_back(FlashCardModel::GetTypeByItemID(role->FlashCard));
    for (const auto& equip : role->Equips) looks.push_back(equip->flashCardType());
  }
  looks.insert(looks.end(), team.FlashCards.begin(), team.FlashCards.end());
  // The size is tested first, so begin() + 1 and front() are not reached with an empty list. Ten
  // times 3 gives 3, nine times 3 and one 0 gives 0. Ten plain cards give 0 as well, so 0 means
  // "no common look" in either case.
  const bool all = looks.size() >= 10 && std::equal(looks.begin() + 1, looks.end(), looks.begin());
  return all ? looks.front() : 0;
}

/// What the side's cards and fallen heroes look like.
void ReadLooks(const Protocol::BTeam& record, Team& team, bool mine) {
  // Two plain cards stand for the items when the record lists none. A side with eight cards of
  // look 3 then has no common look, because these two count as 0.
  team.FlashCards.assign(2, 0);
  if (!record.bagitems().empty()) {
    team.FlashCards.clear();
    for (const Protocol::BagItem& item : record.bagitems())
      team.FlashCards.push_back(FlashCardModel::GetTypeByItemID(item.flashcard()));
  }
  // Needs FlashCards from above and the side's heroes with their equipment, so ReadLooks can run
  // only after the cells have been read.
  team.SameFlashCardTypeIndex = SameLook(team);
  int cardBack = 0;
  int monument = 0;
  const std::vector<int> collects(record.mycollects().begin(), record.mycollects().end());
  // Writes the chosen ids into cardBack and monument, which start at 0 for a side that has chosen
  // none.
  Singleton<CollectingModel>::Ref().Parse(collects, cardBack, monument, mine);
  const auto* back = Cfg_CardBack_JsonReader::GetConfig(cardBack);
  // An id without a record gives empty paths. Those who load them must expect that, as StartFight
  // does for the monument.
  team.cardBackPath = back ? back->cardBack : "";
  team.cardLibraryPath = back ? back->cardLibrary : "";
  const auto* stone = Cfg_Monument_JsonReader::GetConfig(monument);
  team.tombstonePath = stone ? stone->prefab : "";
}

/// A side as it stands, still without its heroes and cards.
PVP::TeamPtr ReadTeam(const Protocol::BTeam& record) {
  const auto team = std::make_shared<Team>();
  team->TeamId = record.teamid();
  // There are two counts of mana. Mananow is the server's, and ClientMananow runs ahead of it when
  // the client takes off a cost by itself; at the beginning both are the same.
  team->Mananow = team->ClientMananow = record.mananow();
  team->Manamax = team->baseManaMax = team->ClientManamax = record.manamax();
  team->CardLibraryNum = team->CardNum = record.cardnum();
  team->Nickname = record.nickname();
  team->SetAvatar(record.avatar());
  team->matchScore = record.matchscore();
  team->playerLv = record.playerlv();
  team->signature = record.signature();
  team->isAI = record.isai();
  team->rank = record.rank();
  team->isDifficultUp = record.isdifficultup();
  team->Items.assign(record.items().begin(), record.items().end());
  team->ItemSkills.assign(record.inititems().begin(), record.inititems().end());
  team->difficultUpIds.assign(record.difficultupids().begin(), record.difficultupids().end());
  team->Nickname = team->LangNickName();
  ReadStates(record.states(), team->Buffs);
  // Comes after the buffs and the base value have been read, so that it finds them in place.
  team->UpdateManaMax();
  return team;
}

// Gives the super skills to their heroes. It looks owners up by cell id, so Init has to enter the
// side's cells before it calls this.
void ReadSuperSkills(const Protocol::BTeam& record, const PvpSceneModel& battle) {
  for (const Protocol::BCard& big : record.bigskills()) {
    const PVP::CardPtr card = PvpCardModel::ParseCardData(big, PVP::TeamType::My);
    const PVP::RolePtr owner = card ? battle.GetRole(card->OwnerCellId) : nullptr;
    // A card that cannot be read, or whose hero was left out because no table has him, is passed
    // over, and the other skills are still read.
    if (!owner) continue;
    owner->SuperSkillData = std::make_shared<PVP::SuperSkill>();
    owner->SuperSkillData->Owner = owner;
    owner->SuperSkillData->SuperSkillId = card->Id;
    owner->SuperSkillData->SuperSkillCfgId = card->SkillId;
    owner->SuperSkillData->SuperSkillCardType = card->Type;
    owner->SuperSkillData->CardData = card;
  }
}

// A whole number, cut and not rounded: 10 and 13 give 11. An empty side gives 0 and is not divided
// by.
int Average(const std::vector<PVP::RolePtr>& roles) {
  int sum = 0;
  for (const PVP::RolePtr& role : roles) sum += role->Atk();
  return roles.empty() ? 0 : sum / static_cast<int>(roles.size());
}

/// The middle of the points that are there.
template <class Points>
engine::Vec3 Middle(const Points& points) {
  // Points that are missing count neither in the sum nor in the number: 2, 4 and a missing one
  // give 3. If all are missing, the answer is the origin.
  engine::Vec3 sum{0};
  int count = 0;
  for (const std::optional<engine::Vec3>& point : points) {
    if (!point) continue;
    sum += *point;
    ++count;
  }
  return count ? sum / static_cast<float>(count) : sum;
}

// Keeps one entry for each hero, also for one who has no position on the stage; Middle leaves
// those out.
std::vector<std::optional<engine::Vec3>> Positions(const std::vector<PVP::RolePtr>& roles) {
  std::vector<std::optional<engine::Vec3>> points;
  for (const PVP::RolePtr& role : roles) points.push_back(PVP::Stage::Heroes().PositionOf(role));
  return points;
}

}  // namespace

PvpSceneModel::PvpSceneModel() = default;
PvpSceneModel::~PvpSceneModel() = default;

// --- beginning and end

void PvpSceneModel::Init(const Protocol::response1111& rsp) {
  PVP::Once::NextBattle();
  IsBattleExist = true;
  ++ClientBattleUID;
  // Set before Me() and IsMyTeam are first asked below, since their answers depend on whether this
  // client is a spectator.
  IsWatch = IsWatchForResource = rsp.reconnect() == static_cast<int>(PVP::BattleReconnectType::Watch);
  ParseWatcherRequser({rsp.lookusers().begin(), rsp.lookusers().end()},
                      {rsp.lookusernames().begin(), rsp.lookusernames().end()});
  IsReconnect = rsp.reconnect() == static_cast<int>(PVP::BattleReconnectType::Reconnect);
  // Names the battle together with the player from whose side it is seen. Watching the same battle
  // from the other side, or with another account, therefore counts as a new one.
  const std::string seen = rsp.battleid() + " by " + std::to_string(Me());
  // Skipped only for a return: the record must be a reconnect or a watch, have an id and match the
  // last one seen. After a restart seen_ does not match, so even a reconnect runs the hooks.
  if (!(IsReconnect || IsWatch) || rsp.battleid().empty() || seen != seen_) AtNewBattle::Run();
  seen_ = seen;
  // GameResult is left as it is. It goes at logout, or when SetBattleGameResult puts a new one in
  // its place.
  battleResult.HasResult = battleResult.IsWin = false;
  battleStatus = PVP::BattleStatus::None;
  battleID = rsp.battleid();
  pveGameLevelID = rsp.levelid();
  battleType = static_cast<PVP::BattleType>(rsp.battletype());
  // Asks IsMyTeam, which compares ids, and not GetMyTeam as SetCurrentTeamID does: the sides of
  // this battle have not been read yet.
  isSelfTurn_ = IsMyTeam(rsp.teamid());
  teamList.clear();
  RoleResPathes.clear();
  roleDict_.clear();
  roles_.clear();

  PvpCardModel& cards = Cards();
  for (const Protocol::BTeam& record : rsp.teams()) {
    const bool mine = IsMyTeam(record.teamid());
    const TeamType side = mine ? TeamType::My : TeamType::Other;
    const PVP::TeamPtr team = ReadTeam(record);
    for (const Protocol::BCell& cell : record.cells()) {
      const RolePtr role = ParseCellData(cell);
      if (!role) continue;
      role->TeamId = team->TeamId;
      // Turns the server's place within a side into one that is unique on the whole field.
      role->Pos = ChangePos(cell.pos(), team->TeamId);
      team->Roles.push_back(role);
      // emplace does not overwrite, so the first hero of a cell id keeps it and a second one is
      // reported.
      if (!roleDict_.emplace(role->CellId, role).second) {
        engine::LogWarning("_mRoleDict get a same key: role.cellid == {0}, role.Name == {1}", role->CellId,
                           role->Name);
        continue;
      }
      ReadStates(cell.states(), role->Buffs);
      roles_.push_back(role);
      // Only the folder is kept, because heroes are loaded by bundle. StartFight reads this list
      // after Init.
      RoleResPathes.push_back(GetFileDirectory(role->CharacterPath));
    }
    (mine ? MyTeamIndex : OtherTeamIndex) = static_cast<int>(teamList.size());
    team->SetCardLibraryDatas(record.cardslib());
    // Must stay behind the line that sets MyTeamIndex or OtherTeamIndex: the size before this push
    // is the index that the side gets here.
    teamList.push_back(team);

    // After the loop over the cells, as the owners are looked up among the heroes that it has
    // entered.
    ReadSuperSkills(record, *this);
    for (const Protocol::BCard& card : record.nowskills()) cards.AddCard(card, side);
    if (!record.initskills().empty()) {
      cards.InitCards[side].assign(record.initskills().begin(), record.initskills().end());
      // One time for both sides. If both records have opening cards, the later one's stays.
      cards.InitEndTime = record.initendtime();
      if (IsTv) Singleton<PvpInitCardController>::Ref().InitCardWithTeamForTV(side);
      // The other side's are counted off again as they are dealt.
      if (!mine) team->CardNum += record.initskills_size();
    }
    // At the end of the side, when its heroes and their equipment are complete; the common look is
    // worked out from them.
    ReadLooks(record, *team, mine);
  }
  // After the loop, so that it finds both sides with their heroes and states.
  Singleton<BattleStatusModel>::Ref().Create();
}

void PvpSceneModel::ClearAllBattle() {
  PVP::Once::NextBattle();
  teamList.clear();
  // roles_ still holds the heroes after teamList is emptied. They have to be disposed of before
  // this list goes, as they could no longer be reached through it.
  for (const RolePtr& role : roles_) role->Dispose();
  roles_.clear();
  roleDict_.clear();
  watchers_.clear();
  halfRoundNum = -1;
  RoundNum = 0;
  battleType = PVP::BattleType::None;
  roundTimeOut = {};
  BattleIdleTime = CancleDirectiveSkillTimes = LackOfMpTipsTimes = 0;
  IsRoundTimeOut = false;
  battleID.clear();
  BattleShowLogs.clear();
  // Of the result only the stars go here. Whether it was won and what it brought stay for the
  // screens that follow the battle.
  battleResult.difficultUpStars.clear();
  IsBattleExist = false;
  // Last, so the hooks run on a model that is already empty.
  AtBattleEnd::Run();
}

// --- sides

PvpSceneModel::TeamPtr PvpSceneModel::GetTeam(std::string_view teamID) const {
  // There is none for an unknown id, nor before Init has read the sides, so callers check for
  // null.
  for (const TeamPtr& team : teamList)
    if (team->TeamId == teamID) return team;
  return nullptr;
}

int PvpSceneModel::Me() const {
  // A spectator stands in for the player he watches. Everything that asks for "my" side then shows
  // that player's heroes, mana and turn.
  return IsSpectator() ? WatcherUserID : Singleton<PlayerModel>::Ref().AccountInfo.userId;
}

bool PvpSceneModel::IsMyTeam(std::string_view teamID) const {
  // A side's id is its player's user id written as a decimal number: user 42 has the side "42".
  return !teamID.empty() && teamID == std::to_string(Me());
}

int PvpSceneModel::GetMyTeamLevel() const {
  const TeamPtr team = GetMyTeam();
  return team ? team->playerLv : 0;
}

int PvpSceneModel::GetOtherTeamLevel() const {
  const TeamPtr team = GetOtherTeam();
  return team ? team->playerLv : 0;
}

int PvpSceneModel::GetTeamAvgAtk(bool isMyTeam) const {
  const TeamPtr team = isMyTeam ? GetMyTeam() : GetOtherTeam();
  // Counts the fallen too, since the side's list keeps them.
  return team ? Average(team->Roles) : 0;
}

int PvpSceneModel::GetCurMp(bool isMyTeam) const {
  const TeamPtr team = isMyTeam ? GetMyTeam() : GetOtherTeam();
  // The server's count. What the client has already taken off by itself shows only in
  // ClientMananow.
  return team ? team->Mananow : 0;
}

int PvpSceneModel::GetMaxMp(bool isMyTeam) const {
  const TeamPtr team = isMyTeam ? GetMyTeam() : GetOtherTeam();
  return team ? team->Manamax : 0;
}

std::string PvpSceneModel::GetCardBackAssetPath(bool isMyTeam) const {
  const TeamPtr team = isMyTeam ? GetMyTeam() : GetOtherTeam();
  return team ? team->cardBackPath : "";
}

std::string PvpSceneModel::GetTombstoneAssetPath(bool isMyTeam) const {
  const TeamPtr team = isMyTeam ? GetMyTeam() : GetOtherTeam();
  return team ? team->tombstonePath : "";
}

// --- heroes

PvpSceneModel::RolePtr PvpSceneModel::GetRole(std::string_view cellId) const {
  const auto found = roleDict_.find(cellId);
  return found == roleDict_.end() ? nullptr : found->second;
}

PvpSceneModel::RolePtr PvpSceneModel::GetRole(int heroId, int teamIndex) const {
  if (const TeamPtr team = TeamAt(teamIndex))
    for (const RolePtr& role : team->Roles)
      if (role->Id == heroId) return role;
  return nullptr;
}

std::vector<PvpSceneModel::RolePtr> PvpSceneModel::GetRoles(int heroId) const {
  // A list, because both sides may have brought the same hero.
  std::vector<RolePtr> found;
  for (const TeamPtr& team : teamList)
    for (const RolePtr& role : team->Roles)
      if (role->Id == heroId) found.push_back(role);
  return found;
}

PvpSceneModel::RolePtr PvpSceneModel::GetRoleFromPos(int pos, int teamIndex) const {
  const TeamPtr team = TeamAt(teamIndex);
  // Folds the places of both sides onto one: with four heroes a side, 2 and 6 both mean the third.
  // It is the place in the side's list and not the hero's Pos, which ChangePosition can alter. A
  // negative pos stays negative and gives none without a warning.
  const int place = pos % PVP::MAX_TEAM_HERO_COUNT;
  if (!team || place < 0) return nullptr;
  if (place < static_cast<int>(team->Roles.size())) return team->Roles[static_cast<size_t>(place)];
  engine::LogWarning("GetRoleFromPos Pos Error, Pos :{}", place);
  return nullptr;
}

PvpSceneModel::RolePtr PvpSceneModel::PickLiving(const std::vector<RolePtr>& roles) {
  // Seeded once for the whole program; the calls draw from the same sequence.
  static std::mt19937 random{std::random_device{}()};
  std::vector<RolePtr> living;
  for (const RolePtr& role : roles)
    if (role->IsAlive()) living.push_back(role);
  // The empty case is asked first, because size() - 1 would wrap around to a huge number. Both
  // bounds belong to the range, hence the - 1.
  return living.empty() ? nullptr
                        : living[std::uniform_int_distribution<size_t>(0, living.size() - 1)(random)];
}

PvpSceneModel::RolePtr PvpSceneModel::GetRandomRole(TeamType side) const {
  const TeamPtr team = GetTeam(side);
  if (!team) return nullptr;
  // A side with a single hero gives him even if he has fallen. With more heroes only the living
  // are drawn, and there is none if all have fallen.
  return team->Roles.size() == 1 ? team->Roles.front() : PickLiving(team->Roles);
}

PvpSceneModel::RolePtr PvpSceneModel::GetRandomRole(TeamType side, int heroId) const {
  const TeamPtr team = GetTeam(side);
  // Prefers the hero with this id while he lives. If he has fallen or is not there, another living
  // one is drawn, so the answer need not have the id that was asked for.
  if (team && team->Roles.size() > 1)
    for (const RolePtr& role : team->Roles)
      if (role->IsAlive() && role->Id == heroId) return role;
  return GetRandomRole(side);
}

int PvpSceneModel::GetDeadAtkCellsNum(bool isMyTeam) const {
  const TeamPtr team = isMyTeam ? GetMyTeam() : GetOtherTeam();
  if (!team) return 0;
  return static_cast<int>(std::count_if(team->Roles.begin(), team->Roles.end(),
                                        [](const RolePtr& role) { return !role->IsAlive(); }));
}

int PvpSceneModel::GetDeadAllCellsNum() const {
  return GetDeadAtkCellsNum(true) + GetDeadAtkCellsNum(false);
}

int PvpSceneModel::ChangePos(int pos, std::string_view teamId) const {
  // The server counts 1 to 4 on each side. Mine become 0 to 3 and the other side's 4 to 7, so
  // place 2 is 1 for me and 5 for the rival.
  return IsMyTeam(teamId) ? pos - 1 : pos + 3;
}

// --- turns

void PvpSceneModel::SetCurrentTeamID(std::string_view teamId) {
  CurTeamID = teamId;
  const TeamPtr mine = GetMyTeam();
  // False as well when there is no side of mine, even if teamId is empty.
  isSelfTurn_ = mine && mine->TeamId == teamId;
}

void PvpSceneModel::SetRoundTimeOut(std::string_view teamID, int endTime) {
  roundTimeOut = {std::string(teamID), endTime};
  const TeamPtr mine = GetMyTeam();
  // Can only end my turn, not begin it: a timer for my side leaves isSelfTurn_ as it was, and
  // SetCurrentTeamID sets it.
  if (mine && mine->TeamId != teamID) isSelfTurn_ = false;
}

float PvpSceneModel::GetTiredRound() const {
  // Without the setting the limit is a million rounds, which a battle does not reach.
  const int tired = LoadConfigMgr::GetGlobalInt("tiredRound", 1'000'000);
  if (RoundNum + 1 < tired) return 0;
  // Grows by 25 a round, from the one before the limit on. With a limit of 10, round 8 gives 0,
  // round 9 gives 25, round 10 gives 50, round 12 gives 100, and it stays there.
  return static_cast<float>(std::clamp((RoundNum - tired) * 25 + 50, 0, 100));
}

std::string PvpSceneModel::GetTiredRoundInfo() const {
  const int tired = LoadConfigMgr::GetGlobalInt("tiredRound", 1'000'000);
  // Asked first, since the next line would answer this round with an empty text. With a limit of
  // 10, round 8 gives the first text, round 9 and later the second, and round 7 none.
  if (RoundNum == tired - 2) return LanguageMgr::LanguageUI("ui_battle_42");
  return RoundNum < tired - 1 ? "" : LanguageMgr::LanguageUI("ui_battle_43");
}

// --- mana

int PvpSceneModel::GetPower() const {
  return GetCurMp(true);
}

bool PvpSceneModel::CheckPower(int cost) const {
  const TeamPtr team = GetMyTeam();
  // Both counts must cover the cost. With 5 from the server but 2 left on the client a card of 3
  // is refused, because the client has already spent the rest.
  return team && team->Mananow >= cost && team->ClientMananow >= cost;
}

bool PvpSceneModel::CheckClientPower(int cost) const {
  const TeamPtr team = GetMyTeam();
  return team && team->ClientMananow >= cost;
}

// Takes no mana off: the cost is not used, and only the listeners are told.
void PvpSceneModel::UsePower(int) {
  MessageCenter::DispatchMessage(PVP::CardEvent::AddPowerEvent);
}

void PvpSceneModel::UseClientPower(int cost) {
  // Stops at 0: a cost of 5 with 3 left leaves 0, not -2.
  if (const TeamPtr team = GetMyTeam()) team->ClientMananow = std::max(0, team->ClientMananow - cost);
}

// --- watchers

void PvpSceneModel::ParseWatcherRequser(const std::vector<int>& ids, const std::vector<std::string>& names) {
  // Ids and names belong together by their place. Lists of different length cannot be paired, and
  // these, like empty ones, leave the present watchers as they are.
  if (ids.empty() || ids.size() != names.size()) return;
  watchers_.clear();
  for (size_t i = 0; i < ids.size(); ++i) watchers_.push_back({ids[i], names[i]});
}

void PvpSceneModel::AddWatcherRequser(int id, std::string_view name) {
  // Someone who is already listed is not added again and keeps the name he came with.
  for (const Watcher& watcher : watchers_)
    if (watcher.userID == id) return;
  watchers_.push_back({id, std::string(name)});
}

void PvpSceneModel::RemoveWatcherRequser(int id) {
  std::erase_if(watchers_, [&](const Watcher& watcher) { return watcher.userID == id; });
}

// --- trials

void PvpSceneModel::ReplaceRoleEquip(std::string_view roleuid, int equipId, int equipLv) {
  if (const RolePtr role = GetRole(roleuid))
    role->ReplaceEquip(std::make_shared<EquipCard>(equipId, equipLv, 0));
}

void PvpSceneModel::ChangePosition(const std::vector<std::string>& roleuids) {
  const TeamPtr team = GetMyTeam();
  if (!team) return;
  // Ids beyond the places of a side are ignored.
  const size_t places = std::min<size_t>(roleuids.size(), PVP::MAX_TEAM_HERO_COUNT);
  // The place in the list becomes the hero's Pos: with "b", "" and "a", hero b gets 0 and hero a
  // gets 2, while the empty id leaves place 1 free. Heroes who are not named keep their Pos, and
  // the order of team->Roles does not change.
  for (size_t place = 0; place < places; ++place)
    for (const RolePtr& role : team->Roles)
      if (!roleuids[place].empty() && role->UID == roleuids[place]) role->Pos = static_cast<int>(place);
}

// --- the stage

engine::Vec3 PvpSceneModel::GetFightCenter() const {
  return Middle(Positions(roles_));
}

engine::Vec3 PvpSceneModel::GetTeamCenterOld(const TeamPtr& team) const {
  // Goes by where the heroes stand, so it moves with them; GetTeamCenter goes by the fixed places
  // instead.
  return team ? Middle(Positions(team->Roles)) : engine::Vec3(0);
}

engine::Vec3 PvpSceneModel::GetTeamCenter(const TeamPtr& team) const {
  if (!team) return engine::Vec3(0);
  std::array<std::optional<engine::Vec3>, PVP::MAX_TEAM_HERO_COUNT> points;
  // Uses the numbering of ChangePos: with four places a side mine begin at 0 and the rival's at 4.
  // Places count whether or not a hero is left on them.
  const int first = team == GetMyTeam() ? 0 : PVP::MAX_TEAM_HERO_COUNT;
  for (size_t i = 0; i < points.size(); ++i)
    points[i] = PVP::Stage::Heroes().PositionOfPlace(first + static_cast<int>(i));
  return Middle(points);
}

// --- the result

BattleResult::BattleResult() = default;
BattleResult::~BattleResult() = default;

void BattleResult::ShowEnd() {
  Singleton<PvpSceneController>::Ref().ShowBattleResultLayer(type, IsWin, ResultExternData);
  PVP::Stage::Scene().SetState(PVP::SceneState::EndFight, true);
  // Handed on once: a second call would show the result without this extra data.
  ResultExternData.reset();
}

void PvpSceneModel::SetBattleResult(bool isWin, bool isShowResultImmd, PVP::BattleType type,
                                    std::any externData) {
  // Only stores the outcome; the result screen opens when ShowEnd is called.
  battleResult.HasResult = true;
  battleResult.IsWin = isWin;
  battleResult.IsShowResultImmd = isShowResultImmd;
  battleResult.type = type;
  battleResult.ResultExternData = std::move(externData);
}

void PvpSceneModel::SetBattleGameResult(const Protocol::GameResult& gameResult,
                                        std::map<int, int> dificultStars) {
  // A copy of its own, as the message that brought it does not have to live as long as the lobby
  // shows it.
  battleResult.GameResult = std::make_unique<Protocol::GameResult>(gameResult);
  battleResult.difficultUpStars = std::move(dificultStars);
  const std::optional<ActiveTaskModel::Active>& season = Singleton<ActiveTaskModel>::Ref().curActive;
  // Level and experience from before the battle, from which the lobby can show the rise. Without a
  // season both are 0.
  battleResult.lastLv = season ? season->level : 0;
  battleResult.lastExp = season ? season->lvExp : 0;
  // After a lost connection the login has already counted what the battle has brought.
  int counted = 0;
  // The keys are totals that a gain leads to, the values what was gained. A total that the season
  // has already reached must have been counted: with 500 now, a gain of 20 up to 480 counts and
  // one of 30 up to 530 does not, so 480 is taken as the state before.
  for (const auto* gains : {&gameResult.excas(), &gameResult.incas()})
    for (const auto& [total, gained] : *gains)
      if (season && season->allExp >= total) counted += gained;
  // Also keeps the lines below from reading a season that is not there, since without one nothing
  // has been counted.
  if (counted == 0) return;
  const int before = season->allExp - counted;
  battleResult.lastLv = ActiveTaskModel::GetLevelFromExp(before);
  // Needs the level from the line above, because experience is counted within a level.
  battleResult.lastExp = ActiveTaskModel::GetCurExpFromLevel(battleResult.lastLv, before);
}

void PvpSceneModel::ParseBattleShowLog(const Repeated<Protocol::BattleShowLog>& logs) {
  // Without figures from the server the heroes are still listed, so Init has to have run before
  // this.
  if (logs.empty()) {
    CreateDefauleBattleShowLog();
    return;
  }
  BattleShowLogs.clear();
  int max = 0;
  for (const Protocol::BattleShowLog& log : logs) {
    PVP::BattleShowLog line;
    line.cellid = log.cellid();
    line.teamid = log.teamid();
    line.dam = log.dam();
    line.heal = log.heal();
    line.obs = log.obs();
    line.lv = log.lv();
    // A line whose hero is not in the battle keeps its figures but gets neither hero id nor
    // equipment.
    if (const RolePtr role = GetRole(line.cellid)) {
      line.roleid = role->Id;
      if (const auto equip = role->HaveEquip()) {
        line.equipid = equip->id;
        line.equipLv = equip->lv;
      }
    }
    // The largest sum of the three figures in one line: 10, 5 and 0 make 15, and a hero with 20
    // raises it to 20.
    max = std::max(max, line.dam + line.heal + line.obs);
    BattleShowLogs.push_back(std::move(line));
  }
  // A second pass, since the maximum is known only after the last line. It stays 0 if nobody did
  // anything, so whoever divides by it has to check.
  for (PVP::BattleShowLog& line : BattleShowLogs) line.max = max;
}

void PvpSceneModel::CreateDefauleBattleShowLog() {
  BattleShowLogs.clear();
  // One line for each hero of both sides, with only his ids filled in; the figures stay as the
  // line was constructed.
  for (const RolePtr& role : roles_) {
    PVP::BattleShowLog line;
    line.cellid = role->CellId;
    line.teamid = role->TeamId;
    line.roleid = role->Id;
    BattleShowLogs.push_back(std::move(line));
  }
}

}  // namespace Game
