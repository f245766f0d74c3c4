/*
 * Lays a lineup over three lists of places, counted as one row: heroes, then their equipment, then
 * items. Show keeps the lineup, hands back the small tiles in lent_, and fills each place at once
 * or halfway through a turn. CardAt maps a place's number to a card, and Fill puts it on the large
 * tile standing there or on a small one it borrows.
 */
#include "ui/tiles/lineup_board.h"

#include "engine/motion/tween.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/common_card_item.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {

DESCRIBED(LineupBoard)

void LineupBoard::Show(const ShownLineup& lineup, Change change) {
  lineup_ = lineup;
  for (const auto& tile : lent_)
    if (tile) tile->DoRecycle();
  lent_.clear();
  size_t number = 0;
  for (const Places* places : {&Heros, &Equips, &Items})
    for (const auto& place : *places) {
      const size_t now = number++;
      // A place that is itself a large tile turns by its parent, apart from the tile's own scale,
      // which Fill saves and restores.
      engine::Object& seat = place->Get<CommonCardItem>() ? *place->Parent() : *place;
      // Stops a turn still under way, whose Fill would come on top of the new one; the scale is
      // set back as the turn may have stopped at any width.
      engine::KillTweens(seat);
      seat.SetLocalScale(1);
      if (change == Change::AtOnce) {
        Fill(*place, CardAt(now));
        continue;
      }
      constexpr float kHalf = 0.11f, kApart = 0.04f;
      engine::Sequence turn;
      // Places 0 to 3 start after 0, 0.04, 0.08 and 0.12 seconds, and place 4 starts together with
      // place 0. The card is swapped at width 0, out of sight.
      turn.Wait(static_cast<float>(now % 4) * kApart)
          .Append(engine::ScaleTo(seat, {0, 1, 1}, kHalf).SetEase(engine::Ease::InQuad))
          .Then(this, [this, place, now] { Fill(*place, CardAt(now)); })
          .Append(engine::ScaleTo(seat, {1, 1, 1}, kHalf));
      // Lets KillTweens on the seat find this sequence at the next Show.
      turn.SetTarget(seat);
    }
}

LineupBoard::Card LineupBoard::CardAt(size_t place) const {
  const bool is_hero = place < Heros.size();
  // With 5 hero and 5 equipment places, 7 becomes 2, the equipment of the third hero; 12 becomes
  // 7, then 2, the third item.
  if (!is_hero) place -= Heros.size();
  const bool is_equipment = !is_hero && place < Equips.size();
  if (!is_hero && !is_equipment) {
    place -= Equips.size();
    return {.id = place < lineup_.items.size() ? lineup_.items[place] : 0};
  }
  if (place >= lineup_.heroes.size()) return {};
  const ShownLineup::Hero& hero = lineup_.heroes[place];
  if (is_hero) return {.id = hero.id, .level = hero.level, .skin = hero.skin, .talent = hero.talent};
  const CardModel::Card wearer = hero.id ? Singleton<CardModel>::Ref().GetBaseCard(hero.id) : nullptr;
  return {.id = hero.equipment, .level = hero.equipmentLevel, .colour = wearer ? wearer->colorTy : 0};
}

void LineupBoard::Fill(engine::Object& place, const Card& card) {
  auto* large = place.GetBelow<CommonCardItem>(true);
  if (large) large->Object().SetActive(card.id != 0);
  if (card.id == 0) return;
  CommonCardBase* tile = large;
  if (large) {
    const engine::Vec3 scale = large->Object().LocalScale();
    // The large tile stays in its place from one lineup to the next, so it is reset by hand.
    large->OnReset();
    large->Object().SetLocalScale(scale);
    large->Init(card.id, card.level, card.skin, -1, card.talent);
  } else {
    auto* small = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, &place);
    if (!small) return;
    small->Init(card.id, card.level, card.skin, -1, card.talent);
    lent_.push_back(small);
    tile = small;
  }
  const std::shared_ptr<BaseCard> shown = tile->GetBaseCard();
  if (!shown) return;  // no table has it
  if (large && shown->ty != CardItemType::ItemCard) large->HideRarity();
  if (shown->ty == CardItemType::HeroCard) {
    tile->SetTalent(card.talent);
    tile->SetAutoRefreshTalent(false);
  }
  if (shown->ty == CardItemType::EquipCard) tile->RefreshImgFrameBg(card.colour);
  if (card.level == 0) tile->HideLv(true);
  if (lineup_.isMine) {
    tile->ShowStar();
    tile->ShowTaskImg();
  } else {
    tile->HideStar();
  }
  if (auto* small = FacesOnly ? dynamic_cast<CommonCardSimple*>(tile) : nullptr) {
    small->HideRarity(true);
    if (!card.talent) small->SetTalentActive(false);
  }
  // Looks the handler up at the tap, so on_tap and on_hold may change after Show; if the board is
  // gone by then, the tap does nothing.
  const auto act = [self = engine::Ref<LineupBoard>(this)](Action LineupBoard::* action) {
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
