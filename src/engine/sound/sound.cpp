#include "engine/sound/sound.h"

namespace engine {

DESCRIBED(SoundSource)

}  // namespace engine
