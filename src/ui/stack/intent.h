#pragma once

#include <memory>
#include <utility>

#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/bundle.h"
#include "ui/stack/layer_type.h"

namespace Game {

class Intent;
using IntentPtr = std::shared_ptr<Intent>;

/// The request to open a layer, and the layer stack's record of it for as long as the layer is open or its
/// stack is stored.
///
///   LayerManager::ShowLayer(Intent::Make(LayerType::AlertDialogLayer, LayerKind::PopUpTapOutside,
///                                        Bundle().Put(DialogExtra::kMsg, text)));
class Intent {
 public:
  // What the layer does with touches outside its content, how its background looks, how the stack treats it.
  static constexpr int ACTION_TOUCH_NONE = 1;   // they reach the layers below
  static constexpr int ACTION_TOUCH_BLOCK = 2;  // they are swallowed
  static constexpr int ACTION_TOUCH_CLOSE = 4;  // they close the top layer
  static constexpr int ACTION_BG_NONE = 8;
  static constexpr int ACTION_BG_GRAY = 16;
  static constexpr int ACTION_BG_BLUR = 32;
  static constexpr int ACTION_ANIM_NONE = 64;
  static constexpr int ACTION_ANIM_SCALE = 128;
  static constexpr int ACTION_FLAG_NONE = 256;
  static constexpr int ACTION_FLAG_NEW = 512;               // starts a new list on the stack
  static constexpr int ACTION_MASK_ALL = 1024;              // hides the layer that it covers
  static constexpr int ACTION_ROOT_LAYER = 2048;            // clears the stack first, is never closed
  static constexpr int ACTION_NOT_AUTO_CLOSE_LAYER = 4096;  // "back" passes it by
  static constexpr int ACTION_DONOT_STORE = 8192;
  static constexpr int ACTION_USE_ACTIVE = 16384;    // once restored, hidden means inactive
  static constexpr int ACTION_RESTORE_DATA = 32768;  // brought back with a stored stack

  /// Base order index of layers that stand above everything else.
  static constexpr int lAYER_ORDER_INDEX_TOP1 = 10000;

  Intent() = default;
  explicit Intent(::Game::LayerType type) : LayerType(std::move(type)) {}
  virtual ~Intent() = default;

  static IntentPtr Make(::Game::LayerType type, int actions = 0);
  static IntentPtr Make(::Game::LayerType type, int actions, Bundle extras);

  void SetAction(int flags) { actions_ |= flags; }
  int RemoveAction(int flags) { return actions_ &= ~flags; }
  void RemoveAllAction() { actions_ = 0; }
  /// Whether every one of these flags is set.
  bool CheckAction(int flags) const { return (actions_ & flags) == flags; }

  void SetLayerType(::Game::LayerType type) { LayerType = std::move(type); }
  void SetBaseOrderIndex(int index) { base_order_index_ = index; }
  int GetBaseOrderIndex() const { return base_order_index_; }
  /// The layer's sorting order becomes `index` above the base and one step.
  void SetOrderIndex(int index) { order_index_ = index + base_order_index_ + 10; }
  int GetOrderIndex() const { return order_index_; }
  /// Continues the layer that was opened with `other`: same place, same behaviour, same opener.
  void TakePlaceOf(const Intent& other);

  Intent& PutExtras(BundlePtr extras);
  Intent& PutExtras(Bundle extras) { return PutExtras(std::make_shared<Bundle>(std::move(extras))); }
  const BundlePtr& GetExtras() const { return extras_; }
  /// The arguments; an empty bundle when none were given.
  const Bundle& Extras() const;

  /// State that the layer saved when its scene was left.
  const BundlePtr& NewOutState();
  const BundlePtr& GetOutState() const { return out_state_; }
  /// Drops an out-state that holds nothing.
  Intent& CheckOutState();

  void LoadAssets() {}
  void UnLoadAssets() {}

  ::Game::LayerType LayerType;
  IntentPtr ParentIntent;  // of the layer that opened this one for a result
  int RequestCode = -1;    // the opener's code for that result
  int ResultCode = -1;     // on the opener's intent: what its child answered
  IntentPtr ResultData;
  int ResultRequestCode = -1;  // on the opener's intent: the request that was answered

 private:
  BundlePtr extras_;
  BundlePtr out_state_;
  int actions_ = 0;
  int order_index_ = 0;
  int base_order_index_ = 0;
};

/// The usual ways to open a layer.
///
///   LayerManager::ShowLayer(LayerType::Ux_MailLayer_Prefab, LayerKind::Screen);
struct LayerKind {
  static constexpr int Screen = Intent::ACTION_MASK_ALL;  // hides what it covers
  /// The first one of a scene: clears the stack, never closes.
  static constexpr int RootScreen = Screen | Intent::ACTION_ROOT_LAYER;
  /// The same, for a scene that is never kept.
  static constexpr int PassingRoot = RootScreen | Intent::ACTION_DONOT_STORE;
  /// Over a dimmed screen; must be answered.
  static constexpr int Dialog = Intent::ACTION_TOUCH_BLOCK | Intent::ACTION_BG_GRAY;
  /// A tap beside it closes it.
  static constexpr int DialogTapOutside = Intent::ACTION_TOUCH_CLOSE | Intent::ACTION_BG_GRAY;
  static constexpr int DialogOnBlur = Intent::ACTION_TOUCH_BLOCK | Intent::ACTION_BG_BLUR;
  // Dialogs that grow when they open.
  static constexpr int PopUp = Dialog | Intent::ACTION_ANIM_SCALE;
  static constexpr int PopUpTapOutside = DialogTapOutside | Intent::ACTION_ANIM_SCALE;
  static constexpr int PopUpOnBlur = DialogOnBlur | Intent::ACTION_ANIM_SCALE;
  /// Nothing dimmed; the next tap closes it.
  static constexpr int Tip = Intent::ACTION_TOUCH_CLOSE | Intent::ACTION_BG_NONE | Intent::ACTION_ANIM_NONE;
  /// Between two scenes; is never kept.
  static constexpr int Curtain =
      Intent::ACTION_TOUCH_BLOCK | Intent::ACTION_MASK_ALL | Intent::ACTION_DONOT_STORE;
  /// Above everything, lets touches through, "back" passes it by.
  static constexpr int Sign = Intent::ACTION_TOUCH_NONE | Intent::ACTION_BG_NONE | Intent::ACTION_ANIM_NONE |
                              Intent::ACTION_NOT_AUTO_CLOSE_LAYER | Intent::ACTION_DONOT_STORE;
};

}  // namespace Game
