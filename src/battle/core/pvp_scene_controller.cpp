/*
 * Sends the player's moves to the server and turns the server's answers into changes of the battle
 * model. The requests fill a protobuf message and give it to Ask; the answers come back through
 * handlers that FromServer objects tie to their numbers. A battle begins with 1111:
 * ProcressEvent1111 fills the model, StartFight collects what must be loaded and opens the scene,
 * and the events of 1112 go to FightController. Answers can arrive while the scene still loads, so
 * three variables keep what must wait until it stands. ExitFight takes scene, model and listeners
 * down again.
 */
#include "battle/core/pvp_scene_controller.h"

#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <utility>

#include "battle/core/battle_events.h"
#include "battle/core/battle_reconnect_controller.h"
#include "battle/core/fight_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_card_sort_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "config/battle_tables.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "foundation/app_info.h"
#include "foundation/asset_bundle_model.h"
#include "foundation/battle_end.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/battles/emoji_events.h"
#include "model/cards/card_events.h"
#include "model/cards/collecting_model.h"
#include "model/cards/collection_cards.h"
#include "model/cards/flash_card_model.h"
#include "model/player/player_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/BattleRequest.pb.h"
#include "proto/proto_Request/GameLevelRequest.pb.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Response/GameLevelResponse.pb.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace Game {

using PVP::BattleType;
using PVP::RolePtr;
using PVP::Screen;
using PVP::Stage;

namespace {

// The account that is signed in. This differs from Battle().Me(), which gives the watched player's
// id while this client is a spectator.
int Me() {
  return Singleton<PlayerModel>::Ref().AccountInfo.userId;
}

// Empty while the model has no side for the player, so a request can still be filled in without a
// check for null.
std::string MyTeamId() {
  const PVP::TeamPtr team = Battle().GetMyTeam();
  return team ? team->TeamId : "";
}

}  // namespace

// --- what the player wants

void PvpSceneController::OnReq1112(const google::protobuf::Message& event) {
  // The one check for the four kinds of event below: use, choose, end of round and discard all
  // pass through here, so none of them asks for the spectator itself.
  if (Battle().IsSpectator()) return;
  engine::LogInfo("OnReq1112...");
  Protocol::request1112 request;
  // PackFrom stores the event's type name beside its bytes. That lets one repeated field carry
  // different kinds of event, and the receiver can tell them apart.
  request.add_clntevents()->PackFrom(event);
  Ask(request, {}, Loading::LightIcon);
}

void PvpSceneController::ReqUseCardEvent(std::string_view cardId, std::string_view atkTeamId,
                                         std::string_view atkCellId, std::string_view defTeamId,
                                         std::string_view defCellId) {
  Protocol::UseCardEvent event;
  event.set_cardid(std::string(cardId));
  event.set_atkteamid(std::string(atkTeamId));
  event.set_atkcellid(std::string(atkCellId));
  event.set_defteamid(std::string(defTeamId));
  event.set_defcellid(std::string(defCellId));
  OnReq1112(event);
}

void PvpSceneController::ReqChooseCardEvent(std::string_view cardId, std::string_view defcellId) {
  Protocol::ChooseCardEvent event;
  event.add_cardids(std::string(cardId));
  event.set_defcellid(std::string(defcellId));
  OnReq1112(event);
}

void PvpSceneController::ReqEndRoundEvent() {
  Protocol::EndRoundEvent event;
  event.set_teamid(MyTeamId());
  OnReq1112(event);
}

void PvpSceneController::ReqDiscardEvent(const std::set<std::string>& cardIds) {
  engine::LogInfo("ReqDiscardEvent...");
  Protocol::DiscardEvent event;
  event.mutable_cardids()->Add(cardIds.begin(), cardIds.end());
  OnReq1112(event);
}

void PvpSceneController::Req1118(std::string_view cardUID, PVP::SortCardType ty) {
  if (Battle().IsSpectator()) return;
  Protocol::request1118 request;
  request.set_userid(Me());
  request.set_carduid(std::string(cardUID));
  request.set_ty(static_cast<int>(ty));
  Ask(request);
}

