/*
 * Shows the state of an arena run and what it earns. Refresh reads the wins and losses from
 * PeakModel, passes the wins to AwardPreview, lights the marks and lets a newly added one pop. The
 * counts last shown are static, so they outlive the view and tell a new result from one already
 * seen. The preview finds its table row by the number of wins and keeps the title and text for a
 * later tap.
 */
#include "lobby/panels/ui_arena_vic_or_def_view.h"

#include "config/item_tables.h"
#include "config/rank_tables.h"
#include "engine/motion/tween.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/battles/peak_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIArenaAwardPreview)
DESCRIBED(UIArenaVicOrDefView)

// ---------------------------------------------------------------- what it earns

void UIArenaAwardPreview::OnInit(int winNum) {
  auto* table = Cfg_PeakAward_JsonReader::Get<Cfg_PeakAward_JsonReader>();
  const auto* row = table ? table->GetPeakAwardDataByWinNum(winNum) : nullptr;
  // Without a row the preview keeps what it showed before.
  if (!row) return;
  const auto& run = Singleton<PeakModel>::Ref().NewPeak;
  // A turnstate of 1 picks the first two texts and award1; any other state, or no run at all,
  // picks the other two and award2.
  const bool free = run && run->turnstate() == 1;
  const auto words = [](const std::string& key) { return LanguageMgr::LanguageUI(key); };
  _awardDesTitle = row->awardTitle();
  _awardDesContent = words(free ? row->awardDesc_language1 : row->awardDesc_language3);
  TextTitle->SetText(_awardDesTitle);
  TextBottonDes->SetText(words(free ? row->awardDesc_language2 : row->awardDesc_language4));
  const auto items = Cfg_Award_JsonReader::BuildAwardItemList(free ? row->award1 : row->award2);
  // The first item of the award gives the picture. If there is none, or it has no config, the
  // earlier picture stays.
  if (const auto* item = items.empty() ? nullptr : Cfg_Item_JsonReader::GetConfig(items.front().id))
    SetPicture(ImgAwardIcon, item->icon);
  ImgExtraIcon->Object().SetActive(!row->awardIcon.empty());
  if (!row->awardIcon.empty()) SetPicture(ImgExtraIcon, row->awardIcon);
}

void UIArenaAwardPreview::OnClickAward() {
  UITools::ShowItemTips(_awardDesTitle, _awardDesContent, 1);
}

// ---------------------------------------------------------------- the run

void UIArenaVicOrDefView::OnEnter(const BundlePtr&) {
  Refresh();
  Object().SetActive(true);
}

void UIArenaVicOrDefView::OnLeave() {
  Object().SetActive(false);
}

void UIArenaVicOrDefView::Pop(engine::Object& mark, float from, float over) {
  constexpr float kCurtain = 0.5f, kSeconds = 0.15f;
  // A pop still under way would go on changing the same scale.
  engine::KillTweens(mark);
  // Set before the half second of waiting: a victory starts at 0 and stays unseen until then,
  // grows to 1.3 and settles at 1, all within 0.8 seconds.
  mark.SetLocalScale(from);
  engine::Sequence pop;
  pop.Wait(kCurtain).Append(engine::ScaleTo(mark, over, kSeconds)).Append(engine::ScaleTo(mark, 1, kSeconds));
}

void UIArenaVicOrDefView::Refresh() {
  const PeakModel& peak = Singleton<PeakModel>::Ref();
  const size_t won = static_cast<size_t>(peak.GetWinNum()), lost = static_cast<size_t>(peak.GetLoseNum());
  constexpr int kEndedWithoutWin = -1;  // has a row of its own: before, the preview promises the best prize
  const bool has_ended = peak.State() == PeakModel::PrePeakState::RewardUnclaimed;
  AwardPreview->OnInit(has_ended && won == 0 ? kEndedWithoutWin : static_cast<int>(won));

  for (size_t i = 0; i < HighlightVictories.size(); ++i) {
    HighlightVictories[i]->SetActive(i < won);
    // The labels have lists of their own, which may be shorter than the marks.
    if (i < HighlightVictoriesTxt.size())
      HighlightVictoriesTxt[i]->color = i < won ? HighlightColor : DefaulColor;
  }
  for (size_t i = 0; i < HighlightDefeats.size(); ++i) {
    HighlightDefeats[i]->SetActive(i < lost);
    // Just the alpha changes: the label vanishes under a lit mark and keeps its colour.
    if (i < HighlightDefeatsTxt.size()) HighlightDefeatsTxt[i]->color.a = i < lost ? 0 : 1;
  }
  // Exactly one win more than last shown makes the newest mark pop. A jump from 0 to 3 is shown
  // without it, and so is an unchanged count. The second test keeps the index within the marks.
  if (won == shownWins_ + 1 && won <= HighlightVictories.size()) Pop(*HighlightVictories[won - 1], 0, 1.3f);
  if (lost == shownLosses_ + 1 && lost <= HighlightDefeats.size())
    Pop(*HighlightDefeats[lost - 1], 1.5f, 0.8f);
  // Stored after the comparison, so a further Refresh for the same result doesn't pop again.
  shownWins_ = won;
  shownLosses_ = lost;
  if (VictoryEffect) VictoryEffect->SetActive(false);
  if (DefeatEffect) DefeatEffect->SetActive(false);

  const bool running = peak.IsRunning();
  WinBgObj->SetActive(!running);
  StarChangeObj->SetActive(running);
  WinNumTxt->SetText(std::to_string(peak.NewPeak ? peak.NewPeak->monthtotalwins() : 0));
  // The number of victory marks serves as the total in this text.
  if (RunTxt)
    RunTxt->SetText(
        Format(LanguageMgr::LanguageUI("UI_Lobby_Arena_Run"), won, HighlightVictories.size(), lost));
}

}  // namespace Game
