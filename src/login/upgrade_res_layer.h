#pragma once

#include <memory>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "net/download.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {

/// Shows how new bundles, or the expansion package, come in. Goes on to the login scene by itself; every
/// failure waits for the player to try again.
class UgradeResLayer : public BaseLayer {
 public:
  static constexpr Extra<bool> kObb{"obb"};

  void OnEnter(const IntentPtr& intent) override;  // "obb": the expansion package
  void Start() override;
  void Update() override;
  void OnDestroy() override;

  void ShowProgress(float share, int64_t done, int64_t whole);
  void ShowQuitGameDialog();

  /// Forgets everything that came from the old bundles and starts with the new ones.
  static void RestartGame();

 private:
  void ShowShare(float share);
  void DownloadRes();
  void OnStatus(DownloadModel::Status status, const std::string& text);
  void ShowFailure(const std::string& message, DownloadModel::Status why);

  bool isDownloadObb_ = false;
  std::unique_ptr<Download> downLoad_;

  engine::Ref<engine::Image> ProgressBar;
  engine::Ref<engine::Text> ProgressText, DownloadText;

  DESCRIBE(UgradeResLayer, BaseLayer, FIELDS(ProgressText, DownloadText), OPTIONAL(ProgressBar),
           METHODS(ShowQuitGameDialog))
};

/// Where an update of the bundles is brought in.
class UpgradeScene : public BaseScene {
 public:
  void Start() override;
  DESCRIBE(UpgradeScene, BaseScene)
};

/// Where the expansion package is brought in, before the first login.
class ObbScene : public BaseScene {
 public:
  void Start() override;
  DESCRIBE(ObbScene, BaseScene)
};

}  // namespace Game
