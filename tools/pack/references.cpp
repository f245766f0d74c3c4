/*
 * Checks that what the assets name really exists, and notes which files each template and
 * animation uses. The constructor of Checker gathers the sets of names; Run then reads the themes,
 * since templates are followed through their styles, and after them goes through the rest by file
 * ending. The checks add what they find to the shared Faults and carry on, so one run can report
 * many. The map of uses, keyed by the path of the user, is what CheckReferences returns.
 */
#include "references.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <map>
#include <pugixml.hpp>
#include <set>
#include <sstream>
#include <utility>

#include "engine/core/log.h"
#include "engine/motion/animation.h"
#include "engine/ui/video_player.h"
#include "tables.h"

namespace pack {
namespace {

/// Fields that hold keys of another table's rows; 0, -1 and "" mean none. Without a table they do so in every
/// one; with a condition only in the rows that meet it. "SelectAward.selectId": not its keys, but that field.
struct RowReference {
  std::string_view table, field, target, condition = "";
};
// A field may stand here several times with different conditions: para1 of an Item row is looked
// up in Hero when itemType is 3 and in Equip when it is 5, and with a type not listed it is not
// checked. The case of a table name does not matter, but field names must match exactly.
constexpr RowReference kRows[] = {
    {"", "activeItem", "Item"},
    {"", "awardID", "Award"},
    {"", "choiceAward1", "Award"},
    {"", "choiceAward2", "Award"},
    {"", "choiceAward3", "Award"},
    {"", "commonAward", "Award"},
    {"", "consumeId1", "Item"},
    {"", "consumeId2", "Item"},
    {"", "levelUpAward", "Award"},
    {"", "overflowChangeItem", "Item"},
    {"", "resourceType", "Item"},
    {"", "resourceType2", "Item"},
    {"ActiveReward", "season", "ActiveSeason"},
    {"ActiveSeason", "goldBattlePassRechargeTag", "Recharge"},
    {"ActiveSeason", "spBattlePassRechargeTag", "Recharge"},
    {"ArenaNPC", "equip0", "Equip"},
    {"ArenaNPC", "equip1", "Equip"},
    {"ArenaNPC", "equip2", "Equip"},
    {"ArenaNPC", "equip3", "Equip"},
    {"ArenaNPC", "heroId0", "Hero"},
    {"ArenaNPC", "heroId1", "Hero"},
    {"ArenaNPC", "heroId2", "Hero"},
    {"ArenaNPC", "heroId3", "Hero"},
    {"ArenaNPC", "prop1", "Item"},
    {"ArenaNPC", "prop2", "Item"},
    {"Award", "itemId1", "Item"},
    {"Award", "itemId2", "Item"},
    {"Award", "itemId3", "Item"},
    {"Award", "itemId4", "Item"},
    {"Award", "itemId5", "Item"},
    {"Award", "itemId6", "Item"},
    {"BattleChat", "leftSkin", "HeroSkin"},
    {"BattleChat", "rightSkin", "HeroSkin"},
    {"BattleChat", "skinID1", "HeroSkin"},
    {"BattleChat", "skinID2", "HeroSkin"},
    {"BattleScene", "audio_id", "Audio"},
    {"CareerTask", "chapterName", "Language"},
    {"CareerTask", "taskID1", "Task"},
    {"CareerTask", "taskID2", "Task"},
    {"CareerTask", "taskID3", "Task"},
    {"CareerTask", "taskID4", "Task"},
    {"Dialog", "nextID", "Dialog"},
    {"Dialog", "option1", "Dialog"},
    {"Dialog", "option2", "Dialog"},
    {"Dialog", "option3", "Dialog"},
    {"Discount", "award", "Award"},
    {"Discount", "buyParam", "Recharge", "buyType=1"},
    {"Discount", "needBoughtDiscountId", "Discount"},
    {"Discount", "nextDiscountId", "Discount"},
    {"DrawShop", "drawConsumeId", "Item"},
    {"DrawShop", "drawGiftAwards", "Award"},
    {"DrawShop", "drawItemPriceType", "Item"},
    {"DrawShop", "drawsGiftAward", "Award"},
    {"DrawShop", "singDrawConsumeId", "Item"},
    {"DrawShop", "singDrawGiftAward", "Award"},
    {"DrawShop", "upGoldList", "Item"},
    {"DrawShop", "upItems", "Item"},
    {"DuelModeRankReward", "award", "Award"},
    {"EventConfig", "jumpButton", "DrawShop"},
    {"EventConfig", "taskID", "Task"},
    {"FlashCard", "cardId", "Item"},
    {"GlobalConfig", "value", "Award", "id=CallUpAward1"},
    {"GlobalConfig", "value", "Award", "id=CallUpAward2"},
    {"GlobalConfig", "value", "Award", "id=CallUpAward3"},
    {"GlobalConfig", "value", "Award", "id=achievementRewardId"},
    {"GlobalConfig", "value", "Award", "id=battleCountAward"},
    {"GlobalConfig", "value", "Award", "id=drawOwnedEquipAward"},
    {"GlobalConfig", "value", "Hero", "id=initTeam"},
    {"GlobalConfig", "value", "Award", "id=returnLoginReward"},
    {"Hero", "derivedSkill", "SkillDefine"},
    {"Hero", "skills", "SkillDefine"},
    {"Hero", "skins", "HeroSkin"},
    {"Hero", "specialState", "SkillState"},
    {"Hero", "talentStoneConsume", "Item"},
    {"HeroLvUp", "hero_id", "Hero"},
    {"HeroSkin", "heroId", "Hero"},
    {"HeroSkin", "itemId", "Item"},
    {"HeroStory", "heroId", "Hero"},
    {"HeroTalent", "derivedSkill", "SkillDefine"},
    {"HeroTalent", "heroId", "Hero"},
    {"HeroTalent", "skill", "SkillDefine"},
    {"Item", "para1", "Hero", "itemType=3"},
    {"Item", "para1", "Equip", "itemType=5"},
    {"Item", "para1", "SkillDefine", "itemType=6"},
    {"Item", "para1", "HeroSkin", "itemType=8"},
    {"Item", "para1", "Emotion", "itemType=10"},
    {"Item", "para1", "Hero", "itemType=12"},
    {"Item", "para1", "CardBack", "itemType=14"},
    {"Item", "para1", "Monument", "itemType=15"},
    {"Item", "para1", "FlashCard", "itemType=16"},
    {"Item", "para1", "Portrait", "itemType=17"},
    {"Item", "para1", "PortraitFrame", "itemType=18"},
    {"Item", "para1", "SelectAward.selectId", "itemType=20"},
    {"Item", "para1", "SelectAward.selectId", "itemType=24"},
    {"NewerLevel", "certainReward", "Award"},
    {"NewerLevel", "lineUpEquips", "Equip"},
    {"NewerLevel", "lineUpHeroes", "Hero"},
    {"NewerLevel", "lineUpItems", "Item"},
    {"NewerLevel", "npcId", "ArenaNPC"},
    {"OfficialCircle", "portrait", "Portrait"},
    {"OfficialCircle", "portraitFrame", "PortraitFrame"},
    {"PeakAward", "award", "Award"},
    {"PeakAward", "award1", "Award"},
    {"PeakAward", "award2", "Award"},
    {"PeakAward", "selectAward", "SelectAward.selectId"},
    {"PlayerLevel", "unlockBattleItem", "Item"},
    {"RankReward", "award", "Award"},
    {"RankReward", "rankId", "Rank"},
    {"SelectAward", "itemId", "Item"},
    {"Shop", "buyNeedItemId", "Item"},
    {"Shop", "commonAwardIds", "Award"},
    {"Shop", "emojiTransItemId", "Item"},
    {"Shop", "specialAwardIds", "Award"},
    {"SignInReward", "award", "Award"},
    {"SkillDefine", "keyWords", "KeyWord"},
    {"SkillDefine", "owner", "Hero"},
    {"SkillEffect", "para3", "SkillState"},
};

// Settings that the game cannot do without, and what they must be.
enum class Setting { Whole, Number, Numbers, Text };
// Each name is the key of a GlobalConfig row whose value field has to pass Fits with the kind
// beside it; CheckSettings reports a missing row too.
constexpr std::pair<std::string_view, Setting> kSettings[] = {
    {"socketConnTimeout", Setting::Whole},
    {"socketRecvTimeout", Setting::Whole},
    {"heartbeatFrequency", Setting::Whole},
    {"reconnectHeartbeatNum", Setting::Whole},
    {"weakNetWorkNum", Setting::Whole},
    {"applicationPauseTime", Setting::Whole},
    {"maxReconnectNum", Setting::Whole},
    {"maxReconnectTime", Setting::Whole},
    {"version", Setting::Text},
    {"supportLang", Setting::Text},
    {"loadTime", Setting::Number},
    {"showCommonLoadingTime", Setting::Number},
    {"dustEffect", Setting::Numbers},
    {"tiredRound", Setting::Whole},
    {"cardsNowMaxNum", Setting::Whole},
    {"maxShowRoundTime", Setting::Whole},
    {"atkNowRatio", Setting::Number},
    {"totalVictoryRound", Setting::Numbers},
    {"voiceUnlockStars", Setting::Numbers},
};

// Judges by characters, without converting: Whole takes digits only, so "-5" and "3.0" fail;
// Number also takes '.' and '-', and Numbers adds ';' for lists such as "5;10.5". Empty text never
// fits.
bool Fits(Setting kind, const std::string& text) {
  if (kind == Setting::Text) return !text.empty();
  constexpr std::string_view kDigits = "0123456789";
  const bool numbers = kind == Setting::Numbers;
  if (text.empty() || text.find_first_not_of(numbers ? "0123456789.;-" : "0123456789.-") != text.npos)
    return false;
  if (kind == Setting::Whole) return text.find_first_not_of(kDigits) == text.npos;
  return text.find_first_of(kDigits) != text.npos;
}

using Names = std::set<std::string, std::less<>>;

/// The keys of a table's rows, or the values of one of its fields.
Names RowsOf(const AssetTree& assets, std::string_view target) {
  Names rows;
  // "SelectAward.selectId" splits into the table SelectAward and the field selectId. A plain
  // "Item" leaves the field empty; the limit with min is needed there, because substr throws when
  // its start is past the end.
  const std::string_view table = target.substr(0, target.find('.'));
  const std::string_view field = target.substr(std::min(table.size() + 1, target.size()));
  // Without such a table the set stays empty, and then each key looked up in it counts as missing.
  if (const Asset* asset = assets.Find("Assets/HotRes/Cfg/Cfg_" + std::string(table) + "_Json.json")) {
    TableReader reader(asset->bytes);
    for (TableValue value; reader.Next(value);) {
      if (field.empty())
        rows.emplace(value.record);
      else if (value.field == field)
        rows.emplace(value.value);
    }
  }
  return rows;
}

// The constructor collects the names of the files first, so a template may name one that comes
// later in the tree. Both references must outlive the object, and Run is good for one call, since
// it moves the result out.
class Checker {
 public:
  Checker(const AssetTree& assets, Faults& faults)
      : assets_(assets),
        faults_(faults),
        texts_(RowsOf(assets, "Language")),
        voices_(RowsOf(assets, "LanguageVoice")),
        sounds_(RowsOf(assets, "Audio")) {
    for (const auto& [path, asset] : assets.All()) {
      // Fonts go in as lower case, the others as their keys stand, and CheckNames compares
      // exactly: the case of a name in a template matters.
      if (asset.EndsWith(".ttf") || asset.EndsWith(".otf")) fonts_.insert(Lower(asset.key));
      if (asset.EndsWith(".png")) pictures_.insert(asset.key);
      if (asset.EndsWith(".prefab")) templates_.insert(asset.key);
      if (asset.EndsWith(".anim")) animations_.insert(asset.key);
    }
  }

