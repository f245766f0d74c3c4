#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <random>
#include <string_view>
#include <vector>

#include "engine/core/object.h"
#include "foundation/recycle_asset.h"

namespace Protocol {
class CAwardMsg;
}

namespace Game {

struct Cfg_ResourceAnimation_JsonData;

/// Lets gained coins, diamonds and the like fly to their counter: `Singleton<ResourceAnimController>`.
///
/// A feature queues the event when the player acts and plays it when the reply has come. Plays take the
/// events in their order, so each of them needs one play, or a later event that clears the queue. How an
/// event looks and sounds stands in the resource animation table.
///
///   ResourceAnimController& flights = Singleton<ResourceAnimController>::Ref();
///   flights.AddEvent(flights.CreateResourceEvent(13, button.Position()), true);
///   ... flights.Play(total, 50);
class ResourceAnimController {
 public:
  using Action = std::function<void()>;
  struct ResourceEvent {
    int eventID = 0;
    engine::Vec3 position{0};  // in the world
    bool isUsePos = false;     // starts there and not at the table's start tag
  };

  static ResourceEvent CreateResourceEvent(int eventID, engine::Vec3 pos) { return {eventID, pos, true}; }
  /// Where the first object of this tag stands now.
  static ResourceEvent CreateResourceEvent(int eventID, std::string_view tag);

  void AddEvent(const ResourceEvent& resourceEvent, bool clear = false);
  void AddEventID(int eventID, bool clear = false) { AddEvent({eventID}, clear); }
  /// False: nothing flies, and nothing is called back, without a queued event or without its record.
  bool Play(int num, int addedNum, Action callback = {});
  bool Play(const Protocol::CAwardMsg& award, Action callback = {});
  /// Drops what waits and lets the counters show the true values. What flies already flies on.
  void Clear();

 private:
  struct Flight;
  using FlightPtr = std::shared_ptr<Flight>;

  void PlayRun(const FlightPtr& flight);
  void InitPos(const Flight& flight);
  void CreateResIconAnim(const FlightPtr& flight, int index, int count);
  void Arrive(const FlightPtr& flight, const engine::Ref<RecycleAsset>& icon);
  void CreateResTextAnim(const FlightPtr& flight);
  void DispatchMessage(const FlightPtr& flight, float delay, float soundTime);
  void RecycleGameObject(Flight& flight);

  std::deque<ResourceEvent> events_;
  std::vector<engine::Ref<RecycleAsset>> RecycleAssetParents;  // of flights that wait for their start
  engine::Vec3 startPos_{0}, endPos_{0};                       // of the latest flight
  std::minstd_rand random_;
};

}  // namespace Game
