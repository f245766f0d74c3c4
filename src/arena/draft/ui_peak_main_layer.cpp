/*
 * Frames a card draft: a panel for each player, and between them a stage view chosen by the stage
 * number of the match. Each refresh reads the match afresh from PeakModel, and server messages or
 * the pool's CardMarked event set the refreshes off. Both panels run through the same code, with a
 * Side holding the widgets of one of them. RefreshTeam only appends tiles, so cards that may have
 * changed order need ClearTiles first. New tiles look up their starting point in the stage view,
 * so the teams are refreshed before that view is replaced.
 */
#include "arena/draft/ui_peak_main_layer.h"

#include <algorithm>
#include <string>

#include "arena/draft/ui_peak_stage1_view.h"
#include "battle/core/pvp_scene_model.h"
#include "config/load_config_mgr.h"
#include "engine/motion/tween.h"
#include "engine/ui/layout.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"
#include "model/player/player_model.h"
#include "model/player/reports.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/picture.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIPeakMainLayer)

namespace {

constexpr float kTileScale = 0.55f;

// The returned shared_ptr keeps the match alive for the caller even if the model replaces it
// meanwhile. It may be null, so each caller tests it.
std::shared_ptr<const Protocol::PeakStage> Match() {
  return Singleton<PeakModel>::Ref().peakStageObj.peakStage;
}

}  // namespace

void UIPeakMainLayer::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  // The three place lists must stand in the order of Kind, since places and tiles are indexed by
  // it. They are pointers to the layer's own vectors, not copies.
  left_ = {PanelLeftHead, MyPlayerNameRoot, TextLeftFrist,
           ImgLeftFrist,  NextLeft,         {&LeftHeros, &LeftEquips, &LeftItems}};
  right_ = {PanelRightHead, EnemyPlayerNameRoot, TextRightFrist,
            ImgRightFrist,  NextRight,           {&RightHeros, &RightEquips, &RightItems}};
  ReportDoing(Constant::EnumGameModelType::RankChoose);
  FullUI();
}

void UIPeakMainLayer::OnExit() {
  BaseLayer::OnExit();
  Singleton<PeakModel>::Ref().Clear();
}

void UIPeakMainLayer::OnDestroy() {
  ClearTiles();
  for (Side* side : {&left_, &right_}) {
    // FullUI turns the right-hand name to MiddleRight. The alignment is put back before the
    // release, while the holder still leads to the name.
    if (const auto* name = side->player ? side->player->PlayName() : nullptr)
      if (auto* line = name->Object().Get<engine::HorizontalLayout>())
        line->align_children = engine::TextAnchor::MiddleLeft;
    PlayerNameFactory::OnReleasePlayerName(side->player);
    if (side->avatar) side->avatar->DoRecycle();
  }
  BaseLayer::OnDestroy();
}

void UIPeakMainLayer::ClearTiles() {
  for (Side* side : {&left_, &right_})
    for (auto& tiles : side->tiles) {
      for (const auto& tile : tiles)
        if (tile) {
          // A tile may still be in flight, and its tweens must not go on moving it once it has
          // been recycled.
          engine::DropTweens(tile->Object());
          tile->DoRecycle();
        }
      // RefreshTeam starts at tiles.size(), so emptying the list makes it build again from the
      // first place.
      tiles.clear();
    }
}

// ---------------------------------------------------------------- the players

void UIPeakMainLayer::FullUI() {
  SetPicture(ImgBg, "SglPic_PVPDuel_BgImage");
  // Card 0 stands for no card: both glows go out and nothing else happens.
  OnCardMarked(0, 0);
  const auto match = Match();
  if (!match) return;
  PlayerNameFactory::OnReqProtePlayerName({match->left().userid(), match->right().userid()});
  // The right side gets the opposite value, so the two badges can't both say first.
  const bool first = PlayerModel::IsMyTeam(match->firstuserid());
  ShowPlayer(left_, match->left(), first, "#C6CEEB");
  ShowPlayer(right_, match->right(), !first, "#E8998D");
  if (const auto* name = right_.player ? right_.player->PlayName() : nullptr)
    if (auto* line = name->Object().Get<engine::HorizontalLayout>())
      line->align_children = engine::TextAnchor::MiddleRight;
  FirstHandEffect->SetParent(first ? &ImgLeftFrist->Object() : &ImgRightFrist->Object());
  // Clears what offset the change of parent left, so that the effect sits right on the badge.
  FirstHandEffect->ResetLocal();
  // On entering there is no stage view yet, so these tiles appear in their places without a
  // flight.
  RefreshTeams();
  SlideIn();
  RefreshStageView();
}

