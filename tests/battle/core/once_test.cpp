/*
 * Checks the promise that lets a battle wait for pictures: a Once runs its callback a single time,
 * when it is called or when its last copy is dropped. It stays silent when its battle, owner or
 * world is gone. The last test shows the use of it: a picture that is removed midway still gives
 * its answer.
 */
#include "battle/core/once.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>

#include "battle/core/stage.h"
#include "engine/core/world.h"

namespace {

using PVP::Once;

TEST(Once, RunsOnceWhenCalledOrWhenTheLastCopyIsDropped) {
  int runs = 0;
  {
    const Once done([&] { ++runs; });
    const std::function<void()> copy = done;
    copy();
    EXPECT_EQ(runs, 1);
    EXPECT_FALSE(done);
    done();
  }
  EXPECT_EQ(runs, 1);

  // The temporary dies with this line, but its copy in stopped does not, so nothing runs until
  // stopped is emptied.
  std::function<void()> stopped = Once([&] { ++runs; });
  EXPECT_EQ(runs, 1);
  stopped = nullptr;
  EXPECT_EQ(runs, 2);
}

TEST(Once, IsSilentInALaterBattleAndForADeadOwner) {
  int runs = 0;
  Once old([&] { ++runs; });
  Once::NextBattle();
  old();
  old = {};
  EXPECT_EQ(runs, 0);

  struct View : engine::Tracked {};
  auto view = std::make_unique<View>();
  const Once done(view.get(), [&] { ++runs; });
  view.reset();
  done();
  EXPECT_EQ(runs, 0);
}

TEST(Once, IsSilentOnceItsWorldHasEnded) {
  int runs = 0;
  auto world = std::make_unique<engine::World>();
  Once left([&] { ++runs; });
  world.reset();
  left = {};
  EXPECT_EQ(runs, 0) << "the player has closed the window while a card was flying";
}

TEST(Once, MayDropItselfWhileItRuns) {
  int runs = 0;
  auto holder = std::make_shared<Once>();
  *holder = Once([&runs, &holder] {
    // Destroys the very Once that is running, so the callback and its captures must outlive their
    // holder for the next line to work.
    holder.reset();
    ++runs;
  });
  const Once& done = *holder;
  done();
  EXPECT_EQ(runs, 1);
}

TEST(Stage, AnswersAtOnceWhereNothingIsDrawn) {
  int answers = 0;
  PVP::Stage::Cards().PlayAddCardAnim(nullptr, PVP::TeamType::My, [&] { ++answers; });
  EXPECT_EQ(answers, 1);

  struct Slow : PVP::CardStage {
    void PlayAddCardAnim(const PVP::CardPtr&, PVP::TeamType, Once done) override { waiting = done; }
    Once waiting;
  };
  {
    const PVP::OnStage<PVP::CardStage> slow(std::make_unique<Slow>());
    PVP::Stage::Cards().PlayAddCardAnim(nullptr, PVP::TeamType::My, [&] { ++answers; });
    EXPECT_EQ(answers, 1);
  }
  EXPECT_EQ(answers, 2) << "a picture that goes away lets the battle go on";
}

}  // namespace
