/*
 * Turns lines of battle script into typed command objects and keeps the variables that the lines
 * may name. BattleCommandBuild replaces each $name with a value looked up through BattleEnvTree.
 * BattleCommandParse takes a line's first word, finds its row in kCommands, and lets the row's
 * reader move the attributes parsed by BattleDSLParse into the record. BattleCommandTemp holds
 * each hero's skills with their two command texts. Attributes that do not fit raise
 * BattleCommandFault, while an unknown command word gives null.
 */
#include "battle/commands/battle_command.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>

#include "battle/commands/battle_scene_info.h"
#include "foundation/singleton.h"

namespace Game {

namespace {

// Bounds the replacing in Build, where a value that names itself would go on for ever.
constexpr int kMostReplacements = 1000;

// Takes the whole text or nothing: 12 is read, 12a and an empty text fail. from_chars refuses a
// leading plus, so that is cut off first.
template <class T>
bool ReadNumber(std::string_view text, T& out) {
  if (text.starts_with('+')) text.remove_prefix(1);
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), out);
  return error == std::errc() && end == text.data() + text.size() && !text.empty();
}

// A group passes only where a CommandValue is wanted, which takes anything as it is; for every
// other type it is a fault.
template <class T>
T Convert(const CommandValue& value, std::string_view name) {
  if constexpr (std::is_same_v<T, CommandValue>) {
    return value;
  } else {
    if (!std::holds_alternative<std::shared_ptr<CommandValues>>(value)) {
      if constexpr (std::is_same_v<T, std::string>) return value.ToText();
      const auto* whole = std::get_if<int32_t>(&value);
      const auto* broken = std::get_if<float>(&value);
      const auto* text = std::get_if<std::string>(&value);
      if constexpr (std::is_same_v<T, int>) {
        if (whole) return *whole;
        // Rounds, by default with ties to the even number: 2.6 gives 3 and 2.5 gives 2. The bound
        // keeps out values too large for an int, whose cast would be undefined.
        if (broken && std::abs(*broken) < 2147483648.0f) return static_cast<int>(std::nearbyint(*broken));
      } else if constexpr (std::is_same_v<T, float>) {
        if (whole) return static_cast<float>(*whole);
        if (broken) return *broken;
      }
      if constexpr (!std::is_same_v<T, std::string>)
        if (T number{}; text && ReadNumber(*text, number)) return number;
    }
    throw BattleCommandFault(fmt::format("{} cannot be read", name));
  }
}

/// What a command's text gives its record.
struct Attributes {
  CommandValues values;

  template <class T>
  void Check(std::string_view name, T& to) const {
    // Every name a reader asks for here must be in the line; names that no reader asks for are
    // passed over in silence.
    const auto found = values.find(name);
    if (found == values.end()) throw BattleCommandFault(fmt::format("{} is missing", name));
    to = Convert<T>(found->second, name);
  }
  template <class Map>
  void CheckDict(std::string_view name, Map& to) const {
    const auto found = values.find(name);
    // An absent group is allowed and leaves the map as it was, unlike in Check.
    if (found == values.end()) return;
    const auto* group = std::get_if<std::shared_ptr<CommandValues>>(&found->second);
    if (!group) throw BattleCommandFault(fmt::format("{} is no group", name));
    for (const auto& [key, value] : **group) to.emplace(key, Convert<typename Map::mapped_type>(value, key));
  }
};

// A plain function pointer, which the readers in kCommands can become because they capture
// nothing.
template <class C>
using Reader = void (*)(const Attributes&, C&);

template <class C>
std::unique_ptr<Cmd::Base> Make(const Attributes& from, Reader<C> read) {
  auto made = std::make_unique<C>();
  read(from, *made);
  return made;
}

template <class P>
void Offsets(const Attributes& from, P& to) {
  from.Check("POS_OFFSET_X", to.PosOffsetX);
  from.Check("POS_OFFSET_Y", to.PosOffsetY);
  from.Check("POS_OFFSET_Z", to.PosOffsetZ);
}

