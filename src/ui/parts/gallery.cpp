/*
 * Fills show pages with fixed sample data: a long list of friends, a wall of easing curves and a
 * battle stage with figures. Each Start builds its content once, from constant tables or names and
 * from template objects. Timers and repeating tweens then keep it moving. On the battle stage
 * Swing turns the camera while LateUpdate projects the world places into the canvas again, so that
 * the plates stay with their heroes. EaseGraph redraws its curve and the running dot from the
 * world's time and the ease that MotionGallery has parsed into it.
 */
#include "ui/parts/gallery.h"

#include <fmt/format.h>

#include <array>
#include <cmath>

#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"

namespace Game {

DESCRIBED(Gallery)
DESCRIBED(EaseGraph)
DESCRIBED(MotionGallery)
DESCRIBED(BattleGallery)
namespace {

struct Friend {
  const char* name;
  const char* words;
  int hero, likes;
};
constexpr std::array<Friend, 5> kFriends{{{"Tobin Reed", "Ten wins in a row!", 1010, 24},
                                          {"林小满", "今晚一起打排位吗？", 1014, 8},
                                          {"Asa Bloom", "New deck, have a look", 1009, 15},
                                          {"Maren Holt", "Who wants to trade a ticket?", 1003, 3},
                                          {"Orla Finch", "Good night, all", 1015, 41}}};

// Sample values for one plate. `most` must not be 0, since Fill divides by it, and `anger` may not
// exceed the number of marks below the plate's "Anger" object. A buff without an icon is an empty
// slot.
struct Actor {
  int hero;
  const char* kind;
  int life, most, shield, anger;
  struct {
    const char* icon;
    bool helps;
    int count;
  } buffs[2];
};
// The order matters: the index picks the object "Place0" to "Place7", the first four face one way
// and the others are mirrored, and entries 0 and 4 get the extra effects in Start.
constexpr std::array<Actor, 8> kCast{
    {{1001, "defense", 44, 52, 8, 2, {{"shield", true, 2}}},
     {1008, "magic", 18, 28, 4, 5, {}},
     {1004, "assist", 26, 30, 0, 1, {{"hp", true, 3}, {"shield", true, 0}}},
     {1003, "magic", 31, 40, 0, 3, {{"attack", true, 2}}},
     {1007, "physic", 12, 46, 0, 5, {{"anger", true, 1}, {"shield", false, 0}}},
     {1015, "export", 25, 34, 0, 4, {}},
     {1019, "assist", 29, 32, 6, 3, {}},
     {1013, "magic", 22, 30, 0, 2, {{"attack", false, 1}}}}};
constexpr float kOverHead = 2.75f;  // world units from the feet to the plate

// Expects a newly made plate: anger marks are coloured but not set back, and buffs are added to
// those already there.
void Fill(engine::Object& plate, const Actor& actor, bool mine) {
  const auto picture = [&](const engine::Object& part, const std::string& name) {
    part.Get<engine::Image>()->sprite = engine::FindSprite(name);
  };
  picture(*plate.Find("Class"), fmt::format("class.{}", actor.kind));
  auto& life = *plate.Find("Life")->Get<engine::ProgressBar>();
  // Both are cast first, because whole numbers would give 0 for everyone below full life: 44 of 52
  // is about 0.85.
  life.value = static_cast<float>(actor.life) / static_cast<float>(actor.most);
  if (!mine) picture(*life.Fill, "bar.foe");
  plate.Find("Points")->Get<engine::Text>()->SetText(std::to_string(actor.life));
  plate.Find("Shield")->SetActive(actor.shield > 0);
  // The width grows with the points: 4 give 37 and 8 give 51.
  plate.Find("Shield")->SetWidth(23 + 3.5f * static_cast<float>(actor.shield));
  for (int i = 0; i < actor.anger; ++i)
    plate.Find("Anger")->Child(static_cast<size_t>(i))->Get<engine::Image>()->color = {1, 0.6f, 0.24f, 1};
  // The plate brings its own sample of a buff, which serves as the template for the copies put
  // under "Buffs". Each copy is switched on, whatever state the sample is in.
  const engine::TemplatePtr buff = engine::Template::Of(*plate.Find("Buff"));
  for (const auto& shown : actor.buffs) {
    if (!shown.icon) continue;
    engine::Object& made = *buff->Make(plate.Find("Buffs"));
    made.SetActive(true);
    picture(*made.Find("Frame"), shown.helps ? "buff.up" : "buff.down");
    picture(*made.Find("Icon"), fmt::format("icon.{}", shown.icon));
    // A count of 0 shows the icon without a number.
    made.Find("Count")->Get<engine::Text>()->SetText(shown.count ? std::to_string(shown.count) : "");
  }
}

}  // namespace

void BattleGallery::Start() {
  engine::World& world = engine::World::Get();
  const engine::TemplatePtr plates = engine::FindTemplate("gallery_plate");
  // Without the template `heroes_` stays empty, so LateUpdate has no plates to move and no swing
  // is scheduled.
  if (!plates) return;
  for (size_t i = 0; i < kCast.size(); ++i) {
    engine::Object* place = world.Find(fmt::format("Place{}", i));
    if (!place) continue;
    const bool mine = i < 4;
    engine::Object& figure = engine::Object::Create("Figure", place->Find("container"));
    // A negative width scale mirrors the last four, so that the two sides face each other.
    figure.SetLocalScale({mine ? 1 : -1, 1, 1});
    engine::Object& picture = engine::Object::Create("Picture", &figure);
    // The picture is raised inside the figure, so the sway below turns about the figure's origin
    // and not about the picture's own.
    picture.SetLocalPosition({0, 1.54f, 0});
    picture.Add<engine::SpriteRenderer>().sprite = engine::FindSprite(
        fmt::format("Assets/HotRes/Char/Char_H{0}_S0/Char_H{0}_S0_X0_Idle.png", kCast[i].hero));
    // The sway starts from one end, and the yoyo loop then runs between -1.5 and 1.5 degrees. The
    // delay grows by 0.31 seconds for each hero, so they do not move in step: the fourth starts
    // 0.93 seconds after the first.
    figure.SetLocalEuler({0, 0, -1.5f});
    engine::RotateLocalTo(figure, {0, 0, 1.5f}, 1.2f)
        .SetEase(engine::Ease::InOutSine)
        .SetDelay(0.31f * static_cast<float>(i))
        .SetLoops(-1, engine::Tween::Loop::Yoyo);
    engine::Object* plate = plates->Make(&Object());
    plate->SetAsFirstSibling();
    // The middle of the width at height 0 becomes the point that LateUpdate puts over the head.
    plate->SetPivot({0.5f, 0});
    Fill(*plate, kCast[i], mine);
    heroes_.push_back({place, plate});
  }
  // A missing place is skipped above, which shifts the later entries of `heroes_`. The fixed
  // indices 0 and 4 are right only with a full cast, so otherwise the stage stays without effects
  // and swings.
  if (heroes_.size() < kCast.size()) return;
  heroes_[0].place->Find("ReadyFx1")->SetActive(true);
  heroes_[4].place->FindBelow("UI_Battle_TargetIndicator")->SetActive(true);
  // The two timers have the same period of 8 seconds and start 4 apart, so the swings alternate:
  // 2, 6, 10, 14 and so on.
  Invoke("to me", 2, 8, [this] { Swing(5); });
  Invoke("to the opponent", 6, 8, [this] { Swing(-5); });
}

// Looks for "MoveTo" by name on the components of the camera's root, so this code needs no
// knowledge of the type that has it. Without a root or such a method nothing moves.
void BattleGallery::Swing(float degrees) {
  const engine::Object* root = engine::World::Get().Find("SceneCameraRoot");
  if (!root) return;
  const engine::Value move[] = {13.0f, engine::Vec3(0, degrees, 0), 0.75f};
  for (engine::Component* component : root->Components())
    if (component->GetClass().FindMethod("MoveTo")) component->Call("MoveTo", move);
}

// Goes from the world to the screen and from there to this object's own space. It is repeated each
// frame because the camera swings.
void BattleGallery::LateUpdate() {
  const engine::Object* eye = engine::World::Get().Find("SceneCamera");
  const engine::Canvas* canvas = Object().GetAbove<engine::Canvas>();
  if (!eye || !canvas) return;
  const auto follow = [&](engine::Object& widget, const engine::Object& place, float height) {
    const engine::Vec3 seen = eye->Get<engine::Camera>()->WorldToScreen(place.LocalToWorld({0, height, 0}));
    // When the point cannot be brought into this object's space, the widget keeps its last
    // position.
    if (const auto at = engine::ScreenToLocal(Object(), engine::Vec2(seen), canvas->SeenBy()))
      widget.SetLocalPosition(engine::Vec3(*at, 0));
  };
  for (const Hero& hero : heroes_)
    if (hero.place && hero.plate) follow(*hero.plate, *hero.place, kOverHead);
  // Entry 4 is the hero whose target indicator Start switches on. The size is checked because
  // Start can end with fewer heroes.
  if (Damage && heroes_.size() > 4) follow(*Damage, *heroes_[4].place, -0.5f);
}

void EaseGraph::Draw(engine::DrawList& out) {
  constexpr int kSteps = 36;
  constexpr float kRest = 0.4f;  // seconds between two runs
  const engine::Rect rect = Object().LocalRect();
  // An ease value of 0 lies at 0.2 of the height and 1 at 0.8. An overshoot to 1.1 lies at 0.86,
  // so there is room for it inside the rectangle.
  const auto at = [&](float share) {  // some eases leave the field at both ends
    return rect.min + rect.size * engine::Vec2(share, 0.2f + 0.6f * engine::ApplyEase(ease, share));
  };
  const engine::Color faint{0.35f, 0.27f, 0.31f, 0.25f}, ink{0.14f, 0.1f, 0.15f, 1},
      dot{0.84f, 0.29f, 0.17f, 1};
  // Guide lines at the heights of the ease values 0 and 1, matching the scale in `at`.
  for (const float level : {0.2f, 0.8f})
    out.Quad({rect.min + engine::Vec2(0, rect.size.y * level), {rect.size.x, 1}}, {}, nullptr, faint);
  std::vector<engine::DrawList::Point> points;  // four across the line: its edges are soft
  std::vector<uint32_t> triangles;
  for (int i = 0; i <= kSteps; ++i) {
    const float share = static_cast<float>(i) / kSteps;
    // The direction of the line, from a point just before to one just after. At the ends the clamp
    // keeps the share within 0 and 1, and the two points still differ in width, so the vector can
    // be normalised.
    const engine::Vec2 way = at(std::min(share + 0.01f, 1.0f)) - at(std::max(share - 0.01f, 0.0f));
    const engine::Vec2 side = glm::normalize(engine::Vec2(-way.y, way.x));
    for (const auto& [off, color] :
         {std::pair(-1.8f, ink.WithAlpha(0)), {-0.8f, ink}, {0.8f, ink}, {1.8f, ink.WithAlpha(0)}})
      points.push_back({at(share) + side * off, {}, color});
    if (i == 0) continue;
    // Index of the first of the previous four points. At i = 1 there are 8 points, so `last` is 0
    // and three strips join points 0 to 3 with 4 to 7; the first strip is 0, 4, 1 and 1, 4, 5.
    const auto last = static_cast<uint32_t>(points.size()) - 8;
    for (uint32_t strip = last; strip < last + 3; ++strip)
      for (const uint32_t corner : {0u, 4u, 1u, 1u, 4u, 5u}) triangles.push_back(strip + corner);
  }
  out.Triangles(points, triangles, nullptr);
  // One round is 1.2 seconds of running and 0.4 of rest. At 1.4 the share is held at 1, so the dot
  // waits at the end. The remainder is taken in double, before the cast, to stay exact after a
  // long time.
  const auto time = static_cast<float>(std::fmod(engine::World::Get().Time.now, 1.2 + kRest));
  const engine::Vec3 place(at(std::min(time / 1.2f, 1.0f)), 0), right(6, 0, 0), up(0, 6, 0);
  out.Sheet(std::array{place - right, place - up, place + right, place + up}, dot);
}

void MotionGallery::Start() {
  // Copies of the sample curve go beside it under the same parent. Each name is both the label and
  // the text parsed into the ease, so it has to match the ease's own spelling.
  const engine::TemplatePtr curve = engine::Template::Of(*Curve);
  for (const std::string_view name :
       {"Linear",    "InSine",     "OutSine",    "InOutSine",    "InQuad",    "OutQuad",    "InOutQuad",
        "InCubic",   "OutCubic",   "InOutCubic", "InQuart",      "OutQuart",  "InOutQuart", "InQuint",
        "OutQuint",  "InOutQuint", "InExpo",     "OutExpo",      "InOutExpo", "InCirc",     "OutCirc",
        "InOutCirc", "InElastic",  "OutElastic", "InOutElastic", "InBack",    "OutBack",    "InOutBack",
        "InBounce",  "OutBounce",  "InOutBounce"}) {
    engine::Object* made = curve->Make(Curve->Parent());
    made->SetActive(true);
    made->FindBelow("Name")->Get<engine::Text>()->SetText(name);
    engine::Parse(name, made->GetBelow<EaseGraph>()->ease);
  }
  // Each animator plays the state named like its object, so renaming an object changes what it
  // plays.
  for (engine::Animator* animator : Object().GetAllBelow<engine::Animator>())
    animator->Play(animator->Object().Name());
  Invoke("type", 0.2f, 3, [this] { Type(); });
}

void MotionGallery::Type() {
  engine::TypeText(*Typed, "Words come <color=#d64a2c>letter by letter</color>.", 1.4f);
}

void Gallery::OnClickPage(int page, bool shown) {
  if (page < static_cast<int>(Page.size())) Page[static_cast<size_t>(page)]->SetActive(shown);
}

void Gallery::Start() {
  if (!Friends) return;
  // Five friends fill 10000 rows by repeating: row 7 shows entry 2. The callback sets every text
  // and the picture, so a row's content depends on its index alone.
  Friends->InitListView(10000, [](engine::ListView& list, int index) {
    engine::Object* row = list.NewItem();
    const Friend& shown = kFriends[static_cast<size_t>(index) % kFriends.size()];
    row->FindBelow("Name")->Get<engine::Text>()->SetText(shown.name);
    row->FindBelow("Words")->Get<engine::Text>()->SetText(shown.words);
    row->FindBelow("Likes")->Get<engine::Text>()->SetText(std::to_string(shown.likes));
    row->FindBelow("Avatar")->Get<engine::Image>()->sprite =
        engine::FindSprite(fmt::format("Hero_{}_Avatar", shown.hero));
    return row;
  });
}

}  // namespace Game
