/*
 * Opens fonts with FreeType, finds a glyph for each character and draws glyphs into the atlas.
 * Look tells the face, the glyph and the advance for size 1, which is enough to lay out a text;
 * Draw takes that letter with a size, a style and a phase and answers with its picture. Both
 * remember their answers, but the pictures are thrown away when the atlas has been reset. Fonts
 * are known by their place in a list that only grows, so a font number or a letter's face stays
 * right.
 */
#include "engine/text/fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <set>
#include <unordered_map>

#include "engine/core/log.h"

namespace engine {
namespace {

// Where systems keep fonts that know Chinese, Japanese and Latin; the first one found is the usual font, the
// others lend it what it lacks.
constexpr const char* kPlaces[] = {
    "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc",
    "/system/fonts/NotoSansCJK-Regular.ttc",
    "/system/fonts/DroidSansFallback.ttf",
    "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc",
    "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
    "/usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf"};  // has most emojis
constexpr float kBold = 0.035f;                                     // how much fatter, for size 1
// Sideways shift for each unit of height.
constexpr float kSlant = 0.2f;
constexpr float kLargest = 1000;      // pixels; no screen shows larger letters
constexpr char32_t kTable = 0x10000;  // characters below are looked up directly

// FreeType counts in 64ths of a pixel: 1.5 becomes 96.
FT_Pos ToFixed(float pixels) {
  return static_cast<FT_Pos>(std::lround(pixels * 64));
}

}  // namespace

struct Fonts::Library {
  struct Face {
    std::string name;
    std::string bytes;  // of the file, when it did not come from the disk
    FT_Face face = nullptr;
    float ascent = 0.93f, descent = 0.21f, line_gap = 0;
    float size = 0;               // that is set
    std::vector<Letter> letters;  // by character; face 0xffff: not looked up yet
    std::unordered_map<char32_t, Letter> rare_letters;
  };

  FT_Library library = nullptr;
  FT_Stroker stroker = nullptr;
  std::vector<std::unique_ptr<Face>> faces;
  std::set<std::string, std::less<>> missing;  // names that have been logged
  // References into this map stay good while others are added, but not after it is cleared for a
  // reset of the atlas.
  std::unordered_map<uint64_t, LetterPicture> pictures;
  uint32_t resets = 0;  // of the atlas, when the pictures were drawn

  // Owns the face from here on, and closes it when it is refused. Only scalable faces are taken,
  // since letters are drawn from outlines at any size.
  bool Take(std::string name, FT_Face face, std::string bytes) {
    if (!face || !FT_IS_SCALABLE(face)) {
      if (face) FT_Done_Face(face);
      return false;
    }
    auto taken = std::make_unique<Face>();
    taken->name = std::move(name);
    taken->bytes = std::move(bytes);
    taken->face = face;
    const auto unit = static_cast<float>(face->units_per_EM);
    taken->ascent = static_cast<float>(face->ascender) / unit;
    // FreeType gives the descender as a negative number below the base line; here it is a positive
    // length. In units of the em, 1800 of 2000 above the line becomes 0.9.
    taken->descent = -static_cast<float>(face->descender) / unit;
    taken->line_gap =
        std::max(0.0f, static_cast<float>(face->height) / unit - taken->ascent - taken->descent);
    faces.push_back(std::move(taken));
    return true;
  }

  int Find(std::string_view name) const {
    const auto found = std::ranges::find_if(faces, [&](const auto& face) { return face->name == name; });
    return found == faces.end() ? -1 : static_cast<int>(found - faces.begin());
  }

