/*
 * Shows the cards of a draft's pool and who has taken them. ShowPool hands each place a card from
 * PeakModel, or none; Show fills the place and sets it back to free and unmarked. After that,
 * SetState and SetMark change it separately, though both decide about the veil: ShowState puts it
 * over a locked card, and a mark set afterwards lifts it.
 */
#include "arena/draft/draft_card.h"

#include <string_view>

#include "arena/peak_controller.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "model/battles/peak_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(DraftCard)

void DraftCard::Show(const PeakModel::PeakCard* card) {
  Object().SetActive(card != nullptr);
  if (!card) return;
  // A copy, since the pointer leads into the model's list, which may be filled anew.
  card_ = *card;
  // Made once and reused for every later card of this place.
  if (!tile_)
    tile_ = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, Seat.Get());
  if (tile_) {
    tile_->Init(card->id, card->lv, 0, 0, card->talentId);
    tile_->SetTalentPositionOffset({11, -7}, 1);
    tile_->HideLv(true);
    tile_->HideRarity(true);
    tile_->EnableTouch(false);
    if (!PeakController::HasTalents()) tile_->SetTalentActive(false);
  }
  const std::string_view type =
      card->ty == CardItemType::HeroCard ? Constant::Pick(Constant::ImgHeroCardTypePath, card->colorTy) : "";
  Medallion->Object().SetActive(!type.empty());
  if (!type.empty()) Medallion->sprite = engine::FindSprite(type);
  // The old state still holds here, so a locked card gets its veil again; SetState clears it right
  // after.
  SetMark(Mark::None);
  SetState(State::Free);
}

void DraftCard::SetState(State state, bool animated) {
  // Only the animated call skips an unchanged state. Show relies on the other one to redraw a
  // place that was free already.
  if (state == state_ && animated) return;
  // Changes at once, while the card shows it only halfway through the flip, 0.11 s later.
  state_ = state;
  engine::KillTweens(Object(), true);
  if (!animated) return ShowState();
  constexpr float kHalfFlip = 0.11f;
  const engine::Vec3 size = Object().LocalScale();
  engine::Sequence flip;
  // Narrows the card to nothing, changes its looks while it cannot be seen, and widens it to its
  // old size: 0.22 s in all.
  flip.Append(engine::ScaleTo(Object(), {0, size.y, size.z}, kHalfFlip).SetEase(engine::Ease::InQuad));
  flip.Then(this, [this] { ShowState(); });
  flip.Append(engine::ScaleTo(Object(), size, kHalfFlip));
}

void DraftCard::ShowState() {
  const bool is_taken = state_ == State::Mine || state_ == State::Theirs;
  Veil->SetActive(state_ == State::Locked);
  Taken->Object().SetActive(is_taken);
  Seat->SetActive(!is_taken);  // marks on the card reach beyond what lies over it
  if (!is_taken) return;
  // Stays hidden until Show is called again; a later state does not bring it back.
  Medallion->Object().SetActive(false);
  const size_t who = state_ == State::Mine ? 0 : 1;
  if (who < TakenColors.size()) Taken->color = TakenColors[who];
  // As beside his picture: the star is whose turn comes first.
  const auto& match = Singleton<PeakModel>::Ref().peakStageObj.peakStage;
  const bool am_i_first = !match || PlayerModel::IsMyTeam(match->firstuserid());
  // If he began, his cards bear the star and his rival's the moon; if the rival began, it is the
  // other way round. Without a match he counts as the first.
  TakenSign->sprite = engine::FindSprite((who == 0) == am_i_first ? "icon.star" : "scene.moon");
}

void DraftCard::SetMark(Mark mark) {
  GlowMine->Object().SetActive(mark == Mark::Mine);
  GlowTheirs->Object().SetActive(mark == Mark::Theirs);
  Veil->SetActive(state_ == State::Locked && mark == Mark::None);  // what his rival looks at is seen clearly
}

void DraftCard::OnDestroy() {
  if (tile_) tile_->DoRecycle();
}

void ShowPool(const std::vector<engine::Ref<DraftCard>>& heroes,
              const std::vector<engine::Ref<DraftCard>>& equips,
              const std::vector<engine::Ref<DraftCard>>& items) {
  const PeakModel& peak = Singleton<PeakModel>::Ref();
  const auto at = [](const std::vector<PeakModel::PeakCard>& cards, size_t place) {
    // Places beyond the list get nothing and are hidden.
    return place < cards.size() ? &cards[place] : nullptr;
  };
  // The grid's order fits twelve heroes only.
  const bool in_columns = peak.heroPeakCards.size() == heroes.size();
  for (size_t i = 0; i < heroes.size(); ++i)
    heroes[i]->Show(in_columns ? peak.GetPeakCard(static_cast<int>(i)) : at(peak.heroPeakCards, i));
  for (size_t i = 0; i < equips.size(); ++i) equips[i]->Show(at(peak.equipPeakCards, i));
  for (size_t i = 0; i < items.size(); ++i) items[i]->Show(at(peak.itemPeakCards, i));
}

}  // namespace Game
