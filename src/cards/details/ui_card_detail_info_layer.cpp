/*
 * Keeps a screen about one card in step with the player's collection. The card is remembered by
 * id_, and Card() looks it up anew; entering, switching and reconnecting put the result into the
 * bundle, from which the tabs read. Refresh asks the derived screen for a detail and hands it back
 * to be drawn. The comment count comes from a reply to the request in Refresh and is then moved by
 * one for each comment posted or removed.
 */
#include "cards/details/ui_card_detail_info_layer.h"

#include <algorithm>

#include "config/item_tables.h"
#include "foundation/singleton.h"
#include "model/player/reports.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"

namespace Game {

DESCRIBED(UICardDetailInfoLayer)

void UICardDetailInfoLayer::OnEnter(const IntentPtr& intent) {
  // This comes before the base class enters, so that the tabs find the current card in the bundle
  // and not the stored one.
  if (const BundlePtr& bundle = intent->GetExtras()) {
    if (const auto card = bundle->Get(BaseCardKey)) id_ = card->id;
    // A stored screen may come back after another login.
    if (const CardModel::Card now = Card()) bundle->Put(BaseCardKey, now);
  }
  UIGeneralTabBarsLayer::OnEnter(intent);
  counted_ = false;
  Reset();
  Refresh();
}

CardModel::Card UICardDetailInfoLayer::Card() const {
  return id_ ? Singleton<CardModel>::Ref().GetBaseCard(id_) : nullptr;
}

void UICardDetailInfoLayer::OnTabSelected(UITabEntry& entry) {
  UIGeneralTabBarsLayer::OnTabSelected(entry);
  if (IUIView* view = CurrentView()) view->Object().Stretch();  // drawn at one size, it fills what there is
}

void UICardDetailInfoLayer::Refresh() {
  RefreshDetailInfo(CreateCardDetail(Card()));
  // Each Refresh asks again until a matching reply sets counted_; after that the count is kept up
  // by the post and remove events.
  if (id_ && !counted_) Singleton<CardController>::Ref().OnReq4005(id_, CardCommentType::History, 0);
  SendRedPointStatus(RedPosType::Collection);
}

void UICardDetailInfoLayer::OnRefreshCommentList(int cardId, CardCommentType searchType) {
  // A late reply for a card he has already left, or for another kind of list, would otherwise
  // overwrite the count.
  if (searchType != CardCommentType::History || cardId != id_) return;
  counted_ = true;
  ShowCommentCount(Singleton<CardCommentModel>::Ref().Total());
}

void UICardDetailInfoLayer::OnPostComment(int cardId) {
  if (cardId == id_) ShowCommentCount(commentCount_ + 1);
}

void UICardDetailInfoLayer::OnRemoveComment(int cardId) {
  if (cardId == id_) ShowCommentCount(commentCount_ - 1);
}

void UICardDetailInfoLayer::ShowCommentCount(int count) {
  commentCount_ = count;
  if (CommentCount) CommentCount->SetText(std::to_string(count));
}

void UICardDetailInfoLayer::ShowAnew() {
  const CardModel::Card card = Card();
  if (!card || !bundle_) return;
  // The bundle has to hold the new card before the current tab is selected again below, or the tab
  // would show the previous one.
  bundle_->Put(BaseCardKey, card);
  OnSelectTabEvent(curTabIndex_);
  // The old count belongs to another card, so Refresh must ask for a new one.
  counted_ = false;
  Reset();
  Refresh();
}

/// The card is another object now, and may have changed. Its tabs hear it themselves: nobody enters them
/// anew, and what he reads or listens to stays.
void UICardDetailInfoLayer::OnReconnected() {
  const CardModel::Card card = Card();
  if (!card || !bundle_) return;
  bundle_->Put(BaseCardKey, card);
  Refresh();
}

void UICardDetailInfoLayer::OnSwitchCard(bool forward) {
  const CardModel::Card card = Card();
  const CardModel::Card next = card ? FindNextCard(card->ty, card->id, forward) : nullptr;
  // With a single card of its kind, next is that same card and the screen is simply shown anew.
  if (!next) return;
  id_ = next->id;
  ShowAnew();
}

CardModel::Card UICardDetailInfoLayer::FindNextCard(CardItemType cardType, int id, bool forward) {
  constexpr std::string_view CARD_QUERY_KEY = "UICardDetailInfoQueryKey";
  CardModel& model = Singleton<CardModel>::Ref();
  const CardModel::Cards& cards =
      model.Query(CARD_QUERY_KEY, false, false, CardModel::CardItemTypes{cardType});
  if (cards.empty()) return nullptr;
  const auto shown = std::ranges::find(cards, id, [](const CardModel::Card& card) { return card->id; });
  const auto count = static_cast<long>(cards.size());
  long place = shown == cards.end() ? -1 : shown - cards.begin();
  // With four cards, going forward from place 3 wraps to 0, and going back from 0 gives 4 - 1 = 3.
  // A card that is not in the list has place -1, which leads to the first card forward and to the
  // last one backward.
  place = forward ? (place + 1) % count : (place < 1 ? count : place) - 1;
  // Copied out before the query result is cleared, so that next no longer depends on cards.
  const CardModel::Card next = cards[static_cast<size_t>(place)];
  model.ClearQueryResult(CARD_QUERY_KEY);
  return next;
}

void UICardDetailInfoLayer::SendRedPointStatus(RedPosType redPosType) const {
  const CardModel::Card card = Card();
  if (!card) return;
  const bool marked = Singleton<RedPointModel>::Ref().GetRedPosDataTypeFromID(redPosType, card->id) != -1;
  // Nothing is sent unless the card carries a mark or counts as newly added, which spares a
  // message on most refreshes of a card already seen.
  if (!marked && !Singleton<CardModel>::Ref().GetAddNewCard(card->id)) return;
  const ItemType kind = card->ty == CardItemType::HeroCard    ? ItemType::Hero
                        : card->ty == CardItemType::EquipCard ? ItemType::Equip
                                                              : ItemType::Battle;
  RedPointController::OnSyncStateRedPosProto(redPosType, card->id, static_cast<int>(kind));
}

void UICardDetailInfoLayer::OnSaveInstanceStateEvent(const std::string& key, int value) {
  if (bundle_) bundle_->PutInt(key, value);
}

bool UICardDetailInfoLayer::OnViewWillDismiss() {
  ReportStep(GuideStep());
  return false;
}

void UICardDetailInfoLayer::SetName(const std::string& name) {
  if (Name) Name->SetText(name);
}

void UICardDetailInfoLayer::LoadIcon(const std::string& path) {
  SetPicture(Icon, path);
}

}  // namespace Game