  // Tries the wanted font, then all fonts in their order. The call for the square cannot repeat
  // itself, because that character lies below 0x1f000.
  Letter Search(int font, char32_t character) {
    const auto look = [&](int face) -> Letter {
      const FT_Face from = faces[face]->face;
      const FT_UInt glyph = FT_Get_Char_Index(from, character);
      // Glyph 0 means that the face lacks the character. Without scaling, the advance comes in
      // font units, whatever size the face is set to at the moment.
      if (!glyph || FT_Load_Glyph(from, glyph, FT_LOAD_NO_SCALE) != 0) return {};
      return {static_cast<uint16_t>(face), glyph,
              static_cast<float>(from->glyph->metrics.horiAdvance) / static_cast<float>(from->units_per_EM)};
    };
    if (const Letter own = look(font); own.glyph) return own;
    for (int face = 0; face < static_cast<int>(faces.size()); ++face)
      if (const Letter lent = look(face); lent.glyph) return lent;
    if (character >= 0x1f000) return Search(font, U'□');  // else a message of new emojis would look empty
    // No font has it: glyph 0 draws nothing, but the text keeps a gap, a full em from 0x2e80 on
    // and half of one below.
    return {static_cast<uint16_t>(font), 0, character >= 0x2e80 ? 1.0f : 0.5f};
  }

