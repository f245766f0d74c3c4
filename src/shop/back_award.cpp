/*
 * Shows returning players a countdown in the lobby and the dialog in which they claim their award.
 * The icon works from comebackAwardTime and opens the dialog through ActiveTaskController; the
 * dialog draws the configured award and sends the claim as request 2510.
 */
#include "shop/back_award.h"

#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/player/player_model.h"
#include "shop/active_task_controller.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIBackAwardIcon)
DESCRIBED(UIBackAwardLayer)

namespace {

constexpr float kMinute = 60;

int AwardId() {
  return LoadConfigMgr::GetGlobalInt("returnLoginReward");
}

}  // namespace

// ---------------------------------------------------------------- the way to it

void UIBackAwardIcon::Init() {
  // Serves as start, minute tick and answer to a taken award alike. An end time of 0 means there
  // is no award; with an end of 1000, server time 1000 still counts as open and 1001 closes it and
  // stops the tick.
  const int64_t end = Singleton<PlayerModel>::Ref().AccountInfo.comebackAwardTime;
  const bool open = end > 0 && end >= Singleton<TimeTools>::Ref().GetServerTime();
  Icon->SetActive(open);
  if (!open) {
    CancelInvoke("Tick");
    return;
  }
  RefreshUI();
  Invoke("Tick", kMinute, kMinute, [this] { Init(); });
}

// Hours appear even as 0 once there are days, so 2 days and 5 minutes read 2, 0, 5, while 7
// minutes stand alone.
void UIBackAwardIcon::RefreshUI() {
  int days = 0, hours = 0, minutes = 0;
  TimeTools::Convert(Singleton<PlayerModel>::Ref().AccountInfo.comebackAwardTime, days, hours, minutes);
  std::string left;
  if (days > 0) left += std::to_string(days) + LanguageMgr::LanguageUI("UI_BackAwardIcon_1");
  if (days > 0 || hours > 0) left += std::to_string(hours) + LanguageMgr::LanguageUI("UI_BackAwardIcon_2");
  TextTime->SetText(left + std::to_string(minutes) + LanguageMgr::LanguageUI("UI_BackAwardIcon_3"));
}

void UIBackAwardIcon::OnClickAward() {
  ActiveTaskController::ShowBackRewardLayer();
}

// ---------------------------------------------------------------- the dialog

void UIBackAwardLayer::OnEnter(const IntentPtr& intent) {
  AwardChainLayer::OnEnter(intent);
  SetNext(intent->Extras().Get(DialogExtra::kCallback));
  ShowAwardIcon();
}

// Shows the first award whose item has a config row and skips the rest. A missing sprite leaves
// the old picture, and a count of 1 is hidden.
void UIBackAwardLayer::ShowAwardIcon() {
  for (const CfgAwardItem& award : Cfg_Award_JsonReader::BuildAwardItemList(AwardId())) {
    const auto* item = Cfg_Item_JsonReader::GetConfig(award.id);
    if (!item) continue;
    if (const engine::SpritePtr picture = engine::FindSprite(item->icon)) ImgIcon->sprite = picture;
    AwardNum->SetText(std::to_string(award.num));
    AwardNum->Object().SetActive(award.num > 1);
    return;
  }
}

void UIBackAwardLayer::OnClickAwardTips() {
  const auto* award = Cfg_Award_JsonReader::GetConfig(AwardId());
  const auto* item = award ? Cfg_Item_JsonReader::GetConfig(award->itemId1) : nullptr;
  if (item) UITools::ShowItemTips(item->itemName(), item->itemDesc(), 1);
}

void UIBackAwardLayer::OnClickAward() {
  Singleton<ActiveTaskController>::Ref().OnReq2510();
}

}  // namespace Game
