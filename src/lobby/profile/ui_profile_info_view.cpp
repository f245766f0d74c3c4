/*
 * Draws the first page of a profile and keeps it up to date. OnEnter and OnProfileChanged take the
 * profile from PlayerModel, and Draw decides whether it is the player's own before drawing the
 * sections, some of which depend on that. Clicks mostly send requests or open layers; the handlers
 * at the end write what has changed into the held profile and redraw the section concerned. That
 * profile is shared with PlayerModel, so these changes are seen by whoever else reads it.
 */
#include "lobby/profile/ui_profile_info_view.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

#include "cards/choose/ui_custom_hero_card_items_layer.h"
#include "cards/collecting_controller.h"
#include "config/rank_tables.h"
#include "engine/core/world.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "lobby/player_controller.h"
#include "model/player/player_model.h"
#include "model/player/player_profile.h"
#include "model/player/reports.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "social/friend_controller.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIProfileInfoView)

namespace {

// PlayerProfile::friendState.
enum Relationship { kStrangers, kFollowsMe, kBoth, kIFollow };

// Writes the bare number; SetCount adds the word that goes with it.
void SetNumber(const engine::Ref<engine::Text>& text, int number) {
  text->SetText(std::to_string(number));
}

/// With the word for one, or for another number of them.
void SetCount(const engine::Ref<engine::Text>& text, const engine::Ref<engine::Text>& word, int number,
              const char* one, const char* many) {
  // Only exactly 1 takes the singular; 0 takes the plural like 2 does.
  SetNumber(text, number);
  word->SetText(LanguageMgr::LanguageUI(number == 1 ? one : many));
}

const Cfg_Rank_JsonData* FindRank(const std::vector<Protocol::ArenaRecord>& seasons, int battleType) {
  const auto* ranks = Cfg_Rank_JsonReader::Get<Cfg_Rank_JsonReader>();
  // The first record counts, and a player without records is looked up as segment 1. The result is
  // null when the table or the row is missing, so callers have to check it.
  return ranks ? ranks->GetRankJsonDataFromRank(seasons.empty() ? 1 : seasons.front().segment(), battleType)
               : nullptr;
}

}  // namespace

void UIProfileInfoView::OnEnter(const BundlePtr&) {
  profile_ = Singleton<PlayerModel>::Ref().ProfileData;
  if (profile_) Draw();
}

void UIProfileInfoView::Draw() {
  // Has to be settled first: DrawSocial reads own_ to choose its buttons, and the change handlers
  // ignore their events when it is false.
  own_ = profile_->userId == Singleton<PlayerModel>::Ref().AccountInfo.userId;
  for (const auto& object : OwnOnly) object->SetActive(own_);
  for (const auto& object : OthersOnly) object->SetActive(!own_);
  DrawIdentity();
  DrawSummary();
  DrawRanks();
  DrawFavourite();
  DrawSocial();
  if (!own_) return;
  RedPointController::CreateRedPoint(AvatarRedPoint.Get(), RedPointConst::playerOverview);
}

void UIProfileInfoView::DrawIdentity() {
  NameTxt->SetText(profile_->nickname);
  const bool silent = profile_->sign.empty();
  // Set both ways, because the same text switches between the placeholder for an empty signature
  // and a real one when the player edits it.
  SignTxt->italic = silent;
  SignTxt->SetText(silent ? LanguageMgr::LanguageUI("UI_MainProfile_Tips44") : profile_->sign);
  IDTxt->SetText(Format(LanguageMgr::LanguageUI("UI_ProfileLayer_Prefab_19"), profile_->userId));
  // Created once and kept; later calls only give the existing avatar its new picture and frame.
  if (!playerAvatar_)
    playerAvatar_ = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, AvatarTrans.Get());
  if (playerAvatar_) playerAvatar_->Init(profile_->avatarID, profile_->avatarFrameID);
}

void UIProfileInfoView::DrawSummary() {
  // The widgets' names are no guide to their content: TotalEquipsTxt shows collectNum and
  // TotalEmotionsTxt the chapter.
  SetCount(TotalLoginDaysTxt, LoginDaysWord, profile_->loginDays, "profile_day", "profile_days");
  SetCount(TotalHerosTxt, CardsWord, profile_->ownHeroCardNum, "profile_card", "profile_cards");
  SetCount(TotalEquipsTxt, ThingsWord, profile_->collectNum, "profile_thing", "profile_things");
  SetNumber(TotalEmotionsTxt, profile_->chapter);
}

