// Small views, many states side by side, for --shot.

#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "engine/core/template.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "model/cards/card_detail_model.h"
#include "model/cards/card_model.h"
#include "ui/dialogs/battle_card_tip_item.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"
#include "ui/tiles/common_card_item.h"
#include "ui/tiles/common_card_simple.h"
#include "ui/tiles/common_hero_voice.h"
#include "ui/tiles/item_icons.h"
#include "ui/tiles/lineup_board.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Game {

namespace {

engine::Object* Canvas() {
  return LayerManager::GetInstance().GetRootCanvas();
}

/// A sheet in the middle of the screen to lay things on, and its places from left to right, row by row.
class Sheet {
 public:
  // `style` goes into the XML as it is, so it must not contain quotes or other markup characters.
  Sheet(const char* style, engine::Vec2 cell, int columns) : cell_(cell), columns_(columns) {
    const std::string xml = std::string("<template stretch=\"0 0 0 0\"><Image name=\"Sheet\" style=\"") +
                            style + "\" rect=\"24 24 1512 672\"/></template>";
    object_ = engine::Template::Parse(xml, "Sheet")->Make(Canvas())->Find("Sheet");
  }
  // Fills a row, then starts the next; y grows downwards as a negative offset from the top left
  // corner. With cells of 162 by 300 in 9 columns, the eleventh place (count_ 10) is in column 1
  // of row 1, at x = 24 + 162 * 1.5 = 267 and y = -24 - 300 * 1.5 = -474. Nothing stops at the
  // sheet's lower edge, so the caller has to choose cells that fit.
  engine::Object* Next() {
    engine::Object& place = engine::Object::Create("Place", object_.Get());
    place.MakeRect();
    place.SetAnchors({0, 1}, {0, 1});
    place.SetSize(cell_);
    place.SetAnchoredPosition(
        {24 + cell_.x * (count_ % columns_ + 0.5f), -24 - cell_.y * (count_ / columns_ + 0.5f)});
    ++count_;
    return &place;
  }

 private:
  engine::Ref<engine::Object> object_;
  engine::Vec2 cell_;
  int columns_;
  int count_ = 0;
};

/// Heroes, equipment and battle items, owned and not.
constexpr int kCards[] = {1001, 1002, 1003, 1005, 1011, 2001, 2003, 3001, 1015,
                          1004, 1006, 1007, 1008, 1009, 1010, 2002, 3002, 1013};

// Two rows of nine: the upper one shows progress and whether a card is owned, the lower one gives
// each tile a single special state. The 18 cells take 1458 by 600 units, which fits the sheet.
void CardTiles() {
  Sheet sheet("panel.night", {162, 300}, 9);
  for (int i = 0; i < 18; ++i) {
    auto* tile = UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem, sheet.Next());
    tile->Init(kCards[i]);
    // Only valid after Init. The upper row dereferences it, so the first nine ids of kCards need a
    // card.
    const auto& card = tile->GetBaseCard();
    if (i < 9) {
      tile->SetUnActive(!card->active);
      tile->ShowProgress(true);
      // Keeps the upper row free of the special states below.
      continue;
    }
    if (i == 9) tile->SetNew(CommonCardItem::NewLabel);
    if (i == 10) tile->RefreshRedPoint();
    if (i == 11) tile->SetSelectState(true);
    if (i == 12) tile->SetGray(true);
    if (i == 13) tile->SetMaskSmall();
    if (i == 14) tile->SetFlip();
    if (i == 15) tile->SetShowAwardNum(true, 5);
    if (i == 16) tile->SetShowCardNum(3);
    if (i == 17) tile->SetBackground();
  }
}

// The same cards as in CardTiles. Every second tile has stars, so tiles 12 and 14 show their
// special state together with stars.
void SimpleTiles() {
  Sheet sheet("panel.paper", {160, 160}, 9);
  for (int i = 0; i < 18; ++i) {
    auto* tile =
        UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, sheet.Next());
    tile->Init(kCards[i]);
    if (i % 2 == 0) tile->ShowStar();
    if (i == 12) tile->SetInteractable(false);
    if (i == 14) tile->SetFlip();
  }
}

