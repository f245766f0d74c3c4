/*
 * Fills the closing screen from what Battle() holds: the log lines, the falls, the result and both
 * teams, which must all be there before OnEnter. The layer sorts the lines by side and gives each
 * to a column, through Init for a hero and InitItem for the items. The column draws its cards with
 * their stars, then the figure, then bars that grow on top of each other. Afterwards only messages
 * about the rival change the screen, and their handlers let through just those that carry
 * RivalId().
 */
#include "battle/around/ui_battle_result_info_layer.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "battle/core/pvp_scene_controller.h"
#include "battle/core/stage.h"
#include "battle/core/told_battle.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "engine/services/device.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "model/battles/battle_names.h"
#include "model/battles/fighting_a_duel.h"
#include "model/battles/match_level_model.h"
#include "model/battles/new_arena_model.h"
#include "model/battles/peak_model.h"
#include "model/cards/card_model.h"
#include "model/people/requests.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/dialogs/doors.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/tiles/common_card_simple.h"
#include "ui/tiles/player_avatar.h"

namespace Game {

DESCRIBED(UIBattleResultInfoHeroPos)
DESCRIBED(UIBattleResultInfoLayer)

namespace {

constexpr const char* kGain = "#6DBE58";
constexpr const char* kLoss = "#D65F5C";
constexpr engine::Color kRaised{144 / 255.f, 254 / 255.f, 110 / 255.f, 1};  // levels of a hard battle
constexpr float kFirstDelay = 0.3f, kNextDelay = 0.08f;  // seconds from one column to the next

/// The server's account of a side's stars; none when it has sent none.
const Protocol::GrStar* StarsOfTeam(const PVP::TeamPtr& team) {
  // The message names a team by number and the battle by text, so they are compared as text. The
  // pointer leads into the battle's own result and is good only as long as that result stands.
  const auto& result = Battle().battleResult.GameResult;
  if (!team || !result) return nullptr;
  for (const Protocol::GrStar& star : result->star())
    if (std::to_string(star.teamid()) == team->TeamId) return &star;
  return nullptr;
}

// A card without an entry counts as 0. It is looked up with find, because at() of a protobuf map
// does not forgive a missing key and the map is const.
int ValueOf(const google::protobuf::Map<int32_t, int32_t>& map, int key) {
  const auto found = map.find(key);
  return found == map.end() ? 0 : found->second;
}

/// What somebody else owns, who is watched, is not known here.
bool IsPlayersOwnSide() {
  // True for whoever fought himself, and for a spectator only if WatcherUserID is his own account.
  return !Battle().IsSpectator() ||
         Battle().WatcherUserID == Singleton<PlayerModel>::Ref().AccountInfo.userId;
}

/// Teams bring their rank from before the battle. The player's own side has the new one, as its stars do.
const Cfg_Rank_JsonData* ShownRank(PVP::TeamType side, PVP::BattleType type) {
  const int mode = static_cast<int>(type);
  const NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  const auto& season = type == PVP::BattleType::Ranking ? arena.ranking : arena.standard;
  // My rank is worked out from the season's score. Without a season, for a spectator and for the
  // rival, the rank that the team brought is used. Null when there is no team or no table, so
  // callers must check.
  if (side == PVP::TeamType::My && season && !Battle().IsSpectator())
    return MatchLevelModel::GetRankDataFromPoint(season->score(), mode).cfgData;
  const PVP::TeamPtr team = Battle().GetTeam(side);
  const auto* ranks = Cfg_Rank_JsonReader::Get<Cfg_Rank_JsonReader>();
  return team && ranks ? ranks->GetRankJsonDataFromRank(team->rank, mode) : nullptr;
}

// Everything that is not above 0 gets the colour of a loss, 0 as well. Both callers leave before
// they come here with a 0.
engine::Color ColorOf(int change) {
  engine::Color color{1};
  Parse(change > 0 ? kGain : kLoss, color);
  return color;
}

}  // namespace

// ---------------------------------------------------------------- a column

void UIBattleResultInfoHeroPos::Init(const PVP::BattleShowLog& battleShowLog, bool isShowStar,
                                     float delayTime, bool isAI) {
  // The fields come first: SetCard, ShowHero and InitProgress all read them. The order of those
  // matters too, as ShowHero looks whether the second box has got a card.
  log_ = battleShowLog;
  isShowStar_ = isShowStar;
  isMyTeam_ = Battle().IsMyTeam(log_.teamid);
  isAI_ = isAI;
  delayTime_ = delayTime;
  Object().SetActive(true);
  // Without a role the card still appears, with -1 for its talent and its skin.
  const PVP::RolePtr role = Battle().GetRole(log_.cellid);
  SetCard(log_.roleid, log_.lv, BoxA(), role ? role->TalentID : -1, role ? role->Skin() : -1);
  SetCard(log_.equipid, log_.equipLv, BoxB(), -1, -1);
  ShowHero();
  InitProgress();
}

void UIBattleResultInfoHeroPos::InitItem(const PVP::BattleShowLog& battleShowLog, const std::string& teamID,
                                         bool isMyTeam, bool isShowStar, float delayTime, bool isAI) {
  // The line of the items has no hero, so the side is handed in and the cards come from the team's
  // Items instead of the log. A missing item becomes id 0, for which SetCard leaves the box empty.
  log_ = battleShowLog;
  isShowStar_ = isShowStar;
  isMyTeam_ = isMyTeam;
  isAI_ = isAI;
  delayTime_ = delayTime;
  Object().SetActive(true);
  const PVP::TeamPtr team = Battle().GetTeam(std::string_view(teamID));
  const std::vector<int> items = team ? team->Items : std::vector<int>();
  SetCard(items.size() > 0 ? items[0] : 0, -1, BoxA(), -1, -1);
  SetCard(items.size() > 1 ? items[1] : 0, -1, BoxB(), -1, -1);
  ShowHero();
  InitProgress();
}

UIBattleResultInfoHeroPos::Box UIBattleResultInfoHeroPos::BoxA() const {
  return {*TranBoxA, *StarA, *TextStarA, *TextStarAUp, *TextInfoA, *AnimTextStarA, *AnimTextStarAUp};
}
UIBattleResultInfoHeroPos::Box UIBattleResultInfoHeroPos::BoxB() const {
  return {*TranBoxB, *StarB, *TextStarB, *TextStarBUp, *TextInfoB, *AnimTextStarB, *AnimTextStarBUp};
}

void UIBattleResultInfoHeroPos::SetCard(int id, int lv, const Box& box, int talent, int skin) {
  // Both are hidden before the first way out, so that a box without a card shows neither a change
  // nor a note.
  box.star.SetActive(false);
  box.note.Object().SetActive(false);
  if (id == 0) return;
  auto* tile = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, &box.root);
  if (!tile) return;
  tile->Init(id, lv, skin, -1, talent);
  tile->HideRarity(true);
  tile->HideLv(true);
  // Ranked battles show no talents, but for the days with a random pool.
  if (Battle().battleType == PVP::BattleType::Ranking && !PeakModel::IsRandomCardPool())
    tile->SetTalentActive(false);
  if (isShowStar_) {
    tile->ShowStar();
    // A computer's stars are made up by ShowAIStar, those of others come from the server's
    // account. Both need isAI_ and isMyTeam_ to be set already.
    tile->SetStar(isAI_ ? ShowAIStar(id) : StarsOf(id));
  } else {
    tile->HideStar();
  }
  // From here on it is about the player's side alone: the task, the raised level, the change in
  // stars and the note on lent cards.
  if (!isMyTeam_) return;
  tile->ShowTaskImg();
  if (const PVP::TeamPtr team = Battle().GetMyTeam(); team && std::ranges::count(team->difficultUpIds, id))
    tile->ChangeLvColor(kRaised);
  // A card that CardModel knows shows how its stars have changed. One that it does not know is
  // taken as lent, but the note appears only if the side is the player's own: a spectator's
  // collection says nothing of somebody else's cards.
  if (Singleton<CardModel>::Ref().Get(id))
    ShowStars(id, box);
  else
    box.note.Object().SetActive(IsPlayersOwnSide());  // lent for this battle
}

