/*
 * Plays the client by orders from standard input, a line at a time, and answers on standard
 * output. Obey() splits each line at the semicolons, Do() looks up the first word in the table of
 * Orders(), and the function found there acts on the visitor, on the screen or on the servers. The
 * environment is read while the fixture is built and decides who plays and at what pace. Start()
 * must run before Obey(), and can run again as an order: it makes a new client, while the servers
 * and their accounts stay.
 */
#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <functional>
#include <iostream>
#include <sstream>
#include <string>
#include <string_view>
#include <thread>

#include "app/battle_visitor.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/render_texture.h"
#include "engine/ui/event_system.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text.h"
#include "engine/window/input.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/running_battle.h"
#include "foundation/screens.h"
#include "lobby/settings_controller.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/evenings/regular.h"
#include "sandbox/matches/battles.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/people/mail.h"
#include "sandbox/state.pb.h"
#include "tests/app/road.h"
#include "tests/app/wander/sight.h"
#include "ui/stack/layer_manager.h"

namespace Game {
namespace {

/// What the environment wishes.
std::string Wish(const char* name, const char* otherwise = "") {
  // Callers mostly ask whether the result is empty, so WELCOME=0 switches the present on just as
  // WELCOME=1 does. A variable that is set but empty gives an empty string, not `otherwise`.
  const char* value = std::getenv(name);
  return value ? value : otherwise;
}

/// A hand that taps through the whole client by orders from a shell, with servers of its own, and compares
/// what it sees with the account:
///
///     mkfifo orders; (ORDERS=Ava ./check orders <>orders >told 2>&1 &)
///     echo "help; tap ShopBtn; wait 1; see" >orders
///
/// ORDERS names who plays: Rich has something for every screen, Ava has lived EVENINGS=20 (BUYS=1: with
/// money), all others are new. WELCOME=1 gives newcomers their present, TUTORIAL=1 their lessons. DRAWS=1
/// draws, for "picture", and goes at the real clock's pace. JOIN=PORT, together with that, plays on the
/// servers of another hand, which tells its port: so two meet.
class Obedient : public Road {
 protected:
  // Who() is called before the base class exists, which works because it is static and reads
  // nothing but the environment.
  Obedient()
      : Road({.data = GameStage::Data(),
              .welcome = !Wish("WELCOME").empty(),
              .tutorial = !Wish("TUTORIAL").empty(),
              .rich = Who() == "Rich" ? std::vector{Who()} : std::vector<std::string>(),
              .battle_times = {.pace = Wish("DRAWS").empty() ? 0.05f : 1}}) {
    if (!Wish("DRAWS").empty()) face = engine::Window::Face::Offscreen;
    AppInfo::publisherPay = true;
    if (const std::string port = Wish("JOIN"); !port.empty()) AppInfo::loginPort = std::stoi(port);
    // All that follows is Ava's past. Each evening is followed by a day on the servers' clock, so
    // with the default of 20 she begins 20 days after her first evening.
    if (Who() != "Ava") return;
    sandbox::Regular she(servers, {.buys = !Wish("BUYS").empty()});
    for (int i = std::stoi(Wish("EVENINGS", "20")); i > 0; --i) {
      she.SpendEvening();
      servers.loop.Do([&] { servers.clock.Advance(sandbox::Clock::kDay); });
    }
  }

