/*
 * Turns XML into an Animation, and finds animations by name through a function set from outside.
 * Animation::Parse loads the document and lets an AnimationReader walk it once, which adds the
 * states in their order and checks the targets of the ways last. Faults inside states are logged
 * and reading goes on; what gives null is unreadable XML, a missing root or an animation without
 * states.
 */
#include "engine/motion/animation.h"

#include <algorithm>
#include <pugixml.hpp>

#include "engine/core/describe.h"
#include "engine/core/log.h"

namespace engine {

namespace {

std::function<AnimationPtr(std::string_view)> g_source;

std::string_view Trim(std::string_view text) {
  // A text of nothing but spaces finds npos, and removing more than the text holds would be
  // undefined; hence the min.
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  while (text.ends_with(' ')) text.remove_suffix(1);
  return text;
}

// The parts are views into `text`. An empty part between separators stays, but none follows the
// last separator: "a,,b" gives three parts, "a," just one.
std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  while (!text.empty()) {
    const size_t end = std::min(text.find(separator), text.size());
    parts.push_back(Trim(text.substr(0, end)));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return parts;
}

// Holds a reference to the animation and a view of the text, so both must outlive it.
class AnimationReader {
 public:
  AnimationReader(Animation& out, std::string_view text) : out_(out), text_(text) {}

  void Read(const pugi::xml_node& root) {
    for (const pugi::xml_node& node : root.children()) {
      const std::string_view kind = node.name();
      if (kind == "state")
        ReadState(node);
      else if (kind == "go")
        ReadWay(node, out_.from_all);
      else if (node.type() == pugi::node_element)
        Fault(node, fmt::format("no <{}> in an animation", kind));
    }
    // A way may lead to a state that stands further down, so targets can be checked only when all
    // states are read. A way with an unknown target is logged but stays.
    for (const auto& [node, to] : targets_)
      if (!out_.Find(to)) Fault(node, fmt::format("no state {}", to));
  }

 private:
  void Fault(const pugi::xml_node& node, const std::string& what) const {
    const auto at = std::min(static_cast<size_t>(std::max<ptrdiff_t>(node.offset_debug(), 0)), text_.size());
    LogError("{}:{}: {}", out_.name, 1 + std::count(text_.begin(), text_.begin() + at, '\n'), what);
  }

  void ReadState(const pugi::xml_node& node) {
    Animation::State state;
    state.name = node.attribute("name").value();
    state.speed = node.attribute("speed").as_float(1);
    state.loop = node.attribute("loop").as_bool();
    for (const pugi::xml_node& child : node.children()) {
      const std::string_view kind = child.name();
      if (kind == "part")
        ReadPart(child, state);
      else if (kind == "mark")
        ReadMark(child, state);
      else if (kind == "go")
        ReadWay(child, state.ways);
      else if (child.type() == pugi::node_element)
        Fault(child, fmt::format("no <{}> in a state", kind));
    }
    // ReadMark keeps marks sorted, so the last one is the latest. With keys up to 0.3 and a mark
    // at 0.5 the length is 0.5, unless the attribute sets another, even a shorter one.
    if (!state.marks.empty()) state.length = std::max(state.length, state.marks.back().at);
    state.length = node.attribute("length").as_float(state.length);
    // Animator divides by the length of a loop, so it must be above 0.
    if (state.loop && state.length <= 0) {
      Fault(node, "a loop without a length");
      state.loop = false;
    }
    out_.states.push_back(std::move(state));
  }

  void ReadPart(const pugi::xml_node& node, Animation::State& state) {
    // Read ahead of the other attributes, since it holds for all tracks of the part wherever it
    // stands among them.
    std::optional<Ease> ease;
    if (const pugi::xml_attribute attribute = node.attribute("ease"))
      if (!Parse(std::string_view(attribute.value()), ease.emplace())) Fault(node, "no such ease");
    for (const pugi::xml_attribute& attribute : node.attributes()) {
      const std::string_view property = attribute.name(), keys = attribute.value();
      if (property == "name" || property == "ease") continue;
      // One track for each animated attribute: a part with `y` and `alpha` gives two.
      Animation::Track track{node.attribute("name").value(), std::string(property), ease, {}, {}, {}};
      const auto split = SplitKeys(keys);
      if (split.empty()) {
        Fault(node, fmt::format("\"{}\" are no keys", keys));
        continue;
      }
      state.length = std::max(state.length, split.back().first);
      if (property == "color") {
        if (!Parse(keys, track.colors)) Fault(node, fmt::format("\"{}\" are no colours", keys));
      } else if (!Parse(keys, track.numbers)) {
        // Animator takes a track for one of texts when its numbers are empty, so nothing may stay
        // here from the failed attempt.
        track.numbers = {};
        for (const auto& [time, value] : split) track.texts.emplace_back(time, value);
      }
      state.tracks.push_back(std::move(track));
    }
  }

