/*
 * Lists a profile's cards two to a row, narrowed by card type, season and battle type. Each button
 * moves its own choice one step and calls Draw, which rewrites the labels, has the profile rebuild
 * its card list for the three choices, and fills the rows from a copy of that list. The choices
 * live in the view and OnEnter does not reset them.
 */
#include "lobby/profile/ui_profile_card_record_view.h"

#include <algorithm>
#include <array>
#include <string>

#include "config/task_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/player/player_model.h"
#include "model/player/player_profile.h"

namespace Game {

DESCRIBED(UIProfileCardGroupItem)
DESCRIBED(UIProfileCardRecordView)

namespace {

constexpr size_t kPerRow = 2;

/// 1 when the table has none for today.
int CurrentSeason() {
  // The end is exclusive: when one season's endDate equals the next one's beginDate, that moment
  // belongs to the next.
  const int64_t now = Singleton<TimeTools>::Ref().GetServerTime();
  for (const auto& [id, season] : Cfg_ActiveSeason_JsonReader::DataInFile())
    if (season.beginDate <= now && now < season.endDate) return id;
  return 1;
}

/// -1, 0, 1 ... last, and again from -1.
void Step(int& choice, int last) {
  // With last = 2 the choice runs -1, 0, 1, 2, -1. The value passed as last must be two less than
  // the number of labels Draw gives for that button.
  choice = choice >= last ? -1 : choice + 1;
}

void SetLabel(const engine::Ref<engine::Text>& text, int choice,
              const std::array<std::string_view, 4>& keys) {
  // Shifted by one because "all" is -1: choice -1 takes the first key. A button with three choices
  // leaves the fourth key empty and never reaches it.
  text->SetText(LanguageMgr::LanguageUI(keys[static_cast<size_t>(choice + 1)]));
}

}  // namespace

void UIProfileCardRecordView::OnEnter(const BundlePtr&) {
  // 0 means not looked up yet; once set, the season stays the same for as long as the view exists.
  if (curSeason_ == 0) curSeason_ = CurrentSeason();
  Draw();
}

void UIProfileCardRecordView::OnClickCardType() {
  Step(selectCardType_, 2);
  Draw();
}

void UIProfileCardRecordView::OnClickSeason() {
  Step(selectSeason_, 1);
  Draw();
}

void UIProfileCardRecordView::OnClickBattleType() {
  Step(selectBattleType_, 1);
  Draw();
}

void UIProfileCardRecordView::Draw() {
  SetLabel(
      TxtCardType, selectCardType_,
      {"UI_MainProfile_Tips15", "UI_MainProfile_Tips16", "UI_MainProfile_Tips17", "UI_MainProfile_Tips18"});
  SetLabel(TxtSeason, selectSeason_,
           {"UI_MainProfile_Tips19", "UI_MainProfile_Tips20", "UI_MainProfile_Tips21"});
  SetLabel(TxtBattleType, selectBattleType_,
           {"UI_MainProfile_Tips22", "UI_MainProfile_Tips23", "UI_MainProfile_Tips25"});

  std::vector<PlayerProfile::ItemProfile> cards;
  if (const auto& profile = Singleton<PlayerModel>::Ref().ProfileData) {
    // In the order of the card type button's choices, again shifted by one; a change here has to
    // be matched in the labels above.
    static constexpr std::array kCardTypes = {PlayerProfile::kAnyCard, PlayerProfile::kHeroCard,
                                              PlayerProfile::kEquipCard, PlayerProfile::kItemCard};
    // With curSeason_ 7, choice 0 asks for season 7 and choice 1 for season 6.
    const int season = selectSeason_ < 0 ? PlayerProfile::kAnySeason : curSeason_ - selectSeason_;
    // This has to come before cardProfiles is read, since that list is where the result for the
    // present choices is left.
    profile->CreateCardsProfiles(kCardTypes[static_cast<size_t>(selectCardType_ + 1)], season,
                                 selectBattleType_);
    cards = profile->cardProfiles;
  }
  EmptyObj->SetActive(cards.empty());
  TxtCount->SetText(cards.empty() ? ""
                                  : Format(LanguageMgr::LanguageUI("profile_cards_count"), cards.size()));

  using Group = std::vector<PlayerProfile::ItemProfile>;
  std::vector<Group> rows;
  // Five cards become rows of 2, 2 and 1; min keeps the last row from reaching past the end, and
  // its spare tile is hidden below.
  for (size_t i = 0; i < cards.size(); i += kPerRow)
    rows.emplace_back(cards.begin() + static_cast<std::ptrdiff_t>(i),
                      cards.begin() + static_cast<std::ptrdiff_t>(std::min(i + kPerRow, cards.size())));
  engine::FillList<UIProfileCardGroupItem>(*Cards, rows, [](UIProfileCardGroupItem& row, const Group& group) {
    for (size_t i = 0; i < row.profileItem.size(); ++i) {
      row.profileItem[i]->Object().SetActive(i < group.size());
      if (i < group.size()) row.profileItem[i]->Show(group[i]);
    }
  });
  Cards->ScrollToStart();
}

}  // namespace Game
