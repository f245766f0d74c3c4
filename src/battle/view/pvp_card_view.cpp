/*
 * Runs a card of the player's hand through its life: set up from a card model, judged playable or
 * not, answering the pointer, and reset for its next use. Battle events lead to ChangeCardPower or
 * CardPowerFull, which ask CanBePlayed and then set light, shade and the colour of the price.
 * `inHand_` is set by Init for hand cards alone and opens the way for those events; views for
 * history, tips and other screens do without it. Hovering lifts the card, tells the sort
 * controller and shows the keyword note after a short delay. What is being dragged, hovered or
 * discarded is kept in the shared card model, not in the view.
 */
#include "battle/view/pvp_card_view.h"

#include <algorithm>
#include <array>

#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_card_sort_controller.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "engine/window/input.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/tutorial_model.h"
#include "ui/dialogs/battle_card_tip_item.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_sounds.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(PvpCardView)
DESCRIBED(PvpCardViewPointer)

namespace {

using PVP::CardEventType;
using PVP::DragState;
using PVP::StateType;

// DragError is not among these, so OnPointerEnter has to test for it separately.
bool IsDragging() {
  const DragState state = Cards().CurDragState;
  return state == DragState::DragBegin || state == DragState::DragingTry || state == DragState::Draging;
}

bool Is(const PVP::Card& card, SkillType type) {
  return card.CfgSkillType == static_cast<int>(type);
}

// Accepts an empty reference and leaves an object alone that is already in the wanted state.
void Show(const engine::Ref<engine::Object>& object, bool active) {
  if (object && object->ActiveSelf() != active) object->SetActive(active);
}

}  // namespace

// ---------------------------------------------------------------- binding

void PvpCardView::InitCardInfo() {
  // The hand layout brings cards to this scale and also tells by it which of them are already at
  // rest.
  cardDefaultScale_ = 0.6f;
  cardAddAnimScale_ = 0.65f;
  RMax = 1000;
  RMin = 700;
  mCarPosYOffset_ = 50;
}

void PvpCardView::Init(const CardPtr& card, bool isHistoryCard) {
  // Written in both cases, so a view used before does not keep the answer of its last card.
  ignoreSystemEvent_ = isHistoryCard;
  if (isHistoryCard) return InitHistoryCrad(card, true);
  InitCardInfo();
  PvpBaseCardView::Init(card, false);
  RefreshCardImg();
  RefreshCard();
  if (isTipsInfo_) return;
  // Has to be set before ChangeCardPower, since CardPowerFull returns at once without it and the
  // card would get neither light nor shade.
  inHand_ = true;
  CheckInitCard();
  ChangeCardPower();
  InitFxAdd();
  // OnRecycle takes the same listener off again; the two have to stay a pair.
  UITools::RegisterClickListener(&Object(), {this, &PvpCardView::OnClickCard});
}

void PvpCardView::InitHistoryCrad(const CardPtr& card, bool isHistoryCard) {
  PvpBaseCardView::Init(card, isHistoryCard);
  RefreshCardImg();
  RefreshCardHistory();
  DelayShowKeyWordTip(0.02f);
}

// For a card shown outside the hand. `inHand_` is not set and system events are ignored, so
// neither battle events nor hovering change it, and no click listener is added.
void PvpCardView::InitUI(const CardPtr& card) {
  ignoreSystemEvent_ = true;
  InitCardInfo();
  PvpBaseCardView::Init(card, false);
  RefreshCardImg();
  RefreshCard();
  DelayShowKeyWordTip(0.02f);
}

/// It may have been marked before the line was lost.
void PvpCardView::CheckInitCard() {
  // Only a card in the opening choice can carry the discard mark; for others it is cleared. Light
  // means that the card is kept, so mark and light exclude each other.
  const bool is_choosable = card_->Cety == CardEventType::InitCardBegin;
  card_->InitDiscard = is_choosable && Cards().GetDiscard().contains(card_->Id);
  UiImgDisCard->SetActive(card_->InitDiscard);
  ShowLightEffect(is_choosable && !card_->InitDiscard);
}

