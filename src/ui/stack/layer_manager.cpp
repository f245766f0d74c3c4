/*
 * Keeps the open layers as lists of intents and finds their objects in a cache with one entry per
 * layer type. ShowLayerObj restores a stored stack or clears away a duplicate, then OnEnterLayer
 * makes the object, pauses and covers the old top, pushes the intent and sets its sorting order.
 * Closing a layer normally goes through OnExitLayer, and the layer that comes to light is resumed.
 * Layer callbacks may open and close layers themselves, so loops run over copies and entries are
 * looked up again after such calls. Init has to bind a canvas before anything can be shown.
 */
#include "ui/stack/layer_manager.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/event_system.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/player/reports.h"
#include "net/login_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/titled_layer.h"
#include "ui/stack/ui_view.h"

namespace Game {

using engine::LogInfo;
using engine::LogUsual;
using engine::LogWarning;

namespace {

bool SameType(const IntentPtr& a, const LayerType& type) {
  // Layers are matched by the name of their type, not by the intent's pointer, so a freshly made
  // intent can stand for one that is open.
  return a->LayerType.SameName(type);
}

/// Never kept with a scene's stack: what they wait for is over when the player comes back.
bool BelongsToTheMoment(const Intent& intent) {
  return intent.CheckAction(Intent::ACTION_DONOT_STORE) ||
         intent.LayerType.SameName(LayerType::CommonLoadingIcon) ||
         intent.LayerType.SameName(LayerType::EmptyDialogLayer);
}

/// Where the topmost view stands that lies beside the layers, as drawn cards do: half a step above what was
/// on top when it came, which may have gone since.
int HighestView(const engine::Object& root_canvas) {
  int highest = 0;
  if (!root_canvas.Parent()) return highest;
  // Counts the siblings of the root canvas that are views with a running canvas; without one the
  // result is 0.
  for (const engine::Object* beside : root_canvas.Parent()->Children()) {
    const auto* canvas = beside->Get<IUIView>() ? beside->Get<engine::Canvas>() : nullptr;
    if (canvas && canvas->Running()) highest = std::max(highest, canvas->sorting_order);
  }
  return highest;
}

/// What the player was doing there when another layer covered it: few say it again when they are back, and
/// others would see him wait for ever for a rival who has long refused.
constexpr Extra<int> kDoing{"Doing"};

/// A way out of a screen, by the names that templates give it; the first one found is taken.
constexpr const char* kWaysOut[] = {"BackBtn",    "CloseBtn",   "CloseButton", "CancelBtn",
                                    "BtnSetting", "ConfirmBtn", "HomeBtn",     "OK",
                                    "LeaveBtn",   "BowBtn",     "JumpButton",  "ContinueButton"};

/// What a screen has opened over itself closes with a tap anywhere: a button as wide as the screen.
engine::Button* FindCover(const engine::Object& screen) {
  engine::Button* cover = nullptr;  // the last one lies on top
  // Only the width is compared: over a screen 1080 wide a button of 1080 counts, one of 1000 does
  // not.
  for (engine::Button* button : screen.GetAllBelow<engine::Button>())
    if (button->interactable && button->Running() && button->Object().Size().x >= screen.Size().x)
      cover = button;
  return cover;
}

/// Drawn cards lie over the screen that has opened them without being one.
const engine::Object& FrontOf(const engine::Object& canvas, const BaseLayer& screen) {
  if (!canvas.Parent()) return screen.Object();
  for (const engine::Object* each : canvas.Parent()->Children()) {
    const auto* own = each->Get<IUIView>() ? each->Get<engine::Canvas>() : nullptr;
    // The first sibling above the screen's order is taken, not the highest. It lies outside the
    // layer's own object, by which GoBack tells the two cases apart.
    if (own && own->Running() && own->sorting_order > screen.GetIntent()->GetOrderIndex()) return *each;
  }
  return screen.Object();
}

/// Whether a finger could press it: nothing lies over it, and it listens.
bool InReach(const engine::Button& button) {
  if (!button.interactable || !button.Running()) return false;
  const engine::Object& object = button.Object();
  const auto* canvas = object.GetAbove<engine::Canvas>();
  // Without a camera the world position serves as the screen point as it is.
  const engine::Camera* camera = canvas ? canvas->SeenBy() : nullptr;
  const engine::Vec3 middle = object.LocalToWorld({object.LocalRect().Center(), 0});
  // One point is tested, the middle of the button. A hit on a graphic that belongs to the button
  // counts; a hit on something else puts it out of reach, even if its edge can still be seen.
  const engine::Graphic* hit =
      engine::EventSystem::HitTest(engine::Vec2(camera ? camera->WorldToScreen(middle) : middle));
  return hit && hit->Object().IsChildOf(object);
}

}  // namespace

std::function<engine::Object*(const std::string&, engine::Object*)> LayerManager::delegateSyncLoadUI;

LayerManager& LayerManager::GetInstance() {
  // Allocated and not deleted, so it is not torn down with the other statics while something may
  // still call it.
  static LayerManager& manager = *new LayerManager;
  UiBind::Bind();
  return manager;
}

// ---------------------------------------------------------------- the layers' objects

engine::Object* LayerManager::Cached(const LayerType& type) const {
  const auto found = cache_.find(type.Id());
  // Null for a type without an entry, and also when the entry no longer leads to an object.
  return found == cache_.end() ? nullptr : found->second.Get();
}

engine::Object* LayerManager::GetSingleUI(const LayerType& type) {
  if (!root_canvas_ || !type) return nullptr;
  // There is one object for each type. It is made below the root canvas at the first request and
  // handed out again until its entry leaves the cache.
  if (engine::Object* object = Cached(type)) return object;
  const std::string path = type.Path();
  engine::Object* object =
      delegateSyncLoadUI && !path.empty() ? delegateSyncLoadUI(path, root_canvas_.Get()) : nullptr;
  if (!object) {
    LogWarning("Can not sync load your ui prefab. LayerType == {}", path.empty() ? type.Name() : path);
    return nullptr;
  }
  object->SetName(type.Name());
  cache_[type.Id()] = object;
  return object;
}

void LayerManager::DestroySingleUI(const LayerType& type, bool immediate) {
  const auto found = cache_.find(type.Id());
  if (found == cache_.end()) return;
  const engine::Ref<engine::Object> object = found->second;
  // The entry goes first, so code that runs while the object is destroyed no longer finds it here.
  cache_.erase(found);
  if (!object) return;
  if (immediate)
    object->DestroyNow();
  else
    object->Destroy();
}

BaseLayer* LayerManager::LayerOf(const IntentPtr& intent) const {
  engine::Object* object = intent ? Cached(intent->LayerType) : nullptr;
  return object ? object->Get<BaseLayer>() : nullptr;
}

// ---------------------------------------------------------------- questions

IntentPtr LayerManager::PeekOrNull() const {
  // Looks at the last list alone: if that is empty the answer is null, whatever the lists below
  // hold.
  return stack_.empty() || stack_.back()->empty() ? nullptr : stack_.back()->back();
}

IntentPtr LayerManager::CurrentScreen() const {
  const IntentPtr top = PeekOrNull();
  // Looks past a single layer that "back" passes by. If the next one carries that flag as well it
  // is still returned; TopScreen searches on through the whole stack.
  return top && top->CheckAction(Intent::ACTION_NOT_AUTO_CLOSE_LAYER) ? FindPanertIntent() : top;
}

IntentPtr LayerManager::TopScreen() const {
  for (auto list = stack_.rbegin(); list != stack_.rend(); ++list)
    for (auto open = (*list)->rbegin(); open != (*list)->rend(); ++open)
      if (!(*open)->CheckAction(Intent::ACTION_NOT_AUTO_CLOSE_LAYER) &&
          !(*open)->LayerType.SameName(LayerType::CommonLoadingIcon))
        return *open;
  return nullptr;
}

// The second intent from the top, across the border of a list if need be: [A, B] gives A, [A]
// below [B] gives A too, and a lone [A] gives null.
IntentPtr LayerManager::FindPanertIntent() const {
  if (stack_.empty()) return nullptr;
  const IntentList& top = *stack_.back();
  if (top.size() >= 2) return top[top.size() - 2];
  if (stack_.size() >= 2 && !stack_[stack_.size() - 2]->empty()) return stack_[stack_.size() - 2]->back();
  return nullptr;
}

bool LayerManager::CheckTopLayer(const IntentPtr& intent) const {
  const IntentPtr top = PeekOrNull();
  return intent && (!top || !SameType(top, intent->LayerType));
}

bool LayerManager::CheckSameLayer(const IntentPtr& intent) const {
  return intent && FindList(intent->LayerType) != nullptr;
}

bool LayerManager::CheckLeftRootLayer() const {
  // The closing methods ask this first, so that a root layer left alone on the stack stays.
  return stack_.size() == 1 && stack_[0]->size() == 1 &&
         stack_[0]->front()->CheckAction(Intent::ACTION_ROOT_LAYER);
}

// Searches the newest list first and returns the list, not the entry in it.
LayerManager::ListPtr LayerManager::FindList(const LayerType& type) const {
  for (auto list = stack_.rbegin(); list != stack_.rend(); ++list)
    for (const IntentPtr& intent : **list)
      if (SameType(intent, type)) return *list;
  return nullptr;
}

bool LayerManager::ExistsLayerByName(const IntentPtr& intent) {
  // While only the root layer is left the answer is no, even for that root itself.
  return !GetInstance().CheckLeftRootLayer() && OnExitLayerName(intent);
}

bool LayerManager::OnExitLayerName(const IntentPtr& intent) {
  return intent && IsOpen(intent->LayerType);
}

IntentPtr LayerManager::GetCurLayerIntent() {
  return GetInstance().PeekOrNull();
}

BaseLayer* LayerManager::GetParentLayer() {
  LayerManager& self = GetInstance();
  return self.LayerOf(self.FindPanertIntent());
}

// ---------------------------------------------------------------- opening

BaseLayer* LayerManager::ShowLayer(const IntentPtr& intent) {
  return GetInstance().ShowLayerObj(intent);
}

void LayerManager::ShowLayerForResult(const IntentPtr& intent, int requestCode) {
  if (!intent) return;
  // TopScreen skips loading icons and layers that "back" passes by, so none of those becomes the
  // opener. Without an opener the layer still opens, but its intent has nobody to answer to.
  const IntentPtr opener = GetInstance().TopScreen();
  if (opener) {
    intent->RequestCode = requestCode;
    intent->ParentIntent = opener;
  }
  ShowLayer(intent);
}

BaseLayer* LayerManager::ShowLayerObj(const IntentPtr& intent) {
  if (!intent || !intent->LayerType) return nullptr;
  if (!root_canvas_) {  // between two scenes: what is kept must wait for its own scene
    LogWarning("No canvas to show {} on", intent->LayerType.Name());
    return nullptr;
  }
  if (intent->CheckAction(Intent::ACTION_ROOT_LAYER)) {
    // A stored stack for this scene comes back as a whole when its root layer is asked for,
    // instead of that root being opened alone.
    if (const auto kept = scenes_.find(GameSceneManager::GetCurScene()); kept != scenes_.end()) {
      const bool without_root = PutRootBelow(intent, kept->second);
      LogUsual("Restore all layer......");
      RestoreData();
      // Null tells the caller that the stored stack had a root of its own and that this intent was
      // not used.
      return without_root ? LayerOf(intent) : nullptr;
    }
    ClearForRoot();
  } else {
    IntentPtr top = PeekOrNull();
    // A dialog that has been answered may still be on top while its answer opens another of its
    // type. Unless it is closed here, the check below would refuse the new one.
    if (const BaseLayer* layer = LayerOf(top);
        layer && layer->Answered() && SameType(top, intent->LayerType)) {
      CloseOwnLayer(top);  // its answer opens this one
      top = PeekOrNull();
    }
    // Two open layers of one type would share one cached object. When the type is already on top
    // the new request is dropped; when it lies deeper, the old layer is closed and the new one
    // opens.
    if (top && SameType(top, intent->LayerType)) {
      LogWarning("Can not add same layer:{}", intent->LayerType.ToString());
      return nullptr;
    }
    if (CheckSameLayer(intent)) {
      LogWarning("Have same layer:{}, close same layer", intent->LayerType.ToString());
      CloseLayerJustName(intent, true);
      if (CheckSameLayer(intent)) return nullptr;  // its exit has opened the next one
    }
  }
  BaseLayer* layer = OnEnterLayer(intent);
  Singleton<LoginController>::Ref().ShowAccountErrorDialog(true);
  return layer;
}

/// A root layer that is never kept with its scene comes back with the show that brings back the rest.
bool LayerManager::PutRootBelow(const IntentPtr& root, SceneData& kept) {
  if (kept.intentList.empty()) kept.intentList.emplace_back();
  IntentList& first = kept.intentList.front();
  if (!first.empty() && first.front()->CheckAction(Intent::ACTION_ROOT_LAYER)) return false;
  // A stored [A, B] becomes [R, A, B] for a root R, and RestoreData then shows R first.
  first.insert(first.begin(), root);
  return true;
}

void LayerManager::ClearForRoot() {
  // Walks a copy, since destroying a child may change the list of children.
  for (engine::Object* child : std::vector(root_canvas_->Children().begin(), root_canvas_->Children().end()))
    child->Destroy();
  ClearStack();
}

void LayerManager::ClearStack() {
  // Their objects last until the end of the frame, or of the scene; what happens no longer concerns them.
  for (const auto& [type, object] : cache_)
    if (auto* layer = object ? object->Get<BaseLayer>() : nullptr) MessageCenter::RemoveEvents(*layer);
  cache_.clear();
  stack_.clear();
  layer_anim_ = true;
}

void LayerManager::OnPauseLayer(const Intent& next) {
  const IntentPtr top = PeekOrNull();
  BaseLayer* layer = LayerOf(top);
  if (!layer) return;
  engine::Guard(top->LayerType.Name(), [&] { layer->OnPause(); });
  // Kept in the covered layer's saved state, from where Resume reports it again once the layer is
  // back.
  top->NewOutState()->Put(kDoing, static_cast<int>(ReportedDoing()));
  Cover(top, next);
}

void LayerManager::Cover(const IntentPtr& covered, const Intent& next) const {
  BaseLayer* layer = LayerOf(covered);
  if (!layer) return;
  // A layer that "back" passes by stays visible even below a full screen, and so does one without
  // a root canvas.
  if (next.CheckAction(Intent::ACTION_MASK_ALL) &&
      !covered->CheckAction(Intent::ACTION_NOT_AUTO_CLOSE_LAYER) && layer->GetUIRootCanvas()) {
    layer->EnableLayer(false);
    layer->DoAllChildUICanvas(false);
  }
  if (next.CheckAction(Intent::ACTION_BG_GRAY) && !covered->CheckAction(Intent::ACTION_BG_BLUR))
    layer->EnableBlockImage(false);  // so that two dims do not add up
}

void LayerManager::ShowInPlace(const IntentPtr& intent) const {
  const ListPtr list = intent ? FindList(intent->LayerType) : nullptr;
  if (!list) return;
  // Looks for this very intent, so a newer layer of the same type is left alone. When B is closed
  // in [A, B, C], A is shown again and then covered according to C's flags, which hides it once
  // more if C is a full screen.
  const auto place = std::find(list->begin(), list->end(), intent);
  BaseLayer* layer = place == list->end() ? nullptr : LayerOf(intent);
  if (!layer) return;
  layer->ShowAgain();
  if (const auto above = std::next(place); above != list->end()) Cover(intent, **above);
}

BaseLayer* LayerManager::OnEnterLayer(const IntentPtr& next) {
  // Made before anything is covered: a missing template leaves the screen below as it was.
  engine::Object* object = GetSingleUI(next->LayerType);
  if (!object) {
    // A door that leads nowhere yet says so, wherever it is.
    if (next->LayerType.Path().empty())
      ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_NewProfileLayer_UnOpen"));
    return nullptr;
  }
  BaseLayer* layer = object->Get<BaseLayer>();
  if (!layer) {
    LogWarning("{} do not have layer component on root object!", next->LayerType.Path());
    DestroySingleUI(next->LayerType, false);
    return nullptr;
  }
  // Must come before the push, because it pauses whatever PeekOrNull() finds on top, which would
  // then be the new layer itself.
  OnPauseLayer(*next);

  int previous = 0;
  if (next->CheckAction(Intent::ACTION_FLAG_NEW)) {
    stack_.push_back(std::make_shared<IntentList>());
    previous = 1;
  } else {
    if (stack_.empty()) stack_.push_back(std::make_shared<IntentList>());
    for (const auto& [type, open] : cache_) {  // also those that the stack has forgotten
      const auto* below = open ? open->Get<BaseLayer>() : nullptr;
      if (below && below->GetIntent()) previous = std::max(previous, below->GetIntent()->GetOrderIndex());
    }
    // A view beside the layers stands half a step above the layer it came over. Taking that half
    // off gives the layer's order back, and the new layer lands a step higher, above the view.
    previous = std::max(previous, HighestView(*root_canvas_) - SortingOrderStep / 2);
  }
  stack_.back()->push_back(next);
  constexpr int kHighest = 100'000'000;  // from where a jump would end below everything
  const bool jumps = next->CheckAction(Intent::ACTION_DONOT_STORE) && previous < kHighest;
  // SetOrderIndex adds 10 and the base. With base 0 and 20 below, a usual layer gets 30 and one
  // that is not stored gets 20 * 10 + 10 = 210. The largest jump, from 99,999,999, ends at
  // 1,000,000,000, which still fits an int.
  next->SetOrderIndex(jumps ? previous * 10 : previous);

  // Goes by the direct base class: a layer derived through some further class, as a dialog may be,
  // does not fade the voice.
  const auto* base = layer->GetClass().base;
  if (base == &BaseLayer::StaticClass() || base == &TitledLayer::StaticClass())
    AudioMgr::FadeVocal();  // a new full screen
  // Dropped before OnEnter, so that an out-state the layer finds there holds at least one entry.
  next->CheckOutState();
  // OnEnter may close the layer again. The reference notices if the object has gone; then no
  // events are registered and the caller gets null.
  const engine::Ref<BaseLayer> entered = layer;
  engine::Guard(next->LayerType.Name(), [&] { layer->OnEnter(next); });
  if (entered) MessageCenter::AddEvents(*entered);
  if (entered) entered->OnRegisterEvent();
  return entered.Get();
}

// ---------------------------------------------------------------- closing

void LayerManager::DropIfEmpty(const ListPtr& list) {
  // Compares the pointers, so this list goes and other empty ones stay.
  if (list->empty()) std::erase(stack_, list);
}

void LayerManager::Resume(const IntentPtr& intent) {
  BaseLayer* layer = LayerOf(intent);
  if (!layer) return;
  // The entry is there if the layer has been covered before. It is reported ahead of OnResume,
  // which can thus still report something else.
  if (const BundlePtr& state = intent->GetOutState(); state && state->Has(kDoing))
    ReportDoing(static_cast<Constant::EnumGameModelType>(state->Get(kDoing)));
  engine::Guard(intent->LayerType.Name(), [&] { layer->OnResume(); });
}

void LayerManager::ResumeFirst(const IntentList& downwards) {
  // Goes from top to bottom and stops after the first layer that "back" does not pass by: for a
  // sign S above the screens A and B, S and A are resumed, B is not.
  for (const IntentPtr& intent : downwards) {
    Resume(intent);
    if (!intent->CheckAction(Intent::ACTION_NOT_AUTO_CLOSE_LAYER)) return;
  }
}

// Both parameters are taken by value: CloseLayer passes the stack's own pointer to the list, which
// would vanish during the call when the emptied list is dropped.
void LayerManager::OnExitLayer(ListPtr list, IntentPtr intent) {
  if (!intent || intent->CheckAction(Intent::ACTION_ROOT_LAYER)) return;
  const auto entry = std::find_if(list->begin(), list->end(),
                                  [&](const IntentPtr& other) { return SameType(other, intent->LayerType); });
  if (entry == list->end()) return;
  const IntentPtr closed = *entry;
  const IntentPtr below = entry == list->begin() ? nullptr : *std::prev(entry);
  // Off the stack before OnExit runs, so whatever the exit opens or closes finds the stack without
  // this layer.
  list->erase(entry);
  DropIfEmpty(list);

  // The object leaves the cache first: the exit may open the next layer of this type.
  const engine::Ref<BaseLayer> layer = LayerOf(closed);
  cache_.erase(closed->LayerType.Id());
  if (!layer) return;
  layer->DestroySelf();
  engine::Guard(closed->LayerType.Name(), [&] { layer->OnExit(); });
  if (below != PeekOrNull()) ShowInPlace(below);  // below others, or below what the exit has opened
}

void LayerManager::CloseLayer() {
  LayerManager& self = GetInstance();
  if (self.stack_.empty() || self.CheckLeftRootLayer()) return;
  self.OnExitLayer(self.stack_.back(), self.CurrentScreen());
  // Asked for again, because the exit has changed what is on top, and may have opened a layer
  // itself.
  self.Resume(self.CurrentScreen());
}

void LayerManager::CloseLayerJustName(const IntentPtr& intent, bool isCheckLeftRootLayer) {
  LayerManager& self = GetInstance();
  if (!intent || (isCheckLeftRootLayer && self.CheckLeftRootLayer())) return;
  // Walks copied pointers, since an exit can drop a list or add one. The search goes on through
  // every list and closes at most one layer of the type in each.
  for (const ListPtr& list : std::vector<ListPtr>(self.stack_.rbegin(), self.stack_.rend())) {
    const auto found = std::find_if(list->rbegin(), list->rend(), [&](const IntentPtr& other) {
      return SameType(other, intent->LayerType);
    });
    if (found == list->rend()) continue;
    const IntentPtr closing = *found;
    if (closing->CheckAction(Intent::ACTION_ROOT_LAYER)) continue;
    const bool is_covered = closing != self.CurrentScreen();
    const auto doing = ReportedDoing();
    // The layers below are copied and resumed before the exit, as erasing the entry makes `found`
    // invalid.
    self.ResumeFirst({std::next(found), list->rend()});
    self.OnExitLayer(list, closing);
    if (is_covered) ReportDoing(doing);  // he is still at what lies above
  }
}

void LayerManager::CloseOwnLayer(const IntentPtr& intent) {
  const ListPtr list = intent ? GetInstance().FindList(intent->LayerType) : nullptr;
  // An intent that is no longer open closes nothing, even if another layer of its type has opened
  // since.
  if (list && std::find(list->begin(), list->end(), intent) != list->end()) CloseLayerJustName(intent, true);
}

void LayerManager::CloseLayerByName(const IntentPtr& intent) {
  LayerManager& self = GetInstance();
  if (!intent || self.CheckLeftRootLayer()) return;
  const ListPtr list = self.FindList(intent->LayerType);
  if (!list) return;
  // Settled before the first exit: what an exit opens is not part of it.
  const auto found = std::find_if(list->rbegin(), list->rend(),
                                  [&](const IntentPtr& other) { return SameType(other, intent->LayerType); });
  // With [A, B, C] and B asked for, this is C, B: all that lies above goes first, then the layer
  // itself.
  const IntentList closing(list->rbegin(), std::next(found));
  for (const IntentPtr& one : closing)
    if (std::find(list->begin(), list->end(), one) != list->end()) self.OnExitLayer(list, one);
  // The list is held by a pointer of its own, so it can be read even after it has left the stack;
  // if it is empty, nothing is resumed.
  self.ResumeFirst({list->rbegin(), list->rend()});
}

void LayerManager::CloseLayer(const IntentPtr& intent) {
  LayerManager& self = GetInstance();
  if (!intent || self.CheckLeftRootLayer()) return;
  const ListPtr list = self.FindList(intent->LayerType);
  if (!list) return;
  const auto found = std::find_if(list->rbegin(), list->rend(),
                                  [&](const IntentPtr& other) { return SameType(other, intent->LayerType); });
  const IntentPtr kept = *found;
  // Goes back to an open layer instead of closing it: `found` itself is left out. With [A, B, C]
  // and a new intent for B, C closes and B stays open under the new intent.
  const IntentList closing(list->rbegin(), found);
  for (const IntentPtr& one : closing)
    if (std::find(list->begin(), list->end(), one) != list->end()) self.OnExitLayer(list, one);
  const auto entry = std::find(list->begin(), list->end(), kept);
  // An exit above may have closed the layer that was to stay.
  if (entry == list->end()) return;
  *entry = intent;
  // Order, opener and a pending answer pass to the new intent, while its extras remain the new
  // ones.
  intent->TakePlaceOf(*kept);
  if (BaseLayer* layer = self.LayerOf(intent)) layer->SetIntent(intent);
  self.Resume(intent);
}

void LayerManager::CloseLayerData(const IntentPtr& intent) {
  LayerManager& self = GetInstance();
  if (!intent) return;
  for (const ListPtr& list : std::vector<ListPtr>(self.stack_.rbegin(), self.stack_.rend())) {
    const auto found = std::find_if(list->begin(), list->end(), [&](const IntentPtr& other) {
      return SameType(other, intent->LayerType);
    });
    if (found == list->end()) continue;
    // Only the record goes: OnExit is not called, and the object stays in the cache.
    list->erase(found);
    self.DropIfEmpty(list);
  }
}

void LayerManager::UnBlockPanertLayer() {
  const IntentPtr parent = FindPanertIntent();
  // A parent that lets touches through by its own flag is left that way.
  if (!parent || parent->CheckAction(Intent::ACTION_TOUCH_NONE)) return;
  if (engine::Object* object = Cached(parent->LayerType))
    if (auto* group = object->Get<engine::CanvasGroup>()) group->takes_touches = true;
}

bool LayerManager::GoBack() {
  LayerManager& self = GetInstance();
  // False means that nothing took the key on a root layer, so the caller may go on with it; in
  // every other case the key is spent, also when there is no layer at all.
  IntentPtr top = self.CurrentScreen();
  // A hint that lets touches through lets this key through, too.
  if (top && SameType(top, LayerType::UI_Tutorial_Prefab) && top->CheckAction(Intent::ACTION_TOUCH_NONE))
    top = self.FindPanertIntent();
  BaseLayer* layer = top ? self.LayerOf(top) : nullptr;
  if (!layer) return true;
  // From the innermost to the outermost: an open dropdown list, then a cover over the screen, then
  // a button that leads out, and last the layer itself.
  for (engine::Dropdown* list : layer->Object().GetAllBelow<engine::Dropdown>())
    if (list->Opened()) {
      list->Close();
      return true;
    }
  const engine::Object& front = FrontOf(*self.root_canvas_, *layer);
  if (engine::Button* cover = FindCover(front)) {
    cover->OnClick();
    return true;
  }
  // The order of the names decides, not that of the buttons: a "BackBtn" within reach is pressed
  // before an "OK" that comes earlier on the screen.
  for (const char* name : kWaysOut)
    for (engine::Button* button : front.GetAllBelow<engine::Button>())
      if (button->Object().Name() == name && InReach(*button)) {
        button->OnClick();
        return true;
      }
  if (&front != &layer->Object()) return true;  // its cards must be turned first
  // A dialog that has to be answered lacks this flag. It stays open, and the key is spent all the
  // same.
  if (top->CheckAction(Intent::ACTION_TOUCH_CLOSE)) layer->AutoClose();
  return !top->CheckAction(Intent::ACTION_ROOT_LAYER);
}

// ---------------------------------------------------------------- scenes

void LayerManager::Init(engine::Object* rootCanvas) {
  LayerManager& self = GetInstance();
  if (rootCanvas && self.root_canvas_ != rootCanvas) {
    self.ClearStack();  // what is left belongs to the scene that has gone
    self.root_canvas_ = rootCanvas;
  }
  if (!self.root_canvas_) return;
  const auto children = self.root_canvas_->Children();
  // Whatever the canvas already holds goes, so the stack starts on an empty one.
  for (engine::Object* child : std::vector(children.begin(), children.end())) child->Destroy();
}

void LayerManager::StoreData(const std::string& sceneName, bool isStoreData) {
  if (sceneName.empty()) return;
  if (isStoreData) {
    SceneData data;
    for (const ListPtr& list : stack_) {
      IntentList kept;
      for (const IntentPtr& intent : *list) {
        // Layers that will not be kept are asked to save as well; the choice follows below. [A,
        // loading icon, B] is stored as [A, B].
        if (BaseLayer* layer = LayerOf(intent))
          engine::Guard(intent->LayerType.Name(),
                        [&] { layer->OnSaveInstanceState(*intent->NewOutState()); });
        if (!BelongsToTheMoment(*intent)) kept.push_back(intent);
      }
      data.intentList.push_back(std::move(kept));
    }
    scenes_[sceneName] = std::move(data);
  }
  // Without a canvas ShowLayerObj refuses, so no layer gets onto the cleared stack before Init
  // binds the next scene's canvas.
  root_canvas_ = nullptr;
  ClearStack();
}

bool LayerManager::RestoreData() {
  const auto found = scenes_.find(GameSceneManager::GetCurScene());
  if (found == scenes_.end()) return false;
  // Taken out of `scenes_` before anything is shown: the root layer goes through ShowLayerObj,
  // which would otherwise find the same entry and restore it without end.
  const SceneData data = std::move(found->second);
  scenes_.erase(found);
  for (const IntentList& list : data.intentList)
    for (const IntentPtr& intent : list) {
      intent->SetAction(Intent::ACTION_RESTORE_DATA);
      // Set anew for each layer, because a root layer clears the stack on its way in, and that
      // turns the animations on again.
      layer_anim_ = false;
      ShowLayerObj(intent);
    }
  layer_anim_ = true;
  return true;
}

void LayerManager::ClearSceneData() {
  // Forgets the stacks of all scenes, but neither calls OnExit nor destroys an object;
  // RefreshAllLayer does both beforehand.
  scenes_.clear();
  cache_.clear();
  stack_.clear();
}

void LayerManager::RefreshAllLayer() {
  LayerManager& self = GetInstance();
  if (self.stack_.empty()) return;
  // A copy of the lowest list, because the stack is emptied before its layers are shown again.
  // They leave from top to bottom and return from bottom to top with the same intents.
  const IntentList intents = *self.stack_.front();
  const struct Rebuilding {
    explicit Rebuilding(bool& flag) : flag(flag) { flag = true; }
    // Lowers the flag however the function is left.
    ~Rebuilding() { flag = false; }
    bool& flag;
  } rebuilding(self.rebuilding_);
  for (auto intent = intents.rbegin(); intent != intents.rend(); ++intent) {
    const engine::Ref<BaseLayer> layer = self.LayerOf(*intent);
    if (!layer) continue;
    engine::Guard((*intent)->LayerType.Name(), [&] { layer->OnExit(); });
    self.DestroySingleUI((*intent)->LayerType, true);  // or it would take the new one's badges along
  }
  // With the old entries still there, ShowLayerObj would take the intents for duplicates, and a
  // stored stack would be restored in place of the root.
  self.ClearSceneData();
  for (const IntentPtr& intent : intents) {
    self.layer_anim_ = false;
    self.ShowLayerObj(intent);
  }
  self.layer_anim_ = true;
}

// ---------------------------------------------------------------- templates

void UiBind::Bind() {
  // GetInstance calls this every time. Only the first call sets the delegate, so one that is
  // assigned later stays.
  if (isBind) return;
  isBind = true;
  LayerManager::delegateSyncLoadUI = &UiBind::LoadPrefab;
}

engine::Object* UiBind::LoadPrefab(const std::string& path, engine::Object* parent) {
  return UITools::LoadPrefab(path, parent);
}

}  // namespace Game
