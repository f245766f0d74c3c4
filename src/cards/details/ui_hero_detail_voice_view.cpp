/*
 * Lists the spoken lines of a hero and plays the one that is tapped. CreateHeroVoiceList merges
 * the lines of the skin with those of the battle chats, the list view lays them out in rows, and
 * each item decides for itself whether it is unlocked or new. A tap goes from the item through its
 * callback to Play, which starts the clip, redraws the rows and announces the words. The shared
 * state is playing_, an index into voices_, so a line must be ended before that list is replaced.
 */
#include "cards/details/ui_hero_detail_voice_view.h"

#include <algorithm>
#include <utility>

#include "config/battle_tables.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skin_tables.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"

namespace Game {

DESCRIBED(UIHeroVoiceItem)
DESCRIBED(UIHeroVoiceLine)
DESCRIBED(UIHeroDetailVoiceView)

namespace {

std::string Word(int number) {
  return LanguageMgr::LanguageUI("UI_Lobby_AudioContent_Prefab_" + std::to_string(number));
}

// Goes from the skin to its hero and from there to the name; if either row is missing the name is
// empty.
std::string NameOfWearer(int skin) {
  const Cfg_HeroSkin_JsonData* row = Cfg_HeroSkin_JsonReader::GetConfig(skin);
  const Cfg_Hero_JsonData* hero = row ? Cfg_Hero_JsonReader::GetConfig(row->heroId) : nullptr;
  return hero ? hero->hero_name() : "";
}

}  // namespace

// ---- One line ----

void UIHeroVoiceItem::Init(const HeroVoice& voice, const HeroCard& hero, Action onClickPlay) {
  voice_ = voice;
  heroId_ = hero.id;
  onClickPlay_ = std::move(onClickPlay);
  // Unbound lines are open to everybody. A bound one needs an active hero with enough stars: with
  // a condition of 3, a maxStar of 2 keeps it locked.
  unlocked_ = !voice.IsBound() || (hero.active && hero.maxStar() >= voice.condition);
  ContentTxt->SetText(voice.voiceType);
  DisabledObj->SetActive(!unlocked_);
  UnlockTips->SetText(voice.condition < 1 ? Word(22) : Format(Word(21), voice.condition));
  // Must follow the setting of unlocked_, because the icon depends on it.
  SetPlaying(false);
  RedPointController::CreateRedPoint(RedPointTrans.Get(), RedPointType::Img, IsNew());
}

// Either of the two counts is enough to make a line new, but a locked or unbound line is never
// new.
bool UIHeroVoiceItem::IsNew() const {
  const RedPointModel& marks = Singleton<RedPointModel>::Ref();
  return unlocked_ && voice_.IsBound() &&
         (marks.GetRedPossNumFromID(RedPosType::Voice, heroId_, voice_.Mark()) > 0 ||
          marks.GetRedPointNumFromLocal(RedPosType::Voice, heroId_, voice_.Mark()) > 0);
}

void UIHeroVoiceItem::SetPlaying(bool playing) {
  Glow->SetActive(playing);
  SetPicture(PlayIcon, !unlocked_ ? "icon.lock" : playing ? "icon.speaker" : "icon.play");
}

void UIHeroVoiceItem::OnClickItem() {
  if (IsNew()) {
    RedPointController::CreateRedPoint(RedPointTrans.Get(), RedPointType::Img, 0);
    RedPointController::OnSyncStateRedPossProto(RedPosType::Voice, heroId_, voice_.Mark());
  }
  // The callback is copied before it runs: Play refreshes the list, which calls Init on the items
  // again and would replace onClickPlay_ in the middle of its own call.
  if (const Action play = onClickPlay_) play(*this);
}

// ---- All of them ----

std::vector<UIHeroVoiceItem::HeroVoice> UIHeroDetailVoiceView::CreateHeroVoiceList(const HeroCard& hero) {
  std::vector<UIHeroVoiceItem::HeroVoice> voices;
  const Cfg_HeroSkin_JsonData* skin = SkinModel::FindSkinCfgData(0, hero.id);
  if (!skin) return voices;
  const std::vector<int> stars = LoadConfigMgr::GetGlobalInts("voiceUnlockStars");
  using enum VoiceType;
  // The number of a type is also the number of its title text, so renumbering VoiceType would
  // change the titles.
  for (int number = 1; number < static_cast<int>(Count); ++number) {
    const auto type = static_cast<VoiceType>(number);
    // The prologue, the questions and the replies come from the chat table below. LackOfMana is
    // not listed at all.
    if (type == LackOfMana || type == GeneralPrologue || type == Questioning || type == Replying) continue;
    const VoiceItem line = HeroVoices::GetVoice(*skin, type);
    // This reference holds only until the next emplace_back, which may move the whole vector.
    UIHeroVoiceItem::HeroVoice& voice =
        voices.emplace_back(Word(number), line.VoiceWords, line.VoicePath, 0, type);
    const int bound = voice.IsBound() ? voice.Mark() : -1;
    // Bound3 has mark 2 and so takes the third entry of the star table. When the table is too
    // short, the condition stays 0.
    if (bound >= 0 && bound < std::ssize(stars)) voice.condition = stars[static_cast<size_t>(bound)];
  }
  for (const auto& [id, talk] : Cfg_BattleChat_JsonReader::DataInFile()) {
    if (!talk.isVisable || !Singleton<TimeTools>::Ref().IsEqualOrGreaterThan(talk.beginDate)) continue;
    constexpr int kBetweenTwo = 1, kPrologue = 2;
    if (talk.dialogueType == kPrologue && talk.leftSkin == skin->id && !talk.voice1().empty())
      voices.emplace_back(Word(8), talk.content1(), talk.voice1(), 0, GeneralPrologue);
    if (talk.dialogueType != kBetweenTwo) continue;
    // The skin speaks first as skinID1 and answers as skinID2. If it is both and has a first clip,
    // only the question is listed.
    if (talk.skinID1 == skin->id && !talk.voice1().empty())
      voices.emplace_back(Format(Word(9), NameOfWearer(talk.skinID2)), talk.content1(), talk.voice1(), 0,
                          Questioning);
    else if (talk.skinID2 == skin->id && !talk.voice2().empty())
      voices.emplace_back(Format(Word(10), NameOfWearer(talk.skinID1)), talk.content2(), talk.voice2(), 0,
                          Replying);
  }
  // Brings the chat lines to their place among the types; being stable, it keeps the table's order
  // within one type.
  std::ranges::stable_sort(voices, {}, &UIHeroVoiceItem::HeroVoice::type);
  return voices;
}

void UIHeroDetailVoiceView::OnEnter(const BundlePtr& bundle) {
  // On a second entry the running line is ended while playing_ still refers to the old list; this
  // also tells the layer to take its words away.
  if (playing_ >= 0) {
    AudioMgr::FadeVocal();
    OnVoicePlayEnd();
  }
  hero_ =
      std::dynamic_pointer_cast<HeroCard>(bundle ? bundle->Get(UICardDetailInfoLayer::BaseCardKey) : nullptr);
  if (!hero_) return;
  CV->SetText(hero_->cfg->GetHeroCV());
  voices_ = CreateHeroVoiceList(*hero_);
  // Two lines share a row and an odd one gets a row to itself: five voices make (5 + 1) / 2 = 3
  // rows. The 2 must agree with the number of Items in a row.
  VoiceList->InitListView(static_cast<int>(voices_.size() + 1) / 2, [this](engine::ListView& list, int row) {
    engine::Object* made = list.NewItem("UI_HeroVoice_Item");
    auto* line = made ? made->Get<UIHeroVoiceLine>() : nullptr;
    for (size_t i = 0; line && i < line->Items.size(); ++i) {
      const size_t place = static_cast<size_t>(row) * line->Items.size() + i;
      UIHeroVoiceItem& item = *line->Items[i];
      // With five voices the second item of row 2 has place 2 * 2 + 1 = 5, which is past the end,
      // so it is hidden.
      item.Object().SetActive(place < voices_.size());
      if (place >= voices_.size()) continue;
      item.Init(voices_[place], *hero_, [this, place](UIHeroVoiceItem& tapped) {
        if (!tapped.IsUnlocked() || playing_ == static_cast<int>(place)) return;
        Play(tapped, static_cast<int>(place));
      });
      // Init has just switched the item to not playing, so the running line has to be marked again
      // afterwards.
      item.SetPlaying(playing_ == static_cast<int>(place));
    }
    return made;
  });
}

void UIHeroDetailVoiceView::Play(UIHeroVoiceItem& item, int place) {
  const UIHeroVoiceItem::HeroVoice voice = item.Voice();  // the list fills its rows anew
  const float seconds = AudioMgr::PlayVocal(voice.voicePath, this, [this] { OnVoicePlayEnd(); });
  playing_ = place;  // without a clip the end has come already: its words stay until the next line
  VoiceList->RefreshShownItems();
  MessageCenter::DispatchMessage(UIHeroDetailInfoLayer::PlayVoiceWordsEvent, true, voice.voiceWords, seconds);
}

void UIHeroDetailVoiceView::OnVoicePlayEnd() {
  OnSyncPlayVoiceEvent();
  MessageCenter::DispatchMessage(UIHeroDetailInfoLayer::PlayVoiceWordsEvent, false, "", 0);
}

// Also answers an event from outside. It only resets the rows and sends no message; OnVoicePlayEnd
// adds that for a line that ended here.
void UIHeroDetailVoiceView::OnSyncPlayVoiceEvent() {
  playing_ = -1;
  VoiceList->RefreshShownItems();
}

// Takes the card anew from the model, or keeps the old one if it is not found. The voices stay as
// they are; redrawing runs Init again, which works out the locks from the new card.
void UIHeroDetailVoiceView::OnReconnected() {
  if (!hero_) return;
  if (const auto now =
          std::dynamic_pointer_cast<HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(hero_->id)))
    hero_ = now;
  ShowRows();
}

}  // namespace Game
