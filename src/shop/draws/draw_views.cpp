/*
 * Reveals drawn cards in hanging boxes, one by one, and ends with the buttons that lead on.
 * OnEnter takes the results from the bundle, SetAwardModel groups and shuffles them, and InitUI
 * lets the boxes fall. After that a tap deals a card to a box, the box joins a queue once it is
 * lit, and Update turns the queued ones in order. The many-card view overrides the virtual steps,
 * so that the same path runs page by page or without taps. The counts of opened and shown cards
 * run on over all pages, and the end of a page is computed against them.
 */
#include "shop/draws/draw_views.h"

#include <algorithm>
#include <utility>

#include "config/load_config_mgr.h"
#include "engine/graphics/canvas.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/text_format.h"
#include "foundation/utility.h"
#include "model/cards/card_detail.h"
#include "model/offers/shop_model.h"
#include "shop/draws/draw_pool_events.h"
#include "ui/award/award_controller.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIDrawCardSingleView)
DESCRIBED(UIDrawCardView)

// ---------------------------------------------------------------- one card

void UIDrawCardSingleView::OnEnter(const BundlePtr& bundle) {
  // Over the screen that has opened it, below those that come later.
  const IntentPtr screen = LayerManager::GetInstance().TopScreen();
  Get<engine::Canvas>()->sorting_order =
      (screen ? screen->GetOrderIndex() : 0) + LayerManager::SortingOrderStep / 2;
  // The awards have to be in before InitUI, which takes the number of boxes from CardCount.
  // Without a bundle the list stays empty and no box is shown.
  if (bundle) {
    _extraAward = bundle->Get(ExtraAwardKey);
    _callback = bundle->Get(CallBackKey);
    SetAwardModel(bundle->Get(AwardKey));
  }
  InitUI();
}

void UIDrawCardSingleView::SetAwardModel(std::shared_ptr<AwardModel> model) {
  _awardModel = std::move(model);
  _cardDetailList = _awardModel ? _awardModel->CreateCardAwardDetailList(true) : std::vector<AwardDetail>();
  _cardGroupDic.clear();
  // Grouped before the shuffle, so that each queue keeps the order of the list as it came.
  for (const AwardDetail& detail : _cardDetailList) _cardGroupDic[detail.ItemId].push_back(detail);
  // Rounded up, and at least one: 23 cards give (23 + 9) / 10 = 3 pages, no cards give 1.
  _pageCount = std::max(1, (CardCount() + MAX_ITEMS_PER_PAGE - 1) / MAX_ITEMS_PER_PAGE);
  _openCardCount = shownCardCount_ = 0;
  Shuffle();
}

/// The pages, and the cards on each.
void UIDrawCardSingleView::Shuffle() {
  std::vector<int> pages(static_cast<size_t>(_pageCount));
  for (int page = 0; page < _pageCount; ++page) pages[static_cast<size_t>(page)] = page;
  std::vector<AwardDetail> mixed;
  // A last page that is not full stays the last: a page is as long as the boxes it shows.
  const bool has_rest = CardCount() % MAX_ITEMS_PER_PAGE != 0;
  // With 23 cards, pages 0 and 1 are mixed while page 2 with its 3 cards goes back to the end.
  // Anywhere else it would shift the later pages off their steps of ten.
  if (has_rest) pages.pop_back();
  pages = Utility::RandowSortList(std::move(pages));
  if (has_rest) pages.push_back(_pageCount - 1);
  for (const int page : pages) {
    const auto first = _cardDetailList.begin() + page * MAX_ITEMS_PER_PAGE;
    const auto last = first + std::min(MAX_ITEMS_PER_PAGE, CardCount() - page * MAX_ITEMS_PER_PAGE);
    // Cards are mixed within their own page and from a copy, since the list is still read for the
    // pages to come.
    std::ranges::move(Utility::RandowSortList(std::vector(first, last)), std::back_inserter(mixed));
  }
  _cardDetailList = std::move(mixed);
}

