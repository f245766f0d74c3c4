#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "model/player/player_events.h"
#include "model/player/player_name_model.h"

namespace Game {

/// A player's name and up to three marks behind it: UxShareManager::PlayerName. Screens get theirs from
/// PlayerNameFactory.
class PlayerName : public RecycleAsset {
 public:
  int FontSize = 18;      // of the name; the marks follow it
  std::string FontColor;  // "#7C421F"; unreadable: invisible

  /// The one below `parent`, made when there is none. One that is there keeps its font.
  static PlayerName* Show(const PlayerNickName& data, engine::Object* parent, int fontSize,
                          const std::string& fontColor);

  /// The marks come from the friends, the own war order, or what the server has told.
  void SetNickNameData(std::optional<PlayerNickName> data);
  const std::optional<PlayerNickName>& NickNameData() const { return nickNameData_; }
  /// The mark of the official circle.
  void SetOfficial(bool official);
  bool Official() const { return official_; }
  /// At the right end of its place, as rivals' names do; else at the left.
  void StandRight(bool right);

  // Nothing without a name bound.
  void ChangeNickName(const std::string& name);
  void ChangeBattlePass(bool battlePass);
  void ChangeFriendAttention(bool attention);
  void Change(const std::string& name, bool battlePass, bool attention);

  void OnRecycle() override;

 private:
  void OnRefreshPlayerName(int id, const std::string& name, bool followed, int warOrder);
  void SetFont();

  engine::Ref<engine::Text> NickName;
  engine::Ref<engine::LayoutElement> BattlePassFlag, FriendAttentionFlag, OfficialFlag;
  std::optional<PlayerNickName> nickNameData_;
  bool official_ = false;

  DESCRIBE(PlayerName, RecycleAsset, FIELDS(NickName, BattlePassFlag, FriendAttentionFlag, OfficialFlag),
           EVENTS(OnRefreshPlayerName, kPlayerNameTold))
};

/// A screen's hold on one name widget.
class PlayerNameBase {
 public:
  void CreatePlayerName(engine::Object* parent, const std::string& name, int playerId, int fontSize,
                        const std::string& fontColor);
  /// Only for the player who is shown already.
  void SetPlayerNameData(const PlayerNickName& data);
  std::optional<PlayerNickName> PlayerNameData() const;
  PlayerName* PlayName() const { return playerName_.Get(); }
  void OnDoRecycle();

 private:
  engine::Ref<PlayerName> playerName_;
};

/// Shows players' names, and asks the server for the marks of those it does not know:
///
///   PlayerNameFactory::OnCreatePlayerName(Name, &NameRoot->Object(), friend.name, friend.id, 20, "#241a26");
///   PlayerNameFactory::OnReleasePlayerName(Name);  // when the row is used anew, or closed
class PlayerNameFactory {
 public:
  using Holder = std::shared_ptr<PlayerNameBase>;

  static Holder GetPlayerNameBase();
  static void OnCreatePlayerName(Holder& holder, engine::Object* root, const std::string& name, int userId,
                                 int fontSize, const std::string& fontColor);
  /// The holder is empty afterwards.
  static void OnReleasePlayerName(Holder& holder);
  /// Shows nobody.
  static void OnResetPlayerName(const Holder& holder);
  static void OnReqProtePlayerName(int userId);
  static void OnReqProtePlayerName(const std::vector<int>& userIds);

 private:
  static std::vector<Holder>& Pool();  // the last one released is used first
};

}  // namespace Game
