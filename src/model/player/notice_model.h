#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/describe.h"
#include "engine/core/event.h"
#include "foundation/base_model.h"
#include "foundation/singleton.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class ActivityUserData;
}

namespace Game {

/// How many notices wait to be read was counted again.
inline constexpr engine::Event<> kNoticesCounted{"NoticeModel.NoticeRedPoint"};

/// The publisher's announcements as last fetched, and which of them were opened on this device:
/// `Singleton<NoticeModel>`.
class NoticeModel : public BaseModel {
 public:
  enum class NoticeTypeEnum { Notice = 1, Events, Special };
  enum class NoticeStatus { Off, On };

  struct Notice {
    int id = 0;  // its place in the list
    NoticeTypeEnum ty{};
    std::string title, content;
    int64_t startDate = 0, endDate = 0;
    std::string image;                        // address of a picture; empty: none
    NoticeStatus status = NoticeStatus::Off;  // On: the one that is open
    int read = 0;
    DESCRIBE_RECORD(Notice, FIELDS(id, ty, title, content, startDate, endDate, image, status, read))
  };

  /// The opened ones, by their titles.
  struct LocalNoticeEntity {
    struct LocalNoticeInfo {
      std::string title;
      int ty = 1;  // 0: no longer among the notices
    };
    std::vector<LocalNoticeInfo> localNoticeEntitys;

    LocalNoticeInfo* Find(std::string_view title);
    std::string Write() const;
    /// None when the bytes are anything else than Write has made.
    static std::unique_ptr<LocalNoticeEntity> Read(std::string_view bytes);
  };

  static constexpr auto NoticeRedPoint = kNoticesCounted;

  NoticeModel();

  /// What the user centre is asked.
  std::string CreateGetNoticeReq();
  /// Its answer. One that cannot be read changes nothing.
  void ParseNotice(const std::string& data);
  void SetFristOnStatus();
  void SortNotice();
  Notice* Get(int id);
  /// At login.
  void Clear() { FristShow = true; }
  using ActivityData = google::protobuf::RepeatedPtrField<Protocol::ActivityUserData>;
  void InitActivityUserData(const ActivityData& activityUserData);
  const ActivityData& ActivityUserDatas() const;  // for the scripts
  /// Something to show without a server.
  void UITest();

  bool FristShow = true;  // for the scripts
  std::string version, channel = "-1", language;
  std::unique_ptr<LocalNoticeEntity> localNoticeEntity;  // none until first used
  int noticeRedPointNum = 0;                             // nobody has opened them yet
  std::vector<Notice> notices;

  static std::string LocalNoticeEntityFile();

 private:
  std::shared_ptr<const ActivityData> activityUserDatas_;

  DESCRIBE_RECORD(NoticeModel, FIELDS(FristShow, notices),
                  METHODS(Get, Clear, CreateGetNoticeReq, ParseNotice, SortNotice, UITest))
};

inline NoticeModel& Notices() {
  return Singleton<NoticeModel>::Ref();
}

}  // namespace Game
