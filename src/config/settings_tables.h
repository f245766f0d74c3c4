#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// One global setting. Always a text: its reader parses it.
struct Cfg_GlobalConfig_JsonData {
  std::string id;
  std::string value;

  DESCRIBE_RECORD(Cfg_GlobalConfig_JsonData, FIELDS(id, value))
};
class Cfg_GlobalConfig_JsonReader
    : public CfgFile<Cfg_GlobalConfig_JsonData, &Cfg_GlobalConfig_JsonData::id> {};

/// The asset path of a resource key, or the beginning of paths that callers complete.
struct Cfg_ResourceCode_JsonData {
  std::string id;
  std::string res_path;

  DESCRIBE_RECORD(Cfg_ResourceCode_JsonData, FIELDS(id, res_path))
};
class Cfg_ResourceCode_JsonReader
    : public CfgFile<Cfg_ResourceCode_JsonData, &Cfg_ResourceCode_JsonData::id> {};

/// A bundle that belongs to a scene.
struct Cfg_SceneBundle_JsonData {
  int bundle_id = 0;
  std::string scene_name;
  std::string bundle_path;
  int is_destroy_on_unload = 0;

  DESCRIBE_RECORD(Cfg_SceneBundle_JsonData, FIELDS(bundle_id, scene_name, bundle_path, is_destroy_on_unload))
};

class Cfg_SceneBundle_JsonReader
    : public CfgFile<Cfg_SceneBundle_JsonData, &Cfg_SceneBundle_JsonData::bundle_id> {
 public:
  Cfg_SceneBundle_JsonReader();
  std::vector<const Cfg_SceneBundle_JsonData*> GetSceneBundleData(const std::string& scene) const;
  std::unordered_map<std::string, std::vector<const Cfg_SceneBundle_JsonData*>> SceneNameToBundleDataList;

  DESCRIBE_READER(Cfg_SceneBundle_JsonReader, METHODS(GetSceneBundleData))
};

/// A function of the game that can be locked. Its state comes from the server.
struct Cfg_FunctionSwitch_JsonData {
  std::string id;
  int switchState = 0;
  int needTotalStar = 0, activationCondition = 0;
  int parameter = 0;  // the condition that a locked function shows

  DESCRIBE_RECORD(Cfg_FunctionSwitch_JsonData,
                  FIELDS(id, switchState, needTotalStar, activationCondition, parameter))
};
class Cfg_FunctionSwitch_JsonReader
    : public CfgFile<Cfg_FunctionSwitch_JsonData, &Cfg_FunctionSwitch_JsonData::id> {};

/// What the web button of the social circle shows and opens, for each publisher channel.
struct Cfg_Channel_JsonData {
  int id = 0;
  std::string channel;
  std::string currency;  // picture of the button; empty: it keeps its own
  CFG_TEXT(icon_name)
  std::string currencyNum;  // address that the button opens

  DESCRIBE_RECORD(Cfg_Channel_JsonData, FIELDS(id, channel, currency, icon_name_language, currencyNum),
                  METHODS(icon_name))
};

class Cfg_Channel_JsonReader : public CfgFile<Cfg_Channel_JsonData, &Cfg_Channel_JsonData::id> {
 public:
  Cfg_Channel_JsonReader();
  /// For "ch_" and the number of a channel; the row of channel 9999 serves those without one.
  static const Cfg_Channel_JsonData* GetChannelConfig(const std::string& channelId);
  std::unordered_map<std::string, const Cfg_Channel_JsonData*> ChannelList;
};

/// A hint for the loading screens, numbered from 1.
struct Cfg_LoadingTips_JsonData {
  int id = 0;
  CFG_TEXT(info)

  DESCRIBE_RECORD(Cfg_LoadingTips_JsonData, FIELDS(id, info_language), METHODS(info))
};
class Cfg_LoadingTips_JsonReader : public CfgFile<Cfg_LoadingTips_JsonData, &Cfg_LoadingTips_JsonData::id> {};

/// A sound by the key that callers play it by.
struct Cfg_Audio_JsonData {
  std::string id;
  std::string audio_path;       // a clip
  std::string fmod_audio_path;  // "bank@event"

  DESCRIBE_RECORD(Cfg_Audio_JsonData, FIELDS(id, audio_path, fmod_audio_path))
};
class Cfg_Audio_JsonReader : public CfgFile<Cfg_Audio_JsonData, &Cfg_Audio_JsonData::id> {};

}  // namespace Game
