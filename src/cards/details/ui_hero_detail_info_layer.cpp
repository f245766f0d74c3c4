/*
 * Runs the screen of one hero: portrait or poster, speech box, favourite and trial buttons, marks
 * of what is new, and the views behind the tabs. Refresh redraws the stage for the current card,
 * while narrower events redraw only the portrait, the favourite button or the marks. Speech comes
 * from a tap on the portrait or, as PlayVoiceWordsEvent, from elsewhere, and both ways end in
 * SetDialogState. The card comes from the base class, and Hero() gives it as a HeroCard or null.
 */
#include "cards/details/ui_hero_detail_info_layer.h"

#include "battle/core/pvp_scene_controller.h"
#include "cards/comments/ui_card_comment_view.h"
#include "cards/details/ui_hero_detail_info_view.h"
#include "cards/details/ui_hero_detail_story_view.h"
#include "cards/details/ui_hero_detail_voice_view.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skin_tables.h"
#include "engine/motion/tween.h"
#include "engine/ui/event_system.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/player_model.h"
#include "model/player/reports.h"
#include "model/player/requests.h"
#include "net/login_model.h"
#include "publisher/sdk_manager.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/tab_bars_layer.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIHeroDetailInfoLayer)

namespace {

void Show(int hero, int tab = 0) {
  LayerManager::ShowLayer(
      LayerType::UI_Lobby_Hero_DetailInfo, LayerKind::Screen,
      Bundle()
          .Put(UICardDetailInfoLayer::BaseCardKey, Singleton<CardModel>::Ref().GetBaseCard(hero))
          .Put(UIGeneralTabBarsLayer::kTabType, tab));
}
const ShotOf kHero("UI_Lobby_Hero_DetailInfo_Prefab", [] { Show(1003); });
const ShotOf kStory("hero.story", [] { Show(1003, UIHeroDetailInfoLayer::Story); });
const ShotOf kVoice("hero.voices", [] { Show(1003, UIHeroDetailInfoLayer::Voice); });
const ShotOf kComments("hero.comments", [] { Show(1003, UIHeroDetailInfoLayer::Comment); });
const ShotOf kCard("hero.card", [] {
  Show(1003);
  // The click follows Show at once, so the layer and its first tab must exist when ShowLayer
  // returns.
  LayerManager::GetLayer<UIHeroDetailInfoLayer>(LayerType::UI_Lobby_Hero_DetailInfo)
      ->Object()
      .GetBelow<UICardViewer>()
      ->OnItemClicked();
});
const ShotOf kStranger("hero.stranger", [] { Show(1015); });

}  // namespace

std::string UIHeroDetailInfoLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_CardDetailInfo_Prefab_8");
}

// The index is a TabType; an unknown one gives null instead of a view.
IUIView* UIHeroDetailInfoLayer::InitTabView(int tabIndex) {
  switch (tabIndex) {
    case Info:
      return UIHeroDetailInfoView::Load(*ContentTrans);
    case Story:
      return UIHeroDetailStoryView::Load(*ContentTrans);
    case Voice:
      return UIHeroDetailVoiceView::Load(*ContentTrans);
    case RankList:
      return IUIView::Load(LayerType::UI_Lobby_Rank_View, *ContentTrans);
    case Comment:
      return UICardCommentView::Load(*ContentTrans);
    default:
      return nullptr;
  }
}

void UIHeroDetailInfoLayer::OnTabSelected(UITabEntry& entry) {
  UICardDetailInfoLayer::OnTabSelected(entry);
  // Uses the key under which Show passes the first tab, so the bundle names the tab open now, not
  // the one first asked for.
  if (bundle_) bundle_->Put(UIGeneralTabBarsLayer::kTabType, entry.TabIndex);
}

void UIHeroDetailInfoLayer::OnExit() {
  UICardDetailInfoLayer::OnExit();
  AudioMgr::FadeVocal();
  // 0 is also what TellTalentStone sends when there is no hero, so no stone of this hero stays
  // announced after the screen is left.
  MessageCenter::DispatchMessage(kTalentStoneShown, 0);
}

std::shared_ptr<HeroCard> UIHeroDetailInfoLayer::Hero() const {
  return std::dynamic_pointer_cast<HeroCard>(Card());
}

void UIHeroDetailInfoLayer::TellTalentStone() const {
  const auto hero = Hero();
  MessageCenter::DispatchMessage(kTalentStoneShown, hero ? hero->cfg->talentStoneConsume : 0);
}

void UIHeroDetailInfoLayer::Reset() {
  AudioMgr::FadeVocal();
  SetDialogState(false, "", 0);
  IllustrationEffect->SetActive(false);
}

void UIHeroDetailInfoLayer::Refresh() {
  UICardDetailInfoLayer::Refresh();
  const CardModel::Card card = Card();
  // The listed tabs are switched back on for an owned hero, as the same layer may have shown one
  // not owned before.
  for (const int tab : UnactiveEntries) SetEntryActive(tab, card && card->active);
  SetAdditional();
  TellTalentStone();
  RefreshRedPoints();
}

