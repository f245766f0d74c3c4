#pragma once

#include <random>
#include <vector>

namespace sandbox {

class Tables;

/// The cards of one pool of Cfg_DrawShop_Json and their chances: the setting "drawOdds", and half of the
/// cards of a rarity are those that the pool features.
class DrawPool {
 public:
  /// `pool` 0: the odds alone, as packs have them.
  DrawPool(const Tables& tables, int pool);

  /// Gives the card's item. `since_epic`: draws since the last epic hero, counted here; it keeps the pool's
  /// promise of one. `known`: draws a hero, if there is one not among these.
  int Draw(std::mt19937& random, int& since_epic, const std::vector<int>* known = nullptr) const;
  bool IsFeatured(int item) const;

 private:
  struct Card {
    int item, rarity;
    int weight;  // among those of its rarity
    bool is_hero;
  };
  std::vector<Card> cards_;
  std::vector<int> featured_;
  std::vector<int> odds_;     // epic, rare, common
  int epic_hero_within_ = 0;  // so many draws; 0: no promise
};

}  // namespace sandbox
