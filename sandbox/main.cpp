/*
 * Reads the command line and then does one of three things: it judges battles, lives through
 * evenings, or runs the servers until a signal comes. The options gather in one Wishes value, and
 * main makes sure that there are tables before it chooses; battles go before evenings, and with
 * neither the servers run. A lock on the accounts folder lets one process serve it at a time: a
 * later one prints the ports of the first, waits for its end and follows it on the same ports.
 * Exceptions end in main with code 1, unusable options with 2.
 */
#include <algorithm>
#include <charconv>
#include <csignal>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "config/hero_tables.h"
#include "engine/core/log.h"
#include "sandbox/battle/balance.h"
#include "sandbox/evenings/evenings.h"
#include "sandbox/player/start_player.h"
#include "sandbox/sandbox.h"
#include "sandbox/servers/accounts_lock.h"
#include "sandbox/servers/store.h"
#include "sandbox/state.pb.h"
#include "sandbox/tables.h"

namespace {

// Take and main read these options; a new one has to be added there and here.
constexpr const char* kHelp =
    R"(The stand-in servers of Wendmark: user centre, resources and game, on this machine only.

  sandbox --data FOLDER [...]   prints its ports and runs until it is stopped. Where others already run with these
                                accounts it prints theirs, and takes over when they end
    --data FOLDER               what build/release/pack has written
    --accounts FOLDER           keeps the players there; without it they are forgotten
    --web-port N --game-port N  0: any that is free
    --tutorial 0                new players stand in the lobby at once
    --tester NAME               may win his battles at once
    --rich NAME                 has something to show on every screen; several are friends
    --pace 0.5                  stretches or shortens the pauses in which people watch
    --release 2                 an update that players are asked to take first: the same assets, another version

  sandbox --data FOLDER --balance N
      plays N battles and prints which heroes, talents, equipment and items win, and how new players fare
  sandbox --data FOLDER --evenings N [--buys] [--seed N]
      lives N evenings of somebody who pays nothing, or something, and prints what they have brought him. With
      --accounts FOLDER he can be played on from there: his name is Ava
)";

/// One for each language: the lobby shows them after every battle until all are read. What was read is known
/// by its title, so that title is the same in every language.
std::vector<sandbox::UserCentre::Notice> Notices() {
  constexpr int kEvent = 2;
  constexpr const char* kTitle = "1, 2, 3, 4, 5, 6, 7!";
  return {
      {kEvent, kTitle,
       "七日签到：每天来一次，盖一枚章。盖满七枚，有一份大礼等着你。印章在大厅左边的横幅后面。\n\n"
       "后台须知：请把借走的左手手套还回来。\n\n兑换码，可以用一次：LANTERN\n\n祝演出愉快！",
       "Chinese"},
      {kEvent, kTitle,
       "Seven visits: come by every day and collect a stamp. Seven of them earn you something special. "
       "The stamps wait behind the banner in the lobby.\n\nHouse rules: please return the left glove that "
       "you have borrowed.\n\nA gift code, good for one use: LANTERN\n\nEnjoy the show!",
       "English"}};
}

/// What the command line asks for.
struct Wishes {
  // These hold unless the command line says otherwise. Serve replaces the ports again when it
  // follows another process.
  sandbox::Sandbox::Options options{.web_port = 10819,
                                    .game_port = 40004,
                                    .welcome = true,
                                    .tutorial = true,
                                    .midnight = sandbox::Clock::Place::Here};
  std::set<std::string> testers;
  int battles = 0, evenings = 0;  // to play and judge; with neither the servers run
  sandbox::Regular::Habits habits;
};

// The whole text must be a number that fits the type: "12" is taken, while "12x", " 12" and an
// empty text are refused.
template <class T>
bool Read(std::string_view text, T& number) {
  const char* last = text.data() + text.size();
  const auto [end, error] = std::from_chars(text.data(), last, number);
  return error == std::errc() && end == last;
}

/// False when there is no such option, or none with this value.
bool Take(std::string_view name, const std::string& value, Wishes& wishes) {
  sandbox::Sandbox::Options& options = wishes.options;
  // Options with a number return whether it could be read. The others take any text and reach the
  // end. When repeated, --tester and --rich add up; the rest keep the last value.
  if (name == "--web-port") return Read(value, options.web_port);
  if (name == "--game-port") return Read(value, options.game_port);
  if (name == "--pace") return Read(value, options.battle_times.pace);
  if (name == "--balance") return Read(value, wishes.battles);
  if (name == "--evenings") return Read(value, wishes.evenings);
  if (name == "--seed") return Read(value, wishes.habits.seed);
  if (name == "--data")
    options.data = value;
  else if (name == "--accounts")
    options.accounts = value;
  else if (name == "--tester")
    wishes.testers.insert(value);
  else if (name == "--rich")
    options.rich.push_back(value);
  else if (name == "--tutorial")
    options.tutorial = value != "0";
  else if (name == "--release")
    options.release = value;
  else
    return false;
  return true;
}

