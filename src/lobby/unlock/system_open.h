#pragma once

#include "engine/ui/image.h"
#include "lobby/unlock/system_open_controller.h"

namespace Game {

/// Lies on an entry that opens later: a lock, which breaks before the player's eyes.
class SystemOpen : public engine::Component {
 public:
  enum EnumUnLockAnim { Shake, Fade };

  void Awake() override;
  void Start() override;
  void OnDestroy() override;

 private:
  void OnSystemOpen(const SystemOpenModel::SystemOpenPtr& entry);
  void PlayOpenAnim();
  void PlayOpenAnimFinish();
  void Finish();
  void Show(bool isOpen);

  int SystemID = 0, TriggerLayer = 0;  // SystemOpenModel::EnumSystemID, EnumTriggerLayer
  int UnLockAnim = Shake;
  engine::Ref<engine::Image> TranLock;
  engine::Ref<engine::Object> TranRedPoint;  // shows once it is open
  bool plays_ = false;

  DESCRIBE(SystemOpen, engine::Component, FIELDS(SystemID, TranLock),
           OPTIONAL(TriggerLayer, UnLockAnim, TranRedPoint))
};

}  // namespace Game