  LetterPicture Draw(const Letter& letter, const LetterLook& look, int phase) {
    Face& face = *faces[letter.face];
    if (face.size != look.size) {
      // At 72 dots per inch a point is a pixel, so the size is given in pixels.
      FT_Set_Char_Size(face.face, 0, std::max<FT_Pos>(ToFixed(look.size), 1), 72, 72);
      face.size = look.size;
    }
    // Without hinting the outline keeps its true shape at every quarter of a pixel; embedded
    // bitmaps are refused because the steps below need an outline.
    if (FT_Load_Glyph(face.face, letter.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
    if (face.face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return {};
    FT_Outline& outline = face.face->glyph->outline;
    if (look.bold) {
      const FT_Pos more = ToFixed(look.size * kBold);
      FT_Outline_Embolden(&outline, more);
      // Emboldening lets the outline grow to the right and up, so half of it is taken back to keep
      // the letter centred. At size 20 it grows by 0.7 pixels, 45 of the 64ths.
      FT_Outline_Translate(&outline, -more / 2, -more / 2);
    }
    if (look.italic) {
      // In 16.16 fixed point: x gains 0.2 * y, so a point 10 pixels above the base line moves 2 to
      // the right and the base line itself stays.
      FT_Matrix slant{0x10000, static_cast<FT_Fixed>(kSlant * 0x10000), 0, 0x10000};
      FT_Outline_Transform(&outline, &slant);
    }
    // A quarter of a pixel is 16 of the 64ths.
    FT_Outline_Translate(&outline, phase * 16, 0);

    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face.face->glyph, &glyph) != 0) return {};
    if (look.outline > 0) {
      FT_Stroker_Set(stroker, ToFixed(look.outline), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
      // Replaces the glyph by its outer border, which filled gives the fatter letter, and frees
      // the one before.
      FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    }
    LetterPicture picture;
    // Success puts a bitmap glyph in place of the outline and frees that; on failure the old glyph
    // remains. Either way exactly one is left for FT_Done_Glyph.
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
      const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
      const FT_Bitmap& bitmap = drawn->bitmap;
      const auto width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
      if (width > 0 && height > 0) {
        // The coverage goes into all four channels alike. Rows are read by pitch, which may be
        // larger than the width.
        std::vector<uint8_t> pixels(size_t{4} * width * height);
        for (int y = 0; y < height; ++y)
          for (int x = 0; x < width; ++x)
            std::fill_n(pixels.begin() + 4 * (std::ptrdiff_t{1} * y * width + x), 4,
                        bitmap.buffer[y * bitmap.pitch + x]);
        // FreeType tells the upper edge above the base line, but the picture wants the lower one:
        // top 14 with height 18 gives -4.
        picture = {Atlas::Get().Add(width, height, pixels), Vec2(drawn->left, drawn->top - height),
                   Vec2(width, height)};
      }
    }
    FT_Done_Glyph(glyph);
    return picture;
  }
};

Fonts& Fonts::Get() {
  static Fonts fonts;
  return fonts;
}

Fonts::Fonts() : library_(std::make_unique<Library>()) {
  FT_Init_FreeType(&library_->library);
  FT_Stroker_New(library_->library, &library_->stroker);
  // The order of the places counts: the first font that opens becomes number 0, the usual one.
  // Each is known by the stem of its file, such as "DejaVuSans".
  for (const char* place : kPlaces) {
    FT_Face face = nullptr;
    if (std::filesystem::exists(place) && FT_New_Face(library_->library, place, 0, &face) == 0)
      library_->Take(std::filesystem::path(place).stem().string(), face, {});
  }
  if (library_->faces.empty()) LogError("There is no font: texts stay empty");
}

Fonts::~Fonts() {
  FT_Stroker_Done(library_->stroker);
  // Also closes all faces. It runs before library_ frees the bytes that some of them read from.
  FT_Done_FreeType(library_->library);
}

bool Fonts::Add(std::string name, std::string bytes) {
  if (library_->Find(name) >= 0) return true;
  FT_Face face = nullptr;
  FT_New_Memory_Face(library_->library, reinterpret_cast<const FT_Byte*>(bytes.data()),
                     static_cast<FT_Long>(bytes.size()), 0, &face);
  // The face reads from these bytes as long as it lives, wherever the text that holds them moves to.
  if (library_->Take(name, face, std::move(bytes))) return true;
  LogError("Font \"{}\" cannot be read", name);
  return false;
}

int Fonts::Find(std::string_view name) {
  if (name.empty()) return 0;
  if (const int known = library_->Find(name); known >= 0) return known;
  // The set takes each name once, so a text that asks again and again logs a single line.
  if (library_->missing.emplace(name).second)
    LogWarning("There is no font \"{}\"; the usual one is used", name);
  return 0;
}

const Fonts::Letter& Fonts::Look(int font, char32_t character) {
  constexpr uint16_t kUnknown = 0xffff;
  static const Letter kNothing;
  if (library_->faces.empty()) return kNothing;
  Library::Face& face = *library_->faces[font];
  if (character >= kTable) {
    const auto [place, is_new] = face.rare_letters.try_emplace(character);
    if (is_new) place->second = library_->Search(font, character);
    return place->second;
  }
  // The table of 65536 letters is made when a font is first asked, and not resized again, so
  // references into it last.
  if (face.letters.empty()) face.letters.resize(kTable, {kUnknown, 0, 0});
  Letter& letter = face.letters[character];
  if (letter.face == kUnknown) letter = library_->Search(font, character);
  return letter;
}

float Fonts::Ascent(int font) const {
  return library_->faces.empty() ? 0.93f : library_->faces[font]->ascent;
}

float Fonts::Descent(int font) const {
  return library_->faces.empty() ? 0.21f : library_->faces[font]->descent;
}

float Fonts::LineGap(int font) const {
  return library_->faces.empty() ? 0 : library_->faces[font]->line_gap;
}

const LetterPicture& Fonts::Draw(const Letter& letter, const LetterLook& look, int phase) {
  static const LetterPicture kNothing;
  // Written this way round, the test turns away a size that is not a number as well.
  if (!letter.glyph || !(look.size <= kLargest)) return kNothing;
  Library& library = *library_;
  if (library.resets != Atlas::Get().Resets()) {
    library.pictures.clear();
    library.resets = Atlas::Get().Resets();
  }
  const auto sixteenths = [](float pixels, uint64_t most) {
    return std::min(static_cast<uint64_t>(std::lround(pixels * 16)), most);
  };
  // Bits of the key from below: italic 0, bold 1, phase 3 and 4, outline from 5, size from 19,
  // glyph from 34, face from 58. The limits keep size and outline within their bits. Size 20 is
  // stored as 320, and sizes that round to the same sixteenth share a picture.
  const uint64_t key = uint64_t{letter.face} << 58 ^ uint64_t { letter.glyph } << 34 ^
                       sixteenths(look.size, 0x7fff) << 19 ^ sixteenths(look.outline, 0x1fff) << 5 ^
                       static_cast<uint64_t>(phase) << 3 ^ uint64_t { look.bold } << 1 ^
                       uint64_t { look.italic };
  const auto [place, is_new] = library.pictures.try_emplace(key);
  // An empty picture is kept too, so a blank or a glyph that fails is not tried again for each
  // draw.
  if (is_new) place->second = library.Draw(letter, look, phase);
  return place->second;
}

}  // namespace engine
