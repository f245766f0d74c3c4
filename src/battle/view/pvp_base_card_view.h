#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "battle/core/battle_card.h"
#include "battle/core/once.h"
#include "engine/graphics/canvas.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "ui/parts/curve_adapt.h"

namespace Game {

struct Cfg_Hero_JsonData;
struct Cfg_SkillDefine_JsonData;

/// The picture of one card of a battle: in a hand, on its way, or in the history. Pooled; serves one card at
/// a time, whose `CardView` it is. The player's and the rival's views derive from it.
///
/// The root lies in the fan of the hand. What can be seen hangs below it in CardTransform, which the player's
/// view lifts out. Every callback is a `Once`: it also comes when the view goes.
class PvpBaseCardView : public RecycleAsset {
 public:
  using CardPtr = PVP::CardPtr;
  using Once = PVP::Once;
  using TeamType = PVP::TeamType;

  // --- binding
  virtual void Init(const CardPtr& card, bool isHistoryCard);
  /// The same card in another record; nothing is drawn anew.
  void ResetCardData(const CardPtr& card);
  void RefreshSkillConfigData();
  void SetAnimPlayCardPos();
  const CardPtr& GetCard() const { return card_; }
  const Cfg_SkillDefine_JsonData* CFGSkill() const { return cfgSkill_; }

  // --- the face
  void RefreshCard();
  void RefreshCardHistory();  // as it was when it was played
  void RefreshCardImg();
  void RefreshCardDesc();
  /// The words with the numbers of now.
  std::string SkillDesc();
  void ShowExUiPower(int val);
  /// Dearer than it was is red, cheaper green.
  void ChangeColor(int oldVal, int newVal);
  void ResetUIPowerColor() { UiPower->color = engine::Color::White; }
  void SetTalent(const CardPtr& card);
  void SetTalentActive(bool active);
  void SetTalentIcon(const std::string& iconPath);

  // --- what states leave on the card. Each step tells whether the next ones have to wait for another
  // refresh.
  void FxFunc();
  bool Fx150005();
  void FxLE106();
  bool Fx150018();
  bool FxLE107();
  bool FxLE111();
  bool FxLE113();
  bool FxLE114();
  bool FxLE116();
  void FxRm150018() { Drop(FxCardEcho); }
  void FxRmLE107() { Drop(FxCardCopy); }
  void FxRmLE111() { Drop(FxCardWatch); }
  void FxRmLE113() { Drop(FxCardFrozen); }
  void FxRmLE116() { Drop(FxCardKey); }
  void FxAddCardAriseEffect();
  virtual bool FxAdd(const PVP::StatePtr&) { return false; }
  virtual void FxRm(const PVP::StatePtr&) {}

  // --- the glow
  virtual void ShowLightEffect(bool show);
  void ShowLightEffect(float seconds, Once callback);
  bool HasOutline() const { return OutLineEffect && OutLineEffect->ActiveSelf(); }

  // --- going to pieces, where it lies
  std::string GetCardDispearPrefabPath() const;
  void CardDispearAnim(engine::Object* parent, float scale);
  void CardDispearAnim(const std::string& path, engine::Object* parent, float scale);

  // --- its place in the fan
  void DoKeepTransformEvent();
  void SaveAngleAndPosition(engine::Vec3 angle, engine::Vec3 pos);
  engine::Vec3 GetPosition() const { return mPosition_; }  // in the world
  void SetAddCardMovePos(engine::Vec3 pos) { cardAddMovePos_ = pos; }

  // --- playing and leaving
  void PlayCard(TeamType side, const PVP::RolePtr& touchRole);
  /// Back to the pool, perhaps later. Unless `destoryNow`, the history keeps its words and price.
  void DestoryCardView(bool destoryNow, float delayTime);
  void InvokeDoRecycle() { DoRecycle(); }
  /// It waits for its target.
  void HideCardView();
  void ResetPlayCard();
  void SetLastEnterCard();
  void EnableTaycastTarget(bool enable);
  void SetIsTipsInfo(bool isTipsInfo) { isTipsInfo_ = isTipsInfo; }
  bool GetIsTipsInfo() const { return isTipsInfo_; }

