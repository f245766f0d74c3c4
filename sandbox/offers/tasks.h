#pragma once

namespace Protocol {
class AchievementTask;
}

namespace sandbox {

class Change;
class Tables;

/// What tasks ask for: their conType in Cfg_Task_Json.
enum class Feat : int {
  None,  // a present
  // Counted when they happen, by Change::Did.
  Battle,
  Win,
  CardPlayed,
  SuperSkill,
  CardDrawn,
  Applause,
  HeroFelled,
  // Read off the account. The client reckons them, too: AchieveTaskModel::TaskType.
  Friends = 101,
  Rank,
  Visits,
  MoneySpent,
  CardLevels,
  Cards,
  WinsWithCard,
  Swaps,
  Wins,
  WholeChapter,  // all its other tasks are claimed
};
constexpr Feat kLastCounted = Feat::HeroFelled, kLastRead = Feat::WholeChapter;

void CountForTasks(Change& change, Feat feat, int times);

/// How often it must happen.
int GoalOf(const Tables& tables, int task);

/// A chapter of a career as it begins; an empty one when there is none.
Protocol::AchievementTask ChapterOf(const Tables& tables, int number);

/// Pays for what was done of the season ticket's tasks whose time is over, and brings new ones.
void FollowPassTasks(Change& change);

}  // namespace sandbox
