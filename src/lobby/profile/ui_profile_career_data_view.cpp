/*
 * Builds the career page from three columns of labelled figures: play, collection and social life.
 * OnEnter makes the columns from the profile and its career data, lifts one figure out of each as
 * a headline, and lays the rest side by side in lines as many as the longest column needs. The
 * figures are filled in whether or not the season pass is paid for; ShowLock alone follows the
 * payment, on entry and again on kWarOrderPaid.
 */
#include "lobby/profile/ui_profile_career_data_view.h"

#include <algorithm>
#include <array>
#include <string>

#include "config/rank_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/offers/active_task_model.h"
#include "model/player/player_model.h"
#include "model/player/player_profile.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/active_task_controller.h"

namespace Game {

DESCRIBED(CareerLine)
DESCRIBED(UIProfileCareerDataView)

namespace {

// The label is a view, so it must point at text that outlives the page's lines; the string
// literals used below do.
struct Figure {
  std::string_view label;  // a text's key
  std::string value;
};
using Column = std::vector<Figure>;

std::string BestRank(const PlayerProfile& profile) {
  const auto* ranks = Cfg_Rank_JsonReader::Get<Cfg_Rank_JsonReader>();
  // Takes the first standard record's segment, or segment 1 when there are no records. A missing
  // table or row gives an empty name instead of failing.
  const int rank = profile.standardRecords.empty() ? 1 : profile.standardRecords.front().segment();
  const auto* row = ranks ? ranks->GetRankJsonDataFromRank(rank, 5) : nullptr;
  return row ? row->rankName() : "";
}

Column Stage(const PlayerProfile& profile, const Protocol::BattleStats& battles) {
  const auto number = [](int value) { return std::to_string(value); };
  // Counted in minutes: 135 is shown as 2 and 15, the whole hours and the minutes left over.
  const int minutes = battles.onlinetime();
  return {
      {"career_time", Format(LanguageMgr::LanguageUI("UI_MainProfile_Tips92"), minutes / 60, minutes % 60)},
      {"career_days", number(profile.loginDays) + LanguageMgr::LanguageUI("UI_MainProfile_Tips93")},
      {"career_wins", number(profile.winCount)},
      {"career_stars", number(profile.stars)},
      {"career_rank", BestRank(profile)},
      {"career_one_left", number(battles.onelivewincount())},
      {"career_all_left", number(battles.alllivewincount())},
      {"career_streak", number(battles.maxwinningstreak())},
      {"career_felled", number(battles.killroles())},
      {"career_super", number(battles.useaces())},
      {"career_cards_played", number(battles.usecards())},
      {"career_magic", number(battles.magic())},
      {"career_damage", number(battles.damage())},
      {"career_shield", number(battles.shield())},
      {"career_heal", number(battles.heal())},
  };
}

Column Collection(const PlayerProfile& profile, const Protocol::CollectionStats& collection) {
  // The order is that of itemtypeval in the server's data: the value at place 0 is shown as
  // heroes, at place 1 as equipment. Moving a key would put a number under the wrong label.
  static constexpr std::array<std::string_view, 11> kKinds = {
      "career_heroes",  "career_equipment", "career_items",      "career_skins",
      "career_avatars", "career_frames",    "career_card_backs", "career_foils",
      "career_emojis",  "career_monuments", "career_talents"};
  Column column = {
      {"career_coins", std::to_string(collection.gold())},
      {"career_diamonds", std::to_string(collection.diamond())},
      {"career_wardrobe", std::to_string(collection.rainbow())},
      {"career_draws", std::to_string(collection.callcount())},
      {"career_levels", std::to_string(profile.cardTotalLv)},
  };
  for (size_t i = 0; i < kKinds.size(); ++i) {
    const int place = static_cast<int>(i);
    // The list may be shorter than kKinds; a kind it does not reach counts as 0 rather than being
    // read past the end.
    column.push_back(
        {kKinds[i],
         std::to_string(place < collection.itemtypeval_size() ? collection.itemtypeval(place) : 0)});
  }
  return column;
}

Column Company(const PlayerProfile& profile, const Protocol::SocialStats& social) {
  Column column = {
      {"career_friend_wins", std::to_string(social.friendbattlewincount())},
      {"career_friend_watched", std::to_string(social.friendbattlelockcount())},
      {"career_password_wins", std::to_string(social.pwdbattlewincount())},
      {"career_comment_likes", std::to_string(social.cardreplylikes())},
      {"career_replies", std::to_string(social.tweetreplys())},
      {"career_post_likes", std::to_string(social.tweetlikes())},
      {"career_swaps", std::to_string(social.cardswapcount())},
      {"career_duel_wins", std::to_string(social.tweetbattlewincount())},
      {"career_duel_watched", std::to_string(social.tweetbattlelockcount())},
      {"career_likes_given", std::to_string(social.givelikes())},
      {"career_respect", std::to_string(profile.respect)},
      {"career_visits", std::to_string(profile.vistors)},
      {"career_likes", std::to_string(profile.likes)},
  };
  // These five have no number: each shows the same fixed text in place of a value.
  for (const std::string_view guild : {"career_guild_replies", "career_guild_likes", "career_guild_swaps",
                                       "career_guild_wins", "career_guild_watched"})
    column.push_back({guild, LanguageMgr::LanguageUI("ui_lobby_shop_recharge_non-open")});
  return column;
}

}  // namespace

void UIProfileCareerDataView::OnEnter(const BundlePtr&) {
  // Comes before the check for a profile, so that the lock is right even when there is nothing to
  // fill in.
  ShowLock();
  const auto& profile = Singleton<PlayerModel>::Ref().ProfileData;
  if (!profile) return;
  // Stands in when the profile has no career data: an empty message answers with zeros, so the
  // columns keep all their labels. It is static, and the reference below stays valid.
  static const Protocol::CareerData nothing;
  const Protocol::CareerData& career = profile->careerData ? *profile->careerData : nothing;

  std::array<Column, 3> columns = {Stage(*profile, career.battlestats()),
                                   Collection(*profile, career.collectionstats()),
                                   Company(*profile, career.socialstats())};
  // One key for each column, in the same order. The key must occur in its column, because the
  // search result is used without a check; renaming a label in Stage, Collection or Company means
  // renaming it here.
  static constexpr std::array<std::string_view, 3> kProudest = {"career_wins", "career_heroes",
                                                                "career_likes"};
  for (size_t i = 0; i < columns.size(); ++i) {
    const auto proudest = std::ranges::find(columns[i], kProudest[i], &Figure::label);
    Headline[i]->SetText(proudest->value);
    HeadlineLabel[i]->SetText(LanguageMgr::LanguageUI(proudest->label));
    // Taken out so that the headline is not repeated in the list. It must come after both texts
    // are set, since erasing invalidates the iterator.
    columns[i].erase(proudest);
  }
  struct Line {
    std::array<Figure, 3> figures;
    bool sheet;
  };
  // The columns now hold 14, 15 and 17 figures, which makes 17 lines. Where a shorter column has
  // run out, the line keeps a default Figure with an empty label.
  std::vector<Line> lines(std::ranges::max(columns, {}, &Column::size).size());
  for (size_t i = 0; i < lines.size(); ++i) {
    lines[i].sheet = i % 2 == 0;
    for (size_t column = 0; column < columns.size(); ++column)
      if (i < columns[column].size()) lines[i].figures[column] = columns[column][i];
  }
  engine::FillList<CareerLine>(*Figures, lines, [](CareerLine& row, const Line& line) {
    for (size_t i = 0; i < line.figures.size(); ++i) {
      const Figure& figure = line.figures[i];
      row.Label[i]->SetText(figure.label.empty() ? "" : LanguageMgr::LanguageUI(figure.label));
      row.Value[i]->SetText(figure.value);
      row.Sheet[i]->SetActive(line.sheet && !figure.label.empty());
    }
  });
}

void UIProfileCareerDataView::ShowLock() {
  LockObj->SetActive(!Singleton<ActiveTaskModel>::Ref().IsPaid());
}

void UIProfileCareerDataView::OnActiveClick() {
  // Once the pass is paid for, a click does nothing.
  if (!Singleton<ActiveTaskModel>::Ref().IsPaid()) ActiveTaskController::ShowBattlePassBuyToast();
}

}  // namespace Game
