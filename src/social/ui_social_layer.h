#pragma once

#include <string>
#include <vector>

#include "engine/ui/input_field.h"
#include "model/people/social_events.h"
#include "net/connection_events.h"
#include "social/person_cells.h"
#include "ui/parts/paged_view.h"
#include "ui/parts/tab_bars_layer.h"

namespace Game {

/// A line of a social list: two of them side by side.
class UISocialGroupItem : public engine::Component {
 public:
  std::vector<engine::Ref<UISocialItem>> Socials;

  DESCRIBE(UISocialGroupItem, engine::Component, FIELDS(Socials))
};

/// One of the player's social lists. It asks for the newest state once; pulling it down asks again.
class UISocialBaseView : public IUIView {
 public:
  void OnEnter(const BundlePtr& bundle) override;

 private:
  void OnChanged(SocialModel::SocialType type);
  void OnNews();  // whoever comes while the list is open has been seen
  void ShowTotal();
  void OnReconnected() { Socials->Renew(); }
  const SocialModel::Socials& List() const;

  bool is_built_ = false;
  SocialModel::SocialType Type{};
  std::string TotalItemsFormat;  // language key of "... {0}"
  engine::Ref<PagedView> Socials;
  engine::Ref<engine::Text> TotalTxt;

  DESCRIBE(UISocialBaseView, IUIView, FIELDS(Type, TotalItemsFormat, Socials, TotalTxt),
           EVENTS(OnChanged, kSocialAdded, OnChanged, kSocialRemoved, OnChanged, kSocialsRefreshed, ShowTotal,
                  kMoreSocialsLoaded, OnNews, kSocialMarksChanged, OnReconnected, kReconnected))
};

/// Finds a player by his number, to follow him.
class UISocialSearch : public UIView<UISocialSearch> {
 public:
  static constexpr std::string_view kViewPath = LayerType::UI_Lobby_Socail_Search_Layer;

  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override { Reset(); }
  void OnSearchClicked();
  void OnFollowClicked();
  void OnCloseClicked();

 private:
  void OnSearchSocialEvent(engine::Args found);
  void Reset();
  /// Shows whom it found, or that nobody is there yet.
  void SetSocialItemActive(bool active);
  /// The number typed; 0 when there is nobody to look for, after saying why.
  static int CheckID(const std::string& text);

  int userId_ = 0;  // who was found
  engine::Ref<engine::InputField> IDInputField;
  engine::Ref<UISocialItem> SocialItem;
  engine::Ref<engine::Object> FollowObj, Nobody;

  DESCRIBE(UISocialSearch, IUIView, FIELDS(IDInputField, SocialItem, FollowObj, Nobody),
           METHODS(OnSearchClicked, OnFollowClicked, OnCloseClicked),
           EVENTS(OnSearchSocialEvent, kSocialFound, Reset, kFollowAnswered))
};

/// Whom the player follows, his followers, recent rivals and visitors. From here he looks for others and
/// meets somebody by password.
class UISocialLayer : public UITabBarsLayer {
 public:
  std::string TopBarTitle() override;
  IUIView* InitTabView(int tabIndex) override;
  void OnTabSelected(UITabEntry& entry) override;
  void OnEnter(const IntentPtr& intent) override;
  void OnResume() override;

  void OnFightClicked();
  void OnSearchClicked();
  void OnCopyClicked();

 private:
  void ShowMarks();

  engine::Ref<engine::Text> IDTxt;
  engine::Ref<engine::Image> Myself;               // the player's hero, below the tabs
  std::vector<engine::Ref<engine::Object>> Marks;  // of the tabs: news
  engine::Ref<UISocialSearch> _socialSearch;

  DESCRIBE(UISocialLayer, UITabBarsLayer, FIELDS(IDTxt, Myself, Marks),
           METHODS(OnFightClicked, OnSearchClicked, OnCopyClicked),
           EVENTS(ShowMarks, kSocialMarksChanged, ShowMarks, kSocialsRefreshed))
};

}  // namespace Game