void PvpSceneController::Req1121(int emoji) {
  const PVP::TeamPtr team = Battle().GetMyTeam();
  if (!team) return;
  Protocol::request1121 request;
  request.set_teamid(team->TeamId);
  request.set_emoji(emoji);
  Ask(request, {}, Loading::LightIcon);
}

// Serves both super skill calls: op 1 announces the hero in cellID, and op 2 takes the
// announcement back with an empty cell.
void PvpSceneController::Req1122(std::string_view cellID, int op) {
  if (Battle().IsSpectator()) return;
  Protocol::request1122 request;
  request.set_op(op);
  request.set_teamid(MyTeamId());
  request.set_cellid(std::string(cellID));
  Ask(request);
}

void PvpSceneController::ReadySuperSkill(std::string_view cellID) {
  Req1122(cellID, 1);
}

void PvpSceneController::CancelSuperSkill() {
  Req1122("", 2);
}

void PvpSceneController::Req1123(std::string_view teamID) {
  if (Battle().IsSpectator()) return;
  Protocol::request1123 request;
  request.set_teamid(std::string(teamID));
  Ask(request);
}

void PvpSceneController::OnReq1113(int op, ReplyAction callback) {
  // Outside debug builds op 2 ends here, before Ask. The callback is then not handed on, so a
  // caller must not wait for an answer to go on.
  if (op == 2 && !AppInfo::IsDebug()) return;  // a win at will
  engine::LogUsual("OnReq1113.....");
  Protocol::request1113 request;
  request.set_userid(Me());
  request.set_op(op);
  Ask(request, std::move(callback), Loading::Icon);
}

void PvpSceneController::OnReq1111(ReplyAction callback) {
  Ask(Protocol::request1111(), std::move(callback), Loading::Icon);
}

void PvpSceneController::Req1130(int lookUserID, int ty, ReplyAction callback) {
  const PlayerModel::Account& me = Singleton<PlayerModel>::Ref().AccountInfo;
  Protocol::request1130 request;
  request.set_ty(ty);
  request.set_requserid(me.userId);
  request.set_name(me.nickname);
  request.set_lookuserid(lookUserID);
  Ask(request, std::move(callback), Loading::Icon);
}

void PvpSceneController::Req1140(std::string_view battleID, int watcherUserID, ReplyAction callback) {
  engine::LogUsual("Req1140.....");
  // Set before the request leaves, because HearReplay takes no such id from the answer, while the
  // model needs it to tell which side a spectator looks from.
  Battle().WatcherUserID = watcherUserID;
  Protocol::request1140 request;
  request.set_battleid(std::string(battleID));
  Ask(request, std::move(callback), Loading::Icon);
}

void PvpSceneController::Req1501(int heroId, int skinId, ReplyAction callback) {
  Protocol::request1501 request;
  request.set_ty(static_cast<int>(BattleType::Trial));
  request.set_cfgid(heroId);
  request.set_skinid(skinId);
  Ask(request, std::move(callback), Loading::Icon);
}

void PvpSceneController::Req1504(ReplyAction callback) {
  Ask(Protocol::request1504(), std::move(callback));
}

void PvpSceneController::Req1505(int itemId, ReplyAction callback) {
  Protocol::request1505 request;
  request.set_itemid(itemId);
  Ask(request, std::move(callback));
}

void PvpSceneController::Req1506(const std::vector<std::string>& roleuids, ReplyAction callback) {
  Protocol::request1506 request;
  request.mutable_roleuids()->Add(roleuids.begin(), roleuids.end());
  Ask(request, std::move(callback));
}

void PvpSceneController::Req1507(int talentId, int heroId, ReplyAction callback) {
  Protocol::request1507 request;
  request.set_talentid(talentId);
  request.set_rolecfgid(heroId);
  Ask(request, std::move(callback), Loading::Icon);
}

// --- what the server says

