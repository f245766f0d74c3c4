/*
 * Holds the DESCRIBED entries of the toast components in the header.
 */
#include "ui/dialogs/toast.h"

namespace Game {

DESCRIBED(Toast)
DESCRIBED(ToastText)
DESCRIBED(GameManaTips)
DESCRIBED(ToastImage)
DESCRIBED(ToastState)
DESCRIBED(PosControl)
DESCRIBED(ToastPanel)

}  // namespace Game