void UIPeakMainLayer::ShowPlayer(Side& side, const Protocol::Peak& player, bool isFirst, const char* color) {
  int avatar = 0, frame = 0;
  CollectingModel::ParseAvatar(player.avatar(), avatar, frame);
  // The avatar is created once; a later call only fills it again.
  if (!side.avatar)
    side.avatar = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, side.head.Get());
  if (side.avatar) side.avatar->Init(avatar, frame);
  side.order->SetText(
      LanguageMgr::LanguageUI(isFirst ? "ui_lobby_peak_first_hand" : "ui_lobby_peak_second_hand"));
  SetPicture(side.badge, isFirst ? "UI_Common_ChangeCar1st" : "UI_Common_ChangeCar2nd");
  PlayerNameFactory::OnCreatePlayerName(side.player, side.name.Get(), player.nickname(), player.userid(), 22,
                                        color);
}

void UIPeakMainLayer::SlideIn() {
  constexpr float kWay = 80, kSeconds = 0.6f, kPlayersAt = 0.56f, kFade = 0.04f;
  FirstHandEffect->SetActive(false);
  // The resting height is read before the panel is lifted by 80, because the tween has to end
  // there.
  const float home = TopTrans->LocalPosition().y;
  TopTrans->SetLocalPosition({TopTrans->LocalPosition().x, home + kWay, 0});
  engine::MoveLocalTo(*TopTrans, engine::Axis::Y, home, kSeconds);
  for (const auto& players : {LeftPlayerCanvasGrp, RightPlayerCanvasGrp}) players->alpha = 0;
  engine::FadeTo(*LeftPlayerCanvasGrp, 1, kFade).SetDelay(kPlayersAt);
  // The fade ends at 0.56 + 0.04 = 0.6 s, just as the top panel lands, and only then does the
  // effect light up.
  engine::FadeTo(*RightPlayerCanvasGrp, 1, kFade).SetDelay(kPlayersAt).OnComplete(this, [this] {
    FirstHandEffect->SetActive(true);
  });
}

// ---------------------------------------------------------------- what they have picked

void UIPeakMainLayer::RefreshTeams() {
  const auto match = Match();
  if (!match) return;
  RefreshTeam(left_, match->left());
  RefreshTeam(right_, match->right());
}

void UIPeakMainLayer::RefreshTeam(Side& side, const Protocol::Peak& player) {
  struct Picked {
    // Equipment and items keep -1 for skin and talent; a hero without talents gets talent 0
    // instead.
    int id = 0, skin = -1, talent = -1;
  };
  std::array<std::vector<Picked>, 3> picked;
  for (const Protocol::Role& role : player.roles())
    picked[kHeroes].push_back(
        {role.rolecfgid(), role.skin(), role.talents().empty() ? 0 : role.talents(0).talentid()});
  for (const Protocol::Equip& equip : player.equips()) picked[kEquips].push_back({equip.equipid()});
  for (const int item : player.items()) picked[kItems].push_back({item});

  const CardModel& cards = Singleton<CardModel>::Ref();
  // Null when there is no stage view or it holds no pool; new tiles then skip the flight.
  auto* pool = stage_view_ ? stage_view_->Get<UIPeakStage1View>() : nullptr;
  for (const Kind kind : {kHeroes, kEquips, kItems}) {
    const auto& places = *side.places[kind];
    auto& tiles = side.tiles[kind];
    // Only what is missing gets built: with 3 tiles standing, 4 heroes picked and 5 places, the
    // loop runs for index 3 alone. Picks beyond the number of places are not shown.
    for (size_t i = tiles.size(); i < std::min(places.size(), picked[kind].size()); ++i) {
      auto* tile =
          UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, places[i].Get());
      // A tile that failed to be created is stored too, so that index i keeps meaning place i.
      // Later loops over the tiles therefore test for null.
      tiles.emplace_back(tile);
      if (!tile) continue;
      const Picked& card = picked[kind][i];
      tile->Init(card.id, -1, card.skin, kind == kHeroes ? -1 : 0, card.talent);
      tile->HideLv(true);
      tile->HideRarity(true);
      tile->SetTalentPositionOffset({5, 0}, 1.2f);
      if (kind == kHeroes) tile->HideTalentIcon();
      tile->SetTalentActive(false);
      tile->EnableTouch(false);
      tile->Object().SetLocalScale(kTileScale);
      // It flies from its place in the pool.
      const DraftCard* from = pool ? pool->Find(card.id) : nullptr;
      if (!from) continue;
      constexpr float kFlight = 0.26f;
      // The tile is a child of its place, so it is set to the card's world position and then moved
      // to local zero, shrinking from 1 to 0.55 on the way.
      tile->Object().SetPosition(from->Object().Position());
      tile->Object().SetLocalScale(1);
      engine::MoveLocalTo(tile->Object(), engine::Vec3(0), kFlight).SetEase(engine::Ease::OutCubic);
      engine::ScaleTo(tile->Object(), kTileScale, kFlight);
    }
  }
  // Equipment wears the colour of its hero.
  for (size_t i = 0; i < side.tiles[kEquips].size(); ++i) {
    // The equipment at index i goes with the hero at index i, and gets colour 0 while there is
    // none. All tiles are gone through, not just new ones, since the hero may be picked after his
    // equipment.
    const auto hero = i < picked[kHeroes].size() ? cards.GetBaseCard(picked[kHeroes][i].id) : nullptr;
    if (side.tiles[kEquips][i]) side.tiles[kEquips][i]->RefreshImgFrameBg(hero ? hero->colorTy : 0);
  }
}

