/*
 * Turns template XML into the flat part list that a Template keeps, and holds the theme whose
 * styles those templates draw on. Parse loads the document and hands its root to a TemplateReader,
 * which walks the elements depth first, appending one part per object and the whole list of
 * another template for a <use>. Styles are looked up and their attributes copied in while a part
 * is read, so a theme has to be loaded before the templates that name its styles. References and
 * signal methods are settled last, once every part is in the list. Most faults are logged and
 * reading goes on; they leave the template marked as not sound.
 */
#include <algorithm>
#include <map>
#include <optional>
#include <pugixml.hpp>
#include <unordered_set>

#include "engine/core/log.h"
#include "engine/core/template_part.h"

// Templates and their styles from text.

namespace engine {

namespace {

// Null until SetDocking is called; the root part then keeps the docking that its attributes left
// it.
Docking (*g_docking)(const ClassInfo&) = nullptr;

// Where the bars of a screen end, in units from its top.
constexpr float kTopBar = 110, kBottomBar = 590;

/// The theme: its styles by name, and the files they stand in.
struct Theme {
  // The nodes in `styles` are mere handles into these documents, so a document has to stay here as
  // long as one of its styles can be looked up.
  std::vector<std::unique_ptr<pugi::xml_document>> files;
  // The transparent comparison lets a string_view be looked up without making a string of it.
  std::map<std::string, pugi::xml_node, std::less<>> styles;
};
Theme& GetTheme() {
  static Theme theme;
  return theme;
}

// Cuts at any one of the separator characters and drops empty pieces, so "a  b" gives two words
// and "1,,2" with a comma gives two as well. The words are views into `text`, which has to outlive
// them.
std::vector<std::string_view> Words(std::string_view text, std::string_view separators = " ") {
  std::vector<std::string_view> words;
  while (!text.empty()) {
    const size_t end = std::min(text.find_first_of(separators), text.size());
    if (end > 0) words.push_back(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return words;
}

/// Attributes may begin with a small letter where the field begins with a capital one, and the reverse.
const FieldInfo* FindField(const ClassInfo& type, std::string_view name) {
  // The exact spelling wins; only when it finds nothing is the case of the first letter turned, so
  // `text` also finds `Text`.
  if (const FieldInfo* field = type.FindField(name)) return field;
  std::string other(name);
  if (other.empty()) return nullptr;
  const auto first = static_cast<unsigned char>(other[0]);
  other[0] = static_cast<char>(std::isupper(first) ? std::tolower(first) : std::toupper(first));
  return type.FindField(other);
}

/// "on-long-press" to "OnLongPress".
std::string SignalName(std::string_view attribute) {
  std::string name;
  for (std::string_view word : Words(attribute, "-")) {
    const size_t start = name.size();
    name += word;
    name[start] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[start])));
  }
  return name;
}

}  // namespace

// Asked once for each root while it is read, so a change has no effect on templates that are
// parsed already.
void SetDocking(Docking (*of)(const ClassInfo& root)) {
  g_docking = of;
}

/// Turns the XML tree into the flat list of parts.
class TemplateReader {
 public:
  using Part = Template::Part;

  // Both are held without a copy and have to outlive the reader. The text serves only to turn
  // offsets into line numbers for faults.
  TemplateReader(Template& out, std::string_view text) : out_(out), text_(text) {}

  void ReadRoot(const pugi::xml_node& node) {
    Part root;
    root.name = out_.name_;
    // The root object is called after the file: "ui/mail/MailLayer.xml" becomes "MailLayer". A
    // `name` attribute on the root replaces this later.
    const size_t slash = root.name.find_last_of('/');
    if (slash != std::string::npos) root.name.erase(0, slash + 1);
    root.name = root.name.substr(0, root.name.find('.'));
    root.design_size = {1560, 720};
    out_.parts_.push_back(std::move(root));
    // Components come before the attributes, because a plain attribute looks for its field among
    // the components that the part has by then.
    for (std::string_view type : Words(node.attribute("root").value())) AddComponent(0, type, node);
    ReadAttributes(0, node, {"root"});
    // Set after the root's attributes, as a rect or stretch there writes `docking` too, and before
    // the children, which take theirs from it. The first component decides when there are several.
    if (const auto& components = out_.parts_[0].components; g_docking && !components.empty())
      out_.parts_[0].docking = g_docking(*components[0].type);
    if (!out_.parts_[0].has_place) {  // a template without a place of its own fills where it is put
      out_.parts_[0].anchor_min = Vec2(0);
      out_.parts_[0].anchor_max = Vec2(1);
    }
    ReadChildren(0, node);
    // Has to come last: a field may name an object that stands further down in the text.
    BindReferences();
  }

