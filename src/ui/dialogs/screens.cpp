/*
 * Answers the Screens interface with the layer stack: questions become dialog layers, places
 * become scenes, and the rest is passed to LayerManager, ToastManage and UITools. Every question
 * gets a number, and asked_ maps that number to a weak reference to the intent of its dialog. The
 * answer callbacks, the delayed showing and Close all go through this map, so a question that is
 * settled before its dialog appears is not shown any more. One static instance registers itself
 * while the program's statics are initialised.
 */
#include "foundation/screens.h"

#include <map>

#include "foundation/running_battle.h"
#include "foundation/singleton.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"

// What the lower floors ask for.

namespace Game {
namespace {

class GameScreens final : public Screens {
 public:
  void Tell(const std::string& words) override { ToastManage::MakeUIText(words); }

  int Ask(Question question) override {
    using Kind = Question::Kind;
    using Rank = Question::Rank;
    // A kind that is neither Alert nor Confirm gets the maintenance dialog.
    const LayerType& type = question.kind == Kind::Alert     ? LayerType::AlertDialogLayer
                            : question.kind == Kind::Confirm ? LayerType::ConfirmDialogLayer
                                                             : LayerType::MaintainDialogLayer;
    // must_answer picks the variant without TapOutside: a confirm that must be answered is
    // LayerKind::Dialog, an alert that need not be is PopUpTapOutside.
    const int actions = question.kind == Kind::Confirm
                            ? question.must_answer ? LayerKind::Dialog : LayerKind::DialogTapOutside
                        : question.must_answer ? LayerKind::PopUp
                                               : LayerKind::PopUpTapOutside;
    // Raised before use, so numbers start at 1 and 0 stays free to mean that no question stands.
    const int number = ++last_;
    const Action yes = Answer(number, std::move(question.yes)), no = Answer(number, std::move(question.no));
    // yes goes in under two keys because UITools passes kCallback to alert and maintenance dialogs
    // but kCallbackOK to confirm dialogs; one bundle thus serves all three types.
    const IntentPtr intent = Intent::Make(type, actions,
                                          Bundle()
                                              .Put(DialogExtra::kMsg, question.words)
                                              .Put(DialogExtra::kTitle, question.title)
                                              .Put(DialogExtra::kButtonText, question.button)
                                              .Put(DialogExtra::kImg, question.picture)
                                              .Put(DialogExtra::kUrl, question.address)
                                              .Put(DialogExtra::kCallback, yes)
                                              .Put(DialogExtra::kCallbackOK, yes)
                                              .Put(DialogExtra::kCallbackCancel, no));
    if (question.rank == Rank::OnTop) intent->SetBaseOrderIndex(Intent::lAYER_ORDER_INDEX_TOP1 + 1);
    // Intents that nobody holds any longer leave expired entries behind, which are swept out here
    // before a new one is added.
    std::erase_if(asked_, [](const auto& entry) { return entry.second.expired(); });
    // Entered before the callback below is handed over, since that looks the number up and gives
    // up without it, even if it runs at once.
    asked_[number] = intent;
    // The callback holds the intent itself, which keeps the weak entry alive while the question
    // waits for a scene. Only a question of Rank::Waits leaves an open dialog of its type alone.
    GameSceneManager::Instance().WhenSceneStands(
        [this, number, intent, replaces = question.rank != Rank::Waits] {
          if (!Find(number)) return;  // it has been settled meanwhile
          if (replaces) LayerManager::Close(intent->LayerType);
          if (!LayerManager::ShowLayer(intent)) asked_.erase(number);
        });
    // Zero tells the caller that the question was refused or settled already; one still waiting
    // for its scene returns its number.
    return Find(number) ? number : 0;
  }
  // The entry goes first, so a question whose layer has not been shown yet finds nothing under its
  // number and stays away.
  void Close(int question) override {
    const IntentPtr asked = Find(question);
    asked_.erase(question);
    LayerManager::CloseOwnLayer(asked);
  }
  bool IsAsking() override { return LayerManager::IsOpen(LayerType::ConfirmDialogLayer) || AlertIsOpen(); }
  bool AlertIsOpen() override { return LayerManager::IsOpen(LayerType::AlertDialogLayer); }
  bool AlertIsOnTop() override {
    const IntentPtr top = LayerManager::GetCurLayerIntent();
    return top && top->LayerType.SameName(LayerType::AlertDialogLayer);
  }