namespace {

// The order matters: old messages go first, then the marks of a replay, and the new battle is read
// last. Init asks IsTv while it reads the opening cards, so a mark left over from a replay would
// make it deal them as a recording.
void HearBattleStart(const Protocol::response1111& rsp) {
  Singleton<FightController>::Ref().ClearMsg();
  Battle().IsTvForResource = false;
  Battle().ResetTvStatus();  // after a replay, without the lobby in between
  Net().ProcressEvent1111(rsp);
}
const FromServer kBattleStart(1111, HearBattleStart);

// Nothing of the battle is changed here. The events are passed on to FightController together, in
// the order in which the server listed them.
void HearBattleEvents(const Protocol::response1112& rsp) {
  engine::LogInfo("OnRsp1112...");
  Singleton<FightController>::Ref().RecvPBFrameMsg(rsp.srvevents());
}
const FromServer kBattleEvents(1112, HearBattleEvents);

void HearTurnTimer(const Protocol::response1117& rsp) {
  // The model learns the time before the message goes out, so a listener that asks the model finds
  // the new one. If the turn is the other side's, this call also ends the player's own turn.
  Battle().SetRoundTimeOut(rsp.teamid(), rsp.endtime());
  MessageCenter::DispatchMessage(PVP::RoleEvent::RoundTimer, rsp.teamid(), rsp.endtime());
}
const FromServer kTurnTimer(1117, HearTurnTimer);

void HearSortedCard(const Protocol::response1118& rsp) {
  // The entry is stored before PlaySortCard is called, as that call gets no card of its own.
  Cards().AddSortCardData({rsp.carduid(), static_cast<PVP::SortCardType>(rsp.ty())});
  Singleton<PVPCardSortController>::Ref().PlaySortCard();
}
const FromServer kSortedCard(1118, HearSortedCard);

void HearNoBattle(const Protocol::response1120&) {
  Battle().IsBattleExist = false;
  // Init sets the status to None, and the end of a trial or a replay sets GameWin or GameLose. So
  // a player in the battle scene counts as waiting as long as no outcome is known; with GameWin
  // the answer changes nothing but IsBattleExist.
  const bool waits = Stage::Screens().IsBattleScene() && Battle().battleStatus == PVP::BattleStatus::None;
  if (!waits && !Stage::Screens().IsPeakMainLayer()) return;  // who looks at his result misses no battle
  MessageCenter::DispatchMessage(BattleReconnectController::BattleNotExistEvent);
  Net().ShowReloginAlert();
}
const FromServer kNoBattle(1120, HearNoBattle);

void HearEmoji(const Protocol::response1121& rsp) {
  const bool mine = Battle().IsMyTeam(rsp.teamid());
  // An emoji that CollectingModel holds as in use comes first, and the table is asked only when
  // there is none.
  if (const auto* chosen = Singleton<CollectingModel>::Ref().GetInUsingEmoji(rsp.emoji()))
    return MessageCenter::DispatchMessage(kEmojiShown, *chosen, mine);
  // If the table has no record either, the message still goes out with an icon as it was
  // constructed, so listeners must cope with one that has no picture.
  CollectingModel::EmojiIcon emoji;
  if (const auto* record = Cfg_Emotion_JsonReader::GetConfig(rsp.emoji()))
    emoji = {record->id, record->activeItem, record->image, -1};
  MessageCenter::DispatchMessage(kEmojiShown, emoji, mine);
}
const FromServer kEmoji(1121, HearEmoji);

// True from the moment StartFight asks for the scene until its callback runs, or until the battle
// is cleared.
bool scene_comes = false;  // of the battle that has begun
// What was told before its scene stood:
bool trial_is_over = false;
std::string ready_rival;  // cell of the hero whose super skill is announced
// ClearAllBattle runs this. If a battle were left while its scene loads and scene_comes stayed
// true, the end of a later trial would wait for a callback that is not coming.
const AtBattleEnd kForgetScene("PvpSceneController", [] {
  scene_comes = trial_is_over = false;
  ready_rival.clear();
});

void HearReadySuperSkill(const Protocol::response1122& rsp) {
  constexpr int kReady = 1;
  if (rsp.teamid() == MyTeamId()) return;
  // Kept only while the scene loads, for the callback in StartFight to show. Op 1 for cell "a"
  // stores "a", and an op 2 that follows before the scene stands empties it again, so an
  // announcement that was taken back is not shown. Once the scene stands, the message below is
  // enough.
  ready_rival = scene_comes && rsp.op() == kReady ? rsp.cellid() : "";
  MessageCenter::DispatchMessage(PvpSceneController::ProtRsp1122, rsp.op(), rsp.teamid(), rsp.cellid());
}
const FromServer kReadySuperSkill(1122, HearReadySuperSkill);

void HearOpeningWords(const Protocol::response1123& rsp) {
  // Only op 1 names a side. Other values are all told as the second event, which carries nothing.
  if (rsp.op() == 1)
    MessageCenter::DispatchMessage(PvpSceneController::ProtRsp1123Op1, rsp.teamid());
  else
    MessageCenter::DispatchMessage(PvpSceneController::ProtRsp1123Op2);
}
const FromServer kOpeningWords(1123, HearOpeningWords);

void HearWatcher(const Protocol::response1130& rsp) {
  // The watched player's own client takes this id too, but the model's Me() uses it only for a
  // spectator. A ty other than 1 or 2 leaves the list as it is, and the message goes out all the
  // same.
  Battle().WatcherUserID = rsp.lookuserid();
  if (rsp.ty() == 1) Battle().AddWatcherRequser(rsp.requserid(), rsp.name());
  if (rsp.ty() == 2) Battle().RemoveWatcherRequser(rsp.requserid());
  MessageCenter::DispatchMessage(PvpSceneController::ProtRsp1130);
}
const FromServer kWatcher(1130, HearWatcher);

void HearReplay(const Protocol::response1140& rsp) {
  engine::LogUsual("OnRsp1140.....");
  if (Battle().IsBattleExist && !Battle().IsSpectator()) return;  // his own has begun meanwhile
  // Half a record would leave the client in a replay without a battle.
  if (!rsp.has_rsp1111() || rsp.rsp1111().reconnect() != static_cast<int>(PVP::BattleReconnectType::Common)) {
    // A record with another kind of beginning is refused too, since ProcressEvent1111 would give
    // it to BattleReconnectController and not read it with Init as the steps below expect.
    engine::LogError("The record of a battle lacks its beginning");
    return;
  }
  FightController& fight = Singleton<FightController>::Ref();
  fight.ClearMsg();
  fight.RecvPBFrameMsgTv(rsp.srvevents());
  PvpSceneModel& battle = Battle();
  // Must stand before ProcressEvent1111: Init looks at IsTv and deals the opening cards of both
  // sides in the manner of a replay.
  battle.IsTv = battle.IsTvForResource = true;
  Net().ProcressEvent1111(rsp.rsp1111());
  // The outcome is written after ProcressEvent1111, because Init resets battleStatus, HasResult
  // and IsWin. The log has to wait as well, since it finds each line's hero among those that Init
  // has read.
  const bool won = PlayerModel::IsMyTeam(rsp.winteamid());
  battle.ParseBattleShowLog(rsp.showlogs());
  battle.battleStatus = won ? PVP::BattleStatus::GameWin : PVP::BattleStatus::GameLose;
  battle.SetBattleResult(won, false, static_cast<BattleType>(rsp.rsp1111().battletype()));
}
const FromServer kReplay(1140, HearReplay);

void HearBattleError(const Protocol::response1200& rsp) {
  engine::LogInfo("[server]:{}", rsp.errormsg());
  Stage::Screens().ShowAlert(rsp.errormsg());
}
const FromServer kBattleError(1200, HearBattleError);

// Can run twice for one trial. If the end arrives while the scene loads, the first call only sets
// trial_is_over; the scene's callback then clears scene_comes and calls again, and that second
// call resets the flag and goes home.
void LeaveTrial() {
  trial_is_over = scene_comes;
  if (scene_comes) return;  // two scenes on their way would push each other aside
  // Before the home scene, because ExitFight drops the listeners of the message bus and would take
  // those of a scene opened earlier with it.
  Net().ExitFight();
  Stage::Screens().EnterHomeScene();
}

// Status and result are written before the battle is left. ClearAllBattle itself resets neither
// battleStatus nor HasResult, so the outcome can still be read after it; the next Init clears
// both.
void HearTrialEnd(const Protocol::response1502& rsp) {
  Battle().battleStatus = rsp.res() == 1 ? PVP::BattleStatus::GameWin : PVP::BattleStatus::GameLose;
  Battle().SetBattleResult(true, false, BattleType::Trial);
  LeaveTrial();
}
const FromServer kTrialEnd(1502, HearTrialEnd);

void HearTrialEquipment(const Protocol::response1505& rsp) {
  // An answer without a hero, or with an equipment id of 0 or less, changes nothing.
  if (!rsp.roleuid().empty() && rsp.equipid() >= 1)
    Battle().ReplaceRoleEquip(rsp.roleuid(), rsp.equipid(), rsp.equiplv());
}
const FromServer kTrialEquipment(1505, HearTrialEquipment);

void HearTrialPositions(const Protocol::response1506& rsp) {
  // Copied into a plain vector because both the model and the event take one, so listeners get the
  // same order that the model has just applied.
  const std::vector<std::string> roleuids(rsp.roleuids().begin(), rsp.roleuids().end());
  Battle().ChangePosition(roleuids);
  MessageCenter::DispatchMessage(PvpSceneController::HeroPositionChangedEvent, roleuids);
}
const FromServer kTrialPositions(1506, HearTrialPositions);

void HearTrialTalent(const Protocol::response1507& rsp) {
  if (const RolePtr role = Battle().GetRole(rsp.rolecfgid(), Battle().MyTeamIndex))
    role->TalentID = rsp.talentid();
  // Sent even if no hero of the player's side has this id; the model is then unchanged, but
  // screens still hear of the choice.
  MessageCenter::DispatchMessage(kCollectableWorn, CollectingType::Talent, rsp.rolecfgid(), rsp.talentid());
}
const FromServer kTrialTalent(1507, HearTrialTalent);

}  // namespace

