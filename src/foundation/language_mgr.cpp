/*
 * Settles which languages the game shows and speaks, and turns keys into words or voice paths. The
 * global config says which languages are offered, the device's language yields the defaults, and
 * the settings hold the player's choice. GetLanguage and GetVocalLanguage work the choice out
 * afresh on each call, so a stored language that is not offered gives way to the first offered
 * one. Text lookups read the cached systemLanguage_ instead, which Init and SetLanguage renew.
 */
#include "foundation/language_mgr.h"

#include <algorithm>

#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "engine/ui/text.h"
#include "foundation/screens.h"
#include "foundation/tables.h"

namespace Game {

DESCRIBED(LanguageMgr)

namespace {

constexpr std::string_view kLanguageKey = "Language";
constexpr std::string_view kVocalLanguageKey = "VocalLanguage";

LanguageMgr& Manager() {
  return Singleton<LanguageMgr>::Ref();
}

bool Contains(const std::vector<std::string>& list, std::string_view text) {
  return std::find(list.begin(), list.end(), text) != list.end();
}

bool SameName(std::string_view a, std::string_view b) {
  // The form of std::equal with both ends also compares lengths, so a mere prefix does not match.
  // The unsigned char parameters matter because tolower is undefined for negative values.
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

std::string_view Find(const std::vector<LanguageMgr::Row>& map, std::string_view language) {
  for (const LanguageMgr::Row& row : map)
    if (row.language == language) return row.code;
  // A name without a row stands for itself, so a device language such as "French" gets the code
  // "French". The view may then point into the argument, which is why callers copy it at once.
  return language;
}

/// "English,en|日本語,ja" into names and short codes.
void ParseOffered(std::string_view text, std::vector<std::string>& names, std::vector<std::string>& codes) {
  names.clear();
  codes.clear();
  while (!text.empty()) {
    const std::string_view item = text.substr(0, text.find('|'));
    // Skips the item and its '|'. The last item has none after it, and without the min the prefix
    // would be one longer than the text.
    text.remove_prefix(std::min(item.size() + 1, text.size()));
    const size_t comma = item.find(',');
    // Skipping the whole item keeps names and codes in step, so one index fits both lists.
    if (comma == item.npos) continue;
    names.emplace_back(item.substr(0, comma));
    // The code ends at a second comma if there is one: "English,en,x" gives "en". Without it the
    // count becomes huge and substr cuts it at the item's end.
    codes.emplace_back(item.substr(comma + 1, item.find(',', comma + 1) - comma - 1));
  }
}

std::string GlobalText(std::string_view key) {
  const auto value = Tables::GlobalConfig ? Tables::GlobalConfig(key) : std::nullopt;
  return std::string(value.value_or(""));
}

/// The stored choice, or the first offered language when that one is not offered.
std::string Choice(std::string_view key, const std::string& fallback,
                   const std::vector<std::string>& offered) {
  const std::string stored = engine::Settings::GetText(key, fallback);
  std::string chosen = fallback;  // also for what is no language
  for (std::string_view language : LanguageMgr::SupportLanguages)
    if (SameName(language, stored)) chosen = language;
  if (offered.empty()) return chosen;
  // Compared by code, not by name: "ChineseSimplified" passes when "zh" is offered. With "en" and
  // "ja" offered, a stored "Thai" has the code "th", is not found and becomes "English".
  return Contains(offered, LanguageMgr::GetLanguageShort(chosen))
             ? chosen
             : LanguageMgr::GetLanguageByShort(offered.front());
}

}  // namespace

const std::vector<std::string_view> LanguageMgr::SupportLanguages = {
    "English", "Chinese", "ChineseTraditional", "ChineseSimplified", "Thai", "Indonesian",
    "German",  "Japanese"};

// The order of rows counts: GetLanguageByShort takes the first match, so "zh" leads back to
// "Chinese" and not to "ChineseSimplified".
const std::vector<LanguageMgr::Row> LanguageMgr::LanguageShortMap = {{"English", "en"},
                                                                     {"Chinese", "zh"},
                                                                     {"ChineseTraditional", "zht"},
                                                                     {"ChineseSimplified", "zh"},
                                                                     {"Thai", "th"},
                                                                     {"Indonesian", "idn"},
                                                                     {"German", "de"},
                                                                     {"Japanese", "ja"}};

const std::vector<LanguageMgr::Row> LanguageMgr::LanguageAudioMap = {{"English", "EN"},
                                                                     {"Chinese", "CN"},
                                                                     {"ChineseTraditional", "CN"},
                                                                     {"ChineseSimplified", "CN"},
                                                                     {"Japanese", "JA"}};

// Runs during static initialisation, so templates have a source of words even before Init.
static const bool g_words_of_templates = [] {
  engine::SetWordSource(&LanguageMgr::LanguageUI);
  return true;
}();

bool LanguageMgr::IsLoaded(LanguageType languageType) {
  return languageType == LanguageType::Voice ? static_cast<bool>(Tables::LanguageVoice)
                                             : static_cast<bool>(Tables::Language);
}

std::string LanguageMgr::Language(std::string_view key, LanguageType languageType) {
  if (!IsLoaded(languageType)) return "";
  if (languageType == LanguageType::Voice) {
    const auto voice = Tables::LanguageVoice(key);
    std::string path(voice.value_or(""));
    const std::string code = GetLanguageAudioShort(Manager().GetVocalLanguage());
    // Moving on by the length of the code skips what was just put in. With "JA", "{0}/a_{0}"
    // becomes "JA/a_JA".
    for (size_t at = 0; (at = path.find("{0}", at)) != path.npos; at += code.size())
      path.replace(at, 3, code);
    return path;
  }
  const auto text = Tables::Language(key);
  if (!text) return "";
  const std::string& language = Manager().systemLanguage_;
  if (language == "ChineseTraditional") return std::string(text->zht);
  if (language == "English") return std::string(text->en);
  if (language == "Japanese") return std::string(text->ja);
  // Languages without a branch above, Thai and German among them, get the zh column.
  return std::string(text->zh);
}

std::string LanguageMgr::GetFieldNameByLang(std::string_view field) {
  return std::string(field) + "_lang_" + GetLanguageShort(Manager().GetLanguage());
}
std::string LanguageMgr::GetFieldNameByVocalLang(std::string_view field) {
  return std::string(field) + "_vlang_" + GetLanguageShort(Manager().GetVocalLanguage());
}
std::string LanguageMgr::GetFieldNameByShort(std::string_view field) {
  // Goes by the voice language and adds no separator: "name" with Japanese voices gives "nameja".
  return std::string(field) + GetLanguageShort(Manager().GetVocalLanguage());
}

void LanguageMgr::Init() {
  engine::SetWordSource(&LanguageUI);  // text="@key" in templates
  // The order is needed: the defaults are picked from the offered lists, and GetLanguage falls
  // back on the defaults.
  ParseSupportLang();
  ParseSupportVLang();
  SetDefaultLanguage();
  systemLanguage_ = GetLanguage();
}

std::string LanguageMgr::GetLanguage() const {
  return Choice(kLanguageKey, defaultLanguage_, SupportLangShot);
}
std::string LanguageMgr::GetVocalLanguage() const {
  return Choice(kVocalLanguageKey, defaultVocalLanguage_, SupportVLangShot);
}

void LanguageMgr::SetLanguage(std::string_view lang) {
  engine::Settings::SetText(kLanguageKey, lang);
  engine::Settings::Save();
  // Read back instead of copied from lang, because a language that is not offered is stored but
  // not used.
  systemLanguage_ = GetLanguage();
  const Screens::Place place = Screens::Get().Where();
  // On other screens, words already drawn stay in the former language until something draws them
  // anew.
  if (place == Screens::Place::Login || place == Screens::Place::Home) Screens::Get().Redraw();
}

void LanguageMgr::SetVocalLanguage(std::string_view lang) {
  engine::Settings::SetText(kVocalLanguageKey, lang);
  engine::Settings::Save();
}

void LanguageMgr::SetDefaultLanguage() {
  const std::string device = engine::Device::SystemLanguage();
  const std::string code = GetLanguageShort(device);
  const auto pick = [&](const std::vector<std::string>& offered, const char* without_any) {
    // A device set to "German" with "en" and "ja" offered has the code "de", which is missing, so
    // the first offer makes it "English". The second argument counts only when nothing is offered.
    if (Contains(offered, code)) return device;
    return offered.empty() ? std::string(without_any) : GetLanguageByShort(offered.front());
  };
  SetDefaultLanguage(pick(SupportLangShot, "English"));
  SetDefaultVocalLanguage(pick(SupportVLangShot, "Chinese"));
}

void LanguageMgr::SetDefaultVocalLanguage(std::string_view lang) {
  // The Chinese variants share one voice language, so "ChineseTraditional" ends up with the code
  // "zh" here and not "zht".
  defaultVocalLanguage_ = lang.starts_with("Chinese") ? "Chinese" : lang;
}

std::string LanguageMgr::GetLanguageShort(std::string_view lang) {
  return std::string(Find(LanguageShortMap, lang));
}

std::string LanguageMgr::GetLanguageByShort(std::string_view code) {
  for (const Row& row : LanguageShortMap)
    if (row.code == code) return std::string(row.language);
  return "English";
}

std::string LanguageMgr::GetLanguageAudioShort(std::string_view lang) {
  return std::string(Find(LanguageAudioMap, lang));
}

std::string LanguageMgr::GetLanguageSuffix() const {
  const std::string language = GetLanguage();
  // Both names with the code "zh" share one result; traditional Chinese is told apart by "zht".
  return language == "Chinese" || language == "ChineseSimplified" ? "" : GetLanguageShort(language);
}

std::string LanguageMgr::GetSupportLangStr() const {
  return GlobalText("supportLang");
}
std::string LanguageMgr::GetSupportVLangStr() const {
  return GlobalText("supportVLang");
}
void LanguageMgr::ParseSupportLang() {
  ParseOffered(GetSupportLangStr(), SupportLangName, SupportLangShot);
}
void LanguageMgr::ParseSupportVLang() {
  // Voices are offered in a list of their own, so a language can be available for text but not for
  // speech.
  ParseOffered(GetSupportVLangStr(), SupportVLangName, SupportVLangShot);
}

}  // namespace Game
