// Opens the layers and scenes that the battle's core asks for.

#include <array>
#include <memory>
#include <string_view>
#include <utility>

#include "battle/control/choice_dialogs.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/perform/pvp_fight_root.h"
#include "battle/perform/pvp_scene.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/player/teacher.h"
#include "net/login_controller.h"
#include "publisher/game_recorder_manager.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

using PVP::Screen;

constexpr int kOverTheHand = Intent::ACTION_TOUCH_NONE | Intent::ACTION_BG_NONE | Intent::ACTION_ANIM_NONE;
/// The taps go on to the heroes: see PvpRoleClick.
constexpr int kTarget = Intent::ACTION_TOUCH_BLOCK | Intent::ACTION_BG_GRAY | Intent::ACTION_ANIM_NONE;
constexpr int kResult = Intent::ACTION_ANIM_NONE | Intent::ACTION_TOUCH_BLOCK;

struct Row {
  Screen screen;
  // A function and not a reference, so that the table can be constexpr and the layer type is read
  // only when a screen is looked up.
  const LayerType& (*type)();
  int actions;
};
#define LAYER(name) []() -> const LayerType& { return LayerType::name; }

// Find takes the first row that matches. ChooseCard and ChooseCardNoButton share a layer type, so
// closing either one closes whichever of them is open.
constexpr Row kScreens[] = {
    {Screen::MainLayer, LAYER(UIBattleMainLayer), LayerKind::RootScreen | Intent::ACTION_TOUCH_NONE},
    {Screen::StatusHelp, LAYER(UIBattleStatusHelpLayer), LayerKind::PopUpTapOutside},
    {Screen::CardHistory, LAYER(UIBattleCardHistoryLayer), LayerKind::PopUpTapOutside},
    {Screen::SuperSkillCard, LAYER(PvpSuperSkillCardLayer), LayerKind::DialogTapOutside},
    {Screen::FightLog, LAYER(FightLogLayer), LayerKind::Dialog},
    {Screen::WatcherList, LAYER(UIBattleWatcherListLayer),
     Intent::ACTION_ANIM_NONE | Intent::ACTION_TOUCH_CLOSE},
    {Screen::ResultRank, LAYER(UIBattleResultRankLayer), kResult},
    {Screen::ResultInfo, LAYER(UIBattleResultInfoLayer), kResult | Intent::ACTION_MASK_ALL},
    {Screen::Result, LAYER(Ux_Battle_ResultLayer_Prefab), kResult | Intent::ACTION_BG_GRAY},
    {Screen::InitCard, LAYER(InitCardDialogLayer), kOverTheHand},
    {Screen::HardBattle, LAYER(HardBattleDialogLayer), kOverTheHand},
    {Screen::ChooseCard, LAYER(ChooseCardDialogLayer), kOverTheHand},
    {Screen::ChooseCardNoButton, LAYER(ChooseCardDialogLayer),
     Intent::ACTION_TOUCH_NONE | Intent::ACTION_BG_GRAY | Intent::ACTION_ANIM_NONE},
    {Screen::SuperSkill, LAYER(UIBattleSuperSkillDialogLayer), kTarget},
    {Screen::DirectivitySkill, LAYER(UIBattleDirectivitySkillDialogLayer), kTarget},
};

#undef LAYER

class BattleScreens final : public PVP::ScreenStage {
 public:
  void Show(Screen screen, Extras extras) override {
    // A watcher hears of the opening hand twice: from the snapshot, and from what follows it.
    if (screen == Screen::InitCard && LayerManager::IsOpen(Find(screen).type())) return;
    // Has to come before ShowLayer: it closes from the top layer down, and the new layer would
    // then be the top one.
    if (screen == Screen::InitCard || screen == Screen::ChooseCard) CloseWhatHeReads();
    Bundle bundle;
    // The values are moved into the bundle, so nothing below may read extras again.
    for (auto& [key, value] : extras) bundle.PutObject(key, std::move(value));
    // Both card choices open the same layer; this flag tells it which of the two was asked for.
    if (screen == Screen::ChooseCard) bundle.Put(ChooseCardDialogLayer::kIsHideButton, false);
    if (screen == Screen::ChooseCardNoButton) bundle.Put(ChooseCardDialogLayer::kIsHideButton, true);
    const Row& row = Find(screen);
    LayerManager::ShowLayer(row.type(), row.actions, bundle);
    // The scene, its fight root and the PvpFightRoot on it may each be missing; the result layer
    // is then shown without the bow.
    PvpScene* scene = screen == Screen::Result ? PvpScene::Instance() : nullptr;
    if (auto* heroes = scene && scene->fightRoot ? scene->fightRoot->Get<PvpFightRoot>() : nullptr)
      heroes->TakeABow(Battle().battleResult.IsWin);
    if (screen == Screen::ResultInfo) GameRecorderManager::Instance().StopAutoRecorder();
  }

