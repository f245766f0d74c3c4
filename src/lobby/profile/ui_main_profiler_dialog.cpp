/*
 * Fills the player profile window: a tab index becomes a page loaded into the shared content area,
 * and the favourite hero's picture is set for the whole window. No profile is handed over; the
 * window looks up PlayerModel::ProfileData when it needs it and copes with there being none.
 * Entering runs the tab bar's own OnEnter before the picture is set, and leaving runs its OnExit
 * before the profile's caches are cleared.
 */
#include "lobby/profile/ui_main_profiler_dialog.h"

#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "lobby/profile/ui_profile_battle_record_view.h"
#include "lobby/profile/ui_profile_card_record_view.h"
#include "lobby/profile/ui_profile_career_data_view.h"
#include "lobby/profile/ui_profile_info_view.h"
#include "lobby/profile/ui_profile_recent_battle_record.h"
#include "model/cards/card_detail.h"
#include "model/player/player_model.h"
#include "model/player/player_profile.h"
#include "model/player/reports.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UIMainProfilerDialog)

std::string UIMainProfilerDialog::TopBarTitle() {
  return LanguageMgr::LanguageUI("profile_1");
}

IUIView* UIMainProfilerDialog::InitTabView(int tabIndex) {
  // The cases follow TabType, which counts from 0, so index 2 loads the career page; an index
  // outside the enum gives no view.
  switch (tabIndex) {
    case Information:
      return UIProfileInfoView::Load(*ContentTrans);
    case BattleCardRecord:
      return UIProfileCardRecordView::Load(*ContentTrans);
    case CareerData:
      return UIProfileCareerDataView::Load(*ContentTrans);
    case RecentData:
      return UIProfileRecentBattleRecord::Load(*ContentTrans);
    case BattleRecord:
      return UIProfileBattleRecordView::Load(*ContentTrans);
    default:
      return nullptr;
  }
}

bool UIMainProfilerDialog::OnViewWillDismiss() {
  constexpr int kProfileLeft = 110;
  ReportStep(kProfileLeft);
  return false;
}

void UIMainProfilerDialog::OnEnter(const IntentPtr& intent) {
  UIGeneralTabBarsLayer::OnEnter(intent);
  ShowFavourite();
}

void UIMainProfilerDialog::ShowFavourite() {
  // This also runs on kFavouriteHeroChanged and kProfileChanged, so the profile is looked up
  // afresh. Profile and hero can each be null, and iconBig is read only from a hero that exists.
  const auto& profile = Singleton<PlayerModel>::Ref().ProfileData;
  const CardDetailPtr hero = profile ? profile->GetFavouriteRoleDetail() : nullptr;
  SetPicture(Favourite, hero ? FigureOf(hero->iconBig) : "");  // as he is dressed
}

void UIMainProfilerDialog::OnExit() {
  UIGeneralTabBarsLayer::OnExit();
  if (const auto& profile = Singleton<PlayerModel>::Ref().ProfileData) profile->ClearCaches();
}

}  // namespace Game
