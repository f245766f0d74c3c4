#include "engine/ui/pointer.h"

namespace engine {

DESCRIBED(PointerTarget)

}  // namespace engine
