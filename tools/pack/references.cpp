#include "references.h"

#include <functional>
#include <set>
#include <sstream>

#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/graphics/sprite.h"
#include "engine/motion/animation.h"
#include "tables.h"

namespace pack {
namespace {

constexpr std::string_view kTexts = "Assets/HotRes/Cfg/Cfg_Language_Json.json";
constexpr std::string_view kVoices = "Assets/HotRes/Cfg/Cfg_LanguageVoice_Json.json";

/// Fields that hold keys of another table's rows; 0, -1 and "" mean none. Without a table they do so in every
/// one.
struct RowReference {
  std::string_view table, field, target;
};
constexpr RowReference kRows[] = {
    {"", "activeItem", "Cfg_Item_Json"},
    {"", "consumeId1", "Cfg_Item_Json"},
    {"", "consumeId2", "Cfg_Item_Json"},
    {"", "resourceType", "Cfg_Item_Json"},
    {"", "resourceType2", "Cfg_Item_Json"},
    {"", "overflowChangeItem", "Cfg_Item_Json"},
    {"", "commonAward", "Cfg_Award_Json"},
    {"", "choiceAward1", "Cfg_Award_Json"},
    {"", "choiceAward2", "Cfg_Award_Json"},
    {"", "choiceAward3", "Cfg_Award_Json"},
    {"", "awardID", "Cfg_Award_Json"},
    {"", "levelUpAward", "Cfg_Award_Json"},
    {"Cfg_ArenaNPC_Json", "heroId0", "Cfg_Hero_Json"},
    {"Cfg_ArenaNPC_Json", "heroId1", "Cfg_Hero_Json"},
    {"Cfg_ArenaNPC_Json", "heroId2", "Cfg_Hero_Json"},
    {"Cfg_ArenaNPC_Json", "heroId3", "Cfg_Hero_Json"},
    {"Cfg_ArenaNPC_Json", "equip0", "Cfg_Equip_Json"},
    {"Cfg_ArenaNPC_Json", "equip1", "Cfg_Equip_Json"},
    {"Cfg_ArenaNPC_Json", "equip2", "Cfg_Equip_Json"},
    {"Cfg_ArenaNPC_Json", "equip3", "Cfg_Equip_Json"},
    {"Cfg_ArenaNPC_Json", "prop1", "Cfg_Item_Json"},
    {"Cfg_ArenaNPC_Json", "prop2", "Cfg_Item_Json"},
    {"Cfg_Award_Json", "itemId1", "Cfg_Item_Json"},
    {"Cfg_Award_Json", "itemId2", "Cfg_Item_Json"},
    {"Cfg_Award_Json", "itemId3", "Cfg_Item_Json"},
    {"Cfg_Award_Json", "itemId4", "Cfg_Item_Json"},
    {"Cfg_Award_Json", "itemId5", "Cfg_Item_Json"},
    {"Cfg_Award_Json", "itemId6", "Cfg_Item_Json"},
    {"Cfg_BattleChat_Json", "leftSkin", "Cfg_HeroSkin_Json"},
    {"Cfg_BattleChat_Json", "rightSkin", "Cfg_HeroSkin_Json"},
    {"Cfg_CareerTask_Json", "taskID1", "Cfg_Task_Json"},
    {"Cfg_CareerTask_Json", "taskID2", "Cfg_Task_Json"},
    {"Cfg_CareerTask_Json", "taskID3", "Cfg_Task_Json"},
    {"Cfg_CareerTask_Json", "taskID4", "Cfg_Task_Json"},
    {"Cfg_Dialog_Json", "nextID", "Cfg_Dialog_Json"},
    {"Cfg_Discount_Json", "award", "Cfg_Award_Json"},
    {"Cfg_DrawShop_Json", "drawConsumeId", "Cfg_Item_Json"},
    {"Cfg_DrawShop_Json", "singDrawConsumeId", "Cfg_Item_Json"},
    {"Cfg_DrawShop_Json", "upItems", "Cfg_Item_Json"},
    {"Cfg_EventConfig_Json", "taskID", "Cfg_Task_Json"},
    {"Cfg_FlashCard_Json", "cardId", "Cfg_Item_Json"},
    {"Cfg_Hero_Json", "derivedSkill", "Cfg_SkillDefine_Json"},
    {"Cfg_Hero_Json", "skills", "Cfg_SkillDefine_Json"},
    {"Cfg_Hero_Json", "skins", "Cfg_HeroSkin_Json"},
    {"Cfg_Hero_Json", "specialState", "Cfg_SkillState_Json"},
    {"Cfg_Hero_Json", "talentStoneConsume", "Cfg_Item_Json"},
    {"Cfg_HeroLvUp_Json", "hero_id", "Cfg_Hero_Json"},
    {"Cfg_HeroSkin_Json", "heroId", "Cfg_Hero_Json"},
    {"Cfg_HeroSkin_Json", "itemId", "Cfg_Item_Json"},
    {"Cfg_HeroTalent_Json", "derivedSkill", "Cfg_SkillDefine_Json"},
    {"Cfg_HeroTalent_Json", "heroId", "Cfg_Hero_Json"},
    {"Cfg_HeroTalent_Json", "skill", "Cfg_SkillDefine_Json"},
    {"Cfg_PeakAward_Json", "award1", "Cfg_Award_Json"},
    {"Cfg_PeakAward_Json", "award2", "Cfg_Award_Json"},
    {"Cfg_PlayerLevel_Json", "unlockBattleItem", "Cfg_Item_Json"},
    {"Cfg_RankReward_Json", "award", "Cfg_Award_Json"},
    {"Cfg_RankReward_Json", "rankId", "Cfg_Rank_Json"},
    {"Cfg_SelectAward_Json", "itemId", "Cfg_Item_Json"},
    {"Cfg_Shop_Json", "buyNeedItemId", "Cfg_Item_Json"},
    {"Cfg_SignInReward_Json", "award", "Cfg_Award_Json"},
    {"Cfg_SkillDefine_Json", "keyWords", "Cfg_KeyWord_Json"},
    {"Cfg_SkillDefine_Json", "owner", "Cfg_Hero_Json"},
    {"Cfg_SkillEffect_Json", "para3", "Cfg_SkillState_Json"},
};

std::set<std::string, std::less<>> RowsOf(const AssetTree& assets, std::string_view table) {
  std::set<std::string, std::less<>> rows;
  if (const Asset* asset = assets.Find(table)) {
    TableReader reader(asset->bytes);
    for (TableValue value; reader.Next(value);) rows.emplace(value.record);
  }
  return rows;
}

class Checker {
 public:
  Checker(const AssetTree& assets, Faults& faults)
      : assets_(assets), faults_(faults), texts_(RowsOf(assets, kTexts)), voices_(RowsOf(assets, kVoices)) {}

