/*
 * Keeps what is marked as new for the player and turns it into the numbers of the badges.
 * ParseRedPos stores the server's marks by type, AddLocalRedPos the client's own beside them, and
 * the getters count them. Features enter a getter for their path while static objects are made;
 * after an event they named, Count calls it and hands the result to RedPointManager, which adds it
 * up the tree. The methods that change marks send no event themselves, so the change has to come
 * first and the event after it, or the badge is counted from old marks.
 */
#include "model/player/red_point_model.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "foundation/constant.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/offers/active_task_model.h"
#include "model/offers/task_events.h"
#include "model/player/item_model.h"
#include "model/player/player_events.h"
#include "model/player/red_point_events.h"
#include "net/connection_events.h"
#include "net/login_controller.h"
#include "net/login_data.h"
#include "proto/proto_Response/CommonResponse.pb.h"

namespace Game {

// Only the marks go at login; the getters that features have entered stay.
static const AtLogin kClearRedPointModel("RedPointModel.Clear", [](const Protocol::response1002&) {
  Singleton<RedPointModel>::Ref().Clear();
});

namespace {

// Features enter theirs while the program's static objects are made.
std::map<std::string_view, RedPointLeaf::Getter>& Leaves() {
  // Made on the first call, so that a leaf in any source file can enter itself, whichever file's
  // static objects are made first.
  static std::map<std::string_view, RedPointLeaf::Getter> leaves;
  return leaves;
}
// Filled with nulls before any constructor runs, so it cannot wipe out what RedPointSeen objects
// of other source files have entered.
constinit std::array<RedPointSeen::Forget, static_cast<size_t>(RedPosType::Count)> g_seen{};

int Marked(RedPosType type) {
  return Singleton<RedPointModel>::Ref().GetRedPointNumByRedPosType(type);
}

// Places that need nothing but the server's marks and the bag.

RedPoint GetDrawCardsRedPointParams() {
  constexpr int kFreeDraw = 16;  // the pool that marks it
  const RedPointModel& marks = Singleton<RedPointModel>::Ref();
  // A free draw hides all else. An id without a mark gives -1, so any other value, 0 included,
  // counts as marked.
  if (marks.GetRedPosDataTypeFromID(RedPosType::DrawCardShop, kFreeDraw) != -1)
    return {RedPointType::GreenImgAndFreeFont, 1};
  const auto held = [](int id) {
    const ItemModel::Item* item = Singleton<ItemModel>::Ref().GetItem(id);
    return item ? std::max(0, item->num) : 0;
  };
  // With 3 of one item and 2 of the other the badge shows a green 5. Only when none is held does
  // the dot for the server's marks get its turn.
  const int draws = held(Constant::CardPoolTicketItemId) + held(Constant::DrawCardAdvancedKeyItemId);
  return draws > 0 ? RedPoint{RedPointType::GreenImgAndNum, draws}
                   : RedPoint{RedPointType::Img, Marked(RedPosType::DrawCardShop)};
}

RedPoint GetTaskParams() {
  // New tasks hide the awards: with 2 new tasks and 5 awards the number is 2, and the 5 show only
  // once no new task is marked.
  if (const int fresh = Marked(RedPosType::BattlePassTask)) return {RedPointType::RedImgAndNewFont, fresh};
  return {RedPointType::Img, Marked(RedPosType::BattlePassTaskAward)};
}

template <ActiveTaskModel::ActiveType type>
RedPoint GetTaskParamsByTaskType() {
  // The ids marked under BattlePassTask are compared with the values of ActiveType. The list is
  // returned by value; binding it to a const reference keeps it alive until the function ends.
  const auto& fresh = Singleton<RedPointModel>::Ref().GetRedPosListFromType(RedPosType::BattlePassTask);
  if (std::ranges::count(fresh, static_cast<int>(type))) return {RedPointType::RedImgAndNewFont, 1};
  return {RedPointType::Img, Singleton<ActiveTaskModel>::Ref().GetTaskRedNumByTaskType(type)};
}

template <RedPosType type>
RedPoint MarkedAs() {
  return {RedPointType::Img, Marked(type)};
}

// Each entry ties a new count of its path to the events listed after the getter. A getter that
// starts to read other data needs the event of that data here, too.
const RedPointLeaf kLeaves[] = {
    {RedPointConst::drawCarl, GetDrawCardsRedPointParams, kMarksChanged, kEntriesChanged, kHoldingsChanged},
    {RedPointConst::customerServiceFeedback, MarkedAs<RedPosType::ClientDealNotify>, kMarksChanged},
    {RedPointConst::ranking, MarkedAs<RedPosType::Ranking>, kMarksChanged},
    {RedPointConst::task, GetTaskParams, kMarksChanged},
    {RedPointConst::taskDay, GetTaskParamsByTaskType<ActiveTaskModel::ActiveType::Day>, kMarksChanged,
     kWarOrderTasksTold, kWarOrderTaskDone},
    {RedPointConst::taskWeek, GetTaskParamsByTaskType<ActiveTaskModel::ActiveType::Week>, kMarksChanged,
     kWarOrderTasksTold, kWarOrderTaskDone},
    {RedPointConst::taskMonth, GetTaskParamsByTaskType<ActiveTaskModel::ActiveType::Month>, kMarksChanged,
     kWarOrderTasksTold, kWarOrderTaskDone},
};
const AfterEvent kAfterLogin(LoginController::ProtRsp1002, RedPointLeaf::CountAll);
const AfterEvent kAfterReconnect(kReconnected, RedPointLeaf::CountAll);

// Gives a reference into the map or to one shared empty list, so callers need no check for a
// missing id. Don't hold it across a change of the marks.
const std::vector<int>& PartsOf(const RedPointModel::Parts& parts, int id) {
  static const std::vector<int> none;
  const auto found = parts.find(id);
  return found == parts.end() ? none : found->second;
}

// Parts that were seen but never marked do no harm: {1, 2, 3} with {2, 5} seen leaves {1, 3}.
void Forget(std::vector<int>& marked, const std::vector<int>& seen) {
  std::erase_if(marked, [&](int part) { return std::ranges::count(seen, part) > 0; });
}

}  // namespace

// A path entered twice keeps the later getter. The map holds only a view of the path, so its text
// has to outlive the map, as a literal does.
void RedPointLeaf::Enter(std::string_view path, Getter getter) {
  Leaves().insert_or_assign(path, getter);
}
void RedPointLeaf::Count(std::string_view path) {
  const Getter count = Find(path);
  if (!count) return;
  const RedPoint now = count();
  Singleton<RedPointManager>::Ref().SetInvoke(path, now.num, now.type);
  // Sent even if the number stayed the same, and only after the tree holds it, so listeners can
  // read the tree.
  MessageCenter::DispatchMessage(kRedPointsCounted);
}
void RedPointLeaf::CountAll() {
  for (const auto& [path, getter] : Leaves()) Count(path);
}
RedPointLeaf::Getter RedPointLeaf::Find(std::string_view path) {
  const auto leaf = Leaves().find(path);
  return leaf == Leaves().end() ? nullptr : leaf->second;
}

std::vector<std::string_view> RedPointLeaf::Places() {
  const auto places = std::views::keys(Leaves());
  return {places.begin(), places.end()};
}

// One function for each type: a later one replaces the earlier. The type has to be below Count,
// which is the size of the array.
RedPointSeen::RedPointSeen(RedPosType type, Forget forget) {
  g_seen[static_cast<size_t>(type)] = forget;
}
RedPointSeen::Forget RedPointSeen::Find(RedPosType type) {
  return type < RedPosType::Count ? g_seen[static_cast<size_t>(type)] : nullptr;
}

// ---------------------------------------------------------------- the server's marks

void RedPointModel::Clear() {
  RedPosDic.clear();
  _localIds.clear();
}

// The number of a type is cast straight to RedPosType, so the order of that enum is part of the
// protocol. Types that the message leaves out keep their marks; a value of 0 marks the type as a
// whole.
void RedPointModel::ParseRedPos(const Protocol::response2102& message) {
  for (const auto& [type, received] : message.redpos()) {
    Marks marks;
    marks.whole = received.redposvalue() == 0;
    marks.redPos = {received.redpos().begin(), received.redpos().end()};
    for (const auto& [id, parts] : received.redposs())
      marks.redPoss[id] = {parts.taskid().begin(), parts.taskid().end()};
    RedPosDic[static_cast<RedPosType>(type)] = std::move(marks);
  }
}

const RedPointModel::Marks* RedPointModel::Find(RedPosType type) const {
  const auto marks = RedPosDic.find(type);
  return marks == RedPosDic.end() ? nullptr : &marks->second;
}

// The ids come in ascending order, as the map keeps them. A type marked as a whole gives {0}
// whatever ids it has.
std::vector<int> RedPointModel::GetRedPosListFromType(RedPosType type) const {
  const Marks* marks = Find(type);
  if (!marks) return {};
  if (marks->whole) return {0};
  std::vector<int> ids;
  for (const auto& [id, value] : marks->redPos) ids.push_back(id);
  return ids;
}

int RedPointModel::GetRedPointNumByRedPosType(RedPosType type) const {
  const Marks* marks = Find(type);
  if (!marks) return 0;
  return marks->whole ? 1 : static_cast<int>(marks->redPos.size());
}

// Adds up parts, not ids: parts {1, 2} under id 5 and {3} under id 9 give 3. A mark on the type as
// a whole adds nothing here.
int RedPointModel::GetRedPointNumByRedPossType(RedPosType type) const {
  size_t sum = 0;
  if (const Marks* marks = Find(type))
    for (const auto& [id, parts] : marks->redPoss) sum += parts.size();
  return static_cast<int>(sum);
}

int RedPointModel::GetRedPosDataTypeFromID(RedPosType type, int id) const {
  const Marks* marks = Find(type);
  if (!marks) return -1;
  const auto value = marks->redPos.find(id);
  return value == marks->redPos.end() ? -1 : value->second;
}

int RedPointModel::GetRedPossNumFromID(RedPosType type, int id) const {
  const Marks* marks = Find(type);
  return marks ? static_cast<int>(PartsOf(marks->redPoss, id).size()) : 0;
}

int RedPointModel::GetRedPossNumFromID(RedPosType type, int id, int part) const {
  const Marks* marks = Find(type);
  // The comparison turns into 1 or 0, however often the part is listed.
  return marks && std::ranges::count(PartsOf(marks->redPoss, id), part) > 0;
}

bool RedPointModel::ExistsRedPoss(RedPosType type) const {
  const Marks* marks = Find(type);
  return marks && !marks->redPoss.empty();
}

// Only the keys of `ids` matter, not their values. A type without ids, such as one marked as a
// whole, has nothing to pick from, so its entry goes altogether.
void RedPointModel::OnRemoveRedPosDic(RedPosType type, const std::map<int, int>& ids) {
  const auto marks = RedPosDic.find(type);
  if (marks == RedPosDic.end()) return;
  if (marks->second.redPos.empty())
    RedPosDic.erase(marks);
  else
    for (const auto& [id, value] : ids) marks->second.redPos.erase(id);
}

// Works like OnRemoveRedPosDic, one level deeper: only the parts named under each id go, and ids
// that are not marked are passed over.
void RedPointModel::OnRemoveRedPossDic(RedPosType type, const Parts& parts) {
  const auto marks = RedPosDic.find(type);
  if (marks == RedPosDic.end()) return;
  if (marks->second.redPoss.empty()) {
    RedPosDic.erase(marks);
    return;
  }
  for (const auto& [id, seen] : parts) {
    const auto marked = marks->second.redPoss.find(id);
    if (marked != marks->second.redPoss.end()) Forget(marked->second, seen);
  }
}

// ---------------------------------------------------------------- the client's own

void RedPointModel::AddLocalRedPos(RedPosType type, int id, int part) {
  // The lists for a new type or id are made on the way. A part is kept once, so adding it again
  // doesn't raise the count.
  std::vector<int>& parts = _localIds[type][id];
  if (std::ranges::find(parts, part) == parts.end()) parts.push_back(part);
}

void RedPointModel::RemoveLocalRedPos(RedPosType type, int id, const std::vector<int>& seen) {
  const auto local = _localIds.find(type);
  if (local == _localIds.end()) return;
  const auto parts = local->second.find(id);
  if (parts == local->second.end()) return;
  Forget(parts->second, seen);
  // An id without parts has to go, because GetRedPointNumFromLocal(type) counts the ids and would
  // still count it.
  if (parts->second.empty()) local->second.erase(parts);
}

int RedPointModel::GetRedPointNumFromLocal(RedPosType type) const {
  const auto local = _localIds.find(type);
  return local == _localIds.end() ? 0 : static_cast<int>(local->second.size());
}

// `none` is static because the reference returned may point to what PartsOf found in it or beside
// it, which must outlive the call.
const std::vector<int>& RedPointModel::Local(RedPosType type, int id) const {
  static const Parts none;
  const auto local = _localIds.find(type);
  return PartsOf(local == _localIds.end() ? none : local->second, id);
}

int RedPointModel::GetRedPointNumFromLocal(RedPosType type, int id) const {
  return static_cast<int>(Local(type, id).size());
}

int RedPointModel::GetRedPointNumFromLocal(RedPosType type, int id, int part) const {
  return std::ranges::count(Local(type, id), part) > 0;
}

// The two sources are never added up: if the server tells of 2 and the client has 3, the result is
// 2. The client's count is used only when the server's is 0.
int RedPointModel::GetHeroUnlockVoicesRedPointNum() const {
  const int told = GetRedPointNumByRedPossType(RedPosType::Voice);
  return told > 0 ? told : GetRedPointNumFromLocal(RedPosType::Voice);
}

int RedPointModel::GetHeroSkinsRedPointNum() const {
  const int told = GetRedPointNumByRedPossType(RedPosType::Skin);
  return told > 0 ? told : GetRedPointNumFromLocal(RedPosType::Skin);
}

// Pictures are counted by marked id, where voices and skins are counted by part.
int RedPointModel::GetHeroIllustrationRedPointNum() const {
  const int told = GetRedPointNumByRedPosType(RedPosType::Picture);
  return told > 0 ? told : GetRedPointNumFromLocal(RedPosType::Picture);
}

}  // namespace Game