struct Row {
  std::string_view word;
  std::unique_ptr<Cmd::Base> (*make)(const Attributes&);
};
// In the order of ECmd.
constexpr Row kCommands[] = {
    {"SET",
     [](const Attributes& all) {
       // SET takes whatever names it is given, so nothing is checked and a line without attributes
       // makes an empty set.
       return Make<Cmd::Set>(all, [](auto& from, auto& to) { to.EnvVars = from.values; });
     }},
    {"BEHAVIOR_EFFECT",
     [](const Attributes& all) {
       return Make<Cmd::BehaviorEffect>(all, [](auto& from, auto& to) {
         from.Check("PLAYABLE_PATH", to.PlayablePath);
         from.Check("ASSET_PATH", to.AssetPath);
         from.Check("ROLE_SELF", to.RoleSelf);
         from.Check("CAMERA", to.Camera);
         from.CheckDict("SET", to.EnvVars);
       });
     }},
    {"BEHAVIOR_ACTION",
     [](const Attributes& all) {
       return Make<Cmd::BehavitorAction>(all, [](auto& from, auto& to) {
         from.Check("ROLE_SELF", to.RoleSelf);
         from.Check("ASSET_PATH", to.AssetPath);
         from.Check("ROLE_ACTION", to.RoleAction);
         from.Check("PLAYABLE_PATH", to.PlayablePath);
       });
     }},
    {"PLAY_EFFECT",
     [](const Attributes& all) {
       return Make<Cmd::PlayEffect>(all, [](auto& from, auto& to) {
         from.Check("PLAYABLE_PATH", to.PlayablePath);
         Offsets(from, to);
         from.Check("ASSET_PATH", to.AssetPath);
         from.Check("ROLE_SELF", to.RoleSelf);
         from.Check("POS_SCENE", to.PosScene);
         from.Check("POS_SELF", to.PosSelf);
         from.Check("CAMERA", to.Camera);
         from.CheckDict("SET", to.EnvVars);
       });
     }},
    {"EVENT_STAT",
     [](const Attributes& all) {
       return Make<Cmd::EventStat>(all, [](auto& from, auto& to) {
         from.Check("ROLE_SELF", to.RoleSelf);
         from.Check("ADD_STATUS", to.AddStatus);
         from.Check("SUB_STATUS", to.SubStatus);
       });
     }},
    {"EVENT_MOV",
     [](const Attributes& all) {
       return Make<Cmd::EventMov>(all, [](auto& from, auto& to) {
         from.Check("TIME_MOV", to.TimeMov);
         from.Check("BONE_PATH", to.BonePath);
         from.Check("ROLE_SELF", to.RoleSelf);
         from.Check("POS_SCENE", to.PosScene);
         from.Check("POS_TARGET", to.PosTarget);
         from.Check("ROLE_TARGET", to.RoleTarget);
         Offsets(from, to);
       });
     }},
    {"EVENT_VAL",
     [](const Attributes& all) {
       return Make<Cmd::EventVal>(all, [](auto& from, auto& to) {
         from.Check("ROLE_SELF", to.RoleSelf);
         from.CheckDict("WEIGHT", to.Weight);
       });
     }},
    {"ROLE_SHOW",
     [](const Attributes& all) {
       return Make<Cmd::ShowHide>(all, [](auto& from, auto& to) {
         from.Check("SHOW_OPT", to.ShowOpt);
         from.Check("ROLE_SELF", to.RoleSelf);
         from.Check("BONE_PATH", to.BonePath);
       });
     }},
    {"ADD_NODE",
     [](const Attributes& all) {
       return Make<Cmd::AddNode>(all, [](auto& from, auto& to) {
         from.Check("ROLE_SELF", to.RoleSelf);
         from.Check("BONE_PATH", to.BonePath);
         from.Check("ASSET_PATH", to.AssetPath);
         from.Check("NODE_TAG", to.NodeTag);
         from.Check("NODE_OPT", to.NodeOpt);
       });
     }},
    {"CMD_FINISH", [](const Attributes& all) { return Make<Cmd::Base>(all, [](auto&, auto&) {}); }},
};