  Uses Run() {
    // The nodes and names in styles_ point into these documents, so they have to live until the
    // templates below are done. Handles of pugixml to elements stay valid when the growing vector
    // moves a document.
    std::vector<pugi::xml_document> themes;  // keeps the styles
    for (const auto& [path, asset] : assets_.All()) {
      if (!asset.EndsWith(".theme")) continue;
      CheckNames(asset);
      // When two themes give a style of the same name, the later one replaces the earlier.
      for (const pugi::xml_node& style :
           themes.emplace_back(Read(asset)).document_element().children("style"))
        styles_[style.attribute("name").value()] = style;
    }
    for (const auto& [path, asset] : assets_.All()) {
      if (asset.EndsWith(".prefab")) {
        CheckNames(asset);
        std::set<std::string_view> styles;
        AddUses(Read(asset), uses_[path], styles);
      }
      if (asset.EndsWith(".json")) CheckTable(asset);
      if (asset.EndsWith(".bank")) CheckBank(asset);
      if (asset.EndsWith(".anim")) CheckAnimation(asset);
      if (asset.EndsWith(".film")) CheckFilm(asset);
    }
    return std::move(uses_);
  }

 private:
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

  pugi::xml_document Read(const Asset& asset) {
    pugi::xml_document document;
    // A parse error becomes a fault at the line of its offset, but the document is returned all
    // the same: callers go on with the part that pugixml read before the error.
    const pugi::xml_parse_result result = document.load_buffer(asset.bytes.data(), asset.bytes.size());
    if (!result)
      faults_.Add(asset.source.string(), LineAt(asset.bytes, static_cast<std::size_t>(result.offset)),
                  result.description());
    CheckAttributes(asset, document);
    return document;
  }

