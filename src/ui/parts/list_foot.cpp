/*
 * Shows the foot only while the list has rows and the foot still fits below them, checked anew
 * each frame.
 */
#include "ui/parts/list_foot.h"

#include "engine/core/object.h"

namespace Game {

DESCRIBED(ListFoot)

void ListFoot::LateUpdate() {
  const bool empty = Empty && Empty->ActiveSelf();
  const float rows = List->Content ? List->Content->Size().y : 0;
  const bool fits = !empty && rows > 0 && rows + Foot->Size().y <= List->ViewSize().y;
  if (Foot->ActiveSelf() != fits) Foot->SetActive(fits);
}

}  // namespace Game
