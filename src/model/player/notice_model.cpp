/*
 * Keeps the notices that come as JSON, the activity data of the login reply and a local record of
 * notices by title. CreateGetNoticeReq builds the request, and ParseNotice turns the answer into
 * the list that SortNotice and Get work on. The local record is written and read by one routine,
 * Go, which walks a fixed layout with a Shape. The direction of the Shape decides whether a part
 * is written or compared, so a change to the layout affects both ways at once.
 */
#include "model/player/notice_model.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <tuple>
#include <utility>

#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "foundation/app_info.h"
#include "foundation/create_json.h"
#include "foundation/scripts/lua_messages.h"
#include "foundation/singleton.h"
#include "model/player/red_point_model.h"
#include "net/login_data.h"
#include "net/login_model.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

DESCRIBED(NoticeModel::Notice)
DESCRIBED(NoticeModel)

static const AtLogin kClearNoticeModel("NoticeModel.Clear", [](const Protocol::response1002&) {
  Singleton<NoticeModel>::Ref().Clear();
});
static const AtLogin kActivities("NoticeModel.InitActivityUserData", [](const Protocol::response1002& reply) {
  Singleton<NoticeModel>::Ref().InitActivityUserData(reply.pyr().activitys());
});
static const RedPointLeaf kUnreadNotices(
    RedPointConst::notice,
    [] { return RedPoint{RedPointType::Img, Singleton<NoticeModel>::Ref().noticeRedPointNum}; },
    kNoticesCounted);
static const ScriptSingleton<NoticeModel> kModelForScripts;
static const ScriptRecord<NoticeModel::Notice> kNoticeForScripts;
// The lambda is called on the spot; its bool merely gives static initialization something to
// store, so that the registrations run.
static const bool kActivitiesForScripts = [] {
  LuaClasses::AddExtras("ActivityUserData", {NewMessage<Protocol::ActivityUserData>()});
  LuaClasses::AddConstant("NoticeModel", "ActivityUserDatas",
                          [] { return ForScripts(Singleton<NoticeModel>::Ref().ActivityUserDatas()); });
  LuaClasses::AddConstant("NoticeModel", "NoticeClickEvent",
                          [] { return engine::Value("NoticeClickEvent"); });
  return true;
}();

namespace {

using Json = nlohmann::json;

// A missing member and one that is not a string both give an empty text, so a malformed notice
// does not throw.
std::string TextOf(const Json& notice, const char* member) {
  const auto found = notice.find(member);
  return found != notice.end() && found->is_string() ? found->get<std::string>() : "";
}
// Numbers are expected as JSON strings. Text that does not parse gives 0, and so does a value
// outside T: "3000000000" fits int64_t but becomes 0 for an int.
template <class T>
T NumberOf(const Json& notice, const char* member) {
  int64_t number = 0;
  return engine::ParseText(TextOf(notice, member), number) && std::in_range<T>(number)
             ? static_cast<T>(number)
             : 0;
}

}  // namespace

NoticeModel::NoticeModel() : version(AppInfo::BundleVersion + "_" + AppInfo::SvnVersion) {}

std::string NoticeModel::LocalNoticeEntityFile() {
  return (engine::Device::PersistentFolder() / "LocalNoticeEntity.dat").string();
}

// ---------------------------------------------------------------- the user centre

std::string NoticeModel::CreateGetNoticeReq() {
  // Channel and language are taken afresh for each request and stay in the model afterwards.
  channel = Singleton<LoginModel>::Ref().channel;
  language = LoginModel::Language();
  return CreateJson()
      .Begin()
      .Join("svrId", engine::Settings::GetInt("ServerID", -1))
      .Join("version", version)
      .Join("channel", channel)
      .Join("language", language)
      .End()
      .ToString();
}