  /// One that stands twice is read once, and nobody knows which.
  void CheckAttributes(const Asset& asset, const pugi::xml_node& node) {
    // Looking up by name gives the first attribute, so a later one of the same name is not equal
    // to it: in a="1" b="2" a="3" only the third is reported. The line is that of the element.
    for (const pugi::xml_attribute& attribute : node.attributes())
      if (node.attribute(attribute.name()) != attribute)
        faults_.Add(asset.source.string(), LineAt(asset.bytes, static_cast<std::size_t>(node.offset_debug())),
                    node.name() + std::string(" has two attributes ") + attribute.name());
    for (const pugi::xml_node& child : node.children()) CheckAttributes(asset, child);
  }

  /// The pictures, templates and animations that the attributes of a template name, and those of its styles.
  void AddUses(const pugi::xml_node& node, std::vector<std::string>& uses,
               std::set<std::string_view>& styles) {
    // Follows a style the first time that it comes up. It is marked before the recursion, so
    // styles that name each other as base do not loop forever.
    const auto add_style = [&](std::string_view name) {
      const auto style = styles_.find(name);
      if (style != styles_.end() && styles.insert(style->first).second) AddUses(style->second, uses, styles);
    };
    // The name of an element works as a style too: a button element takes in the style called
    // button if there is one.
    add_style(node.name());
    for (const pugi::xml_attribute& attribute : node.attributes()) {
      const std::string_view name = attribute.name();
      // Walks the words between spaces. Each attribute is looked at, whatever its name, so a word
      // that happens to be the key of a picture counts as a use.
      for (std::string_view words = attribute.value(); !words.empty();) {
        const std::string_view word = words.substr(0, words.find(' '));
        words.remove_prefix(std::min(word.size() + 1, words.size()));
        if (name == "style" || name == "base") add_style(word);
        // What follows a '|' is not part of the key: "icon.coin|2" looks up icon.coin. Unknown
        // words are skipped here, as CheckNames reports the missing names.
        const Asset* asset = assets_.FindKey(word.substr(0, word.find('|')));
        if (asset && (asset->EndsWith(".png") || asset->EndsWith(".prefab") || asset->EndsWith(".anim")))
          uses.push_back(asset->path);
      }
    }
    for (const pugi::xml_node& child : node.children()) AddUses(child, uses, styles);
  }

