#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "app/shot.h"
#include "battle/view/pvp_card_view.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/text.h"
#include "foundation/date_time.h"
#include "social/moment_items.h"
#include "tests/app/touches.h"
#include "tests/ui/stage.h"
#include "tools/pack/table_sources.h"
#include "ui/stack/shot_of.h"
#include "ui/tiles/player_name.h"

namespace Game {
namespace {

std::vector<std::string> Keys() {
  std::vector<std::string> keys;
  for (const auto& [key, sample] : ShotOf::All())
    if (key != "watch.rivals") keys.push_back(key);  // it signs in at servers
  // Each card is played, too. Their samples wait for the loaded tables.
  constexpr int kEquipment = 8;
  const std::string file = "HotRes/Cfg/Cfg_SkillDefine_Json.json", name = "Assets/" + file;
  pack::AssetTree assets;  // with this table only: whatever test runs, it waits for these keys
  pack::Asset& table = assets.All()[pack::Lower(name)];
  table = {name, pack::Lower(name), "Cfg_SkillDefine_Json", "assets/" + file,
           pack::ReadFile("assets/" + file)};
  pack::Faults faults;
  pack::WriteOutTables(assets, {}, faults);
  const auto cards = nlohmann::json::parse(table.bytes);
  for (const auto& [id, card] : cards.items())
    if (card["skill_type"] != kEquipment) keys.push_back("battle.card." + id);
  return keys;
}

/// From the least to the greatest corner, in the world.
struct Box {
  engine::Vec2 from, to;
  float Area() const {
    const engine::Vec2 size = glm::max(to - from, 0.0f);
    return size.x * size.y;
  }
  Box In(const Box& other) const { return {glm::max(from, other.from), glm::min(to, other.to)}; }
};

Box BoxOf(const engine::Object& object, engine::Rect rect) {
  Box box{engine::Vec2(1e9f), engine::Vec2(-1e9f)};
  for (const engine::Vec2 corner :
       {rect.min, rect.Max(), {rect.min.x, rect.Max().y}, {rect.Max().x, rect.min.y}}) {
    const engine::Vec2 at(object.LocalToWorld({corner, 0}));
    box = {glm::min(box.from, at), glm::max(box.to, at)};
  }
  return box;
}

/// The words of every screen that --shot knows, as a player meets them, and what he can touch there.
class Texts : public testing::TestWithParam<std::tuple<std::string, std::string>> {
 protected:
  static void SetUpTestSuite() { GameStage::Data(); }
  ~Texts() override { GameStage::ForgetAccount(); }

  void Run(float seconds) {
    for (float passed = 0; passed < seconds; passed += 1 / 60.f) world.Step(1 / 60.f);
  }

  struct Seen {
    const engine::Object* canvas;  // the nearest
    Box box;                       // as far as masks leave it
    std::string name;              // of words; empty: a picture that hides what lies below it
  };

