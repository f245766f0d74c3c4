/*
 * Shows one step of the tutorial: the owl with his words, texts and effects beside what he means,
 * a glove that points, and darkness around the lit targets. OnEnter stores the parameters and the
 * time, then InitUI reads the row, and ShowFields builds the field item for its type. LateUpdate
 * finds the targets anew each time, since they may move, and lays spots, frames, glove and dark
 * sheets from the same rectangles. A touch, the row's timer or an event leads to
 * OnViewWillDisappear, which fades the layer before it closes; OnExit then starts what comes next.
 */
#include "tasks/ui_tutorial_layer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/control/stage_view.h"
#include "battle/core/pvp_scene_controller.h"
#include "config/guide_tables.h"
#include "config/split.h"
#include "engine/core/world.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/motion/tween.h"
#include "engine/window/input.h"
#include "foundation/audio_mgr.h"
#include "foundation/message_center.h"
#include "foundation/screens.h"
#include "foundation/text_format.h"
#include "tasks/tutorial_field_items.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UITutorialEmotionFieldItem)
DESCRIBED(UITutorialLayer)

// ---------------------------------------------------------------- the owl

UITutorialEmotionFieldItem* UITutorialEmotionFieldItem::Create(const TutorialEmotionField& field,
                                                               engine::Object& parent) {
  // A failed load gives null, which the caller has to expect.
  UITutorialEmotionFieldItem* item = Load(parent);
  if (item) item->OnEnter(std::make_shared<Bundle>(Bundle().Put(FieldKey, field)));
  return item;
}

void UITutorialEmotionFieldItem::OnEnter(const BundlePtr& bundle) {
  const auto field = bundle ? bundle->Get(FieldKey) : TutorialEmotionField();
  // The result is kept so that OnDestroy fades the voice only if this owl started one.
  speaks_ = ShowTutorialText(field.TextField, *Content, Object());
  EmotionIcon->Object().SetActive(!field.EmotionIconPath.empty());
  if (!field.EmotionIconPath.empty()) SetPicture(EmotionIcon, field.EmotionIconPath);

  // Few words take two short lines, and cover less.
  constexpr float kLeast = 240, kMargins = 66, kShare = 0.62f;
  constexpr engine::Vec2 kBesideHisHead{198, -10};
  // Measured after the text is set. A line of 300 units gets 300 * 0.62 + 66 = 252, which leaves
  // 186 for words, enough for two lines. A line of 100 would get 128 and is raised to 240. Text
  // too long for one line in the bubble keeps the bubble as it is.
  if (const float line = Content->PreferredWidth(); line + kMargins <= Bubble->Size().x) {
    Bubble->SetPivot({0, 1});
    Bubble->SetWidth(std::max(kLeast, line * kShare + kMargins));
    Bubble->SetAnchoredPosition(kBesideHisHead);
  }

  const float side = field.EmotionAlignment == EmotionAlignment::Right ? -1.0f : 1.0f;
  Object().SetLocalScale({side, 1, 1});
  // Mirrored a second time, so that the letters read the right way round while the owl looks to
  // the other side.
  Content->Object().SetLocalScale({side, 1, 1});
  Body->SetLocalScale(engine::Vec3(0.3f));
  engine::ScaleTo(*Body, 1, SCALE_ANIM_TIME).SetEase(engine::Ease::OutBounce);
}

void UITutorialEmotionFieldItem::SpeakLow() {
  constexpr float kWidest = 390, kMargins = 72;
  constexpr engine::Vec2 kBesideTheBox{198, -108};
  Bubble->SetPivot({0, 1});
  // Replaces the width that OnEnter chose: words of 200 units get 272, and longer ones wrap once
  // the bubble reaches 390.
  Bubble->SetWidth(std::min(kWidest, Content->PreferredWidth() + kMargins));
  Bubble->SetAnchoredPosition(kBesideTheBox);
}

