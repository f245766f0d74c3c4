/*
 * Animates a figure made of parts that hang on one another. Become loads the joints and the
 * picture sheet, Play chooses a movement, and Advance blends `now_` from `from_` to `to_` through
 * its steps. DrawParts places each part on its holder and sends all of them out as one batch. A
 * pose has one joint for each part, which ReadBody ensures, so the same index serves for both.
 */
#include "ui/parts/limbs.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>
#include <numeric>
#include <span>
#include <sstream>
#include <utility>

#include "foundation/asset_bundle_manager.h"
#include "ui/parts/animation_atlas.h"

namespace Game {

namespace {

using engine::Vec2;

// Some eases pass beyond 1, and the mixed values then overshoot as well: from 0 to 10 degrees a
// share of 1.1 gives 11.
Limbs::Joint Between(const Limbs::Joint& from, const Limbs::Joint& to, float share) {
  const bool arrives = share > 0.5f;  // what lies on top, and which face is seen, changes at once
  return {glm::mix(from.move, to.move, share), glm::mix(from.turn, to.turn, share),
          glm::mix(from.scale, to.scale, share), (arrives ? to : from).depth, (arrives ? to : from).shown};
}

/// How a part lies in the picture.
struct Lie {
  // The part's two axes and its origin in the figure's space, where y runs downwards. Scale and
  // turn are contained in the axes.
  Vec2 right{1, 0}, down{0, 1}, at{0};

  Vec2 operator()(Vec2 point) const { return at + right * point.x + down * point.y; }
  // Works in the holder's axes, so a part inherits its holder's turn and scale. With an upright
  // holder a turn of 90 degrees points `right` to (0, 1), which is down.
  Lie Hang(Vec2 place, const Limbs::Joint& joint) const {
    const float turn = glm::radians(joint.turn), cos = std::cos(turn), sin = std::sin(turn);
    const auto along = [this](Vec2 way) { return right * way.x + down * way.y; };
    return {along(Vec2(cos, sin) * joint.scale.x), along(Vec2(-sin, cos) * joint.scale.y),
            (*this)(place + joint.move)};
  }
};

}  // namespace

// A frame reads like "0.3 bow ease OutSine", where the seconds and the ease may be left out. `out`
// is untouched when the text cannot be split, but a later failure leaves what was read until then.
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
      // The first character is checked because a failed read would set the seconds to 0 and block
      // the stream. A pose whose name begins with a digit therefore needs the seconds before it.
      if (!frame.empty() && std::isdigit(static_cast<unsigned char>(frame.front()))) words >> step.seconds;
      if (!(words >> step.pose)) return false;
      if (words >> ease && (ease != "ease" || !(words >> name) || !Parse(name, step.ease))) return false;
      length += step.seconds;
    }
    // A loop that takes no time would keep Advance in its while loop for ever.
    if (made.loops && length <= 0) return false;
  }
  return true;
}

namespace {

/// As many of the numbers as the line has, the others stay. False when something else stands there.
bool ReadNumbers(std::string_view line, std::span<float> out) {
  const char* at = line.data();
  const char* const end = at + line.size();
  for (float& number : out) {
    if (at == end) return true;
    const auto [behind, error] = std::from_chars(at, end, number);
    if (error != std::errc()) return false;
    // Skips exactly one separator. Two blanks in a row fail, since from_chars does not skip
    // blanks.
    at = behind == end ? end : behind + 1;
  }
  return at == end;
}

/// "part HOLDER X Y DEPTH", with its place on the sheet and its joint there when it has a picture; behind all
/// parts each "pose NAME", and what it changes: "PART X Y TURN WIDE HIGH DEPTH SHOWN", as far as it is not at
/// rest. None when it cannot be read.
std::shared_ptr<const Limbs::Body> ReadBody(const std::string& text) {
  constexpr std::string_view kPart = "part ", kPose = "pose ";
  auto body = std::make_shared<Limbs::Body>();
  Limbs::Pose* pose = nullptr;
  for (size_t begin = 0, end = 0; begin < text.size(); begin = end + 1) {
    end = std::min(text.find('\n', begin), text.size());
    const std::string_view line = std::string_view(text).substr(begin, end - begin);
    if (line.starts_with(kPart)) {
      std::array<float, 10> told{};
      if (pose || !ReadNumbers(line.substr(kPart.size()), told)) return nullptr;
      const auto& [holder, x, y, depth, left, top, wide, high, joint_x, joint_y] = told;
      // A holder must come earlier in the text, and a negative number means none. DrawParts relies
      // on this order to place all parts in one pass.
      if (holder >= static_cast<float>(body->parts.size())) return nullptr;
      body->parts.push_back({.holder = static_cast<int>(holder),
                             .at = {x, y},
                             .depth = depth,
                             .sheet = {{left, top}, {wide, high}},
                             .joint = {joint_x, joint_y}});
    } else if (line.starts_with(kPose)) {
      pose = &body->poses[std::string(line.substr(kPose.size()))];
      // All parts are known by now, as a part behind a pose is refused. Those that the pose does
      // not list keep the default joint.
      pose->resize(body->parts.size());
    } else {
      // Values left out mean rest: no move or turn, full size, shown. The -1 makes a line without
      // a part number fail.
      std::array<float, 8> told{-1, 0, 0, 0, 1, 1, 0, 1};
      if (!pose || !ReadNumbers(line, told)) return nullptr;
      const auto& [part, x, y, turn, wide, high, depth, shown] = told;
      if (part < 0 || part >= static_cast<float>(pose->size())) return nullptr;
      (*pose)[static_cast<size_t>(part)] = {{x, y}, turn, {wide, high}, depth, shown};
    }
  }
  return body;
}

}  // namespace