void PvpCardView::InitFxAdd() {
  const PVP::RolePtr hero = Battle().GetRole(card_->OwnerCellId);
  if (!hero) return;
  // The states were on the hero before this card had a view, so they are gone through once; the
  // first for which FxAdd returns true ends the search.
  for (const PVP::StatePtr& buff : hero->Buffs)
    if (FxAdd(buff)) break;
}

bool PvpCardView::FxAdd(const PVP::StatePtr&) {
  return false;
}

void PvpCardView::FxRm(const PVP::StatePtr&) {
  // Drops the one effect object held by the card, whichever state has ended.
  Drop(card_->StateEffectObjOnly);
}

void PvpCardView::OnReset() {
  PvpBaseCardView::OnReset();
  for (const auto& part : {CardTransform, Picture}) part->ResetLocal();
  UiPower->Object().SetLocalScale(UiPower->unit);  // it may have been changing
  engine::Object& root = *RootTransform;
  // Anchored to the middle of the parent's lower edge. The rows that stand in the middle of the
  // screen add half the parent's height because of this.
  root.SetAnchors({0.5f, 0}, {0.5f, 0});
  root.SetPivot({0.5f, 0.5f});
  root.SetLocalEuler(engine::Vec3(0));
  // PlayCardFlyAnim recognises a card that has not been shown yet by this zero.
  root.SetLocalScale(0);
  Reach->SetSizeDelta({0, 0});
  Shade->SetActive(false);
  // A flag left over from the last card would, for instance, keep the next one from being lifted
  // or from following its layout.
  IsAnimDrag = mIsZoom_ = mIsLockEvent_ = ignoreSystemEvent_ = isTimeOutReset_ = sticksOut_ = needsNameTag_ =
      hops_ = isUseless_ = false;
  mLocalPosition_ = mEulerAngles_ = engine::Vec3(0);
}

void PvpCardView::OnRecycle() {
  // This also cancels a note still waiting for its delay, which would otherwise open for a view no
  // longer in use.
  HideShowKeyWordTip();
  // A card can be recycled while it is lifted, and no pointer exit will come to end its hero's
  // ready pose.
  if (mIsZoom_) ShowHeroReadyAnim(false);
  PvpBaseCardView::OnRecycle();
  ClearKeyWordItem();
  inHand_ = false;
  UITools::UnRegisterClickListener(&Object(), {this, &PvpCardView::OnClickCard});
}

// ---------------------------------------------------------------- can it be played

bool PvpCardView::IsOpeningCard() const {
  return card_->Cety == CardEventType::InitCardBegin || card_->Cety == CardEventType::InitCardFinish;
}

// Judges the card anew after a change of power, price or state. During the other side's turn only
// the lock is lifted, while light and shade stay as they are.
void PvpCardView::CardPowerFull() {
  if (!inHand_ || IsOpeningCard()) return;
  mIsLockEvent_ = false;
  if (!Battle().CheckTurnMe()) return;
  card_->CanAcion = CanBePlayed();
  ShowLightEffect(card_->CanAcion);
  // A card offered for choice is not shaded, as it is there to be picked and not paid for.
  ShowUseless(!card_->CanAcion && card_->CurChooseCardFlag == PVP::ChooseCardFlag::None);
}

/// It lies in the shade until it is lifted, and a price that is too high is red.
void PvpCardView::ShowUseless(bool useless) {
  isUseless_ = useless;
  Shade->SetActive(useless && !mIsZoom_);
  if (!HasPrice()) return;
  // Shade can have several reasons, red has one. With 3 power, a card for 5 is shaded and red,
  // while a card for 2 whose hero may not use skills is shaded with its price in the usual colour.
  const bool too_dear = useless && Battle().GetPower() < card_->Power;
  SetPicture(PanelPower->GetBelow<engine::Image>(), too_dear ? "card.cost.dear" : "card.cost");
}

