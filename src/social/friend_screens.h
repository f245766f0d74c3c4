#pragma once

#include <string>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/list_view.h"
#include "foundation/extra.h"
#include "model/people/social_events.h"
#include "social/person_cells.h"
#include "ui/parts/tab_bars_layer.h"

// Friends, recent rivals and those who would like to be friends, in one list.

namespace Game {

/// A line of the list: two of them side by side.
class UIFriendGroupItem : public engine::Component {
 public:
  void Init(int startIndex, int length);

 private:
  std::vector<engine::Ref<UIFriendItem>> Friends;

  DESCRIBE(UIFriendGroupItem, engine::Component, FIELDS(Friends))
};

/// The list itself. It follows FriendModel.
class FriendList : public engine::Component {
 public:
  void Start() override { Show(true); }

 private:
  void OnRefreshFriendEvent(FriendModel::EnumOpt opt, FriendModel::EnumFriendType type,
                            const FriendModel::Friend& one);
  void Show(bool reset);

  engine::Ref<engine::ListView> LoopListView;
  engine::Ref<engine::Object> EmptyListObj;

  DESCRIBE(FriendList, engine::Component, FIELDS(LoopListView, EmptyListObj),
           EVENTS(OnRefreshFriendEvent, kFriendChanged))
};

/// The list as a screen, with the ways to somebody new.
class UIFriendLayer : public TitledLayer {
 public:
  std::string TopBarTitle() override;
  bool OnViewWillDismiss() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;

  void OnCopyClicked();
  void OnSearchClicked();
  void OnFightClicked();

 private:
  engine::Ref<engine::Object> Content;  // over the list
  engine::Ref<engine::Text> IDTxt;
  engine::Ref<engine::Image> Myself;  // the player's hero
  engine::Ref<IUIView> search_;

  DESCRIBE(UIFriendLayer, TitledLayer, FIELDS(Content, IDTxt, Myself),
           METHODS(OnCopyClicked, OnSearchClicked, OnFightClicked))
};

/// What friends post, and the list beside it. Leaving the posts asks first while the player's own challenge
/// waits there.
class UIFriendMainLayer : public UITabBarsLayer {
 public:
  enum TabType { Moments, Friends };

  std::string TopBarTitle() override;
  IUIView* InitTabView(int tabIndex) override;
  bool OnTabBarPreSelected(UITabEntry& entry) override;
  void OnTabSelected(UITabEntry& entry) override;
  bool OnViewWillDismiss() override;
  void OnEnter(const IntentPtr& intent) override;

 private:
  void ShowNumbers();

  engine::Ref<engine::Object> FriendsPage, redPoint;
  engine::Ref<engine::Text> TxtFriendInfo;

  DESCRIBE(UIFriendMainLayer, UITabBarsLayer, FIELDS(FriendsPage, redPoint, TxtFriendInfo),
           EVENTS(ShowNumbers, kFriendsOnline, ShowNumbers, kFriendChanged))
};

/// One of them, and what the player can do with him.
class UIFriendInfo : public BaseDialogLayer {
 public:
  static constexpr Extra<FriendModel::Friend> kFriend{"Friend"};

  void OnEnter(const IntentPtr& intent) override;

  void OnInfoClicked();
  void OnDeleteClicked();
  void OnWatchClicked();
  void OnChallengeClicked();
  void OnAddClicked();
  void OnIgnoreClicked();
  void OnPeakClicked();
  void OnRefuseClicked() { Answer(false); }
  void OnAcceptClicked() { Answer(true); }
  void OnClose() { CloseSelf(); }

 private:
  void Draw();
  void Answer(bool accept);
  void OnRefreshFriendEvent(FriendModel::EnumOpt opt, FriendModel::EnumFriendType type,
                            const FriendModel::Friend& one);

  FriendModel::Friend friend_;
  engine::Ref<::Game::UIFriendItem> UIFriendItem;
  engine::Ref<engine::Object> ApplyObj, RecommendObj, FriendObj;  // by kind: what can be done
  engine::Ref<engine::Object> WatchButton, FightingObj;           // one of them
  engine::Ref<engine::Image> ImgHeart;
  engine::Ref<engine::Text> TxtAttention;

  DESCRIBE(UIFriendInfo, BaseDialogLayer,
           FIELDS(UIFriendItem, ApplyObj, RecommendObj, FriendObj, WatchButton, FightingObj, ImgHeart,
                  TxtAttention),
           METHODS(OnInfoClicked, OnDeleteClicked, OnWatchClicked, OnChallengeClicked, OnAddClicked,
                   OnIgnoreClicked, OnPeakClicked, OnRefuseClicked, OnAcceptClicked, OnClose),
           EVENTS(OnRefreshFriendEvent, kFriendChanged))
};

}  // namespace Game
