/*
 * Checks how a one-line battle command is read into a typed object, how $names in its text are
 * filled from a tree of environments, and how the table of heroes and skills is listed. Read()
 * flattens the parser's answer into a short string, so that values, refusals and faults can be
 * compared in one table.
 */
#include "battle/commands/battle_command.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

/// What a command's text is read as, in one line; "-" for no command, "!" for a fault.
std::string Read(std::string_view text) {
  // A lambda cannot name itself, so it is passed in as self to go down into nested groups.
  const auto show = [](const CommandValues& values, auto& self) -> std::string {
    std::string all;
    for (const auto& [name, value] : values) {
      const auto* group = std::get_if<std::shared_ptr<CommandValues>>(&value);
      all += name + (group ? "(" + self(**group, self) + ") " : "=" + value.ToText() + " ");
    }
    return all;
  };
  try {
    const auto command = BattleCommandParse::Parse(text);
    if (!command) return "-";
    const std::string id = std::to_string(static_cast<int>(command->CmdID)) + " ";
    if (const auto* set = dynamic_cast<Cmd::Set*>(command.get())) return id + show(set->EnvVars, show);
    if (const auto* stat = dynamic_cast<Cmd::EventStat*>(command.get()))
      return id + std::to_string(stat->RoleSelf);
    // to_string writes six decimals, so 0.25 comes out as 0.250000 and is cut to four characters.
    if (const auto* value = dynamic_cast<Cmd::EventVal*>(command.get()))
      return id + std::to_string(value->Weight.size()) + " " +
             std::to_string(value->Weight.at("hp")).substr(0, 4);
    if (const auto* effect = dynamic_cast<Cmd::PlayEffect*>(command.get()))
      return id + effect->PlayablePath + " " + show(effect->EnvVars, show);
    return id;
  } catch (const BattleCommandFault&) {
    return "!";
  }
}

TEST(BattleCommands, AreReadFromOneLine) {
  const std::string effect =
      "PLAY_EFFECT PLAYABLE_PATH:a/b:c=d ASSET_PATH:007 ROLE_SELF:1 POS_SCENE:0 POS_SELF:0 CAMERA:0 "
      "POS_OFFSET_X:0 "
      "POS_OFFSET_Y:0.5 POS_OFFSET_Z:1";
  // Of two equal names the first wins, also inside a group. A name is either a value or a group,
  // so G:1 followed by G=a:1 is a fault. Unknown commands give null, known ones with bad arguments
  // throw. Both 1.5 and 2.5 are read as 2.
  const std::pair<std::string, const char*> kTexts[] = {
      {"CMD_FINISH", "9 "},
      {"SET", "0 "},
      {"0 a:1", "0 a=1 "},
      {"cmd_finish", "-"},
      {"10", "-"},
      {"SET \t a:1   a:2 ", "0 a=1 "},
      {"SET G=a:1 G=b:x G=a:3", "0 G(a=1 b=x ) "},
      {"SET G:1 G=a:1", "!"},
      {"SET word", "!"},
      {"EVENT_STAT ROLE_SELF:1.5 ADD_STATUS:0 SUB_STATUS:0", "4 2"},
      {"EVENT_STAT ROLE_SELF:2.5 ADD_STATUS:0 SUB_STATUS:0", "4 2"},
      {"EVENT_STAT ROLE_SELF:x ADD_STATUS:0 SUB_STATUS:0", "!"},
      {"EVENT_STAT ROLE_SELF:1", "!"},
      {"EVENT_VAL ROLE_SELF:2 WEIGHT=hp:0.25 WEIGHT=atk:1", "6 2 0.25"},
      {effect, "3 a/b:c=d "},
      {effect + " SET=speed:2", "3 a/b:c=d speed=2 "},
      {effect + " SET:2", "!"},
  };
  for (const auto& [text, read] : kTexts) EXPECT_EQ(Read(text), read) << text;
}

TEST(BattleCommands, TakeValuesFromTheirEnvironment) {
  BattleEnvTree tree;
  const int root = tree.NewEnv(7), child = tree.NewEnvToParent(tree.NewEnvToParent(root));
  // Found from child, $a leads to $b, which is looked up from child again and gives 5. From root
  // there is no b, so the same text throws.
  tree.Insert(root, "a", std::string("$b"));
  tree.Insert(child, "b", 5);
  // It refers to itself, so building it has to end in a fault and not in an endless loop.
  tree.Insert(root, "ring", std::string("$ring"));
  EXPECT_EQ(tree.AtEnvID(child, "a"), root);
  EXPECT_EQ(tree.AtEnvID(child, "nobody"), -1);
  EXPECT_THROW(tree.Insert(99, "a", 1), BattleCommandFault);
  EXPECT_EQ(BattleCommandBuild::Build(tree, child, "ROLE_SELF:$a CAMERA:0"), "ROLE_SELF:5 CAMERA:0");
  EXPECT_THROW(BattleCommandBuild::Build(tree, root, "ROLE_SELF:$a"), BattleCommandFault);
  EXPECT_THROW(BattleCommandBuild::Build(tree, root, "$ring"), BattleCommandFault);

  // The two rows of 1001 are joined to 5, 6 and 8. Skill 6 stands under both heroes but is listed
  // for 1001 alone, which leaves 7 for 1002.
  BattleCommandTemp::Init({{1, "1001", {{5, "s", "b"}, {6}}}, {2, "1002", {{6}, {7}}}, {3, "1001", {{8}}}});
  EXPECT_EQ(BattleCommandTemp::GetHeroIds(), (std::vector<std::string>{"1001", "1002"}));
  EXPECT_EQ(BattleCommandTemp::GetHeroSkills("1001"), (std::vector{5, 6, 8}));
  EXPECT_EQ(BattleCommandTemp::GetHeroSkills("1002"), (std::vector{7}));
}

}  // namespace
}  // namespace Game