// --- beginning and end

void PvpSceneController::ProcressEvent1111(const Protocol::response1111& rsp1111) {
  // A value that is none of these three is passed over: no model is filled and no scene opens.
  switch (static_cast<PVP::BattleReconnectType>(rsp1111.reconnect())) {
    case PVP::BattleReconnectType::Reconnect:
    case PVP::BattleReconnectType::Watch:
      Singleton<BattleReconnectController>::Ref().DoBattleReconnect(rsp1111);
      break;
    case PVP::BattleReconnectType::Common:
      // First of all, since the choice of the lesson and everything that StartFight loads are read
      // from the model that this fills.
      Battle().Init(rsp1111);
      if (Battle().battleType == BattleType::PVPTutorial)
        Stage::Screens().ShowLesson(PVP::Once([this] { StartBattle(); }));
      else
        StartBattle();
      break;
  }
}

// If the battle scene is already open, nothing is loaded and onSceneLoadCompleted is not called
// from here.
void PvpSceneController::StartBattle(PVP::Once onSceneLoadCompleted) {
  if (!Stage::Screens().IsBattleScene()) StartFight(std::move(onSceneLoadCompleted));
}

namespace {

/// The bundles that hold what the battle's heroes look like.
void AddHeroBundles(PVP::Preloads& preloads) {
  const AssetBundleModel& assets = Singleton<AssetBundleModel>::Ref();
  // Takes a folder, not a bundle's name: it writes it in small letters, appends the suffix and
  // adds the result only if such a bundle is known. Callers may therefore offer folders that have
  // none.
  const auto add = [&](std::string_view folder) {
    std::string bundle(folder);
    std::transform(bundle.begin(), bundle.end(), bundle.begin(),
                   [](unsigned char c) { return std::tolower(c); });
    bundle += AssetBundleModel::AssetBundleSuffix;
    if (assets.CheckAssetBundleInfo(bundle)) preloads.bundles.push_back(std::move(bundle));
  };
  // A hero without a model is reported and no more. His folder is the empty string in
  // RoleResPathes, which the next loop skips.
  for (const PVP::RolePtr& role : Battle().GetAllRoles())
    if (role->CharacterPath.empty())
      engine::LogWarning("{0} do not have model path in config file.", role->Name);
  for (const std::string& path : Battle().RoleResPathes) {
    if (path.empty()) continue;
    // A costume's folder ends in an underscore and a number or name, so the folder without it is
    // offered as well. "Hero/Lin_2" yields "hero/lin" and "hero/lin_2", each with the suffix. An
    // underscore elsewhere in the path gives a shortened name that the check in add turns down if
    // no bundle has it.
    if (const size_t skin = path.rfind('_'); skin != path.npos) add(std::string_view(path).substr(0, skin));
    add(path);
  }
  for (const auto& [name, bundle] : assets.AssetBundleInfos)
    if (name.starts_with("assets/hotres/hero/")) preloads.bundles.push_back(name);
}

/// Effects, sounds and cards of the heroes' skills, each once.
void AddSkillEffects(PVP::Preloads& preloads) {
  // Sets, because heroes share card fronts and effects: a path that several of them need is loaded
  // once.
  std::set<std::string> effects;
  std::set<std::string> sounds;
  std::set<std::string> pictures;
  effects.insert(FlashCardModel::CardDispearPath(0));  // with which played cards leave
  for (const PVP::TeamPtr& team : Battle().teamList) {
    pictures.insert(team->cardBackPath);
    for (const int id : team->ItemSkills) {
      pictures.insert(team->GetItemFlashCardPath(id));
      if (const auto* skill = Cfg_SkillDefine_JsonReader::GetConfig(id)) pictures.insert(skill->image);
    }
  }
  for (const PVP::RolePtr& role : Battle().GetAllRoles()) {
    effects.insert(FlashCardModel::CardDispearPath(FlashCardModel::GetTypeByItemID(role->FlashCard)));
    pictures.insert({role->FlashCardPath, role->GetEquipFlashCardPath()});
    if (const auto equip = role->HaveEquip(); equip && equip->cfgSkill)
      pictures.insert(equip->cfgSkill->image);
    // A rival's card opens at once: also what his talent brings, and what other cards make.
    std::vector<int> cards = Cfg_HeroTalent_JsonReader::GetSkillList(role->TalentID);
    // The hero's own cards stand in when his talent has no list, so a hero without a talent still
    // gets his pictures.
    if (cards.empty()) cards = Cfg_Hero_JsonReader::GetOwerSkillIDList(role->Id, true);
    for (const int id : cards)
      if (const auto* skill = Cfg_SkillDefine_JsonReader::GetConfig(id))
        pictures.insert(InCostume(skill->image, role->Skin()));
    for (const int id : Cfg_Hero_JsonReader::GetOwerSkillIDList(role->Id, false)) {
      const auto* skill = Cfg_SkillDefine_JsonReader::GetConfig(id);
      if (!skill) continue;
      // Starts at -1, the look outside of any special state, and goes on through the hero's
      // states: with two of them it takes -1, 0 and 1. The cast is needed, as -1 compared with an
      // unsigned size would become a huge number and the loop would not run at all.
      for (int state = -1; state < static_cast<int>(role->HeroData->specialState.size()); ++state)
        effects.insert({skill->GetSkillFx(role->SkinID, state), skill->GetLeftFx(role->SkinID, state),
                        skill->GetRightFx(role->SkinID, state)});
      const std::string audio = skill->GetSkillAudio(role->SkinID, -1);
      // Whatever follows an '@' is not part of the asset's path: "hit@2" loads "hit". Without an
      // '@' find gives npos, and substr keeps the whole name.
      sounds.insert(audio.substr(0, audio.find('@')));
    }
  }
  // Skills without an effect, sound or picture leave an empty path in the sets, which is nothing
  // that can be loaded.
  effects.erase("");
  sounds.erase("");
  pictures.erase("");
  preloads.recyclePrefabs.assign(effects.begin(), effects.end());
  preloads.assets.assign(pictures.begin(), pictures.end());
  preloads.assets.insert(preloads.assets.end(), sounds.begin(), sounds.end());
}

struct Entrance {
  bool vs = false;     // the screen that shows both sides while the scene loads
  bool store = false;  // the screens that led here come back afterwards
};

// Decides by the kind of battle how its scene is entered. The number comes from the server by a
// plain cast, so it may be one that the enum does not name.
Entrance EntranceOf(BattleType type) {
  switch (type) {
    case BattleType::PVPTutorial:
      return {true, false};
    case BattleType::PVE:
    case BattleType::PracticeTraninig:
      return {false, false};
    case BattleType::Standard:
    case BattleType::Ranking:
      return {true, false};
    case BattleType::Trial:
      return {false, true};
    default: {
      const int number = static_cast<int>(type);
      // Kinds from 1 up to Psw_Arena2Vs that have no case of their own get both the screen and the
      // return; 0, a negative number or one past the last gets neither.
      const bool known = number >= 1 && number <= static_cast<int>(BattleType::Psw_Arena2Vs);
      return {known, known};
    }
  }
}

}  // namespace

