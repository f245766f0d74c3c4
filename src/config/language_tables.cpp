/*
 * Registers the five text tables and, for the main one, rewrites the rich-text font sizes in its
 * four language columns once its rows are read.
 */
#include "config/language_tables.h"

#include "config/reader_entry.h"

namespace Game {

DESCRIBED(Cfg_Language_JsonData)
DESCRIBED(Cfg_LanguageVoice_JsonData)
DESCRIBED(Cfg_LanguageUi_JsonData)
DESCRIBED(Cfg_LanguageErrorCode_JsonData)
DESCRIBED(Cfg_LanguageName_JsonData)

bool Cfg_Language_JsonReader::Init(CfgJson* json) {
  // Goes to the front, ahead of callbacks already registered, so that those find the texts
  // rewritten.
  finishInitCallback.insert(finishInitCallback.begin(), [this] {
    for (auto& [id, row] : Rows())
      for (std::string* text : {&row.zh, &row.zht, &row.en, &row.ja})
        if (text->find("<size=") != text->npos) *text = ReplaceRichTextFontSize(*text);
  });
  return CfgFile::Init(json);
}

static const CfgReaders kLanguageTables{CFG_READER(Language), CFG_READER(LanguageVoice),
                                        CFG_READER(LanguageUi), CFG_READER(LanguageErrorCode),
                                        CFG_READER(LanguageName)};

}  // namespace Game