  /// Orders as they come, until nobody is left to give any, or the game was closed.
  void Obey() {
    // Without this, read() would hold up the game until an order comes. Now it returns -1 when
    // nothing is there, and 0 only when no writer is left. The "<>" in the example above opens the
    // pipe for writing too, so the end of one echo does not end the game.
    fcntl(STDIN_FILENO, F_SETFL, O_NONBLOCK);
    for (std::string waiting; !visitor->Lost();) {
      char buffer[4096];
      const ssize_t size = read(STDIN_FILENO, buffer, sizeof buffer);
      if (size > 0) waiting.append(buffer, static_cast<size_t>(size));
      const size_t end = waiting.find('\n');
      // Only whole lines are obeyed, and a part of one waits for its rest. The end of input is
      // looked at only here, so lines that have already arrived are still carried out before the
      // hand leaves.
      if (end == std::string::npos) {
        if (size == 0) return;
        // The game moves on a little between orders, and the sleep keeps the loop from spinning.
        visitor->Watch(0.02f);
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        continue;
      }
      std::istringstream line(waiting.substr(0, end));
      waiting.erase(0, end + 1);
      // Skips the blanks before each order: "tap ShopBtn; wait 1; see" gives "tap ShopBtn", "wait
      // 1" and "see". A semicolon at the end of the line adds no empty order.
      for (std::string order; std::getline(line >> std::ws, order, ';');) {
        std::cout << "> " << order << std::endl;
        Do(order);
      }
      // Tells whoever reads the output that the whole line has been carried out; endl flushes it,
      // so it is seen at once even in a file.
      std::cout << "done" << std::endl;
    }
  }

  /// Begins anew, DAYS later: "0 1280 720".
  void Start(const std::string& how = "") {
    std::istringstream in(how);
    float days = 0;
    // Numbers left out keep these values: "2" begins two days later at 1560 by 720, and an empty
    // string begins at once.
    int width = 1560, height = 720;
    in >> days >> width >> height;
    RunningBattle::Get().Leave();  // what a program remembers of it ends with that
    // The visitor goes before the client that he plays, and the clock is moved on while there is
    // no client.
    visitor.reset();
    client.reset();
    Pass(days * sandbox::Clock::kDay);
    // Has to be named in full, as the Start() of this class hides that of Road.
    Road::Start(language_, width, height);
    visitor->WaitFor("BtnStart");
    // The field is not there on every start, so it is filled only if it is found.
    if (Visitor::Find("UserNameField")) visitor->Type("UserNameField", Who());
    visitor->Tap("BtnStart");
    if (Wish("TUTORIAL").empty())
      visitor->WaitUntil("the lobby, or the battle that he has left",
                         [] { return Visitor::Find("PlayerInfoRoot") || Visitor::Find("btnTurn"); });
    visitor->Watch(2);
  }

 private:
  static std::string Who() { return Wish("ORDERS"); }

  // One line of the table: the word that calls it, what help says of it, and what it does with the
  // words that follow.
  struct Order {
    std::string_view name, does;
    std::function<void(Obedient&, const std::string&)> act;
  };
  static const std::vector<Order>& Orders();

  // Cuts "tap ShopBtn " into "tap" and "ShopBtn", without the blank at the end. For "see" no blank
  // is found, so `end` becomes 3 and the rest is empty. If the rest is empty or all blanks, the
  // search for its last letter gives npos, and npos + 1 is 0, which leaves an empty string.
  void Do(const std::string& line) {
    const size_t end = std::min(line.find(' '), line.size());
    const std::string name = line.substr(0, end), rest = line.substr(std::min(end + 1, line.size()));
    const auto order = std::ranges::find(Orders(), name, &Order::name);
    if (order != Orders().end())
      order->act(*this, rest.substr(0, rest.find_last_not_of(' ') + 1));
    else
      std::cout << "What is " << name << "? Ask for help.\n";
  }

  // Reads up to the first word that is no number and fills up with zeros to at least four, so the
  // orders can use n[0] to n[3] unchecked: "5" gives 5, 0, 0, 0.
  static std::vector<float> Numbers(const std::string& words) {
    std::istringstream in(words);
    std::vector<float> numbers;
    for (float number; in >> number;) numbers.push_back(number);
    numbers.resize(std::max<size_t>(4, numbers.size()));
    return numbers;
  }

