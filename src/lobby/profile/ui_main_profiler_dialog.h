#pragma once

#include <string>

#include "engine/ui/image.h"
#include "model/player/player_events.h"
#include "ui/parts/tab_bars_layer.h"

namespace Game {

/// A player's profile, oneself's or another's: the one that PlayerModel::ProfileData holds. PlayerController
/// opens it as soon as the server has told it.
class UIMainProfilerDialog : public UIGeneralTabBarsLayer {
 public:
  enum TabType { Information, BattleCardRecord, CareerData, RecentData, BattleRecord };

  std::string TopBarTitle() override;
  IUIView* InitTabView(int tabIndex) override;
  bool OnViewWillDismiss() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

 private:
  void ShowFavourite();

  engine::Ref<engine::Image> Favourite;  // his hero, who waits below the tabs

  DESCRIBE(UIMainProfilerDialog, UIGeneralTabBarsLayer, FIELDS(Favourite),
           EVENTS(ShowFavourite, kFavouriteHeroChanged, ShowFavourite, kProfileChanged))
};

}  // namespace Game
