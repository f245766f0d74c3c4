/*
 * Fills the screen that presents both teams before a battle. OnEnter does nearly all the work from
 * Battle()'s data: it asks for the player names, has FillSide lay out the heroes, quote and avatar
 * of each side, has FillRanks show the ranks, and last creates the two name tiles. Each place for
 * a hero is a UICommonVSItem that draws itself from the role it is handed. Portraits and names are
 * held until OnDestroy, which gives them back.
 */
#include "battle/around/ui_common_vs_layer.h"

#include <cstdlib>

#include "battle/core/pvp_scene_model.h"
#include "battle/perform/pvp_scene.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/constant.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/player_avatar.h"

namespace Game {

DESCRIBED(UICommonVSItem)
DESCRIBED(UICommonVSLayer)

namespace {

constexpr int kNameSize = 22;

// An empty path or an asset that does not load leaves the image as it was, so a picture set in the
// layout stays.
void SetSprite(engine::Image& image, const std::string& path,
               AssetBundleModel::LoadType type = AssetBundleModel::LoadType::None) {
  if (path.empty()) return;
  if (auto sprite = AssetBundleManager::Instance().LoadAsset<engine::Sprite>(path, type))
    image.sprite = std::move(sprite);
}

}  // namespace

// The coloured top depends on the side alone, so it is set before the check for Cfg; a role
// without one keeps its old texts and pictures.
void UICommonVSItem::RefreshUI(const PVP::Role& role) {
  SetSprite(*imgTop, LoadConfigMgr::GetResourceCode(Battle().IsMyTeam(role.TeamId) ? UIMyTop : UIOtherTop));
  if (!role.Cfg) return;
  txtJob->SetText(role.Cfg->hero_name());
  txtName->SetText(role.Cfg->hero_name1());
  // Loaded for release by hand, which UICommonVSLayer::OnDestroy does.
  SetSprite(*imgRole, role.Cfg->GetVsProtraitVoice(role.Skin()), AssetBundleModel::LoadType::ManualRelease);
  const int type = role.Cfg->heroType;
  // heroType counts from 1 and the table from 0: type 1 takes entry 0, while 0 or a type past the
  // end leaves the job picture alone.
  if (type >= 1 && type <= static_cast<int>(Constant::ImgVsTypePath.size()))
    SetSprite(*imgJob, LoadConfigMgr::GetResourceCode(Constant::ImgVsTypePath[type - 1]));
}

void UICommonVSLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  PvpScene::SendBattleType();  // the screen that he has come from may have told that he is back there
  const PVP::TeamPtr mine = Battle().GetMyTeam();
  const PVP::TeamPtr theirs = Battle().GetOtherTeam();
  const bool both = mine && theirs;
  // TeamId is text but the name calls want numbers; when a team is missing both ids stay 0 and go
  // unused.
  const int me = both ? std::atoi(mine->TeamId.c_str()) : 0;
  const int rival = both ? std::atoi(theirs->TeamId.c_str()) : 0;
  if (both) PlayerNameFactory::OnReqProtePlayerName(std::vector{me, rival});
  FmodComponent::PlayBGMByKey("MatchSucceed");
  FillSide(PVP::TeamType::My);
  FillSide(PVP::TeamType::Other);
  FillRanks();
  if (!both) return;
  PlayerNameFactory::OnCreatePlayerName(playerNameBase_, PlayerNameRoot.Get(), mine->LangNickName(), me,
                                        kNameSize, "#709BD6");
  PlayerNameFactory::OnCreatePlayerName(otherPlayerNameBase_, EnemyPlayerNameRoot.Get(),
                                        theirs->LangNickName(), rival, kNameSize, "#D37760");
  if (PlayerName* name = otherPlayerNameBase_->PlayName()) name->StandRight(true);
}

void UICommonVSLayer::Start() {
  SetSprite(*bg, LoadConfigMgr::GetResourceCode("UI_Common_VS_BGImg"));
}

void UICommonVSLayer::FillSide(PVP::TeamType side) {
  const bool my = side == PVP::TeamType::My;
  const auto& places = my ? MyItemArr : EnemyItemArr;
  const PVP::TeamPtr team = Battle().GetTeam(side);
  for (size_t i = 0; i < places.size(); ++i) {
    // With three heroes and five places, places 3 and 4 are switched off; heroes beyond the last
    // place are not shown.
    const bool there = team && i < team->Roles.size();
    places[i]->Object().SetActive(there);
    if (there) places[i]->RefreshUI(*team->Roles[i]);
  }
  if (!team) return;
  const std::string& quote = LanguageMgr::LanguageUI("UI_Common_VsLayer_Prefab_1");
  engine::Text& words = my ? *txtMyContent : *txtEnemyContent;
  words.SetText(quote + team->signature);
  (my ? txtMyRoleName : txtEnemyRoletName)->SetText(team->LangNickName());
  if (auto* avatar = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar,
                                                                 (my ? TranMyRole : TranEnemyRole).Get()))
    avatar->Init(team->avatarID, team->avatarFrameID);
}

void UICommonVSLayer::FillRanks() {
  const PVP::BattleType type = Battle().battleType;
  const bool ranked = type == PVP::BattleType::Standard || type == PVP::BattleType::Ranking;
  for (const auto& rank : RankObj) rank->SetActive(ranked);
  if (!ranked) return;
  const auto* ranks = Cfg_Rank_JsonReader::Get<Cfg_Rank_JsonReader>();
  // RankNames and RankIcons must follow the order of kSides. A team or row that is not found
  // empties the name but leaves the icon.
  for (size_t i = 0; i < 2 && i < RankNames.size() && i < RankIcons.size(); ++i) {
    const PVP::TeamPtr team = Battle().GetTeam(PVP::kSides[i]);
    const auto* row =
        ranks && team ? ranks->GetRankJsonDataFromRank(team->rank, static_cast<int>(type)) : nullptr;
    RankNames[i]->SetText(row ? row->rankName() : std::string());
    if (row) SetSprite(*RankIcons[i], row->rankIcon);
  }
}

// Both names are released even when OnEnter made none for want of a team.
void UICommonVSLayer::OnDestroy() {
  BaseDialogLayer::OnDestroy();
  Singleton<AssetBundleModel>::Ref().ReleaseManualReleaseAb();  // the manager may be gone already
  PlayerNameFactory::OnReleasePlayerName(playerNameBase_);
  PlayerNameFactory::OnReleasePlayerName(otherPlayerNameBase_);
}

}  // namespace Game
