#pragma once

#include <functional>
#include <string>

#include "foundation/recycle_asset.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// The bar across the top of a screen, as far as the screen knows it.
class TopBar : public RecycleAsset {
 public:
  enum StateMask {
    Disable = 0,
    PlayerInfo = 1,
    CommonResourceInfo = 2,
    BtnRootInfo = 4,
    BtnBack = 8,
    CardExchangeInfo = 16,
    DrawCardInfo = 32,
    AllResources = 64,
    TalentStone = 128
  };
  virtual void SetState(int newState) = 0;
};

/// What a screen tells the lobby about the bar across its top.
struct TopBarsWish {
  BaseLayer* owner;
  engine::Object* parent;
  std::string title;
  int state_mask;                 // of TopBar::StateMask
  std::function<bool()> on_back;  // true: the screen takes care of it itself
};

/// Base of the screens with the bar across their top: back button, title, what the player owns. Takes one
/// when it opens and returns it when it closes.
///
///   class MailLayer : public TitledLayer {
///     std::string TopBarTitle() override { return LanguageMgr::LanguageUI("mail_title"); }
class TitledLayer : public BaseLayer {
 public:
  /// Makes the pooled bar; the lobby sets it.
  inline static std::function<TopBar*(const TopBarsWish&)> CreateTopBars;

  virtual std::string TopBarTitle() { return {}; }
  virtual int TopBarStateMask() { return TopBar::BtnBack | TopBar::AllResources; }
  /// The back button was pressed; true keeps the screen.
  virtual bool OnViewWillDismiss() { return false; }

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

 protected:
  /// For screens that want it earlier than `OnEnter`.
  void TakeTopBar();

  engine::Ref<engine::Object> TopBarsTrans;  // where it hangs; the screen itself when the template names none
  engine::Ref<TopBar> topBars_;

  DESCRIBE(TitledLayer, BaseLayer, OPTIONAL(TopBarsTrans))
};

}  // namespace Game
