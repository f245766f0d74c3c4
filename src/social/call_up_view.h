#pragma once

#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/list_view.h"
#include "model/people/social_events.h"
#include "net/connection_events.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/ui_view.h"

namespace Game {

struct Cfg_Item_JsonData;

/// A part of a gift. Its template follows from the kind of the item.
class UIFriendCallupRewardItem : public engine::Component {
 public:
  void Init(const Cfg_Item_JsonData& item, int num);
  void OnItemClicked();

 private:
  const Cfg_Item_JsonData* _item = nullptr;
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Text> Num;    // of coins
  engine::Ref<engine::Image> Face;  // the player himself, in a frame that he could have

  DESCRIBE(UIFriendCallupRewardItem, engine::Component, FIELDS(Icon), OPTIONAL(Num, Face),
           METHODS(OnItemClicked))
};

/// A gift, how far it is, and the way to take it.
class UIFriendCallupTaskItem : public engine::Component {
 public:
  void SetCallupAward(const CallupModel::CallUpAward& award);
  void OnItemClicked();

 private:
  void CreateAwards(int awardId);

  int awardIndexId_ = 0;
  engine::Ref<engine::Button> RewardButton;
  engine::Ref<engine::Object> RewardsTrans, CompletedObj, CollectedObj;
  engine::Ref<engine::Text> Description, ProgressTxt;
  engine::Ref<engine::Image> Progress;

  DESCRIBE(UIFriendCallupTaskItem, engine::Component,
           FIELDS(RewardButton, RewardsTrans, CompletedObj, CollectedObj, Description, ProgressTxt, Progress),
           METHODS(OnItemClicked))
};

/// Who has brought the player; the way to tell as long as nobody has.
class UIFriendCallupFollowItem : public engine::Component {
 public:
  void SetCallupPlayer(const CallupModel::CallUpRole& player);
  void OnAddClicked();

 private:
  engine::Ref<engine::Object> Somebody, AddButton, WaitingObj, ActivatedObj;
  engine::Ref<engine::Image> Face;
  engine::Ref<engine::Text> NameTxt, WinNumTxt;

  DESCRIBE(UIFriendCallupFollowItem, engine::Component,
           FIELDS(Somebody, AddButton, WaitingObj, ActivatedObj, Face, NameTxt, WinNumTxt),
           METHODS(OnAddClicked))
};

/// Somebody whom the player has brought, or who wants to be.
class UIFriendCallupItem : public engine::Component {
 public:
  enum Operation { AGREE, REFUSE };  // of request 1959

  void SetCallupPlayer(const CallupModel::CallUpRole& player);
  void OnOperationClicked(int operation);

 private:
  int userId_ = 0;
  engine::Ref<engine::Object> ApplyObj, ActivatedObj;
  engine::Ref<engine::Image> Face;
  engine::Ref<engine::Text> NameTxt, WinNumTxt;

  DESCRIBE(UIFriendCallupItem, engine::Component, FIELDS(ApplyObj, ActivatedObj, Face, NameTxt, WinNumTxt),
           METHODS(OnOperationClicked))
};

/// Who has brought whom, and the gifts for that. Always shows what CallupModel knows.
class UIFriendCallup : public UIView<UIFriendCallup> {
 public:
  static constexpr std::string_view kViewPath = LayerType::FriendCallup;

  void OnEnter(const BundlePtr& bundle) override;
  static void OnTipsClicked();
  void OnCloseClicked() { Object().SetActive(false); }
  static void OnAutoUnlockInfoClicked();

 private:
  void Show();
  void Ask();  // also after a lost connection: somebody may have answered meanwhile
  void OnBindingChanged(int userId, bool isUp, CallupModel::BindState state);

  std::vector<engine::Ref<UIFriendCallupTaskItem>> TaskItems;
  engine::Ref<UIFriendCallupFollowItem> CallupFollowItem;
  engine::Ref<engine::ListView> Followers;
  engine::Ref<engine::Object> Nobody, TimesLeft;

  DESCRIBE(UIFriendCallup, IUIView, FIELDS(TaskItems, CallupFollowItem, Followers, Nobody, TimesLeft),
           METHODS(OnTipsClicked, OnCloseClicked, OnAutoUnlockInfoClicked),
           EVENTS(Show, kCallupKnown, Show, kCallupAdded, Show, kCallupAwardCollected, Show, kBindingChanged,
                  Show, kCallupChanged, Show, kCallupEnded, OnBindingChanged, kBindingChanged, Ask,
                  kReconnected))
};

/// The player says who has brought him.
class UIFriendAddCallupLayer : public BaseDialogLayer {
 public:
  void OnOKClicked();
  void OnCloseClicked() { CloseSelf(); }
  /// The number typed; 0 when it leads to nobody.
  static int CheckID(const std::string& text);

 private:
  engine::Ref<engine::InputField> IDInputField;

  DESCRIBE(UIFriendAddCallupLayer, BaseDialogLayer, FIELDS(IDInputField),
           METHODS(OnOKClicked, OnCloseClicked))
};

/// How long somebody still counts as brought by the player.
class UIFriendCallupCountDownItem : public engine::Component {
 public:
  void SetCallupPlayer(const CallupModel::CallUpRole& player);

 private:
  engine::Ref<engine::Text> NameTxt, CountDownTxt;

  DESCRIBE(UIFriendCallupCountDownItem, engine::Component, FIELDS(NameTxt, CountDownTxt))
};

class UIFriendCallupAutoUnlockLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;

 private:
  engine::Ref<engine::Object> ListTrans;

  DESCRIBE(UIFriendCallupAutoUnlockLayer, BaseDialogLayer, FIELDS(ListTrans))
};

}  // namespace Game