// Stars from before the battle plus the change, which counts only if CardModel has the card. With
// 30 before and 1 won it gives 31; with 2 before and 5 lost it stops at 0. Without an account from
// the server it is 0.
int UIBattleResultInfoHeroPos::StarsOf(int id) const {
  const Protocol::GrStar* stars =
      StarsOfTeam(Battle().GetTeam(isMyTeam_ ? PVP::TeamType::My : PVP::TeamType::Other));
  if (!stars) return 0;
  const int change = Singleton<CardModel>::Ref().Get(id) ? ValueOf(stars->cardstars(), id) : 0;
  return std::max(ValueOf(stars->cardoriginalstars(), id) + change, 0);
}

int UIBattleResultInfoHeroPos::ShowAIStar(int id) const {
  // A computer has no stars of its own: about as many as the player's card in the same place.
  int mirrored = 0;
  // Both items of the computer are measured by my first one. Without items `mirrored` stays 0, and
  // the count starts from 0 stars.
  if (log_.cellid.empty()) {
    const PVP::TeamPtr mine = Battle().GetMyTeam();
    if (mine && !mine->Items.empty()) mirrored = mine->Items.front();
  } else {
    // Lines are paired by their order within each side: the rival's third hero is measured by my
    // third, equipment by equipment. If my side has fewer lines, `mirrored` stays 0.
    std::vector<const PVP::BattleShowLog*> mine, theirs;
    for (const PVP::BattleShowLog& line : Battle().BattleShowLogs)
      (Battle().IsMyTeam(line.teamid) ? mine : theirs).push_back(&line);
    const auto own = std::ranges::find(theirs, log_.cellid, [](const auto* line) { return line->cellid; });
    const auto index = static_cast<size_t>(own - theirs.begin());
    if (index < mine.size()) mirrored = id == log_.equipid ? mine[index]->equipid : mine[index]->roleid;
  }
  const auto card = mirrored ? Singleton<CardModel>::Ref().GetBaseCard(mirrored) : nullptr;
  const int limit = LoadConfigMgr::GetGlobalInt(STAR_UPPER_LIMIT_CONFIG_FIELD);
  // The random part runs from -32 to 31, so a card of 40 stars gives 8 to 71 before the limit cuts
  // it. The limit is kept from falling below 0, because std::clamp must not get an upper bound
  // under its lower one. Each call draws anew, so the same card may show another number next time.
  const int stars = std::clamp((card ? card->star() : 0) + std::rand() % 64 - 32, 0, std::max(limit, 0));
  engine::LogUsual("ShowAIStar {0}, {1}, {2}",
                   log_.cellid.empty()  ? "item"
                   : id == log_.equipid ? "equipment"
                                        : "hero",
                   id, stars);
  return stars;
}

