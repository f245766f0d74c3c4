#pragma once

#include "battle/core/battle_card.h"
#include "engine/ui/image.h"
#include "foundation/recycle_asset.h"

namespace Game {

class PvpBaseCardView;

/// One tile of the strip of played cards. While it is held, the whole card shows beside the finger, as it was
/// when it was played, and the strip stands still.
class HistoryCardView : public RecycleAsset {
 public:
  void Init(const PVP::CardPtr& card);
  void ResetColor() { SetGrayColor(); }
  void SetGrayColor();
  void SetLightColor();
  void DestoryCardView() { DoRecycle(); }

  void OnBeginLongClickHistoryCard();
  void OnEndLongClickHistoryCard();
  void OnReleaseClickHistoryCard();

  void OnReset() override { SetGrayColor(); }
  void OnRecycle() override;

 private:
  void CreateCardView();
  void ResetPostion();

  engine::Ref<engine::Object> BtnHistoryCard;
  engine::Ref<engine::Image> ImgFrame, ImgSkill;
  PVP::CardPtr card_;
  engine::Ref<PvpBaseCardView> cardView_;  // the large one, while it is held

  DESCRIBE(HistoryCardView, RecycleAsset, FIELDS(BtnHistoryCard, ImgFrame, ImgSkill),
           METHODS(OnBeginLongClickHistoryCard, OnEndLongClickHistoryCard, OnReleaseClickHistoryCard))
};

}  // namespace Game