  // --- the fan of a whole hand, through any of its views
  void PlaySortCardAnim(TeamType side, bool needAnim, float playFlyTime, float playSortTime, Once callback);
  void PlaySortCardAnim(TeamType side, bool needAnim, Once callback);
  void PlaySortCardAnim(TeamType side, Once callback) { PlaySortCardAnim(side, true, std::move(callback)); }
  static void StopCardSortAnim(TeamType side);
  bool CheckCardSortAnimPlaying() const;

  // --- joining a hand and leaving it
  virtual void PlayAddCardAnim(TeamType side, Once callback);
  void PlayNoMoveAddCardAnim(TeamType side, Once callback);
  void PlayNoMoveAddCardAnimNoEffect(TeamType side, Once callback);
  /// The opening hand comes into a row in the middle.
  void PlayCardFlyAnim(TeamType side, Once callback);
  /// First the card that state LE108 names, then this one.
  void PlayChangeCardAnim(TeamType side, Once callback);
  void PlayReplaceCardAnim(const CardPtr& newCard, Once callback);
  void PlayRemoveCardAnim(TeamType side, Once callback, float delayTime);

  // --- what the two kinds of views do in their own ways, or not at all
  virtual void Reset(Once) {}
  virtual void Zoom(Once) {}
  virtual void Zoom(PVP::SortCardType, Once) {}
  virtual void ReZoom() {}
  virtual void ResetVal() {}
  virtual void DoTimeOutReset() {}
  virtual void DoReplaceCard(const CardPtr&) {}
  virtual int ResetMaxAngle(int) { return 0; }
  virtual void AnimTryDrag(const engine::Object&, const engine::PointerEvent&) {}
  virtual void AnimDrag(const engine::Object&, const engine::PointerEvent&) {}
  virtual void AnimDrag(Once) {}
  virtual void AnimMoveToCenter(engine::Object& /*myCardArea*/, engine::Object& /*arrwoArea*/, Once) {}
  virtual void AnimMoveToCenterReverse(engine::Object&, engine::Object&, Once, Once) {}
  virtual void ResetCardAreaRMax() {}
  /// It lies in the fan: from card to card it is so far, in a card's own pixels.
  virtual void LieInFan(float /*step*/, bool /*on_top*/, engine::Vec2 /*place*/, float /*turn*/) {}
  virtual void ResetUiImgDisCard() {}
  virtual void FlipCard() {}
  virtual void PlayRemoveOverfollCardEffect(engine::Object* /*effects*/, TeamType, Once) {}
  virtual void PlayRemoveCardWithEffectAnim(std::string_view /*key*/, engine::Object*, TeamType, Once) {}
  virtual void PlaySpecialRemoveCardAnim(int /*index*/, int /*count*/, engine::Object*, TeamType, Once) {}
  virtual void PlayFlopCardAnim(engine::Object* /*effects*/, Once) {}

  void OnReset() override;
  void OnRecycle() override;

  bool IsFly = false;               // on its way out of the hand: the fan leaves it alone
  bool IsPlaySortCardAnim = false;  // the fan moves
  bool IsHistoryCard = false;
  bool IsAnimDrag = false;  // under a finger
  std::string CardUID;

  // Of the templates.
  engine::Ref<engine::Object> RootTransform, CardTransform;
  engine::Ref<engine::CanvasGroup> RootCanvasGroup;

 protected:
  using RecycleRef = engine::Ref<RecycleAsset>;

