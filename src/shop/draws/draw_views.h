#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "shop/draws/draw_box.h"
#include "ui/award/award_extras.h"
#include "ui/award/award_model.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// The reveal of a single drawn card. `AwardController` opens it over the layers; what comes next runs when
/// it goes.
class UIDrawCardSingleView : public IUIView {
 public:
  static constexpr auto AwardKey = DrawExtra::kAward;
  static constexpr auto ExtraAwardKey = DrawExtra::kExtraAward;
  static constexpr auto CallBackKey = DrawExtra::kCallBack;
  static constexpr std::string_view MUSIC_KEY = "DrawMusic";
  static constexpr int MAX_ITEMS_PER_PAGE = 10;

  void OnEnter(const BundlePtr& bundle) override;
  void OnDestroy() override;
  void Update() override { ShowNextNewCard(); }
  /// The boxes hang in their places; their animation tells it.
  virtual void OnPrepareAnimFinished();
  void OnCloseClicked();

 protected:
  static constexpr float SCALE_FROM = 0.5f, ALPHA_FADE_TIME = 0.2f;

  virtual void InitUI();
  virtual void ResetUI();
  virtual void CheckTips();
  virtual void OnFadeInComplete();
  virtual void OnDrawCardEvent(UIDrawCardBoxItem& item);
  virtual void OnDrawCardAnimFinished();

  /// Takes over what was drawn, in a new order.
  void SetAwardModel(std::shared_ptr<AwardModel> model);
  void ShowBoxes(int count);
  void FadeIn();
  int CardCount() const { return static_cast<int>(_cardDetailList.size()); }

  std::shared_ptr<AwardModel> _awardModel;
  std::vector<AwardDetail> _cardDetailList;  // in the order of the reveal
  int _openCardCount = 0;                    // tapped
  int shownCardCount_ = 0;                   // of those, the ones that lie open
  bool _onDrawCardFinished = false;
  int _pageCount = 1;
  std::vector<engine::Ref<UIDrawCardBoxItem>> UIDrawCardItems;
  engine::Ref<engine::Object> TipsObj, BottomTrans;
  engine::Ref<engine::Button> BtnOK;
  engine::Ref<engine::Animator> Animator;

 private:
  void Shuffle();
  std::optional<AwardDetail> GenerateACard();
  void ShowNextNewCard();
  void ShowExtraAward();

  std::map<int, std::deque<AwardDetail>> _cardGroupDic;  // by item, in the server's order
  std::deque<engine::Ref<UIDrawCardBoxItem>> newCards_;  // lit, and waiting for their own screens
  bool activating_ = false;
  CfgAwardItem _extraAward;
  std::function<void()> _callback;
  int _musicAudioId = -1;
  engine::Ref<engine::Object> RaysTrans, ExtraAwardObj;
  engine::Ref<engine::Image> ExtraAwardIcon;
  engine::Ref<engine::Text> ExtraAwardInfo;

  DESCRIBE(UIDrawCardSingleView, IUIView,
           FIELDS(UIDrawCardItems, TipsObj, BottomTrans, BtnOK, Animator, RaysTrans, ExtraAwardObj,
                  ExtraAwardIcon, ExtraAwardInfo),
           METHODS(OnPrepareAnimFinished, OnCloseClicked))
};

/// The same for many cards, ten to a page. Pages without news open by themselves.
class UIDrawCardView : public UIDrawCardSingleView {
 public:
  /// Empty while none is open. It may have had to wait, and open long after it was asked for.
  static engine::Ref<UIDrawCardView>& Current();

  void OnEnter(const BundlePtr& bundle) override;
  /// Begins anew with other results.
  void SetResults(std::shared_ptr<AwardModel> model);
  void OnPrepareAnimFinished() override;
  void OnContinueButtonClicked();
  void OnOnceAgainButtonClicked();

 protected:
  void InitUI() override;
  void ResetUI() override;
  void CheckTips() override;
  void OnFadeInComplete() override;
  void OnDrawCardAnimFinished() override;

 private:
  static constexpr float AutoModelInterval = 0.3f;  // seconds
  static constexpr std::string_view CRIT_NUM_CONFIG_FIELD = "cardPoolCriticalNum";

  int PageLength() const;
  /// Whether something on it is worth a tap.
  bool GenerateCurPageData() const;
  void StartPage();
  engine::Routine OpenOneByOne();

  int _pageIndex = 0;
  int _rareCritCount = 0;
  bool _autoMode = false;
  int pool_ = 0;
  engine::RoutineHandle opening_;
  engine::Ref<engine::Object> ProgressObj, AutoTipsObj;
  engine::Ref<engine::Button> BtnContinue, BtnOnceAgain;
  engine::Ref<engine::Text> ProgressText, OnceAgainText;

  DESCRIBE(UIDrawCardView, UIDrawCardSingleView,
           FIELDS(ProgressObj, AutoTipsObj, BtnContinue, BtnOnceAgain, ProgressText, OnceAgainText),
           METHODS(OnContinueButtonClicked, OnOnceAgainButtonClicked))
};

}  // namespace Game
