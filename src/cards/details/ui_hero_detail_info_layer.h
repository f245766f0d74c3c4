/*
 * Declares the hero screen: a stage with portrait or poster beside a row of tabs. The tab views
 * talk to it by events, for instance PlayVoiceWordsEvent to make the hero speak, and need no
 * pointer to the layer. Button handlers are bound by name through METHODS, event handlers through
 * EVENTS.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "cards/details/ui_card_detail_info_layer.h"
#include "engine/ui/button.h"
#include "foundation/extra.h"
#include "model/cards/card_detail_model.h"
#include "model/cards/card_events.h"
#include "model/player/player_events.h"
#include "model/player/red_point_events.h"

namespace Game {

/// A hero in full: on the left he himself, or his poster; on the right the tabs.
class UIHeroDetailInfoLayer : public UICardDetailInfoLayer {
 public:
  // OnTrialClicked saves the skin under this same name, and CreateCardDetail reads it back from
  // the bundle.
  static constexpr Extra<int> kSkinID{"SkinID"};

  // The values are the tab indices that InitTabView receives and that UnactiveEntries lists, so
  // reordering them moves the views to other tabs. Info has to stay 0, the default tab.
  enum TabType { Info, Story, Voice, RankList, Comment };

  /// The hero speaks, or falls silent: the words, and how long the line lasts.
  static constexpr engine::Event<bool, std::string, float> PlayVoiceWordsEvent{
      "UIHeroDetailInfoLayer.PlayVoiceWordsEvent"};
  /// A tap on the portrait has begun a line.
  static constexpr engine::Event<> SyncPlayVoiceEvent{"UIHeroDetailInfoLayer.SyncPlayVoiceEvent"};

  std::string TopBarTitle() override;
  int TopBarStateMask() override {
    return TopBar::BtnBack | TopBar::CommonResourceInfo | TopBar::TalentStone;
  }
  IUIView* InitTabView(int tabIndex) override;
  void OnTabSelected(UITabEntry& entry) override;
  void OnExit() override;
  void Update() override;

  void Reset() override;
  void Refresh() override;
  CardDetailPtr CreateCardDetail(const CardModel::Card& baseCard) override;
  void RefreshDetailInfo(const CardDetailPtr& cardDetail) override;

  void OnTrialClicked();
  void OnFavoriteClicked();
  void OnSwitchClicked();  // portrait or poster
  void OnZoomIntoViewClicked();
  void OnZoomOutClicked();
  void OnDialogClicked();  // a tap on the portrait

 private:
  // Null when there is no card or the card is not a hero.
  std::shared_ptr<HeroCard> Hero() const;
  void TellTalentStone() const;
  void SetAdditional();
  void SetFavorite(bool favorite);
  void LoadPortrait();
  void LoadPortraitOf(const HeroCard& hero);
  // Opens or closes the speech box; each call drops the typing and the timer of the call before.
  void SetDialogState(bool playing, const std::string& content, float seconds);
  void RefreshRedPoints();
  bool IsNew(RedPosType type) const;

  void OnRefreshSkinEvent(const std::shared_ptr<BaseCard>& card);
  void OnPlayVoiceWordsEvent(bool playing, const std::string& words, float seconds);
  void OnFavouriteHeroChanged(int heroID);

  // Kept for the life of the layer, so a hero shown again goes on with his lines instead of
  // starting over.
  std::map<int, HeroVoices> voices_;  // of each hero shown
  bool switchOn_ = false;             // shows the poster
  // What Update saw last; a difference from the button's state starts the squeeze or its release.
  bool pressed_ = false;

  std::vector<int> UnactiveEntries;  // tabs of owned heroes only
  // Multiplied over the portrait of a hero who is neither owned nor wearing a skin.
  engine::Color DisableColor = {0, 0, 0, 1};
  engine::Ref<engine::Image> Home, IllustrationImg, ZoomImg;
  engine::Ref<engine::Text> IllustrationLockedTips, FavoriteButtonTxt, VoiceWords;
  engine::Ref<engine::Button> TrialButton, PortraitArea;
  engine::Ref<engine::Object> IllustrationLockedObj, IllustrationObj, ZoomViewObj, IllustrationEffect,
      AdditionalPanelObj, FavoriteHighlightObj, DialogBox, InfoRedPointTrans, VoiceRedPointTrans,
      IllustrationRedPointTrans;

  // RefreshRedPoints is listed once for each of four events, as general, flash card, skin and
  // voice marks change separately.
  DESCRIBE(UIHeroDetailInfoLayer, UICardDetailInfoLayer,
           FIELDS(UnactiveEntries, DisableColor, Home, IllustrationImg, ZoomImg, IllustrationLockedTips,
                  FavoriteButtonTxt, VoiceWords, TrialButton, PortraitArea, IllustrationLockedObj,
                  IllustrationObj, ZoomViewObj, IllustrationEffect, AdditionalPanelObj, FavoriteHighlightObj,
                  DialogBox, InfoRedPointTrans, VoiceRedPointTrans, IllustrationRedPointTrans),
           METHODS(OnTrialClicked, OnFavoriteClicked, OnSwitchClicked, OnZoomIntoViewClicked,
                   OnZoomOutClicked, OnDialogClicked),
           EVENTS(OnRefreshSkinEvent, kSkinChanged, OnPlayVoiceWordsEvent, PlayVoiceWordsEvent,
                  OnFavouriteHeroChanged, kFavouriteHeroChanged, RefreshRedPoints, kMarksChanged,
                  RefreshRedPoints, kFlashCardMarksChanged, RefreshRedPoints, kSkinMarksChanged,
                  RefreshRedPoints, kVoiceMarksChanged))
};

}  // namespace Game
