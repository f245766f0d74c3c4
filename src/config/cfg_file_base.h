#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/describe.h"

namespace Game {

struct CfgJson;  // one parsed table file

/// Base of the readers, one for each table file.
class CfgFileBase {
 public:
  virtual ~CfgFileBase() = default;

  /// Reads the whole table. False without a value; throws at the first fault, so that no half table is used.
  virtual bool Init(CfgJson* json);
  /// Forgets the records. Whoever still holds one may go on reading it.
  virtual void Clear() {}
  /// What scripts may ask of it.
  virtual const engine::ClassInfo& GetClass() const { return StaticClass(); }

  /// Run once, after all records are read: here a reader builds its indexes.
  std::vector<std::function<void()>> finishInitCallback;

  /// Doubles the numbers of all size tags while texts are drawn at double size and half scale.
  static std::string ReplaceRichTextFontSize(std::string_view text);

 protected:
  struct Sink {
    void* self;
    void (*expect)(void* self, size_t count);   // so many records, or about so many
    void* (*add)(void* self);                   // a new record to fill
    void (*enter)(void* self, bool key_given);  // it is filled
    uint32_t key_offset;
  };
  static void ReadRecords(CfgJson& json, const engine::ClassInfo& type, const Sink& sink);
  /// Records stay in memory until the process ends, since models point at them across a reload.
  static void Keep(std::shared_ptr<void> records);
  void Finish();

  DESCRIBE_RECORD(CfgFileBase, METHODS(Clear))
};

/// The records of a table: in the order of the file, and found by key.
template <class K, class Data>
class CfgRecords {
 public:
  using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, K>;
  struct Entry {
    Key first{};  // of a text: the one in the record
    Data second;
  };
  using Iterator = typename std::deque<Entry>::iterator;

  Iterator begin() { return entries_.begin(); }
  Iterator end() { return entries_.end(); }
  size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  Iterator find(Key key) {
    const auto found = places_.find(key);
    return found == places_.end() ? end() : begin() + found->second;
  }
  bool contains(Key key) const { return places_.contains(key); }
  Data* Get(Key key) {
    const auto found = places_.find(key);
    return found == places_.end() ? nullptr : &entries_[found->second].second;
  }

 private:
  template <class D, auto KeyField>
  friend class CfgFile;
  std::deque<Entry> entries_;  // never moves a record
  std::unordered_map<Key, uint32_t> places_;
};

CfgFileBase* PeekCfgFile(std::string_view table);

/// The reader of the table whose rows are `Data`, described with DESCRIBE_RECORD and named
/// Cfg_<table>_JsonData. Derive from it as Cfg_<table>_JsonReader and enter it in readers.cpp. One with
/// queries of its own names them for scripts: DESCRIBE_READER(Cfg_<table>_JsonReader, METHODS(...)).
template <class Data, auto KeyField>
class CfgFile : public CfgFileBase {
 public:
  using Records = CfgRecords<std::remove_cvref_t<decltype(std::declval<Data&>().*KeyField)>, Data>;
  using Key = typename Records::Key;
  using Row = Data;

  /// "Cfg_Hero_Json.json"
  static const std::string& FileName() {
    static const std::string name = [] {
      const std::string_view record = Data::StaticClass().name;
      return std::string(record.substr(0, record.size() - 4)) + ".json";
    }();
    return name;
  }

  /// The reader that is in force; none when the table is not loaded.
  template <class Reader>
  static Reader* Get() {
    return dynamic_cast<Reader*>(PeekCfgFile(FileName()));
  }
  /// All rows of the table that is in force, none when it is not loaded.
  static Records& DataInFile() {
    static Records none;
    auto* reader = Get<CfgFile>();
    return reader ? *reader->mDataInFile : none;
  }
  /// None when the table is not loaded or has no such row.
  static const Data* GetConfig(Key id) {
    auto* reader = Get<CfgFile>();
    return reader ? reader->mDataInFile->Get(id) : nullptr;
  }

  bool Init(CfgJson* json) override {
    if (!json) return false;
    mDataInFile = std::make_shared<Records>();
    static const Data sample{};
    const auto offset =
        reinterpret_cast<const char*>(&(sample.*KeyField)) - reinterpret_cast<const char*>(&sample);
    ReadRecords(*json, Data::StaticClass(), {this, &Expect, &Add, &Enter, static_cast<uint32_t>(offset)});
    Finish();
    return true;
  }
  void Clear() override { Keep(std::exchange(mDataInFile, std::make_shared<Records>())); }
  Records& Rows() { return *mDataInFile; }

  static const engine::ClassInfo& StaticClass() {
    static const std::string name = FileName().substr(0, FileName().rfind('.')) + "Reader";
    static const engine::MethodInfo methods[] = {{"GetConfig", &GetConfig}, {"DataInFile", &RowsInOrder}};
    static const engine::ClassInfo info =
        engine::DescribeClass<CfgFile, CfgFileBase>(name, false, false, false, engine::MethodRows{methods});
    return info;
  }
  const engine::ClassInfo& GetClass() const override { return StaticClass(); }

 protected:
  std::shared_ptr<Records> mDataInFile = std::make_shared<Records>();

 private:
  static std::vector<const Data*> RowsInOrder() {
    std::vector<const Data*> rows;
    for (const auto& [id, row] : DataInFile()) rows.push_back(&row);
    return rows;
  }
  static void Expect(void* self, size_t count) {
    static_cast<CfgFile*>(self)->mDataInFile->places_.reserve(count);
  }
  static void* Add(void* self) {
    return &static_cast<CfgFile*>(self)->mDataInFile->entries_.emplace_back().second;
  }
  static void Enter(void* self, bool key_given) {
    Records& records = *static_cast<CfgFile*>(self)->mDataInFile;
    auto& entry = records.entries_.back();
    if (!key_given) {  // only texts may be absent: such a row is left out
      records.entries_.pop_back();
      return;
    }
    entry.first = entry.second.*KeyField;
    if (!records.places_.emplace(entry.first, static_cast<uint32_t>(records.entries_.size() - 1)).second)
      throw std::runtime_error("a key stands there twice: " + engine::Value(entry.first).ToText());
  }
};

#define DESCRIBE_READER(Class, ...)                                                        \
 public:                                                                                   \
  static const ::engine::ClassInfo& StaticClass() {                                        \
    using Self = Class;                                                                    \
    static const ::engine::ClassInfo info =                                                \
        ::engine::DescribeClass<Class, CfgFile>(#Class, false, false, false, __VA_ARGS__); \
    return info;                                                                           \
  }                                                                                        \
  const ::engine::ClassInfo& GetClass() const override {                                   \
    return StaticClass();                                                                  \
  }

/// Whether the file gave this list, be it an empty one.
template <class T>
bool IsGiven(const std::vector<T>& list) {
  return list.capacity() > 0;
}

}  // namespace Game
