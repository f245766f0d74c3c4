/*
 * Turns a row of toggles into a card query in which at most one button stays lit after a tap.
 * Nothing about the choice is stored here: each query reads the toggles afresh.
 */
#include "ui/parts/card_filter.h"

#include "config/hero_tables.h"
#include "foundation/audio_mgr.h"
#include "foundation/singleton.h"

namespace Game {

CardFilter::CardFilter(const std::vector<Button>& classes, const Button& equipment, const Button& items)
    : classes_(classes), equipment_(equipment), items_(items) {}

void CardFilter::OnTap(const engine::Toggle* tapped) const {
  AudioMgr::PlayEffect("Btn001");
  std::vector<Button> all = classes_;
  all.insert(all.end(), {equipment_, items_});
  // The tapped one keeps its state, so switching off the lit one leaves none. The others change
  // silently, so that they do not report taps of their own.
  for (const Button& button : all)
    if (button && button.Get() != tapped) button->SetOnSilently(false);
}

CardModel::HeroTypes CardFilter::Classes() const {
  CardModel::HeroTypes lit;
  // The order of the buttons is the rule: the first stands for HeroType 1, the second for 2.
  for (size_t i = 0; i < classes_.size(); ++i)
    if (classes_[i]->IsOn()) lit.push_back(static_cast<HeroType>(i + 1));
  return lit;
}

CardModel::CardItemTypes CardFilter::Kinds() const {
  CardModel::CardItemTypes lit;
  if (equipment_ && equipment_->IsOn()) lit.push_back(CardItemType::EquipCard);
  if (items_ && items_->IsOn()) lit.push_back(CardItemType::ItemCard);
  return lit;
}

const CardModel::Cards& CardFilter::Query(std::string_view queryKey, bool isFilterLineup,
                                          bool needShowActive) const {
  CardModel& model = Singleton<CardModel>::Ref();
  const auto classes = Classes();
  const auto kinds = Kinds();
  return classes.empty() && kinds.empty()
             ? model.Query(queryKey, isFilterLineup, needShowActive)
             : model.Query(queryKey, isFilterLineup, needShowActive, classes, kinds);
}

}  // namespace Game