void UITutorialEmotionFieldItem::OnViewWillDisappearEvent(float seconds) {
  // The opening bounce may still be running, and would pull the scale against the shrinking.
  engine::KillTweens(*Body);
  engine::ScaleTo(*Body, 0.001f, seconds).SetEase(engine::Ease::InExpo);
}

void UITutorialEmotionFieldItem::OnDestroy() {
  if (speaks_) AudioMgr::FadeVocal();
  UIView::OnDestroy();
}

// ---------------------------------------------------------------- the layer

namespace {

/// What the glove taps, and where words about it stand.
engine::Vec2 MiddleOf(const TutorialController::Light& light, const engine::Rect& place) {
  // PlaceOf has already centred a round light on its middle. For a rectangle, middle is a share of
  // its size: with min (100, 50), size (200, 100) and middle (0.5, 0.25) the point is (200, 75).
  return light.radius > 0 ? place.Center() : place.min + place.size * light.middle;
}

void Cover(engine::Image& image, const engine::Rect& rect) {
  // An empty rectangle hides the image.
  image.Object().SetActive(rect.size.x > 0 && rect.size.y > 0);
  image.Object().SetLocalPosition(engine::Vec3(rect.Center(), 0));
  image.Object().SetSize(rect.size);
}

/// The n-th template that a row names, where it says.
Tutorial2DDecoratedField Decoration(const Cfg_Tutorial_JsonData& row, size_t index, engine::Vec2 place) {
  // The paths are separated by semicolons, and an index past the last gives an empty path. The
  // first four parameters are anchors and the next two the pivot; a shorter list keeps the
  // defaults.
  const std::vector<std::string_view> paths = Split(row.effectPath, ';');
  Tutorial2DDecoratedField field{.Path = std::string(index < paths.size() ? paths[index] : ""),
                                 .Position = place};
  if (row.effectParam.size() >= 4) std::copy_n(row.effectParam.begin(), 4, field.Anchors.begin());
  if (row.effectParam.size() >= 6) field.Pivot = {row.effectParam[4], row.effectParam[5]};
  return field;
}

float ParamAt(const Cfg_Tutorial_JsonData& row, size_t i) {
  // A row may leave out its last parameters; they count as zero, that is, no offset.
  return i < row.param.size() ? static_cast<float>(row.param[i]) : 0;
}

std::optional<engine::Color> ColourAt(const Cfg_Tutorial_JsonData& row, size_t i) {
  // A colour needs all four of its numbers, from 0 to 255; with fewer there is none, rather than a
  // black one.
  if (row.param.size() < i + 4) return std::nullopt;
  return engine::Color{ParamAt(row, i) / 255, ParamAt(row, i + 1) / 255, ParamAt(row, i + 2) / 255,
                       ParamAt(row, i + 3) / 255};
}

TutorialColoredTextField OnSheet(const Cfg_Tutorial_JsonData& row, const TutorialTextField& text) {
  // Parameters 0 to 3 and 4 to 7 are the two colours, so offsets for such rows start at 8.
  return {text, ColourAt(row, 0), ColourAt(row, 4)};
}

TutorialArrowedTextField WithArrow(const Cfg_Tutorial_JsonData& row, const TutorialTextField& text) {
  constexpr int kTens = 10;
  // Two digits in one number: 23 is alignment 2 and direction 3.
  return {text, static_cast<ArrowAlignment>(row.arrowDirection / kTens),
          static_cast<ArrowDirection>(row.arrowDirection % kTens)};
}

/// The words that stand beside what the owl means. He keeps the first part of his.
TutorialTextField SplitOff(const Cfg_Tutorial_JsonData& row, TutorialTextField& owl) {
  TutorialTextField beside;
  // A copy, because the parts are views into it and owl.Content is overwritten while they are in
  // use. "Look;Here" leaves him "Look" and puts "Here" beside; without a semicolon he keeps
  // everything. The voice stays with him too.
  const std::string words = owl.Content;
  if (const std::vector<std::string_view> parts = Split(words, ';'); parts.size() > 1) {
    owl.Content = parts[0];
    beside.Content = parts[1];
  }
  if (row.anchors.size() >= 8) std::copy_n(row.anchors.begin() + 4, 4, beside.Anchors.begin());
  if (row.pivot.size() >= 4) beside.Pivot = {row.pivot[2], row.pivot[3]};
  return beside;
}

}  // namespace

void UITutorialLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Cleared for each entry, or a layer that is shown again could not fade out.
  leaving_ = false;
  params_ = intent->Extras().Get(ParamKey);
  since_ = engine::World::Get().Time.now;
  InitUI(intent->Extras().Get(TutorialTypeKey));
}

void UITutorialLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // Taken out before the call, so that it cannot run twice.
  if (const Action next = std::exchange(params_.next, {})) next();
}

void UITutorialLayer::InitUI(int tutorialType) {
  const Cfg_Tutorial_JsonData* row = Cfg_Tutorial_JsonReader::GetConfig(tutorialType);
  // Without a row nothing is shown, and LateUpdate returns early because the root is inactive.
  RectTrans->SetActive(row != nullptr);
  if (!row) return;
  constexpr int kReminder = 3;  // does not darken what he is looking at
  constexpr float kShortest = 0.01f;
  dark_ = row->type > kReminder;
  if (dark_) Net().StopAllHeroChatTips();  // the owl has the stage for himself
  // A row without a time has no timer and waits for a touch or an event.
  stays_ = row->time <= kShortest;
  // Lights and darkness are in place at once, not a frame later. It cannot close the layer here,
  // since since_ has only just been set.
  LateUpdate();
  TutorialEmotionField field{
      .TextField = {.Content = Format(row->tips(), params_.name), .VocalPath = row->vocal()},
      .EmotionIconPath = row->emotionIcon,
      .EmotionAlignment = static_cast<EmotionAlignment>(row->emotionAlignment),
      .MoveDirection = static_cast<MoveDirection>(row->moveDirection)};
  TutorialTextField& text = field.TextField;
  if (row->position.size() >= 2) text.Position = {row->position[0], row->position[1]};
  if (row->anchors.size() >= 4) std::copy_n(row->anchors.begin(), 4, text.Anchors.begin());
  if (row->pivot.size() >= 2) text.Pivot = {row->pivot[0], row->pivot[1]};
  ShowFields(*row, field);
  if (LeavesWithTouch()) {
    // Between his words and the box's foot; on the right, where the hand reaches that far, above his words.
    constexpr engine::Vec2 kBelowWords{264, 44}, kAboveWords{-264, 252};
    const bool right = field.EmotionAlignment == EmotionAlignment::Right;
    // The prompt shares the anchors of the words, so both offsets count from the same point. Words
    // at (100, 50) put it at (364, 94), or at (-164, 302) when the owl is on the right.
    Prompt->SetAnchors({text.Anchors[0], text.Anchors[1]}, {text.Anchors[2], text.Anchors[3]});
    Prompt->SetPivot({right ? 1 : 0, 0});
    Prompt->SetAnchoredPosition(text.Position + (right ? kAboveWords : kBelowWords));
    Prompt->SetActive(true);
  }
  if (!stays_) Invoke("OnViewWillDisappear", row->time, 0, [this] { OnViewWillDisappear(); });
}

