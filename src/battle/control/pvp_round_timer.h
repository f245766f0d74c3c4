#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Game {

/// The clock of a turn. It follows the server's time and says when the turn's is over.
class PVPRoundTimer : public engine::Component {
 private:
  engine::Ref<engine::Object> TranRoot;  // the number and what belongs to it
  engine::Ref<engine::Text> TextTime, TextRound;
  engine::Ref<engine::Image> ImgTimeBar;
  engine::Ref<engine::Object> FxCountDownWarningEffect;
  engine::Color FontTime1, FontTime2;  // of the number, and of the last five seconds

  DESCRIBE(PVPRoundTimer, engine::Component, FIELDS(TranRoot, TextTime, ImgTimeBar, FxCountDownWarningEffect, FontTime1, FontTime2),
           OPTIONAL(TextRound))
};

}  // namespace Game
