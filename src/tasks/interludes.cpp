/*
 * Runs the screens between tutorial acts: a film, a lesson with one picture, and displays of the
 * heroes or items just gained. Each takes its level and a callback from the intent, and the base
 * calls that callback on exit, so closing a screen is what moves the tutorial on. Subclasses
 * therefore call the base OnEnter first, since their pictures and logs depend on level_, and do
 * their own cleaning up before the base OnExit. Timers hold back the button that leads on, and
 * most steps are logged by position and level. The lanterns stand apart and read the current level
 * themselves.
 */
#include "tasks/interludes.h"

#include <fmt/format.h>

#include <utility>

#include "config/hero_tables.h"
#include "config/skill_tables.h"
#include "config/word_tables.h"
#include "engine/motion/tween.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "model/player/tutorial_model.h"
#include "ui/award/card_detail_cell.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UITutorialInterlude)
DESCRIBED(UITutorialLevelVideoLayer)
DESCRIBED(UITutorialLevelPlayingInstrutionLayer)
DESCRIBED(UITutorialLevelStateItem)
DESCRIBED(UITutorialLevelProfileBaseLayer)
DESCRIBED(UITutorialLevelHeroProfileItem)
DESCRIBED(UITutorialLevelHeroProfileLayer)
DESCRIBED(UITutorialLevelItemProfileLayer)
DESCRIBED(UITutorialLevelEquipProfileLayer)

namespace {

// The profile screens log the act before the current one: with level 3 current, this gives 2.
int LevelWon() {
  return Singleton<TutorialModel>::Ref().CurTutorialLevel() - 1;
}

}  // namespace

void UITutorialInterlude::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Anything below 1 becomes 1, because texts, pictures and bundles are looked up by this number.
  level_ = std::max(1, intent->Extras().Get(kTutorialLevel));
  callback_ = intent->Extras().Get(CallbackExtra());
}

void UITutorialInterlude::OnExit() {
  BaseDialogLayer::OnExit();
  // The member is emptied before the call, so even if the callback leads back here it cannot run a
  // second time.
  if (const Action next = std::exchange(callback_, {})) next();
}

void UITutorialInterlude::OnReconnectEvent() {
  // Outside a tutorial level the callback is kept and still runs on exit.
  if (Singleton<TutorialModel>::Ref().IsTutorialLevel()) callback_ = {};
  CloseSelf();
}

// ---------------------------------------------------------------- the film

void UITutorialLevelVideoLayer::OnEnter(const IntentPtr& intent) {
  UITutorialInterlude::OnEnter(intent);
  FmodComponent::PauseBGM(true);
  JumpButton->Object().SetActive(false);
  // Started before the film is looked for, so a level without one still gets its button after
  // three seconds.
  Invoke("jump", SKIP_ENABLED_TIME, 0, [this] { JumpButton->Object().SetActive(true); }, engine::Clock::Real);
  AssetBundleManager& assets = AssetBundleManager::Instance();
  assets.LoadAssetBundle(fmt::format("assets/hotres/uncompressed/ui_tutorial_cinematics_{}.bundle", level_));
  const std::string path = assets.FindPath(fmt::format("UI_Tutorial_Cinematics_{}", level_));
  // With no path the clip is null: the canvas is switched off and neither playback nor the start
  // entry in the log follows.
  Player->clip = path.empty() ? nullptr : assets.LoadAsset<engine::VideoClip>(path);
  VideoCanvas->SetEnabled(Player->clip != nullptr);
  if (!Player->clip) return;
  Player->SetVolume(FmodComponent::AudioVolmue());
  Player->OnEnded.Set(this, [this] { OnEnded(); });
  Player->Play();
  TutorialController::Log(1, level_);
}

void UITutorialLevelVideoLayer::OnExit() {
  // Otherwise the timer could still reach for the button after an early exit.
  CancelInvoke("jump");
  Player->Stop();
  FmodComponent::ResumeBGM();
  // Comes last because it runs the callback: the film has stopped and the music is back before the
  // next step begins.
  UITutorialInterlude::OnExit();
}

void UITutorialLevelVideoLayer::OnEnded() {
  // Position 3 stands for a film that ran to its end, 2 for a skipped one and 1 for its start.
  TutorialController::Log(3, level_);
  CloseSelf();
}

void UITutorialLevelVideoLayer::OnJumpClicked() {
  TutorialController::Log(2, level_);
  CloseSelf();
}

// ---------------------------------------------------------------- the lesson

void UITutorialLevelPlayingInstrutionLayer::OnEnter(const IntentPtr& intent) {
  UITutorialInterlude::OnEnter(intent);
  Tips->SetText(LanguageMgr::LanguageUI(fmt::format("UI_TutorialLevel_GamePlayTips_{}", level_)));
  SetPicture(Img, fmt::format("UI_Tutorial_Illustration_{}", level_));
  ClickeToContinue->SetActive(false);
  ClickeToContinueButton->interactable = false;
  constexpr float kFirstLook = 0.6f;
  // For the first 0.6 seconds the screen cannot be tapped away.
  Invoke("touch", kFirstLook, 0, [this] {
    ClickeToContinue->SetActive(true);
    ClickeToContinueButton->interactable = true;
  });
  // Closing by itself after 30 seconds skips OnClose, so position 6 is logged only for a real tap.
  Invoke("close", AUTO_SKIP_ENABLED_TIME, 0, [this] { CloseSelf(); });
  TutorialController::Log(5, level_);
}

void UITutorialLevelPlayingInstrutionLayer::OnClose() {
  TutorialController::Log(6, level_);
  CloseSelf();
}