 private:
  void Fault(const pugi::xml_node& at_node, const std::string& what) const {
    // Attributes under way from ReadInner sit in a scratch document whose offsets mean nothing in
    // the template's text, so `fault_at_` names the element they were written on instead.
    FaultAt((fault_at_ ? *fault_at_ : at_node).offset_debug(), what);
  }
  void FaultAt(ptrdiff_t offset, const std::string& what) const {
    const auto at = static_cast<size_t>(std::max<ptrdiff_t>(offset, 0));
    const auto line = 1 + std::count(text_.begin(), text_.begin() + std::min(at, text_.size()), '\n');
    LogError("{}:{}: {}", out_.name_, line, what);
    out_.sound_ = false;
  }

  /// Whether the part or one above it has the method: there it is searched when the objects are made.
  bool IsFoundAbove(int part, std::string_view method) const {
    // Begins with the part itself and climbs to the root, whose parent is -1.
    for (; part >= 0; part = out_.parts_[part].parent)
      for (const Part::Made& component : out_.parts_[part].components)
        if (component.type->FindMethod(method)) return true;
    return false;
  }

  /// A template without a class of its own is a part of others, which may have the method.
  static bool IsPart(const Template& of) { return of.parts_[0].components.empty(); }

  /// A name that no class has is misspelt even there.
  static bool AnybodyHas(std::string_view method) {
    // Gathered at the first call and kept for good; a class that joins AllClasses() after that is
    // not in the set.
    static const auto& known = *new auto([] {
      std::unordered_set<std::string_view> names;
      for (const ClassInfo* type : AllClasses()) {
        for (const MethodInfo& row : type->methods) names.insert(row.name);
        for (const EventInfo& row : type->events) names.insert(row.method.name);
      }
      return names;
    }());
    return known.contains(method);
  }

  // Reads the elements in `node` as belonging to part `parent`. A <component> or <repeat> makes no
  // part of its own, so what a repeat contains becomes direct children of `parent`.
  void ReadChildren(int parent, const pugi::xml_node& node) {
    for (const pugi::xml_node& child : node.children()) {
      if (child.type() != pugi::node_element) continue;
      const std::string_view kind = child.name();
      if (kind == "component") {
        const int index = AddComponent(parent, child.attribute("type").value(), child);
        if (index >= 0) ReadFields(parent, index, child);
      } else if (kind == "repeat") {
        Vec2 step(0);
        glm::Parse(child.attribute("step").value(), step);
        // The default 1 << 20 stands for "no columns given" and is compared with again below.
        const int columns = child.attribute("columns").as_int(1 << 20);
        for (int i = 0; i < child.attribute("count").as_int() && !too_large_; ++i) {
          const Vec2 saved = offset_;
          // Without columns each copy moves by the whole step: with step="70 0", copy 3 lies 210
          // to the right. With columns="3" and step="70 40", copy 7 is in column 1 of row 2 and
          // moves by 70 and 80. The shift is added to the current one, so nested repeats add up.
          offset_ += columns == 1 << 20
                         ? step * static_cast<float>(i)
                         : step * Vec2(static_cast<float>(i % columns), static_cast<float>(i / columns));
          ReadChildren(parent, child);
          offset_ = saved;
        }
      } else {
        ReadNode(parent, child);
      }
    }
  }

  // Bounds the recursion. A style whose children use the same style would otherwise go on without
  // end, since each such child brings the style's children again.
  void ReadNode(int parent, const pugi::xml_node& node) {
    if (too_large_) return;
    if (depth_ >= kDeepest || out_.parts_.size() >= kMostParts) {
      Fault(node, "the template has no end: a style or template uses itself, or too much is repeated");
      // Stays set for the rest of the reading, so the repeats and calls still open run out without
      // logging the same fault again.
      too_large_ = true;
      return;
    }
    ++depth_;
    ReadPart(parent, node);
    --depth_;
  }

