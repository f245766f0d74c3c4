#include "ui/tiles/common_card_simple.h"

#include "foundation/singleton.h"
#include "model/card_model.h"

namespace Game {

DESCRIBED(CommonCardSimple)

void CommonCardSimple::Init(int id, int lv, int skinID, int flashCard, int talentID) {
  Override(lv, skinID, flashCard, talentID);
  ShowById(id);
}

void CommonCardSimple::Init(const std::string& uid, int lv, int skinID, int flashCard, int talentID) {
  heroUID_ = uid;
  Override(lv, skinID, flashCard, talentID);
  Show(Singleton<CardModel>::Ref().Get(uid));
}

void CommonCardSimple::FullUI() {
  const bool hero = baseCard_->ty == CardItemType::HeroCard;
  HideLv(!hero);
  if (hero) FullLevel();
  FullCardRare(baseCard_->rare);
  FullPicture();
  FullFrame();
  SetStar(baseCard_->star());
  SetTalent(talentID_ != kOwn ? talentID_
            : hero            ? static_cast<const HeroCard&>(*baseCard_).inUseTalentID
                              : 0);
}

void CommonCardSimple::SetTalent(int talentID) {
  TalentIcon->Object().SetActive(true);
  CommonCardBase::SetTalent(talentID);
}

void CommonCardSimple::SetInteractable(bool interactable) {
  interactable_ = interactable;
  SetGray(!interactable);
}

void CommonCardSimple::SetGray(bool gray) {
  for (const auto& image : {ImgFrameBg, ImgIcon, ImgCardRare, TalentIcon})
    image->color = gray ? garyColor_ : defaultColor_;
}

void CommonCardSimple::SetFlip() {
  CommonCardBase::SetFlip();
  SetTalentActive(false);
}

void CommonCardSimple::SetClickAction(Action action) {
  if (!action) return AwardTile::SetClickAction({});
  AwardTile::SetClickAction(ForTile(Action([action = std::move(action)](CommonCardSimple* tile) {
    if (tile->interactable_) action(tile);
  })));
}

void CommonCardSimple::OnReset() {
  CommonCardBase::OnReset();
  SetInteractable(true);
  HideRarity(true);
  ChangeLvColor(defaultColor_);
}

void CommonCardSimple::OnRecycle() {
  CommonCardBase::OnRecycle();
  SetGray(false);
}

}  // namespace Game
