#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"
#include "engine/graphics/atlas.h"

namespace engine {

/// How letters of one kind look, in screen pixels.
struct LetterLook {
  float size = 20;
  bool bold = false, italic = false;
  float outline = 0;  // above 0: the ink around the letter, in the shape of a fatter letter
};

/// A letter drawn at its final size.
struct LetterPicture {
  Atlas::SpotPtr spot;  // none: nothing to see, like a blank
  Vec2 from{0};         // lower left corner, from the pen
  Vec2 size{0};
};

/// All fonts, and the letters drawn from them so far. A letter that a font lacks comes from the next one that
/// has it.
class Fonts {
 public:
  static Fonts& Get();

  /// A name that is known keeps its font: texts hold letters of it.
  bool Add(std::string name, std::string bytes);
  /// The usual font for an empty name; for an unknown one too, and one log line.
  int Find(std::string_view name);

  struct Letter {
    uint16_t face = 0;
    uint32_t glyph = 0;
    float advance = 0.5f;  // for size 1
  };
  const Letter& Look(int font, char32_t character);
  float Ascent(int font) const;   // above the base line, for size 1
  float Descent(int font) const;  // below it
  float LineGap(int font) const;

  /// `phase`: quarters of a pixel that the pen stands right of a whole one.
  const LetterPicture& Draw(const Letter& letter, const LetterLook& look, int phase);

 private:
  Fonts();
  ~Fonts();
  struct Library;
  std::unique_ptr<Library> library_;
};

}  // namespace engine
