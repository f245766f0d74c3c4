#pragma once

#include "engine/ui/list_view.h"

namespace engine {

/// Fills the gallery of all widgets, which is there to be looked at.
class Gallery : public Component {
 public:
  void Start() override;

 private:
  Ref<ListView> Friends;

  DESCRIBE(Gallery, Component, FIELDS(Friends))
};

}  // namespace engine