  void ReadPart(int parent, const pugi::xml_node& node) {
    const std::string_view kind = node.name();
    // The index that the next part will get. For a <use> it is the root of the included template,
    // which Include appends first, so the code below treats both cases alike.
    const int at = static_cast<int>(out_.parts_.size());
    if (kind == "use") {
      if (!Include(parent, node)) return;
    } else {
      Part part;
      part.parent = parent;
      part.name = kind;
      out_.parts_.push_back(std::move(part));
    }
    const Vec2 saved = offset_;
    std::vector<pugi::xml_node> styles;  // bases before what builds on them
    // A style named like the element applies to every such element without being asked for. It
    // comes before the styles in `style`, which can therefore override it.
    if (GetTheme().styles.contains(kind)) AddStyle(kind, node, styles);
    for (std::string_view name : Words(node.attribute("style").value())) AddStyle(name, node, styles);
    // A <use> has brought its components along, and a <node> has none of its own.
    if (kind != "use" && kind != "node") AddComponent(at, kind, node);
    // Later values replace earlier ones, so bases are read first, then the styles on them, then
    // the element's own attributes.
    for (const pugi::xml_node& style : styles) ReadAttributes(at, style, {"name", "base"});
    ReadAttributes(at, node, {"style", "template"});
    // The repeat's shift has gone into this part's own rect. Its children are placed from its
    // corner and would be shifted twice if it stayed.
    offset_ = Vec2(0);
    // The children of every style have to exist before any dotted attribute looks for them. The
    // element's own children follow last, so `Label.text` on the element reaches what styles or
    // the used template brought and not an object written inside it.
    for (const pugi::xml_node& style : styles) ReadChildren(at, style);
    for (const pugi::xml_node& style : styles) ReadInner(at, style);
    ReadInner(at, node);
    ReadChildren(at, node);
    offset_ = saved;
  }

  // Appends the style after its bases: "primary" with base="button" gives button, primary. A style
  // that is in the list already keeps its earlier place and is not read twice.
  void AddStyle(std::string_view name, const pugi::xml_node& user, std::vector<pugi::xml_node>& styles) {
    const auto found = GetTheme().styles.find(name);
    if (found == GetTheme().styles.end()) {
      Fault(user, fmt::format("no style \"{}\" in the theme", name));
      return;
    }
    if (std::find(styles.begin(), styles.end(), found->second) != styles.end()) return;
    // `building_` holds the styles whose bases are being followed. If a builds on b and b on a,
    // asking for a meets a again below b; that is a fault, and the list still ends up as b, a.
    if (std::find(building_.begin(), building_.end(), found->second) != building_.end()) {
      Fault(user, fmt::format("style \"{}\" builds on itself", name));
      return;
    }
    if (const pugi::xml_attribute base = found->second.attribute("base")) {
      building_.push_back(found->second);
      for (std::string_view name : Words(base.value())) AddStyle(name, user, styles);
      building_.pop_back();
    }
    styles.push_back(found->second);
  }

  /// Whether an attribute belongs to an object below, such as `Label.text`.
  static bool IsInner(std::string_view name) {
    // The part before the first dot decides: a known class means a component on the same object,
    // anything else the name of an object below.
    const size_t dot = name.find('.');
    return dot != std::string_view::npos && !FindClass(name.substr(0, dot));
  }

  /// Attributes for objects that a style or another template has brought along.
  void ReadInner(int at, const pugi::xml_node& node) {
    // Collects the attributes of each object into one scratch element, because placing needs them
    // together: `Label.rect` and `Label.dock` become `rect` and `dock` of the same node. The
    // document has to live until they are read.
    pugi::xml_document document;
    std::map<std::string_view, pugi::xml_node> inner;
    for (const pugi::xml_attribute& attribute : node.attributes()) {
      const std::string_view name = attribute.name();
      if (!IsInner(name)) continue;
      const size_t dot = name.find('.');
      pugi::xml_node& part = inner[name.substr(0, dot)];
      if (!part) part = document.append_child("inner");
      part.append_attribute(attribute.name() + dot + 1) = attribute.value();
    }
    for (const auto& [name, attributes] : inner) {
      // Of several objects with the name, the first in tree order gets the attributes.
      const std::vector<int> found = FindParts(at, name);
      if (found.empty()) {
        Fault(node, fmt::format("no class and no object below is named {}", name));
        continue;
      }
      // The outermost element is kept when calls nest, as it is the one that stands in the text.
      const pugi::xml_node* outer = std::exchange(fault_at_, fault_at_ ? fault_at_ : &node);
      ReadAttributes(found[0], attributes, {});
      // Takes the next name of a longer chain: `Row.Label.text` has become `Label.text` on Row and
      // now becomes `text` on Label.
      ReadInner(found[0], attributes);
      fault_at_ = outer;
    }
  }

