#pragma once

#include "foundation/recycle_asset.h"

namespace Game {

/// Returns a pooled view, when there is one, and forgets it.
template <class T>
void GiveBack(engine::Ref<T>& view) {
  if (view) view->DoRecycle();
  view = nullptr;
}

}  // namespace Game
