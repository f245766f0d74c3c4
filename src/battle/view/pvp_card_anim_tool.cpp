/*
 * Makes display copies of cards and sets cards out in a straight row. A copy gets a view of its
 * own, and its type, name and power are then read back from the skill that this view shows; it
 * ends with a vanishing effect followed by the removal of the view. For a row, RowOf picks one of
 * three fixed layouts by side and by whether the cards are offered for choice. Cards are put in
 * place at once and only their growth is animated.
 */
#include "battle/view/pvp_card_anim_tool.h"

#include <utility>

#include "battle/core/battle_state.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/view/pvp_base_card_view.h"
#include "config/skill_tables.h"
#include "engine/motion/tween.h"
#include "foundation/fmod_component.h"
#include "foundation/singleton.h"

namespace Game {

namespace {

/// How the cards of a side stand in a row.
struct HandRow {
  // `gap` is the space between the edges of neighbouring cards, after scaling.
  float scale, gap;
  engine::Vec2 middle;  // of what is offered: from the middle of the player's area
  engine::Vec3 turn;
};
constexpr HandRow kMineRow{0.65f, 40, {0, 400}, engine::Vec3(0)};
constexpr HandRow kOffered{1, 58, {0, 22}, engine::Vec3(0)};  // large enough to read and compare
constexpr HandRow kOthers{0.4f, 10, {300, -280}, {0, 180, 180}};

// The first card decides for the whole row, and an empty row of the own side counts as not
// offered. PlayCardFlyAnim compares the address of the result with kOffered, so this has to return
// the constants themselves and not copies.
const HandRow& RowOf(PVP::TeamType side, const PVP::Cards& cards) {
  if (side == PVP::TeamType::Other) return kOthers;
  const bool offered = !cards.empty() && cards[0]->CurChooseCardFlag != PVP::ChooseCardFlag::None;
  return offered ? kOffered : kMineRow;
}

}  // namespace

PVP::CardPtr PvpCardAnimTool::CloneCard(PVP::TeamType side, const PVP::CardPtr& card,
                                        std::string_view cloneSkillCfgID) {
  PVP::CardPtr clone = card->Clone();
  int64_t skill_id = 0;
  // Text that is not a number, or is 0, leaves the skill that was copied from the card.
  if (engine::ParseText(cloneSkillCfgID, skill_id) && skill_id != 0) {
    clone->SkillId = cloneSkillCfgID;
    clone->Cfg = Cfg_SkillDefine_JsonReader::GetConfig(static_cast<int>(skill_id));
  }
  // Cleared so that the copy cannot go on pointing to the view of the original.
  clone->CardView = nullptr;
  // PvpCardView takes a card of this type for an opening card: the pointer does not lift it, and
  // CardPowerFull passes it by.
  clone->Cety = PVP::CardEventType::InitCardBegin;
  Singleton<PvpNCardController>::Ref().CreateCardView(clone, side);
  // CreateCardView may leave the copy without a view. It then keeps the copied type, name and
  // power, and callers have to test CardView.
  const Cfg_SkillDefine_JsonData* skill = clone->CardView ? clone->CardView->CFGSkill() : nullptr;
  if (skill) {
    clone->CfgSkillType = skill->skill_type;
    clone->Name = skill->name();
    clone->Power = skill->mp;
  }
  return clone;
}

PVP::CardPtr PvpCardAnimTool::CloneCardFromBuff(PVP::TeamType side, const PVP::CardPtr& card,
                                                std::string_view stateType) {
  // A value of 0 becomes the text "0", with which CloneCard keeps the card's own skill.
  const auto skill = static_cast<int>(PvpBuffController::GetBuffValueByType(card->Buffs, stateType));
  return CloneCard(side, card, std::to_string(skill));
}

void PvpCardAnimTool::DestoryCardWithDispearAnim(PVP::TeamType side, const PVP::CardPtr& card,
                                                 float animScaleSize) {
  if (!card->CardView) return;
  // The effect has to start first, as it is the view that plays it, and the next call removes that
  // view.
  card->CardView->CardDispearAnim(Singleton<PvpNCardController>::Ref().GetArea(side).Effects.Get(),
                                  animScaleSize);
  card->CardView->DestoryCardView(false, 0);
}

void PvpCardAnimTool::PlayCardFlyAnim(PVP::TeamType side, const PVP::Cards& cards, EachCard oneFinish,
                                      PVP::Once allFinish, const EachCard& preAction) {
  engine::KillTweens("CardDragEffect");
  const HandRow& row = RowOf(side, cards);
  const float middle = static_cast<float>(cards.size() - 1) / 2;
  for (size_t i = 0; i < cards.size(); ++i) {
    const PVP::CardPtr card = cards[i];
    FmodComponent::PlayAudioByKeyDelay("CardCreate", 0.2f);
    // Has to run before CardView is tested, because it may be what creates the view.
    if (preAction) preAction(card);
    if (!card->CardView) {
      if (oneFinish) oneFinish(card);
      continue;
    }
    engine::Object& root = *card->CardView->RootTransform;
    // From centre to centre: a card 200 wide takes 58 + 200 = 258 in the offered row and 40 + 0.65
    // * 200 = 170 in the own one.
    const float step = row.gap + row.scale * root.Size().x;
    const float place = static_cast<float>(i) - middle;
    // Only the offered row is measured from the parent's middle; the others keep to the height
    // given in their layout.
    const float height = &row == &kOffered && root.Parent() ? root.Parent()->Size().y / 2 : 0;
    root.SetAnchoredPosition(row.middle + engine::Vec2(place * step, height));
    root.SetLocalEuler(row.turn);
    engine::Sequence appear;
    appear.Append(engine::ScaleTo(root, row.scale, 0.5f)).SetEase(engine::Ease::OutExpo);
    // Each one is told of, also when its picture is taken away; the last one to let go ends the whole.
    appear.OnKill({}, PVP::Once([card, oneFinish, allFinish] {
                    if (oneFinish) oneFinish(card);
                  }));
  }
}

}  // namespace Game
