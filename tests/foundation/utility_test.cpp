// Texts, files, archives and the other small tools.

#include "foundation/utility.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>
#include <zip.h>

#include <fstream>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "foundation/build_tools.h"
#include "foundation/create_json.h"
#include "foundation/file_tools.h"
#include "foundation/object_pool.h"
#include "foundation/security_tool.h"
#include "foundation/sys_log_manager.h"
#include "foundation/zip_tools.h"

namespace {

using namespace Game;
namespace fs = std::filesystem;

TEST(Utility, MeasuresNames) {
  EXPECT_EQ(Utility::CalculatePlaces("abc"), 3);
  EXPECT_EQ(Utility::CalculatePlaces("战士 a"), 4 + 2 + 1);
  EXPECT_EQ(Utility::InterceptPlaces("战士", 3), "战士");
  EXPECT_EQ(Utility::InterceptPlaces("战士", 2), "战");
  EXPECT_EQ(Utility::InterceptPlaces("ab", -1), "");
  EXPECT_TRUE(Utility::CheckSpecialChar("a、b"));
  EXPECT_FALSE(Utility::CheckSpecialChar("a.b"));
  EXPECT_EQ(Utility::CheckSubstring("abcdef", 1, 3), "bc");
  EXPECT_EQ(Utility::CheckSubstring("abcdef", 1, -1), "bcdef");
  EXPECT_EQ(Utility::CheckNumBit(0xF0, 4, 8), 0xFu);
  EXPECT_EQ(Utility::CheckBOM("\xEF\xBB\xBFx"), "x");
  EXPECT_EQ(Utility::Trimmed(" \u3000 战 士\u3000\n"), "战 士");
  EXPECT_EQ(Utility::Trimmed(" \u3000"), "");
}

TEST(Utility, SpellsChinese) {
  EXPECT_EQ(PinyinTools::GetPinyin("Li 中国"), "Li zhongguo");
  EXPECT_EQ(PinyinTools::GetFirstPinyin("中国A女"), "zgAn");
}

TEST(Utility, FindsNodes) {
  engine::World world;
  engine::Object& panel = engine::Object::Create("Panel", &engine::Object::Create("Canvas"));
  engine::Object& title = engine::Object::Create("Title", &panel);
  engine::Object& row = engine::Object::Create("Row", &engine::Object::Create("List", &panel));
  EXPECT_EQ(Utility::FindChild(panel.Parent(), "Row"), &row);
  EXPECT_EQ(Utility::FindChildContain(&panel, "itl"), &title);
  EXPECT_EQ(Utility::GetNodeRelativePath(&panel, &row), "List/Row");
  EXPECT_EQ(Utility::QueryNodeParent(&row, "Panel/List"), row.Parent());
  EXPECT_EQ(Utility::QueryNodeParent(&row, "Panel/Title"), &title);  // from anywhere
  const std::vector<int> list = {3, 5};
  EXPECT_EQ(Utility::FindIndex(list, [](int item) { return item == 5; }), 1);
  EXPECT_EQ(Utility::Find(std::vector<int>(), [](int) { return true; }), nullptr);
}

TEST(ObjectPool, UsesEmptiedSlotsAgain) {
  ObjectPool<int> pool;
  pool.AddObject("a", 1), pool.AddObject("b", 2);
  EXPECT_FALSE(pool.AddObject("b", 3));
  pool.RemoveObject("a");
  pool.AddObject("c", 4);
  EXPECT_EQ(pool.GetIndex("c"), 0);
  EXPECT_EQ(pool.Count(), 2);
  EXPECT_FALSE(pool.GetObject(5));
}

TEST(SysLog, ShowsTheLatestLines) {
  SysLogManager::ClearLog();
  for (int i = 0; i < 650; ++i) SysLogManager::SysLogList.push_back(fmt::format("{{{}}}", i));
  EXPECT_EQ(SysLogManager::GetLogMaxNum(), 500);
  EXPECT_EQ(SysLogManager::GetLog(0), "{150}");
  EXPECT_EQ(SysLogManager::GetLog(499), "{649}");
  EXPECT_EQ(SysLogManager::GetLog(500), "");
  EXPECT_EQ(SysLogManager::BuildLogString(2), "{648}{649}");
  SysLogManager::ClearLog();
}

TEST(CreateJson, WritesOneFlatObject) {
  EXPECT_EQ(CreateJson().Begin().Join("gameid", 0).Join("extra", "a\"\\\n").End().ToString(),
            R"({"gameid":0,"extra":"a\"\\\n"})");
}

TEST(Base64, GoesThereAndBack) {
  EXPECT_EQ(SecurityTool::Base64::Encrypt("战a"), "5oiYYQ==");
  EXPECT_EQ(SecurityTool::Base64::Decrypt("5oiYYQ=="), "战a");
  for (const char* wrong : {"", "abcde", "ab=d", "a b=", "===="})
    EXPECT_EQ(SecurityTool::Base64::Decrypt(wrong), "");
}

TEST(Build, IsNamedByItsArgument) {
  EXPECT_TRUE(Function::InitCommandLineArgs({}));
  EXPECT_EQ(Function::ProjectName(), "Wendmark_unkown_1.0.0_0");
  const std::string_view given[] = {"-quit",
                                    "project-store-2.1-1-30014-com.x-1-eu-release-1-login.my-host.net"};
  EXPECT_TRUE(Function::InitCommandLineArgs(given));
  EXPECT_EQ(CommandLineArgs::LOGIN_URL, "login.my-host.net");
  EXPECT_EQ(Function::GetObbNameForBuild("com.x", "Android"), "main_com.x_2.1_30014_Android.zip");
  const std::string_view broken[] = {"project-store-2.1-yes-30014-com.x-1-eu-release-1-host"};
  EXPECT_FALSE(Function::InitCommandLineArgs(broken));
}

