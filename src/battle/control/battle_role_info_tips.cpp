#include "battle/control/battle_role_info_tips.h"

#include <fmt/format.h>

#include <algorithm>
#include <string>

#include "battle/control/pvp_control_ui_layer.h"
#include "battle/control/role_buff_item.h"
#include "battle/control/stage_view.h"
#include "battle/core/card_words.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/perform/hero_pos.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "engine/core/world.h"
#include "engine/ui/layout.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "model/cards/card_model.h"
#include "tasks/tutorial_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/skill_icon.h"

namespace Game {

DESCRIBED(BattleRoleInfoTips)

namespace {

constexpr int kOrder = 1;       // above the battle's screen
constexpr float kBeside = 245;  // from the hero's feet to the middle of the sheet
constexpr float kMargin = 12;
constexpr float kClock = 106;       // the round and its time above him stay in sight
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

void ShowPicture(engine::Image& image, const std::string& path) {
  if (const auto picture = UITools::LoadObject<engine::Sprite>(path)) image.sprite = picture;
}

/// Behind a name of whatever length.
void PutBehind(engine::Text& level, const engine::Text& name) {
  const engine::Vec2 place = name.Object().AnchoredPosition();
  level.Object().SetAnchoredPosition(
      {place.x + name.PreferredWidth() + 10, level.Object().AnchoredPosition().y});
}

}  // namespace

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
  role_ = intent->Extras().Get(kRole);
  Fill();
}

void BattleRoleInfoTips::Update() {
  BaseDialogLayer::Update();
  if (is_old_) Fill();
}

void BattleRoleInfoTips::OnRebuilt() {
  if (role_) role_ = Battle().GetRole(role_->CellId);
  if (!role_) return CloseSelf();
  OnChange();
}

void BattleRoleInfoTips::Fill() {
  is_old_ = false;
  if (!role_ || !role_->HeroData) return;
  GiveTilesBack();
  height_ = PanelBase->Size().y + kMargin;
  buffs_height_ = side_height_ = 0;
  CreateHeroInfo();
  CreateCard();
  CreateBuffList();
  TipsRoot->SetHeight(height_ + kMargin);
  PlaceSecondSheet();
  engine::LayoutNow(*TipsRoot);  // tiles that come back look unchanged to their column
  Place();
  InitTutorialTips();
}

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
  const int attack = PvpNCardController::GetAtkValueAdd(role_->Atk(), *role_);
  TextAtk->SetText(fmt::format("<color={}>{}</color>", ColourOf(role_->Atk(), attack), attack));
  TextHp->SetText(fmt::format("{}/<color={}>{}</color>", role_->CurHp,
                              ColourOf(role_->BaseMaxHp(), role_->MaxHp()), role_->MaxHp()));
}

void BattleRoleInfoTips::AddPanel(engine::Object& panel, float height) {
  panel.SetActive(true);
  panel.SetAnchoredPosition({panel.AnchoredPosition().x, -height_});
  panel.SetHeight(height);
  height_ += height;
}

void BattleRoleInfoTips::AddBlock(Block block, const std::string& name, const std::string& text) {
  block.name->SetText(name);
  block.text->SetText(text);
  const float words = block.name->PreferredHeight() + block.text->PreferredHeight();
  block.text->Object().SetHeight(block.text->PreferredHeight());
  AddPanel(*block.panel, std::max(MinPanelHeight, words + 8));
}

void BattleRoleInfoTips::ShowSkill(engine::Object* holder, int skill) {
  if (auto* icon = UxShareManager::CreateShareUI<SkillIcon>(UxShareManager::SkillIcon, holder))
    icon->Init(skill, 0, 0);
}

