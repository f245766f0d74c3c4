#include "config/battle_tables.h"

#include "config/reader_entry.h"

namespace Game {

static const CfgReaders kEntered{CFG_READER(BattleScene), CFG_READER(BattleChat), CFG_READER(Emotion)};

}  // namespace Game
