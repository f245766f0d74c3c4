#pragma once

#include "ui/tiles/common_card_base.h"

namespace Game {

/// The small square tile of a card, for lineups and lists: UxShareManager::CommonCardSimple.
class CommonCardSimple : public CommonCardBase {
 public:
  /// The next scene has some ready.
  static void AddPreLoad();

  using Action = std::function<void(CommonCardSimple*)>;

  /// By card id, or by the id of its item. -1: as the card says.
  void Init(int id, int lv = kOwn, int skinID = kOwn, int flashCard = kOwn, int talentID = kOwn);
  /// An owned hero.
  void Init(const std::string& uid, int lv = kOwn, int skinID = kOwn, int flashCard = kOwn,
            int talentID = kOwn);

  /// Grey, and deaf for clicks; a long press still counts.
  void SetInteractable(bool interactable);
  void SetGray(bool gray);
  void HideRarity(bool hide) { ImgCardRare->Object().SetActive(!hide); }
  void SetStar(int star) { TextStar->SetText(std::to_string(star)); }
  void ChangeLvColor(engine::Color color) { TextLv->color = color; }
  void HideTalentIcon() { TalentIcon->Object().SetActive(false); }
  void SetTalent(int talentID) override;
  void SetFlip() override;

  int GetLv() const { return fullLv_; }
  int GetHeroTalentID() const { return talentID_; }
  int GetHeroTalentSiblingIndex() const { return TalentObj->SiblingIndex(); }

  void SetClickAction(Action action);
  void SetLongClickAction(Action action) { AwardTile::SetLongClickAction(ForTile(std::move(action))); }
  void SetLongClickCancelAction(Action action) {
    AwardTile::SetLongClickCancelAction(ForTile(std::move(action)));
  }

  void OnReset() override;
  void OnRecycle() override;

 private:
  void FullUI() override;
  void ShowLight(bool lit);
  std::string_view SizeTag() const override { return "Tiny"; }
  void OnTalentForgotten(int talentID) override { SetTalent(talentID); }

  static constexpr engine::Color defaultColor_{1, 1, 1, 1};
  static constexpr engine::Color garyColor_{0.4314f, 0.4314f, 0.4314f, 0.7059f};
  bool interactable_ = true;

  DESCRIBE(CommonCardSimple, CommonCardBase)
};

}  // namespace Game
