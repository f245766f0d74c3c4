/*
 * Fills a hero's first tab: name, level, numbers, skill cards, talent, skin and special fronts.
 * OnEnter keeps the id, ShowHero draws everything once, and RefreshUI redraws what level and
 * talent change. A choice of talent or skin goes out through the controllers, and the view changes
 * when the answer comes back as an event. cardDetailList_ is shared: UpdateSkillDatas fills it,
 * and the level animation and the derivative panel read it.
 */
#include "cards/details/ui_hero_detail_info_view.h"

#include <algorithm>
#include <array>

#include "cards/card_controller.h"
#include "cards/choose/ui_collection_overview_layer.h"
#include "cards/choose/ui_skin_overview_layer.h"
#include "cards/choose/ui_talent_overview_layer.h"
#include "cards/collecting_controller.h"
#include "cards/details/ui_card_detail_info_layer.h"
#include "cards/details/ui_hero_detail_info_layer.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/skin_tables.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/cards/skin_model.h"
#include "model/cards/talent_model.h"
#include "model/player/item_model.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIHeroDetailInfoView)

void UIHeroDetailInfoView::OnEnter(const BundlePtr& bundle) {
  const auto card = bundle ? bundle->Get(UICardDetailInfoLayer::BaseCardKey) : nullptr;
  id_ = card ? card->id : 0;
  for (const auto& viewer : UICardViewers) viewer->CardItemTrans = ZoomPlace;
  // The animation reads id_ again after its pauses, so one still running would mix the old hero
  // with the new.
  rise_.Stop();
  // A stopped animation does not reach the line that clears this flag, so it is cleared here.
  UpgradeObj->busy = false;
  UpgradeEffect->SetActive(false);
  // Closes the panel and any enlarged card, which could still belong to the hero shown before.
  OnTouchToCloseClicked();
  ShowHero();
}

void UIHeroDetailInfoView::OnLeave() {
  OnTouchToCloseClicked();
}

std::shared_ptr<HeroCard> UIHeroDetailInfoView::Hero() const {
  return id_ ? std::dynamic_pointer_cast<HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(id_)) : nullptr;
}

void UIHeroDetailInfoView::ShowHero() {
  const auto hero = Hero();
  if (!hero) return;
  SetPicture(CardRarityIcon, Constant::Pick(Constant::ImgCardRarePaths, hero->rare));
  SetPicture(TypeIcon, Constant::Pick(Constant::ImgHeroCardTypePath, hero->colorTy));
  UpgradeObj->Object().SetActive(hero->active);
  UnActiveObj->SetActive(!hero->active);
  const auto* item = Cfg_Item_JsonReader::GetConfig(hero->id);
  // A hero without an item row, or with a drop weight other than 0, gets the general text; the
  // others get the text of their own row.
  const bool is_drawn = !item || item->dropWeightPara;
  UnActiveObj->GetBelow<engine::Text>(true)->SetText(is_drawn ? LanguageMgr::LanguageUI("card_where")
                                                              : item->itemUnlock());
  HeroName->SetText(hero->cfg->hero_name1());
  HeroicTitle->SetText(hero->cfg->hero_name());
  FlashCard->Show(*hero);
  SetSkin(*hero);
  // Sets the icon alone; the skills that go with the talent are drawn by RefreshUI below.
  SetTalent(hero->inUseTalentID);
  RefreshUI();
  RefreshRedPoint(CollectingType::Skin);
  RefreshRedPoint(CollectingType::Talent);
}

void UIHeroDetailInfoView::RefreshUI() {
  const auto hero = Hero();
  if (!hero) return;
  TextStar->SetText(std::to_string(hero->star()));
  // A hero not owned shows neither number; his skills and talent progress below are filled in all
  // the same.
  for (const auto& number : {HP, Attack}) number->Object().SetActive(hero->active);
  if (hero->active) {
    HP->Show(hero->cfgLvUp ? hero->cfgLvUp->hpMax : 0);
    Attack->Show(hero->cfgLvUp ? hero->cfgLvUp->attack : 0);
    UpgradeObj->Show(*hero);
  }
  UpdateSkillDatas(hero->inUseTalentID);
  TxtTalentProgress->SetText(Format("{0}/{1}", Singleton<TalentModel>::Ref().GetHeroLearnedTalentNum(id_),
                                    TalentModel::GetHeroMaxTalentNum(id_)));
}

