#pragma once

#include <memory>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/cards/card_events.h"
#include "model/people/social_events.h"
#include "model/player/player_events.h"
#include "ui/award/common_card_detail.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"
#include "ui/tiles/player_avatar.h"

namespace Game {

struct PlayerProfile;

/// The first page of a profile: who he is, how far he has come, his favourite hero, and who likes him. The
/// player edits his own here; others he can follow and applaud.
class UIProfileInfoView : public UIView<UIProfileInfoView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::ProfileInfoLayer;

  void OnEnter(const BundlePtr& bundle) override;

  void OnClickAvatar();
  void OnClickName();
  void OnClickSign();
  void OnSetFavouriteButtonClicked();
  void OnClickFollow();
  void OnClickLike();

 private:
  void Draw();
  void DrawIdentity();
  void DrawSummary();
  void DrawRanks();
  void DrawFavourite();
  void DrawSocial();

  void OnNameChanged();
  void OnSignChanged();
  void OnAvatarChanged();
  void OnFavouriteHeroChanged(int heroId);
  void OnProfileChanged();
  void AskAgain();
  /// After a lost connection: an answer may have been lost with it.
  void OnRefreshPlayerInfo(engine::Args gain);
  void OnLiked(int userId, int likes);
  void OnFollowAnswered(int status) { followAnswer_ = status; }

  std::shared_ptr<PlayerProfile> profile_;
  bool own_ = false;      // the player's own
  int followAnswer_ = 0;  // to the latest wish to follow somebody; heard before its reply
  double tapped_ = -1;    // the latest tap on "Follow" or "Following", in real seconds
  engine::Ref<PlayerAvatar> playerAvatar_;

  // Shown on the own profile, and on those of others.
  std::vector<engine::Ref<engine::Object>> OwnOnly, OthersOnly;
  engine::Ref<engine::Object> AvatarTrans, AvatarRedPoint;
  engine::Ref<engine::Text> NameTxt, SignTxt, IDTxt;
  engine::Ref<engine::Text> TotalLoginDaysTxt, TotalHerosTxt, TotalEquipsTxt, TotalEmotionsTxt;
  // One day, two days.
  engine::Ref<engine::Text> LoginDaysWord, CardsWord, ThingsWord, VisitsWord, FollowersWord, LikesWord,
      WinsWord, HeroWinsWord;
  engine::Ref<engine::Text> WinCount, MaxStarCount, ArenaWinCount, MaxRankLevel;
  engine::Ref<engine::Image> ArenaIcon, MaxRankIcon;
  engine::Ref<::Game::CommonCardDetail> CommonCardDetail;
  engine::Ref<engine::Text> HeroLevel, HeroWinCount, HeroContinueWinNum;
  engine::Ref<engine::Text> TextView, TextFans, TextLike, TextFollow;
  engine::Ref<engine::Button> BtnLike, BtnFollow,
      BtnFollowing;  // one of the last two, by what he does already

  DESCRIBE(UIProfileInfoView, IUIView,
           FIELDS(OwnOnly, OthersOnly, AvatarTrans, AvatarRedPoint, NameTxt, SignTxt, IDTxt,
                  TotalLoginDaysTxt, TotalHerosTxt, TotalEquipsTxt, TotalEmotionsTxt, LoginDaysWord,
                  CardsWord, ThingsWord, VisitsWord, FollowersWord, LikesWord, WinsWord, HeroWinsWord,
                  WinCount, MaxStarCount, ArenaWinCount, MaxRankLevel, ArenaIcon, MaxRankIcon,
                  CommonCardDetail, HeroLevel, HeroWinCount, HeroContinueWinNum, TextView, TextFans, TextLike,
                  TextFollow, BtnLike, BtnFollow, BtnFollowing),
           METHODS(OnClickAvatar, OnClickName, OnClickSign, OnSetFavouriteButtonClicked, OnClickFollow,
                   OnClickLike),
           EVENTS(OnNameChanged, kNameChanged, OnSignChanged, kSignChanged, OnAvatarChanged, kAvatarChanged,
                  OnFavouriteHeroChanged, kFavouriteHeroChanged, OnProfileChanged, kProfileChanged, OnLiked,
                  kLiked, DrawRanks, kFunctionsOpened, AskAgain, kCollectableUnlocked, OnRefreshPlayerInfo,
                  kHoldingsChanged, OnFollowAnswered, kFollowAnswered))
};

}  // namespace Game
