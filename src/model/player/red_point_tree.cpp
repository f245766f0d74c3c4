/*
 * Holds the badges' numbers in a tree whose nodes are the words of paths such as
 * "Lobby.Setting.Mail". SetInvoke finds a node by its path and gives it a number if it is a leaf;
 * from there each parent adds up its children again, up to the root. A node whose number or look
 * has changed calls the function set on it, which draws the badge. The constructor builds the
 * whole tree, and nodes are not removed afterwards, so pointers to them hold as long as the
 * manager.
 */
#include "model/player/red_point_tree.h"

#include <algorithm>
#include <ranges>

#include "engine/core/log.h"
#include "model/player/red_point_model.h"

namespace Game {

namespace {

// In the order in which places are added up.
constexpr std::string_view IsPointTreeList[] = {
    RedPointConst::lobby,
    RedPointConst::playerInfo,
    RedPointConst::playerOverview,
    RedPointConst::playerAvatar,
    RedPointConst::playerAvatarFrame,
    RedPointConst::shop,
    RedPointConst::drawCarl,
    RedPointConst::collect,
    RedPointConst::cardUpCollect,
    RedPointConst::cardCollect,
    RedPointConst::cardBack,
    RedPointConst::emoji,
    RedPointConst::monument,
    RedPointConst::active,
    RedPointConst::battlePass,
    RedPointConst::friends,
    RedPointConst::setting,
    RedPointConst::mail,
    RedPointConst::starReward,
    RedPointConst::cicle,
    RedPointConst::ranking,
    RedPointConst::rankingReward,
    RedPointConst::standardReward,
    RedPointConst::customerServiceFeedback,
    RedPointConst::notice,
    RedPointConst::task,
    RedPointConst::taskDay,
    RedPointConst::taskWeek,
    RedPointConst::taskMonth,
    RedPointConst::achieveTask,
};

// The words are views into `path`, so they are good only as long as its text.
std::vector<std::string_view> Words(std::string_view path) {
  std::vector<std::string_view> words;
  for (const auto word : std::views::split(path, '.')) words.emplace_back(word.begin(), word.end());
  return words;
}

// Goes depth first in the order of the children. A node without children is its own only leaf.
void CollectLeaves(RedPointNode& node, std::vector<RedPointNode*>& leaves) {
  if (node.dicChilds.empty()) leaves.push_back(&node);
  for (const auto& child : node.dicChilds) CollectLeaves(*child, leaves);
}

}  // namespace

// ---------------------------------------------------------------- one place

RedPointNode* RedPointNode::FindChild(std::string_view name) const {
  const auto child =
      std::ranges::find(dicChilds, name, [](const auto& node) -> std::string_view { return node->nodeName; });
  return child == dicChilds.end() ? nullptr : child->get();
}

// A number given to a node with children would be lost at the next sum, so it is refused and
// logged.
void RedPointNode::SetRedPointNum(int num, RedPointType type) {
  if (dicChilds.empty())
    ChangeCurPointNum(num, type);
  else
    engine::LogError("Only Can Set Leaf Node!");
}

void RedPointNode::ShowNodePointNum() const {
  if (const auto show = numChangeFunc) show(*this);  // which may let go of it meanwhile
}

// The fields are set before the call, so the function sees the new number. The parent adds up
// again even if nothing changed here; it calls its own function only if its own sum or look
// differs.
void RedPointNode::ChangeCurPointNum(int num, RedPointType type) {
  const bool changed = num != pointNum || type != redPointType;
  pointNum = num;
  redPointType = type;
  if (changed) ShowNodePointNum();
  if (parent) parent->ChangePrePointNum();
}

// A child at 0 has no say in the look. A 3 as GreenImgAndNum and then a 2 as RedImgAndNum give 5
// with Img, a mere dot.
void RedPointNode::ChangePrePointNum() {
  int sum = 0;
  RedPointType look = RedPointType::Img;
  for (const auto& child : dicChilds) {
    sum += child->pointNum;
    if (child->pointNum < 1 || child->redPointType == look) continue;
    // Words win over numbers; different numbers together are only a dot.
    const bool words = child->redPointType >= RedPointType::RedImgAndNewFont;
    look = words || look == RedPointType::Img ? child->redPointType : RedPointType::Img;
  }
  ChangeCurPointNum(sum, look);
}

// ---------------------------------------------------------------- all of them

RedPointManager::RedPointManager() : mRootNode(std::make_unique<RedPointNode>()) {
  mRootNode->nodeName = RedPointConst::lobby;
  for (const std::string_view path : IsPointTreeList) Add(path);
  // Leaves have to be entered before this runs: one that comes later and isn't in the list above
  // gets no node, and its numbers go nowhere.
  for (const std::string_view path : RedPointLeaf::Places()) Add(path);
}

void RedPointManager::Add(std::string_view path) {
  RedPointNode* node = mRootNode.get();
  // The first word stands for the root, which is there already. Missing nodes on the way are made
  // and others reused, so "Lobby.Setting.Mail" may come before "Lobby.Setting".
  for (const std::string_view word : Words(path) | std::views::drop(1)) {
    RedPointNode* child = node->FindChild(word);
    if (!child) {
      // Nodes are held by pointer, so they stay in place when the list grows; `parent` depends on
      // that.
      child = node->dicChilds.emplace_back(std::make_unique<RedPointNode>()).get();
      child->nodeName = word;
      child->parent = node;
    }
    node = child;
  }
}

RedPointNode* RedPointManager::GetLeafRedPointNode(std::string_view path) const {
  const std::vector<std::string_view> words = Words(path);
  if (words.size() < 2) {
    if (path != RedPointConst::lobby) engine::LogInfo("Get Wrong Root Node Current is {}", path);
    return nullptr;
  }
  RedPointNode* node = mRootNode.get();
  for (const std::string_view word : words | std::views::drop(1)) {
    node = node->FindChild(word);
    if (node) continue;
    engine::LogInfo("No Exist nodeName:{}", word);
    return nullptr;
  }
  return node;
}

std::vector<RedPointNode*> RedPointManager::GetLeafRedPointNodeList(std::string_view path) const {
  std::vector<RedPointNode*> leaves;
  if (RedPointNode* node = GetLeafRedPointNode(path)) CollectLeaves(*node, leaves);
  return leaves;
}

// Climbs to the root first and joins the names on the way back, which gives the path that the node
// was added under.
std::string RedPointManager::GetLeafRedNodeFullPathName(const RedPointNode& node) {
  return node.parent ? GetLeafRedNodeFullPathName(*node.parent) + "." + node.nodeName : node.nodeName;
}

void RedPointManager::SetInvoke(std::string_view path, int num, RedPointType type) {
  if (RedPointNode* node = GetLeafRedPointNode(path)) node->SetRedPointNum(num, type);
}

// Setting the function doesn't call it; ShowNodeInvoke shows the number that is there already. To
// put another in its place, cancel the first.
bool RedPointManager::SetRedPointNodeCallBack(std::string_view path, OnPointNumChange callBack) {
  RedPointNode* node = GetLeafRedPointNode(path);
  if (!node || node->numChangeFunc) return false;
  node->numChangeFunc = std::move(callBack);
  return true;
}

void RedPointManager::CancelRedPointNodeCallBack(std::string_view path) {
  // An empty path would only leave a line in the log.
  if (path.empty()) return;
  if (RedPointNode* node = GetLeafRedPointNode(path)) node->numChangeFunc = nullptr;
}

void RedPointManager::ShowNodeInvoke(std::string_view path) const {
  if (const RedPointNode* node = GetLeafRedPointNode(path)) node->ShowNodePointNum();
}

}  // namespace Game
