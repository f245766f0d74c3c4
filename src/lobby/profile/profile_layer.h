/*
 * Binds the widgets of a one-page profile screen to a shared PlayerProfile that arrives with the
 * intent. The profile is held from OnEnter on, and own_ decides whether clicks and change events
 * have any effect. DESCRIBE lists the widgets, the click handlers and the three player events that
 * lead to ShowChange.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/ui/dropdown.h"
#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/player/player_events.h"
#include "ui/parts/tab_group.h"
#include "ui/stack/titled_layer.h"
#include "ui/tiles/player_avatar.h"

namespace Game {

struct PlayerProfile;

/// A profile on a single page: who he is, his ranks, and one list of heroes, equipment or battles.
class ProfileLayer : public TitledLayer {
 public:
  // The opener must put the profile under this key; OnEnter shows nothing of a profile when it is
  // null.
  static constexpr Extra<std::shared_ptr<PlayerProfile>> kProfile{"profile"};

  // The values are compared with the TabIndex of the entries in Lists, so they start at 1 and must
  // match the tabs.
  enum ProfileType { Hero = 1, Equip, BattleRecord };

  std::string TopBarTitle() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

  // Only on the player's own.
  void OnClickAvatar();
  void OnClickName();
  void OnClickSign();

 private:
  void ShowIdentity();
  void ShowChange();
  void ShowRanks();
  void ShowList(int type);

  std::shared_ptr<PlayerProfile> profile_;
  bool own_ = false;
  // Borrowed from UxShareManager and handed back in OnExit; null before the first ShowIdentity.
  engine::Ref<PlayerAvatar> playerAvatar_;

  engine::Ref<engine::Object> AvatarTrans, ImgHeart, OwnOnly;
  engine::Ref<engine::Text> NameTxt, SignTxt, IDTxt;
  engine::Ref<engine::Text> TotalLoginDaysTxt, TotalHerosTxt, TotalEquipsTxt, TotalEmotionsTxt;
  engine::Ref<engine::Text> PeekWinNumsTxt, PeekAllWinNumTxt, ArenaWinNumsTxt, ArenaStarsTxt;
  engine::Ref<engine::Dropdown> DropdownDate;
  // Both run in parallel: at each index exactly one of the two objects is active.
  std::vector<engine::Ref<engine::Object>> UnOpenFunObj, OpenFunObj;  // stars, victories, ranked play
  std::vector<engine::Ref<engine::Text>> TxtAllWinInfo;               // of the first two
  engine::Ref<engine::Image> ImgRankBg;
  engine::Ref<engine::Text> MaxRankLevelTxt;  // points within the highest rank
  engine::Ref<UITabGroup> Lists;
  engine::Ref<engine::ListView> List;

  DESCRIBE(ProfileLayer, TitledLayer,
           FIELDS(AvatarTrans, ImgHeart, OwnOnly, NameTxt, SignTxt, IDTxt, TotalLoginDaysTxt, TotalHerosTxt,
                  TotalEquipsTxt, TotalEmotionsTxt, PeekWinNumsTxt, PeekAllWinNumTxt, ArenaWinNumsTxt,
                  ArenaStarsTxt, DropdownDate, UnOpenFunObj, OpenFunObj, TxtAllWinInfo, ImgRankBg,
                  MaxRankLevelTxt, Lists, List),
           METHODS(OnClickAvatar, OnClickName, OnClickSign),
           EVENTS(ShowChange, kNameChanged, ShowChange, kSignChanged, ShowChange, kAvatarChanged))
};

}  // namespace Game
