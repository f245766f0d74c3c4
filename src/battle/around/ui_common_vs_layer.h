/*
 * Declares the screen shown before a battle and the tile that it repeats for each hero. The layer
 * keeps no battle data: on entering it reads both teams and hands each tile one role through
 * RefreshUI. What it does keep are the two name holders, which have to be released at the end.
 */
#pragma once

#include <vector>

#include "battle/core/battle_types.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/player_name.h"

namespace Game {

/// One hero on the poster before a battle.
class UICommonVSItem : public engine::Component {
 public:
  // Resource codes, not paths: LoadConfigMgr turns them into what is loaded.
  static constexpr const char* UIMyTop = "UI_Common_VS_BlueBG";
  static constexpr const char* UIOtherTop = "UI_Common_VS_RedBG";
  void RefreshUI(const PVP::Role& role);

 private:
  engine::Ref<engine::Image> imgTop, imgJob, imgRole;
  engine::Ref<engine::Text> txtJob, txtName;

  DESCRIBE(UICommonVSItem, engine::Component, FIELDS(imgTop, imgJob, imgRole, txtJob, txtName))
};

/// The poster: who plays whom. Stands while the battle loads.
class UICommonVSLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void Start() override;
  void OnDestroy() override;

 private:
  void FillSide(PVP::TeamType side);
  void FillRanks();

  engine::Ref<engine::Image> bg;
  engine::Ref<engine::Object> TranMyRole, TranEnemyRole, PlayerNameRoot, EnemyPlayerNameRoot;
  engine::Ref<engine::Text> txtMyRoleName, txtEnemyRoletName, txtMyContent, txtEnemyContent;
  // RankNames and RankIcons are read with one index, in the order of PVP::kSides; RankObj is only
  // switched on or off.
  std::vector<engine::Ref<engine::Object>> RankObj;
  std::vector<engine::Ref<engine::Text>> RankNames;
  std::vector<engine::Ref<engine::Image>> RankIcons;
  // Place i shows role i of its team.
  std::vector<engine::Ref<UICommonVSItem>> MyItemArr, EnemyItemArr;
  PlayerNameFactory::Holder playerNameBase_, otherPlayerNameBase_;

  DESCRIBE(UICommonVSLayer, BaseDialogLayer,
           FIELDS(bg, TranMyRole, TranEnemyRole, PlayerNameRoot, EnemyPlayerNameRoot, txtMyRoleName,
                  txtEnemyRoletName, txtMyContent, txtEnemyContent, RankObj, RankNames, RankIcons, MyItemArr,
                  EnemyItemArr))
};

}  // namespace Game