void BattleRoleInfoTips::CreateCard() {
  const PVP::CardPtr super = role_->SuperSkillData ? role_->SuperSkillData->CardData : nullptr;
  PanelSuperSkill->SetActive(false);
  if (super && super->Cfg) {
    ShowSkill(SuperSkillIcon.Get(), super->Cfg->skill_id);
    AddBlock({PanelSuperSkill, TextSuperSkillName, TextSuperSkillDesc}, NameOfCard(super),
             DescribeCardInFull(super));
  }

  const auto equipment = role_->HaveEquip();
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

  const auto* talent = Cfg_HeroTalent_JsonReader::GetConfig(role_->TalentID);
  ShowPicture(*TalentIcon,
              talent ? talent->icon : LoadConfigMgr::GetResourceCode("UI_Common_Talent_IconDefault"));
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
    if (height_ == begin) {
      AddPanel(*PanelFlag, PanelFlag->Size().y);
      PanelBuffs->SetActive(true);
      PanelBuffs->SetAnchoredPosition({PanelBuffs->AnchoredPosition().x, -height_});
    }
    AddBuff(*state);
  }
}

void BattleRoleInfoTips::AddBuff(const PVP::State& state) {
  auto* item = AssetBundleManager::Instance().LoadPrefab<RoleBuffItem>(
      LoadConfigMgr::GetResourceCode(BUFF_ITEM_PREFAB));
  if (!item) return;
  const auto* record = Cfg_SkillState_JsonReader::GetConfig(state.StateCfgId);
  const bool has_value = !record->state_value.empty() && !state.Seqtypes.empty() && !state.Seqvalues.empty();
  const float value = has_value ? state.Seqvalues.back() : 0;
  item->FillUI(state.NowStack, static_cast<int>(state.NowDuration), state.StateCfgId, value,
               has_value ? Format(record->state_value, static_cast<int>(value)) : "");
  // Taller windows have room for more.
  const float spare = std::max(0.0f, Object().Size().y - Constant::DesignResolution.y);
  const bool fits = height_ + item->BuffItemHeight <= MaxHeight + spare;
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
  const float beside_heading = -PanelFlag->AnchoredPosition().y - kMargin;
  const float lowest = TipsRoot->Size().y - side_height_ - kSecondSheet;
  for (const auto& column : {PanelLeftMoreBuffs, PanelRightMoreBuffs})
    column->SetAnchoredPosition(
        {column->AnchoredPosition().x, -std::max(0.0f, std::min(beside_heading, lowest))});
}

float BattleRoleInfoTips::BelowClock() const {
  return (Object().Size().y - TipsRoot->Size().y) / 2 - kClock;
}

void BattleRoleInfoTips::Place() {
  const engine::Camera* camera = StageView::SceneCamera();
  if (!camera || !role_->heroPos) return;
  const engine::Vec3 screen = camera->WorldToScreen(role_->heroPos->container->Position());
  const auto point = engine::ScreenToLocal(Object(), engine::Vec2(screen), StageView::UiCamera());
  if (!point) return;
  const bool right = role_->Pos < PVP::MAX_TEAM_HERO_COUNT;
  // Whole on the screen, however near the edge he stands.
  const float most = (Object().Size().x - TipsRoot->Size().x) / 2 - kMargin;
  const auto second = [](const engine::Object& sheet) { return sheet.ActiveSelf() ? sheet.Size().x + 4 : 0; };
  TipsRoot->SetLocalPosition(
      {std::clamp(point->x + (right ? kBeside : -kBeside), second(*PanelLeftMoreBuffs) - most,
                  most - second(*PanelRightMoreBuffs)),
       std::min(0.0f, BelowClock()), 0});
}

void BattleRoleInfoTips::InitTutorialTips() {
  if (!TutorialTips) return;
  // Below the sheet, which makes room for it.
  const float needs = TutorialTips->Size().y;
  const bool fits = kClock + TipsRoot->Size().y + needs + kMargin <= Object().Size().y;
  TutorialTips->SetActive(fits && TutorialController::IsNewbie() && !TutorialController::IsTeaching());
  if (TutorialTips->ActiveSelf())
    TipsRoot->SetLocalPosition({TipsRoot->LocalPosition().x, std::min(needs / 2, BelowClock()), 0});
}

}  // namespace Game
