#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/object.h"
#include "engine/motion/tween.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/message_center.h"
#include "ui/stack/bundle.h"

namespace engine {
class Drawable;
class Image;
class ListItem;
class ListView;
class Text;
class Toggle;
}  // namespace engine

namespace Game {

class PointerClickListener;

/// The chores that every screen shares: bus calls, templates, children by name, clicks, the ready-made
/// dialogs and small animations. Main thread only.
class UITools {
 public:
  // --- templates and children
  /// A new instance outside of every pool; none (logged) when the template is missing.
  static engine::Object* LoadPrefab(const std::string& fullName, engine::Object* parent = nullptr,
                                    bool worldPositionStays = false);
  /// An asset by its path: a sprite, mostly. None when it cannot be loaded.
  template <class T>
  static std::shared_ptr<const T> LoadObject(std::string_view fullName) {
    return AssetBundleManager::Instance().LoadAsset<T>(fullName);
  }
  /// The child of this name or path, else the first one of that name below.
  static engine::Object* SeekName(const engine::Object* parent, std::string_view childName);
  template <class T>
  static T* SeekComponet(const engine::Object* parent, std::string_view childName) {
    engine::Object* child = SeekName(parent, childName);
    return child ? child->Get<T>() : nullptr;
  }
  /// Replaces the child's components of this type by a fresh one.
  template <class T>
  static T* AddChildCompnent(const engine::Object* parent, std::string_view childName) {
    engine::Object* child = SeekName(parent, childName);
    if (!child) return nullptr;
    const auto components = child->Components();
    for (engine::Component* old : std::vector<engine::Component*>(components.begin(), components.end()))
      if (dynamic_cast<T*>(old)) child->Remove(*old);
    return &child->Add<T>();
  }
  static void AddChildToParent(engine::Object* parent, engine::Object* child);
  static void ForceRebuildLayoutImmediate(engine::Object* rect);
  static void ScaleParticleSystem(engine::Object* object, float scale);

  // --- clicks. A handler gets the object, then the parameters; each kind has one handler, the last
  // registered.
  static PointerClickListener* RegisterClickListener(engine::Object* object, MessageHandler handler);
  static PointerClickListener* RegisterClickListener(engine::Object* object, MessageHandler handler,
                                                     std::vector<engine::Value> param);
  static PointerClickListener* RegisterBeginLongClickListener(engine::Object* object, MessageHandler handler);
  static PointerClickListener* RegisterBeginLongClickListener(engine::Object* object, MessageHandler handler,
                                                              std::vector<engine::Value> param);
  static PointerClickListener* RegisterEndLongClickListener(engine::Object* object, MessageHandler handler);
  static PointerClickListener* RegisterEndLongClickListener(engine::Object* object, MessageHandler handler,
                                                            std::vector<engine::Value> param);
  template <std::derived_from<engine::Component> T, class... A>
  static PointerClickListener* RegisterClickListener(T* component, A&&... rest) {
    return RegisterClickListener(component ? &component->Object() : nullptr, std::forward<A>(rest)...);
  }
  static void UnRegisterClickListener(engine::Object* object, const MessageHandler& handler);
  static void UnRegisterBeginLongClickListener(engine::Object* object, const MessageHandler& handler);
  static void UnRegisterEndLongClickListener(engine::Object* object, const MessageHandler& handler);

  // --- ready-made dialogs
  enum class CurrencyType { Coin, Diamond };

