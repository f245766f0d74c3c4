#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/battles/arena_events.h"
#include "model/player/main_ui_model.h"
#include "model/player/player_events.h"
#include "model/player/player_model.h"
#include "ui/stack/titled_layer.h"

namespace Game {

/// What a playbill shows while its mode waits for stars, or to be taken on the star road.
class StarLock : public engine::Component {
 public:
  void Show(int stars, int needed);

 private:
  engine::Ref<engine::Object> Waits, Ready;
  engine::Ref<engine::Image> StarBar;
  engine::Ref<engine::Text> TxtNeedStar;

  DESCRIBE(StarLock, engine::Component, FIELDS(Waits, Ready, StarBar, TxtNeedStar))
};

/// The playbills of all modes: the player takes one, and the lobby changes to it.
class UIMainUILobbyTypeDialog : public TitledLayer {
 public:
  std::string TopBarTitle() override;
  bool OnViewWillDismiss() override;
  void OnEnter(const IntentPtr& intent) override;

  void OnClickLobbyNormal();
  void OnClickLobbyArena();
  void OnClickLobbyPvp();
  /// 0 standard, 1 the arena, 2 ranked.
  void OnClickTips(int index);
  void OnCloseLayer();

 private:
  enum Slot : size_t { kStandard, kRanked, kArena };  // as they hang

  void FillUI();
  void RefreshUI();
  void SetGameObjectActive(Slot slot, PlayerModel::FunctionType function);
  void SetRankFreeTimes();
  void SetRankIconBg();
  void MarkCurrent();
  void SetCurLobbyType(MainUIModel::PVPType type);

  // By slot.
  std::vector<engine::Ref<engine::Object>> UnOpenObj;  // closed
  std::vector<engine::Ref<engine::Object>> UnlockObj;  // open, or about to
  std::vector<engine::Ref<StarLock>> FuncOpenObj;      // about to open
  std::vector<engine::Ref<engine::Object>> TextTipsObj, PicObj, BtnTipsObj;
  std::vector<engine::Ref<engine::Image>> Ribbon;
  std::vector<engine::Ref<engine::Object>> PlayObj, CurrentObj, GlowObj;  // may be taken; is on

  engine::Ref<engine::Object> anim;  // the lock falls
  engine::Ref<engine::Image> Background, RankIcon;
  engine::Ref<engine::Object> RankTips;
  engine::Ref<engine::Text> TextRankFreeTimes;
  std::vector<engine::SpritePtr> RankIcons;  // of ordinary days, and of those with dice

  bool _unLockPreGroup = false, _unLockPeak = false;  // the arena and ranked play may be taken

  DESCRIBE(UIMainUILobbyTypeDialog, TitledLayer,
           FIELDS(UnOpenObj, UnlockObj, FuncOpenObj, TextTipsObj, PicObj, BtnTipsObj, Ribbon, PlayObj,
                  CurrentObj, GlowObj, anim, Background, RankIcon, RankTips, TextRankFreeTimes, RankIcons),
           METHODS(OnClickLobbyNormal, OnClickLobbyArena, OnClickLobbyPvp, OnClickTips, OnCloseLayer),
           EVENTS(RefreshUI, kFunctionsOpened, SetRankFreeTimes, kFreeBattlesTold))
};

}  // namespace Game
