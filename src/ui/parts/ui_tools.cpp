/*
 * Gives the screens static helpers for making and finding objects, registering clicks, animating
 * small changes and filling lists. The helpers keep no state apart from one shared grey material,
 * and most accept a null object and then do nothing. The click functions all pass through Listen
 * and StopListening, templates that are told by member pointers which handler slots of a
 * PointerClickListener to use.
 */
#include "ui/parts/ui_tools.h"

#include "engine/core/world.h"
#include "engine/motion/particles.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "engine/window/window.h"
#include "foundation/asset_bundle_manager.h"
#include "ui/parts/auto_scale_text.h"
#include "ui/parts/pointer_click_listener.h"

namespace Game {

// ---------------------------------------------------------------- templates and children

engine::Object* UITools::LoadPrefab(const std::string& fullName, engine::Object* parent,
                                    bool worldPositionStays) {
  // Without worldPositionStays the loader attaches the instance itself. Otherwise it is made free
  // of a parent first, so that SetParent can keep its place in the world.
  if (!worldPositionStays) return AssetBundleManager::Instance().LoadPrefabNotPool(fullName, parent);
  engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(fullName);
  if (made && parent) made->SetParent(parent, true);
  return made;
}

// Goes depth first, but asks for a direct child before it descends. With children A and B, where
// A/C/X and B/X exist, "X" finds A/C/X if A comes first; an X directly below the parent would win
// over both.
engine::Object* UITools::SeekName(const engine::Object* parent, std::string_view childName) {
  if (!parent) return nullptr;
  if (engine::Object* child = parent->Find(childName)) return child;
  for (const engine::Object* child : parent->Children())
    if (engine::Object* found = SeekName(child, childName)) return found;
  return nullptr;
}

void UITools::AddChildToParent(engine::Object* parent, engine::Object* child) {
  if (!child) return;
  child->SetParent(parent);
  // Must follow SetParent, as the local values are relative to the new parent.
  child->ResetLocal();
}

void UITools::ForceRebuildLayoutImmediate(engine::Object* rect) {
  if (rect) engine::LayoutNow(*rect);
}

// The scale is set, not multiplied, so calling twice with 2 still leaves 2. The object itself is
// scaled in x and y, and just when particle systems were found.
void UITools::ScaleParticleSystem(engine::Object* object, float scale) {
  if (!object) return;
  const auto particles = object->GetAllBelow<engine::ParticleSystem>(true);
  for (engine::ParticleSystem* one : particles) one->Object().SetLocalScale(scale);
  if (!particles.empty()) object->SetLocalScale({scale, scale, 1});
}

// ---------------------------------------------------------------- clicks

namespace {

using Params = PointerClickListener::Params;

// Whether parameters were given decides the slot, not how many: an empty list still goes to the
// handler with parameters. The handler is moved into the slot and replaces what was there.
template <auto Handler, auto HandlerWithParams, auto SetParams>
PointerClickListener* Listen(engine::Object* object, MessageHandler handler,
                             std::optional<Params> param = {}) {
  if (!object) return nullptr;
  PointerClickListener& listener = PointerClickListener::Get(*object);
  if (param) {
    (listener.*SetParams)(std::move(*param));
    listener.*HandlerWithParams = std::move(handler);
  } else {
    listener.*Handler = std::move(handler);
  }
  return &listener;
}

// Registration may have filled either slot, so both are compared. The handler must equal the
// registered one; a different one stays in place. The object's own Get is used, which leaves an
// object without a listener as it is.
template <auto Handler, auto HandlerWithParams>
void StopListening(engine::Object* object, const MessageHandler& handler) {
  auto* listener = object ? object->Get<PointerClickListener>() : nullptr;
  if (!listener) return;
  if (listener->*Handler == handler) listener->*Handler = {};
  if (listener->*HandlerWithParams == handler) listener->*HandlerWithParams = {};
}

using Listener = PointerClickListener;
// These are plain function pointers, which carry no default arguments; that is why the callers
// below pass {} for absent parameters.
constexpr auto kClick = &Listen<&Listener::onClick, &Listener::onClick2, &Listener::SetParam>;
constexpr auto kBegin =
    &Listen<&Listener::onLongClickBegin, &Listener::onLongClickBegin2, &Listener::SetParamBeginLongClick>;
constexpr auto kEnd =
    &Listen<&Listener::onLongClickEnd, &Listener::onLongClickEnd2, &Listener::SetParamEndLongClick>;

// Long clicks have to be switched on at the listener besides setting a handler. Unregistering
// clears the handlers but does not switch them off again.
PointerClickListener* WithLongClicks(PointerClickListener* listener) {
  if (listener) listener->EnableLongClick(true);
  return listener;
}

}  // namespace

PointerClickListener* UITools::RegisterClickListener(engine::Object* object, MessageHandler handler) {
  return kClick(object, std::move(handler), {});
}
PointerClickListener* UITools::RegisterClickListener(engine::Object* object, MessageHandler handler,
                                                     Params param) {
  return kClick(object, std::move(handler), std::move(param));
}
PointerClickListener* UITools::RegisterBeginLongClickListener(engine::Object* object,
                                                              MessageHandler handler) {
  return WithLongClicks(kBegin(object, std::move(handler), {}));
}
PointerClickListener* UITools::RegisterBeginLongClickListener(engine::Object* object, MessageHandler handler,
                                                              Params param) {
  return WithLongClicks(kBegin(object, std::move(handler), std::move(param)));
}
PointerClickListener* UITools::RegisterEndLongClickListener(engine::Object* object, MessageHandler handler) {
  return WithLongClicks(kEnd(object, std::move(handler), {}));
}
PointerClickListener* UITools::RegisterEndLongClickListener(engine::Object* object, MessageHandler handler,
                                                            Params param) {
  return WithLongClicks(kEnd(object, std::move(handler), std::move(param)));
}
void UITools::UnRegisterClickListener(engine::Object* object, const MessageHandler& handler) {
  StopListening<&Listener::onClick, &Listener::onClick2>(object, handler);
}
void UITools::UnRegisterBeginLongClickListener(engine::Object* object, const MessageHandler& handler) {
  StopListening<&Listener::onLongClickBegin, &Listener::onLongClickBegin2>(object, handler);
}
void UITools::UnRegisterEndLongClickListener(engine::Object* object, const MessageHandler& handler) {
  StopListening<&Listener::onLongClickEnd, &Listener::onLongClickEnd2>(object, handler);
}

// ---------------------------------------------------------------- small animations

void UITools::PlayTextChangeScaleAnim(engine::Text* text, int newNum, engine::Vec3 from, engine::Vec3 to,
                                      float fromTime, float toTime) {
  // Numbers always take the check for an equal text, so setting the same number again does not
  // animate.
  PlayTextChangeScaleAnim(text, std::to_string(newNum), true, from, to, fromTime, toTime);
}

void UITools::PlayTextChangeScaleAnim(engine::Text* text, const std::string& newText, bool isCheckTextSame,
                                      engine::Vec3 from, engine::Vec3 to, float fromTime, float toTime) {
  if (!text || (isCheckTextSame && text->text == newText)) return;
  text->SetText(newText);
  // A text that is new in this frame gets its scale now, or it would swell to that of its template.
  if (auto* doubling = text->Object().GetAbove<AutoScaleText>()) doubling->AutoReSize();
  engine::Sequence swell;
  // Both targets are multiples of this unit. With a unit of 0.5 and the default arguments, the
  // text grows to 1.25 in 0.3 seconds and settles at 0.5 in another 0.25.
  const float own = text->unit;  // the scale at which it looks as large as its template says
  swell.Append(engine::ScaleTo(text->Object(), from * own, fromTime).SetEase(engine::Ease::OutQuad));
  swell.Append(engine::ScaleTo(text->Object(), to * own, toTime).SetEase(engine::Ease::InOutQuad));
  // The id is the object's name, so texts of the same name share it.
  swell.SetId(text->Object().Name());
}

void UITools::SetAlpha(engine::Drawable* graphic, float alpha) {
  if (graphic) graphic->color.a = alpha;
}

// A missing graphic gives an empty tween, so the caller gets a value either way.
engine::Tween UITools::TweenToAlpha(engine::Drawable* graphic, float to, float duration) {
  return graphic ? engine::FadeTo(*graphic, to, duration) : engine::Tween();
}

engine::Tween UITools::TweenToAlpha(engine::Drawable* graphic, float from, float to, float duration) {
  // Applied at once, so the first frame already shows the start value.
  SetAlpha(graphic, from);
  return TweenToAlpha(graphic, to, duration);
}

// The end is the height at the time of the call: from y 100 with offset 30 it jumps to 70 and
// rises to 100. Called again on the way, at 85, it would end at 85, so let one move finish before
// the next. A negative offset makes it come down from above.
engine::Tween UITools::DOLocalMoveY(engine::Object* transform, float offset, float duration) {
  if (!transform) return {};
  const engine::Vec3 place = transform->LocalPosition();
  transform->SetLocalPosition(place - engine::Vec3(0, offset, 0));
  return engine::MoveLocalTo(*transform, engine::Axis::Y, place.y, duration);
}

// ---------------------------------------------------------------- lists

void UITools::InitListView(engine::ListView* listView, int count, ItemFactory onGetItemByIndex) {
  if (!listView) return;
  listView->ClearSnapData();
  listView->InitListView(count, std::move(onGetItemByIndex));
}

// The refresh comes last, when count and position are settled, so that the rows in view are filled
// from the new data.
void UITools::RefreshListView(engine::ListView* listView, int count, bool resetPos) {
  if (!listView) return;
  listView->SetCount(count, resetPos);
  if (resetPos) listView->MoveToItem(0);
  listView->RefreshShownItems();
}

// ---------------------------------------------------------------- others

void UITools::PlayToggleEffect(engine::Toggle* toggleButton) {
  // The target is invisible while the toggle is on and visible while it is off; the duration of 0
  // makes the change immediate.
  if (toggleButton && toggleButton->target) toggleButton->target->CrossFade(toggleButton->IsOn() ? 0 : 1, 0);
}

// The material is made once and shared by all images greyed here. Switching back sets white and no
// material, so a tint the image had before does not return.
void UITools::Gray(bool gray, engine::Image* image) {
  static const engine::MaterialPtr kGray =
      std::make_shared<engine::Material>(engine::Material{.name = "grey"});
  if (!image) return;
  image->material = gray ? kGray : nullptr;
  image->color = gray ? engine::Color{141 / 255.f, 141 / 255.f, 141 / 255.f, 1} : engine::Color::White;
}

void UITools::Quit() {
  engine::LeaveGame();
}

}  // namespace Game
