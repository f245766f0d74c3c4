/*
 * Keeps a lock over an entry until its feature opens, then plays the lock's breaking when its turn
 * comes. The feature's event makes OnSystemOpen queue the animation; once played, the feature is
 * marked open and the server told. The turn goes back through Finish, on the reply, the time limit
 * or destruction, whichever is first.
 */
#include "lobby/unlock/system_open.h"

#include <utility>

#include "engine/motion/tween.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"

namespace Game {

DESCRIBED(SystemOpen)

static SystemOpenController& Controller() {
  return Singleton<SystemOpenController>::Ref();
}

void SystemOpen::Awake() {
  MessageCenter::AddMsgListener(
      SystemOpenController::EventOf(static_cast<SystemOpenController::SystemID>(SystemID)), this,
      &SystemOpen::OnSystemOpen);
}

void SystemOpen::Start() {
  Show(Controller().CheckSystemOpen(static_cast<SystemOpenController::SystemID>(SystemID)));
}

void SystemOpen::OnDestroy() {
  Finish();
}

void SystemOpen::Show(bool isOpen) {
  TranLock->Object().SetActive(!isOpen);
  if (TranRedPoint) TranRedPoint->SetActive(isOpen);
}

void SystemOpen::OnSystemOpen(const SystemOpenModel::SystemOpenPtr& entry) {
  // Some features share one event, so the id has to be compared too.
  if (!entry || entry->isOpen || static_cast<int>(entry->id) != SystemID) return;
  Controller().PlaySystemOpenAnim(entry, [self = engine::Ref<SystemOpen>(this)] {
    if (self)
      self->PlayOpenAnim();
    else
      Controller().PlaySystemOpenAnimFinish();
  });
}

void SystemOpen::PlayOpenAnim() {
  const auto fade = [this](float dim, float vanish) {
    engine::Sequence fading;
    fading.Append(engine::FadeTo(*TranLock, 0.6f, dim)).Append(engine::FadeTo(*TranLock, 0, vanish));
    return fading;
  };
  engine::Sequence opening;
  opening.Wait(0.2f);
  if (UnLockAnim == Fade) {
    opening.Append(fade(0.4f, 0.25f));
  } else {
    engine::Object& lock = TranLock->Object();
    engine::Sequence growing;
    growing.Append(engine::ScaleTo(lock, 1.5f, 0.35f)).Append(engine::ScaleTo(lock, 2, 0.2f));
    opening.Append(engine::ShakeLocal(lock, 0.5f, {.strength = 10, .vibrato = 10}));
    // The shake runs from 0.2 to 0.7 s, so fading and growing start 0.15 s before it ends. Both
    // last 0.55 s and finish together at 1.1 s.
    opening.Insert(0.55f, fade(0.35f, 0.2f)).Insert(0.55f, growing);
  }
  opening.OnComplete(this, [this] { PlayOpenAnimFinish(); });
  plays_ = true;
}

void SystemOpen::PlayOpenAnimFinish() {
  constexpr float kMostSeconds = 5;  // a server that does not answer must not keep the screen closed
  const auto id = static_cast<SystemOpenController::SystemID>(SystemID);
  Invoke("Finish", kMostSeconds, 0, [this] { Finish(); });
  Singleton<SystemOpenModel>::Ref().Update(id, true);
  Show(true);
  Controller().OnReq2301(id, {this, [this] { Finish(); }});
}

void SystemOpen::Finish() {
  CancelInvoke("Finish");
  // The flag is cleared as it is read, so a late reply or a destroyed idle lock cannot end someone
  // else's turn.
  if (std::exchange(plays_, false)) Controller().PlaySystemOpenAnimFinish();
}

}  // namespace Game
