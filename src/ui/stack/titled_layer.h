#pragma once

#include <functional>
#include <string>

#include "foundation/recycle_asset.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// What a screen tells the lobby about the bar across its top.
struct TopBarsWish {
  BaseLayer* owner;
  engine::Object* parent;
  std::string title;
  int state_mask;                 // of UIMainUITopBars::StateMask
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
  inline static std::function<RecycleAsset*(const TopBarsWish&)> CreateTopBars;

  virtual std::string TopBarTitle() { return {}; }
  virtual int TopBarStateMask() { return 72; }  // back button and all resources
  /// The back button was pressed; true keeps the screen.
  virtual bool OnViewWillDismiss() { return false; }

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

 protected:
  /// For screens that want it earlier than `OnEnter`.
  void TakeTopBar();

  engine::Ref<engine::Object> TopBarsTrans;  // where it hangs; the screen itself when the template names none
  engine::Ref<RecycleAsset> topBars_;

  DESCRIBE(TitledLayer, BaseLayer, OPTIONAL(TopBarsTrans))
};

}  // namespace Game
