// How the screens of the tutorial are shown for their pictures.

#include "foundation/asset_bundle_manager.h"
#include "foundation/singleton.h"
#include "tasks/story_controller.h"
#include "tasks/tutorial_controller.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

TutorialController& Tutorial() {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_tutoriallevel.bundle");
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_separated.bundle");
  return Singleton<TutorialController>::Ref();
}

void Won(std::initializer_list<int> ids) {
  TutorialController::Cards cards;
  for (const int id : ids) cards.push_back(CreateSingleCardDetail(id, 0, -1, 0, 1));
  Tutorial().ShowClassifiedCardProfileLayer(cards, {});
}

const ShotOf kTutorial({
    {"UI_TutorialLevel_Video_Prefab", [] { Tutorial().ShowUIVideoLayer(1, {}); }},
    {"UI_TutorialLevel_Playing_Instrution_Prefab", [] { Tutorial().ShowPlayingInstrutionLayer(2, {}); }},
    {"UI_TutorialLevel_Hero_Profile_02_Prefab", [] { Won({1004}); }},
    {"UI_TutorialLevel_Equip_Profile_Prefab", [] { Won({2001, 2002}); }},
    {"UI_TutorialLevel_Item_Profile_Prefab", [] { Won({3001, 3002}); }},
    {"UI_Tutorial_ChangeName_Prefab", [] { Tutorial().ShowChangeNameLayer({}); }},
    {"UI_Common_Story_Prefab",
     [] {
       Tutorial();
       Singleton<StoryController>::Ref().Trigger(StoryController::StoryType::ChangeName, {});
     }},
}, 3.2f);

}  // namespace

}  // namespace Game
