#pragma once

#include "engine/core/component.h"
#include "engine/ui/scroll_view.h"

namespace Game {

/// Whoever keeps a short list company: stands below its rows while they leave him room.
class ListFoot : public engine::Component {
 public:
  void LateUpdate() override;

 private:
  engine::Ref<engine::ScrollView> List;
  engine::Ref<engine::Object> Foot;   // as high as it has to be
  engine::Ref<engine::Object> Empty;  // the mark of a list without rows, which has the place to itself

  DESCRIBE(ListFoot, engine::Component, FIELDS(List, Foot), OPTIONAL(Empty))
};

}  // namespace Game
