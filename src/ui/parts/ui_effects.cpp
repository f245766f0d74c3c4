/*
 * Runs the moving parts of the interface: numbers that count to a new value, pooled particle
 * effects, shakes, grey images and the report of a guide step. A count is a coroutine behind one
 * handle, so a new one replaces the old. Card effects and touch sparks both go back to their pool
 * through RecycleWhenStopped. Shakes join one list for the whole process while enabled; Of picks
 * those for a camera index, and OnUpdateInstance advances their clock and gives their present
 * strength.
 */
#include "ui/parts/ui_effects.h"

#include <algorithm>
#include <cmath>

#include "engine/graphics/canvas.h"
#include "engine/motion/particles.h"
#include "engine/services/settings.h"
#include "engine/ui/button.h"
#include "engine/window/input.h"
#include "foundation/asset_bundle_manager.h"
#include "model/player/reports.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(UINumberAnim)
DESCRIBED(UIAnims)
DESCRIBED(ShakenInstance)
DESCRIBED(UITouchEffect)
DESCRIBED(UITouchEffectItem)
DESCRIBED(UILog)

// ---------------------------------------------------------------- counting

namespace {

// Zero gets no plus, and a negative number brings its own minus.
std::string NumberText(int number, bool sign) {
  return sign && number > 0 ? "+" + std::to_string(number) : std::to_string(number);
}

}  // namespace

// An inactive owner returns before anything is touched, so the text keeps its old value and a
// count that runs is not stopped here.
void UINumberAnim::Do(engine::Text* UIText, float duration, int toNum, bool needSign, float delay) {
  if (!UIText || !Object().Active()) return;
  std::string_view shown = UIText->text;
  // Takes off the plus that NumberText may have written, so that a signed text can be read back as
  // the start value.
  if (shown.starts_with('+')) shown.remove_prefix(1);
  int64_t from = 0;
  if (!UIText->Object().ActiveSelf() || !engine::ParseText(shown, from)) {
    co_.Stop();
    UIText->SetText(NumberText(toNum, needSign));
    return;
  }
  // The step is spread over frames, not over measured time. With duration 0 and a MAXFPS of 60
  // this gives 0.05 * 60 = 3 frames, so 0 to 9 shows 3, 6, 9.
  const float frames =
      (duration == 0 ? 0.05f : duration) * static_cast<float>(engine::Settings::GetInt("MAXFPS", 60));
  co_.Stop();
  co_ = Run(Count(UIText, static_cast<int>(from), toNum, static_cast<float>(toNum - from) / frames, needSign,
                  delay));
}

// Holds the text by a Ref and looks at it again after the waits, because it may be destroyed while
// the count sleeps.
engine::Routine UINumberAnim::Count(engine::Ref<engine::Text> text, int from, int to, double step, bool sign,
                                    float delay) {
  if (delay > 0) co_await engine::Seconds(delay);
  double count = from;
  do {
    co_await engine::EndOfFrame();
    count += step;
    // Clamping to the exact target is what ends the loop, since a sum of fractions could miss it.
    // Equal start and target give a step of 0 and finish after one frame.
    if ((step >= 0 && count >= to) || (step <= 0 && count <= to)) count = to;
    if (!text) co_return;
    text->SetText(NumberText(static_cast<int>(count), sign));
  } while (count != to);
}

// ---------------------------------------------------------------- vanishing cards

namespace {

engine::Ref<UIAnims> g_anims;

/// Gives the effect back when nothing of it is left to see.
void RecycleWhenStopped(RecycleAsset& effect) {
  auto* particles = effect.Object().GetBelow<engine::ParticleSystem>(true);
  if (!particles) return;
  // The effect is both the owner of the listener and what it captures by reference. One that is
  // already switched off is not recycled again.
  particles->OnStopped.Add(&effect, [&effect] {
    if (effect.Object().ActiveSelf()) effect.DoRecycle();
  });
}

}  // namespace

// Relies on Awake running inside Add: it is Awake that fills g_anims, which the return then
// dereferences.
UIAnims& UIAnims::Create() {
  if (!g_anims) engine::Object::Create("UIAnims").Add<UIAnims>();
  return *g_anims;
}

UIAnims& UIAnims::Instance() {
  return Create();
}

void UIAnims::Awake() {
  // A second instance removes its whole object, so g_anims stays with the first.
  if (g_anims) {
    Object().Destroy();
    return;
  }
  Object().Persist();
  g_anims = this;
}

engine::Object* UIAnims::CardDispearEffect(const std::string& path, engine::Object* parent,
                                           engine::Object* selectTarget, engine::Vec3 offset,
                                           engine::Vec3 rotationOffset) {
  if (!selectTarget || path.empty()) return nullptr;
  auto* effect = AssetBundleManager::Instance().LoadPrefab<RecycleAsset>(path);
  if (!effect) return nullptr;
  engine::Object& object = effect->Object();
  cardDispearGo = object;
  object.SetParent(parent);
  object.SetLocalPosition(selectTarget->LocalPosition() + offset);
  object.SetLocalScale(selectTarget->LocalScale());
  object.SetLocalEuler(selectTarget->LocalEuler() + rotationOffset);
  auto* particles = object.GetBelow<engine::ParticleSystem>(true);
  if (!particles) return &object;
  // A pooled instance may still carry the listener of its last use; emptying the signal first
  // leaves it with just one.
  particles->OnStopped.Clear();
  RecycleWhenStopped(*effect);
  return &object;
}

