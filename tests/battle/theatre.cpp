/*
 * Stands in for the game server of a running client. An act is carried out on the RefereedBattle
 * first; the events that follow from it are packed into a numbered frame, handed to the client's
 * dispatcher, and the world is stepped until the replay has come to rest. Begin or SeeAgain has to
 * come before the acts, which use battle_ unchecked. What goes wrong gathers in still_, refused_
 * and story_, and Trouble turns it into a report.
 */
#include "tests/battle/theatre.h"

#include <fmt/format.h>
#include <google/protobuf/any.pb.h>

#include "battle/core/fight_model.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/core/world.h"
#include "engine/motion/tween.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/message_center.h"
#include "foundation/recycle_asset.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "model/player/tutorial_model.h"
#include "net/connection_events.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Response/GameLevelResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/refit.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"

using namespace Game;

namespace {

constexpr float kTooLong = 60;  // seconds
constexpr int kTurn = 600;      // seconds: this server never ends one, whatever holds the player up

/// As if it came from the game server.
void Hear(int number, const google::protobuf::MessageLite& body) {
  // The body is packed twice, as bytes inside a Lv1Msg that is itself turned into bytes, so the
  // client's own decoding runs as well.
  Protocol::Lv1Msg frame;
  frame.mutable_fields()->set_cmdid(number);
  frame.set_lv2msg(body.SerializeAsString());
  Singleton<PBNetMgr>::Ref().Dispatcher().OnDispatch(frame.SerializeAsString());
}

int ServerTime() {
  return static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
}

}  // namespace

Theatre::Theatre(const sandbox::battle::Rules& rules) : rules_(rules) {
  StartUp::TouchSingletons();
  Protocol::response1002 login;
  // Done: battles begin by themselves.
  login.mutable_pyr()->add_tutorials()->set_tutorialid(TutorialModel::Count);
  Singleton<TutorialModel>::Ref().InitTutorial(login.pyr().tutorials());

  engine::Object& start = engine::Object::Create("StartUp");
  start.Persist();
  start.Add<DoOnMainThread>();
  // The former hook goes into open_icon_ and is still called from the new one. The lambda holds
  // `this`, so the destructor has to put the former hook back, or a later request would reach a
  // Theatre that is gone.
  open_icon_ = std::exchange(DoOnMainThread::OpenLoadingIcon, [this](float seconds, int style) {
    asked_ = true;  // whatever is asked of the server in a battle shows the sign of a weak signal, until it
                    // answers
    if (open_icon_) open_icon_(seconds, style);
  });
}

Theatre::~Theatre() {
  // Leaving runs frames, so it comes while the hook is still in place.
  Leave();
  DoOnMainThread::OpenLoadingIcon = open_icon_;
}

bool Theatre::Begin(unsigned seed, Join join) {
  Leave();
  story_.clear();
  refused_ = false;
  cut_short_ = false;
  battle_ = std::make_unique<RefereedBattle>(rules_, seed);
  Hear(1111, battle_->Snapshot(join, ServerTime() + opening));
  // Two waits of up to a minute: for the scene to be loaded, then for the opening to be played
  // out.
  return WatchUntil(&Theatre::Stands, kTooLong) && Watch();
}

bool Theatre::SeeAgain(unsigned seed) {
  Leave();
  // The whole battle is fought out here before the client hears of it; its events pile up in one
  // record.
  battle_ = std::make_unique<RefereedBattle>(rules_, seed);
  Protocol::response1140 record;
  *record.mutable_rsp1111() = battle_->Snapshot(Join::New);
  // Set after the snapshot, whose assignment replaces the whole message.
  record.mutable_rsp1111()->set_battletype(result_type);
  const auto add = [&](const RefereedBattle::Intention& wish) {
    record.mutable_srvevents()->MergeFrom(battle_->Do(wish));
  };
  for (const int side : {1, 0}) add(battle_->AnyExchange(side));
  while (!battle_->IsOver()) add(battle_->AnyPlay());
  record.set_winteamid(std::stoi(battle_->stream.seat(battle_->now.winner).id));
  Hear(1140, record);
  // Ten seconds for each event: a record of 50 may take 500 seconds.
  return WatchUntil(&Theatre::Stands, kTooLong) &&
         WatchUntil(&Theatre::IsQuiet, 10 * static_cast<float>(record.srvevents_size()));
}

bool Theatre::SettleHands() {
  for (const int side : {1, 0}) Tell(battle_->AnyExchange(side));
  return Watch();
}

bool Theatre::Play() {
  Tell(battle_->AnyPlay());
  return Watch();
}

