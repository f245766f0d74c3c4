/*
 * Builds lookups for two of the settings tables and enters all seven under their names. The
 * constructors only leave callbacks in finishInitCallback, because the indexes need the rows; the
 * lookups then read the finished maps.
 */
#include "config/settings_tables.h"

#include <algorithm>

#include "config/reader_entry.h"

namespace Game {

DESCRIBED(Cfg_GlobalConfig_JsonData)
DESCRIBED(Cfg_ResourceCode_JsonData)
DESCRIBED(Cfg_SceneBundle_JsonData)
DESCRIBED(Cfg_FunctionSwitch_JsonData)
DESCRIBED(Cfg_Channel_JsonData)
DESCRIBED(Cfg_LoadingTips_JsonData)
DESCRIBED(Cfg_Audio_JsonData)

Cfg_SceneBundle_JsonReader::Cfg_SceneBundle_JsonReader() {
  finishInitCallback.push_back([this] {
    // Bound by reference because the index stores the address of each row; the address of a loop
    // copy would dangle.
    for (const auto& [id, row] : Rows()) SceneNameToBundleDataList[row.scene_name].push_back(&row);
  });
}

std::vector<const Cfg_SceneBundle_JsonData*> Cfg_SceneBundle_JsonReader::GetSceneBundleData(
    const std::string& scene) const {
  const auto found = SceneNameToBundleDataList.find(scene);
  return found == SceneNameToBundleDataList.end() ? std::vector<const Cfg_SceneBundle_JsonData*>{}
                                                  : found->second;
}

Cfg_Channel_JsonReader::Cfg_Channel_JsonReader() {
  finishInitCallback.push_back([this] {
    // A row with channel "12" is found under "ch_12", the form in which callers ask.
    for (const auto& [id, row] : Rows())
      ChannelList.emplace("ch_" + row.channel, &row);  // the first one counts
  });
}

const Cfg_Channel_JsonData* Cfg_Channel_JsonReader::GetChannelConfig(const std::string& channelId) {
  const auto* reader = Get<Cfg_Channel_JsonReader>();
  if (!reader) return nullptr;
  auto found = reader->ChannelList.find(channelId);
  // Without a row for "ch_12", say, the search goes on with "ch_9999"; null remains if that is
  // missing too.
  if (found == reader->ChannelList.end()) found = reader->ChannelList.find("ch_9999");
  return found == reader->ChannelList.end() ? nullptr : found->second;
}

static const CfgReaders kSettingsTables{
    CFG_READER(GlobalConfig), CFG_READER(ResourceCode), CFG_READER(SceneBundle), CFG_READER(FunctionSwitch),
    CFG_READER(Channel),      CFG_READER(LoadingTips),  CFG_READER(Audio)};

}  // namespace Game
