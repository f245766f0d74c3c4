#pragma once

namespace Protocol {
class AchievementTask;
}

namespace sandbox {

class Change;
class Tables;

/// So many more of what a conType of Cfg_Task_Json counts.
void CountForTasks(Change& change, int kind, int times);

/// How often it must happen.
int GoalOf(const Tables& tables, int task);

/// A chapter of a career as it begins; an empty one when there is none.
Protocol::AchievementTask ChapterOf(const Tables& tables, int number);

}  // namespace sandbox