/// Items, talent stones, large items and what lasts on heroes, a row of each.
void ItemIcons() {
  // i / 8 chooses the kind of icon and i % 8 the entry within its row, so both arrays need one
  // entry for each of the 8 columns.
  Sheet sheet("panel.paper", {180, 160}, 8);
  const int items[] = {120600, 120601, 120604, 120606, 66, 7001, 6001, 6101};
  const int states[] = {501, 502, 503, 504, 505, 506, 507, 508};
  for (int i = 0; i < 32; ++i) {
    engine::Object* place = sheet.Next();
    const int column = i % 8;
    // Grows from 1 through 121 and 481 to 5881 in the last column, so the row shows amounts of
    // one, three and four digits.
    const int num = column * column * 120 + 1;
    if (i / 8 == 0) {
      auto* icon = UxShareManager::CreateShareUI<UICommonItemIcon>(UxShareManager::ItemIcon, place);
      icon->Init(items[column], num);
      // Only the fourth icon is gray; the others are told explicitly that they are not.
      icon->SetGray(column == 3);
    } else if (i / 8 == 1) {
      auto* icon = UxShareManager::CreateShareUI<UICommonTalentItemIcon>(
          UxShareManager::CommonTalentStoneIconItem, place);
      // Ids 5001 to 5008, one for each column.
      icon->Init(5001 + column, num);
      icon->SetGray(column == 3);
    } else if (i / 8 == 2) {
      UxShareManager::CreateShareUI<ItemIconBig>(UxShareManager::ItemIconBig, place)
          ->Init(items[column], num);
    } else {
      UxShareManager::CreateShareUI<UICommonEquipItem>(UxShareManager::CommonEquipItem, place)
          ->SetId(states[column]);
    }
  }
}

// Twelve tips that mix icon, length of text and title colour, so that the layout is seen with
// parts missing or very long.
void CardTips() {
  Sheet sheet("panel.night", {360, 200}, 4);
  for (int i = 0; i < 12; ++i) {
    auto* tip = UxShareManager::CreateShareUI<BattleCardTipItem>(UxShareManager::CardTipItem, sheet.Next());
    // States 501 to 506, each used twice. The result is used without a check, so all six must be
    // in the table.
    const auto* state = Cfg_SkillState_JsonReader::GetConfig(501 + i % 6);
    // Every third tip has an icon. Of each four tips, two have the plain text, the third has it
    // three times over and the fourth has none.
    tip->FillUI(state->name(), i % 3 == 0 ? state->icon : "",
                i % 4 == 3   ? ""
                : i % 4 == 2 ? state->desc() + state->desc() + state->desc()
                             : state->desc());
    // The last six tips take colours 1, 2, 3, 4, 0 and 1 of the list.
    if (i > 5) tip->SetColoredTitleBg(std::string(Constant::ColorList16[i % 5]));
    tip->Refresh();
  }
}

// Two heroes side by side, each with the bust and the voices set before the click is simulated.
void HeroVoice() {
  Sheet sheet("panel.night", {700, 600}, 2);
  for (const int hero : {1003, 1005}) {
    auto* voice = UxShareManager::CreateShareUI<RecycleAsset>(UxShareManager::HeroVoice, sheet.Next())
                      ->Get<CommonHeroVoice>();
    voice->SetHeroIcon("Assets/HotRes/SglPic/Hero/Hero_" + std::to_string(hero) + "_Bust.png");
    // The cast gives null for a card that is not a hero's, and that null would go on into
    // HeroVoices.
    const auto card = std::dynamic_pointer_cast<HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(hero));
    voice->SetHeroVoices(std::make_shared<HeroVoices>(card.get()));
    // Calls the click handler directly, so the shot shows the widget as it is after a tap.
    voice->OnClickHeroVoice();
  }
}

