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
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

constexpr const char* kWords =
    "The lamps went out in the middle of the battle. Your cards are safe: sign in again and go on where you "
    "stopped.";

const ShotOf kDialogs({
    {"UI_Common_Alert_Dialog_Prefab", [] { UITools::ShowAlert(kWords); }},
    {"UI_Confirm_Dialog_Prefab", [] { UITools::ShowConfirm("Leave the battle?", kWords, "Leave", {}); }},
    {"UI_Common_Alert_Prefab",
     [] {
       UIAlertDialogLayer::Show("Buy 10 tickets for 320 diamonds?", "Buy", {}, UIAlertDialogLayer::Default,
                                "Tickets", "A ticket opens the arena for one run.", "You have 1360 diamonds.",
                                "Not now");
     }},
    {"UI_Common_Scroll_Dialog_Prefab",
     [] {
       std::string body;
       for (int i = 1; i <= 12; ++i) body += std::to_string(i) + ". " + kWords + "\n\n";
       UITools::ShowScrollDialog("Rules of the Theatre", body, {}, "Understood");
     }},
    {"dialog.rules.short",
     [] { UITools::ShowScrollDialog("Rules of the Theatre", kWords, {}, "Understood"); }},
    {"UI_Common_LoadingIcon_Prefab", [] { UITools::ShowCommonLoadingIcon(30, 0); }},
    {"UI_Common_Toast_Prefab", [] { UITools::ShowToast("Copied", {0, 0, 0}); }},
    {"UI_Common_Item_Tips_Prefab", [] { UITools::ShowItemTips("Lantern oil", kWords); }},
    {"Ux_Equip_Tips_Prefab",
     [] {
       const CardModel::Card card = std::make_shared<EquipCard>(2003, 4, 0);
       UITools::ShowEquipTips(card);
     }},
    {"UI_Common_Tips_Prefab",
     [] {
       LayerManager::ShowLayer(LayerType("UI_Common_Tips_Prefab"), LayerKind::Tip,
                               Bundle().Put(DialogExtra::kMsg, kWords));
     }},
    {"UI_Common_NewUnlock_Prefab",
     [] {
       LayerManager::ShowLayer(
           LayerType("UI_Common_NewUnlock_Prefab"), LayerKind::DialogTapOutside,
           Bundle()
               .Put(NewUnlockLayer::NewUnlockHeroListKey, std::vector{1002, 1003, 1005, 1007})
               .Put(NewUnlockLayer::NewUnlockEquipListKey, std::vector{2001, 2002, 2004}));
     }},
    {"Ux_Share_TextDescLayer_Prefab",
     [] {
       LayerManager::ShowLayer(LayerType::Ux_Share_TextDescLayer_Prefab, LayerKind::Tip,
                               Bundle().Put(TextDescLayer::DescKey, "Heals 3 at the end of each turn"));
     }},
    {"gallery_tabs",
     [] {
       engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
       auto* tabs = UITools::LoadPrefab(LayerType("gallery_tabs").Path(), canvas)->Get<UITabGroup>();
       tabs->Collect({});
       tabs->SelectTabEntry(1);
     }},
    {"UI_Common_AwardTips_Prefab", [] { UITools::ShowAwardTips(kWords, {2, 1, 0}, {40, 0}); }},
    {"UI_Common_Maintain_Dialog_Prefab",
     [] {
       UITools::ShowMaintainDialog(
           "The theatre is being swept",
           "We open again at 18:00. Your seat, your cards and your rank are kept for you.", "",
           "https://example.com/", {});
     }},
    {"UI_Common_Empty_Dialog_Prefab", [] { UITools::ShowReConnectDialog(3); }},
    {"UI_Common_PrivacyPolicy_Dialog_Prefab", [] { UITools::ShowPrivacyPolicyDialog({}, {}); }},
    {"UI_Common_Toast_Tips_Prefab", [] { ToastManage::MakeUIText("Your lineup has been saved"); }},
    {"UI_Common_RootLayer_Prefab",
     [] { LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, LayerKind::PassingRoot); }},
});

}  // namespace

}  // namespace Game
