/*
 * Chooses two heroes of opposite teams and lets one speak after the other. Play drops the last
 * choice, sorts the table anew, looks for a dialogue written for a pair on the field, then for one
 * line for each of two random heroes, and otherwise runs the action at once. The Do methods store
 * a choice that the Play methods read, so a Play method needs a Do that returned true before it.
 * The count that Clear raises decides whether the answer still follows the first line.
 */
#include "battle/perform/hero_chat_tips_controller.h"

#include <algorithm>

#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/core/team.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "config/battle_tables.h"
#include "foundation/battle_end.h"
#include "foundation/singleton.h"

namespace Game {

namespace {

using PVP::RolePtr;
using PVP::TeamType;

HeroVoiceTipsController& Voices() {
  return Singleton<HeroVoiceTipsController>::Ref();
}

const AtBattleEnd kForgetHeroChatTipsController("HeroChatTipsController",
                                                [] { Singleton<HeroChatTipsController>::Ref().Clear(); });

}  // namespace

void HeroChatTipsController::Init() {
  constexpr int kSpecial = 1, kCommon = 2;  // dialogueType
  specialCfgChats_.clear();
  commonCfgChats_.clear();
  for (const auto& [id, row] : Cfg_BattleChat_JsonReader::DataInFile()) {
    if (row.dialogueType == kSpecial) specialCfgChats_.push_back(&row);
    if (row.dialogueType == kCommon) commonCfgChats_.push_back(&row);
  }
}

// Raising the count cuts a running dialogue short: the callback of its first line holds the old
// number, finds another and goes straight to its action.
void HeroChatTipsController::Clear() {
  ++dialogue_;
  specialChat_ = commonChat_[0] = commonChat_[1] = {};
}

void HeroChatTipsController::Play(PVP::Once action) {
  Clear();
  Init();  // the tables may have been read anew
  if (DoSpecialChat())
    PlaySpecialChat(std::move(action));
  else if (DoCommonChat())
    PlayCommonChat(std::move(action));
  else
    action();
}

void HeroChatTipsController::Stop(PVP::Once action) {
  Singleton<PvpSceneController>::Ref().StopAllHeroChatTips();
  action();
}

// The table's skin number is the hero's Id with a 0 behind it: Id 1023 is found by 10230.
RolePtr HeroChatTipsController::FindHeroBySkinID(TeamType eType, int heroSkinID) {
  if (const PVP::TeamPtr team = Battle().GetTeam(eType))
    for (const RolePtr& role : team->Roles)
      if (role->Id * 10 == heroSkinID) return role;
  return nullptr;
}

// Each side is tried as the left one, so a pair is found whichever team has which hero, and the
// left hero of the row speaks first.
bool HeroChatTipsController::DoSpecialChat() {
  std::vector<BattleHeroChat> found;
  for (const Cfg_BattleChat_JsonData* chat : specialCfgChats_)
    for (const TeamType first : PVP::kSides) {
      const RolePtr left = FindHeroBySkinID(first, chat->leftSkin);
      const RolePtr right =
          FindHeroBySkinID(first == TeamType::My ? TeamType::Other : TeamType::My, chat->rightSkin);
      if (left && right) found.push_back({left->CellId, right->CellId, chat});
    }
  // With an empty list, size() - 1 below would wrap round to the largest size_t.
  if (found.empty()) return false;
  specialChat_ = found[std::uniform_int_distribution<size_t>(0, found.size() - 1)(random_)];
  return true;
}

bool HeroChatTipsController::DoCommonChat() {
  const TeamType turn = Battle().CheckTurnMe() ? TeamType::My : TeamType::Other;
  const RolePtr speakers[] = {Battle().GetRandomRole(turn),
                              Battle().GetRandomRole(turn == TeamType::My ? TeamType::Other : TeamType::My)};
  for (size_t i = 0; i < 2; ++i) {
    if (!speakers[i]) return false;
    const auto line =
        std::ranges::find(commonCfgChats_, speakers[i]->Skin(), &Cfg_BattleChat_JsonData::leftSkin);
    if (line == commonCfgChats_.end()) return false;
    commonChat_[i] = {speakers[i]->CellId, "", *line};
  }
  return true;
}

void HeroChatTipsController::PlaySpecialChat(PVP::Once action) {
  const BattleHeroChat& chat = specialChat_;
  PlayLines({chat.cellIDLeft, chat.cfg->content1(), chat.cfg->voice1()},
            {chat.cellIDRight, chat.cfg->content2(), chat.cfg->voice2()}, std::move(action));
}

void HeroChatTipsController::PlayCommonChat(PVP::Once action) {
  const auto line = [](const BattleHeroChat& chat) {
    return Line{chat.cellIDLeft, chat.cfg->content1(), chat.cfg->voice1()};
  };
  PlayLines(line(commonChat_[0]), line(commonChat_[1]), std::move(action));
}

void HeroChatTipsController::PlayLines(const Line& first, const Line& second, PVP::Once action) {
  // The second line and the action are copied, since the references may be gone when the first
  // line ends.
  Voices().PlayHeroChat(first.cell, first.words, first.voice, [this, second, action, dialogue = dialogue_] {
    if (dialogue == dialogue_)
      Voices().PlayHeroChat(second.cell, second.words, second.voice, action);
    else
      action();  // it was cut short
  });
}

}  // namespace Game