void JudgeBattles(const std::filesystem::path& data, int battles) {
  const sandbox::Tables tables(data);
  const sandbox::battle::Rules rules(tables);
  std::fputs(sandbox::battle::Balance(rules, battles).c_str(), stdout);
  // This beginner exists only in memory and is never put among the accounts.
  sandbox::SavedAccount beginner;
  sandbox::StartPlayer(beginner, tables, static_cast<int>(std::time(nullptr)));
  const sandbox::battle::Room::Guest guest = sandbox::battle::GuestOf(beginner.player());
  constexpr int kForEachCareer = 200;  // so that all careers together take as many battles
  // 1000 battles give 5 careers; fewer than 200 still give one.
  const int careers = std::max(1, battles / kForEachCareer);
  std::fputs(sandbox::battle::Careers(rules, tables, guest, careers).c_str(), stdout);
  std::fputs(sandbox::battle::Acts(rules, tables, battles).c_str(), stdout);
}

// AskForRich posts to this path and Serve answers it, possibly in two different processes, so both
// have to use the same one.
constexpr char kRichPage[] = "/sandbox/rich";

/// Those who run already know nothing of this command line.
void AskForRich(uint16_t port, const std::string& name) {
  // A failed connection does not throw: the stream is then in a failed state and the lines below
  // do nothing.
  asio::ip::tcp::iostream servers("127.0.0.1", std::to_string(port));
  const std::string body = "name=" + name;
  servers << "POST " << kRichPage << " HTTP/1.1\r\nContent-Length: " << body.size() << "\r\n\r\n"
          << body << std::flush;
  std::string answer;
  // Waits for the first line of the answer, which comes after the page has done its work. What it
  // says is not looked at.
  std::getline(servers, answer);
}

/// Until the program is stopped. Where others already run with these accounts, once they have ended.
void Serve(Wishes wishes) {
  sandbox::Sandbox::Options& options = wishes.options;
  const auto tell = [](sandbox::AccountsLock::Ports ports) {
    std::printf("web %d\ngame %d\n", ports.web, ports.game);
    // Output into a pipe is buffered, so without this whoever waits for the ports would not see
    // them while the program runs.
    std::fflush(stdout);
  };
  sandbox::Store::MustBeWritable(options.accounts);
  sandbox::AccountsLock lock(options.accounts);
  // Empty when the lock is ours, and also when nobody's ports could be had.
  const auto others = lock.IsOurs() ? std::nullopt : lock.Running();
  if (others) {
    // Asked before the ports are printed, so that whoever reads them finds these players prepared.
    for (const std::string& name : options.rich) AskForRich(others->web, name);
    tell(*others);
    // Blocks here until the other process is through; only then are servers of our own made.
    lock.WaitForIt();
    options.web_port = others->web;  // whoever still plays finds the new ones in the same place
    options.game_port = others->game;
  }
  // Set before the Sandbox is made, because its constructor gets these options. It refers to
  // wishes, which lives until the end of this function.
  options.prepare = [&](sandbox::Sandbox& servers) {
    servers.accounts.testers = wishes.testers;
    servers.centre.answers.servers = {{1, "灯街 · Lamp Street"}};
    servers.centre.answers.notices = Notices();
    servers.centre.pages[kRichPage] = [&servers](const sandbox::HttpRequest& request) {
      servers.MakeRich(request.Field("name"));
      return sandbox::HttpReply();
    };
  };
  sandbox::Sandbox servers(options);
  // Asked of the servers and not of the options, where 0 may stand for any free port.
  const sandbox::AccountsLock::Ports ports{servers.centre.http.Port(), servers.game.Port()};
  lock.Tell(ports);
  // After a takeover the ports have been printed already.
  if (!others) tell(ports);
  asio::io_context stop;
  // This context has no work but the wait for a signal, so run returns when one arrives. The
  // locals then go in reverse order: the servers end before the lock does.
  asio::signal_set signals(stop, SIGINT, SIGTERM);
  signals.async_wait([](const asio::error_code&, int) {});
  stop.run();
}

}  // namespace

int main(int argc, char** argv) {
  Wishes wishes;
  for (int i = 1; i < argc; ++i) {
    const std::string_view name = argv[i];
    // fputs returns a negative number on failure, so this exits with 0 when the help was printed
    // and with 1 otherwise.
    if (name == "--help" || name == "-h") return std::fputs(kHelp, stdout) < 0;
    // The only option besides help without a value, so it is handled before the next argument is
    // consumed.
    if (name == "--buys") {
      wishes.habits.buys = true;
      continue;
    }
    // A missing value becomes an empty one and is refused just like an unknown option.
    const std::string value = i + 1 < argc ? argv[++i] : "";
    if (value.empty() || !Take(name, value, wishes)) {
      std::fprintf(stderr, "sandbox: cannot make sense of %s %s; --help names all options\n", name.data(),
                   value.c_str());
      return 2;
    }
  }
  try {
    const std::filesystem::path& data = wishes.options.data;
    // Also catches a missing --data. Without this check everything below would start with no
    // heroes.
    if (sandbox::Tables(data).Rows<Game::Cfg_Hero_JsonReader>().empty())
      throw std::runtime_error("--data needs the folder that the packer writes: no tables in '" +
                               data.string() + "'");
    if (wishes.battles > 0)
      JudgeBattles(data, wishes.battles);
    else if (wishes.evenings > 0) {
      engine::SetLogLevel(engine::LogLevel::Warning);  // he asks for much that he doesn't get
      std::fputs(
          sandbox::Evenings(data, wishes.habits, wishes.evenings, wishes.options.accounts).Text().c_str(),
          stdout);
    } else
      Serve(std::move(wishes));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "sandbox: %s\n", error.what());
    return 1;
  }
}
