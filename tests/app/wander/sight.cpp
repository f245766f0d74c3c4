/*
 * Reads the live scene into what a player could see or tap. The scans walk the active roots and
 * filter what lies below them; for Targets and Badges a touch map then tells which object would
 * really get a tap, so that covered things drop out. A Sight object instead keeps a hash of how
 * each object looks, and two of them taken at different times show what has changed between.
 */
#include "tests/app/wander/sight.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <regex>

#include "app/visitor.h"
#include "engine/core/world.h"
#include "engine/ui/button.h"
#include "engine/ui/event_system.h"
#include "engine/ui/graphic.h"
#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"
#include "engine/ui/touch_map.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "ui/parts/common_red_point.h"
#include "ui/parts/tab_group.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_manager.h"

namespace Game {
namespace {

using engine::Object;
using engine::Vec2;

void EachInSight(const std::function<void(Object&)>& work) {
  for (Object* root : engine::World::Get().Roots())
    if (root->Active())
      root->EachBelow(
          [&](Object& object) {
            work(object);
            return true;
          },
          false);
}

bool TakesTaps(const Object& object) {
  return std::ranges::any_of(object.Components(), [](engine::Component* component) {
    // A component that is not running, or that takes pointer events other than clicks, does not
    // make its object a target.
    if (!(component->Traits() & engine::Component::kTakesPointer) || !component->Running()) return false;
    const auto* target = dynamic_cast<engine::PointerTarget*>(component);
    return target && target->TakenEvents() & engine::PointerTarget::kClick;
  });
}

/// Who gets a tap there.
Object* TakerAt(const engine::TouchMap& touches, Vec2 place) {
  const engine::Graphic* hit = touches.Top(place).graphic;
  // The graphic on top is often just a label or picture, so the search climbs to the nearest
  // ancestor that takes clicks. Null when there is none.
  Object* object = hit ? &hit->Object() : nullptr;
  while (object && !TakesTaps(*object)) object = object->Parent();
  return object;
}

/// What a badge speaks of: that which it lies in, or beside.
Object* OwnerOf(const engine::TouchMap& touches, const Object& badge) {
  const Object* place = badge.Parent();
  Object* owner = badge.Parent();
  while (owner && !owner->Get<BaseLayer>() && !TakesTaps(*owner)) owner = owner->Parent();
  // A tappable ancestor below the layer is the owner. Otherwise the badge may lie next to its
  // button: what takes a tap at the badge's own place is accepted if it is a sibling of the
  // badge's parent.
  if (owner && !owner->Get<BaseLayer>()) return owner;
  Object* beside = TakerAt(touches, Visitor::PlaceOf(badge));
  return place && beside && beside->Parent() == place->Parent() ? beside : nullptr;
}

// Tries the middle first, then places near the edges, for a row may be half covered or have a
// button of its own in the middle. A place counts only when the tap goes to this very object and
// not to a child. After false, `place` holds the last one tried.
bool FindFreePlace(const engine::TouchMap& touches, const Object& object, Vec2& place) {
  const Vec2 screen = engine::ScreenSize();
  for (const Vec2& share : {Vec2(0.5f), Vec2(0.02f, 0.4f), Vec2(0.2f, 0.5f), Vec2(0.8f, 0.5f),
                            Vec2(0.5f, 0.1f), Vec2(0.5f, 0.9f)}) {
    place = Visitor::PlaceOf(object, share);
    if (place.x >= 0 && place.y >= 0 && place.x < screen.x && place.y < screen.y &&
        TakerAt(touches, place) == &object)
      return true;
  }
  return false;
}

std::string NameOf(const Object& object) {
  constexpr int kLevels = 2;
  std::string name = object.Name();
  const Object* above = object.Parent();
  // Stops early near a root, so such names are shorter. Names may repeat; Targets numbers the
  // repeats.
  for (int i = 0; above && i < kLevels; ++i, above = above->Parent()) name = above->Name() + "/" + name;
  return name;
}

bool SoundsLikeExit(const std::string& name) {
  constexpr std::array kExits{"Close", "Back", "Ok", "Cancel", "Confirm", "Exit", "Leave", "Bow"};
  // Case counts, and the name may be a whole path: a parent called "Background" is enough, while
  // "Book" does not match "Ok".
  return std::ranges::any_of(kExits, [&](const char* word) { return name.find(word) != name.npos; });
}

/// "Take" on a row that can be claimed: the tap is the row's.
bool BearsButton(const Object& object) {
  return std::ranges::any_of(object.GetAllBelow<engine::Image>(), [](const engine::Image* image) {
    return image->Running() && image->sprite && image->sprite->name.starts_with("button.") &&
           !TakesTaps(image->Object());
  });
}

/// Sinks or changes when it is pressed, as pictures of people and cards do not. A row that hardly sinks is
/// one only while it looks so.
bool IsButton(const Object& object) {
  constexpr float kHardly = 2;
  const auto* button = object.Get<engine::Button>();
  // A sink of exactly 2 still counts as hardly, and then needs a pressed sprite or a button
  // picture inside. With no sink and no pressed sprite it is no button.
  return button &&
         (button->sink > kHardly || button->pressed_sprite || (button->sink > 0 && BearsButton(object)));
}

/// A button that has nothing to do because it stands for what is shown already.
bool IsChosen(const Object& object) {
  // A toggle decides by its own state, and its tab group is not asked.
  if (const auto* toggle = object.Get<engine::Toggle>()) return toggle->IsOn();
  const auto* group = object.GetAbove<UITabGroup>();
  return group && group->Selected() && group->Selected()->Tab && &group->Selected()->Tab->Object() == &object;
}

/// Rows that a list should show and does not; empty when all is well.
std::string FaultOf(const engine::ListView& list) {
  const Vec2 size = list.Object().Size();
  if (!list.Running() || !list.Initialised() || !list.Count() || size.x < 5 || size.y < 5) return "";
  int seen = 0;
  // With a count of 1 and a negative first index, hidden is 1, the loop does not run, and no rows
  // are left to miss.
  int hidden = list.FirstShownIndex() < 0;  // the row that only tells of loading
  // Far away, so that the first row is not taken to lie over another.
  Vec2 last(-1e6f);
  for (int i = list.FirstShownIndex(), end = i + list.ShownCount(); i >= 0 && i < end; ++i) {
    const Object* row = list.ShownItem(i);
    if (!row || !row->Active() || row->Name() == "Refresh") {
      ++hidden;
      continue;
    }
    const Vec2 corner = list.ItemCorner(i), far = corner + row->Size();
    // Compares with the last visible row before it; corners less than one unit apart count as the
    // same place.
    if (glm::length(corner - last) < 1) return "has rows that lie over each other";
    last = corner;
    // The row must overlap the list's own area. In a list 100 high, a row from -10 to 40 is seen,
    // and one from 100 to 150 is not.
    seen += corner.x < size.x && corner.y < size.y && far.x > 0 && far.y > 0;
  }
  const int rows = list.Count() - hidden;
  return seen || !rows ? "" : fmt::format("shows none of its {} rows", rows);
}

bool IsForeign(const std::string& text) {
  // In UTF-8 these lead bytes begin the characters from U+4000 to U+9FFF, which include the common
  // Chinese ones. Continuation bytes end at 0xBF and cannot be mistaken for them.
  if (Singleton<LanguageMgr>::Ref().GetLanguage() == "English")
    return std::ranges::any_of(text, [](char byte) { return byte >= '\xe4' && byte <= '\xe9'; });
  // Asks for two words, the second in small letters: "Buy now" is found, while "VIP" and "Level
  // Up" pass.
  static const std::regex words("[A-Za-z]{2,} [a-z]{2,}");
  return std::regex_search(text, words);
}

}  // namespace

std::string Sight::Layer() {
  const IntentPtr top = LayerManager::GetCurLayerIntent();
  return top ? top->LayerType.Name() : "";
}

std::vector<Target> Sight::Targets(int of_one_kind) {
  const engine::TouchMap touches;
  std::vector<Target> targets;
  std::map<std::string, int> same;
  EachInSight([&](Object& object) {
    if (!TakesTaps(object)) return;
    const auto* widget = object.Get<engine::Selectable>();
    // Things without a Selectable go on; they take taps as well.
    if (widget && !widget->interactable) return;
    Target target{.object = &object, .name = NameOf(object)};
    // Counts under the plain name, before a number is added. Covered ones use up no number, so
    // with a limit of 3 the first three that can be reached become "Row", "Row#2" and "Row#3".
    int& number = same[target.name];
    if (number == of_one_kind || !FindFreePlace(touches, object, target.place)) return;
    ++number;
    if (number > 1) target.name += fmt::format("#{}", number);
    target.leaves = SoundsLikeExit(target.name) || object.Get<BaseLayer>();  // beside a dialog
    target.promises = IsButton(object) && !IsChosen(object);
    targets.push_back(target);
  });
  return targets;
}

std::vector<Target> Sight::Badges() {
  const engine::TouchMap touches;
  std::vector<Target> badges;
  EachInSight([&](Object& object) {
    const auto* badge = object.Get<CommonRedPoint>();
    // A badge without a running picture is not lit, and is passed over.
    if (!badge || std::ranges::none_of(object.GetAllBelow<engine::Image>(), [](const engine::Image* image) {
          return image->Running() && image->sprite;
        }))
      return;
    const auto* number = object.GetBelow<engine::Text>();
    Object* owner = OwnerOf(touches, object);
    // The place is where the owner can be tapped, not where the badge lies. Without a text the
    // name ends in "()", by which CheckBadges tells plain badges from those with numbers.
    if (Vec2 place; owner && FindFreePlace(touches, *owner, place))
      badges.push_back({.object = owner,
                        .place = place,
                        .name = fmt::format("{} ({})", NameOf(*owner), number ? number->text : "")});
  });
  return badges;
}

// Some findings may pass, as while a screen is being built; LookForFaults therefore waits and asks
// a second time before it complains.
std::vector<std::string> Sight::Faults() {
  std::vector<std::string> faults;
  EachInSight([&](Object& object) {
    if (const auto* list = object.Get<engine::ListView>())
      if (const std::string fault = FaultOf(*list); !fault.empty())
        faults.push_back(NameOf(object) + " " + fault);
    if (const auto* text = object.Get<engine::Text>())
      if (text->text.find("{0}") != std::string::npos || text->text.starts_with("ui_"))
        faults.push_back(fmt::format("{} says \"{}\"", NameOf(object), text->text));
    const auto* layer = object.Get<BaseLayer>();
    if (layer && layer->GetIntent() && !LayerManager::IsOpen(layer->GetIntent()->LayerType))
      if (const auto* hit = engine::EventSystem::HitTest(Visitor::PlaceOf(object));
          hit && hit->Object().IsChildOf(object))
        faults.push_back(NameOf(object) + " is closed, and stays");
  });
  return faults;
}

// Takes in names and messages that players wrote themselves; the caller has to sort these out.
std::vector<std::string> Sight::ForeignWords() {
  std::vector<std::string> words;
  EachInSight([&](Object& object) {
    if (const auto* text = object.Get<engine::Text>(); text && IsForeign(text->text))
      words.push_back(text->text);
  });
  return words;
}

Sight::Sight() {
  EachInSight([&](Object& object) {
    const engine::Vec3 place = object.Position();
    // Rounded to whole units, so a drift from 10.2 to 10.4 is no change. Colour and size are not
    // looked at.
    std::string look = fmt::format("{:.0f} {:.0f}", place.x, place.y);
    for (engine::Component* component : object.Components()) {
      if (!component->Enabled()) look += " off";
      if (const auto* text = engine::As<engine::Text>(component)) look += text->text;
      // The address stands for the picture, so a swapped sprite shows as a change.
      if (const auto* image = engine::As<engine::Image>(component))
        look += fmt::format("{}", fmt::ptr(image->sprite.get()));
      if (const auto* toggle = engine::As<engine::Toggle>(component)) look += toggle->IsOn() ? " on" : "";
    }
    looks_[&object] = std::hash<std::string>()(look);
  });
}

std::vector<const void*> Sight::Differences(const Sight& other) const {
  std::vector<const void*> all;
  for (const auto& [object, look] : looks_)
    if (const auto same = other.looks_.find(object); same == other.looks_.end() || same->second != look)
      all.push_back(object);
  // The first loop has found what changed or is missing there; this one adds just what is new
  // there, so no object comes twice. The addresses serve for comparing, as their objects may be
  // gone by now.
  for (const auto& [object, look] : other.looks_)
    if (!looks_.contains(object)) all.push_back(object);
  return all;
}

}  // namespace Game