  void CheckAnimation(const Asset& asset) {
    engine::AnimationPtr animation;
    Recorded([&] { animation = engine::Animation::Parse(asset.bytes, asset.source.string()); });
    if (!animation) return;
    Read(asset);  // for its attributes
    for (const auto& state : animation->states) {
      for (const auto& track : state.tracks) {
        // Pictures are looked for in sprite tracks alone, at each of their times. The key must
        // lead to a .png; a file of another kind counts as missing.
        if (track.property != "sprite") continue;
        for (const auto& [time, sprite] : track.texts) {
          const Asset* picture = assets_.FindKey(sprite.substr(0, sprite.find('|')));
          if (picture && picture->EndsWith(".png"))
            uses_[asset.path].push_back(picture->path);
          else
            Miss(asset, "picture", sprite);
        }
      }
    }
  }

  /// At the first place that names it.
  void Miss(const Asset& asset, const std::string& what, const std::string& name) {
    faults_.Add(asset.source.string(), LineAt(asset.bytes, asset.bytes.find(name)),
                "there is no " + what + " \"" + name + '"');
  }

  /// text="@mail_delete" names a row of the language table, SoundKey="Btn001" one of the sounds, and
  /// font="display", sprite="icon.coin" and the like a file.
  void CheckNames(const Asset& asset) {
    // The marks are searched as plain text, so sprite=" also matches the end of a longer attribute
    // name such as icon_sprite=". The first mark takes the value of any attribute that begins with
    // '@'.
    CheckNames(asset, "=\"@", texts_, "text");
    CheckNames(asset, "SoundKey=\"", sounds_, "sound");
    CheckNames(asset, "font=\"", fonts_, "font");
    CheckNames(asset, "sprite=\"", pictures_, "picture");
    CheckNames(asset, "template=\"", templates_, "template");
    CheckNames(asset, "animation=\"", animations_, "animation");
  }

