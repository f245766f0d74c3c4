/*
 * Keeps a record for each hero talent and turns the records into lists to choose from. Init fills
 * the map from the tables with the talents locked, then Parse lays the server's states over it;
 * Init has to run first, because Parse skips ids that the map lacks. Using and forgetting change
 * both the map and the inUseTalentID on the hero's card, and the two must agree. The lists share
 * one builder, List: OwnList shows the player's real progress, FreeList offers the visible talents
 * as available.
 */
#include "model/cards/talent_model.h"

#include <algorithm>

#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/language_mgr.h"
#include "foundation/running_battle.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "model/cards/card_model.h"
#include "model/player/item_model.h"
#include "net/login_data.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

static const AtLogin kTalents("TalentModel.Init",
                              [](const Protocol::response1002&) { Singleton<TalentModel>::Ref().Init(); });
static const AtLogout kForgetTalentModel("TalentModel", [] { Singleton<TalentModel>::Ref().Clear(); });

namespace {

constexpr const char* DEFAULT_TALENT_ICON = "UI_Common_Talent_IconDefault";

std::shared_ptr<HeroCard> HeroOf(int heroID) {
  return std::dynamic_pointer_cast<HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(heroID));
}

int CostumeOf(int heroID) {
  const auto hero = HeroOf(heroID);
  return hero ? hero->activeSkinID : 0;
}

/// All entries of a hero; `fill` gives each talent its state and its description, or leaves it out.
CollectingItems List(int heroID, int skinID, int inUse, const std::function<bool(TalentItem&)>& fill) {
  const auto first = std::make_shared<TalentItem>();
  first->IconPath = LoadConfigMgr::GetResourceCode(DEFAULT_TALENT_ICON);
  first->Name = LanguageMgr::LanguageUI("HeroTalent_name_default");
  first->Description = LanguageMgr::LanguageUI("HeroTalent_story_default");
  first->SkillDescription = LanguageMgr::LanguageUI("HeroTalent_desc_default");
  // The entry for no talent keeps ID 0 and is in use exactly when nothing else is: inUse 0 gives
  // InUse, inUse 12 gives Activated.
  first->Status = inUse ? CollectingStatus::Activated : CollectingStatus::InUse;
  first->Order = -1;
  first->HeroID = heroID;
  CollectingItems items{first};
  for (const auto& [id, row] : Cfg_HeroTalent_JsonReader::DataInFile()) {
    if (row.heroId != heroID || row.visible != 1) continue;
    const auto item = std::make_shared<TalentItem>();
    item->ID = id;
    item->IconPath = InCostume(row.icon, skinID);
    item->Name = row.name();
    item->Description = row.story();
    item->Order = row.sort;
    item->HeroID = heroID;
    if (fill(*item)) items.push_back(item);
  }
  return items;
}

/// Where all talents are free.
CollectingItems FreeList(int heroID, int skinID, int inUse,
                         const std::function<std::string(int talentID)>& describe) {
  // Capturing by reference is enough, since List calls the function before it returns and does not
  // keep it.
  return List(heroID, skinID, inUse, [&](TalentItem& item) {
    item.Status = item.ID == inUse ? CollectingStatus::InUse : CollectingStatus::Activated;
    item.SkillDescription = describe(item.ID);
    return true;
  });
}

}  // namespace

bool TalentItem::CanForgetTalent(bool trialMode) const {
  return Singleton<TalentModel>::Ref().CanForgetTalent(ID, trialMode);
}

void TalentModel::Init() {
  Clear();
  // A talent whose hero is missing from the hero table gets no record, and later lookups treat it
  // as unknown. The hero's stone item is copied in, so CanLearnTalent need not look it up again.
  for (const auto& [id, talent] : Cfg_HeroTalent_JsonReader::DataInFile())
    if (const auto* hero = Cfg_Hero_JsonReader::GetConfig(talent.heroId))
      talents_.emplace(id, Talent{id, talent.heroId, hero->talentStoneConsume});
}