void UIPeakMainLayer::OnCardMarked(int card, int user) {
  NextLeft->Object().SetActive(false);
  NextRight->Object().SetActive(false);
  const auto known = card ? Singleton<CardModel>::Ref().GetBaseCard(card) : nullptr;
  if (!known) return;
  Side& side = PlayerModel::IsMyTeam(user) ? left_ : right_;
  // The card type serves directly as an index, so its values have to agree with Kind.
  const auto kind = static_cast<size_t>(known->ty);
  // The tile count is also the index of the next free place: with 2 heroes shown, the glow goes to
  // index 2, the third. A full row gets no glow.
  const size_t next = side.tiles[kind].size();
  if (next >= side.places[kind]->size()) return;
  engine::Object& glow = side.next->Object();
  glow.SetPosition((*side.places[kind])[next]->Position());
  glow.SetActive(true);
}

// ---------------------------------------------------------------- the stages

void UIPeakMainLayer::OnRsp1470() {
  // The view is rebuilt right here; a delayed refresh still pending would build it a second time.
  delayed_.Stop();
  ClearTiles();
  RefreshTeams();
  RefreshStageView();
}

void UIPeakMainLayer::OnRsp1480() {
  OnCardMarked(0, 0);
  const auto match = Match();
  // When the stage differs, the standing tiles are kept, and only new picks fly in from the old
  // pool, which stays for another second.
  if (match && match->stage() == shown_stage_) ClearTiles();  // he has come back, and may have moved cards
  RefreshTeams();
  // Stopped before the restart, so that at most one delayed refresh is pending.
  delayed_.Stop();
  delayed_ = Run(DelayRefreshStageView());
}

void UIPeakMainLayer::OnBattleResult() {
  LayerManager::CloseDownTo(GetIntent()->LayerType);
}

engine::Routine UIPeakMainLayer::DelayRefreshStageView() {
  // Leaves the old pool on screen while the last tile makes its flight of 0.26 s.
  co_await engine::Seconds(1);
  RefreshStageView();
}

void UIPeakMainLayer::RefreshStageView() {
  if (stage_view_) stage_view_->DestroyNow();
  const auto match = Match();
  shown_stage_ = match ? match->stage() : 0;
  // Stage 2 loads the prefab with 3 in its name. Any other number, such as the 0 set when there is
  // no match, shows no view.
  const char* const key = shown_stage_ == 1   ? "UI_Lobby_PeakStage_1_Prefab"
                          : shown_stage_ == 2 ? "UI_Lobby_PeakStage_3_Prefab"
                                              : nullptr;
  if (!key) return;
  stage_view_ = AssetBundleManager::Instance().LoadPrefabNotPool(LoadConfigMgr::GetResourceCode(key),
                                                                 PanelContent.Get());
  if (stage_view_) stage_view_->Stretch();
  // The views ask which player is the one at this device.
  PvpSceneModel& battle = Battle();
  battle.ResetWatchStatus();
  battle.ResetTvStatus();
}

}  // namespace Game