// ---------------------------------------------------------------- shakes

bool Parse(std::string_view text, ShakenParams& out) {
  engine::Vec2 numbers;
  // Two numbers fill Magnitude and Roughness, so "2 0.5" gives 2 and 0.5. The influences keep
  // their values, and a failed parse changes nothing.
  if (!Parse(text, numbers)) return false;
  out.Magnitude = numbers.x;
  out.Roughness = numbers.y;
  return true;
}

void ShakenParams::ZeroParams() {
  PosInfluence = RotInfluence = engine::Vec3(0);
  Magnitude = Roughness = 0;
}

// Takes maxima instead of sums: magnitudes 0.5 and 2 blend to 2. Start from ZeroParams, or the
// defaults act as a lower bound.
void ShakenParams::BlendParams(const ShakenParams& param) {
  PosInfluence = glm::max(PosInfluence, param.PosInfluence);
  RotInfluence = glm::max(RotInfluence, param.RotInfluence);
  Magnitude = std::max(Magnitude, param.Magnitude);
  Roughness = std::max(Roughness, param.Roughness);
}

namespace {

std::vector<engine::Ref<ShakenInstance>>& Shakes() {
  // Never destroyed, so shakes that are disabled during shutdown still find a valid list.
  static auto& shakes = *new std::vector<engine::Ref<ShakenInstance>>;
  return shakes;
}

}  // namespace

// The result is a copy with plain pointers; use it at once, as it does not notice shakes that are
// destroyed later.
std::vector<ShakenInstance*> ShakenInstance::Of(int camera_index) {
  std::vector<ShakenInstance*> found;
  for (const auto& shake : Shakes())
    if (shake && shake->AffectCameraIndex == camera_index && !shake->IsOverLife())
      found.push_back(shake.Get());
  return found;
}

// Enabling again restarts the clock and puts the shake at the end of the list.
void ShakenInstance::OnEnable() {
  passTime = 0;
  Shakes().emplace_back(this);
}

void ShakenInstance::OnDisable() {
  std::erase_if(Shakes(), [this](const auto& shake) { return !shake || shake == this; });
}

// The clock moves in this call alone, so a shake that nobody updates does not age. The returned
// reference is overwritten by the next call.
const ShakenParams& ShakenInstance::OnUpdateInstance(float deltaTime) {
  passTime += deltaTime;
  if (passTime < DelayTime) {
    curParams.Magnitude = curParams.Roughness = 0;
    return curParams;
  }
  // With TotalTime 1 and DelayTime 0.1, a passTime of 0.6 reads the curves at 0.5. A TotalTime of
  // 0 reads them at 1 and avoids the division.
  const float share = TotalTime > 0 ? (passTime - DelayTime) / TotalTime : 1;
  curParams.Magnitude = Params.Magnitude * MagnitudeCurve.At(share);
  curParams.Roughness = Params.Roughness * RoughnessCurve.At(share);
  return curParams;
}

// ---------------------------------------------------------------- touches

void UITouchEffect::Update() {
  const engine::Input& input = engine::Input::Get();
  if (input.PointerPressed()) Play(input.PointerPosition());
}

void UITouchEffect::Play(engine::Vec2 screen) {
  auto* item = UxShareManager::CreateShareUI<UITouchEffectItem>(UxShareManager::CommonTouchEffect, &Object());
  if (!item) return;
  // Kept off while it is moved, so that the sparks do not show at the place of their last use. If
  // the point cannot be converted, they appear where they were.
  item->Object().SetActive(false);
  const auto* canvas = Object().GetAbove<engine::Canvas>();
  const engine::Camera* camera = UICamera ? UICamera.Get() : canvas ? canvas->SeenBy() : nullptr;
  if (const auto place = engine::ScreenToLocal(Object(), screen, camera))
    item->Object().SetLocalPosition(engine::Vec3(*place, 0));
  item->Object().SetActive(true);
}

void UITouchEffectItem::Awake() {
  RecycleWhenStopped(*this);
}

// ---------------------------------------------------------------- grey pictures, guide steps

void UIGray::SetUIGray(engine::Image* img) {
  static const engine::MaterialPtr kGray =
      std::make_shared<engine::Material>(engine::Material{.name = "hsv"});
  if (!img) return;
  img->material = kGray;
  img->color = {0, 0.3f, 0.92f, 1};  // grey that remembers its colour
}

// Sets plain white and no material, whatever the image had before SetUIGray.
void UIGray::Recovery(engine::Image* img) {
  if (!img) return;
  img->material = nullptr;
  img->color = engine::Color::White;
}

void UILog::Awake() {
  if (auto* button = Get<engine::Button>())
    button->OnClick.Add(this, [this] {
      // StepId is read at the tap, so it may be set after Awake; 0 or less reports nothing.
      if (StepId > 0) ReportStep(StepId);
    });
}

}  // namespace Game