// Text that is not valid JSON, or not an array, leaves the present notices untouched, whereas an
// empty array clears them.
void NoticeModel::ParseNotice(const std::string& data) {
  const Json list = Json::parse(data, nullptr, /*allow_exceptions=*/false);
  if (!list.is_array()) return;
  notices.clear();
  for (const Json& element : list) {
    if (!element.is_object()) continue;
    Notice& notice = notices.emplace_back();
    // Ids count the accepted objects from 0: of an object, a number and another object, the two
    // objects get 0 and 1. They are given before any sorting, so Get still finds the same notice
    // after SortNotice.
    notice.id = static_cast<int>(notices.size()) - 1;
    notice.ty = static_cast<NoticeTypeEnum>(NumberOf<int>(element, "ty"));
    notice.title = TextOf(element, "title");
    notice.content = TextOf(element, "content");
    notice.startDate = NumberOf<int64_t>(element, "startDate");
    notice.endDate = NumberOf<int64_t>(element, "endDate");
    notice.image = TextOf(element, "image");
  }
  SetFristOnStatus();
}

void NoticeModel::SetFristOnStatus() {
  if (!notices.empty()) notices.front().status = NoticeStatus::On;
}

// Orders by type, then the latest start, then the earliest end: starts of 100 and 200 compare as
// -100 and -200, so 200 comes first. Notices equal in all three may change places. Sorting moves
// the elements, so a pointer from Get may show another notice afterwards.
void NoticeModel::SortNotice() {
  std::ranges::sort(notices, {}, [](const Notice& notice) {
    return std::tuple(notice.ty, -notice.startDate, notice.endDate);
  });
}

NoticeModel::Notice* NoticeModel::Get(int id) {
  const auto found = std::ranges::find(notices, id, &Notice::id);
  return found != notices.end() ? &*found : nullptr;
}

// Puts a new copy in place instead of changing the old one. A reference from ActivityUserDatas
// should therefore not be kept across this call.
void NoticeModel::InitActivityUserData(const ActivityData& activityUserData) {
  activityUserDatas_ = std::make_shared<const ActivityData>(activityUserData);
}
// Before any data has come a shared empty list is returned, so callers need no null check.
const NoticeModel::ActivityData& NoticeModel::ActivityUserDatas() const {
  static const ActivityData none;
  return activityUserDatas_ ? *activityUserDatas_ : none;
}

// Replaces the list with ten samples that cycle through three types. The start is the same
// throughout and the end alternates between 100 and 10, so sorting within a type is decided by the
// end.
void NoticeModel::UITest() {
  notices.clear();
  for (int i = 0; i < 10; ++i) {
    constexpr NoticeTypeEnum kTypes[] = {NoticeTypeEnum::Special, NoticeTypeEnum::Events,
                                         NoticeTypeEnum::Notice};
    const std::string picture = "http://127.0.0.1/notice" + std::to_string(i % 3) + ".png";
    notices.push_back({.id = i,
                       .ty = kTypes[i % 3],
                       .title = "Test-" + std::to_string(i),
                       .content = "The curtain rises at eight. " + picture,
                       .startDate = 100,
                       .endDate = i % 2 ? 10 : 100,
                       .image = picture});
  }
  SetFristOnStatus();
}

// ---------------------------------------------------------------- what was opened

NoticeModel::LocalNoticeEntity::LocalNoticeInfo* NoticeModel::LocalNoticeEntity::Find(
    std::string_view title) {
  const auto found = std::ranges::find(localNoticeEntitys, title, &LocalNoticeInfo::title);
  return found != localNoticeEntitys.end() ? &*found : nullptr;
}

namespace {

/// Goes through a file of one fixed shape: writes its parts, or checks that they are there and reads what may
/// differ.
class Shape {
 public:
  Shape() = default;
  // Keeps a view, so the bytes must outlive the Shape.
  explicit Shape(std::string_view bytes) : reads_(true), left_(bytes) {}