// The order of the tests is the rule. A dead owner outweighs everything, then Free lets the card
// through before bans, pause and price are looked at; the price comes last.
bool PvpCardView::CanBePlayed() const {
  if (card_->CardOwnerDie) return false;
  if (Carries(StateType::Free)) return true;
  if (IsAttack() && OwnerCarries(StateType::NoAttacks)) return false;
  if (!Is(*card_, SkillType::ATTACK) && OwnerCarries(StateType::NoSkills)) return false;
  if (Carries(StateType::NeverOutlined)) return false;
  if (Battle().halfRoundNum == -1 || PVP::Stage::Scene().GetState() == PVP::SceneState::Pause) return false;
  if (Singleton<PvpSceneController>::Ref().GetCardType(*card_) == PVP::CardType::MyDieOne) {
    const PVP::TeamPtr team = Battle().GetMyTeam();  // nobody to call back: it would ask for a target in vain
    // With an empty team all_of is true as well, so the card cannot be played then either.
    if (!team || std::ranges::all_of(team->Roles, [](const PVP::RolePtr& role) { return role->IsAlive(); }))
      return false;
  }
  // Having exactly the price is enough.
  return Battle().GetPower() >= card_->Power;
}

// Unlike CardPowerFull this does not ask whose turn it is, so it can clear light and shade at the
// end of one.
void PvpCardView::CardPowerHide() {
  if (!inHand_) return;
  mIsLockEvent_ = false;
  ShowLightEffect(false);
  ShowUseless(false);
}

// Goes by the configured skill, and without one there is no price. Callers ask here before they
// touch the price text or its picture.
bool PvpCardView::HasPrice() const {
  if (!cfgSkill_) return false;
  const auto type = static_cast<SkillType>(cfgSkill_->skill_type);
  return type != SkillType::ATTACK && type != SkillType::SUPER_SKILL && type != SkillType::SPECIAL;
}

void PvpCardView::ChangeCardPower() {
  if (HasPrice()) {
    const int cost = Singleton<PvpCardBuffController>::Ref().ResetCardPower(*card_, TeamType::My);
    // The colour comes from comparing the present cost with the one the server gave.
    ChangeColor(card_->ServerPower, cost);
    PlayCardPowerAnim(cost);
  }
  // Comes last, because a new price can change whether the card is playable; it also runs for
  // cards without a price.
  CardPowerFull();
}

// The quiet form of ChangeCardPower: the number is set without animation, and whether the card can
// be played is not judged again.
void PvpCardView::ResetCardPower() {
  if (!HasPrice()) return;
  const int cost = Singleton<PvpCardBuffController>::Ref().ResetCardPower(*card_, TeamType::My);
  ChangeColor(card_->ServerPower, cost);
  UiPower->SetText(std::to_string(cost));
}

void PvpCardView::PlayCardPowerAnim(int num) {
  UITools::PlayTextChangeScaleAnim(UiPower.Get(), num);
}

void PvpCardView::PlayCardScaleAnim() {
  // The lift works on the same CardTransform, so a swelling card would disturb it.
  if (mIsZoom_) return;
  engine::Sequence swell;
  swell.Append(engine::ScaleTo(*CardTransform, 1.3f, 0.5f)).Append(engine::ScaleTo(*CardTransform, 1, 0.3f));
  swell.SetEase(engine::Ease::InOutExpo);
}

void PvpCardView::ShowForbidCardFx(const std::string& tips) {
  TextCardPrompts->SetText(tips);
  AnimCardPrompts->Play("play");
}

// ---------------------------------------------------------------- what happens in the battle

/// Whether a state changes what cards of this kind cost.
bool PvpCardView::ChangesPrice(const PVP::StatePtr& buff) const {
  if (!buff) return false;
  // Two kinds of price state, each with the suffix 0 and with this card's own type. A state with
  // suffix 0 matches whatever the type; one for another type is passed over.
  const std::array<std::string, 4> keys{StateType::AddSuffix(StateType::Cost, 0),
                                        StateType::AddSuffix(StateType::Cost, card_->CfgSkillType),
                                        StateType::AddSuffix(StateType::LateCost, 0),
                                        StateType::AddSuffix(StateType::LateCost, card_->CfgSkillType)};
  // These views point into `keys`, which therefore has to live until the check has returned.
  const std::array<std::string_view, 4> views{keys[0], keys[1], keys[2], keys[3]};
  return PvpBuffController::CheckBuffByTypesJustOne(*buff, views);
}

