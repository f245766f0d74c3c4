#include "lobby/ui_main_ui_top_bars.h"

#include <algorithm>

#include "config/item_tables.h"
#include "foundation/fmod_component.h"
#include "foundation/singleton.h"
#include "model/item_model.h"
#include "model/player_model.h"
#include "ui/parts/ui_effects.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

constexpr float kCountingSeconds = 1.25f, kCountingSoundSeconds = 1.188f;
constexpr std::string_view kRiseSounds[] = {"RainbowFragmentsRaise", "GoldCoinRaise", "DiamondsRaise"};

}  // namespace

void UIMainUITopBars::Awake() {
  for (size_t i = 0; i < ResourceIcons.size() && i < kItems.size(); ++i)
    if (const auto* item = Cfg_Item_JsonReader::GetConfig(kItems[i]))
      ResourceIcons[i]->sprite = UITools::LoadObject<engine::Sprite>(item->icon2);
}

void UIMainUITopBars::OnReset() {
  RecycleAsset::OnReset();
  SetTitle("");
}

void UIMainUITopBars::Init(BaseLayer* parentBaseLayer, const std::string& title, int stateMask,
                           PreBack onPreBack, Action callback) {
  parentBaseLayer_ = parentBaseLayer;
  onPreBack_ = std::move(onPreBack);
  clickBackCallBack_ = std::move(callback);
  SetState(stateMask);
  SetTitle(title);
  Init();
}

void UIMainUITopBars::Init() {
  RefreshHead();
  CreatePlayerName();
  ShowCounts();
}

void UIMainUITopBars::SetState(int newState) {
  if (newState == stateMask_) return;
  stateMask_ = newState;
  PlayerInfoRoot->SetActive(newState & PlayerInfo);
  ResourceInfoRoot->SetActive(newState & (CommonResourceInfo | AllResources));
  BackButton->Object().SetActive(newState & BtnBack);
  Object().SetActive(newState != Disable);
}

void UIMainUITopBars::SetTitle(const std::string& title) {
  TextTitle->Object().SetActive(!title.empty());
  TextTitle->SetText(title);
}

void UIMainUITopBars::SetCoin(int num) {
  CoinNum->SetText(std::to_string(num));
}

void UIMainUITopBars::ShowCounts() {
  const auto counters = Counters();
  for (size_t i = 0; i < kItems.size(); ++i) {
    const ItemModel::Item* item = Singleton<ItemModel>::Ref().GetItem(kItems[i]);
    counters[i]->SetText(std::to_string(item ? item->num : 0));
  }
}

std::array<engine::Text*, 3> UIMainUITopBars::Counters() const {
  return {AppearanceNum.Get(), CoinNum.Get(), DiamondNum.Get()};
}

void UIMainUITopBars::OnRefreshPlayerInfo(engine::Args gain) {
  const auto item = gain.size() == 3 ? std::ranges::find(kItems, gain[0].To<int>()) : kItems.end();
  if (item == kItems.end()) return Init();
  const size_t place = item - kItems.begin();
  const bool heard = parentBaseLayer_ && parentBaseLayer_->GetUIRootCanvas() &&
                     parentBaseLayer_->GetUIRootCanvas()->Enabled();
  if (gain[2].To<int>() > 0 && heard) {
    const std::string sound(kRiseSounds[place]);
    FmodComponent::PlayLoopAudioByKey(sound, kCountingSoundSeconds, this,
                                      [sound] { FmodComponent::PlayAudioByKey(sound + "End"); });
  }
  engine::Text* counter = Counters()[place];
  counter->Object().GetOrAdd<UINumberAnim>().Do(counter, kCountingSeconds, gain[1].To<int>());
}

void UIMainUITopBars::RefreshHead() {
  if (!playerAvatar_)
    playerAvatar_ = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, AvatarTrans.Get());
  const PlayerModel::Base& player = Singleton<PlayerModel>::Ref().BaseInfo;
  if (playerAvatar_) playerAvatar_->Init(player.avatarID, player.avatarFrameID);
}

void UIMainUITopBars::CreatePlayerName() {
  const PlayerModel::Account& account = Singleton<PlayerModel>::Ref().AccountInfo;
  if (account.userId != 0)
    PlayerNameFactory::OnCreatePlayerName(playerNameBase_, PlayerNameRoot.Get(), account.nickname,
                                          account.userId, 22, "#f6e9cd");
}

void UIMainUITopBars::OnClickBack() {
  if (!onPreBack_ || !onPreBack_()) PopView();
}

void UIMainUITopBars::PopView() {
  if (clickBackCallBack_)
    clickBackCallBack_();
  else if (parentBaseLayer_)
    parentBaseLayer_->AutoClose();
  else
    LayerManager::CloseLayer();
}

void UIMainUITopBars::OnRecycle() {
  RecycleAsset::OnRecycle();
  if (playerAvatar_) playerAvatar_->DoRecycle();
  playerAvatar_ = nullptr;
  PlayerNameFactory::OnReleasePlayerName(playerNameBase_);
  parentBaseLayer_ = nullptr;
  onPreBack_ = nullptr;
  clickBackCallBack_ = nullptr;
}

void UIUserID::Awake() {
  if (const int id = Singleton<PlayerModel>::Ref().AccountInfo.userId; id != 0)
    textUserID->SetText("ID " + std::to_string(id));
}

}  // namespace Game