  // Calls `tell` for each text that is running, not empty and placed within the screen, in the
  // order of the roots. Tap() relies on that order.
  static void EachText(const std::function<void(const engine::Text&, engine::Vec2)>& tell) {
    const engine::Vec2 screen = engine::ScreenSize();
    for (engine::Object* root : engine::World::Get().Roots()) {
      if (!root->Active()) continue;
      for (const engine::Text* text : root->GetAllBelow<engine::Text>()) {
        const engine::Vec2 at = Visitor::PlaceOf(text->Object());
        const auto* canvas = text->Object().GetAbove<engine::Canvas>();
        if (canvas && !canvas->Enabled()) continue;  // its screen is covered
        if (text->Running() && !text->text.empty() && at.x >= 0 && at.y >= 0 && at.x <= screen.x &&
            at.y <= screen.y)
          tell(*text, at);
      }
    }
  }

  void TapAt(engine::Vec2 at, int times) {
    // Says what lies under the point before it taps, as the tap itself may take that away. If
    // nothing is there, it taps all the same.
    const engine::Graphic* hit = engine::EventSystem::HitTest(at);
    std::cout << fmt::format("taps {:.0f} {:.0f}: {}\n", at.x, at.y, hit ? hit->Object().Name() : "nothing");
    for (int i = 0; i < times; ++i) {
      if (i > 0) Wait(0.05f);
      visitor->TapAt(at);
    }
  }
  /// The object of this name, or the uppermost text with these words.
  void Tap(const std::string& what, int times) {
    // An object of that name goes before any text. Among texts a part is enough, so "Shop" also
    // finds "Shopping"; each match replaces the one before, so the last one walked wins. Texts at
    // whose place nothing can be hit are passed over.
    if (const engine::Object* object = Visitor::Find(what)) return TapAt(Visitor::PlaceOf(*object), times);
    std::optional<engine::Vec2> place;
    EachText([&](const engine::Text& text, engine::Vec2 at) {
      if (text.text.find(what) != std::string::npos && engine::EventSystem::HitTest(at)) place = at;
    });
    if (place) return TapAt(*place, times);
    std::cout << "There is no " << what << "\n";
  }

  void See() {
    std::cout << Sight::Layer() << "\n";
    for (const Target& target : Sight::Targets())
      std::cout << fmt::format("  {:4.0f} {:4.0f} {}{}\n", target.place.x, target.place.y, target.name,
                               target.promises ? " *" : "");
  }
  void Read() {
    EachText([](const engine::Text& text, engine::Vec2 at) {
      std::string words = text.text;
      // Keeps each text on one line of the output, even if it has several on the screen.
      std::ranges::replace(words, '\n', '|');
      std::cout << fmt::format("  {:4.0f} {:4.0f} {}: {}\n", at.x, at.y, text.Object().Name(), words);
    });
  }

  /// What the servers hold of him, beside what the client believes.
  void CompareBags() {
    const ItemModel& bag = Singleton<ItemModel>::Ref();
    OnServers([&](sandbox::Change& change) {
      std::cout << fmt::format("coins {}, diamonds {}\n", sandbox::Held(change.player, Constant::CoinItemId),
                               sandbox::Held(change.player, Constant::DiamondItemId));
      // Goes by what the servers hold: with 5 there and no entry in the client, it prints that he
      // has 5 and the client says 0. An item that only the client believes in is not listed.
      for (const Protocol::BagItem& item : change.player.bagitems()) {
        const auto* shown = bag.GetItem(item.itemid());
        const int count = shown ? shown->num : 0;
        if (count != item.itemnum())
          std::cout << fmt::format("  item {}: he has {}, the client says {}\n", item.itemid(),
                                   item.itemnum(), count);
      }
    });
  }