void UIHeroDetailInfoView::UpdateSkillDatas(int talentId) {
  cardDetailList_ = CreateCardDetail(id_, -1, talentId, false);
  // The hero's own face goes, so the list begins with the first card to show. Viewer i shows entry
  // i, and the level animation relies on the same index.
  std::erase_if(cardDetailList_,
                [](const CardDetailPtr& face) { return face->ty == CardDetailType::HeroCard; });
  const bool derivative = std::ranges::any_of(
      cardDetailList_, [](const CardDetailPtr& face) { return face->ty == CardDetailType::ExtCard; });
  // Walks the viewers, not the cards: with 4 viewers and 3 cards the fourth is hidden, and cards
  // beyond the last viewer are not drawn here.
  for (size_t i = 0; i < UICardViewers.size(); ++i) {
    const bool shown = i < cardDetailList_.size();
    UICardViewers[i]->Object().SetActive(shown);
    if (!shown) continue;
    UICardViewers[i]->SetCardDetail(cardDetailList_[i]);
    // Wipes the gain of an earlier level; after a new level PlayUpgradeAnim writes its gains later
    // than this.
    UICardViewers[i]->ShowGain(0);
  }
  DerivativeCardsButton->SetActive(derivative);
}

// Spreads the viewers over Cards by its shape. With 4 viewers, an area of 300 by 200 is tall,
// since 200 is more than 180, and gives 2 columns and 2 rows; 400 by 200 is not, since 200 is less
// than 240, and gives one row of 4.
void UIHeroDetailInfoView::LateUpdate() {
  constexpr float kTall = 0.6f;  // height to width: then they lie two and two
  constexpr float kGap = 8;
  const engine::Vec2 size = Cards->Size();
  const size_t columns = size.y > size.x * kTall ? 2 : UICardViewers.size();
  // Rounds up, so 5 viewers in 2 columns get 3 rows.
  const size_t rows = (UICardViewers.size() + columns - 1) / columns;
  const engine::Vec2 share(1.f / static_cast<float>(columns), 1.f / static_cast<float>(rows));
  for (size_t i = 0; i < UICardViewers.size(); ++i) {
    // Anchors count from the bottom, so the row is turned round: in a grid of 2 by 2, viewer 0
    // gets (0, 0.5), the top left, and viewer 3 gets (0.5, 0), the bottom right.
    const engine::Vec2 corner = share * engine::Vec2(i % columns, rows - 1 - i / columns);
    engine::Object& card = UICardViewers[i]->Object();
    // This runs on each frame, so a card already in its place is left untouched.
    if (card.AnchorMin() == corner && card.AnchorMax() == corner + share) continue;
    card.SetAnchors(corner, corner + share);
    // With spread anchors this is added to the anchored span, so each card is smaller than its
    // share by the gap.
    card.SetSizeDelta(engine::Vec2(-kGap));
    card.SetAnchoredPosition(engine::Vec2(0));
  }
}

void UIHeroDetailInfoView::SetTalent(int talentID) {
  const Cfg_HeroTalent_JsonData* talent = Cfg_HeroTalent_JsonReader::GetConfig(talentID);
  const auto hero = Hero();
  // The icon depends on the skin as well as the talent, which is why OnRefreshSkinEvent calls this
  // too. Without a talent row or a hero the default icon is used.
  SetPicture(TalentIcon,
             talent && hero ? InCostume(talent->icon, hero->activeSkinID) : "UI_Common_Talent_IconDefault");
}

void UIHeroDetailInfoView::SetSkin(const HeroCard& hero) {
  // An owned hero adds 1 to his skins: with two skins that makes 3. One not owned and without
  // skins has 0, which turns the button off and leaves the number blank.
  const int count = hero.OwnSkinNum() + hero.active;
  const Cfg_HeroSkin_JsonData* skin = SkinModel::FindSkinCfgData(hero.activeSkinID, hero.id);
  SetPicture(SkinIcon, skin ? UISkinOverviewLayer::IconPath(*skin, hero) : "");
  SkinButton->interactable = count > 0;
  TxtSkinNum->SetText(count > 0 ? std::to_string(count) : "");
}

