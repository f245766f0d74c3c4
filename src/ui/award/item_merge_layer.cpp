/*
 * Plays the change of magic dust into copies of a card. OnEnter takes the award and the dust from
 * the intent; after that the layer's animation drives it through its marks. PlayAnimCallback halts
 * the animator, starts an effect sized by the dust spent, counts the dust down and fills the
 * card's bar, and the end of the bar sets the animator going again. The amount of dust is read
 * from UISelectAwardLayer::ResItemNum both on entering and in that callback, so it must not change
 * in between.
 */
#include "ui/award/item_merge_layer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>

#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/motion/particles.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/cards/card_model.h"
#include "ui/award/award_model.h"
#include "ui/award/choose_award_layers.h"
#include "ui/parts/html_color.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(UIMagicDustAsh)
DESCRIBED(UIItemMergeLayer)

namespace {

constexpr std::array<std::string_view, 3> kPlain{
    "UI_Lobby_Basic_ItemMerge_01_Fx", "UI_Lobby_Basic_ItemMerge_02_Fx", "UI_Lobby_Basic_ItemMerge_03_Fx"};
constexpr std::array<std::string_view, 3> kFullColor{"UI_Lobby_Basic_ItemMerge_Rainbow_01_Fx",
                                                     "UI_Lobby_Basic_ItemMerge_Rainbow_02_Fx",
                                                     "UI_Lobby_Basic_ItemMerge_Rainbow_03_Fx"};
// Indexed directly by itemColorType_, so the order matters.
constexpr std::array<std::string_view, 6> kAshColors{"#4D4845B4", "#8C6E17B4", "#8C1717B4",
                                                     "#17438CB4", "#368C17B4", "#86178CB4"};

}  // namespace

void UIMagicDustAsh::SetColor(engine::Color color) {
  if (auto* ash = Object().GetBelow<engine::ParticleSystem>(true)) ash->color = color;
}

void UIItemMergeLayer::OnEnter(const IntentPtr& intent) {
  AwardChainLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  SetNext(extras.Get(OnClickCallBackKey));
  const auto awards = extras.Get(AwardKey);
  // Without an award the dust is not read either: the icon stays and itemColorType_ keeps its 0.
  if (!awards) return;
  if (!awards->OverviewItemList.empty()) {
    // Only the first reward of the list is shown.
    const CfgAwardItem& gained = awards->OverviewItemList.front();
    itemNum_ = gained.num;
    // Asked once on entering and kept, because FillBar needs the answer later.
    isNew_ = !Singleton<CardModel>::Ref().Get(gained.id);
    card_ = UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem, CardTran.Get());
    if (card_) {
      card_->Init(gained.id);
      card_->ShowProgress(false);
      card_->SetTalentActive(false);
    }
    TextCardNum->SetText(Format("+{0}", itemNum_));
    TextItemNum->SetText(Format("x{0}", UISelectAwardLayer::ResItemNum));
  }
  if (const auto* dust = Cfg_Item_JsonReader::GetConfig(extras.Get(MagicDustItemIdKey))) {
    if (const engine::SpritePtr picture = engine::FindSprite(dust->icon)) Icon->sprite = picture;
    itemColorType_ = dust->para3;
  }
}

void UIItemMergeLayer::PlayCardScaleAnim() {
  engine::Object& card = *CardTran;
  // Starts from the normal size, so a pulse that interrupts another does not begin from a swollen
  // card. It swells to 1.1, restarts the flash at the peak and shrinks back, 0.09 seconds in all.
  card.SetLocalScale(1);
  engine::Sequence pulse;
  pulse.Append(engine::ScaleTo(card, 1.1f, 0.06f));
  pulse.Then(this, [this] {
    CardMaskVfx->SetActive(false);  // its flash begins anew
    CardMaskVfx->SetActive(true);
  });
  pulse.Append(engine::ScaleTo(card, 1, 0.03f));
}

