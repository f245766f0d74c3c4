/*
 * Draws a rank's stars on an arc, or a plain number when IsFullRank is set. StarInfo::Refresh
 * places the stars and then lights or puts out each one; SingleStar keeps the state it was given
 * and switches its animations by it. StarNum and IsFullRank are public: Update compares them with
 * what was last shown and refreshes without animation. To animate a change, set them and call
 * Refresh before the next Update.
 */
#include "lobby/panels/star_info.h"

#include <algorithm>
#include <cmath>

#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(SingleStar)
DESCRIBED(StarInfo)

// ---------------------------------------------------------------- one star

void SingleStar::Awake() {
  // The sparkles wait for the end of the appearing animation, and OnDisable hides them again.
  if (AddStarAnim && StarEffectRoot)
    AddStarAnim->OnPassEnd.Add(this, [this](CurveAdapt*) { StarEffectRoot->SetActive(true); });
}

void SingleStar::OnDisable() {
  if (StarEffectRoot) StarEffectRoot->SetActive(false);
}

void SingleStar::Refresh() {
  if (AddStarAnim) AddStarAnim->SetEnabled(state_ == State::AddAnim);
  if (!ReduceStarAnim) return;
  ReduceStarAnim->SetEnabled(state_ == State::ReduceAnim);
  // Except while the star appears, it goes back to its zero position.
  if (state_ != State::AddAnim) ReduceStarAnim->Object().SetLocalPosition({});
}

void SingleStar::Light(State how) {
  Star->SetEnabled(true);
  state_ = how;
  Refresh();
}

void SingleStar::PutOut() {
  Star->SetEnabled(false);
  state_ = State::None;
}

// ---------------------------------------------------------------- the arc

void StarInfo::Update() {
  // Only after a change: a star that appears or fades is left to it.
  if (StarNum != shownNum_ || IsFullRank != shownFull_) Refresh(SingleStar::State::None);
}

void StarInfo::Place() {
  // Centres the arc: five places 30 degrees apart run from -60 to 60. Sine gives x and cosine
  // gives y, so 0 degrees is at (0, 199).
  const float first = -singleStarAngle * static_cast<float>(StarNumMax - 1) / 2;
  for (size_t i = 0; i < StarList.size(); ++i) {
    engine::Object& star = StarList[i]->Object();
    const bool shown = static_cast<int>(i) < StarNumMax;
    star.SetActive(shown);
    if (!shown) continue;
    const float angle = glm::radians(first + singleStarAngle * static_cast<float>(i));
    star.SetLocalPosition(
        {std::sin(angle) * radiusOffset, std::cos(angle) * radiusOffset, star.LocalPosition().z});
  }
}

void StarInfo::Refresh(SingleStar::State animState) {
  using State = SingleStar::State;
  // Noted first, so that the next Update sees no change and doesn't cut the animation short.
  shownNum_ = StarNum;
  shownFull_ = IsFullRank;
  Place();
  NormalStarRoot->SetActive(!IsFullRank);
  FullRankLvStarRoot->SetActive(IsFullRank);
  if (IsFullRank) {
    if (animState == State::None)
      TextFullRankLvNum->SetText(std::to_string(StarNum));
    else
      UITools::PlayTextChangeScaleAnim(TextFullRankLvNum.Get(), StarNum);
    return;
  }
  for (size_t i = 0; i < StarList.size(); ++i) {
    const int place = static_cast<int>(i);
    // With StarNum at 3, places 0 to 2 are lit, and after a gain place 2 appears. After a loss
    // down to 3, place 3 is lit once more so that it can fade.
    if (place < StarNum)
      StarList[i]->Light(animState == State::AddAnim && place == StarNum - 1 ? State::AddAnim : State::None);
    else if (place == StarNum && animState == State::ReduceAnim)
      StarList[i]->Light(State::ReduceAnim);
    else
      StarList[i]->PutOut();
  }
}

}  // namespace Game