  void ReadMark(const pugi::xml_node& node, Animation::State& state) {
    const std::string_view call = node.attribute("call").value();
    // Without a parenthesis this is the end of the text: all of it is the method, and there are no
    // arguments.
    const size_t open = std::min(call.find('('), call.size());
    Animation::Mark mark{node.attribute("at").as_float(), std::string(Trim(call.substr(0, open))), {}};
    if (mark.method.empty()) Fault(node, "a mark without a call");
    std::string_view constants = call.substr(open);
    // Takes off both parentheses: "(3)" becomes "3". "()" is too short for that, so the next line
    // tests for it.
    if (constants.size() > 2) constants = constants.substr(1, constants.size() - 2);
    if (constants.size() > 0 && constants != "()") {
      for (const std::string_view word : Split(constants, ',')) {
        int64_t whole = 0;
        double fraction = 0;
        // Whole numbers are tried first, as a 3 would also pass for a fraction; what is no number
        // at all stays text.
        if (ParseText(word, whole))
          mark.arguments.emplace_back(whole);
        else if (ParseText(word, fraction))
          mark.arguments.emplace_back(fraction);
        else
          mark.arguments.emplace_back(word);
      }
    }
    // Inserted behind marks of the same time, so these are called in the order of the file.
    const auto later = std::ranges::upper_bound(state.marks, mark.at, {}, &Animation::Mark::at);
    state.marks.insert(later, std::move(mark));
  }

  void ReadWay(const pugi::xml_node& node, std::vector<Animation::Way>& ways) {
    Animation::Way way{node.attribute("to").value(), {}};
    for (std::string_view word : Split(node.attribute("when").value(), ',')) {
      // "status=2" gives parameter `status`, value 2 and `exact`; "!locked" gives `locked` with
      // `unless`. A faulty value is logged, but the condition stays, so the way does not turn into
      // one without conditions.
      Animation::Condition condition;
      condition.unless = word.starts_with('!');
      if (condition.unless) word.remove_prefix(1);
      const size_t equals = word.find('=');
      int64_t value = 1;
      if (equals != word.npos && !ParseText(Trim(word.substr(equals + 1)), value))
        Fault(node, fmt::format("\"{}\" is no condition", word));
      condition.parameter = Trim(word.substr(0, equals));
      condition.value = static_cast<int>(value);
      condition.exact = equals != word.npos;
      way.when.push_back(std::move(condition));
    }
    targets_.emplace_back(node, way.to);
    ways.push_back(std::move(way));
  }

  Animation& out_;
  std::string_view text_;
  std::vector<std::pair<pugi::xml_node, std::string>> targets_;  // of all ways: checked at the end
};

}  // namespace

AnimationPtr Animation::Parse(std::string_view xml, std::string name) {
  pugi::xml_document document;
  const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
  const pugi::xml_node root = document.child("animation");
  if (!result || !root) {
    const auto at = std::min<size_t>(std::max<ptrdiff_t>(result.offset, 0), xml.size());
    LogError("{}:{}: {}", name, 1 + std::count(xml.begin(), xml.begin() + at, '\n'),
             result ? "no <animation> in it" : result.description());
    return nullptr;
  }
  auto made = std::make_shared<Animation>();
  // Named before it is read, because the reader logs faults under this name.
  made->name = std::move(name);
  AnimationReader(*made, xml).Read(root);
  if (!made->states.empty()) return made;
  LogError("{}: an animation without states", made->name);
  return nullptr;
}

// The first of several states with the same name wins. The pointer leads into `states`, so it
// holds only while the animation lives.
const Animation::State* Animation::Find(std::string_view state) const {
  const auto found = std::ranges::find(states, state, &State::name);
  return found == states.end() ? nullptr : &*found;
}

void SetAnimationSource(std::function<AnimationPtr(std::string_view)> source) {
  g_source = std::move(source);
}

AnimationPtr FindAnimation(std::string_view name) {
  AnimationPtr animation = g_source ? g_source(name) : nullptr;
  if (!animation) LogWarning("There is no animation \"{}\"", name);
  return animation;
}

// True even for an unknown name: that is logged by FindAnimation and leaves null.
bool Parse(std::string_view text, AnimationPtr& out) {
  out = text.empty() ? nullptr : FindAnimation(text);
  return true;
}

}  // namespace engine