// Cuts at the first colon, so A:b:c gives A the text b:c. emplace keeps the first value when a
// name comes twice.
void ParseOneToOne(std::string_view token, CommandValues& to) {
  const size_t colon = token.find(':');
  if (colon == token.npos) throw BattleCommandFault(fmt::format("{} has no value", token));
  to.emplace(token.substr(0, colon), BattleDSLParse::ParseValue(token.substr(colon + 1)));
}

// Tokens of the same group add up: WEIGHT=a:1 WEIGHT=b:2 make one WEIGHT with a and b, because
// emplace returns the group that is there already. If the name holds a plain value instead, it is
// a fault.
void ParseOneToMul(std::string_view token, CommandValues& to) {
  const size_t equals = token.find('=');
  const auto [group, added] =
      to.emplace(token.substr(0, equals), CommandValue(std::make_shared<CommandValues>()));
  const auto* values = std::get_if<std::shared_ptr<CommandValues>>(&group->second);
  if (!values) throw BattleCommandFault(fmt::format("{} has a value already", group->first));
  ParseOneToOne(token.substr(equals + 1), **values);
}

}  // namespace

std::string CommandValue::ToText() const {
  if (const auto* whole = std::get_if<int32_t>(this)) return std::to_string(*whole);
  if (const auto* broken = std::get_if<float>(this)) return fmt::format("{}", *broken);
  const auto* text = std::get_if<std::string>(this);
  // A group has no text form and gives an empty one.
  return text ? *text : "";
}

// ---------------------------------------------------------------- environments

int BattleEnvTree::NewEnv(int envID) {
  // An environment that exists already keeps its values and its parent.
  envs_.try_emplace(envID);
  return envID;
}

int BattleEnvTree::NewEnvToParent(int parentID) {
  // NewEnv takes numbers chosen by the caller, so those in use are skipped.
  do ++last_;
  while (envs_.contains(last_));
  envs_[last_].Parent = parentID;
  return last_;
}

const BattleEnvTree::Env* BattleEnvTree::Query(int envID) const {
  const auto found = envs_.find(envID);
  return found == envs_.end() ? nullptr : &found->second;
}

void BattleEnvTree::Insert(int envID, std::string_view key, CommandValue value) {
  const auto found = envs_.find(envID);
  // Environments are not made on the way: the number must exist. A key set again gets the new
  // value.
  if (found == envs_.end()) throw BattleCommandFault(fmt::format("there is no environment {}", envID));
  found->second.Values.insert_or_assign(std::string(key), std::move(value));
}

// Climbs from an environment to its parents until one holds the key, so inner values hide outer
// ones. If none does, it returns the number where the climb stopped, so the result alone proves
// nothing; AtValue looks again.
int BattleEnvTree::AtEnvID(int envID, std::string_view key) const {
  size_t steps = 0;  // parents may form a ring
  for (const Env* env = Query(envID); env && !env->Values.contains(key) && steps++ < envs_.size();
       env = Query(envID))
    envID = env->Parent;
  return envID;
}

const CommandValue* BattleEnvTree::AtValue(int envID, std::string_view key) const {
  const Env* env = Query(AtEnvID(envID, key));
  const auto found = env ? env->Values.find(key) : CommandValues::const_iterator();
  return env && found != env->Values.end() ? &found->second : nullptr;
}

// ---------------------------------------------------------------- text

CommandValue BattleDSLParse::ParseValue(std::string_view text) {
  // The order matters: 5 becomes a whole number, 5.0 and 3000000000, too large for 32 bits, become
  // floats, and the rest stays text. from_chars also reads nan and inf; isfinite leaves those as
  // text.
  if (int32_t number = 0; ReadNumber(text, number)) return number;
  if (float number = 0; ReadNumber(text, number) && std::isfinite(number)) return number;
  return std::string(text);
}