  Uses Run() {
    engine::SetSpriteSource([this](std::string_view name) { return UseSprite(name); });
    engine::SetTemplateSource([this](std::string_view name) { return UseTemplate(name); });
    engine::SetAnimationSource([this](std::string_view name) { return UseAnimation(name); });
    for (const auto& [path, asset] : assets_.All()) {
      if (asset.EndsWith(".theme"))
        Recorded([&] { engine::Template::LoadTheme(asset.bytes, asset.source.string()); });
    }
    for (const auto& [path, asset] : assets_.All()) {
      if (asset.EndsWith(".prefab")) Parse(asset);
      if (asset.EndsWith(".json")) CheckTable(asset);
      if (asset.EndsWith(".bank")) CheckBank(asset);
      if (asset.EndsWith(".anim")) CheckAnimation(asset);
    }
    engine::SetSpriteSource(nullptr);
    engine::SetTemplateSource(nullptr);
    engine::SetAnimationSource(nullptr);
    return std::move(uses_);
  }

 private:
  /// Resource keys and asset paths both name an asset.
  const Asset* Find(std::string_view name) const {
    const Asset* asset = assets_.FindKey(name);
    return asset ? asset : assets_.Find(name);
  }

  /// Runs `read` and takes the errors that it logs, each with file and line, as faults.
  void Recorded(const std::function<void()>& read) {
    engine::LogRecorder recorder;
    const engine::LogLevel level = engine::GetLogLevel();
    engine::SetLogLevel(engine::LogLevel::Off);
    read();
    engine::SetLogLevel(level);
    for (const auto& line : recorder.Lines()) {
      if (line.level >= engine::LogLevel::Error) faults_.Add(line.text);
    }
  }