  void OnServers(const std::function<void(sandbox::Change&)>& work) {
    servers.loop.Do(
        [&] { sandbox::Change::Make(servers, Singleton<PlayerModel>::Ref().AccountInfo.userId, work); });
  }
  /// By the real clock: a replay that pauses stops the game's.
  void Wait(float seconds) {
    constexpr float kOneFrame = 1e-6f;
    // A reference, so that it follows the clock as the frames go by; a copy would stand still and
    // the loop would not end. `end` is worked out once, at the start. Each turn asks for so little
    // time that it stays at about one frame.
    const double& now = client->world.Time.real_now;
    for (const double end = now + seconds; now < end && !visitor->Lost();) visitor->Watch(kOneFrame);
  }
  void EndBattle(bool wins) {
    servers.loop.Do([&] {
      const auto* place = servers.battles->Find(Singleton<PlayerModel>::Ref().AccountInfo.userId);
      // The seats are 0 and 1, so 1 - seat is the rival's: for a win from seat 1, seat 0 gives up.
      if (place && place->IsPlaying())
        sandbox::Battles::RoomPtr(place->room)->GiveUp(wins ? 1 - place->seat : place->seat);
      else
        std::cout << "He plays no battle\n";
    });
  }
  // Goes by whole seconds; a fraction is dropped, so 1.9 passes one.
  void Pass(float seconds) {
    servers.loop.Do([&] { servers.clock.Advance(static_cast<int>(seconds)); });
  }

  // Lifts every daily, weekly and monthly task to the goal that the tables give for its id. Only
  // the step in the saved state is set, and nothing is sent to the client from here.
  static void FinishTasks(sandbox::Change& change) {
    auto& tasks = *change.saved.mutable_pass_tasks();
    for (auto* sets : {tasks.mutable_daytasks(), tasks.mutable_weektasks(), tasks.mutable_monthtasks()})
      for (Protocol::ActiveTask& set : *sets)
        for (Protocol::Task& task : *set.mutable_tasks())
          task.set_step(sandbox::GoalOf(change.tables, task.id()));
  }

