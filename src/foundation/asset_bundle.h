#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {
class BundleFile;
struct Sprite;
struct Texture;
class Template;
struct SoundClip;
class Animation;
class VideoClip;
}  // namespace engine

namespace Game {

/// The bytes of a table, script or other file that is nothing more.
struct TextAsset {
  TextAsset(std::string name, std::string text) : name(std::move(name)), text(std::move(text)) {}

  const std::string name;
  const std::string text;

  /// What `read` makes of the text: the first time, then it is kept as long as the text. Always ask with the
  /// same function. Main thread only.
  template <class T>
  std::shared_ptr<const T> Read(std::shared_ptr<const T> (*read)(const std::string&)) const {
    if (!read_) read_ = read(text);
    return std::static_pointer_cast<const T>(read_);
  }

 private:
  mutable std::shared_ptr<const void> read_;
};

/// Known to texts by its name from the moment it is loaded.
struct Font {
  std::string name;
};

enum class AssetKind { Sprite, Texture, Template, Sound, Font, Animation, Video, Text };

template <class T>
inline constexpr AssetKind kAssetKind = AssetKind::Text;
template <>
inline constexpr AssetKind kAssetKind<engine::Sprite> = AssetKind::Sprite;
template <>
inline constexpr AssetKind kAssetKind<engine::Texture> = AssetKind::Texture;
template <>
inline constexpr AssetKind kAssetKind<engine::Template> = AssetKind::Template;
template <>
inline constexpr AssetKind kAssetKind<engine::SoundClip> = AssetKind::Sound;
template <>
inline constexpr AssetKind kAssetKind<Font> = AssetKind::Font;
template <>
inline constexpr AssetKind kAssetKind<engine::Animation> = AssetKind::Animation;
template <>
inline constexpr AssetKind kAssetKind<engine::VideoClip> = AssetKind::Video;

using AssetPtr = std::shared_ptr<const void>;

/// A loaded bundle: makes assets of its files and shares them. What was taken from it outlives it.
/// One that was downloaded lies over the one that came with the program, which has what it lacks.
class AssetBundle {
 public:
  /// None when there is no such file, or when it is no bundle (logged).
  static std::shared_ptr<AssetBundle> Open(const std::filesystem::path& file);
  ~AssetBundle();

  const std::vector<std::string>& AssetPaths() const { return paths_; }
  /// None when the bundle has no asset of this kind under the path.
  AssetPtr Load(std::string_view path, AssetKind kind);
  /// The index-th of all its assets of this kind, in the bundle's own order.
  AssetPtr LoadAt(int index, AssetKind kind);

  /// Throws a download away in which something was damaged or missing. By its name below the folder of
  /// downloads.
  inline static bool (*DropDownload)(std::string_view name) = nullptr;
  /// Fetches one that is not there, for a later request.
  inline static bool (*Fetch)(std::string_view name) = nullptr;

  /// File name without its extension: the name of an asset, and its key.
  static std::string_view Stem(std::string_view path);
  /// Later loads make everything anew: the files have changed.
  static void ForgetAssets();
  /// Assets that somebody still holds, loaded bundles or not.
  static size_t LiveAssets();

 private:
  AssetBundle(std::filesystem::path path, const std::shared_ptr<const engine::BundleFile>& file);
  /// The file, opened again if too many were open; none when it is gone.
  std::shared_ptr<const engine::BundleFile> File() const;
  AssetPtr Make(const std::string& path, AssetKind kind);
  AssetPtr MakeOrTakeBuiltIn(const std::string& path, AssetKind kind);

  const std::filesystem::path path_;
  std::weak_ptr<const engine::BundleFile> file_;  // none once too many are open
  std::vector<std::string> paths_;
  std::shared_ptr<AssetBundle> built_in_;           // of a download: below it
  std::unordered_map<std::string, AssetPtr> kept_;  // by kind and path
};

}  // namespace Game
