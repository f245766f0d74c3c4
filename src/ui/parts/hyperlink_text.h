#pragma once

#include <string>
#include <string_view>

#include "engine/ui/rich_text.h"

namespace Game {

/// A text whose links open in the device's browser, as far as they are web addresses. `OnLink` tells of all.
class HyperlinkText : public engine::RichText {
 public:
  void SetLinkColor(const std::string& color) { link_color = color; }
  /// The text with its links as coloured words, for texts that take no taps.
  static std::string Parse(std::string_view outputText);

  void Awake() override;

 protected:
  std::string Typeset(std::string drawn) const override;

  DESCRIBE(HyperlinkText, engine::RichText, METHODS(SetLinkColor, Parse))
};

}  // namespace Game
