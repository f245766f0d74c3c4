// The player's finger.

#include <fmt/format.h>

#include <set>

#include "battle/control/pvp_control_ui_layer.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/perform/hero_pos.h"
#include "battle/view/hero_bar.h"
#include "battle/view/pvp_base_card_view.h"
#include "engine/core/world.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/event_system.h"
#include "engine/window/input.h"
#include "foundation/do_on_main_thread.h"
#include "tests/battle/theatre.h"
#include "ui/stack/layer_manager.h"

using namespace Game;
using PVP::CardPtr;
using PVP::TeamType;

namespace {

// Where a dragged card is let go, counted from the top left corner.
constexpr engine::Vec2 kStage{780, 250};

// The camera counts from the bottom of a window 720 high, the finger from its top: 100 becomes
// 620.
engine::Vec2 FromTop(engine::Vec3 on_screen) {
  return {on_screen.x, 720 - on_screen.y};
}

CardPtr Offered(const std::string& uid) {
  const auto offer = Cards().GetChooseCard(TeamType::My);
  if (offer)
    for (const CardPtr& card : offer->cards)
      if (card->Id == uid) return card;
  return nullptr;
}

}  // namespace

bool Theatre::SettleByHand() {
  const RefereedBattle::Intention wish = battle_->AnyExchange(0);
  // The client has to ask first. Only then does the referee act, as the real server would upon the
  // request.
  if (!Ask(wish)) return Refuses(wish);
  Tell(wish);
  Tell(battle_->AnyExchange(1));
  return Watch();
}

bool Theatre::PlayByHand() {
  const RefereedBattle::Intention wish = battle_->AnyPlay();
  // The rival has no finger here; his acts are told at once.
  if (wish.side == 0 && !Ask(wish)) return Refuses(wish);
  Tell(wish);
  return Watch();
}

/// Remembers it, and answers false.
bool Theatre::Refuses(const RefereedBattle::Intention& wish) {
  story_ +=
      fmt::format("the client does not ask for what is allowed: kind {}, card {} {}, target {}\n",
                  static_cast<int>(wish.kind), wish.card,
                  wish.kind == RefereedBattle::Intention::Kind::Play ? CardOf(wish.card) : "", wish.target);
  refused_ = true;
  return false;
}

bool Theatre::Ask(const RefereedBattle::Intention& wish) {
  using Kind = RefereedBattle::Intention::Kind;
  // The loading icon's hook sets it again as soon as the client asks for something, so it is
  // cleared before the finger moves.
  asked_ = false;
  DoOnMainThread::ClearNetWorkInfo();
  if (wish.kind == Kind::Exchange) return AskForOthers(wish);
  // His turn is announced; cards come to rest.
  const auto* screen = engine::World::Get().FindComponent<PvpControlUILayer>();
  // At most 150 frames, five seconds at the default frame. If control does not come, the attempt
  // is made all the same and asked_ decides.
  for (int frames = 0; frames < 150 && !(screen && screen->IsUIInControl); ++frames) Frame();
  Frames(30);
  const std::string uid = "skill" + std::to_string(wish.card);
  switch (wish.kind) {
    case Kind::End:
      return TapButton("btnTurn") && asked_;
    case Kind::Choose: {
      // A trial that has to fail: the tap is made so that a request to end the turn would show.
      TapButton("btnTurn");
      if (asked_) return false;  // the turn cannot end before he has chosen
      const CardPtr card = Offered(uid);
      const auto place = card && card->CardView ? PlaceOf(*card->CardView->RootTransform) : std::nullopt;
      if (place) Tap(*place);
      return asked_;
    }
    case Kind::Play:
      // A super skill's number is its hero's cell plus one: card 1 belongs to cell 0.
      return sandbox::battle::IsSuperSkill(wish.card) ? AskForSuperSkill(wish.card - 1, wish.target)
                                                      : AskForCard(uid, wish.target);
    default:
      return true;
  }
}

std::string Theatre::CardOf(int uid) const {
  const CardPtr card = Cards().GetCard("skill" + std::to_string(uid));
  return card ? fmt::format("({} {}, for {} of {})", card->SkillId, card->Name, card->Power,
                            Battle().GetCurMp(true))
              : "(unknown)";
}

bool Theatre::AskForOthers(const RefereedBattle::Intention& exchange) {
  return Mark(exchange) && TapButton("BtnOk") && asked_;
}

bool Theatre::Mark(const RefereedBattle::Intention& exchange) {
  Frames(30);
  std::set<std::string> marked;
  // Taps each card, then compares with what the client itself has marked, so a tap that missed or
  // hit a neighbour is found out. An empty exchange passes when nothing is marked.
  for (const uint16_t uid : exchange.cards) {
    const CardPtr card = Cards().GetCard(TeamType::My, "skill" + std::to_string(uid));
    if (!card || !card->CardView) return false;
    if (const auto place = PlaceOf(*card->CardView->RootTransform)) Tap(*place);
    marked.insert(card->Id);
  }
  return marked == Cards().GetDiscard();
}

