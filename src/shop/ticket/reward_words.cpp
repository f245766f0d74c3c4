/*
 * Builds the tip for a reward out of the award and item tables. A choice lists the contents of its
 * three options, a single known item gives its name with its description or, for a pack, its
 * contents, and the rest list their parts below the reward's own description.
 */
#include "shop/ticket/reward_words.h"

#include "config/item_tables.h"
#include "config/task_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"

namespace Game {

namespace {

std::string NameOf(const Cfg_Item_JsonData& item, int count) {
  const std::string name = item.itemName();
  return count > 1 ? name + " " + Format(LanguageMgr::LanguageUI("UI_Lobby_BattlePass_Prefab_8"), count)
                   : name;
}

/// A line for each of its things.
std::string Contents(int award) {
  std::string lines;
  // Parts without an item row are skipped. Each line starts with its own break, so the result can
  // be appended directly.
  for (const CfgAwardItem& part : Cfg_Award_JsonReader::BuildAwardItemList(award))
    if (const auto* item = Cfg_Item_JsonReader::GetConfig(part.id)) lines += "\n" + NameOf(*item, part.num);
  return lines;
}

}  // namespace

std::string WordsFor(const Cfg_ActiveReward_JsonData& reward) {
  if (reward.choiceAward1 > 0)
    return reward.awardDesc() + Contents(reward.choiceAward1) + Contents(reward.choiceAward2) +
           Contents(reward.choiceAward3);
  const auto parts = Cfg_Award_JsonReader::BuildAwardItemList(reward.commonAward);
  // Null for several parts, for none and for an unknown item; all of these take the general form
  // below.
  const auto* item = parts.size() == 1 ? Cfg_Item_JsonReader::GetConfig(parts[0].id) : nullptr;
  if (!item) return reward.awardDesc() + Contents(reward.commonAward);
  const bool is_pack = item->GetItemType() == ItemType::ItemPack;
  return NameOf(*item, parts[0].num) + (is_pack ? Contents(item->para1) : "\n" + item->itemDesc());
}

}  // namespace Game
