#include "tests/app/wander/wanderer.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cstdlib>
#include <functional>
#include <map>
#include <string_view>
#include <utility>

#include "app/battle_visitor.h"
#include "app/newcomer.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/graphics/camera.h"
#include "engine/services/device.h"
#include "engine/ui/event_system.h"
#include "engine/ui/graphic.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "foundation/constant.h"
#include "foundation/date_time.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "model/people/doing.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "model/player/tutorial_model.h"
#include "net/pb_net_mgr.h"
#include "net/update_heartbeat.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "protocol/messages.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/evenings/regular.h"
#include "sandbox/matches/battles.h"
#include "sandbox/people/words.h"
#include "sandbox/state.pb.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/layer_type.h"

namespace Game {
namespace {

constexpr int kFirstDay = 1800471600;  // 20 January 2027, at seven in the evening
constexpr int kHasHeard = 1010;        // is told by the client itself

constexpr char kGreeting[] = "Hello ";  // what he types

std::atomic<double> slept = 0;  // seconds, all in all; messages are stamped on a thread of their own

const std::string kLogin = "UI_Login_LoginLayer_Prefab", kLobby = "UI_Lobby_Main_Prefab",
                  kDraft = "UI_Lobby_PeakMainLayer_Prefab", kBattle = "UI_Battle_InitCard_Dialog_Prefab",
                  kRewards = "UI_Lobby_Basic_ItemList_Prefab", kStage = "UI_Battle_MainLayer_Prefab",
                  kOwl = "UI_Tutorial_Prefab", kQuestion = "UI_Confirm_Dialog_Prefab",
                  kLineDown = "UI_Common_WeakNetError_Prefab", kLineLost = "UI_Common_Empty_Dialog_Prefab";

bool IsAtLogin() {
  return Visitor::Find("UserNameField") && Visitor::Find("BtnStart");
}
bool IsAtHome() {
  const engine::Object* start = Visitor::Find("StartBtn");
  const engine::Graphic* hit =
      start && Sight::Layer() == kLobby ? engine::EventSystem::HitTest(Visitor::PlaceOf(*start)) : nullptr;
  return hit && hit->Object().IsChildOf(*start);
}
bool IsOnStage() {
  return PVP::Stage::Scene().IsLive();
}
bool IsFighting() {
  const PVP::SceneState state = PVP::Stage::Scene().GetState();
  return IsOnStage() && (state == PVP::SceneState::PostMsg || state == PVP::SceneState::FightShow);
}
bool IsLearning() {
  return Singleton<PlayerModel>::Ref().BaseInfo.isNewbie;
}
/// Flies to its counter when he is given some, and no screen tells of it.
int Money() {
  const ItemModel& bag = Singleton<ItemModel>::Ref();
  return bag.GetMyCoin() + bag.GetMyDiamond();
}
/// Nothing but what belongs to it lies over the stage.
bool SeesStage() {
  const std::string layer = Sight::Layer();
  return layer == kStage || layer == kBattle || layer == kOwl;
}

/// A thing whose card lets him choose one of three belongs to each lineup.
void Pack(Protocol::Player& player, const sandbox::Tables& tables) {
  constexpr int kSpareScript = 3003;
  if (!sandbox::Held(player, kSpareScript)) sandbox::Give(player, tables, kSpareScript, 1);
  for (Protocol::Lineup& lineup : *player.mutable_lineups())
    if (lineup.itemsid_size() && std::ranges::find(lineup.itemsid(), kSpareScript) == lineup.itemsid().end())
      lineup.set_itemsid(0, kSpareScript);
}

/// How the servers' log says it.
std::string Refuses(int number, sandbox::Refusal why) {
  return fmt::format("sandbox: refuses {} with {}", Protocol::MessageName(number), static_cast<int>(why));
}

/// What the log may say of somebody who taps on everything.
bool IsUsual(std::string_view line, bool is_rough) {
  using namespace sandbox;
  struct Usual {
    std::string begins;
    bool only_rough = false;  // where lines break
  };
  static const std::array kUsual{
      Usual{"server error code"},          // the servers themselves say what they refuse
      Usual{"Have same layer"},            // a screen from below has come to the top
      Usual{"Can not add same layer"},     // he taps again while it opens
      Usual{"The game was closed"},        // by him
      Usual{Refuses(1505, kHandFull)},     // at a rehearsal he takes one more
      Usual{Refuses(1471, kStale)},        // his turn of the draft was just over
      Usual{Refuses(1130, kGone)},         // and so was what he wanted to watch
      Usual{Refuses(1932, kGone)},         // the post was yesterday's
      Usual{Refuses(1936, kGone)},         // so was the one he takes down
      Usual{Refuses(1939, kGone)},         // or likes
      Usual{Refuses(1941, kGone)},         // or swaps cards by
      Usual{Refuses(1951, kStale)},        // the challenge was, or its author plays already
      Usual{Refuses(1950, kStale), true},  // the line broke while he took his last one back
      Usual{Refuses(2510, kStale), true},  // days pass while he looks at the present, until it is gone
      Usual{Refuses(1602, kNameTaken)},    // somebody else has that name
      Usual{"ReHttpPost:", true},          // he asks the user centre again
  };
  // He has slept before the user centre could answer.
  if (is_rough && line == LanguageMgr::LanguageUI("system_8")) return true;
  return std::ranges::any_of(kUsual, [&](const Usual& usual) {
    return line.starts_with(usual.begins) && (is_rough || !usual.only_rough);
  });
}

}  // namespace

Wanderer::Wanderer(const Life& life, unsigned seed)
    : Road({.data = GameStage::Data(),
            .welcome = true,
            .tutorial = life.learns,
            .rich = life.is_rich ? std::vector<std::string>{"Rich"} : std::vector<std::string>(),
            .battle_times = {.pace = 0},
            .clock_stands_at = kFirstDay + static_cast<int>(seed % 28) * sandbox::Clock::kDay}),
      life_(life),
      account_(life.is_rich    ? "Rich"
               : life.evenings ? "Ava"
                               : "Maren"),
      seed_(seed),
      first_language_(seed % 2 ? "English" : "Chinese"),
      random_(seed) {
  AppInfo::publisherPay = true;
  engine::Device::SetClipboard("");  // somebody else's
  UpdateHeartbeat::RealClock = [] { return engine::Device::SecondsAwakeOrAsleep() + slept; };
  sandbox::Regular he(servers, {.buys = life.buys, .seed = seed});
  for (int i = 0; i < life.evenings; ++i) {
    he.SpendEvening();
    servers.loop.Do([&] { servers.clock.Advance(sandbox::Clock::kDay); });
  }
  me_ = servers.loop.Do([&] {
    Protocol::Player& player = *servers.accounts.Enter(account_).player;
    if (!life_.learns) Pack(player, servers.tables);
    return player.actinfo().userid();
  });
}

Wanderer::~Wanderer() {
  SetDeviceClock(nullptr);  // it asks the client
  UpdateHeartbeat::RealClock = &engine::Device::SecondsAwakeOrAsleep;
}

void Wanderer::Walk(int taps) {
  constexpr int kTapsInADay = 400, kMostFromHome = 40;
  Open();
  for (int from_home = 0; taps_ < taps;) {
    if (visitor->Lost()) {  // he has left the game, and comes again
      LookForFaults();
      Open();
    }
    if (IsAtLogin()) ComeBack();
    if (taps_ / kTapsInADay > days_ && GoHome()) {
      CheckBadges();
      GoToBattle();
      PassDay();
    }
    if (IsAtHome()) {
      from_home = 0;
      trail_.clear();
    }
    MeetCompanion();
    if (++from_home > kMostFromHome) {
      GoHome();
      from_home = 0;
    } else {
      WalkOn();
    }
  }
  GoHome();
}

/// As if its program ended.
void Wanderer::Leave() {
  visitor.reset();
  client.reset();
  Singleton<PBNetMgr>::Ref().DisConnect();
  for (ActionQueue::Action late; DoOnMainThread::ExecuteOnMainThread().TryDequeue(late);) continue;
  DoOnMainThread::ClearNetWorkInfo();
  engine::World world;  // the game's own is gone
  StartUp::ClearModels();
  Singletons::DelAll();
}

void Wanderer::Open() {
  Leave();
  if (life_.is_poor) EmptyPurse();
  log_ = std::make_unique<engine::LogRecorder>();
  constexpr std::array<std::pair<int, int>, 5> kWindows{
      {{0, 0}, {1280, 720}, {1024, 768}, {2400, 1080}, {960, 540}}};
  const auto [width, height] = kWindows[life_.is_rough ? random_() % kWindows.size() : 0];
  Start(std::exchange(first_language_, ""), width, height);
  SetDeviceClock([begin = servers.loop.Do([&] { return servers.clock.NowMs(); }), &time = client->world.Time,
                  start = client->world.Time.real_now] {
    return begin + static_cast<int64_t>(1000 * (time.real_now - start));
  });
  client->world.AddSystem(engine::Phase::Input, engine::Owner(), [this, frame = 0]() mutable {
    constexpr int kFrames = 16;
    if (companion_ && ++frame % kFrames == 0) companion_->Listen();
  });
  visitor->WaitFor("UserNameField");
  visitor->rushes = true;
  SignIn();
}

void Wanderer::EmptyPurse() {
  servers.loop.Do([&] {
    Protocol::Player& player = *servers.accounts.Find(me_)->player;
    for (const int money : {Constant::CoinItemId, Constant::DiamondItemId})
      sandbox::Pay(player, money, sandbox::Held(player, money));
  });
}

void Wanderer::ComeBack() {
  if (!wants_out_) {
    std::string before;
    for (const engine::LogLine& line : log_->Lines()) before += "\n    " + line.text;
    Complain("he was thrown out to the login:" + before);
  }
  SignIn();
}

void Wanderer::SignIn() {
  constexpr int kPatience = 20;
  trail_.clear();
  wants_out_ = false;
  Wait(1);
  if (Sight::Layer() != kLogin) GoBack();  // he has tapped on the news there, for one
  visitor->Type("UserNameField", account_);
  visitor->Tap("BtnStart");
  for (int i = 0; i < kPatience && IsAtLogin(); ++i) Wait(1);
  Wait(3);
}

void Wanderer::WalkOn() {
  Wait(0.4f);
  LookForFaults();
  const std::string layer = Sight::Layer();
  if (IsOnStage()) return Fight();
  std::vector<Target> targets = Sight::Targets();
  std::ranges::shuffle(targets, random_);
  const Target* next = targets.empty() ? nullptr : memory_.Choose(layer, targets);
  if (!next && !targets.empty() && IsAtHome()) next = &targets.front();  // he knows it all, and walks on
  if (next) {
    const Target chosen = *next;
    const bool has_effect = Try(chosen);
    memory_.Tried(layer, chosen, Sight::Layer());
    if (!has_effect && !life_.is_rough && IsStillLit(chosen) && !Try(chosen) && IsStillLit(chosen))
      Complain(chosen.name + " is lit and does nothing");
  } else if (!Scroll()) {
    GoBack();
    if (Sight::Layer() == layer && !IsAtHome()) GoHome();
  }
}

/// It promises something, and nothing lies over it.
bool Wanderer::IsStillLit(const Target& button) {
  return std::ranges::any_of(Sight::Targets(100), [&](const Target& target) {
    return target.promises && target.object == button.object;
  });
}

/// False when nothing has come of it.
bool Wanderer::Try(const Target& target) {
  ++taps_;
  Remember(Sight::Layer(), target.name);
  return SeesEffect([&] {
    if (!target.object) return;
    const bool can_type = target.object->Get<engine::InputField>();
    if (life_.is_rough) SpoilAnswer();
    TapAt(target.place);
    if (life_.is_rough) MeetTrouble();
    if (can_type) engine::Input::Get().Type(fmt::format("{}{}", kGreeting, random_() % 100));
  });
}

void Wanderer::TapAt(engine::Vec2 place) {
  Consider(place);
  visitor->TapAt(place);
}

/// Some buttons lead out.
void Wanderer::Consider(engine::Vec2 place) {
  const engine::Graphic* hit = engine::EventSystem::HitTest(place);
  for (const engine::Object* object = hit ? &hit->Object() : nullptr; object; object = object->Parent())
    wants_out_ |= object->Is("BtnSwitchAccount") || object->Is("ReturnButton");
}

void Wanderer::SpoilAnswer() {
  constexpr int kLogin = 1002;
  std::vector<int> asked = servers.game.Received();
  std::erase_if(asked, [](int number) { return number <= kLogin || number == kHasHeard; });
  if (asked.empty() || random_() % 16) return;
  const int number = asked[random_() % asked.size()];
  Remember(Sight::Layer(), fmt::format("the next answer to {} is lost", number));
  servers.game.Spoil(number, sandbox::Fault::Close);
}

/// Every third time.
void Wanderer::MeetTrouble() {
  const auto any_place = [&] {
    return engine::ScreenSize() * engine::Vec2(random_() % 1000, random_() % 1000) / 1000.0f;
  };
  const engine::Vec2 from = any_place(), to = any_place();
  const std::string layer = Sight::Layer();
  switch (random_() % 18) {
    case 0:
      if (random_() % 4) return;  // a whole day takes its time
      // The clock of a battle would not go with it, and he would wait for the end of his turn.
      if (!servers.loop.Do([&] { return servers.battles->IsFree(me_); })) return;
      Remember(layer, "the day ends");
      return servers.loop.Do([&] { servers.clock.Advance(sandbox::Clock::kDay); });
    case 1:
      Remember(layer, "the line is cut");
      return servers.game.CloseAll();
    case 2:
      Remember(layer, "Back");
      return PressBack();
    case 3:
      Remember(layer, fmt::format("taps at {:.0f} {:.0f}", from.x, from.y));
      return TapAt(from);
    case 4:
      Remember(layer, fmt::format("drags from {:.0f} {:.0f} to {:.0f} {:.0f}", from.x, from.y, to.x, to.y));
      Consider(from);  // a short one may end where it began
      return visitor->Drag(from, to);
    case 5:
      Remember(layer, "taps again");
      return TapAt(engine::Input::Get().PointerPosition());
    case 6:
      return Sleep();
    case 7:
      client->world.NotifyPause(true);
      Sleep();
      return client->world.NotifyPause(false);
    default:
      return;
  }
}

/// For a minute, ten or an hour. Whatever he was in goes on without him, and may end.
void Wanderer::Sleep() {
  constexpr std::array kMinutes{1, 10, 60};
  constexpr int kMinute = 60, kTurnInLesson = 10;
  const int minutes = kMinutes[random_() % kMinutes.size()];
  Remember(Sight::Layer(), fmt::format("his device sleeps for {} min", minutes));
  servers.game.CloseAll();
  slept += kMinute * minutes;
  for (int minute = 1; minute <= minutes; ++minute) {
    client->world.Time.real_now += kMinute;
    KeepUp();
    servers.loop.Do([&] {  // a battle's own clock goes by the real one
      const auto* place = servers.battles->Find(me_);
      if (!place || !place->IsPlaying()) return;
      const sandbox::Battles::RoomPtr room = place->room;
      if (room->Type() != sandbox::kTutorial || minute % kTurnInLesson == 0) room->TimeOut();
    });
    WaitForOthers();
    if (companion_) companion_->Listen();
  }
}

bool Wanderer::SeesEffect(const std::function<void()>& of) {
  std::set<const void*> restless;
  const Sight first;
  for (int i = 0; i < 3; ++i) {
    Wait(0.15f);
    for (const void* object : first.Differences(Sight())) restless.insert(object);
  }
  const Sight before;
  const size_t asked = Requests().size();
  of();
  for (const float wait : {0.3f, 0.8f, 1.5f}) {
    Wait(wait);
    if (visitor->Lost() || Requests().size() != asked) return true;
    for (const void* object : before.Differences(Sight()))
      if (!restless.contains(object)) return true;
  }
  return false;
}

void Wanderer::PressBack() {
  wants_out_ |= Visitor::Find("ReturnButton") != nullptr;  // while the line is down it leads to the login
  engine::Input::Get().Tap(engine::Key::Back);
}

void Wanderer::GoBack() {
  PressBack();
  Wait(0.8f);
}

/// Once a screen.
bool Wanderer::Scroll() {
  if (!scrolled_.insert(Sight::Layer()).second) return false;
  for (engine::Object* root : engine::World::Get().Roots())
    for (const engine::ScrollView* view : root->GetAllBelow<engine::ScrollView>()) {
      const engine::Vec2 from = Visitor::PlaceOf(view->Object());
      const engine::Graphic* hit = engine::EventSystem::HitTest(from);
      if (!hit || !hit->Object().IsChildOf(view->Object())) continue;
      visitor->Drag(from, from + (view->vertical ? engine::Vec2(0, 250) : engine::Vec2(-300, 0)));
      Wait(1);
      return true;
    }
  return false;
}

// ---- Badges ----

void Wanderer::CheckBadges() {
  constexpr int kLooks = 3;
  const auto names = [] {
    std::set<std::string> all;
    for (const Target& badge : Sight::Badges())
      if (badge.name.ends_with("()")) all.insert(badge.name);  // numbers tell what he could have
    return all;
  };
  std::set<std::string> staying = names();
  for (int look = 0; look < kLooks && !staying.empty(); ++look) {
    for (const std::string& name : std::set(staying)) {
      const std::vector<Target> badges = Sight::Badges();
      const auto badge = std::ranges::find(badges, name, &Target::name);
      const bool has_seen_all = badge != badges.end() && FollowBadge(*badge);
      if (!GoHome()) return;
      Wait(1);
      if (!has_seen_all || !names().contains(name)) staying.erase(name);  // there may be other news soon
    }
  }
  if (life_.is_rough) return;  // the line may have been cut each time
  for (const std::string& name : staying) Complain(fmt::format("the badge of {} stays", name));
}

/// To whatever bears one behind it, then to all that can be tapped there, and back.
bool Wanderer::FollowBadge(const Target& badge) {
  constexpr int kMostSteps = 150, kOfOneKind = 4;
  std::map<std::string, int> seen, tried;
  Try(badge);
  const std::string first = Sight::Layer();
  bool has_taken = false;
  int money = Money();
  for (int step = 0; step < kMostSteps && !IsAtHome() && !IsOnStage() && !visitor->Lost(); ++step) {
    LookForFaults();
    const std::string layer = Sight::Layer();
    has_taken |= layer == kRewards || Money() > money;
    money = Money();
    // Any row may be the one, and several may have to be taken in their order.
    constexpr int kRows = 8, kButtonAgain = 2, kPages = 3;
    const auto tap_one_of = [&](std::vector<Target> targets, int most) {
      std::ranges::shuffle(targets, random_);
      // What promises something comes first, before another tab hides it.
      std::ranges::stable_partition(targets, std::identity(), &Target::promises);
      const auto next = std::ranges::find_if(targets, [&](const Target& target) {
        const int again = target.promises                    ? kButtonAgain
                          : target.name.ends_with("BtnLeft") ? kPages  // to what he has not taken for long
                                                             : 0;
        return !target.leaves && seen[layer + target.name] < most + again;
      });
      if (next == targets.end()) return false;
      ++seen[layer + next->name];
      Try(*next);
      return true;
    };
    if (tap_one_of(Sight::Badges(), kOfOneKind) || tap_one_of(Sight::Targets(kRows), 1)) continue;
    if (Sight::Targets().empty()) {  // it is only opening
      Wait(0.8f);
      continue;
    }
    if (layer == first) return !has_taken && layer != kQuestion;  // more may have waited behind that
    GoBack();
    if (Sight::Layer() == layer) LookForExit(tried);
  }
  return false;
}

// ---- The way home ----

/// By Back and whatever else can be tapped.
bool Wanderer::GoHome() {
  constexpr int kMostSteps = 100,
                kMostInAMatch = 800;  // a draft cannot be left, and much lies before the exit of a battle
  std::set<std::string> passed;
  std::map<std::string, int> tried;
  for (int step = 0; !IsAtHome() && !visitor->Lost(); ++step) {
    if (IsAtLogin()) {
      ComeBack();
      continue;
    }
    passed.insert(Sight::Layer());
    const bool is_long = passed.contains(kDraft) || passed.contains(kBattle) || passed.contains(kStage);
    if (step > (is_long ? kMostInAMatch : kMostSteps)) {
      Complain(fmt::format("no way home from {}", fmt::join(passed, ", ")));
      Open();
      return false;
    }
    if (IsLearning() && IsPlaying())
      PlayToTheEnd();
    else if (IsLearning())
      Learn();
    else if (random_() % 3 == 0 && GiveUp())
      Wait(3);
    else if (random_() % 3)
      LookForExit(tried);  // Back alone may open and close the same question for ever
    else
      GoBack();
    LookForFaults();
  }
  trail_.clear();
  return !visitor->Lost();
}

/// Whatever he has tried least on this way home, and first what sounds like an exit.
void Wanderer::LookForExit(std::map<std::string, int>& tried) {
  std::vector<Target> targets = Sight::Targets();
  if (targets.empty()) return Wait(0.8f);
  std::ranges::shuffle(targets, random_);
  const std::string layer = Sight::Layer() + " ";  // many have the same button
  const auto cost = [&](const Target& target) {
    const int taps = tried[layer + target.name];
    return target.leaves ? taps : 1 + 3 * taps;
  };
  const Target& way = *std::ranges::min_element(targets, {}, cost);
  ++tried[layer + way.name];
  Remember(Sight::Layer(), way.name + ", to leave");
  TapAt(way.place);
  Wait(0.8f);
}

void Wanderer::Learn() {
  Newcomer(*visitor, [](const std::string&) {}).GoOn("the next act", [] {
    return IsAtHome() || IsFighting() || !IsLearning();
  });
}

// ---- Battles ----

/// Taps about for a while, then plays to the end, or gives up.
void Wanderer::Fight() {
  constexpr int kAWhile = 20;
  for (int i = random_() % 2 ? kAWhile : 0; i > 0 && IsOnStage() && !visitor->Lost(); --i) {
    const std::vector<Target> targets = Sight::Targets();
    if (!targets.empty()) Try(targets[random_() % targets.size()]);
    LookForFaults();
  }
  if (!IsPlaying() || visitor->Lost()) return;
  if (random_() % 4)
    PlayToTheEnd();
  else if (GiveUp())
    Wait(3);
}

void Wanderer::GoToBattle() {
  constexpr int kPatience = 30;
  if (!GoHome()) return;
  visitor->Tap("StartBtn");
  for (int i = 0; i < kPatience && !IsPlaying() && !visitor->Lost(); ++i) {
    if (const engine::Object* fight = Visitor::Find("BtnFight")) visitor->TapAt(Visitor::PlaceOf(*fight));
    Wait(1);
  }
  PlayToTheEnd();
  GoHome();
}

void Wanderer::PlayToTheEnd() {
  constexpr int kMostLayers = 10;
  if (Battle().battleType == PVP::BattleType::Trial) return;  // rehearsals have none
  for (int i = 0; i < kMostLayers && IsPlaying() && !SeesStage(); ++i) GoBack();
  if (!IsPlaying()) return;
  Remember(Sight::Layer(), "plays to the end");
  BattleVisitor(*visitor, [this](const std::string& sight) { Remember(Sight::Layer(), sight); }).Play();
}

bool Wanderer::IsPlaying() {
  return IsOnStage() && servers.loop.Do([&] {
    const auto* place = servers.battles->Find(me_);
    return place && place->IsPlaying();
  });
}

bool Wanderer::GiveUp() {
  if (!IsPlaying() || IsLearning() || !SeesStage()) return false;
  const auto tap = [&](const char* name) {
    const engine::Object* button = Visitor::Find(name);
    if (!button) return false;
    Remember(Sight::Layer(), name);
    visitor->TapAt(Visitor::PlaceOf(*button));
    Wait(1);
    return true;
  };
  return tap("BtnSetting") && (tap("BtnSurrender") || tap("BtnTrial")) && tap("OkBtn");
}

// ---- What goes on beside him ----

/// By the real clock: a battle that is seen again can be paused, and then the game's stands still.
void Wanderer::Wait(float seconds) {
  const double end = client->world.Time.real_now + seconds;
  visitor->WaitUntil("time to pass", [&] { return client->world.Time.real_now >= end; }, 60);
}

/// Each third time he stays away for so long that a present waits for him. Who is poor gives away what he has
/// every evening.
void Wanderer::PassDay() {
  constexpr int kLongAway = 15;
  const bool stays_away = ++days_ % 3 == 1, leaves = stays_away || life_.is_poor;
  if (leaves) Leave();
  servers.loop.Do([&] { servers.clock.Advance((stays_away ? kLongAway : 1) * sandbox::Clock::kDay); });
  if (leaves) Open();
  Wait(3);
}

void Wanderer::MeetCompanion() {
  constexpr int kBetween = 150;  // taps
  if (life_.learns || taps_ < met_ + kBetween) return;
  const bool may_ask = servers.loop.Do([&] {  // as his friend's game has it
    const sandbox::Session* session = servers.game.Find(me_);
    return session && MayBeChallenged(session->doing);
  });
  if (!may_ask) return;
  met_ = taps_;
  if (!companion_) companion_ = std::make_unique<Companion>(servers, me_);
  Remember(Sight::Layer(), "a friend challenges him");
  companion_->Challenge();
}

/// What the client has asked for until now.
std::vector<int> Wanderer::Requests() {
  constexpr int kTime = 1001;
  std::vector<int> asked = servers.game.Received();
  std::erase_if(asked, [](int number) { return number == kTime || number == kHasHeard; });
  return asked;
}

/// Detours that have led back to the same screen are left out.
void Wanderer::Remember(const std::string& layer, const std::string& does) {
  if (layer == kQuestion && std::getenv("WANDER_TRACE"))
    if (const engine::Object* question = Visitor::Find(kQuestion))
      for (const engine::Text* text : question->GetAllBelow<engine::Text>())
        fmt::print("    asked: {}\n", text->text);
  const auto here = std::ranges::find(trail_.rbegin(), trail_.rend(), layer, &Step::layer);
  if (here != trail_.rend() && here != trail_.rbegin()) trail_.erase(here.base() - 1, trail_.end());
  if (std::getenv("WANDER_TRACE"))
    fmt::print("  {} {:.0f} {}: {}\n", taps_, client->world.Time.real_now, layer, does);
  trail_.push_back({layer, does});
}

void Wanderer::LookForFaults() {
  if (!Sight::Faults().empty()) {
    Wait(1);  // what is only being built is none
    for (const std::string& fault : Sight::Faults()) Complain(fault);
  }
  const auto foreign = [this] {
    if (Sight::Layer() == kLineDown || Sight::Layer() == kLineLost)
      return std::vector<std::string>();  // the servers' words come with it
    std::vector<std::string> words = Sight::ForeignWords();
    std::erase_if(words, [this](const std::string& each) { return IsSomebodysOwn(each); });
    return words;
  };
  // He may have chosen another one just now, and over a lost line, which takes a while to be noticed.
  for (int i = 0; i < 4 && !foreign().empty(); ++i) Wait(5);
  for (const std::string& words : foreign()) Complain(fmt::format("\"{}\" is not in his language", words));
  const auto log = std::exchange(log_, std::make_unique<engine::LogRecorder>());
  // He asks again when the line has swallowed the answer. The servers take it once. On a sound line, no
  // second tap may get through to them.
  constexpr size_t kAMoment = 100;
  const std::vector<int> asked = Requests();
  const size_t since = std::exchange(heard_of_, asked.size()),
               before = asked.size() - std::min(asked.size(), kAMoment);
  const std::vector<int> latest(asked.begin() + std::min(since, before), asked.end());
  const auto is_second = [&](std::string_view line) {
    return life_.is_rough && std::ranges::any_of(latest, [&](int number) {
             return std::ranges::count(latest, number) > 1 && line == Refuses(number, sandbox::kStale);
           });
  };
  for (const engine::LogLine& line : log->Lines()) {
    if (std::getenv("WANDER_TRACE")) fmt::print("      | {}\n", line.text);
    if ((line.text.starts_with("sandbox: refuses") || line.Warns()) && !IsUsual(line.text, life_.is_rough) &&
        !is_second(line.text))
      Complain(line.text);
  }
}

/// Some of those who live there speak only one language, as he does when he writes; and languages name
/// themselves.
bool Wanderer::IsSomebodysOwn(const std::string& words) {
  if (words.find(kGreeting) != words.npos) return true;
  if (words == "简体中文" || words == "繁體中文" || words == "内网") return true;  // the last one is a server
  return servers.loop.Do([&] {
    const auto* me = servers.accounts.Find(me_);
    return me && std::ranges::any_of(servers.accounts.All(), [&](const auto* account) {
             for (const std::string& own :
                  {account->player->actinfo().nickname(), account->player->baseinfo().signature()})
               if (const std::string told = sandbox::Sayings::For(own, *me->saved);
                   !told.empty() && words.find(told) != words.npos)
                 return true;
             return false;
           });
  });
}

void Wanderer::Complain(const std::string& what) {
  if (!told_.insert(what).second) return;
  ADD_FAILURE() << Story(what);
}

/// How to see it again.
std::string Wanderer::Story(const std::string& what) const {
  std::string way;
  for (const auto& [layer, does] : trail_) way += fmt::format("\n    {}: {}", layer, does);
  return fmt::format(
      "{}: {}\n  {} of seed {}, at tap {}. Since he left the lobby:{}\n  Again: WANDER_SEED={} "
      "WANDER_TAPS={} "
      "./check wander_test --gtest_filter=*/{}",
      Sight::Layer(), what, account_, seed_, taps_, way, seed_, taps_, life_.name);
}

}  // namespace Game
