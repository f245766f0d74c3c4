#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "net/download_model.h"

namespace Game {

/// Finds out after a web login whether bundles have to be updated, and asks the player. One for each check; a
/// new one ends the question for the list that the last one has sent.
class CheckDownloadMgr {
 public:
  /// False when the login can go on. After true the update has taken over, on routines of `host`.
  bool Start(engine::Component* host);
  static void StopDownload();
  /// After a failure of the update. Whoever has seen a few may also play without it, for as long as the game
  /// runs: a broken server or a full disk shall keep nobody out.
  static void AskToTryAgain(const std::string& message, std::function<void()> again,
                            std::function<void()> without = {});
  /// The resource server cannot give what it offers: that version is asked for again only after half a day.
  static void PutOff();
  /// An update is being looked for, or a dialog of it is open: no reconnect now.
  static bool IsAsking();
  /// Wipes what was downloaded when it does not fit the server's version; true when it did.
  bool CheckResVersionError();

  /// At start-up, before any bundle is loaded: another build wipes what the last one has downloaded.
  static void CheckAndClearAppVersion();
  static void ClearDownLoadRes();
  static bool HasDownloads();
  /// Throws away what was downloaded: it leads nobody into the game. Unless it has been damaged here, its
  /// version is not asked for again.
  static void RejectDownloads();
  /// At start-up, with the server list: true when the scene of the expansion package has been entered.
  static bool CheckObb();
  /// For the asset loader: fetches a bundle that could not be opened. The asset is there at a later load.
  static bool CheckNeedDownloadFile(std::string_view bundle);
  /// For the asset loader: one that has been downloaded but cannot be used goes, and the built-in one takes
  /// its place. If it has been damaged here, the next login fetches it again; if it came like that, only a
  /// later version does. False when it had not been downloaded.
  static bool DropBundle(std::string_view bundle);
  /// What the user centre is told when it wants to know about the downloads.
  static std::string DownloadDebugInfo();

 private:
  bool CheckUpgradeRes();
};

}  // namespace Game
