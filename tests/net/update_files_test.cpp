/*
 * Tests the text work behind an update: judging paths, reading the list of bundles, writing and
 * reading the journal of a download, and choosing what is still to be fetched. A list has a header
 * and then one line for each bundle with path, hash, size and checksum; the journal is a single
 * line with a comma after each entry and a last field for done or not. Both readers drop entries
 * whose path leads outside, so many tests simply compare the paths that remain.
 */
#include "net/update_files.h"

#include <gtest/gtest.h>

namespace Game {
namespace {

using FileInfo = DownloadModel::FileInfo;

// Each path is followed by a space, so no files give "" and two give "a b ".
std::string Paths(const FileInfos& files) {
  std::string paths;
  for (const FileInfo& file : files) paths += file.path + " ";
  return paths;
}

TEST(UpdateFiles, PathsStayInsideTheBundleFolder) {
  // Dots count only as a whole step of the path, and .tmp only at the very end, so "a..b" and
  // "x.tmp.bundle" pass.
  for (const char* path : {"Android", "assets/hotres/ui/ui_common.bundle", "a..b", ".hidden", "x.tmp.bundle"})
    EXPECT_TRUE(IsBundlePath(path)) << path;
  // The last names are refused because the updater's own files bear them; "updatefiles" shows that
  // case makes no difference there.
  for (const char* path :
       {"", "/etc/passwd", "..", "../x", "a/../../x", "a/..", "./x", "a//b", "a/", "c:/x", "a\\..\\b", "a\nb",
        "updateFiles", "updatefiles", "updateFiles.tmp", "LastDownloadFileInfo", "a.bundle.tmp"})
    EXPECT_FALSE(IsBundlePath(path)) << path;
}

// The two results are independent: a list cut short is not sound but still yields the lines before
// the cut, and a list with refused paths stays sound without them.
struct ListCase {
  const char* name;
  const char* text;
  bool sound;
  const char* paths;
};
class UpdateListText : public testing::TestWithParam<ListCase> {};
TEST_P(UpdateListText, IsReadAndJudged) {
  const UpdateList list = ReadResVersionFile(GetParam().text);
  EXPECT_EQ(list.sound, GetParam().sound);
  EXPECT_EQ(Paths(list.files), GetParam().paths);
}
INSTANTIATE_TEST_SUITE_P(
    Net, UpdateListText,
    testing::Values(ListCase{"two_bundles", "head\na|h|1|c\nb|h|2|c|more\n", true, "a b "},
                    ListCase{"without_last_line_end", "head\na|h|1|c", true, "a "},
                    ListCase{"with_carriage_returns", "head\r\na|h|1|c\r\n\r\n", true, "a "},
                    ListCase{"nothing_but_its_header", "path|hash|size|md5\n", true, ""},
                    ListCase{"cut_in_a_line", "head\na|h|1|c\nb|h|", false, "a "},
                    ListCase{"empty", "", false, ""},
                    ListCase{"a_web_page", "<html>\n<body>\n</html>", false, ""},
                    ListCase{"a_web_page_of_one_line", "<html>Sign in first</html>", false, ""},
                    ListCase{"paths_that_lead_outside",
                             "head\n../a|h|1|c\nb|h|1|c\n/c|h|1|c\nupdateFiles|h|1|c\n", true, "b "}),
    [](const auto& row) { return row.param.name; });

TEST(UpdateFiles, SizesAreNumbersOrNothing) {
  // A size that cannot be read costs only the number, not the entry, so the three indexes below
  // hold. 3000000000 is above 2147483647 and would not fit a signed 32-bit integer.
  const UpdateList list = ReadResVersionFile("head\na|h|many|c\nb|h|-5|c\nc|h|3000000000|c\n");
  EXPECT_EQ(list.files[0].size, 0);
  EXPECT_EQ(list.files[1].size, 0);
  EXPECT_EQ(list.files[2].size, 3000000000);
}

TEST(UpdateFiles, TheJournalComesBackAsWritten) {
  const FileInfos journal = {{"a.bundle", "h1", "c1", 100, true}, {"b.bundle", "h2", "c2", 200, false}};
  const std::string text = WriteLastDownloadFileInfo(journal);
  EXPECT_EQ(text, "a.bundle|h1|100|c1|1,b.bundle|h2|200|c2|0,");
  EXPECT_EQ(ReadLastDownloadFileInfo(text), journal);
  // Here a bad field costs the whole entry: a has no number as its size, b no valid flag, c no
  // flag at all, and d leads outside. Only e is left.
  EXPECT_EQ(Paths(ReadLastDownloadFileInfo("a|h|x|c|1,b|h|1|c|x,c|h|1|c,../d|h|1|c|0,e|h|1|c|1")), "e ");
}

struct PendingCase {
  const char* name;
  // Without a value, no earlier update is known.
  std::optional<FileInfos> previous;
  FileInfos journal;
  const char* pending;
};
class Pending : public testing::TestWithParam<PendingCase> {};
TEST_P(Pending, IsWhatNeitherTheJournalNorTheLastUpdateHas) {
  const FileInfos list = {{"a", "1"}, {"b", "1"}, {"c", "1"}};
  EXPECT_EQ(Paths(GetUpdateFiles(list, GetParam().previous, GetParam().journal)), GetParam().pending);
}
// In the second case a is installed and b is done. c is installed too, but the journal has it
// begun and not done, and that outweighs the installed entry. A done entry with hash "0" does not
// count for a list that wants "1".
INSTANTIATE_TEST_SUITE_P(
    Net, Pending,
    testing::Values(PendingCase{"first_update", {}, {}, "a b c "},
                    PendingCase{"one_installed_one_done_one_begun",
                                FileInfos{{"a", "1"}, {"c", "1"}},
                                {{"b", "1", "", 0, true}, {"c", "1", "", 0, false}},
                                "c "},
                    PendingCase{"done_but_another_version", {}, {{"a", "0", "", 0, true}}, "a b c "},
                    PendingCase{
                        "installed_in_an_older_version", FileInfos{{"a", "0"}, {"b", "1"}}, {}, "a c "},
                    PendingCase{"nothing_new", FileInfos{{"a", "1"}, {"b", "1"}, {"c", "1"}}, {}, ""}),
    [](const auto& row) { return row.param.name; });

TEST(UpdateFiles, AMissingBundleIsFoundByItsOwnPathFirst) {
  const char* list =
      "head\nx/ui_common_big.bundle|h|1|c\nassets/hotres/ui/ui_common.bundle|h|2|c\nui_common.bundle|h|3|c\n";
  EXPECT_EQ(FindBundle(list, "UI_Common.bundle")->size, 3);
  EXPECT_EQ(FindBundle(list, "Assets/HotRes/UI/UI_Common.bundle")->size, 2);
  EXPECT_EQ(FindBundle(list, "hotres/ui/ui_common.bundle")->size, 2);
  EXPECT_FALSE(FindBundle(list, "other.bundle"));
  EXPECT_FALSE(FindBundle("a.bundle|h|1|c\n", "a.bundle"));  // the first line is the header
  EXPECT_FALSE(FindBundle(list, ""));
}

}  // namespace
}  // namespace Game