class Files : public testing::Test {
 protected:
  Files() { fs::create_directories(folder); }
  ~Files() override { fs::remove_all(folder); }
  std::string Read(const std::string& name) {
    std::string text = "missing";
    FileTools::ReadWhole(folder / name, text);
    return text;
  }
  fs::path folder = fs::path(testing::TempDir()) / fmt::format("wendmark_files_{}", getpid());
  engine::LogRecorder log;
};

TEST_F(Files, AreMovedCopiedAndMeasured) {
  EXPECT_EQ(FileTools::GetFileLength(folder / "none"), 0);
  EXPECT_TRUE(log.Has("file not found:" + (folder / "none").string()));
  EXPECT_TRUE(FileTools::TouchFile(folder / "a", "one"));
  EXPECT_FALSE(FileTools::TouchFile(folder / "no/such/folder", "one"));
  EXPECT_EQ(FileTools::GetMD5(folder / "a"), FileTools::GetMD5ByString("one"));
  EXPECT_EQ(FileTools::GetMD5ByString(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_THROW(FileTools::GetMD5(folder / "none"), std::runtime_error);

  EXPECT_TRUE(FileTools::CopyFile(folder / "a", folder / "deep/b"));
  FileTools::TouchFile(folder / "a", "two");
  EXPECT_FALSE(FileTools::ReNameFile(folder / "a", folder / "deep/b"));  // never over another file
  EXPECT_TRUE(FileTools::CopyFile(folder / "a", folder / "deep/b"));
  EXPECT_EQ(Read("deep/b"), "two");
  FileTools::CopyFolder(folder / "deep", folder / "copy");
  EXPECT_TRUE(FileTools::RemoveFile(folder / "deep/b"));
  EXPECT_EQ(Read("copy/b"), "two");
}

TEST_F(Files, AnArchiveTakesNoMoreRoomThanItSays) {
  zip_t* archive = zip_open((folder / "in.zip").c_str(), ZIP_CREATE, nullptr);
  const std::string zeros(1 << 20, '\0');
  const int kEntries = 4000;
  for (int i = 0; i < kEntries; ++i)
    zip_file_add(archive, std::to_string(i).c_str(),
                 zip_source_buffer(archive, zeros.data(), i ? 0 : zeros.size(), 0), 0);
  ASSERT_EQ(zip_close(archive), 0);
  std::string bytes;
  FileTools::ReadWhole(folder / "in.zip", bytes);
  const auto claim = [&](const char* size) {
    for (size_t at = bytes.find("PK\1\2"); at != bytes.npos; at = bytes.find("PK\1\2", at + 4))
      bytes.replace(at + 24, 4, size, 4);
    return ZipTools::UnzipFile(std::string_view(bytes), folder / "out");
  };
  EXPECT_FALSE(claim("\0\1\0\0"));
  EXPECT_TRUE(log.Has("longer than the archive says"));
  EXPECT_FALSE(claim("\0\0\0\xf0"));  // 16 terabytes in all
  EXPECT_TRUE(log.Has("Disk full"));
  EXPECT_TRUE(fs::is_empty(folder / "out"));
}

TEST_F(Files, AnArchiveIsUnpackedOnlyIntoItsFolder) {
  int error = 0;
  zip_t* archive = zip_open((folder / "in.zip").c_str(), ZIP_CREATE, &error);
  for (const char* name : {"good.txt", "../bad.txt", "/bad.txt", "a/..\\..\\..\\bad.txt", "sub/deep.txt"})
    zip_file_add(archive, name, zip_source_buffer(archive, "text", 4, 0), 0);
  ASSERT_EQ(zip_close(archive), 0);

  struct Callback : ZipTools::UnzipCallback {
    void OnPostUnzip(const ZipTools::Entry& entry) override { told += entry.Name + " "; }
    void OnFinished(bool result, const std::string& msg) override {
      told += result ? "done" : "failed " + msg;
    }
    std::string told;
  } callback;
  EXPECT_TRUE(ZipTools::UnzipFile(folder / "in.zip", folder / "out", "", &callback));
  EXPECT_EQ(callback.told, "good.txt sub/deep.txt done");
  EXPECT_EQ(Read("out/sub/deep.txt"), "text");
  EXPECT_FALSE(fs::exists(folder / "bad.txt"));

  callback.told.clear();
  std::string bytes;
  FileTools::ReadWhole(folder / "in.zip", bytes);
  bytes[bytes.find("text")] = 'T';  // the checksum no longer fits: the good file of before must stay
  EXPECT_FALSE(ZipTools::UnzipFile(std::string_view(bytes), folder / "out", "", &callback));
  EXPECT_TRUE(callback.told.starts_with("failed "));
  EXPECT_EQ(Read("out/good.txt"), "text");
  EXPECT_FALSE(ZipTools::UnzipFile(std::string_view("no archive"), folder / "out"));
}

TEST_F(Files, FoldersArePackedAndUnpacked) {
  fs::create_directories(folder / "tree/empty");
  FileTools::TouchFile(folder / "tree/a.txt", "a");
  const fs::path paths[] = {folder / "tree"};
  EXPECT_TRUE(ZipTools::Zip(paths, folder / "tree.zip", "secret"));
  EXPECT_FALSE(ZipTools::UnzipFile(folder / "tree.zip", folder / "wrong", "word"));
  EXPECT_TRUE(ZipTools::UnzipFile(folder / "tree.zip", folder / "out", "secret"));
  EXPECT_EQ(Read("out/tree/a.txt"), "a");
  EXPECT_TRUE(fs::is_directory(folder / "out/tree/empty"));
}

}  // namespace
