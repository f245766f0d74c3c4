/*
 * Deals one pool of cards and lets two players pick from it in turn. A tap marks a card, shows it
 * large and reports the look to the server; the OK button asks to take it, and the server's answer
 * brings all card states in line with PeakModel. Input is held back while the cards are dealt,
 * while a take awaits its answer and while it is the rival's turn. The list of cards has to be
 * filled before anything is shown, since ShowCardDetail finds its card there. CardMarked messages
 * carry the current mark to the layer around this view.
 */
#include "arena/draft/ui_peak_stage1_view.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/common_card_detail.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/skill_icon.h"

namespace Game {

DESCRIBED(UIPeakStage1View)

namespace {

PeakModel& Model() {
  return Singleton<PeakModel>::Ref();
}

// The cast gives null for equipment and items as well as for a missing card, so callers also use
// the result to tell heroes from the rest.
std::shared_ptr<const HeroCard> FindHero(int id) {
  return std::dynamic_pointer_cast<const HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(id));
}

template <class View>
void RecycleBelow(engine::Object& holder) {
  for (View* view : holder.GetAllBelow<View>()) view->DoRecycle();
}

}  // namespace

void UIPeakStage1View::Start() {
  BtnOk->interactable = false;
  BtnSwitchSkin->Object().SetActive(false);
  LeftTouchMask->SetActive(false);
  for (const auto& part : {LeftRibbon, RightRibbon}) part->SetActive(false);
  for (const auto& portrait : {ImageLeftHero, ImageRightHero}) portrait->Object().SetActive(false);
  // Comes last, because it may show the last picked heroes and so switch on portraits and ribbons
  // that were hidden above.
  CreateCardList();
}

void UIPeakStage1View::OnDestroy() {
  for (const auto& holder : {LeftCard, RightCard})
    if (holder) RecycleBelow<CommonCardDetail>(*holder);
  if (LeftPanelSkill) RecycleBelow<SkillIcon>(*LeftPanelSkill);
}

// ---------------------------------------------------------------- the pool

void UIPeakStage1View::CreateCardList() {
  // Set before anything else and cleared near the end of PlayIntro; until then taps, the OK button
  // and the veils are held back.
  _isHeroCardAnimPlaying = true;
  const std::string setting = LoadConfigMgr::GetGlobalText("duelModeThinkingTime");
  // The setting is a list parted by semicolons, read in this order. Values missing at the end keep
  // their defaults: "0.5;0.3" sets grow and step, and leaves wait_scale at 0.65 and thinking at
  // 9.5. An empty value between two semicolons reads as 0.
  float* const parts[] = {&timing_.grow, &timing_.step, &timing_.wait_scale, &timing_.thinking};
  for (size_t at = 0, i = 0; !setting.empty() && i < std::size(parts) && at != std::string::npos; ++i) {
    *parts[i] = std::strtof(setting.c_str() + at, nullptr);
    at = setting.find(';', at);
    if (at != std::string::npos) ++at;
  }
  ShowPool(TranHeroCardList, TranEquipCardList, TranItemCardList);
  for (const auto* grid : {&TranHeroCardList, &TranEquipCardList, &TranItemCardList})
    for (const engine::Ref<DraftCard>& card : *grid) {
      // The order here, heroes, then equipment, then items, is also the order of dealing in
      // PlayIntro.
      _cardIcons.push_back(card);
      card->OnTap.Set(this, [this](DraftCard* tapped) { OnClickHeroIcon(tapped); });
    }
  ShowLastHeroes();
  // Who comes back finds the cards dealt.
  const int oneStageTime = LoadConfigMgr::GetGlobalInt("duelModeOneTageTime");
  const auto left =
      Model().peakStageObj.endTime - static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
  // The cards are dealt only if the time left beyond one stage still covers the thinking time.
  // With 9.5 s of thinking and a stage of 30, 40 s left gives 10 and the cards are dealt; 39 gives
  // 9 and the dealing is skipped.
  Run(PlayIntro(timing_.thinking <= static_cast<float>(left - oneStageTime)));
}