bool Theatre::AskForCard(const std::string& uid, int target) {
  const CardPtr card = Cards().GetCard(TeamType::My, uid);
  if (!card || !card->CardView) return false;
  // Where it lies free in the fan.
  const PvpBaseCardView& view = *card->CardView;
  const engine::Vec2 middle = FromTop(engine::Camera::Main()->WorldToScreen(view.Object().Position()));
  std::optional<engine::Vec2> free;
  // Tries points above the middle, nearest columns first: y counts downward here, so -70 is up.
  // The neighbours cover parts of a card, and the first point whose topmost graphic belongs to
  // this view is taken.
  for (const float y : {-70.f, -100.f, -40.f, -130.f}) {
    for (const float x : {0.f, -25.f, 25.f, -50.f, 50.f, -75.f, 75.f}) {
      const engine::Vec2 point = middle + engine::Vec2(x, y);
      const engine::Graphic* hit = free ? nullptr : engine::EventSystem::HitTest({point.x, 720 - point.y});
      if (hit && hit->Object().GetAbove<PvpBaseCardView>() == &view) free = point;
    }
  }
  if (!free) {
    story_ += "something lies over the card\n";
    return false;
  }
  Drag(*free, kStage);
  // A card without a choice of target has asked upon its release; otherwise the hero is tapped
  // next.
  if (asked_) return true;
  const auto hero = target == sandbox::battle::kNobody ? std::nullopt : PlaceOfHero(target);
  if (hero) Tap(*hero);
  return asked_;
}

bool Theatre::AskForSuperSkill(int cell, int target) {
  const PVP::RolePtr role = Battle().GetRole(battle_->stream.CellId(battle_->now, cell));
  // Role, place or bar may be missing. `bar` is null then, and the first round below gives up.
  const engine::Object* bar =
      role && role->heroPos && role->heroPos->heroBar ? &role->heroPos->heroBar->Object() : nullptr;
  // Without a target of its own it takes the whole side that shines, or himself.
  const std::vector<int> targets =
      target == sandbox::battle::kNobody ? std::vector{4, 0, cell} : std::vector{target};
  for (const int one : targets) {
    // Looked up anew for each try, as frames have run since the last one. The button is tapped
    // again before the next target.
    const engine::Object* button = bar ? bar->FindBelow("BtnSuperSkill") : nullptr;
    const auto place = button ? PlaceOf(*button) : std::nullopt;
    const auto hero = PlaceOfHero(one);
    if (!place || !hero) return false;
    Tap(*place);
    Frames(5);
    Tap(*hero);
    if (asked_) return true;
  }
  return false;
}

void Theatre::Frames(int count) {
  for (int i = 0; i < count; ++i) Frame();
}

void Theatre::Drag(engine::Vec2 from, engine::Vec2 to) {
  engine::Input& finger = engine::Input::Get();
  finger.Move(from);
  // The frames between the steps let the client notice hovering and pressing before the card is
  // pulled.
  Frames(2);
  finger.Press(from);
  Frames(2);
  const engine::Vec2 above{from.x, to.y};  // at once: who strolls along the hand takes another card
  // Step 0 jumps straight above the card; eight equal steps then lead sideways. From x 300 to 780
  // that is 60 a frame.
  for (int i = 0; i <= 8; ++i) {
    finger.Move(above + (to - above) * (static_cast<float>(i) / 8));
    Frame();
  }
  finger.Release(to);
  Frames(2);
}

void Theatre::Tap(engine::Vec2 point) {
  engine::Input::Get().Press(point);
  // A frame passes with the finger down, so press and release do not fall into the same one.
  Frame();
  engine::Input::Get().Release(point);
  Frames(2);
}

bool Theatre::TapButton(std::string_view name) {
  engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
  const engine::Object* button = canvas ? canvas->FindBelow(name) : nullptr;
  const auto place = button ? PlaceOf(*button) : std::nullopt;
  if (place) Tap(*place);
  // True says that the button was there and was tapped, not that it did anything; who needs to
  // know looks at asked_.
  return place.has_value();
}

std::optional<engine::Vec2> Theatre::PlaceOf(const engine::Object& widget) const {
  // A hidden widget has no place, so a button that is not shown is not tapped.
  if (!widget.Active()) return std::nullopt;
  const auto* canvas = widget.GetAbove<engine::Canvas>();
  const engine::Camera* camera = canvas ? canvas->SeenBy() : nullptr;
  // A canvas without a camera of its own is measured with the main one.
  if (!camera) camera = engine::Camera::Main();
  return FromTop(camera->WorldToScreen(widget.LocalToWorld(engine::Vec3(widget.LocalRect().Center(), 0))));
}

std::optional<engine::Vec2> Theatre::PlaceOfHero(int cell) const {
  const PVP::RolePtr role = Battle().GetRole(battle_->stream.CellId(battle_->now, cell));
  const engine::Object* camera = engine::World::Get().Find("SceneCamera");
  if (!role || !role->heroPos || !camera) return std::nullopt;
  // Heroes stand in the scene, so its camera counts and not that of the canvas. The point lies one
  // unit above the hero's position.
  return FromTop(camera->Get<engine::Camera>()->WorldToScreen(role->heroPos->Object().Position() +
                                                              engine::Vec3(0, 1, 0)));
}
