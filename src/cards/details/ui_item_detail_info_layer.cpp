/*
 * Shows a battle item: the layer holds the card's face and the explanations of its key words, and
 * the view is its first tab with name, text, cost and stars. Both find the skill through the
 * item's para1 and share ExplainWords to lay out the tips. Tips are recycled when they are closed,
 * when the view is entered again and when it is destroyed. The layer redraws the face after a
 * flash card is used on the shown card; the tab looks its card up again after a reconnection.
 */
#include "cards/details/ui_item_detail_info_layer.h"

#include "cards/comments/ui_card_comment_view.h"
#include "config/item_tables.h"
#include "config/skill_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "ui/dialogs/battle_card_tip_item.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIItemDetailInfoLayer)
DESCRIBED(UIItemDetailInfoView)

namespace {

// Opens the layer with card 3004. The card is looked up when the function runs, not when this
// static object is built.
const ShotOf kItemDetailInfoShot("UI_Lobby_Item_DetailInfo_Prefab", [] {
  LayerManager::ShowLayer(
      LayerType::UI_Lobby_Item_DetailInfo, LayerKind::Screen,
      Bundle().Put(UICardDetailInfoLayer::BaseCardKey, Singleton<CardModel>::Ref().GetBaseCard(3004)));
});

/// The last word comes first.
void ExplainWords(const Cfg_SkillDefine_JsonData* skill, const engine::Ref<engine::Object>& place) {
  BattleCardTipItem::AddKeyWords(place.Get(), skill);
  // Moving each tip to the front in turn makes C, B, A out of A, B, C. Tips already lying below
  // the place would be moved too, so OnEnter empties it first.
  for (BattleCardTipItem* tip : BattleCardTipItem::AllBelow(place)) tip->Object().SetAsFirstSibling();
}

}  // namespace

std::string UIItemDetailInfoLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_CardDetailInfo_Prefab_9");
}

// The layer's first three tabs are known here; any other index gives null.
IUIView* UIItemDetailInfoLayer::InitTabView(int tabIndex) {
  if (tabIndex == RankList) return IUIView::Load(LayerType::UI_Lobby_Rank_View, *ContentTrans);
  if (tabIndex == Comment) return UICardCommentView::Load(*ContentTrans);
  return tabIndex == Info ? UIItemDetailInfoView::Load(*ContentTrans) : nullptr;
}

void UIItemDetailInfoLayer::OnExit() {
  // The tips are put away before the base class leaves the layer.
  OnCloseCardTips();
  UICardDetailInfoLayer::OnExit();
}

CardDetailPtr UIItemDetailInfoLayer::CreateCardDetail(const CardModel::Card& baseCard) {
  // No card gives no detail, and RefreshDetailInfo then leaves the present face untouched.
  return baseCard ? CreateSingleCardDetail(baseCard->id, 0, -1, 0, 1) : nullptr;
}

void UIItemDetailInfoLayer::RefreshDetailInfo(const CardDetailPtr& cardDetail) {
  if (!cardDetail) return;
  SetName(cardDetail->name);
  Face->Init(cardDetail);
}

void UIItemDetailInfoLayer::Refresh() {
  UICardDetailInfoLayer::Refresh();
  if (const auto* skill = SkillDefineJsonData()) TipsButtonObj->SetActive(!skill->GetKeyWords().empty());
}

// The item's para1 is the id of its skill row. A card that is no item has no skill here; the
// method is virtual, so a derived layer can find the words elsewhere.
const Cfg_SkillDefine_JsonData* UIItemDetailInfoLayer::SkillDefineJsonData() const {
  const CardModel::Card card = Card();
  const auto* item = dynamic_cast<const ItemCard*>(card.get());
  return item ? Cfg_SkillDefine_JsonReader::GetConfig(item->cfg->para1) : nullptr;
}

void UIItemDetailInfoLayer::OnCardTipsClicked() {
  HighlightCardTipsIcon->SetActive(true);
  // The active close button doubles as the sign that tips are open; OnCloseCardTips relies on it.
  CloseCardTipsButton->SetActive(true);
  ExplainWords(SkillDefineJsonData(), CardTipsTrans);
}

void UIItemDetailInfoLayer::OnCloseCardTips() {
  HighlightCardTipsIcon->SetActive(false);
  // Reset and OnExit call this too, often with nothing open. Then only the highlight is switched
  // off and nothing is recycled.
  if (!CloseCardTipsButton->ActiveSelf()) return;
  CloseCardTipsButton->SetActive(false);
  BattleCardTipItem::RecycleAll(CardTipsTrans);
}

void UIItemDetailInfoLayer::OnUseItemEvent(CollectingType type, int card) {
  const CardModel::Card shown = Card();
  // Only a flash card used on the very card shown changes the face; other kinds and other cards
  // are ignored.
  if (type == CollectingType::FlashCard && shown && shown->id == card)
    RefreshDetailInfo(CreateCardDetail(shown));
}

// ---- The first tab ----

void UIItemDetailInfoView::OnEnter(const BundlePtr& bundle) {
  const auto card = bundle ? bundle->Get(UICardDetailInfoLayer::BaseCardKey) : nullptr;
  if (!card) return;
  // Kept for ShowOwned, which is also called after a reconnection, when there is no bundle.
  id_ = card->id;
  const auto* item = dynamic_cast<const ItemCard*>(card.get());
  Name->SetText(item ? item->cfg->itemName() : "");
  Description->SetText(item ? item->cfg->itemDesc() : "");
  const auto* skill = item ? Cfg_SkillDefine_JsonReader::GetConfig(item->cfg->para1) : nullptr;
  Cost->SetText(skill ? std::to_string(skill->mp) : "");
  // The view may be entered more than once, and without this the old words would stay among the
  // new.
  BattleCardTipItem::RecycleAll(Words);
  ExplainWords(skill, Words);
  ShowOwned();
}

void UIItemDetailInfoView::ShowOwned() {
  // Fetched anew by id, so that stars and flash card come from the model and not from the card
  // that was passed on entry.
  const CardModel::Card card = Singleton<CardModel>::Ref().GetBaseCard(id_);
  if (!card) return;
  TextStar->SetText(card->ty == CardItemType::ItemCard ? std::to_string(card->star()) : "");
  FlashCard->Show(*card);
}

void UIItemDetailInfoView::OnDestroy() {
  BattleCardTipItem::RecycleAll(Words);
}

}  // namespace Game