void UIBattleResultInfoHeroPos::ShowStars(int id, const Box& box) const {
  const Protocol::GrStar* stars = StarsOfTeam(Battle().GetMyTeam());
  // Battles without stars, and results without an account for my side, leave the box as SetCard
  // has hidden it.
  if (!stars || !isShowStar_) return;
  const auto& hard = Battle().battleResult.difficultUpStars;
  const auto found = hard.find(id);
  const int bonus = found == hard.end() ? 0 : found->second;
  // The server's change already contains the bonus of a hard battle. It is taken out here, so that
  // the two numbers add up to the whole: 4 in all with a bonus of 2 shows 2 and 2. A loss of 1
  // with a bonus of 2 would show -3 and 2.
  const int change = ValueOf(stars->cardstars(), id) - bonus;
  const auto show = [](engine::Text& text, UINumberAnim& count, int value) {
    text.Object().SetActive(value != 0);
    if (value == 0) return;
    text.color = ColorOf(value);
    // The text starts at 0 and the animation counts from there, so the final value does not flash
    // up first.
    text.SetText("0");
    count.Do(&text, 1, value, value > 0);
  };
  // Asks for each part and not for the sum: a change of -2 and a bonus of 2 cancel out, yet both
  // are shown.
  box.star.SetActive(change != 0 || bonus != 0);
  show(box.change, box.count, change);
  show(box.bonus, box.bonusCount, bonus);
}

