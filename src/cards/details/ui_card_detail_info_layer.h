#pragma once

#include "cards/card_controller.h"
#include "engine/core/event.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/cards/card_detail.h"
#include "model/cards/card_model.h"
#include "model/player/red_point_model.h"
#include "net/connection_events.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/tab_bars_layer.h"

namespace Game {

/// Base of the screens that show everything about one card. Their tabs read the card in the bundle under
/// BaseCardKey, and are entered again for the next one.
class UICardDetailInfoLayer : public UIGeneralTabBarsLayer {
 public:
  static constexpr auto BaseCardKey = DialogExtra::kBaseCard;
  /// A key and its value, to be kept among the screen's arguments.
  static constexpr engine::Event<std::string, int> SaveInstanceStateEvent{
      "UICardDetailInfoLayer.SaveInstanceStateEvent"};

  void OnEnter(const IntentPtr& intent) override;
  bool OnViewWillDismiss() override;
  void OnTabSelected(UITabEntry& entry) override;

  virtual void Reset() {}
  virtual void Refresh();
  virtual CardDetailPtr CreateCardDetail(const CardModel::Card& baseCard) = 0;
  virtual void RefreshDetailInfo(const CardDetailPtr& cardDetail) = 0;
  /// To the next owned card of its kind, round and round.
  virtual void OnSwitchCard(bool forward);
  static CardModel::Card FindNextCard(CardItemType cardType, int id, bool forward);

 protected:
  /// As the player's collection has it now; none when there is no such card.
  CardModel::Card Card() const;
  void SetName(const std::string& name);
  void LoadIcon(const std::string& path);
  /// Reported when the player goes back.
  virtual int GuideStep() const { return 2112; }

 private:
  void SendRedPointStatus(RedPosType redPosType) const;
  void OnRefreshCommentList(int cardId, CardCommentType searchType);
  void OnPostComment(int cardId);
  void OnRemoveComment(int cardId);
  void ShowCommentCount(int count);
  void OnSaveInstanceStateEvent(const std::string& key, int value);
  void ShowAnew();
  void OnReconnected();

  int id_ = 0;
  int commentCount_ = 0;
  bool counted_ = false;                   // the server has told how many there are
  engine::Ref<engine::Text> CommentCount;  // beside the name of their tab

 protected:
  engine::Ref<engine::Text> Name;
  engine::Ref<engine::Image> Icon;

  DESCRIBE(UICardDetailInfoLayer, UIGeneralTabBarsLayer, OPTIONAL(Name, Icon, CommentCount),
           METHODS(OnSwitchCard),
           EVENTS(OnSaveInstanceStateEvent, SaveInstanceStateEvent, OnReconnected, kReconnected,
                  OnRefreshCommentList, CardController::RefreshCommentListEvent, OnPostComment,
                  CardController::PostCommentSucceedEvent, OnRemoveComment,
                  CardController::RemoveCardComment))
};

}  // namespace Game