// ---- A new level ----

void UIHeroDetailInfoView::OnCardUpgradeEvent() {
  // Draws the new level at once, so the view is right even if the animation finds no row for the
  // level before.
  RefreshUI();
  // A second level may come while the first is still playing, and both would write the same
  // numbers.
  rise_.Stop();
  rise_ = Run(PlayUpgradeAnim());
}

void UIHeroDetailInfoView::OnTalentStonesChanged() {
  RefreshRedPoint(CollectingType::Talent);
}

// Plays a new level over a view that already shows it: the numbers go back to the old level, the
// effect starts, and after a short pause the hero speaks while the numbers grow. The hero's level
// must already be the new one, as the old row is looked up at lv - 1.
engine::Routine UIHeroDetailInfoView::PlayUpgradeAnim() {
  const auto hero = Hero();
  const auto* now = hero ? hero->cfgLvUp : nullptr;
  const auto* before = hero ? Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(id_, hero->lv - 1) : nullptr;
  if (!now || !before) co_return;
  UpgradeObj->busy = true;
  HP->Show(before->hpMax);
  Attack->Show(before->attack);
  // Off and on again, so that the effect restarts if it is still active.
  UpgradeEffect->SetActive(false);
  UpgradeEffect->SetActive(true);
  co_await engine::Seconds(0.1f);

  // The line is looked up with skin 0, whatever skin the hero wears.
  if (const auto* skin = SkinModel::FindSkinCfgData(0, id_); skin && !skin->levelupVoice().empty()) {
    const float seconds = AudioMgr::PlayVocal(skin->levelupVoice(), this, [] {
      MessageCenter::DispatchMessage(UIHeroDetailInfoLayer::PlayVoiceWordsEvent, false, "", 0);
    });
    // Sent after PlayVocal, because the speech box needs the length it returns; the callback above
    // closes the box when the voice ends.
    MessageCenter::DispatchMessage(UIHeroDetailInfoLayer::PlayVoiceWordsEvent, true, skin->levelupWords(),
                                   seconds);
  }
  HP->Grow(before->hpMax, now->hpMax, 1);
  Attack->Grow(before->attack, now->attack);
  const auto gains = CreateHeroCardUpgradeTipsCells(id_, hero->lv - 1, cardDetailList_);
  // Gains and viewers are matched by index, and the shorter list sets the end.
  for (size_t i = 0; i < std::min(gains.size(), UICardViewers.size()); ++i)
    UICardViewers[i]->ShowGain(GetSkillAddedAttack(gains[i]));
  co_await engine::NextFrame();
  UpgradeObj->busy = false;
}

// ---- His cards ----

void UIHeroDetailInfoView::OnDerivativeCardButtonClicked() {
  size_t shown = 0;
  for (const CardDetailPtr& face : cardDetailList_) {
    // Other faces are passed over, and so are derivative cards for which no cell is left.
    if (face->ty != CardDetailType::ExtCard || shown == UIDerivativeCards.size()) continue;
    UIDerivativeCards[shown]->Object().SetActive(true);
    UIDerivativeCards[shown++]->Init(face, false, false);
  }
  // Without a derivative card the panel stays closed.
  if (!shown) return;
  // Cells left over may still hold cards of another hero.
  for (size_t i = shown; i < UIDerivativeCards.size(); ++i) UIDerivativeCards[i]->Object().SetActive(false);
  const auto hero = Hero();
  DerivativeCardSourceTipItem->FillUI(
      Format(LanguageMgr::LanguageUI("common_of_whom"), hero->cfg->hero_name(),
             LanguageMgr::LanguageUI("UI_Lobby_InfoContent_Prefab_10")),
      hero->cfg->career_icon, "");
  DerivativeCardSourceTipItem->SetColoredTitleBg(
      std::string(Constant::Pick(Constant::ColorList16, hero->colorTy)));
  DerivativeCardSourceTipItem->Refresh();
  DerivativeCardPanel->SetActive(true);
  TouchToCloseButton->SetActive(true);
}

