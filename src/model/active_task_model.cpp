/*
 * Keeps the experience of the war order and derives the level from a table of thresholds. The
 * login reply fills the season through ParseActive() and logout empties it. Each new total passes
 * through UpdateActiveData(), which remembers the figures before it and reports a changed level.
 */
#include "model/active_task_model.h"

#include "config/task_tables.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "net/login_data.h"
#include "net/sdk_manager.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtStart<ActiveTaskModel> kStarts("ActiveTaskModel");
static const AtLogout kForget("ActiveTaskModel", [] { Singleton<ActiveTaskModel>::Ref().Clear(); });
static const AtLogin kActive("ActiveTaskModel.ParseActive", [](const Protocol::response1002& reply) {
  if (reply.pyr().has_active()) Singleton<ActiveTaskModel>::Ref().ParseActive(reply.pyr().active());
});

void ActiveTaskModel::ParseActive(const Protocol::Active& active) {
  // A season that is already there is kept, so that its figures can become the last ones in the
  // update.
  if (!curActive) curActive = Active();
  UpdateActiveData(active.allexp());
  curActive->pState = active.pstate();
  curActive->weekExp = active.weekexp();
}

void ActiveTaskModel::UpdateActiveData(int totalExp) {
  if (!curActive) return;
  Active& season = *curActive;
  // The old figures have to be saved before the new ones overwrite them.
  season.lastAllExp = season.allExp;
  season.lastLevel = season.level;
  season.lastLvExp = season.lvExp;
  season.allExp = totalExp;
  season.level = GetLevelFromExp(totalExp);
  season.lvExp = GetCurExpFromLevel(season.level, totalExp);
  // A last level of 0 means that these are the first figures of the season, which is no change to
  // report. Level 5 is sent as 4.
  if (season.lastLevel != 0 && season.lastLevel != season.level)
    SDKManager::AddSDKEvents("reportBattlePasslevel", static_cast<float>(season.level - 1));
}

// Counts on rows in rising order and on keys that run from 1 to the number of rows. With
// thresholds 0, 100 and 250, an experience of 180 stops at the row of level 3 and gives 2; 250 or
// more gives 3.
int ActiveTaskModel::GetLevelFromExp(int exp) {
  auto& levels = Cfg_ActiveLevel_JsonReader::DataInFile();
  const auto* last = Cfg_ActiveLevel_JsonReader::GetConfig(static_cast<int>(levels.size()));
  if (last && exp >= last->needActiveExp) return last->activeLv;
  for (const auto& [key, level] : levels) {
    if (level.needActiveExp == exp) return level.activeLv;
    if (level.needActiveExp > exp) return level.activeLv - 1;
  }
  return 1;
}

int ActiveTaskModel::GetCurExpFromLevel(int level, int exp) {
  const auto* row = Cfg_ActiveLevel_JsonReader::GetConfig(level);
  return row ? exp - row->needActiveExp : 0;
}

int ActiveTaskModel::GetLevelUpExp(int level) {
  const auto* row = Cfg_ActiveLevel_JsonReader::GetConfig(level);
  if (!row) return 0;
  const auto* before = level > 1 ? Cfg_ActiveLevel_JsonReader::GetConfig(level - 1) : nullptr;
  return row->needActiveExp - (before ? before->needActiveExp : 0);
}

// With steps of 100 and then 150, start with 180 and 0. Level 1 gives 1.8, as the result is not
// capped, and leaves 100 behind; level 2 takes that off and gives 80 / 150. Both arguments must be
// passed on unchanged from level to level. Beyond the last row the step is 0, and so is the
// result.
float ActiveTaskModel::GetActiveProgress(int lv, int& outLvExp, int& outPreTotalExp) {
  const int span = GetLevelUpExp(lv + 1);
  if (outLvExp >= outPreTotalExp) outLvExp -= outPreTotalExp;
  outPreTotalExp = span;
  return span < 1 ? 0 : static_cast<float>(outLvExp) / static_cast<float>(span);
}

}  // namespace Game
