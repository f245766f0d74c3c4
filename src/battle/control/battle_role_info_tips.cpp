/*
 * Builds the sheet about one hero from top to bottom, places it beside him and rewrites it while
 * the battle goes on. OnEnter() takes the hero from the intent and calls Fill(), whose steps share
 * `height_`, the depth used so far: each panel is put at that depth and then adds its own height.
 * Battle events only set `is_old_`; the next Update() gives the tiles back and fills again with
 * the upper edge kept in place. Effects beyond MaxHeight go to a second column, which can be
 * placed only when the height of the first sheet is known.
 */
#include "battle/control/battle_role_info_tips.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "battle/control/pvp_card_control_layer.h"
#include "battle/control/pvp_control_ui_layer.h"
#include "battle/control/role_buff_item.h"
#include "battle/control/stage_view.h"
#include "battle/core/card_words.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/perform/hero_pos.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "engine/core/world.h"
#include "engine/ui/event_system.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "model/cards/card_model.h"
#include "model/player/tutorial_model.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/tiles/skill_icon.h"

namespace Game {

DESCRIBED(BattleRoleInfoTips)

namespace {

constexpr int kOrder = 2;          // above the battle's screen, and a hint that lies on it
constexpr float kBeside = 220;     // from the hero's feet to the middle of the sheet
constexpr float kShortRises = 50;  // a sheet without effects
constexpr float kPadding = 10;
constexpr float kSecondSheet = 54;  // its heading and rims, beyond its lines
constexpr int kEquipmentMark = 5;

std::string_view ColourOf(int before, int now) {
  return now > before   ? Constant::COLOR_GREEN_16
         : now < before ? Constant::COLOR_RED_16
                        : Constant::COLOR_WHITE_16;
}

std::string LevelOf(int level) {
  return LanguageMgr::LanguageUI("UI_Common_CardCell_Prefab_1") + std::to_string(level);
}

// A picture that fails to load leaves the former one standing.
void ShowPicture(engine::Image& image, const std::string& path) {
  if (const auto picture = UITools::LoadObject<engine::Sprite>(path)) image.sprite = picture;
}

}  // namespace

// The part comes to lie above the sheet. With the screen at order 10, a hint gets 11, the sheet 12
// and this part 13, so a change of kOrder moves all of them together.
void BattleRoleInfoTips::StayBelow(engine::Object& part) {
  const int screen = part.GetAbove<engine::Canvas>()->Order();
  auto& canvas = part.GetOrAdd<engine::Canvas>();
  canvas.override_sorting = true;
  canvas.sorting_order = screen + kOrder + 1;
}

void BattleRoleInfoTips::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  if (const auto* screen = engine::World::Get().FindComponent<PvpControlUILayer>())
    GetUIRootCanvas()->sorting_order = screen->GetUIRootCanvas()->sorting_order + kOrder;
  // Needs the sheet's own order, set just above, since the hint's is counted from it.
  KeepHintBelow();
  role_ = intent->Extras().Get(kRole);
  Fill();
}

/// Whichever of the two has come first.
void BattleRoleInfoTips::KeepHintBelow() {
  const LayerType& hints = LayerType::UI_Tutorial_Prefab;
  auto* hint = LayerManager::IsOpen(hints) ? LayerManager::GetLayer<BaseLayer>(hints) : nullptr;
  if (hint && hint->GetUIRootCanvas())
    hint->GetUIRootCanvas()->sorting_order = GetUIRootCanvas()->sorting_order - 1;
}

void BattleRoleInfoTips::Update() {
  BaseDialogLayer::Update();
  KeepHintBelow();
  // The mark is taken away before writing, so a change reported during WriteAnew() is kept for the
  // next frame.
  if (std::exchange(is_old_, false)) WriteAnew();
  for (const engine::InputEvent& event : engine::Input::Get().Events()) {
    if (event.kind != engine::InputEvent::Kind::Press || !LeavesCardFree(event.position)) continue;
    // The sheet closes first, then the same pointer is pressed again, so that one touch both ends
    // the sheet and reaches the card. The return leaves the remaining events of this frame alone.
    AutoClose();
    return engine::EventSystem::Get().PressAgain(event.pointer);
  }
}