  void CheckNames(const Asset& asset, std::string_view mark, const Names& names, std::string_view what) {
    // A key ends at the quote or at '|', so "icon.coin|2" is checked as icon.coin; if neither
    // follows, it ends with the file. An empty key names nothing and passes.
    for (std::size_t at = 0; (at = asset.bytes.find(mark, at)) != std::string::npos;) {
      at += mark.size();
      const std::string_view key(asset.bytes.data() + at,
                                 std::min(asset.bytes.find_first_of("\"|", at), asset.bytes.size()) - at);
      if (!key.empty() && !names.contains(key)) {
        faults_.Add(asset.source.string(), LineAt(asset.bytes, at),
                    "there is no " + std::string(what) + " \"" + std::string(key) + '"');
      }
    }
  }

  void CheckTable(const Asset& table) {
    if (!CheckSyntax(table, faults_)) return;
    std::vector<const RowReference*> references;  // of this table
    for (const RowReference& reference : kRows) {
      // Compares the whole file name, so the references of Hero do not reach HeroSkin; those
      // without a table apply everywhere. The name is lowered because the paths it is held against
      // are in lower case.
      const std::string name = "/cfg_" + Lower(reference.table) + "_json.json";
      if (reference.table.empty() || table.path.ends_with(name)) references.push_back(&reference);
    }
    // Holds one whole row, because a condition may depend on a field that comes after the one to
    // check, such as itemType after para1.
    std::vector<TableValue> row;
    const auto check_row = [&] {
      for (const TableValue& value : row) {
        for (const RowReference* reference : references) {
          if (reference->field == value.field && Meets(row, reference->condition))
            CheckKeys(table, value, reference->target);
        }
      }
      row.clear();
    };
    if (table.path.ends_with("/cfg_globalconfig_json.json")) CheckSettings(table);
    if (table.path.ends_with("/cfg_rank_json.json")) CheckRanks(table);
    if (table.path.ends_with("/cfg_skilldefine_json.json")) CheckCards(table);
    TableReader reader(table.bytes);
    for (TableValue value; reader.Next(value);) {
      if (value.is_text && !value.value.empty() && !IsKnown(value)) {
        faults_.Add(table.source.string(), value.line,
                    "row " + std::string(value.record) + ", " + std::string(value.field) +
                        ": there is no \"" + std::string(value.value) + '"');
      }
      // A new key ends the row before it, so the values of a row have to come together. The last
      // row has no successor and is checked after the loop.
      if (!row.empty() && row.back().record != value.record) check_row();
      row.push_back(value);
    }
    check_row();
  }