  void Check(const std::string& where) {
    places.clear();
    for (engine::Object* root : world.Roots())
      for (engine::Text* text : root->GetAllBelow<engine::Text>()) places[text] = PlaceOf(*text);
    Run(1 / 60.f);
    std::vector<Seen> all;  // in the order in which they are drawn
    for (engine::Object* root : world.Roots()) {
      if (!root->Active()) continue;
      for (engine::Graphic* graphic : root->GetAllBelow<engine::Graphic>())
        if (std::optional<Seen> seen = Look(*graphic, where)) all.push_back(*seen);
    }
    for (auto above = all.begin(); above != all.end(); ++above)
      for (auto below = all.begin(); below != above; ++below) {
        if (above->canvas != below->canvas || above->name.empty() || below->name.empty()) continue;
        const Box both = above->box.In(below->box);
        if (both.Area() <= std::min(above->box.Area(), below->box.Area()) * 0.12f) continue;
        const bool hidden = std::any_of(below + 1, above, [&](const Seen& between) {
          return between.name.empty() && between.box.In(both).Area() > both.Area() * 0.8f;
        });
        EXPECT_TRUE(hidden) << where << ": " << above->name << " lies over " << below->name;
      }
  }
  /// At the size that is left of it. A wrapped text without an ellipsis may run on, where there is room.
  static bool Fits(engine::Text& text) {
    engine::TextStyle style = text.Style();
    style.size = text.Layout().FontSize();
    style.best_fit_min = 0;
    const engine::Vec2 room = text.Object().Size() + 2.0f;
    if (!text.wrap) return engine::PreferredWidth(text.text, style) <= room.x;
    return !text.ellipsis || engine::PreferredHeight(text.text, style, room.x) <= room.y;
  }
  static engine::Vec3 PlaceOf(const engine::Text& text) { return text.Object().LocalToWorld({100, 100, 0}); }
  std::optional<Seen> Look(engine::Graphic& graphic, const std::string& where) {
    if (!graphic.Enabled()) return {};
    engine::Object& object = graphic.Object();
    float alpha = graphic.color.a;
    const engine::Object *canvas = nullptr, *whole = nullptr;
    std::optional<Box> window;
    for (engine::Object* above = &object; above; above = above->Parent()) {
      if (auto* group = above->Get<engine::CanvasGroup>()) alpha *= group->alpha;
      if (auto* its = above->Get<engine::Canvas>()) {
        if (!its->Enabled()) return {};
        whole = above;
        if (!canvas) canvas = above;
      }
      if (above != &object && above->Get<engine::Mask>()) {
        const Box mask = BoxOf(*above, above->LocalRect());
        window = window ? window->In(mask) : mask;
      }
    }
    if (!canvas) return {};
    auto* text = dynamic_cast<engine::Text*>(&graphic);
    if (!text) {
      if (alpha < 0.5f) return {};
      const Box box = BoxOf(object, object.LocalRect());
      return Seen{canvas, window ? box.In(*window) : box};
    }
    if (text->text.empty() || alpha < 0.05f) return {};
    const auto before = places.find(text);
    const bool rests = before != places.end() && glm::distance(before->second, PlaceOf(*text)) < 1e-4f;
    if (!rests) return {};  // it is still on its way
    const engine::TextLayout& layout = text->Layout();
    const engine::Vec3 right = object.LocalToWorld({1, 0, 0}) - object.LocalToWorld({0, 0, 0});
    const bool turned = std::abs(right.y) > std::abs(right.x) * 0.02f;  // a box says little of it
    if (turned || layout.Lines().empty()) return {};
    engine::Vec2 from = layout.Lines()[0].rect.min, to = from;
    for (const auto& line : layout.Lines())
      from = glm::min(from, line.rect.min), to = glm::max(to, line.rect.Max());
    const engine::Vec2 air{0, layout.FontSize() * 0.2f};  // above and below the letters
    Box box = BoxOf(object, {from + air, to - from - air * 2.0f});
    if (window && box.In(*window).Area() < box.Area() * 0.05f) return {};
    if (object.GetAbove<PlayerName>() && object.GetAbove<UIFriendGroupMomentReplyItem>())
      return {};  // the words leave a gap for it
    const std::string name = fmt::format("\"{}\" in {}", text->text, object.Path());
    if (text->tags)  // what players write may be as long as they like
      EXPECT_TRUE(Fits(*text)) << where << ": no room for " << name;
    if (window) box = box.In(*window);
    const float inside = box.In(BoxOf(*whole, whole->LocalRect())).Area();
    if (!object.GetAbove<PvpCardView>())  // a hand dips below the edge
      EXPECT_GE(inside, box.Area() * 0.97f) << where << ": outside of the window is " << name;
    return Seen{canvas, box, name};
  }

  engine::World world;
  std::map<const engine::Text*, engine::Vec3> places;  // a frame ago
};

TEST_P(Texts, AreWholeAndApart) {
  const auto& [key, language] = GetParam();
  SetDeviceClock([] { return DateTime::Local(2026, 3, 5, 9, 7, 2).UnixMs; });
  engine::SetScreenSize({1560, 720});
  engine::Device::SetBuiltInFolder(GameStage::Data());
  engine::Settings::SetText("Language", language);
  StandFor(key, world);
  ASSERT_TRUE(OpenSample(key));
  Run(ShotOf::All()[key].seconds);
  Check("1560x720");
  if (language == "English") ExpectTouchesToArrive("1560x720");  // here, since to open it is what takes time
  engine::SetScreenSize({1280, 960});
  Run(0.5f);
  Check("1280x960");
}
INSTANTIATE_TEST_SUITE_P(App, Texts,
                         testing::Combine(testing::ValuesIn(Keys()), testing::Values("Chinese", "English")),
                         [](const auto& row) {
                           std::string name = std::get<0>(row.param) + "_" + std::get<1>(row.param);
                           std::ranges::replace_if(name, [](char c) { return c == '.' || c == '-'; }, '_');
                           return name;
                         });

}  // namespace
}  // namespace Game