/// None of its sheets hides the card there.
bool BattleRoleInfoTips::LeavesCardFree(engine::Vec2 screen) const {
  if (!PvpCardControlLayer::HasCardBelow(Object(), screen)) return false;
  return std::ranges::none_of(std::array{TipsRoot, PanelLeftMoreBuffs, PanelRightMoreBuffs},
                              [&](const engine::Ref<engine::Object>& sheet) {
                                // The touch is turned into each sheet's own coordinates to compare
                                // it with that sheet's rectangle. A hidden sheet, or one for which
                                // no point results, hides nothing.
                                const auto point =
                                    engine::ScreenToLocal(*sheet, screen, StageView::UiCamera());
                                return sheet->Active() && point && sheet->LocalRect().Contains(*point);
                              });
}

// The order matters: CreateHeroInfo() and CreateCard() come before the effects because these take
// the room that is left, PlaceSecondSheet() reads the height just given to TipsRoot, and Place()
// asks whether CreateBuffList() has shown PanelFlag. Without a hero or his data everything stays
// as it was.
void BattleRoleInfoTips::Fill() {
  if (!role_ || !role_->HeroData) return;
  height_ = PanelBase->Size().y;
  buffs_height_ = side_height_ = 0;
  CreateHeroInfo();
  CreateCard();
  CreateBuffList();
  TipsRoot->SetHeight(height_ + kPadding);
  PlaceSecondSheet();
  Place();
  InitTutorialTips();
}

/// The battle was told from its beginning, with heroes of its own.
void BattleRoleInfoTips::OnRebuilt() {
  // The old pointer belongs to the battle before the rebuild, so the hero is looked up again by
  // his cell. If he is found, the next Update() writes the sheet; if not, it closes.
  role_ = role_ ? Battle().GetRole(role_->CellId) : nullptr;
  role_ ? OnChange() : CloseSelf();
}

/// Whoever reads it goes on where he is: it grows and shrinks at its lower end, unless it meets that of the
/// screen.
void BattleRoleInfoTips::WriteAnew() {
  const engine::Vec3 place = TipsRoot->LocalPosition();
  const float top = place.y + TipsRoot->Size().y / 2;
  GiveTilesBack();
  Fill();
  const float half = TipsRoot->Size().y / 2;
  // Overrides what Place() has set within Fill(). On a screen 720 high, a sheet of 400 at y 0 has
  // its top at 200; grown to 500 it moves to -50. Grown to 700 it would need -150, but the limit
  // is 350 - 360 = -10, so its lower edge rests on that of the screen and the top rises.
  TipsRoot->SetLocalPosition({place.x, std::max(top - half, half - Object().Size().y / 2), 0});
}

// Fill() adds icons and effect items without removing earlier ones, so this has to run before it
// fills a second time.
void BattleRoleInfoTips::GiveTilesBack() {
  for (RecycleAsset* view : Object().GetAllBelow<RecycleAsset>(true)) view->DoRecycle();
}

void BattleRoleInfoTips::OnDestroy() {
  GiveTilesBack();
  BaseDialogLayer::OnDestroy();
}

void BattleRoleInfoTips::CreateHeroInfo() {
  const std::string_view type = Constant::Pick(Constant::ImgHeroCardTypePath, role_->HeroData->heroType);
  ShowPicture(*ImgAttribute, LoadConfigMgr::GetResourceCode(type));
  TextHeroName->SetText(role_->HeroData->hero_name());
  TextHeroLv->SetText(LevelOf(role_->Lv));
  PutBehind(*TextHeroLv, *TextHeroName);
  const int attack = PvpNCardController::GetAtkValueAdd(role_->Atk(), *role_);
  // The colour compares the attack with additions to the hero's plain one; below, the maximum of
  // health is compared with its base. With 900 left, a base of 1000 and a maximum of 1200, only
  // the 1200 turns green.
  TextAtk->SetText(fmt::format("<color={}>{}</color>", ColourOf(role_->Atk(), attack), attack));
  TextHp->SetText(fmt::format("{}/<color={}>{}</color>", role_->CurHp,
                              ColourOf(role_->BaseMaxHp(), role_->MaxHp()), role_->MaxHp()));
}