// `body_` is set last and only when the sheet is there, so a body implies a sheet. After a failure
// the figure is nobody.
void Limbs::Become(const std::string& joints, const std::string& sheet) {
  BecomeNobody();
  AssetBundleManager& assets = AssetBundleManager::Instance();
  const auto told = assets.LoadAsset<TextAsset>(joints);
  sheet_ = told ? assets.LoadAsset<engine::Sprite>(sheet) : nullptr;
  if (sheet_) body_ = told->Read(ReadBody);
}

void Limbs::BecomeNobody() {
  body_ = nullptr;
  playing_ = nullptr;
  now_.clear();
}

// Copies the present pose but not the movement, so the figure holds still until Play is called.
void Limbs::TakeOver(const Limbs& other) {
  BecomeNobody();
  body_ = other.body_;
  sheet_ = other.sheet_;
  now_ = other.now_;
}

bool Limbs::Play(std::string_view movement) {
  const auto found = std::ranges::find(Movements, movement, &Movement::name);
  if (!body_ || found == Movements.end()) return false;
  // Points into `Movements`, which must not change while the movement runs.
  playing_ = &*found;
  PassTime = 0;
  // A new figure has no pose yet and starts from the movement's last one. Otherwise the movement
  // blends in from the present pose.
  if (now_.empty())
    if (const auto first = body_->poses.find(playing_->steps.back().pose); first != body_->poses.end())
      now_ = first->second;
  EnterStep(0);
  return true;
}

void Limbs::EnterStep(size_t step) {
  step_ = step;
  from_ = now_;
  const auto pose = body_->poses.find(playing_->steps[step].pose);
  // An unknown pose means standing still for the length of the step.
  to_ = pose == body_->poses.end() ? &from_ : &pose->second;
  // Only joints that differ are blended in Advance, the others already have their final value.
  moving_.clear();
  for (size_t i = 0; i < from_.size(); ++i)
    if (from_[i] != (*to_)[i]) moving_.push_back(i);
}

void Limbs::Advance(float delta) {
  if (!playing_ || now_.empty()) return;
  PassTime += delta;
  while (playing_) {
    const Step& step = playing_->steps[step_];
    // Tested before the division, so a step of 0 seconds is over at once. A share of exactly 1
    // lands on the pose whatever the ease.
    const bool over = PassTime >= step.seconds;
    const float share = over ? 1 : engine::ApplyEase(step.ease, PassTime / step.seconds);
    for (const size_t i : moving_) now_[i] = Between(from_[i], (*to_)[i], share);
    if (!over) return;
    // The rest of the time goes to the next step. With steps of 0.1 and 0.2 seconds a delta of
    // 0.25 leaves 0.15, which is 0.75 of the second step before its ease.
    PassTime -= step.seconds;
    const bool at_end = step_ + 1 == playing_->steps.size();
    if (at_end && !playing_->loops)
      playing_ = nullptr;
    else
      EnterStep(at_end ? 0 : step_ + 1);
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
  // Lower depths are drawn first. The index decides between equal ones, as this sort does not keep
  // their order and parts could flicker.
  std::ranges::sort(order, {}, [&](size_t i) { return std::pair(body.parts[i].depth + pose[i].depth, i); });

  const engine::Sprite& sheet = *sheet_;
  // Turns lengths on the sheet into texture coordinates: with a region 0.5 wide and a sheet of
  // 512, a distance of 128 becomes 0.125.
  const Vec2 texels = sheet.region.size / sheet.size;
  for (const size_t i : order) {
    const Part& part = body.parts[i];
    // Such a part is not drawn, but its place was worked out above, so the parts that hang on it
    // still follow it.
    if (part.sheet.size.x <= 0 || pose[i].shown < 0.5f) continue;
    const auto first = static_cast<uint32_t>(corners.size());
    for (const Vec2& corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}) {
      // Corners are measured from the part's joint, which is the point it turns about. With the
      // joint at (10, 4) the first corner is (-10, -4).
      const Vec2 inside = corner * part.sheet.size, place = lies[i](inside - part.joint);
      // The sign of y changes because the parts are laid out downwards and the drawing runs
      // upwards.
      corners.push_back({middle + Vec2(place.x, -place.y) * scale,
                         sheet.region.min + (part.sheet.min + inside) * texels, color});
    }
    for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) triangles.push_back(first + corner);
  }
  out.Triangles(corners, triangles, sheet.texture, material);
}

}  // namespace Game