int TalentModel::Parse(const google::protobuf::RepeatedPtrField<Protocol::Talent>& talents) {
  int in_use = 0;
  for (const Protocol::Talent& talent : talents) {
    const auto state = static_cast<TalentState>(talent.state());
    // Noted before the lookup, so the talent in use is reported even when the map has no record of
    // it. If the list names several, the last one wins.
    if (state == TalentState::InUse) in_use = talent.talentid();
    const auto known = talents_.find(talent.talentid());
    if (known == talents_.end()) continue;
    known->second.State = state;
    known->second.ForgottenTime = talent.forget();
  }
  return in_use;
}

TalentModel::Talent* TalentModel::Find(int talentID) {
  const auto known = talents_.find(talentID);
  return known == talents_.end() ? nullptr : &known->second;
}

const TalentModel::Talent* TalentModel::FindTalent(int talentID) const {
  return const_cast<TalentModel*>(this)->Find(talentID);
}

void TalentModel::LearnTalent(int talentID) {
  if (Talent* talent = Find(talentID)) talent->State = TalentState::Unlocked;
}

void TalentModel::UseTalent(int heroID, int talentID) {
  if (const auto hero = HeroOf(heroID)) {
    // The old talent goes back to Unlocked before the new one is marked. In this order, choosing
    // the same talent again still ends as InUse; the other way round it would end as Unlocked.
    LearnTalent(hero->inUseTalentID);
    hero->inUseTalentID = talentID;
  }
  if (Talent* talent = Find(talentID)) talent->State = TalentState::InUse;
}

bool TalentModel::ForgetTalent(const Protocol::Talent& record) {
  Talent* talent = Find(record.talentid());
  if (!talent) return false;
  // Read before the state is overwritten, since both the hero's card and the answer depend on the
  // earlier value.
  const bool wasInUse = talent->State == TalentState::InUse;
  talent->State = TalentState::Locked;
  talent->ForgottenTime = record.forget();
  if (const auto hero = HeroOf(talent->HeroID); hero && wasInUse) hero->inUseTalentID = 0;
  return wasInUse;
}

bool TalentModel::IsTalentLearned(int talentID) const {
  const Talent* talent = FindTalent(talentID);
  return talent && talent->State == TalentState::Unlocked;
}

bool TalentModel::CanLearnTalent(int talentID) const {
  const Talent* talent = FindTalent(talentID);
  // Only a locked talent can be learned, and the stones must cover the price of the hero's next
  // one, whichever talent this is.
  return talent && talent->State == TalentState::Locked &&
         Singleton<ItemModel>::Ref().IsEnough(talent->TalentStoneItemID,
                                              GetLearningNextTalentConsumeNum(talent->HeroID));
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
  // With 2 learned out of 4, this is the price listed for the third. It depends on how many
  // talents the hero has, not on which one is chosen.
  return learned < GetHeroMaxTalentNum(heroID)
             ? Cfg_HeroTalentConsume_JsonReader::GetTalentConsumeNum(learned + 1, heroID)
             : 0;
}

int TalentModel::GetLearningPreviousTalentConsumeNum(int heroID) const {
  return Cfg_HeroTalentConsume_JsonReader::GetTalentConsumeNum(GetHeroLearnedTalentNum(heroID), heroID);
}

