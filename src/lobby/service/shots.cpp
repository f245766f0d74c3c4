// How notices, rules and the small dialogs of the menu are shown for their pictures.

#include "foundation/singleton.h"
#include "lobby/main_ui_controller.h"
#include "lobby/notice_controller.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/sample_words.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

// Feeds sample notices through ParseNotice, the same list in Chinese and in English, and opens the
// dialog on them. Both texts must stay valid JSON with at least four entries, because the fourth
// is used below.
const ShotOf kNotices("Ux_Main_NoticeLayer_Prefab", [] {
  NoticeModel& model = Singleton<NoticeModel>::Ref();
  model.ParseNotice(SampleWords(
      R"([
    {"ty": "2", "title": "灯笼周", "content": "每赢一场排位赛，就点亮一盏灯，金币翻倍。点亮二十盏，提灯琳德就带来她的节日戏服。\n\n周日午夜数灯。"},
    {"ty": "2", "title": "千鹤苏里登台"}, {"ty": "3", "title": "第四季开演"},
    {"ty": "1", "title": "周二服务器睡觉"}, {"ty": "1", "title": "衣柜上新"},
    {"ty": "1", "title": "公平比赛，友善待人"}])",
      R"([
    {"ty": "2", "title": "Lantern week", "content": "Every ranked win lights a lamp and pays double coins. Light twenty, and Linde Greenlamp brings you her festival costume.\n\nThe lamps are counted on Sunday at midnight."},
    {"ty": "2", "title": "Suri Crane takes the stage"}, {"ty": "3", "title": "Season 4 begins"},
    {"ty": "1", "title": "Servers sleep on Tuesday"}, {"ty": "1", "title": "New in the wardrobe"},
    {"ty": "1", "title": "Play fair, play kind"}])"));
  // A read notice has no NewObj mark in its row, so the picture can show rows with and without it.
  model.notices[3].read = 1;
  BaseLayer* dialog =
      LayerManager::ShowLayer(LayerType::Ux_Main_NoticeLayer_Prefab, LayerKind::PopUpTapOutside);
  // Without servers no user centre answers, and it says so.
  if (dialog && !ShotOf::HasServers()) dialog->Invoke("alone", 0.6f, 0, [] { LayerManager::CloseLayer(); });
});
// No CloseLayerKey action is handed over, so closing the rules starts nothing further.
const ShotOf kRules("UI_Rule_Dialog_Prefab", [] {
  LayerManager::ShowLayer(LayerType::UI_Rule_Dialog_Prefab, LayerKind::PopUpTapOutside);
});
// Nothing has to be prepared: the dialog works only with what is typed into it.
const ShotOf kCode("UI_MainLobby_CdKey_Prefab", [] {
  LayerManager::ShowLayer(LayerType::UI_MainLobby_CdKey_Prefab, LayerKind::PopUpTapOutside);
});
// Both actions are empty. The dialog tests each before calling it, so its buttons only close it
// and no store opens.
const ShotOf kRating("UI_Lobby_Main_Score_Dialog_Prefab",
                     [] { Singleton<MainUIController>::Ref().OnShowGotoMarketDialog({}, {}); });

}  // namespace

}  // namespace Game
