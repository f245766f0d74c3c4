#pragma once

#include <functional>
#include <memory>
#include <string>

#include "config/item_tables.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"

namespace Game {

struct BaseCard;
struct Cfg_HeroSkin_JsonData;

/// What every tile of an award offers to the screens that let the player look closer or choose. A tile class
/// has it as a second base: `object->Get<AwardTile>()` finds it, whatever the tile shows.
class AwardTile {
 public:
  using Action = std::function<void(AwardTile& tile)>;
  virtual ~AwardTile() = default;

  /// A press that became a long one is no click.
  void SetClickAction(Action action) { clickAction_ = std::move(action); }
  void SetLongClickAction(Action action) { longClickAction_ = std::move(action); }
  void SetLongClickCancelAction(Action action) { longClickCancelAction_ = std::move(action); }
  /// Tells more about the item.
  virtual void ShowItemTips() = 0;
  virtual bool IsCardTile() const { return false; }
  /// None for what is no card, even if it belongs to one.
  virtual std::shared_ptr<BaseCard> ShownCard() const { return nullptr; }

  int ExtraData = 0;            // for the screen that shows it
  int AwardSelectId = 0;        // the answer when it is chosen
  bool NotCanSelected = false;  // the player has it already

 protected:
  /// Once for each object: its touches are the tile's from now on.
  void TakeTouches(engine::Component& tile);
  void ResetTile();

 private:
  Action clickAction_, longClickAction_, longClickCancelAction_;
};

/// An item that is no card: its picture, how many, its name. Also emojis, card backs, avatars and the like,
/// which say what they are in place of a number.
class CommonAwardItem : public RecycleAsset, public AwardTile {
 public:
  void Init(int id, int num);
  void InitSkin(int id, int num);
  void InitEmotion(int id, ItemType type, const std::string& itemName);
  void InitCardBack(int id, ItemType type, const std::string& itemName);
  void InitMonument(int id, ItemType type, const std::string& itemName);
  void ShowItemTips() override;

  /// What a collectable is; empty for things that are counted.
  static std::string GetItemTypeName(ItemType itemType);
  static const Cfg_HeroSkin_JsonData* GetItemCfg(int itemID);

  int SelectId = 0;  // shown last

  void Awake() override;
  void OnReset() override;

 protected:
  engine::Ref<engine::Text> TextNum;

 private:
  void ShowCollectable(int id, ItemType type, const std::string& itemName, const std::string& picture,
                       float scale);
  void SetAvatarData(ItemType itemType, const engine::SpritePtr& sprite);

  engine::Ref<engine::Object> ImgIconRect, AvatarObj;
  engine::Ref<engine::Object> Fortune, Heap;  // what shows when it is a lot, and more of the same
  engine::Ref<engine::Image> ImgIcon, ImgAvatar, ImgFrame;
  engine::Ref<engine::Text> TextName;
  const Cfg_Item_JsonData* itemJsonData = nullptr;

  DESCRIBE(CommonAwardItem, RecycleAsset, FIELDS(ImgIconRect, ImgIcon, TextNum, TextName),
           OPTIONAL(AvatarObj, ImgAvatar, ImgFrame, Fortune, Heap))
};

/// A costume.
class CommonSkinAward : public CommonAwardItem {
 public:
  /// `isCanSelect`: marks it when the player has it already.
  void ShowSkinData(int id, bool isCanSelect);

 private:
  std::string GetHeroAvatarIcon(int itemID);

  engine::Ref<engine::Text> SkinNameTxt;
  engine::Ref<engine::Image> HeroIcon;
  engine::Ref<engine::Object> Owned;

  DESCRIBE(CommonSkinAward, CommonAwardItem, FIELDS(SkinNameTxt, HeroIcon, Owned))
};

/// A hero's talent stones.
class UICommonTalentStoneAward : public RecycleAsset, public AwardTile {
 public:
  void Init(int itemId, int num);
  void ShowItemTips() override;

  void Awake() override { TakeTouches(*this); }
  void OnReset() override;

 private:
  engine::Ref<engine::Image> Icon, RarityIcon;
  engine::Ref<engine::Text> Name, Num;

  DESCRIBE(UICommonTalentStoneAward, RecycleAsset, FIELDS(Icon, RarityIcon, Name, Num))
};

/// The same as a badge, small or big.
class UICommonTalentStoneItem : public RecycleAsset {
 public:
  void Init(int itemID, int num, bool big);
  void InitUI(int heroType, const std::string& name, int rarity, const std::string& heroIconPath, int num,
              bool big);
  void OnReset() override;

 private:
  static constexpr std::string_view TALENT_STONE_FRAME_ICON_FORMAT = "UI_Lobby_Basic_TalentStone_Frame";
  static constexpr std::string_view TALENT_STONE_FRAME_ICON_FORMAT_BIG =
      "UI_Lobby_Basic_TalentStone_FrameBig";

  engine::Ref<engine::Image> HeroType, HeroIcon, RarityIcon;
  engine::Ref<engine::Text> NameTxt, Num;

  DESCRIBE(UICommonTalentStoneItem, RecycleAsset, FIELDS(RarityIcon, Num),
           OPTIONAL(HeroType, HeroIcon, NameTxt))
};

}  // namespace Game
