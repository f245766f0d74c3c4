#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "sandbox/battle/balance.h"
#include "sandbox/evenings.h"
#include "sandbox/sandbox.h"
#include "sandbox/start_player.h"
#include "sandbox/state.pb.h"
#include "sandbox/tables.h"
#include "sandbox/watch.h"

namespace {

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

/// One for each language: the lobby shows them after every battle until all are read.
std::vector<sandbox::UserCentre::Notice> Notices() {
  constexpr int kEvent = 2;
  return {{kEvent, "七日签到",
           "每天来一次，盖一枚章。盖满七枚，有一份大礼等着你。印章在大厅左边的横幅后面。\n\n"
           "后台须知：请把借走的左手手套还回来。\n\n兑换码，可以用一次：LANTERN\n\n祝演出愉快！",
           "Chinese"},
          {kEvent, "Seven Visits",
           "Come by every day and collect a stamp. Seven of them earn you something special. The stamps wait "
           "behind the banner in the lobby.\n\nHouse rules: please return the left glove that you have "
           "borrowed.\n\nA gift code, good for once: LANTERN\n\nEnjoy the show!",
           "English"}};
}

}  // namespace

int main(int argc, char** argv) {
  sandbox::Sandbox::Options options{.web_port = 10819,
                                    .game_port = 40004,
                                    .welcome = true,
                                    .tutorial = true,
                                    .midnight = sandbox::Clock::Place::Here};
  int battles = 0, evenings = 0;
  sandbox::Regular::Habits habits;
  std::set<std::string> testers;
  for (int i = 1; i < argc; i += 2) {
    const std::string_view name = argv[i];
    if (name == "--help" || name == "-h") {
      std::fputs(kHelp, stdout);
      return 0;
    } else if (name == "--buys") {
      habits.buys = true;
      --i;
    } else if (i + 1 == argc) {
      std::fprintf(stderr, "sandbox: %s needs a value\n", argv[i]);
      return 2;
    } else if (name == "--data") {
      options.data = argv[i + 1];
    } else if (name == "--accounts") {
      options.accounts = argv[i + 1];
    } else if (name == "--web-port") {
      options.web_port = static_cast<uint16_t>(std::atoi(argv[i + 1]));
    } else if (name == "--game-port") {
      options.game_port = static_cast<uint16_t>(std::atoi(argv[i + 1]));
    } else if (name == "--tester") {
      testers.insert(argv[i + 1]);
    } else if (name == "--rich") {
      options.rich.emplace_back(argv[i + 1]);
    } else if (name == "--pace") {
      options.battle_times.pace = static_cast<float>(std::atof(argv[i + 1]));
    } else if (name == "--tutorial") {
      options.tutorial = std::atoi(argv[i + 1]) != 0;
    } else if (name == "--release") {
      options.release = argv[i + 1];
    } else if (name == "--balance") {
      battles = std::atoi(argv[i + 1]);
    } else if (name == "--evenings") {
      evenings = std::atoi(argv[i + 1]);
    } else if (name == "--seed") {
      habits.seed = static_cast<unsigned>(std::atoi(argv[i + 1]));
    } else {
      std::fprintf(stderr, "sandbox: unknown option %s; --help names them all\n", argv[i]);
      return 2;
    }
  }
  try {
    if (sandbox::Tables(options.data).Rows("Cfg_Hero_Json").empty())
      throw std::runtime_error("--data needs the folder that the packer writes: no tables in '" +
                               options.data.string() + "'");
    if (battles > 0) {
      const sandbox::Tables tables(options.data);
      const sandbox::battle::Rules rules(tables);
      std::fputs(sandbox::battle::Balance(rules, battles).c_str(), stdout);
      sandbox::SavedAccount beginner;
      sandbox::StartPlayer(beginner, tables, static_cast<int>(std::time(nullptr)));
      const sandbox::battle::Room::Guest guest = sandbox::battle::GuestOf(beginner.player());
      constexpr int kForEachCareer = 200;  // so that all careers together take as many battles
      std::fputs(
          sandbox::battle::Careers(rules, tables, guest, std::max(1, battles / kForEachCareer)).c_str(),
          stdout);
      std::fputs(sandbox::battle::Acts(rules, tables, battles).c_str(), stdout);
      return 0;
    }
    if (evenings > 0) {
      std::fputs(sandbox::Evenings(options.data, habits, evenings, options.accounts).Text().c_str(), stdout);
      return 0;
    }
    const auto tell = [](sandbox::Watch::Ports ports) {
      std::printf("web %d\ngame %d\n", ports.web, ports.game);
      std::fflush(stdout);
    };
    sandbox::Watch watch(options.accounts);
    const auto others = watch.IsOnDuty() ? std::nullopt : watch.Running();
    if (others) {
      tell(*others);
      watch.Relieve();
      options.web_port = others->web;  // whoever still plays finds the new ones in the same place
      options.game_port = others->game;
    }
    options.prepare = [&](sandbox::Sandbox& servers) {
      servers.accounts.testers = testers;
      servers.centre.answers.servers = {{1, "灯街 · Lamp Street"}};
      servers.centre.answers.notices = Notices();
    };
    sandbox::Sandbox servers(options);
    const sandbox::Watch::Ports ports{servers.centre.http.Port(), servers.game.Port()};
    watch.Tell(ports);
    if (!others) tell(ports);
    asio::io_context stop;
    asio::signal_set signals(stop, SIGINT, SIGTERM);
    signals.async_wait([](const asio::error_code&, int) {});
    stop.run();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "sandbox: %s\n", error.what());
    return 1;
  }
}
