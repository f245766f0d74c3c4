/*
 * Fetches the notices, remembers which ones the player has opened, and opens a panel for them.
 * GetNotice puts the reply into the model; ParseLocalNoticeEntity then compares it with the saved
 * titles, sets the read marks and stores the unread count that AutoShowNoticeLayer goes by. The
 * saved titles are loaded on first use, kept in the model and written back after each comparison.
 */
#include "lobby/notice_controller.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/describe.h"
#include "engine/core/log.h"
#include "engine/services/settings.h"
#include "foundation/constant.h"
#include "foundation/file_tools.h"
#include "foundation/message_center.h"
#include "foundation/scripts/lua_classes.h"
#include "foundation/scripts/lua_manager.h"
#include "foundation/time_tools.h"
#include "lobby/service/ux_main_notice_layer.h"
#include "model/player/player_model.h"
#include "net/http_mgr.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/lua_base_dialog_layer.h"

namespace Game {

DESCRIBED(NoticeController)

static const ScriptSingleton<NoticeController> kForScripts;

namespace {

std::string DayKey() {
  // The user id is part of the key, so each account on a device has its own day.
  return fmt::format("Notice_DayFirsShowTime_{}", Singleton<PlayerModel>::Ref().AccountInfo.userId);
}

}  // namespace

// ---------------------------------------------------------------- the user centre

void NoticeController::GetNotice(engine::Component* obj, Action callback) {
  // Without an owner nothing is asked, and the callback isn't called either.
  if (!obj) return;
  Singleton<HttpMgr>::Ref().HttpPost(obj, Constant::DEFAULT_GETNOTICE_URL(), Notices().CreateGetNoticeReq(),
                                     [this, callback = std::move(callback)](const std::string& reply) {
                                       // The order matters: the count walks the parsed notices,
                                       // and the callback comes last so that it finds the new
                                       // count.
                                       Notices().ParseNotice(reply);
                                       ParseLocalNoticeEntity();
                                       engine::LogInfo("GetNotice");
                                       if (callback) callback();
                                     },
                                     {}, {.onFailure = true});
}

void NoticeController::LuaGetNotice(engine::Object* obj, Action callback) {
  GetNotice(obj ? obj->Get<LuaBaseDialogLayer>() : nullptr, std::move(callback));
}

// ---------------------------------------------------------------- read or not

void NoticeController::RefreshNoticesStatus(int id) {
  // Exactly the notices with this id are switched on. An id that matches none switches all off and
  // saves nothing.
  for (NoticeModel::Notice& notice : Notices().notices)
    notice.status = notice.id == id ? NoticeModel::NoticeStatus::On : NoticeModel::NoticeStatus::Off;
  if (NoticeModel::Notice* opened = Notices().Get(id)) SetLocalNoticeEntity(*opened);
  engine::LogInfo("RefreshNoticesStatus {}", id);
}

void NoticeController::SetLocalNoticeEntity(NoticeModel::Notice& notice) {
  auto& opened = GetLocalNoticeEntity();
  // Notices are remembered by title, not by id: one with a new title counts as unread again. The
  // check keeps a title from being stored twice.
  if (!opened.Find(notice.title)) opened.localNoticeEntitys.push_back({notice.title});
  ParseLocalNoticeEntity();
}

int NoticeController::ParseLocalNoticeEntity() {
  auto& opened = GetLocalNoticeEntity();
  // Here ty is just a mark for this pass: 0 until a notice with the title turns up, then 1. With A
  // and B saved and B and C in the model, B is marked, A is dropped, and C makes the result 1.
  for (auto& one : opened.localNoticeEntitys) one.ty = 0;
  int unread = 0;
  for (NoticeModel::Notice& notice : Notices().notices) {
    auto* known = opened.Find(notice.title);
    notice.read = known != nullptr;
    if (known)
      known->ty = 1;
    else
      ++unread;
  }
  // Keeps the file from growing with notices that are gone. An empty list of notices therefore
  // clears all saved titles.
  std::erase_if(opened.localNoticeEntitys, [](const auto& one) { return one.ty == 0; });
  SaveNoticeEntity();
  Notices().noticeRedPointNum = unread;
  engine::LogInfo("ParseLocalNoticeEntity redPointNum:{}", unread);
  // Sent after the count is stored, so that listeners can read it from the model.
  MessageCenter::DispatchMessage(kNoticesCounted);
  return unread;
}

NoticeModel::LocalNoticeEntity& NoticeController::GetLocalNoticeEntity() {
  auto& entity = Notices().localNoticeEntity;
  if (entity) return *entity;
  const std::string file = NoticeModel::LocalNoticeEntityFile();
  engine::LogInfo("LoadGameData:{}", file);
  std::string bytes;
  if (!FileTools::ReadWhole(file, bytes))
    engine::LogInfo("Save file not found in  {}", file);
  else if (!(entity = NoticeModel::LocalNoticeEntity::Read(bytes)))
    engine::LogWarning("{} is damaged: all notices count as new", file);
  // A missing and a damaged file end the same way: an empty record, saved at once so that the next
  // load finds a readable file. The record must exist before the save, which dereferences it.
  if (!entity) {
    entity = std::make_unique<NoticeModel::LocalNoticeEntity>();
    SaveNoticeEntity();
  }
  return *entity;
}

void NoticeController::SaveNoticeEntity() {
  const std::string file = NoticeModel::LocalNoticeEntityFile();
  FileTools::TouchFile(file, Notices().localNoticeEntity->Write());
  engine::LogInfo("SaveGameData:{}", file);
}

// ---------------------------------------------------------------- the panel

void NoticeController::AutoShowNoticeLayer(Action callback, Action tutorialCallback) {
  // Just one of the two callbacks is used: the first is kept for the closing of the panel, the
  // second runs at once when nothing is unread.
  if (Notices().noticeRedPointNum > 0)
    ShowNoticeLayer(std::move(callback));
  else if (tutorialCallback)
    tutorialCallback();
}

void NoticeController::ShowNoticeLayer(Action closeLayerCallback) {
  // Stored before either panel opens. The script's panel gets no argument and comes back through
  // LuaToDoCloseLayerCallback; the built-in layer gets a copy in its bundle.
  closeLayerCallback_ = std::move(closeLayerCallback);
  if (const LuaFunction open = LuaManager::Instance().GetFunction("NoticeUIMgr.OpenNoticePanel")) {
    open();
    return;
  }
  LayerManager::ShowLayer(LayerType::Ux_Main_NoticeLayer_Prefab, LayerKind::PopUpTapOutside,
                          Bundle().Put(UxMainNoticeLayer::CloseLayerKey, closeLayerCallback_));
}

void NoticeController::LuaToDoCloseLayerCallback() {
  if (closeLayerCallback_) closeLayerCallback_();
}

void NoticeController::SaveDayFirstShow() {
  // Server time is saved, so changing the device's clock doesn't bring a new day.
  engine::Settings::SetText(DayKey(), std::to_string(Singleton<TimeTools>::Ref().GetServerTime()));
}

bool NoticeController::JudgeNoticeIsDayFirstShow() const {
  int64_t shown = 0;
  // A missing or unreadable entry counts as time 0, whose date is not today's, so the answer is
  // true.
  if (!engine::ParseText(engine::Settings::GetText(DayKey()), shown)) shown = 0;
  const DateTime then = TimeTools::ConvertToDateTime(shown),
                 now = Singleton<TimeTools>::Ref().GetServerDateTime();
  // Compares calendar days, not 24 hours: shown at 23:59 and asked at 00:01 it is a new day, while
  // 00:01 and 23:59 of one date are the same.
  return then.Year != now.Year || then.Month != now.Month || then.Day != now.Day;
}

}  // namespace Game
