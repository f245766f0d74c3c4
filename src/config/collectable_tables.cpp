#include "config/collectable_tables.h"

#include "config/reader_entry.h"

namespace Game {

static const CfgReaders kEntered{CFG_READER(CardBack), CFG_READER(Monument), CFG_READER(FlashCard),
                                 CFG_READER(Portrait), CFG_READER(PortraitFrame)};

}  // namespace Game
