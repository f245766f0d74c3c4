/*
 * Builds the notes beside a card and fits each to its text. Add takes a note from UxShareManager,
 * fills it, colours the title if asked and calls Refresh last, because Refresh measures the text
 * that is there by then. In tutorial levels Refresh also starts a repeating animation, which runs
 * on a timer until the note is hidden or recycled.
 */
#include "ui/dialogs/battle_card_tip_item.h"

#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "config/word_tables.h"
#include "foundation/singleton.h"
#include "model/player/tutorial_model.h"
#include "ui/parts/auto_scale_text.h"
#include "ui/parts/html_color.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(BattleCardTipItem)

void BattleCardTipItem::Awake() {
  anim_ = Get<engine::Animator>();
  if (anim_) anim_->SetEnabled(false);
  // Refresh works from these two heights and not from the current ones, so calling it again
  // doesn't make the note grow.
  initDescHeight_ = txtDesc->Object().Size().y;
  initRootHeight_ = root->Size().y;
}

void BattleCardTipItem::OnReset() {
  RecycleAsset::OnReset();
  txtName->SetText("");
  txtDesc->SetText("");
  imgIcon->Object().SetActive(false);
  Object().SetLocalEuler({0, 0, 0});
  // Undoes the background and colour of SetColoredTitleBg, which Add leaves alone when it gets no
  // colour.
  RefreshTitleBg(LoadConfigMgr::GetResourceCode("UI_Common_CardInfoBg"), "#ffffff");
  PlaceTitle(topOffset);
}

void BattleCardTipItem::OnRecycle() {
  RecycleAsset::OnRecycle();
  // The timer would otherwise go on playing the animation on a note that is already back in store.
  CancelInvoke("ShowAnimLoop");
  if (anim_) anim_->SetEnabled(false);
}

void BattleCardTipItem::FillUI(const std::string& name, const std::string& icon, const std::string& desc) {
  txtName->SetText(name);
  txtDesc->SetText(desc);
  if (icon.empty()) {
    imgIcon->Object().SetActive(false);
  } else if (const engine::SpritePtr sprite = engine::FindSprite(icon)) {
    imgIcon->sprite = sprite;
    imgIcon->Object().SetActive(true);
  }
}

void BattleCardTipItem::RefreshTitleBg(const std::string& imgPath, const std::string& colorStr) {
  // An empty path or one without a sprite keeps the old picture; the colour is applied all the
  // same.
  if (const engine::SpritePtr sprite = imgPath.empty() ? nullptr : engine::FindSprite(imgPath))
    imgTitleBg->sprite = sprite;
  ParseHtmlColor(colorStr, imgTitleBg->color);
}

void BattleCardTipItem::SetColoredTitleBg(const std::string& color) {
  RefreshTitleBg(LoadConfigMgr::GetResourceCode("UI_Common_CardTypeBg"), color);
}

void BattleCardTipItem::PlaceTitle(float y) {
  for (engine::Object* part : {&txtName->Object(), &imgIcon->Object()})
    part->SetAnchoredPosition({part->AnchoredPosition().x, y});
}

// The root grows by what the text needs beyond the template. With a root of 100, a template text
// of 40 and a text of 90, it becomes 100 + 90 - 40 + 50 = 200. Without text it is 56 high and the
// title goes from -22 to -26.
void BattleCardTipItem::Refresh() {
  if (txtDesc->text.empty()) {
    root->SetHeight(static_cast<float>(RootTypeHeight));
    PlaceTitle(topOffset - 4);
  } else {
    const float height = txtDesc->PreferredHeight();
    root->SetHeight(initRootHeight_ + height - initDescHeight_ + static_cast<float>(RootHeightOffset));
    AutoScaleText::SetHeight(*txtDesc, height);
  }
  Object().SetHeight(root->Size().y);  // for the layout around it
  ShowAnim();
}

void BattleCardTipItem::Add(engine::Object* place, const std::string& name, const std::string& icon,
                            const std::string& desc, const std::string& color) {
  auto* tip = UxShareManager::CreateShareUI<BattleCardTipItem>(UxShareManager::CardTipItem, place);
  if (!tip) return;
  tip->FillUI(name, icon, desc);
  if (!color.empty()) tip->SetColoredTitleBg(color);
  tip->Refresh();
}

void BattleCardTipItem::AddKeyWords(engine::Object* place, const Cfg_SkillDefine_JsonData* skill) {
  if (!skill) return;
  // Ids without a config row are passed over, and the rest get their notes in the order of the
  // list.
  for (const int id : skill->GetKeyWords())
    if (const auto* word = Cfg_KeyWord_JsonReader::GetConfig(id))
      Add(place, word->name(), word->image, word->desc());
}

std::vector<BattleCardTipItem*> BattleCardTipItem::AllBelow(const engine::Ref<engine::Object>& place) {
  // Hidden notes count too, or RecycleAll would leave them behind.
  constexpr bool kWithHidden = true;
  return place ? place->GetAllBelow<BattleCardTipItem>(kWithHidden) : std::vector<BattleCardTipItem*>();
}

void BattleCardTipItem::RecycleAll(const engine::Ref<engine::Object>& place) {
  // The list is complete before the first note is recycled, so a note that leaves its place can't
  // upset the search.
  for (BattleCardTipItem* tip : AllBelow(place)) tip->DoRecycle();
}

void BattleCardTipItem::ShowAnim() {
  if (!anim_ || !Object().Active() || !Singleton<TutorialModel>::Ref().IsTutorialLevel()) return;
  anim_->SetEnabled(true);
  // The first run comes without delay, the next ones every _animTime seconds.
  Invoke("ShowAnimLoop", 0, _animTime, [this] { ShowAnimLoop(); });
}

void BattleCardTipItem::ShowAnimLoop() {
  if (Object().Active()) anim_->Play("UI_Common_Card_Tip_Item_anim");
  // Each run ends by checking whether the note is still active, so a hidden note stops its own
  // timer. It takes another ShowAnim to start again.
  ShowAnimCancel();
}

void BattleCardTipItem::ShowAnimCancel() {
  if (!Object().Active()) CancelInvoke("ShowAnimLoop");
}

}  // namespace Game
