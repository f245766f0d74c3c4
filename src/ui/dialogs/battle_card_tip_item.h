#pragma once

#include <string>
#include <vector>

#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"

namespace Game {

struct Cfg_SkillDefine_JsonData;

/// A note beside a card: a title with perhaps an icon, and a text that it is as high as. Fill it in the order
/// FillUI, title background, Refresh. UxShareManager::CardTipItem.
class BattleCardTipItem : public RecycleAsset {
 public:
  /// `icon`: an asset path, or empty.
  void FillUI(const std::string& name, const std::string& icon, const std::string& desc);
  /// An asset path, and a colour as "#ffffff".
  void RefreshTitleBg(const std::string& imgPath, const std::string& colorStr);
  void SetColoredTitleBg(const std::string& color);
  /// Fits the note to its text.
  void Refresh();

  // --- the notes beside a card, all below one object
  static void Add(engine::Object* place, const std::string& name, const std::string& icon,
                  const std::string& desc, const std::string& color = {});
  /// What the words mean that the card prints in bold.
  static void AddKeyWords(engine::Object* place, const Cfg_SkillDefine_JsonData* skill);
  static std::vector<BattleCardTipItem*> AllBelow(const engine::Ref<engine::Object>& place);
  static void RecycleAll(const engine::Ref<engine::Object>& place);

  /// Beckons every few seconds, in the tutorial levels only.
  void ShowAnim();
  void ShowAnimLoop();
  void ShowAnimCancel();

  int RootHeightOffset = 50;  // below the text
  int RootTypeHeight = 56;    // of a note without text
  float topOffset = -22;      // of the title
  float _animTime = 5;        // seconds from one beckoning to the next

  void Awake() override;
  void OnReset() override;
  void OnRecycle() override;

 private:
  void PlaceTitle(float y);

  engine::Ref<engine::Text> txtName, txtDesc;
  engine::Ref<engine::Image> imgTitleBg, imgIcon;
  engine::Ref<engine::Object> root;
  engine::Ref<engine::Animator> anim_;
  float initDescHeight_ = 0, initRootHeight_ = 0;  // of the template

  DESCRIBE(BattleCardTipItem, RecycleAsset,
           FIELDS(txtName, txtDesc, imgTitleBg, imgIcon, root, RootHeightOffset, RootTypeHeight, topOffset,
                  _animTime))
};

}  // namespace Game
