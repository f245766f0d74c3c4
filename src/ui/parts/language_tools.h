#pragma once

#include <string>
#include <string_view>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/language_mgr.h"

namespace Game {

// Components that make a template's texts, pictures and fonts follow the player's language. They act when
// their object appears; after a change of language the screens are built anew.

/// Fills the text of its object: LanguageTextTools.key="mail_delete".
class LanguageTextTools : public engine::Component {
 public:
  LanguageMgr::LanguageType languageType = LanguageMgr::LanguageType::UI;
  std::string key;

  void OnEnable() override;

  DESCRIBE(LanguageTextTools, engine::Component, FIELDS(languageType, key))
};

/// The same for texts with links.
class LanguageTextProTool : public LanguageTextTools {
  DESCRIBE(LanguageTextProTool, LanguageTextTools)
};

/// Shows the picture's variant for the language when there is one: title.png has title_ja.png beside it.
class LanguageImageTools : public engine::Component {
 public:
  std::string imageSourcePath;  // of the usual picture

  void Start() override;

  DESCRIBE(LanguageImageTools, engine::Component, FIELDS(imageSourcePath))
};

/// The same for the surface of a figure or prop of the world.
class LanguageSkinnedMeshRendererlTools : public engine::Component {
 public:
  std::string materialSourcePath;  // of the usual surface

  void Start() override;

  DESCRIBE(LanguageSkinnedMeshRendererlTools, engine::Component, FIELDS(materialSourcePath))
};

/// "folder/title.png" in "ja": "folder/title_ja.png". Empty without a path, a suffix or a file extension.
std::string LanguageVariant(std::string_view path, std::string_view suffix);

/// Marks texts on cards, which have a Japanese font of their own.
class ChangeTextFont : public engine::Component {
  DESCRIBE(ChangeTextFont, engine::Component)
};

/// In Japanese, gives the texts at and below its object Japanese fonts in place of the Chinese ones.
class AutoChangeTextFontByLang : public engine::Component {
 public:
  void Start() override { ChangeFont(); }
  void ChangeFont();

  DESCRIBE(AutoChangeTextFontByLang, engine::Component, METHODS(ChangeFont))
};

/// Keeps lines from breaking at blanks in every language but English.
class NonBreakingSpaceTextComponent : public engine::Component {
 public:
  static constexpr std::string_view no_breaking_space = "\u00A0";

  static std::string Trim(std::string_view src);

  void Awake() override;
  void Start() override;

 private:
  engine::Ref<engine::Text> text;

  DESCRIBE(NonBreakingSpaceTextComponent, engine::Component)
};

}  // namespace Game
