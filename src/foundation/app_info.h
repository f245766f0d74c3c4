#pragma once

#include <string>
#include <string_view>

namespace Game {

/// What this build is, and the settings a start may change: `AppInfo::Set("loginUrl", "10.0.0.2")`, or
/// `--loginUrl=10.0.0.2` on the command line. Settings are read when they are used, so change them before
/// anything starts.
struct AppInfo {
  inline static const std::string ApplicationIdentifier = "com.vorlen.wendmark";
  inline static const std::string BundleVersion = "2.1";
  inline static const std::string BuildDatae = "2021/10/14";

  inline static std::string SvnVersion = "30014";
  /// A screen is being tried: every warning counts.
  inline static bool Rehearsal = false;
  inline static std::string BuildType = "Release";  // "debug" in any letter case makes a debug build
  inline static std::string obb = "0";              // "0": no expansion package

  // The user centre.
  inline static std::string loginScheme = "http";
  inline static std::string loginUrl = "127.0.0.1";  // its host
  inline static int loginPort = 10819;

  // The publisher's services.
  inline static bool publisherSdk = false;  // without them the typed name is the account
  inline static bool publisherPay = false;  // payments only, for accounts that are typed
  inline static int publisherArea = 2;      // 1 China, 2 overseas, 3 Japan, whose edition differs
  /// What a device without a publisher plays badly: "doLogin doPay", by the functions' names.
  inline static std::string publisherFails, publisherCancels;

  // What the reports of others know this game by; none: nothing is sent there.
  inline static std::string attributionApp, attributionActive, attributionRegister, attributionLogin,
      attributionIncome;
  inline static std::string analyticsKey;

  /// Set: resource updates must be signed by the owner of this Ed25519 public key (base64).
  inline static std::string updateKey;

  static bool IsDebug();

  /// False, with a warning, when there is no such setting or the value does not fit.
  static bool Set(std::string_view name, std::string_view value);
  /// Takes every `--name=value`; other arguments are left to the caller.
  static void ReadCommandLine(int count, const char* const* arguments);
};

}  // namespace Game