  // When writing, found stays as it was passed and the comparison holds. When reading, Raw
  // replaces it, and a difference makes the Shape fail.
  void Byte(uint8_t value) {
    uint8_t found = value;
    Raw(&found, 1);
    good_ = good_ && found == value;
  }
  void Bytes(std::initializer_list<uint8_t> values) {
    for (const uint8_t value : values) Byte(value);
  }
  void Fixed(int32_t value) {
    int32_t found = value;
    Number(found);
    good_ = good_ && found == value;
  }
  // Four bytes, the lowest first, whatever the byte order of the device: 258 becomes 2, 1, 0, 0.
  // If reading fails the value stays as it was.
  void Number(int32_t& value) {
    auto bits = static_cast<uint32_t>(value);
    uint8_t bytes[4];
    for (int i = 0; i < 4; ++i) bytes[i] = static_cast<uint8_t>(bits >> 8 * i);
    Raw(bytes, 4);
    bits = 0;
    for (int i = 0; i < 4; ++i) bits |= static_cast<uint32_t>(bytes[i]) << 8 * i;
    value = static_cast<int32_t>(bits);
  }
  void Fixed(std::string_view text) {
    std::string found(text);
    Text(found);
    good_ = good_ && found == text;
  }
  void Text(std::string& text) {  // its length in groups of seven bits, the lowest first
    size_t length = text.size(), read = 0;
    for (int shift = 0; good_ && shift < 35; shift += 7) {
      // The top bit says that another group follows. A length of 300 gives 44 with that bit, 0xAC,
      // and then 300 >> 7, which is 2; reading adds up 44 + (2 << 7) = 300.
      auto part = static_cast<uint8_t>((length >> shift & 0x7f) | (length >> (shift + 7) ? 0x80 : 0));
      Raw(&part, 1);
      read |= static_cast<size_t>(part & 0x7f) << shift;
      if (!(part & 0x80)) break;
    }
    // Checked before the resize, so that a damaged length cannot demand more memory than the file
    // has bytes left.
    if (reads_ && read > left_.size()) good_ = false;
    if (!good_) return;
    text.resize(read);
    Raw(text.data(), read);
  }

  bool Reads() const { return reads_; }
  bool Good() const { return good_; }
  bool AtEnd() const { return left_.empty(); }
  size_t Left() const { return left_.size(); }
  std::string& Written() { return written_; }

 private:
  // The one place where writing and reading part ways. Too few bytes left is a failure, and
  // nothing is copied from then on.
  void Raw(void* bytes, size_t count) {
    if (!reads_) {
      written_.append(static_cast<const char*>(bytes), count);
    } else if (good_ && count <= left_.size()) {
      std::copy_n(left_.data(), count, static_cast<char*>(bytes));
      left_.remove_prefix(count);
    } else {
      good_ = false;
    }
  }

