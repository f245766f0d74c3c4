#pragma once

#include <string>

#include "engine/ui/input_field.h"
#include "foundation/extra.h"
#include "model/battles/fighting_a_duel.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/lineup_board.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Game {

/// One half of the dialog below: a player, how he did, and what he played.
class DuelSide : public engine::Component {
 public:
  void Show(const Protocol::FightingADuel& duel, bool publisher);
  /// The record is seen from here.
  void Select(bool selected);
  int UserId() const { return id_; }
  void OnDestroy() override;

 private:
  int id_ = 0;
  engine::Ref<engine::Object> HeadTrans, PlayerNameRoot, ImageBg, Won, Lost, Watching, Tap;
  engine::Ref<LineupBoard> Board;
  engine::Ref<PlayerAvatar> avatar_;
  PlayerNameFactory::Holder name_;

  DESCRIBE(DuelSide, engine::Component,
           FIELDS(HeadTrans, PlayerNameRoot, ImageBg, Won, Lost, Watching, Tap, Board))
};

/// A battle that is over: who won, and with what. It can be watched from either side, and shared.
class UIFriendWatchTvDialogLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<FightingADuelModel::Duel> kFightingInfo{"FightingInfo"};
  static constexpr Extra<int> kOnlookerUserId{"OnlookerUserId"};

  void OnEnter(const IntentPtr& intent) override;

  void OnClickSelectTeamA() { Select(TeamA, TeamB); }
  void OnClickSelectTeamB() { Select(TeamB, TeamA); }
  void OnClickWatchTv();
  void OnShareClicked();
  void OnGenerateLinkButtonClicked();
  void OnShareMomentButtonClicked();
  void OnClickClose() { CloseSelf(); }

 private:
  void Select(engine::Ref<DuelSide>& side, engine::Ref<DuelSide>& other);

  FightingADuelModel::Duel fightingADuel;
  int userID = 0;  // from whose side it is watched
  double clickTVTime = -1000;
  engine::Ref<DuelSide> TeamA, TeamB;  // the one who looks on is the first, if he has played
  engine::Ref<engine::Text> TextInfo, TextTime, TextDay;
  engine::Ref<engine::Object> ShareButtonObj, ShareOptionsObj, WatchButton;

  DESCRIBE(UIFriendWatchTvDialogLayer, BaseDialogLayer,
           FIELDS(TeamA, TeamB, TextInfo, TextTime, TextDay, ShareButtonObj, ShareOptionsObj, WatchButton),
           METHODS(OnClickSelectTeamA, OnClickSelectTeamB, OnClickWatchTv, OnShareClicked,
                   OnGenerateLinkButtonClicked, OnShareMomentButtonClicked, OnClickClose))
};

/// Takes the code of a battle that somebody has shared.
class UIWatchVideoLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<std::string> kCode{"Code"};

  void OnEnter(const IntentPtr& intent) override;
  void OnEndEdit(const std::string& text);
  void OnConfirmClicked();
  void OnClose() { CloseSelf(); }

  /// The first line that is no remark: a shared text has the code below who played.
  static std::string TrimAdditionalInformation(const std::string& src);
  struct Code {
    int userId = 0;
    std::string battleId;
    int vsUserId = 0;
  };
  static bool Parse(const std::string& src, Code& code);

 private:
  double _clickTime = -1000;
  engine::Ref<engine::InputField> CodeInputField;

  DESCRIBE(UIWatchVideoLayer, BaseDialogLayer, FIELDS(CodeInputField),
           METHODS(OnEndEdit, OnConfirmClicked, OnClose))
};

}  // namespace Game