void PvpCardView::UpdateBuffEvent(const PVP::StateEventInfo* event, PVP::StatePtr buff) {
  if (!inHand_ || !event || event->OwnerId != card_->Id) return;
  // A card being destroyed needs no refresh or swelling.
  if (buff && PvpBuffController::CheckBuffByTypesJustOne(*buff, std::array{StateType::Destroyed})) return;
  // ChangeCardPower ends in CardPowerFull, so the refresh below is not needed for a mere change of
  // price. A null state is no change of price and falls through to the full refresh.
  if (ChangesPrice(buff)) return ChangeCardPower();
  RefreshCard();
  CardPowerFull();
  PlayCardScaleAnim();
}

void PvpCardView::UpdateTeamBuffEvent(const PVP::StateEventInfo*, PVP::StatePtr buff) {
  // A team's state is not tied to one card or hero, so no owner is compared.
  if (inHand_ && ChangesPrice(buff)) ChangeCardPower();
}

void PvpCardView::UpdateRoleBuffEvent(const PVP::StateEventInfo* event, PVP::StatePtr buff) {
  // Compares the hero's cell with that of the card's owner, since the state lies on the hero and
  // not on the card.
  if (!inHand_ || !event || !event->defender || event->defender->CellId != card_->OwnerCellId) return;
  RefreshCardDesc();
  // The text is refreshed before this return, as a price state may be mentioned in it too.
  if (ChangesPrice(buff)) return ChangeCardPower();
  if (!buff || !PvpBuffController::CheckBuffByTypesJustOne(*buff, std::array{StateType::Frozen})) return;
  if (event->actionType == PVP::StateActionType::Del) FxRmLE113();
  if (event->actionType == PVP::StateActionType::Add) FxLE113();
}

void PvpCardView::OnCardOwnerDieEvent(const std::string& cell) {
  // An empty cell is turned away first, or it would match cards that belong to no hero.
  if (!inHand_ || cell.empty() || cell != card_->OwnerCellId) return;
  // Has to be set before CardPowerFull, whose answer depends on it through CanBePlayed.
  card_->CardOwnerDie = true;
  CardPowerFull();
  ResetNoAnim();
}

// The view stays and gets another card. `card_` is exchanged first, because the refreshes after it
// read the new one.
void PvpCardView::DoReplaceCard(const CardPtr& newCard) {
  card_ = newCard;
  FxRmLE113();
  FxRm150018();
  RefreshSkillConfigData();
  RefreshCardImg();
  RefreshCard();
  NameTagText->SetText(UiName->text);
  ChangeCardPower();
  // CreateKeyWordTip keeps a note that already has entries, so the old card's entries must go
  // before the note is refreshed.
  ClearKeyWordItem();
  if (keyWordTip_ && keyWordTip_->ActiveSelf()) RefreshKeyWordTip();
  PvpCardModel& cards = Cards();
  // Ids are compared, not pointers: the selected card may still be the old object with the same
  // id, and is exchanged for the new one before the message goes out.
  if (IsAnimDrag && cards.SelectCard && cards.SelectCard->Id == card_->Id) {
    card_->IsError = true;
    card_->ServerReplaceCard = false;
    cards.SelectCard = card_;
    MessageCenter::DispatchMessage(PVP::RoleEvent::CardReplaceEvent);
  } else if (cards.UseDirectivityCard == card_) {  // its targets are those of the card that it was
    MessageCenter::DispatchMessage(PVP::RoleEvent::CardReplaceEvent);
  }
  SetTalent(card_);
}

// ---------------------------------------------------------------- the pointer

void PvpCardView::OnPointerEnter(const engine::PointerEvent&) {
  if (!card_ || IsFly || ignoreSystemEvent_ || isTipsInfo_ || Battle().IsSpectator() ||
      Singleton<PvpChooseCardController>::Ref().IsShowChooseLayer())
    return;
  const CardEventType how = card_->Cety;
  if (IsOpeningCard() || how == CardEventType::CloneCard || how == CardEventType::CardOverflow ||
      how == CardEventType::DeadCard || card_->CardOwnerDie)
    return;
  // Noted before the locks are tested, so the model knows the card under the pointer even if the
  // hand may not react at the moment.
  Cards().LastEnterCard = card_;
  if (Hand().CheckLockCardTouch() || mIsLockEvent_ || IsDragging()) return;
  if (Cards().CurDragState == DragState::DragError || mIsZoom_) return;
  SendCardSort(PVP::SortCardType::In);
  Zoom(nullptr);
  DelayShowKeyWordTip(0.05f);
}

