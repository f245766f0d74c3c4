/*
 * Declares the sign-in pages and the day tile they are made of. SignPage holds the activity and
 * does the work for both looks; UILobbySign adds loading, and UILobbySign2 adds a line with the
 * festival's dates. Tiles know nothing of the page: they are told their day and state through
 * Show, and claim by themselves when tapped. The page hears of the result through an event and
 * calls Show on its tiles again.
 */
#pragma once

#include <vector>

#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/offers/activity_model.h"
#include "model/offers/task_events.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"
#include "ui/tiles/common_hero_voice.h"

namespace Game {

struct Cfg_SignInReward_JsonData;

/// A day of the sign-in: stamped, to be stamped today, or still to come.
class UISignItem : public engine::Component {
 public:
  // The order matters: SignPage passes the record's status number straight in as a state, so
  // Later, Today and Signed must stay 0, 1 and 2.
  enum State { Later, Today, Signed };

  void Awake() override;
  // May be called again at any time, also with another day. The stamp plays only when the same day
  // goes from Today to Signed.
  void Show(int activityId, int day, int state);
  int Day() const { return day_; }
  int GetState() const { return state_; }

  void OnClickAward();
  void OnClickAwardTips();

 private:
  void RefreshUI();
  void SetAwardIcon(int award);
  void Claim(int chosen);

  // Read once in Awake, so a later change has no effect on the pictures.
  bool IsSign2 = false;  // the second look
  engine::Ref<engine::Text> TextDay, TextNum;
  engine::Ref<engine::Image> ImgIcon, ImgBg;
  engine::Ref<engine::Object> GlowObj, Scene, Fortune;
  engine::Ref<engine::Animator> StampObj;

  // Pictures of the first look, held as pointers to literals; Awake points three of them elsewhere
  // for the second look.
  const char *later_ = "Activity_SIGN_ICONBG", *laterBig_ = "Activity_SIGN_ICONBG1",
             *today_ = "Activity_SIGN_Available", *signed_ = "UI_Lobby_Activity_RefreshIconBgDone";
  // day_ stays 0 until the first Show, and taps are ignored until then.
  int activityId_ = 0, day_ = 0, state_ = Later;
  // An id of 0 means that the award has no such item. OnClickAward decides by these which choice
  // to open, if any.
  int shownItem_ = 0, optionalItem_ = 0, targetedItem_ = 0, targetedNum_ = 0;
  std::string awardName_, awardDesc_;

  DESCRIBE(UISignItem, engine::Component,
           FIELDS(IsSign2, TextDay, TextNum, ImgIcon, ImgBg, GlowObj, StampObj, Scene, Fortune),
           METHODS(OnClickAward, OnClickAwardTips))
};

/// What both weeks of the sign-in share.
class SignPage : public IUIView {
 public:
  static constexpr Extra<ActivityModel::Item> kActivityItem{"activityItem"};

  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override;
  void OnClickAward();  // the large button: today's day

 protected:
  // Null before OnEnter and after OnLeave, so methods that can be reached from outside test it
  // first.
  ActivityModel::Item activityItem_;

 private:
  void OnRefreshUI();
  void SetTitleBg();
  void SetSevenDayData();
  void SetEnableBtn();
  void SetHeroVoice();
  void OnRefreshEvent();
  // True while the current day can still be stamped; false also without an item or a record.
  bool IsOpenToday() const;

  engine::Ref<engine::Text> TextTitle, TextBtn;
  engine::Ref<engine::Image> ImgBtn;
  engine::Ref<engine::Object> RedPointTran;
  // The position decides the day: the first tile is day 1 or 8. Tiles beyond the seventh are left
  // alone, and fewer than seven are allowed.
  std::vector<engine::Ref<UISignItem>> signItem;
  engine::Ref<CommonHeroVoice> Voice;

  // OnRefreshEvent is reached through kSignInChanged alone; nothing in the class calls it.
  DESCRIBE(SignPage, IUIView, FIELDS(TextTitle, TextBtn, ImgBtn, RedPointTran, signItem, Voice),
           METHODS(OnClickAward), EVENTS(OnRefreshEvent, kSignInChanged))
};

/// The seven visits.
class UILobbySign : public SignPage {
 public:
  static UILobbySign* Load(engine::Object& place) { return UIPage<UILobbySign>(LayerType::SignLayer, place); }

  template <class T>
  static T* UIPage(std::string_view key, engine::Object& place) {
    // Makes a new page under the given place with each call; keeping it for reuse is up to the
    // caller. The result is null if the prefab can't be loaded.
    engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(
        AssetBundleManager::Instance().FindPath(key), &place);
    return made ? made->Get<T>() : nullptr;
  }

  DESCRIBE(UILobbySign, SignPage)
};

/// A festival's visits, with its dates.
class UILobbySign2 : public UILobbySign {
 public:
  // Hides the Load of the base, so the class named in the call decides which prefab is made.
  static UILobbySign2* Load(engine::Object& place) {
    return UIPage<UILobbySign2>(LayerType::SignLayer2, place);
  }
  void OnEnter(const BundlePtr& bundle) override;

 private:
  engine::Ref<engine::Text> TextTips;

  DESCRIBE(UILobbySign2, UILobbySign, FIELDS(TextTips))
};

}  // namespace Game
