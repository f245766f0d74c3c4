/*
 * Unpacks and packs ZIP archives through libzip. The UnzipFile overloads end in Unzip, which opens
 * the archive, runs Unpack and turns exceptions into a result, a warning and OnFinished; Unpack
 * checks the room on the disk first and then writes entry by entry through ExtractFile. Zip opens
 * the target and lets a Packer register files and directories recursively, but libzip reads them
 * and writes the archive only in zip_close.
 */
#include "foundation/zip_tools.h"

#include <zip.h>

#include <array>
#include <fstream>
#include <iterator>
#include <memory>
#include <stdexcept>

#include "engine/core/log.h"

namespace Game {

namespace fs = std::filesystem;

namespace {

using Archive = std::unique_ptr<zip_t, void (*)(zip_t*)>;  // discarded unless closed

[[noreturn]] void FailToPack(const std::string& what) {
  throw std::runtime_error(what);
}

std::string TextOf(zip_error_t& error) {
  std::string text = zip_error_strerror(&error);
  // Comes after the copy, because zip_error_fini may free the text that zip_error_strerror
  // returned.
  zip_error_fini(&error);
  return text;
}

Archive OpenFile(const fs::path& file, int flags) {
  int code = 0;
  zip_t* archive = zip_open(file.c_str(), flags, &code);
  if (!archive) {
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    FailToPack(file.string() + ": " + TextOf(error));
  }
  return {archive, zip_discard};
}

Archive OpenBytes(std::string_view bytes) {
  zip_error_t error;
  zip_error_init(&error);
  // The 0 leaves the bytes with the caller: libzip neither copies nor frees them, so they must
  // outlive the archive.
  zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error);
  if (!source) FailToPack(TextOf(error));
  zip_t* archive = zip_open_from_source(source, ZIP_RDONLY, &error);
  if (!archive) {
    // The archive takes over the source only when it opens; after a failure it is still ours to
    // free.
    zip_source_free(source);
    FailToPack(TextOf(error));
  }
  return {archive, zip_discard};
}

/// Where an entry goes; empty when its name leads out of `folder`.
fs::path PlaceIn(const fs::path& folder, std::string name) {
  // Backslashes become separators first, so that the ".." in "..\x" is found as a part of its own
  // where the system takes a backslash for an ordinary character.
  std::replace(name.begin(), name.end(), '\\', '/');
  const fs::path relative(name);
  if (relative.is_absolute() || name.find(':') != std::string::npos) return {};
  for (const fs::path& part : relative)
    if (part == "..") return {};
  // "a\b.txt" ends up as folder/a/b.txt, while "a/../b.txt" was refused above, although it would
  // stay inside.
  return folder / relative;
}

/// An archive may claim any size: what it claims must fit on the disk, and nothing grows beyond its claim.
void CheckRoom(zip_t* archive, const fs::path& folder) {
  // The folder must exist by now, or fs::space throws; Unpack creates it just before.
  const uint64_t room = fs::space(folder).available;
  uint64_t needed = 0;
  for (zip_int64_t i = 0; i < zip_get_num_entries(archive, 0); ++i) {
    zip_stat_t about;
    if (zip_stat_index(archive, i, 0, &about) != 0) FailToPack(zip_strerror(archive));
    // Subtracts instead of adding, since needed + about.size could overflow; needed never passes
    // room, so the difference cannot wrap. With 100 bytes of room and entries of 60 and 50, the
    // second fails because 50 > 40. Entries that the callback will leave out count as well.
    if (about.size > room - needed) FailToPack("Disk full");
    needed += about.size;
  }
}

void ExtractFile(zip_t* archive, zip_uint64_t index, uint64_t size, const fs::path& target) {
  fs::create_directories(target.parent_path());
  // Lies beside the target, so that the rename stays in one folder; "a.txt" is written as
  // "a.txt.part".
  fs::path part = target;
  part += ".part";
  try {
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> entry(zip_fopen_index(archive, index, 0),
                                                                  zip_fclose);
    if (!entry) FailToPack(target.string() + ": " + zip_strerror(archive));
    std::ofstream file(part, std::ios::binary | std::ios::trunc);
    std::array<char, 4096> buffer;
    zip_int64_t got = 0;
    while (file && (got = zip_fread(entry.get(), buffer.data(), buffer.size())) > 0) {
      // `size` is what the entry may still deliver: of 5000 claimed bytes the first block of 4096
      // leaves 904, and a second block of 905 would fail before it is written. This keeps the
      // promise on which CheckRoom relies.
      if (static_cast<uint64_t>(got) > size) FailToPack(target.string() + ": longer than the archive says");
      size -= static_cast<uint64_t>(got);
      file.write(buffer.data(), got);
    }
    if (got < 0) FailToPack(target.string() + ": " + zip_file_strerror(entry.get()));
    // Closing flushes what is still buffered, so a disk that fails at the very end is noticed
    // before the rename.
    file.close();
    if (!file) FailToPack(target.string() + ": cannot be written");
    fs::rename(part, target);
  } catch (...) {
    // Taking an error code keeps a failed removal from throwing and hiding the first error. Stream
    // and entry were already closed when the try block was left.
    std::error_code ignored;
    fs::remove(part, ignored);
    throw;
  }
}

void Unpack(zip_t* archive, const fs::path& folder, const std::string& password,
            ZipTools::UnzipCallback* callback) {
  fs::create_directories(folder);
  CheckRoom(archive, folder);
  if (!password.empty()) zip_set_default_password(archive, password.c_str());
  const zip_int64_t count = zip_get_num_entries(archive, 0);
  for (zip_int64_t i = 0; i < count; ++i) {
    zip_stat_t about;
    if (zip_stat_index(archive, i, 0, &about) != 0) FailToPack(zip_strerror(archive));
    // A name that ends in a slash marks a directory, as is usual in ZIP archives.
    const ZipTools::Entry entry{about.name ? about.name : "",
                                about.name && std::string_view(about.name).ends_with('/'), about.size};
    if (entry.Name.empty() || (callback && !callback->OnPreUnzip(entry))) continue;
    const fs::path target = PlaceIn(folder, entry.Name);
    if (target.empty()) {
      // Such an entry is only left out; the others are still unpacked and the result can be true.
      engine::LogWarning("[ZipUtility.UnzipFile]: {} leads out of the folder", entry.Name);
      continue;
    }
    if (entry.IsDirectory) {
      fs::create_directories(target);
      continue;
    }
    // An exception from here ends the whole run, but files finished earlier stay in the folder.
    // Directories never get this far, so OnPostUnzip hears of files only.
    ExtractFile(archive, i, about.size, target);
    if (callback) callback->OnPostUnzip(entry);
  }
}

template <class Open>
bool Unzip(bool given, const Open& open, const fs::path& folder, const std::string& password,
           ZipTools::UnzipCallback* callback) {
  bool result = false;
  std::string message;
  // Without input or folder nothing is tried or logged, and OnFinished gets false with an empty
  // message.
  if (given && !folder.empty()) {
    try {
      // Opening is passed in as a function so that its exceptions, too, are caught here.
      const Archive archive = open();
      Unpack(archive.get(), folder, password, callback);
      result = true;
    } catch (const std::exception& error) {
      message = error.what();
      engine::LogWarning("[ZipUtility.UnzipFile]: {}", message);
    }
  }
  // Stands outside the try, so whatever the callback throws here reaches the caller.
  if (callback) callback->OnFinished(result, message);
  return result;
}

// Adds files and directories to an open archive that it does not own. Both methods return false on
// failure, which stops the whole packing; an entry refused by the callback counts as success.
class Packer {
 public:
  Packer(zip_t* archive, int level, const std::string& password, ZipTools::ZipCallback* callback)
      : archive_(archive), level_(level), password_(password), callback_(callback) {}

