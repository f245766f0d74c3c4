/*
 * Signs a visitor in, opens one screen after another and compares what stands on it before and
 * after something happens to the account or to the line. News changes the account on the servers
 * while a page is open, then holds that page against the same page opened afresh. Reader cuts the
 * connection and expects the page to look as it did. Both take more than one look beforehand, so
 * that what moves by itself is left out. SignIn() comes first in each test, and Open() must
 * precede Read(), which looks for the layer that Open() remembered.
 */
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>

#include "app/shot.h"
#include "cards/card_controller.h"
#include "engine/core/world.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selectable.h"
#include "engine/ui/text.h"
#include "foundation/constant.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "lobby/mail/mail_controller.h"
#include "model/cards/card_model.h"
#include "model/player/player_model.h"
#include "net/connection_events.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "sandbox/change.h"
#include "sandbox/evenings/headless_client.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/people/mail.h"
#include "shop/shop_controller.h"
#include "tests/app/road.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/dialogs/doors.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {
namespace {

constexpr float kNewsMoment = 5;  // until numbers have counted up, and awards have flown

// These are keys for Open(): "profile" and "mails" have branches of their own there, the rest go
// to OpenSample(). One account goes through the whole list, so each round adds to what the earlier
// ones gave it.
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
  // SignIn() sets this flag, which is no member and so outlives the fixture. Left set, it would
  // carry over to whatever test runs next in the same process.
  ~News() override { ShotOf::HasServers() = false; }

  void SignIn() {
    Start("English", 1560, 720);
    visitor->rushes = true;
    visitor->Type("UserNameField", "Rich");
    visitor->Tap("BtnStart");
    ASSERT_TRUE(visitor->WaitFor("PlayerInfoRoot"));
    visitor->Watch(2);
    ShotOf::HasServers() = true;
  }

  // Goes back to the lobby, opens the screen of this key and returns what can be read there. The
  // bound of 50 closings ends the loop even if the lobby's layer never comes to the top.
  Words Open(const std::string& key) {
    constexpr int kMostLayers = 50, kStandingPools = 2;
    for (int i = 0; i < kMostLayers && Top() != LayerType::UI_Lobby_Main_Prefab.Name(); ++i)
      LayerManager::CloseLayer();
    visitor->Watch(0.3f);
    if (key == "mails")
      Singleton<MailController>::Ref().ShowMailLayer();
    else if (key == "profile")
      ShowProfile(Singleton<PlayerModel>::Ref().AccountInfo.userId);
    else if (key == "draws")
      ShopController::ShowDrawCardRecordsLayer(kStandingPools);
    else if (key == "rival")
      LayerManager::ShowLayer(LayerType::FriendBattleRequest, LayerKind::Dialog,
                              Bundle().Put(DialogExtra::kRival, sandbox::Accounts::kFirstPerson + 7));
    else
      OpenSample(key);
    visitor->Watch(0.5f);  // until the server has told it
    // Remembered before the two further seconds, so that a layer which pops up meanwhile does not
    // become the one that Read() looks at.
    layer_ = Top();
    visitor->Watch(2);
    return Read();
  }

