/*
 * Shows a profile's recent battles as win and defeat marks, averages, totals and a chart of three
 * lines. OnEnter copies the battles out of PlayerModel, cuts them to the slots of the view,
 * collects damage, shield and healing, and finds one scale for all three. DrawLine then places the
 * points and the pieces between them. The scale must be final before the first line is drawn, or
 * the lines could not be compared with each other.
 */
#include "lobby/profile/ui_profile_recent_battle_record.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <string>

#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/player_model.h"
#include "model/player/player_profile.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIProfileRecentBattleRecord)

void UIProfileRecentBattleRecord::OnEnter(const BundlePtr&) {
  const auto& profile = Singleton<PlayerModel>::Ref().ProfileData;
  // Stays empty without a profile or career data; the view then hides the title and the marks and
  // shows EmptyObj.
  std::vector<Protocol::BattleData> battles;
  if (profile && profile->careerData)
    battles.assign(profile->careerData->battledata().begin(), profile->careerData->battledata().end());
  const size_t fought = battles.size();
  battles.resize(std::min(fought, Battle.size()));

  // Rounded down: a rate of 59.9 is shown as 59.
  const int won = profile ? static_cast<int>(std::floor(profile->GetWinRate())) : 0;
  TxtWinRate->SetText(Format(LanguageMgr::LanguageUI("UI_MainProfile_Tips45"), won));
  TxtTitle->SetText(Format(LanguageMgr::LanguageUI("profile_last_matches"), battles.size()));
  TxtTitle->Object().SetActive(!battles.empty());
  EmptyObj->SetActive(battles.empty());

  for (size_t i = 0; i < Battle.size(); ++i) {
    Battle[i]->Object().SetActive(i < battles.size());
    if (i >= battles.size()) continue;
    const bool win = battles[i].iswin();
    SetPicture(Battle[i], win ? "UI_Lobby_Profile_4Win" : "UI_Lobby_Profile_4defeat");
    TxtWinState[i]->SetText(LanguageMgr::LanguageUI(win ? "UI_MainProfile_Tips33" : "UI_MainProfile_Tips34"));
  }

  // Index 0 is damage, 1 shield, 2 healing. Average and Total are read with the same index, so
  // their fields must keep this order.
  std::array<std::vector<int>, 3> values;
  for (const Protocol::BattleData& battle : battles) {
    values[0].push_back(battle.damage());
    values[1].push_back(battle.shield());
    values[2].push_back(battle.heal());
  }
  // The same for everybody, as long as all that he has done fits: 500 lie as high as 48 of the units of which
  // the next battle lies 37.414 further right.
  const auto place = [this](size_t battle) { return DamagePoint[battle]->Object().AnchoredPosition().x; };
  // Height per point of value. With battles 37.414 apart it is 0.096, so 500 lies 48 high; twice
  // the distance doubles it. Needs at least two damage points.
  float unit = 48.0f / 500 * (place(1) - place(0)) / 37.414f;
  for (size_t line = 0; line < values.size(); ++line) {
    const int sum = std::accumulate(values[line].begin(), values[line].end(), 0);
    Average[line]->SetText(std::to_string(fought ? sum / static_cast<int>(fought) : 0));
    Total[line]->SetText(std::to_string(sum));
    // Shrinks the unit until the largest value of any line fits: a chart 240 high and a value of
    // 5000 give 0.048. The lower bound of 1 avoids a division by zero.
    for (const int value : values[line])
      unit = std::min(unit, Chart->LocalRect().size.y / static_cast<float>(std::max(1, value)));
  }
  DrawLine(values[1], unit, ShieldPoint, ShieldLine);
  DrawLine(values[2], unit, HealPoint, HealLine);
  DrawLine(values[0], unit, DamagePoint, DamageLine);
}

void UIProfileRecentBattleRecord::DrawLine(const std::vector<int>& values, float unit, const Points& points,
                                           const Lines& lines) {
  const float height = Chart->LocalRect().size.y;
  engine::Vec2 last{};
  for (size_t i = 0; i < points.size(); ++i) {
    engine::Object& point = points[i]->Object();
    const bool shown = i < values.size();
    point.SetActive(shown);
    // A piece ends at point i, so it shows only if that point does: four battles have three
    // pieces.
    if (i > 0) lines[i - 1]->SetActive(shown);
    if (!shown) continue;
    // x stays as laid out. In a chart 240 high with unit 0.096, 500 gets y = 48 - 240 = -192; 0
    // and negative values lie at -240, the lower edge.
    const int value = values[i];
    // Counted from the upper edge of the chart.
    const engine::Vec2 at{point.AnchoredPosition().x, static_cast<float>(std::max(0, value)) * unit - height};
    point.SetAnchoredPosition(at);
    points[i]->OnClick.Set(&point, [value, &point] {
      UITools::ShowAwardTips(std::to_string(value), point.Position(), {point.Size().x / 2, 0});
    });
    if (i > 0) {
      // The piece is centred between its points and turned along them. From (0, -192) to (30,
      // -152) it lies at (15, -172), is 50 long and turned by about 53 degrees.
      const engine::Vec2 way = at - last;
      lines[i - 1]->SetAnchoredPosition((at + last) / 2.0f);
      lines[i - 1]->SetSize({glm::length(way), 5});
      lines[i - 1]->SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))});
    }
    last = at;
  }
}

}  // namespace Game
