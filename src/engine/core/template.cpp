/*
 * Copies a living tree of objects into a flat list of parts and builds new trees from that list.
 * Both directions take two passes: first the objects and components, then whatever refers to them,
 * because a reference may point at something later in the tree. Inside the list, pointers into the
 * tree become part and component numbers. Make keeps the new objects held until their fields,
 * references and bindings are filled and `prepare` has run.
 */
#include "engine/core/template.h"

#include <algorithm>
#include <map>

#include "engine/core/log.h"
#include "engine/core/template_part.h"
#include "engine/core/world.h"

namespace engine {

namespace {

// Empty until SetTemplateSource is called; FindTemplate answers null for every key until then.
std::function<TemplatePtr(std::string_view)> g_source;

}  // namespace

void SetTemplateSource(std::function<TemplatePtr(std::string_view)> source) {
  g_source = std::move(source);
}

TemplatePtr FindTemplate(std::string_view key) {
  return g_source ? g_source(key) : nullptr;
}

Template::Template() = default;
Template::~Template() = default;

/// Turns living objects into the flat list of parts.
class TemplateCopier {
 public:
  using Part = Template::Part;

  explicit TemplateCopier(std::vector<Part>& parts) : parts_(parts) {}

  // Fields wait until the whole tree is listed, for CopyReferences can only number objects and
  // components that are already in `objects_` and `places_`.
  void Copy(const Object& root) {
    AddObject(root, -1);
    for (const auto& [component, place] : places_)
      CopyFields(*component, parts_[place.first].components[place.second]);
  }

 private:
  // Depth first, so a parent always has a lower number than its children. A root with children A
  // and C, where A has a child B, is listed as root, A, B, C with the parents -1, 0, 1, 0.
  void AddObject(const Object& object, int parent) {
    const int at = static_cast<int>(parts_.size());
    // This reference is good only until the recursion below grows the vector; `at` stays valid.
    Part& part = parts_.emplace_back();
    part.parent = parent;
    part.name = object.name_;
    part.tag = object.tag_;
    part.layer = object.layer_;
    part.active = object.active_;
    part.rect = object.is_rect_;
    part.anchor_min = object.anchor_min_;
    part.anchor_max = object.anchor_max_;
    part.pivot = object.pivot_;
    // An object without a rectangle keeps its x and y here too; Make writes the pair to both
    // places, and z travels on its own.
    part.anchored = object.is_rect_ ? object.anchored_ : Vec2(object.position_);
    part.delta = object.size_delta_;
    part.z = object.position_.z;
    part.rotation = object.rotation_;
    part.scale = object.scale_;
    objects_[&object] = at;
    for (Component* component : object.components_) {
      // A component left out here gets no place, so a field that refers to it is later copied as a
      // plain value.
      if (component->gone_ || !component->GetClass().create) continue;
      parts_[at].components.push_back({&component->GetClass(), {}, {}, {}, {}, component->enabled_});
      places_.push_back({component, {at, static_cast<int>(parts_[at].components.size()) - 1}});
    }
    for (const Object* child : object.children_)
      if (!child->destroying_) AddObject(*child, at);
  }

  // Goes from the component's own class up through its bases. A signal hands on its bound methods
  // but not the listeners added by code, and a field whose type makes no copy is skipped.
  void CopyFields(Component& from, Part::Made& to) {
    for (const ClassInfo* type = to.type; type; type = type->base) {
      for (const FieldInfo& field : type->fields) {
        const void* value = field.In(static_cast<const void*>(&from));
        if (field.type->kind == Kind::Signal) {
          CopyBound(from, field, *static_cast<const SignalBase*>(value), to);
        } else if (!CopyReferences(field, value, to)) {
          std::shared_ptr<void> copy = field.type->make();
          if (!copy) continue;
          field.type->copy(copy.get(), value);
          to.sets.push_back({&field, std::move(copy)});
        }
      }
    }
  }

  // The target itself is not stored, only the method's name: Connect::Apply looks for it anew in
  // the new tree. A constant that is the owner or the target becomes a mark, so that the new
  // binding gets the new component instead of the old one.
  static void CopyBound(const Component& owner, const FieldInfo& field, const SignalBase& signal,
                        Part::Made& to) {
    for (const SignalBase::Bound& bound : signal.BoundMethods()) {
      Part::Connect connect{&field, std::string(bound.method->name), {}};
      for (const Value& constant : bound.constants) {
        const Component* component = constant.To<Component*>();
        const bool self = component == &owner, called = component && !self && bound.target == component;
        connect.constants.push_back({self || called ? Value() : constant, self, called});
      }
      to.connects.push_back(std::move(connect));
    }
  }