  static void ShowDialog(const std::string& msg);
  /// One button; a tap outside closes it without the callback.
  static void ShowAlert(const std::string& msg, Action callback = {}, const std::string& iconPath = {});
  static void ShowAlertBlock(const std::string& msg, Action callback = {});
  static void ShowQuitGameDialog(const std::string& msg, Action callback);
  /// The close callback runs on every way out, before the callback of the button.
  static void ShowConfirm(const std::string& title, const std::string& msg, const std::string& buttonText,
                          Action callbackOK, Action callbackCancel = {}, Action callbackClose = {},
                          const std::string& iconPath = {});
  static void ShowConfirm(const std::string& msg, Action callbackOK, Action callbackCancel = {},
                          Action callbackClose = {}, const std::string& iconPath = {});
  static void ShowConfirmBlock(const std::string& msg, Action callbackOK, Action callbackCancel = {});
  /// `textAnchor` counts the nine places of a text in its box, from 0, upper left, row by row.
  static void ShowScrollDialog(const std::string& title, const std::string& body, Action callbackOK = {},
                               std::string buttonText = {}, int textAnchor = 0);
  static void ShowActiviyScrollDialog(const std::string& title, const std::string& body,
                                      Action callbackOK = {}, std::string buttonText = {},
                                      bool showRule = false);
  static void ShowToast(const std::string& msg, engine::Vec3 pos, engine::Vec2 fixPos = {},
                        const std::string& fontSize = {}, const std::string& fontColor = {});
  static void ShowAwardTips(const std::string& str, engine::Vec3 pos, engine::Vec2 fixPos);
  static void ShowItemTips(const std::string& itemName, const std::string& itemDesc, int changeAlignment = 0);
  /// The hero or equipment card as its model keeps it.
  static void ShowNpcTips(engine::Value heroCard);
  static void ShowEquipTips(engine::Value equipCard);
  static void ShowMaintainDialog(const std::string& title, const std::string& msg, const std::string& imgUrl,
                                 const std::string& url, Action callback);
  static void ShowPrivacyPolicyDialog(Action callbackOK, Action callbackCancel);
  static void ShowUIBaseMainLayer();
  static void ShowRewardOverviewDialog(engine::Value itemCardList, int constraintColumnCount);
  static void ShowBuyCurrencyDialog(CurrencyType currencyType, Action callback = {});
  static void ShowReConnectDialog(int reconnectNum);
  static void ShowReConnectBattleDialog(const std::string& title, const std::string& msg,
                                        Action callbackOK = {}, Action callbackCancel = {});

  // --- waiting for the network
  /// `loadingStyle` is a PBNetMgr::EnumLoadingStyle.
  static void ShowCommonLoadingIcon(int autoCloseSce, int loadingStyle, Action closeCallback = {});
  static void HideCommonLoadingIcon();
  static bool IsCommonLoadingIcon();
  static void ShowCommonWeakNetError();
  static void HideCommonWeakNetError();

  // --- small animations
  /// A changed number or text swells and settles; nothing when it reads the same already.
  static void PlayTextChangeScaleAnim(engine::Text* text, int newNum, engine::Vec3 from = engine::Vec3(2.5f),
                                      engine::Vec3 to = engine::Vec3(1), float fromTime = 0.3f,
                                      float toTime = 0.25f);
  static void PlayTextChangeScaleAnim(engine::Text* text, const std::string& newText, bool isCheckTextSame,
                                      engine::Vec3 from = engine::Vec3(2.5f),
                                      engine::Vec3 to = engine::Vec3(1), float fromTime = 0.3f,
                                      float toTime = 0.25f);
  static void PlayToggleEffect(engine::Toggle* toggleButton);
  static void SetAlpha(engine::Drawable* graphic, float alpha);
  static engine::Tween TweenToAlpha(engine::Drawable* graphic, float to, float duration);
  static engine::Tween TweenToAlpha(engine::Drawable* graphic, float from, float to, float duration);
  /// Lowers it by `offset` and lets it rise back.
  static engine::Tween DOLocalMoveY(engine::Object* transform, float offset, float duration);

  // --- lists
  using ItemFactory = std::function<engine::Object*(engine::ListView& listView, int index)>;
  static void InitListView(engine::ListView* listView, int count, ItemFactory onGetItemByIndex);
  static void RefreshListView(engine::ListView* listView, int count, bool resetPos);

  // --- others
  static void Gray(bool gray, engine::Image* image);
  static bool IsCoin(int itemId) { return itemId == 120600; }
  static bool IsDiamond(int itemId) { return itemId == 120601; }
  static void Quit();
};

}  // namespace Game
