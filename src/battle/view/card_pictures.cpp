// What the models of a battle ask of its cards' pictures.

#include <algorithm>

#include "battle/control/stage_view.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/stage.h"
#include "battle/perform/hero_pos.h"
#include "battle/view/history_card_view.h"
#include "battle/view/pvp_card_anim_tool.h"
#include "battle/view/pvp_card_view.h"
#include "battle/view/pvp_enemy_card_view.h"
#include "battle/view/screen_pointer.h"
#include "config/load_config_mgr.h"
#include "engine/motion/tween.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/singleton.h"

namespace Game {

namespace {

using PVP::CardPtr;
using PVP::Once;
using PVP::TeamType;

// Start and end places of new cards, the parent of their views and that of their effects, all as
// the hand's controller holds them for this side.
const PvpNCardController::Area& AreaOf(TeamType side) {
  return Singleton<PvpNCardController>::Ref().GetArea(side);
}

engine::Object* Effects(TeamType side) {
  return AreaOf(side).Effects.Get();
}

/// Any view of the hand: each can lay out the whole.
PvpBaseCardView* AnyOf(TeamType side) {
  // Null when no card of the side has a view, as with an empty hand. The callers then start
  // nothing.
  for (const CardPtr& card : Cards().GetCards(side))
    if (card->CardView) return card->CardView.Get();
  return nullptr;
}

/// The view is held: it may go back to its pool while it works.
template <class Call>
void With(const CardPtr& card, Call call) {
  // A null card, or one without a picture, is passed over, so the overrides below need no check of
  // their own. The call runs before With returns, which is why the lambdas may capture their
  // arguments by reference.
  if (card && card->CardView) call(*card->CardView);
}

// The card itself carries its picture in CardView. This class makes that view, moves it between
// cards and passes the requests of the battle on to it; its own state is only the list of cards
// that Clear has to go through.
class CardPictures : public PVP::CardStage {
 public:
  // --- views
  void CreateCardView(const CardPtr& card, TeamType side) override {
    // A card has one view at most: a second call for the same card changes nothing.
    if (!card || card->CardView) return;
    const auto& area = AreaOf(side);
    if (!area.Cards) return;
    AssetBundleManager& assets = AssetBundleManager::Instance();
    PvpBaseCardView* view = nullptr;
    // The two sides differ in prefab and class; from here on both are handled through the base
    // class.
    if (side == TeamType::My)
      view = assets.LoadPrefab<PvpCardView>(LoadConfigMgr::GetResourceCode(PvpCardModel::CardPrefabPath));
    else
      view = assets.LoadPrefab<PvpEnemyCardView>(
          LoadConfigMgr::GetResourceCode(PvpCardModel::EnemyCardPrefabPath));
    if (!view) return;
    // Cards whose view is gone leave the list here, so it does not grow with each card played.
    // This must come before the push: the new card gets its CardView only further down and would
    // be swept out with them.
    std::erase_if(shown_, [](const CardPtr& other) { return !other->CardView; });
    shown_.push_back(card);
    engine::Object& object = view->Object();
    object.SetName("card_" + card->Id);
    object.SetParent(area.Cards.Get());
    object.SetPosition(area.StartPos);
    // At scale zero nothing can be seen at StartPos until something enlarges the card.
    object.SetLocalScale(0);
    object.SetLocalEuler({0, 0, side == TeamType::My ? 0.f : 180.f});
    // Set before Init, so whatever Init reaches already finds the view on the card.
    card->CardView = view;
    view->Init(card, false);
    view->SetAddCardMovePos(area.EndPos);
  }
  void DestoryCardView(const CardPtr& card, bool destoryNow, float delayTime) override {
    With(card, [&](PvpBaseCardView& view) { view.DestoryCardView(destoryNow, delayTime); });
  }
  void Clear() override {
    // The list is emptied before the walk, so a call that comes back here while views are
    // destroyed cannot change the vector being walked. Cards that lost their view meanwhile are
    // skipped by With.
    for (const CardPtr& card : std::exchange(shown_, {})) DestoryCardView(card, true, 0);
  }
  void ResetCardData(const CardPtr& from, const CardPtr& to) override {
    if (!from || !from->CardView || !to) return;
    // The view changes hands and is not made anew: afterwards the old card has none. The new card
    // joins the list so that Clear finds it; the old one stays there without effect until the next
    // CreateCardView sweeps it out.
    to->CardView = std::exchange(from->CardView, nullptr);
    shown_.push_back(to);
    to->CardView->ResetCardData(to);
  }
  void ShowCardView(const CardPtr& card, bool show) override {
    With(card, [&](PvpBaseCardView& view) { view.Object().SetActive(show); });
  }
  void ReOrderCardSibling(TeamType side) override {
    // Counts only cards that have a view, so the indices have no gaps: of three cards whose second
    // has no view, the first gets 0 and the third 1.
    int place = 0;
    for (const CardPtr& card : Cards().GetCards(side))
      With(card, [&](PvpBaseCardView& view) { view.Object().SetSiblingIndex(place++); });
  }

