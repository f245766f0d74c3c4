#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "model/player/red_point_events.h"
#include "model/player/red_point_model.h"
#include "net/reply_action.h"

namespace engine {
class Object;
}

namespace Game {

class CommonRedPoint;

/// Puts the badges on the screens, and tells the server what the player has seen. What they show is counted
/// by each feature's RedPointLeaf.
///
///   RedPointController::CreateRedPoint(MailButton.Get(), RedPointConst::mail);  // in OnEnter
class RedPointController {
 public:
  /// A badge on `redPointTran` that follows this place of the tree. One that is there stays with its own.
  /// `effect` shows and hides with it from the next change on.
  static CommonRedPoint* CreateRedPoint(engine::Object* redPointTran, std::string_view path,
                                        engine::Object* effect = nullptr);
  /// A badge that only shows what it is told. Number 0 hides it. `effect` shows and hides with a new badge;
  /// one that is there keeps its own.
  static void CreateRedPoint(engine::Object* redPointTran, RedPointType ty, int redPointNum,
                             engine::Object* effect = nullptr);

  // The player has seen what was marked: it goes here at once, and on the server. `value` is what the server
  // expects with the ids.
  static void OnSyncStateRedPosProto(RedPosType type, int id, int value = 1, ReplyAction action = {});
  static void OnSyncStateRedPosProto(RedPosType type, const std::map<int, int>& values,
                                     ReplyAction action = {});
  static void OnSyncStateRedPosProto(RedPosType type, const std::vector<int>& ids, int value = 1,
                                     ReplyAction action = {});
  // Parts of something: the skins of a hero, the tasks of an activity.
  static void OnSyncStateRedPossProto(RedPosType type, int id, int part, ReplyAction action = {});
  static void OnSyncStateRedPossProto(RedPosType type, int id, const std::vector<int>& parts,
                                      ReplyAction action = {});
};

}  // namespace Game