void Theatre::Tell(const RefereedBattle::Intention& wish) {
  // Read before Do, which may pass the turn on; a changed count is what starts a new clock.
  const int turn = battle_->now.half_rounds;
  Protocol::response1112 told;
  *told.mutable_srvevents() = battle_->Do(wish);
  // Garbles the client's copy alone. The referee's state stays whole, so a later snapshot can put
  // the client right.
  if (garbled_) Mix(*told.mutable_srvevents());
  Hear(1112, told);
  if (battle_->IsOver())
    TellResult();
  else if (battle_->now.half_rounds != turn)
    SetClock();
}

void Theatre::TellResult(bool at_once) {
  // Stays set until the next Begin: from here on IsQuiet asks for the end state and no longer for
  // empty queues.
  cut_short_ |= at_once;
  Protocol::response1444 result;
  result.set_battletype(result_type);
  result.set_endtype(at_once ? 2 : 1);
  result.set_battleresult(battle_->now.winner == 0);
  Hear(1444, result);
}

void Theatre::SetClock() {
  Protocol::response1117 clock;
  clock.set_teamid(battle_->stream.seat(battle_->now.turn).id);
  clock.set_endtime(ServerTime() + kTurn);
  Hear(1117, clock);
}

void Theatre::ComeBack() {
  MessageCenter::DispatchMessage(kConnectionLost);
  MessageCenter::DispatchMessage(kReconnected);
  // A finished battle has no scene to restore, so the result is sent in place of a snapshot.
  if (battle_->IsOver()) return TellResult(true);
  Hear(1111, battle_->Snapshot(Join::Again, ServerTime() + kTurn));
  // The argument is aim_ itself; the self-assignment in Aim leaves it as it was.
  Aim(aim_);
  Protocol::response1112 offer;
  battle_->stream.TellOffer(battle_->now, *offer.mutable_srvevents());
  // Without an open offer nothing was added, and no frame is sent.
  if (!offer.srvevents().empty()) Hear(1112, offer);
}

void Theatre::Aim(const std::string& cell) {
  constexpr int kReady = 1, kDropped = 2;
  aim_ = cell;
  Protocol::response1122 aim;
  aim.set_op(cell.empty() ? kDropped : kReady);
  aim.set_teamid("101");
  aim.set_cellid(cell);
  Hear(1122, aim);
}

void Theatre::SignInAgain() {
  GoOut();
  ComeBack();
}

void Theatre::Rearrange(const std::array<int, 4>& order) {
  Protocol::response1506 moved;
  // The ids are read before the rules move the heroes: with {1, 0, 2, 3} the list starts with the
  // hero who stands at place 1 now.
  for (const int place : order) moved.add_roleuids(battle_->stream.CellId(battle_->now, place));
  sandbox::battle::Rearrange(battle_->now, 0, order);
  Hear(1506, moved);
}

bool Theatre::BeginAgain(unsigned seed) {
  // No Leave here: the running scene is kept and gets the new battle as a snapshot.
  battle_ = std::make_unique<RefereedBattle>(rules_, seed);
  Hear(1111, battle_->Snapshot(Join::Again, ServerTime() + opening));
  return Watch();
}

void Theatre::GoOut() {
  Singleton<PvpSceneController>::Ref().ExitFight();
  bool left = false;
  GameSceneManager::Instance().EnterCommonScene("", [&] { left = true; });
  // The scene changes over several frames, so they are run until the callback reports, 100 at
  // most.
  for (int frames = 0; !left && frames < 100; ++frames) Frame();
}

void Theatre::Leave() {
  if (!battle_) return;
  // Gone before GoOut runs its frames: an each_frame that calls battle() would find null there.
  battle_ = nullptr;
  still_ = false;
  GoOut();
}

// --- time

void Theatre::Frame() {
  engine::World::Get().Step(frame);
  watched += frame;
  if (each_frame) each_frame();
}

bool Theatre::Stands() const {
  return PVP::Stage::Scene().IsLive() && PVP::Stage::Scene().GetState() != PVP::SceneState::LoadingRes;
}

bool Theatre::IsQuiet() const {
  const PVP::SceneState state = PVP::Stage::Scene().GetState();
  // The result overtook the replay, so events left in the queues do not count.
  if (cut_short_) return state == PVP::SceneState::EndFight;
  return !Singleton<FightModel>::Ref().HasFrameMsg() &&
         !Singleton<PvpNCardController>::Ref().IsCardPlaying() &&
         !Singleton<PvpChooseCardController>::Ref().IsPlaying() &&
         state == (battle_->IsOver() ? PVP::SceneState::EndFight : PVP::SceneState::PostMsg);
}

bool Theatre::Watch() {
  return WatchUntil(&Theatre::IsQuiet, kTooLong);
}

bool Theatre::WatchUntil(bool (Theatre::*there)() const, float seconds) {
  for (float passed = 0; passed < seconds; passed += frame) {
    // A frame runs before the first look, so what was just told gets a chance to start playing.
    Frame();
    if ((this->*there)()) return true;
    // About one frame in 60, or once in two seconds at the default frame. Frames that a
    // disturbance runs are not counted in `passed`.
    if (ghosts_ != Ghosts::None && battle_->Any(60) == 0) Disturb();
  }
  // Kept until Leave; Trouble then describes the stall instead of comparing server and client.
  still_ = true;
  return false;
}

