#include "config/guide_tables.h"

#include "config/reader_entry.h"

namespace Game {

static const CfgReaders kEntered{CFG_READER(Tutorial), CFG_READER(Dialog), CFG_READER(NewerLevel),
                                 CFG_READER(EventConfig), CFG_READER(HeroStory), CFG_READER(Dialogue),
                                 CFG_READER(Level), CFG_READER(SystemOpen)};

}  // namespace Game