  // --- the hand
  void PlaySortCardAnim(TeamType side, bool needAnim, Once done) override {
    // One view is asked for the whole hand. Asking each card would start the same layout several
    // times over.
    if (PvpBaseCardView* view = AnyOf(side)) view->PlaySortCardAnim(side, needAnim, std::move(done));
  }
  void PlaySortCardAnim(TeamType side, bool needAnim, float flyTime, float sortTime, Once done) override {
    if (PvpBaseCardView* view = AnyOf(side))
      view->PlaySortCardAnim(side, needAnim, flyTime, sortTime, std::move(done));
  }
  // Asked of the class and not of a view, so it also works when the hand has no pictures left.
  void StopCardSortAnim(TeamType side) override { PvpBaseCardView::StopCardSortAnim(side); }
  void PlayAddCardAnim(const CardPtr& card, TeamType side, Once done) override {
    With(card, [&](PvpBaseCardView& view) { view.PlayAddCardAnim(side, done); });
  }
  void PlayNoMoveAddCardAnim(const CardPtr& card, TeamType side, Once done) override {
    With(card, [&](PvpBaseCardView& view) { view.PlayNoMoveAddCardAnim(side, done); });
  }
  void PlayNoMoveAddCardAnimNoEffect(const CardPtr& card, TeamType side, Once done) override {
    With(card, [&](PvpBaseCardView& view) { view.PlayNoMoveAddCardAnimNoEffect(side, done); });
  }
  void PlayChangeCardAnim(const CardPtr& card, TeamType side, Once done) override {
    With(card, [&](PvpBaseCardView& view) { view.PlayChangeCardAnim(side, done); });
  }
  void PlayReplaceCardAnim(const CardPtr& newCard, TeamType, Once done) override {
    With(newCard, [&](PvpBaseCardView& view) { view.PlayReplaceCardAnim(newCard, done); });
  }
  void PlayFlopCardAnim(const CardPtr& card, TeamType side, Once done) override {
    With(card, [&](PvpBaseCardView& view) { view.PlayFlopCardAnim(Effects(side), done); });
  }
  void PlayRemoveCardAnim(const CardPtr& card, TeamType side, Once done, float delayTime) override {
    With(card, [&](PvpBaseCardView& view) { view.PlayRemoveCardAnim(side, done, delayTime); });
  }
  void PlayRemoveCardWithEffectAnim(const CardPtr& card, std::string_view key, TeamType side,
                                    Once done) override {
    With(card,
         [&](PvpBaseCardView& view) { view.PlayRemoveCardWithEffectAnim(key, Effects(side), side, done); });
  }
  void PlaySpecialRemoveCardAnim(const CardPtr& card, int index, int count, TeamType side,
                                 Once done) override {
    With(card, [&](PvpBaseCardView& view) {
      view.PlaySpecialRemoveCardAnim(index, count, Effects(side), side, done);
    });
  }
  void CardDispearAnim(const CardPtr& card, TeamType side, float scale) override {
    With(card, [&](PvpBaseCardView& view) { view.CardDispearAnim(Effects(side), scale); });
  }

  // --- rows in the middle
  void PlayCardFlyAnim(TeamType side, Once done) override {
    if (PvpBaseCardView* view = AnyOf(side)) view->PlayCardFlyAnim(side, std::move(done));
  }
  void PlayCardFlyAnim(TeamType side, const PVP::Cards& cards, EachCard oneFinish, Once done,
                       EachCard preAction) override {
    // The cards come from the caller and need not be in the hand, so no view of the hand is looked
    // for.
    PvpCardAnimTool::PlayCardFlyAnim(side, cards, std::move(oneFinish), std::move(done), preAction);
  }
  void FlipCard(const CardPtr& card) override {
    With(card, [&](PvpBaseCardView& view) { view.FlipCard(); });
  }
  void PlayRemoveOverfollCardEffect(const CardPtr& card, TeamType side, Once done) override {
    With(card, [&](PvpBaseCardView& view) { view.PlayRemoveOverfollCardEffect(Effects(side), side, done); });
  }
  void MoveToLibrary(const CardPtr& card, TeamType side, Once done) override {
    if (!card || !card->CardView) return;
    AudioMgr::PlayEffect("CardReturn");
    engine::Object& root = *card->CardView->RootTransform;
    const engine::Vec3 turn = side == TeamType::My ? engine::Vec3(53, -7.5f, 10) : engine::Vec3(0, -90, 10);
    engine::Sequence home;
    // All three parts are inserted at time 0 and run side by side: the card flies, turns and
    // shrinks within the same 0.55 seconds. With the delay of 0.45 set below, it is gone one
    // second after the call.
    for (engine::Tween part : {engine::MoveTo(root, AreaOf(side).StartPos, 0.55f),
                               engine::RotateLocalTo(root, turn, 0.55f), engine::ScaleTo(root, 0, 0.55f)})
      home.Insert(0, part.SetEase(engine::Ease::InQuad));
    home.SetDelay(0.45f);
    // The view is looked up again, since the card may have lost it while the sequence ran. Card
    // and done are captured by value, because they have to outlast this call.
    home.OnKill({}, Once([card, done] {
                  if (card->CardView) card->CardView->DestoryCardView(true, 0);
                }));
  }
  void ShowLightEffect(const CardPtr& card, Once done) override {
    With(card, [&](PvpBaseCardView& view) { view.ShowLightEffect(0.5f, done); });
  }
  CardPtr CloneCardFromBuff(TeamType side, const CardPtr& card, std::string_view key) override {
    return PvpCardAnimTool::CloneCardFromBuff(side, card, key);
  }
  void PlaceAtHero(const CardPtr& card, const PVP::RolePtr& hero) override {
    const engine::Camera* eye = StageView::SceneCamera();
    const engine::Object* body = hero && hero->heroPos ? hero->heroPos->GetMiddleBip() : nullptr;
    // Without a camera or a body to aim at, the card stays where it is.
    if (!eye || !body) return;
    With(card, [&](PvpBaseCardView& view) {
      const engine::Object* hand = view.RootTransform->Parent();
      // From the stage to the screen, and from there into the space of the card's parent. The
      // result is a local position below that parent and would be wrong below another one.
      const engine::Vec2 place = ScreenPointIn(*hand, eye->WorldToScreen(body->Position()));
      view.RootTransform->SetLocalPosition({place, 0});
    });
  }