engine::Routine UIPeakStage1View::PlayIntro(bool isFirst) {
  // With the dealing flag still set, this clears both veils and keeps the OK button off.
  SetTurn(false);
  RefreshCards(false);
  // -1 makes RefreshTimer use the full cdTime of the match.
  int timerTotal = -1;
  if (isFirst) {
    TimerCanvasGrp->alpha = 0;
    // The timer appears only after the thinking time, so that part comes off its total. The
    // fraction is cut: 40 - 9.5 gives 30.
    timerTotal = static_cast<int>(static_cast<float>(Model().peakStageObj.cdTime) - timing_.thinking);
    float delay = 0;
    for (const auto& card : _cardIcons) {
      // Each card grows back to the scale it had, so this is read before the scale is set to zero.
      const engine::Vec3 size = card->Object().LocalScale();
      card->Object().SetLocalScale(engine::Vec3(0));
      engine::ScaleTo(card->Object(), size, timing_.grow).SetDelay(delay).SetEase(engine::Ease::InOutExpo);
      // Hidden cards add no delay and so leave no gap: at a step of 0.4 the third visible card
      // starts after 0.8 s.
      if (card->Object().ActiveSelf()) delay += timing_.step;
    }
    co_await engine::Seconds(timing_.thinking);
  }
  constexpr float kSeconds = 0.2f, kAlpha = 0.5f, kScale = 0.8f;
  TimerCanvasGrp->alpha = kAlpha;
  TimerCanvasGrp->Object().SetLocalScale(kScale);
  engine::FadeTo(*TimerCanvasGrp, 1, kSeconds);
  engine::ScaleTo(TimerCanvasGrp->Object(), 1, kSeconds);
  // Must be cleared before SetTurn below, which reads it for the veils and the OK button.
  _isHeroCardAnimPlaying = false;
  RefreshTimer(timerTotal);
  SetTurn(true);
  ShowLastLook();
}

void UIPeakStage1View::ShowLastHeroes() {
  const auto match = Model().peakStageObj.peakStage;
  if (!match) return;
  for (const Protocol::Peak* player : {&match->left(), &match->right()})
    if (const int count = player->roles_size())
      ShowCardDetail(player->roles(count - 1).rolecfgid(), player->userid(), player->roles(count - 1).skin());
}

void UIPeakStage1View::ShowLastLook() {
  const auto& match = Model().peakStageObj;
  const DraftCard* card = Find(match.selectCardID);
  if (!card) return;
  // The state is valid here because PlayIntro has already run RefreshCards. A card that is taken
  // only needs its details; one that isn't is still being looked at, so it goes the way of a look
  // message and gets its mark as well.
  const DraftCard::State state = card->GetState();
  if (state == DraftCard::State::Mine || state == DraftCard::State::Theirs)
    ShowCardDetail(match.selectCardID, match.selectUserID, match.selectSkinID);
  else
    OnRsp1472();
}

DraftCard* UIPeakStage1View::Find(int cardId) const {
  const auto found = std::ranges::find_if(
      _cardIcons, [&](const auto& card) { return card->Object().ActiveSelf() && card->Card().id == cardId; });
  return found == _cardIcons.end() ? nullptr : found->Get();
}

void UIPeakStage1View::RefreshCards(bool animated) {
  const PeakModel& peak = Model();
  // Ownership is tested before CanTake, so a card already picked shows its owner whatever CanTake
  // says of it.
  for (const auto& card : _cardIcons)
    card->SetState(peak.CheckCardInMyTeam(card->Card().id)      ? DraftCard::State::Mine
                   : peak.CheckCardInOtherTeam(card->Card().id) ? DraftCard::State::Theirs
                   : peak.CanTake(card->Card())                 ? DraftCard::State::Free
                                                                : DraftCard::State::Locked,
                   animated);
}

// ---------------------------------------------------------------- the turn

void UIPeakStage1View::RefreshTimer(int cdTime) {
  const auto& match = Model().peakStageObj;
  const bool mine = Model().IsTurnMy();
  TextTimerTitle->SetText(
      LanguageMgr::LanguageUI(mine ? "ui_lobby_peak_select_heros" : "ui_lobby_peak_wait_for_the_other"));
  TextTimerTitle->color = mine ? DefaultColor : CustomColor;
  PeakTimerogerss->Init(cdTime == -1 ? match.cdTime : cdTime, match.endTime, mine);
}

