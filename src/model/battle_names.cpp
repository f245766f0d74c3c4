/*
 * Turns a battle type into the words that players see, by way of a text key for each listed type.
 * Some keys hold a whole name, which is returned as it stands; others hold only the kind of match,
 * which is set into a format that they share.
 */
#include "model/battle_names.h"

#include "foundation/language_mgr.h"
#include "foundation/text_format.h"

namespace Game {

/// Of the battles with ranks, the text of their name; of the others, a text that names the match.
std::string NameOf(PVP::BattleType type) {
  // The format is itself looked up, so each language can place the kind where it belongs: "Match:
  // " before the place and "Arena" in it would give "Match: Arena".
  const auto match = [](const char* key) {
    return Format(LanguageMgr::LanguageUI("common_vs_match_format"), LanguageMgr::LanguageUI(key));
  };
  switch (type) {
    case PVP::BattleType::Training:
      return LanguageMgr::LanguageUI("UI_BattleType_Info1");
    case PVP::BattleType::PVPFriend:
      return match("common_battleType_vs_standard");
    case PVP::BattleType::Standard:
      return LanguageMgr::LanguageUI("UI_BattleType_Info2");
    case PVP::BattleType::Peak:
      return LanguageMgr::LanguageUI("UI_BattleType_Info3");
    case PVP::BattleType::Ranking:
      return LanguageMgr::LanguageUI("UI_BattleType_Info4");
    case PVP::BattleType::PracticeTraninig:
      return LanguageMgr::LanguageUI("UI_BattleType_Info6");
    case PVP::BattleType::UnlimitVs:
      return match("common_battleType_vs_standard_unlimited");
    case PVP::BattleType::ArenaVs:
      return match("common_battleType_vs_arena");
    // Unlike ArenaVs and UnlimitVs, the Psw types have whole names and must not go through
    // match().
    case PVP::BattleType::Psw_FairVs:
      return LanguageMgr::LanguageUI("common_battleType_psw_vs_fair");
    case PVP::BattleType::Psw_UnlimitVs:
      return LanguageMgr::LanguageUI("common_battleType_psw_vs_unlimited");
    case PVP::BattleType::Psw_ArenaVs:
      return LanguageMgr::LanguageUI("common_battleType_psw_vs_arena");
    case PVP::BattleType::Activity_Battle:
      return LanguageMgr::LanguageUI("UI_CommonActivity_Tip11");
    case PVP::BattleType::Arena2Vs:
      return match("common_battleType_vs_arena2");
    case PVP::BattleType::Psw_Arena2Vs:
      return LanguageMgr::LanguageUI("common_battleType_psw_vs_arena2");
    // A type without a case ends here with an empty text, so a new one stays nameless until it is
    // added above.
    default:
      return {};
  }
}

}  // namespace Game
