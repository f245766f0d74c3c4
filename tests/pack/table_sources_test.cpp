/*
 * Writes small table sources into a folder of their own, turns them into the game's tables with
 * WriteOutTables and compares the resulting JSON, texts and faults with what is expected. Actors
 * runs the whole path for one source and leaves its tree and its faults behind, so Texts and
 * Faults speak of the latest call. Files in the folder stay until the test ends, so a texts file
 * written once serves the later sources too.
 */
#include "tools/pack/table_sources.h"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/core/describe.h"

namespace pack {
namespace {

namespace fs = std::filesystem;

// The expected tables depend on this record: fields that a row lacks are added after its own, in
// the order of FIELDS. Missing numbers are written as 0, while missing texts and lists are left
// out.
struct Cfg_Actor_JsonData {
  int id = 0, level = 0;
  float speed = 0;
  std::string name_language, note;
  std::vector<int> parts;
  DESCRIBE_RECORD(Cfg_Actor_JsonData, FIELDS(id, level, speed, name_language, note, parts))
};
DESCRIBED(Cfg_Actor_JsonData)

class TableSources : public testing::Test {
 protected:
  TableSources() : folder_(fs::path(testing::TempDir()) / "table_sources_test") { fs::remove_all(folder_); }
  ~TableSources() override { fs::remove_all(folder_); }

  void Write(const std::string& file, std::string_view text) {
    fs::create_directories((folder_ / file).parent_path());
    std::ofstream(folder_ / file, std::ios::binary) << text;
  }
  /// The table as the game gets it.
  std::string Actors(std::string_view source) {
    Write("HotRes/Cfg/Cfg_Actor_Json.json", source);
    // A fresh tree and an empty list of faults, or the case before would show in this one.
    assets_ = {};
    faults_ = {};
    assets_.Add(folder_);
    WriteOutTables(assets_, folder_ / "texts", faults_);
    std::string bytes = assets_.Find("Assets/HotRes/Cfg/Cfg_Actor_Json.json")->bytes;
    std::erase(bytes, '\n');
    return bytes;
  }
  std::string Texts() const { return assets_.Find("Assets/HotRes/Cfg/Cfg_Language_Json.json")->bytes; }
  /// Without the folders of the file.
  std::vector<std::string> Faults() const {
    std::vector<std::string> lines;
    // The search for the slash starts at ".json" and goes back, so a slash in the message itself,
    // as in "{0}张 / {1} cards", cuts nothing off.
    for (const std::string& line : faults_.Lines())
      lines.push_back(line.substr(line.rfind('/', line.find(".json")) + 1));
    return lines;
  }

