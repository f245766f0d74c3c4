#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Game {

/// Looks of the badge that tells of something to see or to take.
enum class RedPointType {
  Img,             // a dot
  RedImgAndNum,    // how many
  GreenImgAndNum,  // how many could be had
  RedImgAndNewFont,
  GreenImgAndFreeFont,
};

/// Places that badges belong to; RedPointLeaf may name others. One that has others below it shows their sum.
/// Spelled as they are.
struct RedPointConst {
  static constexpr std::string_view lobby = "Lobby";
  static constexpr std::string_view playerInfo = "Lobby.PlayerInfo";
  static constexpr std::string_view playerOverview = "Lobby.PlayerInfo.PlayerOverview";
  static constexpr std::string_view playerAvatar = "Lobby.PlayerInfo.PlayerOverview.PlayerAvatar";
  static constexpr std::string_view playerAvatarFrame = "Lobby.PlayerInfo.PlayerOverview.PlayerAvatarFrame";
  static constexpr std::string_view shop = "Lobby.Shop";
  static constexpr std::string_view drawCarl = "Lobby.DrawCarl";
  static constexpr std::string_view collect = "Lobby.Collect";
  static constexpr std::string_view cardUpCollect = "Lobby.Collect.CardUpCollect";
  static constexpr std::string_view cardCollect = "Lobby.Collect.CardCollet";
  static constexpr std::string_view cardBack = "Lobby.Collect.CardCollet.CardBack";
  static constexpr std::string_view emoji = "Lobby.Collect.CardCollet.Emoji";
  static constexpr std::string_view monument = "Lobby.Collect.CardCollet.Monument";
  static constexpr std::string_view active = "Lobby.Active";
  static constexpr std::string_view battlePass = "Lobby.BattlePass";
  static constexpr std::string_view friends = "Lobby.Friend";
  static constexpr std::string_view setting = "Lobby.Setting";
  static constexpr std::string_view mail = "Lobby.Setting.Mail";
  static constexpr std::string_view starReward = "Lobby.StarReward";
  static constexpr std::string_view cicle = "Lobby.Cicle";
  static constexpr std::string_view ranking = "Lobby.Ranking";
  static constexpr std::string_view rankingReward = "Lobby.RankingReward";
  static constexpr std::string_view standardReward = "Lobby.StandardReward";
  static constexpr std::string_view customerServiceFeedback = "Lobby.Setting.CustomerServiceFeedback";
  static constexpr std::string_view notice = "Lobby.Setting.Notice";
  static constexpr std::string_view task = "Lobby.TaskOut";
  static constexpr std::string_view taskDay = "Lobby.TaskDay";
  static constexpr std::string_view taskWeek = "Lobby.TaskWeek";
  static constexpr std::string_view taskMonth = "Lobby.TaskMonth";
  static constexpr std::string_view achieveTask = "Lobby.AchieveTask";
};

/// One place. Only leaves are given numbers; the others add up what lies below them.
struct RedPointNode {
  std::string nodeName;  // the last word of its path
  int pointNum = 0;
  RedPointType redPointType = RedPointType::Img;
  RedPointNode* parent = nullptr;
  std::function<void(const RedPointNode&)> numChangeFunc;  // the badge that shows it
  std::vector<std::unique_ptr<RedPointNode>> dicChilds;    // their order decides which look wins

  RedPointNode* FindChild(std::string_view name) const;
  void SetRedPointNum(int num, RedPointType type);
  void ShowNodePointNum() const;

 private:
  void ChangeCurPointNum(int num, RedPointType type);
  void ChangePrePointNum();
};

/// What waits behind the entries of the lobby: `Singleton<RedPointManager>`. RedPointController fills it and
/// puts the badges on the screens.
class RedPointManager {
 public:
  using OnPointNumChange = std::function<void(const RedPointNode&)>;

  /// With the places of RedPointConst and those of all leaves.
  RedPointManager();

  /// None for a path that is not there, and for the root.
  RedPointNode* GetLeafRedPointNode(std::string_view path) const;
  /// Those at or below the path.
  std::vector<RedPointNode*> GetLeafRedPointNodeList(std::string_view path) const;
  static std::string GetLeafRedNodeFullPathName(const RedPointNode& node);

  void SetInvoke(std::string_view path, int num, RedPointType type);
  /// False when the place is not there or has a badge already, which stays.
  bool SetRedPointNodeCallBack(std::string_view path, OnPointNumChange callBack);
  void CancelRedPointNodeCallBack(std::string_view path);
  void ShowNodeInvoke(std::string_view path) const;

 private:
  void Add(std::string_view path);

  std::unique_ptr<RedPointNode> mRootNode;
};

}  // namespace Game
