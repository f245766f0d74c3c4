/*
 * Lists a profile's battles two to a row. OnEnter first gathers the other players' ids and
 * requests their names in one go, then gives FillList one index per row, from which the callback
 * works out the records for its tiles. The battles keep the order they have in the profile.
 */
#include "lobby/profile/ui_profile_battle_record_view.h"

#include <algorithm>
#include <numeric>

#include "foundation/singleton.h"
#include "model/player/player_model.h"
#include "model/player/player_profile.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/tiles/player_name.h"

namespace Game {

DESCRIBED(UIProfileBattleRecordGroupItem)
DESCRIBED(UIProfileBattleRecordView)

void UIProfileBattleRecordView::OnEnter(const BundlePtr&) {
  // The pointer is copied, and the row callback captures it too, so rows are drawn from the same
  // profile that was counted here.
  const auto profile = Singleton<PlayerModel>::Ref().ProfileData;
  const size_t count = profile ? profile->records.size() : 0;
  EmptyObj->SetActive(count == 0);

  std::vector<int> opponents;
  for (size_t i = 0; i < count; ++i)
    for (const Protocol::BattleRecordLineup& lineup : profile->records[i].lineups())
      if (lineup.userid() != profile->userId) opponents.push_back(lineup.userid());
  // unique drops only neighbouring duplicates, hence the sort: 7, 3, 7 becomes 3, 7, 7 and then 3,
  // 7.
  std::ranges::sort(opponents);
  opponents.erase(std::ranges::unique(opponents).begin(), opponents.end());
  PlayerNameFactory::OnReqProtePlayerName(opponents);

  // Rounded up for an odd count: 5 battles make 3 rows, and the last one covers places 4 and 5, of
  // which 5 is hidden.
  std::vector<size_t> rows((count + 1) / 2);
  std::iota(rows.begin(), rows.end(), size_t{0});
  engine::FillList<UIProfileBattleRecordGroupItem>(
      *Records, rows, [profile](UIProfileBattleRecordGroupItem& row, size_t index) {
        for (size_t i = 0; i < row.BattleItem.size(); ++i) {
          const size_t place = index * row.BattleItem.size() + i;
          const bool shown = place < profile->records.size();
          row.BattleItem[i]->Object().SetActive(shown);
          if (shown) row.BattleItem[i]->Show(profile->records[place], profile->userId);
        }
      });
  Records->ScrollToStart();
}

}  // namespace Game
