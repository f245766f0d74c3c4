#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "model/cards/card_events.h"
#include "ui/award/award_items.h"

namespace Game {

struct BaseCard;
enum class CardItemType;

/// What the tiles of the collection's cards have in common: the card, its frame, picture, rarity, level,
/// stars and talent. Tiles come from their pools; an unknown card leaves them as they are.
class CommonCardBase : public RecycleAsset, public AwardTile {
 public:
  /// The card as its model keeps it; none before the first Init.
  const std::shared_ptr<BaseCard>& GetBaseCard() const { return baseCard_; }
  void EnableTouch(bool enable) { ImgButton->takes_touches = enable; }

  int GetID() const { return id_; }
  const std::string& GetHeroUID() const { return heroUID_; }
  /// The special front shown, 0 for the ordinary one.
  int FlashCardType() const;

  void ShowStar() { TranStar->SetActive(true); }
  void HideStar() { TranStar->SetActive(false); }
  void HideLv(bool hide) { TranLv->SetActive(!hide); }

  /// By a hero's colour, from 1; lower ones show the frame of what has none.
  void RefreshImgFrameBg(int colorTy);

  // The talent badge shows for heroes only; id 0 is no talent.
  virtual void SetTalent(int talentID);
  void SetTalentIcon(int talentID);
  void SetTalentActive(bool active) { TalentObj->SetActive(active); }
  void SetTalentPositionOffset(engine::Vec2 offset, float scaleFactor);
  /// Whether it follows the talent that the player chooses.
  void SetAutoRefreshTalent(bool refresh) { autoRefreshTalent_ = refresh; }

  void ShowTaskImg();
  void HideTaskImg() { ImgTask->Object().SetActive(false); }

  /// Shows the back.
  virtual void SetFlip();
  void SetFlipAnim();

  void ShowItemTips() override;
  bool IsCardTile() const override { return true; }
  std::shared_ptr<BaseCard> ShownCard() const override { return baseCard_; }

  void Awake() override;
  void OnReset() override;

 protected:
  /// An action of screens that know which kind of tile they have given it to.
  template <class Tile>
  static AwardTile::Action ForTile(std::function<void(Tile*)> action) {
    if (!action) return {};
    return [action = std::move(action)](AwardTile& tile) { action(static_cast<Tile*>(&tile)); };
  }

  static constexpr int kOwn = -1;  // shows what the card says itself

  /// Values other than kOwn stay until the tile is reused.
  void Override(int lv, int skinID, int flashCard, int talentID);
  bool Show(std::shared_ptr<BaseCard> card);
  /// The card of this id, or else the one that the item of this id stands for.
  bool ShowById(int id);
  virtual void FullUI() = 0;
  virtual std::string_view SizeTag() const = 0;  // of the frames: "Small"

  // Parts of FullUI.
  void FullPicture();
  std::string PicturePath() const;
  void FullLevel();
  void FullFrame();
  /// 1 to 3; others have no mark.
  void FullCardRare(int rare);

  /// He has forgotten one; this is what he shows now.
  virtual void OnTalentForgotten(int talentID) = 0;

  std::shared_ptr<BaseCard> baseCard_;
  int id_ = 0;
  std::string heroUID_;
  int fullLv_ = kOwn, skinID_ = kOwn, flashCard_ = kOwn, talentID_ = kOwn;
  bool autoRefreshTalent_ = true;
  int shownTalent_ = 0;

  engine::Ref<engine::Object> TranLv, TranStar, TalentObj;
  engine::Ref<engine::Image> ImgButton, ImgFrameBg, ImgIcon, ImgBack, ImgCardRare, ImgTask, TalentIcon;
  engine::Ref<engine::Text> TextStar, TextLv;

 private:
  void OnUseItem(CollectingType kind, int card, int item);
  void OnItemRelocked(CollectingType kind, int heroID, int talentID);

  engine::Vec2 defaultTalentPos_{0};
  engine::Color plain_outline_;  // of the level, for rarities without a colour

  DESCRIBE(CommonCardBase, RecycleAsset,
           FIELDS(TranLv, TranStar, TalentObj, ImgButton, ImgFrameBg, ImgIcon, ImgBack, ImgCardRare, ImgTask,
                  TalentIcon, TextStar, TextLv),
           EVENTS(OnUseItem, kCollectableUsed, OnItemRelocked, kTalentForgotten))
};

}  // namespace Game
