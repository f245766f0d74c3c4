#include "config/hero_tables.h"

#include <fmt/format.h>

#include "config/desc_expression.h"
#include "config/reader_entry.h"
#include "config/skill_tables.h"
#include "config/skin_tables.h"
#include "config/split.h"
#include "engine/core/log.h"
#include "foundation/tables.h"
#include "foundation/text_format.h"

namespace Game {

DESCRIBED(Cfg_Hero_JsonData)
DESCRIBED(Cfg_HeroLvUp_JsonData)
DESCRIBED(Cfg_HeroTalent_JsonData)
DESCRIBED(Cfg_HeroTalentConsume_JsonData)
DESCRIBED(Cfg_TriggerVoice_JsonData)

namespace {

constexpr std::string_view kRareNames[] = {"common_???", "common_normal", "common_rare", "common_epic",
                                           "common_legend"};
constexpr std::string_view kTypeNames[] = {"common_???",   "common_defense", "common_physic",
                                           "common_magic", "common_assist",  "common_expert"};

template <size_t N>
std::string NameOf(const std::string_view (&names)[N], int index) {
  return LanguageMgr::LanguageUI(names[index > 0 && index < static_cast<int>(N) ? index : 0]);
}

}  // namespace

std::string RareName(int rare) {
  return NameOf(kRareNames, rare);
}

std::string Cfg_Hero_JsonData::GetRareName() const {
  return RareName(rare);
}
std::string Cfg_Hero_JsonData::GetHeroTypeName() const {
  return NameOf(kTypeNames, heroType);
}

std::string Cfg_Hero_JsonData::GetHeroCV() const {
  const std::string language =
      LanguageMgr::GetLanguageShort(Singleton<LanguageMgr>::Ref().GetVocalLanguage());
  std::string key = hero_cv;
  for (size_t at = key.find("{0}"); at != key.npos; at = key.find("{0}", at + language.size()))
    key.replace(at, 3, language);
  return LanguageMgr::Language(key);
}

void Cfg_Hero_JsonData::Refresh() {
  if (skills.empty() || skillUnlockLv.empty()) return;
  const auto ids = Split(skills, ';');
  const auto levels = Split(skillUnlockLv, ';');
  if (ids.size() != levels.size())
    return engine::LogWarning("Hero Table Error at Hero name:{}, skills no match with skillUnlockLv",
                              hero_name());
  for (size_t i = 0; i < ids.size(); ++i) {
    const auto id = ParseInt(ids[i]);
    const auto level = ParseInt(levels[i]);
    if (!id)
      engine::LogWarning("Hero Table Error at Hero name:{}, TryParse skillID error! skillID = {}",
                         hero_name(), ids[i]);
    else if (!level)
      engine::LogWarning("Hero Table Error at Hero name:{}, TryParse skillUnlockLv error! skillID = {}",
                         hero_name(), levels[i]);
    else if (!SkillIdToUnlockLv.emplace(*id, *level).second)
      engine::LogWarning("Hero Table Error at Hero name:{}, skillID = {} redefined!", hero_name(), *id);
  }
}

#define FROM_SKIN(getter, value)                                       \
  std::string Cfg_Hero_JsonData::getter(int skinID) const {            \
    const auto* skin = Cfg_HeroSkin_JsonReader::Find(skinID, hero_id); \
    if (!skin) skin = Cfg_HeroSkin_JsonReader::Find(0, hero_id);       \
    return skin ? skin->value : std::string();                         \
  }
FROM_SKIN(GetModel, model)
FROM_SKIN(GetUIem, uiem)
FROM_SKIN(GetSkinProtrait, skinProtrait)
FROM_SKIN(GetThinkingVoice, thinkingVoice())
FROM_SKIN(GetTimingVoice, timingVoice())
FROM_SKIN(GetManaVoice, manaVoice())
FROM_SKIN(GetBanningVoice, banningVoice())
FROM_SKIN(GetReadyVoice, readyVoice())
FROM_SKIN(GetThinkingWords, thinkingWords())
FROM_SKIN(GetTimingWords, timingWords())
FROM_SKIN(GetManaWords, manaWords())
FROM_SKIN(GetBanningWords, banningWords())
FROM_SKIN(GetReadyWords, readyWords())
FROM_SKIN(GetDieVoice, dieVoice())
FROM_SKIN(GetHitVoice1, hit1Voice())
FROM_SKIN(GetHitVoice2, hit2Voice())
FROM_SKIN(GetHitVoice3, hit3Voice())
FROM_SKIN(GetSuperSkillPortrait, superSkillPortrait)
FROM_SKIN(GetPeakPortrait, peakPortrait)
FROM_SKIN(GetBattleLifeIcon, battleLifeIcon)
FROM_SKIN(GetBattleSettlementIcon, battleSettlementIcon)
FROM_SKIN(GetVsProtraitVoice, vsProtrait)
#undef FROM_SKIN

std::vector<int> Cfg_Hero_JsonReader::GetOwerSkillIDList(int heroID, bool derivativeSkill) {
  const Cfg_Hero_JsonData* hero = GetConfig(heroID);
  if (!hero) return {};
  std::vector<int> ids = SplitInts(hero->skills);
  if (derivativeSkill)
    for (int id : SplitInts(hero->derivedSkill)) ids.push_back(id);
  return ids;
}

std::vector<int> Cfg_Hero_JsonReader::GetRankUnlockHeroIdList(int rankGrade) const {
  const auto found = RankUnlockHeroCfgId.find(rankGrade);
  return found == RankUnlockHeroCfgId.end() ? std::vector<int>{} : found->second;
}

Cfg_HeroLvUp_JsonReader::Cfg_HeroLvUp_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [id, row] : Rows()) {
      HeroIdToList[row.hero_id].push_back(&row);
      const auto [highest, is_new] = HeroIdToMaxLv.emplace(row.hero_id, row.heroLv);
      if (!is_new && highest->second < row.heroLv) highest->second = row.heroLv;
    }
  });
}

