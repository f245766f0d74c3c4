#pragma once

#include "model/cards/card_events.h"
#include "model/player/player_events.h"
#include "ui/tiles/common_card_base.h"

namespace Game {

struct HeroCard;

/// A gleam that runs over its image while copies of a card come in.
class UICommonCardFlowEffect : public engine::Component {
 public:
  float speed = 0.08f;   // a frame
  float feqTime = 0.6f;  // seconds from gleam to gleam, at least

  void Play();
  void Stop();

  void Awake() override;
  void Update() override;

 private:
  engine::Ref<engine::Image> image;
  engine::MaterialPtr mat;
  float val = 0;  // where it is: 0 to 1 on the image, then off it
  float lastTime = 0;
  bool isEnalbe = false;

  DESCRIBE(UICommonCardFlowEffect, engine::Component, FIELDS(speed, feqTime))
};

/// The tile of a card with everything around it: name, rarity, level, stars, talent, marks, how many copies
/// the next level needs. UxShareManager::CommonCardItem.
class CommonCardItem : public CommonCardBase {
 public:
  /// The next scene has some ready.
  static void AddPreLoad();

  using Action = std::function<void(CommonCardItem*)>;
  using Callback = std::function<void()>;

  /// By card id, or by the id of its item. -1: as the card says.
  void Init(int id, int lv = kOwn, int skinID = kOwn, int flashCard = kOwn, int talentID = kOwn);
  /// An owned hero.
  void Init(const std::string& uid, int lv = kOwn, int flashCard = kOwn, int talentID = kOwn);
  /// With `initNum` copies held, to which `addedNum` come.
  void Init(int id, int initNum, int addedNum, bool animated, bool withLvlupArrow, float delayTime,
            float animTime, Callback onAnimCompleted);
  void FullUI() override;

  // --- copies for the next level. `animated`: shows whether the card could go up now.
  void ShowProgress(bool animated);
  /// -1: as many as the bag holds.
  void FullUIProgress(int customNum, bool animated);
  /// `needNum` -1: the card is at its top level. `fillAmount` below 0: as `num` and `needNum` say.
  void DoProcress(int num, int needNum, float fillAmount, bool withLvlUpArrow);
  void DoProcressWithAnimation(int num, int needNum, int incrementVal, bool withLvlupArrow, float delayTime,
                               float animTime, Callback onAnimCompleted);
  void DoProcressWithAnimation(int num, int incrementVal, bool withLvlupArrow, float delayTime,
                               float animTime, Callback onAnimCompleted);
  /// -1 for cards without levels.
  int GetCardLvlUpConsumeNum() const;
  /// Cards that the player does not own say so in place of the copies, and are grey.
  void SetUnActive(bool unActive) { isUnActive_ = unActive; }
  void SetGrayIfUnActive(bool gray) { grayIfUnActive_ = gray; }

  // --- marks in the corner; the stars give way to them
  enum Mark { NoMark = -1, NewLabel, RedPoint };
  void SetNew(int type);
  void RefreshRedPoint();
  void HideNewSign();
  void IgnoreRedPoint(bool ignore) { ignoreRedPoint_ = ignore; }
  bool GetIsNewAddCard() const { return ImgNew->Object().ActiveSelf(); }
  int GetRedType() const { return redType_; }

  // --- numbers and words beside the card
  void SetShowAwardNum(bool isShowNum, int num);
  void SetShowCardNum(int num);
  void ShowHearAndEquipData(int itemId, int num);
  void SetTypeName(ItemType itemType);
  void SetItemName(const std::string& name) { TxtItemName->SetText(name); }
  void SetTalent(int talentID) override;
  void ShowTalentProgress(bool show);

  // --- looks
  void HideRarity() { ImgCardRare->Object().SetActive(false); }
  void HideProgressLevelUpIcon(bool hide) { ImgProcressLevelUp->Object().SetActive(!hide); }
  void SetSelectState(bool selected) { ImgSelectBg->Object().SetActive(selected); }
  void SetGray(bool gray);
  void SetMask() { SetGray(true); }
  void SetMaskSmall();
  void SetBackground();
  void SetSpecLocalScale(float scale, float frameScale);
  void SetCardRarityPosition() { PlaceRarity(true); }
  void SetLv(int lv) { fullLv_ = lv; }
  int GetFullLv() const { return fullLv_; }
  CardItemType GetTy() const;
  /// What the card's item is; nothing without a card.
  ItemType GetItemType() const;

  void SetClickAction(Action action) { AwardTile::SetClickAction(ForTile(std::move(action))); }
  void SetLongClickAction(Action action) { AwardTile::SetLongClickAction(ForTile(std::move(action))); }
  void SetLongClickCancelAction(Action action) {
    AwardTile::SetLongClickCancelAction(ForTile(std::move(action)));
  }

  int ItemID = 0;  // of the award it stands for
  int CurNum = 0;  // copies shown last

  void Awake() override;
  void OnReset() override;
  void OnRecycle() override;
  void OnDestroy() override;

 private:
  std::string_view SizeTag() const override { return "Small"; }
  void OnTalentForgotten(int talentID) override;
  void OnItemActivated(CollectingType kind, int talentID, int heroID);
  void OnOverflowConverted(int itemID);
  void OnTalentStonesChanged();

  const HeroCard* Hero() const;  // none for other cards
  void PlaceRarity(bool with_progress);
  void AddUpgradeBarAnim();
  void SetReadyEffect(bool ready);

  bool isUnActive_ = false, grayIfUnActive_ = true;
  bool isGray_ = false;
  bool ignoreRedPoint_ = true;
  int redType_ = NoMark;
  engine::Vec2 icon_place_{0}, name_place_{0};  // from the middle of the card
  engine::Color plain_level_name_;              // for rarities without a colour

  engine::Ref<engine::Object> TranMaskSmall, TranProcress, TranShowProcress, ProgressAddedEffectTrans,
      TranNum, PanelCardNum, RedPointTrans, TalentProgressObj;
  engine::Ref<engine::Image> Background, ImgSelectBg, ImgBg, ImgProcressFull, ImgProcress, ImgProcressLevelUp,
      ImgNew, ImgMask;
  engine::Ref<engine::Text> TextName, TextLvName, TextProcressA, TextProcress, TextNotLvUp, TextNum,
      TxtTypeName, TxtItemName, TextCardNum, TextNew, TxtTalentProgress;
  engine::Ref<RecycleAsset> NewEffectObj, AnimProcressFull;

  DESCRIBE(CommonCardItem, CommonCardBase,
           FIELDS(Background, TranMaskSmall, TranProcress, TranShowProcress, ProgressAddedEffectTrans,
                  TranNum, PanelCardNum, RedPointTrans, TalentProgressObj, ImgSelectBg, ImgBg,
                  ImgProcressFull, ImgProcress, ImgProcressLevelUp, ImgNew, ImgMask, TextName, TextLvName,
                  TextProcressA, TextProcress, TextNotLvUp, TextNum, TxtTypeName, TxtItemName, TextCardNum,
                  TextNew, TxtTalentProgress),
           EVENTS(OnItemActivated, kCollectableUnlocked, OnOverflowConverted, kSurplusConverted,
                  OnTalentStonesChanged, kTalentStonesChanged))
};

}  // namespace Game
