#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "model/cards/card_detail.h"

namespace Game {

/// The big card: a hero with its portrait and numbers, or equipment, a battle item or a skill with its text.
/// UxShareManager::CommonCardDetail.
class CommonCardDetail : public RecycleAsset {
 public:
  /// `needKeyword`: may explain the words on the card beside it; `isShowKeywordNow`: does so after a moment.
  void Init(CardDetailPtr cardDetail, bool isShowKeywordNow = false, bool needKeyword = false);
  const CardDetailPtr& GetCardDetail() const { return cardDetail_; }
  void DelayShowKeyWordTip(float delay);
  void HideShowKeyWordTip();

  /// Beyond what a hero's level gives; for the next Init.
  void SetExtValue(int extAtk, int extHp);
  void SetStarValue(int star);
  void HideStarInfo();
  void ShowTextMap(bool show) { TranMp->SetActive(show); }  // the mana
  void HideAttrInfo();                                      // level, attack and health
  void HideAttrInfoLv() { TranLv->SetActive(false); }
  void Flip();  // a hero looks the other way
  void ResetFlip();

  void OnReset() override;
  void OnRecycle() override;

 protected:
  /// What comes before the words.
  virtual void AddFirstTip(engine::Object& place) {}
  /// On the side that has room; none: this card explains nothing.
  virtual engine::Object* TipPlace() const;

  engine::Ref<engine::Object> PanelTipLeft, PanelTipRight;

 private:
  void ShowFrame(const std::string& path);
  void FullHero();
  void FullEquip();
  void FullItem();
  void FullSkill();
  void ShowNumber(const engine::Ref<engine::Object>& box, const engine::Ref<engine::Text>& text, bool shown,
                  int number);
  void ShowPicture(bool big);
  void ShowTalent();
  void FillKeyWordTip();

  int extAtk_ = 0, extHp_ = 0;
  engine::Ref<engine::Object> keyWordTip_;
  CardDetailPtr cardDetail_;
  engine::Ref<engine::Text> TextName, TextDest, TextMp, TextHp, TextAtk, TextLv;
  engine::Ref<engine::Image> ImgBg, ImgIcon, ImgIconBig, ImgType;  // frame, square picture, portrait, class
  engine::Ref<engine::Object> TranMp, TranHp, TranAtk, TranLv;
  engine::Ref<engine::Object> Plate;  // name and numbers: higher on cards that also have a text
  engine::Ref<engine::Object> StarObj, TalentObj;
  engine::Ref<engine::Text> TxtStar, TextTalentName;
  engine::Ref<engine::Image> TalentIcon;  // of the talent that has changed this card

  DESCRIBE(CommonCardDetail, RecycleAsset,
           FIELDS(TextName, TextDest, TextMp, TextHp, TextAtk, TextLv, ImgBg, ImgIcon, ImgIconBig, ImgType,
                  TranMp, TranHp, TranAtk, TranLv, Plate, TalentObj, TextTalentName, TalentIcon),
           OPTIONAL(PanelTipLeft, PanelTipRight, StarObj, TxtStar))
};

}  // namespace Game
