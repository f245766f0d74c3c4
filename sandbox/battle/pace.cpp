#include "sandbox/battle/pace.h"

#include "config/skill_tables.h"
#include "sandbox/tables.h"

namespace sandbox::battle {

namespace {

using What = Event::What;

// What clients give to the plays of a rival, in seconds.
constexpr float kReadCard = 0.85f;  // turned over, and read
constexpr float kPortrait = 0.7f;   // of a hero, before his super skill
constexpr float kDrawnCard = 0.1f;
constexpr float kTurnBanner = 0.1f;  // nothing waits for it, but people look at it

}  // namespace

Pace::Pace(const Tables& tables) {
  for (const auto& row : tables.Rows<Game::Cfg_SkillEffect_JsonReader>()) steps_[row.id] = row.showInterval;
}

float Pace::LengthOf(const Events& events) const {
  float length = 0;
  bool is_in_hit = false;  // all that a blow does is seen at once
  for (const Event& event : events) {
    if (event.what == What::UseBegins && event.by == Event::By::Card) length += kReadCard;
    if (event.what == What::UseBegins && event.by == Event::By::SuperSkill) length += kReadCard + kPortrait;
    if (event.what == What::TurnOpen) length += kTurnBanner;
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

float Pace::Thinks(bool has_played, float luck) {
  return has_played ? -0.4f : 0.2f + 0.3f * luck;
}

}  // namespace sandbox::battle
