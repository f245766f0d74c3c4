#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "lobby/ui_main_ui_top_bars.h"
#include "ui/base_layer.h"

namespace Game {

/// The lobby: the player, what he owns, and his favourite hero, who talks when touched.
class UILobbyMainUILayer : public BaseLayer {
 public:
  static constexpr const char* TOP_BAR_ASSET_PATH = "UI_Lobby_Basic_TopBars_Prefab";

  /// A bar for any screen, stretched over `parent`; none when its template is missing. The caller returns it
  /// to the pool with `DoRecycle` when he closes.
  static UIMainUITopBars* CreateUITopBars(BaseLayer* parentBaseLayer, engine::Object* parent,
                                          const std::string& title, int stateMask,
                                          UIMainUITopBars::PreBack onPreBack = {},
                                          UIMainUITopBars::Action callback = {});

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

 private:
  void LoadPortrait(int heroId);
  void OnFavouriteHeroChanged(int heroId);

  engine::Ref<engine::Object> TopTrans;
  engine::Ref<engine::Image> Portrait;
  engine::Ref<engine::Text> HeroName;
  engine::Ref<UIMainUITopBars> _topBars;

  DESCRIBE(UILobbyMainUILayer, BaseLayer, FIELDS(TopTrans, Portrait, HeroName),
           EVENTS(OnFavouriteHeroChanged, "PlayerController.FavouriteHeroChanged"))
};

}  // namespace Game