  /// Enters the parts of another template below `parent`.
  bool Include(int parent, const pugi::xml_node& node) {
    const std::string key = node.attribute("template").value();
    const TemplatePtr other = FindTemplate(key);
    // A template without an entry, or this very one, is refused; the caller then leaves out the
    // <use> and what it contains.
    if (!other || other.get() == &out_) {
      Fault(node, fmt::format("no template \"{}\"", key));
      return false;
    }
    const int base = static_cast<int>(out_.parts_.size());
    // Works on a copy, as the other template is shared. Parent and target indices move by `base`:
    // with base 12, part 3 below part 1 becomes part 15 below part 13. Anchors stay as they were
    // worked out in the other template.
    for (Part part : other->parts_) {
      part.parent = part.parent < 0 ? parent : part.parent + base;
      for (auto& component : part.components) {
        // Missing references were reported when the other template was read, and -1 keeps them
        // from being reported again. Its signals are checked again only if it has no class of its
        // own, as the method may then be on an object here; the <use> element answers for them.
        component.at = -1;
        for (auto& connect : component.connects) connect.at = IsPart(*other) ? node.offset_debug() : -1;
        for (auto& refer : component.refers)
          for (auto& target : refer.targets) target.first += base;
      }
      out_.parts_.push_back(std::move(part));
    }
    return true;
  }

  // Gives the index within the part, or -1 after a fault. Callers keep indices and not references,
  // since the lists of parts and components move when they grow. Classes without `create` cannot
  // be made and are refused.
  int AddComponent(int part, std::string_view type, const pugi::xml_node& node) {
    const ClassInfo* info = FindClass(type);
    if (!info || !info->create) {
      Fault(node, fmt::format("no component class {}", type));
      return -1;
    }
    auto& components = out_.parts_[part].components;
    components.push_back({info, {}, {}, {}, {}});
    components.back().at = (fault_at_ ? *fault_at_ : node).offset_debug();
    return static_cast<int>(components.size()) - 1;
  }

  void ReadFields(int part, int component, const pugi::xml_node& node) {
    for (const pugi::xml_attribute& attribute : node.attributes()) {
      const std::string_view name = attribute.name();
      if (name == "type") continue;
      if (!SetField(part, component, name, attribute.value(), node))
        Fault(node,
              fmt::format("{} has no field {}", out_.parts_[part].components[component].type->name, name));
    }
  }

  // Tried from narrow to wide: "3" becomes a whole number, "0.5" a fraction, and what is neither
  // stays text.
  static Part::Connect::Constant ReadConstant(std::string_view word) {
    int64_t number;
    double fraction;
    if (word == "self") return {{}, true};
    if (word == "this") return {{}, false, true};
    if (ParseText(word, number)) return {number};
    if (ParseText(word, fraction)) return {fraction};
    return {word};
  }

  /// False when the class has no such field.
  bool SetField(int part, int component, std::string_view name, std::string_view text,
                const pugi::xml_node& node) {
    // Returns true for a value that does not fit as well, since the field exists and the fault is
    // told; ReadOwn would otherwise offer the text to the next component.
    auto& made = out_.parts_[part].components[component];
    if (name.starts_with("on-")) {
      const FieldInfo* signal = FindField(*made.type, SignalName(name));
      if (!signal || signal->type->kind != Kind::Signal) return false;
      const size_t open = text.find('(');
      Part::Connect connect{signal, std::string(text.substr(0, open)), {}};
      // Takes what is between the brackets: in "OnClickDelete(3)" the bracket is at 13 of 16
      // characters, which leaves one character from 14 on. Without brackets the whole text is the
      // method. Commas always separate, so a constant cannot contain one.
      if (open != std::string_view::npos && text.ends_with(')'))
        for (std::string_view word : Words(text.substr(open + 1, text.size() - open - 2), ",")) {
          while (word.starts_with(' ')) word.remove_prefix(1);
          connect.constants.push_back(ReadConstant(word));
        }
      connect.at = (fault_at_ ? *fault_at_ : node).offset_debug();
      // One connection for each signal: what the element says replaces what a style or the used
      // template said.
      std::erase_if(made.connects, [&](const auto& old) { return old.signal == signal; });
      made.connects.push_back(std::move(connect));
      return true;
    }
    const FieldInfo* field = FindField(*made.type, name);
    if (!field) return false;
    const TypeInfo& type = *field->type;
    const Kind kind = type.kind == Kind::List ? type.element->kind : type.kind;
    if (kind == Kind::ObjectRef || kind == Kind::ComponentRef) {
      // Only the name is noted here, as the object may not have been read yet; BindReference looks
      // it up.
      made.named.push_back({field, std::string(text)});
      return true;
    }
    std::shared_ptr<void> value = type.make();
    if (!value || !type.parse(text, value.get())) {
      Fault(node, fmt::format("\"{}\" does not fit {}.{}", text, made.type->name, field->name));
      return true;
    }
    // Replaces the entry and does not write into the old value, which an included template shares
    // through the same pointer.
    std::erase_if(made.sets, [&](const auto& old) { return old.field == field; });
    made.sets.push_back({field, std::move(value)});
    return true;
  }

