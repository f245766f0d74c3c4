/*
 * Runs one spoken line at a time: a line is picked by occasion or from the hero's own set, its
 * audio starts, and the words are typed into a bubble fitted to them. The ways to start a line
 * meet in OnVoicePlayStart, which needs the audio's length before it can set the typing speed. The
 * EndOfWords timer and the audio's callback share one closing step, and StopVoice does the same by
 * hand. Apart from this, Update shrinks the portrait under a finger.
 */
#include "ui/tiles/common_hero_voice.h"

#include <algorithm>

#include "config/hero_tables.h"
#include "engine/core/log.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/singleton.h"
#include "foundation/utility.h"
#include "foundation/voice_model.h"
#include "model/cards/card_detail_model.h"
#include "ui/parts/auto_scale_text.h"

namespace Game {

DESCRIBED(CommonHeroVoice)

namespace {

constexpr float kSmallestBubble = 78, kBubbleMargin = 16;

}  // namespace

void CommonHeroVoice::SetHeroIcon(const std::string& path, std::string_view bubble) {
  DialogBox->sprite = engine::FindSprite(bubble);
  ImgHeroIcon->sprite = engine::FindSprite(path);
  ImgHeroIcon->SetNativeSize();
  ImgHeroIcon->Object().SetActive(true);
}

// ---------------------------------------------------------------- speaking

void CommonHeroVoice::PlayHeroVoice(int condition) {
  if (layerType_ == 0)
    engine::LogWarning("PlayerHeroVoice layerType is Zero!!!");
  else
    PlayHeroVoice(layerType_, condition);
}

void CommonHeroVoice::PlayHeroVoice(int layerType, int condition) {
  const auto* line = Singleton<VoiceModel>::Ref().GetRandomVoice(
      layerType, static_cast<VoiceModel::ConditionType>(condition));
  if (line) OnVoicePlayStart(line->voice(), line->content());
}

void CommonHeroVoice::OnVoicePlayStart(const std::string& voicePath, const std::string& words) {
  if (voicePath.empty()) return;
  const auto end = [this] { SetDialogState(false, "", 0); };
  // The last line's timer would otherwise close the bubble of this one.
  CancelInvoke("EndOfWords");
  const float seconds = AudioMgr::PlayVocal(voicePath, this, end);
  SetDialogState(true, words, seconds);
  // There may be no voice, and who speaks next cuts this one off without a word.
  Invoke("EndOfWords", SecondsShown(words, seconds), 0, end);
}

void CommonHeroVoice::OnVoicePlayStart(const VoiceItem* voice) {
  if (voice) OnVoicePlayStart(voice->VoicePath, voice->VoiceWords);
}

float CommonHeroVoice::SecondsShown(std::string_view words, float spoken) {
  constexpr float kToBegin = 1, kPlacesPerSecond = 12;  // a Latin letter takes one place, a Chinese one two
  // 24 places need 1 + 24 / 12 = 3 seconds: the words of a 2-second voice get 3, those of a
  // 5-second voice get 5.
  return std::max(spoken, kToBegin + static_cast<float>(Utility::CalculatePlaces(words)) / kPlacesPerSecond);
}

void CommonHeroVoice::StopVoice() {
  AudioMgr::FadeVocal();
  CancelInvoke("EndOfWords");
  SetDialogState(false, "", 0);
}

void CommonHeroVoice::OnClickHeroVoice() {
  if (heroVoices_)
    OnVoicePlayStart(heroVoices_->Next());
  else
    PlayHeroVoice(layerType_, static_cast<int>(VoiceModel::ConditionType::Condtn_7001));
}

void CommonHeroVoice::OnDestroy() {
  StopVoice();
}

// ---------------------------------------------------------------- the bubble

void CommonHeroVoice::SetDialogState(bool playing, const std::string& content, float time) {
  DialogBox->Object().SetActive(playing && ImgHeroIcon->Object().Active());
  // Measuring puts the whole text in, so it comes before the clearing and typing below; the bubble
  // has its full size from the first letter.
  if (DialogBox->Object().ActiveSelf()) FitBubble(content);
  const std::string id = "CommonHeroVoice.DOText.AnimID";
  engine::KillTweens(*VoiceWords);
  VoiceWords->SetText("");
  // Typing runs ahead of the voice: 5 seconds of audio give 5 / 2.5 = 2 seconds of typing.
  if (!content.empty()) engine::TypeText(*VoiceWords, content, time / VOICE_SPEECH_RATE).SetId(id);
}

void CommonHeroVoice::FitBubble(const std::string& content) {
  VoiceWords->SetText(content);
  const float height = VoiceWords->PreferredHeight();
  // Text 50 high gives 66 and so the least height, 78; text 100 high gives 116.
  DialogBox->Object().SetHeight(std::max(height + kBubbleMargin, kSmallestBubble));
  AutoScaleText::SetHeight(*VoiceWords, height);
}

// ---------------------------------------------------------------- the portrait

void CommonHeroVoice::Update() {
  const bool pressed = openTouch_ && PortraitArea && PortraitArea->Pressed();
  // Only a change starts a tween. Turning openTouch_ off under a finger counts as letting go, so
  // the portrait returns to full size.
  if (pressed == pressed_) return;
  pressed_ = pressed;
  Squeeze(pressed ? 0.97f : 1);
}

void CommonHeroVoice::Squeeze(float scale) {
  if (!Portrait) return;
  engine::KillTweens(*Portrait);
  engine::ScaleTo(*Portrait, scale, 0.75f).SetEase(engine::Ease::OutExpo);
}

}  // namespace Game
