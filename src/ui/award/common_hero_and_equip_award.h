#pragma once

#include "model/cards/card_model.h"
#include "ui/award/award_items.h"
#include "ui/award/common_card_detail.h"

namespace Game {

/// A big card as an award: how many came, whether it is new, and how many copies the next level needs.
class CommonHeroAndEquipAward : public CommonCardDetail, public AwardTile {
 public:
  void ShowHearAndEquipData(int itemId, int num);
  /// With the copies held of those that the card's next level needs.
  void ShowProgress(int id);
  /// `fillAmount` below 0: as much as `num` is of `needNum`. `needNum` -1: the top level needs no more.
  void DoProcress(int num, int needNum, float fillAmount = -1);
  /// Lets `incrementVal` copies come, one by one.
  void DoProcressWithAnimation(int num, int needNum, int incrementVal, float seconds = 1,
                               std::function<void()> finished = {});
  void ShowItemTips() override;

  const CardModel::Card& GetBaseCard() const { return baseCard_; }
  CardModel::Card ShownCard() const override;
  int ItemID = 0;
  int CurNum = 0, NeedNum = -1;  // copies shown last

  void Awake() override { TakeTouches(*this); }
  void OnReset() override;

 private:
  void FullHero();
  void FullEquip();
  void FullCardRare(int rare);
  void AddUpgradeBarAnim(const Cfg_HeroLvUp_JsonData& next);

  static constexpr float maxProgressWidth_ = 148;

  CardModel::Card baseCard_;
  engine::Ref<engine::Text> Name, CardLv, TextProcress;
  engine::Ref<engine::Image> ImgCardRare, ImgProcressFull, ImgProcress, ImgProcressLevelUp;
  engine::Ref<engine::Object> TranProcress, TranShowProcress, TranHideProcress, NewObj;
  engine::Ref<engine::Object> AnimProcressFull;  // plays while the card could go up a level

  DESCRIBE(CommonHeroAndEquipAward, CommonCardDetail,
           FIELDS(Name, CardLv, TextProcress, ImgCardRare, ImgProcressFull, ImgProcress, ImgProcressLevelUp,
                  TranProcress, TranShowProcress, TranHideProcress, NewObj, AnimProcressFull))
};

}  // namespace Game
