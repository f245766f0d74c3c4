#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "lobby/panels/match_level_info.h"
#include "lobby/panels/ui_activity_task_show.h"
#include "lobby/panels/ui_arena_vic_or_def_view.h"
#include "lobby/panels/ui_lobby_main_moment_item.h"
#include "lobby/panels/ui_main_ui_achieve_task.h"
#include "lobby/panels/ui_main_ui_war_order.h"
#include "lobby/ui_main_ui_top_bars.h"
#include "model/battles/arena_events.h"
#include "model/cards/card_events.h"
#include "model/offers/shop_events.h"
#include "model/offers/task_events.h"
#include "model/people/mail_events.h"
#include "model/people/social_events.h"
#include "model/player/main_ui_model.h"
#include "model/player/player_events.h"
#include "net/connection_events.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/common_hero_voice.h"

namespace Game {

struct BaseCard;

/// The lobby: the player and what he owns, his favourite hero, who talks when touched, the modes to play, and
/// the doors to everything else, with a badge wherever something waits for him.
class UILobbyMainUILayer : public BaseLayer {
 public:
  static constexpr const char* TOP_BAR_ASSET_PATH = "UI_Lobby_Basic_TopBars_Prefab";
  /// Entries whose badge can be counted again by number.
  enum class MainUITabType { Shop, CardPool, Collect, Count };

  /// A bar for any screen, stretched over `parent`; none when its template is missing. The caller returns it
  /// to the pool with `DoRecycle` when he closes.
  static UIMainUITopBars* CreateUITopBars(BaseLayer* parentBaseLayer, engine::Object* parent,
                                          const std::string& title, int stateMask,
                                          UIMainUITopBars::PreBack onPreBack = {},
                                          UIMainUITopBars::Action callback = {},
                                          UIMainUITopBars::Action chanName = {});

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void Update() override;
  void OnPause() override;
  void OnResume() override;
  void EnableLayer(bool enable) override;

  /// The button that leads into the game is there.
  bool HasStart() const { return static_cast<bool>(TxtStarGame); }

  /// Into the game, in the chosen mode. At most once a second.
  void OnClickStartGame();
  void OnClickSelectLobbyType();
  void OnClickEnterShop();
  void OnClickEnterDrawCard();
  void OnClickEnterCard();
  void OnClickEnterCareer();
  void OnClickEnterTask();
  /// The favourite hero's next line.
  void OnDialogClicked();

 private:
  // What it shows.
  void InitUI();
  void InitLobbyData();
  void SetBackgroudParams();
  void InitStartBtn();
  void CreateRedPoints();
  void LoadPortrait(int heroId);
  void ShowResourceAnim();
  void SyncStatus();
  void StartMoments();
  void CheckMomentsRefresh();
  /// What greets the player, one after the other: the wish to be rated, a present for coming back, what is
  /// new, awards of the tutorial, a hint.
  void Welcome();
  void ShowComebackAward();
  void ShowNotices();
  void ShowTutorialAwards();
  void CheckTutorial();
  /// Shows it when nothing lies over the lobby.
  void PopUp(Action show);
  /// Once the curtain is open, with what came while he was elsewhere: awards, and then the next greeting.
  void GoOn();
  void ShowPopUp();
  bool IsOnTop() const;
  void CheckScoreInMarket();
  /// He has not done anything for a while.
  void StartIdleTimer();
  void CheckTriggerTutorial();

  // What has changed.
  void OnRefreshLobby(int lobbyType);
  void OnMatching(int itype, int battleType, bool haveBattle);
  void OnFriendFight(FriendModel::EnumFriendMode mode, FriendModel::EnumFriendFight status, int userId,
                     const std::string& name, const std::string& avatar);
  void OnRefresh() {
    InitStartBtn();
    OnRefreshSignEvent();
  }
  /// Something may have gone so well that he likes to rate the game.
  void OnRefreshSignEvent() { _triggeredScore = true; }
  void OnUnlockFunc(int function);
  void RefreshActivity();
  void OnUpdateActiveTask(engine::Args order);
  void OnRefreshActiveTotalExp();
  void OnResetTaskProgressFunc();
  void OnRefreshPlayerInfo(engine::Args gain);
  void OnFavouriteHeroChanged(int heroId);
  void OnRefreshSkinEvent(const std::shared_ptr<BaseCard>& card);
  void OnRefreshMomentListEvent(MomentModel::CircleType circle);