CardDetailPtr UIHeroDetailInfoLayer::CreateCardDetail(const CardModel::Card& baseCard) {
  const auto hero = std::dynamic_pointer_cast<HeroCard>(baseCard);
  if (!hero) return nullptr;
  const int tried = bundle_ ? bundle_->Get(kSkinID) : 0;
  // A skin id in the bundle wins if the hero knows that skin; otherwise the one he wears is turned
  // into its table id.
  const int skin = hero->FindSkin(tried) ? tried : SkinModel::GetCfgSkinID(hero->activeSkinID, hero->id);
  return CreateSingleCardDetail(hero->id, skin, -1, 0, 1);
}

void UIHeroDetailInfoLayer::RefreshDetailInfo(const CardDetailPtr& cardDetail) {
  if (cardDetail) SetName(cardDetail->name);
}

// ---- The stage ----

void UIHeroDetailInfoLayer::SetAdditional() {
  const CardModel::Card card = Card();
  AdditionalPanelObj->SetActive(card && card->active);
  SetFavorite(card && Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId == card->id);
  const int trial = LoadConfigMgr::GetGlobalInt("trialModeDebug");
  const bool tester = Singleton<LoginModel>::Ref().IsWhitelist() || SysPlatform::IsDebug();
  // 0 shows the button to everyone, 1 to whitelisted accounts and debug platforms, and any other
  // value to nobody.
  TrialButton->Object().SetActive(trial == 0 || (trial == 1 && tester));
  LoadPortrait();
}

void UIHeroDetailInfoLayer::SetFavorite(bool favorite) {
  FavoriteButtonTxt->SetText(LanguageMgr::LanguageUI(favorite ? "UI_Lobby_CardDetailInfo_Prefab_28"
                                                              : "UI_Lobby_CardDetailInfo_Prefab_27"));
  FavoriteHighlightObj->SetActive(favorite);
}

void UIHeroDetailInfoLayer::LoadPortrait() {
  const auto hero = Hero();
  if (!hero) return;
  IllustrationEffect->SetActive(false);
  // Set before the branch below, because the background belongs to portrait and poster alike.
  if (const auto* skin = Cfg_HeroSkin_JsonReader::Find(hero->activeSkinID, hero->id))
    SetPicture(Home, skin->newCampBg);
  if (!switchOn_) return LoadPortraitOf(*hero);
  const int stars = LoadConfigMgr::GetGlobalInt("illustrationUnlockStars");
  // With 3 stars required, a hero whose maxStar is 2 is locked and one with 3 is not.
  const bool locked = hero->maxStar() < stars;
  IllustrationLockedTips->SetText(
      Format(LanguageMgr::LanguageUI("UI_Lobby_Hero_DetailInfo_Prefab_1"), stars));
  IllustrationLockedObj->SetActive(locked);
  SetPicture(IllustrationImg, hero->cfg->hero_illustration);
  // The portrait branch has returned above, so the mark goes only once the unlocked poster is
  // really on view. It is then removed, and the effect does not play again for the same mark.
  if (locked || !IsNew(RedPosType::Picture)) return;
  IllustrationEffect->SetActive(true);
  Singleton<RedPointModel>::Ref().RemoveLocalRedPos(RedPosType::Picture, hero->id, {hero->id});
  RedPointController::OnSyncStateRedPosProto(RedPosType::Picture, hero->id, hero->id);
}

void UIHeroDetailInfoLayer::LoadPortraitOf(const HeroCard& hero) {
  LoadIcon(hero.cfg->GetPeakPortrait(hero.activeSkinID));
  // DisableColor is for a hero who is neither owned nor wearing a skin; by default it is black,
  // which leaves his outline. A worn skin is enough for full colour.
  Icon->color = hero.activeSkinID || hero.active ? engine::Color::White : DisableColor;
}

void UIHeroDetailInfoLayer::OnSwitchClicked() {
  switchOn_ = !switchOn_;
  IllustrationObj->SetActive(switchOn_);
  // LoadPortrait reads switchOn_, so the flag has to be turned first.
  LoadPortrait();
  Icon->SetEnabled(!switchOn_);
}

void UIHeroDetailInfoLayer::OnZoomIntoViewClicked() {
  const auto hero = Hero();
  if (!hero) return;
  ZoomViewObj->SetActive(true);
  SetPicture(ZoomImg, hero->cfg->hero_illustration);
}

void UIHeroDetailInfoLayer::OnZoomOutClicked() {
  ZoomViewObj->SetActive(false);
}

void UIHeroDetailInfoLayer::OnFavoriteClicked() {
  // Only asks for the change; the label and highlight follow in OnFavouriteHeroChanged.
  if (const CardModel::Card card = Card()) ChooseFavourite(card->id);
}

