#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game {

struct Cfg_TriggerVoice_JsonData;

/// What the foundation reads from the configuration tables, which lie above it: the loader of the tables sets
/// these functions, each as soon as its table is there. One that is not set stands for a missing table.
struct Tables {
  template <class T>
  using Lookup = std::function<std::optional<T>(std::string_view key)>;  // nothing: no such row

  struct Text {
    std::string_view zh, zht, en, ja;
  };
  struct Sound {
    std::string_view audio_path;       // of a clip
    std::string_view fmod_audio_path;  // "bank@event"
  };

  inline static Lookup<Text> Language;
  inline static Lookup<std::string_view> LanguageVoice;
  inline static Lookup<std::string_view> GlobalConfig;
  inline static Lookup<std::string_view> ResourceCode;
  inline static Lookup<Sound> Audio;
  /// In the table's order.
  inline static std::function<std::vector<const Cfg_TriggerVoice_JsonData*>(int layerType, int triggerNode)>
      TriggerVoices;

  /// The asset path of a resource key, empty when there is none.
  static std::string ResourcePath(std::string_view key) {
    const auto path = ResourceCode ? ResourceCode(key) : std::nullopt;
    return std::string(path.value_or(""));
  }
};

}  // namespace Game