  /// Where an object lies, how it is turned and how large it is.
  void ReadPlacing(Part& part, const pugi::xml_node& node) {
    const auto read = [&](const char* name, auto& out) {
      const pugi::xml_attribute attribute = node.attribute(name);
      if (attribute && !glm::Parse(attribute.value(), out))
        Fault(node, fmt::format("\"{}\" does not fit {}", attribute.value(), name));
      return static_cast<bool>(attribute);
    };
    // The order matters: rect and stretch use the pivot, `size` uses the anchors, and `offset` and
    // `position` replace the anchored position that rect or stretch worked out.
    read("pivot", part.pivot);
    if (node.attribute("rect")) Place(part, node);
    if (const pugi::xml_attribute stretch = node.attribute("stretch")) {
      Vec4 margins(0);
      if (*stretch.value() && !glm::Parse(stretch.value(), margins))
        Fault(node, "stretch wants four numbers");
      part.has_place = true;
      part.anchor_min = Vec2(0);
      part.anchor_max = Vec2(1);
      part.delta = {-margins[0] - margins[2], -margins[1] - margins[3]};
      // Margins are left, top, right, bottom, with y pointing up here. For "10 20 30 40" and pivot
      // 0.5 the delta is -40, -60 and the anchored position -10, 10: the middle moves left and up,
      // away from the wider margins.
      part.anchored =
          Vec2(margins[0], margins[3]) * (Vec2(1) - part.pivot) - Vec2(margins[2], margins[1]) * part.pivot;
      part.design_size = DesignSize(part.parent) + part.delta;
      // Only a part as high as its parent hands the parent's docking on to its children; in any
      // other they keep to its top.
      part.docking = part.delta.y == 0 ? DockingIn(part) : Docking::Top;
    }
    Vec4 anchors;
    if (read("anchor", anchors)) {
      part.anchor_min = {anchors[0], anchors[1]};
      part.anchor_max = {anchors[2], anchors[3]};
      part.has_place = true;
    }
    if (read("size", part.delta)) {
      // `size` is the difference from the span of the anchors: with anchors "0 0 1 1" in 1560 by
      // 720, "-20 -20" gives 1540 by 700.
      part.design_size = part.delta + (part.anchor_max - part.anchor_min) * DesignSize(part.parent);
      part.has_place = true;
    }
    if (read("offset", part.anchored)) part.has_place = true;
    Vec3 position;
    if (read("position", position)) {
      part.anchored = Vec2(position);
      part.z = position.z;
    }
    Vec3 degrees;
    if (read("rotation", degrees)) part.rotation = FromEuler(degrees);
    // Text that does not parse as three numbers is read as one for all axes.
    if (const pugi::xml_attribute scale = node.attribute("scale");
        scale && !glm::Parse(scale.value(), part.scale))
      part.scale = Vec3(scale.as_float(1));
  }

  void ReadAttributes(int index, const pugi::xml_node& node, std::initializer_list<std::string_view> skip) {
    // Done as a whole before the loop, because the placing attributes depend on each other and not
    // on the order in which they are written. The loop passes over them.
    ReadPlacing(out_.parts_[index], node);
    for (const pugi::xml_attribute& attribute : node.attributes()) {
      const std::string_view name = attribute.name();
      if (std::find(skip.begin(), skip.end(), name) != skip.end()) continue;
      static constexpr std::string_view placing[] = {"rect",     "dock",     "room", "anchor",
                                                     "pivot",    "offset",   "size", "stretch",
                                                     "position", "rotation", "scale"};
      if (std::find(std::begin(placing), std::end(placing), name) != std::end(placing)) continue;
      Part& part = out_.parts_[index];
      if (name == "name")
        part.name = attribute.value();
      else if (name == "tag")
        part.tag = attribute.value();
      else if (name == "layer")
        part.layer = RenderLayer(attribute.value());
      else if (name == "active")
        part.active = attribute.as_bool();
      else if (IsInner(name))
        continue;
      else if (const size_t dot = name.find('.'); dot != std::string_view::npos)
        ReadDotted(index, name, dot, attribute.value(), node);
      else
        ReadOwn(index, name, attribute.value(), node);
    }
  }

  void ReadDotted(int index, std::string_view name, size_t dot, std::string_view text,
                  const pugi::xml_node& node) {
    const std::string_view type = name.substr(0, dot);
    const auto& components = out_.parts_[index].components;
    int component = -1;
    // Takes the last component of exactly this class; derived classes do not count. When there is
    // none the attribute adds one, so `CanvasGroup.alpha` is enough to get a CanvasGroup.
    for (size_t i = 0; i < components.size(); ++i)
      if (components[i].type->name == type) component = static_cast<int>(i);
    if (component < 0) component = AddComponent(index, type, node);
    if (component >= 0 && !SetField(index, component, name.substr(dot + 1), text, node))
      Fault(node, fmt::format("{} has no field {}", type, name.substr(dot + 1)));
  }

