#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>

#include "app/shot.h"
#include "cards/card_controller.h"
#include "engine/core/world.h"
#include "engine/ui/selectable.h"
#include "engine/ui/text.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "lobby/mail/mail_controller.h"
#include "model/cards/card_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "sandbox/change.h"
#include "sandbox/evenings/headless_client.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/people/mail.h"
#include "tests/app/road.h"
#include "ui/dialogs/doors.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {
namespace {

constexpr float kNewsMoment = 5;  // until numbers have counted up, and awards have flown

constexpr std::array kNewsScreens{
    // While heroes can still rise.
    "UI_Lobby_Shop_Prefab", "UI_Lobby_CardMainLayer_Prefab", "UI_Lobby_Hero_DetailInfo_Prefab",
    "UI_Lobby_LineUpMainLayer_Prefab", "UI_Common_Hero_Talent_Prefab",
    // The others.
    "UI_Lobby_DrawCardLayer_Prefab", "UI_Lobby_WarOrder_Prefab", "UI_Lobby_BattlePassTask_Prefab",
    "UI_Lobby_Career_Prefab", "UI_Lobby_Social_Prefab", "UI_Lobby_MyCollecting_Prefab",
    "UI_Lobby_PVPNew_StarRewardLayer_Prefab", "profile", "mails"};

/// Somebody who has a screen open while his account changes.
class News : public Road {
 protected:
  /// Words, and which buttons are lit, by where they stand.
  using Words = std::map<std::string, std::string>;

  // On an evening far from the next day.
  News() : Road({.data = GameStage::Data(), .rich = {"Rich"}, .clock_stands_at = 1800471600}) {}
  ~News() override { ShotOf::HasServers() = false; }

  Words Open(const std::string& key) {
    constexpr int kMostLayers = 50;
    for (int i = 0; i < kMostLayers && Top() != LayerType::UI_Lobby_Main_Prefab.Name(); ++i)
      LayerManager::CloseLayer();
    visitor->Watch(0.3f);
    if (key == "mails")
      Singleton<MailController>::Ref().ShowMailLayer();
    else if (key == "profile")
      ShowProfile(Singleton<PlayerModel>::Ref().AccountInfo.userId);
    else
      OpenSample(key);
    visitor->Watch(0.5f);  // until the server has told it
    layer_ = Top();
    visitor->Watch(2);
    return Read();
  }

  Words Read() const {
    Words all;
    const engine::Object* layer = LayerManager::GetInstance().GetRootCanvas()->Find(layer_);
    if (!layer) return all;
    for (const engine::Text* text : layer->GetAllBelow<engine::Text>())
      if (text->Running()) all[text->Object().Path()] += text->text + "; ";
    for (const engine::Selectable* widget : layer->GetAllBelow<engine::Selectable>())
      if (widget->Running()) all[widget->Object().Path()] += widget->interactable ? "lit; " : "off; ";
    return all;
  }

  /// A little of everything, and whatever hero can rises by a level.
  void ChangeAccount() {
    const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
    const CardModel::Cards cards = Singleton<CardModel>::Ref().Get();
    servers.loop.Do([&] {
      sandbox::Change::Make(servers, me, [&](sandbox::Change& change) {
        Protocol::response1604 push;
        push.set_isalert(1);  // shows no award
        *push.add_awards() = change.Give(Constant::CoinItemId, 50000);
        *push.add_awards() = change.Give(Constant::DiamondItemId, 3);
        for (const CardModel::Card& card : cards) *push.add_awards() = change.Give(card->id, 100);
        change.Push(1604, push);
        sandbox::Send(change, {.title = "Hm", .content = "Hm", .items = {{Constant::CoinItemId, 5}}});
        for (const sandbox::Feat feat :
             {sandbox::Feat::Battle, sandbox::Feat::Win, sandbox::Feat::CardPlayed})
          change.Did(feat);
      });
    });
    visitor->Watch(0.5f);
    for (const CardModel::Card& card : cards)
      if (card->ty == CardItemType::HeroCard) Singleton<CardController>::Ref().OnReq1301(card->uid, {});
    sandbox::HeadlessClient fan(servers, "Fan" + std::to_string(++fans_));
    Protocol::request1902 follow;
    follow.add_friendids(me);
    follow.set_status(2);
    fan.Send(1902, follow);
    visitor->Watch(kNewsMoment);
  }

  static std::string Top() {
    const IntentPtr top = LayerManager::GetCurLayerIntent();
    return top ? top->LayerType.Name() : "";
  }

 private:
  std::string layer_;
  int fans_ = 0;
};

bool MayDiffer(std::string_view place) {
  constexpr std::array<std::string_view, 5> kPlaces{
      "CountDown", "LeftDate", "TextTime",  // it may just then be a minute later
      "AddValue",                           // by how much a hero has grown before his eyes
      "TextFans",                           // a profile is as the server has told it
  };
  return std::ranges::any_of(kPlaces, [&](std::string_view name) { return place.find(name) != place.npos; });
}

TEST_F(News, AreOnTheScreenThatIsOpen) {
  Start("English", 1560, 720);
  visitor->rushes = true;
  visitor->Type("UserNameField", "Rich");
  visitor->Tap("BtnStart");
  ASSERT_TRUE(visitor->WaitFor("PlayerInfoRoot"));
  visitor->Watch(2);
  ShotOf::HasServers() = true;
  int changed = 0;
  for (const std::string key : kNewsScreens) {
    Words first = Open(key);
    visitor->Watch(kNewsMoment);
    Words later = Read(), again = Open(key);  // what changes by itself tells nothing
    ChangeAccount();
    Words now = Read(), anew = Open(key);
    changed += again != now;
    std::set<std::string> places;
    for (const Words* sight : {&now, &anew})
      for (const auto& [place, words] : *sight) places.insert(place);
    for (const std::string& place : places)
      if (!MayDiffer(place) && first[place] == later[place] && first[place] == again[place])
        EXPECT_EQ(now[place], anew[place]) << key << " keeps " << place;
  }
  EXPECT_GT(changed, static_cast<int>(kNewsScreens.size() / 2));
}

}  // namespace
}  // namespace Game
