/*
 * Reads packed data and collects an error for every picture or animation that its templates name
 * but the data lacks. The bundles are indexed first, by path and by resource key; then sources are
 * installed in the engine that answer the parser from this index. Themes are loaded before
 * templates. A template that names another comes back through the template source into the same
 * Parse, so each is parsed once, and faults are put down to the one being read at that moment.
 */
#include "app/template_check.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <memory>
#include <utility>

#include "config/cfg_mgr.h"
#include "config/settings_tables.h"
#include "engine/assets/bundle_file.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/graphics/sprite.h"
#include "engine/motion/animation.h"
#include "foundation/asset_bundle_model.h"

namespace Game {

namespace {

/// Parses templates as the game does, but only asks whether their pictures and animations exist. Faults go to
/// the log.
class TemplateCheck {
 public:
  void Run(const std::filesystem::path& data) {
    if (!Open(data / AssetBundleModel::PlatformPath))
      return engine::LogError("{}: there is no packed data here", data.string());
    // What follows a '|' is no part of the key: "a.b|c" is looked up as "a.b". Without a '|' the
    // whole name is kept.
    engine::SetSpriteSource([this](std::string_view name) {
      return Known<engine::Sprite>(name.substr(0, name.find('|')), ".png", "picture");
    });
    engine::SetAnimationSource(
        [this](std::string_view name) { return Known<engine::Animation>(name, ".anim", "animation"); });
    engine::SetTemplateSource([this](std::string_view name) {
      Asset* asset = Find(name, ".prefab");
      return asset ? Parse(*asset) : nullptr;
    });
    for (const auto& [path, asset] : assets_)
      if (path.ends_with(".theme")) engine::Template::LoadTheme(asset.text, asset.file);
    // Some were already parsed on behalf of a template before them; Parse returns at once for
    // those.
    for (auto& [path, asset] : assets_)
      if (path.ends_with(".prefab")) Parse(asset);
    // The sources hold `this`, so they must be gone before this object is.
    engine::SetSpriteSource(nullptr);
    engine::SetAnimationSource(nullptr);
    engine::SetTemplateSource(nullptr);
  }

 private:
  struct Asset {
    std::string file;  // that it was packed from
    std::string text;  // of themes and templates
    // Set when parsing begins, not when it ends; this stops templates that contain each other.
    bool is_read = false;
    engine::TemplatePtr made;  // null while it is being read
  };

  // The bundles tell which paths exist, the table of resource codes which key stands for which
  // path. Without the manifest, any one bundle or that table it gives up.
  bool Open(const std::filesystem::path& folder) {
    const auto manifest = engine::BundleFile::Open(folder / AssetBundleModel::GlobeManifestName);
    if (!manifest) return false;
    CfgMgr tables;
    for (const engine::ManifestEntry& entry : engine::ReadManifest(*manifest)) {
      const auto bundle = engine::BundleFile::Open(folder / entry.name);
      if (!bundle) return false;
      for (const std::string& path : bundle->AssetPaths()) {
        // Pictures and animations get an entry too, with empty text: that they exist is enough.
        Asset& asset = assets_[path];
        if (path.ends_with(".theme") || path.ends_with(".prefab")) asset.text = bundle->Read(path);
        if (path.ends_with("/cfg_resourcecode_json.json"))
          tables.Add(Cfg_ResourceCode_JsonReader::FileName(), bundle->Read(path));
      }
    }
    const auto codes = tables.GetFile(Cfg_ResourceCode_JsonReader::FileName());
    if (!codes) return false;
    for (const auto& [key, row] : static_cast<Cfg_ResourceCode_JsonReader&>(*codes).Rows()) {
      std::string path = row.res_path;
      // Paths in the bundles are looked up in lower case. The unsigned letter matters, as tolower
      // must not be given negative values.
      std::ranges::transform(path, path.begin(), [](unsigned char letter) { return std::tolower(letter); });
      const auto asset = assets_.find(path);
      if (asset == assets_.end()) continue;  // the beginning of several paths
      // Only the first letter is replaced, the rest keeps its case for the report:
      // "Assets/UI/A.prefab" becomes "assets/UI/A.prefab".
      asset->second.file = "a" + row.res_path.substr(1);
      // The pointer stays valid, since a map does not move its entries.
      keys_.emplace(key, &asset->second);
    }
    return true;
  }

  // A key of another kind counts as missing: an animation is not found where a picture is asked
  // for.
  Asset* Find(std::string_view key, std::string_view extension) const {
    const auto found = keys_.find(key);
    return found != keys_.end() && found->second->file.ends_with(extension) ? found->second : nullptr;
  }

  engine::TemplatePtr Parse(Asset& asset) {
    if (std::exchange(asset.is_read, true)) return asset.made;
    // If A names B, this goes from A to B and back to A, so that later faults in A are not put
    // down to B.
    const Asset* outer = std::exchange(current_, &asset);
    asset.made = engine::Template::Parse(asset.text, asset.file);
    current_ = outer;
    return asset.made;
  }

  // Answers with an empty object even after a fault, so that parsing goes on and finds the next
  // one, too.
  template <class T>
  std::shared_ptr<const T> Known(std::string_view key, std::string_view extension, std::string_view what) {
    if (!Find(key, extension)) {
      // At the first place that names it; what the theme names stands at the top.
      const std::string& text = current_->text;
      const size_t place = text.find(key);
      const auto line = 1 + std::count(text.begin(), text.begin() + (place == text.npos ? 0 : place), '\n');
      engine::LogError("{}:{}: there is no {} \"{}\"", current_->file, line, what, key);
    }
    static const auto any = std::make_shared<const T>();
    return any;
  }

  std::map<std::string, Asset> assets_;  // by path
  std::map<std::string, Asset*, std::less<>> keys_;
  const Asset* current_ = nullptr;  // the template that is being read
};

}  // namespace

// Faults are taken from the recorder while the log's own level is off. A folder that cannot be
// opened gives one line, not an empty list.
std::vector<std::string> FaultsInTemplates(const std::filesystem::path& data) {
  const engine::LogLevel level = engine::GetLogLevel();
  engine::SetLogLevel(engine::LogLevel::Off);
  const engine::LogRecorder recorder;
  TemplateCheck().Run(data);
  engine::SetLogLevel(level);
  std::vector<std::string> faults;
  for (const auto& line : recorder.Lines())
    if (line.level >= engine::LogLevel::Error) faults.push_back(line.text);
  return faults;
}

}  // namespace Game
