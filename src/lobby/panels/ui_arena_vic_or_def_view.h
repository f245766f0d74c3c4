#pragma once

#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/battles/arena_events.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// What the victories of a run earn so far; a tap tells it in full.
class UIArenaAwardPreview : public engine::Component {
 public:
  void OnInit(int winNum);
  void OnClickAward();

 private:
  engine::Ref<engine::Text> TextTitle, TextBottonDes;
  engine::Ref<engine::Image> ImgAwardIcon, ImgExtraIcon;
  std::string _awardDesTitle, _awardDesContent;

  DESCRIBE(UIArenaAwardPreview, engine::Component,
           FIELDS(TextTitle, TextBottonDes, ImgAwardIcon, ImgExtraIcon), METHODS(OnClickAward))
};

/// The player's run in the arena: a star for each victory, a heart for each defeat that is still allowed.
/// Without a run, how many he has won this month.
class UIArenaVicOrDefView : public UIView<UIArenaVicOrDefView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::UI_Lobby_VicOrDef_ViewLayer;

  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override;
  void FullUI() { Refresh(); }

 private:
  void OnRsp1441() { Refresh(); }
  void Refresh();
  /// What the last battle has brought appears before his eyes.
  static void Pop(engine::Object& mark, float from, float over);

  inline static size_t shownWins_ = 0, shownLosses_ = 0;  // on the last visit
  engine::Ref<engine::Object> StarChangeObj, WinBgObj, VictoryEffect, DefeatEffect;
  engine::Color DefaulColor, HighlightColor;
  std::vector<engine::Ref<engine::Object>> HighlightVictories, HighlightDefeats;
  std::vector<engine::Ref<engine::Text>> HighlightVictoriesTxt, HighlightDefeatsTxt;
  engine::Ref<engine::Text> WinTitleTxt, WinNumTxt, RunTxt;
  engine::Ref<UIArenaAwardPreview> AwardPreview;

  DESCRIBE(UIArenaVicOrDefView, IUIView,
           FIELDS(StarChangeObj, WinBgObj, DefaulColor, HighlightColor, HighlightVictories, HighlightDefeats,
                  HighlightVictoriesTxt, WinTitleTxt, WinNumTxt, AwardPreview),
           OPTIONAL(VictoryEffect, DefeatEffect, HighlightDefeatsTxt, RunTxt),
           EVENTS(OnRsp1441, kArenaTold, OnRsp1441, kDraftEntryBought, OnRsp1441, kDraftRunEnded))
};

}  // namespace Game
