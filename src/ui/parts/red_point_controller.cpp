/*
 * Hangs badges on widgets and reports marks as seen. A badge either follows a path of the tree or
 * shows the type and number it is given, and both ways reuse a badge already found below the
 * anchor. A report keeps one order: the local marks go first, then the feature's own function
 * forgets them, the request is sent, and last come the messages, so that whoever looks again finds
 * the marks already gone.
 */
#include "ui/parts/red_point_controller.h"

#include <fmt/ranges.h>

#include "engine/core/log.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/cards/card_events.h"
#include "net/ask.h"
#include "proto/proto_Request/CommonRequest.pb.h"
#include "ui/parts/common_red_point.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

namespace {

CommonRedPoint* FindBadge(engine::Object* anchor) {
  return anchor ? anchor->GetBelow<CommonRedPoint>(true) : nullptr;
}

CommonRedPoint* NewBadge(engine::Object* anchor) {
  auto* badge =
      anchor ? UxShareManager::CreateShareUI<CommonRedPoint>(UxShareManager::RedPointUI, anchor) : nullptr;
  // A null anchor ends here too, and is logged with an empty name.
  if (!badge)
    engine::LogError("CreateRedPoint  is null,name: {}, error log: no badge", anchor ? anchor->Name() : "");
  return badge;
}

/// Those who keep marks of their own look again.
void Announce(RedPosType type) {
  // This one goes out for every type. The types below add a second message, and Voice and Picture
  // share theirs.
  MessageCenter::DispatchMessage(kMarksChanged);
  switch (type) {
    case RedPosType::Collection:
      return MessageCenter::DispatchMessage(kCardGained);
    case RedPosType::Officered:
      return MessageCenter::DispatchMessage(kCircleMarksChanged);
    case RedPosType::ActivityTask:
      return MessageCenter::DispatchMessage(kActivityTaskMarksChanged);
    case RedPosType::FlashCard:
      return MessageCenter::DispatchMessage(kFlashCardMarksChanged);
    case RedPosType::Skin:
      return MessageCenter::DispatchMessage(kSkinMarksChanged);
    case RedPosType::Voice:
    case RedPosType::Picture:
      return MessageCenter::DispatchMessage(kVoiceMarksChanged);
    default:
      return;
  }
}

}  // namespace

// ---------------------------------------------------------------- badges

CommonRedPoint* RedPointController::CreateRedPoint(engine::Object* redPointTran, std::string_view path,
                                                   engine::Object* effect) {
  CommonRedPoint* badge = FindBadge(redPointTran);
  if (badge) {
    badge->ShowRedPoint();
    return badge;
  }
  badge = NewBadge(redPointTran);
  if (!badge) return nullptr;
  badge->SetRedPointNodeName(std::string(path));
  badge->SetEffectObj(effect);
  return badge;
}

void RedPointController::CreateRedPoint(engine::Object* redPointTran, RedPointType ty, int redPointNum,
                                        engine::Object* effect) {
  CommonRedPoint* badge = FindBadge(redPointTran);
  if (!badge) {
    // A null anchor is let through even with number 0, so that NewBadge logs it.
    if (redPointTran && redPointNum == 0) return;  // nothing to hide
    badge = NewBadge(redPointTran);
    if (!badge) return;
    badge->SetEffectObj(effect);
  }
  badge->ShowRedPoint(ty, redPointNum);
}

// ---------------------------------------------------------------- seen

void RedPointController::OnSyncStateRedPosProto(RedPosType type, int id, int value, ReplyAction action) {
  OnSyncStateRedPosProto(type, std::map<int, int>{{id, value}}, std::move(action));
}

void RedPointController::OnSyncStateRedPosProto(RedPosType type, const std::vector<int>& ids, int value,
                                                ReplyAction action) {
  // Without ids nothing is sent, and the action is dropped uncalled.
  if (ids.empty()) return;
  std::map<int, int> values;
  // Duplicate ids fall together: {4, 4, 9} with value 1 becomes {4: 1, 9: 1}.
  for (const int id : ids) values[id] = value;
  OnSyncStateRedPosProto(type, values, std::move(action));
}

void RedPointController::OnSyncStateRedPosProto(RedPosType type, const std::map<int, int>& values,
                                                ReplyAction action) {
  Singleton<RedPointModel>::Ref().OnRemoveRedPosDic(type, values);
  engine::LogInfo("OnSyncRedPosState: {}", values);
  Protocol::request2102 request;
  // Indexing the map creates the entry for this type, and the reference points into the request.
  // It has to be filled before Ask takes the request.
  Protocol::RedPosMessage& seen = (*request.mutable_redpos())[static_cast<int>(type)];
  seen.set_redposvalue(1);
  // A type may have no such function, hence the test in the loop. This form knows no parts, so the
  // function gets an empty list.
  const auto forget = RedPointSeen::Find(type);
  for (const auto& [id, value] : values) {
    if (forget) forget(id, {});
    (*seen.mutable_redpos())[id] = value;
  }
  Ask(request, std::move(action));
  Announce(type);
}

void RedPointController::OnSyncStateRedPossProto(RedPosType type, int id, int part, ReplyAction action) {
  OnSyncStateRedPossProto(type, id, std::vector{part}, std::move(action));
}

void RedPointController::OnSyncStateRedPossProto(RedPosType type, int id, const std::vector<int>& parts,
                                                 ReplyAction action) {
  // As with the ids above, an empty list sends nothing and leaves the action uncalled.
  if (parts.empty()) return;
  RedPointModel& marks = Singleton<RedPointModel>::Ref();
  marks.OnRemoveRedPossDic(type, {{id, parts}});
  marks.RemoveLocalRedPos(type, id, parts);
  if (const auto forget = RedPointSeen::Find(type)) forget(id, parts);
  Protocol::request2102 request;
  // The request nests type, id and parts: id 5 with parts 2 and 3 becomes one entry 5 with the
  // list 2, 3. Parts given twice are sent twice, as this is a list and not a map.
  Protocol::RedPosMessage& seen = (*request.mutable_redpos())[static_cast<int>(type)];
  seen.set_redposvalue(1);
  (*seen.mutable_redposs())[id].mutable_taskid()->Add(parts.begin(), parts.end());
  Ask(request, std::move(action));
  // Follows at once, whether or not the action has been called yet.
  Announce(type);
}

}  // namespace Game
