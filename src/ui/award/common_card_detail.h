#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "model/card_detail.h"

namespace Game {

/// The big card: a hero with its portrait and numbers, or equipment, a battle item or a skill with its text.
class CommonCardDetail : public RecycleAsset {
 public:
  void Init(CardDetailPtr cardDetail);
  const CardDetailPtr& GetCardDetail() const { return cardDetail_; }

 private:
  void FullHero();
  void FullEquip();
  void FullItem();
  void FullSkill();
  void ShowNumber(const engine::Ref<engine::Object>& box, const engine::Ref<engine::Text>& text, bool shown,
                  int number);
  void ShowPicture(bool big);
  void ShowFrame(const std::string& path);

  CardDetailPtr cardDetail_;
  engine::Ref<engine::Text> TextName, TextDest, TextMp, TextHp, TextAtk, TextLv;
  engine::Ref<engine::Image> ImgBg, ImgIcon, ImgIconBig, ImgType;  // frame, square picture, portrait, class
  engine::Ref<engine::Object> TranMp, TranHp, TranAtk, TranLv;
  engine::Ref<engine::Object> Plate;  // name and numbers: higher on cards that also have a text

  DESCRIBE(CommonCardDetail, RecycleAsset,
           FIELDS(TextName, TextDest, TextMp, TextHp, TextAtk, TextLv, ImgBg, ImgIcon, ImgIconBig, ImgType,
                  TranMp, TranHp, TranAtk, TranLv, Plate))
};

}  // namespace Game
