/*
 * Keeps the activities of an account in step with the event table and pays out what they offer.
 * FollowActivities adds and removes records in three maps, one each for common activities,
 * sign-ins and distillers, and ActivitiesOf packs them into one for the client. ClaimActivity
 * serves sign-in pages and tasks alike, telling them apart by the task number. The pages are
 * turned and the tasks set back by the new day's code, which also sets the deadline that
 * WelcomeBack checks.
 */
#include "sandbox/offers/activities.h"

#include <algorithm>
#include <cstdlib>

#include "config/guide_tables.h"
#include "config/task_tables.h"
#include "proto/proto_Request/ActivityRequest.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "sandbox/change.h"
#include "sandbox/player/boxes.h"
#include "sandbox/state.pb.h"

namespace sandbox {

using namespace Protocol;

response2506 ActivitiesOf(const SavedAccount& account) {
  response2506 all;
  // The three kinds of record have different types, so each is packed into an Any under its
  // activity number. An id found in two maps would keep the later one; FollowActivities files a
  // running id by the one kind in its row.
  const auto add = [&](const auto& records) {
    for (const auto& [id, record] : records) (*all.mutable_activitys())[id].PackFrom(record);
  };
  add(account.activities().common());
  add(account.activities().sign_in());
  add(account.activities().distiller());
  return all;
}

namespace {

// Values of eventType in the event table. Two of them are sign-ins, which differ in section and
// first page; a kind not listed here gets no record.
enum Kind { kTasks = 0, kSignIn, kDistiller, kSecondSignIn = 5 };
constexpr int kFirstOfFestival = 8;  // day of Cfg_SignInReward_Json

/// Everybody takes part in whatever runs now.
void FollowActivities(Change& change) {
  Activities& mine = *change.saved.mutable_activities();
  const int now = change.Now();
  for (const auto& row : change.tables.Rows<Game::Cfg_EventConfig_JsonReader>()) {
    if (row.startDate > now) continue;  // years of them
    const int id = row.eventId, kind = row.eventType;
    // An endDate of 0 means no end. At the very second of endDate the activity is already over.
    const bool runs = row.isValid && (!row.endDate || now < row.endDate);
    if (!runs) {
      // Erased from all three maps whatever the kind; an id that is not there does no harm.
      mine.mutable_common()->erase(id);
      mine.mutable_sign_in()->erase(id);
      // Made once and then left alone, or the page and its stamp would be lost at each change.
      mine.mutable_distiller()->erase(id);
    } else if ((kind == kSignIn || kind == kSecondSignIn) && !mine.sign_in().contains(id)) {
      SignStats& stamps = (*mine.mutable_sign_in())[id];
      stamps.set_signid(kind == kSignIn ? 1 : kFirstOfFestival);
      stamps.set_section(kind == kSignIn ? FRIST_SECTION : SECOND_SECTION);
    } else if (kind == kDistiller) {
      // Unlike a sign-in, the pot is refreshed each time, so that a longer subscription reaches
      // it. ClaimActivity reads the date from here, in milliseconds.
      MagicLimbec& pot = (*mine.mutable_distiller())[id];
      pot.set_subexpires(change.player.actinfo().subexpires());
      // Who is subscribed is asked before he adds another month.
      pot.set_istrial(pot.subexpires() <= change.servers.clock.NowMs());
      // Takes just the first task of the row, as the pot is no longer empty after it. Its
      // finishnum of 1 meets any goal up to 1 without the player doing anything.
      for (const int task : row.taskID)
        if (pot.tasks().empty()) {
          pot.add_tasks()->set_taskid(task);
          pot.mutable_tasks(0)->set_finishnum(1);
        }
      for (ActivityTask& task : *pot.mutable_tasks())
        task.set_time(change.servers.clock.Midnight());  // when the pot is ready again
    } else if (kind == kTasks) {
      CommonActivity& activity = (*mine.mutable_common())[id];
      // Adds what is missing and leaves the tasks already there with their progress. A record that
      // BeginWeek took away comes back here with all its tasks.
      for (const int task : row.taskID) {
        if (std::ranges::count(activity.tasks(), task, &ActivityTask::taskid)) continue;
        ActivityTask& added = *activity.add_tasks();
        added.set_taskid(task);
        added.set_taskstate(true);  // new to him
      }
    }
  }
}
const Follows kFollowActivities(FollowActivities);

void TellActivities(Change& change, const request2506&) {
  change.Reply(ActivitiesOf(change.saved));
}
const Answers kTellActivities(2506, TellActivities);

/// The client hears of it through another message.
void Stamp(Change& change, SignStats& stamps, int choice) {
  constexpr int kToldAs = 2505;
  // The page number is also the key of the reward row.
  const auto* day = change.tables.Row<Game::Cfg_SignInReward_JsonReader>(stamps.signid());
  if (!day || stamps.issign()) return change.Fail(kStale);
  const auto haul = Claim(change, day->award, choice);
  if (!haul) return change.Fail(kStale);
  // Set once the award is given, so a failed Claim leaves the page open, and before the copy into
  // the reply, so the client sees it stamped. TurnPage moves on only from a stamped page.
  stamps.set_issign(true);
  response2505 reply;
  *reply.mutable_signdata() = stamps;
  *reply.mutable_awards() = haul->awards;
  change.MustHear(reply.awards());
  reply.set_magicitemid(haul->box);
  *reply.mutable_showawards() = haul->opened;
  change.Reply(reply, kToldAs);
}

void ClaimActivity(Change& change, const request2507& request) {
  Activities& mine = *change.saved.mutable_activities();
  // Without a task number the request is for a sign-in page.
  if (!request.taskid()) {
    const auto stamps = mine.mutable_sign_in()->find(request.activityid());
    if (stamps == mine.mutable_sign_in()->end()) return change.Fail(kStale);
    return Stamp(change, stamps->second, request.selectid());
  }
  google::protobuf::RepeatedPtrField<ActivityTask>* tasks = nullptr;
  if (const auto it = mine.mutable_common()->find(request.activityid()); it != mine.mutable_common()->end())
    tasks = it->second.mutable_tasks();
  // A pot whose subscription has run out counts as not found, and the request fails below as
  // stale.
  if (const auto it = mine.mutable_distiller()->find(request.activityid());
      it != mine.mutable_distiller()->end() && it->second.subexpires() > change.servers.clock.NowMs())
    tasks = it->second.mutable_tasks();
  const auto* row = change.tables.Row<Game::Cfg_Task_JsonReader>(request.taskid());
  if (!tasks || !row) return change.Fail(kStale);
  const auto task = std::ranges::find(*tasks, request.taskid(), &ActivityTask::taskid);
  // conPara1 is the goal: with a goal of 3, a finishnum of 2 is refused.
  if (task == tasks->end() || task->state() == HAVED_GET || task->finishnum() < row->conPara1)
    return change.Fail(kStale);
  const auto haul = Claim(change, row->awardID, request.selectid());
  if (!haul) return change.Fail(kStale);
  // `task` points into the saved record, so this is what keeps a second claim from being paid.
  task->set_state(HAVED_GET);
  response2507 reply;
  reply.set_activityid(request.activityid());
  reply.set_taskid(request.taskid());
  *reply.mutable_awardsresult()->mutable_awards() = haul->awards;
  change.MustHear(haul->awards);
  *reply.mutable_awardsresult()->mutable_awardsresult() = haul->opened;
  if (haul->box) reply.mutable_awardsresult()->mutable_magicitemshow()->set_magicitemid(haul->box);
  change.Reply(reply);
}
const Answers kClaimActivity(2507, ClaimActivity);

void WelcomeBack(Change& change, const request2510&) {
  Account& account = *change.player.mutable_actinfo();
  // The time is a deadline. Zero, the value for somebody who was not away, has always passed;
  // setting it to zero below allows one claim for each return.
  if (account.comebackawardtime() <= change.Now()) return change.Fail(kStale);
  account.set_comebackawardtime(0);
  response2510 reply;
  *reply.mutable_awards() = change.GiveAward(change.tables.Number("returnLoginReward"));
  change.MustHear(reply.awards());
  change.Reply(reply);
}
const Answers kWelcomeBack(2510, WelcomeBack);

}  // namespace
}  // namespace sandbox