UIItemMergeLayer::Effect UIItemMergeLayer::EffectFor(int dust) {
  std::vector<int> steps = LoadConfigMgr::GetGlobalInts("dustEffect");  // the first one means nothing
  // Fills up a short list with zeros, so that both limits can be read. With limits 10 and 50, 9
  // dust gives the small effect, 10 the middle one and 50 the large one.
  steps.resize(3);
  if (dust >= steps[2]) return {2, 1.8f};
  return dust < steps[1] ? Effect{0, 0.6f} : Effect{1, 1.2f};
}

void UIItemMergeLayer::PlayAnimCallback() {
  // The animator stands still until Finish in FillBar enables it again, so every path from here
  // has to get there.
  _animMain->SetEnabled(false);
  const int dust = UISelectAwardLayer::ResItemNum;
  const Effect effect = EffectFor(dust);
  ShowEffect(effect.size);
  // Scheduled before the check for dust, so the bar fills and the layer goes on even when no dust
  // was spent. With the middle effect it starts at 1.1 seconds and is given 1.2.
  Invoke("FillBar", vfxDelayTime, 0, [this, seconds = effect.seconds] { FillBar(seconds); });
  if (dust < 1) return;
  const auto used = std::make_shared<float>(0.f);
  engine::ValueTo(
      *this, [used] { return *used; },
      [this, used, dust](float now) {
        *used = now;
        // Shows one less from the start, so 30 dust begins at 29. It reaches 0 when the value
        // comes to 29, and the max keeps the last step from showing -1.
        TextItemNum->SetText(std::to_string(std::max(0, dust - 1 - static_cast<int>(now))));
      },
      static_cast<float>(dust), effect.seconds)
      .SetEase(engine::Ease::Linear)
      .SetDelay(vfxDelayTime + 0.14f);
}

void UIItemMergeLayer::ShowEffect(int size) {
  // Kind 0 takes the rainbow effects, the others the plain ones. `size` is used as an index and
  // must be 0 to 2.
  const std::string path =
      AssetBundleManager::Instance().FindPath((itemColorType_ ? kPlain : kFullColor)[size]);
  engine::LogUsual("{}", path);
  vfxObj = AssetBundleManager::Instance().LoadPrefab<RecycleAsset>(path);
  // A missing effect only leaves out the show; the bar is scheduled separately.
  if (!vfxObj) return;
  UITools::AddChildToParent(vfxParent.Get(), &vfxObj->Object());
  auto* ash = vfxObj->Object().GetBelow<UIMagicDustAsh>();
  // A kind outside the table keeps the colour that the effect was made with.
  if (!ash || itemColorType_ < 0 || itemColorType_ >= static_cast<int>(kAshColors.size())) return;
  engine::LogUsual("UIMagicDustAsh:{}", kAshColors[itemColorType_]);
  engine::Color color;
  if (ParseHtmlColor(kAshColors[itemColorType_], color)) ash->SetColor(color);
}

void UIItemMergeLayer::FillBar(float seconds) {
  // Waits half a second after the bar, then wakes the animator and moves it on with status 1.
  const auto finish = [this] {
    Invoke("Finish", 0.5f, 0, [this] {
      _animMain->SetEnabled(true);
      _animMain->SetInteger("status", 1);
    });
  };
  // A new card uses up one of the copies gained: 5 gained with a new card leave 4 for the bar.
  // Without a card tile, finish is called at once, or the animator would stay disabled.
  if (card_)
    card_->DoProcressWithAnimation(card_->CurNum, itemNum_ - isNew_, false, 0, seconds, finish);
  else
    finish();
}

void UIItemMergeLayer::OnDestroy() {
  // The effect is a RecycleAsset and is handed back before the layer goes.
  if (vfxObj) vfxObj->DoRecycle();
  AwardChainLayer::OnDestroy();
}

}  // namespace Game