  bool ZipDirectory(const fs::path& path, const std::string& parentRelPath) {
    // Names grow from the parent's: packing /data/save gives "save/", and a file in it
    // "save/a.txt".
    const std::string name = parentRelPath + path.filename().string();
    const ZipTools::Entry entry{name + "/", true, 0};
    // Refusing a directory leaves out everything below it.
    if (callback_ && !callback_->OnPreZip(entry)) return true;
    try {
      // The directory gets an entry of its own, so even an empty one is kept.
      if (zip_dir_add(archive_, entry.Name.c_str(), ZIP_FL_ENC_UTF_8) < 0) FailToPack(zip_strerror(archive_));
      for (const fs::directory_entry& child : fs::directory_iterator(path))
        if (!(child.is_directory() ? ZipDirectory(child.path(), name + "/")
                                   : ZipFile(child.path(), name + "/")))
          return false;
    } catch (const std::exception& error) {
      engine::LogError("[ZipUtility.ZipDirectory]: {}", error.what());
      return false;
    }
    if (callback_) callback_->OnPostZip(entry);
    return true;
  }

  bool ZipFile(const fs::path& filePathName, const std::string& parentRelPath) {
    try {
      const ZipTools::Entry entry{parentRelPath + filePathName.filename().string(), false,
                                  fs::file_size(filePathName)};
      if (callback_ && !callback_->OnPreZip(entry)) return true;
      // Start 0 and length 0 mean the whole file. Its content is read in zip_close, so it must
      // still be there then.
      zip_source_t* source = zip_source_file(archive_, filePathName.c_str(), 0, 0);
      // With ZIP_FL_OVERWRITE the later of two equal names wins: a/x.txt and b/x.txt, both given
      // directly, leave one "x.txt".
      const zip_int64_t index =
          source ? zip_file_add(archive_, entry.Name.c_str(), source, ZIP_FL_ENC_UTF_8 | ZIP_FL_OVERWRITE)
                 : -1;
      if (index < 0) {
        if (source) zip_source_free(source);
        FailToPack(zip_strerror(archive_));
      }
      zip_set_file_compression(archive_, index, ZIP_CM_DEFLATE, level_);
      if (!password_.empty()) zip_file_set_encryption(archive_, index, ZIP_EM_AES_256, password_.c_str());
      // The file is only registered at this point, not yet compressed.
      if (callback_) callback_->OnPostZip(entry);
      return true;
    } catch (const std::exception& error) {
      engine::LogError("[ZipUtility.ZipFile]: {}", error.what());
      return false;
    }
  }

