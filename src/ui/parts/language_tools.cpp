/*
 * Adapts texts, pictures and fonts to the language that LanguageMgr reports. The components act in
 * their start-up methods and write to the text or picture on their object, or to the fonts below
 * it. Pictures go through LanguageVariant for the path and Localised for loading, with the present
 * picture as the fallback.
 */
#include "ui/parts/language_tools.h"

#include "engine/graphics/sprite_renderer.h"
#include "foundation/asset_bundle_manager.h"

namespace Game {

DESCRIBED(LanguageTextTools)
DESCRIBED(LanguageTextProTool)
DESCRIBED(LanguageImageTools)
DESCRIBED(LanguageSkinnedMeshRendererlTools)
DESCRIBED(ChangeTextFont)
DESCRIBED(AutoChangeTextFontByLang)
DESCRIBED(NonBreakingSpaceTextComponent)

namespace {

constexpr std::string_view kBold = "UI_Common_Font_Bold_SC";
constexpr std::string_view kMedium = "UI_Common_Font_Medium_SC";
constexpr std::string_view kJapaneseBold = "UI_Common_Font_Bold_SC_JA";
constexpr std::string_view kJapaneseCard = "UI_Common_Font_Bold_CardText_JA";

}  // namespace

void LanguageTextTools::OnEnable() {
  auto* text = Get<engine::Text>();
  // While the table is not loaded the text stays as it is, and the next enabling tries again.
  if (text && LanguageMgr::IsLoaded(languageType)) text->SetText(LanguageMgr::Language(key, languageType));
}

std::string LanguageVariant(std::string_view path, std::string_view suffix) {
  const size_t file = path.rfind('/') + 1;  // 0 without a folder
  // The search starts behind the last slash, so a dot in a folder's name does not count. The
  // suffix goes before the first dot of the file name: "title.9.png" becomes "title_ja.9.png".
  const size_t dot = path.find('.', file);
  if (suffix.empty() || dot == path.npos) return {};
  return std::string(path.substr(0, dot)) + "_" + std::string(suffix) + std::string(path.substr(dot));
}

namespace {

/// The picture's variant for the player's language; `usual` when there is none.
engine::SpritePtr Localised(std::string_view path, engine::SpritePtr usual) {
  const std::string variant = LanguageVariant(path, Singleton<LanguageMgr>::Ref().GetLanguageSuffix());
  const engine::SpritePtr found =
      variant.empty() ? nullptr : AssetBundleManager::Instance().LoadAsset<engine::Sprite>(variant);
  return found ? found : usual;
}

}  // namespace

void LanguageImageTools::Start() {
  if (auto* image = Get<engine::Image>()) image->sprite = Localised(imageSourcePath, image->sprite);
}

void LanguageSkinnedMeshRendererlTools::Start() {
  if (auto* drawn = Get<engine::SpriteRenderer>())
    drawn->sprite = Localised(materialSourcePath, drawn->sprite);
}

void AutoChangeTextFontByLang::ChangeFont() {
  if (Singleton<LanguageMgr>::Ref().GetLanguage() != "Japanese") return;
  for (engine::Text* text : Object().GetAllBelow<engine::Text>(true)) {
    // The mark is tested first, so a card's text gets the card font whatever it had. Other texts
    // change only from the two listed fonts and otherwise keep their own.
    if (text->Get<ChangeTextFont>())
      text->font = kJapaneseCard;
    else if (text->font == kBold || text->font == kMedium)
      text->font = kJapaneseBold;
  }
}

std::string NonBreakingSpaceTextComponent::Trim(std::string_view src) {
  std::string out(src);
  if (Singleton<LanguageMgr>::Ref().GetLanguage() == "English") return out;
  // Goes on behind the inserted character, which is longer than one byte. In "a b c" the blank at
  // 1 is replaced and the search continues at 3.
  for (size_t at = 0; (at = out.find(' ', at)) != out.npos; at += no_breaking_space.size())
    out.replace(at, 1, no_breaking_space);
  return out;
}

void NonBreakingSpaceTextComponent::Awake() {
  text = Get<engine::Text>();
  // Trimming a trimmed text changes nothing, so setting it from within its own change signal
  // settles on the same text.
  if (text) text->OnTextChanged.Add(this, [this] { text->SetText(Trim(text->text)); });
}

void NonBreakingSpaceTextComponent::Start() {
  if (text) text->SetText(Trim(text->text));
}

}  // namespace Game
