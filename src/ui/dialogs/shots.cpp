// How the shared dialogs are shown for their pictures.

#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "ui/dialogs/card_tips.h"
#include "ui/dialogs/common_dialogs.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/dialogs/tips.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/tab_group.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/sample_words.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

// One story serves many of the dialogs below, alone or repeated, so their pictures can be compared
// with the same words in them.
std::string Story() {
  return SampleWords(
      "对战打到一半，灯灭了。你的卡牌都还在：重新登录，接着打。",
      "The lamps went out in the middle of the battle. Your cards are safe: sign in again and go on "
      "where you stopped.");
}

// Pairs a name with a function that brings up one dialog with sample contents. The texts are made
// inside the functions, so SampleWords is asked when an entry runs and not when the table is
// built. Where UITools has a function for a dialog it is used, which takes the picture through the
// same code as the game; the others go to LayerManager or to the dialog's own class.
const ShotOf kDialogs({
    {"UI_Common_Alert_Dialog_Prefab", [] { UITools::ShowAlert(Story()); }},
    {"UI_Confirm_Dialog_Prefab",
     [] {
       // Three leading texts select the overload that takes its own title and button; the other
       // overload fetches both from LanguageMgr.
       UITools::ShowConfirm(SampleWords("离开对战吗？", "Leave the battle?"),
                            SampleWords("离开就算认输。", "Who leaves, loses."), SampleWords("离开", "Leave"),
                            {});
     }},
    {"UI_Common_Alert_Prefab",
     [] {
       UIAlertDialogLayer::Show(
           SampleWords("用320钻石买10张门票吗？", "Buy 10 tickets for 320 diamonds?"),
           SampleWords("买下", "Buy"), {}, UIAlertDialogLayer::Default, SampleWords("门票", "Tickets"),
           SampleWords("一张门票打一轮竞技场。", "A ticket opens the arena for one run."),
           SampleWords("你有1360钻石。", "You have 1360 diamonds."), SampleWords("先不买", "Not now"));
     }},
    {"UI_Common_Scroll_Dialog_Prefab",
     [] {
       std::string body;
       // Twelve numbered paragraphs with a blank line after each give a long body, while
       // dialog.rules.short below shows the same layer with a single story.
       for (int i = 1; i <= 12; ++i) body += std::to_string(i) + ". " + Story() + "\n\n";
       UITools::ShowScrollDialog(SampleWords("剧院规则", "Rules of the Theatre"), body, {},
                                 SampleWords("知道了", "Understood"));
     }},
    {"dialog.rules.short",
     [] {
       UITools::ShowScrollDialog(SampleWords("灯灭了", "Lights Out"), Story(), {},
                                 SampleWords("知道了", "Understood"));
     }},
    {"UI_Common_LoadingIcon_Prefab", [] { UITools::ShowCommonLoadingIcon(30, 0); }},
    {"UI_Common_Toast_Prefab", [] { UITools::ShowToast(SampleWords("已复制", "Copied"), {0, 0, 0}); }},
    {"UI_Common_Item_Tips_Prefab",
     [] { UITools::ShowItemTips(SampleWords("灯油", "Lantern oil"), Story()); }},
    {"Ux_Equip_Tips_Prefab",
     [] {
       // Held as CardModel::Card and not as a pointer to EquipCard, because ShowEquipTips takes a
       // shared pointer to BaseCard out of the value it is given.
       const CardModel::Card card = std::make_shared<EquipCard>(2003, 4, 0);
       UITools::ShowEquipTips(card);
     }},
    {"UI_Common_Tips_Prefab",
     [] {
       // The story goes under kMsg, the key that CommonTips::OnEnter reads.
       LayerManager::ShowLayer(LayerType("UI_Common_Tips_Prefab"), LayerKind::Tip,
                               Bundle().Put(DialogExtra::kMsg, Story()));
     }},
    {"UI_Common_NewUnlock_Prefab",
     [] {
       // Four ids under the hero key and three under the equip key, so one picture covers both
       // lists.
       LayerManager::ShowLayer(
           LayerType("UI_Common_NewUnlock_Prefab"), LayerKind::DialogTapOutside,
           Bundle()
               .Put(NewUnlockLayer::NewUnlockHeroListKey, std::vector{1002, 1003, 1005, 1007})
               .Put(NewUnlockLayer::NewUnlockEquipListKey, std::vector{2001, 2002, 2004}));
     }},
    {"Ux_Share_TextDescLayer_Prefab",
     [] {
       // Only the text is passed. TextDescLayer checks with Has before it reads DescKey, and moves
       // to a creator only when it gets one.
       LayerManager::ShowLayer(
           LayerType::Ux_Share_TextDescLayer_Prefab, LayerKind::Tip,
           Bundle().Put(TextDescLayer::DescKey,
                        SampleWords("每回合结束时恢复3点生命", "Heals 3 at the end of each turn")));
     }},
    {"gallery_tabs",
     [] {
       // The tabs are no layer: their template is loaded straight under the root canvas. The group
       // is then set up by hand, Collect first and the selection after it.
       engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
       auto* tabs = UITools::LoadPrefab(LayerType("gallery_tabs").Path(), canvas)->Get<UITabGroup>();
       tabs->Collect({});
       tabs->SelectTabEntry(1);
     }},
    {"UI_Common_AwardTips_Prefab", [] { UITools::ShowAwardTips(Story(), {2, 1, 0}, {40, 0}); }},
    {"UI_Common_Maintain_Dialog_Prefab",
     [] {
       UITools::ShowMaintainDialog(
           SampleWords("剧院正在打扫", "The theatre is being swept"),
           SampleWords("18:00重新开门。你的座位、卡牌和段位都给你留着。",
                       "We open again at 18:00. Your seat, your cards and your rank are kept for you."),
           "", "https://example.com/", {});
     }},
    {"UI_Common_Empty_Dialog_Prefab", [] { UITools::ShowReConnectDialog(3); }},
    {"UI_Common_PrivacyPolicy_Dialog_Prefab", [] { UITools::ShowPrivacyPolicyDialog({}, {}); }},
    {"UI_Common_Toast_Tips_Prefab",
     [] { ToastManage::MakeUIText(SampleWords("阵容已保存", "Your lineup has been saved")); }},
    {"UI_Common_RootLayer_Prefab",
     [] { LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, LayerKind::PassingRoot); }},
});

}  // namespace

}  // namespace Game
