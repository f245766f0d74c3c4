/*
 * Counts the rows of several tables through a Tables object and its copy on two threads at once,
 * and expects both to find as many as a single thread did.
 */
#include "sandbox/tables.h"

#include <gtest/gtest.h>

#include <thread>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/skill_tables.h"
#include "config/task_tables.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

size_t ReadAll(const Tables& tables) {
  return tables.Rows<Game::Cfg_Hero_JsonReader>().size() + tables.Rows<Game::Cfg_Item_JsonReader>().size() +
         tables.Rows<Game::Cfg_SkillDefine_JsonReader>().size() +
         tables.Rows<Game::Cfg_Task_JsonReader>().size() + tables.Rows<Game::Cfg_Award_JsonReader>().size() +
         tables.Rows<Game::Cfg_Language_JsonReader>().size();
}

TEST(Tables, ACopyServesAnotherThread) {
  const size_t all = ReadAll(Tables(GameStage::Data()));
  for (int i = 0; i < 10; ++i) {
    // Made anew in each round, so neither thread starts on objects already read.
    const Tables tables(GameStage::Data()), copy = tables;
    size_t there = 0;
    std::thread other([&] { there = ReadAll(copy); });
    const size_t here = ReadAll(tables);
    // Only after join may there be read without a lock.
    other.join();
    EXPECT_EQ(here, all);
    EXPECT_EQ(there, all);
  }
}

}  // namespace
}  // namespace sandbox
