#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/people/social_events.h"
#include "social/person_cells.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Somebody, and what the player can do with him: follow him, play against him, watch him. What is possible
/// right now stands on the large button; the others tell why they are not.
class UISocialInfo : public BaseDialogLayer {
 public:
  static constexpr auto kSocial = DialogExtra::kPerson;

  void OnEnter(const IntentPtr& intent) override;

  void OnInfoClicked();
  void OnFollowClicked();
  void OnUnfollowClicked();
  void OnChallengeClicked();
  void OnWatchClicked();
  void OnPeakClicked();
  // He has asked to be a friend.
  void OnAcceptClicked();
  void OnRefuseClicked();
  void OnIgnoreButtonClicked();
  void OnClose() { CloseSelf(); }

 private:
  void Draw();
  void OnUpdateSocialEvent(const SocialModel::Social& social);
  void OnChanged(int userId);

  SocialModel::Social _social;
  engine::Ref<::Game::UISocialItem> UISocialItem;
  engine::Ref<engine::Image> RelationSign;
  engine::Ref<engine::Text> RelationTxt, SignTxt, ChallengeButtonTxt;
  // One of the first three is large; the others stand below, where they are possible.
  engine::Ref<engine::Object> FollowButton, ChallengeButton, WatchButton, SmallChallenge, SmallWatch,
      NoChallenge, UnfollowButton;

  DESCRIBE(UISocialInfo, BaseDialogLayer,
           FIELDS(UISocialItem, RelationSign, RelationTxt, SignTxt, ChallengeButtonTxt, FollowButton,
                  ChallengeButton, WatchButton, SmallChallenge, SmallWatch, NoChallenge, UnfollowButton),
           METHODS(OnInfoClicked, OnFollowClicked, OnUnfollowClicked, OnChallengeClicked, OnWatchClicked,
                   OnPeakClicked, OnAcceptClicked, OnRefuseClicked, OnIgnoreButtonClicked, OnClose),
           EVENTS(OnUpdateSocialEvent, kSocialChanged, OnChanged, kSocialStateChanged, OnChanged,
                  kRelationshipChanged, OnChanged, kSocialContentChanged))
};

}  // namespace Game
