#include "battle/view/anger_bar.h"

namespace Game {

DESCRIBED(AngerBar)

}  // namespace Game
