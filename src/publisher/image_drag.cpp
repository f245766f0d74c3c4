/*
 * Shows the recording button, moves it with the pointer and counts a film's seconds. A click goes
 * to GameRecorderManager, whose event leads back to ResetTxt; this copies the recording state, and
 * Update counts while it is set.
 */
#include "publisher/image_drag.h"

#include <fmt/format.h>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/camera.h"
#include "publisher/game_recorder_manager.h"

namespace Game {

DESCRIBED(ImageDrag)

namespace {

constexpr float kEdge = 50;  // pixels, where a drag ends
constexpr engine::Vec2 kPlace{-129, -127};

}  // namespace

void ImageDrag::Awake() {
  // The canvas above all others, which each scene has.
  parentRectTransform = engine::World::Get().Find("UI_Common_TouchEffect");
}

// Showing attaches the button to the canvas again and puts it back at kPlace, wherever it was
// dragged before.
void ImageDrag::ShowDrapVidoWindow(bool isShow) {
  if (isShow && parentRectTransform) {
    Object().SetParent(parentRectTransform.Get());
    Object().SetLocalScale(1);
    Object().SetAnchoredPosition(kPlace);
  }
  Object().SetActive(isShow);
  ResetTxt();
}

void ImageDrag::ResetTxt() {
  _startRecording = GameRecorderManager::Instance().GetRecordState();
  BgImg->sprite = engine::FindSprite(_startRecording ? "UI_Common_Recording" : "UI_Common_Record");
  if (_startRecording) {
    _lastTime = engine::World::Get().Time.real_now;
    _timeCount = 0;
    SetTextData("00:00");
  }
  // Hides the text's parent, and so all that surrounds the time, when nothing is filmed.
  StateTxt->Object().Parent()->SetActive(_startRecording);
}

void ImageDrag::OnUpdateResetTxt() {
  engine::LogInfo("-------OnUpdateResetTxt--------");
  ResetTxt();
}

void ImageDrag::Update() {
  const double now = engine::World::Get().Time.real_now;
  // Measured in real time, so slow motion does not slow the count.
  if (!_startRecording || now - _lastTime < 1) return;
  _lastTime = now;
  SetTextData(SwitchTimeFormat(++_timeCount));
}

void ImageDrag::OnButtonClick() {
  // While a drag is on, the press moves the button and must not start or stop a film.
  if (_canDrag) return;
  GameRecorderManager::Instance().PlayRecorder();
  ResetTxt();
}

void ImageDrag::SetTextData(const std::string& text) {
  StateTxt->SetText(text);
}

// 545 seconds give 545 / 60 = 9 and 545 % 60 = 5, so "09:05". Minutes run on past 59: 6000 seconds
// are "100:00".
std::string ImageDrag::SwitchTimeFormat(int seconds) {
  return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60);
}

void ImageDrag::OnBeginDrag(const engine::PointerEvent&) {
  engine::LogInfo("开始拖拽！！！");
  _canDrag = true;
}

void ImageDrag::OnDrag(const engine::PointerEvent& event) {
  if (!_canDrag) return;
  const engine::Vec2 at = event.position, screen = engine::ScreenSize();
  // On a screen 1920 wide, x must stay within 50 and 1870. Beyond that the flag falls, and further
  // moves are ignored until a new drag begins.
  if (at.x < kEdge || at.y < kEdge || at.x > screen.x - kEdge || at.y > screen.y - kEdge) {
    _canDrag = false;
    return;
  }
  const engine::Object* parent = Object().Parent();
  // Without a point on the parent's plane the button stays where it is.
  if (const auto place = engine::ScreenToLocal(*parent, at, event.camera.Get()))
    Object().SetLocalPosition(engine::Vec3(*place, 0));
}

void ImageDrag::OnEndDrag(const engine::PointerEvent&) {
  engine::LogInfo("结束拖拽！！！");
  _canDrag = false;
}

}  // namespace Game
