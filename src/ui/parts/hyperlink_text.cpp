/*
 * Gives link texts the same treatment of blanks as NonBreakingSpaceTextComponent, and hands web
 * addresses to the device when a link is reported.
 */
#include "ui/parts/hyperlink_text.h"

#include "engine/core/log.h"
#include "engine/services/device.h"
#include "ui/parts/language_tools.h"

namespace Game {

DESCRIBED(HyperlinkText)

std::string HyperlinkText::Parse(std::string_view outputText) {
  return NonBreakingSpaceTextComponent::Trim(engine::ColorLinks(outputText, "#4fa5e1", nullptr));
}

std::string HyperlinkText::Typeset(std::string drawn) const {
  return NonBreakingSpaceTextComponent::Trim(drawn);
}

void HyperlinkText::Awake() {
  RichText::Awake();
  OnLink.Add(this, [](const std::string& address) {
    engine::LogInfo("超链接信息：{}", address);
    // Other addresses are just logged here, which leaves them to further listeners of `OnLink`.
    if (address.starts_with("http://") || address.starts_with("https://"))
      engine::Device::OpenAddress(address);
  });
}

}  // namespace Game
