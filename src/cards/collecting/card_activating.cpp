/*
 * Presents something newly gained, such as a hero, a costume or a card, on a screen of its own,
 * and runs a callback when it goes. UINewCardActivating::OnEnter takes the model and the callback
 * from the intent and calls InitUI, which each subclass extends after calling its parent's
 * version. OnExit follows the same chain, and the subclasses give back the shared parts they
 * created. The costume screen also offers to put the costume on before it closes.
 */
#include "cards/collecting/card_activating.h"

#include <utility>

#include "cards/card_controller.h"
#include "config/collectable_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UINewCardActivating)
DESCRIBED(UIHeroCardActivating)
DESCRIBED(UIHeroActivating)
DESCRIBED(UISkinActivating)
DESCRIBED(UIItemActivating)
DESCRIBED(UIEquipActivating)

void UINewCardActivating::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  cardItem_ = intent->Extras().Get(CardActivatingModelKey);
  callback_ = intent->Extras().Get(CallbackKey);
  AudioMgr::PlayEffect("ItemGet");
  // Without a card the screen is left as it was built: nothing is filled in and the closing delay
  // doesn't start.
  if (cardItem_) InitUI();
}

void UINewCardActivating::InitUI() {
  // Blocks closing until the delayed call below enables the button again, so a stray tap can't
  // skip the screen.
  CloseBtn->interactable = false;
  TextName->SetText(cardItem_->Name);
  if (TextNameOverlay) TextNameOverlay->SetText(cardItem_->Name);
  TextDesc->SetText(cardItem_->Description);
  LoadImage(ImgBg.Get(), std::string(BACKGROUND_ASSET_PATH));
  Invoke("OnViewTouchEnabled", DELAY_TIME(), 0, [this] { OnViewTouchEnabled(); });
  SortLayers();
}

void UINewCardActivating::OnViewTouchEnabled() {
  CloseBtn->interactable = true;
}

// Stacks three canvases from the root's order upwards: with a root order of 10 they get 10, 11 and
// 12.
void UINewCardActivating::SortLayers() {
  if (!GetUIRootCanvas()) return;
  int order = GetUIRootCanvas()->sorting_order;
  for (engine::Canvas* canvas : {BackLayers.Get(), Foreground.Get(), FrontLayers.Get()}) {
    if (canvas) {
      canvas->override_sorting = true;
      canvas->sorting_order = order;
    }
    // Counts a missing canvas too, so the others keep their places.
    ++order;
  }
}

void UINewCardActivating::LoadImage(engine::Image* image, const std::string& path) {
  // A null image, an empty path or a sprite that isn't found leaves the present picture in place.
  const engine::SpritePtr sprite = image && !path.empty() ? engine::FindSprite(path) : nullptr;
  if (sprite) image->sprite = sprite;
}

std::string UINewCardActivating::RareText(int rarity) {
  return rarity < 1 ? "" : LanguageMgr::LanguageUI("UI_Hero_Activating_Prefab_" + std::to_string(rarity));
}

void UINewCardActivating::OnExit() {
  BaseLayer::OnExit();
  // The delayed call is withdrawn by the same name, so it can't touch the button after the exit.
  CancelInvoke("OnViewTouchEnabled");
  // In a rebuild the callback is kept and not run, since the screen isn't really finished.
  if (LayerManager::IsRebuilding()) return;
  // Empties callback_ before running it, so that it runs once even if it leads back here.
  if (const Action next = std::exchange(callback_, {})) next();
}

// ---------------------------------------------------------------- heroes

void UIHeroCardActivating::InitUI() {
  UINewCardActivating::InitUI();
  const NewCardActivatingModel::HeroItem* hero = Hero();
  // The model may be of another kind; then just the common part is filled in.
  if (!hero) return;
  LoadImage(ImgCamp.Get(), hero->CampIconPath);
  ImgHero->Object().SetActive(true);
  if (ImgHeroJA) ImgHeroJA->Object().SetActive(false);
  LoadImage(ImgHero.Get(), hero->ImagePath);
  // UISkinActivating replaces both lookups, so a costume gets its own words and icon through this
  // same code.
  TextRare->SetText(GetRareText(hero->Rarity));
  SetPicture(ImgRare, GetRareIcon(hero->Rarity));
  if (!hero->VoicePath.empty()) AudioMgr::PlayVocal(hero->VoicePath);
}

void UIHeroCardActivating::OnExit() {
  AudioMgr::FadeVocal();  // before the next one speaks
  UINewCardActivating::OnExit();
}

std::string UIHeroCardActivating::GetRareIcon(int rarity) const {
  return std::string(Constant::Pick(Constant::ImgCardRarePaths, rarity));
}

