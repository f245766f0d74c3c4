/*
 * Runs the bar at the top of a screen: avatar and name, purses, exchange counts, badges and a menu
 * of buttons. The long Init takes the screen's mask, title and callbacks and then fills the bar
 * through the short Init, which can be repeated alone. OnRecycle gives up what belonged to that
 * screen, so that the pooled bar can serve another. A gain reaches OnRefreshPlayerInfo, which
 * sends a counting event for three of the purses and refills the bar for anything else. The back
 * button asks the screen's callbacks before it closes a layer.
 */
#include "lobby/ui_main_ui_top_bars.h"

#include <algorithm>
#include <sstream>

#include "arena/rank_controller.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/services/device.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "lobby/mail/mail_controller.h"
#include "lobby/notice_controller.h"
#include "lobby/player_controller.h"
#include "lobby/service/score_in_market.h"
#include "model/cards/card_model.h"
#include "model/people/friend_model.h"
#include "model/people/moment_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "model/player/reports.h"
#include "publisher/sdk_manager.h"
#include "social/friend_controller.h"
#include "social/watch_dialogs.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/common_red_point.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ui_effects.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIMainUITopBars)
DESCRIBED(UIUserID)

namespace {

// The loop of the sound is 0.062 seconds shorter than the counting, so its closing sound starts
// just before the number stands still.
constexpr float kCountingSeconds = 1.25f, kCountingSoundSeconds = 1.188f;
constexpr double kCheeseCheckSeconds = 5;
// The names of the purses' objects. Awake casts the position to a TipType, so both must keep the
// same order: "Coin" stands at 2 and must be the value 2 there. A new purse needs its place in
// both.
constexpr const char* kTipNames[] = {"Cheese",       "Appearance", "Coin",       "Diamond",
                                     "GoldCard",     "SilverCard", "CopperCard", "DrawCardKey1",
                                     "DrawCardKey2", "TalentStone"};

void CountTo(const char* purse, engine::Text& counter, float seconds, int total) {
  engine::LogInfo("RefreshPlayer{} playTime:{}, toNum:{} ", purse, seconds, total);
  // The animation component is reused when the counter already has one, so gains in quick
  // succession do not pile up components on it.
  counter.Object().GetOrAdd<UINumberAnim>().Do(&counter, seconds, total);
}

/// "3 times a day for 1 card"
std::string ExchangeTip(int rarity) {
  // The words for the cards are numbered backwards: rarity 3 takes the text ending in 6, rarity 2
  // the one in 7, rarity 1 the one in 8. OnClickResIcon finds the title in the same way.
  return Format(LanguageMgr::LanguageUI("UI_Lobby_MainLayer_TopBars_Prefab_9"),
                MomentModel::CardExchangeData::GetCardExchangeLimitCount(rarity),
                LanguageMgr::LanguageUI("UI_Lobby_MainLayer_TopBars_Prefab_" + std::to_string(9 - rarity)),
                MomentModel::CardExchangeData::GetExchangedCardNum(rarity));
}

}  // namespace

// ---------------------------------------------------------------- life

void UIMainUITopBars::Awake() {
  // Icons and kItems are paired by position, and the shorter list ends the loop. An item without a
  // config row keeps the icon it has.
  for (size_t i = 0; i < ResourceIcons.size() && i < kItems.size(); ++i)
    if (const auto* item = Cfg_Item_JsonReader::GetConfig(kItems[i]))
      SetPicture(ResourceIcons[i], item->icon2);
  // Purses are found by name, so renaming one of their objects takes away its tip. Buttons with
  // other names are passed over.
  for (engine::Button* purse : Object().GetAllBelow<engine::Button>(true)) {
    const auto type =
        std::ranges::find_if(kTipNames, [&](const char* name) { return purse->Object().Is(name); });
    if (type != std::end(kTipNames))
      purse->OnClick.Set(this, [this, tip = static_cast<TipType>(type - kTipNames)] { OnClickResIcon(tip); });
  }
}

void UIMainUITopBars::OnReset() {
  RecycleAsset::OnReset();
  SetTitle("");
  HelpDeskBtn->SetActive(SysPlatform::IsUsingSDK());
  DevelopInfo->SetActive(LoadConfigMgr::GetGlobalText("settingDevelopInfo") == "1");
}

