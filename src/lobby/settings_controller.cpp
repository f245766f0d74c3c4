/*
 * Keeps the player's choices of picture, sound and language, and puts them into effect. The
 * getters ask engine::Settings, FmodComponent or LanguageMgr each time, so the object itself holds
 * just the fitted picture size and the chapters of the rules. Two events also act here without a
 * tap: coming back to the front sets the resolution again, and a regained connection repeats a
 * language refresh that has had no answer.
 */
#include "lobby/settings_controller.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/log.h"
#include "engine/services/settings.h"
#include "engine/window/window.h"
#include "foundation/after_event.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/battles/new_arena_model.h"
#include "model/people/moment_model.h"
#include "model/player/player_name_model.h"
#include "net/connection_events.h"
#include "net/login_controller.h"
#include "social/friend_controller.h"

namespace Game {

static const AfterEvent kSharpAgain(kInFrontAgain,
                                    [] { Singleton<SettingsController>::Ref().ResetResolution(); });

// The lists hold short codes, so the name is turned into its code before the search. A language
// that is not offered gives -1.
static int PlaceOf(const std::vector<std::string>& offered, const std::string& language) {
  const auto found = std::ranges::find(offered, LanguageMgr::GetLanguageShort(language));
  return found == offered.end() ? -1 : static_cast<int>(found - offered.begin());
}

int SettingsController::GetFps() const {
  // A stored 0 counts as never set, so the default takes its place.
  const int fps = engine::Settings::GetInt("MAXFPS", 0);
  return fps ? fps : Constant::FRAME_RATE_60;
}

void SettingsController::SetFps(int fps) {
  engine::Settings::SetInt("MAXFPS", fps);
  engine::Settings::Save();
  // Takes effect at once; the saved value alone would only be read by GetFps.
  engine::Pace().rate = fps;
}

float SettingsController::GetMusic() const {
  return FmodComponent::BgVolume();
}

void SettingsController::SetMusic(float musicVolume) {
  // There may be no AudioMgr, but the FMOD volume is set in either case, and that is the one
  // GetMusic reads back.
  if (AudioMgr* audio = AudioMgr::Instance()) audio->SetMusicVolume(musicVolume);
  FmodComponent::SetBgVolume(musicVolume);
}

float SettingsController::GetSound() const {
  return FmodComponent::AudioVolmue();
}

void SettingsController::SetSound(float effectVolmue) {
  if (AudioMgr* audio = AudioMgr::Instance()) audio->SetEffectVolmue(effectVolmue);
  FmodComponent::SetAudioVolmue(effectVolmue);
}

int SettingsController::GetLang() const {
  const LanguageMgr& languages = Singleton<LanguageMgr>::Ref();
  return PlaceOf(languages.SupportLangShot, languages.GetLanguage());
}

int SettingsController::GetVocalLang() const {
  const LanguageMgr& languages = Singleton<LanguageMgr>::Ref();
  return PlaceOf(languages.SupportVLangShot, languages.GetVocalLanguage());
}

static bool g_hears_anew = false;  // the answer may be lost with the line

/// What is kept of the server's words is in the language that was chosen before.
static void HearAnew() {
  // Raised before the request and lowered only by its reply. If the line breaks in between, it
  // stays up and kHearsAfterAll asks again.
  g_hears_anew = true;
  Singleton<PlayerNameModel>::Ref().Clear();
  NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  // The records already held go through their own parsers once more; one that has not come yet is
  // skipped.
  if (arena.ranking) arena.ParseRanking(*arena.ranking);
  if (arena.standard) arena.ParseStandard(*arena.standard);
  Singleton<FriendController>::Ref().OnReq1933(0, false, MomentModel::CircleType::WorldChannel,
                                               [] { g_hears_anew = false; });
}
static const AfterEvent kHearsAfterAll(kReconnected, [] {
  if (g_hears_anew) HearAnew();
});

void SettingsController::SetLang(const std::string& lang) {
  Singleton<LanguageMgr>::Ref().SetLanguage(lang);
  // The server is told of the language before HearAnew asks it for posts.
  Singleton<LoginController>::Ref().OnReq1010(lang);
  HearAnew();
}

void SettingsController::SetVocalLang(const std::string& lang) {
  Singleton<LanguageMgr>::Ref().SetVocalLanguage(lang);
}

float SettingsController::GetResolutionValue() const {
  const float value = engine::Settings::GetFloat("ResolutionKey", 1);
  // Less than half counts as no valid choice: 0.4 gives 1, 0.5 stays.
  return value < 0.5f ? 1 : value;
}

void SettingsController::SetResolutionValue(float value) {
  engine::Settings::SetFloat("ResolutionKey", value);
  engine::Settings::Save();
}

void SettingsController::ResetResolution() {
  if (scaleWidth == 0) {
    const engine::Vec2 screen = engine::DisplaySize(), design = Constant::DesignResolution;
    // Without a usable screen size scaleWidth stays 0, so the next call measures again.
    if (screen.x < 1 || screen.y < 1) return;
    if (Constant::ScreenResolutionOriginal == glm::ivec2(0)) Constant::ScreenResolutionOriginal = screen;
    const float wanted = design.x / design.y, aspect = screen.x / screen.y;
    // Keeps the screen's shape and covers the design size. With a design of 1000x500, a screen of
    // 3000x1000 gives 1500x500, and one of 1500x1000 gives 1000x666.
    const engine::Vec2 size = wanted < aspect ? engine::Vec2(std::floor(aspect * design.y), design.y)
                                              : engine::Vec2(design.x, std::floor(design.x / aspect));
    // A screen narrower than the fitted size is drawn at its own size, not enlarged.
    const engine::Vec2 drawn = size.x < screen.x ? size : screen;
    scaleWidth = static_cast<int>(drawn.x);
    scaleHeight = static_cast<int>(drawn.y);
    engine::LogInfo("ResetResolution ScreenResolution:{}, ScreenResolution:{}, s1:{}, s2:{}, contentScale:{}",
                    screen.x, screen.y, wanted, aspect, size.x / screen.x);
  }
  // Flips the lowest bit, so a width of 1500 becomes 1501 and then 1500 again.
  scaleWidth ^= 1;  // another size each time, so that the device takes notice
  const float factor = GetResolutionValue();
  engine::SetResolution({std::trunc(factor * scaleWidth), std::trunc(factor * scaleHeight)});
  MessageCenter::DispatchMessage(ResetResolutionEvent);
  engine::LogInfo("ResetResolution scaleWidth:{}, scaleHeight:{}, value:{}", scaleWidth, scaleHeight, factor);
}

void SettingsController::SetSettingRulesData(int num) {
  rules.clear();
  // Ids run from 0, and num of 0 leaves no chapters.
  for (int id = 0; id < num; ++id) rules.push_back({id, id == 0});
}

void SettingsController::RefreshSettingRulesStatus(int id) {
  // Opening one closes the others; an unknown id closes them all.
  for (SettingRules& rule : rules) rule.isSelected = rule.id == id;
}

}  // namespace Game
