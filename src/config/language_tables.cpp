#include "config/language_tables.h"

namespace Game {

bool Cfg_Language_JsonReader::Init(CfgJson* json) {
  finishInitCallback.insert(finishInitCallback.begin(), [this] {
    for (auto& [id, row] : Rows())
      for (std::string* text : {&row.zh, &row.zht, &row.en, &row.ja})
        if (text->find("<size=") != text->npos) *text = ReplaceRichTextFontSize(*text);
  });
  return CfgFile::Init(json);
}

}  // namespace Game
