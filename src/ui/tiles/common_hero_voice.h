#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Game {

struct HeroVoices;
struct VoiceItem;

/// A hero beside a screen who speaks: the voice plays while the words are typed into a bubble.
/// UxShareManager::HeroVoice, or as part of a screen's own template.
class CommonHeroVoice : public engine::Component {
 public:
  /// An asset path, and the bubble that suits where he stands.
  void SetHeroIcon(const std::string& path, std::string_view bubble = "UI_Lobby_Main_SpeechBG");
  /// Whose lines the screen uses, see VoiceModel::LayerType.
  void SetLayerType(int layerType) { layerType_ = layerType; }
  /// The portrait gives way to a finger.
  void SetOpenTouch(bool open) { openTouch_ = open; }
  /// The hero's own lines, for taps on the portrait, in place of the screen's.
  void SetHeroVoices(std::shared_ptr<HeroVoices> voices) { heroVoices_ = std::move(voices); }

  /// The screen's next line for an occasion, see VoiceModel::ConditionType.
  void PlayHeroVoice(int condition);
  void PlayHeroVoice(int layerType, int condition);
  void OnVoicePlayStart(const std::string& voicePath, const std::string& words);
  void OnVoicePlayStart(const VoiceItem* voice);
  void StopVoice();
  void OnClickHeroVoice();
  /// How long the words of a voice stay: until it has ended, and they can have been read.
  static float SecondsShown(std::string_view words, float spoken);

  void Update() override;
  void OnDestroy() override;

 private:
  void SetDialogState(bool playing, const std::string& content, float time);
  void FitBubble(const std::string& content);
  void Squeeze(float scale);

  static constexpr float VOICE_SPEECH_RATE = 2.5f;

  engine::Ref<engine::Image> ImgHeroIcon, DialogBox;
  engine::Ref<engine::Object> Portrait;
  engine::Ref<engine::Button> PortraitArea;
  engine::Ref<engine::Text> VoiceWords;
  int layerType_ = 0;
  bool openTouch_ = false;
  bool pressed_ = false;
  std::shared_ptr<HeroVoices> heroVoices_;

  DESCRIBE(CommonHeroVoice, engine::Component, METHODS(OnClickHeroVoice, StopVoice),
           FIELDS(ImgHeroIcon, DialogBox, VoiceWords), OPTIONAL(Portrait, PortraitArea))
};

}  // namespace Game