  /// True when the field refers to parts of the tree.
  bool CopyReferences(const FieldInfo& field, const void* value, Part::Made& to) const {
    const bool list = field.type->kind == Kind::List;
    const TypeInfo& type = list ? *field.type->element : *field.type;
    if (type.kind != Kind::ObjectRef && type.kind != Kind::ComponentRef) return false;
    Part::Refer refer{&field, {}};
    const size_t count = list ? field.type->count(value) : 1;
    for (size_t i = 0; i < count; ++i) {
      const Value target = type.get(list ? field.type->at(value, i) : value);
      if (type.kind == Kind::ObjectRef) {
        const auto found = objects_.find(target.To<Object*>());
        if (found == objects_.end()) return false;
        // The -1 stands for the object itself; component numbers start at 0.
        refer.targets.push_back({found->second, -1});
      } else {
        const Component* component = target.To<Component*>();
        const auto found = std::ranges::find(places_, component, &Place::first);
        if (!component || found == places_.end()) return false;
        refer.targets.push_back(found->second);
      }
    }
    if (count > 0) to.refers.push_back(std::move(refer));
    return true;
  }

  using Place = std::pair<Component*, std::pair<int, int>>;
  std::vector<Part>& parts_;
  std::map<const Object*, int> objects_;
  std::vector<Place> places_;
};

TemplatePtr Template::Of(const Object& root) {
  auto made = std::make_shared<Template>();
  made->name_ = root.Name();
  TemplateCopier(made->parts_).Copy(root);
  return made;
}

// List targets are appended in their recorded order, behind whatever the new component's list
// already holds.
void Template::Part::Refer::Apply(Component& component, const Tree& made) const {
  const bool list = field->type->kind == Kind::List;
  const TypeInfo& type = list ? *field->type->element : *field->type;
  for (const auto& [part, of] : targets) {
    void* place = field->In(&component);
    if (list) place = field->type->append(place);
    if (of < 0)
      *static_cast<Ref<Object>*>(place) = made.objects[part];
    else
      type.refer(place, made.At(part, of));
  }
}

// Searches the component's own object first, then each one above; the first method of that name
// wins. The climb does not stop at the template's root, so a method on the parent given to Make,
// or higher, can be found.
bool Template::Part::Connect::Apply(Component& component) const {
  for (Object* at = &component.Object(); at; at = at->Parent())
    for (Component* target : at->Components()) {
      const MethodInfo* found = target->GetClass().FindMethod(method);
      if (!found) continue;
      SignalBase::Bound bound{target, found, {}};
      for (const Constant& constant : constants)
        bound.constants.push_back(constant.self     ? Value(&component)
                                  : constant.called ? Value(target)
                                                    : constant.value);
      static_cast<SignalBase*>(signal->In(&component))->Bind(std::move(bound));
      return true;
    }
  return false;
}

Object* Template::Make(Object* parent, const std::function<void(Object&)>& prepare) const {
  Part::Tree made;
  made.objects.reserve(parts_.size());
  made.first.reserve(parts_.size());
  for (const Part& part : parts_) {
    // The parent's part comes earlier in the list, so its object already exists. Only the root has
    // a negative parent and goes under the caller's.
    Object& object = Object::Create(part.name, part.parent < 0 ? parent : made.objects[part.parent]);
    object.held_ = true;
    object.active_here_ = false;
    object.active_ = part.active;
    // An empty tag or a negative layer leaves what Create has set.
    if (!part.tag.empty()) object.tag_ = part.tag;
    if (part.layer >= 0) object.layer_ = part.layer;
    object.is_rect_ = part.rect;
    object.anchor_min_ = part.anchor_min;
    object.anchor_max_ = part.anchor_max;
    object.pivot_ = part.pivot;
    object.anchored_ = part.anchored;
    object.size_delta_ = part.delta;
    object.position_ = Vec3(part.anchored, part.z);
    object.rotation_ = part.rotation;
    object.scale_ = part.scale;
    made.objects.push_back(&object);
    // Position of this part's first component in the flat list: parts with 2, 0 and 3 components
    // give 0, 2 and 2.
    made.first.push_back(made.components.size());
    for (const Part::Made& each : part.components) {
      Component* component = each.type->create();
      // Joined directly, not through Object::Add: its references are still missing, so it must not
      // wake here.
      component->object_ = &object;
      component->enabled_ = each.enabled;
      object.components_.push_back(component);
      made.components.push_back(component);
      for (const Part::Set& set : each.sets) set.field->type->copy(set.field->In(component), set.value.get());
    }
  }
  // Walks the parts in the same order as the loop above, so one iterator stays in step with the
  // components made there.
  auto component = made.components.begin();
  for (const Part& part : parts_)
    for (const Part::Made& each : part.components) {
      for (const Part::Refer& refer : each.refers) refer.Apply(**component, made);
      for (const Part::Connect& connect : each.connects)
        if (!connect.Apply(**component))
          LogWarning("{}: nothing above {} has a method {}", name_, part.name, connect.method);
      ++component;
    }

  // Part 0 is the root, so the list must not be empty. Held in a Ref because `prepare` may destroy
  // it.
  const Ref<Object> root = made.objects[0];
  // Sees the finished tree before anything in it wakes. If it throws, that is logged and the tree
  // is still released.
  if (prepare) Guard(name_, [&] { prepare(*root); });
  for (Object* object : made.objects) object->held_ = false;
  if (parent && parent->held_) {
    for (Object* object : made.objects) object->held_ = true;  // released with the tree it belongs to
  } else {
    root->RefreshActive();
  }
  // Null when the root has died by now, so callers must check.
  return root.Get();
}

}  // namespace engine
