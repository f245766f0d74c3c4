/*
 * Fills a pooled card view from one battle card, draws its face, keeps its state effects up to
 * date and lets it go again. Init binds the card, looks up its skill and hero rows, and sets the
 * arc of the fan and the talent; the Refresh methods then draw frame, picture, price and words
 * from those. RefreshCard ends with FxFunc, which hangs at most one new effect below PanelFx per
 * call. PlayCard, HideCardView and ResetPlayCard share the locks of the hand. DestoryCardView
 * gives the view back, and OnRecycle undoes what the last card left on it.
 */
#include "battle/view/pvp_base_card_view.h"

#include <utility>

#include "battle/core/card_words.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_history_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/cards/collection_cards.h"
#include "model/cards/flash_card_model.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_effects.h"
#include "ui/parts/ui_tools.h"
#include "ui/tiles/card_finery.h"

namespace Game {

DESCRIBED(PvpBaseCardView)

namespace {

using PVP::StateType;

constexpr float kWords = 54;  // height of what a card says below its name
constexpr engine::Color kDearer{0.996f, 0.25f, 0.25f, 1}, kCheaper{0.617f, 0.996f, 0.336f, 1};

/// A glow that swells between two colours.
struct Glow {
  engine::Color start, end;
};
constexpr Glow kBlue{{0.03137f, 0.4353f, 1, 1}, {0.03137f, 0.4353f, 1, 0.8235f}};
constexpr Glow kGold{{1, 0.92f, 0.016f, 0.541f}, {1, 0.92f, 0.016f, 0.353f}};

}  // namespace

// ---------------------------------------------------------------- binding

void PvpBaseCardView::Init(const CardPtr& card, bool isHistoryCard) {
  card_ = card;
  CardUID = card->Id;
  IsHistoryCard = isHistoryCard;
  RefreshSkillConfigData();
  RReal = RMin;
  // The centre lies one radius below the top of the arc: with the defaults, 200 - 1100 gives -900,
  // and -900 + 1100 leads back to the height 200.
  oc.y = mCarPosYOffset_ - RMin;
  SetAnimPlayCardPos();
  SetTalent(card);
}

// cfgSkill_ and cfgHero_ still belong to the former record until RefreshSkillConfigData is called.
void PvpBaseCardView::ResetCardData(const CardPtr& card) {
  card_ = card;
  CardUID = card->Id;
}

void PvpBaseCardView::RefreshSkillConfigData() {
  int64_t skill = 0;
  // An id that is not a number gives no skill row, which is why the face methods test cfgSkill_
  // before they use it.
  cfgSkill_ = engine::ParseText(card_->SkillId, skill)
                  ? Cfg_SkillDefine_JsonReader::GetConfig(static_cast<int>(skill))
                  : nullptr;
  cfgHero_ = Cfg_Hero_JsonReader::GetConfig(card_->Owner);
}

void PvpBaseCardView::SetAnimPlayCardPos() {
  const auto& player = Singleton<PvpNCardController>::Ref();
  AnimPlayCardEnemyTeamPos = player.GetArea(TeamType::Other).ShowPos;
  AnimPlayCardMyTeamPos = player.GetArea(TeamType::My).ShowPos;
}

// ---------------------------------------------------------------- the face

void PvpBaseCardView::RefreshCard() {
  ShowExUiPower(card_->Power);
  RefreshCardDesc();
  FxFunc();
}

void PvpBaseCardView::RefreshCardHistory() {
  ShowExUiPower(card_->HistoryPower);
  if (cfgSkill_) UiName->SetText(cfgSkill_->name());
  UiDesc->SetText(card_->HistoryDesc);
  // The server's price is the measure: 3 there and 5 in the history shows 5 in red, while equal
  // prices show white.
  ChangeColor(card_->ServerPower, card_->HistoryPower);
}

void PvpBaseCardView::RefreshCardImg() {
  // Three cases: a hero's card takes his frame, or that of his equipment for an EQUIP skill; a
  // card with owner 0 takes the item frame of its team; a hero who cannot be found leaves the path
  // empty for the fallback below.
  const PVP::RolePtr hero = card_->Owner != 0 ? Battle().GetRole(card_->OwnerCellId) : nullptr;
  std::string frame;
  if (hero) {
    frame = card_->CfgSkillType == static_cast<int>(SkillType::EQUIP) ? hero->GetEquipFlashCardPath()
                                                                      : hero->FlashCardPath;
  } else if (card_->Owner == 0) {
    const PVP::TeamPtr team = Battle().GetTeam(card_->IsEnemy ? TeamType::Other : TeamType::My);
    int64_t skill = 0;
    if (team && engine::ParseText(card_->SkillId, skill))
      frame = team->GetItemFlashCardPath(static_cast<int>(skill));
  }
  if (frame.empty()) frame = FlashCardModel::CardFront("Item", 0, "Big");  // of nobody here
  UiImgCardBg->sprite = UITools::LoadObject<engine::Sprite>(frame);
  if (cfgSkill_ && !cfgSkill_->image.empty()) {
    const std::string picture = hero ? InCostume(cfgSkill_->image, hero->Skin()) : cfgSkill_->image;
    UiImgCardIcon->sprite = UITools::LoadObject<engine::Sprite>(picture);
    UiImgCardIcon->Object().GetAbove<CardFinery>()->Show(Rarity(), picture, kWords);
  }
  const std::string_view kind =
      cfgHero_ ? Constant::Pick(Constant::ImgHeroCardTypePath, cfgHero_->heroType) : std::string_view();
  ImgType->Object().SetActive(!kind.empty());
  if (!kind.empty()) ImgType->sprite = engine::FindSprite(kind);
  if (!cfgSkill_) return;
  const bool super = cfgSkill_->skill_type == static_cast<int>(SkillType::SUPER_SKILL);
  SetPicture(PanelPower->GetBelow<engine::Image>(), super ? "card.cost.super" : "card.cost");
  switch (static_cast<SkillType>(cfgSkill_->skill_type)) {
    case SkillType::ATTACK:
    case SkillType::SPECIAL:
      ShowPrice(false);
      break;
    case SkillType::SUPER_SKILL:
      ShowPrice(true);
      // The 0 is not seen, since ShowExUiPower puts a text from the language table on a super
      // skill.
      ShowExUiPower(0);
      break;
    default:
      ShowPrice(card_->CanUseDirectly());
  }
}

/// That of the equipment, or of the hero whose card it is.
int PvpBaseCardView::Rarity() const {
  const auto* equipment = Cfg_Equip_JsonReader::GetConfig(cfgSkill_->skill_id);
  return equipment ? equipment->rare : cfgHero_ ? cfgHero_->rare : 0;
}

void PvpBaseCardView::ShowPrice(bool show) {
  PanelPower->SetActive(show);
}

void PvpBaseCardView::ShowExUiPower(int val) {
  const bool super = cfgSkill_ && cfgSkill_->skill_type == static_cast<int>(SkillType::SUPER_SKILL);
  UiPower->SetText(super ? LanguageMgr::LanguageUI("UICardDetailCell_1") : std::to_string(val));
}

void PvpBaseCardView::RefreshCardDesc() {
  UiDesc->SetText(SkillDesc());
}

std::string PvpBaseCardView::SkillDesc() {
  if (cfgSkill_) UiName->SetText(cfgSkill_->name());
  return DescribeCard(card_);
}

void PvpBaseCardView::ChangeColor(int oldVal, int newVal) {
  // A super skill shows a text and no number, so its colour is left alone.
  if (!cfgSkill_ || cfgSkill_->skill_type == static_cast<int>(SkillType::SUPER_SKILL)) return;
  UiPower->color = newVal > oldVal ? kDearer : newVal < oldVal ? kCheaper : engine::Color::White;
}

void PvpBaseCardView::SetTalent(const CardPtr& card) {
  const Cfg_HeroTalent_JsonData* talent = nullptr;
  bool found = false;
  // The talent is looked up for a hero's own skills alone. For items, equipment and cards without
  // an owner `found` stays false, and the last line hides what an earlier card showed.
  if (card && card->Owner != 0 && card->CfgSkillType != static_cast<int>(SkillType::EQUIP) &&
      card->CfgSkillType != static_cast<int>(SkillType::ITEM)) {
    const int hero = card->Cfg ? card->Cfg->owner : card->Owner;
    found = Cfg_HeroTalent_JsonReader::TryGetHeroTalentBySkill(card->SkillId, hero, talent);
  }
  if (talent) {
    TextTalentName->SetText(talent->name());
    SetTalentIcon(talent->icon_small);
  }
  SetTalentActive(found);
}

void PvpBaseCardView::SetTalentActive(bool active) {
  if (TalentObj && TalentObj->ActiveSelf() != active) TalentObj->SetActive(active);
}

void PvpBaseCardView::SetTalentIcon(const std::string& iconPath) {
  if (TalentIcon) TalentIcon->sprite = UITools::LoadObject<engine::Sprite>(iconPath);
}

// ---------------------------------------------------------------- states

bool PvpBaseCardView::Carries(std::string_view key) const {
  return card_->GetStateTypeCount(key) >= 1;
}

bool PvpBaseCardView::OwnerCarries(std::string_view key) const {
  // The search covers the player's team alone, so for a rival's card the answer could come from a
  // hero of the player's with the same id. The effect steps that ask therefore also rule out
  // rivals.
  const PVP::RolePtr hero = Battle().GetRole(card_->Owner, Battle().MyTeamIndex);
  return hero && hero->GetStateTypeCount(key) > 0;
}

bool PvpBaseCardView::IsAttack() const {
  return card_->CfgSkillType == static_cast<int>(SkillType::ATTACK) ||
         (card_->Cfg && card_->Cfg->skill_type_extra == 1);
}

// A step that returns true ends the round. A card with Echo and Vision, but not Doubled, gets the
// echo effect on the first call; on the second, Fx150018 finds FxCardEcho filled and returns
// false, and FxLE107 adds the other. A gold outline from Fx150005 ends the round before FxLE114,
// which would paint it blue on a card that is not Golden.
void PvpBaseCardView::FxFunc() {
  if (card_->IsEnemy || Fx150005()) return;
  FxLE106();
  if (Fx150018() || FxLE107() || FxLE111() || FxLE113() || FxLE114()) return;
  FxLE116();
}

void PvpBaseCardView::SetOutline(bool gold) {
  if (!OutLineEffectImg) return;
  const Glow& glow = gold ? kGold : kBlue;
  OutLineEffectImg->startColor = glow.start;
  OutLineEffectImg->endColor = glow.end;
}

bool PvpBaseCardView::Fx150005() {
  // For an attack, the OwnTargets state of its hero comes first: the outline keeps the colours it
  // has.
  if (card_->CfgSkillType == static_cast<int>(SkillType::ATTACK) && OwnerCarries(StateType::OwnTargets))
    return false;
  if (card_->IsEnemy || card_->CfgSkillType == static_cast<int>(SkillType::SUPER_SKILL) || !OutLineEffectImg)
    return false;
  const bool gold = Carries(StateType::Doubled);
  SetOutline(gold);
  return gold;
}

void PvpBaseCardView::FxLE106() {
  if (cfgSkill_ && cfgSkill_->skill_type != static_cast<int>(SkillType::ATTACK) &&
      cfgSkill_->skill_type != static_cast<int>(SkillType::SPECIAL))
    ShowPrice(card_->CanUseDirectly());
}

bool PvpBaseCardView::Fx150018() {
  // Unlike Mark, this does not take the effect away when the state is gone; that is left to
  // FxRm150018 and OnRecycle.
  if (card_->IsEnemy || card_->CfgSkillType == static_cast<int>(SkillType::SUPER_SKILL) || FxCardEcho ||
      !Carries(StateType::Echo))
    return false;
  Attach(FxCardEcho, PvpCardModel::UIBattleFxCardResoundEffectPrefab);
  return true;
}

/// Comes and goes with its state. True when it has just come.
bool PvpBaseCardView::Mark(RecycleRef& field, std::string_view state, const char* effect) {
  if (card_->IsEnemy || card_->CfgSkillType == static_cast<int>(SkillType::SUPER_SKILL)) return false;
  if (!Carries(state)) {
    Drop(field);
    return false;
  }
  if (field) return false;
  Attach(field, effect);
  return true;
}

bool PvpBaseCardView::FxLE107() {
  return Mark(FxCardCopy, StateType::Vision, PvpCardModel::UIBattleFxCardVisionEffectPrefab);
}

bool PvpBaseCardView::FxLE111() {
  return Mark(FxCardWatch, StateType::Recalled, PvpCardModel::UIBattleFxCardRecalledEffectPrefab);
}

bool PvpBaseCardView::FxLE116() {
  return Mark(FxCardKey, StateType::Treasury, PvpCardModel::UIBattleFxCardTreasuryEffectPrefab);
}

bool PvpBaseCardView::FxLE113() {
  if (card_->IsEnemy || FxCardFrozen || !IsAttack() || !OwnerCarries(StateType::Frozen)) return false;
  Attach(FxCardFrozen, PvpCardModel::UIBattleFxCardFrozenEffectPrefab);
  return true;
}

bool PvpBaseCardView::FxLE114() {
  if (OwnerCarries(StateType::OwnTargets) || card_->IsEnemy || !OutLineEffectImg) return false;
  const bool gold = Carries(StateType::Golden);
  SetOutline(gold);
  return gold;
}

void PvpBaseCardView::FxAddCardAriseEffect() {
  if (!FxCardAriseEffect) Attach(FxCardAriseEffect, PvpCardModel::UIBattleFxCardAriseEffectPrefab);
}

// The field must be empty, as the callers check, or the former effect would stay below PanelFx
// with nobody to recycle it. When the prefab does not load, the field stays empty, so a later call
// tries again.
void PvpBaseCardView::Attach(RecycleRef& field, const char* key) {
  auto* effect = AssetBundleManager::Instance().LoadPrefab<RecycleAsset>(LoadConfigMgr::GetResourceCode(key));
  if (!effect) return;
  effect->Object().SetParent(PanelFx.Get());
  effect->Object().ResetLocal();
  field = effect;
}

void PvpBaseCardView::Drop(RecycleRef& field) {
  const RecycleRef effect = std::exchange(field, nullptr);
  if (effect) effect->DoRecycle();
}

/// The glow lies over the neighbour, and whoever presses it means the card that glows.
void PvpBaseCardView::ShowLightEffect(bool show) {
  constexpr float kGlow = 13;  // on each side, as far as it is strong
  if (!OutLineEffect) return;
  OutLineEffect->SetActive(show);
  RootImg->Object().SetSizeDelta(engine::Vec2(show ? 2 * kGlow : 0));
}

void PvpBaseCardView::ShowLightEffect(float seconds, Once callback) {
  ShowLightEffect(true);
  // OnRecycle cancels this by its name, so a late timer does not switch off the glow of the next
  // card.
  Invoke("ShowLightEffect", seconds, 0, [this, callback] {
    ShowLightEffect(false);
    callback();
  });
}

// ---------------------------------------------------------------- going

std::string PvpBaseCardView::GetCardDispearPrefabPath() const {
  if (card_->Owner == 0) {
    const PVP::TeamPtr team = Battle().GetTeam(card_->IsEnemy ? TeamType::Other : TeamType::My);
    int64_t skill = 0;
    return team && engine::ParseText(card_->SkillId, skill)
               ? team->GetItemFlashCardDispearPath(static_cast<int>(skill))
               : FlashCardModel::CardDispearPath(0);
  }
  int type = 0;
  if (const PVP::RolePtr hero = Battle().GetRole(card_->OwnerCellId)) {
    if (card_->CfgSkillType != static_cast<int>(SkillType::EQUIP))
      type = FlashCardModel::GetTypeByItemID(hero->FlashCard);
    else if (const auto equipment = hero->HaveEquip())
      type = equipment->flashCardType();
  }
  return FlashCardModel::CardDispearPath(type);
}

void PvpBaseCardView::CardDispearAnim(engine::Object* parent, float scale) {
  CardDispearAnim(GetCardDispearPrefabPath(), parent, scale);
}

void PvpBaseCardView::CardDispearAnim(const std::string& path, engine::Object* parent, float) {
  if (!parent) return;
  // Right over the card, whatever the two areas' places are; and upright, though a rival's card is turned
  // over.
  const engine::Vec3 middle = RootTransform->LocalToWorld({RootTransform->LocalRect().Center(), 0});
  // The offset is the way from the root's local position to the card's middle as the parent sees
  // it: a middle at (300, 50) and a root at (280, -10) give (20, 60).
  const engine::Vec3 offset = parent->WorldToLocal(middle) - RootTransform->LocalPosition();
  const engine::Vec3 turn = card_->IsEnemy ? -RootTransform->LocalEuler() : engine::Vec3(0);
  const engine::Object* effect =
      UIAnims::Instance().CardDispearEffect(path, parent, RootTransform.Get(), offset, turn);
  // It folds with the back outside that its side's cards have.
  auto* sheet = UITools::SeekComponet<engine::Image>(effect, "Sheet");
  const std::string back = Battle().GetCardBackAssetPath(!card_->IsEnemy);
  if (sheet && !back.empty()) sheet->sprite = UITools::LoadObject<engine::Sprite>(back);
}

void PvpBaseCardView::DoKeepTransformEvent() {
  mEulerAngles_ = RootTransform->Euler();
  mLocalPosition_ = RootTransform->LocalPosition();
  mPosition_ = RootTransform->Position();
}

void PvpBaseCardView::SaveAngleAndPosition(engine::Vec3 angle, engine::Vec3 pos) {
  mEulerAngles_ = angle;
  mLocalPosition_ = pos;
  // The card need not lie there yet, so the world position is worked out through the parent;
  // without one the former value stays.
  if (const engine::Object* hand = RootTransform->Parent()) mPosition_ = hand->LocalToWorld(pos);
}

// The order counts. The card is taken out of the hand's cards before the fan is laid out anew. The
// Answer lock is taken before the Target lock goes, so the player's hand is not free in between.
// Recycling comes last, since it resets the view that the earlier steps still use.
void PvpBaseCardView::PlayCard(TeamType side, const PVP::RolePtr& touchRole) {
  Hand().PlayCard(card_, touchRole);
  Cards().TryRemoveCard(card_);
  Battle().UseClientPower(card_->Power);
  PlaySortCardAnim(side, nullptr);
  if (side == TeamType::My) Hand().Lock(HandLock::Answer);
  Hand().UnLock(HandLock::Target);
  DestoryCardView(false, 0);
}

void PvpBaseCardView::DestoryCardView(bool destoryNow, float delayTime) {
  // A history preview, or a view that is to go at once, is not filed. PlayCard passes (false, 0),
  // which saves the card and recycles in the same call; (true, 0.5) skips the history, hides the
  // view and recycles it half a second later.
  if (!IsHistoryCard && !destoryNow) {
    TakeBackTransform();
    Singleton<PvpHistoryCardController>::Ref().SaveHistoryCardInfo(card_);
  }
  if (delayTime > 0) {
    RootCanvasGroup->alpha = 0;  // what folds lies in its place
    EnableTaycastTarget(false);
    Invoke("InvokeDoRecycle", delayTime, 0, [this] { InvokeDoRecycle(); });
  } else {
    DoRecycle();
  }
}

/// It may have been lifted out.
void PvpBaseCardView::TakeBackTransform() {
  // Does nothing when the picture is already in its place, so HideCardView, DestoryCardView and
  // OnRecycle may each call it.
  if (!CardTransform || CardTransform->Parent() == RootTransform.Get()) return;
  CardTransform->SetParent(RootTransform.Get());
  CardTransform->SetAsFirstSibling();  // below the notes
}

void PvpBaseCardView::HideCardView() {
  // Either PlayCard or ResetPlayCard releases this lock.
  Hand().Lock(HandLock::Target);
  // A lifted picture hangs elsewhere and would stay visible if only the view's own object were
  // switched off.
  TakeBackTransform();
  Object().SetActive(false);
  Reset(nullptr);
}

void PvpBaseCardView::ResetPlayCard() {
  // Unlocked before the early return, since both ways out end the wait for a target.
  Hand().UnLock(HandLock::Target);
  if (card_->RemoveFlag == PVP::CardRemoveFlag::ServerRm)  // while it waited: nowhere to go back to
    return DestoryCardView(true, 0);
  Reset(nullptr);
  if (FxCardAriseEffect) FxCardAriseEffect->Object().SetActive(false);
  Object().SetActive(true);
}

void PvpBaseCardView::SetLastEnterCard() {
  auto& cards = Cards();
  // A quick hand presses this one before the one that it has left is told.
  const CardPtr left = cards.SelectCard;
  // With card A zoomed, a press on B resets A's view and makes B the selected card; a second press
  // on B finds `left` equal to card_ and resets nothing.
  if (left && left != card_ && left->IsZoom && left->CardView) left->CardView->Reset(nullptr);
  cards.LastEnterCard = cards.SelectCard = card_;
}

void PvpBaseCardView::EnableTaycastTarget(bool enable) {
  if (RootImg) RootImg->takes_touches = enable;
}

void PvpBaseCardView::OnReset() {
  RecycleAsset::OnReset();
  ShowLightEffect(false);
  SetTalentActive(false);
}

void PvpBaseCardView::OnRecycle() {
  RecycleAsset::OnRecycle();
  // The timers have to go: one that fired later would act on whatever card the view serves by
  // then.
  CancelInvoke("ShowLightEffect");
  CancelInvoke("InvokeDoRecycle");
  CancelInvoke("AnimResetChangeCard");
  TakeBackTransform();
  for (RecycleRef* effect :
       {&FxCardEcho, &FxCardCopy, &FxCardWatch, &FxCardFrozen, &FxCardKey, &FxCardAriseEffect})
    Drop(*effect);
  ShowLightEffect(false);
  ResetUIPowerColor();
  IsPlaySortCardAnim = IsFly = false;
  if (card_) {
    card_->CanAcion = false;
    // Another view may show the same card by now, as when HistoryCardView puts its large view
    // there; that link has to stay.
    if (card_->CardView == this) card_->CardView = nullptr;
  }
  IsHistoryCard = IsAnimDrag = isTipsInfo_ = false;
  EnableTaycastTarget(true);
  RootCanvasGroup->alpha = 1;
  // Back to blue, as the gold of the last card would otherwise stay on the outline until a refresh
  // of the next one repaints it.
  SetOutline(false);
  SetAnimPlayCardPos();
}

}  // namespace Game