// Goes round the types 0 to 4. The first six points count 1 to 6, the others 72, 84, 96, 108, 120
// and 132, so numbers of one, two and three digits appear.
void RedPoints() {
  Sheet sheet("panel.night", {160, 120}, 6);
  for (int i = 0; i < 12; ++i)
    RedPointController::CreateRedPoint(sheet.Next(), static_cast<RedPointType>(i % 5),
                                       i < 6 ? i + 1 : i * 12);
}

// Twenty avatars, 100 to 119, with the frames 200, 201 and 202 in turn.
void Avatars() {
  Sheet sheet("panel.paper", {140, 130}, 10);
  for (int i = 0; i < 20; ++i)
    UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, sheet.Next())
        ->Init(100 + i, 200 + i % 3);
}

// Four names in each row, and a larger font in each row: 18, 22, 26, 30. The third name contains
// tags, to show what becomes of markup in a name; the last one tries the width of the place.
void Names() {
  Sheet sheet("panel.paper", {360, 60}, 4);
  const char* const names[] = {"MarenHolt", "纸船长", "<b>Tibb</b>", "A rather long name"};
  for (int i = 0; i < 16; ++i) {
    // A new holder each time. It ends with the round without being released, so its widget is not
    // recycled and stays on the sheet.
    PlayerNameFactory::Holder holder;
    PlayerNameFactory::OnCreatePlayerName(holder, sheet.Next(), names[i % 4], 10001 + i % 4, 18 + i / 4 * 4,
                                          i % 2 ? "#7a4a2a" : "#241a26");
    // Has to follow the creation, which hides this mark. Only the long name in the second row gets
    // it.
    holder->PlayName()->SetOfficial(i == 7);
  }
}

/// The player's own lineup, and somebody else's who has no items.
void Lineups() {
  Sheet sheet("panel.night", {740, 300}, 2);
  const auto show = [&](const ShownLineup& lineup) {
    UITools::LoadPrefab(LoadConfigMgr::GetResourceCode("UI_Common_LineupBoard"), sheet.Next())
        ->Get<LineupBoard>()
        ->Show(lineup);
  };
  // Without a current lineup only the other board appears, in the first place.
  if (const auto mine = Singleton<TeamLineupModel>::Ref().GetCurTeamLineup()) show(ShownLineup(*mine));
  ShownLineup other;
  // Heroes 1005 to 1008 at levels 0, 3, 6 and 9. The third has no equipment, which leaves an empty
  // place between filled ones.
  for (int i = 0; i < 4; ++i)
    other.heroes.push_back({.id = 1005 + i, .level = 3 * i, .equipment = i == 2 ? 0 : 2001 + i});
  show(other);
}

// Leads from a prefab's name to the function that lays out its sheet. Four names share ItemIcons,
// whose sheet has a row for each of these kinds.
const ShotOf kTiles({{"UI_Common_Avatar_Prefab", Avatars},
                     {"UI_Common_PlayerName_Prefab", Names},
                     {"UI_Share_ItemIcon_Prefab", ItemIcons},
                     {"Ux_Share_ItemIconBig_Prefab", ItemIcons},
                     {"UI_Lobby_Basic_TalentItemIcon_Prefab", ItemIcons},
                     {"UI_Common_EquipItem_Prefab", ItemIcons},
                     {"UI_Lobby_Base_RedPoint_Prefab", RedPoints},
                     {"UI_Common_Card_Tip_Item", CardTips},
                     {"UI_Lobby_Basic_HeroVoice", HeroVoice},
                     {"UI_Common_CommonCardItem_Prefab", CardTiles},
                     {"UI_Common_CommonCardSimple_Prefab", SimpleTiles},
                     {"UI_Common_LineupBoard", Lineups}});

}  // namespace

}  // namespace Game
