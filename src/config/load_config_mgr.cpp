/*
 * Fills the shared CfgMgr from the text assets of the tables, then answers lookups from it. A full
 * load clears the manager, adds the first tables on the calling thread, gives the foundation its
 * lookup functions and initialises the languages; the name table and the bulk follow, the bulk on
 * worker threads. If a table has text but no reader afterwards, and its downloaded bundle can be
 * dropped, the whole load runs a second time. The typed getters for settings share one helper that
 * finds the row.
 */
#include "config/load_config_mgr.h"

#include <future>
#include <set>

#include "config/cfg_mgr.h"
#include "config/hero_tables.h"
#include "config/language_tables.h"
#include "config/settings_tables.h"
#include "config/split.h"
#include "config/word_tables.h"
#include "engine/core/log.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/screens.h"
#include "foundation/tables.h"

namespace Game {

namespace {

// ReLoadAll spells the bundle path out again, so the two must change together.
constexpr std::string_view kFolder = "Assets/HotRes/Cfg/", kBundle = "assets/hotres/cfg.bundle";

/// The text of a table file; none, with a warning, when it is missing.
std::shared_ptr<const TextAsset> LoadText(std::string_view name) {
  const std::string path = std::string(kFolder) + std::string(name);
  auto text = AssetBundleManager::Instance().LoadAsset<TextAsset>(path);
  if (!text) engine::LogWarning("{} is not exist!", path);
  return text;
}

bool IsWorth(std::span<const std::string_view> names) {
  if (names.empty()) engine::LogWarning("Load Cfgs is empty");
  return !names.empty();
}

}  // namespace

// Read before all others, because ServeFoundation and LanguageMgr::Init come straight after them
// and the foundation's lookups for texts, voice lines, settings and asset paths rest on these
// four.
const std::vector<std::string_view> LoadConfigMgr::MainSceneTables = {
    "Cfg_GlobalConfig_Json.json", "Cfg_Language_Json.json", "Cfg_LanguageVoice_Json.json",
    "Cfg_ResourceCode_Json.json"};

// Its names are translated while it is read, so the languages must be there.
const std::vector<std::string_view> LoadConfigMgr::SpecialTables = {"Cfg_NameRandom_Json.json"};

// The order means nothing here: each table is added by a task of its own, so none may count on
// another of this list while it is being read.
const std::vector<std::string_view> LoadConfigMgr::BulkTables = {
    "Cfg_Audio_Json.json",          "Cfg_NameFilter_Json.json",
    "Cfg_Hero_Json.json",           "Cfg_HeroSkin_Json.json",
    "Cfg_HeroTalent_Json.json",     "Cfg_HeroTalentConsume_Json.json",
    "Cfg_SkillDefine_Json.json",    "Cfg_SkillState_Json.json",
    "Cfg_SkillEffect_Json.json",    "Cfg_KeyWord_Json.json",
    "Cfg_HeroLvUp_Json.json",       "Cfg_Item_Json.json",
    "Cfg_Equip_Json.json",          "Cfg_EquipLvUp_Json.json",
    "Cfg_Award_Json.json",          "Cfg_ArenaNPC_Json.json",
    "Cfg_SelectAward_Json.json",    "Cfg_LoadingTips_Json.json",
    "Cfg_Emotion_Json.json",        "Cfg_CardBack_Json.json",
    "Cfg_Monument_Json.json",       "Cfg_FlashCard_Json.json",
    "Cfg_Portrait_Json.json",       "Cfg_PortraitFrame_Json.json",
    "Cfg_BattleScene_Json.json",    "Cfg_PlayerLevel_Json.json",
    "Cfg_Tutorial_Json.json",       "Cfg_NewerLevel_Json.json",
    "Cfg_BattleChat_Json.json",     "Cfg_Dialog_Json.json",
    "Cfg_ActiveReward_Json.json",   "Cfg_ActiveLevel_Json.json",
    "Cfg_ArenaStarTotal_Json.json", "Cfg_ArenaStarLvUp_Json.json",
    "Cfg_HeroStory_Json.json",      "Cfg_Discount_Json.json",
    "Cfg_DrawShop_Json.json",       "Cfg_Recharge_Json.json",
    "Cfg_Shop_Json.json",           "Cfg_Rank_Json.json",
    "Cfg_RankReward_Json.json",     "Cfg_Activity_Json.json",
    "Cfg_ActivityCon_Json.json",    "Cfg_Task_Json.json",
    "Cfg_ActiveSeason_Json.json",   "Cfg_ResourceAnimation_Json.json",
    "Cfg_PeakAward_Json.json",      "Cfg_SignInReward_Json.json",
    "Cfg_TriggerVoice_Json.json",   "Cfg_EventConfig_Json.json",
    "Cfg_OfficialCircle_Json.json", "Cfg_DuelModeRankReward_Json.json",
    "Cfg_FunctionSwitch_Json.json", "Cfg_Channel_Json.json",
    "Cfg_CareerTask_Json.json",     "Cfg_SystemOpen_Json.json"};

void LoadConfigMgr::ServeFoundation() {
  const CfgMgr& tables = Singleton<CfgMgr>::Ref();
  Tables::Language = [](std::string_view key) -> std::optional<Tables::Text> {
    const auto* row = Cfg_Language_JsonReader::GetConfig(key);
    return row ? std::optional(Tables::Text{row->zh, row->zht, row->en, row->ja}) : std::nullopt;
  };
  // The view points into the row's own string, so a caller must not keep it beyond the life of the
  // table, for instance across a reload.
  Tables::LanguageVoice = [](std::string_view key) -> std::optional<std::string_view> {
    const auto* row = Cfg_LanguageVoice_JsonReader::GetConfig(key);
    return row ? std::optional<std::string_view>(row->voice_path) : std::nullopt;
  };
  Tables::GlobalConfig = [](std::string_view key) -> std::optional<std::string_view> {
    const auto* row = LoadConfigMgr::GetGlobalConfig(key);
    return row ? std::optional<std::string_view>(row->value) : std::nullopt;
  };
  Tables::ResourceCode = [](std::string_view key) -> std::optional<std::string_view> {
    const auto* row = Cfg_ResourceCode_JsonReader::GetConfig(key);
    return row ? std::optional<std::string_view>(row->res_path) : std::nullopt;
  };
  // Sounds and trigger voices come with the bulk, after this has run. That works because the
  // functions look for their table at each call and not when they are set.
  Tables::Audio = [](std::string_view key) -> std::optional<Tables::Sound> {
    const auto* row = Cfg_Audio_JsonReader::GetConfig(key);
    return row ? std::optional(Tables::Sound{row->audio_path, row->fmod_audio_path}) : std::nullopt;
  };
  Tables::TriggerVoices = [](int layerType, int triggerNode) {
    const auto* reader = Cfg_TriggerVoice_JsonReader::Get<Cfg_TriggerVoice_JsonReader>();
    return reader ? reader->GetLayerVoiceNoteList(layerType, triggerNode)
                  : std::vector<const Cfg_TriggerVoice_JsonData*>{};
  };
  // An empty function tells the foundation that there is no table at all, which an answer of
  // nullopt for a single key could not.
  if (!tables.Peek(Cfg_Language_JsonReader::FileName())) Tables::Language = nullptr;
  if (!tables.Peek(Cfg_LanguageVoice_JsonReader::FileName())) Tables::LanguageVoice = nullptr;
}

namespace {

void ReadAll() {
  // Without this, a second pass could find a table left over from the first and IsOneUnreadable
  // would take it for one just read.
  Singleton<CfgMgr>::Ref().Clear();
  LoadConfigMgr::LoadCfg(LoadConfigMgr::MainSceneTables);
  LoadConfigMgr::ServeFoundation();
  Singleton<LanguageMgr>::Ref().Init();
  LoadConfigMgr::LoadCfg(LoadConfigMgr::SpecialTables);
  LoadConfigMgr::LoadCfgAsync(LoadConfigMgr::BulkTables);
}

/// A table has come that this program cannot read.
bool IsOneUnreadable() {
  // Only a table that has a text but did not get into the manager counts. One whose file is
  // missing makes LoadText return null, so the search goes on, after a further warning.
  for (const auto* names :
       {&LoadConfigMgr::MainSceneTables, &LoadConfigMgr::SpecialTables, &LoadConfigMgr::BulkTables})
    for (const std::string_view name : *names)
      if (!Singleton<CfgMgr>::Ref().Peek(name) && LoadText(name)) return true;
  return false;
}

}  // namespace

void LoadConfigMgr::LoadAll() {
  // The tests go from cheap to drastic: whether downloads can be dropped at all, whether a table
  // is unreadable, and only then the dropping itself. When that returns false the tables stay as
  // they were read. The second pass is not checked, so this cannot go round in circles.
  ReadAll();
  // Downloaded tables belong together: those that came with the program take the place of all.
  if (!AssetBundle::DropDownload || !IsOneUnreadable() || !AssetBundle::DropDownload(kBundle)) return;
  // Makes the second pass open the bundle anew instead of using the one already in memory.
  AssetBundleManager::Instance().UnloadAssetbundle(kBundle);
  ReadAll();
}

void LoadConfigMgr::ReLoadAll() {
  // The tables are replaced in the callback, so code after a call of ReLoadAll must not count on
  // the new ones yet.
  AssetBundleManager::Instance().LoadAssetBundleAsync("assets/hotres/cfg.bundle", {}, [this] { LoadAll(); });
}

void LoadConfigMgr::LoadCfg(std::span<const std::string_view> names) {
  if (!IsWorth(names)) return;
  for (std::string_view name : names)
    if (const auto text = LoadText(name)) Singleton<CfgMgr>::Ref().Add(name, text->text);
}

void LoadConfigMgr::LoadCfgAsync(std::span<const std::string_view> names) {
  if (!IsWorth(names)) return;
  // Fetched once on the calling thread; the workers share this reference.
  CfgMgr& tables = Singleton<CfgMgr>::Ref();
  std::vector<std::future<void>> tasks;
  // Assets are loaded on this thread and only Add runs on a worker. The task holds its own shared
  // pointer to the text, which keeps the asset alive after this pass of the loop; the name is just
  // a view, so its characters must last until the waiting below is over.
  for (std::string_view name : names)
    if (const auto text = LoadText(name))
      tasks.push_back(
          std::async(std::launch::async, [&tables, name, text] { tables.Add(name, text->text); }));
  // Callers look tables up right after this returns, so each task has to end first. Unlike get,
  // wait leaves an exception from Add in its future, so one failing table does not keep the others
  // from being waited for here.
  for (auto& task : tasks) task.wait();
}

const Cfg_GlobalConfig_JsonData* LoadConfigMgr::GetGlobalConfig(std::string_view key) {
  return Cfg_GlobalConfig_JsonReader::GetConfig(key);
}

std::string LoadConfigMgr::GetResourceCode(std::string_view key) {
  const auto* row = Cfg_ResourceCode_JsonReader::GetConfig(key);
  return row ? row->res_path : std::string();
}

namespace {

/// The setting's text; none and one warning when it is missing.
const std::string* SettingText(std::string_view key) {
  if (const auto* row = LoadConfigMgr::GetGlobalConfig(key)) return &row->value;
  // Lives as long as the program, so a key is reported once even if the tables are loaded again.
  // It has no lock, which is one reason for the main thread rule.
  static std::set<std::string, std::less<>> told;
  if (told.emplace(key).second) engine::LogWarning("The global setting {} is missing", key);
  return nullptr;
}

}  // namespace

std::string LoadConfigMgr::GetGlobalText(std::string_view key) {
  const std::string* text = SettingText(key);
  return text ? *text : std::string();
}

int LoadConfigMgr::GetGlobalInt(std::string_view key, int otherwise) {
  const std::string* text = SettingText(key);
  // The fallback is for a missing key only: with otherwise = 5, no row gives 5, but a row holding
  // "abc" gives 0.
  return text ? ParseInt(*text).value_or(0) : otherwise;
}

float LoadConfigMgr::GetGlobalFloat(std::string_view key, float otherwise) {
  const std::string* text = SettingText(key);
  double number = 0;
  return !text ? otherwise : engine::ParseText(*text, number) ? static_cast<float>(number) : 0;
}

std::vector<int> LoadConfigMgr::GetGlobalInts(std::string_view key) {
  std::vector<int> numbers;
  // A part that is no number still takes its place, so positions hold: "3;x;7" gives 3, 0, 7. A
  // missing setting gives an empty list.
  if (const std::string* text = SettingText(key))
    for (std::string_view part : Split(*text, ';')) numbers.push_back(ParseInt(part).value_or(0));
  return numbers;
}

bool LoadConfigMgr::CheckSensitiveWord(std::string_view word) {
  auto* filter = Cfg_NameFilter_JsonReader::Get<Cfg_NameFilter_JsonReader>();
  // True means that the word may be used. While the filter table is not loaded, every word passes.
  if (!filter || filter->CheckName(word)) return true;
  AudioMgr::PlayEffect("UiCardError");
  Screens::Get().Tell(LanguageMgr::LanguageUI("profile_13"));
  return false;
}

}  // namespace Game
