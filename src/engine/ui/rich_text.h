#pragma once

#include <string>
#include <vector>

#include "engine/ui/pointer.h"
#include "engine/ui/text.h"

namespace engine {

/// A text with links: <a href=address>words</a>. `text` keeps the tags.
class RichText : public Text {
 public:
  RichText() { takes_touches = true; }

  std::string link_color = "#4fa5e1";
  Signal<std::string> OnLink;  // with the address

  struct Link {
    int first = 0, count = 0;  // characters of the drawn text
    std::string address;
  };
  const std::vector<Link>& Links() const;
  /// The link's rectangles in its own units, one a line.
  std::vector<Rect> Boxes(const Link& link);
  /// The link under a point of its own units; none beside all.
  const Link* LinkAt(Vec2 local);
  virtual void OnPointerClick(const PointerEvent& event);

  void Awake() override;

  DESCRIBE(RichText, Text, FIELDS(link_color, OnLink))

 protected:
  const std::string& Words() const override;
  /// The last word on what is drawn. Keeps the number of characters, or the links would shift.
  virtual std::string Typeset(std::string drawn) const { return drawn; }

 private:
  mutable std::string read_, read_color_, drawn_;  // what `drawn_` was made from
  mutable std::vector<Link> links_;
};

/// The text with its links as coloured words. Fills `links` when it is given.
std::string ColorLinks(std::string_view text, std::string_view color, std::vector<RichText::Link>* links);

/// Hands taps to the rich text of its object, which adds it.
class LinkTarget : public PointerTarget {
 public:
  uint8_t TakenEvents() const override { return kClick; }
  void OnPointerClick(const PointerEvent& event) override;
  DESCRIBE(LinkTarget, PointerTarget)
};

}  // namespace engine
