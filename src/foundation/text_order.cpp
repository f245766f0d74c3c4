/*
 * Compares two UTF-8 texts with an ICU collator for the player's language, which is kept between
 * calls and made anew when the language changes.
 */
#include "foundation/text_order.h"

#include <unicode/coll.h>

#include <memory>
#include <string>

#include "foundation/language_mgr.h"
#include "foundation/singleton.h"

namespace Game {

int CompareTexts(std::string_view a, std::string_view b) {
  static std::string made_for;
  static std::unique_ptr<icu::Collator> collator;
  const std::string language = LanguageMgr::GetLanguageShort(Singleton<LanguageMgr>::Ref().GetLanguage());
  if (!collator || made_for != language) {
    UErrorCode status = U_ZERO_ERROR;
    // ICU names Traditional Chinese by its script, not by the game's short code.
    const char* locale = language == "zht" ? "zh_Hant" : language.c_str();
    collator.reset(icu::Collator::createInstance(icu::Locale(locale), status));
    if (U_FAILURE(status)) collator.reset();
    made_for = language;
  }
  // Without a collator the bytes decide; the next call tries again to make one.
  if (!collator) return a.compare(b);
  UErrorCode status = U_ZERO_ERROR;
  return collator->compareUTF8({a.data(), static_cast<int32_t>(a.size())},
                               {b.data(), static_cast<int32_t>(b.size())}, status);
}

}  // namespace Game