void PvpSceneController::StartFight(PVP::Once onSceneLoadCompleted) {
  PVP::Preloads preloads;
  AddHeroBundles(preloads);
  AddSkillEffects(preloads);
  // The path is empty when the side's monument is in no table. A path without a slash is not
  // preloaded.
  for (const PVP::TeamPtr& team : Battle().teamList)
    if (team->tombstonePath.find('/') != std::string::npos) preloads.prefabs.push_back(team->tombstonePath);
  const BattleType type = Battle().battleType;
  const Entrance entrance = EntranceOf(type);
  Stage::Screens().CloseLayerBeforeEnterBattle(type);
  // Set before the scene is asked for. If the callback ran within EnterBattleScene, setting it
  // afterwards would leave it true with nothing to clear it.
  scene_comes = true;
  Stage::Screens().EnterBattleScene(entrance.vs, entrance.store, std::move(preloads),
                                    [loaded = std::move(onSceneLoadCompleted)] {
                                      // Cleared first, otherwise LeaveTrial below would only note
                                      // the end again and the player would stay in the finished
                                      // trial.
                                      scene_comes = false;
                                      loaded();
                                      // Shows what HearReadySuperSkill kept back, and empties it
                                      // in the same step so that it is not shown again.
                                      Net().ShowRoleSuperSkillReady(std::exchange(ready_rival, ""));
                                      // Comes last because it takes the whole battle down, along
                                      // with what the lines above have just shown.
                                      if (trial_is_over) LeaveTrial();
                                    });
}

