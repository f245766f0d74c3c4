/*
 * Plays one visit from the login to the first battle and back home, and saves numbered pictures on
 * the way. SignIn and Fight share one Visitor, who waits for objects by name and taps them, and
 * one Album. They do not check each step: once the visitor is lost, his waits and taps return at
 * once and the album takes no more pictures, so the rest runs through quickly. Tour then prints
 * the slowest frames and sums up the outcome.
 */
#include "app/tour.h"

#include <fmt/format.h>

#include <cstdio>
#include <set>
#include <string>

#include "app/battle_visitor.h"
#include "app/newcomer.h"
#include "app/visitor.h"
#include "engine/assets/late_reader.h"
#include "engine/graphics/render_texture.h"
#include "engine/ui/image.h"
#include "foundation/singleton.h"
#include "model/player/player_model.h"
#include "model/player/tutorial_model.h"
#include "net/download_model.h"

namespace Game {

namespace {

/// Saves a picture of every station, in their order.
class Album {
 public:
  Album(Visitor& visitor, std::filesystem::path folder) : visitor_(visitor), folder_(std::move(folder)) {
    std::filesystem::create_directories(folder_);
  }

  /// As it is right now; only once of each name.
  void Picture(const std::string& name) {
    // Lost is asked first, so that no name is used up without a picture.
    if (visitor_.Lost() || !taken_.insert(name).second) return;
    // The name is already counted, so numbers begin at 01: "login" as the first becomes
    // "01_login.png".
    const std::filesystem::path picture = folder_ / fmt::format("{:02}_{}.png", taken_.size(), name);
    // One picture that fails makes the whole tour fail, but the later ones are still tried.
    drawn_ &= engine::SavePicture(picture.string());
    const size_t unpacked = engine::LateReader::Get().Unpacked() >> 20;
    std::printf("%s  %zu MB of pictures unpacked\n", picture.c_str(), unpacked);
    // Shows the line at once, even where the output goes into a pipe or file.
    std::fflush(stdout);
    // Frames from here on are reported as coming after this picture.
    visitor_.where = name;
  }
  /// Once all has come to rest.
  void Station(const std::string& name, float seconds = 1.2f) {
    visitor_.Watch(seconds);
    Picture(name);
  }
  bool IsDrawn() const { return drawn_; }

 private:
  Visitor& visitor_;
  std::filesystem::path folder_;
  std::set<std::string> taken_;
  bool drawn_ = true;
};

bool IsIn() {
  return Singleton<PlayerModel>::Ref().AccountInfo.userId > 0;
}

/// Where one is offered, it comes before the game.
void TakeUpdate(Visitor& visitor, Album& album) {
  const auto is_offered = [] { return !Singleton<DownloadModel>::Ref().FileInfos.empty(); };
  // Whichever comes first ends the wait: without an update the sign-in goes straight through.
  visitor.WaitUntil("the theatre's door", [&] { return IsIn() || is_offered(); });
  if (!is_offered()) return;
  album.Station("update", 0.6f);
  visitor.Tap("OkBtn");
  visitor.WaitUntil("the progress of the update", [] {
    const engine::Object* bar = Visitor::Find("ProgressBar");
    // Waits until the bar is more than 0.3 full, so that the picture shows it on its way.
    return bar && bar->Get<engine::Image>()->fill > 0.3f;
  });
  album.Picture("download");
  // Signing in starts again after the update. Tap waits for the button by itself.
  visitor.Tap("BtnStart");
}

void SignIn(Visitor& visitor, Album& album) {
  visitor.WaitFor("BtnStart");
  album.Station("login");
  visitor.Type("UserNameField", "Visitor");
  visitor.Tap("BtnStart");
  TakeUpdate(visitor, album);
  // After an update this waits for the second sign-in; otherwise the player is in already and it
  // returns at once.
  visitor.WaitUntil("the theatre's door", &IsIn);
  Newcomer newcomer(visitor, [&](const std::string& sight) { album.Picture(sight); });
  // Only newcomers have lessons to go through, but everybody has to arrive.
  if (Singleton<TutorialModel>::Ref().IsTutorialLevel() || Singleton<PlayerModel>::Ref().BaseInfo.isNewbie)
    newcomer.Learn();
  newcomer.Arrive();
}

void Fight(Visitor& visitor, Album& album) {
  visitor.Watch(0.5f);
  visitor.Tap("PortraitArea");
  album.Station("lobby", 0.9f);
  visitor.Tap("StartBtn");
  const auto are_found = [] { return Visitor::Find("MyItemArr") != nullptr; };
  // Includes the rival already found: matching may be over before anyone has looked.
  const auto is_matching = [&] { return are_found() || Visitor::Find("RivalBust"); };
  visitor.WaitUntil("the way to a battle", [&] { return is_matching() || Visitor::Find("BtnFight"); });
  // The lineups are a stop only where they appear; without them the way leads straight to
  // matching.
  if (!is_matching()) {
    album.Station("lineups");
    visitor.Tap("BtnFight");
  }
  visitor.WaitUntil("a rival", is_matching);
  // Left out when the rival is there already. Later pictures then get lower numbers.
  if (!are_found()) album.Station("matching", 0.3f);
  visitor.WaitUntil("the rival", are_found);
  album.Station("rivals", 1);
  BattleVisitor(visitor, [&](const std::string& sight) { album.Picture(sight); }).Play();
  visitor.WaitFor("PanelRewardInfo");
  album.Station("result", 4.5f);
  // Both lead on from the result; the bow is preferred where it is offered.
  visitor.Tap(Visitor::Find("BowBtn") ? "BowBtn" : "LeaveBtn");
  const auto is_rank_shown = [] { return Visitor::Find("RankStarPrefab") != nullptr; };
  visitor.WaitUntil("what comes next", [&] { return is_rank_shown() || Visitor::Find("HomeBtn"); });
  // The rank comes up only sometimes, and has to be closed before the home button can be reached.
  if (is_rank_shown()) {
    album.Station("rank", 2.5f);
    visitor.Tap("CloseBtn");
  }
  visitor.WaitFor("HomeBtn");
  album.Station("details", 2);
  visitor.Tap("HomeBtn");
  visitor.WaitFor("StartBtn");
  album.Station("home_again");
}

}  // namespace

bool Tour(Client& client, const std::filesystem::path& folder) {
  Visitor visitor(client);
  Album album(visitor, folder);
  SignIn(visitor, album);
  Fight(visitor, album);
  std::printf("The frames in which the game worked longest, drawing aside:\n");
  for (const Visitor::Work& work : visitor.Slowest())
    std::printf("%6.1f ms  after %s\n", work.milliseconds, work.where.c_str());
  std::printf("The longest frame on the wall's clock: %.0f ms after %s\n", visitor.Longest().milliseconds,
              visitor.Longest().where.c_str());
  // A visit that came through still counts as failed if a single picture could not be saved.
  return album.IsDrawn() && !visitor.Lost();
}

}  // namespace Game
