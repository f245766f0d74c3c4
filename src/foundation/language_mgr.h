#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/describe.h"
#include "foundation/singleton.h"

namespace Game {

/// Texts by key in the player's language, and voices in the language chosen for them.
/// `Singleton<LanguageMgr>`. A language is its English name: "English", "Chinese", "ChineseTraditional",
/// "ChineseSimplified", "Japanese" ... Main thread only.
class LanguageMgr {
 public:
  enum class LanguageType { Common, UI, Voice, ErrorCode };  // all but Voice read the same table

  struct Row {
    std::string_view language, code;
  };

  /// The text of a key; empty when the table has no such key, or is not loaded.
  static std::string LanguageUI(std::string_view key) { return Language(key, LanguageType::UI); }
  static std::string Language(std::string_view key, LanguageType languageType = LanguageType::Common);
  static std::string LanguageErrorCode(int code) {
    return Language(std::to_string(code), LanguageType::ErrorCode);
  }
  /// The asset path of a voice line.
  static std::string LanguageVoice(std::string_view key) { return Language(key, LanguageType::Voice); }
  /// False while the table is not loaded: widgets then leave their text as it is.
  static bool IsLoaded(LanguageType languageType = LanguageType::UI);

  static std::string GetFieldNameByLang(std::string_view field);       // "name" to "name_lang_en"
  static std::string GetFieldNameByVocalLang(std::string_view field);  // "name" to "name_vlang_en"
  static std::string GetFieldNameByShort(std::string_view field);      // "name" to "nameen"

  /// Reads the offered languages and the player's choice. After the first tables are loaded.
  void Init();

  std::string GetLanguage() const;
  std::string GetVocalLanguage() const;
  /// Stores the choice; screens of the login and lobby scenes are built again.
  void SetLanguage(std::string_view lang);
  void SetVocalLanguage(std::string_view lang);
  void SetDefaultLanguage();  // from the device
  void SetDefaultLanguage(std::string_view lang) { defaultLanguage_ = lang; }
  void SetDefaultVocalLanguage(std::string_view lang);

  static std::string GetLanguageShort(std::string_view lang);
  static std::string GetLanguageByShort(std::string_view code);
  static std::string GetLanguageAudioShort(std::string_view lang);
  /// Of localised pictures and materials: empty for Chinese, else the short code.
  std::string GetLanguageSuffix() const;

  std::string GetSupportLangStr() const;
  std::string GetSupportVLangStr() const;
  void ParseSupportLang();
  void ParseSupportVLang();

  // What the settings screen offers: names to show and, in the same order, their short codes.
  std::vector<std::string> SupportLangName, SupportLangShot;
  std::vector<std::string> SupportVLangName, SupportVLangShot;

  static const std::vector<std::string_view> SupportLanguages;
  static const std::vector<Row> LanguageShortMap;
  static const std::vector<Row> LanguageAudioMap;

 private:
  std::string defaultLanguage_ = "English";
  std::string defaultVocalLanguage_ = "Chinese";
  std::string systemLanguage_ = "English";  // what texts are looked up in

  DESCRIBE_RECORD(LanguageMgr, FIELDS(SupportLangName, SupportLangShot, SupportVLangName, SupportVLangShot),
                  METHODS(LanguageUI, LanguageErrorCode, LanguageVoice, GetFieldNameByLang,
                          GetFieldNameByVocalLang, GetFieldNameByShort, GetLanguage, GetVocalLanguage,
                          SetLanguage, SetVocalLanguage, SetDefaultVocalLanguage, GetLanguageShort,
                          GetLanguageByShort, GetLanguageSuffix))
};

}  // namespace Game