  engine::TemplatePtr Parse(const Asset& asset) {
    const auto [place, is_new] = templates_.try_emplace(asset.path);
    if (!is_new) return place->second;
    const Asset* outer = std::exchange(current_, &asset);
    CheckTexts(asset);
    Recorded([&] { templates_[asset.path] = engine::Template::Parse(asset.bytes, asset.source.string()); });
    current_ = outer;
    return templates_[asset.path];
  }

  engine::TemplatePtr UseTemplate(std::string_view name) {
    const Asset* asset = Find(name);
    if (!asset || !asset->EndsWith(".prefab")) return nullptr;
    if (current_) uses_[current_->path].push_back(asset->path);
    return Parse(*asset);
  }

  engine::SpritePtr UseSprite(std::string_view name) {
    static const auto any = std::make_shared<engine::Sprite>();
    if (!current_) return any;
    const Asset* asset = Find(name.substr(0, name.find('|')));
    if (asset && asset->EndsWith(".png")) {
      uses_[current_->path].push_back(asset->path);
    } else {
      Report(name, "there is no picture \"" + std::string(name) + '"');
    }
    return any;
  }

  engine::AnimationPtr UseAnimation(std::string_view name) {
    static const auto any = std::make_shared<engine::Animation>();
    if (!current_) return any;
    const Asset* asset = Find(name);
    if (asset && asset->EndsWith(".anim")) {
      uses_[current_->path].push_back(asset->path);
    } else {
      Report(name, "there is no animation \"" + std::string(name) + '"');
    }
    return any;
  }

  void CheckAnimation(const Asset& asset) {
    current_ = &asset;
    Recorded([&] {
      const auto animation = engine::Animation::Parse(asset.bytes, asset.source.string());
      if (!animation) return;
      for (const auto& state : animation->states) {
        for (const auto& track : state.tracks) {
          if (track.property != "sprite") continue;
          for (const auto& [time, sprite] : track.texts) UseSprite(sprite);
        }
      }
    });
    current_ = nullptr;
  }

  /// At the first attribute of the current template that says `value`; one from the theme stands at the top.
  void Report(std::string_view value, std::string_view what) {
    std::size_t place = current_->bytes.find("=\"" + std::string(value) + '"');
    if (place == std::string::npos) place = current_->bytes.find(value);  // inside of keys
    faults_.Add(current_->source.string(), place == std::string::npos ? 1 : LineAt(current_->bytes, place),
                what);
  }

  /// text="@mail_delete" names a row of the language table.
  void CheckTexts(const Asset& asset) {
    constexpr std::string_view kMark = "=\"@";
    for (std::size_t at = 0; (at = asset.bytes.find(kMark, at)) != std::string::npos;) {
      at += kMark.size();
      const std::string_view key(asset.bytes.data() + at,
                                 std::min(asset.bytes.find('"', at), asset.bytes.size()) - at);
      if (!texts_.contains(key)) {
        faults_.Add(asset.source.string(), LineAt(asset.bytes, at),
                    "there is no text \"" + std::string(key) + '"');
      }
    }
  }

