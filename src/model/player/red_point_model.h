#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "foundation/after_event.h"
#include "foundation/base_model.h"
#include "model/player/red_point_tree.h"

namespace Protocol {
class response2102;
}

namespace Game {

/// What the server marks as new, or as waiting for the player.
enum class RedPosType {
  CardShop,
  CollectionShop,
  DrawCardShop,
  DiscountShop,
  Collection,
  Avatar,
  AvatarFrame,
  Face,
  CardBg,
  Monument,
  Activity,
  Officered,
  Radinbow,
  LimitTime,
  Ranking,
  ActivityTask,  // tasks, by activity
  FlashCard,
  Skin,   // skins, by hero
  Voice,  // lines, by hero
  Picture,
  ClientDealNotify,  // customer service has answered
  BattlePassTask,
  BattlePassTaskAward,
  Count,
};

/// What a badge shows. Number 0: nothing.
struct RedPoint {
  RedPointType type = RedPointType::Img;
  int num = 0;
};

/// Where a place of the red-point tree has its number from, and the events after which it is counted again.
/// Stands beside the feature, and is all that the tree needs to know of a new place:
///
///   static const RedPointLeaf kUnread("Lobby.Setting.Mail", [] {
///     return RedPoint{RedPointType::Img, Singleton<MailModel>::Ref().GetRedPoint()};
///   }, kMailsArrived, kMailRead);
///
/// All are counted after the login and whenever the lobby opens. A button shows its badge with
/// `ShowsRedPoint.Of="Lobby.Setting.Mail"` in its template.
struct RedPointLeaf {
  using Getter = RedPoint (*)();
  template <class... Events>
  RedPointLeaf(std::string_view path, Getter getter, const Events&... events) {
    Enter(path, getter);
    (AfterEvent(events, [path] { Count(path); }), ...);
  }

  static Getter Find(std::string_view path);  // none: no feature fills it
  static std::vector<std::string_view> Places();
  /// Gives the tree this place's number of now.
  static void Count(std::string_view path);
  static void CountAll();

 private:
  static void Enter(std::string_view path, Getter getter);
};

/// A feature that keeps marks of its own beside the server's forgets them here, once the player has seen what
/// is new:
///
///   static const RedPointSeen kCards(RedPosType::Collection,
///                                    [](int cardId, const std::vector<int>&) { ... });
struct RedPointSeen {
  using Forget = void (*)(int id, const std::vector<int>& parts);  // parts: of types whose marks have some
  RedPointSeen(RedPosType type, Forget forget);

  static Forget Find(RedPosType type);
};

/// The server's marks, and some that only the client makes: `Singleton<RedPointModel>`. To clear them use
/// RedPointController, which tells the server, too.
class RedPointModel : public BaseModel {
 public:
  using Parts = std::map<int, std::vector<int>>;  // the parts marked, by the id that they belong to
  struct Marks {
    bool whole = false;         // the type as such, without ids
    std::map<int, int> redPos;  // id = a value that depends on the type
    Parts redPoss;
  };

  void Clear();
  /// A type that comes replaces what was known of it.
  void ParseRedPos(const Protocol::response2102& message);

  /// The marked ids; 0 alone for a type marked as a whole.
  std::vector<int> GetRedPosListFromType(RedPosType type) const;
  int GetRedPointNumByRedPosType(RedPosType type) const;
  /// Of all parts.
  int GetRedPointNumByRedPossType(RedPosType type) const;
  /// The value of a marked id, else -1.
  int GetRedPosDataTypeFromID(RedPosType type, int id) const;
  int GetRedPossNumFromID(RedPosType type, int id) const;
  int GetRedPossNumFromID(RedPosType type, int id, int part) const;  // 1 or 0
  bool ExistsRedPoss(RedPosType type) const;

  // Marks of the client: skins and voices by hero, pictures by card.
  void AddLocalRedPos(RedPosType type, int id, int part);
  void RemoveLocalRedPos(RedPosType type, int id, const std::vector<int>& parts);
  int GetRedPointNumFromLocal(RedPosType type) const;
  int GetRedPointNumFromLocal(RedPosType type, int id) const;
  int GetRedPointNumFromLocal(RedPosType type, int id, int part) const;  // 1 or 0

  // The server's, or the client's where it has none.
  int GetHeroUnlockVoicesRedPointNum() const;
  int GetHeroSkinsRedPointNum() const;
  int GetHeroIllustrationRedPointNum() const;

  // What was seen goes at once, without waiting for the server.
  void OnRemoveRedPosDic(RedPosType type, const std::map<int, int>& ids);
  void OnRemoveRedPossDic(RedPosType type, const Parts& parts);

 private:
  const Marks* Find(RedPosType type) const;
  const std::vector<int>& Local(RedPosType type, int id) const;

  std::map<RedPosType, Marks> RedPosDic;
  std::map<RedPosType, Parts> _localIds;
};

}  // namespace Game
