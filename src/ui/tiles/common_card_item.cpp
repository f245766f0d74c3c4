/*
 * Draws the collection's card tile with its name, finery, progress towards the next level, marks
 * and talent count. Each Init leads through the base's Show to FullUI once a card is found;
 * progress is a second step, taken by ShowProgress or the Init that adds copies. Model events then
 * redraw the parts they concern. Tiles and their effects are pooled, so OnReset and OnRecycle
 * share the work of undoing a use, and tweens owned by the tile must end before it serves another
 * card.
 */
#include "ui/tiles/common_card_item.h"

#include <algorithm>
#include <cmath>

#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "foundation/text_format.h"
#include "model/cards/card_model.h"
#include "model/cards/flash_card_model.h"
#include "model/cards/talent_model.h"
#include "model/player/red_point_model.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/tiles/card_finery.h"

namespace Game {

DESCRIBED(UICommonCardFlowEffect)
DESCRIBED(CommonCardItem)

namespace {

constexpr float kCardRarePosY = -29.6f;  // of the rarity mark in its place, while progress shows
constexpr engine::Vec2 kRarityPlace{0, -120}, kRarityBesideBar{-64, -101};
constexpr engine::Vec2 kDefaultRect{170, 135};
constexpr engine::Vec2 kNumberPlace{0, -148}, kNumberOnSheet{0, -117};

// Null if the key has no path or the prefab doesn't load, so callers check. What it returns has to
// be given back with DoRecycle.
RecycleAsset* TakeEffect(std::string_view key, engine::Object& parent) {
  const std::string path = LoadConfigMgr::GetResourceCode(key);
  auto* effect = path.empty() ? nullptr : AssetBundleManager::Instance().LoadPrefab<RecycleAsset>(path);
  if (effect) UITools::AddChildToParent(&parent, &effect->Object());
  return effect;
}

// Clearing the reference makes a second call harmless and lets the next use take a new effect.
void GiveBack(engine::Ref<RecycleAsset>& effect) {
  if (effect) effect->DoRecycle();
  effect = nullptr;
}

/// The card itself, or what a hero has got: a skin, a line, his picture.
int IsNew(const BaseCard& card) {
  const RedPointModel& marks = Singleton<RedPointModel>::Ref();
  const int mark = marks.GetRedPosDataTypeFromID(RedPosType::Collection, card.id);
  // A mark of -1 is not enough by itself: the card model must also list the card as new. A mark of
  // 0 never gives the label.
  if (mark > 0 || (mark == -1 && Singleton<CardModel>::Ref().GetAddNewCard(card.id)))
    return CommonCardItem::NewLabel;
  if (card.ty != CardItemType::HeroCard) return CommonCardItem::NoMark;
  // Reached only by heroes whose card has no label; one positive answer from any of the three
  // sources is enough for the red point.
  for (const RedPosType type : {RedPosType::Skin, RedPosType::Voice, RedPosType::Picture})
    if (marks.GetRedPossNumFromID(type, card.id) > 0 || marks.GetRedPosDataTypeFromID(type, card.id) > 0 ||
        marks.GetRedPointNumFromLocal(type, card.id) > 0)
      return CommonCardItem::RedPoint;
  return CommonCardItem::NoMark;
}

}  // namespace

// ---------------------------------------------------------------- gleam

void UICommonCardFlowEffect::Awake() {
  image = Get<engine::Image>();
  mat = engine::MakeMaterial("shine");
}

void UICommonCardFlowEffect::Play() {
  val = lastTime = 0;
  isEnalbe = true;
  if (image) image->material = mat;
}

void UICommonCardFlowEffect::Stop() {
  val = 0;
  isEnalbe = false;
}

void UICommonCardFlowEffect::Update() {
  if (!isEnalbe) return;
  lastTime += engine::World::Get().Time.delta;
  // Both conditions must hold before the sweep restarts. If val is past 2 but the time isn't up,
  // val goes on growing and the gleam waits.
  if (val > 2 && lastTime > feqTime) val = lastTime = 0;
  val += speed;
  mat->params[0].x = val;
}

// ---------------------------------------------------------------- from pool to pool

void CommonCardItem::Awake() {
  CommonCardBase::Awake();
  // Kept because SetSpecLocalScale multiplies these places; starting from the current ones would
  // shrink them further at each call.
  icon_place_ = ImgIcon->Object().AnchoredPosition();
  name_place_ = TextName->Object().AnchoredPosition();
  plain_level_name_ = TextLvName->color;
}

void CommonCardItem::OnReset() {
  CommonCardBase::OnReset();
  engine::KillTweens(*this);
  for (const auto& part : {TranMaskSmall, TranProcress, TranNum, PanelCardNum, TalentProgressObj})
    part->SetActive(false);
  SetSelectState(false);
  SetGray(false);
  TranNum->SetAnchoredPosition(kNumberPlace);
  Background->Object().SetActive(false);
  ImgBg->Object().SetActive(true);
  // Taken again by SetReadyEffect when a bar next needs it.
  GiveBack(AnimProcressFull);
  isUnActive_ = false;
  grayIfUnActive_ = true;
  ignoreRedPoint_ = true;
  PlaceRarity(false);
  TextLvName->SetText(LanguageMgr::LanguageUI("ui_lobby_card_6"));
  Object().SetSize(kDefaultRect);
  TextName->SetText("");
  TxtTalentProgress->SetText("");
  TxtTypeName->SetText("");
  TxtItemName->SetText("");
  redType_ = NoMark;
  HideNewSign();
  // Undoes SetBackground's shrinking, as kNumberPlace above undoes its shift of the number.
  SetSpecLocalScale(1, 1);
}

void CommonCardItem::OnRecycle() {
  CommonCardBase::OnRecycle();
  // Ends a running count, whose OnKill gives its effect back; otherwise it would go on writing to
  // a tile in the pool.
  engine::KillTweens(*this);  // the copies that are still coming in
  engine::DropTweens(Object());
  // A pulse may have been cut off at up to 1.3 times the normal size.
  TextProcressA->Object().SetLocalScale(TextProcressA->unit);
  SetGray(false);
  GiveBack(NewEffectObj);
}

void CommonCardItem::OnDestroy() {
  engine::KillTweens(*this);
}

// ---------------------------------------------------------------- the card

void CommonCardItem::Init(int id, int lv, int skinID, int flashCard, int talentID) {
  // Must come before ShowById, since FullUI runs inside it and reads these values.
  Override(lv, skinID, flashCard, talentID);
  ShowById(id);
}

void CommonCardItem::Init(const std::string& uid, int lv, int flashCard, int talentID) {
  heroUID_ = uid;
  Override(lv, kOwn, flashCard, talentID);
  Show(Singleton<CardModel>::Ref().Get(uid));
}

void CommonCardItem::Init(int id, int initNum, int addedNum, bool animated, bool withLvlupArrow,
                          float delayTime, float animTime, Callback onAnimCompleted) {
  // For an unknown card the method ends here, so onAnimCompleted is not called either.
  if (!ShowById(id)) return;
  TranProcress->SetActive(true);
  SetCardRarityPosition();
  // With 3 copies and 4 added, the animated bar starts at 3, while the still one shows 7 at once.
  FullUIProgress(animated ? initNum : initNum + addedNum, false);
  if (animated)
    DoProcressWithAnimation(initNum, addedNum, withLvlupArrow, delayTime, animTime,
                            std::move(onAnimCompleted));
}

const HeroCard* CommonCardItem::Hero() const {
  // Null both for other kinds of card and for no card, so a non-null result also proves that
  // baseCard_ is set.
  return dynamic_cast<const HeroCard*>(baseCard_.get());
}

void CommonCardItem::FullUI() {
  const HeroCard* hero = Hero();
  const bool item = baseCard_->ty == CardItemType::ItemCard;
  ImgBg->Object().SetActive(!item);
  HideLv(!hero);
  if (hero) {
    TextName->SetText(hero->cfg->hero_name());
    FullLevel();
  } else if (item) {
    TextName->SetText(static_cast<const ItemCard&>(*baseCard_).cfg->itemName());
  } else {
    const auto& equip = static_cast<const EquipCard&>(*baseCard_);
    TextName->SetText(equip.cfgSkill ? equip.cfgSkill->name() : "");
  }
  FullCardRare(baseCard_->rare);
  // Has to follow FullCardRare, which decides whether the mark is on and sets the outline colour
  // copied here.
  TextLvName->color = ImgCardRare->Object().ActiveSelf() ? TextLv->outline_color : plain_level_name_;
  FullFrame();
  FullPicture();
  Get<CardFinery>()->Show(baseCard_->rare, PicturePath());
  TextStar->SetText(std::to_string(baseCard_->star()));
  ShowStar();
  // An override wins even when it is 0, which shows a hero without a talent. For other cards the
  // value doesn't matter, as the base hides the badge.
  SetTalent(talentID_ != kOwn ? talentID_ : hero ? hero->inUseTalentID : 0);
  TextNew->SetText(LanguageMgr::LanguageUI("UI_NewMainUI_NewRedPoint"));
}

CardItemType CommonCardItem::GetTy() const {
  return baseCard_ ? baseCard_->ty : CardItemType::HeroCard;
}

ItemType CommonCardItem::GetItemType() const {
  if (!baseCard_) return ItemType::None;
  // Indexed by the value of CardItemType, so the order must match that enum, and a new kind of
  // card needs an entry here.
  constexpr ItemType kTypes[] = {ItemType::Hero, ItemType::Equip, ItemType::Battle};
  return kTypes[static_cast<int>(baseCard_->ty)];
}

// ---------------------------------------------------------------- copies for the next level

void CommonCardItem::ShowProgress(bool animated) {
  TranProcress->SetActive(true);
  SetCardRarityPosition();
  SetGray(isUnActive_ && grayIfUnActive_);
  // -1 asks for the number of copies the player holds.
  if (!isUnActive_) return FullUIProgress(-1, animated);
  TextNotLvUp->Object().SetActive(true);
  TranShowProcress->SetActive(false);
  HideStar();
  TextNotLvUp->SetText(LanguageMgr::LanguageUI("ui_lobby_card_2"));
}

void CommonCardItem::FullUIProgress(int customNum, bool animated) {
  const HeroCard* hero = Hero();
  // Null for anything but a hero, and for a hero without a next level; both get words instead of a
  // bar.
  const Cfg_HeroLvUp_JsonData* next = hero ? hero->cfgLvUp : nullptr;
  TranShowProcress->SetActive(next);
  TextNotLvUp->Object().SetActive(!next);
  if (!next) {
    // A server with newer tables may name a card that nobody here knows.
    const bool owned = baseCard_ && (baseCard_->active || Singleton<ItemModel>::Ref().GetItem(*baseCard_));
    TextNotLvUp->SetText(LanguageMgr::LanguageUI(owned ? "ui_lobby_card_4" : "ui_lobby_card_2"));
    return;
  }
  const ItemModel::Item* held = Singleton<ItemModel>::Ref().GetItem(next->consumeId1);
  // A customNum of 0 counts as given; only negative ones fall back to the held item, and to 0 if
  // none is held. The -1 lets DoProcress work out the fill.
  DoProcress(std::max(customNum >= 0 ? customNum : held ? held->num : 0, 0), next->consumeNum1, -1, animated);
  // Comes after DoProcress because it decides the arrow anew.
  if (animated) AddUpgradeBarAnim();
}

void CommonCardItem::DoProcress(int num, int needNum, float fillAmount, bool withLvlUpArrow) {
  // -1 marks the top level. Any num from 0 up then also counts as full, so 0 copies show "0/Max"
  // with a transparent full bar and no arrow.
  const bool top = needNum == -1;
  const bool full = num >= needNum;
  CurNum = num;
  TextProcressA->SetText(std::to_string(num));
  TextProcress->SetText(top ? "/Max" : Format("/{0}", needNum));
  ImgProcressFull->color = ImgProcressFull->color.WithAlpha(top ? 0 : 1);
  ImgProcressFull->Object().SetActive(full);
  ImgProcress->Object().SetActive(!full);
  HideProgressLevelUpIcon(!(withLvlUpArrow && !top && full));
  // 3 of 10 fills 0.3 unless the caller gives a fill. With num from 0 up, a need of 0 is already
  // full, so nothing is divided by it.
  if (!full)
    ImgProcress->fill = fillAmount >= 0
                            ? fillAmount
                            : static_cast<float>(std::clamp(num, 0, needNum)) / static_cast<float>(needNum);
}

void CommonCardItem::AddUpgradeBarAnim() {
  // Needs a hero with a next level, which FullUIProgress has checked before calling.
  const Cfg_HeroLvUp_JsonData& next = *Hero()->cfgLvUp;
  if (next.consumeNum1 == -1) return SetReadyEffect(false);
  const auto holds = [](int item, int num) {
    const ItemModel::Item* held = Singleton<ItemModel>::Ref().GetItem(item);
    return held && held->num >= num;
  };
  // Stricter than DoProcress, which looks at copies alone: the second item and the total card
  // level must suffice too.
  const bool ready = holds(next.consumeId1, next.consumeNum1) && holds(next.consumeId2, next.consumeNum2) &&
                     Singleton<CardModel>::Ref().CheckNeedCardTotalLevel(next.needCardTotalLevel);
  HideProgressLevelUpIcon(!ready);
  SetReadyEffect(ready);
}

void CommonCardItem::SetReadyEffect(bool ready) {
  // Taken only when first needed, then switched on and off until OnReset gives it back.
  if (!AnimProcressFull && ready)
    AnimProcressFull = TakeEffect("UI_Lobby_Card_ProgressBarFlowEffect_NoMask", ImgProcressFull->Object());
  if (AnimProcressFull) AnimProcressFull->Object().SetActive(ready);
}

int CommonCardItem::GetCardLvlUpConsumeNum() const {
  if (const HeroCard* hero = Hero()) return hero->cfgLvUp ? hero->cfgLvUp->consumeNum1 : -1;
  const auto* equip = dynamic_cast<const EquipCard*>(baseCard_.get());
  return equip && equip->cfgLvUp ? equip->cfgLvUp->consumeNum1 : -1;
}

void CommonCardItem::DoProcressWithAnimation(int num, int incrementVal, bool withLvlupArrow, float delayTime,
                                             float animTime, Callback onAnimCompleted) {
  DoProcressWithAnimation(num, GetCardLvlUpConsumeNum(), incrementVal, withLvlupArrow, delayTime, animTime,
                          std::move(onAnimCompleted));
}

void CommonCardItem::DoProcressWithAnimation(int num, int needNum, int incrementVal, bool withLvlupArrow,
                                             float delayTime, float animTime, Callback onAnimCompleted) {
  engine::LogUsual("DoProcressWithAnimation num:{},needNum:{},incrementVal:{}", num, needNum, incrementVal);
  // Brings every need below 1 to the -1 that DoProcress reads as the top level; `share` then
  // returns a full bar.
  const int need = needNum < 1 ? -1 : needNum;
  const engine::Ref<RecycleAsset> effect = TakeEffect("CardIncrease_vfx", *ProgressAddedEffectTrans);
  const engine::Ref<engine::Image> bar = effect ? effect->Object().GetBelow<engine::Image>(true) : nullptr;
  const engine::Ref<UICommonCardFlowEffect> flow =
      effect ? effect->Object().GetBelow<UICommonCardFlowEffect>(true) : nullptr;
  // Hidden until OnStart, so the effect's bar doesn't show during the delay.
  if (bar) bar->Object().SetActive(false);

  const auto share = [need](float value) {
    return need > 0 ? std::min(value / static_cast<float>(need), 1.f) : 1;
  };
  // The counters are shared because the callbacks outlive this call and must all see the same
  // values.
  const auto value = std::make_shared<float>(static_cast<float>(num));
  const auto shown = std::make_shared<int>(num);
  // Stops a count still running on this tile before the new one starts, so two don't write to the
  // same text.
  engine::KillTweens(*this);
  engine::ValueTo(
      *this, [value] { return *value; }, [value](float now) { *value = now; },
      static_cast<float>(num + incrementVal), animTime)
      .SetEase(engine::Ease::Linear)
      .SetDelay(delayTime)
      .OnStart(this,
               [=] {
                 if (!bar) return;
                 bar->fill = share(*value);
                 bar->Object().SetActive(true);
                 if (flow) flow->Play();
               })
      .OnStep(this,
              [=, this] {
                // Rounds up, so a copy is counted as soon as it begins to come in: 4.3 shows 5.
                // The small subtraction keeps float noise such as 4.00001 at 4.
                const int now = static_cast<int>(std::ceil(*value - 1e-4f));
                // The text moves in whole copies but the bar smoothly: at 4.3 of 10 it reads 5/10
                // with a fill of 0.43.
                DoProcress(now, need, share(*value), withLvlupArrow);
                if (bar) bar->fill = share(*value);
                // Steps come more often than the number changes; without this check each would
                // start another pulse.
                if (now == *shown) return;
                *shown = now;
                engine::Sequence pulse;
                pulse.Append(engine::ScaleTo(TextProcressA->Object(), 1.3f * TextProcressA->unit, 0.065f))
                    .Append(engine::ScaleTo(TextProcressA->Object(), TextProcressA->unit, 0.065f));
              })
      .OnComplete(this,
                  [done = std::move(onAnimCompleted)] {
                    if (done) done();
                  })
      .OnKill({}, [=] {
        // Touches only what it captured and nothing of the tile, so the effect can go back even
        // when the tile is being destroyed.
        if (flow) flow->Stop();
        if (effect) effect->DoRecycle();
      });
}

// ---------------------------------------------------------------- marks

void CommonCardItem::SetNew(int type) {
  redType_ = type;
  ImgNew->Object().SetActive(type == NewLabel);
  // The check on NewEffectObj keeps repeated calls from stacking effects on the label.
  if (type == NewLabel && !NewEffectObj) {
    NewEffectObj = TakeEffect("UI_Lobby_Basic_LableFX", ImgNew->Object());
    if (NewEffectObj) NewEffectObj->Object().SetAsFirstSibling();  // behind the word
  }
  if (type == NoMark) GiveBack(NewEffectObj);
  RedPointController::CreateRedPoint(RedPointTrans.Get(), RedPointType::Img, type == RedPoint);
  // The star gives way to either mark and stays off for a tile shown as inactive.
  TranStar->SetActive(type == NoMark && !isUnActive_);
}

void CommonCardItem::HideNewSign() {
  ImgNew->Object().SetActive(false);
  // Only hides: redType_ and NewEffectObj stay as they are, so OnReset sets the first itself and
  // OnRecycle gives back the second.
  RedPointController::CreateRedPoint(RedPointTrans.Get(), RedPointType::Img, 0);
}

void CommonCardItem::RefreshRedPoint() {
  SetNew(NoMark);
  // SetNew(NoMark) may just have switched the star on. It returns only if the last SetNew below
  // finds no mark.
  HideStar();
  if (!baseCard_) return;
  int open = FlashCardModel::GetUnlockableFlashCardNum(baseCard_->id);
  if (Hero() && baseCard_->active)
    open += Singleton<TalentModel>::Ref().GetHeroUnlockableTalentNum(baseCard_->id);
  // Things to unlock outrank the new label: 1 front and 2 talents show a green 3, and IsNew isn't
  // asked.
  if (open > 0)
    RedPointController::CreateRedPoint(RedPointTrans.Get(), RedPointType::GreenImgAndNum, open);
  else
    SetNew(IsNew(*baseCard_));
}

void CommonCardItem::SetTalent(int talentID) {
  CommonCardBase::SetTalent(talentID);
  if (!Hero()) return;
  // Counts what is learned, not what is worn, so it is refreshed even if the talent stays the
  // same.
  const TalentModel& talents = Singleton<TalentModel>::Ref();
  TxtTalentProgress->SetText(Format("{0}/{1}", talents.GetHeroLearnedTalentNum(baseCard_->id),
                                    TalentModel::GetHeroMaxTalentNum(baseCard_->id)));
}

void CommonCardItem::ShowTalentProgress(bool show) {
  TalentProgressObj->SetActive(show);
}

void CommonCardItem::OnItemActivated(CollectingType kind, int talentID, int heroID) {
  const HeroCard* hero = Hero();
  if (!hero || kind != CollectingType::Talent || heroID != hero->id) return;
  SetTalent(shownTalent_);  // learning puts nothing on
  if (!ignoreRedPoint_) RefreshRedPoint();
}

void CommonCardItem::OnTalentForgotten(int talentID) {
  // A tile that doesn't follow the player's choice keeps its badge, count and marks as they were.
  if (!autoRefreshTalent_) return;
  SetTalent(talentID);
  if (!ignoreRedPoint_) RefreshRedPoint();
}

void CommonCardItem::OnOverflowConverted(int itemID) {
  const HeroCard* hero = Hero();
  const auto* equip = dynamic_cast<const EquipCard*>(baseCard_.get());
  // 0 stands for a card without a next level; the check below keeps it from matching an itemID of
  // 0.
  const int copies = hero && hero->cfgLvUp     ? hero->cfgLvUp->consumeId1
                     : equip && equip->cfgLvUp ? equip->cfgLvUp->consumeId1
                                               : 0;
  // Shows "0/Max". The arrow stays hidden despite the true, because -1 means the top level.
  if (copies > 0 && copies == itemID) DoProcress(0, -1, -1, true);
}

void CommonCardItem::OnTalentStonesChanged() {
  if (Hero() && !ignoreRedPoint_) RefreshRedPoint();
}

// ---------------------------------------------------------------- numbers, words and looks

void CommonCardItem::SetShowAwardNum(bool isShowNum, int num) {
  TranNum->SetActive(isShowNum);
  if (isShowNum) TextNum->SetText(Format("x{0}", num));
}

void CommonCardItem::SetShowCardNum(int num) {
  PanelCardNum->SetActive(true);
  TextCardNum->SetText(Format("+{0}", num));
}

void CommonCardItem::ShowHearAndEquipData(int itemId, int num) {
  ItemID = itemId;
  SetShowCardNum(num);
}

void CommonCardItem::SetTypeName(ItemType itemType) {
  const bool front = itemType == ItemType::FlashCard;
  TxtTypeName->SetText(front ? LanguageMgr::LanguageUI("UI_Common_Award_Tip06") : "");
  // Shares TranNum with SetShowAwardNum, so the later call wins: for any other type this hides a
  // number set before.
  TranNum->SetActive(front);
}

void CommonCardItem::SetGray(bool gray) {
  // Taking the grey off does not bring back the label or the star hidden below; the caller has to
  // show them again.
  if (gray == isGray_) return;
  isGray_ = gray;
  ImgMask->Object().SetActive(gray);
  if (!gray) return;
  ImgNew->Object().SetActive(false);
  HideStar();
}

void CommonCardItem::SetMaskSmall() {
  // The small mask is a separate part: SetGray(false) alone leaves it on, and OnReset hides both.
  SetGray(true);
  TranMaskSmall->SetActive(true);
}

void CommonCardItem::SetBackground() {
  Background->sprite = engine::FindSprite("UI_Lobby_Basic_IconBG");
  Background->Object().SetActive(true);
  TranNum->SetAnchoredPosition(kNumberOnSheet);
  SetSpecLocalScale(0.9f, 0.85f);
}

// `scale` is for the backing, frame, finery, name and star; `frameScale` goes to the picture and
// its place. SetBackground uses 0.9 and 0.85, so the picture shrinks a little more than its frame.
void CommonCardItem::SetSpecLocalScale(float scale, float frameScale) {
  ImgBg->Object().SetLocalScale(scale);
  ImgFrameBg->Object().SetLocalScale(scale);
  Get<CardFinery>()->Resize(scale);
  ImgIcon->Object().SetLocalScale(frameScale);
  ImgIcon->Object().SetAnchoredPosition(icon_place_ * frameScale);
  TextName->Object().SetAnchoredPosition(name_place_ * scale);
  TextName->Object().SetLocalScale(scale * TextName->unit);
  // Only a scale of exactly 1 gets the first place; 0.9 and every other value share the second.
  TranStar->SetAnchoredPosition(scale == 1 ? engine::Vec2(62.5f, 71) : engine::Vec2(56, 65));
  TranStar->SetLocalScale(scale);
}

void CommonCardItem::PlaceRarity(bool with_progress) {
  engine::Object& mark = ImgCardRare->Object();
  // Two objects move: the mark within its parent, keeping its x, and the parent on the tile. Both
  // need setting, or the mark ends up between the two layouts.
  mark.SetAnchoredPosition({mark.AnchoredPosition().x, with_progress ? kCardRarePosY : 0});
  mark.Parent()->SetAnchoredPosition(with_progress ? kRarityBesideBar : kRarityPlace);
}

void CommonCardItem::AddPreLoad() {
  GameSceneManager::Instance().AddPreLoadFunc([] {
    constexpr size_t kCount = 20;
    const auto& cards = Singleton<CardModel>::Ref().Get();
    std::vector<CommonCardItem*> tiles;
    // Makes one tile per card, at most 20: with 8 cards there are 8.
    for (size_t i = 0; i < std::min(kCount, cards.size()); ++i) {
      auto* tile = UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem);
      if (!tile) break;
      tile->Init(cards[i]->id);
      tiles.push_back(tile);
    }
    // Given back only after all are made; recycling inside the first loop could hand the same tile
    // out again and leave the pool with fewer.
    for (CommonCardItem* tile : tiles) tile->DoRecycle();
  });
}

}  // namespace Game
