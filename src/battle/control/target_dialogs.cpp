/*
 * Runs the two dialogs in which the player picks a target, one for a card and one for a hero's
 * super skill. The shared base plays the sound, fills in the name and description and, for
 * newcomers, marks whom to tap. Who the targets are is settled before a dialog opens: OnEnter only
 * reads them from the models. OnExit stops the sound and clears the marks on the targets.
 */
#include "battle/control/target_dialogs.h"

#include "battle/control/stage_view.h"
#include "battle/core/battle_events.h"
#include "battle/core/card_words.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_super_skill_model.h"
#include "battle/core/stage.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "foundation/audio_mgr.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/tutorial_model.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(TargetDialogLayer)
DESCRIBED(DirectivitySkillDialogLayer)
DESCRIBED(SuperSkillDialogLayer)

using PVP::CardType;

namespace {

/// A whole side shines, or some heroes do, one of whom is chosen.
const char* WhomToTap(CardType kind) {
  // Kinds that are not listed, such as MyOne, ask the player to choose somebody.
  switch (kind) {
    case CardType::SkillAll:
    case CardType::OtherAll:
    case CardType::OtherRandom:
      return "battle_target_enemies";
    case CardType::MyAll:
      return "battle_target_team";
    default:
      return "battle_target_whom";
  }
}

}  // namespace

void TargetDialogLayer::Sing() {
  singing_ = FmodComponent::PlayAudioByKey("FinalAttackSing");
}

void TargetDialogLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // Negative means that nothing plays. The reset afterwards keeps a second exit from stopping a
  // sound that has since been given the same number.
  if (singing_ >= 0) FmodComponent::StopAudio(singing_, FmodManager::StopMode::FadeOut);
  singing_ = -1;
  Singleton<PvpSceneController>::Ref().ClearAllTargetAction();
}

void TargetDialogLayer::SkillInfoText(const PVP::CardPtr& card) {
  // The label's own text serves as the format, so it must still hold its placeholder when this
  // runs.
  TextMsg->SetText(Format(TextMsg->text, NameOfCard(card)));
  TextMsg2->SetText(Format(TextMsg2->text, DescribeCard(card)));
}

void TargetDialogLayer::SetSkillTargetTips(CardType kind, const Roles& targets) {
  if (!TutorialModel::IsNewbie() || targets.empty()) return;
  // MySelf and OtherFrontRow get the single marker however many targets there are. Other kinds do
  // so only with one target: MyOne with two goes to the ribbons.
  if (kind != CardType::MySelf && kind != CardType::OtherFrontRow && targets.size() > 1)
    return SetMultiTargets(kind);
  // The marker is shown only if the hero's place on the screen can be found.
  if (const auto target = StageView::TargetOf(targets.front(), *TutorialTarget)) {
    SingleTarget->SetLocalPosition({*target + Offset, 0});
    SingleTarget->SetActive(true);
  }
}

void TargetDialogLayer::SetMultiTargets(CardType kind) {
  bool mine = false, theirs = false;
  switch (kind) {
    case CardType::SkillAll:
    case CardType::AllTeamOne:
    case CardType::MyOneOrOtherOneIncludeDead:
      mine = theirs = true;
      break;
    case CardType::MyOne:
    case CardType::MyOneNoMe:
    case CardType::MyDieOne:
    case CardType::MyOneIncludeDead:
    case CardType::NotMyOne:
    case CardType::MyAll:
      mine = true;
      break;
    case CardType::OtherOne:
    case CardType::OtherAll:
      theirs = true;
      break;
    // Kinds without a case, such as OtherRandom, show neither ribbon.
    default:
      break;
  }
  const bool all = kind == CardType::SkillAll || kind == CardType::MyAll || kind == CardType::OtherAll;
  // Both ribbons are visited, so the one that is not meant gets hidden, even if it was shown
  // before.
  for (const auto& [ribbon, shown] : {std::pair(MyTeamTarget, mine), std::pair(EnemyTeamTarget, theirs)}) {
    ribbon->SetActive(shown);
    if (auto* title = ribbon->GetBelow<engine::Text>(true))
      title->SetText(LanguageMgr::LanguageUI(all ? "battle_target_all" : "battle_target_one"));
  }
}

void DirectivitySkillDialogLayer::OnEnter(const IntentPtr& intent) {
  TargetDialogLayer::OnEnter(intent);
  Sing();
  const auto card = intent->Extras().Get(kCard);
  // Leaving here is fine for the sound that already plays: OnExit stops it.
  if (!card || !card->Cfg) return;
  SkillInfoText(card);
  if (CardIcon) CardIcon->sprite = UITools::LoadObject<engine::Sprite>(PictureOfCard(card));
  if (CardCost) {
    CardCost->SetText(std::to_string(card->Power));
    // Hides the label's parent, so that whatever surrounds the number goes with it on attack
    // cards.
    CardCost->Object().Parent()->SetActive(card->CfgSkillType != static_cast<int>(SkillType::ATTACK));
  }
  SetSkillTargetTips(Singleton<PvpSceneController>::Ref().GetCardType(*card),
                     PvpDirectivitySkillModel::GetSelectTargets());
}

void DirectivitySkillDialogLayer::OnExit() {
  TargetDialogLayer::OnExit();
  // Sent only while a card is still marked as being used. If the mark was cleared before the
  // dialog closed, there is nothing to cancel.
  if (Cards().UseDirectivityCard) MessageCenter::DispatchMessage(PVP::CardEvent::CancelDirectivityCardEvent);
}

void SuperSkillDialogLayer::OnEnter(const IntentPtr& intent) {
  TargetDialogLayer::OnEnter(intent);
  Sing();
  // Kept as a member because OnExit needs the same hero to switch the effect off again.
  role_ = intent->Extras().Get(kRole);
  if (!role_ || !role_->SuperSkillData) return;
  const PVP::CardPtr card = role_->SuperSkillData->CardData;
  SkillInfoText(card);
  if (HeroBust && role_->Cfg)
    if (const auto picture =
            UITools::LoadObject<engine::Sprite>(role_->Cfg->GetSuperSkillPortrait(role_->Skin())))
      HeroBust->sprite = picture;
  if (TextHero) TextHero->SetText(Format(TextHero->text, role_->HeroData->hero_name1()));
  if (card) {
    const CardType kind = Singleton<PvpSceneController>::Ref().GetCardType(*card);
    // This line is for every player, while the markers set next are for newcomers only.
    if (TextWhom) TextWhom->SetText(LanguageMgr::LanguageUI(WhomToTap(kind)));
    SetSkillTargetTips(kind, PvpSuperSkillModel::GetSelectTargets());
  }
  // Switched on here and off in OnExit, so it lasts as long as the dialog.
  PVP::Stage::Heroes().ShowReadyFx2(role_, true);
}

void SuperSkillDialogLayer::OnExit() {
  TargetDialogLayer::OnExit();
  if (role_) PVP::Stage::Heroes().ShowReadyFx2(role_, false);
  AudioMgr::PlayEffect("FinalAttackCancel");
}

}  // namespace Game