void UIPeakStage1View::SetTurn(bool animated) {
  constexpr float kCrossing = 0.2f, kDark = 0.6f;
  const bool mine = Model().IsTurnMy();
  LeftHeroFx->SetActive(mine);
  RightHeroFx->SetActive(!mine);
  for (const auto& [veil, out] : {std::pair{LeftDark, !mine}, {RightDark, mine}}) {
    // The waiting side darkens to 0.6 and the other clears to 0; during the dealing both stay
    // clear.
    const float alpha = out && !_isHeroCardAnimPlaying ? kDark : 0;
    // A fade still running from the last turn would pull against the new one.
    engine::KillTweens(*veil);
    engine::FadeTo(*veil, alpha, animated ? kCrossing : 0);
  }
  // The button needs all four: his turn, dealing over, no take pending and a card selected.
  BtnOk->interactable = mine && !_isHeroCardAnimPlaying && !isTaking_ && _lastSelectCard;
}

void UIPeakStage1View::Mark(DraftCard* card, int userId) {
  // All marks are wiped first, so at most one card carries one.
  for (const auto& each : _cardIcons) each->SetMark(DraftCard::Mark::None);
  if (card) card->SetMark(PlayerModel::IsMyTeam(userId) ? DraftCard::Mark::Mine : DraftCard::Mark::Theirs);
  // Sent without a card too: id 0 tells the main layer to put out its glow.
  MessageCenter::DispatchMessage(PeakController::CardMarked, card ? card->Card().id : 0, userId);
}

void UIPeakStage1View::OnClickHeroIcon(DraftCard* card) {
  if (_isHeroCardAnimPlaying || isTaking_ || !Model().IsTurnMy() ||
      card->GetState() != DraftCard::State::Free)
    return;
  _lastSelectCard = card;
  const int id = card->Card().id, me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  const auto hero = FindHero(id);
  const int skinID = hero ? hero->activeSkinID : 0;
  // The mark and the details appear at once, without waiting for the server to answer the request
  // below.
  Mark(card, me);
  ShowCardDetail(id, me, skinID);
  // SetTurn isn't needed, as the guards at the top have already checked its other conditions.
  BtnOk->interactable = true;
  PeakController& peak = Singleton<PeakController>::Ref();
  peak.OnReq1471(id, PeakController::Pick::Look);
  // Cards that aren't heroes end up with skin 0 as well, and have no skin to report.
  if (skinID == 0) return;
  engine::LogUsual("OnClickHeroIcon cardID:{}, skinID:{}", id, skinID);
  peak.OnReq1475(id, skinID);
}

void UIPeakStage1View::OnClickOK() {
  if (_isHeroCardAnimPlaying || !Model().IsTurnMy()) return;
  if (!_lastSelectCard) {
    ToastManage::MakeUIText(LanguageMgr::LanguageUI("ui_lobby_peak_first_to_select_heros"));
    return;
  }
  // Blocks further taps, and keeps SetTurn from lighting the button, until OnRsp1471 or OnRsp1473
  // resets it.
  isTaking_ = true;
  BtnOk->interactable = false;
  Mark(nullptr, 0);
  // Shown as taken ahead of the answer; RefreshCards in OnRsp1471 then sets each state from the
  // model.
  _lastSelectCard->SetState(DraftCard::State::Mine, true);
  Singleton<PeakController>::Ref().OnReq1471(_lastSelectCard->Card().id, PeakController::Pick::Take);
}

// ---------------------------------------------------------------- what the server tells

void UIPeakStage1View::OnRsp1471() {
  const auto& match = Model().peakStageObj;
  // No card is marked any more, which also puts out the glow in the main layer. That layer handles
  // the same message by adding the new tile, which flies from this pool.
  Mark(nullptr, match.selectUserID);
  ShowCardDetail(match.selectCardID, match.selectUserID, match.selectSkinID);
  _lastSelectCard = nullptr;
  isTaking_ = false;
  RefreshCards(true);
  BtnOk->interactable = false;  // the next turn lights it
}

