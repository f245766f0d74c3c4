#include "shop/draws/draw_odds.h"

#include <algorithm>
#include <vector>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/shop_tables.h"

namespace Game {

namespace {

constexpr int kEpic = 3;

/// The part of a pool's epic cards that are heroes: half of them are featured ones.
float HeroesAmongEpics(const Cfg_DrawShop_JsonData& pool) {
  struct Count {
    float heroes = 0, all = 0;
    float Share() const { return all > 0 ? heroes / all : 0; }
  } featured, others;
  const auto add = [&](int item, int rarity, bool is_hero) {
    const auto* row = Cfg_Item_JsonReader::GetConfig(item);
    if (rarity < kEpic || !row || !row->dropWeightPara) return;  // some are never drawn
    Count& count = std::ranges::count(pool.upItems, item) ? featured : others;
    count.heroes += is_hero;
    ++count.all;
  };
  for (const auto& [id, hero] : Cfg_Hero_JsonReader::DataInFile()) add(id, hero.rare, true);
  for (const auto& [id, equipment] : Cfg_Equip_JsonReader::DataInFile()) add(id, equipment.rare, false);
  if (featured.all == 0) return others.Share();
  return others.all == 0 ? featured.Share() : (featured.Share() + others.Share()) / 2;
}

}  // namespace

DrawOdds DrawOdds::Of(int pool) {
  DrawOdds odds;
  const auto* row = Cfg_DrawShop_JsonReader::GetConfig(pool);
  std::vector<int> weights = LoadConfigMgr::GetGlobalInts("drawOdds");  // epic first
  weights.resize(kEpic);
  if (row && row->ensureSilverDraw == 1) weights.back() = 0;
  const int sum = std::max(1, weights[0] + weights[1] + weights[2]);
  for (int i = 0; i < kEpic; ++i) odds.Rarity[kEpic - 1 - i] = 100.f * weights[i] / sum;
  const float epic = odds.Rarity[kEpic - 1] / 100;
  odds.EpicInAll = epic * 100;
  if (!row || row->ensureGoldDraw < 1) return odds;

  // From one epic hero to the next: how many draws it takes on average, and how many epic cards they bring.
  odds.EpicHeroWithin = row->ensureGoldDraw;
  const float hero = epic * HeroesAmongEpics(*row);
  float still_waiting = 1, draws = 0, epics = 0;
  for (int i = 1; i <= odds.EpicHeroWithin; ++i) {
    draws += still_waiting;
    epics += still_waiting * (i == odds.EpicHeroWithin ? 1 : epic);
    still_waiting *= 1 - hero;
  }
  odds.EpicInAll = 100 * epics / draws;
  return odds;
}

}  // namespace Game