bool Theatre::GoHome() {
  // Tries again after 90 frames, three seconds at the default frame, and taps no more than one
  // button each time.
  for (const double until = watched + kTooLong; watched < until; Frames(90)) {
    if (GameSceneManager::Instance().CurSceneType() != SceneType::PVPScene) return true;
    if (ghosts_ != Ghosts::None && battle_->Any(2) == 0) ComeBack();
    for (const char* on : {"BowBtn", "LeaveBtn", "CloseBtn", "HomeBtn"})
      if (TapButton(on)) break;
  }
  return false;
}

std::string Theatre::Trouble() const {
  // After a refusal the act was not carried out on either side, so a comparison might find
  // nothing; the story holds the reason.
  if (refused_) return story_;
  if (!still_ && cut_short_) return "";  // the result comes ahead of what was still to be seen
  if (!still_) {
    const std::string differences = Differences(battle_->Knows(), ClientKnows());
    return differences.empty() ? "" : differences + story_;
  }
  return fmt::format("The replay stands still in state {}: {}events wait, {}cards play, {}choice plays\n{}",
                     static_cast<int>(PVP::Stage::Scene().GetState()),
                     Singleton<FightModel>::Ref().HasFrameMsg() ? "" : "no ",
                     Singleton<PvpNCardController>::Ref().IsCardPlaying() ? "" : "no ",
                     Singleton<PvpChooseCardController>::Ref().IsPlaying() ? "" : "no ", story_);
}

// --- whatever may happen

void Theatre::Mix(RefereedBattle::Packed& told) {
  // What follows the last dot: a url that ends in Protocol.ShowChooseCardEvent gives
  // ShowChooseCardEvent. Without a dot, rfind + 1 is 0 and the whole url remains.
  const auto name = [](const google::protobuf::Any& event) {
    return event.type_url().substr(event.type_url().rfind('.') + 1);
  };
  for (int i = 0; i < told.size(); ++i) {
    const size_t chance = battle_->Any(60);
    if (chance > 3) continue;
    static constexpr const char* kDone[] = {"forgot", "repeated", "mixed up", "broke"};
    story_ += fmt::format("{:.2f}: the server {} {}\n", engine::World::Get().Time.now, kDone[chance],
                          name(told[i]));
    // Steps back, as the next event has moved into this place and would be passed over.
    if (chance == 0) told.DeleteSubrange(i--, 1);
    // The copy goes to the end, where this loop reaches it later and may garble it too.
    if (chance == 1) *told.Add() = told[i];
    if (chance == 2) told.SwapElements(i, static_cast<int>(battle_->Any(told.size())));
    // Half of the bytes under an unchanged type name, so the client fails while it unpacks, not
    // while it looks up the type.
    if (chance == 3) told[i].mutable_value()->resize(told[i].value().size() / 2);
  }
}

void Theatre::Disturb() {
  engine::World& world = engine::World::Get();
  const auto tell = [&](std::string_view what) {
    story_ += fmt::format("{:.2f}: {}\n", world.Time.now, what);
  };
  // Life stops at case 4; Pictures adds the values 5 and 6, which both lead to the default.
  switch (battle_->Any(ghosts_ == Ghosts::Pictures ? 7 : 5)) {
    case 0:
      tell("the connection was lost");
      return ComeBack();
    case 1:
      if (battle_->IsOver()) return;
      tell("left, and came back");
      return SignInAgain();
    case 2: {
      const IntentPtr top = LayerManager::GetCurLayerIntent();
      if (!top || top->LayerType == LayerType::UIBattleMainLayer) return;
      tell("closed " + top->LayerType.Name());
      return LayerManager::CloseLayer();
    }
    case 3:
      tell("a frame hung");
      // One step of 0.1 to 4 seconds. It bypasses Frame, so neither `watched` nor each_frame
      // notices it.
      return world.Step(static_cast<float>(1 + battle_->Any(40)) / 10);
    case 4:
      tell("the device slept");
      world.NotifyPause(true);
      world.NotifyPause(false);
      return;
    default: {
      // Anything in sight: a card, a bar, a figure, an effect.
      std::vector<engine::Object*> all;
      // Gathered anew each time, since pictures come and go between two disturbances.
      for (engine::Object* root : world.Roots())
        for (const auto* asset : root->GetAllBelow<RecycleAsset>()) all.push_back(&asset->Object());
      if (all.empty()) return;
      engine::Object& one = *all[battle_->Any(all.size())];
      if (battle_->Any(2)) {
        tell("cut the motion of " + one.Name());
        engine::KillTweens(one);
      } else {
        tell("lost the picture of " + one.Name());
        one.Destroy();
      }
    }
  }
}
