/*
 * Makes typed assets from the entries of bundle files and shares them while somebody holds them.
 * Load looks first among the assets this bundle keeps, then in the table of living ones that
 * bundles share, and only then reads the file. Pictures and most sounds are described from a few
 * bytes at once, and their full data follows through a job for another thread. Under a downloaded
 * bundle lies the built-in one, which steps in for damaged or missing entries while the download
 * is handed over for dropping. The tables of open files and living assets have no lock: only
 * ReadEntry and ReadSound belong on other threads.
 */
#include "foundation/asset_bundle.h"

#include <algorithm>

#include "engine/assets/bundle_file.h"
#include "engine/assets/late_reader.h"
#include "engine/assets/picture_data.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/graphics/sprite.h"
#include "engine/motion/animation.h"
#include "engine/sound/sound.h"
#include "engine/text/text_layout.h"
#include "engine/ui/video_player.h"
#include "foundation/asset_bundle_model.h"
#include "foundation/do_on_main_thread.h"

namespace Game {

namespace {

constexpr size_t kMostOpenFiles = 128;
constexpr float kLongSound = 10;        // seconds: longer ones are kept only while they are used
constexpr size_t kLongText = 64 << 10;  // and so are longer texts

/// All assets that live, so that one taken from a bundle that is gone is found again.
std::unordered_map<std::string, std::weak_ptr<const void>>& Living() {
  // Made with new and not freed, so that a bundle destroyed as late as the program's exit can
  // still sweep it.
  static auto& living = *new std::unordered_map<std::string, std::weak_ptr<const void>>;
  return living;
}

/// The files opened last, the longest unasked first: whoever comes back to a scene loads the same bundles
/// again.
struct OpenFile {
  std::string path;
  std::filesystem::file_time_type written;
  std::shared_ptr<const engine::BundleFile> file;
};

std::shared_ptr<const engine::BundleFile> OpenFileOf(const std::filesystem::path& path) {
  static auto& open = *new std::vector<OpenFile>;
  std::error_code gone;
  const auto written = std::filesystem::last_write_time(path, gone);
  const auto known = std::ranges::find(open, path.native(), &OpenFile::path);
  if (known != open.end()) {
    // The hit moves to the end, as the one asked for last: asking for A turns [A, B, C] into [B,
    // C, A]. Both the check and the removal below count on it being at the back.
    std::rotate(known, known + 1, open.end());
    if (!gone && open.back().written == written) return open.back().file;
    open.pop_back();  // another one lies there now, or none
  }
  std::shared_ptr<const engine::BundleFile> file = engine::BundleFile::Open(path);
  if (!file) return nullptr;
  // Bundles hold their file only weakly, so dropping the front entry closes that file unless
  // somebody is using it just now.
  if (open.size() == kMostOpenFiles) open.erase(open.begin());
  open.push_back({path.native(), written, file});
  return file;
}

bool Fits(std::string_view path, AssetKind kind) {
  const size_t point = path.rfind('.');
  const std::string_view extension = point == path.npos ? "" : path.substr(point);
  const auto is = [&](auto... names) { return ((extension == names) || ...); };
  const bool picture = is(".png", ".jpg"), sound = is(".wav", ".ogg", ".mp3");
  const bool font = is(".ttf", ".otf", ".ttc"), made = is(".prefab"), moves = is(".anim");
  switch (kind) {
    case AssetKind::Sprite:
    case AssetKind::Texture:
      return picture;
    case AssetKind::Template:
      return made;
    case AssetKind::Sound:
      return sound;
    case AssetKind::Font:
      return font;
    case AssetKind::Animation:
      return moves;
    case AssetKind::Video:
      return is(".film");
    case AssetKind::Text:
      // Text takes the rest, animations, films and names without a point included. Letter case
      // counts above, so "a.PNG" is a text, too.
      return !picture && !sound && !font && !made;
  }
  return false;
}

/// For another thread: one entry after the other is read, mostly from the same bundle.
std::string ReadEntry(const std::filesystem::path& bundle, const std::string& path) {
  thread_local std::filesystem::path opened;
  thread_local std::filesystem::file_time_type written;
  thread_local std::unique_ptr<engine::BundleFile> file;
  std::error_code gone;
  const auto now = std::filesystem::last_write_time(bundle, gone);
  // Each thread has its own open file and shares no reader. A failed opening leaves it empty, so
  // the next call tries again.
  if (!file || opened != bundle || written != now) {
    file = engine::BundleFile::Open(bundle);
    opened = bundle;
    written = now;
  }
  return file ? file->Read(path) : std::string();
}

/// The copy that came with the program, of a downloaded bundle; empty for all others.
std::filesystem::path BuiltInOf(const std::filesystem::path& bundle) {
  const std::string& downloads = AssetBundleModel::ResAddPath;
  const std::string name = bundle.string();
  // The slash keeps neighbours out: with downloads in "/dl", "/dl/a" leads to the built-in "/a",
  // but "/dl2/a" gives nothing.
  if (downloads.empty() || !name.starts_with(downloads + "/")) return {};
  return AssetBundleModel::ResRealPath + name.substr(downloads.size());
}

std::string NameOfDownload(const std::string& bundle) {
  constexpr std::string_view kFolder = AssetBundleModel::PlatformPath;
  // The last occurrence of the folder counts, and the 1 skips the slash after it: with a folder P,
  // "/dl/P/ui/a" gives "ui/a".
  return bundle.substr(bundle.rfind(kFolder) + kFolder.size() + 1);
}

/// For another thread, too: a damaged download gives way to the same entry of the built-in bundle.
std::string ReadSound(const std::filesystem::path& bundle, const std::filesystem::path& built_in,
                      const std::string& path, const std::string& start) {
  std::string bytes = ReadEntry(bundle, path);
  if (!bytes.empty() || built_in.empty()) return bytes;
  // Only the name travels to the main thread, where the hook is looked up when the job runs.
  DoOnMainThread::Post([name = NameOfDownload(bundle.string())] {
    if (AssetBundle::DropDownload) AssetBundle::DropDownload(name);
  });
  std::string other = ReadEntry(built_in, path);
  return other.starts_with(start) ? other : "";  // another picture would not fit into the place of this one
}

/// Tables and long music are big and used once at a time.
bool WorthKeeping(const AssetPtr& asset, AssetKind kind) {
  // AssetPtr has lost its type, so the cast is right only if the kind is the one the asset was
  // made for.
  if (kind == AssetKind::Sound)
    return static_cast<const engine::SoundClip*>(asset.get())->length < kLongSound;
  if (kind == AssetKind::Text) return static_cast<const TextAsset*>(asset.get())->text.size() < kLongText;
  return true;
}

}  // namespace

std::string_view AssetBundle::Stem(std::string_view path) {
  // Without a slash, npos + 1 is 0 and nothing is cut. "ui/icon.v2.png" gives "icon.v2".
  path.remove_prefix(path.rfind('/') + 1);
  return path.substr(0, path.rfind('.'));
}

std::shared_ptr<AssetBundle> AssetBundle::Open(const std::filesystem::path& path) {
  auto file = OpenFileOf(path);
  return file ? std::shared_ptr<AssetBundle>(new AssetBundle(path, std::move(file))) : nullptr;
}

AssetBundle::AssetBundle(std::filesystem::path path, const std::shared_ptr<const engine::BundleFile>& file)
    : path_(std::move(path)), file_(file), paths_(file->AssetPaths()) {
  if (const std::filesystem::path below = BuiltInOf(path_); !below.empty()) built_in_ = Open(below);
  // Entries that only the built-in bundle has follow the download's own, which settles what LoadAt
  // counts: [a, b] over [b, c] gives [a, b, c].
  if (built_in_)
    for (const std::string& other : built_in_->paths_)
      if (!file->Contains(other)) paths_.push_back(other);
}

AssetBundle::~AssetBundle() {
  // Members die after this body. Without clearing first, assets held only here would still count
  // as living in the sweep.
  kept_.clear();
  std::erase_if(Living(), [](const auto& entry) { return entry.second.expired(); });
}

std::shared_ptr<const engine::BundleFile> AssetBundle::File() const {
  const auto file = file_.lock();
  return file ? file : OpenFileOf(path_);
}

/// A download that cannot give what is asked for, or gives what does not fit this program, goes; from then on
/// the built-in bundle gives everything.
AssetPtr AssetBundle::MakeOrTakeBuiltIn(const std::string& path, AssetKind kind) {
  if (BuiltInOf(path_).empty()) return Make(path, kind);
  // The download may have been dropped since this bundle was opened, while its open file can still
  // be at hand; the disk decides.
  const bool is_there = std::filesystem::exists(path_);
  const AssetPtr own = is_there ? Make(path, kind) : nullptr;
  const bool fits =
      kind != AssetKind::Template || !own || static_cast<const engine::Template*>(own.get())->IsSound();
  if (own && fits) return own;
  const AssetPtr asset = built_in_ ? built_in_->Load(path, kind) : nullptr;
  const auto file = File();
  // All fonts and themes are asked for, also those that a release has done without.
  const bool may_lack = kind == AssetKind::Font || path.ends_with(".theme");
  // A missing picture that the built-in bundle can give condemns the download; a missing font or
  // theme does not. If the built-in bundle has nothing either, only damage counts.
  const bool is_useless = file && (file->IsDamaged(path) || (asset && !(may_lack && !file->Contains(path))));
  if (is_there && DropDownload && is_useless) DropDownload(NameOfDownload(path_.string()));
  return asset ? asset : own;
}

AssetPtr AssetBundle::Make(const std::string& path, AssetKind kind) {
  std::string name(Stem(path));
  const auto file = File();
  if (!file) return nullptr;
  const auto read = [&](const std::string& start) {
    // The job runs later and perhaps after this bundle is gone, so it takes copies and no `this`.
    return [bundle = path_, built_in = BuiltInOf(path_), path, start] {
      return ReadSound(bundle, built_in, path, start);
    };
  };
  if (kind == AssetKind::Sprite) {
    const float scale = engine::PictureScale();
    const std::string first = file->ReadStart(path, engine::kPictureStart);
    const auto picture = engine::DescribePicture(first, scale);
    if (!picture) return nullptr;
    return engine::LateReader::Get().Add(std::move(name), *picture, scale, read(first));
  }
  if (kind == AssetKind::Texture) {
    // Going through Load lets the texture and the sprite of one picture share the same data.
    const auto sprite = std::static_pointer_cast<const engine::Sprite>(Load(path, AssetKind::Sprite));
    return sprite ? sprite->texture : nullptr;
  }
  if (kind == AssetKind::Sound) {
    const std::string first = file->ReadStart(path, engine::kSoundStart);
    const std::string last = file->ReadEnd(path, engine::kSoundTail);
    // A sound that cannot be described from its two ends is decoded whole further down.
    if (auto clip = engine::DescribeSound(name, first, last)) {
      engine::LateReader::Get().Add(clip, read(first));
      return clip;
    }
  }

  std::string bytes = file->Read(path);
  // An empty entry counts as missing, even for a text.
  if (bytes.empty()) return nullptr;
  switch (kind) {
    case AssetKind::Template:
      return engine::Template::Parse(bytes, path);
    case AssetKind::Sound:
      return engine::DecodeSound(std::move(name), bytes);
    case AssetKind::Font:
      if (!engine::AddFont(name, std::move(bytes))) return nullptr;
      return std::make_shared<Font>(Font{std::move(name)});
    case AssetKind::Animation:
      return engine::Animation::Parse(bytes, path);
    case AssetKind::Video:
      return engine::VideoClip::Parse(bytes, path);
    default:
      return std::make_shared<TextAsset>(std::move(name), std::move(bytes));
  }
}

AssetPtr AssetBundle::Load(std::string_view path, AssetKind kind) {
  // The kind stands in front, so one picture has two entries: "0ui/a.png" as sprite and
  // "1ui/a.png" as texture.
  const std::string key = std::to_string(static_cast<int>(kind)) + std::string(path);
  if (const auto kept = kept_.find(key); kept != kept_.end()) return kept->second;
  if (!Fits(path, kind) || std::find(paths_.begin(), paths_.end(), path) == paths_.end()) return nullptr;
  AssetPtr asset = Living()[key].lock();
  if (!asset) {
    asset = MakeOrTakeBuiltIn(std::string(path), kind);
    // A failure is entered as an empty pointer, which does not count as living: the next request
    // tries again.
    Living()[key] = asset;
  }
  if (asset && WorthKeeping(asset, kind)) kept_[key] = asset;
  return asset;
}

AssetPtr AssetBundle::LoadAt(int index, AssetKind kind) {
  if (index < 0) return nullptr;
  // The index counts down only at paths that fit: sprite 1 of [a.png, b.txt, c.png] is c.png.
  for (const std::string& path : paths_)
    if (Fits(path, kind) && index-- == 0) return Load(path, kind);
  return nullptr;
}

void AssetBundle::ForgetAssets() {
  // Bundles that are still loaded go on giving what they keep; only those opened afterwards start
  // afresh.
  Living().clear();
}

size_t AssetBundle::LiveAssets() {
  return std::count_if(Living().begin(), Living().end(),
                       [](const auto& entry) { return !entry.second.expired(); });
}

}  // namespace Game