void BattleRoleInfoTips::AddPanel(engine::Object& panel, float height) {
  panel.SetActive(true);
  // Depth counts downwards, hence the minus. With 200 used, a panel of 88 stands at -200 and the
  // next one at -288.
  panel.SetAnchoredPosition({panel.AnchoredPosition().x, -height_});
  panel.SetHeight(height);
  height_ += height;
}

void BattleRoleInfoTips::AddBlock(Block block, const std::string& name, const std::string& text) {
  block.name->SetText(name);
  block.text->SetText(text);
  // Measured only after both texts are set. With MinPanelHeight at 80, words of 60 give a panel of
  // 88, and words of 120 one of 128.
  const float words = block.name->PreferredHeight() + block.text->PreferredHeight();
  block.text->Object().SetHeight(block.text->PreferredHeight());
  AddPanel(*block.panel, std::max(MinPanelHeight, words) + 8);
}

void BattleRoleInfoTips::ShowSkill(engine::Object* holder, int skill) {
  if (auto* icon = UxShareManager::CreateShareUI<SkillIcon>(UxShareManager::SkillIcon, holder))
    icon->Init(skill, 0, 0, {}, role_->Skin());
}

void BattleRoleInfoTips::CreateCard() {
  const PVP::CardPtr super = role_->SuperSkillData ? role_->SuperSkillData->CardData : nullptr;
  // Hidden first, as a rewrite may find the card gone; AddBlock() shows the panel again. The order
  // of the AddBlock() calls in this method is the order of the blocks on the sheet.
  PanelSuperSkill->SetActive(false);
  if (super && super->Cfg) {
    ShowSkill(SuperSkillIcon.Get(), super->Cfg->skill_id);
    AddBlock({PanelSuperSkill, TextSuperSkillName, TextSuperSkillDesc}, super->Name,
             DescribeCardInFull(super));
  }

  const auto equipment = role_->HaveEquip();
  // Having equipment is not enough: one of the hero's states must also carry the equipment mark.
  // CreateBuffList() leaves such states out, so they are not listed among the effects.
  const bool wears = std::ranges::any_of(role_->Buffs, [](const PVP::StatePtr& state) {
    const auto* record = Cfg_SkillState_JsonReader::GetConfig(state->StateCfgId);
    return record && record->mark == kEquipmentMark;
  });
  PanelEquip->SetActive(false);
  if (const PVP::CardPtr card =
          wears && equipment ? PvpCardModel::CreateTmpCardByEquipCard(role_->CellId, role_->Id, *equipment)
                             : nullptr) {
    ShowSkill(EquiIcon.Get(), equipment->id);
    AddBlock({PanelEquip, TextEquipName, TextEquipDesc}, card->Name, DescribeCardInFull(card));
    TextEquipLv->SetText(LevelOf(equipment->lv));
    PutBehind(*TextEquipLv, *TextEquipName);
  }

  // This block is always shown; without a record it gets the default picture, name and text.
  const auto* talent = Cfg_HeroTalent_JsonReader::GetConfig(role_->TalentID);
  ShowPicture(*TalentIcon, talent ? InCostume(talent->icon, role_->Skin())
                                  : LoadConfigMgr::GetResourceCode("UI_Common_Talent_IconDefault"));
  AddBlock({PanelTalent, TextTalentName, TextTalentDesc},
           talent ? talent->name() : LanguageMgr::LanguageUI("HeroTalent_name_default"),
           talent ? DescribeTalent(role_) : LanguageMgr::LanguageUI("HeroTalent_desc_default"));
}

void BattleRoleInfoTips::CreateBuffList() {
  PanelFlag->SetActive(false);
  for (const auto& column : {PanelBuffs, PanelLeftMoreBuffs, PanelRightMoreBuffs}) column->SetActive(false);
  const float begin = height_;
  for (const PVP::StatePtr& state : role_->Buffs) {
    const auto* record = Cfg_SkillState_JsonReader::GetConfig(state->StateCfgId);
    if (!record || record->hide == 1 || record->mark == kEquipmentMark) continue;
    // True only until the first visible state, because the heading then adds its height. A hero
    // without visible states therefore gets no heading.
    if (height_ == begin) {
      AddPanel(*PanelFlag, PanelFlag->Size().y);
      PanelBuffs->SetActive(true);
      PanelBuffs->SetAnchoredPosition({PanelBuffs->AnchoredPosition().x, -height_});
    }
    AddBuff(*state);
  }
}