  void CheckSettings(const Asset& table) {
    if (table.source.extension() != ".json") return;  // the empty one that stands for a table without a file
    std::map<std::string, std::pair<std::string, std::size_t>, std::less<>> given;
    TableReader reader(table.bytes);
    for (TableValue value; reader.Next(value);)
      if (value.field == "value") given[std::string(value.record)] = {std::string(value.value), value.line};
    for (const auto& [name, kind] : kSettings) {
      const auto found = given.find(name);
      if (found == given.end())
        faults_.Add(table.source.string(), 1, "the setting " + std::string(name) + " is missing");
      else if (!Fits(kind, found->second.first))
        faults_.Add(table.source.string(), found->second.second,
                    "\"" + found->second.first + "\" does not fit the setting " + std::string(name));
    }
  }

  /// The game takes the last rank that a player has the points for: within a ladder each wants more than the
  /// last.
  void CheckRanks(const Asset& table) {
    struct Rank {
      std::string record;
      std::size_t line = 0;
      int mode = 0, points = 0;
    };
    std::vector<Rank> ranks;
    TableReader reader(table.bytes);
    for (TableValue value; reader.Next(value);) {
      if (ranks.empty() || ranks.back().record != value.record)
        ranks.push_back({std::string(value.record), value.line});
      if (value.field == "mods") ranks.back().mode = std::atoi(std::string(value.value).c_str());
      if (value.field == "totalPoint") ranks.back().points = std::atoi(std::string(value.value).c_str());
    }
    std::map<int, int> reached;  // by ladder
    // Ladders may be mixed in the table, since each mode has its own last value. Points of 0, 100,
    // 100 within one mode report the third. The value is stored after a fault as well: in 0, 100,
    // 50, 60 only 50 is reported, because 60 is above the rank right before it.
    for (const Rank& rank : ranks) {
      const auto before = reached.find(rank.mode);
      if (before != reached.end() && rank.points <= before->second)
        faults_.Add(table.source.string(), rank.line,
                    "row " + rank.record + ": its totalPoint is not above that of the rank before it");
      reached[rank.mode] = rank.points;
    }
  }

  /// What a card does, step by step, are rows of their own. One without any stops the servers in the first
  /// battle.
  void CheckCards(const Asset& table) {
    // A step's key is the card's key with a number behind it, so card 1001 needs row 10011. Only
    // the first step is looked for.
    const Names steps = RowsOf(assets_, "SkillEffect");
    std::string_view last;
    TableReader reader(table.bytes);
    for (TableValue value; reader.Next(value);) {
      // The exchange stores the new key and gives back the old one, so the check runs at the first
      // value of each row and skips the rest.
      if (std::exchange(last, value.record) == value.record) continue;
      const std::string first = std::string(value.record) + '1';
      if (!steps.contains(first))
        faults_.Add(table.source.string(), value.line,
                    "row " + std::string(value.record) + ": this card does nothing; its first step, row " +
                        first + " of Cfg_SkillEffect_Json.json, is missing");
    }
  }

