// How the screens of the tutorial are shown for their pictures.

#include "cards/lineup/team_lineup_controller.h"
#include "engine/core/world.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/player/tutorial_model.h"
#include "shop/draws/draw_cards_layer.h"
#include "tasks/story_controller.h"
#include "tasks/tutorial_controller.h"
#include "tasks/tutorial_field_items.h"
#include "tasks/ui_tutorial_level_first_card_layer.h"
#include "tasks/ui_tutorial_level_prelude_task_layer.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/sample_words.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

// Loads both bundles before it hands out the controller. The real steps name these bundles to
// EnterCommonScene; the pictures open their layers directly and so have to load them here.
TutorialController& SampleTutorial() {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_tutoriallevel.bundle");
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_separated.bundle");
  return Singleton<TutorialController>::Ref();
}

// Uses the same arguments after the id as TutorialController::Company. Nothing is filtered out
// here, so the first id at least must name a real card: the profile screen reads the kind of the
// whole list from it.
TutorialController::Cards CardsOf(std::initializer_list<int> ids) {
  TutorialController::Cards cards;
  for (const int id : ids) cards.push_back(CreateSingleCardDetail(id, 0, -1, 0, 1));
  return cards;
}
// One call shows one kind of card, since the first card picks the screen: 2001 and 2002 share a
// screen, but a hero among them would not get his own. The empty callback means that closing leads
// nowhere.
void Won(std::initializer_list<int> ids) {
  SampleTutorial().ShowClassifiedCardProfileLayer(CardsOf(ids), {});
}

/// As somebody who has come to this act.
void StandIn(int level) {
  // Clears the shared progress first, so that no acts are left over from an earlier picture, then
  // adds 1 up to `level`: 3 gives the acts 1, 2 and 3, and 0 leaves none.
  TutorialModel& model = Singleton<TutorialModel>::Ref();
  model.Clear();
  for (int act = 1; act <= level; ++act)
    model.Add(std::make_shared<TutorialModel::Tutorial>(TutorialModel::Tutorial{.id = act}));
}

using Hint = TutorialController::TutorialType;

/// In the lineup editor.
void Explain(Hint hint, const char* panel) {
  // The editor has to be open before the hint, because the panel is looked up in the world by its
  // name. The light keeps its radius of 0, which puts a frame round the whole panel.
  TeamLineupController::ShowTeamLineupMainLayer(TeamLineupModel::kOrdinary, "");
  SampleTutorial().TriggerTutorial(hint, {.lights = {{engine::World::Get().Find(panel)}}});
}

/// After the owl's welcome; `seconds`: until the card is turned over.
void TurnFirstCard(float seconds) {
  SampleTutorial().ShowUIFirstCardLayer({});
  auto* layer =
      LayerManager::GetLayer<UITutorialLevelFirstCardLayer>(LayerType::UI_TutorialLevel_FirstCard_Prefab);
  // The layer is used without a test, so it must have opened in the call above. Start is clicked
  // before the turning is scheduled.
  layer->OnStartClicked();
  // The click on the card is delayed, not made at once: with 1 it comes a second later, with 100
  // the card stays covered long enough for a picture of it.
  layer->Invoke("turn", seconds, 0,
                [layer] { layer->Object().GetBelow<UIDrawCardItem>()->OnDrawCardClicked(); });
}

/// Words with an arrow on each side, in both styles.
void ShowArrows() {
  for (int side = 1; side <= 4; ++side) {
    // The side serves as alignment and as direction alike, and also sets the place: x runs through
    // -450, -150, 150 and 450 for the sides 1 to 4.
    const TutorialArrowedTextField field{.TextField = {.Content = SampleWords("在那边", "Over there"),
                                                       .Position = {-450.f + 300 * (side - 1), 100}},
                                         .ArrowAlignment = static_cast<ArrowAlignment>(side),
                                         .ArrowDirection = static_cast<ArrowDirection>(side)};
    // A copy that differs in height alone, so the second style stands 200 below the first with the
    // same words and arrow.
    TutorialArrowedTextField below = field;
    below.TextField.Position.y = -100;
    engine::Object& canvas = *LayerManager::GetInstance().GetRootCanvas();
    CreateTutorialField<UITutorialArrowStyle1TextFieldItem>(field, canvas);
    CreateTutorialField<UITutorialArrowStyle2TextFieldItem>(below, canvas);
  }
}

