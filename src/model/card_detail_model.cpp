/*
 * Collects the voice lines of an owned hero once, in the constructor, then hands them out in a
 * circle through Next, which moves `index`.
 */
#include "model/card_detail_model.h"

#include "config/load_config_mgr.h"
#include "config/skin_tables.h"

namespace Game {

HeroVoices::HeroVoices(const HeroCard* heroCard) {
  if (!heroCard || !heroCard->active) return;
  Id = heroCard->id;
  const Cfg_HeroSkin_JsonData* skin = SkinModel::FindSkinCfgData(0, Id);  // it speaks so in every costume
  if (!skin) return;
  const VoiceItem bound[] = {{skin->bound1Words(), skin->bound1Voice()},
                             {skin->bound2Words(), skin->bound2Voice()},
                             {skin->bound3Words(), skin->bound3Voice()},
                             {skin->bound4Words(), skin->bound4Voice()},
                             {skin->bound5Words(), skin->bound5Voice()}};
  const std::vector<int> stars = LoadConfigMgr::GetGlobalInts("voiceUnlockStars");
  for (size_t i = 0; i < std::size(bound); ++i)
    if (i >= stars.size() || heroCard->star() >= stars[i]) VoiceList.push_back(bound[i]);
  VoiceList.push_back({skin->likesWords(), skin->likesVoice()});
  VoiceList.push_back({skin->dislikesWords(), skin->dislikesVoice()});
}

const VoiceItem* HeroVoices::Next() {
  // This also keeps the modulo below from dividing by zero when the list is empty.
  if (index < 0 || index >= static_cast<int>(VoiceList.size())) return nullptr;
  const VoiceItem* item = &VoiceList[index];
  index = (index + 1) % static_cast<int>(VoiceList.size());
  return item;
}

}  // namespace Game