void UITutorialLayer::ShowFields(const Cfg_Tutorial_JsonData& row, TutorialEmotionField owl) {
  enum Type {  // of the row
    kText = 1,
    kTexts = 2,
    kOwl1 = 3,
    kOwl2 = 4,
    kArrow1 = 5,
    kArrow2 = 6,
    kOwlAndEffect = 7,
    kOwlAndArrow = 8,
    kEffectAndArrow1 = 9,
    kEffectAndArrow2 = 10,
    kMixed = 11
  };
  // The middle of something that it points at.
  const auto middle = [&](size_t light) {
    // A light that is missing or cannot be placed gives (0, 0).
    const auto place = light < params_.lights.size() ? PlaceOf(params_.lights[light]) : std::nullopt;
    return place ? MiddleOf(params_.lights[light], *place) : engine::Vec2(0);
  };

  TutorialTextField beside;
  // This has to come before effect is built, which copies the owl with his words. Rows of lower
  // types keep their semicolons in the text.
  if (row.type >= kOwlAndArrow) beside = SplitOff(row, owl.TextField);
  beside.Position = middle(0);
  const engine::Vec2 aside{ParamAt(row, 0), ParamAt(row, 1)};
  const Tutorial3DDecoratedEmotionCompositeField effect{
      owl, row.effectPath.substr(0, row.effectPath.find(';')), params_.scene, row.type != kMixed};

  switch (row.type) {
    case kText:
      // The first light takes the place of the row's own position.
      if (!params_.lights.empty()) owl.TextField.Position = middle(0);
      CreateTutorialField<UITutorialColoredTextFieldItem>(OnSheet(row, owl.TextField), *RectTrans);
      return;
    case kTexts: {
      std::vector<TutorialColoredTextField> texts;
      for (size_t i = 0; i < params_.lights.size(); ++i) {
        // The same words are repeated at each light, moved by parameters 8 and 9.
        owl.TextField.Position = middle(i) + engine::Vec2(ParamAt(row, 8), ParamAt(row, 9));
        texts.push_back(OnSheet(row, owl.TextField));
      }
      if (!texts.empty()) CreateTutorialField<UITutorialMultiTextCompositeFieldItem>(texts, *RectTrans);
      return;
    }
    case kArrow1:
      CreateTutorialField<UITutorialArrowStyle1TextFieldItem>(WithArrow(row, owl.TextField), *RectTrans);
      return;
    case kArrow2:
      CreateTutorialField<UITutorialArrowStyle2TextFieldItem>(WithArrow(row, owl.TextField), *RectTrans);
      return;
    case kOwlAndArrow:
      // Only the words move aside; the decoration stays on the light. A middle of (100, 40) and
      // parameters 30 and -20 put the words at (130, 20).
      beside.Position += aside;
      CreateTutorialField<UI2DDecoratedEmotionArrowTextCompositeFieldItem>(
          Tutorial2DDecoratedEmotionArrowTextCompositeField{{owl, Decoration(row, 0, middle(0))},
                                                            WithArrow(row, beside)},
          *RectTrans);
      return;
    case kEffectAndArrow1:
    case kEffectAndArrow2:
      beside.Position += aside;
      CreateTutorialField<UI3DDecoratedEmotionArrowTextCompositeFieldItem>(
          Tutorial3DDecoratedEmotionArrowTextCompositeField{
              effect, WithArrow(row, beside),
              row.type == kEffectAndArrow1 ? TutorialArrowType::Style1 : TutorialArrowType::Style2},
          *RectTrans);
      return;
    case kMixed: {
      // Kept before the words move, as the decoration has an offset of its own: 8 and 9 for it, 10
      // and 11 for the words. The first path is the effect, the second this decoration.
      const engine::Vec2 place = beside.Position;
      beside.Position += engine::Vec2(ParamAt(row, 10), ParamAt(row, 11));
      CreateTutorialField<UIMixedDecoratedEmotionTextCompositeFieldItem>(
          TutorialMixedDecoratedEmotionTextCompositeField{
              effect,
              {OnSheet(row, beside),
               Decoration(row, 1, place + engine::Vec2(ParamAt(row, 8), ParamAt(row, 9)))}},
          *RectTrans);
      return;
    }
    case kOwl1:
    case kOwl2:
    case kOwlAndEffect: {
      const engine::Vec2 place =
          row.position.size() >= 4 ? engine::Vec2(row.position[2], row.position[3]) : middle(0);
      CreateTutorialField<UI2DDecoratedEmotionCompositeFieldItem>(
          Tutorial2DDecoratedEmotionCompositeField{owl, Decoration(row, 0, place)}, *RectTrans);
    }
  }
}

