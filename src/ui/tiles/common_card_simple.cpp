/*
 * Paints a card onto a small tile: both Init overloads store the overrides and then choose the
 * card, and FullUI draws from the two. Colour and light move together, as SetGray tints the images
 * and then switches the light. OnReset puts back white images and clicks, so a reused tile keeps
 * nothing of its last user's greying.
 */
#include "ui/tiles/common_card_simple.h"

#include <algorithm>

#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/tiles/card_finery.h"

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
  ShowLight(true);
  FullFrame();
  SetStar(baseCard_->star());
  // Only kOwn defers to the card: a talent of 0 given to Init reaches SetTalent as 0 even when the
  // hero has one in use.
  SetTalent(talentID_ != kOwn ? talentID_
            : hero            ? static_cast<const HeroCard&>(*baseCard_).inUseTalentID
                              : 0);
}

void CommonCardSimple::ShowLight(bool lit) {
  // OnReset can lead here through SetGray with no card set, hence the check; rarity 0 with an
  // empty path stands for no light.
  Get<CardFinery>()->Show(lit && baseCard_ ? baseCard_->rare : 0, lit && baseCard_ ? PicturePath() : "");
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
  ShowLight(!gray);
}

void CommonCardSimple::SetFlip() {
  CommonCardBase::SetFlip();
  SetTalentActive(false);
}

void CommonCardSimple::SetClickAction(Action action) {
  // An empty action is passed on as empty, since the wrapper below would call it and throw.
  // interactable_ is read at the tap, so SetInteractable works before or after this.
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

void CommonCardSimple::AddPreLoad() {
  GameSceneManager::Instance().AddPreLoadFunc([] {
    const auto& cards = Singleton<CardModel>::Ref().Get();
    const auto hero =
        std::ranges::find(cards, CardItemType::HeroCard, [](const auto& card) { return card->ty; });
    if (hero == cards.end()) return;
    std::vector<CommonCardSimple*> tiles;
    for (int i = 0; i < 64; ++i) {
      auto* tile = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple);
      if (!tile) break;
      tile->Init((*hero)->id);
      tiles.push_back(tile);
    }
    // Handed back only once all exist; recycled inside the loop, one tile could serve every round.
    for (CommonCardSimple* tile : tiles) tile->DoRecycle();
  });
}

}  // namespace Game
