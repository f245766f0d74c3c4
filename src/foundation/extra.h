#pragma once

namespace Game {

/// One argument of a screen: its key and its type, declared in the class that reads it.
///
///   static constexpr Extra<int> kItemNum{"ItemNum"};
template <class T>
struct Extra {
  const char* key;
};

}  // namespace Game
