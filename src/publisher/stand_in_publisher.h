#pragma once

#include <cstddef>
#include <deque>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

namespace Game {

/// Plays the publisher on a device that has none, for trying and testing: knows accounts, links them and
/// moves them by codes, takes payments to the user centre, hears reports. Answers as the services do, to
/// QBSDK2BridgeCallback. The settings `publisherFails` and `publisherCancels` make it answer badly.
class StandInPublisher {
 public:
  StandInPublisher();
  std::string CallFunc(const std::string& module, const std::string& function, const std::string& json);

  /// What was reported lately, oldest first: "QBADReport.open {...}". Without tokens.
  void Hear(std::string report);
  const std::deque<std::string>& Reports() const { return reports_; }

 private:
  enum class Outcome { Good, Bad, Cancelled };
  static Outcome OutcomeOf(std::string_view function);

  std::string Combine(const std::string& function, const nlohmann::json& info);
  void Japanese(const std::string& function, const nlohmann::json& info);
  void Link(const std::string& kind);
  void Pay(const std::string& function, const nlohmann::json& info);
  /// Tells the game's servers of a payment until they answer, at most so many times.
  void Notify(const std::string& address, const std::string& payment, const std::string& order,
              const std::string& extra, int tries);
  void AnswerPayment(Outcome outcome, const std::string& order, const std::string& extra);
  void SignIn(Outcome outcome);

  // The account of this device is kept like its settings.
  static int Account();
  static void SetAccount(int number);
  /// Whoever signs out comes to another one, and from there back.
  static void SwitchAccount();
  static std::string NameOf(int account);
  static std::string MigrationCode(int account);
  /// 0: there is no such code.
  static int AccountOf(const std::string& code);

  std::deque<std::string> reports_;
};

}  // namespace Game