void UIProfileInfoView::DrawRanks() {
  // kFunctionsOpened calls this directly, possibly while the page has no profile, so the check in
  // OnEnter is not enough.
  if (!profile_) return;
  // WinCount shows the respect, and the victories go to MaxStarCount.
  SetNumber(WinCount, profile_->respect);
  SetCount(MaxStarCount, WinsWord, profile_->winCount, "profile_win", "profile_wins");
  if (const auto* rank = FindRank(profile_->standardRecords, 5)) {
    ArenaWinCount->SetText(rank->rankName());
    SetPicture(ArenaIcon, rank->rankIconMini);
  }
  // Until this mode is in use for the player, a fixed text and picture take the place of the rank.
  // kFunctionsOpened runs this method again, which then replaces them.
  if (Singleton<PlayerModel>::Ref().GetFunctionState(PlayerModel::FunctionType::Func_PeakMode) !=
      PlayerModel::FunctionState::Used) {
    MaxRankLevel->SetText(LanguageMgr::LanguageUI("UI_NewProfileLayer_UnOpen"));
    SetPicture(MaxRankIcon, "UI_Lobby_Profile_EmptyImg");
  } else if (const auto* rank = FindRank(profile_->rankRecords, 7)) {
    MaxRankLevel->SetText(rank->rankName());
    SetPicture(MaxRankIcon, rank->rankIconMini);
  }
}

void UIProfileInfoView::DrawFavourite() {
  // The card and the hero's detail are fetched separately and either can be null. Without a hero
  // the card display is hidden; without a card the stars, wins and streak are 0.
  const Protocol::Card* card = profile_->GetFavouriteCard();
  const CardDetailPtr hero = profile_->GetFavouriteRoleDetail();
  CommonCardDetail->Object().SetActive(hero != nullptr);
  if (hero) {
    CommonCardDetail->Init(hero);
    CommonCardDetail->SetStarValue(card ? card->star() : 0);
    CommonCardDetail->ShowTextMap(false);
  }
  SetNumber(HeroLevel, hero ? hero->lv : 0);
  SetCount(HeroWinCount, HeroWinsWord, card ? PlayerProfile::GetCardTotalWinNum(*card) : 0, "profile_win",
           "profile_wins");
  SetNumber(HeroContinueWinNum, card ? card->winstreakmax() : 0);
}

void UIProfileInfoView::DrawSocial() {
  SetCount(TextView, VisitsWord, profile_->vistors, "profile_visit", "profile_visits");
  SetCount(TextFans, FollowersWord, profile_->fans, "profile_follower", "profile_followers");
  SetCount(TextLike, LikesWord, profile_->likes, "profile_like", "profile_likes");
  // One can like others only, and once: OnLiked sets isLike and redraws, which turns the button
  // off.
  BtnLike->interactable = !own_ && !profile_->isLike;
  // Following covers both kIFollow and kBoth. At most one of the two buttons below is shown, and
  // neither on the player's own profile.
  const bool following = profile_->friendState == kIFollow || profile_->friendState == kBoth;
  BtnFollow->Object().SetActive(!own_ && !following);
  BtnFollowing->Object().SetActive(!own_ && following);
  TextFollow->SetText(LanguageMgr::LanguageUI(
      profile_->friendState == kBoth ? "UI_Lobby_Social_Info_Prefab_8" : "UI_Lobby_Social_Info_Prefab_7"));
}

// ---------------------------------------------------------------- what the player does

void UIProfileInfoView::OnClickAvatar() {
  if (own_) CollectingController::ShowAvatarLayer();
}

void UIProfileInfoView::OnClickName() {
  if (own_) Singleton<PlayerController>::Ref().ShowReNameLayer(profile_->nickname);
}

void UIProfileInfoView::OnClickSign() {
  if (own_) Singleton<PlayerController>::Ref().ShowSignLayer(profile_->sign);
}

void UIProfileInfoView::OnSetFavouriteButtonClicked() {
  constexpr int kChoosesFavourite = 107;
  LayerManager::ShowLayer(
      LayerType::UICustomHeroCardItems, LayerKind::PopUpTapOutside,
      Bundle()
          .Put(UICustomHeroCardItemsLayer::kTitle, LanguageMgr::LanguageUI("UI_MainProfile_Tips94"))
          .Put(UICustomHeroCardItemsLayer::kOKButtonTxt, LanguageMgr::LanguageUI("UI_MainProfile_Tips95"))
          .Put(UICustomHeroCardItemsLayer::kCallback,
               [](int hero) { Singleton<PlayerController>::Ref().OnReq1614(hero); })
          .Put(UICustomHeroCardItemsLayer::kActiveOnly, false)
          .Put(UICustomHeroCardItemsLayer::kGrayIfUnactive, true)
          .Put(UICustomHeroCardItemsLayer::kDefaultType, 0)
          .Put(UICustomHeroCardItemsLayer::kMaxItemsPerLine, 5));
  ReportStep(kChoosesFavourite);
}

