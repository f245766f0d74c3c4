/*
 * Lets icons and a text fly from a start point towards a counter, then tells the counter. AddEvent
 * queues what shall fly. Play takes the front event, finds its record, readies a container beside
 * the top screen's layer and calls PlayRun, at once or after the record's delay. PlayRun settles
 * both points, starts icons and text, and schedules the sound, the refresh message and the
 * callback. The pieces of a flight share one Flight object, and the piece that leaves the
 * container last gives it back.
 */
#include "ui/parts/resource_anim_controller.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "config/item_tables.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/after_event.h"
#include "foundation/fmod_component.h"
#include "foundation/start_up.h"
#include "foundation/text_format.h"
#include "model/player/player_events.h"
#include "net/connection_events.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/html_color.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_manager.h"

namespace Game {

using engine::Ease;
using engine::LogUsual;
using engine::LogWarning;
using engine::Vec3;

namespace {

const AtStart<ResourceAnimController> kStartResourceAnimController("ResourceAnimController");
const AtLogout kForgets("ResourceAnimController", [] { Singleton<ResourceAnimController>::Ref().Clear(); });
/// What the line has kept would else fly when something else comes.
const AfterEvent kAwaitsNothing(kReconnected, [] { Singleton<ResourceAnimController>::Ref().Clear(); });

// Seconds
constexpr float kBornSpread = 0.32f;  // between the first and the last icon
constexpr float kBorn = 0.8f;         // springing out
constexpr float kFly = 0.72f;
constexpr float kFade = 0.55f;

// Icons fade only this far, as their scale reaches 0 at the same moment.
constexpr float kArrivedAlpha = 0.3f;
constexpr float kRadius = 1.25f;  // world units, like the way of the text
constexpr int kSeed = 2048;

constexpr std::string_view kContainer = "UI_Lobby_Basic_ResIconParent_Prefab";
constexpr std::string_view kIcon = "UI_Lobby_Basic_ResIcon_Prefab";
constexpr std::string_view kText = "UI_Lobby_Basic_ResText_Prefab";

constexpr std::string_view kDelayed = "resourceAnim";
constexpr std::string_view kRefresh = "RefreshPlayerInfoAnim";

// Null when no prefab could be loaded; the callers test for it.
engine::Ref<RecycleAsset> Take(std::string_view key, engine::Object* parent) {
  AssetBundleManager& assets = AssetBundleManager::Instance();
  auto* made = assets.LoadPrefab<RecycleAsset>(assets.FindPath(key));
  if (made) UITools::AddChildToParent(parent, &made->Object());
  return made;
}

/// Each icon springs in its own direction, always the same.
float AngleOf(int index) {
  // A fresh generator for each index makes the angle depend on the index alone. Index 0 gives 128
  // degrees, index 1 gives 159, and each further one 31 more, round the circle.
  std::minstd_rand seeded(static_cast<unsigned>(kSeed + index));
  return glm::radians(static_cast<float>(seeded() % 360));
}

}  // namespace

// The state of one play. The tween callbacks hold it through FlightPtr, so it lives as long as any
// of them does. The container becomes empty once it has been given back, so code that runs later
// has to test it.
struct ResourceAnimController::Flight {
  ResourceEvent event;
  const Cfg_ResourceAnimation_JsonData* record = nullptr;
  int num = 0, addedNum = 0;
  Action callback;
  engine::Ref<BaseLayer> layer;  // whatever flies is gone from sight once it has closed
  engine::Ref<RecycleAsset> container;
  double shrunk = -1e9;  // game time at which an icon last arrived in full dress

