#include "ui/stack/ui_view.h"

namespace Game {

DESCRIBED(IUIView)

}  // namespace Game
