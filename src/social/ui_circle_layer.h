#pragma once

#include <string>
#include <vector>

#include "model/people/social_events.h"
#include "model/player/red_point_events.h"
#include "net/connection_events.h"
#include "ui/parts/paged_view.h"
#include "ui/parts/tab_bars_layer.h"

namespace Game {

/// The posts of one circle. It asks for the newest ones whenever it is shown.
class UIMomentsLayer : public IUIView {
 public:
  void OnEnter(const BundlePtr& bundle) override;
  void OnResume() override;
  void OnDestroy() override;

 private:
  MomentModel::Moments& List() const;
  void OnRefreshed(MomentModel::CircleType circle);
  void OnChanged(MomentModel::CircleType circle);
  /// The player's new post unfolds at the top.
  void OnAddMomentEvent(MomentModel::CircleType circle);
  void OnSearchSocialEvent(engine::Args found);
  void OnReconnected() { Moments->Renew(); }  // posts may have come meanwhile
  /// The marks behind the names, in one request for all.
  void OnReqPlayerNameProto() const;

  MomentModel::CircleType Type{};
  engine::Ref<PagedView> Moments;

  DESCRIBE(UIMomentsLayer, IUIView, FIELDS(Type, Moments),
           EVENTS(OnRefreshed, kMomentsRefreshed, OnChanged, kMoreMomentsLoaded, OnAddMomentEvent,
                  kMomentAdded, OnChanged, kMomentRemoved, OnSearchSocialEvent, kSocialFound, OnReconnected,
                  kReconnected))
};

/// Home of the posts: a tab for each circle. From here the player posts something himself, challenges
/// everybody or exchanges cards.
class UICircleLayer : public UITabBarsLayer {
 public:
  /// Where cards are exchanged from: a template that fills its place of 332 x 186.
  static constexpr std::string_view kExchangePanel = "UI_Circle_Exchange_Panel";

  std::string TopBarTitle() override;
  bool OnViewWillDismiss() override;
  IUIView* InitTabView(int tabIndex) override;
  bool OnTabBarPreSelected(UITabEntry& entry) override;
  void OnTabSelected(UITabEntry& entry) override;
  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;

  void OnPostMomentButtonClicked();
  void OnPostDuelClicked();
  void OnOpenWebViewClicked();

 private:
  void ShowMarks();
  void CheckShowOpenWebViewButton();

  std::vector<engine::Ref<engine::Object>> redPoints;  // by circle
  engine::Ref<engine::Image> Myself;                   // the player's hero, who has something to say
  engine::Ref<engine::Object> Owl;                     // goes over to a list that is empty
  engine::Ref<engine::Object> ExchangeTrans;
  engine::Ref<engine::Object> BtnOpenWebView;
  engine::Ref<engine::Text> OpenWebViewButtonTxt;

  DESCRIBE(UICircleLayer, UITabBarsLayer,
           FIELDS(redPoints, Myself, Owl, ExchangeTrans, BtnOpenWebView, OpenWebViewButtonTxt),
           METHODS(OnPostMomentButtonClicked, OnPostDuelClicked, OnOpenWebViewClicked),
           EVENTS(ShowMarks, kCircleMarksChanged, ShowMarks, kMomentsRefreshed, ShowMarks, kMarksChanged,
                  ShowMarks, kMomentAdded, ShowMarks, kMomentRemoved))
};

}  // namespace Game
