#include "sandbox/battle/pace.h"

#include "sandbox/tables.h"

namespace sandbox::battle {

namespace {

using What = Event::What;

// Seconds.
constexpr float kCard = 0.75f, kSuperSkill = 0.7f, kDrawnCard = 0.1f;
constexpr float kNewTurn = 1.1f;  // its banner; nothing waits for it, but people look at it

}  // namespace

Pace::Pace(const Tables& tables) {
  for (const nlohmann::json& row : tables.Rows("Cfg_SkillEffect_Json"))
    steps_[row.value("id", 0)] = row.value("showInterval", 0.0f);
}

float Pace::LengthOf(const Events& events) const {
  float length = 0;
  for (const Event& event : events) {
    if (event.what == What::UseBegins && event.by == Event::By::Card) length += kCard;
    if (event.what == What::UseBegins && event.by == Event::By::SuperSkill) length += kCard + kSuperSkill;
    if (event.what == What::TurnOpen) length += kNewTurn;
    if (event.what == What::Cards && !event.use)
      length += kDrawnCard * static_cast<float>(event.cards.size());
    const bool is_alone = event.what == What::Mana || event.what == What::Anger;
    if (event.what != What::HitBegins && !is_alone) continue;
    const auto step = steps_.find(event.step);
    if (step != steps_.end() && event.step) length += step->second;
  }
  return length;
}

}  // namespace sandbox::battle
