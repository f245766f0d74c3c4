#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "net/download_model.h"

// What the update reads and decides, without touching files or the network.

namespace Game {

using FileInfos = std::vector<DownloadModel::FileInfo>;

/// True when the path stays inside the bundle folder and names none of the update's own files there.
/// Everything that a server has named passes through here before it becomes a file.
bool IsBundlePath(std::string_view path);

/// The resource server's list: a header line, then "path|hash|size|md5" for each bundle. Ends at the first
/// line that has fewer fields. Unusable paths are left out.
struct UpdateList {
  FileInfos files;
  bool sound = false;  // false: empty, cut, or something else altogether
};
UpdateList ReadResVersionFile(std::string_view text);

/// The journal of the update under way: "path|hash|size|md5|finished," for each bundle.
FileInfos ReadLastDownloadFileInfo(std::string_view text);
std::string WriteLastDownloadFileInfo(const FileInfos& journal);

/// What of the new list is still to be fetched, in its order. `previous` is the list of the last update.
FileInfos GetUpdateFiles(const FileInfos& list, const std::optional<FileInfos>& previous,
                         const FileInfos& journal);

/// The line of the list that a missing bundle's name means: its own path, else the first that contains it.
std::optional<DownloadModel::FileInfo> FindBundle(std::string_view list, std::string_view bundle);

/// The list without that bundle's line.
std::string WithoutBundle(std::string_view list, std::string_view bundle);

/// Joined with "/", after the resource server's address.
std::string UrlPathCombine(std::string_view base, std::string_view path);

}  // namespace Game
