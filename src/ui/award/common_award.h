#pragma once

#include <any>
#include <functional>
#include <string>

#include "config/item_tables.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"

namespace Game {

class UICommonItemIconBase;

/// An award in a frame of its own size: a card tile or a big icon. UxShareManager::CommonAward.
class CommonAward : public engine::Component {
 public:
  using Action = std::function<void(CommonAward*)>;

  /// Without an action it takes no taps. An unknown item changes nothing.
  void Init(int itemId, int num, Action awardFunc = {});
  void ShowAwardName(bool flag) { TextItemNum->Object().SetActive(flag); }
  void OnClickBtn();
  /// Tells what the item is.
  void ShowItemDesc();

  std::any ExtraData;  // the caller's own
  engine::Object* ObjRootComponent() const { return objTransform_.Get(); }
  ::Game::ItemType ItemType() const { return itemType_; }
  int ItemId() const { return itemId_; }

  void OnDestroy() override;

 private:
  void DropView();

  int itemId_ = 0;
  ::Game::ItemType itemType_ = ::Game::ItemType::Normal;
  Action onClickAwardFunc_;
  engine::Ref<engine::Object> objTransform_;  // the view inside
  engine::Ref<engine::Object> AwardObjRoot, BgItemName;
  engine::Ref<engine::Text> TextItemNum;
  engine::Ref<engine::Button> ClickButton;

  DESCRIBE(CommonAward, engine::Component, FIELDS(AwardObjRoot, TextItemNum, BgItemName, ClickButton),
           METHODS(OnClickBtn, ShowItemDesc))
};

/// Holds the icon of an item in a line of awards.
class UICommonAwardIcon : public engine::Component {
 public:
  /// None for an unknown item.
  static UICommonItemIconBase* Create(CfgAwardItem item, engine::Object* parent, float scaleFactor = 1);
  /// Every icon below goes back to its pool.
  static void Dispose(engine::Object& parent);

  void SetItem(CfgAwardItem item);

  void OnDestroy() override;

 private:
  /// None when somebody has given it back already.
  UICommonItemIconBase* Icon() const;

  CfgAwardItem item_;
  engine::Ref<UICommonItemIconBase> icon_;

  DESCRIBE(UICommonAwardIcon, engine::Component)
};

/// A plain tile of pictures: the thing, its kind, its frame.
class UICommonItem : public RecycleAsset {
 public:
  using Action = std::function<void(UICommonItem*)>;

  /// Asset paths. An empty one changes nothing.
  void Init(int id, const std::string& iconPath, const std::string& typeIconPath,
            const std::string& frameIconPath);
  void Init(const std::string& iconPath, const std::string& typeIconPath, const std::string& frameIconPath);

  /// A line below it.
  void SetName(const std::string& name);

  void SetClickAction(Action action) { click_ = std::move(action); }
  void SetLongClickAction(Action action) { long_click_ = std::move(action); }
  void OnClick();
  void OnLongClick();

  void OnReset() override;

  int ID = 0;

 private:
  Action click_, long_click_;
  engine::Ref<engine::Image> Icon, TypeIcon, FrameIcon;
  engine::Ref<engine::Text> Name;

  DESCRIBE(UICommonItem, RecycleAsset, METHODS(OnClick, OnLongClick),
           OPTIONAL(Icon, TypeIcon, FrameIcon, Name))
};

}  // namespace Game
