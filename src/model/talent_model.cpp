/*
 * Tracks which talents the heroes have learned and works out what the next ones cost. Init makes a
 * locked entry for each configured talent whose hero exists, and Parse then writes the server's
 * states over these entries. Init has to come first, because Parse creates no entries and Init
 * would wipe the states again. The counts and prices combine those states with the config tables.
 */
#include "model/talent_model.h"

#include <algorithm>

#include "config/hero_tables.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "model/item_model.h"
#include "net/login_data.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

static const AtLogin kTalents("TalentModel.Init",
                              [](const Protocol::response1002&) { Singleton<TalentModel>::Ref().Init(); });
static const AtLogout kForget("TalentModel", [] { Singleton<TalentModel>::Ref().Clear(); });

void TalentModel::Init() {
  Clear();
  for (const auto& [id, talent] : Cfg_HeroTalent_JsonReader::DataInFile())
    if (Cfg_Hero_JsonReader::GetConfig(talent.heroId)) talents_.emplace(id, Talent{id, talent.heroId});
}

int TalentModel::Parse(const google::protobuf::RepeatedPtrField<Protocol::Talent>& talents) {
  int in_use = 0;
  for (const Protocol::Talent& talent : talents) {
    const auto state = static_cast<TalentState>(talent.state());
    // Noted before the lookup, so a talent in use is returned even if the tables do not have it.
    if (state == TalentState::InUse) in_use = talent.talentid();
    const auto known = talents_.find(talent.talentid());
    if (known == talents_.end()) continue;
    known->second.State = state;
    known->second.ForgottenTime = talent.forget();
  }
  return in_use;
}

int TalentModel::GetHeroLearnedTalentNum(int heroID) const {
  return static_cast<int>(std::ranges::count_if(talents_, [&](const auto& entry) {
    return entry.second.HeroID == heroID && entry.second.State != TalentState::Locked;
  }));
}

int TalentModel::GetHeroMaxTalentNum(int heroID) {
  return static_cast<int>(std::ranges::count_if(
      Cfg_HeroTalent_JsonReader::DataInFile(),
      [&](const auto& row) { return row.second.heroId == heroID && row.second.visible == 1; }));
}

int TalentModel::GetLearningNextTalentConsumeNum(int heroID) const {
  const int learned = GetHeroLearnedTalentNum(heroID);
  return learned < GetHeroMaxTalentNum(heroID)
             ? Cfg_HeroTalentConsume_JsonReader::GetTalentConsumeNum(learned + 1, heroID)
             : 0;
}

int TalentModel::GetHeroUnlockableTalentNum(int heroID) const {
  const Cfg_Hero_JsonData* hero = Cfg_Hero_JsonReader::GetConfig(heroID);
  const ItemModel::Item* held =
      hero ? Singleton<ItemModel>::Ref().GetItem(hero->talentStoneConsume) : nullptr;
  // An unknown hero, or one whose stones the player has no record of, gives 0.
  if (!held) return 0;
  int affordable = 0;
  int stones = held->num;
  const int all = GetHeroMaxTalentNum(heroID);
  // Spends the stones on paper only. With 5 stones and prices of 2, 3 and 4, the first leaves 3,
  // the second leaves 0, and the answer is 2.
  for (int next = GetHeroLearnedTalentNum(heroID) + 1; next <= all && stones > 0; ++next) {
    const int price = Cfg_HeroTalentConsume_JsonReader::GetTalentConsumeNum(next, heroID);
    if (stones < price) continue;
    stones -= price;
    ++affordable;
  }
  return affordable;
}

bool TalentModel::CanForgetTalent(int talentID, bool trialMode) const {
  const auto talent = talents_.find(talentID);
  const Cfg_HeroTalent_JsonData* cfg = Cfg_HeroTalent_JsonReader::GetConfig(talentID);
  if (trialMode || !cfg || talent == talents_.end() || talent->second.State == TalentState::Locked)
    return false;
  // The start of a period serves as its name: if it equals ForgottenTime, this period's chance is
  // used up, and a later period has another start.
  return Singleton<TimeTools>::Ref().IsDuringPeriod(cfg->talentForgetStart, cfg->talentForgetEnd) &&
         talent->second.ForgottenTime != cfg->talentForgetStart;
}

}  // namespace Game
