/*
 * Converts through ICU's "Hans-Hant" transliterator, which is built on the first call and kept for
 * later ones.
 */
#include "engine/text/traditional.h"

#include <unicode/translit.h>
#include <unicode/unistr.h>

#include <memory>

namespace engine {

std::string ToTraditional(const std::string& simplified) {
  static const auto transform = [] {
    UErrorCode error = U_ZERO_ERROR;
    return std::unique_ptr<icu::Transliterator>(
        icu::Transliterator::createInstance("Hans-Hant", UTRANS_FORWARD, error));
  }();
  // When ICU could not create it, the text comes back unchanged, on later calls too, since
  // creation is not tried again.
  if (!transform) return simplified;
  icu::UnicodeString text = icu::UnicodeString::fromUTF8(simplified);
  transform->transliterate(text);
  std::string traditional;
  text.toUTF8String(traditional);
  return traditional;
}

}  // namespace engine
