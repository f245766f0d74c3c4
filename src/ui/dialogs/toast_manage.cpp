/*
 * Creates toasts from their templates and hands each to the ToastPlayer of its parent object. Play
 * builds the toast, AddAndPlayToast finds or makes the player, and players_ keeps one live entry
 * per parent. A toast without a parent goes to the screen's canvas, where a new one ends the last;
 * toasts over a scene object may overlap.
 */
#include "ui/dialogs/toast_manage.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "foundation/asset_bundle_manager.h"
#include "ui/dialogs/toast_player.h"

namespace Game {

DESCRIBED(ToastManage)

namespace {

// Indexed by ToastType, so the order here must follow the enum.
constexpr const char* kToastPrefabPath[] = {"UI_Common_Toast_Tips_Prefab", "UI_Battle_Toast_TextValue_Prefab",
                                            "UI_Battle_Toast_Image_Prefab", "UI_Battle_Toast_Text_Prefab",
                                            ""};
engine::Ref<ToastManage> g_instance;

}  // namespace

ToastManage* ToastManage::Instance() {
  return g_instance.Get();
}

ToastManage& ToastManage::Create() {
  // Relies on Add running Awake, which sets g_instance before it is dereferenced below.
  if (!g_instance) engine::Object::Create("ToastManage").Add<ToastManage>();
  return *g_instance;
}

void ToastManage::Awake() {
  // A second manager removes its own object and leaves the first in charge.
  if (g_instance) {
    Object().DestroyNow();
    return;
  }
  Object().Persist();
  g_instance = this;
}

std::string ToastManage::GetTypeName(ToastType type) {
  const bool known = type >= 0 && static_cast<size_t>(type) < std::size(kToastPrefabPath);  // scripts may err
  return known ? AssetBundleManager::Instance().FindPath(kToastPrefabPath[type]) : "";
}

Toast* ToastManage::Play(ToastType type, engine::Object* parentNode) {
  AnimatorTools* anim = AnimatorTools::Create(GetTypeName(type));
  if (!anim) return nullptr;
  Toast* toast = anim->Get<Toast>();
  // Without a Toast component there is nothing to play, so the animator just made is given up
  // again.
  if (!toast) {
    anim->DestoryAnimator();
    return nullptr;
  }
  toast->ToastAnim = anim;
  toast->ParentNode = parentNode;
  Create().AddAndPlayToast(*toast);
  return toast;
}

void ToastManage::MakeUIText(const std::string& text) {
  if (text.empty()) return;
  // Game:: is needed because the enum value GameManaTips hides the class of that name in here. The
  // cast also lets a null from Play fall through.
  if (auto* tips = dynamic_cast<Game::GameManaTips*>(Play(GameManaTips))) tips->text->SetText(text);
}

void ToastManage::MakeBattleUIText(const std::string& text, engine::Object* parentNode) {
  if (text.empty()) return;
  if (auto* toast = dynamic_cast<Game::ToastText*>(Play(ToastText, parentNode))) toast->text->SetText(text);
}

void ToastManage::AddAndPlayToast(Toast& toast) {
  // Remembered now, because the next line fills in ParentNode and the difference is lost.
  const bool on_screen = !toast.ParentNode;
  if (on_screen) toast.ParentNode = engine::World::Get().Find(CANVAS_PARENT_DEFAULT);
  engine::Object* parent = toast.ParentNode.Get();
  // Must come before the search: if the default canvas is not found, parent is null and would
  // match an entry whose parent is gone.
  std::erase_if(players_, [](const Entry& entry) { return !entry.parent || !entry.player; });
  auto entry =
      std::find_if(players_.begin(), players_.end(), [&](const Entry& one) { return one.parent == parent; });
  if (parent && entry == players_.end()) {
    if (ToastPlayer* made =
            ToastPlayer::Create(on_screen ? ToastPlayer::LastPlayEnd : ToastPlayer::MinPlayTick)) {
      made->SetParent(*parent, on_screen ? Top : World);
      // A new player starts idle, which Play reads from the flag before it enables it.
      made->SetEnabled(false);
      players_.push_back({parent, made});
      entry = std::prev(players_.end());
    }
  }
  if (entry == players_.end())
    toast.ToastAnim->DestoryAnimator();  // nowhere to show it
  else
    entry->player->Play(toast);
}

// ---------------------------------------------------------------- kinds

void ToastImage::Init(const std::string& path) {
  if (!image) {
    engine::LogWarning("ToastImage's image component is null!");
    return;
  }
  image->sprite = engine::FindSprite(path);
  image->SetNativeSize();
}

void ToastState::Init(const std::string& spritePath, const std::string& name, const std::string& desc) {
  icon->sprite = engine::FindSprite(spritePath);
  icon->SetNativeSize();
  nameText->SetText(name);
  descText->SetText(desc);
}

void ToastState::Update() {
  // Copied on every update, so an animation needs to change the icon's colour alone.
  nameText->color = descText->color = icon->color;
}

}  // namespace Game
