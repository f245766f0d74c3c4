#pragma once

#include <array>
#include <vector>

#include "arena/draft/draft_card.h"
#include "arena/draft/ui_peak_timer.h"
#include "arena/peak_controller.h"
#include "engine/graphics/canvas.h"
#include "foundation/recycle_asset.h"
#include "model/cards/card_detail.h"
#include "model/cards/card_model.h"

namespace Game {

/// The first half of a draft: both sides take turns in picking cards from one pool. The left side is the
/// player's. Whoever waits sits in the dark.
class UIPeakStage1View : public RecycleAsset {
 public:
  void Start() override;
  void OnDestroy() override;

  void OnClickOK();
  void OnCliCkSwitchSkin();
  void OnClickCloseSkillIcon();

  /// The place of a card in the pool, for whatever flies from there; none when nobody shows it.
  DraftCard* Find(int cardId) const;

 private:
  struct Timing {
    float grow = 0.8f, step = 0.4f, wait_scale = 0.65f, thinking = 9.5f;
  };

  void CreateCardList();
  void ShowLastHeroes();  // of both players: who comes back finds them on their sides
  engine::Routine PlayIntro(bool isFirst);
  /// What was told before this view stood.
  void ShowLastLook();
  void RefreshTimer(int cdTime);
  void SetTurn(bool animated);
  /// What fits his team, and who has what.
  void RefreshCards(bool animated);
  void OnClickHeroIcon(DraftCard* card);
  void OnClickSkillIcon(int skillID, int heroLv, int talentID);
  void Mark(DraftCard* card, int userId);
  void ShowCardDetail(int id, int userId, int skinID);
  bool ShowHero(int id, int userId, int skinID);
  void ShowSkills(const PeakModel::PeakCard& card, int skinID);
  void ShowSkillIcons(const PeakModel::PeakCard& card);
  void ShowBigCard(engine::Object& holder, const CardDetailPtr& detail);
  std::vector<int> OwnedSkins() const;

  void OnRsp1471();
  void OnRsp1472();
  void OnRsp1473();
  void OnRsp1475();

  engine::Ref<engine::CanvasGroup> TimerCanvasGrp;
  engine::Ref<engine::Text> TextTimerTitle;
  engine::Color DefaultColor, CustomColor;  // of the title: his turn, his rival's
  engine::Ref<UIPeakTimerogerss> PeakTimerogerss;
  engine::Ref<engine::Object> LeftHeroFx, RightHeroFx;  // the light is on
  engine::Ref<engine::Image> LeftDark, RightDark;       // or out
  engine::Ref<engine::Image> ImageLeftHero, ImageRightHero;
  engine::Ref<engine::Text> TextLeftHeroName, TextLeftHeroCareer, TextRightHeroName, TextRightHeroCareer;
  engine::Ref<engine::Object> LeftRibbon, RightRibbon, LeftCard, RightCard, LeftPanelSkill, LeftTouchMask;
  engine::Ref<engine::Button> BtnSwitchSkin, BtnOk;
  std::vector<engine::Ref<DraftCard>> TranHeroCardList, TranEquipCardList, TranItemCardList;

  std::vector<engine::Ref<DraftCard>> _cardIcons;  // all of them
  engine::Ref<DraftCard> _lastSelectCard;
  bool _isHeroCardAnimPlaying = false;
  bool isTaking_ = false;                        // until the server has answered
  std::shared_ptr<const HeroCard> _curHeroCard;  // whose skills are listed
  int _curSkinID = 0;
  Timing timing_;

  DESCRIBE(UIPeakStage1View, RecycleAsset,
           FIELDS(TimerCanvasGrp, TextTimerTitle, DefaultColor, CustomColor, PeakTimerogerss, LeftHeroFx,
                  RightHeroFx, LeftDark, RightDark, ImageLeftHero, ImageRightHero, TextLeftHeroName,
                  TextLeftHeroCareer, TextRightHeroName, TextRightHeroCareer, LeftRibbon, RightRibbon,
                  LeftCard, RightCard, LeftPanelSkill, LeftTouchMask, BtnSwitchSkin, BtnOk, TranHeroCardList,
                  TranEquipCardList, TranItemCardList),
           METHODS(OnClickOK, OnCliCkSwitchSkin, OnClickCloseSkillIcon),
           EVENTS(OnRsp1471, PeakController::ProtRsp1471, OnRsp1472, PeakController::ProtRsp1472, OnRsp1473,
                  PeakController::ProtRsp1473, OnRsp1475, PeakController::ProtRsp1475))
};

}  // namespace Game
