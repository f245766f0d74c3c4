#pragma once

#include <random>
#include <string>
#include <vector>

#include "battle/core/battle_types.h"
#include "battle/core/once.h"

namespace Game {

struct Cfg_BattleChat_JsonData;

/// At the beginning of a battle two heroes exchange a few words: some pairs have a dialogue of their own,
/// others say what they say to anybody. `Singleton<HeroChatTipsController>`.
class HeroChatTipsController {
 public:
  struct BattleHeroChat {
    std::string cellIDLeft, cellIDRight;
    const Cfg_BattleChat_JsonData* cfg = nullptr;
  };

  /// Sorts the table.
  void Init();
  /// `action` when the last word is spoken; at once when nobody has anything to say.
  void Play(PVP::Once action);
  void Stop(PVP::Once action);
  void Clear();

  bool DoSpecialChat();  // finds a pair that knows each other
  bool DoCommonChat();

 private:
  using Chats = std::vector<const Cfg_BattleChat_JsonData*>;
  void PlaySpecialChat(PVP::Once action);
  void PlayCommonChat(PVP::Once action);
  struct Line {
    std::string cell, words, voice;
  };
  void PlayLines(const Line& first, const Line& second, PVP::Once action);
  static PVP::RolePtr FindHeroBySkinID(PVP::TeamType eType, int heroSkinID);

  Chats specialCfgChats_, commonCfgChats_;  // of two who know each other, and of anybody
  BattleHeroChat specialChat_;
  BattleHeroChat commonChat_[2];  // who speaks first, and who answers
  int dialogue_ = 0;              // counts them, so that one that was stopped does not go on
  std::minstd_rand random_{std::random_device{}()};
};

}  // namespace Game
