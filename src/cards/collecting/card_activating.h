#pragma once

#include <string>

#include "engine/graphics/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/award/award_extras.h"
#include "ui/award/common_card_detail.h"
#include "ui/award/new_card_activating_model.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/player_avatar.h"

namespace Game {

/// Base of the full screens that present something new, one after the other, before the award list. What
/// comes next runs exactly once, however the screen closes.
class UINewCardActivating : public BaseLayer {
 public:
  static constexpr auto CardActivatingModelKey = NewCardExtra::kCard;
  static constexpr auto CallbackKey = NewCardExtra::kCallback;
  static constexpr std::string_view BACKGROUND_ASSET_PATH = "SglPic_HeroSkinBG";

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnCloseClicked() { OnClose(); }
  virtual void OnClose() { CloseSelf(); }

 protected:
  virtual void InitUI();
  /// Seconds before the close button works, so that nobody taps the moment away.
  virtual float DELAY_TIME() const { return 1; }
  void OnViewTouchEnabled();
  /// The word for a rarity of cards; empty below 1.
  static std::string RareText(int rarity);
  /// An empty path or a missing picture changes nothing.
  static void LoadImage(engine::Image* image, const std::string& path);

  NewCardActivatingModel::CardPtr cardItem_;

 private:
  void SortLayers();

  Action callback_;
  engine::Ref<engine::Image> ImgBg;
  engine::Ref<engine::Text> TextName, TextNameOverlay, TextDesc;
  engine::Ref<engine::Button> CloseBtn;
  engine::Ref<engine::Canvas> BackLayers, Foreground, FrontLayers;  // effects behind and before the rest

  DESCRIBE(UINewCardActivating, BaseLayer, FIELDS(ImgBg, TextName, TextDesc, CloseBtn),
           OPTIONAL(TextNameOverlay, BackLayers, Foreground, FrontLayers), METHODS(OnCloseClicked))
};

/// Base of those that show a hero, who says something.
class UIHeroCardActivating : public UINewCardActivating {
 public:
  void OnExit() override;

 protected:
  void InitUI() override;
  float DELAY_TIME() const override { return 2; }
  virtual std::string GetRareText(int rarity) const { return RareText(rarity); }
  virtual std::string GetRareIcon(int rarity) const;  // a picture's key; empty: none
  const NewCardActivatingModel::HeroItem* Hero() const {
    return dynamic_cast<const NewCardActivatingModel::HeroItem*>(cardItem_.get());
  }

 private:
  engine::Ref<engine::Image> ImgCamp, ImgHero, ImgHeroJA, ImgRare;
  engine::Ref<engine::Text> TextRare;

  DESCRIBE(UIHeroCardActivating, UINewCardActivating, FIELDS(ImgHero, ImgRare, TextRare),
           OPTIONAL(ImgCamp, ImgHeroJA))
};

class UIHeroActivating : public UIHeroCardActivating {
 protected:
  void InitUI() override;

 private:
  engine::Ref<engine::Image> ImgHeroType;

  DESCRIBE(UIHeroActivating, UIHeroCardActivating, FIELDS(ImgHeroType))
};

/// A hero in a new costume, with the avatar that comes with it. Whose hero it is may put it on at once.
class UISkinActivating : public UIHeroCardActivating {
 public:
  void OnClose() override;
  void OnExit() override;

 protected:
  void InitUI() override;
  std::string GetRareText(int rarity) const override;
  std::string GetRareIcon(int rarity) const override;

 private:
  engine::Ref<engine::Object> AvatarTran;
  engine::Ref<PlayerAvatar> avatar_;

  DESCRIBE(UISkinActivating, UIHeroCardActivating, FIELDS(AvatarTran))
};

/// A card turns over.
class UIItemActivating : public UINewCardActivating {
 public:
  void OnExit() override;

 protected:
  void InitUI() override;

 private:
  engine::Ref<engine::Object> CardTran;
  engine::Ref<engine::Image> ImgCardBack;
  engine::Ref<CommonCardDetail> card_;

  DESCRIBE(UIItemActivating, UINewCardActivating, FIELDS(CardTran, ImgCardBack))
};

class UIEquipActivating : public UIItemActivating {
 protected:
  void InitUI() override;

 private:
  engine::Ref<engine::Text> TextRare;
  engine::Ref<engine::Image> ImgRare;

  DESCRIBE(UIEquipActivating, UIItemActivating, FIELDS(TextRare, ImgRare))
};

}  // namespace Game
