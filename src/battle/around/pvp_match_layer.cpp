/*
 * Runs the waiting screen while a rival is sought. OnEnter fills in the mode and the player, then
 * starts two endless routines: one counts seconds and changes the tips, the other parades heroes
 * as possible rivals. Leaving takes two steps: CloseMatchLayer stops both routines and sends the
 * cancel request, and OnMatchingEvent closes the screen once the answer says that no battle was
 * found. A reconnect closes it without that wait.
 */
#include "battle/around/pvp_match_layer.h"

#include <random>

#include "battle/core/stage.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/settings_tables.h"
#include "engine/core/log.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "model/battles/requests.h"
#include "model/cards/card_model.h"
#include "model/player/player_model.h"
#include "model/player/reports.h"
#include "ui/parts/ui_sounds.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(PvpMatchLayer)

namespace {

/// What his friends see; None: nothing new.
Constant::EnumGameModelType ModeOf(PVP::BattleType type) {
  switch (type) {
    case PVP::BattleType::Training:
    case PVP::BattleType::Standard:
      return Constant::EnumGameModelType::StandardModeMatch;
    case PVP::BattleType::Peak:
      return Constant::EnumGameModelType::ArenaMatch;
    case PVP::BattleType::Ranking:
      return Constant::EnumGameModelType::RankMatch;
    default:
      return Constant::EnumGameModelType::None;
  }
}

const char* TitleOf(PVP::BattleType type) {
  switch (type) {
    case PVP::BattleType::Peak:
      return "UI_BattleType_Info3";
    case PVP::BattleType::Ranking:
      return "UI_BattleType_Info4";
    case PVP::BattleType::Standard:
      return "UI_BattleType_Info2";
    default:
      return "UI_BattleType_Info1";
  }
}

int Random(int from, int to) {
  // Seeded once, on the first call; tips and rivals draw from the same sequence.
  static std::minstd_rand random{std::random_device{}()};
  return std::uniform_int_distribution(from, to)(random);
}

void ShowBust(engine::Image& image, const Cfg_Hero_JsonData* hero, int skinID = 0) {
  // Without a hero the image keeps the picture it had.
  if (hero)
    image.sprite = UITools::LoadObject<engine::Sprite>(InMood(hero->GetPeakPortrait(skinID), Mood::Striking));
}

}  // namespace

void PvpMatchLayer::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  if (ImgBg) ImgBg->sprite = UITools::LoadObject<engine::Sprite>(LoadConfigMgr::GetResourceCode(ImgBgPath));
  battleType_ = static_cast<PVP::BattleType>(intent->Extras().Get(PVP::ScreenStage::kBattleType));
  const auto mode = ModeOf(battleType_);
  if (mode != Constant::EnumGameModelType::None) ReportDoing(mode);

  const PlayerModel& player = Singleton<PlayerModel>::Ref();
  TextMode->SetText(LanguageMgr::LanguageUI(TitleOf(battleType_)));
  TextName->SetText(player.AccountInfo.nickname);
  const CardModel::Card mine = Singleton<CardModel>::Ref().GetBaseCard(player.BaseInfo.favouriteCardId);
  // The cast gives null for a missing card as well as for one that is no hero; the bust is then
  // left alone.
  if (const auto* hero = dynamic_cast<const HeroCard*>(mine.get()))
    ShowBust(*MyBust, hero->cfg, hero->activeSkinID);

  SetTime(leftTime_);
  FmodComponent::StopBGM();
  FmodComponent::PlayBGMByKey("MatchLoop");
  // Both handles are kept because the routines never end by themselves; CloseMatchLayer stops
  // them.
  timer_ = Run(ShowTimer());
  rivals_ = Run(ShowRivals());
}

void PvpMatchLayer::OnApplicationPause(bool paused) {
  // Sending the app to the background cancels the search just as the button does.
  if (paused) OnClickClose();
}

