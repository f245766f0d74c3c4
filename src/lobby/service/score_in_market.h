#pragma once

#include <cstdint>
#include <string>

#include "engine/core/component.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Invites the player to rate the game, after something has gone well for him: once for each kind of success,
/// never twice within some days, and never again once he has been in the store for long enough. What it knows
/// of an account stays on the device.
class ScoreInMarket : public engine::Component {
 public:
  static ScoreInMarket& Instance();

  /// `forceDisplay`: he has asked for it himself.
  void GotoScoreInMarket(bool forceDisplay);
  bool JudgeHaveScoreInMarket() const;
  /// The first success that counts now; it is used up with that.
  bool JudgeShowScoreInMarket();

  /// He went away and came back: long enough away means that he has rated.
  void OnApplicationPause(bool paused) override;

 private:
  using Condition = bool (ScoreInMarket::*)();
  bool ExitsNewGoldHeroCard();
  bool ExitsGoldCardRare();
  bool ExistTaskOpenBattleSeriresWin();
  bool ExistArenaBattleSeriresWin();
  bool ExistSign7DaysAndFirstWin();

  bool RecordFinishOneShow(const std::string& name) const;
  void SaveFinishContion() const;
  bool JudgeThreeDayCoolingTimesIsReset() const;
  void OnGotoMarket();
  static void OnCloseCallbackReset();

  std::string _saveName;   // the success that is looked at
  int64_t _lastPause = 0;  // by the device's clock

  DESCRIBE(ScoreInMarket, engine::Component)
};

/// "Enjoying the show?"
class UILobbyMainScoreDialog : public BaseDialogLayer {
 public:
  static constexpr Extra<Action> kCloseAction{"CloseAction"};
  static constexpr Extra<Action> kGotoMarketAction{"GotoMarketAction"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickGotoMarket();
  void OnClickCloseLayer();

 private:
  engine::Ref<engine::Text> TxtTitle, TxtDes;
  Action _clickClose, _clickGotoMarket;

  DESCRIBE(UILobbyMainScoreDialog, BaseDialogLayer, FIELDS(TxtTitle, TxtDes),
           METHODS(OnClickGotoMarket, OnClickCloseLayer))
};

}  // namespace Game