  // Kept here and not in the client, so that the language chosen by order still holds after a new
  // Start().
  std::string language_ = "English";
};

const std::vector<Obedient::Order>& Obedient::Orders() {
  using Words = const std::string&;
  using sandbox::Change;
  // Built once, at the first call. The function behind "help" calls Orders() again, but only when
  // it is run, and by then the table is complete.
  static const std::vector<Order> orders{
      {"help", "",
       [](Obedient&, Words) {
         for (const Order& order : Orders()) std::cout << fmt::format("  {:<8} {}\n", order.name, order.does);
       }},
      {"see", "what can be tapped; * is a lit button", [](Obedient& he, Words) { he.See(); }},
      {"read", "all texts", [](Obedient& he, Words) { he.Read(); }},
      {"picture", "FILE.png", [](Obedient&, Words file) { engine::SavePicture(file); }},
      {"tap", "NAME or words", [](Obedient& he, Words what) { he.Tap(what, 1); }},
      {"twice", "the same, hastily", [](Obedient& he, Words what) { he.Tap(what, 2); }},
      {"at", "X Y: taps there", [](Obedient& he, Words w) { he.TapAt({Numbers(w)[0], Numbers(w)[1]}, 1); }},
      {"drag", "X Y X Y",
       [](Obedient& he, Words words) {
         const auto n = Numbers(words);
         he.visitor->Drag({n[0], n[1]}, {n[2], n[3]});
       }},
      {"hold", "X Y X Y: rests there for a moment before it lets go",
       [](Obedient& he, Words words) {
         const auto n = Numbers(words);
         he.visitor->Drag({n[0], n[1]}, {n[2], n[3]}, [&] { he.Wait(0.8f); });
       }},
      {"type", "FIELD WORDS",
       [](Obedient& he, Words words) {
         // Only the first word is the field, so the words to type may have blanks among them.
         const size_t end = std::min(words.find(' '), words.size());
         const std::string field = words.substr(0, end);
         if (!Visitor::Find(field)) return void(std::cout << "There is no " << field << "\n");
         he.visitor->Type(field, words.substr(std::min(end + 1, words.size())));
       }},
      {"back", "the device's key",
       [](Obedient& he, Words) {
         engine::Input::Get().Tap(engine::Key::Back);
         // Lets some frames go by, in which the client can answer the key.
         he.Wait(0.1f);
       }},
      {"wait", "SECONDS", [](Obedient& he, Words words) { he.Wait(Numbers(words)[0]); }},
      {"bag", "what he has, and where the client differs", [](Obedient& he, Words) { he.CompareBags(); }},
      {"badges", "those in sight",
       [](Obedient&, Words) {
         for (const Target& target : Sight::Badges()) std::cout << "  " << target.name << "\n";
       }},
      {"faults", "what looks broken, and what the log complains about",
       [](Obedient& he, Words) {
         for (const std::string& fault : Sight::Faults()) std::cout << "  " << fault << "\n";
         for (const std::string& words : Sight::ForeignWords()) std::cout << "  foreign: " << words << "\n";
         std::cout << he.Complaints();
       }},
      {"give", "ITEM COUNT",
       [](Obedient& he, Words words) {
         const auto n = Numbers(words);
         he.OnServers([&](Change& change) { change.Give(static_cast<int>(n[0]), static_cast<int>(n[1])); });
       }},
      {"take", "ITEM COUNT",
       [](Obedient& he, Words words) {
         const auto n = Numbers(words);
         he.OnServers([&](Change& change) { change.Pay(static_cast<int>(n[0]), static_cast<int>(n[1])); });
       }},
      {"write", "a letter with draw tickets comes",
       [](Obedient& he, Words) {
         he.OnServers([](Change& change) {
           sandbox::Write(change.player,
                          {.title = "Hm", .content = "Hm", .items = {{Constant::CardPoolTicketItemId, 5}}},
                          change.Now());
         });
       }},
      {"tasks", "all those of the ticket are done, from the next login on",
       [](Obedient& he, Words) { he.OnServers(FinishTasks); }},
      {"run", "WON LOST: how his run in the arena stands, from the next login on",
       [](Obedient& he, Words words) {
         he.OnServers([n = Numbers(words)](Change& change) {
           Protocol::NewPeak& run = *change.player.mutable_newpeak();
           run.clear_battleresult();
           // Wins come first: "run 2 1" gives 1, 1, 0.
           for (int i = 0; i < n[0] + n[1]; ++i) run.add_battleresult(i < n[0] ? 1 : 0);
           run.set_currmultiple(std::max(1, run.currmultiple()));
           // The state is 2 while there are fewer than 7 wins and fewer than 3 losses, otherwise
           // 3: "run 2 1" leaves 2, while "run 7 0" and "run 4 3" give 3.
           run.set_currstate(n[0] < 7 && n[1] < 3 ? 2 : 3);
         });
       }},
      {"pass", "SECONDS, by the servers' clock",
       [](Obedient& he, Words words) { he.Pass(Numbers(words)[0]); }},
      {"win", "the battle that runs: his rival gives up", [](Obedient& he, Words) { he.EndBattle(true); }},
      {"lose", "the battle that runs: he gives up", [](Obedient& he, Words) { he.EndBattle(false); }},
      {"battle", "plays the one that runs to its end",
       [](Obedient& he, Words) {
         if (Screens::Get().Where() != Screens::Place::Battle)
           return void(std::cout << "He plays no battle\n");
         // Works through the same visitor, and with a callback that ignores what it is told.
         BattleVisitor(*he.visitor, [](const std::string&) {}).Play();
       }},
      {"break", "the line", [](Obedient& he, Words) { he.servers.game.CloseAll(); }},
      {"language", "Chinese or English",
       [](Obedient& he, Words name) {
         // Three steps: the member is for later starts, SetLang() for the client that runs now,
         // and the refresh for the layers that are already open.
         he.language_ = name;
         Singleton<SettingsController>::Ref().SetLang(name);
         LayerManager::RefreshAllLayer();
       }},
      {"start", "DAYS WIDTH HEIGHT: begins anew, so much later, in such a window",
       [](Obedient& he, Words words) { he.Start(words); }},
  };
  return orders;
}

TEST_F(Obedient, TapsAsHeIsTold) {
  // Keeps an ordinary run of all tests from waiting for orders on standard input.
  if (Wish("ORDERS").empty()) GTEST_SKIP() << "nobody gives orders";
  // Printed in the form in which another hand takes it from its environment, and flushed before
  // the start, so that it can be read early.
  std::cout << "JOIN=" << servers.centre.http.Port() << std::endl;
  Start();
  Obey();
}

}  // namespace
}  // namespace Game
