/*
 * Plays the toasts of one parent on a panel loaded for it. On the screen's panel a new toast
 * replaces the running one; otherwise toasts wait in a queue. In MinPlayTick mode Update draws
 * from that queue at short intervals, and in LastPlayEnd mode the end of one animation starts the
 * next. The enabled flag doubles as the sign that the player is at work.
 */
#include "ui/dialogs/toast_player.h"

#include <utility>

#include "engine/core/world.h"
#include "foundation/asset_bundle_manager.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(ToastPlayer)

ToastPlayer* ToastPlayer::Create(PlayMode mode) {
  engine::Object* made = UITools::LoadPrefab(AssetBundleManager::Instance().FindPath(TOASTPANEL_PATH));
  if (!made) return nullptr;
  auto& player = made->GetOrAdd<ToastPlayer>();
  player.panel_ = made->Get<ToastPanel>();
  player.mode_ = mode;
  return &player;
}

void ToastPlayer::SetParent(engine::Object& parent, ToastManage::Kind kind) {
  // Stored first, because SetCanvas and SetPos both branch on it.
  kind_ = kind;
  SetCanvas(parent);
  SetPos(parent);
}

void ToastPlayer::SetCanvas(engine::Object& parent) {
  if (!panel_ || !panel_->canvas) return;
  engine::Canvas& canvas = *panel_->canvas;
  engine::Object& object = canvas.Object();
  if (object.Parent() != &parent) object.SetParent(&parent, true);
  if (kind_ == ToastManage::Top) {
    canvas.mode = engine::Canvas::Mode::Overlay;
    canvas.reference = {1280, 720};
    canvas.match = 0;
    canvas.Fit();
    return;
  }
  object.SetLayer(engine::RenderLayer("TransparentFX"));
  canvas.mode = engine::Canvas::Mode::World;
  canvas.override_sorting = true;
  canvas.sorting_layer = engine::SortingLayer("UITOP");
  object.ResetLocal();  // it has stood before the eye of the widgets so far
  object.SetLocalScale(parent.WorldScale());
  object.SetAnchoredPosition({0, 0});
}

void ToastPlayer::SetPos(engine::Object& parent) {
  if (!panel_ || !panel_->posControl) return;
  PosControl& place = *panel_->posControl;
  if (kind_ == ToastManage::Top) {
    place.Object().SetAnchoredPosition({0, 0});
    return;
  }
  place.Object().SetLocalScale(0.02f);
  place.parentNode = parent;
  place.isUpdate_ = true;
}

Toast* ToastPlayer::TakeNext() {
  // A toast may be destroyed while it waits; its reference is then empty and is passed over.
  while (!waiting_.empty()) {
    const engine::Ref<Toast> next = waiting_.front();
    waiting_.pop_front();
    if (next) return next.Get();
  }
  return nullptr;
}

void ToastPlayer::Play(Toast& toast) {
  if (kind_ == ToastManage::Top && mode_ == LastPlayEnd) {
    // The old toast is ended before the new one begins. This also disables the player, which the
    // last line of Play undoes.
    if (playing_) OnPlayEndListener();
    BeginPlayingToast(&toast);
    playing_ = toast;
  } else {
    // Hidden until its turn comes in BeginPlayingToast.
    toast.Object().SetActive(false);
    waiting_.push_back(toast);
    // A disabled player is idle, so no end of an animation would come to fetch this toast; it is
    // started here, before the flag is raised.
    if (mode_ == LastPlayEnd && !Enabled()) BeginPlayingToast(TakeNext());
  }
  SetEnabled(true);
}

void ToastPlayer::BeginPlayingToast(Toast* toast) {
  if (!toast) return;
  toast->Object().SetActive(true);
  if (toast->ParentNode) SetParent(*toast->ParentNode, kind_);
  if (toast->ToastAnim)
    toast->ToastAnim->SetCallBack([self = engine::Ref(this)] {
      if (self) self->OnPlayEndListener();
    });
  engine::Object* place = panel_ && panel_->posControl ? &panel_->posControl->Object() : &Object();
  UITools::AddChildToParent(place, &toast->Object());
}

void ToastPlayer::RunToast() {
  if (mode_ != MinPlayTick) return;
  // With an empty queue Update is switched off until the next Play; toasts already running go on.
  if (waiting_.empty()) {
    SetEnabled(false);
    return;
  }
  const double now = engine::World::Get().Time.now;
  // With one toast running since 10.0, the next waits at 10.1 and may start at 10.25. With none
  // running it starts at once.
  if (running_ > 0 && now - started_ < kMinPlayTick) return;
  started_ = now;
  ++running_;
  BeginPlayingToast(TakeNext());
}

void ToastPlayer::OnPlayEndListener() {
  // LastPlayEnd mode never raises the count, so the check keeps it from going below zero.
  if (running_ > 0) --running_;
  if (mode_ != LastPlayEnd) return;
  if (Toast* next = TakeNext())
    BeginPlayingToast(next);
  else
    SetEnabled(false);
  // playing_ is emptied before the toast is ended, so a further call during that finds nothing to
  // end twice.
  const engine::Ref<Toast> ended = std::exchange(playing_, nullptr);
  if (!ended || !ended->Object().ActiveSelf()) return;
  if (ended->ToastAnim)
    ended->ToastAnim->DestoryAnimator();
  else
    ended->Object().Destroy();
}

}  // namespace Game