void UIHeroDetailInfoLayer::OnFavouriteHeroChanged(int heroID) {
  const CardModel::Card card = Card();
  if (card && card->id == heroID) SetFavorite(true);
}

void UIHeroDetailInfoLayer::OnTrialClicked() {
  // The hero is tested before OncePerRun, so a tap with no hero on screen does not use up the one
  // permitted tap.
  const auto hero = Hero();
  // The second of two quick taps would find the stage taken.
  if (!hero || !engine::EventSystem::Get().OncePerRun()) return;
  const int skin = SkinModel::GetCfgSkinID(hero->activeSkinID, hero->id);
  // The request takes the worn skin's id as it is, the saved state its table id. The latter is
  // captured as a number, so the callback does not depend on the hero.
  Singleton<PvpSceneController>::Ref().Req1501(hero->id, hero->activeSkinID, [skin] {
    MessageCenter::DispatchMessage(SaveInstanceStateEvent, "SkinID", skin);
  });
  ReportDoing(Constant::EnumGameModelType::Trial);
}

void UIHeroDetailInfoLayer::OnRefreshSkinEvent(const std::shared_ptr<BaseCard>& card) {
  const auto hero = std::dynamic_pointer_cast<HeroCard>(card);
  // The null test matters: without it a card that is no hero would equal a missing Hero().
  if (hero && hero == Hero()) LoadPortrait();
}

// ---- The voice ----

void UIHeroDetailInfoLayer::OnDialogClicked() {
  const auto hero = Hero();
  if (!hero) return;
  // The voices are built at the first tap on a hero; later taps find the same object, so Next goes
  // on from where it was.
  const VoiceItem* line = voices_.try_emplace(hero->id, hero.get()).first->second.Next();
  if (!line) return;
  const float seconds = AudioMgr::PlayVocal(line->VoicePath, this, [this] { SetDialogState(false, "", 0); });
  // Comes after PlayVocal, which returns the length that times the words and the closing of the
  // box.
  SetDialogState(true, line->VoiceWords, seconds);
  MessageCenter::DispatchMessage(SyncPlayVoiceEvent);
}

void UIHeroDetailInfoLayer::OnPlayVoiceWordsEvent(bool playing, const std::string& words, float seconds) {
  SetDialogState(playing, words, seconds);
}

void UIHeroDetailInfoLayer::SetDialogState(bool playing, const std::string& content, float seconds) {
  constexpr float VOICE_SPEECH_RATE = 2.5f;
  DialogBox->SetActive(playing);
  // Typing still under way would go on writing into the text cleared below.
  engine::KillTweens(*VoiceWords);
  VoiceWords->SetText("");
  // The words are typed 2.5 times as fast as they are spoken: a line of 5 seconds is complete
  // after 2 and stays for the other 3.
  if (!content.empty()) engine::TypeText(*VoiceWords, content, seconds / VOICE_SPEECH_RATE);
  // Who speaks next, or another screen, cuts this one off without a word.
  CancelInvoke("EndOfWords");
  if (playing && seconds > 0) Invoke("EndOfWords", seconds, 0, [this] { SetDialogState(false, "", 0); });
}

void UIHeroDetailInfoLayer::Update() {
  const bool pressed = PortraitArea->Pressed();
  // Tweens start only when the press begins or ends, not on each frame it lasts.
  if (pressed == pressed_) return;
  pressed_ = pressed;
  constexpr float kSqueezed = 0.97f, kTime = 0.75f;
  // A quick release can overtake the squeeze, and two tweens would then pull at the same scale.
  engine::KillTweens(Icon->Object());
  engine::ScaleTo(Icon->Object(), pressed ? kSqueezed : 1, kTime).SetEase(engine::Ease::OutExpo);
}

// ---- Marks of what is new ----

bool UIHeroDetailInfoLayer::IsNew(RedPosType type) const {
  const CardModel::Card card = Card();
  if (!card) return false;
  const RedPointModel& marks = Singleton<RedPointModel>::Ref();
  // Pictures are looked up by a different call from the other kinds; either result, or a local
  // mark, above 0 counts as new.
  const int told = type == RedPosType::Picture ? marks.GetRedPosDataTypeFromID(type, card->id)
                                               : marks.GetRedPossNumFromID(type, card->id);
  return told > 0 || marks.GetRedPointNumFromLocal(type, card->id) > 0;
}

void UIHeroDetailInfoLayer::RefreshRedPoints() {
  const auto mark = [](const engine::Ref<engine::Object>& place, bool is_new) {
    RedPointController::CreateRedPoint(place.Get(), RedPointType::Img, is_new);
  };
  // The first tab gathers two kinds, so it can stay marked by a new skin after the poster has been
  // seen.
  mark(InfoRedPointTrans, IsNew(RedPosType::Skin) || IsNew(RedPosType::Picture));
  mark(VoiceRedPointTrans, IsNew(RedPosType::Voice));
  mark(IllustrationRedPointTrans, IsNew(RedPosType::Picture));
}

}  // namespace Game
