#pragma once

#include <vector>

#include "cards/choose/ui_collection_overview_layer.h"
#include "foundation/extra.h"
#include "foundation/recycle_asset.h"
#include "model/cards/card_events.h"
#include "model/cards/talent_model.h"
#include "model/player/player_events.h"

namespace Game {

/// The talents of a hero: to learn, to use and to forget them.
class UITalentOverviewLayer : public UICollectionOverviewLayer {
 public:
  // More arguments: the CollectingAction to forget one, whether this is a trial, a TalentModel::TelentUIType,
  // and the talent in use there.
  static constexpr Extra<CollectingAction> LockItemCallbackKey{"UICollectionOverviewLayer.LockItemCallback"};
  static constexpr auto TrialModeKey = CollectionExtra::kIsTrial;
  static constexpr auto TelentUIModeKey = CollectionExtra::kTalentsFor;
  static constexpr Extra<int> TelentIDKey{"UITalentOverviewLayer.TelentID"};
  // Where they aren't those of his card: in a draft.
  static constexpr Extra<int> HeroLevelKey{"UITalentOverviewLayer.HeroLevel"};
  static constexpr Extra<int> HeroSkinKey{"UITalentOverviewLayer.HeroSkin"};

  /// What the next talent costs, and whether the player can pay.
  static constexpr engine::Event<int, bool> ConsumeItemNumChangedEvent{
      "UITalentOverviewLayer.ConsumeItemNumChangedEvent"};

  void OnEnter(const IntentPtr& intent) override;
  void OnUnlockClicked() override;
  void OnLockClicked();

 private:
  CollectingItems GenerateDataSet() override;
  void OnSelected(const CollectingItemPtr& item) override;
  void SetCollectionButtonState(CollectingStatus status) override;
  void OnUsingItemEvent(CollectingType type, int card, int item) override;
  void OnConsumeItemNumChangedEvent(int cost, bool canLearn);
  void OnCollectionItemActivetedEvent(CollectingType type, int talentID, int heroID);
  void OnCollectionItemRelockedEvent(CollectingType type, int heroID, int talentID, bool inUse);
  void ShowPrice();
  void ShowForget();

  CollectingAction onLockItemCallback_;
  bool trialMode_ = false;
  int telentID_ = 0, heroLevel_ = 0, heroSkin_ = 0;
  TalentModel::TelentUIType telentUIMode_ = TalentModel::TelentUIType::Lobby;

  engine::Ref<engine::Text> TitleText, TextButtonSet, SkillDescriptionText, ConsumeTalentStoneNum,
      HeldStoneNum;
  engine::Ref<engine::Image> ImgTalentStoneRarity;
  std::vector<engine::Ref<engine::Object>> TextUseds;  // on each seat: this one is in use
  engine::Ref<engine::Object> BtnForget;
  engine::Ref<engine::Object> LearnEffect, LearnBackground;  // effects, which play whenever they are shown

  DESCRIBE(UITalentOverviewLayer, UICollectionOverviewLayer,
           FIELDS(TitleText, TextButtonSet, SkillDescriptionText, ConsumeTalentStoneNum, HeldStoneNum,
                  ImgTalentStoneRarity, TextUseds, BtnForget, LearnEffect, LearnBackground),
           METHODS(OnLockClicked),
           EVENTS(OnConsumeItemNumChangedEvent, ConsumeItemNumChangedEvent, OnCollectionItemActivetedEvent,
                  kCollectableUnlocked, OnCollectionItemRelockedEvent, kTalentForgotten, ShowPrice,
                  kTalentStonesChanged, ShowPrice, kReconnected))
};

}  // namespace Game
