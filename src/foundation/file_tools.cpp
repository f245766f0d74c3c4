/*
 * Most of these disk operations run in two stages: Exists turns away a missing source with a
 * warning, then Try runs the throwing std::filesystem calls and turns an exception into a logged
 * false. The digest functions go another way: they feed bytes to a short-lived Md5 object and pass
 * a failure on as a runtime_error with their own prefix. ReadWhole tells its outcome by the result
 * alone.
 */
#include "foundation/file_tools.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <array>
#include <fstream>
#include <memory>
#include <stdexcept>
#include <system_error>

#include "engine/core/log.h"

namespace Game {

namespace fs = std::filesystem;

namespace {

// One digest run: construct, Add as often as needed, then Text once, because finalising ends the
// run. The unique_ptr frees the context even when the constructor throws after creating it.
class Md5 {
 public:
  Md5() : context_(EVP_MD_CTX_new(), EVP_MD_CTX_free) {
    if (!context_ || !EVP_DigestInit_ex(context_.get(), EVP_md5(), nullptr))
      throw std::runtime_error("no MD5 on this system");
  }
  void Add(std::string_view bytes) { EVP_DigestUpdate(context_.get(), bytes.data(), bytes.size()); }
  std::string Text() {
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
    unsigned size = 0;
    EVP_DigestFinal_ex(context_.get(), digest.data(), &size);
    std::string text;
    // Two digits with a leading zero keep the length fixed: a byte of 10 gives "0a", so the 16
    // bytes of an MD5 give 32 digits.
    for (unsigned i = 0; i < size; ++i) text += fmt::format("{:02x}", digest[i]);
    return text;
  }

 private:
  std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context_;
};

bool Exists(const fs::path& path, std::string_view complaint) {
  std::error_code error;
  // With the error_code overload a query that fails counts as absent instead of throwing.
  if (fs::exists(path, error)) return true;
  engine::LogWarning("{}{}", complaint, path.string());
  return false;
}

/// Runs a step that may fail; a failure is a warning and false.
template <class F>
bool Try(F&& step) {
  try {
    step();
    return true;
  } catch (const std::exception& error) {
    engine::LogWarning("{}", error.what());
    return false;
  }
}

void MakeFolderOf(const fs::path& file) {
  // A bare name such as "a.txt" has an empty parent path, so there is no folder to make.
  if (file.has_parent_path()) fs::create_directories(file.parent_path());
}

constexpr std::string_view kNoFile = "file not found:";
constexpr std::string_view kNoFolder = "dir not found:";

}  // namespace

int64_t FileTools::GetFileLength(const Path& filePath) {
  int64_t length = 0;
  if (Exists(filePath, kNoFile)) Try([&] { length = static_cast<int64_t>(fs::file_size(filePath)); });
  return length;
}

bool FileTools::ReNameFile(const Path& filePath, const Path& newFilePath) {
  return Exists(filePath, kNoFile) && Try([&] {
           MakeFolderOf(newFilePath);
           // Checked beforehand because fs::rename can replace an existing file without an error.
           if (fs::exists(newFilePath))
             throw fs::filesystem_error("cannot move", filePath, newFilePath,
                                        std::make_error_code(std::errc::file_exists));
           fs::rename(filePath, newFilePath);
         });
}

bool FileTools::ReNameDir(const Path& dirPath, const Path& newDirPath) {
  return Exists(dirPath, kNoFolder) && Try([&] {
           if (fs::exists(newDirPath))
             throw fs::filesystem_error("cannot move", dirPath, newDirPath,
                                        std::make_error_code(std::errc::file_exists));
           fs::rename(dirPath, newDirPath);
         });
}

bool FileTools::CopyFile(const Path& filePath, const Path& destFileName) {
  return Exists(filePath, kNoFile) && Try([&] {
           MakeFolderOf(destFileName);
           fs::copy_file(filePath, destFileName, fs::copy_options::overwrite_existing);
         });
}

bool FileTools::RemoveFile(const Path& filePath) {
  return Exists(filePath, kNoFile) && Try([&] { fs::remove(filePath); });
}

void FileTools::CopyFolder(const Path& sourcePath, const Path& destPath) {
  if (!fs::is_directory(sourcePath)) return;
  fs::create_directories(destPath);
  // Merges into the target: files of the same name are replaced, while others already there stay.
  for (const fs::directory_entry& entry : fs::directory_iterator(sourcePath)) {
    const Path target = destPath / entry.path().filename();
    if (entry.is_directory())
      CopyFolder(entry.path(), target);
    else
      fs::copy_file(entry.path(), target, fs::copy_options::overwrite_existing);
  }
}

bool FileTools::TouchFile(const Path& filePath, std::string_view text) {
  if (filePath.empty()) return false;
  Path part = filePath;
  // The text goes to a neighbour such as "x.json.part" first; being in the same folder, it can
  // take the final name by a plain rename.
  part += ".part";
  const bool written = Try([&] {
    std::ofstream file;
    file.exceptions(std::ios::failbit | std::ios::badbit);
    file.open(part, std::ios::binary | std::ios::trunc);
    file.write(text.data(), static_cast<std::streamsize>(text.size()));
    // Closing by hand flushes while exceptions are on, so a failed write throws before the rename
    // and the old file stays. The destructor would swallow that error.
    file.close();
    fs::rename(part, filePath);
  });
  std::error_code ignored;
  if (!written) fs::remove(part, ignored);
  return written;
}

std::string FileTools::GetMD5(const Path& fileName) {
  try {
    std::ifstream file(fileName, std::ios::binary);
    if (!file || fs::is_directory(fileName)) throw std::runtime_error("cannot read " + fileName.string());
    Md5 digest;
    std::array<char, 1 << 16> buffer;
    // The last block usually comes up short and fails the read, so gcount decides: 150,000 bytes
    // arrive as 65,536, 65,536 and 18,928, and the next read of 0 ends the loop.
    while (file.read(buffer.data(), buffer.size()) || file.gcount() > 0)
      digest.Add({buffer.data(), static_cast<size_t>(file.gcount())});
    if (file.bad()) throw std::runtime_error("cannot read " + fileName.string());
    return digest.Text();
  } catch (const std::exception& error) {
    throw std::runtime_error(std::string("GetMD5HashFromFile() fail,error:") + error.what());
  }
}

std::string FileTools::GetMD5ByString(std::string_view text) {
  try {
    Md5 digest;
    digest.Add(text);
    return digest.Text();
  } catch (const std::exception& error) {
    throw std::runtime_error(std::string("GetMD5ByString() fail,error:") + error.what());
  }
}

bool FileTools::ReadWhole(const Path& filePath, std::string& out) {
  std::error_code error;
  // Up to the assign below, a failure leaves the caller's text in out untouched.
  if (!fs::is_regular_file(filePath, error)) return false;
  std::ifstream file(filePath, std::ios::binary);
  if (!file) return false;
  out.assign(std::istreambuf_iterator<char>(file), {});
  return !file.bad();
}

}  // namespace Game
