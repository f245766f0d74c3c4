#include "sandbox/battle/pace.h"

#include <algorithm>

#include "sandbox/tables.h"

namespace sandbox::battle {

namespace {

using What = Event::What;

// Seconds.
constexpr float kCard = 0.5f, kSmallCard = 0.3f, kSuperSkill = 0.7f, kDrawnCard = 0.1f;
constexpr float kStep = 0.25f;      // of a rival, until the next one: only the last is seen to its end
constexpr float kNewTurn = 0.1f;    // its banner; nothing waits for it, but people look at it
constexpr float kLastBlow = 0.05f;  // still to be seen before his next card turns over

// With so many plays behind him a rival hurries: the next ones take this share of their length.
constexpr int kInHurry = 2;
constexpr float kHurry = 0.75f;

}  // namespace

Pace::Pace(const Tables& tables) {
  for (const nlohmann::json& row : tables.Rows("Cfg_SkillEffect_Json"))
    steps_[row.value("id", 0)] = row.value("showInterval", 0.0f);
  for (const nlohmann::json& row : tables.Rows("Cfg_SkillDefine_Json"))
    if (row.value("mp", 0) <= 1) small_.insert(row.value("skill_id", 0));
}

float Pace::LengthOf(const Events& events) const {
  float length = 0, step_length = 0;
  bool is_in_hit = false;  // all that a blow does is seen at once
  for (const Event& event : events) {
    if (event.what == What::UseBegins && event.by == Event::By::Card)
      length += small_.contains(event.card) ? kSmallCard : kCard;
    if (event.what == What::UseBegins && event.by == Event::By::SuperSkill) length += kSmallCard + kSuperSkill;
    if (event.what == What::TurnOpen) length += kNewTurn;
    if (event.what == What::Cards && !event.use)
      length += kDrawnCard * static_cast<float>(event.cards.size());
    if (event.what == What::HitBegins || event.what == What::HitEnds)
      is_in_hit = event.what == What::HitBegins;
    const bool is_alone = !is_in_hit && (event.what == What::Mana || event.what == What::Anger);
    if (event.what != What::HitBegins && !is_alone) continue;
    const auto step = steps_.find(event.step);
    if (step == steps_.end() || !event.step) continue;
    length += std::min(step_length, kStep);
    step_length = step->second;
  }
  return length + step_length;
}

float Pace::Thinks(bool has_played, float luck) {
  return has_played ? -0.4f : 0.4f + 0.3f * luck;
}

float Pace::ShowAfter(float show, const Events& events, int plays) const {
  if (!plays) return show + LengthOf(events);
  return std::min(show, kLastBlow) + LengthOf(events) * (plays < kInHurry ? 1 : kHurry);
}

}  // namespace sandbox::battle