void PvpCardView::OnPointerExit(const engine::PointerEvent&) {
  if (!card_ || IsHistoryCard || ignoreSystemEvent_ || isTipsInfo_ || Battle().IsSpectator() ||
      Singleton<PvpChooseCardController>::Ref().IsShowChooseLayer() || IsOpeningCard() ||
      card_->CardOwnerDie || IsDragging())
    return;
  // Forgotten even if the card was not lifted, as OnPointerEnter may have noted it and then
  // stopped at a lock. During a drag the return above keeps it.
  Cards().LastEnterCard = nullptr;
  if (!mIsZoom_) return;
  SendCardSort(PVP::SortCardType::Out);
  Reset(nullptr);
  if (mIsZoom_)
    PutDown();  // a locked hand keeps its card lifted, but nobody would ever come back for this one
}

// A click means one of three things: marking an opening card for discard, picking an offered card,
// or ending a drag that is under way. A click on a resting hand card does nothing.
void PvpCardView::OnClickCard(engine::Object*) {
  if (!card_ || Battle().IsSpectator() || isTipsInfo_) return;
  const auto click = [] { AudioMgr::PlayEffect(UIPlaySound::NameOf(UIPlaySound::Btn001)); };
  if (card_->Cety == CardEventType::InitCardBegin) {
    DoDiscard();
    return click();
  }
  engine::LogUsual("OnClickCard on choose card flag:{0}........", static_cast<int>(card_->CurChooseCardFlag));
  if (card_->CurChooseCardFlag != PVP::ChooseCardFlag::None) {
    Singleton<PvpChooseCardController>::Ref().ChooseOneCard(card_);
    return click();
  }
  if (!IsDragging()) return;
  // The card goes back first; then the others are told that the drag has failed.
  Reset(nullptr);
  MessageCenter::DispatchMessage(PVP::CardEvent::EventCardError);
}

void PvpCardView::DoDiscard() {
  // Once the choice has been confirmed, the marks no longer change.
  if (Singleton<PvpInitCardController>::Ref().SelectCardFinish) return;
  card_->InitDiscard = !card_->InitDiscard;
  UiImgDisCard->SetActive(card_->InitDiscard);
  ShowLightEffect(!card_->InitDiscard);
  // Taking the mark off ends here; the sort message below goes out only when a card is marked.
  if (!card_->InitDiscard) return Cards().RemoveDiscard(card_->Id);
  Cards().AddDiscard(card_->Id);
  Singleton<PVPCardSortController>::Ref().SendSortCardDataForInitCard(card_->Id);
}

void PvpCardView::SendCardSort(PVP::SortCardType ty) {
  // While this card still glides to its place nothing is sent, though the caller lifts or lowers
  // it all the same.
  if (!CheckCardSortAnimPlaying()) Singleton<PVPCardSortController>::Ref().SendSortCardData(card_->Id, ty);
}

// ---------------------------------------------------------------- notes

void PvpCardView::CreateKeyWordTip() {
  // Loaded on first use and kept for later ones; what belongs to a card is only the entries in it.
  if (!keyWordTip_)
    keyWordTip_ = UITools::LoadPrefab(LoadConfigMgr::GetResourceCode(Constant::UICardTipPrefab));
  if (!keyWordTip_) return;
  keyWordTip_->SetPivot({0.5f, 0});  // beside the card's foot: above it are faces and health
  // Done on each call, even if the entries are kept, because the card may have moved to the other
  // half since.
  ChangeTipDirection();
  if (!BattleCardTipItem::AllBelow(keyWordTip_).empty()) return;
  CreteKeyWorldRoleInfo();
  BattleCardTipItem::AddKeyWords(keyWordTip_.Get(), cfgSkill_);
}

void PvpCardView::ChangeTipDirection() {
  // A card right of the centre has its note on the left, and the other way round, so that the note
  // opens towards the middle.
  const bool right = RootTransform->LocalPosition().x > 0;
  keyWordTip_->SetParent((right ? PanelTipLeft : PanelTipRight).Get());
  keyWordTip_->ResetLocal();
}