void UIProfileInfoView::OnClickFollow() {
  // The answer changes the button under his finger: the second half of a double tap would take it back.
  constexpr double kDoubleTap = 0.5;
  const double now = engine::World::Get().Time.real_now;
  // exchange stores the time even of a tap that is dropped, so each is measured from the one
  // before: of taps at 10.0, 10.3 and 10.6 only the first counts. The initial -1 lets a first tap
  // through.
  if (now - std::exchange(tapped_, now) < kDoubleTap) return;
  // Holds the profile that was tapped, not whatever profile_ points to later. A late answer is
  // thus written to the right player, and the page is redrawn only if he is still shown. The
  // followers never drop below 0.
  const auto become = [this, profile = profile_](int state, int fans) {
    profile->friendState = state;
    profile->fans = std::max(0, profile->fans + fans);
    if (profile == profile_) DrawSocial();
  };
  // A second tap before the answer changes nothing.
  const int before = profile_->friendState;
  // True until one answer has changed the state. With 10 followers, the first of two answers to
  // "Follow" makes 11; the second finds a different state and leaves it at 11.
  const auto once = [profile = profile_, before] { return profile->friendState == before; };
  const auto followed = [=, this] {
    constexpr int kDone = 1, kAlready = 2;
    // followAnswer_ is read when the reply comes, after OnFollowAnswered has stored the status.
    // Both codes lead to the same state, but only kDone adds a follower; kAlready adds 0. Another
    // status changes nothing.
    if (once() && (followAnswer_ == kDone || followAnswer_ == kAlready))
      become(before == kFollowsMe ? kBoth : kIFollow, followAnswer_ == kDone);
  };
  FriendController& friends = Singleton<FriendController>::Ref();
  if (before == kIFollow || before == kBoth)
    friends.OnReq1903(profile_->userId, {this, [=] {
                                           // Giving up following undoes only the player's half:
                                           // kBoth becomes kFollowsMe and kIFollow becomes
                                           // kStrangers, with one follower less.
                                           if (once()) become(before == kBoth ? kFollowsMe : kStrangers, -1);
                                         }});
  else
    friends.Follow(profile_->userId, {this, followed});
}

void UIProfileInfoView::OnClickLike() {
  // Nothing is counted here; the new total and the disabled button come with OnLiked.
  Singleton<PlayerController>::Ref().OnReq1619(profile_->userId);
}

// ---------------------------------------------------------------- what has changed

void UIProfileInfoView::OnNameChanged() {
  if (!own_) return;
  // The held profile is brought in line with the player's account before redrawing, because
  // DrawIdentity reads only the profile.
  profile_->nickname = Singleton<PlayerModel>::Ref().AccountInfo.nickname;
  DrawIdentity();
}

void UIProfileInfoView::OnSignChanged() {
  if (!own_) return;
  profile_->sign = Singleton<PlayerModel>::Ref().BaseInfo.sign;
  DrawIdentity();
}

void UIProfileInfoView::OnAvatarChanged() {
  if (!own_) return;
  const PlayerModel::Base& me = Singleton<PlayerModel>::Ref().BaseInfo;
  profile_->avatarID = me.avatarID;
  profile_->avatarFrameID = me.avatarFrameID;
  DrawIdentity();
}

void UIProfileInfoView::OnFavouriteHeroChanged(int heroId) {
  if (!own_) return;
  // Must be set before DrawFavourite, which asks the profile for its favourite card and hero
  // again.
  profile_->favoriteId = heroId;
  DrawFavourite();
}

void UIProfileInfoView::OnProfileChanged() {
  profile_ = Singleton<PlayerModel>::Ref().ProfileData;
  // A full redraw, since the new profile may belong to somebody else and own_ has to be worked out
  // again.
  Draw();
}

void UIProfileInfoView::OnRefreshPlayerInfo(engine::Args gain) {
  // A non-empty gain is left alone. Otherwise the four handlers are run as if their events had
  // come, which copies the player's present values into the profile.
  if (!gain.empty() || !own_) return;
  OnNameChanged();
  OnSignChanged();
  OnAvatarChanged();
  OnFavouriteHeroChanged(Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId);
}

/// He owns more now.
void UIProfileInfoView::AskAgain() {
  // Asks for the same player again, whether or not the profile is the player's own.
  if (profile_) Singleton<PlayerController>::Ref().ShowProfile(profile_->userId);
}

void UIProfileInfoView::OnLiked(int userId, int likes) {
  // The answer may concern a player whose profile is no longer the one shown.
  if (!profile_ || userId != profile_->userId) return;
  // likes is the new total, not an increase, so hearing the same answer twice does no harm.
  profile_->likes = likes;
  profile_->isLike = true;
  DrawSocial();
}

}  // namespace Game