  void ReadOwn(int index, std::string_view name, std::string_view text, const pugi::xml_node& node) {
    // The first component with such a field takes the attribute. For a field that a later
    // component also has, the form with the class name has to be used.
    const size_t count = out_.parts_[index].components.size();
    for (size_t i = 0; i < count; ++i)
      if (SetField(index, static_cast<int>(i), name, text, node)) return;
    Fault(node, fmt::format("unknown attribute {}", name));
  }

  // The size in the layout of 1560 by 720, which is also what a root lies in.
  Vec2 DesignSize(int part) const { return part < 0 ? Vec2(1560, 720) : out_.parts_[part].design_size; }

  Docking DockingIn(const Part& part) const {
    return part.parent < 0 ? Docking::Top : out_.parts_[part.parent].docking;
  }

  /// The height to which a part keeps its distance, as a share from below.
  static float DockOf(Docking docking, float top, float bottom) {
    // 1 is the upper edge, 0 the lower. With Edges, a part from 20 to 80 gets 1, one that begins
    // at 600 gets 0, and one from 300 to 400 gets 0.5.
    if (docking == Docking::Middle) return 0.5f;
    if (docking == Docking::Top || bottom <= kTopBar) return 1;
    return top >= kBottomBar ? 0 : 0.5f;
  }

  /// rect="left top width height", dock and room.
  void Place(Part& part, const pugi::xml_node& node) {
    const auto words = Words(node.attribute("rect").value());
    double number[4] = {};
    bool spans[2] = {};
    bool fits = words.size() == 4;
    for (size_t i = 0; fits && i < 4; ++i) {
      // A dash is taken for width and height only; left and top have to be numbers.
      if (i >= 2 && words[i] == "-")
        spans[i - 2] = true;
      else
        fits = ParseText(words[i], number[i]);
    }
    if (!fits) return Fault(node, "rect wants left, top, width and height");
    part.has_place = true;
    const Vec2 parent = DesignSize(part.parent);
    Vec2 fraction(0, 1);  // of the side that it is docked to
    const auto top = static_cast<float>(number[1]) + offset_.y;
    fraction.y = DockOf(DockingIn(part), top, top + static_cast<float>(number[3]));
    // Comes after the docking default, so that a side named in `dock` overrides it for its axis.
    ReadSides(node, fraction);
    const Vec2 corner(static_cast<float>(number[0]) + offset_.x, static_cast<float>(number[1]) + offset_.y);
    for (int axis = 0; axis < 2; ++axis) {
      const float start = corner[axis];
      // Both anchors go to the ends of the parent, and the start is kept on both sides: left 10 in
      // a parent 1560 wide gives delta -20 and a width of 1540.
      if (spans[axis]) {
        part.anchor_min[axis] = 0;
        part.anchor_max[axis] = 1;
        part.delta[axis] = -2 * start;
        part.anchored[axis] = start * (1 - 2 * part.pivot[axis]);
        part.design_size[axis] = parent[axis] - 2 * start;
        if (axis == 1) part.docking = start == 0 ? DockingIn(part) : Docking::Top;
        continue;
      }
      const auto extent = static_cast<float>(number[2 + axis]);
      part.anchor_min[axis] = part.anchor_max[axis] = fraction[axis];
      part.delta[axis] = part.design_size[axis] = extent;
      // The pivot's place in the parent, from the left and from below, while rect counts from the
      // top. For "24 96 336 290" in 1560 by 720 with pivot 0.5 it is 192, 479; docked to the upper
      // left, the anchored position is 192, -241.
      const float pivot =
          axis == 0 ? start + extent * part.pivot.x : parent.y - start - extent * (1 - part.pivot.y);
      part.anchored[axis] = pivot - parent[axis] * fraction[axis];
    }
    if (const pugi::xml_attribute room = node.attribute("room")) {
      Vec2 share;  // of the spare height: above the part, and its own
      if (spans[1] || !glm::Parse(room.value(), share) || share.x < 0 || share.y < 0 ||
          share.x + share.y > 1.0001f)
        return Fault(node, "room wants two shares that leave nothing below 0, and a rect with a height");
      // After the loop, since it replaces the vertical anchors, delta and position set there; a
      // vertical `dock` has no effect beside it.
      MakeRoom(part, corner.y, parent.y, share);
    }
  }

