#pragma once

#include <string>
#include <vector>

#include "battle/core/pvp_scene_model.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/people/social_events.h"
#include "model/people/social_model.h"
#include "net/connection_events.h"
#include "ui/parts/ui_effects.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/player_name.h"

namespace Game {

class CommonCardSimple;

/// What one hero, or a side's items, did in the battle: a column of damage, healing and damage blocked that
/// lifts him and his cards, and how the cards' stars have changed.
class UIBattleResultInfoHeroPos : public engine::Component {
 public:
  static constexpr const char* STAR_UPPER_LIMIT_CONFIG_FIELD = "starUpperLimit";

  void Init(const PVP::BattleShowLog& battleShowLog, bool isShowStar, float delayTime, bool isAI);
  void InitItem(const PVP::BattleShowLog& battleShowLog, const std::string& teamID, bool isMyTeam,
                bool isShowStar, float delayTime, bool isAI);
  /// Did more than any other of its side.
  void ShowCrown(bool show);

 private:
  /// Below one of the two cards: how its stars have changed, how many of them a hard battle brought, or that
  /// it was lent.
  struct Box {
    engine::Object &root, &star;
    engine::Text &change, &bonus, &note;
    UINumberAnim &count, &bonusCount;
  };
  Box BoxA() const;
  Box BoxB() const;
  void SetCard(int id, int lv, const Box& box, int talent, int skin);
  void ShowHero();
  void ShowStars(int id, const Box& box) const;
  int StarsOf(int id) const;
  int ShowAIStar(int id) const;
  void InitProgress();
  void PlayProgressAnim(engine::Image& bar, engine::Text& text, int value, float from, float height,
                        float delay);

  engine::Ref<engine::Object> TranBoxA, TranBoxB, StarA, StarB, Lift, Cards, Crown, Fallen;
  engine::Ref<engine::Text> TextStarA, TextStarB, TextStarAUp, TextStarBUp, TextInfoA, TextInfoB,
      TextProgressA, TextProgressB, TextProgressC, TextFallen;
  engine::Ref<UINumberAnim> AnimTextStarA, AnimTextStarB, AnimTextStarAUp, AnimTextStarBUp;
  engine::Ref<engine::Image> Figure, ImgProgressA, ImgProgressB, ImgProgressC;
  float BarWidth = 52.5f;
  float MaxHeight = 162;      // of the tallest column
  float MinShowTextVal = 28;  // a bar must be taller than this to show its number

  PVP::BattleShowLog log_;
  bool isShowStar_ = false, isMyTeam_ = false, isAI_ = false;
  float delayTime_ = 0;

  DESCRIBE(UIBattleResultInfoHeroPos, engine::Component,
           FIELDS(TranBoxA, TranBoxB, StarA, StarB, Lift, Cards, Figure, Crown, Fallen, TextFallen, TextStarA,
                  TextStarB, TextStarAUp, TextStarBUp, TextInfoA, TextInfoB, TextProgressA, TextProgressB,
                  TextProgressC, AnimTextStarA, AnimTextStarB, AnimTextStarAUp, AnimTextStarBUp, ImgProgressA,
                  ImgProgressB, ImgProgressC, BarWidth, MaxHeight, MinShowTextVal))
};

/// The last screen of a battle: both sides, who did what, and the way home.
class UIBattleResultInfoLayer : public BaseLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnDestroy() override;

  void OnClickExit();
  void OnPraiseOppentClicked();
  void OnFollowClicked();
  // Tell others of the battle: a code to watch it with, or a post.
  void OnShareClicked();
  void OnGenerateLinkButtonClicked();
  void OnShareMomentButtonClicked();
  /// Shall the rival become a friend?
  void ShowRequestFriendDialog();

 private:
  void FillPlayer(PVP::TeamType side);
  bool CheckShowStar() const;
  void InitHeroProgressInfo();
  void ShowLastBlow();
  void SetRankInfo();
  void CheckSocialInfo();
  int RivalId() const;
  void OnSearchSocialEvent(const SocialModel::Social& social);
  void OnFollowAnswered(int status);
  void ShowFollowed(bool followed);
  void OnAddFansEvent(int follower);
  void OnBePraisedEventEvent(const SocialModel::Social& social);
  void OnReconnected();

  engine::Ref<engine::Object> Win, Lose, TranMyHead, TranEnemyHead, MyStar, EnemyStar, PlayerNameRoot,
      EnemyPlayerNameRoot, HardBattleObj, SocialObj, FollowedButton, FollowedTipsObj, BePraisedTipsObj,
      ShareButtonObj, ShareOptionsObj;
  engine::Ref<engine::Text> TextBattleName, TextLastBlow, TextMyStar, TextEnemyStar, TextMyStarExt;
  engine::Ref<engine::Button> FollowButton, PraiseButton;
  std::vector<engine::Ref<engine::Object>> RankObj;
  std::vector<engine::Ref<engine::Text>> RankNames;
  std::vector<engine::Ref<engine::Image>> RankIcons;
  std::vector<engine::Ref<UIBattleResultInfoHeroPos>> MyUIBattleResultInfoHeroPos,
      EnemyUIBattleResultInfoHeroPos;
  PVP::BattleType battleType_ = PVP::BattleType::None;
  PlayerNameFactory::Holder myName_, rivalName_;
  bool praise_waits_ = false;  // for its answer

  DESCRIBE(UIBattleResultInfoLayer, BaseLayer,
           FIELDS(Win, Lose, TranMyHead, TranEnemyHead, MyStar, EnemyStar, PlayerNameRoot,
                  EnemyPlayerNameRoot, HardBattleObj, SocialObj, FollowedButton, FollowedTipsObj,
                  BePraisedTipsObj, ShareButtonObj, ShareOptionsObj, TextBattleName, TextLastBlow, TextMyStar,
                  TextEnemyStar, TextMyStarExt, FollowButton, PraiseButton, RankObj, RankNames, RankIcons,
                  MyUIBattleResultInfoHeroPos, EnemyUIBattleResultInfoHeroPos),
           METHODS(OnClickExit, OnPraiseOppentClicked, OnFollowClicked, OnShareClicked,
                   OnGenerateLinkButtonClicked, OnShareMomentButtonClicked, ShowRequestFriendDialog),
           EVENTS(OnSearchSocialEvent, kSocialFound, OnFollowAnswered, kFollowAnswered, OnAddFansEvent,
                  kFollowed, OnBePraisedEventEvent, kApplause, OnReconnected, kReconnected))
};

}  // namespace Game
