#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "model/player_events.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Game {

/// The bar across the top of the lobby and of most lobby screens. Each screen takes one from the pool,
/// chooses which parts show, and returns it when it closes:
///
///   topBars_ = UILobbyMainUILayer::CreateUITopBars(this, TopTrans, title, UIMainUITopBars::BtnBack);
class UIMainUITopBars : public RecycleAsset {
 public:
  enum StateMask {
    Disable = 0,
    PlayerInfo = 1,
    CommonResourceInfo = 2,
    BtnRootInfo = 4,
    BtnBack = 8,
    CardExchangeInfo = 16,
    DrawCardInfo = 32,
    AllResources = 64,
    TalentStone = 128
  };
  using Action = std::function<void()>;
  /// Asked before the back button acts; true keeps the screen.
  using PreBack = std::function<bool()>;

  /// The counters belong to these items, in the order of ResourceIcons.
  static constexpr std::array kItems{120607, 120600, 120601};

  /// Without `callback` the back button closes the top layer.
  void Init(BaseLayer* parentBaseLayer, const std::string& title, int stateMask, PreBack onPreBack = {},
            Action callback = {});
  void Init();  // refreshes everything it shows
  void SetState(int newState);
  void SetTitle(const std::string& title);
  void SetCoin(int num);
  void PopView();

  void Awake() override;
  void OnReset() override;
  void OnRecycle() override;

 private:
  void OnClickBack();
  void OnRefreshPlayerInfo(engine::Args gain);  // item, new total, added; anything else refreshes all
  void RefreshHead();
  void CreatePlayerName();
  void ShowCounts();
  std::array<engine::Text*, 3> Counters() const;

  engine::Ref<engine::Object> PlayerInfoRoot, ResourceInfoRoot, AvatarTrans, PlayerNameRoot;
  engine::Ref<engine::Button> BackButton;
  engine::Ref<engine::Text> TextTitle, AppearanceNum, CoinNum, DiamondNum;
  std::vector<engine::Ref<engine::Image>> ResourceIcons;

  engine::Ref<BaseLayer> parentBaseLayer_;  // whose bar this is
  PreBack onPreBack_;
  Action clickBackCallBack_;
  engine::Ref<PlayerAvatar> playerAvatar_;
  PlayerNameFactory::Holder playerNameBase_;
  int stateMask_ = -1;

  DESCRIBE(UIMainUITopBars, RecycleAsset,
           FIELDS(PlayerInfoRoot, ResourceInfoRoot, AvatarTrans, PlayerNameRoot, BackButton, TextTitle,
                  AppearanceNum, CoinNum, DiamondNum, ResourceIcons),
           METHODS(OnClickBack),
           EVENTS(OnRefreshPlayerInfo, kItemGained, CreatePlayerName, kNameChanged, RefreshHead, kAvatarChanged))
};

/// Writes "ID " and the player's number.
class UIUserID : public engine::Component {
 public:
  void Awake() override;

 private:
  engine::Ref<engine::Text> textUserID;

  DESCRIBE(UIUserID, engine::Component, FIELDS(textUserID))
};

}  // namespace Game