  /// Whether a row says "field=value".
  static bool Meets(const std::vector<TableValue>& row, std::string_view condition) {
    // "itemType=3" is met by a row that has a field itemType with the value 3, compared as text.
    // An empty condition is met by each row, before the position of '=' is used.
    const std::size_t equals = condition.find('=');
    return condition.empty() || std::ranges::any_of(row, [&](const TableValue& value) {
             return value.field == condition.substr(0, equals) && value.value == condition.substr(equals + 1);
           });
  }

  /// Whether a text names nothing, or something that exists.
  bool IsKnown(const TableValue& value) const {
    // The ending sends a key to the voices, while _language may stand anywhere in the field name,
    // so numbered fields are covered too.
    if (value.field.ends_with("_vlanguage")) return voices_.contains(value.value);
    if (value.field.find("_language") != value.field.npos) return texts_.contains(value.value);
    // 14 is the length of "assets/hotres/". A text that does not begin with it, in whatever case,
    // is taken as plain words and passes.
    if (!Lower(value.value.substr(0, 14)).starts_with("assets/hotres/")) return true;
    // An event of a sound bank, or one of several pictures.
    const std::string_view path = value.value.substr(0, value.value.find_first_of("@|"));
    if (const Asset* asset = assets_.Find(path)) {
      // For a bank the part from '@' on names the event, which has to stand in its bytes with a
      // space after it: "@event:hit" looks for "event:hit ", so a line for event:hit2 does not
      // pass for it.
      const std::string_view event = value.value.substr(path.size());
      return !event.starts_with('@') ||
             asset->bytes.find(std::string(event.substr(1)) + ' ') != std::string::npos;
    }
    // A hero's model stands for its poses.
    constexpr std::string_view kModel = "Bip.prefab";
    // FoxBip.prefab passes if FoxIdle.png lies in the same folder, even though the model itself
    // was not found.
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
      // Drops what follows a '#'. Lines whose first word does not begin with event: are passed
      // over, but still counted for the line number.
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

  void CheckFilm(const Asset& film) {
    engine::VideoClipPtr clip;
    Recorded([&] { clip = engine::VideoClip::Parse(film.bytes, film.source.string()); });
    if (!clip) return;
    // A film without a sound is fine. For the sound and the pictures any file with that key is
    // enough, and unlike those of animations they are not added to the uses.
    if (!clip->sound.empty() && !assets_.FindKey(clip->sound)) Miss(film, "sound", clip->sound);
    for (const auto& shot : clip->shots)
      if (!assets_.FindKey(shot.picture)) Miss(film, "picture", shot.picture);
  }

  void CheckKeys(const Asset& table, const TableValue& value, std::string_view target) {
    // Each target is read once and kept, as many fields share one. The views used as keys point at
    // the literals of kRows, which live as long as the program.
    const auto [place, is_new] = rows_.try_emplace(target);
    if (is_new) place->second = RowsOf(assets_, target);
    // A value may be a list: of "12;0;;40" only 12 and 40 are looked up, as 0, -1 and empty parts
    // mean none. Each missing key gets its own fault.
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
  const Names texts_, voices_, sounds_;
  Names fonts_, pictures_, templates_, animations_;
  std::map<std::string_view, Names> rows_;
  // Valid only during Run: keys and nodes point into its themes.
  std::map<std::string_view, pugi::xml_node> styles_;  // of the theme
  Uses uses_;
};

}  // namespace

Uses CheckReferences(const AssetTree& assets, Faults& faults) {
  return Checker(assets, faults).Run();
}

}  // namespace pack
