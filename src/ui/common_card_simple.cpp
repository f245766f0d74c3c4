/*
 * Shows a card given by id or uid, with its level, stars and talent, and lets it be greyed out.
 * Both Init methods store the overrides before they show the card, because showing it runs FullUI
 * at once.
 */
#include "ui/common_card_simple.h"

#include "cards/card_model.h"
#include "foundation/singleton.h"

namespace Game {

void CommonCardSimple::Init(int id, int lv, int skinID, int flashCard, int talentID) {
  Override(lv, skinID, flashCard, talentID);
  ShowById(id);
}

void CommonCardSimple::Init(const std::string& uid, int lv, int skinID, int flashCard, int talentID) {
  _heroUID = uid;
  Override(lv, skinID, flashCard, talentID);
  Show(Singleton<CardModel>::Ref().Get(uid));
}

void CommonCardSimple::FullUI() {
  const bool hero = _baseCard->ty == CardItemType::HeroCard;
  HideLv(!hero);
  if (hero) FullLevel();
  FullCardRare(_baseCard->rare);
  FullPicture();
  FullFrame();
  SetStar(_baseCard->star());
  // A talent passed to Init comes first, then the one the hero uses. The 0 for other cards is
  // never drawn, as the base hides the badge for them.
  SetTalent(_talentID != kOwn ? _talentID
            : hero            ? static_cast<const HeroCard&>(*_baseCard).inUseTalentID
                              : 0);
}

void CommonCardSimple::SetTalent(int talentID) {
  TalentIcon->Object().SetActive(true);
  CommonCardBase::SetTalent(talentID);
}

void CommonCardSimple::SetInteractable(bool interactable) {
  _interactable = interactable;
  SetGray(!interactable);
}

void CommonCardSimple::SetGray(bool gray) {
  for (const auto& image : {ImgFrameBg, ImgIcon, ImgCardRare, TalentIcon})
    image->color = gray ? _garyColor : _defaultColor;
}

void CommonCardSimple::SetFlip() {
  CommonCardBase::SetFlip();
  SetTalentActive(false);
}

void CommonCardSimple::SetClickAction(Action action) {
  if (!action) return AwardTile::SetClickAction({});
  AwardTile::SetClickAction(ForTile(Action([action = std::move(action)](CommonCardSimple* tile) {
    // Asked at the time of the tap, so SetInteractable also works on an action that was set
    // earlier.
    if (tile->_interactable) action(tile);
  })));
}

void CommonCardSimple::OnReset() {
  CommonCardBase::OnReset();
  // Also removes the grey, since SetInteractable sets both.
  SetInteractable(true);
  HideRarity(true);
  ChangeLvColor(_defaultColor);
}

void CommonCardSimple::OnRecycle() {
  CommonCardBase::OnRecycle();
  SetGray(false);
}

}  // namespace Game