void UIDrawCardSingleView::InitUI() {
  for (const engine::Ref<UIDrawCardBoxItem>& box : UIDrawCardItems) {
    // The three callbacks carry the course of a box: tapped, lit, and lying open. The second
    // merely queues the box; ShowNextNewCard takes it from there.
    box->Init([this](UIDrawCardBoxItem& item) { OnDrawCardEvent(item); },
              [this](UIDrawCardBoxItem& item) { newCards_.emplace_back(&item); },
              [this](UIDrawCardBoxItem&) { OnDrawCardAnimFinished(); });
    box->PutRaysOn(*RaysTrans);
    box->Object().Parent()->SetAsFirstSibling();  // strings pass behind those that hang higher
  }
  // ResetUI turns every box off, so it has to come before ShowBoxes.
  ResetUI();
  ShowBoxes(std::min(CardCount(), MAX_ITEMS_PER_PAGE));
  if (const auto* item = Cfg_Item_JsonReader::GetConfig(_extraAward.id)) {
    SetPicture(ExtraAwardIcon, item->icon2);
    ExtraAwardInfo->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_DrawCardLayer_Prefab_15"),
                                   item->itemName(), _extraAward.num));
  }
  // Started here and not with a page, so the music plays on through later pages and new results.
  _musicAudioId = FmodComponent::PlayAudioByKey(MUSIC_KEY);
  AudioMgr::FadeBackgroundMusic();
}

void UIDrawCardSingleView::ShowBoxes(int count) {
  for (int i = 0; i < static_cast<int>(UIDrawCardItems.size()); ++i)
    UIDrawCardItems[static_cast<size_t>(i)]->Object().SetActive(i < count);
  Animator->Play("Fall");
  AudioMgr::PlayEffect("LanternDrop");
}

void UIDrawCardSingleView::ResetUI() {
  for (const engine::Ref<UIDrawCardBoxItem>& box : UIDrawCardItems) {
    box->Reset();
    box->Object().SetActive(false);
  }
  // Boxes still queued must not be turned once they are reset. The two card counts are left alone,
  // because they run on over the pages.
  newCards_.clear();
  _onDrawCardFinished = false;
  BottomTrans->SetLocalScale(0);
  BtnOK->interactable = false;
  TipsObj->SetActive(false);
  ExtraAwardObj->SetActive(false);
}

void UIDrawCardSingleView::OnPrepareAnimFinished() {
  for (const engine::Ref<UIDrawCardBoxItem>& box : UIDrawCardItems)
    if (box->Object().Active()) box->OnPrepareAnimFinished();
  CheckTips();
}

void UIDrawCardSingleView::CheckTips() {
  TipsObj->SetActive(_openCardCount < CardCount());
}

// ---------------------------------------------------------------- opening

/// Copies of one card come in the order in which the server has sent them, wherever they lie.
std::optional<AwardDetail> UIDrawCardSingleView::GenerateACard() {
  if (_openCardCount >= CardCount()) return std::nullopt;
  // The shuffled list decides which item comes next, the group decides which copy of it. If copies
  // A and B were sent in that order and the list has B first, the first tap still gets A and the
  // second gets B.
  const AwardDetail next = _cardDetailList[static_cast<size_t>(_openCardCount)];
  const auto group = _cardGroupDic.find(next.ItemId);
  if (group == _cardGroupDic.end() || group->second.empty()) return next;
  const AwardDetail first = group->second.front();
  group->second.pop_front();
  return first;
}

void UIDrawCardSingleView::OnDrawCardEvent(UIDrawCardBoxItem& item) {
  const std::optional<AwardDetail> detail = GenerateACard();
  if (!detail) return;
  // Counted first, because CheckTips compares the new count with the end.
  ++_openCardCount;
  CheckTips();
  item.Light(*detail);
}

