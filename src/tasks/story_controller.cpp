/*
 * Turns the rows of the dialog table into story nodes, opens the story layer on them and carries
 * out the functions that nodes name. Trigger with a type fills the shared StoryModel first and
 * shows the layer second; if either fails, the callback runs at once. A function arrives at
 * ExcuteTriggeredEvent together with the node to go on at. Once it is done, Trigger with a number
 * sends that node out as TriggerNextEvent.
 */
#include "tasks/story_controller.h"

#include <charconv>
#include <utility>

#include "config/guide_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "tasks/tutorial_controller.h"
#include "tasks/ui_story_layer.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

/// "Function;parameter"
void ParseEvent(const std::string& text, std::string& name, std::vector<std::string>& parameters) {
  // "A;x;y" gives the name A and the one parameter x: what follows a second semicolon is dropped.
  // "A" leaves the parameters as they were, and "A;" gives one empty parameter.
  const size_t mark = text.find(';');
  name = text.substr(0, mark);
  if (mark == std::string::npos) return;
  const size_t end = text.find(';', mark + 1);
  parameters = {text.substr(mark + 1, end == std::string::npos ? end : end - mark - 1)};
}

StoryModel::StoryPortraitNode Portrait(const std::string& picture, int flip, int light,
                                       const std::string& emoji, const std::vector<float>& place) {
  StoryModel::StoryPortraitNode node{.portraitPath = picture,
                                     .emojiPath = emoji,
                                     .portraitState = static_cast<StoryModel::StoryPortraitState>(light == 1),
                                     .flipH = flip == 1};
  // Needs both coordinates; a shorter list leaves the emoji at 0.
  if (place.size() >= 2) node.emojiPos = {place[0], place[1]};
  return node;
}

StoryModel::StoryNode NodeOf(const Cfg_Dialog_JsonData& row) {
  StoryModel::StoryNode node{
      .id = row.id,
      .type = static_cast<StoryModel::StoryNodeType>(row.type == 1),
      .left = Portrait(row.leftPortrait, row.flipH_l, row.light_l, row.emoji_l, row.emojiPos_l),
      .middle = Portrait(row.middlePortrait, row.flipH_m, row.light_m, row.emoji_m, row.emojiPos_m),
      .right = Portrait(row.rightPortrait, row.flipH_r, row.light_r, row.emoji_r, row.emojiPos_r),
      .nextID = row.nextID,
      .bgMusic = row.bgMusic,
      .cgPath = row.cg};
  // Done for both types of node, as a node with options may name a function of its own besides
  // those of its answers.
  ParseEvent(row.triggerEvent, node.funcName, node.parameters);
  if (node.type == StoryModel::StoryNodeType::Dialog) {
    node.dialog = {row.name(), row.content(), row.vocal()};
    return node;
  }
  // An answer needs a language key and a text that is not empty. Each keeps its own slot, so with
  // the first one missing the second still stands at index 1.
  const auto add = [&](size_t i, int next, std::string content, const std::string& event) {
    if (content.empty()) return;
    StoryModel::StoryOptionNode& option = node.options[i].emplace();
    option.nextID = next;
    option.content = std::move(content);
    ParseEvent(event, option.funcName, option.parameters);
  };
  if (!row.optionContent1_language.empty()) add(0, row.option1, row.optionContent1(), row.optionEvent1);
  if (!row.optionContent2_language.empty()) add(1, row.option2, row.optionContent2(), row.optionEvent2);
  if (!row.optionContent3_language.empty()) add(2, row.option3, row.optionContent3(), row.optionEvent3);
  return node;
}

}  // namespace

bool StoryModel::Init(int triggerId) {
  nodes_.clear();
  // Relies on rows sorted by triggerID: looking for 1 in 1, 1, 2 takes two rows and stops at the
  // third. A row of story 1 further down would be missed.
  for (const auto& [id, row] : Cfg_Dialog_JsonReader::DataInFile()) {
    if (row.triggerID > triggerId) break;
    if (row.triggerID == triggerId) nodes_.push_back(NodeOf(row));
  }
  return !nodes_.empty();
}

// The pointer leads into `nodes_`, so it holds only until the next Init.
const StoryModel::StoryNode* StoryModel::Find(int id) const {
  for (const StoryNode& node : nodes_)
    if (node.id == id) return &node;
  return nullptr;
}

// Goes by the order of the nodes and by rising id, not by nextID. With nodes 1 to 4 of which only
// 3 has options, 1 leads to 3, and 3 leads to nothing.
const StoryModel::StoryNode* StoryModel::Jump(const StoryNode& node) const {
  for (const StoryNode& next : nodes_)
    if (next.id > node.id && !CanJump(next)) return &next;
  return nullptr;
}

bool StoryController::Trigger(StoryType type, Action callback) {
  if (Singleton<StoryModel>::Ref().Init(static_cast<int>(type)) &&
      LayerManager::ShowLayer(LayerType::UI_Common_Story_Prefab,
                              Intent::ACTION_ANIM_NONE | Intent::ACTION_BG_NONE | Intent::ACTION_TOUCH_BLOCK,
                              Bundle().Put(UIStoryLayer::CallbackKey, callback)))
    return true;
  // Reached without rows or without a layer. False therefore also tells the caller that his
  // callback has already run.
  if (callback) callback();
  return false;
}

void StoryController::Trigger(int storyNodeId) {
  MessageCenter::DispatchMessage(TriggerNextEvent, storyNodeId);
}

void StoryController::ExcuteTriggeredEvent(std::string_view funcName, std::vector<std::string> parameters,
                                           int nextNodeId) {
  // The next node becomes the first parameter. With node 5 and none from the table the handler
  // gets "5"; with one from the table there are two, and the test for exactly one below fails.
  if (nextNodeId >= 1) parameters.insert(parameters.begin(), std::to_string(nextNodeId));
  if (funcName == "OnForcePlayerChangeNickName" && parameters.size() == 1)
    OnForcePlayerChangeNickName(parameters[0]);
}

void StoryController::OnForcePlayerChangeNickName(const std::string& node) {
  // from_chars leaves the value alone when it finds no number, so an empty text yields -1 and an
  // unreadable one 0. StoryModel::Next finds no node for either.
  int next = node.empty() ? -1 : 0;
  std::from_chars(node.data(), node.data() + node.size(), next);
  Singleton<TutorialController>::Ref().ShowChangeNameLayer([this, next] { Trigger(next); });
  TutorialController::LogByStep(10604);
}

void StoryController::CloseStoryLayer() {
  LayerManager::Close(LayerType::UI_Common_Story_Prefab);
}

}  // namespace Game
