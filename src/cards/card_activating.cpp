/*
 * Presents a newly gained card on a layer of its own and runs a callback once it is closed.
 * OnEnter takes card and callback from the intent, and InitUI fills the screen; each more special
 * layer calls its parent's InitUI first and then adds its own parts. The close button stays locked
 * for a short time, and OnExit undoes the timer before it goes on to the callback.
 */
#include "cards/card_activating.h"

#include <utility>

#include "cards/collecting_model.h"
#include "config/collectable_tables.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "ui/layer_manager.h"
#include "ui/ux_share_manager.h"

namespace Game {

namespace {

/// An image without a picture would be a plain sheet.
void ShowIcon(engine::Image& image, std::string_view key) {
  image.sprite = key.empty() ? nullptr : engine::FindSprite(key);
  image.SetEnabled(image.sprite != nullptr);
}

}  // namespace

void UINewCardActivating::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  _cardItem = intent->Extras().GetObject<NewCardActivatingModel::CardPtr>(CardActivatingModelKey);
  _callback = intent->Extras().GetObject<Action>(CallbackKey);
  AudioMgr::PlayEffect("ItemGet");
  if (_cardItem) InitUI();
}

void UINewCardActivating::InitUI() {
  // Locked until the delayed OnViewTouchEnabled below, so a stray tap can't close the layer at
  // once.
  CloseBtn->interactable = false;
  TextName->SetText(_cardItem->Name);
  if (TextNameOverlay) TextNameOverlay->SetText(_cardItem->Name);
  TextDesc->SetText(_cardItem->Description);
  LoadImage(ImgBg.Get(), std::string(BACKGROUND_ASSET_PATH));
  Invoke("OnViewTouchEnabled", DELAY_TIME(), 0, [this] { OnViewTouchEnabled(); });
  SortLayers();
}

void UINewCardActivating::OnViewTouchEnabled() {
  CloseBtn->interactable = true;
}

void UINewCardActivating::SortLayers() {
  if (!GetUIRootCanvas()) return;
  int order = GetUIRootCanvas()->sorting_order;
  // Stacks the canvases from back to front, starting at the root's order: with 10 they get 10, 11
  // and 12. A missing canvas still uses up its number, so the others keep their places.
  for (engine::Canvas* canvas : {BackLayers.Get(), Foreground.Get(), FrontLayers.Get()}) {
    if (canvas) {
      canvas->override_sorting = true;
      canvas->sorting_order = order;
    }
    ++order;
  }
}

// A missing path or sprite leaves the present picture, unlike ShowIcon, which then switches the
// image off.
void UINewCardActivating::LoadImage(engine::Image* image, const std::string& path) {
  const engine::SpritePtr sprite = image && !path.empty() ? engine::FindSprite(path) : nullptr;
  if (sprite) image->sprite = sprite;
}

std::string UINewCardActivating::RareText(int rarity) {
  // Ranks below 1 have no text; rank 3 reads the entry ending in _3.
  return rarity < 1 ? "" : LanguageMgr::LanguageUI("UI_Hero_Activating_Prefab_" + std::to_string(rarity));
}

void UINewCardActivating::OnExit() {
  BaseLayer::OnExit();
  CancelInvoke("OnViewTouchEnabled");
  // A rebuild takes the layer down without the player closing it, so the callback is kept and not
  // run.
  if (LayerManager::IsRebuilding()) return;
  // Emptied before the call, so a second exit, even one caused by the callback itself, can't run
  // it again.
  if (const Action next = std::exchange(_callback, {})) next();
}

// ---------------------------------------------------------------- heroes

void UIHeroCardActivating::InitUI() {
  UINewCardActivating::InitUI();
  const NewCardActivatingModel::HeroItem* hero = Hero();
  // The common parts are already filled by now; only what needs hero data is skipped.
  if (!hero) return;
  LoadImage(ImgCamp.Get(), hero->CampIconPath);
  ImgHero->Object().SetActive(true);
  if (ImgHeroJA) ImgHeroJA->Object().SetActive(false);
  LoadImage(ImgHero.Get(), hero->ImagePath);
  TextRare->SetText(GetRareText(hero->Rarity));
  ShowIcon(*ImgRare, GetRareIcon(hero->Rarity));
  if (!hero->VoicePath.empty()) AudioMgr::PlayVocal(hero->VoicePath);
}

std::string UIHeroCardActivating::GetRareIcon(int rarity) const {
  return std::string(Constant::Pick(Constant::ImgCardRarePaths, rarity));
}

void UIHeroActivating::InitUI() {
  UIHeroCardActivating::InitUI();
  // Without hero data, type 0 is looked up.
  ShowIcon(*ImgHeroType, Constant::Pick(Constant::ImgHeroCardTypePath, Hero() ? Hero()->HeroType : 0));
}

// ---------------------------------------------------------------- cards

void UIItemActivating::InitUI() {
  UINewCardActivating::InitUI();
  const CollectingModel& collection = Singleton<CollectingModel>::Ref();
  // The collectable in use leads to an item, whose para1 names the card back. If either step finds
  // nothing, the picture already on the image stays.
  const auto* item = Cfg_Item_JsonReader::GetConfig(collection.GetInUsingID(CollectingType::CardBack));
  const auto* back = Cfg_CardBack_JsonReader::GetConfig(item ? item->para1 : 0);
  if (back) LoadImage(ImgCardBack.Get(), back->cardBack);
  card_ = UxShareManager::CreateShareUI<CommonCardDetail>(UxShareManager::CommonCardDetail, CardTran.Get());
  if (!card_) return;
  card_->Init(CreateSingleCardDetail(_cardItem->ID, 0, -1, 0, 1));
  // First among its siblings, so it is drawn behind the others under CardTran.
  card_->Object().SetAsFirstSibling();
}

void UIItemActivating::OnExit() {
  UINewCardActivating::OnExit();
  // Empty when there was no card to show or the detail could not be created.
  if (card_) card_->DoRecycle();
}

void UIEquipActivating::InitUI() {
  UIItemActivating::InitUI();
  TextRare->SetText(RareText(_cardItem->Rarity));
  ShowIcon(*ImgRare, Constant::Pick(Constant::ImgCardRarePaths, _cardItem->Rarity));
}

}  // namespace Game
