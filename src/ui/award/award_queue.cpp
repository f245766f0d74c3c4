#include "ui/award/award_queue.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/graphics/canvas.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "model/player/player_model.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/ui_view.h"

namespace Game {

namespace {

/// Whether the player has gone on to another screen, such as the shop, since something opened at this height.
bool IsLeftBehind(int order) {
  const auto covers = [order](const engine::Object* object) {
    const auto* layer = object->Destroying() ? nullptr : object->Get<BaseLayer>();
    const IntentPtr intent = layer ? layer->GetIntent() : nullptr;
    return intent && intent->CheckAction(Intent::ACTION_MASK_ALL) && intent->GetOrderIndex() > order;
  };
  return std::ranges::any_of(LayerManager::GetInstance().GetRootCanvas()->Children(), covers);
}

/// One screen, from the moment it is asked for until it closes. Its scene may end meanwhile: then it comes
/// again in the lobby.
struct Entry {
  std::function<engine::Component*(Entry&, const Action& next)> open;  // none: it cannot be made
  Action next;
  int player;
  engine::Ref<engine::Component> parent;  // what it has been asked for from inside
  std::weak_ptr<Intent> layer;            // these are empty while it waits
  engine::Ref<IUIView> view;

  bool Waits() const { return layer.expired() && !view; }
  /// Open, and what the player looks at, or has before him again once a dialog has closed.
  bool IsInSight() const {
    if (view) return !IsLeftBehind(view->Get<engine::Canvas>()->sorting_order);
    const IntentPtr open = layer.lock();
    return open && LayerManager::IsOpen(open->LayerType) && !IsLeftBehind(open->GetOrderIndex());
  }
};
using EntryPtr = std::shared_ptr<Entry>;

std::vector<EntryPtr>& Entries() {
  static auto& entries = *new std::vector<EntryPtr>;
  return entries;
}

int Player() {
  return Singleton<PlayerModel>::Ref().AccountInfo.userId;
}

/// What opens now would go with the scene, or come between the player and his battle.
bool IsSceneEnding() {
  const IntentPtr top = LayerManager::GetInstance().TopScreen();
  return !LayerManager::GetInstance().GetRootCanvas() || Screens::Get().Where() == Screens::Place::Battle ||
         LayerManager::IsOpen(LayerType::UI_CommonLoadingLayer_Prefab) ||
         LayerManager::IsOpen(LayerType::UI_Common_VsLayer_Prefab) ||
         LayerManager::IsOpen(LayerType::UI_Lobby_Peak_MainLayer_Prefab) ||
         (top && (top->LayerType.SameName(LayerType::TeamLineupChooseDialog) ||
                  top->LayerType.SameName(LayerType::Ux_PVP_Match_Prefab)));
}

/// What lies below its parent waits for the parent, so it waits only for others from inside that.
bool HasToWait(const EntryPtr& entry) {
  return IsSceneEnding() || std::ranges::any_of(Entries(), [&](const EntryPtr& other) {
           return other != entry && (!entry->parent || other->parent == entry->parent) && other->IsInSight();
         });
}

void Finish(const EntryPtr& entry) {
  if (std::erase(Entries(), entry) == 0) return;
  if (entry->next) entry->next();
  AwardQueue::GoOn();
}

engine::Component* Open(const EntryPtr& entry) {
  if (HasToWait(entry)) return nullptr;
  engine::Component* screen = entry->open(*entry, [entry] { Finish(entry); });
  if (!screen) Finish(entry);
  return screen;
}

engine::Component* Add(Entry made) {
  const auto entry = std::make_shared<Entry>(std::move(made));
  Entries().push_back(entry);
  return Open(entry);
}

}  // namespace

BaseLayer* AwardQueue::Show(const LayerType& type, int actions, Bundle extras, Extra<Action> next_extra,
                            Action next, engine::Component* parent) {
  const auto open = [=, extras = std::move(extras)](Entry& entry, const Action& closed) {
    const IntentPtr intent = Intent::Make(type, actions, Bundle(extras).Put(next_extra, closed));
    entry.layer = intent;
    return LayerManager::ShowLayer(intent);
  };
  return static_cast<BaseLayer*>(Add({open, std::move(next), Player(), parent, {}, {}}));
}

IUIView* AwardQueue::ShowView(std::string_view key, Bundle extras, Extra<Action> next_extra, Action next) {
  const auto open = [extras = std::move(extras), key = std::string(key), next_extra](
                        Entry& entry, const Action& closed) -> IUIView* {
    const std::string path = AssetBundleManager::Instance().FindPath(key);
    engine::Object* made = path.empty() ? nullptr
                                        : AssetBundleManager::Instance().LoadPrefabNotPool(
                                              path, LayerManager::GetInstance().GetRootCanvas()->Parent());
    IUIView* view = made ? made->Get<IUIView>() : nullptr;
    if (view) {
      entry.view = view;
      view->OnEnter(std::make_shared<Bundle>(Bundle(extras).Put(next_extra, closed)));
    } else if (made) {
      made->Destroy();
    }
    return view;
  };
  return static_cast<IUIView*>(Add({open, std::move(next), Player(), {}, {}, {}}));
}

/// Those that still find another one wait on, in their order.
void AwardQueue::GoOn() {
  std::erase_if(Entries(), [](const EntryPtr& entry) { return entry->player != Player(); });
  for (const EntryPtr& entry : std::vector(Entries()))
    if (entry->Waits() && std::ranges::count(Entries(), entry) > 0) Open(entry);
}

}  // namespace Game