/// He stands on what he did. Who fell lies there as his letter, with the round in which it was sealed, as far
/// as that is known.
void UIBattleResultInfoHeroPos::ShowHero() {
  const auto& falls = Battle().Falls;
  // Searched from the end, so that for a hero who fell more than once the last fall gives the
  // round.
  const auto fall = std::find_if(falls.rbegin(), falls.rend(),
                                 [this](const PVP::Fall& one) { return one.cellid == log_.cellid; });
  const PVP::RolePtr role = Battle().GetRole(log_.cellid);
  // The line of the items finds no role and so never counts as fallen.
  const bool fell = role && !role->IsAlive();
  Fallen->SetActive(fell);
  TextFallen->SetText(fall != falls.rend() ? Format(LanguageMgr::LanguageUI("battle_round"), fall->round)
                                           : "");
  // Equal means that this column belongs to the winners. In a lost battle IsWin is false, and so
  // is isMyTeam_ for the rival's columns: they triumph.
  const Mood mood = Battle().battleResult.IsWin == isMyTeam_ ? Mood::Triumphant : Mood::Hurt;
  SetPicture(Figure, role && role->Cfg && !fell
                         ? InMood(FigureOf(role->Cfg->GetPeakPortrait(role->Skin())), mood)
                         : "");
  // Moves the pair of cards by as much as the first box stands off the middle: with that box at
  // -40 the pair goes to 40. The boxes must have been filled before, otherwise every column would
  // look like one with a single card.
  if (TranBoxB->Children().empty())  // one card lies in the middle
    Cards->SetAnchoredPosition({-TranBoxA->AnchoredPosition().x, 0});
}

void UIBattleResultInfoHeroPos::ShowCrown(bool show) {
  Crown->SetActive(show);
}

void UIBattleResultInfoHeroPos::InitProgress() {
  const engine::Object* well = ImgProgressA->Object().Parent();  // deeper in tall windows
  // MaxHeight is the least, and a taller parent stretches the columns.
  const float tallest = std::max(MaxHeight, well ? well->LocalRect().size.y : 0);
  // Height for one point. With a max of 100 and a height of 162, a damage of 22 becomes 35.64 high
  // and a block of 64 becomes 103.68. A max of 0 gives flat bars instead of a division by zero.
  const float unit = log_.max > 0 ? tallest / static_cast<float>(log_.max) : 0;
  float from = 0, delay = delayTime_;
  Lift->SetAnchoredPosition({0, 0});
  const auto bar = [&](engine::Image& image, engine::Text& text, int value) {
    image.Object().SetActive(false);
    text.Object().SetActive(false);
    // A bar without a value takes neither height nor time, so the next one starts where and when
    // this one would have.
    if (value < 1) return;
    const float height = unit * static_cast<float>(value);
    PlayProgressAnim(image, text, value, from, height, delay);
    from += height;
    // As long as kGrow in PlayProgressAnim: each bar starts when the one below it has finished.
    // Change them together, or the bars overlap in time or pause.
    delay += 0.25f;
  };
  bar(*ImgProgressA, *TextProgressA, log_.dam);
  bar(*ImgProgressB, *TextProgressB, log_.heal);
  bar(*ImgProgressC, *TextProgressC, log_.obs);
}

void UIBattleResultInfoHeroPos::PlayProgressAnim(engine::Image& bar, engine::Text& text, int value,
                                                 float from, float height, float delay) {
  constexpr float kGrow = 0.25f;
  text.SetText(std::to_string(value));
  engine::Object& object = bar.Object();
  // The bar starts flat on top of those before it. InitProgress has hidden it, and it appears only
  // when its turn comes.
  object.SetAnchoredPosition({0, from});
  object.SetSize({BarWidth, 0});
  const bool numbered = height > MinShowTextVal;
  engine::Sequence grow;
  grow.CallAt(delay, &bar, [shown = engine::Ref(bar)] { shown->Object().SetActive(true); });
  grow.Insert(delay, engine::SizeTo(object, {BarWidth, height}, kGrow).SetEase(engine::Ease::OutQuad));
  // Lift follows the upper edge of the growing bar, with the same start, length and easing, so
  // that what stands on it neither sinks into the column nor floats above it.
  grow.Insert(
      delay,
      engine::MoveAnchoredTo(*Lift, engine::Axis::Y, from + height, kGrow).SetEase(engine::Ease::OutQuad));
  // The number appears 0.075 seconds after its bar has started. A lower bar keeps its text hidden,
  // as InitProgress has left it: at 28 high there is no number yet.
  if (numbered)
    grow.CallAt(delay + 0.3f * kGrow, &text,
                [shown = engine::Ref(text)] { shown->Object().SetActive(true); });
}

// ---------------------------------------------------------------- the screen

