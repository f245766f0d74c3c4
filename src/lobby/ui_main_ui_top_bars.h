#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/cards/card_events.h"
#include "model/offers/task_events.h"
#include "model/people/social_events.h"
#include "model/player/player_events.h"
#include "model/player/red_point_events.h"
#include "ui/stack/titled_layer.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Game {

// A purse counts up to its new number: seconds, and the number.
inline constexpr engine::Event<float, int> kCoinsCount{"PlayerController.RefreshPlayerCoin"};
inline constexpr engine::Event<float, int> kDiamondsCount{"PlayerController.RefreshPlayerDiamond"};

/// The bar across the top of the lobby and of most lobby screens. Each screen takes one from the pool,
/// chooses which parts show, and returns it when it closes:
///
///   topBars_ = UILobbyMainUILayer::CreateUITopBars(this, TopTrans, title, UIMainUITopBars::BtnBack);
class UIMainUITopBars : public TopBar {
 public:
  /// What a purse holds; its button has the name. A tap tells what it is for.
  enum class TipType {
    Cheese,
    Appearance,
    Coin,
    Diamond,
    GoldCard,
    SilverCard,
    CopperCard,
    DrawCardKey1,
    DrawCardKey2,
    TalentStone
  };
  using Action = std::function<void()>;
  /// Asked before the back button acts; true keeps the screen.
  using PreBack = std::function<bool()>;

  /// Behind the purses, in the order of ResourceIcons.
  static constexpr std::array kItems{120607, 120600, 120601, 120608, 120637};

  /// Without `callback` the back button closes the top layer. With `chanName` the title can be changed.
  void Init(BaseLayer* parentBaseLayer, const std::string& title, int stateMask, PreBack onPreBack = {},
            Action callback = {}, Action chanName = {});
  void Init();  // refreshes everything it shows
  void SetState(int newState) override;
  void SetTitle(const std::string& title);
  void SetCoin(int num);
  /// From now on stamina is asked for when it should have grown.
  void StartCheeseEvent() { _cheeseEventRun = true; }
  void PopView();

  void Awake() override;
  void Update() override;
  void OnReset() override;
  void OnRecycle() override;

 private:
  // Buttons.
  void OnClickBack();
  void OnClickChangeName();
  void OnClickMail();
  void OnClickNotice();
  void OnClickProfile();
  void OnClickSetting();
  void OnClickCustomer();
  void OnClickSocial();
  void OnClickCircle();
  void OnClickGuild();
  void OnClickEnterRankA();
  void OnClickScoreInMarket();
  void OnClickOtherBtn();
  void OnClickCloseOther();
  void OnClickEnterRule();
  void OnClickEnterCdKey();
  void OnClickEnterDevelop();
  void OnClickQuestions();
  void OnClickVideo();
  void OnClickSign() {}
  void OnClickResIcon(TipType type);

  // What has changed.
  void OnRefreshPlayerInfo(engine::Args gain);  // item, new total, added; anything else refreshes all
  void OnRefreshPlayerCoin(float seconds, int total);
  void OnRefreshPlayerDiamond(float seconds, int total);
  void OnRefreshPlayerAppearance(float seconds, int total);
  void ShowPlayerAppearance();
  void OnCardExchangeCountChanged();
  void OnSwitchHero(int itemId);
  void OnTalentStonesChanged(int itemId, int total);
  void RefreshFriendOnline();

  void RefreshHead();
  void CreatePlayerName();
  void ShowCounts();
  void RefreshRedPoints();

  engine::Ref<engine::Object> PlayerInfoRoot, AvatarTrans, PlayerNameRoot, AvatarRedPoint;
  engine::Ref<engine::Object> ResourceInfoRoot, DrawCardInfoObj, CardExchangeInfoObj, TalentStoneObj, BtnRoot;
  engine::Ref<engine::Object> FriendRedPointTran, CircleRedPointTran, MailRedPointTran, NoticeRedPointTran,
      CustomerRedPointTran;
  engine::Ref<engine::Object> SettingsRedPointTran;  // for a bar where mail and notices have no buttons
  engine::Ref<engine::Object> BtnOtherObj, HelpDeskBtn, DevelopInfo, QuestionsBtn, RateBtn;
  engine::Ref<engine::Button> BackButton, ImgChangeName;
  engine::Ref<engine::Text> TextTitle, AppearanceNum, CoinNum, DiamondNum, TalentStoneNum, FriendOnlineText;
  engine::Ref<engine::Image> TalentStoneIcon, TalentStoneRarityIcon;
  std::vector<engine::Ref<engine::Image>> ResourceIcons;
  std::vector<engine::Ref<engine::Text>> KeyNums,
      ExchangeCounts;  // draw tickets; swaps of copper, silver and gold

  engine::Ref<BaseLayer> parentBaseLayer_;  // whose bar this is
  PreBack onPreBack_;
  Action clickBackCallBack_, chickChanName_;
  engine::Ref<PlayerAvatar> playerAvatar_;
  PlayerNameFactory::Holder playerNameBase_;
  int stateMask_ = 15;
  int talentStone_ = 0;  // whose number is shown
  bool _cheeseEventRun = false;
  double _lastCheckTime = 0;  // real time

  DESCRIBE(UIMainUITopBars, RecycleAsset,
           FIELDS(PlayerInfoRoot, AvatarTrans, PlayerNameRoot, AvatarRedPoint, ResourceInfoRoot,
                  DrawCardInfoObj, CardExchangeInfoObj, TalentStoneObj, BtnRoot, FriendRedPointTran,
                  CircleRedPointTran, MailRedPointTran, NoticeRedPointTran, CustomerRedPointTran, BtnOtherObj,
                  HelpDeskBtn, DevelopInfo, QuestionsBtn, RateBtn, BackButton, ImgChangeName, TextTitle,
                  AppearanceNum, CoinNum, DiamondNum, TalentStoneNum, FriendOnlineText, TalentStoneIcon,
                  TalentStoneRarityIcon, ResourceIcons, KeyNums, ExchangeCounts),
           OPTIONAL(SettingsRedPointTran),
           METHODS(OnClickBack, OnClickChangeName, OnClickMail, OnClickNotice, OnClickProfile, OnClickSetting,
                   OnClickCustomer, OnClickSocial, OnClickCircle, OnClickGuild, OnClickEnterRankA,
                   OnClickScoreInMarket, OnClickOtherBtn, OnClickCloseOther, OnClickEnterRule,
                   OnClickEnterCdKey, OnClickEnterDevelop, OnClickQuestions, OnClickVideo, OnClickSign),
           EVENTS(OnRefreshPlayerInfo, kHoldingsChanged, OnRefreshPlayerCoin, kCoinsCount,
                  OnRefreshPlayerDiamond, kDiamondsCount, OnRefreshPlayerAppearance, kAppearanceCounts,
                  ShowPlayerAppearance, kShowAppearance, CreatePlayerName, kNameChanged, CreatePlayerName,
                  kWarOrderPaid, RefreshHead, kAvatarChanged, OnCardExchangeCountChanged, kExchangesChanged,
                  RefreshFriendOnline, kFriendsOnline, RefreshRedPoints, kFriendMarksChanged, OnSwitchHero,
                  kTalentStoneShown, OnTalentStonesChanged, kTalentStonesChanged))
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