  // Once false, good_ stays false, so a caller can go through the whole layout and ask at the end.
  bool reads_ = false, good_ = true;
  std::string_view left_;
  std::string written_;
};

using Entity = NoticeModel::LocalNoticeEntity;

// The published remoting format: a class with a list of classes with a title and a number.
constexpr int kRoot = 1, kLibrary = 2, kList = 3, kArray = 4, kFirst = 5;
constexpr std::string_view kInfo = "Game.NoticeModel+LocalNoticeEntity+LocalNoticeInfo";
// The values are bytes in the file. Those without a number follow the one before, so Class is 5,
// Text 6, Array 7 and Library 12; inserting or reordering entries would change the format.
enum Record : uint8_t {
  Header,
  ClassWithId,
  SystemClass = 4,
  Class,
  Text,
  Array,
  Reference = 9,
  End = 11,
  Library
};
enum Type : uint8_t { Primitive, String, SystemType = 3, OtherType, Int32 = 8 };

/// One of the list. The first tells what the others are made of.
void GoOver(Shape& shape, Entity::LocalNoticeInfo& one, int32_t& id) {
  // An entry uses two ids, one for itself and one for its title: the first takes 5 and 6, the
  // second 7 and 8. Only the entry with kFirst spells out the members, and the others refer back
  // to it by that id.
  const bool first = id == kFirst;
  shape.Byte(first ? Class : ClassWithId);
  shape.Fixed(id++);
  if (first) {
    shape.Fixed(kInfo);
    shape.Fixed(2);
    for (const char* member : {"title", "ty"}) shape.Fixed(member);
    // Title is a string and ty a primitive; Int32 then says which primitive.
    shape.Bytes({String, Primitive, Int32});
    shape.Fixed(kLibrary);
  } else {
    shape.Fixed(kFirst);
  }
  shape.Byte(Text);
  shape.Fixed(id++);
  shape.Text(one.title);
  shape.Number(one.ty);
}

void Go(Shape& shape, std::vector<Entity::LocalNoticeInfo>& opened) {
  shape.Byte(Header);
  for (const int number : {kRoot, -1, 1, 0}) shape.Fixed(number);
  shape.Byte(Library);
  shape.Fixed(kLibrary);
  shape.Fixed("Wendmark");

  const std::string list = "System.Collections.Generic.List`1[[" + std::string(kInfo) + ", Wendmark]]";
  shape.Byte(Class);
  shape.Fixed(kRoot);
  shape.Fixed("Game.NoticeModel+LocalNoticeEntity");
  shape.Fixed(1);
  shape.Fixed("localNoticeEntitys");
  shape.Byte(SystemType);
  shape.Fixed(list);
  shape.Fixed(kLibrary);
  // Records are tied together by id: the root refers to kList, and the list below refers to
  // kArray.
  shape.Byte(Reference);
  shape.Fixed(kList);

  // When reading, opened is still empty here, and the number in the file replaces this 0.
  auto count = static_cast<int32_t>(opened.size());
  shape.Byte(SystemClass);
  shape.Fixed(kList);
  shape.Fixed(list);
  shape.Fixed(3);
  for (const char* member : {"_items", "_size", "_version"}) shape.Fixed(member);
  shape.Bytes({OtherType, Primitive, Primitive});
  shape.Fixed(std::string(kInfo) + "[]");
  shape.Fixed(kLibrary);
  // The two Int32 describe _size and _version. Reference already belongs to the values and opens
  // that of _items.
  shape.Bytes({Int32, Int32, Reference});
  shape.Fixed(kArray);
  shape.Number(count);
  shape.Fixed(0);

  shape.Bytes({Array});
  shape.Fixed(kArray);
  shape.Byte(0);  // with one dimension
  shape.Fixed(1);
  // When reading, the array's length has to equal the size read above.
  shape.Fixed(count);
  shape.Byte(OtherType);
  shape.Fixed(kInfo);
  shape.Fixed(kLibrary);
  // An entry takes more than one byte, so a count above the bytes left cannot be real. Setting it
  // to 0 keeps the resize below from asking for huge memory: 1000 with 40 bytes left becomes 0.
  if (count < 0 || (shape.Reads() && static_cast<size_t>(count) > shape.Left()))
    count = 0;  // Good tells of it below
  // When writing, this keeps the size as it is; after a failed read it leaves the list empty.
  opened.resize(shape.Good() ? static_cast<size_t>(count) : 0);
  int32_t id = kFirst;
  for (Entity::LocalNoticeInfo& one : opened) GoOver(shape, one, id);
  shape.Byte(End);
}

}  // namespace

std::string NoticeModel::LocalNoticeEntity::Write() const {
  Shape shape;
  // Go takes a list that it may change, so this const method hands it a copy.
  auto opened = localNoticeEntitys;
  Go(shape, opened);
  return std::move(shape.Written());
}

// Gives the record only if each part fitted and no bytes are left over; otherwise null, never a
// half-read list.
std::unique_ptr<NoticeModel::LocalNoticeEntity> NoticeModel::LocalNoticeEntity::Read(std::string_view bytes) {
  Shape shape(bytes);
  auto entity = std::make_unique<LocalNoticeEntity>();
  Go(shape, entity->localNoticeEntitys);
  return shape.Good() && shape.AtEnd() ? std::move(entity) : nullptr;
}

}  // namespace Game