std::optional<engine::Rect> UITutorialLayer::PlaceOf(const TutorialController::Light& light) const {
  if (!light.target || !light.target->Active()) return std::nullopt;
  const auto* canvas = light.target->GetAbove<engine::Canvas>();
  // Something on a canvas is seen by the camera of that canvas, anything else by the camera of the
  // stage. Without a camera the world position already counts as the screen position.
  const engine::Camera* seen = canvas ? canvas->SeenBy() : StageView::SceneCamera();
  const engine::Camera* mine = GetUIRootCanvas() ? GetUIRootCanvas()->SeenBy() : nullptr;
  const auto local = [&](engine::Vec2 point) {
    const engine::Vec3 world = light.target->LocalToWorld(engine::Vec3(point, 0));
    return engine::ScreenToLocal(*RectTrans, engine::Vec2(seen ? seen->WorldToScreen(world) : world), mine);
  };
  const engine::Rect own = light.target->LocalRect();
  if (light.radius > 0) {
    // Only the middle is projected. The radius is in units of this layer, so the spot keeps its
    // size however near or far the target is.
    const auto middle = local(own.min + own.size * light.middle);
    if (!middle) return std::nullopt;
    return engine::Rect{*middle - light.radius, engine::Vec2(2 * light.radius)};
  }
  const auto a = local(own.min), b = local(own.min + own.size);
  if (!a || !b) return std::nullopt;
  constexpr float kRim = 8;
  // A mirrored target swaps its corners, hence min and abs. Corners at (100, 40) and (20, 10) give
  // min (12, 2) and size (96, 46), with the rim of 8 on each side.
  return engine::Rect{glm::min(*a, *b) - kRim, glm::abs(*b - *a) + 2 * kRim};
}

void UITutorialLayer::LateUpdate() {
  if (!RectTrans || !RectTrans->Active()) return;
  constexpr double kReadSoonest = 0.7;
  // A press in the first 0.7 seconds does not count, so that a tap from before cannot close words
  // nobody has read.
  if (LeavesWithTouch() && engine::World::Get().Time.now > since_ + kReadSoonest &&
      engine::Input::Get().PointerPressed())
    OnViewWillDisappear();
  constexpr float kHole = 182.f / 240;  // of the spot's picture
  std::vector<engine::Rect> holes;
  size_t spots = 0, frames = 0;
  for (const TutorialController::Light& light : params_.lights) {
    const auto lit = PlaceOf(light);
    if (!lit) continue;
    // The glove follows the first light that has a place, not simply the first in the list.
    if (holes.empty()) MoveHand(MiddleOf(light, *lit));
    engine::Rect hole = *lit;
    if (light.radius > 0 && dark_ && spots < Spots.size()) {
      // The clear hole is only part of the picture, so the picture is made larger: a radius of 91
      // becomes 120, and the hole in its 240 units is 182 wide again. The sheets have to end at
      // the picture's edge, not at the hole's, so the enlarged rectangle is passed on.
      hole = {lit->Center() - light.radius / kHole, engine::Vec2(2 * light.radius / kHole)};
      Cover(*Spots[spots++], hole);
    } else if (light.radius == 0 && frames < Frames.size()) {
      Cover(*Frames[frames++], hole);
    }
    holes.push_back(hole);
  }
  if (holes.empty()) Hand->Object().SetActive(false);
  // Images are reused each time; those left over would still show the last places.
  for (; spots < Spots.size(); ++spots) Spots[spots]->Object().SetActive(false);
  for (; frames < Frames.size(); ++frames) Frames[frames]->Object().SetActive(false);
  Darken(std::move(holes));
}

