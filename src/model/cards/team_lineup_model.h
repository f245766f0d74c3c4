#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/base_model.h"
#include "foundation/singleton.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class Lineup;
class ShowLineup;
}  // namespace Protocol

namespace Game {

enum class CardItemType;

/// The player's lineups: `Singleton<TeamLineupModel>`. Each has four heroes, with equipment and a talent, and
/// two items. One of them is current: the one in use, or being edited. Edits happen in place; a save sends it
/// to the server, whose answer replaces it by a new object: keep no lineup across a save.
class TeamLineupModel : public BaseModel {
 public:
  struct TeamLineupMember {
    std::string roleUid;                                  // of the owned hero; empty: none
    int equipID = 0;                                      // 0: none
    int talentID = 0;                                     // 0: none
    int roleID = 0, roleLv = 0, equipLv = 0, skinID = 0;  // only in the tournament, whose heroes are lent
    // As the server knows them.
    std::string roleUidLast;
    int talentIDLast = 0;
  };
  struct TeamLineup {
    int itype = 0;  // kOrdinary or kPeak
    int id = 0;     // within its kind, from 0
    int win = 0;
    bool isUse = false;
    std::string name;
    std::vector<TeamLineupMember> teamLineupMembers;
    std::vector<int> itemIDs;  // 0: none
  };
  using Lineup = std::shared_ptr<TeamLineup>;

  /// Somebody else's lineup, to be shown.
  struct LineUpRoleInfo {
    int LineUpPos = 0;  // from 1
    std::string HeroUid;
    int EquipCfgId = 0, HeroCfgId = 0, Herolv = 0, EquipLv = 0;
  };
  struct LineUpItemInfo {
    int LineUpPos = 0;  // from 1
    int ItemCfgId = 0;
  };
  struct LineUpInfo {
    std::vector<LineUpRoleInfo> roleLineUpList;
    std::vector<LineUpItemInfo> itemLineUpList;
  };

  enum class TeamLineupTy { Common, Peak };  // which one a drag edits
  enum class TeamLineupOp { Add, Dis };
  /// What the player chooses a lineup for.
  enum class TeamLineupChooseType { PreGroup, Peak, Collect, Exchange, TrialLevel };

  static constexpr int kOrdinary = 1, kPeak = 6;            // kinds
  static constexpr int LineUpIndex6 = 5, LineUpIndex7 = 6;  // need the paid war order
  static constexpr int kHeroes = 4, kItems = 2;
  /// The setting that tells whether the player has seen one of those two since he has them.
  static std::string SeenKey(int lineup);

  /// Of the heroes' classes, by number. Colours for rich text.
  static const std::array<std::string_view, 6> colorName, colorValue;

  /// A card is being dragged: no second one can be lifted.
  bool IsDraging = false;

  // --- what the server tells
  /// All of them at a login. Who is just changing the current one goes on with his changes: the editor saves
  /// or undoes them when it closes.
  void Hear(const google::protobuf::RepeatedPtrField<Protocol::Lineup>& lineups);
  /// Takes the place of all that is known. The ordinary one in use becomes current.
  void InitTeamLineup(const google::protobuf::RepeatedPtrField<Protocol::Lineup>& lineups);
  static Lineup ParseTeamLineup(const Protocol::Lineup& lineup);
  static LineUpInfo ParseShowLineup(const Protocol::ShowLineup& lineup);
  /// Takes the place of the one with its kind and number; when it is in use it becomes current.
  void UpdateTeamLineup(const Lineup& teamLineup);
  /// Nothing is known and nothing is current.
  void ClearAll();
  void Clear() { teamLineups_.clear(); }
  /// Takes a forgotten talent out of all lineups, also of what an undo would bring back.
  void ForgetTalent(std::string_view heroUid, int talentID);

  // --- all of them
  /// None when there is none.
  Lineup Get(int battleType, int indexID) const;
  const std::vector<Lineup>& GetTeamLineups() const { return teamLineups_; }
  /// One of the heroes everybody has; not stored.
  Lineup CreateDefaultTeamLineup(int indexID) const;

  // --- the current one; none when the server has sent none
  const Lineup& GetCurTeamLineup() const { return curTeamLineup_; }
  void SetCurTeamLineup(Lineup teamLineup) { curTeamLineup_ = std::move(teamLineup); }
  /// The one in use of that kind becomes current, else the last one.
  void SwitchTeamLineupByBattleType(int battleType);
  /// Undoes what has not been saved.
  void ResetCurTeamLineup();
  /// Puts a card into the first free place, or takes it out. False when nothing changed. A hero who returns
  /// has the talent again that he had here.
  bool DoTeamLineupForHero(const std::string& heroUID, TeamLineupOp ty);
  /// What a hero of the player would use in it: the talent he had here when it was saved, else his own.
  int FindTalentID(const std::string& heroUID) const;
  bool DoTeamLineupForEquip(int equipID, TeamLineupOp ty);
  bool DoTeamLineupForItem(int itemID, TeamLineupOp ty);
  std::vector<int> GetTeamLineupBaseCardIDs() const;  // items, then equipment
  std::vector<std::string> GetTeamLineupBaseCardUIDs() const;

  // --- places of a lineup, by kind of card and number
  /// What stands in them changes places; one may be empty. Heroes take their talents along, equipment stays.
  static void Exchange(TeamLineup& teamLineup, CardItemType kind, size_t from, size_t to);
  static void TakeOut(TeamLineup& teamLineup, CardItemType kind, size_t place);

  const Lineup& GetPeakTeamLineup() const { return peakTeamLineup_; }
  void SetPeakTeamLineup(Lineup teamLineup) { peakTeamLineup_ = std::move(teamLineup); }

  // --- questions. Without a lineup they are about the current one.
  /// Whether it may fight; else `errorMsg` says why not, in rich text.
  bool CheckTeamLineup(std::string& errorMsg, const TeamLineup* teamLineup = nullptr) const;
  /// The faulty places of the current one: heroes 0 to 3, their equipment 4 to 7, items 8 and 9.
  std::array<bool, 10> CheckTeamLineupErrorPos() const;
  int GetTotalTeamLineupMp(const TeamLineup* teamLineup = nullptr) const;
  void GetTeamLineupInfo(float& avgMp, float& avgLv, int& totalStar,
                         const TeamLineup* teamLineup = nullptr) const;
  /// What is sent to save it. A saved lineup is always the one in use.
  static Protocol::Lineup ChangeTeamLineup2Protocol(const TeamLineup& teamLineup);

  // --- the mana curve of the current one: for each cost from 0 to 5 the classes of its cards
  void DoTeamLineupColorLine();
  void AddColorLine(int mp, int skillType);
  /// Sorts them; answers the length of the longest.
  int GetMaxColorLineMp();
  const std::map<int, std::vector<int>>& GetcolorLineDict() const { return colorLineDict_; }

 private:
  const TeamLineup* OrCurrent(const TeamLineup* teamLineup) const {
    return teamLineup ? teamLineup : curTeamLineup_.get();
  }
  void MakeCurrent(const Lineup& teamLineup);

  std::vector<Lineup> teamLineups_;  // in the order in which they first came
  Lineup curTeamLineup_, peakTeamLineup_;
  TeamLineup curServerTeamLineup_;  // the current one as it was when it became current
  bool hasServerTeamLineup_ = false;
  std::map<int, std::vector<int>> colorLineDict_;
};

inline TeamLineupModel& TeamLineups() {
  return Singleton<TeamLineupModel>::Ref();
}

}  // namespace Game
