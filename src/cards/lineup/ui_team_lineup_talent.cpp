/*
 * Opens a dialog in which the player picks, learns or forgets talents for one hero, and turns each
 * choice into a request. ShowTalentDialog hands the dialog three callbacks. Picking a talent goes
 * through Use, which edits a copy of the current lineup and sends the whole of it; the other two
 * send just the talent's ID with the hero's id.
 */
#include "cards/lineup/ui_team_lineup_talent.h"

#include <algorithm>

#include "cards/choose/ui_talent_overview_layer.h"
#include "cards/collecting_controller.h"
#include "cards/lineup/team_lineup_controller.h"
#include "engine/core/log.h"
#include "foundation/singleton.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

using Member = TeamLineupModel::TeamLineupMember;

/// None when the hero is not in it.
Member* FindHero(TeamLineupModel::TeamLineup& lineup, const std::string& uid) {
  // The pointer leads into the given lineup, so it holds only while that lineup lives and its list
  // of members stays unchanged.
  const auto member = std::ranges::find(lineup.teamLineupMembers, uid, &Member::roleUid);
  return member == lineup.teamLineupMembers.end() ? nullptr : &*member;
}

// Asks for the current lineup anew instead of taking the one that ShowTalentDialog saw, as it may
// have changed while the dialog was open.
void Use(const BaseCard& hero, int talentID) {
  const TeamLineupModel::Lineup current = Singleton<TeamLineupModel>::Ref().GetCurTeamLineup();
  if (!current) return;
  // The answer brings it into the model: a refused talent leaves no trace.
  TeamLineupModel::TeamLineup changed = *current;
  if (Member* member = FindHero(changed, hero.uid)) {
    engine::LogUsual("UpdateTeamLineupTalent heroID:{}, {} --> {}", hero.id, member->talentID, talentID);
    member->talentID = talentID;
  }
  Singleton<TeamLineupController>::Ref().OnReq1201(
      changed, [] { LayerManager::Close(LayerType::UI_Common_Hero_Talent_Layer); });
}

}  // namespace

void UITeamLineupTalent::ShowTalentDialog(const std::shared_ptr<BaseCard>& baseCard) {
  const TeamLineupModel::Lineup lineup = Singleton<TeamLineupModel>::Ref().GetCurTeamLineup();
  if (!baseCard || !lineup) return;
  // Null for a hero outside the lineup; the dialog then gets talent 0.
  const Member* member = FindHero(*lineup, baseCard->uid);
  engine::LogUsual("ShowTalentDialog talentID {}", member ? member->talentID : 0);
  // Shares ownership of the hero, who thus lives as long as this callback; the other two copy only
  // his id.
  const CollectingAction use = [baseCard](CollectingItemPtr item) { Use(*baseCard, item->ID); };
  const CollectingAction learn = [hero = baseCard->id](CollectingItemPtr item) {
    Singleton<CollectingController>::Ref().OnReq1620(item->ID, hero);
  };
  const CollectingAction forget = [hero = baseCard->id](CollectingItemPtr item) {
    Singleton<CollectingController>::Ref().OnReq1622(item->ID, hero);
  };
  LayerManager::ShowLayer(
      LayerType::UI_Common_Hero_Talent_Layer, LayerKind::PopUpTapOutside,
      Bundle()
          .Put(UICollectionOverviewLayer::BaseCardKey, baseCard)
          .Put(UICollectionOverviewLayer::UseItemCallbackKey, use)
          .Put(UICollectionOverviewLayer::UnlockItemCallbackKey, learn)
          .Put(UITalentOverviewLayer::LockItemCallbackKey, forget)
          .Put(UITalentOverviewLayer::TelentIDKey, member ? member->talentID : 0)
          .Put(UITalentOverviewLayer::TelentUIModeKey, static_cast<int>(TalentModel::TelentUIType::Lineup)));
}

}  // namespace Game
