/*
 * Shows a hero's talents, to be learned, forgotten or put to use, in one of several modes. OnEnter
 * stores the mode and its arguments, GenerateDataSet picks the matching list from TalentModel, and
 * the click handlers ask for confirmation before they run a callback. The screen changes its
 * statuses when the events at the end arrive, not on the click. After each talent learned or
 * forgotten ShowPrice runs again, because the cost depends on the hero's progress and not on the
 * selected talent.
 */
#include "cards/choose/ui_talent_overview_layer.h"

#include <algorithm>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/player/item_model.h"
#include "ui/dialogs/common_dialogs.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UITalentOverviewLayer)

namespace {

void ShowSample(TalentModel::TelentUIType mode) {
  LayerManager::ShowLayer(
      LayerType::UI_Common_Hero_Talent_Layer, LayerKind::PopUpTapOutside,
      Bundle()
          .Put(UICollectionOverviewLayer::BaseCardKey, Singleton<CardModel>::Ref().GetBaseCard(1002))
          .Put(UITalentOverviewLayer::TelentUIModeKey, static_cast<int>(mode)));
}
const ShotOf kLobby("UI_Common_Hero_Talent_Prefab", [] { ShowSample(TalentModel::TelentUIType::Lobby); });
const ShotOf kLocked("talents.locked", [] {
  ShowSample(TalentModel::TelentUIType::Lobby);
  auto* talents = LayerManager::GetLayer<UITalentOverviewLayer>(LayerType::UI_Common_Hero_Talent_Layer);
  const auto seats = talents->Object().GetAllBelow<UICardDetailCollectingItem>();
  // Chooses the third seat by sending the message instead of a click. The layer has to be shown
  // first, since its seats are the message's argument.
  MessageCenter::DispatchMessage(kSeatChosen, CollectingType::Talent, seats[2]);
});
const ShotOf kLineup("talents.lineup", [] { ShowSample(TalentModel::TelentUIType::Lineup); });

std::string Words(const char* number) {
  return LanguageMgr::LanguageUI(std::string("UI_Lobby_Hero_Talent_Prefab_") + number);
}

const TalentModel& Talents() {
  return Singleton<TalentModel>::Ref();
}

}  // namespace

void UITalentOverviewLayer::OnEnter(const IntentPtr& intent) {
  const Bundle& extras = intent->Extras();
  // These fields steer GenerateDataSet, SetCollectionButtonState and ShowForget, so they are
  // filled before the base class gets the intent and may call them.
  onLockItemCallback_ = extras.Get(LockItemCallbackKey);
  trialMode_ = extras.Get(TrialModeKey);
  telentID_ = extras.Get(TelentIDKey);
  heroLevel_ = extras.Get(HeroLevelKey);
  heroSkin_ = extras.Get(HeroSkinKey);
  telentUIMode_ = static_cast<TalentModel::TelentUIType>(extras.Get(TelentUIModeKey));
  UICollectionOverviewLayer::OnEnter(intent);

  const bool isLobby = telentUIMode_ == TalentModel::TelentUIType::Lobby;
  TitleText->SetText(isLobby ? Words("10") : LanguageMgr::LanguageUI("UI_Lobby_CardDetailInfo_Prefab_22"));
  TextButtonSet->SetText(Words("1"));
  for (const auto& mark : TextUseds) mark->SetActive(!isLobby);
  // Needs baseCard_, which isn't set in this method, so it comes after the base class has entered.
  ShowPrice();
}

CollectingItems UITalentOverviewLayer::GenerateDataSet() {
  switch (telentUIMode_) {
    case TalentModel::TelentUIType::Lobby:
      return Talents().GetHeroTalents(baseCard_->id);
    case TalentModel::TelentUIType::Trial:
      return Talents().GetTrialModeHeroTalents(baseCard_->id);
    case TalentModel::TelentUIType::Peak:
      return Talents().GetTrialModeHeroTalentsWithPeak(baseCard_->id, telentID_, heroLevel_, heroSkin_);
    case TalentModel::TelentUIType::Lineup:
      return Talents().GetTrialModeHeroTalentsWithLineup(baseCard_->id, telentID_);
  }
  // Reached when the number cast in OnEnter matches none of the modes; the list is then empty.
  return {};
}

void UITalentOverviewLayer::SetCollectionButtonState(CollectingStatus status) {
  // The base class goes first, since in the lobby two of the things it may have shown are hidden
  // again below.
  UICollectionOverviewLayer::SetCollectionButtonState(status);
  if (telentUIMode_ != TalentModel::TelentUIType::Lobby) return;
  // Which one is used is chosen where it matters: in a lineup.
  BtnReplace->Object().SetActive(false);
  InUseMark->SetActive(false);
}

void UITalentOverviewLayer::OnSelected(const CollectingItemPtr& item) {
  if (const auto* talent = dynamic_cast<const TalentItem*>(item.get()))
    SkillDescriptionText->SetText(talent->SkillDescription);
  ShowForget();
}

void UITalentOverviewLayer::ShowForget() {
  const auto* talent = dynamic_cast<const TalentItem*>(Selected().get());
  // Forgetting needs a callback from the opener, a selected talent and the talent's own consent
  // for this mode. A null selection fails the cast and so hides the button.
  BtnForget->SetActive(onLockItemCallback_ && talent && talent->CanForgetTalent(trialMode_));
}

