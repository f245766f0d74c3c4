#pragma once

#include <map>
#include <memory>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "tests/app/road.h"
#include "tests/app/wander/companion.h"
#include "tests/app/wander/memory.h"

namespace Game {

/// Who walks, and what he has behind him.
struct Life {
  std::string name;      // of the test
  int evenings = 0;      // that he has lived as Ava
  bool buys = false;     // with money, on these evenings
  bool learns = false;   // begins with the tutorial
  bool is_rich = false;  // has something on every screen
  bool is_poor = false;  // has neither coins nor diamonds
  /// Lines are cut, answers lost, days end at any moment; he taps twice and anywhere, in windows of all
  /// sizes.
  bool is_rough = false;
};

/// Somebody who taps on whatever can be tapped, what he has tried least first, and complains about what no
/// player should meet. The same account and seed walk the same way.
class Wanderer : public Road {
 protected:
  Wanderer(const Life& life, unsigned seed);
  ~Wanderer() override;

  void Walk(int taps);

 private:
  struct Step {
    std::string layer, does;
  };

  void Leave();
  void Open();
  void EmptyPurse();
  void SignIn();
  /// From the login, where only he himself may have brought him.
  void ComeBack();
  void WalkOn();
  static bool IsStillLit(const Target& button);
  bool Try(const Target& target);
  void TapAt(engine::Vec2 place);
  void Consider(engine::Vec2 place);
  void MeetTrouble();
  void Sleep();
  void SpoilAnswer();
  /// Until something has changed that does not move by itself.
  bool SeesEffect(const std::function<void()>& of);
  void PressBack();
  void GoBack();
  bool Scroll();

  /// A badge whose reason cannot be found, or that stays after it was seen, is a fault.
  void CheckBadges();
  /// Whether he has seen all that lies behind it.
  bool FollowBadge(const Target& badge);

  bool GoHome();
  void LookForExit(std::map<std::string, int>& tried);
  void Learn();
  void Fight();
  void GoToBattle();
  void PlayToTheEnd();
  bool IsPlaying();
  /// As players do. False when he doesn't play, or cannot.
  bool GiveUp();

  void Wait(float seconds);
  void PassDay();
  void MeetCompanion();
  std::vector<int> Requests();
  void Remember(const std::string& layer, const std::string& does);
  void LookForFaults();
  bool IsSomebodysOwn(const std::string& words);
  void Complain(const std::string& what);
  std::string Story(const std::string& what) const;

  const Life life_;
  const std::string account_;
  int me_ = 0;
  const unsigned seed_;
  std::string first_language_;  // later he has the one that he has chosen
  std::mt19937 random_;
  Memory memory_;
  std::unique_ptr<Companion> companion_;
  std::vector<Step> trail_;  // since he was at home
  bool wants_out_ = false;   // to the login
  std::unique_ptr<engine::LogRecorder> log_;
  size_t heard_of_ = 0;  // requests until he last looked for faults
  std::set<std::string> told_;
  std::set<std::string> scrolled_;
  int taps_ = 0;
  int met_ = 0;   // his friend, at this tap
  int days_ = 0;  // that have passed while he played
};

}  // namespace Game