int TalentModel::GetHeroUnlockableTalentNum(int heroID) const {
  const Cfg_Hero_JsonData* hero = Cfg_Hero_JsonReader::GetConfig(heroID);
  const ItemModel::Item* held =
      hero ? Singleton<ItemModel>::Ref().GetItem(hero->talentStoneConsume) : nullptr;
  if (!held) return 0;
  int affordable = 0;
  int stones = held->num;
  const int all = GetHeroMaxTalentNum(heroID);
  // Pays for one talent after another from the stones held. With 1 learned of 4, 5 stones and
  // prices of 2, 3 and 4 for the next ones, the stones fall to 3 and then to 0, and the answer is
  // 2.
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
  // The stored time is compared with the start of the talent's period. If the period starts at
  // 1000, a stored 1000 means that it has been used up; a period with another start allows
  // forgetting again.
  return Singleton<TimeTools>::Ref().IsDuringPeriod(cfg->talentForgetStart, cfg->talentForgetEnd) &&
         talent->second.ForgottenTime != cfg->talentForgetStart;
}

CollectingStatus TalentModel::ConvertTalentToCollectingStatus(TalentState state) {
  switch (state) {
    case TalentState::Locked:
      return CollectingStatus::Locked;
    case TalentState::Unlocked:
      return CollectingStatus::Activated;
    case TalentState::InUse:
      return CollectingStatus::InUse;
  }
  // Parse casts the server's number as it is, so a value outside the three states can arrive here
  // and is hidden.
  return CollectingStatus::Hide;
}

CollectingItems TalentModel::GetHeroTalents(int heroID) const {
  const auto hero = std::dynamic_pointer_cast<HeroCard>(Singleton<CardModel>::Ref().Get(heroID));
  return OwnList(heroID, hero ? hero->inUseTalentID : 0);
}

CollectingItems TalentModel::GetTrialModeHeroTalentsWithLineup(int heroID, int talentID) const {
  engine::LogUsual("GetTrialModeHeroTalentsWithLineup inUseTalentId:{}, heroID:{}", talentID, heroID);
  return OwnList(heroID, talentID);
}

CollectingItems TalentModel::OwnList(int heroID, int inUse) const {
  const bool isOwned = Singleton<CardModel>::Ref().Get(heroID) != nullptr;
  return List(heroID, CostumeOf(heroID), inUse, [&](TalentItem& item) {
    const Talent* talent = FindTalent(item.ID);
    const auto* row = Cfg_HeroTalent_JsonReader::GetConfig(item.ID);
    if (!talent || !row) return false;
    item.ActivateItemID = item.ConsumeID = talent->TalentStoneItemID;
    item.SkillDescription = row->GetTalentDescription();
    item.ForgetStartTime = row->talentForgetStart;
    item.ForgetEndTime = row->talentForgetEnd;
    // The order of the tests matters: a hero without a card hides all, and a locked talent stays
    // locked even if the lineup names it. What is in use comes from the argument, not from the
    // stored state, so a talent used elsewhere but not in this lineup shows as Activated.
    item.Status = !isOwned                               ? CollectingStatus::Hide
                  : talent->State == TalentState::Locked ? CollectingStatus::Locked
                  : item.ID == inUse                     ? CollectingStatus::InUse
                                                         : CollectingStatus::Activated;
    return true;
  });
}

CollectingItems TalentModel::GetTrialModeHeroTalents(int heroID) const {
  const RunningBattle::Talents hero = RunningBattle::Get().TalentsOf(heroID);
  // When the battle supplies no `describe` function, the list falls back on the table's texts,
  // with no level and no talent in use.
  if (!hero.describe) return GetTrialModeHeroTalentsWithPeak(heroID, 0, 0, CostumeOf(heroID));
  return FreeList(heroID, CostumeOf(heroID), hero.in_use, hero.describe);
}

CollectingItems TalentModel::GetTrialModeHeroTalentsWithPeak(int heroID, int telentID, int level,
                                                             int skinID) const {
  return FreeList(heroID, skinID, telentID, [&](int talentID) {
    const auto* talent = Cfg_HeroTalent_JsonReader::GetConfig(talentID);
    // Level 0 means that no level was given, and the general text is used. Otherwise the hero's
    // row for that level is handed to DescriptionAt.
    return level ? talent->DescriptionAt(Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(heroID, level))
                 : talent->GetTalentDescription();
  });
}

}  // namespace Game