void UIMainUITopBars::Init(BaseLayer* parentBaseLayer, const std::string& title, int stateMask,
                           PreBack onPreBack, Action callback, Action chanName) {
  parentBaseLayer_ = parentBaseLayer;
  onPreBack_ = std::move(onPreBack);
  clickBackCallBack_ = std::move(callback);
  chickChanName_ = std::move(chanName);
  // SetState comes before the badges, which are made only when the mask has switched BtnRoot on.
  // The rename callback must be stored before SetTitle, which looks at it to decide whether the
  // rename icon is shown.
  SetState(stateMask);
  SetTitle(title);
  Init();
  if (BtnRoot->ActiveSelf()) RefreshRedPoints();
}

// Reads everything afresh from the models and leaves the mask, the title and the callbacks alone,
// so it can run at any time while the bar is in use.
void UIMainUITopBars::Init() {
  RefreshHead();
  CreatePlayerName();
  ShowCounts();
  OnCardExchangeCountChanged();
  RefreshFriendOnline();
}

void UIMainUITopBars::SetState(int newState) {
  // Kept because OnSwitchHero later asks again whether this screen wants the talent stones.
  stateMask_ = newState;
  PlayerInfoRoot->SetActive(newState & PlayerInfo);
  // AllResources brings both the common purses and those for drawing cards; each also has a bit of
  // its own.
  ResourceInfoRoot->SetActive(newState & (CommonResourceInfo | AllResources));
  DrawCardInfoObj->SetActive(newState & (DrawCardInfo | AllResources));
  CardExchangeInfoObj->SetActive(newState & CardExchangeInfo);
  TalentStoneObj->SetActive(newState & TalentStone);
  BtnRoot->SetActive(newState & BtnRootInfo);
  BackButton->Object().SetActive(newState & BtnBack);
  Object().SetActive(newState != Disable);
}

void UIMainUITopBars::SetTitle(const std::string& title) {
  TextTitle->Object().SetActive(!title.empty());
  TextTitle->SetText(title);
  // A name can be changed only where there is a title and the screen gave a callback for it.
  ImgChangeName->Object().SetActive(!title.empty() && chickChanName_);
}

void UIMainUITopBars::Update() {
  if (!_cheeseEventRun) return;
  const double now = engine::World::Get().Time.real_now;
  // Asks at most once in five seconds, whatever the frame rate: after a request at 100, a frame at
  // 105 still waits and one at 105.1 asks again.
  if (now - _lastCheckTime <= kCheeseCheckSeconds) return;
  _lastCheckTime = now;
  Singleton<PlayerController>::Ref().SendRefreshCheese();
}

void UIMainUITopBars::OnRecycle() {
  RecycleAsset::OnRecycle();
  // Each place has one listener: the next bar's badges would hear nothing.
  for (CommonRedPoint* badge : Object().GetAllBelow<CommonRedPoint>(true)) badge->DoRecycle();
  // The avatar comes from the shared UI and goes back on its own. Cleared here, it makes
  // RefreshHead fetch a new one at the next use.
  if (playerAvatar_) playerAvatar_->DoRecycle();
  playerAvatar_ = nullptr;
  PlayerNameFactory::OnReleasePlayerName(playerNameBase_);
  // Closes the menu, or the next screen would get the bar with it open.
  BtnOtherObj->SetActive(false);
  parentBaseLayer_ = nullptr;
  // The callbacks may hold on to things of the screen that closes, and must not be called for the
  // next one.
  onPreBack_ = nullptr;
  clickBackCallBack_ = nullptr;
  chickChanName_ = nullptr;
}

// ---------------------------------------------------------------- purses

void UIMainUITopBars::SetCoin(int num) {
  CoinNum->SetText(std::to_string(num));
}

void UIMainUITopBars::ShowCounts() {
  // In the order of kItems, which the loop relies on. There must be two key counters, as at()
  // throws when one is missing.
  const std::array counters{AppearanceNum, CoinNum, DiamondNum, KeyNums.at(0), KeyNums.at(1)};
  for (size_t i = 0; i < kItems.size(); ++i) {
    const ItemModel::Item* held = Singleton<ItemModel>::Ref().GetItem(kItems[i]);
    // A kind that he does not hold has no item, and counts as 0.
    counters[i]->SetText(std::to_string(held ? held->num : 0));
  }
}