 private:
  fs::path folder_;
  AssetTree assets_;
  pack::Faults faults_;
};

TEST_F(TableSources, BecomeWholeRows) {
  struct Case {
    const char *source, *table;
  };
  // "*" and "8..9*" only give defaults: row 9 does not come into being, and row 8 takes level 5
  // over 1. Two values for a number are the ends of a range, so 10 and 20 over three rows give 10,
  // 15, 20; as many values as rows go one to each. A list field takes its list whole.
  for (const Case& row : {
           Case{R"({"7": {}})", R"({"7":{"id":7,"level":0,"speed":0}})"},
           Case{R"({"7": {"level": 2, "note": 1.5, "parts": [3]}})",
                R"({"7":{"level":2,"note":"1.5","parts":[3],"id":7,"speed":0}})"},
           Case{R"({// "8": {}
                 "*": {"level": 1, "note": "//"}, "7": {"level": 2}})",
                R"({"7":{"level":2,"note":"//","id":7,"speed":0}})"},
           Case{R"({"*": {"level": 1, "speed": 1}, "8..9*": {"level": 5}, "7": {}, "8": {}})",
                R"({"7":{"level":1,"speed":1,"id":7},"8":{"level":5,"speed":1,"id":8}})"},
           Case{R"({"1..3": {"level": [10, 20], "speed": [1, 4, 9]}})",
                R"({"1":{"level":10,"speed":1,"id":1},"2":{"level":15,"speed":4,"id":2},)"
                R"("3":{"level":20,"speed":9,"id":3}})"},
           Case{R"({"10..30+20": {"parts": [1, 2]}})",
                R"({"10":{"parts":[1,2],"id":10,"level":0,"speed":0},)"
                R"("30":{"parts":[1,2],"id":30,"level":0,"speed":0}})"},
           Case{R"({"1204": {"level": "{key%100+1}", "note": "{$part}.{level}.{0}", "$part": "{key/100}"}})",
                R"({"1204":{"level":5,"note":"12.5.{0}","id":1204,"speed":0}})"},
           Case{R"({"1": {"level": "{key+682 months}", "note": "{key+696 months-1}"}})",  // in Greenwich
                R"({"1":{"level":1796083200,"note":"1832975999","id":1,"speed":0}})"},
       }) {
    // For key 1204, key%100+1 is 5 and key/100 is 12. "$part" only helps to build the note and is
    // not written, and "{0}" stays for the game to fill. Months count from the Unix epoch: key 1
    // gives 683 of them, and 697 less one second.
    EXPECT_EQ(Actors(row.source), row.table) << row.source;
    EXPECT_THAT(Faults(), testing::IsEmpty()) << row.source;
  }
}

TEST_F(TableSources, TextsStandWhereTheyBelong) {
  Write("texts/mail.json", R"({"mail_4": ["删除", "Delete"]})");
  EXPECT_EQ(Actors(R"({"7": {"name": ["龙", "Dragon"]}, "8": {"name_language": "mail_4"}})"),
            R"({"7":{"name_language":"Actor_7_name","id":7,"level":0,"speed":0},)"
            R"("8":{"name_language":"mail_4","id":8,"level":0,"speed":0}})");
  // The key of a text is made of table, row and field. The traditional form comes from the
  // simplified one, and Japanese falls back to English.
  EXPECT_EQ(Texts(),
            R"({"Actor_7_name":{"id":"Actor_7_name","zh":"龙","zht":"龍","en":"Dragon","ja":"Dragon"},)"
            R"("mail_4":{"id":"mail_4","zh":"删除","zht":"刪除","en":"Delete","ja":"Delete"}})");
}

TEST_F(TableSources, FaultsAreNamedWithTheirLine) {
  struct Case {
    const char *source, *fault;
  };
  // Clashes only with the name of row 9, in the last case.
  Write("texts/mail.json", R"({"Actor_9_name": ["删除", "Delete"]})");
  for (const Case& row : {
           Case{"{\"7\": {\n\"levl\": 2}}", "Cfg_Actor_Json.json:2: row 7, there is no field levl"},
           Case{"{\"7\": {\"level\": \"two\"}}", "Cfg_Actor_Json.json:1: row 7, level: \"two\" does not fit"},
           Case{"{\n\"*\":\n{\"parts\": 1},\n\"7\": {}}",
                "Cfg_Actor_Json.json:3: row 7, parts: 1 does not fit"},
           Case{"{\"7\": {\"level\": 1},\n\"8\": {\"level\": 1},\n\"7\": {\"level\": 2}}",
                "Cfg_Actor_Json.json:3: row 7, it stands there twice"},
           Case{"{\"7\": {\"name\": [\"{0}张\", \"{1} cards\"]}}",
                "Cfg_Actor_Json.json:1: row 7, the languages take different values: {0}张 / {1} cards"},
           Case{"{\"7\": {\"note\": \"{note}\"}}", "Cfg_Actor_Json.json:1: row 7, this names itself: {note}"},
           Case{"{\n\"1..4\": {\"level\": [1, 2, 3], \"note\": \"{level}\"}}",
                "Cfg_Actor_Json.json:2: row 1..4, level: 3 values for 4 rows"},
           Case{"{\"*\": {\"note\": \"{$part}\", \"$part\": [1, 2, 3]},\n\"1..4\": {}, \"5..8\": {}}",
                "Cfg_Actor_Json.json:1: row 1..4, $part: 3 values for 4 rows"},
           Case{"{\"9\": {\"name\": [\"龙\", \"Dragon\"]}}",
                "mail.json:1: row Actor_9_name, the text Actor_9_name stands there twice"},
       }) {
    Actors(row.source);
    // Exactly one fault for a source: the wrong level does not also blame the note that uses it,
    // and "$part" is named for the first range alone. The line is where the value stands, even if
    // that is in "*".
    EXPECT_THAT(Faults(), testing::ElementsAre(row.fault)) << row.source;
  }
}

}  // namespace
}  // namespace pack
