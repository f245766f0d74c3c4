/*
 * Finds, loads and releases bundles for the whole game, and pools the instances made from their
 * templates. A name is lowered, led to a bundle by the model's maps or by its own path, and the
 * bundle is opened, stored in its info and asked for the asset. The manifest has to be read first,
 * because it enters those infos. The routines take the same steps with frames between them, so
 * they look again at what others may have changed meanwhile. Instances come from the pool of their
 * path or are made anew, and both ways end in HandOut. One manager serves everybody through
 * g_bundle_manager.
 */
#include "foundation/asset_bundle_manager.h"

#include <algorithm>
#include <charconv>
#include <ranges>

#include "engine/assets/bundle_file.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/sprite.h"
#include "engine/motion/animation.h"
#include "engine/services/web_request.h"
#include "engine/sound/sound.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/constant.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "foundation/tables.h"

namespace Game {

/// Which parts of a pooled instance were shown when it was made. Whoever uses it may hide and show what he
/// likes: the next one finds it as if it was new.
class PartsAsMade : public engine::Component {
 public:
  // To be called once for an instance: the list is only added to, so a second call would enter
  // every part twice.
  void Remember() { Add(Object()); }
  void Restore() {
    for (const Part& part : std::views::reverse(parts_)) {  // itself last: it wakes to parts as they were
      // Whoever used the instance may have destroyed this part.
      if (!part.object) continue;
      if (part.object->ActiveSelf() != part.shown) part.object->SetActive(part.shown);
      if (auto* group = part.object->Get<engine::CanvasGroup>()) group->alpha = part.alpha;
    }
  }

 private:
  struct Part {
    engine::Ref<engine::Object> object;
    bool shown;
    float alpha;  // of its group
  };

  void Add(engine::Object& object) {
    const auto* group = object.Get<engine::CanvasGroup>();
    // A part without a group is entered with 1, which is also what Restore gives to a group that
    // was added to it later.
    parts_.push_back({object, object.ActiveSelf(), group ? group->alpha : 1});
    for (engine::Object* child : object.Children()) Add(*child);
  }

  std::vector<Part> parts_;