/// A card that he has not had yet shows itself first, one after the other.
void UIDrawCardSingleView::ShowNextNewCard() {
  // Runs with every Update. Known cards are turned straight away; a new one sets activating_,
  // which holds back the rest of the queue until its screen has given the turn.
  while (!activating_ && !newCards_.empty()) {
    const engine::Ref<UIDrawCardBoxItem> box = newCards_.front();
    newCards_.pop_front();
    const int item = box->AwardDetail().ItemId;
    const auto card = _awardModel ? _awardModel->FindActivatingItem(item) : nullptr;
    box->SetNew(card != nullptr);
    // Taken out at once, so that a second copy in the same draw is turned like a known card.
    if (card) _awardModel->RemoveActivatedItem(item);
    if (!card) {
      box->PlayDrawCardAnim();
      continue;
    }
    // Set before the layer opens; set afterwards, it would overwrite a turn that came immediately
    // and block the queue.
    activating_ = true;
    const auto turn = [view = engine::Ref<UIDrawCardSingleView>(this), box] {
      if (!view) return;
      view->activating_ = false;
      if (box) box->PlayDrawCardAnim();
    };
    AwardController::ShowNewCardActivatingLayer(card, turn, this);
  }
}

void UIDrawCardSingleView::OnDrawCardAnimFinished() {
  ++shownCardCount_;
  if (!_onDrawCardFinished && shownCardCount_ >= CardCount()) FadeIn();
}

// ---------------------------------------------------------------- the end

void UIDrawCardSingleView::FadeIn() {
  _onDrawCardFinished = true;
  ShowExtraAward();
  BottomTrans->SetLocalScale(SCALE_FROM);
  ScaleTo(*BottomTrans, 1, ALPHA_FADE_TIME).OnComplete(this, [this] { OnFadeInComplete(); });
}

void UIDrawCardSingleView::ShowExtraAward() {
  // FadeIn comes here after each page, so the count keeps the extra award back: with 23 cards it
  // stays hidden at 10 and at 20.
  ExtraAwardObj->SetActive(_extraAward.id > 0 && shownCardCount_ >= CardCount());
}

void UIDrawCardSingleView::OnFadeInComplete() {
  BtnOK->interactable = true;
}

void UIDrawCardSingleView::OnCloseClicked() {
  if (Object().Destroying()) return;
  // The id becomes -1, which tells OnDestroy that the music has been stopped already.
  FmodComponent::StopAudio(std::exchange(_musicAudioId, -1));
  AudioMgr::UnPauseBackMusicSource();
  Object().Destroy();
}

void UIDrawCardSingleView::OnDestroy() {
  if (_musicAudioId >= 0) FmodComponent::StopAudio(_musicAudioId);  // its scene has ended
  if (const Action next = std::exchange(_callback, {})) next();
}

// ---------------------------------------------------------------- many cards

engine::Ref<UIDrawCardView>& UIDrawCardView::Current() {
  static engine::Ref<UIDrawCardView> view;
  return view;
}

void UIDrawCardView::OnEnter(const BundlePtr& bundle) {
  Current() = this;
  // Read before the base OnEnter, because that runs InitUI, where GenerateCurPageData needs the
  // threshold.
  _rareCritCount = LoadConfigMgr::GetGlobalInt(CRIT_NUM_CONFIG_FIELD);
  if (bundle) pool_ = bundle->Get(DrawExtra::kShopId);
  UIDrawCardSingleView::OnEnter(bundle);
}

void UIDrawCardView::InitUI() {
  UIDrawCardSingleView::InitUI();
  _autoMode = !GenerateCurPageData();
}

void UIDrawCardView::ResetUI() {
  UIDrawCardSingleView::ResetUI();
  // A routine still under way would go on dealing cards into the boxes of the new page.
  opening_.Stop();
  ProgressObj->SetActive(false);
  AutoTipsObj->SetActive(false);
  BtnContinue->Object().SetActive(false);
  BtnOnceAgain->Object().SetActive(false);
  BtnOK->Object().SetActive(false);
}

int UIDrawCardView::PageLength() const {
  // With 23 cards, pages 0 to 2 have 10, 10 and 3. After the last page the index is 3, and 23 - 30
  // is raised to 0.
  return std::clamp(CardCount() - _pageIndex * MAX_ITEMS_PER_PAGE, 0, MAX_ITEMS_PER_PAGE);
}

