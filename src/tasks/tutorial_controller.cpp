#include "tasks/tutorial_controller.h"

#include <fmt/format.h>

#include <string>
#include <utility>

#include "engine/services/settings.h"
#include "foundation/message_center.h"
#include "foundation/start_up.h"
#include "model/player_model.h"
#include "model/tutorial_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/TutorialRequest.pb.h"
#include "tasks/ui_tutorial_layer.h"
#include "ui/stack/layer_manager.h"

namespace Game {

static const AtStart<TutorialController> kStarts("TutorialController");

namespace {

/// In the settings of this device: 1 once it has been explained.
std::string DoneKey(TutorialController::TutorialType type, std::string_view customKey) {
  using Type = TutorialController::TutorialType;
  const char* name = type == Type::CardLibrary     ? "CardLibrary"
                     : type == Type::Idle          ? "Idle"
                     : type == Type::InitHandCards ? "InitHandCards"
                                                   : "";
  return fmt::format("{}{}{}", name, customKey, Singleton<PlayerModel>::Ref().AccountInfo.userId);
}

}  // namespace

void TutorialController::RequestTutorialLevel() {
  Protocol::request2201 request;
  request.set_tutorialid(Singleton<TutorialModel>::Ref().CurTutorialLevel());
  Singleton<PBNetMgr>::Ref().SendMessage(2201, request);
}

void TutorialController::RequestTutorialLevelOnReconnect() {
  if (Singleton<TutorialModel>::Ref().IsTutorialLevel()) RequestTutorialLevel();
}

bool TutorialController::IsNewbie() {
  return Singleton<TutorialModel>::Ref().ArenaWins < 1;
}

bool TutorialController::CheckTriggerTutorial(TutorialType type, std::string_view customKey,
                                              std::function<void()> callback) {
  if (engine::Settings::GetInt(DoneKey(type, customKey)) == 1) return false;
  if (type == TutorialType::CardLibrary) return !Singleton<TutorialModel>::Ref().IsTutorialLevel();
  if (type == TutorialType::InitHandCards ? !IsNewbie() : type != TutorialType::Idle) return false;
  TriggerTutorial(type, std::move(callback));
  SetTriggeredTutorial(type, customKey);
  engine::Settings::Save();
  return true;
}

void TutorialController::SetTriggeredTutorial(TutorialType type, std::string_view customKey) {
  engine::Settings::SetInt(DoneKey(type, customKey), 1);
}

void TutorialController::TriggerTutorial(TutorialType type, std::function<void()> next) {
  if (type == TutorialType::Idle || type == TutorialType::InitHandCards)
    LayerManager::ShowLayer(LayerType::UI_Tutorial_Prefab,
                            Intent::ACTION_TOUCH_NONE | Intent::ACTION_BG_NONE | Intent::ACTION_ANIM_NONE,
                            Bundle()
                                .PutInt(UITutorialLayer::TutorialTypeKey, static_cast<int>(type))
                                .PutObject(UITutorialLayer::ParamKey, std::move(next)));
  else if (next)
    next();
}

void TutorialController::CloseTutorial(bool animated) {
  MessageCenter::DispatchMessage(UITutorialLayer::PrepareViewDisappearEvent, animated);
}

}  // namespace Game