  /// The sides that it keeps its distance to.
  void ReadSides(const pugi::xml_node& node, Vec2& fraction) const {
    for (std::string_view side : Words(node.attribute("dock").value())) {
      if (side == "left")
        fraction.x = 0;
      else if (side == "center")
        fraction.x = 0.5f;
      else if (side == "right")
        fraction.x = 1;
      else if (side == "top")
        fraction.y = 1;
      else if (side == "middle")
        fraction.y = 0.5f;
      else if (side == "bottom")
        fraction.y = 0;
      else
        Fault(node, fmt::format("no side {} to dock to", side));
    }
  }

  /// A taller window makes the part taller, or moves it down.
  static void MakeRoom(Part& part, float top, float height, Vec2 share) {
    // The anchors span the part's share of the height, and delta makes up the difference. Top 100,
    // height 200 and shares 0.25 and 0.5 in 720 give anchors 0.25 to 0.75, delta -160 and position
    // 160 with pivot 0.5. In a window of 920 the part is 300 high and begins at 150: the 200 spare
    // units are split 50 above, 100 to it and 50 below.
    part.anchor_max.y = 1 - share.x;
    part.anchor_min.y = part.anchor_max.y - share.y;
    part.delta.y = part.design_size.y - share.y * height;
    const float pivot = height - top - part.design_size.y * (1 - part.pivot.y);
    part.anchored.y = pivot - height * (part.anchor_min.y + share.y * part.pivot.y);
  }

  bool IsBelow(int part, int top) const {
    // A part counts as below itself.
    for (; part >= 0; part = out_.parts_[part].parent)
      if (part == top) return true;
    return false;
  }

  /// All parts below `top` with this name or path, in tree order.
  std::vector<int> FindParts(int top, std::string_view target) const {
    if (target == ".") return {top};
    std::vector<int> found;
    const size_t slash = target.find_last_of('/');
    const std::string_view name = slash == std::string_view::npos ? target : target.substr(slash + 1);
    // Parts are appended depth first, so everything below `top` follows it without a gap and the
    // search may end at the first part outside. Appending parts in another order would break this.
    for (int i = top + 1; i < static_cast<int>(out_.parts_.size()) && IsBelow(i, top); ++i) {
      if (out_.parts_[i].name != name) continue;
      std::string_view rest = slash == std::string_view::npos ? std::string_view() : target.substr(0, slash);
      int at = out_.parts_[i].parent;
      // Checks the path backwards: for "Panel/Row/Text" the parent has to be Row and its parent
      // Panel, with nothing between. The climb does not stop at `top`, so `top` or an object above
      // it may match the beginning of the path.
      while (!rest.empty() && at >= 0) {
        const size_t cut = rest.find_last_of('/');
        if (out_.parts_[at].name != (cut == std::string_view::npos ? rest : rest.substr(cut + 1))) break;
        rest = cut == std::string_view::npos ? std::string_view() : rest.substr(0, cut);
        at = out_.parts_[at].parent;
      }
      if (rest.empty()) found.push_back(i);
    }
    return found;
  }

  void BindReferences() {
    for (int index = 0; index < static_cast<int>(out_.parts_.size()); ++index) {
      for (auto& component : out_.parts_[index].components) {
        // Fields of base classes are bound as well.
        for (const ClassInfo* type = component.type; type; type = type->base)
          for (const FieldInfo& field : type->fields) BindReference(index, component, field);
        component.named.clear();
        // In a template without a class of its own the method may come from whoever uses it, so
        // there only a name that no class has is a fault.
        for (const Part::Connect& connect : component.connects)
          if (connect.at >= 0 && !IsFoundAbove(index, connect.method) &&
              !(IsPart(out_) && AnybodyHas(connect.method)))
            FaultAt(connect.at,
                    fmt::format("nothing above {} has a method {}", out_.parts_[index].name, connect.method));
      }
    }
  }

  void BindReference(int index, Part::Made& component, const FieldInfo& field) {
    const bool list = field.type->kind == Kind::List;
    const TypeInfo& type = list ? *field.type->element : *field.type;
    if (type.kind != Kind::ObjectRef && type.kind != Kind::ComponentRef) return;
    const auto given = std::find_if(component.named.begin(), component.named.end(),
                                    [&](const auto& named) { return named.first == &field; });
    // Without such an entry the field is searched again here, so objects added below a used
    // template can still fill a reference it left open. A name given by an attribute goes ahead in
    // either case.
    if (given == component.named.end())
      for (const auto& refer : component.refers)
        if (refer.field == &field) return;  // bound in its own template already
    std::vector<int> found;
    if (given == component.named.end()) {
      found = FindParts(index, field.name);
    } else {
      // A list separates names by spaces or commas, a single reference by commas only, so its name
      // may contain spaces.
      for (std::string_view target : Words(given->second, list ? " ," : ","))
        for (int part : FindParts(index, target)) found.push_back(part);
    }
    Part::Refer refer{&field, {}};
    for (int part : found) {
      if (type.kind == Kind::ObjectRef) {
        refer.targets.push_back({part, -1});
      } else {
        const auto& components = out_.parts_[part].components;
        // Each object gives at most one component, the first that fits. One without a fitting
        // component is passed over.
        for (size_t i = 0; i < components.size(); ++i) {
          if (!Fits(type, *components[i].type)) continue;
          refer.targets.push_back({part, static_cast<int>(i)});
          break;
        }
      }
      // A single reference takes the first match and ignores further objects of the same name.
      if (!list && !refer.targets.empty()) break;
    }
    if (refer.targets.empty()) {
      const bool named = given != component.named.end();
      // A name that was written out has to be found even if the field is optional.
      if (named || (!field.optional && component.at >= 0))  // else its own template has told it already
        FaultAt(component.at,
                fmt::format("{} on {} finds no {}", component.type->name, out_.parts_[index].name,
                            named ? given->second : std::string(field.name)));
      return;
    }
    component.refers.push_back(std::move(refer));
  }