// One cover lies behind both the derivative panel and an enlarged card, so a tap on it closes
// whichever is open.
void UIHeroDetailInfoView::OnTouchToCloseClicked() {
  DerivativeCardPanel->SetActive(false);
  TouchToCloseButton->SetActive(false);
  MessageCenter::DispatchMessage(UICardViewer::CardZoomInEvent, false);
}

void UIHeroDetailInfoView::OnCardZoomInEvent(bool zoomed) {
  TouchToCloseButton->SetActive(zoomed);
}

// ---- Talents, skins and special fronts ----

namespace {

// Holds the entries that the talent and skin lists share: whose items they are, and what to do
// when one is used.
Bundle ChoiceOf(const CardModel::Card& card, CollectingAction use) {
  return Bundle()
      .Put(UICollectionOverviewLayer::BaseCardKey, card)
      .Put(UICollectionOverviewLayer::UseItemCallbackKey, std::move(use));
}

}  // namespace

void UIHeroDetailInfoView::OnTalentSkillClicked() {
  CollectingController& controller = Singleton<CollectingController>::Ref();
  // Turns a controller request into a callback for the list. The request is a member pointer, so
  // one lambda serves using, unlocking and locking; an item that is null or no talent is ignored.
  const auto ask = [&controller](void (CollectingController::*request)(int, int, ReplyAction)) {
    return CollectingAction([&controller, request](const CollectingItemPtr& item) {
      if (const auto* talent = dynamic_cast<const TalentItem*>(item.get()))
        (controller.*request)(talent->ID, talent->HeroID, {});
    });
  };
  LayerManager::ShowLayer(
      LayerType::UI_Common_Hero_Talent_Layer, LayerKind::PopUpTapOutside,
      ChoiceOf(Hero(), ask(&CollectingController::OnReq1621))
          .Put(UITalentOverviewLayer::TelentUIModeKey, static_cast<int>(TalentModel::TelentUIType::Lobby))
          .Put(UICollectionOverviewLayer::UnlockItemCallbackKey, ask(&CollectingController::OnReq1620))
          .Put(UITalentOverviewLayer::LockItemCallbackKey, ask(&CollectingController::OnReq1622)));
  // Sent after ShowLayer, so that the list just opened can receive it.
  TellTalentPrice();
}

void UIHeroDetailInfoView::TellTalentPrice() const {
  const TalentModel& talents = Singleton<TalentModel>::Ref();
  MessageCenter::DispatchMessage(UITalentOverviewLayer::ConsumeItemNumChangedEvent,
                                 talents.GetLearningNextTalentConsumeNum(id_),
                                 talents.GetHeroUnlockableTalentNum(id_) > 0);
}

void UIHeroDetailInfoView::OnSkinClicked() {
  const auto hero = Hero();
  // The same condition that makes SkinButton interactable in SetSkin.
  if (!hero || !(hero->active || hero->OwnSkinNum() > 0)) return;
  LayerManager::ShowLayer(LayerType::UI_Lobby_Skin_Layer, LayerKind::PopUpTapOutside,
                          ChoiceOf(hero, [uid = hero->uid, id = hero->id](const CollectingItemPtr& item) {
                            // An id that the hero's id divides is sent as 0: for hero 1003,
                            // 1003000 goes out as 0, while 1003001 leaves a remainder of 1 and
                            // goes out unchanged.
                            if (item)
                              Singleton<CardController>::Ref().OnReq1304(uid, item->ID % id ? item->ID : 0);
                          }));
}

// ---- What the server has answered ----

void UIHeroDetailInfoView::OnUseItemEvent(CollectingType type, int card, int item) {
  const auto hero = Hero();
  if (!hero || card != id_) return;
  if (type == CollectingType::Talent) {
    SetTalent(item);
    // Uses the talent named in the event, not the one stored in the hero.
    UpdateSkillDatas(item);
    MessageCenter::DispatchMessage(UICollectionOverviewLayer::UseItemEvent, type, card, item);
  } else if (type == CollectingType::FlashCard) {
    // The cards are rebuilt with the talent in use. Nothing is passed on to the open list here, as
    // UIFlashCardEntry::OnUsed does that for fronts.
    UpdateSkillDatas(hero->inUseTalentID);
  }
}

