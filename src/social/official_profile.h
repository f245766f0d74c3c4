/*
 * Declares a dialog that shows an official writer's name, avatar and description, handed over as
 * one OfficialIDProfile through the layer's intent.
 */
#pragma once

#include <string>

#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/player_avatar.h"

namespace Game {

/// Who of the company has written a post.
class UIOfficialCircleProfileLayer : public BaseDialogLayer {
 public:
  struct OfficialIDProfile {
    std::string Name, Avatar, Description;
  };
  // Writer and reader share this typed key, so the profile goes in and comes out as the same type.
  static constexpr Extra<OfficialIDProfile> kOfficialIDProfile{"OfficialIDProfile"};

  static void ShowOfficialIDProfile(OfficialIDProfile profile);

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClose() { CloseSelf(); }

 private:
  engine::Ref<engine::Text> Name, Description;
  engine::Ref<engine::Object> AvatarTrans;
  // Made in OnEnter and may stay empty; OnExit recycles it if it is there.
  engine::Ref<PlayerAvatar> _playerAvatar;

  DESCRIBE(UIOfficialCircleProfileLayer, BaseDialogLayer, FIELDS(Name, Description, AvatarTrans),
           METHODS(OnClose))
};

}  // namespace Game