  DESCRIBE(PartsAsMade, engine::Component)
};

DESCRIBED(AssetBundleManager)
DESCRIBED(PartsAsMade)

namespace {

using LoadType = AssetBundleModel::LoadType;

// Set by Awake and emptied by OnDestroy of the same manager. The static methods and the engine's
// sources test it before use.
engine::Ref<AssetBundleManager> g_bundle_manager;

AssetBundleModel& Model() {
  return Singleton<AssetBundleModel>::Ref();
}

std::string Lower(std::string_view text) {
  std::string lower(text);
  std::transform(lower.begin(), lower.end(), lower.begin(), [](char letter) {
    // Only the 26 plain letters change ('A' is 65, 'a' is 97), whatever the locale, so the bytes
    // of names in other scripts stay whole.
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter;
  });
  return lower;
}

std::string BundleOfFile(const std::string& path) {
  // "ui/bag.prefab" becomes "ui/bag" with the suffix of bundles.
  return path.substr(0, path.rfind('.')) + std::string(AssetBundleModel::AssetBundleSuffix);
}

/// The bundle that holds an asset nobody has met yet: shared assets of heroes have one for each folder.
std::string DeriveBundle(const std::string& path) {
  static const std::string shared = Lower(Constant::CommonHeroABNameFlag);
  if (path.find(shared) == path.npos) return BundleOfFile(path);
  // The file name goes as a whole, so two files of one such folder lead to the same bundle. Load
  // falls back to BundleOfFile when this one cannot be opened.
  return path.substr(0, path.rfind('/')) + std::string(AssetBundleModel::AssetBundleSuffix);
}

bool DropDownload(std::string_view abName) {
  // True only if there is a hook and it has dropped something; callers take that as the sign that
  // a second attempt is worthwhile.
  return AssetBundle::DropDownload && AssetBundle::DropDownload(abName);
}

std::shared_ptr<AssetBundle> OpenBundle(const std::string& abName) {
  if (abName.find("..") != abName.npos) return nullptr;  // tables and scripts name assets: none lies outside
  // The path is asked for again at each attempt, since it may be another one once the download is
  // gone.
  const auto open = [&] { return AssetBundle::Open(AssetBundleModel::GetResBasePath(abName)); };
  auto bundle = open();
  return bundle || !DropDownload(abName) ? bundle : open();
}

bool IsKept(std::string_view abName) {
  // Lowered once, at the first call. The name itself is compared as it comes, so the prefixes
  // match names in small letters.
  static const std::string kept[] = {
      Lower(AssetBundleModel::AssetBundleDirCfg),      Lower(AssetBundleModel::AssetBundleDirShaders),
      Lower(AssetBundleModel::AssetBundleDirUICommon), Lower(AssetBundleModel::AssetBundleDirUIMainCommon),
      Lower(AssetBundleModel::AssetBundleDirAudio),    Lower(AssetBundleModel::AssetBundleDirMaterials),
      Lower(AssetBundleModel::AssetBundleDirLua)};
  return std::any_of(std::begin(kept), std::end(kept),
                     [&](const std::string& prefix) { return abName.starts_with(prefix); });
}

/// False when one of its themes cannot be read.
bool LoadThemes(AssetBundle& bundle) {
  bool reads = true;
  for (const std::string& path : bundle.AssetPaths())
    if (path.ends_with(".theme"))
      if (const auto theme = bundle.Load(path, AssetKind::Text))
        reads &= engine::Template::LoadTheme(std::static_pointer_cast<const TextAsset>(theme)->text, path);
  return reads;
}

void AddByName(engine::Object& object, std::string_view component) {
  const engine::ClassInfo* type = engine::FindClass(component);
  if (!type) return;
  for (const engine::Component* present : object.Components())
    if (present->GetClass().IsA(*type)) return;
  object.Add(*type);
}

// type_identity_t leaves it to the callback alone to settle A; otherwise a plain nullptr would be
// deduced as a type of its own and clash with AssetPtr. An owner that died during the load is not
// answered.
template <class... A>
void Answer(const engine::Owner& owner, const std::function<void(A...)>& callback,
            std::type_identity_t<A>... values) {
  if (callback && !owner.Died()) callback(values...);
}

}  // namespace

// --- life

AssetBundleManager& AssetBundleManager::Create() {
  if (!g_bundle_manager) {
    engine::Object& object = engine::Object::Create("AssetBundleManager");
    object.Persist();
    // Awake sets g_bundle_manager, not this method: the last line counts on that having happened.
    object.Add<AssetBundleManager>();
    engine::LogInfo("AssetBundleManager Created!");
  }
  return *g_bundle_manager;
}

bool AssetBundleManager::Exists() {
  return static_cast<bool>(g_bundle_manager);
}

engine::Object* AssetBundleManager::RecycleRootTranform() {
  if (!g_bundle_manager) return nullptr;
  // Made when first asked for, as a child of the manager's object.
  if (!g_bundle_manager->RecycleObjRoot)
    g_bundle_manager->RecycleObjRoot = engine::Object::Create("RecycleObjRoot", &g_bundle_manager->Object());
  return g_bundle_manager->RecycleObjRoot.Get();
}

void AssetBundleManager::Awake() {
  // A second manager removes its own object and leaves the first one, and the sources it has set,
  // in charge.
  if (g_bundle_manager) {
    Object().Destroy();
    return;
  }
  g_bundle_manager = this;
  Model();
  // The engine asks for pictures, templates and sounds by key or path; whatever it asks for is here.
  const auto find = []<class T>(std::type_identity<T>) {
    return [](std::string_view name) -> std::shared_ptr<const T> {
      if (!g_bundle_manager) return nullptr;
      const std::string path = g_bundle_manager->FindPath(name);
      return path.empty() ? nullptr : g_bundle_manager->LoadAsset<T>(path);
    };
  };
  engine::SetSpriteSource(find(std::type_identity<engine::Sprite>()));
  engine::SetTemplateSource(find(std::type_identity<engine::Template>()));
  engine::SetAnimationSource(find(std::type_identity<engine::Animation>()));
  engine::Sound::SetClipSource(find(std::type_identity<engine::SoundClip>()));
}

void AssetBundleManager::OnDestroy() {
  // A surplus manager that Awake has sent away ends here, too, and must not clear the model of the
  // one in charge.
  if (!(g_bundle_manager == this)) return;
  Model().Clear();
  g_bundle_manager = nullptr;
}

// --- bundles

void AssetBundleManager::Store(const AssetBundleModel::InfoPtr& info, std::shared_ptr<AssetBundle> bundle,
                               const std::string& abName) {
  // The second opening comes only after a successful drop. If it fails, the bundle with the
  // unreadable theme is stored all the same, for its other assets.
  if (!LoadThemes(*bundle) && DropDownload(abName))  // or all screens would be without style
    if (auto built_in = OpenBundle(abName)) {
      bundle = std::move(built_in);
      LoadThemes(*bundle);
    }
  info->AB = std::move(bundle);
  Model().AddReleaseAb(info);
  Model().MapAssets(*info->AB, abName);
  // Texts know a font by name and do not ask for its file, so fonts have to be loaded as soon as
  // their bundle is there. Load turns other files away by their extension before reading anything.
  for (const std::string& path : info->AB->AssetPaths())
    info->AB->Load(path, AssetKind::Font);  // only what is one
}

void AssetBundleManager::LoadAssetBundle(std::string_view abName) {
  const std::string name = Lower(abName);
  const AssetBundleModel::InfoPtr info = Model().GetAssetBundleInfo(name);
  if (!info) {
    engine::LogUsual("{} assetbundle not found", name);
    return;
  }
  const auto load = [&](const std::string& each) {
    const AssetBundleModel::InfoPtr entry = Model().GetAssetBundleInfo(each);
    // A bundle that is already loaded is left alone, so asking twice costs little. One that cannot
    // be opened is passed over, and the rest still load.
    if (!entry || entry->AB) return;
    if (auto bundle = OpenBundle(each)) Store(entry, std::move(bundle), each);
  };
  // Dependencies come before the bundle that needs them. Only the bundle's own list is followed,
  // not the lists of its dependencies. The loop walks a copy, so the info may change while bundles
  // are stored.
  for (const std::string& dependency : std::vector<std::string>(info->DependenceAB)) load(dependency);
  load(name);
}

void AssetBundleManager::LoadAssetBundle(std::span<const std::string> abNames) {
  for (const std::string& name : abNames) LoadAssetBundle(name);
}

void AssetBundleManager::UnloadAssetbundle(std::string_view abName) {
  Model().ReleaseAssetBundleInfo(Model().GetAssetBundleInfo(Lower(abName)));
}

void AssetBundleManager::Release() {
  Model().ClearAssetRecyclePools(false);
  // Load takes bundles asked for with ManualRelease off this list, so they outlast this call and
  // go with ReleaseManualReleaseAb.
  for (const AssetBundleModel::InfoPtr& info : Model().ReleaseAbList) Model().ReleaseAssetBundleInfo(info);
  Model().ReleaseAbList.clear();
}

void AssetBundleManager::ReleaseManualReleaseAb() {
  Model().ReleaseManualReleaseAb();
}

void AssetBundleManager::ReleaseForRestartGame() {
  // Goes further than Release: the kept bundles and those for manual release go, too, and the
  // model is cleared at the end.
  for (const auto* list : {&Model().KeepAbList, &Model().ReleaseAbList})
    for (const AssetBundleModel::InfoPtr& info : *list) Model().ReleaseAssetBundleInfo(info);
  Model().ReleaseManualReleaseAb();
  Model().Clear();
}

void AssetBundleManager::RequestAtlas(std::string_view tag) {
  engine::LogInfo("LoadAtlasCo:{}", tag);
  LoadAssetBundleAsync(tag, {});
}

// The path comes by value, because the routine may go on after its caller has returned.
engine::Routine AssetBundleManager::LoadManifestEnumerator(std::string mainPath, Action callback) {
  co_await engine::NextFrame();
  std::unique_ptr<engine::BundleFile> manifest = engine::BundleFile::Open(mainPath);
  if (!manifest) {
    co_await engine::NextFrame();
    // Whether anything was dropped does not matter here: the next attempt goes to
    // GlobeManifestPath in either case.
    DropDownload(AssetBundleModel::GlobeManifestName);
    manifest = engine::BundleFile::Open(AssetBundleModel::GlobeManifestPath);
  }
  if (!manifest) {
    engine::LogWarning("Fail load Mainmanifest's  all assets at {}", mainPath);
    // The callback comes after a failure as well, so whoever waits goes on. No infos were entered
    // then, and it is not told.
    if (callback) callback();
    co_return;
  }
  for (engine::ManifestEntry& entry : engine::ReadManifest(*manifest)) {
    auto info = std::make_shared<AssetBundleModel::AssetBundleInfo>();
    info->ABName = entry.name;
    info->DependenceAB = std::move(entry.dependencies);
    // The mark is set before the info is entered, thus before any load can meet it. The info has
    // no bundle until Store puts one in.
    if (IsKept(entry.name)) info->Lty = LoadType::Keep;
    Model().AddAssetBundleInfo(entry.name, std::move(info));
  }
  // Closes the manifest before the callback runs, which may start loads or change files.
  manifest = nullptr;
  if (callback) callback();
  co_await engine::NextFrame();
}

void AssetBundleManager::LoadMainManifestAsync(Action callback) {
  Run(LoadManifestEnumerator(AssetBundleModel::GetGlobeManifestPath(), std::move(callback)));
}

// The callback only says that the attempt is over: it also comes when the bundle is unknown or
// could not be opened. Whoever needs the bundle looks at the AB of its info, as LoadCo does.
engine::Routine AssetBundleManager::LoadAssetBundleCo(std::string abName, engine::Owner owner,
                                                      Action callback) {
  const std::string name = Lower(abName);
  const AssetBundleModel::InfoPtr info = Model().GetAssetBundleInfo(name);
  if (!info) {
    engine::LogUsual("{} assetbundle not found", name);
    Answer(owner, callback);
    co_return;
  }
  for (const std::string& dependency : std::vector<std::string>(info->DependenceAB)) {
    // The pointer is held across the wait, so the info lives on even if the model lets go of it
    // meanwhile.
    const AssetBundleModel::InfoPtr entry = Model().GetAssetBundleInfo(dependency);
    if (!entry || entry->AB) continue;
    co_await engine::NextFrame();
    if (entry->AB) continue;  // somebody else has loaded it meanwhile
    if (auto bundle = OpenBundle(dependency)) Store(entry, std::move(bundle), dependency);
  }
  if (info->AB) {
    engine::LogUsual("{} assetbundle have loaded", name);
    Answer(owner, callback);
    co_return;
  }
  co_await engine::NextFrame();
  // The frame before this gave others the chance to load the same bundle; opening it again would
  // replace theirs.
  if (!info->AB)
    if (auto bundle = OpenBundle(name)) Store(info, std::move(bundle), name);
  Answer(owner, callback);
  co_await engine::NextFrame();
}

engine::Routine AssetBundleManager::LoadAssetBundlesCo(std::vector<std::string> abNames, engine::Owner owner,
                                                       Action callback) {
  // One after the other, without owner or callback of their own: the answer comes once, after the
  // last, and only then is the owner looked at.
  for (const std::string& name : abNames) co_await LoadAssetBundleCo(name);
  Answer(owner, callback);
  co_await engine::NextFrame();
}

void AssetBundleManager::LoadAssetBundleAsync(std::string_view abName, engine::Owner owner, Action callback) {
  // The routine gets its own string, since the text behind a string_view may be gone before it
  // ends.
  Run(LoadAssetBundleCo(std::string(abName), std::move(owner), std::move(callback)));
}

void AssetBundleManager::LoadAssetBundleAsync(std::vector<std::string> abNames, engine::Owner owner,
                                              Action callback) {
  if (abNames.empty())
    Answer(owner, callback);
  else
    Run(LoadAssetBundlesCo(std::move(abNames), std::move(owner), std::move(callback)));
}

// --- assets

void AssetBundleManager::ParseAssetFileName(const std::string& name, std::string& newName, int& index) {
  newName = name;
  index = -1;
  const size_t bar = name.find('|');
  // No bar, or more than one, leaves the name whole and the index at -1, which stands for "no
  // index".
  if (bar == name.npos || name.find('|', bar + 1) != name.npos) return;
  newName = name.substr(0, bar);
  const char* end = name.data() + name.size();
  // "ui/a.png|2" gives "ui/a.png" and 2. What is no whole number gives 0, as in "a|x" or "a|2x".
  // For "a|" from_chars reads nothing and stops at the end, so without the second test the index
  // would stay -1.
  if (std::from_chars(name.data() + bar + 1, end, index).ptr != end || bar + 1 == name.size()) index = 0;
}

std::string AssetBundleManager::FindPath(std::string_view nameOrKey) {
  std::string name = Lower(nameOrKey);
  // With a slash it is a path already, and an index behind it stays on.
  if (name.empty() || name.find('/') != name.npos) return name;
  std::string key, found;
  int index = -1;
  ParseAssetFileName(name, key, index);
  found = Model().FindKey(key);
  // The key led to a bundle and not yet to an asset. Loading that bundle can put the path in its
  // place; if the key still leads to a bundle, the search ends with nothing.
  if (found.ends_with(AssetBundleModel::AssetBundleSuffix)) {
    LoadAssetBundle(found);
    found = Model().FindKey(key);
    if (found.ends_with(AssetBundleModel::AssetBundleSuffix)) return "";
  }
  if (found.empty()) {  // its bundle has yet to be loaded; the table's keys keep their case
    ParseAssetFileName(std::string(nameOrKey), key, index);
    found = Lower(Tables::ResourcePath(key));
  }
  // The index goes back onto the path for Load to split off again: if "icon|3" leads to
  // "ui/icons.png", the result is "ui/icons.png|3".
  return found.empty() || index == -1 ? found : found + "|" + std::to_string(index);
}

AssetPtr AssetBundleManager::Load(std::string_view assetName, AssetKind kind, LoadType loadType) {
  if (assetName.empty()) return nullptr;
  std::string path;
  int index = -1;
  // Bundles, maps and pools are keyed in small letters, so the name is lowered before anything is
  // looked up.
  ParseAssetFileName(Lower(assetName), path, index);

  std::string name;
  std::shared_ptr<AssetBundle> opened;
  if (const auto known = Model().AssetPathMap.find(path); known != Model().AssetPathMap.end()) {
    name = known->second;
  } else {
    name = DeriveBundle(path);
    const AssetBundleModel::InfoPtr known_bundle = Model().GetAssetBundleInfo(name);
    const bool loaded = known_bundle && known_bundle->AB;  // and has no such asset
    if (!loaded) opened = OpenBundle(name);
    if (!opened) {
      engine::LogError("LoadABFromFile {} fail", name);
      // The fetch serves later requests; this one still gets nothing. A bundle that is loaded but
      // lacks the asset is not fetched again.
      if (!loaded && AssetBundle::Fetch) AssetBundle::Fetch(name);
      return nullptr;
    }
  }
  const AssetBundleModel::InfoPtr info = Model().GetAssetBundleInfo(name);
  // A bundle the manifest does not list has no info to be stored in, so one that was just opened
  // is let go here.
  if (!info) {
    engine::LogWarning("GetAssetBundleInfo() abName:{} is not Exist!", name);
    return nullptr;
  }
  // Up to three names are tried: the derived one above, the info's own, and the one made from the
  // file alone. `name` follows each attempt, because Store has to learn under which one the bundle
  // was opened.
  if (!info->AB) {
    if (!opened && !info->ABName.empty()) {
      engine::LogUsual("load ab immediately :{}", info->ABName);
      name = info->ABName;
      opened = OpenBundle(name);
    }
    if (!opened) {
      name = BundleOfFile(path);
      opened = OpenBundle(name);
    }
    if (opened) Store(info, std::move(opened), name);
  }
  // This has to come after Store, which enters the bundle for the normal release; before it, the
  // erase would find nothing and Release would take the bundle away.
  if (loadType == LoadType::ManualRelease) {
    info->Lty = LoadType::ManualRelease;
    std::erase(Model().ReleaseAbList, info);
    Model().AddManualReleaseAb(info);
  }
  if (!info->AB) return nullptr;
  // With an index the path has only served to find the bundle; what counts then is the place among
  // the assets of this kind.
  return index == -1 ? info->AB->Load(path, kind) : info->AB->LoadAt(index, kind);
}

// Takes the steps of Load with frames between them. LoadAssetBundleCo returns nothing, so each
// attempt is judged by the AB of the info. Unlike Load, it asks for no fetch when the bundle is
// missing.
engine::Routine AssetBundleManager::LoadCo(std::string assetName, AssetKind kind, engine::Owner owner,
                                           AnyLoaded callback) {
  std::string path;
  int index = -1;
  ParseAssetFileName(Lower(assetName), path, index);
  std::string name;
  if (const auto known = Model().AssetPathMap.find(path); known != Model().AssetPathMap.end()) {
    name = known->second;
  } else {
    name = DeriveBundle(path);
    co_await LoadAssetBundleCo(name);
  }
  const AssetBundleModel::InfoPtr info = Model().GetAssetBundleInfo(name);
  if (info && !info->AB) {
    name = info->ABName;
    co_await LoadAssetBundleCo(name);
  }
  if (info && !info->AB) {
    name = BundleOfFile(path);
    co_await LoadAssetBundleCo(name);
  }
  // Without a bundle the callback does not come at all. PreLoadCo notices this by a flag of its
  // own.
  if (!info || !info->AB) {
    engine::LogWarning(" LoadAssetBundle {} faid ", name);
    co_return;
  }
  co_await engine::NextFrame();
  // A scene change may have released the bundle during the wait.
  if (!info->AB) co_await LoadAssetBundleCo(info->ABName);
  if (!info->AB) co_return;
  const AssetPtr asset = index == -1 ? info->AB->Load(path, kind) : info->AB->LoadAt(index, kind);
  // An index that hits nothing ends without an answer, too, while a plain path that gives nothing
  // is answered with null.
  if (index != -1 && !asset) co_return;
  Answer(owner, callback, asset);
  co_await engine::NextFrame();
}

engine::Routine AssetBundleManager::LoadsCo(std::vector<std::string> assetNames, AssetKind kind,
                                            engine::Owner owner, Action callback) {
  // The assets are handed to nobody, so they stay in memory only as far as their bundle keeps
  // them: a long text or sound is made and let go again.
  for (const std::string& name : assetNames) co_await LoadCo(name, kind, {}, {});
  Answer(owner, callback);
  co_await engine::NextFrame();
}

void AssetBundleManager::StartLoad(std::string_view assetName, AssetKind kind, engine::Owner owner,
                                   AnyLoaded callback) {
  // An empty name is answered within this call, with null.
  if (assetName.empty())
    Answer(owner, callback, nullptr);
  else
    Run(LoadCo(std::string(assetName), kind, std::move(owner), std::move(callback)));
}

void AssetBundleManager::StartLoads(std::vector<std::string> assetNames, AssetKind kind, engine::Owner owner,
                                    Action callback) {
  if (assetNames.empty())
    Answer(owner, callback);
  else
    Run(LoadsCo(std::move(assetNames), kind, std::move(owner), std::move(callback)));
}

// --- instances

void AssetBundleManager::AddSpecialComponent(engine::Object& obj) {
  AddAutoScaleTextComponent(obj);
}

void AssetBundleManager::AddAutoScaleTextComponent(engine::Object& obj) {
  if (Constant::AutoScaleTextComponent) AddByName(obj, "AutoScaleText");
}

void AssetBundleManager::AddAutoChangeTextFontByLangComponent(engine::Object& obj) {
  AddByName(obj, "AutoChangeTextFontByLang");
}

RecycleAsset* AssetBundleManager::MakeInstance(const engine::Template& from, const std::string& path,
                                               ViewKind kind) {
  engine::Object* object = from.Make();
  if (!object) return nullptr;
  // Added before Remember, so that they belong to the state an instance goes back to.
  AddSpecialComponent(*object);
  // A template may bring its view along; one is added only where none is found.
  RecycleAsset* instance = kind.find(*object);
  if (!instance) instance = kind.add(*object);
  instance->SetAssetKey(path);
  // Taken before anybody can use the instance. Later the parts would already be as the first user
  // left them.
  object->Add<PartsAsMade>().Remember();
  // Entered as in use even when it is only preloaded: HandOut then gives it back through DoRecycle
  // like any other.
  Model().GetAssetRecyclePool(path).AddInUse(*instance);
  return instance;
}

/// None, with the instance back in its pool, when it is no view of this class: somebody else uses the
/// template for another one.
RecycleAsset* AssetBundleManager::Fitting(RecycleAsset* free, ViewKind kind) {
  // No instance passes through as none, so callers can hand over what the pool gave without a
  // test.
  if (!free || kind.find(free->Object()) == free) return free;
  engine::LogError("{} holds views of the class {}, not of the one asked for", free->GetAssetKey(),
                   free->GetClass().name);
  // The pool had given it out already. After this the callers make a new instance of the class
  // they need.
  free->DoRecycle();
  return nullptr;
}

RecycleAsset* AssetBundleManager::HandOut(RecycleAsset* instance, bool isPreLoad) {
  if (isPreLoad) {
    instance->DoRecycle();
  } else {
    if (auto* parts = instance->Get<PartsAsMade>()) parts->Restore();
    instance->OnReset();
    // Restore may leave the object hidden, if it was so when made; this shows it in any case, and
    // only after OnReset has run.
    instance->Object().SetActive(true);
  }
  return instance;
}

RecycleAsset* AssetBundleManager::TakeInstance(std::string_view assetName, bool isPreLoad, ViewKind kind) {
  if (assetName.empty()) return nullptr;
  const std::string path = Lower(assetName);
  // The lowered path is the pool's key, so "UI/Bag.prefab" and "ui/bag.prefab" share their
  // instances.
  RecycleAsset* instance = Fitting(Model().GetAssetRecyclePool(path).GetRecycleAsset(), kind);
  if (!instance) {
    const auto from = LoadAsset<engine::Template>(path);
    if (from) instance = MakeInstance(*from, path, kind);
    if (!instance) {
      engine::LogWarning("LoadPrefab Error: {} LoadAsset Failed!", path);
      return nullptr;
    }
  }
  return HandOut(instance, isPreLoad);
}

engine::Object* AssetBundleManager::LoadPrefabNotPool(std::string_view assetName, engine::Object* parent) {
  if (assetName.empty()) return nullptr;
  const std::string path = Lower(assetName);
  const auto from = LoadAsset<engine::Template>(path);
  // No view, no remembered parts and no pool: what is made here is not handed out a second time.
  engine::Object* object = from ? from->Make(parent) : nullptr;
  if (object)
    AddSpecialComponent(*object);
  else
    engine::LogWarning("LoadPrefab Error: {} LoadAsset Failed!", path);
  return object;
}

void AssetBundleManager::StartInstance(std::string_view assetName, bool isPreLoad, ViewKind kind,
                                       engine::Owner owner, AnyMade callback) {
  if (assetName.empty()) {
    Answer(owner, callback, nullptr);
    return;
  }
  const std::string path = Lower(assetName);
  if (RecycleAsset* instance = Fitting(Model().GetAssetRecyclePool(path).GetRecycleAsset(), kind)) {
    // A free instance is answered before this method returns, so callers must not count on the
    // callback coming later.
    Answer(owner, callback, HandOut(instance, isPreLoad));
    return;
  }
  // Runs after this method has returned, hence the copies of path, kind, owner and callback.
  const auto made = [=, this](AssetPtr asset) {
    RecycleAsset* instance =
        asset ? MakeInstance(*static_cast<const engine::Template*>(asset.get()), path, kind) : nullptr;
    if (!instance) engine::LogWarning("LoadRecycleObject Error: {} LoadAsset Failed!", path);
    Answer(owner, callback, instance ? HandOut(instance, isPreLoad) : nullptr);
  };
  // The owner goes along as well: if it dies during the load, LoadCo does not call `made`, and no
  // instance is made for nobody.
  Run(LoadCo(path, AssetKind::Template, owner, made));
}

engine::Routine AssetBundleManager::PreLoadCo(std::string assetName, ViewKind kind, engine::Owner owner,
                                              AnyMade callback) {
  const std::string path = Lower(assetName);
  if (path.empty()) {
    Answer(owner, callback, nullptr);
    co_return;
  }
  if (RecycleAsset* instance = Fitting(Model().GetAssetRecyclePool(path).GetRecycleAsset(), kind)) {
    Answer(owner, callback, HandOut(instance, true));
    co_await engine::NextFrame();
    co_return;
  }
  // LoadCo hands its asset only to a callback, so that one writes into these two, which it shares
  // with this routine.
  auto asset = std::make_shared<AssetPtr>();
  auto called = std::make_shared<bool>(false);
  AnyLoaded take = [asset, called](AssetPtr loaded) {
    *asset = std::move(loaded);
    *called = true;
  };
  co_await LoadCo(path, AssetKind::Template, {}, std::move(take));
  // Tells "answered with null" from "not answered". In the second case the bundle was missing,
  // LoadCo has logged it, and this callback is not called either.
  if (*called) {
    RecycleAsset* instance =
        *asset ? MakeInstance(*static_cast<const engine::Template*>(asset->get()), path, kind) : nullptr;
    if (!instance) engine::LogWarning("LoadRecycleObject Error: {} LoadAsset Failed!", path);
    Answer(owner, callback, instance ? HandOut(instance, true) : nullptr);
  }
  co_await engine::NextFrame();
}

engine::Routine AssetBundleManager::PreLoadsCo(std::vector<std::string> assetNames, ViewKind kind,
                                               engine::Owner owner, Action callback) {
  // Each is finished before the next begins. A name that comes twice finds the first instance free
  // in its pool and makes no second one.
  for (const std::string& name : assetNames) co_await PreLoadCo(name, kind, {}, {});
  Answer(owner, callback);
  co_await engine::NextFrame();
}

// --- for the scripts

engine::Object* AssetBundleManager::LoadWindow(std::string_view assetName) {
  // Screens opens windows; the pools here have no part in it.
  engine::Object* window = Screens::Get().Open(assetName);
  if (!window) engine::LogError("打开lua界面:{}失败！", assetName);
  return window;
}

engine::Object* AssetBundleManager::LuaLoadPrefabNotPool(std::string_view assetName) {
  engine::Object* made = LoadPrefabNotPool(assetName);
  if (!made) engine::LogInfo("LuaLoadPrefabNotPool {} failed !", assetName);
  return made;
}
std::shared_ptr<const engine::SoundClip> AssetBundleManager::LuaLoadAudio(std::string_view assetName) {
  return LoadAsset<engine::SoundClip>(assetName);
}
std::shared_ptr<const engine::Texture> AssetBundleManager::LuaLoadTexture(std::string_view assetName) {
  return LoadAsset<engine::Texture>(assetName);
}
std::shared_ptr<const engine::Sprite> AssetBundleManager::LuaLoadSprite(std::string_view assetName) {
  return LoadAsset<engine::Sprite>(assetName);
}
std::shared_ptr<const engine::Sprite> AssetBundleManager::LuaLoadSpriteFormResources(
    std::string_view assetName) {
  // Asks the engine and not LoadAsset. Its sprite source, set in Awake, goes through FindPath, so
  // a bare key will do here.
  return engine::FindSprite(assetName);
}
std::shared_ptr<const Font> AssetBundleManager::LuaLoadFont(std::string_view assetName) {
  return LoadAsset<Font>(assetName);
}
std::shared_ptr<const TextAsset> AssetBundleManager::LuaLoadTextAsset(std::string_view assetName) {
  return LoadAsset<TextAsset>(assetName);
}
void AssetBundleManager::DownFromURLSprite(std::string_view url, engine::Image* img) {
  constexpr float kFrame = 36, kGap = 10;  // what the frame and the item add
  if (url.empty() || !img) return;
  // The picture arrives later, when the image may be gone; the callback tests this reference and
  // not the bare pointer.
  const engine::Ref<engine::Image> image = img;
  engine::FetchSprite(std::string(url), 0, image, [image](const engine::SpritePtr& sprite) {
    // The width is divided by below, so a picture without one is turned away here.
    if (!sprite || !image || sprite->size.x <= 0) return;
    const float width = image->Object().Size().x;
    // The width stays and the height follows the picture's shape: 300 wide with a picture of 600
    // by 400 gives 300 * 400 / 600 = 200.
    const float height = width * sprite->size.y / sprite->size.x;
    image->sprite = sprite;
    image->Object().SetSize({width, height});
    engine::Object* frame = image->Object().Parent();
    // Expects the image in a frame and the frame in an item. Where a level is missing, the work
    // ends there and what was sized so far stays.
    if (!frame) return;
    frame->SetHeight(height + kFrame);
    engine::Object* item = frame->Parent();
    auto* text = item ? item->GetBelow<engine::Text>(true) : nullptr;
    if (!text) return;
    const float lines = text->PreferredHeight();
    text->Object().SetHeight(lines);
    // A picture 200 high makes a frame of 236; with 50 of text the item becomes 200 + 50 + 36 + 10
    // = 296.
    item->SetHeight(height + lines + kFrame + kGap);
  });
}

engine::Value AssetBundleManager::LoadCode(std::string_view assetName) {
  const auto asset = LoadAsset<TextAsset>(assetName);
  // An empty Value means that there is no such script. An empty file ends the same way, since
  // AssetBundle makes no asset of it.
  return asset ? engine::Value(asset->text) : engine::Value();
}

}  // namespace Game
