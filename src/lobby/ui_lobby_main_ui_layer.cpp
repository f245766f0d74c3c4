#include "lobby/ui_lobby_main_ui_layer.h"

#include "arena/new_arena_controller.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/world.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/singleton.h"
#include "lobby/main_ui_controller.h"
#include "model/card_detail_model.h"
#include "model/card_model.h"
#include "model/player_model.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/titled_layer.h"

namespace Game {

namespace {

/// None when the card is unknown or no hero.
std::shared_ptr<const HeroCard> FindHero(int heroId) {
  return std::dynamic_pointer_cast<const HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(heroId));
}

const bool kTopBars = [] {
  TitledLayer::CreateTopBars = [](const TopBarsWish& wish) {
    return UILobbyMainUILayer::CreateUITopBars(wish.owner, wish.parent, wish.title, wish.state_mask, wish.on_back);
  };
  return true;
}();

}  // namespace

UIMainUITopBars* UILobbyMainUILayer::CreateUITopBars(BaseLayer* parentBaseLayer, engine::Object* parent,
                                                     const std::string& title, int stateMask,
                                                     UIMainUITopBars::PreBack onPreBack,
                                                     UIMainUITopBars::Action callback) {
  auto* bar = AssetBundleManager::Instance().LoadPrefab<UIMainUITopBars>(
      LoadConfigMgr::GetResourceCode(TOP_BAR_ASSET_PATH));
  if (!bar) return nullptr;
  UITools::AddChildToParent(parent, &bar->Object());
  bar->Object().Stretch();
  bar->Init(parentBaseLayer, title, stateMask, std::move(onPreBack), std::move(callback));
  return bar;
}

void UILobbyMainUILayer::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  if (!topBars_)
    topBars_ = CreateUITopBars(this, TopTrans.Get(), "",
                               UIMainUITopBars::PlayerInfo | UIMainUITopBars::CommonResourceInfo);
  Voice->SetOpenTouch(true);
  LoadPortrait(Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId);
}

void UILobbyMainUILayer::OnExit() {
  BaseLayer::OnExit();
  if (topBars_) topBars_->DoRecycle();
  topBars_ = nullptr;
}

void UILobbyMainUILayer::OnFavouriteHeroChanged(int heroId) {
  LoadPortrait(heroId);
  Voice->StopVoice();
}

void UILobbyMainUILayer::OnRefreshSkinEvent(const std::shared_ptr<BaseCard>& card) {
  const int favourite = Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId;
  if (card && card->id == favourite) LoadPortrait(favourite);
}

void UILobbyMainUILayer::OnDialogClicked() {
  const auto hero = FindHero(Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId);
  if (!hero) return;
  if (!heroVoices_ || heroVoices_->Id != hero->id) {
    heroVoices_ = std::make_shared<HeroVoices>(hero.get());
    Voice->SetHeroVoices(heroVoices_);
  }
  Voice->OnClickHeroVoice();
}

void UILobbyMainUILayer::OnStartClicked() {
  const double now = engine::World::Get().Time.real_now;
  if (lastStart_ >= 0 && now - lastStart_ < 1) return;
  lastStart_ = now;
  Singleton<MainUIController>::Ref().OnEnterGameScene();
}

void UILobbyMainUILayer::OnMatchingEvent(int itype, int battleType, bool) {
  if (itype != static_cast<int>(NewArenaModel::MatchType::CancelMatch))
    NewArenaController::ShowPVPMatchLayer(static_cast<PVP::BattleType>(battleType));
}

void UILobbyMainUILayer::LoadPortrait(int heroId) {
  const auto hero = FindHero(heroId);
  if (!hero || !hero->cfg) return;
  Portrait->sprite = UITools::LoadObject<engine::Sprite>(hero->cfg->GetPeakPortrait(hero->activeSkinID));
  HeroName->SetText(hero->cfg->hero_name());
}

}  // namespace Game
