/*
 * Fills and refreshes the panel with the rival's mana, pile, hand count, avatar and name, and sets
 * off the last steps of loading the battle. Start clears the card area, fills the panel, gives the
 * card player its areas and positions, starts it, and then reports the layer as loaded. Later,
 * battle events lead to RefreshUI or OnRefreshCurCardNum, which read the numbers afresh from the
 * battle's models. Between refreshes the class keeps the pile number's normal colour, whether the
 * pile was empty, and the name widget that OnDestroy gives back.
 */
#include "battle/control/pvp_enemy_card_control_layer.h"

#include <charconv>

#include "battle/control/battle_role_info_tips.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/core/team.h"
#include "engine/core/signal.h"
#include "foundation/debug_model.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Game {

DESCRIBED(PvpEnemyCardControlLayer)

namespace {

// ShowLibrary paints the pile's number with this when the count is 0.
constexpr engine::Color kEmptyHand{0.84f, 0.1f, 0.1f, 1};

int TheirHand() {
  return static_cast<int>(Cards().GetCards(PVP::TeamType::Other).size());
}

void Pop(engine::Text& text, int number, float peak, float grow, float shrink) {
  UITools::PlayTextChangeScaleAnim(&text, number, engine::Vec3(peak), engine::Vec3(1), grow, shrink);
}

}  // namespace

void PvpEnemyCardControlLayer::Start() {
  while (!myCardArea->Children().empty()) myCardArea->Children().front()->DestroyNow();
  engine::Guard("the rival's panel", [this] { Fill(); });  // the battle waits for what follows

  BattleRoleInfoTips::StayBelow(*myCardAreaEffect);
  auto& player = Singleton<PvpNCardController>::Ref();
  player.InitEnemyCardAnimPos({.Cards = myCardArea,
                               .Effects = myCardAreaEffect,
                               .StartPos = cardStartArea->Position(),
                               .EndPos = {0, -80, 0},
                               .ShowPos = cardShowPos->Position()});
  player.Start();
  MessageCenter::DispatchMessage(PVP::RoleEvent::ReConnectInitCard);
  PVP::Stage::Scene().LoadUILayerFinish();
}

void PvpEnemyCardControlLayer::Fill() {
  // Taken before a refresh can paint the number red, since ShowLibrary restores this colour once
  // the pile has cards again.
  number_color_ = TxtEnmeyCardLibNum->color;
  OnShowBattleUIChange();
  const PVP::TeamPtr team = Battle().GetOtherTeam();
  if (!team) return;
  TxtEnmeyPowerNow->SetText(std::to_string(team->Mananow));
  TxtEnmeyPowerMax->SetText(std::to_string(team->Manamax));
  if (const auto back = UITools::LoadObject<engine::Sprite>(team->cardLibraryPath))
    CardLibIcon->sprite = back;
  TxtEnmeyCardLibNum->SetText(std::to_string(team->CardNum));
  TxtEnmeyCurCardNum->SetText(std::to_string(TheirHand()));
  if (auto* avatar = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, EnmeyHead.Get())) {
    avatar->RemoveClick();
    avatar->Init(team->avatarID, team->avatarFrameID);
  }
  // Stays 0 when TeamId does not begin with a number or the number does not fit; "12ab" gives 12.
  int id = 0;
  std::from_chars(team->TeamId.data(), team->TeamId.data() + team->TeamId.size(), id);
  const std::string nickname = team->LangNickName();
  PlayerNameFactory::OnCreatePlayerName(name_, PlayerNameRoot.Get(), nickname, id, 20, "#B2927B");
  if (name_) name_->SetPlayerNameData({.name = nickname, .playerId = id});
}

void PvpEnemyCardControlLayer::OnDestroy() {
  if (name_) PlayerNameFactory::OnReleasePlayerName(name_);
}

void PvpEnemyCardControlLayer::RefreshUI() {
  const PVP::TeamPtr team = Battle().GetOtherTeam();
  if (!team) return;
  Pop(*TxtEnmeyPowerNow, team->Mananow, 1.2f, 0.3f, 0.25f);
  Pop(*TxtEnmeyPowerMax, team->Manamax, 1.2f, 0.3f, 0.25f);
  Pop(*TxtEnmeyCardLibNum, team->CardNum, 2.1f, 0.22f, 0.1f);
  OnRefreshCurCardNum();
  ShowLibrary(team->CardNum);
}

// The effect plays on the step from empty to filled only: counts of 3, 0, 0, 5 play it once, at 5.
void PvpEnemyCardControlLayer::ShowLibrary(int cards) {
  TxtEnmeyCardLibNum->color = cards ? number_color_ : kEmptyHand;
  if (cards && library_was_empty_) {
    // Switched off first, so that it goes from inactive to active even when it was left on by the
    // last refill.
    Fx_CardLibResetEffect->SetActive(false);
    Fx_CardLibResetEffect->SetActive(true);
  }
  library_was_empty_ = cards == 0;
}

void PvpEnemyCardControlLayer::OnRefreshCurCardNum() {
  Pop(*TxtEnmeyCurCardNum, TheirHand(), 2.1f, 0.22f, 0.1f);
}

void PvpEnemyCardControlLayer::OnShowBattleUIChange() {
  // Fill calls this too, so the panel starts out as the switch stands and then follows its change
  // event.
  const bool show = Singleton<DebugModel>::Ref().IsShowBattleUI();
  cardStartArea->SetActive(show);
  ImgEnemyHead->SetActive(show);
}

}  // namespace Game
