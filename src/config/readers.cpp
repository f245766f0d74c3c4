#include <map>

#include "config/battle_tables.h"
#include "config/cfg_mgr.h"
#include "config/collectable_tables.h"
#include "config/guide_tables.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/language_tables.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "config/settings_tables.h"
#include "config/shop_tables.h"
#include "config/skill_tables.h"
#include "config/skin_tables.h"
#include "config/task_tables.h"
#include "config/version_reader.h"
#include "config/word_tables.h"
#include "foundation/lua_classes.h"

namespace Game {

namespace {

using Maker = std::unique_ptr<CfgFileBase> (*)();

template <class Reader>
std::unique_ptr<CfgFileBase> Make() {
  return std::make_unique<Reader>();
}

/// Scripts see every table as we do: Cfg_Hero_JsonReader.GetConfig(1001):hero_name()
template <class Reader>
Maker Enter() {
  static const ScriptRecord<typename Reader::Row> rows;
  LuaClasses::AddGlobal(Reader::StaticClass());
  return &Make<Reader>;
}

const ScriptSingleton<CfgMgr> g_tables_for_scripts;
const ScriptRecord<CfgAwardItem> g_award_items_for_scripts;
const ScriptRecord<Cfg_ArenaRank_JsonReader::Stars> g_stars_for_scripts;
const bool g_readers_for_scripts = [] {
  LuaClasses::AddPlain(typeid(std::shared_ptr<CfgFileBase>), [](std::any& held) {
    CfgFileBase* reader = std::any_cast<std::shared_ptr<CfgFileBase>>(&held)->get();
    return reader ? LuaClasses::Target{reader, &reader->GetClass()} : LuaClasses::Target{};
  });
  LuaClasses::AddExtras(
      "Utility",
      {{{"GetCfgJson", +[](std::string_view table) { return Singleton<CfgMgr>::Ref().GetFile(table); }},
        false}});
  // After a script has brought tables of texts.
  LuaClasses::AddExtras("LanguageMgr", {{{"LoadLanguageCfg", &LoadConfigMgr::ServeFoundation}, false}});
  return true;
}();

#define READER(table) \
  { "Cfg_" #table "_JsonReader", Enter<Cfg_##table##_JsonReader>() }

// Every table that there is. The load lists stand in load_config_mgr.cpp.
const std::map<std::string_view, Maker> kReaders = {
    READER(GlobalConfig),
    READER(ResourceCode),
    READER(SceneBundle),
    READER(FunctionSwitch),
    READER(Channel),
    READER(LoadingTips),
    READER(Audio),
    READER(Language),
    READER(LanguageVoice),
    READER(LanguageUi),
    READER(LanguageErrorCode),
    READER(LanguageName),
    READER(NameRandom),
    READER(NameFilter),
    READER(KeyWord),
    READER(Tutorial),
    READER(Dialog),
    READER(NewerLevel),
    READER(EventConfig),
    READER(HeroStory),
    READER(Dialogue),
    READER(Level),
    READER(SystemOpen),
    READER(Hero),
    READER(HeroLvUp),
    READER(HeroTalent),
    READER(HeroTalentConsume),
    READER(TriggerVoice),
    READER(HeroSkin),
    READER(SkillDefine),
    READER(SkillState),
    READER(SkillEffect),
    READER(Item),
    READER(Award),
    READER(SelectAward),
    READER(Equip),
    READER(EquipLvUp),
    READER(PlayerLevel),
    READER(ResourceAnimation),
    READER(CardPack),
    READER(Shop),
    READER(DrawShop),
    READER(Discount),
    READER(Recharge),
    READER(Draw),
    READER(ArenaRank),
    READER(ArenaStar),
    READER(ArenaStarTotal),
    READER(ArenaStarLvUp),
    READER(ArenaTask),
    READER(ArenaNPC),
    READER(Rank),
    READER(RankReward),
    READER(PeakAward),
    READER(DuelModeRankReward),
    READER(Task),
    READER(MainTask),
    READER(CareerTask),
    READER(DailyCycleTask),
    READER(Activity),
    READER(ActivityConfig),
    READER(ActivityCon),
    READER(ActiveSeason),
    READER(ActiveLevel),
    READER(ActiveReward),
    READER(SignInReward),
    READER(OfficialCircle),
    READER(BattleScene),
    READER(BattleChat),
    READER(Emotion),
    READER(CardBack),
    READER(Monument),
    READER(FlashCard),
    READER(Portrait),
    READER(PortraitFrame),
    {"versionReader", &Make<versionReader>},
};

}  // namespace

std::unique_ptr<CfgFileBase> MakeCfgReader(std::string_view name) {
  const auto found = kReaders.find(name);
  return found == kReaders.end() ? nullptr : found->second();
}

}  // namespace Game
