#include "sandbox/battle/pace.h"

#include "sandbox/tables.h"

namespace sandbox::battle {

namespace {

using What = Event::What;

// Seconds.
constexpr float kCard = 0.85f, kSmallCard = 0.5f, kSuperSkill = 0.7f, kDrawnCard = 0.1f;
constexpr float kNewTurn = 0.6f;  // its banner; nothing waits for it, but people look at it

}  // namespace

Pace::Pace(const Tables& tables) {
  for (const nlohmann::json& row : tables.Rows("Cfg_SkillEffect_Json"))
    steps_[row.value("id", 0)] = row.value("showInterval", 0.0f);
  for (const nlohmann::json& row : tables.Rows("Cfg_SkillDefine_Json"))
    if (row.value("mp", 0) <= 1) small_.insert(row.value("skill_id", 0));
}

float Pace::LengthOf(const Events& events) const {
  float length = 0;
  bool is_in_hit = false;  // all that a blow does is seen at once
  for (const Event& event : events) {
    if (event.what == What::UseBegins && event.by == Event::By::Card)
      length += small_.contains(event.card) ? kSmallCard : kCard;
    if (event.what == What::UseBegins && event.by == Event::By::SuperSkill) length += kCard + kSuperSkill;
    if (event.what == What::TurnOpen) length += kNewTurn;
    if (event.what == What::Cards && !event.use)
      length += kDrawnCard * static_cast<float>(event.cards.size());
    if (event.what == What::HitBegins || event.what == What::HitEnds)
      is_in_hit = event.what == What::HitBegins;
    const bool is_alone = !is_in_hit && (event.what == What::Mana || event.what == What::Anger);
    if (event.what != What::HitBegins && !is_alone) continue;
    const auto step = steps_.find(event.step);
    if (step != steps_.end() && event.step) length += step->second;
  }
  return length;
}

}  // namespace sandbox::battle