  /// Whether a component of class `candidate` can stand in a reference field of this type.
  static bool Fits(const TypeInfo& type, const ClassInfo& candidate) {
    // Remembered for each pair of field type and class, as the answer needs a component to be
    // made.
    static std::map<std::pair<const TypeInfo*, const ClassInfo*>, bool> known;
    const auto [entry, added] = known.emplace(std::pair(&type, &candidate), false);
    if (added) {
      // This component belongs to no object and is destroyed at once, so constructors of
      // components must not count on having one.
      const std::unique_ptr<Component> sample(candidate.create());
      entry->second = type.fit(sample.get()) != nullptr;
    }
    return entry->second;
  }

  static constexpr int kDeepest = 100;
  // Checked before each node and not inside Include, so one included template can carry the list
  // past it.
  static constexpr size_t kMostParts = 20000;

  Template& out_;
  std::string_view text_;
  int depth_ = 0;
  bool too_large_ = false;
  std::vector<pugi::xml_node> building_;      // styles whose bases are being looked up
  Vec2 offset_{0};                            // of the copies inside a <repeat>
  const pugi::xml_node* fault_at_ = nullptr;  // where the attributes stand that are read now
};

TemplatePtr Template::Parse(std::string_view xml, std::string name) {
  pugi::xml_document document;
  const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
  auto made = std::make_shared<Template>();
  made->name_ = std::move(name);
  const pugi::xml_node root = document.child("template");
  if (!result || !root) {
    // Kept within the text, as the offset comes from the XML parser and is used to count lines.
    const auto at = std::min<size_t>(std::max<ptrdiff_t>(result.offset, 0), xml.size());
    LogError("{}:{}: {}", made->name_, 1 + std::count(xml.begin(), xml.begin() + at, '\n'),
             result ? "no <template> in it" : result.description());
    return nullptr;
  }
  // One that uses itself, through others perhaps, would be asked for again while it is read.
  static std::vector<std::string> reading;
  if (std::find(reading.begin(), reading.end(), made->name_) != reading.end()) {
    LogError("{}: the template uses itself", made->name_);
    return nullptr;
  }
  // Push and pop have to stay paired; a name left behind would make every later Parse of that
  // template fail.
  reading.push_back(made->name_);
  const bool whole = Guard(made->name_, [&] { TemplateReader(*made, xml).ReadRoot(root); });
  reading.pop_back();
  // Faults inside the template do not lead to none here; they show in IsSound().
  return whole ? made : nullptr;
}

bool Template::LoadTheme(std::string_view xml, std::string_view name) {
  auto document = std::make_unique<pugi::xml_document>();
  const pugi::xml_parse_result result = document->load_buffer(xml.data(), xml.size());
  // Nothing has been entered yet, so styles from earlier files stay as they were.
  if (!result) {
    LogError("{}: {}", name, result.description());
    return false;
  }
  Theme& theme = GetTheme();
  for (const pugi::xml_node& node : document->document_element().children()) {
    const std::string_view kind = node.name();
    if (kind == "style") {
      // A later style of the same name takes the place of the earlier one, also across files.
      // Templates that are parsed already keep what they copied.
      theme.styles[node.attribute("name").value()] = node;
    } else if (kind == "color") {
      Color color;
      if (engine::Parse(std::string_view(node.attribute("value").value()), color))
        DefineColor(node.attribute("name").value(), color);
      else
        LogError("{}: \"{}\" is no colour", name, node.attribute("value").value());
    }
  }
  // Keeps the document alive for the style nodes just entered; without this they would point into
  // freed memory.
  theme.files.push_back(std::move(document));
  return true;
}

}  // namespace engine
