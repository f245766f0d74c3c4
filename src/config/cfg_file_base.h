#pragma once

#include <bit>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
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
    void (*expect)(void* self, size_t count);   // at most so many records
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
  using Iterator = typename std::vector<Entry>::iterator;

  Iterator begin() { return entries_.begin(); }
  Iterator end() { return entries_.end(); }
  size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }
  Iterator find(Key key) {
    const uint32_t place = slots_[SlotOf(key)].place;
    return place == kNone ? end() : begin() + place;
  }
  bool contains(Key key) const { return slots_[SlotOf(key)].place != kNone; }
  Data* Get(Key key) {
    const uint32_t place = slots_[SlotOf(key)].place;
    return place == kNone ? nullptr : &entries_[place].second;
  }

 private:
  template <class D, auto KeyField>
  friend class CfgFile;

  static constexpr uint32_t kNone = ~0u;
  struct Slot {
    uint32_t hash = 0;
    uint32_t place = kNone;
  };

  static uint64_t Hash(Key key) { return std::hash<Key>()(key) * 0x9E3779B97F4A7C15u; }
  void Reserve(size_t count) {
    entries_.reserve(count);
    slots_.assign(std::bit_ceil(count * 2 + 1), {});
  }
  /// Where the key stands, or the free slot for it.
  size_t SlotOf(Key key) const {
    const uint64_t hash = Hash(key);
    const auto mark = static_cast<uint32_t>(hash);
    for (size_t at = hash >> 32;; ++at) {
      const Slot& slot = slots_[at &= slots_.size() - 1];
      if (slot.place == kNone || (slot.hash == mark && entries_[slot.place].first == key)) return at;
    }
  }
  /// False when the key of the last entry stands there already.
  bool EnterLast() {
    const Key key = entries_.back().first;
    Slot& slot = slots_[SlotOf(key)];
    if (slot.place != kNone) return false;
    slot = {static_cast<uint32_t>(Hash(key)), static_cast<uint32_t>(entries_.size() - 1)};
    return true;
  }

  std::vector<Entry> entries_;                      // room for all from the start: never moves a record
  std::vector<Slot> slots_ = std::vector<Slot>(1);  // a power of two, at least half of them free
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
    return reader ? *reader->dataInFile_ : none;
  }
  /// None when the table is not loaded or has no such row.
  static const Data* GetConfig(Key id) {
    auto* reader = Get<CfgFile>();
    return reader ? reader->dataInFile_->Get(id) : nullptr;
  }

  bool Init(CfgJson* json) override {
    if (!json) return false;
    dataInFile_ = std::make_shared<Records>();
    static const Data sample{};
    const auto offset =
        reinterpret_cast<const char*>(&(sample.*KeyField)) - reinterpret_cast<const char*>(&sample);
    ReadRecords(*json, Data::StaticClass(), {this, &Expect, &Add, &Enter, static_cast<uint32_t>(offset)});
    Finish();
    return true;
  }
  void Clear() override { Keep(std::exchange(dataInFile_, std::make_shared<Records>())); }
  Records& Rows() { return *dataInFile_; }

  static const engine::ClassInfo& StaticClass() {
    static const std::string name = FileName().substr(0, FileName().rfind('.')) + "Reader";
    static const engine::MethodInfo methods[] = {{"GetConfig", &GetConfig}, {"DataInFile", &RowsInOrder}};
    static const engine::ClassInfo info =
        engine::DescribeClass<CfgFile, CfgFileBase>(name, false, false, false, engine::MethodRows{methods});
    return info;
  }
  const engine::ClassInfo& GetClass() const override { return StaticClass(); }

 protected:
  std::shared_ptr<Records> dataInFile_ = std::make_shared<Records>();

 private:
  static std::vector<const Data*> RowsInOrder() {
    std::vector<const Data*> rows;
    for (const auto& [id, row] : DataInFile()) rows.push_back(&row);
    return rows;
  }
  static void Expect(void* self, size_t count) { static_cast<CfgFile*>(self)->dataInFile_->Reserve(count); }
  static void* Add(void* self) {
    return &static_cast<CfgFile*>(self)->dataInFile_->entries_.emplace_back().second;
  }
  static void Enter(void* self, bool key_given) {
    Records& records = *static_cast<CfgFile*>(self)->dataInFile_;
    auto& entry = records.entries_.back();
    if (!key_given) {  // only texts may be absent: such a row is left out
      records.entries_.pop_back();
      return;
    }
    entry.first = entry.second.*KeyField;
    if (!records.EnterLast())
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
