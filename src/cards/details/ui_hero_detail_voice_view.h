/*
 * Declares the voice tab in three layers: an item for one line, a row that holds items, and the
 * view that owns the list of voices. Items keep their own copy of a voice and report taps through
 * a callback, so they know nothing of the view. The view alone remembers which line is playing.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "cards/details/ui_hero_detail_info_layer.h"
#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "model/cards/card_detail_model.h"
#include "model/player/red_point_events.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// One of a hero's lines, to be listened to.
class UIHeroVoiceItem : public engine::Component {
 public:
  // Built by position in CreateHeroVoiceList, so the order of the fields matters.
  struct HeroVoice {
    std::string voiceType;  // on which occasion
    std::string voiceWords, voicePath;
    int condition = 0;  // so many stars unlock it
    VoiceType type = VoiceType::Thinking;

    // Relies on the bound types standing together in VoiceType with no other type between them.
    bool IsBound() const { return type >= VoiceType::Bound1 && type <= VoiceType::Bound5; }
    // Counts from zero, so Bound1 gives 0. It serves both as index into the star table and as key
    // of the red point, and has a meaning only if IsBound() holds.
    int Mark() const { return static_cast<int>(type) - static_cast<int>(VoiceType::Bound1); }
  };
  using Action = std::function<void(UIHeroVoiceItem&)>;

  // Called again whenever the list refills its rows, so it has to set everything that an earlier
  // voice may have left behind.
  void Init(const HeroVoice& voice, const HeroCard& hero, Action onClickPlay);
  const HeroVoice& Voice() const { return voice_; }
  bool IsUnlocked() const { return unlocked_; }
  void SetPlaying(bool playing);
  void OnClickItem();

 private:
  bool IsNew() const;

  HeroVoice voice_;
  int heroId_ = 0;
  bool unlocked_ = false;
  Action onClickPlay_;
  engine::Ref<engine::Text> ContentTxt, UnlockTips;
  engine::Ref<engine::Image> PlayIcon;
  engine::Ref<engine::Object> DisabledObj, Glow, RedPointTrans;

  DESCRIBE(UIHeroVoiceItem, engine::Component,
           FIELDS(ContentTxt, UnlockTips, PlayIcon, DisabledObj, Glow, RedPointTrans), METHODS(OnClickItem))
};

/// Two of them side by side.
class UIHeroVoiceLine : public engine::Component {
 public:
  // The view counts its rows for two items each.
  std::vector<engine::Ref<UIHeroVoiceItem>> Items;

  DESCRIBE(UIHeroVoiceLine, engine::Component, FIELDS(Items))
};

/// Everything that a hero says, and what he says to others in battle.
class UIHeroDetailVoiceView : public UIView<UIHeroDetailVoiceView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::UI_Lobby_Hero_Voice_View;

  void OnEnter(const BundlePtr& bundle) override;

  /// In the first costume.
  static std::vector<UIHeroVoiceItem::HeroVoice> CreateHeroVoiceList(const HeroCard& hero);

 private:
  void Play(UIHeroVoiceItem& item, int place);
  void OnVoicePlayEnd();
  void OnSyncPlayVoiceEvent();
  void OnReconnected();
  // Redraws what is visible, reading stars and red points again, but does not rebuild voices_.
  void ShowRows() { VoiceList->RefreshShownItems(); }

  std::shared_ptr<HeroCard> hero_;
  std::vector<UIHeroVoiceItem::HeroVoice> voices_;
  // -1 while nothing plays.
  int playing_ = -1;  // its place among them
  engine::Ref<engine::ListView> VoiceList;
  engine::Ref<engine::Text> CV;

  DESCRIBE(UIHeroDetailVoiceView, IUIView, FIELDS(VoiceList, CV),
           EVENTS(OnSyncPlayVoiceEvent, UIHeroDetailInfoLayer::SyncPlayVoiceEvent, OnReconnected,
                  kReconnected, ShowRows, kMarksChanged))
};

}  // namespace Game