  void Close(Screen screen, bool justThis) override {
    const LayerType& type = Find(screen).type();
    // CloseDownTo is meant for a layer that is open, so a second Close of the same screen ends
    // here and leaves the other layers alone.
    if (!LayerManager::IsOpen(type)) return;
    if (justThis)
      LayerManager::Close(type);
    else
      LayerManager::CloseDownTo(type);
  }

  // Says no while an entry is under way, even if the current scene already has the right type,
  // because entry_ expires only when the loading is over or given up.
  bool IsBattleScene() override {
    return entry_.expired() && GameSceneManager::Instance().CurSceneType() == SceneType::PVPScene;
  }

  bool IsPeakMainLayer() override {
    return LayerManager::IsOpen(LayerType::UI_Lobby_Peak_MainLayer_Prefab);  // whatever he reads above it
  }

  void EnterBattleScene(bool showVs, bool storeLayers, PVP::Preloads preloads, PVP::Once loaded) override {
    // Stored before the check below, so a second call during the loading replaces the callback of
    // the first: when the scene arrives, only the latest one runs.
    entered_ = std::move(loaded);
    if (!entry_.expired())
      return;  // the connection was lost on the way: the scene that comes is the right one
    // The number itself has no meaning; what counts is who owns it. After this method returns that
    // is the callback below, so entry_ expires even if the callback is thrown away without being
    // run, and a new entry can begin.
    const auto entry = std::make_shared<int>();
    entry_ = entry;
    GameSceneManager& scenes = GameSceneManager::Instance();
    scenes.AddPreLoadAssetBund(preloads.bundles);
    scenes.AddPreLoadRecyclePrefab(preloads.recyclePrefabs);
    scenes.AddPreLoadAsset(preloads.assets);
    scenes.AddPreLoadPrefab(preloads.prefabs);
    scenes.EnterBattleScene(true, showVs, storeLayers, [this, entry] {
      // The running callback still owns the number, so entry_ has to be reset by hand. Otherwise
      // IsBattleScene would still say no to the code that is called next, and a new entry from
      // there would be taken for a repeated one.
      entry_.reset();
      // Emptied before it is called, so that a callback which itself enters a battle scene can
      // store its successor without losing it on return.
      std::exchange(entered_, {})();
    });
  }

  void EnterHomeScene() override { GameSceneManager::Instance().EnterHomeScene(true); }

  void CloseLayerBeforeEnterBattle(PVP::BattleType type) override {
    LayerManager::CloseLayerData(Intent::Make(LayerType::Ux_PVP_Match_Prefab));
    if (type == PVP::BattleType::Peak)
      LayerManager::CloseLayerData(Intent::Make(LayerType::UI_Lobby_Peak_MainLayer_Prefab));
  }

  void ShowLesson(PVP::Once next) override { Teacher::Get().BeginLevel(std::move(next)); }

  void ShowToast(const std::string& text) override { ToastManage::MakeUIText(text); }
  void ShowAlert(const std::string& text) override { UITools::ShowDialog(text); }

  void ShowReloginAlert() override {
    UITools::ShowAlertBlock(LanguageMgr::Language("system_4"), [] {
      LayerManager::Close(LayerType::AlertDialogLayer);
      Singleton<LoginController>::Ref().ClearData();
    });
  }

 private:
  /// The menu and the like would lie between the cards that are offered and what asks about them.
  static void CloseWhatHeReads() {
    // Asks for the top layer again on each round and stops at the first that lacks
    // ACTION_TOUCH_CLOSE, or when none is left. A readable layer below such a one stays open. The
    // loop ends only because CloseOwnLayer takes the layer off the top.
    for (IntentPtr top;
         (top = LayerManager::GetCurLayerIntent()) && top->CheckAction(Intent::ACTION_TOUCH_CLOSE);)
      LayerManager::CloseOwnLayer(top);
  }

  static const Row& Find(Screen screen) {
    for (const Row& row : kScreens)
      if (row.screen == screen) return row;
    // A screen without a row is treated as MainLayer, so Show would open that one and Close would
    // close it. A new Screen value needs its own row.
    return kScreens[0];
  }

  std::weak_ptr<int> entry_;  // alive while the battle scene is on its way
  // The callback of the latest EnterBattleScene; empty again once it has been run.
  PVP::Once entered_;
};

// The object has to outlive any loading under way, because the callback in EnterBattleScene holds
// a bare this.
const PVP::OnStage<PVP::ScreenStage> kScreensOnStage(std::make_unique<BattleScreens>());

}  // namespace

}  // namespace Game