engine::Routine PvpMatchLayer::ShowTimer() {
  for (;;) {
    // Runs before the count goes up, so tips and clock see the same second: with the default of 5,
    // a tip comes at 0, 5, 10 and so on.
    SetTips();
    SetTime(leftTime_++);
    co_await engine::Seconds(1);
  }
}

engine::Routine PvpMatchLayer::ShowRivals() {
  const auto& heroes = Cfg_Hero_JsonReader::DataInFile();
  if (heroes.empty()) co_return;
  // They come up from behind the ledge, and duck again.
  constexpr float kUp = 0.25f, kStay = 0.8f, kDown = 0.15f;
  const engine::Ref rival = RivalBust->Object();
  // Read before the first move, while the bust still stands where the prefab put it. The hidden
  // place is one bust height lower.
  const float home = rival->AnchoredPosition().y, hidden = home - rival->Size().y;
  for (int index = Random(0, 1000);; ++index) {
    // Starts at a random hero and goes on in table order, wrapping at the end: with 30 heroes,
    // index 42 shows the one at 12.
    auto hero = Cfg_Hero_JsonReader::DataInFile().begin() + index % static_cast<int>(heroes.size());
    ShowBust(*RivalBust, &hero->second);
    rival->SetAnchoredPosition({rival->AnchoredPosition().x, hidden});
    engine::MoveAnchoredTo(*rival, engine::Axis::Y, home, kUp);
    // Waits for the rise as well as the stay, so the way down starts only after the way up is
    // over. One rival takes 0.25 + 0.8 + 0.15 = 1.2 seconds.
    co_await engine::Seconds(kUp + kStay);
    engine::MoveAnchoredTo(*rival, engine::Axis::Y, hidden, kDown).SetEase(engine::Ease::InQuad);
    co_await engine::Seconds(kDown);
  }
}

void PvpMatchLayer::SetTime(int time) {
  TextTime->SetText(Format(LanguageMgr::LanguageUI("pvp_match_time"), time));
}

void PvpMatchLayer::SetTips() {
  // The first test also keeps a zero interval from reaching the modulo.
  if (UpdateTipsTime > 0 && leftTime_ % UpdateTipsTime == 0) TextTips->SetText(GetLoadingTips());
}

std::string PvpMatchLayer::GetLoadingTips() {
  const int count = static_cast<int>(Cfg_LoadingTips_JsonReader::DataInFile().size());
  // An empty table must not reach Random, as a range from 1 to 0 is invalid. Ids are taken to run
  // from 1 to the count; one that isn't found gives an empty tip.
  const auto* tip = count ? Cfg_LoadingTips_JsonReader::GetConfig(Random(1, count)) : nullptr;
  return tip ? std::string(tip->info()) : std::string();
}

void PvpMatchLayer::OnClickClose() {
  TextButtonName->SetText(LanguageMgr::LanguageUI("UI_Lobby_Match_Prefab_3"));
  // Everything is silenced before the click is played; the other way round the click would be cut
  // off too.
  FmodComponent::StopAllAudio();
  AudioMgr::PlayEffect(UIPlaySound::NameOf(UIPlaySound::Btn004));
  CloseMatchLayer();
}

void PvpMatchLayer::CloseMatchLayer() {
  timer_.Stop();
  rivals_.Stop();
  SearchRival(NewArenaModel::MatchType::CancelMatch, battleType_);
  FmodComponent::PlayBGMByKey("UxMain");
}

void PvpMatchLayer::OnMatchingEvent(int itype, int, bool haveBattle) {
  // Answers to other requests pass by here without effect.
  if (itype != static_cast<int>(NewArenaModel::MatchType::CancelMatch)) return;
  engine::LogUsual("OnMatchingEvent itype:{}, haveBattle:{}", itype, haveBattle);
  if (!haveBattle) CloseSelf();  // else the battle that was found begins
}

void PvpMatchLayer::OnRspReconn() {
  // Here the screen doesn't wait for the answer to the cancel request, which is still sent.
  CloseSelf();
  CloseMatchLayer();
}

}  // namespace Game