  engine::Ref<engine::Object> TopTrans, EffectTrans;
  engine::Ref<engine::Image> ImgBackground, ImgLobbyType, ImgStarGame, Portrait;
  engine::Ref<engine::Text> TxtLobbyType, TxtStarGame, HeroName;
  engine::MaterialPtr NormalMat,
      FreeMat;  // of the start button's words; none: the colours that the mode has for them
  std::vector<engine::Ref<engine::Object>> ModeSettings;  // shown in one mode each
  engine::Ref<UIMainUIWarOrder> WarOrderItem;
  engine::Ref<UIArenaVicOrDefView> ArenaVicOrDef;
  engine::Ref<MatchLevelInfo> matchInfo, standard;           // ranked and standard play
  std::vector<engine::Ref<engine::Object>> RedTransfrom;     // shop, draws, collection, career
  std::vector<engine::Ref<engine::Object>> HighlightEffect;  // glows with them
  engine::Ref<engine::Object> StarAwardEffectObj, SignRedPointTran, RankingRedPointTran, TaskRedPointTran;
  engine::Ref<UIActivityTaskShow> ActivityShow;
  engine::Ref<UIMainUIAchieveTask> AchieveTaskItem;
  std::vector<engine::Ref<UILobbyMainMomentItem>> MomentItems;
  engine::Ref<CommonHeroVoice> Voice;

  engine::Ref<UIMainUITopBars> topBars_;
  engine::Ref<engine::Object> effectGo_;
  std::string effectPath_;
  std::shared_ptr<HeroVoices> heroVoices_;  // of the hero who spoke last
  Action popUp_;                            // the next one; none: all have been shown
  bool _triggeredTutorial = false;          // a hint comes when he stays idle
  bool _triggeredScore = false;
  double clickTime = 0;  // of the last press that counted

  DESCRIBE(UILobbyMainUILayer, BaseLayer,
           FIELDS(TopTrans, EffectTrans, ImgBackground, ImgLobbyType, ImgStarGame, Portrait, TxtLobbyType,
                  TxtStarGame, HeroName, ModeSettings, WarOrderItem, ArenaVicOrDef, matchInfo, standard,
                  RedTransfrom, HighlightEffect, StarAwardEffectObj, SignRedPointTran, RankingRedPointTran,
                  TaskRedPointTran, ActivityShow, AchieveTaskItem, MomentItems, Voice),
           OPTIONAL(NormalMat, FreeMat),
           METHODS(OnClickStartGame, OnClickSelectLobbyType, OnClickEnterShop, OnClickEnterDrawCard,
                   OnClickEnterCard, OnClickEnterCareer, OnClickEnterTask, OnDialogClicked),
           EVENTS(OnRefreshLobby, kLobbyTypeChosen, OnMatching, kMatching, OnFriendFight, kFriendFight,
                  OnUnlockFunc, kFunctionOpened, RefreshActivity, kFunctionsOpened, OnUpdateActiveTask,
                  kWarOrderLifted, OnRefreshActiveTotalExp, kWarOrderChanged, OnResetTaskProgressFunc,
                  kWarOrderShowsBefore, OnRefreshPlayerInfo, kHoldingsChanged, OnRefreshSignEvent,
                  kCardGained, OnFavouriteHeroChanged, kFavouriteHeroChanged, OnRefreshSkinEvent,
                  kSkinChanged, OnRefreshMomentListEvent, kMomentsRefreshed, OnRefresh, kStarsWon, OnRefresh,
                  kReconnected, OnRefresh, kArenaTold, OnRefresh, kStarRewardTaken, OnRefresh,
                  kStarRewardChosen, OnRefresh, kSeasonRewardTaken, OnRefresh, kDraftEntryBought, OnRefresh,
                  kDraftRunEnded, OnRefresh, kMailAttachmentsTaken, OnRefreshSignEvent, kSignInChanged,
                  OnRefreshSignEvent, kShopItemChanged, CreateRedPoints, kChapterChanged))
};

}  // namespace Game
