/*
 * Parses the resource server's list and the journal of an update, and works out from them which
 * bundles to fetch. Both readers split text into fields, drop entries whose path fails
 * IsBundlePath and build FileInfo records, which GetUpdateFiles then compares by path and hash.
 * FindBundle and WithoutBundle work on the raw text of the list instead. Lines and fields are
 * views into the caller's text until ToFileInfo copies them.
 */
#include "net/update_files.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <unordered_map>

#include "engine/core/log.h"

namespace Game {
namespace {

using FileInfo = DownloadModel::FileInfo;
using Fields = std::vector<std::string_view>;

// Gives at least one field, even for empty text, so callers may read fields[0] unchecked. "a||b"
// gives "a", "" and "b"; "a," gives "a" and "".
Fields FieldsOf(std::string_view text, char separator) {
  Fields fields;
  for (;;) {
    const size_t end = text.find(separator);
    fields.push_back(text.substr(0, end));
    if (end == text.npos) return fields;
    text.remove_prefix(end + 1);
  }
}

std::optional<int64_t> ToNumber(std::string_view text) {
  int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The number must use up the whole text: "12x" and "" both give nothing.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return number;
}

std::string Lower(std::string_view text) {
  std::string lower(text);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return lower;
}

/// Takes the next line off, without its end.
std::string_view NextLine(std::string_view& text) {
  // Without a line break find gives npos. Capped at the size, it makes the rest the last line and
  // keeps end + 1 from wrapping to 0, which would leave the text as long as before and the
  // callers' loops endless.
  const size_t end = std::min(text.find('\n'), text.size());
  std::string_view line = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  if (line.ends_with('\r')) line.remove_suffix(1);
  return line;
}

// Needs at least four fields, which the callers check first. A size that is negative or no number
// becomes 0. fields[3] stands before fields[2] because designated initializers must follow the
// order of the members.
FileInfo ToFileInfo(const Fields& fields) {
  return {.path = std::string(fields[0]),
          .hash = std::string(fields[1]),
          .crc = std::string(fields[3]),
          .size = std::max<int64_t>(ToNumber(fields[2]).value_or(0), 0)};
}

const FileInfo* Find(const std::unordered_map<std::string_view, const FileInfo*>& files,
                     const FileInfo& file) {
  const auto found = files.find(file.path);
  return found == files.end() ? nullptr : found->second;
}

// Keys and values point into `files`, which must outlive the map and stay unchanged. Of two
// records with the same path the first counts.
std::unordered_map<std::string_view, const FileInfo*> ByPath(const FileInfos& files) {
  std::unordered_map<std::string_view, const FileInfo*> by_path;
  for (const FileInfo& file : files) by_path.try_emplace(file.path, &file);
  return by_path;
}

}  // namespace

bool IsBundlePath(std::string_view path) {
  if (path.empty() || path.size() > 1024 || path.starts_with('/') || path.ends_with('/')) return false;
  // Unsigned, so that the bytes of UTF-8 text from 128 up do not turn negative and fail the test
  // for control characters.
  for (const unsigned char c : path)
    if (c < 32 || c == '\\' || c == ':') return false;
  for (const std::string_view part : FieldsOf(path, '/'))
    if (part.empty() || part == "." || part == "..") return false;
  const std::string name = Lower(path);  // some file systems do not tell cases apart
  return name != Lower(DownloadModel::VersionFileName) &&
         name != Lower(DownloadModel::LastDownloadFileInfo) && !name.ends_with(".tmp");
}

UpdateList ReadResVersionFile(std::string_view text) {
  UpdateList list;
  const std::string_view header = NextLine(text);
  // A '<' in the first line, as an HTML page would have, marks the answer as no list.
  list.sound = !header.empty() && header.find('<') == header.npos;
  while (!text.empty()) {
    const std::string_view line = NextLine(text);
    const Fields fields = FieldsOf(line, '|');
    if (fields.size() < 4) {
      engine::LogWarning("ReadResVersionFile data error:{} fields", fields.size());
      // A blank line ends the list without spoiling it, and what follows is ignored. A short line
      // such as "a|b" means that the list was cut.
      list.sound = list.sound && line.empty();
      break;
    }
    if (IsBundlePath(fields[0]))
      list.files.push_back(ToFileInfo(fields));
    else
      engine::LogWarning("ReadResVersionFile: no bundle's path: {}", fields[0]);
  }
  return list;
}

FileInfos ReadLastDownloadFileInfo(std::string_view text) {
  FileInfos journal;
  for (const std::string_view entry : FieldsOf(text, ',')) {
    const Fields fields = FieldsOf(entry, '|');
    // The piece after the last comma is empty, and an entry cut off in writing lacks fields or its
    // final number. Both are skipped, and the other entries still count.
    if (fields.size() != 5 || !ToNumber(fields[2]) || !ToNumber(fields[4]) || !IsBundlePath(fields[0]))
      continue;
    journal.push_back(ToFileInfo(fields));
    journal.back().finish = ToNumber(fields[4]) == 1;
  }
  return journal;
}

std::string WriteLastDownloadFileInfo(const FileInfos& journal) {
  std::string text;
  for (const FileInfo& file : journal)
    text += fmt::format("{}|{}|{}|{}|{},", file.path, file.hash, file.size, file.crc, file.finish ? 1 : 0);
  return text;
}

FileInfos GetUpdateFiles(const FileInfos& list, const std::optional<FileInfos>& previous,
                         const FileInfos& journal) {
  const auto begun = ByPath(journal);
  const FileInfos none;
  // `none` is a const variable like *previous, so the conditional gives a reference. A temporary
  // copy would be gone while the map still points into it.
  const auto installed = ByPath(previous ? *previous : none);
  FileInfos pending;
  for (const FileInfo& file : list) {
    const FileInfo* known = Find(begun, file);
    // The journal outranks the previous list, which is asked only about paths that the journal
    // does not know. An unfinished entry is therefore fetched again even when the previous list
    // has the same hash.
    const bool done = known ? known->finish && known->hash == file.hash
                            : (known = Find(installed, file)) && known->hash == file.hash;
    if (!done) pending.push_back(file);
  }
  return pending;
}

std::optional<FileInfo> FindBundle(std::string_view list, std::string_view bundle) {
  NextLine(list);
  const std::string name = Lower(bundle);
  // An empty name would be found in the first usable line.
  if (name.empty()) return {};
  std::optional<FileInfo> partly;
  while (!list.empty()) {
    const std::string_view line = NextLine(list);
    const Fields fields = FieldsOf(line, '|');
    if (fields.size() < 4 || !IsBundlePath(fields[0])) continue;
    // An exact path ends the search at once. A partial match is only remembered, since the exact
    // one may follow further down.
    if (Lower(fields[0]) == name) return ToFileInfo(fields);
    if (!partly && Lower(line).find(name) != std::string::npos) partly = ToFileInfo(fields);
  }
  return partly;
}

std::string WithoutBundle(std::string_view list, std::string_view bundle) {
  std::string rest;
  while (!list.empty()) {
    const std::string_view line = NextLine(list);
    // The header passes through like other lines. Line ends come out as '\n', and the last line
    // gains one if it had none.
    if (Lower(FieldsOf(line, '|')[0]) != Lower(bundle)) rest.append(line) += '\n';
  }
  return rest;
}

std::string UrlPathCombine(std::string_view base, std::string_view path) {
  return fmt::format("{}{}{}", base, base.ends_with('/') ? "" : "/", path);
}

}  // namespace Game
