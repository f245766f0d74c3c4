#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"

// The text form of an object tree. A template is parsed once and made into objects many times.
//
//   <template>                                         the root object; root="MailLayer" gives it that
//                                                      component
//     <Image name="Back" rect="24 96 336 290" sprite="panel.paper"/>
//     <Button name="DeleteBtn" style="primary" rect="..." on-click="OnClickDelete(3)">
//       <Text rect="..." LanguageTextTools.key="mail_delete"/>
//     </Button>
//     <node name="Rows" active="0"> ... </node>        a plain object
//     <use template="UI_Common_Avatar_Prefab" name="Avatar" rect="..."/>
//     <component type="CanvasGroup" alpha="0.5"/>      one more component on the enclosing object
//     <repeat count="5" step="70 0"> ... </repeat>     copies of its children, moved on by `step`
//                                                      (x right, y down)
//   </template>
//
// Element names are component classes; their attributes are described fields. Attributes of every object:
//   name, tag, active="0", layer="SelectTarget" (for what lies below it too)
//   rect="left top width height"  in design pixels from the parent's upper left corner; "-" for a width or
//                                 height stretches, and the number before it is then kept on both sides
//   anchor="min max" ("0 0 1 1"), pivot="0.5 0.5", offset="x y" (anchored position, y up), size="w h"
//   stretch="left top right bottom" fills the parent
//   position="x y z", rotation="x y z", scale="1" or "1 1 1"
//   style="name"                  the attributes and children of a style of the theme come first
//   dock="right bottom"           with rect: keeps its distance to these sides of the parent (left, center,
//                                 right; top, middle, bottom) when the screen has another shape. Without top,
//                                 middle or bottom: see Docking
//   Type.field="value"            a field of one more component of that class on the same object
//   Label.text="value"            any attribute of the object "Label" below, which the style or the used
//                                 template has brought along
// A field that refers to an object or component is bound to the object named like the field, below the
// component's own object; an attribute `TitleText="Other"` names another one (path or name; "." is the own
// object). A list of references takes every object of that name in order.
// on-click="Method(1, text, self)" binds the signal field `OnClick`, see signal.h. `self` is the widget with
// the signal, `this` the component that has the method.

namespace engine {

/// What a template needs from the game: other templates by key or path.
class Template;
using TemplatePtr = std::shared_ptr<const Template>;
void SetTemplateSource(std::function<TemplatePtr(std::string_view key)> source);
/// By key or path; none when the game has no such template.
TemplatePtr FindTemplate(std::string_view key);

/// Where the parts of a template go in a taller window when they don't say it themselves.
enum class Docking : uint8_t {
  Top,     // they keep their distance to the upper edge of what they lie in
  Middle,  // dialogs: all stay together in the middle
  Edges    // screens: what ends in the upper 110 units stays at the top, what begins in the lowest 130 at the
           // bottom, the rest in the middle
};
/// Tells it for the class of a template's root; `Top` unless set.
struct ClassInfo;
void SetDocking(Docking (*of)(const ClassInfo& root));

class Template {
 public:
  /// None when `xml` cannot be read; every fault is logged with `name` and its line.
  static TemplatePtr Parse(std::string_view xml, std::string name);
  /// A copy of a living object and everything below it, as it is now: described fields, and what the template
  /// has bound. References inside the tree lead to the copies, others stay. Added listeners are left out.
  static TemplatePtr Of(const Object& root);
  /// Styles that all templates parsed later may use: a file of <style name="..."> elements.
  static bool LoadTheme(std::string_view xml, std::string_view name);

  /// Makes the objects below `parent` (none: at the top of the scene). Fields are set before any Awake,
  /// Awake runs parents first; `prepare` sees the whole tree before the first Awake.
  Object* Make(Object* parent = nullptr, const std::function<void(Object&)>& prepare = {}) const;

  const std::string& Name() const { return name_; }
  /// Everything in it fits the classes that it names.
  bool IsSound() const { return sound_; }

  Template();
  ~Template();

 private:
  struct Part;
  friend class TemplateReader;
  friend class TemplateCopier;
  std::string name_;
  bool sound_ = true;
  std::vector<Part> parts_;  // parents before children
};

}  // namespace engine