// The scene is cleared while the model still has its heroes, and the listeners go last, so
// messages sent during the earlier steps still find them.
void PvpSceneController::ExitFight() {
  Stage::Scene().Clear();
  Battle().ClearAllBattle();
  Singleton<FightController>::Ref().ExitFight();
  MessageCenter::ClearALLMsgListener();
}

// --- layers

void PvpSceneController::ShowPvpControlUILayer() {
  Stage::Screens().Show(Screen::MainLayer);
}
void PvpSceneController::ShowBattleStatusHelpLayer() {
  Stage::Screens().Show(Screen::StatusHelp);
}
void PvpSceneController::ShowBattleCardHistoryLayer() {
  Stage::Screens().Show(Screen::CardHistory);
}
void PvpSceneController::ShowSuperSkillLayer() {
  Stage::Screens().Show(Screen::SuperSkillCard);
}
void PvpSceneController::ShowFightLog() {
  Stage::Screens().Show(Screen::FightLog);
}
void PvpSceneController::ShowWatcherListLayer() {
  Stage::Screens().Show(Screen::WatcherList);
}

void PvpSceneController::ShowBattleResultLayer(BattleType battleType, bool IsWin,
                                               const std::any& resultExtraData) {
  // The scene is told that the fight is over before the result opens, and the super skill screen
  // is closed so that it does not stay beside it.
  Stage::Scene().SetState(PVP::SceneState::EndFight, true);
  Stage::Screens().Close(Screen::SuperSkill);
  PVP::ScreenStage::Extras extras{{"IsWin", IsWin}, {"BattleType", battleType}};
  // The key is missing, not empty, when there is nothing to add, so the result screen has to check
  // for it.
  if (resultExtraData.has_value()) extras.emplace("ResultExternData", engine::Value(resultExtraData));
  Stage::Screens().Show(Screen::Result, std::move(extras));
}

void PvpSceneController::ShowBattleResultRankLayer(BattleType battleType) {
  Stage::Screens().Show(Screen::ResultRank, {{PVP::ScreenStage::kBattleType.key, battleType}});
}

void PvpSceneController::ShowBattleResultInfoLayer(BattleType battleType) {
  Stage::Screens().Show(Screen::ResultInfo, {{PVP::ScreenStage::kBattleType.key, battleType}});
}

void PvpSceneController::ShowReloginAlert() {
  Stage::Screens().ShowReloginAlert();
}

}  // namespace Game