// Pairs the name of each picture with what brings it about. Entries that build on another picture
// look it up when they run, not while this table is made, so the tables may come into being in any
// order. The name looked up must exist, as the result of the search is used directly.
const ShotOf kTutorial(
    {
        {"UI_TutorialLevel_Video_Prefab", [] { SampleTutorial().ShowUIVideoLayer(1, {}); }},
        {"UI_TutorialLevel_Playing_Instrution_Prefab",
         [] { SampleTutorial().ShowPlayingInstrutionLayer(2, {}); }},
        {"UI_TutorialLevel_Hero_Profile_02_Prefab", [] { Won({1004}); }},
        {"UI_TutorialLevel_Equip_Profile_Prefab", [] { Won({2001, 2002}); }},
        {"UI_TutorialLevel_Item_Profile_Prefab", [] { Won({3001, 3002}); }},
        {"UI_TutorialLevel_Prelude_Task_Prefab",
         [] {
           StandIn(3);
           SampleTutorial().ShowUIPreludeTaskLayer();
         }},
        {"tutorial.map.first",
         [] {
           StandIn(1);
           SampleTutorial().ShowUIPreludeTaskLayer();
         }},
        {"UI_TutorialLevel_Reward_Prefab",
         [] { SampleTutorial().ShowUIRewardLayer(CardsOf({1004, 1003, 2001, 3001, 3002})); }},
        {"UI_TutorialLevel_FirstCard_Prefab", [] { SampleTutorial().ShowUIFirstCardLayer({}); }},
        {"tutorial.first_card", [] { TurnFirstCard(100); }},
        {"tutorial.first_card.drawn", [] { TurnFirstCard(1); }},
        {"UI_Tutorial_Victory_Prefab", [] { SampleTutorial().ShowVictoryLayer(1); }},
        {"tutorial.arrows", &ShowArrows},
        {"battle.hint.suns",
         [] {
           ShotOf::All().find("battle.angry")->second.open();
           SampleTutorial().CheckTriggerAvailableSuperSkillTutorial();
         }},
        {"battle.hint.colours",
         [] {
           ShotOf::All().find("UI_Battle_MainLayer_Prefab")->second.open();
           // Lets the world move on between opening the battle and asking for the hint, so that
           // the hint meets a battle that has already run a little.
           engine::World::Get().Step(1);
           SampleTutorial().CheckTriggerColoredCardsTutorial();
         }},
        {"battle.hint.card",
         [] {
           ShotOf::All().find("UI_Battle_MainLayer_Prefab")->second.open();
           engine::World::Get().Step(1);
           SampleTutorial().SuggestCard();
         }},
        {"battle.hint.fury",
         [] {
           ShotOf::All().find("battle.fury")->second.open();
           SampleTutorial().CheckTriggerBuffTutorial();
         }},
        {"tutorial.idle",
         [] {
           ShotOf::All().find("lobby.standard")->second.open();
           SampleTutorial().TriggerTutorial(Hint::Idle);
         }},
        {"tutorial.lineup", [] { Explain(Hint::Lineup, "LineupPanel"); }},
        {"tutorial.lineup.cards", [] { Explain(Hint::AvailableCardsForLineup, "CardsPanel"); }},
        {"UI_Tutorial_ChangeName_Prefab", [] { SampleTutorial().ShowChangeNameLayer({}); }},
        {"UI_Common_Story_Prefab",
         [] {
           // Called for the loading of its bundles alone. The story is then triggered directly and
           // not through ForceChangeName, which would change the scene and clear `isNewbie`.
           SampleTutorial();
           Singleton<StoryController>::Ref().Trigger(StoryController::StoryType::ChangeName, {});
         }},
    },
    3.2f);

}  // namespace

}  // namespace Game