void UIPeakStage1View::OnRsp1472() {
  const auto& match = Model().peakStageObj;
  DraftCard* card = Find(match.selectCardID);
  Mark(card, match.selectUserID);
  ShowCardDetail(match.selectCardID, match.selectUserID, 0);
  // A look by the rival is only shown. One of the player's own also becomes the selection, so that
  // OK can take it.
  if (!card || !PlayerModel::IsMyTeam(match.selectUserID)) return;
  _lastSelectCard = card;  // he comes back to what he had marked
  SetTurn(false);
}

void UIPeakStage1View::OnRsp1473() {
  _lastSelectCard = nullptr;
  isTaking_ = false;
  BtnSwitchSkin->Object().SetActive(false);
  // PlayIntro is still waiting and will set the timer, the veils and the last look itself when it
  // ends.
  if (_isHeroCardAnimPlaying) return SetTurn(false);  // the end of the dealing shows the rest
  Mark(nullptr, 0);
  RefreshTimer(-1);
  SetTurn(true);
}

// Changes only the portrait and the names; for a card that isn't in the hero table nothing
// happens.
void UIPeakStage1View::OnRsp1475() {
  const auto& match = Model().peakStageObj;
  ShowHero(match.selectCardID, match.selectUserID, match.selectSkinID);
}

// ---------------------------------------------------------------- a card from near

bool UIPeakStage1View::ShowHero(int id, int userId, int skinID) {
  const auto* hero = Cfg_Hero_JsonReader::GetConfig(id);
  if (!hero) return false;
  const bool mine = PlayerModel::IsMyTeam(userId);
  engine::Image& portrait = mine ? *ImageLeftHero : *ImageRightHero;
  // If no sprite is found the former picture stays, while the names still change.
  if (const auto sprite = engine::FindSprite(hero->GetPeakPortrait(skinID))) portrait.sprite = sprite;
  (mine ? TextLeftHeroName : TextRightHeroName)->SetText(hero->hero_name1());
  (mine ? TextLeftHeroCareer : TextRightHeroCareer)->SetText(hero->hero_name());
  return true;
}

void UIPeakStage1View::ShowCardDetail(int id, int userId, int skinID) {
  const DraftCard* card = Find(id);
  if (!card) return;
  const bool mine = PlayerModel::IsMyTeam(userId), is_hero = card->Card().ty == CardItemType::HeroCard;
  engine::Object& holder = mine ? *LeftCard : *RightCard;
  // A skill's card may still be open on this side; the new card replaces it, so the mask that goes
  // with it is dropped.
  if (mine) LeftTouchMask->SetActive(false);
  // The holder and the portrait take opposite values, so a side shows either a big card or a hero,
  // not both.
  holder.SetActive(!is_hero);
  (mine ? ImageLeftHero : ImageRightHero)->Object().SetActive(is_hero);
  (mine ? LeftRibbon : RightRibbon)->SetActive(is_hero);
  if (is_hero) {
    ShowHero(id, userId, skinID);
  } else {
    ShowBigCard(holder, CreateSingleCardDetail(id, 0, 0, card->Card().lv, 1));
  }
  if (mine) ShowSkills(card->Card(), skinID);
}

void UIPeakStage1View::ShowBigCard(engine::Object& holder, const CardDetailPtr& detail) {
  // The old card goes before the new detail is tested, so a null detail leaves the holder empty
  // instead of showing a stale card.
  RecycleBelow<CommonCardDetail>(holder);
  if (!detail) return;
  if (auto* big = UxShareManager::CreateShareUI<CommonCardDetail>(UxShareManager::CommonCardDetail, &holder))
    big->Init(detail);
}

void UIPeakStage1View::ShowSkills(const PeakModel::PeakCard& card, int skinID) {
  // Set before OwnedSkins is called, which reads it. For equipment and items it becomes null, so
  // the skin button hides and no skills are listed.
  _curHeroCard = FindHero(card.id);
  _curSkinID = skinID;
  BtnSwitchSkin->Object().SetActive(Model().IsTurnMy() && OwnedSkins().size() > 1);
  ShowSkillIcons(card);
}