// Besides OnEnter and the handlers below, the events for changed talent stones and for a reconnect
// call this too, so it reads everything anew.
void UITalentOverviewLayer::ShowPrice() {
  const auto* hero = dynamic_cast<const HeroCard*>(baseCard_.get());
  if (!hero) return;
  const int stones = hero->cfg->talentStoneConsume;
  SetPicture(ImgTalentStoneRarity,
             Constant::Pick(Constant::TalentStoneRarityIcon, std::clamp(hero->rare, 1, 3)));
  if (const auto* stone = Cfg_Item_JsonReader::GetConfig(stones))
    SetPicture(UnlockItemIcon, stone->avatarIcon);
  const ItemModel::Item* held = Singleton<ItemModel>::Ref().GetItem(stones);
  // No entry for the stones means that the player has none, so 0 is shown.
  HeldStoneNum->SetText(std::to_string(held ? held->num : 0));
  const int cost = Talents().GetLearningNextTalentConsumeNum(hero->id);
  // Calls the event's handler directly, so the cost text and the unlock button are set in one
  // place, whoever reports the cost.
  OnConsumeItemNumChangedEvent(cost, Singleton<ItemModel>::Ref().IsEnough(stones, cost));
}

void UITalentOverviewLayer::OnConsumeItemNumChangedEvent(int cost, bool canLearn) {
  ConsumeTalentStoneNum->SetText(std::to_string(cost));
  SetUnlockButtonState(canLearn);
}

void UITalentOverviewLayer::OnUnlockClicked() {
  const CollectingItemPtr talent = Selected();
  if (!talent || !baseCard_) return;
  // Checked again at the click, so that a shortage ends in a toast and no question is asked.
  if (!Singleton<ItemModel>::Ref().IsEnough(talent->ActivateItemID,
                                            Talents().GetLearningNextTalentConsumeNum(baseCard_->id)))
    return ToastManage::MakeUIText(Words("9"));
  // The talent is captured with the question, so a later change of selection doesn't change what
  // is learned.
  UIAlertDialogLayer::Show(Format(Words("4"), talent->Name), {},
                           Owned(this, [this, talent] { Unlock(talent); }));
}

void UITalentOverviewLayer::OnLockClicked() {
  // The shared pointer is cast, not the raw one, so that the callback below keeps the talent alive
  // until the player answers.
  const auto talent = std::dynamic_pointer_cast<TalentItem>(Selected());
  if (!talent || !baseCard_) return;
  const auto until = Singleton<TimeTools>::Ref().ConvertToDateTime(talent->ForgetEndTime);
  UIAlertDialogLayer::Show(
      Format(Words("7"), talent->Name, Talents().GetLearningPreviousTalentConsumeNum(baseCard_->id)),
      Words("3"), Owned(this, [this, talent] { Run(onLockItemCallback_, talent); }), UIAlertDialogLayer::OK,
      {}, Format(Words("6"), until.Month, until.Day, until.Hour), Words("5"));
}

// ---- What the server answers ----

void UITalentOverviewLayer::OnUsingItemEvent(CollectingType type, int, int item) {
  if (type != CollectingType::Talent) return;
  // Here the event carries the talent's own ID, so the match is by ID and not by ActivateItemID.
  UICollectingGroupItem->SetInUsingItemByID(item);
  if (Selected()) SetCollectionButtonState(Selected()->Status);
}

void UITalentOverviewLayer::OnCollectionItemActivetedEvent(CollectingType type, int talentID, int) {
  if (type != CollectingType::Talent) return;
  UICollectingGroupItem->SetItemCollectingStatus(talentID, CollectingStatus::Activated);
  // Comes before the check of the selection: the next talent's cost may change whichever talent
  // was learned.
  ShowPrice();
  if (!Selected() || Selected()->ID != talentID) return;
  SetCollectionButtonState(CollectingStatus::Activated);
  ShowForget();
  LearnEffect->SetPosition(SelectedSeat()->Object().Position());
  for (const auto& effect : {LearnEffect, LearnBackground}) {
    // An effect plays when it gets shown, so one that is still active must be hidden first to play
    // again.
    effect->SetActive(false);
    effect->SetActive(true);
  }
}

void UITalentOverviewLayer::OnCollectionItemRelockedEvent(CollectingType type, int, int talentID,
                                                          bool inUse) {
  if (type != CollectingType::Talent) return;
  constexpr int kNone = 0;
  // The talent given on opening counts as in use too: if telentID_ is 7, forgetting 7 clears the
  // mark even when the event says inUse is false.
  const bool wasInUse = inUse || talentID == telentID_;
  UICollectingGroupItem->SetItemCollectingStatus(talentID, CollectingStatus::Locked);
  if (wasInUse) UICollectingGroupItem->SetInUsingItemByID(kNone);
  ShowPrice();
  // The selected talent may be the one just forgotten, so both its buttons and the forget button
  // are worked out again.
  if (Selected()) SetCollectionButtonState(Selected()->Status);
  ShowForget();
}

}  // namespace Game
