#pragma once

#include <array>

#include "engine/ui/image.h"
#include "engine/ui/polygon.h"
#include "engine/ui/text.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

struct Cfg_Hero_JsonData;

/// Who a hero is, and what he is good at.
class UIHeroDetailStoryView : public UIView<UIHeroDetailStoryView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::UI_Lobby_Hero_Story_View;

  void OnEnter(const BundlePtr& bundle) override;

  /// "S" to "E"; also for abilities that there are not.
  static std::string AbilityLevel(int value);

 private:
  void DrawAbility(const Cfg_Hero_JsonData& hero);

  engine::Ref<engine::Text> Description, Camp, Birthday, Aligment, Str, Int, Dex, Wis, Con, Ext;
  engine::Ref<engine::Image> CampIcon, Figure;
  engine::Ref<engine::Polygon> UIAbilityModel;

  DESCRIBE(UIHeroDetailStoryView, IUIView,
           FIELDS(Description, Camp, Birthday, Aligment, Str, Int, Dex, Wis, Con, Ext, CampIcon, Figure,
                  UIAbilityModel))
};

}  // namespace Game
