#pragma once

#include <string>

#include "cards/details/ui_card_detail_info_layer.h"
#include "cards/details/ui_flash_card_entry.h"
#include "model/cards/card_events.h"
#include "model/cards/collecting_model.h"
#include "ui/award/common_card_detail.h"
#include "ui/stack/layer_type.h"

namespace Game {

struct Cfg_SkillDefine_JsonData;

/// A battle item in full: on the left its card, on the right what there is to say about it.
class UIItemDetailInfoLayer : public UICardDetailInfoLayer {
 public:
  enum TabType { Info, RankList, Comment };

  std::string TopBarTitle() override;
  IUIView* InitTabView(int tabIndex) override;
  void OnExit() override;
  void Reset() override { OnCloseCardTips(); }
  void Refresh() override;
  CardDetailPtr CreateCardDetail(const CardModel::Card& baseCard) override;
  void RefreshDetailInfo(const CardDetailPtr& cardDetail) override;

  /// Explains the words on the card.
  virtual void OnCardTipsClicked();
  virtual void OnCloseCardTips();

 protected:
  int GuideStep() const override { return 2302; }
  /// Whose words these are; none when there is none.
  virtual const Cfg_SkillDefine_JsonData* SkillDefineJsonData() const;
  void OnUseItemEvent(CollectingType type, int card);

  engine::Ref<CommonCardDetail> Face;
  engine::Ref<engine::Object> TipsButtonObj, CardTipsTrans, HighlightCardTipsIcon, CloseCardTipsButton;

  DESCRIBE(UIItemDetailInfoLayer, UICardDetailInfoLayer,
           FIELDS(Face, TipsButtonObj, CardTipsTrans, HighlightCardTipsIcon, CloseCardTipsButton),
           METHODS(OnCardTipsClicked, OnCloseCardTips), EVENTS(OnUseItemEvent, kCollectableUsed))
};

class UIItemDetailInfoView : public UIView<UIItemDetailInfoView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::UI_Lobby_Item_Info_View;

  void OnEnter(const BundlePtr& bundle) override;
  void OnDestroy() override;

 private:
  void ShowOwned();  // what he can gain

  int id_ = 0;
  engine::Ref<engine::Text> Name, Description, Cost, TextStar;
  engine::Ref<engine::Object> Words;
  engine::Ref<UIFlashCardEntry> FlashCard;

  DESCRIBE(UIItemDetailInfoView, IUIView, FIELDS(Name, Description, Cost, TextStar, Words, FlashCard),
           EVENTS(ShowOwned, kReconnected))
};

}  // namespace Game