  engine::CanvasGroup* Group() const { return container ? container->Get<engine::CanvasGroup>() : nullptr; }
};

// ---------------------------------------------------------------- the queue

ResourceAnimController::ResourceEvent ResourceAnimController::CreateResourceEvent(int eventID,
                                                                                  std::string_view tag) {
  const auto tagged = tag.empty() ? std::vector<engine::Object*>() : engine::World::Get().FindTagged(tag);
  // When no object has the tag, the flight starts at the world's origin; isUsePos is set all the
  // same, so the record's start tag is not asked.
  return {eventID, tagged.empty() ? Vec3(0) : tagged.front()->Position(), true};
}

void ResourceAnimController::AddEvent(const ResourceEvent& resourceEvent, bool clear) {
  // Before the push, or the new event would be dropped with the old ones.
  if (clear) Clear();
  events_.push_back(resourceEvent);
  const int id = resourceEvent.eventID;
  if (resourceEvent.isUsePos)
    LogUsual("AddEventID:{}, pos:{},{} , clear:{}", id, resourceEvent.position.x, resourceEvent.position.y,
             clear);
  else
    LogUsual("AddEventID:{}, clear:{}", id, clear);
  if (id >= 21 && id <= 23) MessageCenter::DispatchMessage(kShowAppearance);
}

void ResourceAnimController::Clear() {
  events_.clear();
  // The waiting flights must be stopped before their containers are recycled, else PlayRun would
  // later fill a container that is already back in the pool.
  engine::KillTweens(kDelayed);
  // The list is emptied before the first DoRecycle, and entries may be null when a flight found no
  // container.
  for (const engine::Ref<RecycleAsset>& container : std::exchange(RecycleAssetParents, {}))
    if (container) container->DoRecycle();
  MessageCenter::DispatchMessage(kHoldingsChanged);
  MessageCenter::DispatchMessage(kWarOrderChanged);
  MessageCenter::DispatchMessage(kLobbyDataChanged);
}

// ---------------------------------------------------------------- a flight

bool ResourceAnimController::Play(const Protocol::CAwardMsg& award, Action callback) {
  // Without a real award the second Play is not reached, and the queue keeps its event.
  return award.has_realaward() && Play(award.realaward().bagitem().itemnum(),
                                       award.originaward().bagitem().itemnum(), std::move(callback));
}

bool ResourceAnimController::Play(int num, int addedNum, Action callback) {
  if (events_.empty()) {
    LogUsual("no eventID to play");
    return false;
  }
  const ResourceEvent event = events_.front();
  // The event is used up even if its record turns out to be missing below.
  events_.pop_front();
  const auto* record = Cfg_ResourceAnimation_JsonReader::GetResourceAnimConfig(event.eventID);
  if (!record) {
    LogWarning("eventID:{} not found", event.eventID);
    return false;
  }
  LogUsual("resource play eventID:{} ,num:{}, addedNum:{}", event.eventID, num, addedNum);
  // The sign of addedNum is dropped here, so -50 counts as 50 for the icons, the sound and the
  // text.
  const auto flight = std::make_shared<Flight>(Flight{.event = event,
                                                      .record = record,
                                                      .num = num,
                                                      .addedNum = std::abs(addedNum),
                                                      .callback = std::move(callback)});
  // Without a top screen there is no layer and no container. Nothing is seen then, but PlayRun
  // still sends the message and calls back.
  const IntentPtr top = LayerManager::GetInstance().TopScreen();
  flight->layer = top ? LayerManager::GetLayer<BaseLayer>(top->LayerType) : nullptr;
  if (flight->layer) {
    flight->container = Take(kContainer, flight->layer->Object().Parent());
    auto* canvas = flight->container ? flight->container->Get<engine::Canvas>() : nullptr;
    if (canvas && flight->layer->GetUIRootCanvas()) {
      canvas->override_sorting = true;
      canvas->sorting_order = flight->layer->GetUIRootCanvas()->sorting_order + 9;
    }
  }
  if (record->delay <= 0) {
    PlayRun(flight);
    return true;
  }
  // Listed until PlayRun starts, so that Clear can find and recycle it.
  RecycleAssetParents.push_back(flight->container);
  engine::Sequence later;
  later.Wait(record->delay).Then({}, [this, flight] { PlayRun(flight); });
  later.SetId(kDelayed);
  return true;
}

void ResourceAnimController::PlayRun(const FlightPtr& flight) {
  const Cfg_ResourceAnimation_JsonData& record = *flight->record;
  // From here on Clear no longer touches this container. For a flight without delay there is
  // nothing to erase.
  std::erase(RecycleAssetParents, flight->container);
  // A reused container may still be hidden from a flight whose layer had closed.
  if (engine::CanvasGroup* group = flight->Group()) group->alpha = 1;
  InitPos(*flight);
  const float gain = static_cast<float>(flight->addedNum);
  // Scale 0.1, gain 45 and extra 2 give 5 + 2 = 7 icons, if upperLimit allows as many. The inner
  // max keeps the upper bound of clamp from falling below the lower one, which would be undefined.
  const int icons = flight->container
                        ? std::clamp(static_cast<int>(std::ceil(record.scale * gain)) + record.extra, 0,
                                     std::max(0, record.upperLimit))
                        : 0;
  for (int i = 0; i < icons; ++i) CreateResIconAnim(flight, i, icons);
  if (flight->container) CreateResTextAnim(flight);
  // Gives the container back at once if neither an icon nor the text could be made; otherwise it
  // still has children and stays.
  RecycleGameObject(*flight);
  // With a minimum of 0.5, 0.02 for each unit gained and a maximum of 1.2, a gain of 50 comes to
  // 1.5 and is cut to 1.2.
  const float sound = std::clamp(record.soundMinTime + record.soundAccumulationTime * gain,
                                 record.soundMinTime, std::max(record.soundMinTime, record.soundMaxTime));
  // The first icon starts at 0 and lands after 0.8 + 0.72 = 1.52 seconds, which is when the
  // counter is told. Without icons there is nothing to wait for.
  DispatchMessage(flight, icons > 0 ? kBorn + kFly : 0, sound);
}

/// Without an object of the tag the place of the flight before stays.
void ResourceAnimController::InitPos(const Flight& flight) {
  const auto tagged = [](const std::string& tag) {
    return tag.empty() ? std::vector<engine::Object*>() : engine::World::Get().FindTagged(tag);
  };
  if (flight.event.isUsePos)
    startPos_ = flight.event.position;
  else if (const auto starts = tagged(flight.record->startPosTag); !starts.empty())
    startPos_ = starts.front()->Position();
  // The last object with the end tag counts, while the start takes the first.
  if (const auto ends = tagged(flight.record->endPosTag); !ends.empty()) endPos_ = ends.back()->Position();
}

void ResourceAnimController::CreateResIconAnim(const FlightPtr& flight, int index, int count) {
  const engine::Ref<RecycleAsset> icon = Take(kIcon, &flight->container->Object());
  auto* image = icon ? icon->Object().GetBelow<engine::Image>(true) : nullptr;
  if (!image) return;
  engine::Object& object = icon->Object();
  object.SetPosition(startPos_);
  object.SetAsFirstSibling();
  object.SetActive(false);
  image->Object().SetLocalScale(0);
  image->sprite = engine::FindSprite(flight->record->icon);
  image->color.a = 0;

  // Later icons may spring farther: index 10 gives 1.45, so its length lies between 0.725 and
  // 1.45. Beyond index 30 the smaller step applies to the whole index, so 31 gives 1.498.
  const float radius = kRadius + static_cast<float>(index) * (index <= 30 ? 0.02f : 0.008f);
  const float length = std::uniform_real_distribution(radius * 0.5f, radius)(random_);
  const float angle = AngleOf(index);
  const Vec3 sprung = startPos_ + Vec3(std::cos(angle), std::sin(angle), 0) * length;
  // Of 8 icons each starts 0.04 seconds after the one before, the last at 0.28.
  const float start = static_cast<float>(index) * kBornSpread / static_cast<float>(count);

  engine::Sequence way;
  // Once the layer is gone the container is made invisible, yet the icons run on to the end, so
  // that Arrive can recycle them. The test for 1 lets this happen once.
  way.OnStep({}, [flight] {
    engine::CanvasGroup* group = flight->layer ? nullptr : flight->Group();
    if (group && group->alpha == 1) group->alpha = 0;
  });
  way.CallAt(start, {}, [flight, icon, index] {
    if (index == 0) FmodComponent::PlayAudio(flight->record->startSoundEffect);
    if (icon) icon->Object().SetActive(true);
  });
  way.Insert(start, engine::ScaleTo(image->Object(), 1, kBorn / 2));
  way.Insert(start, engine::FadeTo(*image, 1, kBorn / 2));
  way.Insert(start, engine::MoveTo(object, sprung, kBorn));
  way.Insert(start + kBorn, engine::MoveTo(object, endPos_, kFly).SetEase(Ease::InOutQuad));
  way.CallAt(start + kBorn + kFly, {}, [this, flight, icon] { Arrive(flight, icon); });
}

void ResourceAnimController::Arrive(const FlightPtr& flight, const engine::Ref<RecycleAsset>& icon) {
  // The icon goes first, as RecycleGameObject gives the container back only when it finds no
  // children in it.
  const auto leave = [this, flight, icon] {
    if (icon) icon->DoRecycle();
    RecycleGameObject(*flight);
  };
  const double now = engine::World::Get().Time.now;
  auto* image = icon ? icon->Object().GetBelow<engine::Image>(true) : nullptr;
  // Icons that land too soon after the last one that shrank vanish at once. With an interval of
  // 0.1, arrivals at 0, 0.04, 0.08 and 0.12 let the first and the fourth shrink.
  if (!image || now - flight->shrunk <= flight->record->scaleInterval) return leave();
  flight->shrunk = now;
  engine::Sequence away;
  away.Append(engine::ScaleTo(image->Object(), 0, kFade)).Join(engine::FadeTo(*image, kArrivedAlpha, kFade));
  away.SetEase(Ease::InOutCubic).OnComplete({}, leave);
}

void ResourceAnimController::CreateResTextAnim(const FlightPtr& flight) {
  const engine::Ref<RecycleAsset> shown = Take(kText, &flight->container->Object());
  auto* text = shown ? shown->Object().GetBelow<engine::Text>(true) : nullptr;
  auto* group = shown ? shown->Get<engine::CanvasGroup>() : nullptr;
  if (!text || !group) return;
  engine::Object& object = shown->Object();
  object.SetPosition(startPos_);
  ParseHtmlColor("#" + flight->record->color, text->color);
  if (auto* light = object.GetBelow<engine::Image>(true))
    ParseHtmlColor("#" + flight->record->backLightColor, light->color);
  text->SetText(Format("+{0}", flight->addedNum));
  group->alpha = 1;

  engine::Sequence rise;
  // Up one unit, a slow creep of 0.05 more, then the fade: 1.75 seconds in all. The heights are
  // absolute, counted from the start point.
  rise.Append(engine::MoveTo(object, engine::Axis::Y, startPos_.y + 1, 0.75f));
  rise.Append(engine::MoveTo(object, engine::Axis::Y, startPos_.y + 1.05f, 0.5f));
  rise.Append(engine::FadeTo(*group, 0, 0.5f));
  rise.SetEase(Ease::InExpo).OnComplete({}, [this, flight, shown] {
    if (shown) shown->DoRecycle();
    RecycleGameObject(*flight);
  });
}

/// Once nothing is left in it, be it an icon or the text.
void ResourceAnimController::RecycleGameObject(Flight& flight) {
  if (!flight.container || !flight.container->Object().Children().empty()) return;
  // The reference is emptied as the container is given back, so a later call stops at the test
  // above and does not recycle it twice.
  std::exchange(flight.container, {})->DoRecycle();
}

void ResourceAnimController::DispatchMessage(const FlightPtr& flight, float delay, float soundTime) {
  engine::Sequence arrival;
  arrival.Wait(delay).Then({}, [flight, soundTime] {
    // A reference into the table's record, not into the flight, so the end sound below can still
    // read it when the flight is gone, as long as the table stays loaded.
    const Cfg_ResourceAnimation_JsonData& record = *flight->record;
    if (!record.soundEffect.empty())
      FmodComponent::PlayLoopAudio(record.soundEffect, soundTime - record.soundSingleTime, {},
                                   [&record] { FmodComponent::PlayAudio(record.endSoundEffect); });
    // Listeners get the sound's length first and then num, not the amount added.
    const engine::Value told[] = {soundTime, flight->num};
    MessageCenter::DispatchMessage(record.refreshEvent, engine::Args(told));
    if (flight->callback) flight->callback();
  });
  // One refresh waits for all flights, and a new flight replaces it. With a delay of 1.52 and a
  // sound of 1.2 it comes after 3.22 seconds. The kill must come before SetId, or it would hit the
  // new sequence as well.
  engine::KillTweens(kRefresh);
  engine::Sequence refresh;
  refresh.Wait(soundTime + delay + 0.5f).Then({}, [] { MessageCenter::DispatchMessage(kHoldingsChanged); });
  refresh.SetId(kRefresh);
}

}  // namespace Game