 private:
  zip_t* archive_;
  int level_;
  // Only a reference: the caller's string must outlive the Packer.
  const std::string& password_;
  ZipTools::ZipCallback* callback_;
};

}  // namespace

bool ZipTools::UnzipFile(const Path& filePathName, const Path& outputPath, const std::string& password,
                         UnzipCallback* unzipCallback) {
  return Unzip(
      !filePathName.empty(), [&] { return OpenFile(filePathName, ZIP_RDONLY); }, outputPath, password,
      unzipCallback);
}

bool ZipTools::UnzipFile(std::istream& inputStream, const Path& outputPath, const std::string& password,
                         UnzipCallback* unzipCallback) {
  // The whole stream is held in memory until the call returns, as OpenBytes requires.
  const std::string bytes(std::istreambuf_iterator<char>(inputStream), {});
  return UnzipFile(std::string_view(bytes), outputPath, password, unzipCallback);
}

bool ZipTools::UnzipFile(std::string_view fileBytes, const Path& outputPath, const std::string& password,
                         UnzipCallback* unzipCallback) {
  return Unzip(!fileBytes.empty(), [&] { return OpenBytes(fileBytes); }, outputPath, password, unzipCallback);
}

bool ZipTools::Zip(int level, std::span<const Path> fileOrDirectoryArray, const Path& outputPathName,
                   const std::string& password, ZipCallback* zipCallback) {
  bool result = !fileOrDirectoryArray.empty() && !outputPathName.empty();
  if (result) {
    try {
      // ZIP_TRUNCATE ignores the old content, but an existing file is replaced only by zip_close;
      // a failure before that leaves it as it was.
      Archive archive = OpenFile(outputPathName, ZIP_CREATE | ZIP_TRUNCATE);
      Packer packer(archive.get(), level, password, zipCallback);
      for (const Path& path : fileOrDirectoryArray) {
        // A path that is neither directory nor regular file, such as a missing one, gives false
        // without a log entry.
        result = fs::is_directory(path) ? packer.ZipDirectory(path, "")
                                        : fs::is_regular_file(path) && packer.ZipFile(path, "");
        if (!result) break;
      }
      if (result) {
        if (zip_close(archive.get()) != 0) FailToPack(zip_strerror(archive.get()));
        // A successful zip_close has freed the archive, so the deleter must not discard it again.
        // After a failed one it still has to.
        archive.release();
      }
    } catch (const std::exception& error) {
      engine::LogError("[ZipUtility.Zip]: {}", error.what());
      result = false;
    }
  }
  if (zipCallback) zipCallback->OnFinished(result);
  return result;
}

}  // namespace Game
