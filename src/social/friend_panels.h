#pragma once

#include <string_view>

#include "model/people/social_events.h"
#include "net/connection_events.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// A panel by its resource key alone, whatever its class; none when there is no such template.
IUIView* LoadPanel(std::string_view key, engine::Object& parent);

/// The way to who has brought whom: there as long as there is something to earn by it. Its panel opens over
/// the screen.
class CallupDoor : public engine::Component {
 public:
  void Start() override;
  void OnCallupClicked();

 private:
  void Show();

  engine::Ref<engine::Object> CallupButton, CallupRedPoint;
  engine::Ref<IUIView> panel_;

  DESCRIBE(CallupDoor, engine::Component, FIELDS(CallupButton, CallupRedPoint), METHODS(OnCallupClicked),
           EVENTS(Show, kCallupKnown, Show, kCallupAwardCollected, Show, kCallupAdded, Show, kBindingChanged,
                  Show, kCallupChanged, Show, kCallupEnded, Start, kReconnected))
};

}  // namespace Game
