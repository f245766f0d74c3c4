#include "ui/parts/limbs.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <nlohmann/json.hpp>
#include <numeric>
#include <sstream>
#include <utility>

#include "ui/parts/animation_atlas.h"

namespace Game {

namespace {

using engine::Vec2;

Limbs::Joint Between(const Limbs::Joint& from, const Limbs::Joint& to, float share) {
  const bool arrives = share > 0.5f;  // what lies on top, and which face is seen, changes at once
  return {glm::mix(from.move, to.move, share), glm::mix(from.turn, to.turn, share),
          glm::mix(from.scale, to.scale, share), (arrives ? to : from).depth, (arrives ? to : from).shown};
}

/// How a part lies in the picture.
struct Lie {
  Vec2 right{1, 0}, down{0, 1}, at{0};

  Vec2 operator()(Vec2 point) const { return at + right * point.x + down * point.y; }
  Lie Hang(Vec2 place, const Limbs::Joint& joint) const {
    const float turn = glm::radians(joint.turn), cos = std::cos(turn), sin = std::sin(turn);
    const auto along = [this](Vec2 way) { return right * way.x + down * way.y; };
    return {along(Vec2(cos, sin) * joint.scale.x), along(Vec2(-sin, cos) * joint.scale.y),
            (*this)(place + joint.move)};
  }
};

}  // namespace

bool Parse(std::string_view text, std::vector<Limbs::Movement>& out) {
  std::vector<FrameTexts> movements;
  if (!SplitAnimations(text, movements)) return false;
  out.clear();
  for (const FrameTexts& one : movements) {
    auto& made = out.emplace_back(Limbs::Movement{one.name, one.loops, {}});
    float length = 0;
    for (const std::string_view frame : one.frames) {
      std::istringstream words{std::string(frame)};
      Limbs::Step& step = made.steps.emplace_back();
      std::string ease, name;
      if (!frame.empty() && std::isdigit(static_cast<unsigned char>(frame.front()))) words >> step.seconds;
      if (!(words >> step.pose)) return false;
      if (words >> ease && (ease != "ease" || !(words >> name) || !Parse(name, step.ease))) return false;
      length += step.seconds;
    }
    if (made.loops && length <= 0) return false;
  }
  return true;
}

std::shared_ptr<const Limbs::Body> ReadBody(const std::string& json, engine::SpritePtr sheet) {
  const auto all = nlohmann::json::parse(json, nullptr, false);
  if (!sheet || !all.is_object()) return nullptr;
  auto body = std::make_shared<Limbs::Body>();
  body->sheet = std::move(sheet);
  try {
    for (const auto& one : all.at("parts")) {
      const auto at = one.at("at").get<std::array<float, 2>>();
      Limbs::Part& part = body->parts.emplace_back(
          Limbs::Part{.holder = one.at("holder"), .at = {at[0], at[1]}, .depth = one.at("depth")});
      if (part.holder >= static_cast<int>(body->parts.size()) - 1) return nullptr;
      if (!one.contains("sheet")) continue;
      const auto lies = one["sheet"].get<std::array<float, 6>>();
      part.sheet = {{lies[0], lies[1]}, {lies[2], lies[3]}};
      part.joint = {lies[4], lies[5]};
    }
    for (const auto& [name, joints] : all.at("poses").items()) {
      Limbs::Pose& pose = body->poses[name];
      pose.resize(body->parts.size());
      for (const auto& [part, told] : joints.items()) {
        std::array<float, 7> numbers{0, 0, 0, 1, 1, 0, 1};  // what is not told is at rest
        for (size_t i = 0; i < std::min(numbers.size(), told.size()); ++i) numbers[i] = told[i];
        const auto& [x, y, turn, wide, high, depth, shown] = numbers;
        pose.at(std::stoul(part)) = {{x, y}, turn, {wide, high}, depth, shown};
      }
    }
  } catch (const std::exception&) {
    return nullptr;
  }
  return body;
}

void Limbs::Become(std::shared_ptr<const Body> body) {
  body_ = std::move(body);
  playing_ = nullptr;
  now_.clear();
}

void Limbs::TakeOver(const Limbs& other) {
  Become(other.body_);
  now_ = other.now_;
}

bool Limbs::Play(std::string_view movement) {
  const auto found = std::ranges::find(Movements, movement, &Movement::name);
  if (!body_ || found == Movements.end()) return false;
  playing_ = &*found;
  step_ = 0;
  PassTime = 0;
  if (now_.empty())
    if (const auto first = body_->poses.find(playing_->steps.back().pose); first != body_->poses.end())
      now_ = first->second;
  from_ = now_;
  return true;
}

void Limbs::Advance(float delta) {
  if (!playing_ || now_.empty()) return;
  PassTime += delta;
  while (playing_) {
    const Step& step = playing_->steps[step_];
    const auto pose = body_->poses.find(step.pose);
    const Pose& to = pose == body_->poses.end() ? from_ : pose->second;
    const bool over = PassTime >= step.seconds;
    const float share = over ? 1 : engine::ApplyEase(step.ease, PassTime / step.seconds);
    for (size_t i = 0; i < now_.size(); ++i) now_[i] = Between(from_[i], to[i], share);
    if (!over) return;
    from_ = now_;
    PassTime -= step.seconds;
    if (++step_ < playing_->steps.size()) continue;
    step_ = 0;
    if (!playing_->loops) playing_ = nullptr;
  }
}

void Limbs::DrawParts(engine::DrawList& out, Vec2 middle, Vec2 scale, engine::Color color,
                      const engine::MaterialPtr& material) const {
  if (!HasPose()) return;
  const Body& body = *body_;
  const Pose& pose = now_;
  // Their room is kept: every figure is drawn several times a frame.
  thread_local std::vector<Lie> lies;
  thread_local std::vector<size_t> order;
  thread_local std::vector<engine::DrawList::Point> corners;
  thread_local std::vector<uint32_t> triangles;
  lies.clear();
  corners.clear();
  triangles.clear();
  for (size_t i = 0; i < body.parts.size(); ++i) {
    const Part& part = body.parts[i];
    const Lie holder = part.holder < 0 ? Lie{} : lies[static_cast<size_t>(part.holder)];
    lies.push_back(holder.Hang(part.at, pose[i]));
  }
  order.resize(body.parts.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::sort(order, {}, [&](size_t i) { return std::pair(body.parts[i].depth + pose[i].depth, i); });

  const engine::Sprite& sheet = *body.sheet;
  const Vec2 texels = sheet.region.size / sheet.size;
  for (const size_t i : order) {
    const Part& part = body.parts[i];
    if (part.sheet.size.x <= 0 || pose[i].shown < 0.5f) continue;
    const auto first = static_cast<uint32_t>(corners.size());
    for (const Vec2& corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
      const Vec2 inside = corner * part.sheet.size, place = lies[i](inside - part.joint);
      corners.push_back({middle + Vec2(place.x, -place.y) * scale,
                         sheet.region.min + (part.sheet.min + inside) * texels, color});
    }
    for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) triangles.push_back(first + corner);
  }
  out.Triangles(corners, triangles, sheet.texture, material);
}

}  // namespace Game