void UIBattleResultInfoLayer::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  battleType_ = static_cast<PVP::BattleType>(intent->Extras().Get(PVP::ScreenStage::kBattleType));
  const PVP::TeamPtr mine = Battle().GetMyTeam();
  const PVP::TeamPtr theirs = Battle().GetOtherTeam();
  const bool both = mine && theirs;
  // The names of both sides are asked for together, before the two name tiles are made.
  if (both) PlayerNameFactory::OnReqProtePlayerName(std::vector{std::atoi(mine->TeamId.c_str()), RivalId()});
  TextBattleName->SetText(NameOf(battleType_));
  FillPlayer(PVP::TeamType::My);
  FillPlayer(PVP::TeamType::Other);
  if (both) {
    PlayerNameFactory::OnCreatePlayerName(myName_, PlayerNameRoot.Get(), mine->LangNickName(),
                                          std::atoi(mine->TeamId.c_str()), 20, "#C3CCEB");
    PlayerNameFactory::OnCreatePlayerName(rivalName_, EnemyPlayerNameRoot.Get(), theirs->LangNickName(),
                                          RivalId(), 20, "#EA9B8C");
    // The rival's name runs towards the right edge. The holder may still have no name tile, hence
    // the check.
    if (PlayerName* name = rivalName_->PlayName()) name->StandRight(true);
  }
  InitHeroProgressInfo();
  ShowLastBlow();
  const bool won = Battle().battleResult.IsWin;
  Win->SetActive(won);
  Lose->SetActive(!won);
  HardBattleObj->SetActive(mine && mine->isDifficultUp);
  SetRankInfo();
  CheckSocialInfo();
  // The winner's team may be missing, and then nobody speaks.
  if (const PVP::TeamPtr& winner = won ? mine : theirs) winner->PlayVictoryVoice();
  constexpr float kEntrance = 2.5f;  // seconds until all columns stand
  // With five columns the last starts at 0.3 + 4 * 0.08 = 0.62 seconds, and its three bars take
  // 0.75 more, so all stand well before 2.5. If word that the rival is already followed arrives in
  // this time, the dialog stays away.
  Invoke("ShowRequestFriendDialog", kEntrance, 0, [this] { ShowRequestFriendDialog(); });
}

// Stars are at stake only in these two kinds. This decides both for the totals at the top and for
// each card in the columns.
bool UIBattleResultInfoLayer::CheckShowStar() const {
  return (battleType_ == PVP::BattleType::Standard || battleType_ == PVP::BattleType::Ranking) &&
         !Battle().IsSpectator();
}

void UIBattleResultInfoLayer::FillPlayer(PVP::TeamType side) {
  const bool my = side == PVP::TeamType::My;
  const PVP::TeamPtr team = Battle().GetTeam(side);
  if (team)
    if (auto* avatar = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar,
                                                                   (my ? TranMyHead : TranEnemyHead).Get()))
      avatar->Init(team->avatarID, team->avatarFrameID);
  const Protocol::GrStar* stars = StarsOfTeam(team);
  // StarsOfTeam takes a missing team and answers null, so no check of the team is needed before.
  const bool shown = CheckShowStar() && stars;
  (my ? MyStar : EnemyStar)->SetActive(shown);
  if (my) TextMyStarExt->Object().SetActive(false);
  if (!shown) return;
  engine::Text& total = my ? *TextMyStar : *TextEnemyStar;
  total.SetText(std::to_string(stars->stars()));
  // Only my own change is shown. The rival's counts as 0 and ends the method at the next line.
  const int change = my ? stars->tfstars() : 0;
  if (change == 0) return;
  TextMyStarExt->Object().SetActive(true);
  // The sign is always written, as in +10 or -3.
  TextMyStarExt->SetText(fmt::format("{:+}", change));
  TextMyStarExt->color = ColorOf(change);
  // Placed by the width of the total, so the total must have its text before this.
  TextMyStarExt->Object().SetAnchoredPosition({total.PreferredWidth() + 5, 0});
}