void UIMainUITopBars::OnRefreshPlayerInfo(engine::Args gain) {
  struct Purse {
    int item;
    const engine::Event<float, int>& event;
    const char* sound;
  };
  static constexpr Purse kPurses[] = {
      {Constant::AppearanceItemId, kAppearanceCounts, "RainbowFragmentsRaise"},
      {Constant::DiamondItemId, kDiamondsCount, "DiamondsRaise"},
      {Constant::CoinItemId, kCoinsCount, "GoldCoinRaise"}};
  // The three values are the item, its new total and the change. A message of another length is
  // looked up as item 0.
  const int item = gain.size() == 3 ? gain[0].To<int>() : 0;
  const auto* purse = std::ranges::find(kPurses, item, &Purse::item);
  // Without a purse to count up, all numbers are simply set again.
  if (purse == std::end(kPurses)) return Init();
  const bool heard = parentBaseLayer_ && parentBaseLayer_->GetUIRootCanvas() &&
                     parentBaseLayer_->GetUIRootCanvas()->Enabled();
  // Only a gain is heard, and only while the screen's canvas is enabled, so bars on hidden screens
  // stay silent. Spending still counts the number, without sound.
  if (gain[2].To<int>() > 0 && heard) {
    const std::string sound = purse->sound;
    // When the loop is over, the sound with "End" added to its name follows, as GoldCoinRaise is
    // followed by GoldCoinRaiseEnd.
    FmodComponent::PlayLoopAudioByKey(sound, kCountingSoundSeconds, this,
                                      [sound] { FmodComponent::PlayAudioByKey(sound + "End"); });
  }
  // Sends the total and not the change. The three handlers below take these same two values,
  // seconds and total.
  MessageCenter::DispatchMessage(purse->event, kCountingSeconds, gain[1].To<int>());
}

void UIMainUITopBars::OnRefreshPlayerCoin(float seconds, int total) {
  CountTo("Coin", *CoinNum, seconds, total);
}
void UIMainUITopBars::OnRefreshPlayerDiamond(float seconds, int total) {
  CountTo("Diamond", *DiamondNum, seconds, total);
}
void UIMainUITopBars::OnRefreshPlayerAppearance(float seconds, int total) {
  // The purse may be hidden until now, so it is switched on before its number starts to run.
  ShowPlayerAppearance();
  CountTo("Appearance", *AppearanceNum, seconds, total);
}
void UIMainUITopBars::ShowPlayerAppearance() {
  AppearanceNum->Object().Parent()->SetActive(true);
}

void UIMainUITopBars::OnCardExchangeCountChanged() {
  for (size_t i = 0; i < ExchangeCounts.size(); ++i) {
    // Rarities begin at 1, so the first counter belongs to rarity 1. With two exchanges left of
    // three it reads 2/3.
    const int rarity = static_cast<int>(i) + 1;
    ExchangeCounts[i]->SetText(Format("{0}/{1}",
                                      MomentModel::CardExchangeData::GetCardExchangeLeftCount(rarity),
                                      MomentModel::CardExchangeData::GetCardExchangeLimitCount(rarity)));
  }
}

void UIMainUITopBars::OnSwitchHero(int itemId) {
  // Remembered so that OnTalentStonesChanged can tell whether a change concerns the stones on
  // show.
  talentStone_ = itemId;
  if (const auto* stone = Cfg_Item_JsonReader::GetConfig(itemId)) {
    SetPicture(TalentStoneIcon, stone->avatarIcon);
    const auto hero = Singleton<CardModel>::Ref().GetBaseCard(stone->para1);
    // Rarities 1 to 3 become icons 0 to 2. A higher rarity takes the last icon, and an unknown
    // hero the first.
    const auto rarity = static_cast<size_t>(std::clamp(hero ? hero->rare - 1 : 0, 0, 2));
    SetPicture(TalentStoneRarityIcon, Constant::TalentStoneRarityIcon[rarity]);
  }
  const ItemModel::Item* held = Singleton<ItemModel>::Ref().GetItem(itemId);
  // The purse needs both: stones of this hero in the bag and a screen that asked for them.
  TalentStoneObj->SetActive(held != nullptr && (stateMask_ & TalentStone));
  TalentStoneNum->SetText(std::to_string(held ? held->num : 0));
}

void UIMainUITopBars::OnTalentStonesChanged(int itemId, int) {
  // The count in the message is not used; OnSwitchHero reads it from the item model.
  if (itemId == talentStone_) OnSwitchHero(itemId);  // the first ones bring their purse
}

