#pragma once

#include "engine/core/component.h"
#include "engine/core/describe.h"

namespace Game {

/// For a long list that runs down the screen: moves its rows a little apart, or together, until only the edge
/// of the next one is in sight below them. So no words are cut, and one sees that there is more. Does the
/// same for the columns of a list that runs across. Where rows differ in height, the view ends between two
/// lines of words while the list stands at its start.
class EvenRows : public engine::Component {
 public:
  float Edge = 18;  // design pixels of the next row

  void Awake() override;
  void LateUpdate() override;

  DESCRIBE(EvenRows, engine::Component, FIELDS(Edge))

 private:
  float designed_ = 0;  // the list's own spacing
};

}  // namespace Game