bool UIDrawCardView::GenerateCurPageData() const {
  // The index must be below _pageCount here, or the iterator would lie beyond the list. Each page
  // is judged as it starts, when items already shown as new have left the model.
  const auto page = _cardDetailList.begin() + _pageIndex * MAX_ITEMS_PER_PAGE;
  return std::any_of(page, page + PageLength(), [this](const AwardDetail& detail) {
    return (_awardModel && _awardModel->ExistsActivatingItem(detail.ItemId)) ||
           (_rareCritCount > 0 && detail.CardDetail && detail.CardDetail->num >= _rareCritCount);
  });
}

void UIDrawCardView::SetResults(std::shared_ptr<AwardModel> model) {
  SetAwardModel(std::move(model));
  _pageIndex = 0;
  StartPage();
}

void UIDrawCardView::StartPage() {
  _autoMode = !GenerateCurPageData();
  ResetUI();
  ShowBoxes(PageLength());
}

void UIDrawCardView::OnContinueButtonClicked() {
  // The index moved on when the page was finished, so this starts the page it already points to.
  if (_pageIndex < _pageCount) StartPage();
}

void UIDrawCardView::OnPrepareAnimFinished() {
  for (const engine::Ref<UIDrawCardBoxItem>& box : UIDrawCardItems)
    if (box->Object().Active()) box->SetInteractive(!_autoMode);
  CheckTips();
  ProgressObj->SetActive(_pageCount > 1);
  ProgressText->SetText(
      Format(LanguageMgr::LanguageUI("UI_Lobby_Shop_DrawCards_Prefab_2"), _pageIndex + 1, _pageCount));
  AutoTipsObj->SetActive(_autoMode);
  if (_autoMode) opening_ = Run(OpenOneByOne());
}

void UIDrawCardView::CheckTips() {
  // On page 1 of 23 cards the hint goes when 10 + 10 = 20 cards are opened, since the count
  // includes page 0.
  const bool is_open = _openCardCount >= _pageIndex * MAX_ITEMS_PER_PAGE + PageLength();
  TipsObj->SetActive(!_autoMode && !is_open);
}

engine::Routine UIDrawCardView::OpenOneByOne() {
  for (const engine::Ref<UIDrawCardBoxItem>& box : UIDrawCardItems) {
    // A box that already holds an item is passed over, so that none is dealt two cards.
    if (!box->Object().Active() || box->AwardDetail().ItemId) continue;
    OnDrawCardEvent(*box);
    co_await engine::Seconds(AutoModelInterval);
  }
}

void UIDrawCardView::OnDrawCardAnimFinished() {
  ++shownCardCount_;
  if (_onDrawCardFinished || shownCardCount_ < _pageIndex * MAX_ITEMS_PER_PAGE + PageLength()) return;
  // Moved on before the buttons are set: after the first of 3 pages it is 1 and Continue shows,
  // after the last it is 3 and OK shows.
  ++_pageIndex;
  BtnContinue->Object().SetActive(_pageIndex < _pageCount);
  const bool is_last = _pageIndex >= _pageCount;
  const ShopModel::DrawItemPtr pool = Singleton<ShopModel>::Ref().GetDrawItemById(pool_);
  BtnOK->Object().SetActive(is_last);
  BtnOnceAgain->Object().SetActive(is_last && pool && pool->Available(DrawType::Multi));
  OnceAgainText->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_Shop_DrawCards_Prefab_4"), _pageCount));
  AutoTipsObj->SetActive(false);
  FadeIn();
}

void UIDrawCardView::OnFadeInComplete() {
  UIDrawCardSingleView::OnFadeInComplete();
  BtnContinue->interactable = true;
}

void UIDrawCardView::OnOnceAgainButtonClicked() {
  // Its night may have ended while the cards lay there.
  if (!Singleton<ShopModel>::Ref().Exists(pool_)) return BtnOnceAgain->Object().SetActive(false);
  // The view stays open meanwhile; SetResults is the way in for new cards.
  MessageCenter::DispatchMessage(kDrawAgain, pool_, static_cast<int>(DrawType::Multi));
}

}  // namespace Game
