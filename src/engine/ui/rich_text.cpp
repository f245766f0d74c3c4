/*
 * Turns link tags into coloured text and finds the link that a click falls on. Words rewrites the
 * text and records the links in the same pass, Boxes turns a link's range of characters into
 * rectangles by the layout, and LinkAt tests the clicked point against them. Clicks also arrive
 * through the LinkTarget that Awake puts on the same object.
 */
#include "engine/ui/rich_text.h"

#include "engine/core/object.h"

namespace engine {

DESCRIBED(RichText)
DESCRIBED(LinkTarget)
namespace {

// Counts UTF-8 characters by leaving out continuation bytes, so a letter stored in two bytes
// counts once.
int CountCharacters(std::string_view text) {
  int count = 0;
  for (const char byte : text) count += (byte & 0xC0) != 0x80;
  return count;
}

}  // namespace

std::string ColorLinks(std::string_view text, std::string_view color, std::vector<RichText::Link>* links) {
  static constexpr std::string_view kOpen = "<a href=", kClose = "</a>";
  std::string out;
  out.reserve(text.size());
  if (links) links->clear();
  int characters = 0;
  const auto add = [&](std::string_view part) {
    out += part;
    if (links) characters += CountCharacters(part);
  };
  while (true) {
    const size_t open = text.find(kOpen);
    if (open == std::string_view::npos) break;
    const size_t address = open + kOpen.size();
    const size_t end = text.find_first_of("> \n\t\r\f\v", address);
    const size_t close = end == std::string_view::npos ? end : text.find(kClose, end + 1);
    if (close == std::string_view::npos) break;  // nothing further on can be a link either
    if (end == address || text[end] != '>') {    // not a link: stays as it was typed
      add(text.substr(0, address));
      text.remove_prefix(address);
      continue;
    }
    add(text.substr(0, open));
    add("<color=");
    add(color);
    add(">");
    const std::string_view words = text.substr(end + 1, close - end - 1);
    // The first character is counted in the output, colour tag included: with "Go " before the
    // link and the colour "red" it is 3 + 7 + 3 + 1 = 14.
    if (links)
      links->push_back(
          {characters, CountCharacters(words), std::string(text.substr(address, end - address))});
    add(words);
    add("</color>");
    text.remove_prefix(close + kClose.size());
  }
  add(text);
  return out;
}

void RichText::Awake() {
  Text::Awake();
  Object().GetOrAdd<LinkTarget>();
}

const std::string& RichText::Words() const {
  if (read_ != text || read_color_ != link_color) {
    read_ = text;
    read_color_ = link_color;
    drawn_ = Typeset(ColorLinks(text, link_color, &links_));
  }
  return drawn_;
}

const std::vector<RichText::Link>& RichText::Links() const {
  // Called for its side effect: links_ is filled only when Words reads a changed text or colour.
  Words();
  return links_;
}

std::vector<Rect> RichText::Boxes(const Link& link) {
  const TextLayout& layout = Layout();
  std::vector<Rect> boxes;
  for (int i = link.first; i < link.first + link.count && i < layout.Characters(); ++i) {
    const Rect letter = layout.CharacterRect(i);
    if (letter.size.x <= 0) continue;
    // A letter joins the last box when their min.y differ by less than half its height; otherwise
    // it starts a new one, so a wrapped link gets a box per line.
    if (!boxes.empty() && std::abs(boxes.back().min.y - letter.min.y) < letter.size.y * 0.5f) {
      Rect& line = boxes.back();
      const Vec2 end = glm::max(line.Max(), letter.Max());
      line.min = glm::min(line.min, letter.min);
      line.size = end - line.min;
    } else {
      boxes.push_back(letter);
    }
  }
  return boxes;
}

const RichText::Link* RichText::LinkAt(Vec2 local) {
  for (const Link& link : Links())
    for (const Rect& box : Boxes(link))
      if (box.Contains(local)) return &link;
  return nullptr;
}

void RichText::OnPointerClick(const PointerEvent& event) {
  const Link* link = LinkAt(event.In(Object()));
  // Passes a copy, since a listener that changes the text can cause links_ to be rebuilt, which
  // ends the life of what link points to.
  if (link) OnLink(std::string(link->address));
}

void LinkTarget::OnPointerClick(const PointerEvent& event) {
  if (auto* text = Get<RichText>()) text->OnPointerClick(event);
}

}  // namespace engine