void UIHeroActivating::InitUI() {
  UIHeroCardActivating::InitUI();
  // Index 0 stands in when the model isn't a hero.
  SetPicture(ImgHeroType, Constant::Pick(Constant::ImgHeroCardTypePath, Hero() ? Hero()->HeroType : 0));
}

// ---------------------------------------------------------------- costumes

namespace {

const NewCardActivatingModel::SkinItem* SkinOf(const NewCardActivatingModel::CardPtr& card) {
  return dynamic_cast<const NewCardActivatingModel::SkinItem*>(card.get());
}

/// The player's own card of the hero whose costume it is.
CardModel::Card WearerOf(const NewCardActivatingModel::CardPtr& card) {
  const auto* skin = SkinOf(card);
  const CardModel::Card hero = skin ? Singleton<CardModel>::Ref().GetBaseCard(skin->HeroID) : nullptr;
  // The hero must be found, active and really a hero card; otherwise there is nobody to wear the
  // costume and the result is null.
  return hero && hero->active && hero->ty == CardItemType::HeroCard ? hero : nullptr;
}

}  // namespace

void UISkinActivating::InitUI() {
  UIHeroCardActivating::InitUI();
  const auto* skin = SkinOf(cardItem_);
  if (!skin) return;
  avatar_ = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, AvatarTran.Get());
  if (avatar_) avatar_->Init(skin->AvatarIconPath, skin->AvatarFramePath);
}

// The rarity is ignored: a costume shows its hero's name followed by a fixed text.
std::string UISkinActivating::GetRareText(int) const {
  const auto* skin = SkinOf(cardItem_);
  return (skin ? skin->HeroName : "") + LanguageMgr::LanguageUI("UI_Skin_Activating_Prefab_1");
}

std::string UISkinActivating::GetRareIcon(int rarity) const {
  return Format(LoadConfigMgr::GetResourceCode("UI_Lobby_Basic_Skin_Rarity"), rarity);
}

void UISkinActivating::OnClose() {
  // With nobody to wear the costume there is nothing to ask, so the screen closes at once.
  if (!WearerOf(cardItem_)) {
    CloseSelf();
    return;
  }
  // The question closes before its answer runs, and this screen with it: by then only the card is left.
  UITools::ShowConfirm(
      LanguageMgr::LanguageUI("system_1"),
      Format(LanguageMgr::LanguageUI("UI_Skin_Activating_Prefab_2"), cardItem_->Name),
      LanguageMgr::LanguageUI("UI_Skin_Activating_Prefab_3"),
      [card = cardItem_] {
        // The wearer is looked up again, because the cards may have changed while the question was
        // open.
        if (const CardModel::Card hero = WearerOf(card))
          Singleton<CardController>::Ref().OnReq1304(hero->uid, card->ID);
      },
      {},
      [screen = engine::Ref<UISkinActivating>(this)] {
        // The reference is tested first, as the screen may be gone by the time this runs.
        if (screen) screen->CloseSelf();
      });
}

void UISkinActivating::OnExit() {
  UIHeroCardActivating::OnExit();
  // Null if the model wasn't a costume or no avatar could be made; otherwise it goes back for
  // reuse.
  if (avatar_) avatar_->DoRecycle();
}

// ---------------------------------------------------------------- cards

void UIItemActivating::InitUI() {
  UINewCardActivating::InitUI();
  const CollectingModel& collection = Singleton<CollectingModel>::Ref();
  const auto* item = Cfg_Item_JsonReader::GetConfig(collection.GetInUsingID(CollectingType::CardBack));
  // The card back in use leads to an item, and that item's para1 to the config row. Without an
  // item 0 is looked up, and without a row the picture stays.
  const auto* back = Cfg_CardBack_JsonReader::GetConfig(item ? item->para1 : 0);
  if (back) LoadImage(ImgCardBack.Get(), back->cardBack);
  card_ = UxShareManager::CreateShareUI<CommonCardDetail>(UxShareManager::CommonCardDetail, CardTran.Get());
  // Ends just this part: UIEquipActivating still sets its rarity afterwards.
  if (!card_) return;
  card_->Init(CreateSingleCardDetail(cardItem_->ID, 0, -1, 0, 1));
  // As the first child, the card is drawn behind its siblings.
  card_->Object().SetAsFirstSibling();
}

void UIItemActivating::OnExit() {
  UINewCardActivating::OnExit();
  if (card_) card_->DoRecycle();
}

void UIEquipActivating::InitUI() {
  UIItemActivating::InitUI();
  TextRare->SetText(RareText(cardItem_->Rarity));
  SetPicture(ImgRare, Constant::Pick(Constant::ImgCardRarePaths, cardItem_->Rarity));
}

}  // namespace Game
