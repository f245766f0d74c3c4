#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/object.h"
#include "ui/stack/intent.h"
#include "ui/stack/scene_type.h"

namespace Game {

class BaseLayer;

/// The open screens and dialogs of the current scene: opens a layer for an intent, pauses what it covers,
/// closes layers, hands results to their openers, and keeps a scene's stack while the player is elsewhere.
///
/// Every operation survives being called from a layer that is just being closed: a layer has left the stack
/// before its exit runs, so that its exit may open the next one of the same kind.
class LayerManager {
 public:
  static constexpr int SortingOrderStep = 10;

  static LayerManager& GetInstance();

  /// None when the layer is on top already, cannot be made, or a stored stack came back in its place.
  static BaseLayer* ShowLayer(const IntentPtr& intent);
  static BaseLayer* ShowLayer(const LayerType& type, int actions, Bundle extras = {}) {
    return ShowLayer(Intent::Make(type, actions, std::move(extras)));
  }
  template <std::derived_from<Intent> T>
  static BaseLayer* ShowLayer() {
    return ShowLayer(std::make_shared<T>());
  }
  /// The layer now on top gets the answer through `OnLayerResult` when it is on top again.
  static void ShowLayerForResult(const IntentPtr& intent, int requestCode);
  template <std::derived_from<Intent> T>
  static void ShowLayerForResult(int requestCode) {
    ShowLayerForResult(std::make_shared<T>(), requestCode);
  }

  /// "Back": closes the top layer.
  static void CloseLayer();
  /// What the phone's back key or Escape does: presses the top screen's own way out, as far as a finger
  /// could. Nothing on a dialog that must be answered. False on the first screen of a scene that has no way
  /// out.
  static bool GoBack();
  /// Closes only the layer of this type, wherever it stands.
  static void Close(const LayerType& type) { CloseLayerJustName(Intent::Make(type), true); }
  /// Closes everything down to the layer of this type, itself included.
  static void CloseDownTo(const LayerType& type) { CloseLayerByName(Intent::Make(type)); }
  /// Closes the layer that was opened with exactly this intent; nothing when it is closed already.
  static void CloseOwnLayer(const IntentPtr& intent);
  /// Forgets the entry without closing its layer.
  static void CloseLayerData(const IntentPtr& intent);

  /// Whether a layer of this type is open, covered or not.
  static bool IsOpen(const LayerType& type) { return GetInstance().FindList(type) != nullptr; }

  // The names that scripts know.
  /// Closes everything ABOVE the layer of this type, which stays and continues with this intent.
  static void CloseLayer(const IntentPtr& intent);
  static void CloseLayerByName(const IntentPtr& intent);                               // CloseDownTo
  static void CloseLayerJustName(const IntentPtr& intent, bool isCheckLeftRootLayer);  // Close
  /// No while only a root layer is left, even of that layer itself.
  static bool ExistsLayerByName(const IntentPtr& intent);
  static bool OnExitLayerName(const IntentPtr& intent);  // IsOpen

  static IntentPtr GetCurLayerIntent();
  static BaseLayer* GetParentLayer();
  /// The component of the type's open layer; the layer's object is made when there is none.
  template <class T>
  static T* GetLayer(const LayerType& type) {
    engine::Object* object = GetInstance().GetSingleUI(type);
    return object ? object->Get<T>() : nullptr;
  }

  static void SetEnableLayerAnim(bool enable) { GetInstance().layer_anim_ = enable; }
  static bool GetEnableLayerAnim() { return GetInstance().layer_anim_; }
  /// Builds all layers anew, as after a change of language.
  static void RefreshAllLayer();
  /// Layers that exit now come back at once: their continuations must wait for the real end, and those that
  /// enter have greeted already.
  static bool IsRebuilding() { return GetInstance().rebuilding_; }
  /// Binds the stack to a new scene's canvas and starts it empty.
  static void Init(engine::Object* rootCanvas);

  BaseLayer* ShowLayerObj(const IntentPtr& intent);
  engine::Object* GetRootCanvas() const { return root_canvas_.Get(); }
  /// Keeps the stack under the name of the scene that is being left, or only clears it.
  void StoreData(const std::string& sceneName, bool isStoreData);
  /// Shows the stack again that was kept for the current scene; false when there is none.
  bool RestoreData();
  void ClearSceneData();
  engine::Object* GetSingleUI(const LayerType& type);
  void DestroySingleUI(const LayerType& type, bool immediate);
  /// Brings a layer into sight, as far as the one above it lets it be seen.
  void ShowInPlace(const IntentPtr& intent) const;
  void UnBlockPanertLayer();
  IntentPtr FindPanertIntent() const;
  IntentPtr PeekOrNull() const;
  /// The top layer that stays: a sign above it, such as the wheel of a request or that of a weak signal, may
  /// go at once.
  IntentPtr TopScreen() const;
  bool CheckTopLayer(const IntentPtr& intent) const;
  bool CheckSameLayer(const IntentPtr& intent) const;
  bool CheckLeftRootLayer() const;

  /// Makes a layer's template under a parent, by asset path. Set by `UiBind`.
  static std::function<engine::Object*(const std::string& path, engine::Object* parent)> delegateSyncLoadUI;

 private:
  using IntentList = std::vector<IntentPtr>;
  using ListPtr = std::shared_ptr<IntentList>;

  BaseLayer* LayerOf(const IntentPtr& intent) const;
  engine::Object* Cached(const LayerType& type) const;
  static bool PutRootBelow(const IntentPtr& root, SceneData& kept);
  void ClearForRoot();
  void ClearStack();
  void OnPauseLayer(const Intent& next);
  /// What a layer shows of itself below the next one.
  void Cover(const IntentPtr& covered, const Intent& next) const;
  BaseLayer* OnEnterLayer(const IntentPtr& next);
  void OnExitLayer(ListPtr list, IntentPtr intent);
  void Resume(const IntentPtr& intent);
  /// The first of these, and what lies below if that is only a sign such as that of a weak signal.
  void ResumeFirst(const IntentList& downwards);
  /// The top layer, or the one below if that is such a sign.
  IntentPtr CurrentScreen() const;
  ListPtr FindList(const LayerType& type) const;
  void DropIfEmpty(const ListPtr& list);

  std::vector<ListPtr> stack_;  // the last list is on top, its last intent is the top layer
  std::map<const void*, engine::Ref<engine::Object>> cache_;  // by identity of the layer type
  std::map<std::string, SceneData> scenes_;
  engine::Ref<engine::Object> root_canvas_;
  bool layer_anim_ = true;
  bool rebuilding_ = false;
};

/// Tells the layer stack how templates are made.
class UiBind {
 public:
  static void Bind();
  static engine::Object* LoadPrefab(const std::string& path, engine::Object* parent);

 private:
  inline static bool isBind = false;
};

}  // namespace Game