void UIHeroDetailInfoView::OnRefreshSkinEvent(const std::shared_ptr<BaseCard>& card) {
  const auto hero = Hero();
  if (!hero || card != hero) return;
  SetSkin(*hero);
  // Icon and cards are both drawn to suit the skin, so a new skin redraws them although the talent
  // is the same.
  SetTalent(hero->inUseTalentID);
  UpdateSkillDatas(hero->inUseTalentID);
  // The list is told the table id, not the hero's own activeSkinID.
  MessageCenter::DispatchMessage(UICollectionOverviewLayer::UseItemEvent, CollectingType::Skin, id_,
                                 SkinModel::GetCfgSkinID(hero->activeSkinID, id_));
}

void UIHeroDetailInfoView::OnSelectedItemEvent(CollectingType type, UICardDetailCollectingItem* chosen) {
  // Looking at a skin takes away its mark; this comes before the refresh, so that the count drawn
  // below can reflect it.
  if (type == CollectingType::Skin && chosen && chosen->GetItem())
    RedPointController::OnSyncStateRedPossProto(RedPosType::Skin, id_, chosen->GetItem()->ID);
  RefreshRedPoint(type);
}

void UIHeroDetailInfoView::OnCollectionItemActivetedEvent(CollectingType type, int, int heroID) {
  // The same event serves other collectables and other heroes, which change nothing here.
  if (type != CollectingType::Talent || heroID != id_) return;
  RefreshRedPoint(type);
  RefreshUI();
  TellTalentPrice();
}

void UIHeroDetailInfoView::OnCollectionItemRelockedEvent(CollectingType, int heroID, int, bool inUse) {
  if (heroID != id_) return;
  RefreshRedPoint(CollectingType::Talent);
  // Locking the talent in use leaves the hero without one, and 0 brings back the default icon.
  // Locking another leaves the icon alone.
  if (inUse) SetTalent(0);
  RefreshUI();
  TellTalentPrice();
}

// Draws the mark for talents or skins; any other kind passes through without effect, so callers
// may hand on whatever type they received.
void UIHeroDetailInfoView::RefreshRedPoint(CollectingType kind) {
  const RedPointModel& marks = Singleton<RedPointModel>::Ref();
  const auto show = [](const engine::Ref<engine::Object>& place, RedPointType type, int number) {
    RedPointController::CreateRedPoint(place.Get(), type, number);
  };
  if (kind == CollectingType::Talent)
    show(TalentRedPointTrans, RedPointType::GreenImgAndNum,
         Singleton<TalentModel>::Ref().GetHeroUnlockableTalentNum(id_));
  if (kind == CollectingType::Skin) {
    const int told = marks.GetRedPossNumFromID(RedPosType::Skin, id_);
    // The two counts are not added: 2 and a local 5 show 2, while 0 and a local 5 show 5.
    show(SkinRedPointTrans, RedPointType::Img,
         told > 0 ? told : marks.GetRedPointNumFromLocal(RedPosType::Skin, id_));
  }
}

// ---- What the numbers mean ----

void UIHeroDetailInfoView::OnClickHeroStarTips() {
  UITools::ShowAwardTips(LanguageMgr::LanguageUI("UI_Lobby_CardDetailInfo_Prefab_31"),
                         TextStar->Object().Position(), {});
}

void UIHeroDetailInfoView::OnClickStarTips() {
  UITools::ShowItemTips(LanguageMgr::LanguageUI("ui_lobby_card_8"),
                        LanguageMgr::LanguageUI("ui_lobby_card_9"), 1);
}

void UIHeroDetailInfoView::OnClickLevelTips() {
  UITools::ShowAwardTips(LanguageMgr::LanguageUI("UI_Lobby_CardDetailInfo_Prefab_32"),
                         CardRarityIcon->Object().Position(), {});
}

}  // namespace Game