/// Stripe by stripe: sheets between the lights that reach into it.
void UITutorialLayer::Darken(std::vector<engine::Rect> holes) {
  size_t sheets = 0;
  // With no light in place nothing is darkened.
  if (dark_ && !holes.empty()) {
    const engine::Rect all = RectTrans->LocalRect();
    const engine::Vec2 end = all.min + all.size;
    // Upper and lower edges of all holes cut the screen into stripes, and within a stripe no hole
    // begins or ends. On a screen of 100 by 100, a hole from (40, 30) to (60, 50) gives stripes at
    // 0, 30, 50 and 100: one full sheet below, two beside it, one above.
    std::vector<float> edges{all.min.y, end.y};
    for (const engine::Rect& hole : holes)
      for (const float edge : {hole.min.y, hole.min.y + hole.size.y})
        edges.push_back(std::clamp(edge, all.min.y, end.y));
    std::ranges::sort(edges);
    // The walk through a stripe goes from left to right and needs the holes in that order.
    std::ranges::sort(holes, {}, [](const engine::Rect& hole) { return hole.min.x; });
    for (size_t i = 1; i < edges.size(); ++i) {
      const float bottom = edges[i - 1], height = edges[i] - bottom;
      float left = all.min.x;
      const auto darken = [&](float right) {
        // Overlapping holes leave no gap, and equal edges make stripes without height; neither
        // uses up a sheet.
        if (right > left && height > 0 && sheets < Sheets.size())
          Cover(*Sheets[sheets++], {{left, bottom}, {right - left, height}});
      };
      for (const engine::Rect& hole : holes) {
        if (hole.min.y >= edges[i] || hole.min.y + hole.size.y <= bottom) continue;
        darken(hole.min.x);
        // A small hole inside a wider one must not move the start back into the light.
        left = std::max(left, hole.min.x + hole.size.x);
      }
      darken(end.x);
    }
  }
  for (; sheets < Sheets.size(); ++sheets) Sheets[sheets]->Object().SetActive(false);
}

/// It taps, or pulls a card up onto the stage and lets go.
void UITutorialLayer::MoveHand(engine::Vec2 tip) {
  using Glove = TutorialController::Glove;
  Hand->Object().SetActive(params_.glove != Glove::None);
  Goal->Object().SetActive(params_.glove == Glove::Pulls);
  const float passed = static_cast<float>(engine::World::Get().Time.now - since_);
  if (params_.glove == Glove::Pulls) {
    constexpr float kUp = 1.2f, kRest = 0.4f, kLeftOfMiddle = 15, kHigh = 425;
    const engine::Vec2 goal{RectTrans->LocalRect().Center().x - kLeftOfMiddle,
                            tip.y + kHigh};  // nobody stands there
    // One round is 1.2 seconds of pulling and 0.4 of rest at the goal. After 2.2 seconds the round
    // is at 0.6, so the share is 0.5; the curve below starts and ends gently and gives 0.5 there
    // too.
    const float share = std::min(1.0f, std::fmod(passed, kUp + kRest) / kUp);
    Goal->Object().SetLocalPosition(engine::Vec3(goal, 0));
    tip += (goal - tip) * (share * share * (3 - 2 * share));
  } else {
    constexpr float kTap = 0.7f, kDeep = 8;
    // The sine without its sign makes one dip every 0.7 seconds, 8 units deep at 0.35.
    tip.y -= kDeep * std::abs(std::sin(passed / kTap * 3.14159f));
  }
  Hand->Object().SetLocalPosition(engine::Vec3(tip, 0));
}

void UITutorialLayer::OnPrepareViewDisappearEvent(bool animated) {
  // Both ways end in CloseSelf; only the first tells the listeners and fades.
  if (animated)
    OnViewWillDisappear();
  else
    CloseSelf();
}

/// A battle is built anew, and what he points at with it. In the lobby he has not been heard out yet.
void UITutorialLayer::OnReconnectEvent() {
  if (Screens::Get().Where() != Screens::Place::Home) CloseSelf();
}

void UITutorialLayer::OnViewWillDisappear() {
  // Touch, timer and event can each come here, and a touch may come again during the fade. Only
  // the first starts it.
  if (std::exchange(leaving_, true)) return;
  CancelInvoke("OnViewWillDisappear");
  // The items get the same length of time as the fade, so they can finish their own movement
  // before the layer closes.
  MessageCenter::DispatchMessage(ViewWillDisappearEvent, ViewDisappearAnimTime);
  engine::FadeTo(*RectTrans->Get<engine::CanvasGroup>(), 0, ViewDisappearAnimTime).OnComplete(this, [this] {
    CloseSelf();
  });
}

}  // namespace Game
