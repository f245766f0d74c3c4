/*
 * Builds a made-up answer of the rank server, with six players, the player's own row and two
 * seasons, and sends it out as the event that RankBoard handles, so a board fills without a
 * request. The board must be open and listening before the call.
 */
#include "arena/ranks/sample_ranks.h"

#include <memory>
#include <string>

#include "arena/rank_controller.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "proto/proto_Request/RankRequest.pb.h"
#include "proto/proto_Response/RankRespose.pb.h"

namespace Game {

void ShowSampleRanks(int rankType) {
  const auto reply = std::make_shared<Protocol::response3000>();
  const int own = rankType == Protocol::HERO_RANK ? 6 : 38;  // what the sample player has
  // A negative place marks the player's own row, which gets fixed values. For the others stars and
  // rank fall with the place: place 3 has 500 - 90 = 410 stars and rank 1200 - 300 = 900.
  const auto fill = [&](Protocol::NewArenaRank& row, int place, const char* name, const char* words,
                        int hero) {
    row.set_order(place);
    row.set_userid(9000 + hero);
    row.set_nickname(name);
    row.set_signature(words);
    row.set_avatar(std::to_string(hero) + "_200");
    row.set_ty(rankType);
    row.set_star(place < 0 ? own : 500 - 30 * place);
    row.set_score(row.star());
    row.set_rank(place < 0 ? 400 : 1200 - 100 * place);
  };
  constexpr struct {
    const char *name, *words;
    int hero;
  } kPlayers[] = {{"林小满", "暖光直射配彩纸炸弹！", 108},
                  {"Tobin Reed", "Ten wins in a row!", 104},
                  {"Orla Finch", "Please don't look at my cards", 114},
                  {"Asa Bloom", "The sword is decoration. Mostly.", 110},
                  {"Bram", "", 101},
                  {"Juno Vale", "Still folding", 102}};
  for (const auto& [name, words, hero] : kPlayers)
    fill(*reply->add_ranks(), reply->ranks_size(), name, words, hero);
  fill(*reply->mutable_selfrank(), -1, "MarenHolt", "Paper cuts, but I cut first.", 103);
  reply->add_months("2026-12");
  reply->add_months("2026-11");
  reply->set_nextrefreshtime(static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime()) + 9 * 86400 +
                             8 * 3600 + 60);
  // The pointer is converted to one to const because that is the type OnRefreshRankInfo takes.
  MessageCenter::DispatchMessage(RankController::EventRefreshRank,
                                 std::shared_ptr<const Protocol::response3000>(reply));
}

}  // namespace Game