  void CheckTable(const Asset& table) {
    if (!CheckSyntax(table, faults_)) return;
    TableReader reader(table.bytes);
    for (TableValue value; reader.Next(value);) {
      if (value.is_text && !value.value.empty() && !IsKnown(value)) {
        faults_.Add(table.source.string(), value.line,
                    "row " + std::string(value.record) + ", " + std::string(value.field) +
                        ": there is no \"" + std::string(value.value) + '"');
      }
      for (const RowReference& reference : kRows) {
        if (reference.field == value.field &&
            (reference.table.empty() || table.path.ends_with(Lower(reference.table) + ".json"))) {
          CheckRow(table, value, reference.target);
        }
      }
    }
  }

  /// Whether a text names nothing, or something that exists.
  bool IsKnown(const TableValue& value) const {
    if (value.field.ends_with("_vlanguage")) return voices_.contains(value.value);
    if (value.field.find("_language") != value.field.npos) return texts_.contains(value.value);
    if (!Lower(value.value.substr(0, 14)).starts_with("assets/hotres/")) return true;
    // An event of a sound bank, or one of several pictures.
    const std::string_view path = value.value.substr(0, value.value.find_first_of("@|"));
    if (const Asset* asset = assets_.Find(path)) {
      const std::string_view event = value.value.substr(path.size());
      return !event.starts_with('@') ||
             asset->bytes.find(std::string(event.substr(1)) + ' ') != std::string::npos;
    }
    // A hero's model stands for its poses.
    constexpr std::string_view kModel = "Bip.prefab";
    if (path.ends_with(kModel)) {
      return assets_.Find(std::string(path.substr(0, path.size() - kModel.size())) + "Idle.png") != nullptr;
    }
    // Code completes it: "{0}" stands for something, and folders take a file name.
    const bool is_pattern = path.find('{') != path.npos || path.find_last_of("./") == path.rfind('/');
    return is_pattern && assets_.HasPathsFrom(path.substr(0, path.find('{')));
  }

  /// A bank's lines name an event and the sounds that it may play; what has a ':' or '=' is a setting.
  void CheckBank(const Asset& bank) {
    std::istringstream lines(bank.bytes);
    std::string text;
    for (std::size_t line = 1; std::getline(lines, text); ++line) {
      std::istringstream words(text.substr(0, text.find('#')));
      std::string word;
      if (!(words >> word) || !word.starts_with("event:")) continue;
      while (words >> word) {
        if (word == "loop" || word.find_first_of(":=") != std::string::npos) continue;
        const Asset* sound = assets_.FindKey(word);
        if (sound && (sound->EndsWith(".wav") || sound->EndsWith(".ogg"))) continue;
        faults_.Add(bank.source.string(), line, "there is no sound \"" + word + '"');
      }
    }
  }

  void CheckRow(const Asset& table, const TableValue& value, std::string_view target) {
    const auto [place, is_new] = rows_.try_emplace(target);
    if (is_new) place->second = RowsOf(assets_, "Assets/HotRes/Cfg/" + std::string(target) + ".json");
    for (std::string_view keys = value.value; !keys.empty();) {
      const std::string_view key = keys.substr(0, keys.find(';'));
      keys.remove_prefix(std::min(key.size() + 1, keys.size()));
      if (key.empty() || key == "0" || key == "-1" || place->second.contains(key)) continue;
      faults_.Add(table.source.string(), value.line,
                  "row " + std::string(value.record) + ", " + std::string(value.field) + ": " +
                      std::string(target) + " has no row " + std::string(key));
    }
  }

  const AssetTree& assets_;
  Faults& faults_;
  const std::set<std::string, std::less<>> texts_, voices_;
  std::map<std::string_view, std::set<std::string, std::less<>>> rows_;
  std::map<std::string, engine::TemplatePtr> templates_;  // by path; null while it is being read
  const Asset* current_ = nullptr;                        // the template that is being read
  Uses uses_;
};

}  // namespace

Uses CheckReferences(const AssetTree& assets, Faults& faults) {
  return Checker(assets, faults).Run();
}

}  // namespace pack
