/*
 * Applies DESCRIBED to the eight row types of the header and lists the same tables in
 * kGuideTables. Dialog and Dialogue are separate tables, the first keyed by number, the second by
 * text.
 */
#include "config/guide_tables.h"

#include "config/reader_entry.h"

namespace Game {

DESCRIBED(Cfg_Tutorial_JsonData)
DESCRIBED(Cfg_Dialog_JsonData)
DESCRIBED(Cfg_NewerLevel_JsonData)
DESCRIBED(Cfg_EventConfig_JsonData)
DESCRIBED(Cfg_HeroStory_JsonData)
DESCRIBED(Cfg_Dialogue_JsonData)
DESCRIBED(Cfg_Level_JsonData)
DESCRIBED(Cfg_SystemOpen_JsonData)

static const CfgReaders kGuideTables{CFG_READER(Tutorial),    CFG_READER(Dialog),    CFG_READER(NewerLevel),
                                     CFG_READER(EventConfig), CFG_READER(HeroStory), CFG_READER(Dialogue),
                                     CFG_READER(Level),       CFG_READER(SystemOpen)};

}  // namespace Game
