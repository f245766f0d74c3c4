/*
 * Checks VerifySignature on data in memory and VerifyFile on a file, both of which answer false to
 * unusable input. The same text is signed for both, but a file's signature is made over its
 * digest, so neither signature passes in the other's place.
 */
#include "net/signature.h"

#include <gtest/gtest.h>

#include <fstream>
#include <string>

namespace Game {
namespace {

// Made with a key pair that nobody has kept.
constexpr std::string_view kKey = "0Wd5IAe2CEKlZiW2t4ITjROeTeYavNO5WN79RXEcaac=";
constexpr std::string_view kData = "path|hash|size|md5\n";
constexpr std::string_view kOfData =
    "yXxuIPyyPEKAbF7UeoWvhz4jNF52IWpsgJmLYbFUYa/5hhkt7eg9gJVcKEF+QGaKbw/zb9nd3PARRJ1yUIpxAA==";
constexpr std::string_view kOfFile =
    "/wtYgRupMFyxHTmC7GyVHejPuRvgx6Vu9oT9lEUaRqg+DA8DLEDuvYQQWjVR3J1TacLL4tMvd7e2OyPIi2WxBg==";

TEST(Signature, FitsOnlyItsOwnDataAndKey) {
  EXPECT_TRUE(VerifySignature(kData, kOfData, kKey));
  EXPECT_TRUE(VerifySignature(kData, std::string(kOfData) + "\n", kKey));
  std::string other_key(kKey);
  // Replaces a '5', so the key keeps its length and alphabet and is still another key.
  other_key[3] = 'A';
  // The first row fixes the tuple's type for the others. Its data member is a const char*, hence
  // kData.data(), which ends in a null because kData views a whole literal.
  for (const auto& [data, signature, key] :
       {std::tuple{"path|hash|size|md6\n", kOfData, kKey},
        {kData.data(), kOfFile, kKey},
        {kData.data(), kOfData, std::string_view(other_key)},
        {kData.data(), kOfData.substr(4), kKey},
        {kData.data(), std::string_view(), kKey},
        {kData.data(), kOfData, std::string_view()},
        {kData.data(), std::string_view("<html>not found</html>"), kKey}})
    EXPECT_FALSE(VerifySignature(data, signature, key)) << signature;
}

TEST(Signature, OfAFileIsThatOfItsDigest) {
  const std::filesystem::path file = testing::TempDir() + "/signed";
  // The temporary stream closes at the end of the statement, so the text is on disk before it is
  // verified.
  std::ofstream(file) << kData;
  EXPECT_TRUE(VerifyFile(file, kOfFile, kKey));
  EXPECT_FALSE(VerifyFile(file, kOfData, kKey));
  std::ofstream(file, std::ios::app) << "more";
  EXPECT_FALSE(VerifyFile(file, kOfFile, kKey));
  std::filesystem::remove(file);
  EXPECT_FALSE(VerifyFile(file, kOfFile, kKey));
}

}  // namespace
}  // namespace Game
