/*
 * Finds out how a layer or template is opened with made-up content. SampleOf starts from a default
 * sample, sets a few values by name, and then looks for an opener: in its own table, in the award,
 * battle, hero and collection tables, and last among the ShotOf entries. A later find replaces an
 * earlier one, so the order of the lookups decides which opener a key gets. The openers of this
 * table run when somebody calls `open`, not during the lookup, and one of them fills a shared
 * model before it shows its screen.
 */
#include "app/shot_samples.h"

#include <map>

#include "app/award_samples.h"
#include "app/battle_samples.h"
#include "app/collection_samples.h"
#include "engine/services/settings.h"
#include "foundation/singleton.h"
#include "login/upgrade_res_layer.h"
#include "model/card_model.h"
#include "net/login_model.h"
#include "ui/dialogs/card_tips.h"
#include "ui/dialogs/common_dialogs.h"
#include "ui/dialogs/tips.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/tab_group.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

ShotSample SampleOf(const std::string& key) {
  // Static, so that the openers below can use it without a capture.
  static const std::string kWords =
      "The lamps went out in the middle of the match. Your cards are safe: sign in again and go on where you "
      "stopped.";
  // Built at the first call and kept from then on. If a key stood here twice, the first row would
  // count and the second would be dropped silently.
  static const std::map<std::string, std::function<void()>> kOpeners = {
      {"UI_Common_Alert_Dialog_Prefab", [] { UITools::ShowAlert(kWords); }},
      {"UI_Confirm_Dialog_Prefab", [] { UITools::ShowConfirm("Leave the battle?", kWords, "Leave", {}); }},
      {"UI_Common_Alert_Prefab",
       [] {
         UIAlertDialogLayer::Show("Buy 10 tickets for 320 diamonds?", "Buy", {}, UIAlertDialogLayer::Default,
                                  "Tickets", "A ticket opens the arena for one run.",
                                  "You have 1 360 diamonds.", "Not now");
       }},
      {"UI_Common_Scroll_Dialog_Prefab",
       [] {
         std::string body;
         // Twelve numbered paragraphs with an empty line after each.
         for (int i = 1; i <= 12; ++i) body += std::to_string(i) + ". " + kWords + "\n\n";
         UITools::ShowScrollDialog("Rules of the theatre", body, {}, "Understood");
       }},
      {"UI_Common_LoadingIcon_Prefab", [] { UITools::ShowCommonLoadingIcon(30, 0); }},
      {"UI_Common_Toast_Prefab",
       [] {
         UITools::ShowToast("Copied", {0, 0, 0});
       }},
      {"UI_Common_Item_Tips_Prefab", [] { UITools::ShowItemTips("Lantern oil", kWords); }},
      {"Ux_Equip_Tips_Prefab",
       [] {
         const CardModel::Card card = std::make_shared<EquipCard>(2003, 4, 0);
         UITools::ShowEquipTips(card);
       }},
      {"UI_Common_Tips_Prefab",
       [] {
         LayerManager::ShowLayer(LayerType("UI_Common_Tips_Prefab"), LayerKind::Tip, Bundle().PutString("msg", kWords));
       }},
      {"UI_Common_NewUnlock_Prefab",
       [] {
         LayerManager::ShowLayer(
             LayerType("UI_Common_NewUnlock_Prefab"), LayerKind::DialogTapOutside,
             Bundle()
                 .PutObject(NewUnlockLayer::NewUnlockHeroListKey, std::vector{1002, 1003, 1005, 1007})
                 .PutObject(NewUnlockLayer::NewUnlockEquipListKey, std::vector{2001, 2002, 2004}));
       }},
      {"Ux_Share_TextDescLayer_Prefab",
       [] {
         LayerManager::ShowLayer(
             LayerType::Ux_Share_TextDescLayer_Prefab, LayerKind::Tip,
             Bundle().PutString(TextDescLayer::DescKey, "Heals 3 at the end of each turn"));
       }},
      {"gallery_tabs",
       [] {
         engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
         auto* tabs = UITools::LoadPrefab(LayerType("gallery_tabs").Path(), canvas)->Get<UITabGroup>();
         // Entries are added before one is selected, so that the selection meets a complete group.
         for (UITabEntry* entry : tabs->Object().GetAllBelow<UITabEntry>()) tabs->AddEntry(entry);
         tabs->SelectTabEntry(1);
       }},
      {"UI_Common_AwardTips_Prefab",
       [] {
         UITools::ShowAwardTips(kWords, {2, 1, 0}, {40, 0});
       }},
      {"UI_Login_LoginLayer_Prefab",
       [] {
         // Servers and user name are in place before the layer opens. Nothing here puts the old
         // values back.
         Singleton<LoginModel>::Ref().ServerInfos = {{1, "East 2 · 东区"}, {2, "West 1 · 西区"}};
         engine::Settings::SetText("UserName", "MarenHolt");
         LayerManager::ShowLayer(LayerType::LoginLayer, LayerKind::RootScreen);
       }},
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
      {"UI_Common_UpgradeResLayer_Prefab",
       [] {
         // The cast is unchecked: the class behind this layer type has to stay UgradeResLayer.
         auto* layer =
             static_cast<UgradeResLayer*>(LayerManager::ShowLayer(LayerType::UpgraerResLayer, LayerKind::RootScreen));
         layer->SetEnabled(false);  // nothing to download here
         // The three numbers agree: 83,886,080 / 131,072,000 is 0.64.
         layer->ShowProgress(0.64f, 83'886'080, 131'072'000);
       }},
  };
  ShotSample sample;
  if (key == "UI_Common_RootLayer_Prefab") sample.actions = 11264;
  // The durations set by name are kept only where ShotOf has no entry for the same key.
  if (key.ends_with("_Activating_Prefab")) sample.seconds = 2.5f;
  if (key == "UI_Lobby_Basic_ItemMerge_Prefab") sample.seconds = 4.5f;
  if (key == "UI_Common_Reward_Overview_Prefab") sample.seconds = 2;
  if (const auto opener = kOpeners.find(key); opener != kOpeners.end()) sample.open = opener->second;
  // It does not stop at a hit: a key in several tables gets the opener of the last one. The list
  // owns its maps and goes with the loop, so the opener is copied out.
  for (const auto& samples : {AwardSamples(), BattleSamples(), BattleScreenSamples(), HeroSamples(), CollectionSamples()})
    if (const auto view = samples.find(key); view != samples.end()) sample.open = view->second;
  // Takes over the duration along with the opener: a key given 4.5 seconds above ends with what
  // its entry says. `actions` stays as it was.
  if (const auto own = ShotOf::All().find(key); own != ShotOf::All().end()) {
    sample.open = own->second.open;
    sample.seconds = own->second.seconds;
  }
  return sample;
}

}  // namespace Game