void UIBattleResultInfoLayer::InitHeroProgressInfo() {
  std::vector<const PVP::BattleShowLog*> mine, theirs;
  for (const PVP::BattleShowLog& line : Battle().BattleShowLogs)
    (Battle().IsMyTeam(line.teamid) ? mine : theirs).push_back(&line);
  const auto fill = [this](auto& places, const std::vector<const PVP::BattleShowLog*>& lines, bool my) {
    for (const auto& place : places) {
      // All places are hidden first, so those for which there is no line stay empty.
      place->Object().SetActive(false);
      place->ShowCrown(false);
    }
    const PVP::TeamPtr team = Battle().GetTeam(my ? PVP::TeamType::My : PVP::TeamType::Other);
    const bool is_ai = !my && team && team->isAI;
    float delay = kFirstDelay;
    size_t best = 0;
    const auto done = [](const PVP::BattleShowLog& line) { return line.dam + line.heal + line.obs; };
    // The columns start at 0.3, 0.38, 0.46 seconds and so on. Lines beyond the last place are
    // dropped and cannot win the crown.
    for (size_t i = 0; i < lines.size() && i < places.size(); ++i, delay += kNextDelay) {
      // Only a greater sum takes over, so of two equals the earlier keeps the crown. Sums of 86,
      // 112, 74, 59 and 32 give it to the second column.
      if (done(*lines[i]) > done(*lines[best])) best = i;
      if (lines[i]->cellid.empty())  // the items of the side
        places[i]->InitItem(*lines[i], team ? team->TeamId : "", my, CheckShowStar(), delay, is_ai);
      else
        places[i]->Init(*lines[i], CheckShowStar(), delay, is_ai);
    }
    // Without lines `best` is still 0 and the first check fails. A side that did nothing at all
    // gets no crown.
    if (best < lines.size() && best < places.size() && done(*lines[best]) > 0) places[best]->ShowCrown(true);
  };
  fill(MyUIBattleResultInfoHeroPos, mine, true);
  fill(EnemyUIBattleResultInfoHeroPos, theirs, false);
}

void UIBattleResultInfoLayer::ShowLastBlow() {
  const auto& falls = Battle().Falls;
  // The falls are in order of time, so the last one tells which side to look at.
  const PVP::RolePtr hero = falls.empty() ? nullptr : Battle().GetRole(falls.back().cellid);
  const PVP::TeamPtr side = hero ? Battle().GetTeam(hero->TeamId) : nullptr;
  // The blow counts as the last only if nobody on that side is alive any more. Empty places in
  // Roles do not count as living.
  const bool over = side && std::ranges::none_of(side->Roles, [](const PVP::RolePtr& role) {
                      return role && role->IsAlive();
                    });  // else somebody has given up
  const auto* skill = over ? Cfg_SkillDefine_JsonReader::GetConfig(falls.back().skill) : nullptr;
  // Also hidden if the table does not know the skill.
  TextLastBlow->Object().SetActive(skill != nullptr);
  if (skill)
    TextLastBlow->SetText(
        Format(LanguageMgr::LanguageUI("UI_Battle_ResultInfo_LastBlow"), skill->name(), falls.back().blow));
}

void UIBattleResultInfoLayer::SetRankInfo() {
  const PVP::BattleType type = Battle().battleType;
  const bool ranked = type == PVP::BattleType::Standard || type == PVP::BattleType::Ranking;
  for (const auto& rank : RankObj) rank->SetActive(ranked);
  if (!ranked) return;
  // RankNames and RankIcons have to be laid out in the order of kSides. The shortest of the lists
  // sets the end.
  for (size_t i = 0; i < 2 && i < RankNames.size() && i < RankIcons.size(); ++i) {
    const auto* row = ShownRank(PVP::kSides[i], type);
    RankNames[i]->SetText(row ? row->rankName() : std::string());
    // Without a row or a picture the icon keeps the sprite it had, while the name is emptied.
    if (row && !row->rankIcon.empty())
      if (auto sprite = UITools::LoadObject<engine::Sprite>(row->rankIcon))
        RankIcons[i]->sprite = std::move(sprite);
  }
}

int UIBattleResultInfoLayer::RivalId() const {
  // 0 stands for no rival, and also comes out if his TeamId does not begin with a number.
  const PVP::TeamPtr rival = Battle().GetOtherTeam();
  return rival ? std::atoi(rival->TeamId.c_str()) : 0;
}

void UIBattleResultInfoLayer::CheckSocialInfo() {
  FollowedButton->SetActive(false);
  const SocialModel::Thanks& thanks = Singleton<SocialModel>::Ref().thanks;
  // Thanks that came before this screen was open are read here. Later ones arrive through
  // OnAddFansEvent and OnBePraisedEventEvent.
  FollowedTipsObj->SetActive(thanks.follow.contains(RivalId()));
  BePraisedTipsObj->SetActive(thanks.applaud.contains(RivalId()));
  ShareOptionsObj->SetActive(false);
  SocialObj->SetActive(!Battle().IsSpectator());
  const PVP::TeamPtr rival = Battle().GetOtherTeam();
  if (Battle().IsSpectator() || !rival) return;
  // A computer can be neither followed nor praised, and is not looked up either.
  FollowButton->interactable = PraiseButton->interactable = !rival->isAI;
  if (!rival->isAI) LookUp(RivalId());
}

