/*
 * Announces features that are due to open and lets their animations run one at a time.
 * ExcuteSystemOpen sends an event for each; a listener answers with PlaySystemOpenAnim, which
 * starts at once behind a touch-blocking layer or joins the waiting list. Every start needs one
 * PlaySystemOpenAnimFinish, which closes the layer and starts the next. The playing flag and the
 * list live in the shared model.
 */
#include "lobby/unlock/system_open_controller.h"

#include <utility>

#include "engine/core/signal.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "proto/proto_Request/SystemOpenRequest.pb.h"
#include "proto/proto_Response/SystemOpenResponse.pb.h"
#include "ui/stack/layer_manager.h"

namespace Game {

static SystemOpenModel& Model() {
  return Singleton<SystemOpenModel>::Ref();
}

engine::Event<SystemOpenModel::SystemOpenPtr> SystemOpenController::EventOf(SystemID id) {
  switch (id) {
    case SystemID::Training:
      return {"SystemOpenController.SystemOpenEventTraining"};
    case SystemID::LineUp:
      return {"SystemOpenController.SystemOpenEventLineUp"};
    case SystemID::ArenaAward:
      return {"SystemOpenController.SystemOpenEventArenaAward"};
    case SystemID::Task:
      return {"SystemOpenController.SystemOpenEventTask"};
    case SystemID::Shop:
      return {"SystemOpenController.SystemOpenEventShop"};
    case SystemID::GameLevel:
      return {"SystemOpenController.SystemOpenEventGameLevel"};
    case SystemID::CardShop:
      return {"SystemOpenController.SystemOpenEventCardShop"};
    // Features without a case share this event, so their listeners must check the entry's id.
    default:
      return {"SystemOpenController.SystemOpenEvent"};
  }
}

void SystemOpenController::OnReq2301(SystemID id, ReplyAction callback) {
  Protocol::request2301 request;
  request.set_systemid(static_cast<int>(id));
  Ask(request, std::move(callback), Loading::Icon);
}

namespace {

void HearFeatureSeen(const Protocol::response2301&) {
  MessageCenter::DispatchMessage(SystemOpenController::ProtRsp2301);
}
const FromServer kFeatureSeen(2301, HearFeatureSeen);

}  // namespace

bool SystemOpenController::CheckSystemOpen(SystemID id) const {
  // A feature the model does not know counts as closed.
  const SystemOpenModel::SystemOpenPtr entry = Model().Get(id);
  return entry && entry->isOpen;
}

void SystemOpenController::ExcuteSystemOpen(SystemOpenModel::EnumTriggerLayer triggerLayer) {
  for (const auto& entry : Model().GetSystemOpen(triggerLayer, 0))
    MessageCenter::DispatchMessage(EventOf(entry->id), entry);
}

void SystemOpenController::PlaySystemOpenAnim(const SystemOpenModel::SystemOpenPtr& systemOpen,
                                              std::function<void()> play) {
  // If three features come due together, the first plays and the other two wait in the order they
  // came.
  if (Model().IsPlayingSystemOpen) {
    Model().SystemOpenAnimList.emplace_back(systemOpen, std::move(play));
    return;
  }
  // Set before `play` runs, because `play` may finish at once and clear it again.
  Model().IsPlayingSystemOpen = true;
  ShowSystemOpenLayer();
  if (!engine::Guard("a feature that opens", play))
    PlaySystemOpenAnimFinish();  // or the screen stays covered
}

void SystemOpenController::PlaySystemOpenAnimFinish() {
  // Cleared before the next one starts, or PlaySystemOpenAnim would only put it back in the list.
  Model().IsPlayingSystemOpen = false;
  LayerManager::Close(LayerType::Ux_SystemOpenLayer_Prefab);
  if (Model().SystemOpenAnimList.empty()) return;
  // Taken off the list before it plays, since a `play` that finishes immediately comes back into
  // this method and must find the one after it in front.
  auto [entry, play] = std::move(Model().SystemOpenAnimList.front());
  Model().SystemOpenAnimList.pop_front();
  PlaySystemOpenAnim(entry, std::move(play));
}

void SystemOpenController::ShowSystemOpenLayer() {
  LayerManager::ShowLayer(LayerType::Ux_SystemOpenLayer_Prefab, Intent::ACTION_TOUCH_BLOCK);
}

}  // namespace Game
