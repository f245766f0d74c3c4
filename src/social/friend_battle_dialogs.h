#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "foundation/extra.h"
#include "model/people/social_events.h"
#include "net/connection_events.h"
#include "social/person_cells.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/lineup_board.h"

// The way to a battle that two players arrange, dialog by dialog.

namespace Game {

// What the messages about invitations and shared passwords say.
enum { kAsk = 1, kTakeBack };
enum { kAccept = 1, kRefuse };
enum { kEnter = 1, kLeave };

/// Base of those in which the two face each other, most of them while a clock runs.
class FacingDialog : public BaseDialogLayer {
 protected:
  /// Whoever is not known stays a shadow.
  void ShowFaces(int otherId, const std::string& otherName);
  void StartClock(int seconds);  // shows them down to 0, then the time is over
  virtual void OnTimeOver() {}

 private:
  engine::Routine RunClock(int seconds);

  engine::Ref<engine::Image> MyFace, TheirFace;
  engine::Ref<engine::Text> MyName, TheirName, TextTime;
  engine::RoutineHandle clock_;

  DESCRIBE(FacingDialog, BaseDialogLayer, FIELDS(MyFace, TheirFace, MyName, TheirName), OPTIONAL(TextTime))
};

/// The challenge is out: will he come?
class UIFriendSendFightDialogLayer : public FacingDialog {
 public:
  static constexpr Extra<int> kFriendID{"friendID"};
  static constexpr Extra<std::string> kFriendName{"friendName"};

  void OnEnter(const IntentPtr& intent) override;
  void OnCancelClicked();
  void OnArrived() { hasArrived_ = true; }

 private:
  void OnTimeOver() override;
  void OnFriendFight(FriendModel::EnumFriendMode mode, FriendModel::EnumFriendFight status, int userId,
                     const std::string& name);
  void OnConnectionLost();

  int friendID_ = 0;
  bool hasArrived_ = false;
  engine::Ref<engine::Text> TextMsg;

  DESCRIBE(UIFriendSendFightDialogLayer, FacingDialog, FIELDS(TextMsg), METHODS(OnCancelClicked),
           EVENTS(OnFriendFight, kFriendFight, OnConnectionLost, kConnectionLost))
};

/// Somebody challenges the player.
class UIFriendReceiveFightDialogLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<int> kFriendID{"friendID"};
  static constexpr Extra<std::string> kAvatarId{"avatarId"};
  static constexpr Extra<std::string> kFriendName{"friendName"};

  void OnEnter(const IntentPtr& intent) override;
  void OnAcceptClicked();
  void OnRefuseClicked();

 private:
  void OnFriendFight(FriendModel::EnumFriendMode mode, FriendModel::EnumFriendFight status, int userId,
                     const std::string& name);

  int friendID_ = 0;
  engine::Ref<engine::Image> Face;
  engine::Ref<engine::Text> NickNameTxt, TextMsg;

  DESCRIBE(UIFriendReceiveFightDialogLayer, BaseDialogLayer, FIELDS(Face, NickNameTxt, TextMsg),
           METHODS(OnAcceptClicked, OnRefuseClicked), EVENTS(OnFriendFight, kFriendFight))
};

/// Which lineup goes on? A smaller choice than TeamLineupChooseDialog; what is on stays as it is.
class UIFriendLineupDialogLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<int> kFriendID{"friendID"};
  static constexpr Extra<int> kBattleTypeKey{"battleTypeKey"};
  static constexpr Extra<std::function<void(int)>> kOnSelectedLineupAction{"OnSelectedLineupAction"};
  static constexpr Extra<std::function<void(int)>> kOnRefusedFightingAction{"OnRefusedFightingAction"};

  void OnEnter(const IntentPtr& intent) override;
  void OnToggled(engine::Toggle* toggle);
  void OnFightClicked();
  void OnRefuseClicked();

 private:
  void Show(int lineup);
  void OnFriendFight(FriendModel::EnumFriendMode mode, FriendModel::EnumFriendFight status);

  int friendID_ = 0, battleType_ = 0;
  std::function<void(int)> select_, refuse_;
  std::vector<engine::Ref<engine::Toggle>> Toggles;  // one for each lineup
  engine::Ref<LineupBoard> Board;
  engine::Ref<engine::Text> TeamLineupAvgMpTxt;

  DESCRIBE(UIFriendLineupDialogLayer, BaseDialogLayer, FIELDS(Toggles, Board, TeamLineupAvgMpTxt),
           METHODS(OnToggled, OnFightClicked, OnRefuseClicked), EVENTS(OnFriendFight, kFriendFight))
};

