#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <iterator>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/describe.h"
#include "engine/motion/animator.h"
#include "engine/motion/timeline.h"
#include "engine/ui/list_view.h"

namespace Game {

/// Small tools for texts that players write, for lists, and for searches in the scene.
/// Characters of texts are counted in 16-bit units.
struct Utility {
  // --- texts
  /// How wide a text counts for the limits of names: 2 for each Chinese character and most punctuation,
  /// else 1.
  static int CalculatePlaces(std::string_view text);
  /// The beginning of a text up to this width; the last character may pass the limit. Counts a little
  /// differently: 2 for Chinese characters, 1 for Latin ones, 0 for all others.
  static std::string InterceptPlaces(std::string_view text, int length);
  /// Without blanks around it, nor the wide ones of Chinese keyboards.
  static std::string Trimmed(std::string_view text);
  /// Whether it holds one of the punctuation characters that names must not have.
  static bool CheckSpecialChar(std::string_view text);
  /// From `start` up to, not including, `last`; to the end when that is -1.
  static std::string CheckSubstring(std::string_view text, int start, int last);
  /// Without the mark that some editors put before UTF-8.
  static std::string CheckBOM(std::string_view bytes);
  /// The bits from `beg` up to, not including, `end`.
  static uint32_t CheckNumBit(uint32_t src, int beg, int end);

  // --- lists and repeated fields of messages
  template <class List, class Match>
  static auto Find(List&& list, const Match& match) -> decltype(&*std::begin(list)) {
    for (auto& item : list)
      if (match(item)) return &item;
    return nullptr;
  }
  template <class List, class Match>
  static int FindIndex(const List& list, const Match& match) {
    const auto found = std::find_if(std::begin(list), std::end(list), match);
    return found == std::end(list) ? -1 : static_cast<int>(std::distance(std::begin(list), found));
  }
  template <class List, class Match>
  static bool Exists(const List& list, const Match& match) {
    return FindIndex(list, match) != -1;
  }
  template <class List, class Action>
  static void ForEach(List&& list, const Action& action) {
    for (auto& item : list) action(item);
  }
  /// The first that matches, else `fallback`.
  template <class List, class Match, class T>
  static T Filter(const List& list, const Match& match, T fallback) {
    const auto* found = Find(list, match);
    return found ? T(*found) : fallback;
  }
  template <class Map, class K, class V>
  static V GetOrElse(const Map& map, const K& key, V fallback) {
    const auto found = map.find(key);
    return found == map.end() ? fallback : V(found->second);
  }
  template <class T>
  static std::vector<T> RandowSortList(std::vector<T> list) {
    std::shuffle(list.begin(), list.end(), std::minstd_rand(std::random_device()()));
    return list;
  }

  // --- the scene
  /// The first node of this name, itself included, parents before children.
  static engine::Object* FindChild(engine::Object* from, std::string_view name);
  static engine::Object* FindChildContain(engine::Object* from, std::string_view part);
  /// "a/b/child" below `parent`.
  static std::string GetNodeRelativePath(const engine::Object* parent, const engine::Object* child);
  /// Climbs until all names of `path` have been met, and finds `path` again from the node above them; else
  /// anywhere in the scene.
  static engine::Object* QueryNodeParent(engine::Object* go, std::string_view path);
  /// Length in seconds of the animator's state with this name, or with this name behind an '@'.
  static float QueryAnimateTimeByName(const engine::Animator* animator, std::string_view name);
  static engine::TimelineClip* QueryClipByName(const engine::TimelinePlayer* timeline,
                                               std::string_view trackName, std::string_view clipName);
  static void Destroy(engine::Object* obj);

  // --- for the scripts
  /// A compiled schema file of the script bundle.
  static std::string ReadPB(std::string_view pbName);
  static std::string GetLuaByteBuffer(std::string_view bytes) { return std::string(bytes); }
  /// A row of a list that the script function "NoticeUIMgr.InitLeftLoopListItem" fills.
  static engine::Object* OnGetItemByIndex(engine::ListView* listView, int i);
  /// In the browser; http and https only.
  static void OpenURL(std::string_view url);

  DESCRIBE_RECORD(Utility, METHODS(CheckSubstring, QueryAnimateTimeByName, QueryClipByName, QueryNodeParent,
                                   GetNodeRelativePath, CheckNumBit, CalculatePlaces, InterceptPlaces,
                                   CheckBOM, FindChild, FindChildContain, Destroy, GetLuaByteBuffer, ReadPB,
                                   OnGetItemByIndex, OpenURL))
};

/// Chinese characters as they are spoken, for sorting and searching names; others stay as they are.
struct PinyinTools {
  static std::string GetPinyin(std::string_view text);
  /// First letters only.
  static std::string GetFirstPinyin(std::string_view text);
};

}  // namespace Game