void UITutorialLevelStateItem::Start() {
  const int current = Singleton<TutorialModel>::Ref().CurTutorialLevel();
  const auto show = [](const engine::Ref<engine::Object>& part, bool shown) {
    if (part) part->SetActive(shown);
  };
  // With act 2 current, lantern 1 shows Comleted, lantern 2 OnGoing and Highlight, and lantern 3
  // OnGoing and Normal. Parts are optional, hence the null check in show.
  show(OnGoing, Level >= current);
  show(Normal, Level > current);
  show(Highlight, Level == current);
  show(Comleted, Level < current);
  constexpr float kFade = 1, kAfterglow = 0.3f;
  if (ProgressImg) ProgressImg->CrossFade(Level < current ? kAfterglow : 1, kFade);
}

// ---------------------------------------------------------------- what an act has brought

void UITutorialLevelProfileBaseLayer::OnEnter(const IntentPtr& intent) {
  UITutorialInterlude::OnEnter(intent);
  // Has to be filled before InitUI, whose overrides build the screen from it.
  cards_ = intent->Extras().Get(CardDetailListKey);
  ClickeToContinue->SetActive(false);
  ClickeToContinueButton->interactable = false;
  InitUI();
  AudioMgr::PlayEffect("ItemGet");
  Invoke("touch", TOUCHABLE_INTERVAL, 0, [this] {
    ClickeToContinue->SetActive(true);
    ClickeToContinueButton->interactable = true;
  });
}

void UITutorialLevelProfileBaseLayer::OnClose() {
  TutorialController::Log(LogPosition(), LevelWon());
  CloseSelf();
}

void UITutorialLevelHeroProfileItem::Show(const CardDetail& hero) {
  if (!hero.cfgHero) return;
  SetPicture(Wall, fmt::format("SglPic_HeroSkinBG_{}", hero.id));
  SetPicture(Img, fmt::format("Hero_{}_Bust", hero.id));
  HeroTitle->SetText(hero.cfgHero->hero_name());
  static constexpr const char* kClasses[] = {"class.defense", "class.physic", "class.magic", "class.assist",
                                             "class.export"};
  // Types 1 to 5 map to entries 0 to 4, so type 3 takes class.magic; any other type leaves the
  // icon alone.
  if (hero.cfgHero->heroType >= 1 && hero.cfgHero->heroType <= 5)
    SetPicture(ClassIcon, kClasses[hero.cfgHero->heroType - 1]);
  const std::vector<int> skills = Cfg_Hero_JsonReader::GetOwerSkillIDList(hero.id, false);
  constexpr size_t kAfterStrike = 1;
  // Takes the second skill in the list. A hero with fewer than two keeps the skill texts and icon
  // as they were.
  const CardDetailPtr skill = skills.size() > kAfterStrike
                                  ? CreateSingleSkillCardDetail(hero.id, skills[kAfterStrike], 0, 0, 0)
                                  : nullptr;
  if (!skill) return;
  Skill->SetText(skill->name);
  std::string words = skill->desc;
  if (skill->cfgSkillDefine)
    for (const int id : skill->cfgSkillDefine->GetKeyWords())
      if (const auto* word = Cfg_KeyWord_JsonReader::GetConfig(id))
        words += "\n" + Format(LanguageMgr::LanguageUI("UI_TutorialLevel_Word"), word->name(), word->desc());
  SkillDesc->SetText(words);
  SetPicture(SkillIcon, skill->icon);
}

void UITutorialLevelHeroProfileLayer::InitUI() {
  if (cards_.empty()) return;
  // Decided before the insertion below, which raises the count from one to two.
  Known->SetActive(cards_.size() == 1);
  if (cards_.size() == 1)
    if (const CardDetailPtr first = CreateSingleCardDetail(TutorialController::kFirstHero, 0, -1, 0, 1))
      cards_.insert(cards_.begin(), first);
  // Only the two ends are shown: of three cards the middle one would not appear.
  Left->Show(*cards_.front());
  Right->Show(*cards_.back());
  if (cards_.back()->cfgHero)
    Headline->SetText(
        Format(LanguageMgr::LanguageUI("UI_TutorialLevel_Wakes"), cards_.back()->cfgHero->hero_name1()));
  constexpr float kHalf = 780, kSlide = 0.26f;
  for (const auto& [half, from] : {std::pair{&Left->Object(), -kHalf}, {&Right->Object(), kHalf}}) {
    // The laid-out place is read first, then the half jumps 780 outwards and slides back to it. A
    // left half at x = -300 starts from -1080.
    const engine::Vec2 place = half->AnchoredPosition();
    half->SetAnchoredPosition({place.x + from, place.y});
    engine::MoveAnchoredTo(*half, place, kSlide);
  }
}

void UITutorialLevelItemProfileLayer::InitUI() {
  constexpr float kScale = 1.28f, kBetween = 392;
  AssetBundleManager& assets = AssetBundleManager::Instance();
  for (size_t i = 0; i < cards_.size(); ++i) {
    engine::Object* made =
        assets.LoadPrefabNotPool(assets.FindPath("UI_Common_CardCell_Prefab"), LayoutTrans.Get());
    auto* cell = made ? made->Get<UICardDetailCell>() : nullptr;
    // A cell that fails to load leaves a gap, since positions follow the card's index.
    if (!cell) continue;
    made->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    // Centres the row: two cards stand at -196 and 196, three at -392, 0 and 392.
    made->SetAnchoredPosition(
        {kBetween * (static_cast<float>(i) - static_cast<float>(cards_.size() - 1) / 2), 0});
    made->SetLocalScale(kScale);
    cell->Init(cards_[i], false, false);
  }
}

}  // namespace Game