void UIMainUITopBars::OnClickResIcon(TipType type) {
  std::string name, words;
  const auto ask = [&](int item) {
    if (const auto* row = Cfg_Item_JsonReader::GetConfig(item)) {
      name = row->itemName();
      // Words that are already there win over the description in the table, which lets the cheese
      // purse put its own text first.
      if (words.empty()) words = row->itemDesc();
    }
  };
  const auto exchange = [&](int rarity) {
    name = LanguageMgr::LanguageUI("UI_Lobby_MainLayer_TopBars_Prefab_" + std::to_string(9 - rarity));
    words = ExchangeTip(rarity);
  };
  // The numbers in kItems are the places that ShowCounts fills: appearance, coins, diamonds and
  // the two keys. Changing that list means changing these cases too.
  switch (type) {
    case TipType::Cheese:
      words = Singleton<PlayerController>::Ref().GetCheeseTipsInfo();
      ask(Constant::CheeseItemId);
      break;
    case TipType::Appearance:
      ask(kItems[0]);
      break;
    case TipType::Coin:
      ask(kItems[1]);
      break;
    case TipType::Diamond:
      ask(kItems[2]);
      break;
    case TipType::DrawCardKey1:
      ask(kItems[3]);
      break;
    case TipType::DrawCardKey2:
      ask(kItems[4]);
      break;
    case TipType::GoldCard:
      exchange(3);
      break;
    case TipType::SilverCard:
      exchange(2);
      break;
    case TipType::CopperCard:
      exchange(1);
      break;
    case TipType::TalentStone:
      name = LanguageMgr::LanguageUI("HeroTalent_currency_name");
      words = LanguageMgr::LanguageUI("HeroTalent_currency_desc");
      break;
  }
  UITools::ShowItemTips(name, words, 1);
}

// ---------------------------------------------------------------- the player

void UIMainUITopBars::RefreshHead() {
  // Made once for each use of the bar; later refreshes only give it the new picture and frame.
  if (!playerAvatar_) {
    playerAvatar_ = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, AvatarTrans.Get());
    // The click handler holds a Ref and tests it, so a click that comes after the bar is gone does
    // nothing.
    if (playerAvatar_)
      playerAvatar_->SetClickAction([self = engine::Ref(this)](PlayerAvatar*) {
        if (self) self->OnClickProfile();
      });
  }
  const PlayerModel::Base& player = Singleton<PlayerModel>::Ref().BaseInfo;
  if (playerAvatar_) playerAvatar_->Init(player.avatarID, player.avatarFrameID);
}

void UIMainUITopBars::CreatePlayerName() {
  const PlayerModel::Account& account = Singleton<PlayerModel>::Ref().AccountInfo;
  // An id of 0 means that there is no account to name yet, so no name is made.
  if (account.userId != 0)
    PlayerNameFactory::OnCreatePlayerName(playerNameBase_, PlayerNameRoot.Get(), account.nickname,
                                          account.userId, 18, "#CC8F52");
}

void UIMainUITopBars::RefreshFriendOnline() {
  FriendOnlineText->SetText(std::to_string(Singleton<FriendModel>::Ref().GetOnlineFriendNum()));
}

// ---------------------------------------------------------------- badges

void UIMainUITopBars::RefreshRedPoints() {
  // Badges are wanted only where the buttons are shown. The check is repeated here because the
  // method can be reached without the long Init.
  if (!BtnRoot || !BtnRoot->ActiveSelf()) return;
  const std::pair<engine::Object*, std::string_view> badges[] = {
      {CircleRedPointTran.Get(), RedPointConst::cicle},
      {FriendRedPointTran.Get(), RedPointConst::friends},
      {MailRedPointTran.Get(), RedPointConst::mail},
      {NoticeRedPointTran.Get(), RedPointConst::notice},
      {AvatarRedPoint.Get(), RedPointConst::playerInfo},
      {CustomerRedPointTran.Get(), RedPointConst::customerServiceFeedback},
      {SettingsRedPointTran.Get(), RedPointConst::setting}};
  for (const auto& [anchor, path] : badges)
    if (anchor) RedPointController::CreateRedPoint(anchor, path);
}

// ---------------------------------------------------------------- buttons

void UIMainUITopBars::OnClickBack() {
  // When the screen's first callback returns true it has dealt with the press itself, and nothing
  // closes.
  if (!onPreBack_ || !onPreBack_()) PopView();
}

void UIMainUITopBars::PopView() {
  // The screen's own way of closing goes first, then its AutoClose; a bar with neither asks the
  // layer manager to close a layer.
  if (clickBackCallBack_)
    clickBackCallBack_();
  else if (parentBaseLayer_)
    parentBaseLayer_->AutoClose();
  else
    LayerManager::CloseLayer();
}

void UIMainUITopBars::OnClickChangeName() {
  if (chickChanName_) chickChanName_();
}

void UIMainUITopBars::OnClickMail() {
  Singleton<MailController>::Ref().ShowMailLayer();
  ReportDoing(Constant::EnumGameModelType::Idle);
}

