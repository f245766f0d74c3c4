/*
 * Plays one emoji bubble at a time: Init clears the last one, pops up the new one and sets a
 * timer, whose FadeOut shrinks it and ends in Stop.
 */
#include "battle/control/emoji_tips.h"

#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(EmojiTips)

void EmojiTips::Init(const EmojiIcon& emoji) {
  // Otherwise the timer of the old bubble could shrink the new one too early.
  Stop();
  emoji_ = emoji.ID;
  if (const auto picture = UITools::LoadObject<engine::Sprite>(emoji.IconPath)) Icon->sprite = picture;
  Object().SetActive(true);
  AudioMgr::PlayEffect("Bubble");
  FadeIn();
  // Counted from Init: popping up takes 0.2 + 0.15 + 0.15 = 0.5 seconds of it, so the bubble rests
  // for 1.5.
  Invoke("fade", 2, 0, [this] { FadeOut(); });
}

void EmojiTips::Stop() {
  CancelInvoke("fade");
  engine::KillTweens(*BarTarget);
  if (GiveUpAnimTran) GiveUpAnimTran->SetActive(false);
  Object().SetActive(false);
}

void EmojiTips::FadeIn() {
  BarTarget->SetLocalScale(0);
  engine::Sequence pop;
  pop.Append(engine::ScaleTo(*BarTarget, 1.175f, 0.2f))
      .Append(engine::ScaleTo(*BarTarget, 0.92f, 0.15f))
      .Append(engine::ScaleTo(*BarTarget, 1, 0.15f))
      .SetEase(engine::Ease::OutQuad);
  pop.OnComplete(this, [this] {
    if (GiveUpAnimTran && emoji_ == Constant::SurrenderEmojiID) GiveUpAnimTran->SetActive(true);
  });
}

void EmojiTips::FadeOut() {
  engine::Sequence go;
  go.Append(engine::ScaleTo(*BarTarget, 1.175f, 0.2f))
      .Append(engine::ScaleTo(*BarTarget, 0, 0.15f))
      .SetEase(engine::Ease::OutQuad);
  go.OnComplete(this, [this] { Stop(); });
}

}  // namespace Game