  Place Where() override {
    const SceneType& scene = GameSceneManager::Instance().CurSceneType();
    // The first pair is spelled out so that the element type of the list can be deduced from it. A
    // scene outside this table counts as Place::Other.
    for (const auto& [place, type] : {std::pair(Place::Login, &SceneType::LoginScene),
                                      {Place::Loading, &SceneType::LoadingScene},
                                      {Place::Upgrade, &SceneType::UpgradeScene},
                                      {Place::Obb, &SceneType::ObbScene},
                                      {Place::Home, &SceneType::HomeScene},
                                      {Place::Battle, &SceneType::PVPScene}})
      if (scene == *type) return place;
    return Place::Other;
  }
  void Leave() override {
    RunningBattle::Get().Leave();
    LayerManager::GetInstance().ClearSceneData();
  }
  // Loading, Battle and Other match no branch, so asking for them changes nothing.
  void Go(Place place) override {
    GameSceneManager& scenes = GameSceneManager::Instance();
    if (place == Place::Login) scenes.EnterLoginScene(true);
    if (place == Place::Upgrade) scenes.EnterUpgradeScene();
    if (place == Place::Obb) scenes.EnterObbScene();
    if (place == Place::Home) scenes.EnterHomeScene(true);
  }
  bool GoBack() override { return LayerManager::GoBack(); }
  // Hands back the engine object of the layer, or null when no layer was shown.
  engine::Object* Open(std::string_view name, const Extras& extras, bool tap_closes) override {
    Bundle bundle;
    for (const auto& [key, value] : extras) bundle.PutObject(key, value);
    BaseLayer* layer = LayerManager::GetInstance().ShowLayerObj(Intent::Make(
        TypeOf(name), tap_closes ? LayerKind::PopUpTapOutside : LayerKind::PopUp, std::move(bundle)));
    return layer ? &layer->Object() : nullptr;
  }
  void Close(std::string_view name) override { LayerManager::Close(TypeOf(name)); }
  void CloseDownTo(std::string_view name) override { LayerManager::CloseDownTo(TypeOf(name)); }
  void CloseTop() override { LayerManager::CloseLayer(); }
  void Redraw() override { LayerManager::RefreshAllLayer(); }

  void HideLoading() override { UITools::HideCommonLoadingIcon(); }
  bool IsLoading() override { return UITools::IsCommonLoadingIcon(); }
  void ShowWeakSignal(bool shows) override {
    shows ? UITools::ShowCommonWeakNetError() : UITools::HideCommonWeakNetError();
  }
  void ShowReconnecting(int tries_left) override { UITools::ShowReConnectDialog(tries_left); }
  // The reconnect dialog of UITools is the EmptyDialogLayer type.
  void HideReconnecting() override { LayerManager::Close(LayerType::EmptyDialogLayer); }

 private:
  // A listed name gives the registered type; an unknown one gives a type made from the name alone.
  static LayerType TypeOf(std::string_view name) {
    for (const LayerType* type : LayerType::All())
      if (type->Name() == name) return *type;
    return LayerType(std::string(name));
  }
  // Null both for a number that is not in the map and for an intent that is gone.
  IntentPtr Find(int question) const {
    const auto found = asked_.find(question);
    return found == asked_.end() ? nullptr : found->second.lock();
  }
  // The wrapper is made for an empty action too, so a button without one still settles its
  // question.
  Action Answer(int question, Action chosen) {
    return [this, question, chosen = std::move(chosen)] {
      Close(question);  // before the next one, which it would keep out
      if (chosen) chosen();
    };
  }

  int last_ = 0;
  std::map<int, std::weak_ptr<Intent>> asked_;
};

// The initialiser runs for its effect, which is to build the instance and register it.
const bool kAnswers = [] {
  static GameScreens screens;
  Screens::AnsweredBy(&screens);
  return true;
}();

}  // namespace
}  // namespace Game
