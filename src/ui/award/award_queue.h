#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "engine/core/component.h"
#include "ui/stack/bundle.h"
#include "ui/stack/layer_type.h"

namespace Game {

class BaseLayer;
class IUIView;

/// The screens that show awards, one after the other: each waits until those before it have closed, and for a
/// scene that stays. One that is asked for from inside another opens over it at once, and so does one that
/// comes while the player is on a screen that he has opened from there.
///
/// `next` runs exactly once, however the screen is closed, and at once when it cannot be made. Main thread
/// only.
class AwardQueue {
 public:
  /// The layer gets `next` in its extras under this key. None while it waits.
  static BaseLayer* Show(const LayerType& type, int actions, Bundle extras, Extra<Action> next_extra,
                         Action next, engine::Component* parent = nullptr);
  /// A view that lies over the layers, not among them, by the key of its template.
  static IUIView* ShowView(std::string_view key, Bundle extras, Extra<Action> next_extra, Action next);
  /// Shows what had to wait for this scene; forgets what was meant for another player.
  static void GoOn();
};

}  // namespace Game