// Expects a state whose record exists, which CreateBuffList() has checked; the record is used here
// without another look.
void BattleRoleInfoTips::AddBuff(const PVP::State& state) {
  auto* item = AssetBundleManager::Instance().LoadPrefab<RoleBuffItem>(
      LoadConfigMgr::GetResourceCode(BUFF_ITEM_PREFAB));
  if (!item) return;
  const auto* record = Cfg_SkillState_JsonReader::GetConfig(state.StateCfgId);
  // The last value of the sequence is shown, cut to a whole number: 12.7 is written as 12. If the
  // pattern, the types or the values are empty, the text stays empty and the value is 0.
  const bool has_value = !record->state_value.empty() && !state.Seqtypes.empty() && !state.Seqvalues.empty();
  const float value = has_value ? state.Seqvalues.back() : 0;
  item->FillUI(state.NowStack, static_cast<int>(state.NowDuration), state.StateCfgId, value,
               has_value ? Format(record->state_value, static_cast<int>(value)) : "");
  // With a limit of 700 and 650 used, an item of 60 goes to the second column, yet a later one of
  // 50 still fits here. Items beside do not add to `height_`.
  const bool fits = height_ + item->BuffItemHeight <= MaxHeight;
  // Position 0 and those from MAX_TEAM_HERO_COUNT on use the left column, the others the right
  // one. The hero decides, so one filling never uses both.
  const auto& beside =
      role_->Pos >= 1 && role_->Pos < PVP::MAX_TEAM_HERO_COUNT ? PanelRightMoreBuffs : PanelLeftMoreBuffs;
  engine::Object& column = fits ? *PanelBuffs : *beside;
  (fits ? buffs_height_ : side_height_) += item->BuffItemHeight;
  if (fits) height_ += item->BuffItemHeight;
  column.SetActive(true);
  column.SetHeight(fits ? buffs_height_ : side_height_);
  item->Object().SetParent(&column);
  item->Object().ResetLocal();
}

/// Its heading stands beside the first one, unless it is too long for that.
void BattleRoleInfoTips::PlaceSecondSheet() {
  const float beside_heading = -PanelFlag->AnchoredPosition().y - kPadding;
  // The deepest start at which the second sheet does not reach below the first. With a first sheet
  // of 710 and 200 of items this is 456, so a heading at -400 decides and gives -390; with 400 of
  // items the limit of 256 wins. Below 0 it starts at the top.
  const float lowest = TipsRoot->Size().y - side_height_ - kSecondSheet;
  for (const auto& column : {PanelLeftMoreBuffs, PanelRightMoreBuffs})
    column->SetAnchoredPosition(
        {column->AnchoredPosition().x, -std::max(0.0f, std::min(beside_heading, lowest))});
}

void BattleRoleInfoTips::Place() {
  const engine::Camera* camera = StageView::SceneCamera();
  // Without a camera, a place for the hero or a point on the layer, the sheet stays where it is.
  if (!camera || !role_->heroPos) return;
  const engine::Vec3 screen = camera->WorldToScreen(role_->heroPos->container->Position());
  const auto point = engine::ScreenToLocal(Object(), engine::Vec2(screen), StageView::UiCamera());
  if (!point) return;
  const float beside = role_->Pos < PVP::MAX_TEAM_HERO_COUNT ? kBeside : -kBeside;
  // Only x follows the hero; the height depends on whether effects are listed.
  TipsRoot->SetLocalPosition({point->x + beside, PanelFlag->ActiveSelf() ? 0 : kShortRises, 0});
}

void BattleRoleInfoTips::InitTutorialTips() {
  // Asked at each filling, so a change shows with the next rewrite.
  for (const auto& tips : {TutorialTips, EquipTips, TalentTips, BuffsTips})
    tips->SetActive(TutorialModel::IsNewbie());
}

}  // namespace Game
