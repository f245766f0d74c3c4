/*
 * Checks in which order a ScenePainter draws a scene and what it leaves out. A Mark appends its
 * name to g_drawn when it is drawn, so the order can be compared as a list of names. A row of
 * DrawOrder builds a scene in the current world, which is then painted once without stepping a
 * frame. Further tests cover a drawable that throws, the merging of neighbours into batches, and
 * where CastShadow puts its shadow.
 */
#include <gtest/gtest.h>

#include <functional>
#include <glm/gtc/matrix_transform.hpp>
#include <string>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/drawable.h"
#include "engine/graphics/scene_painter.h"
#include "engine/graphics/sprite_renderer.h"

namespace {

using namespace engine;

// Shared by all marks and outliving each World, so the tests that compare it clear it before they
// paint.
std::vector<std::string> g_drawn;

/// Writes its name, and its alpha when it is faded.
class Mark : public Drawable {
 public:
  bool fails = false;
  void Draw(DrawList& out) override {
    // Comes before the name is written, so a failing mark leaves no entry.
    if (fails) throw std::runtime_error("torn");
    g_drawn.push_back(Object().Name() + (out.tint.a < 1 ? fmt::format("@{:g}", out.tint.a) : ""));
    // Drawn without a texture, so neighbouring marks have nothing that parts their batch.
    out.Quad({{-1, -1}, {2, 2}}, {}, nullptr, color);
  }
};

Object& Add(std::string_view name, Object* parent = nullptr, int layer = 0, int order = 0) {
  Object& object = Object::Create(name, parent);
  Mark& mark = object.Add<Mark>();
  mark.sorting_layer = layer;
  mark.sorting_order = order;
  return object;
}

// With overrides false the given order does not count, and the canvas above decides.
Object& AddCanvas(std::string_view name, Object* parent, int order, bool overrides = true) {
  Object& object = Object::Create(name, parent);
  object.MakeRect();
  object.Add<Canvas>([&](Canvas& canvas) {
    canvas.sorting_order = order;
    canvas.override_sorting = overrides;
  });
  return object;
}

Camera& AddCamera(int depth, uint32_t mask) {
  Camera& camera = Object::Create("Camera").Add<Camera>();
  camera.depth = depth;
  // One bit for each layer: 1u << 5 shows layer 5 only, ~0u shows them all.
  camera.culling_mask = mask;
  return camera;
}

struct OrderCase {
  const char* name;
  std::function<void()> build;
  std::vector<std::string> drawn;
};

class DrawOrder : public testing::TestWithParam<OrderCase> {};

TEST_P(DrawOrder, IsOneForAll) {
  // Has to exist before build, which creates its objects without being handed a world.
  World world;
  GetParam().build();
  g_drawn.clear();
  DrawList list;
  std::vector<Pass> passes;
  ScenePainter().Paint(world, list, passes);
  EXPECT_EQ(g_drawn, GetParam().drawn);
}

INSTANTIATE_TEST_SUITE_P(Scenes, DrawOrder,
                         testing::Values(OrderCase{"TreeOrderParentsFirst",
                                                   [] {
                                                     AddCamera(0, ~0u);
                                                     Add("b", &Add("a"));
                                                     Add("c");
                                                   },
                                                   {"a", "b", "c"}},
                                         OrderCase{"LayerBeforeOrderBeforeTree",
                                                   [] {
                                                     AddCamera(0, ~0u);
                                                     // The layer weighs more than the order, so top comes
                                                     // last in spite of its -5; within layer 0 it goes
                                                     // -1, 0, 2.
                                                     Add("top", nullptr, 1, -5);
                                                     Add("high", nullptr, 0, 2);
                                                     Add("low", nullptr, 0, -1);
                                                     Add("plain");
                                                   },
                                                   {"low", "plain", "high", "top"}},
                                         OrderCase{"CamerasByDepthAndMask",
                                                   [] {
                                                     // The camera of depth 1 draws first although it is
                                                     // added second. Layer 7 is in neither mask, so
                                                     // unseen is left out.
                                                     AddCamera(5, 1u << 5);
                                                     AddCamera(1, 1u << 0);
                                                     Add("lifted").SetLayer(5);
                                                     Add("ground");
                                                     Add("unseen").SetLayer(7);
                                                   },
                                                   {"ground", "lifted"}},
                                         OrderCase{"CanvasOrderCountsForWidgetsOnly",
                                                   [] {
                                                     AddCamera(0, ~0u);
                                                     Object& front = AddCanvas("Front", nullptr, 10);
                                                     // The canvas order 10 stands for its widgets, so 99
                                                     // changes nothing and widget stays before later.
                                                     // effect sorts by itself, and its 11 puts it behind
                                                     // both. Back, with 0, comes first though it is made
                                                     // last.
                                                     Add("widget", &front, 0, 99);
                                                     Object& effect = Add("effect", &front, 0, 11);
                                                     effect.Get<Mark>()->own_sorting = true;
                                                     Add("later", &front);
                                                     Add("back", &AddCanvas("Back", nullptr, 0));
                                                   },
                                                   {"back", "widget", "later", "effect"}},
                                         OrderCase{"InnerCanvasOverridesOrInherits",
                                                   [] {
                                                     // What lies below a canvas is drawn without a
                                                     // camera. Same does not override, so its 100 is
                                                     // ignored and it stays at 5, in tree order with
                                                     // last; Lifted has 6 and goes on top.
                                                     Object& root = AddCanvas("Root", nullptr, 5);
                                                     Add("lifted", &AddCanvas("Lifted", &root, 6));
                                                     Add("same", &AddCanvas("Same", &root, 100, false));
                                                     Add("last", &root);
                                                   },
                                                   {"same", "last", "lifted"}},
                                         OrderCase{"HiddenThingsAreSkipped",
                                                   [] {
                                                     Object& root = AddCanvas("Root", nullptr, 0);
                                                     Object& off = AddCanvas("Off", &root, 0);
                                                     Add("below a disabled canvas", &off);
                                                     // Switching off the canvas hides what lies below it,
                                                     // too.
                                                     off.Get<Canvas>()->SetEnabled(false);
                                                     Object& clear = Object::Create("Clear", &root);
                                                     // An alpha of 0 leaves the mark out altogether; its
                                                     // Draw is not even called.
                                                     clear.Add<CanvasGroup>().alpha = 0;
                                                     Add("below a clear group", &clear);
                                                     Add("inactive", &root).SetActive(false);
                                                     Add("disabled", &root).Get<Mark>()->SetEnabled(false);
                                                     Add("seen", &root);
                                                   },
                                                   {"seen"}},
                                         OrderCase{"GroupsMultiplyUnlessTheyIgnoreParents",
                                                   [] {
                                                     Object& root = AddCanvas("Root", nullptr, 0);
                                                     root.Add<CanvasGroup>().alpha = 0.5f;
                                                     Object& inner = Add("inner", &root);
                                                     // The group counts for the mark on its own object as
                                                     // well: 0.5 * 0.5 = 0.25. free leaves out the
                                                     // parent's 0.5 and so has no suffix.
                                                     inner.Add<CanvasGroup>().alpha = 0.5f;
                                                     Object& free = Add("free", &root);
                                                     free.Add<CanvasGroup>().ignore_parents = true;
                                                   },
                                                   {"inner@0.25", "free"}},
                                         OrderCase{"MasksHideWhatLiesOutside",
                                                   [] {
                                                     Object& root = AddCanvas("Root", nullptr, 0);
                                                     Object& mask = Object::Create("Mask", &root);
                                                     mask.MakeRect();
                                                     mask.Add<Mask>();
                                                     Object& inner = Object::Create("Inner", &mask);
                                                     inner.MakeRect();
                                                     inner.SetAnchoredPosition(
                                                         {200, 0});  // both are 100 wide: nothing is left
                                                     inner.Add<Mask>();
                                                     // A mask within a mask shows only what both let
                                                     // through. inside comes later in the tree and is
                                                     // drawn, so the inner mask ends with its own branch.
                                                     Add("outside", &inner);
                                                     Add("inside", &mask);
                                                   },
                                                   {"inside"}}),
                         [](const auto& row) { return std::string(row.param.name); });

TEST(DrawOrder, AFailingDrawableIsLoggedAndTheRestIsDrawn) {
  World world;
  AddCamera(0, ~0u);
  Add("broken").Get<Mark>()->fails = true;
  Add("sound");
  g_drawn.clear();
  LogRecorder log;
  DrawList list;
  std::vector<Pass> passes;
  ScenePainter().Paint(world, list, passes);
  EXPECT_EQ(g_drawn, std::vector<std::string>{"sound"});
  // The exception only says "torn", so the name in the log comes from the drawable's object.
  EXPECT_TRUE(log.Has("broken"));
}

TEST(DrawList, NeighboursOfOneTextureShareABatch) {
  World world;
  AddCamera(0, ~0u);
  for (int i = 0; i < 20; ++i) Add("mark");
  DrawList list;
  std::vector<Pass> passes;
  ScenePainter().Paint(world, list, passes);
  ASSERT_EQ(list.batches.size(), 1u);
  // Each quad is two triangles of three indices: 20 * 6 = 120.
  EXPECT_EQ(list.batches[0].count, 20u * 6);
}

TEST(Shadows, LieWhereTheFirstVisiblePictureStands) {
  World world;
  Object& hero = Object::Create("Hero");
  hero.SetLocalPosition({3, 0, 0});
  CastShadow& shadow = hero.Add<CastShadow>();
  // Half a turn lays the shadow downwards, where its lowest point can be measured.
  shadow.turn = {0, 0, 180};
  shadow.length = 0.5f;
  for (const float height : {9.0f, 1.0f}) {  // the second one takes over when the first is hidden
    Object& picture = Object::Create("Picture", &hero);
    picture.SetLocalPosition({0, height, 0});
    picture.Add<SpriteRenderer>().sprite = MakeSprite("p", 100, 100, std::vector<uint8_t>(40000, 255));
  }
  // Gives the lowest point of the shadow in world units, or 10 if nothing was drawn. The view maps
  // -10 to 10 onto -1 to 1, and the factor 10 undoes that.
  const auto lowest = [&] {
    DrawList list;
    list.SetView(glm::ortho(-10.f, 10.f, -10.f, 10.f), {{0, 0}, {2000, 2000}});
    shadow.Draw(list);
    float y = 10;
    for (const Vertex& vertex : list.vertices) y = std::min(y, vertex.position.y * 10);
    return y;
  };
  // The picture's middle, 9 above the hero, is turned to -9 and shortened to -4.5; half the
  // picture's height, 0.5, is shortened as well and takes off another 0.25. For the second picture
  // it is -0.5 - 0.25 = -0.75.
  EXPECT_NEAR(lowest(), -4.75f, 0.03f);
  hero.Child(0)->SetActive(false);
  EXPECT_NEAR(lowest(), -0.75f, 0.03f);
  hero.Child(1)->SetActive(false);
  // With no visible picture there are no vertices, and y keeps its starting value.
  EXPECT_EQ(lowest(), 10);
}

}  // namespace