/// The player has chosen his lineup, the other one has not yet.
class UIFriendLineupWaitDialogLayer : public FacingDialog {
 public:
  static constexpr Extra<int> kFriend{"friend"};
  static constexpr Extra<std::function<void(int)>> kOnRefusedFightingAction{"OnRefusedFightingAction"};
  static constexpr Extra<std::function<void(int)>> kOnCanceledFightingAction{"OnCanceledFightingAction"};
  static constexpr Extra<std::string> kFriendName{"friendName"};

  void OnEnter(const IntentPtr& intent) override;
  void OnRefuseClicked();

 private:
  void OnTimeOver() override;
  void OnFriendFight(FriendModel::EnumFriendMode mode, FriendModel::EnumFriendFight status, int userId,
                     const std::string& name);

  int friendID_ = 0;
  std::function<void(int)> refuse_, cancel_;
  engine::Ref<engine::Text> ContentTxt;

  DESCRIBE(UIFriendLineupWaitDialogLayer, FacingDialog, FIELDS(ContentTxt), METHODS(OnRefuseClicked),
           EVENTS(OnFriendFight, kFriendFight))
};

/// Six digits that two players have agreed on.
class UIFriendGroupPassWordDialogLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnTyped();
  void OnMatchClicked();
  void OnClose() { CloseSelf(); }

 private:
  engine::Ref<engine::InputField> InputField;                // unseen, over the boxes
  std::vector<engine::Ref<engine::Text>> ContentInputField;  // a digit each
  std::vector<engine::Ref<engine::Object>> Carets;           // below the next one
  engine::Ref<engine::Object> Boxes;

  DESCRIBE(UIFriendGroupPassWordDialogLayer, BaseDialogLayer,
           FIELDS(InputField, ContentInputField, Carets, Boxes), METHODS(OnTyped, OnMatchClicked, OnClose))
};

/// Nobody else knows the password yet.
class UIFriendSendPwdWaitDialogLayer : public FacingDialog {
 public:
  static constexpr Extra<int> kFriendPwd{"friendPwd"};
  static constexpr Extra<int> kStopTime{"stopTime"};

  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;
  void OnExit() override;
  void OnCopyClicked();
  void OnCancelClicked();

 private:
  void OnTimeOver() override;

  int password_ = 0;
  bool over_ = false;
  engine::Ref<engine::Text> TextMsg;

  DESCRIBE(UIFriendSendPwdWaitDialogLayer, FacingDialog, FIELDS(TextMsg),
           METHODS(OnCopyClicked, OnCancelClicked))
};

/// Two who know the same password have met. One of them challenges the other.
class UIFriendGroupMatchingDialogLayer : public FacingDialog {
 public:
  static constexpr Extra<FriendModel::Friend> kFriend{"friend"};
  static constexpr Extra<int> kPwd{"pwd"};

  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;
  void OnExit() override;
  void OnBattleClicked();
  void OnCancelClicked();

 private:
  engine::Routine AskWhatHeDoes();
  void ShowDoing();
  void OnRefreshPwdFriend(const FriendModel::Friend& one);

  FriendModel::Friend friend_;
  int password_ = 0;
  engine::Ref<DoingLine> Doing;

  DESCRIBE(UIFriendGroupMatchingDialogLayer, FacingDialog, FIELDS(Doing),
           METHODS(OnBattleClicked, OnCancelClicked), EVENTS(OnRefreshPwdFriend, kPasswordFriendChanged))
};

}  // namespace Game
