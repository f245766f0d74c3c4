#pragma once

#include <memory>
#include <vector>

#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "model/offers/achieve_task_model.h"
#include "net/connection_events.h"
#include "ui/stack/titled_layer.h"

namespace Game {

/// What all places that show an achievement know of it.
struct Achievement {
  using State = AchieveTaskModel::AchieveAwardState;

  int chapter = 0, id = 0, step = 0;
  State state = State::None;
  const Cfg_Task_JsonData* cfg = nullptr;

  /// False, and nothing changes, for one that no table has.
  bool Set(int itsChapter, const Protocol::Task& task);
  void Claim() const;  // when it can be claimed
};

/// An ordinary task of a chapter. The whole row claims its prize.
class UILobbyAchieveItem : public engine::Component {
 public:
  void Refresh(int chapter, const Protocol::Task& task);
  void OnClickTaskAward() { task_.Claim(); }
  void OnClickAwardTips();
  void OnDestroy() override;

 private:
  void ShowIcon();

  engine::Ref<engine::Object> ImgIcon, Vfx, TakeObj, AwardNum;
  engine::Ref<engine::Animator> finishFlag;
  engine::Ref<engine::Text> TextTitle, TextNo, TextPrpgress;
  engine::Ref<engine::Image> Prpgress, bg;
  engine::Ref<engine::Image> Scene;    // what is to be done
  std::vector<engine::SpritePtr> bgs;  // usually, and while the prize waits; so are the colours
  std::vector<engine::Color> textTitleColors, textNoColors;
  engine::Ref<RecycleAsset> icon_;

  Achievement task_;

  DESCRIBE(UILobbyAchieveItem, engine::Component,
           FIELDS(ImgIcon, Vfx, TakeObj, finishFlag, AwardNum, TextTitle, TextNo, TextPrpgress, Prpgress, bg,
                  Scene, bgs, textTitleColors, textNoColors),
           METHODS(OnClickTaskAward, OnClickAwardTips))
};

/// The end of a chapter: its prize, usually a card.
class UILobbyAchieveFinalItem : public engine::Component {
 public:
  void Refresh(int chapter, const Protocol::Task& task);
  void OnClickTaskAward() { task_.Claim(); }
  void OnDestroy() override;

 private:
  engine::Ref<engine::Object> ImgIcon, Vfx, finishFlag;
  engine::Ref<engine::Object> TextEnd;  // no chapter follows
  engine::Ref<engine::Text> TextInfo, TextPrize;
  engine::Ref<engine::Image> Home;  // of the hero who is the prize
  engine::Ref<engine::Button> BtnTake;
  std::vector<engine::Ref<engine::Object>> Stars;  // tasks that are done
  engine::Ref<RecycleAsset> card_;

  Achievement task_;

  DESCRIBE(UILobbyAchieveFinalItem, engine::Component,
           FIELDS(ImgIcon, Vfx, finishFlag, TextEnd, TextInfo, TextPrize, Home, BtnTake, Stars),
           METHODS(OnClickTaskAward))
};

/// The career, chapter by chapter.
class UILobbyAchieve : public TitledLayer {
 public:
  std::string TopBarTitle() override;
  void OnEnter(const IntentPtr& intent) override;

  void OnClickNext();
  void OnClickPre();

 private:
  void InitUI();

  engine::Ref<engine::Image> ImgBg;
  engine::Ref<engine::Text> TextChapterName;
  engine::Ref<engine::Button> BtnNext, BtnPre;
  std::vector<engine::Ref<UILobbyAchieveItem>> ItemTask;
  engine::Ref<UILobbyAchieveFinalItem> ItemFinallTask;

  DESCRIBE(UILobbyAchieve, TitledLayer,
           FIELDS(ImgBg, TextChapterName, BtnNext, BtnPre, ItemTask, ItemFinallTask),
           METHODS(OnClickNext, OnClickPre),
           EVENTS(InitUI, kChapterChanged, InitUI, kChapterReached, InitUI, kReconnected))
};

}  // namespace Game