  // --- states
  void FxAdd(const CardPtr& card, const PVP::StatePtr& buff) override {
    With(card, [&](PvpBaseCardView& view) { view.FxAdd(buff); });
  }
  void FxRm(const CardPtr& card, const PVP::StatePtr& buff) override {
    With(card, [&](PvpBaseCardView& view) { view.FxRm(buff); });
  }
  // A card without a picture counts as having no outline.
  bool HasOutline(const CardPtr& card) override {
    return card && card->CardView && card->CardView->HasOutline();
  }
  void ResetUiImgDisCard(const CardPtr& card) override {
    With(card, [&](PvpBaseCardView& view) { view.ResetUiImgDisCard(); });
  }

  // The kind of move picks the animation. ReZoom takes no callback, so for kinds other than the
  // three named ones done is not handed to the view.
  void ShowMove(const CardPtr& card, PVP::SortCardType ty, Once done) override {
    With(card, [&](PvpBaseCardView& view) {
      switch (ty) {
        case PVP::SortCardType::Auto:
          return view.Zoom(done);
        case PVP::SortCardType::In:
          return view.Zoom(ty, done);
        case PVP::SortCardType::Drag:
          return view.AnimDrag(done);
        default:
          return view.ReZoom();
      }
    });
  }

  // --- the strip of what has been played
  void CreateHistoryCardView(const CardPtr& card, engine::Object& strip, engine::Vec3 place) override {
    // The tile in the strip is a view of its own, kept apart from CardView: a card can have both
    // at once, and removing one leaves the other. The card must not be null here.
    auto* view = AssetBundleManager::Instance().LoadPrefab<HistoryCardView>(
        LoadConfigMgr::GetResourceCode(PvpCardModel::HistoryCardPrefabPath));
    if (!view) return;
    engine::Object& object = view->Object();
    object.SetName("historyCard_" + card->Id);
    object.SetParent(&strip);
    object.ResetLocal();
    object.SetLocalPosition(place);
    card->HistoryCardView = view;
    view->Init(card);
  }
  void MoveHistoryCardView(const CardPtr& card, engine::Vec2 by, float seconds, Once done) override {
    if (!card->HistoryCardView) return;
    engine::Object& tile = card->HistoryCardView->Object();
    engine::Vec2 from = tile.AnchoredPosition();
    // A purely sideways move puts the tile on the line first, and the target is reckoned from
    // there. A tile at (100, 40) that moves by (-120, 0) jumps to (100, 0) and glides to (-20, 0);
    // without this it would stay 40 too high.
    if (by.y == 0) from.y = 0;  // one that still came in is there now
    tile.SetAnchoredPosition(from);
    // The empty lambda is there to hold done for as long as the tween keeps its callback.
    engine::MoveAnchoredTo(tile, from + by, seconds).SetEase(engine::Ease::OutQuart).OnKill({}, [done] {});
  }
  void DestoryHistoryCardView(const CardPtr& card) override {
    // The card lets go of the tile first, so a second call finds nothing to destroy.
    if (const auto view = std::exchange(card->HistoryCardView, nullptr)) view->DestoryCardView();
  }
  void ClearHistoryPreview(engine::Object& panel) override {
    // Goes by what hangs below the panel and not by cards, so it needs no list of the previews.
    for (PvpBaseCardView* view : panel.GetAllBelow<PvpBaseCardView>(true)) view->DestoryCardView(false, 0);
  }

 private:
  /// All cards with a picture made here, in a hand or on its way, and some that had one.
  PVP::Cards shown_;
};

// Built during static initialisation, so no other code has to set the pictures up. The class has
// no name outside this file and is reached through PVP::CardStage.
const PVP::OnStage<PVP::CardStage> kCards(std::make_unique<CardPictures>());

}  // namespace

}  // namespace Game
