#pragma once

#include <functional>
#include <string>

#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/cards/collection_cards.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// A piece of equipment, beside the finger. Opened by UITools::ShowEquipTips.
class EquipTips : public BaseDialogLayer {
 public:
  static constexpr Extra<std::shared_ptr<BaseCard>> kEquip{"equip"};

  void OnEnter(const IntentPtr& intent) override;
  void Start() override;
  void OnDestroy() override;

 private:
  std::string NpcTipItemPrefab;  // key of the line that tells its skill; empty: none
  engine::Ref<engine::Object> TipsBg, PanelSkills;
  engine::Ref<engine::Text> TextName, TextLv, TextAttrib;

  DESCRIBE(EquipTips, BaseDialogLayer, FIELDS(NpcTipItemPrefab, TipsBg, TextName, TextLv, TextAttrib),
           OPTIONAL(PanelSkills))
};

/// What a card can do: a line of the tips.
class NpcTipsItem : public engine::Component {
 public:
  void Init(int skill, const std::string& words);

 private:
  engine::Ref<engine::Object> PanelSkillIcon;
  engine::Ref<engine::Text> TextSkillDesc;

  DESCRIBE(NpcTipsItem, engine::Component, FIELDS(PanelSkillIcon, TextSkillDesc))
};

/// A hero's card, beside the finger. Opened by UITools::ShowNpcTips.
class NpcTips : public BaseDialogLayer {
 public:
  static constexpr Extra<std::shared_ptr<BaseCard>> kHero{"hero"};

  static constexpr const char* PREFAB_NPC_TIPS_ITEM = "Ux_Npc_Tips_Item_prefab";

  void OnEnter(const IntentPtr& intent) override;
  void Start() override;
  void OnDestroy() override;

 private:
  engine::Ref<engine::Object> TipsBg, PanelSkills;
  engine::Ref<engine::Text> TextName, TextLv, TextHp, TextAtk;
  engine::Ref<engine::Image> ImgIcon;

  DESCRIBE(NpcTips, BaseDialogLayer, FIELDS(TipsBg, PanelSkills, TextName, TextLv, TextHp, TextAtk, ImgIcon))
};

/// The heroes and equipment that can be won from now on.
class NewUnlockLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<std::vector<int>> NewUnlockHeroListKey{"NewUnlockHeroList"};
  static constexpr Extra<std::vector<int>> NewUnlockEquipListKey{"NewUnlockEquipList"};

  Action OnExitFunc;

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

 private:
  engine::Ref<engine::ScrollView> CardScrollRect;

  DESCRIBE(NewUnlockLayer, BaseDialogLayer, OPTIONAL(CardScrollRect))
};

}  // namespace Game
