/*
 * Describes the records of three battle tables and gathers their readers in one static list.
 */
#include "config/battle_tables.h"

#include "config/reader_entry.h"

namespace Game {

DESCRIBED(Cfg_BattleScene_JsonData)
DESCRIBED(Cfg_BattleChat_JsonData)
DESCRIBED(Cfg_Emotion_JsonData)

static const CfgReaders kBattleTables{CFG_READER(BattleScene), CFG_READER(BattleChat), CFG_READER(Emotion)};

}  // namespace Game
