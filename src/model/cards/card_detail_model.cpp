/*
 * Collects the lines a hero can say and marks what a hero has newly unlocked. HeroVoices fills its
 * list once, in the constructor, where GetVoice turns a kind into words and a sound path from the
 * hero's skin row; Next then walks that list in a ring. The two CheckUnlock functions keep no
 * state and hand their marks to RedPointModel. Both halves read the same star thresholds: position
 * i stands for the kind Bound1 + i in the list and for the number i in the mark.
 */
#include "model/cards/card_detail_model.h"

#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/skin_tables.h"
#include "foundation/singleton.h"
#include "model/player/red_point_model.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

constexpr size_t kBoundVoices = 5;

HeroVoices::HeroVoices(const HeroCard* heroCard) {
  if (!heroCard || !heroCard->active) return;
  Id = heroCard->id;
  const Cfg_HeroSkin_JsonData* skin = SkinModel::FindSkinCfgData(0, Id);  // it speaks so in every costume
  if (!skin) return;
  const std::vector<int> stars = LoadConfigMgr::GetGlobalInts("voiceUnlockStars");
  // With thresholds 1, 3, 5, 7, 9 and 5 stars, i = 0, 1 and 2 pass and add Bound1 to Bound3. A
  // position past the end of the thresholds is open at any number of stars.
  for (size_t i = 0; i < kBoundVoices; ++i)
    if (i >= stars.size() || heroCard->star() >= stars[i])
      VoiceList.push_back(
          GetVoice(*skin, static_cast<VoiceType>(static_cast<size_t>(VoiceType::Bound1) + i)));
  VoiceList.push_back(GetVoice(*skin, VoiceType::Like));
  VoiceList.push_back(GetVoice(*skin, VoiceType::Dislike));
}

VoiceItem HeroVoices::GetVoice(const Cfg_HeroSkin_JsonData& heroSkinData, VoiceType type) {
  using Skin = Cfg_HeroSkin_JsonData;
  struct Line {
    VoiceType type;
    std::string (Skin::*words)() const;
    std::string (Skin::*voice)() const;
  };
  using enum VoiceType;
  static const Line kLines[] = {{Thinking, &Skin::thinkingWords, &Skin::thinkingVoice},
                                {Timing, &Skin::timingWords, &Skin::timingVoice},
                                {LackOfMana, &Skin::manaWords, &Skin::manaVoice},
                                {Banning, &Skin::banningWords, &Skin::banningVoice},
                                {SuperSkillIsReady, &Skin::readyWords, &Skin::readyVoice},
                                {Die, &Skin::dieWords, &Skin::dieVoice},
                                {Victory, &Skin::victoryWords, &Skin::victoryVoice},
                                {Unlock, &Skin::unlockWords, &Skin::unlockVoice},
                                {Upgrade, &Skin::levelupWords, &Skin::levelupVoice},
                                {Like, &Skin::likesWords, &Skin::likesVoice},
                                {Dislike, &Skin::dislikesWords, &Skin::dislikesVoice},
                                {Bound1, &Skin::bound1Words, &Skin::bound1Voice},
                                {Bound2, &Skin::bound2Words, &Skin::bound2Voice},
                                {Bound3, &Skin::bound3Words, &Skin::bound3Voice},
                                {Bound4, &Skin::bound4Words, &Skin::bound4Voice},
                                {Bound5, &Skin::bound5Words, &Skin::bound5Voice}};
  for (const Line& line : kLines)
    if (line.type == type) return {(heroSkinData.*line.words)(), (heroSkinData.*line.voice)()};
  return {};
}

const VoiceItem* HeroVoices::Next() {
  // An empty list ends here too, before the modulo below would divide by zero.
  if (index < 0 || index >= static_cast<int>(VoiceList.size())) return nullptr;
  const VoiceItem* item = &VoiceList[index];
  index = (index + 1) % static_cast<int>(VoiceList.size());
  return item;
}

void CardDetailModel::CheckUnlock(const ItemModel::Item& item) {
  if (!item.cfg || item.cfg->GetItemType() != ItemType::Skin) return;
  const int skin = item.cfg->para1;
  const Cfg_HeroSkin_JsonData* row = Cfg_HeroSkin_JsonReader::GetConfig(skin);
  Singleton<RedPointModel>::Ref().AddLocalRedPos(RedPosType::Skin, row ? row->heroId : 0, skin);
}

void CardDetailModel::CheckUnlock(const Protocol::Card* oldCard, const Protocol::Card& card) {
  if (card.cardtype() != static_cast<int>(ItemType::Hero)) return;
  // Without an older record the count starts at 0, so a new card gets marks for the positive
  // thresholds it already meets.
  const int before = oldCard ? oldCard->maxstar() : 0;
  const int now = card.maxstar();
  RedPointModel& marks = Singleton<RedPointModel>::Ref();
  // The threshold must lie above the old stars and not above the new: for 4, going from 3 to 5
  // marks, going from 4 to 5 does not.
  if (const int stars = LoadConfigMgr::GetGlobalInt("illustrationUnlockStars");
      before < stars && stars <= now)
    marks.AddLocalRedPos(RedPosType::Picture, card.cardid(), card.cardid());
  const std::vector<int> voices = LoadConfigMgr::GetGlobalInts("voiceUnlockStars");
  for (size_t i = 0; i < voices.size(); ++i) {
    if (voices[i] <= before) continue;
    // Relies on ascending thresholds: with 1, 3, 5 and a change from 1 to 4, the first is skipped,
    // the second marked, and the third ends the loop.
    if (voices[i] > now) break;
    marks.AddLocalRedPos(RedPosType::Voice, card.cardid(), static_cast<int>(i));
  }
}

}  // namespace Game