void UIMainUITopBars::OnClickNotice() {
  Singleton<NoticeController>::Ref().ShowNoticeLayer();
}

void UIMainUITopBars::OnClickProfile() {
  PlayerController& player = Singleton<PlayerController>::Ref();
  player.ShowProfile(Singleton<PlayerModel>::Ref().AccountInfo.userId);
  ReportStep(1);
}

void UIMainUITopBars::OnClickSetting() {
  Singleton<PlayerController>::Ref().ShowSettingsLayer(false);
}

void UIMainUITopBars::OnClickCustomer() {
  Singleton<PlayerController>::Ref().ShowCustomer(true);
  // The badge is reset only when it counts something, which saves a needless sync on each visit.
  if (Singleton<RedPointModel>::Ref().GetRedPointNumByRedPosType(RedPosType::ClientDealNotify) > 0)
    RedPointController::OnSyncStateRedPosProto(RedPosType::ClientDealNotify, 0);
}

void UIMainUITopBars::OnClickSocial() {
  FriendController::ShowSocialLayer();
}
void UIMainUITopBars::OnClickCircle() {
  FriendController::ShowCircleLayer(FriendController::CircleTab::WorldChannel);
}
void UIMainUITopBars::OnClickGuild() {
  ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_NewMainUI_Tips_Guild_Unopened"));
}
void UIMainUITopBars::OnClickEnterRankA() {
  RankController::ShowRankLayer(0);
}
void UIMainUITopBars::OnClickScoreInMarket() {
  ScoreInMarket::Instance().GotoScoreInMarket(true);
}

void UIMainUITopBars::OnClickOtherBtn() {
  // The same button opens and closes the menu. The entries below are judged again at each press,
  // so an answered questionnaire is gone the next time.
  BtnOtherObj->SetActive(!BtnOtherObj->ActiveSelf());
  // Only while there are questions that he has not answered.
  QuestionsBtn->SetActive(!LoadConfigMgr::GetGlobalText("questionnaireUrl").empty() &&
                          !Singleton<PlayerModel>::Ref().BaseInfo.isQuestionnaire);
  RateBtn->SetActive(
      Singleton<PlayerModel>::Ref().GetFunctionIsOpen(PlayerModel::FunctionType::Func_GuideScore));
}
void UIMainUITopBars::OnClickCloseOther() {
  BtnOtherObj->SetActive(false);
}

void UIMainUITopBars::OnClickEnterRule() {
  LayerManager::ShowLayer(LayerType::UI_Rule_Dialog_Prefab, LayerKind::PopUpTapOutside);
}
void UIMainUITopBars::OnClickEnterCdKey() {
  LayerManager::ShowLayer(LayerType::UI_MainLobby_CdKey_Prefab, LayerKind::PopUpTapOutside);
}
void UIMainUITopBars::OnClickEnterDevelop() {
  UITools::ShowScrollDialog(LanguageMgr::LanguageUI("UI_Common_Setting_Prefab_25"),
                            LanguageMgr::LanguageUI("UI_Common_Setting_Prefab_26"), {}, "", 1);
}

void UIMainUITopBars::OnClickQuestions() {
  Singleton<PlayerController>::Ref().ShowQuestionnaireLayer();
  OnClickCloseOther();
}

void UIMainUITopBars::OnClickVideo() {
  // The code of a battle comes with words around it, which begin with "#".
  std::string code, line;
  std::istringstream copied(engine::Device::Clipboard());
  // Takes the first line that is neither empty nor begins with "#". From "#Watch this", an empty
  // line and "AB12", the code is AB12, and later lines are not read.
  while (code.empty() && std::getline(copied, line)) {
    // getline cuts only at the line feed. The carriage return of a Windows line end would
    // otherwise stay in the code, and make an empty line look filled.
    std::erase(line, '\r');
    if (!line.empty() && line[0] != '#') code = line;
  }
  BtnOtherObj->SetActive(false);
  // Opens even when no code was found; the layer then gets an empty one.
  LayerManager::ShowLayer(LayerType::UI_WatchVideo_Layer, LayerKind::PopUpTapOutside,
                          Bundle().Put(UIWatchVideoLayer::kCode, code));
}

void UIUserID::Awake() {
  // Read once on waking: without an account the text stays as it was laid out, and a later login
  // does not change it here.
  if (const int id = Singleton<PlayerModel>::Ref().AccountInfo.userId; id != 0)
    textUserID->SetText("ID " + std::to_string(id));
}

}  // namespace Game
