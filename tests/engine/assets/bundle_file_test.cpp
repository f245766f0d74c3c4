/*
 * Writes small zip archives with libzip and checks which of them BundleFile opens and what it
 * reads back. Each test builds the file through Write, or damages its raw bytes through Bytes and
 * Overwrite, then opens it again from disk. Refusals and damage are checked through the recorded
 * log as well as the results.
 */
#include "engine/assets/bundle_file.h"

#include <gtest/gtest.h>
#include <zip.h>

#include <fstream>

#include "engine/core/log.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

struct Entry {
  std::string name;
  std::string bytes;
  int method = ZIP_CM_STORE;
};

class BundleFileTest : public testing::Test {
 protected:
  // The path is the same for every test, so a file left by an earlier one is removed first; the
  // test of a missing file depends on it.
  BundleFileTest() : file(fs::path(testing::TempDir()) / "bundle_file_test.bundle") { fs::remove(file); }

  void Write(const std::vector<Entry>& entries) {
    // Truncating drops the entries of an earlier Write, so a loop can reuse the path.
    zip_t* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const Entry& entry : entries) {
      // The final 0 leaves the bytes with the caller: libzip reads them only in zip_close, so
      // entries must live until then.
      zip_source_t* source = zip_source_buffer(archive, entry.bytes.data(), entry.bytes.size(), 0);
      const auto index = zip_file_add(archive, entry.name.c_str(), source, 0);
      zip_set_file_compression(archive, index, entry.method, 0);
    }
    ASSERT_EQ(zip_close(archive), 0);
  }
  std::string Bytes() const {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
  }
  // The temporary stream is closed at the end of the statement, so the bytes are on file before
  // the next Open.
  void Overwrite(const std::string& bytes) { std::ofstream(file, std::ios::binary) << bytes; }

  fs::path file;
  LogRecorder log;
};

TEST_F(BundleFileTest, KeepsTheOrderOfItsAssets) {
  Write({{"b/second.png", "2"}, {"a/first.png", "one"}, {"empty.json", ""}});
  const auto bundle = BundleFile::Open(file);
  ASSERT_TRUE(bundle);
  EXPECT_EQ(bundle->AssetPaths(), (std::vector<std::string>{"b/second.png", "a/first.png", "empty.json"}));
  EXPECT_EQ(bundle->Read("a/first.png"), "one");
  EXPECT_EQ(bundle->Read("empty.json"), "");
  EXPECT_FALSE(bundle->Contains("first.png"));
  EXPECT_EQ(log.Count(LogLevel::Warning), 0);
}

TEST_F(BundleFileTest, AMissingFileIsNoFault) {
  EXPECT_FALSE(BundleFile::Open(file));
  EXPECT_EQ(log.Count(LogLevel::Warning), 0);
}

TEST_F(BundleFileTest, RefusesWhatNoBundleHolds) {
  const std::string long_text(4000, 'x');
  // A single bad entry refuses the whole bundle, even with a good one before it. Each of the five
  // gives one warning, counted below.
  for (const Entry& entry : {Entry{"/etc/passwd", "x"}, Entry{"a/../../b", "x"}, Entry{"..", "x"},
                             Entry{"c:\\windows", "x"}, Entry{"packed.txt", long_text, ZIP_CM_DEFLATE}}) {
    Write({{"good.txt", "x"}, entry});
    EXPECT_FALSE(BundleFile::Open(file)) << entry.name;
  }
  EXPECT_EQ(log.Count(LogLevel::Warning), 5);
  EXPECT_TRUE(log.Has("bundle_file_test.bundle"));
}

TEST_F(BundleFileTest, SurvivesBrokenFiles) {
  Write({{"a.txt", std::string(100, 'a')}, {"b.txt", std::string(100, 'b')}});
  const std::string whole = Bytes();
  // A file cut short may be refused or opened; reading it just has to end without a crash.
  for (std::size_t length = 0; length < whole.size(); length += 7) {
    Overwrite(whole.substr(0, length));
    if (const auto bundle = BundleFile::Open(file)) bundle->Read("a.txt");
  }
  for (std::size_t at = 0; at < whole.size(); ++at) {
    std::string damaged = whole;
    damaged[at] = static_cast<char>(damaged[at] ^ 0xff);
    Overwrite(damaged);
    const auto bundle = BundleFile::Open(file);
    if (!bundle) continue;
    const std::string read = bundle->Read("a.txt");
    // A flipped byte may make the bundle unreadable or hit something else, such as b.txt, but
    // altered content must never be returned.
    EXPECT_TRUE(read.empty() || read == std::string(100, 'a')) << "byte " << at;
  }
  EXPECT_TRUE(log.Has("a.txt is damaged"));
}

}  // namespace
}  // namespace engine