  bool Carries(std::string_view key) const;       // the card does
  bool OwnerCarries(std::string_view key) const;  // its hero, found among the player's
  bool IsAttack() const;                          // or counts as one
  int Rarity() const;
  void ShowPrice(bool show);
  std::string Id(std::string_view tween) const { return std::string(tween) + card_->Id; }
  engine::Vec3 LocalOf(engine::Vec2 anchored) const;  // of the root
  engine::Vec3 LiftedPosition() const;                // of the picture above its place, in the hand
  void TakeBackTransform();
  void StopGliding() { ++glides_; }  // into the fan; whoever waits for that still hears of its end
  void FadeIn(float seconds);
  void SetOutline(bool gold);
  void Attach(RecycleRef& field, const char* key);
  static void Drop(RecycleRef& field);

  engine::Ref<engine::Image> RootImg;  // takes the touches
  engine::Ref<engine::Object> OutLineEffect, DragEffect;
  engine::Ref<Tools::Common::ColorAnimation> OutLineEffectImg;
  engine::Ref<engine::Object> PanelFx, PanelPower, TalentObj;
  engine::Ref<engine::Text> UiPower, UiName, UiDesc, TextTalentName;
  engine::Ref<engine::Image> UiImgCardIcon, UiImgCardBg, ImgType, TalentIcon;
  RecycleRef FxCardEcho, FxCardCopy, FxCardWatch, FxCardFrozen, FxCardKey, FxCardAriseEffect;

  CardPtr card_;
  const Cfg_Hero_JsonData* cfgHero_ = nullptr;
  const Cfg_SkillDefine_JsonData* cfgSkill_ = nullptr;
  bool isTipsInfo_ = false;  // shows a card, and is deaf

  // Seconds and sizes. The templates may change them.
  float fadeTime_ = 0.2f;
  float cardFlyCenterTime_ = 0.15f;  // from the library to where it can be seen
  float cardFlyHomeTime_ = 1.0f, cardSortTime_ = 0.85f;
  float cardNoFlyHomeTime_ = 0.45f, cardNoSortTime_ = 0.45f;
  engine::Ease easeCardFlyCenterTime_ = engine::Ease::OutQuart;
  engine::Ease easeCardFlyHomeTime_ = engine::Ease::OutQuart;
  float AnimPlayCardScale = 0.65f;
  float AnimInitCardScale = 0.98f, AnimInitCardStep = 272;  // the row of the opening hand
  float AnimInitCardY = 24;                                 // above the middle of the hand's area

  // The fan: an arc around `oc`, counted from the root's anchor.
  float cardDefaultScale_ = 1, cardAddAnimScale_ = 1;
  int maxAngle = 44;  // degrees
  engine::Vec2 oc{0};
  float RMax = 1800, RMin = 1100, RReal = 0;
  float mCarPosYOffset_ = 200;  // height of its top

  engine::Vec3 cardAddMovePos_{1};
  engine::Vec3 AnimPlayCardMyTeamPos{0}, AnimPlayCardEnemyTeamPos{0};  // in the world
  engine::Vec3 mEulerAngles_{0}, mLocalPosition_{0}, mPosition_{0};    // the place in the fan

 private:
  void Place(engine::Vec2 anchored, float turn);
  engine::Sequence GlideTo(engine::Vec2 anchored, float turn, float seconds);
  void FollowRoot();
  void ReplaceCloneCard(TeamType side, CardPtr cloneCard, Once then);
  bool Mark(RecycleRef& field, std::string_view state, const char* effect);

  uint32_t glides_ = 0;  // counts them: only the newest moves the card

  DESCRIBE(PvpBaseCardView, RecycleAsset,
           FIELDS(RootTransform, CardTransform, RootCanvasGroup, RootImg, PanelFx, PanelPower, UiPower,
                  UiName, UiDesc, UiImgCardIcon, UiImgCardBg, ImgType, TalentObj, TextTalentName, TalentIcon,
                  fadeTime_, cardFlyCenterTime_, cardFlyHomeTime_, cardSortTime_, cardNoFlyHomeTime_,
                  cardNoSortTime_, AnimPlayCardScale, AnimInitCardScale, AnimInitCardStep, AnimInitCardY),
           OPTIONAL(OutLineEffect, OutLineEffectImg, DragEffect))
};

}  // namespace Game