std::vector<const Cfg_HeroLvUp_JsonData*> Cfg_HeroLvUp_JsonReader::GetHeroLvUps(int heroId) const {
  const auto found = HeroIdToList.find(heroId);
  return found == HeroIdToList.end() ? std::vector<const Cfg_HeroLvUp_JsonData*>{} : found->second;
}

int Cfg_HeroLvUp_JsonReader::GetHeroMaxLv(int heroId) const {
  const auto found = HeroIdToMaxLv.find(heroId);
  return found == HeroIdToMaxLv.end() ? 0 : found->second;
}

std::string Cfg_HeroTalent_JsonData::GetTalentDescription() const {
  return DescriptionAt(LevelReached ? LevelReached(heroId) : nullptr);
}

std::string Cfg_HeroTalent_JsonData::DescriptionAt(const Cfg_HeroLvUp_JsonData* level) const {
  TalentExpressionParam input{.CfgSkillDefine = this};
  if (level) {
    input.CurAtk = level->attack;
    input.CurHp = input.MaxHp = level->hpMax;
  }
  return TalentDescExpression::RunParameterExpr(input);
}

std::vector<int> Cfg_HeroTalent_JsonReader::GetSkillList(int talentID) {
  const Cfg_HeroTalent_JsonData* talent = GetConfig(talentID);
  if (!talent) return {};
  std::vector<int> ids = talent->skill.empty()
                             ? Cfg_Hero_JsonReader::GetOwerSkillIDList(talent->heroId, false)
                             : SplitInts(talent->skill);
  for (int id : SplitInts(talent->derivedSkill)) ids.push_back(id);
  return ids;
}

namespace {

/// Cards that no talent brings: unknown ones, those of a choice, and the hero's ordinary ones.
bool IsOrdinary(int skillID, int heroID) {
  const auto* skill = Cfg_SkillDefine_JsonReader::GetConfig(skillID);
  if (!skill || skill->skill_type == static_cast<int>(SkillType::SELECTION)) return true;
  return Contains(Cfg_HeroTalent_JsonReader::GetHeroSkillList(heroID), skillID);
}

}  // namespace

bool Cfg_HeroTalent_JsonReader::TryGetHeroTalentBySkill(std::string_view skillStr, int heroID,
                                                        const Cfg_HeroTalent_JsonData*& talentCfg) {
  talentCfg = nullptr;
  const auto id = ParseInt(skillStr);
  if (!id || IsOrdinary(*id, heroID)) return false;
  for (const auto& [talent, row] : DataInFile()) {
    if (row.heroId != heroID) continue;
    if (!Contains(SplitInts(row.skill), *id) && !Contains(SplitInts(row.derivedSkill), *id)) continue;
    talentCfg = &row;
    return true;
  }
  return false;
}

bool Cfg_HeroTalent_JsonReader::TryGetHeroTalentBySkill(int skillID, int heroID, int talentID,
                                                        const Cfg_HeroTalent_JsonData*& talentCfg) {
  talentCfg = IsOrdinary(skillID, heroID) ? nullptr : GetConfig(talentID);
  return talentCfg != nullptr;
}

int Cfg_HeroTalentConsume_JsonReader::GetTalentConsumeNum(int cfgID, int heroID) {
  const Cfg_HeroTalentConsume_JsonData* cost = GetConfig(cfgID);
  if (!cost) return 0;
  const Cfg_Hero_JsonData* hero = Cfg_Hero_JsonReader::GetConfig(heroID);
  switch (hero ? hero->rare : 1) {
    case 1:
      return cost->bronzeCardConsume;
    case 2:
      return cost->silverCardConsume;
    case 3:
      return cost->goldCardConsume;
    default:
      return 0;
  }
}

Cfg_TriggerVoice_JsonReader::Cfg_TriggerVoice_JsonReader() {
  finishInitCallback.push_back([this] {
    for (const auto& [id, row] : Rows()) layerTypeDicVoiceData[row.layerType].push_back(&row);
  });
}

std::vector<const Cfg_TriggerVoice_JsonData*> Cfg_TriggerVoice_JsonReader::GetLayerVoiceNoteList(
    int layerType, int condition) const {
  std::vector<const Cfg_TriggerVoice_JsonData*> lines;
  const auto group = layerTypeDicVoiceData.find(layerType);
  if (group != layerTypeDicVoiceData.end())
    for (const auto* row : group->second)
      if (row->triggerNode == condition) lines.push_back(row);
  return lines;
}

static const CfgReaders kHeroTables{CFG_READER(Hero), CFG_READER(HeroLvUp), CFG_READER(HeroTalent),
                                    CFG_READER(HeroTalentConsume), CFG_READER(TriggerVoice)};

}  // namespace Game