void UIBattleResultInfoLayer::OnSearchSocialEvent(const SocialModel::Social& social) {
  // The message goes to all who listen and may be about somebody else, so the id is compared.
  if (social.UserID == RivalId()) ShowFollowed(social.IsFollowed());
}

void UIBattleResultInfoLayer::OnAddFansEvent(int follower) {
  if (follower == RivalId()) FollowedTipsObj->SetActive(true);
}

void UIBattleResultInfoLayer::OnBePraisedEventEvent(const SocialModel::Social& social) {
  if (social.UserID == RivalId()) BePraisedTipsObj->SetActive(true);
}

void UIBattleResultInfoLayer::OnFollowClicked() {
  AskToFollow(RivalId());
}

void UIBattleResultInfoLayer::OnFollowAnswered(int status) {
  constexpr int kDone = 1, kAlready = 2;
  // Whoever was followed already is as good as done. With any other status the button stays, and
  // he can try again.
  if (status == kDone || status == kAlready) ShowFollowed(true);
}

void UIBattleResultInfoLayer::ShowFollowed(bool followed) {
  FollowButton->Object().SetActive(!followed);
  FollowedButton->SetActive(followed);
}

void UIBattleResultInfoLayer::OnPraiseOppentClicked() {
  // Locked at once, so that a second click cannot send the praise twice. The answer clears only
  // the flag and leaves the button locked: one praise is enough for a battle.
  PraiseButton->interactable = false;
  praise_waits_ = true;
  Applaud(RivalId(), {this, [this] { praise_waits_ = false; }});
}

/// What nobody has answered may not have arrived: he can give it again.
void UIBattleResultInfoLayer::OnReconnected() {
  // The flag is taken and cleared in one step, so a second reconnection does not unlock the button
  // without a new praise waiting.
  if (std::exchange(praise_waits_, false)) PraiseButton->interactable = true;
}

void UIBattleResultInfoLayer::OnShareClicked() {
  ShareButtonObj->SetActive(false);
  ShareOptionsObj->SetActive(true);
}

void UIBattleResultInfoLayer::OnGenerateLinkButtonClicked() {
  const std::string link = FightingADuelModel::GenerateALink(*DuelOfThisBattle());
  // Without a link the clipboard keeps what it had, and no toast claims otherwise.
  if (link.empty()) return;
  engine::Device::SetClipboard(link);
  ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Lobby_Friend_TV_4"));
}

void UIBattleResultInfoLayer::OnShareMomentButtonClicked() {
  PostBattle(DuelOfThisBattle());
}

void UIBattleResultInfoLayer::ShowRequestFriendDialog() {
  const PVP::TeamPtr rival = Battle().GetOtherTeam();
  const bool is_lesson = battleType_ == PVP::BattleType::PVPTutorial || battleType_ == PVP::BattleType::Trial;
  // The state is read from the button that ShowFollowed switches, so it includes both the answer
  // to LookUp and a click on this screen.
  const bool follows_him = FollowedButton->ActiveSelf();
  if (Battle().IsSpectator() || is_lesson || !rival || rival->isAI || follows_him) return;
  OfferFriendship(RivalId());
}

void UIBattleResultInfoLayer::OnClickExit() {
  // The battle is left first, and only then is the scene changed.
  Singleton<PvpSceneController>::Ref().ExitFight();
  GameSceneManager::Instance().EnterHomeScene(true);
}

void UIBattleResultInfoLayer::OnDestroy() {
  BaseLayer::OnDestroy();
  // The winner's voice from OnEnter may still be speaking when the player leaves.
  AudioMgr::FadeVocal();
  AudioMgr::FadeVocal2();
  // Both holders are given back here, even if OnEnter made no names because a team was missing.
  PlayerNameFactory::OnReleasePlayerName(myName_);
  PlayerNameFactory::OnReleasePlayerName(rivalName_);
}

}  // namespace Game
