#include "ui/tiles/lineup_board.h"

#include "foundation/singleton.h"
#include "model/card_model.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/common_card_item.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {

void LineupBoard::Show(const ShownLineup& lineup) {
  for (const auto& tile : lent_)
    if (tile) tile->DoRecycle();
  lent_.clear();
  const CardModel& cards = Singleton<CardModel>::Ref();
  for (size_t i = 0; i < Heros.size(); ++i) {
    const ShownLineup::Hero hero = i < lineup.heroes.size() ? lineup.heroes[i] : ShownLineup::Hero();
    Fill(*Heros[i], {.id = hero.id, .level = hero.level, .skin = hero.skin, .talent = hero.talent},
         lineup.isMine);
    if (i >= Equips.size()) continue;
    const CardModel::Card wearer = hero.id ? cards.GetBaseCard(hero.id) : nullptr;
    Fill(*Equips[i],
         {.id = hero.equipment, .level = hero.equipmentLevel, .colour = wearer ? wearer->colorTy : 0},
         lineup.isMine);
  }
  for (size_t i = 0; i < Items.size(); ++i)
    Fill(*Items[i], {.id = i < lineup.items.size() ? lineup.items[i] : 0}, lineup.isMine);
}

void LineupBoard::Fill(engine::Object& place, const Card& card, bool is_mine) {
  auto* large = place.GetBelow<CommonCardItem>(true);
  if (large) large->Object().SetActive(card.id != 0);
  if (card.id == 0) return;
  CommonCardBase* tile = large;
  if (large) {
    const engine::Vec3 scale = large->Object().LocalScale();
    large->OnReset();
    large->Object().SetLocalScale(scale);
    large->Init(card.id, card.level, card.skin, -1, card.talent);
    large->HideRarity();
  } else {
    auto* small = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, &place);
    if (!small) return;
    small->Init(card.id, card.level, card.skin, -1, card.talent);
    lent_.push_back(small);
    tile = small;
  }
  const std::shared_ptr<BaseCard> shown = tile->GetBaseCard();
  if (!shown) return;  // no table has it
  if (shown->ty == CardItemType::HeroCard) {
    tile->SetTalent(card.talent);
    tile->SetAutoRefreshTalent(false);
  }
  if (shown->ty == CardItemType::EquipCard) tile->RefreshImgFrameBg(card.colour);
  if (card.level == 0) tile->HideLv(true);
  if (is_mine) {
    tile->ShowStar();
    tile->ShowTaskImg();
  }
  const auto act = [self = engine::Ref<LineupBoard>(this)](Action LineupBoard::*action) {
    return [self, action](AwardTile& tapped) {
      const Action call = self ? (*self).*action : nullptr;
      if (call) call(dynamic_cast<CommonCardBase&>(tapped));
    };
  };
  tile->AwardTile::SetClickAction(act(&LineupBoard::on_tap));
  tile->AwardTile::SetLongClickAction(act(&LineupBoard::on_hold));
}

CommonCardBase* LineupBoard::TileIn(const Places& places, size_t place) {
  return place < places.size() ? places[place]->GetBelow<CommonCardBase>() : nullptr;
}

void LineupBoard::OnDestroy() {
  for (const auto& tile : lent_)
    if (tile) tile->DoRecycle();
}

}  // namespace Game
