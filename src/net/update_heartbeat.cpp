#include "net/update_heartbeat.h"

#include "engine/core/object.h"

namespace Game {

UpdateHeartbeat& UpdateHeartbeat::Instance() {
  static engine::Ref<UpdateHeartbeat> instance;
  if (!instance) {
    engine::Object& object = engine::Object::Create("UpdateHeartbeat");
    object.Persist();
    instance = &object.Add<UpdateHeartbeat>();
  }
  return *instance;
}

void UpdateHeartbeat::Awake() {}
void UpdateHeartbeat::OnDestroy() {}
void UpdateHeartbeat::OnApplicationPause(bool) {}
void UpdateHeartbeat::OnApplicationQuit() {}
void UpdateHeartbeat::StopReConnect() {
  _isStopReconnect = true;
}

}  // namespace Game
