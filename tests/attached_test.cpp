#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <regex>
#include <set>
#include <sstream>
#include <string>
#include <string_view>

#include "engine/core/describe.h"

namespace {

/// What the pattern finds first in the files of these kinds.
std::set<std::string> Find(const std::string& folder, const std::set<std::string>& kinds,
                           const char* pattern) {
  const std::regex wanted(pattern);
  std::set<std::string> names;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (!kinds.contains(entry.path().extension())) continue;
    std::ifstream file(entry.path());
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    for (std::sregex_iterator found(text.begin(), text.end(), wanted), end; found != end; ++found)
      names.insert((*found)[1]);
  }
  return names;
}

// What nothing attaches never runs: it was forgotten, or it waits for templates that an update may bring.
TEST(Components, AreAttachedOrWait) {
  constexpr std::string_view kWaiting[] = {
      // clips and timelines of a template's own
      "AniSpeed AnimatorControllerAudio AnimatorControllerMaterial BattleTimeScale DelayPlay "
      "SpriteFrameAnimation",
      "TimelinePlayer UIAnimationEvent UICommonAnimationEvent UIPlayLayerBGM",
      // props of the world, where ours has sprites and particles
      "CameraPlatformAdapt CollisionListener ImageRect ImageRectColor LineRenderer MeshRenderSortingOrder",
      "RenderTextureShower TrailEx UIEventHandler UIParticleSystemEvent VfxStretchedBillboardFlip",
      // another stage than the theatre
      "BaseLoadingUI BattleLoadingScene BattleRoleTempModel GameActorPos PVPDescTipLayer PVPSceneLayout",
      // a language with pictures or letters of its own
      "AutoChangeTextFontByLang ChangeTextFont LanguageImageTools LanguageSkinnedMeshRendererlTools",
      "LanguageTextProTool NonBreakingSpaceTextComponent",
      // ours use what the widgets can do: best_fit_min, Toggle, room, UIGeneralTabEntry
      "AutoAdjustFontSize IgnoreAutoScaleText SwitchButton ToggleButton ToggleButtonGroup ToggleLabelColor",
      "UILobbyTabEntry UIPVPTabEntry UIResolutionAdapt UITextTabEntry",
      // no screen has a place for them
      "CommonDialogLayer RankSeasonAwardInfo RinkRewardInfo SurrenderLayer SystemOpen ToastState",
      "UICommonAwardIcon UILobbyPeakTicketItem UIPeakStageIcon",
      // dialogs of scripts, and services of the publisher
      "LuaBaseDialogLayer QBSDK3BridgeCallback UILog",
  };
  // Whole words of the templates, and what source files make or attach by themselves.
  std::set<std::string> attached = Find("assets/HotRes", {".prefab", ".theme", ".anim"}, R"((\w+))"), waiting;
  attached.merge(Find("src", {".h", ".cpp"}, R"((?:Add|GetOrAdd)<(?:\w+::)*(\w+)>)"));
  // Not the tests'.
  const std::set<std::string> ours = Find("src", {".cpp"}, R"(DESCRIBED\((?:\w+::)*(\w+)\))");
  for (const std::string_view line : kWaiting) {
    std::istringstream names{std::string(line)};
    for (std::string name; names >> name;) waiting.insert(name);
  }
  for (const engine::ClassInfo* type : engine::AllClasses())
    if (type->base) attached.insert(std::string(type->base->name));
  for (const engine::ClassInfo* type : engine::AllClasses()) {
    const std::string name(type->name);
    if (type->create && ours.contains(name))
      EXPECT_NE(attached.contains(name), waiting.erase(name) > 0)
          << name << (attached.contains(name) ? " no longer waits" : " is attached to nothing");
  }
  for (const std::string& name : waiting) ADD_FAILURE() << "there is no " << name;
}

/// It is the share of their speed that they lose in a second.
TEST(Particles, AreNotSlowedDownToAStandstill) {
  for (const std::string& drag : Find("assets/HotRes", {".prefab"}, R"(\bdrag="([^"]+))"))
    EXPECT_LT(std::stof(drag), 1);
}

}  // namespace