CommandValues BattleDSLParse::Parse(std::string_view attributes) {
  CommandValues values;
  const std::string_view whole = attributes;
  while (true) {
    // Skips spaces and control characters. Without the cast, bytes of UTF-8 would be negative
    // where char is signed, and be skipped too.
    const auto start =
        std::ranges::find_if(attributes, [](char c) { return static_cast<unsigned char>(c) > ' '; });
    attributes.remove_prefix(static_cast<size_t>(start - attributes.begin()));
    if (attributes.empty()) return values;
    const std::string_view token = attributes.substr(0, attributes.find(' '));
    attributes.remove_prefix(token.size());
    const size_t colon = token.find(':'), equals = token.find('=');
    // find gives npos, the largest value, for what is missing, so one comparison is enough: A=b:1
    // is a group, while A:x=1 is a plain value, since its colon comes first.
    if (equals < colon)
      ParseOneToMul(token, values);
    else if (colon != token.npos)
      ParseOneToOne(token, values);
    else
      throw BattleCommandFault(fmt::format("命令异常: {0}", whole));
  }
}

std::unique_ptr<Cmd::Base> BattleCommandParse::Parse(std::string_view fullCommand) {
  const std::string_view word = fullCommand.substr(0, fullCommand.find(' '));
  auto row = std::ranges::find(kCommands, word, &Row::word);
  // A line may give its command by number as well: 3 stands for PLAY_EFFECT, the row with that
  // index.
  if (int number = 0; row == std::end(kCommands) && ReadNumber(word, number) && number >= 0 &&
                      number < static_cast<int>(std::size(kCommands)))
    row = std::begin(kCommands) + number;
  if (row == std::end(kCommands)) return nullptr;
  auto command = row->make({BattleDSLParse::Parse(fullCommand.substr(word.size()))});
  // Holds only while the rows stand in the order of ECmd.
  command->CmdID = static_cast<ECmd>(row - std::begin(kCommands));
  return command;
}

// Replaces the first name and searches again from the start, so a value may contain names itself:
// with A as $B and B as 3, X:$A becomes X:$B and then X:3.
std::string BattleCommandBuild::Build(const BattleEnvTree& environments, int envID, std::string command) {
  for (int replaced = 0;; ++replaced) {
    const size_t start = command.find('$');
    if (start == command.npos) return command;
    if (replaced == kMostReplacements) throw BattleCommandFault("a value names itself: " + command);
    // A name runs to the next space or the end of the line, so nothing else may follow it
    // directly.
    const std::string name =
        command.substr(start + 1, std::min(command.find(' ', start), command.size()) - start - 1);
    const CommandValue* value = environments.AtValue(envID, name);
    if (!value) throw BattleCommandFault(fmt::format("命令编译不识别，命令: {0}，属性: {1}", command, name));
    command.replace(start, name.size() + 1, value->ToText());
  }
}

std::string BattleCommandBuild::Build(int envID, std::string command) {
  return Build(Singleton<BattleModel>::Ref().EnvTree, envID, std::move(command));
}

// ---------------------------------------------------------------- templates

void BattleCommandTemp::Init(const std::vector<SlotInfo>& slotInfos) {
  roleIDs_.clear();
  commands_.clear();
  roleCommands_.clear();
  for (const SlotInfo& slot : slotInfos) {
    if (std::ranges::find(roleIDs_, slot.RoleID) == roleIDs_.end()) roleIDs_.push_back(slot.RoleID);
    std::vector<int>& skills = roleCommands_[slot.RoleID];
    // Each skill belongs to the first hero that lists it: a repeated ID changes neither its
    // commands nor any hero's list.
    for (const SkillInfo& skill : slot.Commands)
      if (commands_.try_emplace(skill.ID, std::array{skill.Set, skill.Behavior}).second)
        skills.push_back(skill.ID);
  }
}

std::vector<int> BattleCommandTemp::GetHeroSkills(std::string_view heroID) {
  // Returns a copy; an unknown hero gets an empty list.
  const auto found = roleCommands_.find(heroID);
  return found == roleCommands_.end() ? std::vector<int>() : found->second;
}

}  // namespace Game
