#pragma once

#include <functional>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"

namespace Game {

struct Cfg_Item_JsonData;

/// So many, or so rare, that it is something to be proud of.
bool IsFortune(const Cfg_Item_JsonData& item, int num);

/// A bag item with its number: UICommonItemIcon, or UICommonTalentItemIcon for talent stones.
class UICommonItemIconBase : public RecycleAsset {
 public:
  virtual void Init(int itemId, int num) { ItemId = itemId; }
  virtual void SetGray(bool gray) = 0;
  /// Tells what the item is.
  virtual void OnClick() = 0;

  int ItemId = 0;

  DESCRIBE(UICommonItemIconBase, RecycleAsset, METHODS(OnClick))
};

/// Picture, number, perhaps the name: UxShareManager::ItemIcon. A single item shows no number.
class UICommonItemIcon : public UICommonItemIconBase {
 public:
  void Init(int itemId, int num) override;
  void SetGray(bool gray) override;
  void OnClick() override;

  void HideFrameBg() { ImageFrameBg->color.a = 0; }
  void RemoveClick() { ImageFrameBg->takes_touches = false; }
  /// Stays when the icon goes back to its pool.
  void SetShowTips(bool show) { isShowTips_ = show; }

  void OnReset() override;

 private:
  engine::Ref<engine::Image> ImageFrameBg, ImageIcon;
  engine::Ref<engine::Text> textItemName, textItemNum;
  engine::Ref<engine::Object> Fortune;
  bool isShowTips_ = true;
  const Cfg_Item_JsonData* itemCfg_ = nullptr;

  DESCRIBE(UICommonItemIcon, UICommonItemIconBase, FIELDS(ImageFrameBg),
           OPTIONAL(ImageIcon, textItemName, textItemNum, Fortune))
};

/// A hero's talent stone: UxShareManager::CommonTalentStoneIconItem.
class UICommonTalentItemIcon : public UICommonItemIconBase {
 public:
  void OnReset() override;
  void Init(int itemId, int num) override;
  void SetGray(bool gray) override;
  void OnClick() override;

 private:
  engine::Ref<engine::Image> Background, Frame, Icon, RarityIcon;
  engine::Ref<engine::Text> Num;

  DESCRIBE(UICommonTalentItemIcon, UICommonItemIconBase, FIELDS(Background, Frame, Icon, RarityIcon, Num))
};

/// A large picture with "x3": UxShareManager::ItemIconBig.
class ItemIconBig : public RecycleAsset {
 public:
  using Action = std::function<void(const Cfg_Item_JsonData*)>;

  void Init(int id, int num);
  void ShowAwardNum(bool show);
  void HideFrameBg() { ImageFrameBg->color.a = 0; }
  void SetClickAction(Action action) { clickAction_ = std::move(action); }
  void OnClick();

  void OnReset() override;

  const Cfg_Item_JsonData* ItemData = nullptr;

 private:
  engine::Ref<engine::Image> ImageFrameBg, ImageIcon;
  engine::Ref<engine::Text> textItemNum;
  Action clickAction_;

  DESCRIBE(ItemIconBig, RecycleAsset, METHODS(OnClick), FIELDS(ImageFrameBg),
           OPTIONAL(ImageIcon, textItemNum))
};

/// What lasts on a hero through his equipment: UxShareManager::CommonEquipItem.
class UICommonEquipItem : public RecycleAsset {
 public:
  /// A skill state; 0 shows none.
  void SetId(int id);
  int Id() const { return id_; }

  void OnReset() override;

 private:
  engine::Ref<engine::Image> SkillIcon;
  int id_ = 0;

  DESCRIBE(UICommonEquipItem, RecycleAsset, FIELDS(SkillIcon))
};

}  // namespace Game
