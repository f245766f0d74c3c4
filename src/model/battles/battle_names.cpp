/*
 * Finds a battle type in a fixed table and returns its text in the player's language. The table
 * holds keys rather than texts, so the words are looked up at each call. A flag in the row decides
 * whether the text is the whole name or is first set into the common match format.
 */
#include "model/battles/battle_names.h"

#include <algorithm>
#include <iterator>

#include "foundation/language_mgr.h"
#include "foundation/text_format.h"

namespace Game {

namespace {

struct Name {
  PVP::BattleType type;
  const char* key;
  // False unless a row says otherwise, so rows with two values stand for whole names.
  bool is_match = false;  // the text names only the kind of match
};

// The search takes the first row that fits, so a type should stand here once; the order is
// otherwise free.
constexpr Name kNames[] = {{PVP::BattleType::Training, "UI_BattleType_Info1"},
                           {PVP::BattleType::PVPFriend, "common_battleType_vs_standard", true},
                           {PVP::BattleType::Standard, "UI_BattleType_Info2"},
                           {PVP::BattleType::Peak, "UI_BattleType_Info3"},
                           {PVP::BattleType::Ranking, "UI_BattleType_Info4"},
                           {PVP::BattleType::PracticeTraninig, "UI_BattleType_Info6"},
                           {PVP::BattleType::UnlimitVs, "common_battleType_vs_standard_unlimited", true},
                           {PVP::BattleType::ArenaVs, "common_battleType_vs_arena", true},
                           {PVP::BattleType::Psw_FairVs, "common_battleType_psw_vs_fair"},
                           {PVP::BattleType::Psw_UnlimitVs, "common_battleType_psw_vs_unlimited"},
                           {PVP::BattleType::Psw_ArenaVs, "common_battleType_psw_vs_arena"},
                           {PVP::BattleType::Activity_Battle, "UI_CommonActivity_Tip11"},
                           {PVP::BattleType::Arena2Vs, "common_battleType_vs_arena2", true},
                           {PVP::BattleType::Psw_Arena2Vs, "common_battleType_psw_vs_arena2"}};

}  // namespace

std::string NameOf(PVP::BattleType type) {
  // Compares only the type of each row. The end of the table means that there is no name, and has
  // to be ruled out before the key is read.
  const auto* name = std::ranges::find(kNames, type, &Name::type);
  if (name == std::end(kNames)) return {};
  const std::string text = LanguageMgr::LanguageUI(name->key);
  return name->is_match ? Format(LanguageMgr::LanguageUI("common_vs_match_format"), text) : text;
}

}  // namespace Game
