/*
 * Applies DESCRIBED to the five row types of the header and lists the same tables in one static
 * object, built during static initialisation.
 */
#include "config/collectable_tables.h"

#include "config/reader_entry.h"

namespace Game {

DESCRIBED(Cfg_CardBack_JsonData)
DESCRIBED(Cfg_Monument_JsonData)
DESCRIBED(Cfg_FlashCard_JsonData)
DESCRIBED(Cfg_Portrait_JsonData)
DESCRIBED(Cfg_PortraitFrame_JsonData)

static const CfgReaders kCollectableTables{CFG_READER(CardBack), CFG_READER(Monument), CFG_READER(FlashCard),
                                           CFG_READER(Portrait), CFG_READER(PortraitFrame)};

}  // namespace Game
