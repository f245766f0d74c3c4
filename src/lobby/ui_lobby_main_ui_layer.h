#pragma once

#include <memory>
#include <string>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "lobby/ui_main_ui_top_bars.h"
#include "model/card_events.h"
#include "model/player_events.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/common_hero_voice.h"

namespace Game {

struct BaseCard;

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
  /// The favourite hero's next line.
  void OnDialogClicked();
  /// Into the game, in the chosen mode. At most once a second.
  void OnStartClicked();

 private:
  void LoadPortrait(int heroId);
  void OnFavouriteHeroChanged(int heroId);
  void OnRefreshSkinEvent(const std::shared_ptr<BaseCard>& card);
  void OnMatchingEvent(int itype, int battleType, bool haveBattle);

  engine::Ref<engine::Object> TopTrans;
  engine::Ref<engine::Image> Portrait;
  engine::Ref<engine::Text> HeroName;
  engine::Ref<CommonHeroVoice> Voice;
  engine::Ref<UIMainUITopBars> topBars_;
  double lastStart_ = -1;  // real time of the last press
  std::shared_ptr<HeroVoices> heroVoices_;  // of the hero who spoke last

  DESCRIBE(UILobbyMainUILayer, BaseLayer, FIELDS(TopTrans, Portrait, HeroName, Voice),
           METHODS(OnDialogClicked, OnStartClicked),
           EVENTS(OnFavouriteHeroChanged, kFavouriteHeroChanged, OnRefreshSkinEvent, kSkinChanged, OnMatchingEvent,
                  kMatching))
};

}  // namespace Game