std::string PvpCardView::GetEquipColorIcon(int heroType) const {
  static constexpr std::array<std::string_view, 5> kIcons{
      "UI_Common_EquipIconYellow", "UI_Common_EquipIconRed", "UI_Common_EquipIconblue",
      "UI_Common_EquipIconGreen", "UI_Common_EquipIconPurple"};
  const std::string_view key = Constant::Pick(kIcons, heroType);
  return key.empty() ? std::string() : LoadConfigMgr::GetResourceCode(key);
}

/// Whose card it is.
void PvpCardView::CreteKeyWorldRoleInfo() {
  // The order of the cases matters: special and item cards get a common title without looking for
  // a hero. A missing hero, a talent or a selection gives an entry with empty title and icon.
  const auto type = static_cast<SkillType>(card_->CfgSkillType);
  const auto add = [&](const std::string& title, const std::string& icon, const std::string& color) {
    BattleCardTipItem::Add(keyWordTip_.Get(), title, icon, "", color);
  };
  if (type == SkillType::SPECIAL || type == SkillType::ITEM)
    return add("<color=#c7c4c3>" + LanguageMgr::LanguageUI("ui_battle_37") + "</color>",
               LoadConfigMgr::GetResourceCode("UI_Common_IconTool"), "#6b625f");
  const PVP::RolePtr hero = Battle().GetRole(card_->OwnerCellId);
  if (!hero || type == SkillType::TALENT || type == SkillType::SELECTION) return add("", "", "#ffffff");
  const int kind = hero->Cfg->heroType;
  const std::string_view color = Constant::Pick(Constant::ColorList16, kind);
  // White stands in if the list has no colour for this kind of hero.
  const std::string shown_color(color.empty() ? "#ffffff" : color);
  const auto title = [&](const char* key) {
    return Format(LanguageMgr::LanguageUI("common_of_whom"), hero->Name, LanguageMgr::LanguageUI(key));
  };
  if (type == SkillType::EQUIP)
    return add("<color=#ebe7e6>" + title("ui_battle_36") + "</color>", GetEquipColorIcon(kind), shown_color);
  add(title(type == SkillType::ATTACK ? "ui_battle_35" : "ui_battle_34"), hero->Cfg->career_icon,
      shown_color);
}

void PvpCardView::RefreshKeyWordTip() {
  CreateKeyWordTip();
  if (!keyWordTip_) return;
  keyWordTip_->SetActive(true);
  for (BattleCardTipItem* tip : BattleCardTipItem::AllBelow(keyWordTip_)) tip->Refresh();
}

void PvpCardView::DelayShowKeyWordTip(float delay) {
  // The side of the note depends on where the card lies, which is not settled while it glides.
  if (CheckCardSortAnimPlaying()) return;
  Invoke("ShowKeyWordTip", delay, 0, [this] {
    RefreshKeyWordTip();
    SetTutorialManaTips(TutorialModel::IsNewbie() && !Is(*card_, SkillType::ATTACK) &&
                        !Is(*card_, SkillType::SPECIAL) && !Is(*card_, SkillType::ITEM) &&
                        !Is(*card_, SkillType::SUPER_SKILL));  // it costs none
    // This sends the hovered card, not `card_`; it is null when no card is under the pointer.
    MessageCenter::DispatchMessage(PVP::CardEvent::ShowKeyWord, Cards().LastEnterCard);
  });
}

void PvpCardView::HideShowKeyWordTip() {
  // Hiding alone would not do: a call still waiting for its delay would bring the note back.
  CancelInvoke("ShowKeyWordTip");
  Show(keyWordTip_, false);
}

void PvpCardView::ClearKeyWordItem() {
  // The note itself stays; without entries, the next CreateKeyWordTip fills it for the card of
  // that moment.
  BattleCardTipItem::RecycleAll(keyWordTip_);
}

void PvpCardView::SetTutorialManaTips(bool active) {
  Show(TutorialManaTips, active);
}

void PvpCardView::SetTutorialUseCardTips(bool active) {
  Show(TutorialUseCardTips, active);
}

void PvpCardView::HideTutorialTips() {
  SetTutorialManaTips(false);
  SetTutorialUseCardTips(false);
}

}  // namespace Game
