/*
 * Greets a newcomer and then lets him turn over one card, the first hero. OnStartClicked swaps the
 * welcome for the card and locks the OK button; the callbacks handed to the card then show and
 * close the tutorial hints. OnDrawn is where both ways through the layer meet: it brings the
 * bottom part in and unlocks the button. OnNextStep closes the layer and asks for the prelude map.
 */
#include "tasks/ui_tutorial_level_first_card_layer.h"

#include "engine/motion/tween.h"
#include "foundation/fmod_component.h"
#include "shop/draws/draw_cards_layer.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UITutorialLevelFirstCardLayer)

namespace {

using Type = TutorialController::TutorialType;

TutorialController& Tutorial() {
  return Singleton<TutorialController>::Ref();
}

}  // namespace

void UITutorialLevelFirstCardLayer::OnEnter(const IntentPtr& intent) {
  UITutorialInterlude::OnEnter(intent);
  SetPicture(BackgroundImg, BACKGROUND_IMAGE_PATH);
  SetPicture(EmotionIcon, EMOTION_ICON_PATH);
  WelcomeObj->SetActive(true);
  DrawCardObj->SetActive(false);
}

void UITutorialLevelFirstCardLayer::OnStartClicked() {
  constexpr int kSilver = 2;
  WelcomeObj->SetActive(false);
  DrawCardObj->SetActive(true);
  BottomTrans->SetLocalScale(0);
  OKButton->interactable = false;
  OKButtonEffectAnimator->SetEnabled(false);
  auto* card = UIDrawCardItem->Get<::Game::UIDrawCardItem>();
  // Without the card component no callback would ever come, and the bottom part would stay at
  // scale 0 with its button locked, so this goes straight to the end state.
  if (!card) return OnDrawn();
  AwardDetail award;
  award.CardDetail = CreateSingleCardDetail(TutorialController::kFirstHero, 0, -1, 0, 1);
  card->Init(
      award, kSilver,
      [this] {
        Tutorial().TriggerTutorial(Type::DrawCard,
                                   {.lights = {{UIDrawCardItem}}, .glove = TutorialController::Glove::Taps});
      },
      [](::Game::UIDrawCardItem& drawn) {
        FmodComponent::StopAllAudio();
        drawn.PlayDrawCardAnim(false);
        Tutorial().CloseTutorial(true);
      },
      [this] { OnDrawn(); });
  card->PlayAnim(::Game::UIDrawCardItem::DEFAULT_ANIM_STATE);
}

void UITutorialLevelFirstCardLayer::OnDrawn() {
  BottomTrans->SetLocalScale(SCALE_FROM);
  // The button opens only once the bottom part has grown from half to full size.
  engine::ScaleTo(*BottomTrans, 1, ALPHA_FADE_TIME).OnComplete(this, [this] {
    OKButton->interactable = true;
    OKButtonEffectAnimator->SetEnabled(true);
  });
  Tutorial().TriggerTutorial(Type::FirstHero);
}

void UITutorialLevelFirstCardLayer::OnNextStep() {
  Tutorial().CloseTutorial(false);
  CloseSelf();
  Tutorial().ShowUIPreludeTaskLayer();
}

}  // namespace Game