  // Looks for the remembered layer by its name, so it need not be the uppermost; once it is
  // closed, the map is empty. Objects that share a path are joined in one entry: texts "12" and
  // "5" give "12; 5; ", and a lit button that also bears the text "OK" gives "OK; lit; ".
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
    // Taken before anything is given, so both loops below go over the cards he had at the start.
    const CardModel::Cards cards = Singleton<CardModel>::Ref().Get();
    servers.loop.Do([&] {
      sandbox::Change::Make(servers, me, [&](sandbox::Change& change) {
        // Each award that Give() returns goes into the one push, so the client is told the same
        // amounts that the servers have booked.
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
    // The client needs this moment to take in the push before it asks for levels below.
    visitor->Watch(0.5f);
    for (const CardModel::Card& card : cards)
      if (card->ty == CardItemType::HeroCard) Singleton<CardController>::Ref().OnReq1301(card->uid, {});
    // The growing number makes every follower another person, "Fan1", then "Fan2", across all
    // calls of one test. He stays until this function ends, so he is still there while the news
    // arrives.
    sandbox::HeadlessClient fan(servers, "Fan" + std::to_string(++fans_));
    Protocol::request1902 follow;
    follow.add_friendids(me);
    follow.set_status(2);
    fan.Send(1902, follow);
    visitor->Watch(kNewsMoment);
    // Several levels can bring several lists. The second after each closing lets the next one
    // appear before Top() is asked again.
    while (Top() == LayerType::UI_ItemList_Prefab.Name()) {  // what the levels have brought
      LayerManager::CloseLayer();
      visitor->Watch(1);
    }
  }

  // Without any layer this is an empty string, which equals no layer's name, so callers can
  // compare it without a check.
  static std::string Top() {
    const IntentPtr top = LayerManager::GetCurLayerIntent();
    return top ? top->LayerType.Name() : "";
  }

 private:
  std::string layer_;
  int fans_ = 0;
};

// Searches the whole path, so a match anywhere in it is enough: everything below an object called
// "TextTime" may differ too, and so may a "TextTimeLeft".
bool MayDiffer(std::string_view place) {
  constexpr std::array<std::string_view, 6> kPlaces{
      "CountDown", "LeftDate", "TextTime", "StatusTxt",  // it may just then be a minute later
      "AddValue",                                        // by how much a hero has grown before his eyes
      "TextFans",                                        // a profile is as the server has told it
  };
  return std::ranges::any_of(kPlaces, [&](std::string_view name) { return place.find(name) != place.npos; });
}

TEST_F(News, AreOnTheScreenThatIsOpen) {
  SignIn();
  int changed = 0;
  for (const std::string key : kNewsScreens) {
    Words first = Open(key);
    visitor->Watch(kNewsMoment);
    // Declarations run from left to right, so Read() sees the page that is still open before
    // Open() closes it. The same order counts for `now` and `anew` below.
    Words later = Read(), again = Open(key);  // what changes by itself tells nothing
    ChangeAccount();
    Words now = Read(), anew = Open(key);
    // Counts the screens on which the change could be seen while they stayed open. Without it the
    // test would also pass if nothing had happened at all.
    changed += again != now;
    // Places from both looks, so that one which has vanished from the open page, or should have
    // vanished, is compared with an empty string. A place that reads "100; " in all three early
    // looks and "150; " in `anew` must read "150; " in `now`; one that went from "9; " to "4; " by
    // itself is passed over.
    std::set<std::string> places;
    for (const Words* sight : {&now, &anew})
      for (const auto& [place, words] : *sight) places.insert(place);
    for (const std::string& place : places)
      if (!MayDiffer(place) && first[place] == later[place] && first[place] == again[place])
        EXPECT_EQ(now[place], anew[place]) << key << " keeps " << place;
  }
  // With 14 screens the half is 7, so at least 8 must have changed.
  EXPECT_GT(changed, static_cast<int>(kNewsScreens.size() / 2));
}

TEST_F(News, OfWhatALevelBringsComeOnceTheHeroHasSpoken) {
  constexpr int kHero = 1003;
  constexpr float kFrame = 1 / 60.f;
  SignIn();
  visitor->rushes = false;
  Open("UI_Lobby_Hero_DetailInfo_Prefab");
  const std::string page = Top();
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  servers.loop.Do(
      [&] { sandbox::Change::Make(servers, me, [](sandbox::Change& change) { change.Give(kHero, 100); }); });
  // The clock of the servers goes by whole seconds here: one begins.
  const auto now = [&] { return servers.loop.Do([&] { return servers.clock.Now(); }); };
  for (const int second = now(); now() == second;) visitor->Watch(kFrame);
  Singleton<CardController>::Ref().OnReq1301(Singleton<CardModel>::Ref().Get(kHero)->uid);
  ASSERT_TRUE(visitor->WaitFor("DialogBox"));
  // Looks at every frame while the hero speaks, so that even a layer that covers the page only
  // briefly is caught. The list of what the level brought is due only after the box has gone.
  while (Visitor::Find("DialogBox")) {
    ASSERT_EQ(Top(), page) << "it covers him";
    visitor->Watch(kFrame);
  }
  EXPECT_TRUE(visitor->WaitFor(LayerType::UI_ItemList_Prefab.Name(), 2));
}

struct Page {
  const char* screen;
  // If set, ReadOn() is left out: a list that returns to its top could not match a look taken two
  // pages further on.
  bool begins_anew = false;  // its list, from the top
};
constexpr Page kPages[] = {{"UI_Lobby_CardMainLayer_Prefab", true},
                           {"UI_Lobby_Hero_DetailInfo_Prefab"},
                           {"UI_Lobby_Equip_DetailInfo_Prefab"},
                           {"UI_Lobby_Item_DetailInfo_Prefab"},
                           {"hero.voices"},
                           {"hero.ranks"},
                           {"hero.comments"},
                           {"talents.locked"},
                           {"UI_Lobby_Skin_Prefab"},
                           {"tutorial.lineup"},
                           {"UI_Lobby_MyCollecting_Prefab"},
                           {"UI_Lobby_FriendGroup_CardExchange_Prefab"},
                           {"UI_Lobby_BattlePassTask_Prefab"},
                           {"UI_Lobby_Social_Prefab"},
                           {"circle.official"},
                           {"mails"},
                           {"draws"},
                           {"rival"}};

/// Somebody who reads as the line is lost for a moment.
class Reader : public News {
 protected:
  /// What is to be seen where.
  static Words See() {
    // Other than Read(), this asks for the uppermost layer each time and puts the position into
    // the key. A text that moves from "120 340" to "120 341" is therefore missing at its old
    // place, which Compare() reports. Only the point where a part stands decides whether it is on
    // the screen, not its size.
    Words all;
    const auto add = [&](const engine::Component& part, const std::string& look) {
      const engine::Vec2 at = Visitor::PlaceOf(part.Object()), screen = engine::ScreenSize();
      if (part.Running() && !look.empty() && at.x >= 0 && at.y >= 0 && at.x < screen.x && at.y < screen.y)
        all[fmt::format("{} at {:.0f} {:.0f}", part.Object().Path(), at.x, at.y)] += look + "; ";
    };
    const engine::Object* layer = LayerManager::GetInstance().GetRootCanvas()->Find(Top());
    if (!layer) return all;
    for (const engine::Text* text : layer->GetAllBelow<engine::Text>()) add(*text, text->text);
    for (const engine::Image* image : layer->GetAllBelow<engine::Image>())
      if (image->sprite && !image->sprite->name.ends_with("_bust"))
        add(*image, image->sprite->name);  // they breathe
    return all;
  }
  /// Two pages on, as far as there is more.
  void ReadOn() {
    for (int page = 0; page < 2; ++page) {
      // The two flags become 0 or 1 and choose the direction: a list that only scrolls vertically,
      // with a view of 400 by 600, moves by 0 and 600.
      for (engine::ScrollView* list :
           LayerManager::GetInstance().GetRootCanvas()->GetAllBelow<engine::ScrollView>())
        list->SetOffset(list->Offset() + list->ViewSize() * engine::Vec2(list->horizontal, list->vertical));
      visitor->Watch(1);
      if (Visitor::Find("LoadMore")) visitor->Tap("LoadMore");
      visitor->Watch(1);
    }
  }
  // Cuts every connection, runs `meanwhile` while the client is without one, and returns some time
  // after it has reconnected. The listener is added before the cut so that a quick return is not
  // missed.
  void LoseLine(const std::function<void()>& meanwhile = [] {}) {
    bool is_back = false;
    const MessageHandler heard([&](engine::Args) { is_back = true; });
    MessageCenter::AddMsgListener(kReconnected.name, heard);
    servers.game.CloseAll();
    meanwhile();
    // Expects rather than asserts, so that the removal below is reached even if the line stays
    // away. The listener refers to `is_back`, which ends with this function.
    EXPECT_TRUE(visitor->WaitUntil("the line", [&] { return is_back; }));
    MessageCenter::RemoveMsgListener(kReconnected.name, heard);
    visitor->Watch(kNewsMoment);
  }
  /// `later`: what moves by itself tells nothing.
  static void Compare(const std::string& what, const Words& before, const Words& later, Words now) {
    // Judges only places that looked alike in `before` and `later`; what is new in `now` is not
    // reported. `now` is a copy because looking up a missing place adds an empty entry, which then
    // fails against the old look.
    for (const auto& [place, look] : before)
      if (const auto same = later.find(place);
          same != later.end() && same->second == look && !MayDiffer(place))
        EXPECT_EQ(now[place], look) << what << ": " << place;
  }
};

TEST_F(Reader, FindsAllAsItWasWhenTheLineIsBack) {
  SignIn();
  servers.loop.Do([&] {
    sandbox::Change::Make(servers, Singleton<PlayerModel>::Ref().AccountInfo.userId,
                          [](sandbox::Change& change) {
                            change.player.clear_cools();     // he may swap cards again
                            change.player.clear_bagitems();  // what he could learn would hide what is new
                            for (const Protocol::Card& card : change.player.cards())
                              change.Mark(Protocol::COLLECTION, card.cardid());
                          });
  });
  LoseLine();
  for (const auto& [screen, begins_anew] : kPages) {
    // Opens the page while there is no line, and again below with one. What the first attempt
    // shows after the return must equal the second.
    LoseLine([&] { Open(screen); });
    const Words late = See();
    Open(screen);
    // Had nothing opened, the lobby would be compared with itself and all would seem well.
    EXPECT_NE(Top(), LayerType::UI_Lobby_Main_Prefab.Name()) << screen;
    Words before = See();
    visitor->Watch(kNewsMoment);
    Compare(std::string(screen) + " opened without a line", before, See(), late);

    if (!begins_anew) ReadOn();
    before = See();
    visitor->Watch(kNewsMoment);
    const Words later = See();
    LoseLine();
    Compare(screen, before, later, See());
  }
}

}  // namespace
}  // namespace Game