void UIPeakStage1View::ShowSkillIcons(const PeakModel::PeakCard& card) {
  RecycleBelow<SkillIcon>(*LeftPanelSkill);
  std::vector<int> skills;
  if (_curHeroCard) {
    // A talent brings its own skill list, which is used in place of the hero's.
    if (card.talentId > 0)
      skills = Cfg_HeroTalent_JsonReader::GetSkillList(card.talentId);
    else
      for (const HeroCard::Skill& skill : _curHeroCard->skills) skills.push_back(skill.id);
    if (!skills.empty()) skills.erase(skills.begin());  // the plain blow
  }
  constexpr float kStep = 72;
  float x = 32;
  for (const int id : skills) {
    constexpr int kSkill = 2, kSuperSkill = 3;
    const auto* skill = Cfg_SkillDefine_JsonReader::GetConfig(id);
    if (!skill || (skill->skill_type != kSkill && skill->skill_type != kSuperSkill)) continue;
    auto* icon = UxShareManager::CreateShareUI<SkillIcon>(UxShareManager::SkillIcon, LeftPanelSkill.Get());
    if (!icon) continue;
    // Anchored to the middle of the left edge, so x counts from there.
    icon->Object().SetAnchors({0, 0.5f}, {0, 0.5f});
    icon->Object().SetAnchoredPosition({x, 0});
    const auto open = [this](int skillID, int heroLv, int talentID) {
      OnClickSkillIcon(skillID, heroLv, talentID);
    };
    icon->Init(id, card.lv, card.talentId, open, _curSkinID);
    // Moves on only after an icon was really placed, at 32, 104, 176 and so on; skills passed over
    // leave no gap.
    x += kStep;
  }
  // Without skills the button takes the whole line.
  constexpr float kWide = 454, kNarrow = 216;
  // Without icons x is still 32, below 72, and the button is wide. One icon takes x to 104, and
  // the button becomes narrow.
  BtnOk->Object().SetWidth(x > kStep ? kNarrow : kWide);
}

void UIPeakStage1View::OnClickSkillIcon(int skillID, int heroLv, int talentID) {
  LeftTouchMask->SetActive(true);
  if (!_curHeroCard) return;
  // The skill's card stands in the hero's place.
  LeftCard->SetActive(true);
  LeftRibbon->SetActive(false);
  ImageLeftHero->Object().SetActive(false);
  ShowBigCard(*LeftCard,
              CreateSingleSkillCardDetail(_curHeroCard->id, skillID, heroLv, 0, talentID, _curSkinID));
}

void UIPeakStage1View::OnClickCloseSkillIcon() {
  LeftTouchMask->SetActive(false);
  // The skill's card is only hidden, and the hero it covered comes back.
  LeftCard->SetActive(false);
  LeftRibbon->SetActive(true);
  ImageLeftHero->Object().SetActive(true);
}

std::vector<int> UIPeakStage1View::OwnedSkins() const {
  std::vector<int> owned;
  if (_curHeroCard)
    for (const SkinModel::Skin& skin : _curHeroCard->skins)
      if (skin.IsOwned()) owned.push_back(skin.id);
  return owned;
}

void UIPeakStage1View::OnCliCkSwitchSkin() {
  if (!Model().IsTurnMy() || !_curHeroCard) return;
  const std::vector<int> owned = OwnedSkins();
  const auto now = std::ranges::find(owned, _curSkinID);
  // A current skin that isn't in the list counts as the first, so the step goes to index 1. Past
  // the end it returns to 0: with 0, 5 and 7 owned, taps lead from 0 to 5, to 7 and back to 0.
  const size_t next = now == owned.end() ? 1 : static_cast<size_t>(now - owned.begin()) + 1;
  _curSkinID = next < owned.size() ? owned[next] : 0;
  // The icons are built with the current skin, so they are made anew here. The portrait changes
  // when OnRsp1475 comes in.
  if (const DraftCard* card = Find(_curHeroCard->id)) ShowSkillIcons(card->Card());
  Singleton<PeakController>::Ref().OnReq1475(_curHeroCard->id, _curSkinID);
}

}  // namespace Game
