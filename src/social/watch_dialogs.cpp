/*
 * Starts the replay of a finished battle, either from a battle record or from a code that was
 * typed or pasted. The first dialog fills two DuelSide panels and remembers whose view is chosen;
 * the second reduces its input to one line and decodes it. Both hold back quick repeats with
 * HasCooled and close once their request calls back.
 */
#include "social/watch_dialogs.h"

#include <fmt/format.h>

#include <algorithm>
#include <string_view>
#include <vector>

#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "config/load_config_mgr.h"
#include "config/split.h"
#include "engine/core/world.h"
#include "engine/motion/tween.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/security_tool.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "foundation/utility.h"
#include "model/battles/battle_names.h"
#include "model/cards/collecting_model.h"
#include "model/player/reports.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "social/friend_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {

DESCRIBED(DuelSide)
DESCRIBED(UIFriendWatchTvDialogLayer)
DESCRIBED(UIWatchVideoLayer)

namespace {

/// Not again right away.
bool HasCooled(double& last) {
  const double now = engine::World::Get().Time.real_now;
  // A refused tap leaves the time alone, so impatient tapping doesn't lengthen the wait. With a
  // cooldown of 5 and a last time of 100, 105 is still refused and 105.5 passes.
  if (now - last <= LoadConfigMgr::GetGlobalInt("friendWatchCooldownTime")) return false;
  last = now;
  return true;
}

}  // namespace

// ---------------------------------------------------------------- one side

void DuelSide::Show(const Protocol::FightingADuel& duel, bool publisher) {
  // Everything below belongs to this id: the result, the name and the side the player may choose
  // to watch from.
  id_ = publisher ? duel.publisherid() : duel.reviewerid();
  const bool won = duel.winner() == id_;
  Won->SetActive(won);
  Lost->SetActive(!won);
  int picture = 0, frame = 0;
  CollectingModel::ParseAvatar(publisher ? duel.avatar() : duel.revieweravatar(), picture, frame);
  // Created once and reused when Show runs again; creation may fail, and then the side simply has
  // no avatar.
  if (!avatar_)
    avatar_ = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, HeadTrans.Get());
  if (avatar_) {
    avatar_->Init(picture, frame);
    avatar_->RemoveClick();
  }
  PlayerNameFactory::OnCreatePlayerName(
      name_, PlayerNameRoot.Get(), publisher ? duel.nickname() : duel.reviewernickname(), id_, 24, "#f6e9cd");
  Board->Show(ShownLineup(duel, publisher ? ShownLineup::Side::Publisher : ShownLineup::Side::Reviewer));
}

void DuelSide::Select(bool selected) {
  ImageBg->SetActive(selected);
  Watching->SetActive(selected);
  Tap->SetActive(!selected);
}

// The avatar and the name come from shared factories and have to be handed back there.
void DuelSide::OnDestroy() {
  if (avatar_) avatar_->DoRecycle();
  PlayerNameFactory::OnReleasePlayerName(name_);
}

// ---------------------------------------------------------------- a battle that is over

void UIFriendWatchTvDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  fightingADuel = intent->Extras().Get(kFightingInfo);
  // Done before the early return, so the options are hidden even without a battle.
  ShareOptionsObj->SetActive(false);
  if (!fightingADuel) return;
  const Protocol::FightingADuel& duel = *fightingADuel;
  const int onlooker = intent->Extras().Get(kOnlookerUserId);
  // The onlooker's own side comes first. With publisher 7 and reviewer 9, onlooker 9 puts the
  // reviewer in TeamA; 7, or a stranger such as 3, puts the publisher there.
  const bool publisher_first = onlooker == duel.publisherid() || onlooker != duel.reviewerid();
  TextInfo->SetText(NameOf(static_cast<PVP::BattleType>(duel.battletype())));
  const auto begun = TimeTools::ConvertToDateTime(duel.time());
  TextTime->SetText(begun.ToString("HH:mm"));
  TextDay->SetText(begun.ToString("MM/dd"));
  TeamA->Show(duel, publisher_first);
  TeamB->Show(duel, !publisher_first);
  // Comes after both Show calls, because choosing a side reads its user id, which Show sets.
  OnClickSelectTeamA();
}

void UIFriendWatchTvDialogLayer::Select(engine::Ref<DuelSide>& side, engine::Ref<DuelSide>& other) {
  userID = side->UserId();
  side->Select(true);
  other->Select(false);
}

void UIFriendWatchTvDialogLayer::OnClickWatchTv() {
  // HasCooled must stay last: it starts the cooldown when it succeeds, and a tap refused for
  // another reason shouldn't cost any waiting time.
  if (!fightingADuel || Battle().IsTv || !HasCooled(clickTVTime)) return;
  // Server, time and tvid joined by underscores: 3, 1000 and 42 give "3_1000_42".
  const std::string battle = fmt::format("{}_{}_{}", engine::Settings::GetInt("ServerID"),
                                         fightingADuel->time(), fightingADuel->tvid());
  Singleton<PvpSceneController>::Ref().Req1140(battle, userID,
                                               {this, [this] {
                                                  CloseSelf();
                                                  // Afterwards he is back at the list in which he has found
                                                  // the battle.
                                                  GameSceneManager::Instance().SetIsStoreData(Battle().IsTv);
                                                }});
  ReportDoing(Constant::EnumGameModelType::TvBattle);
}

void UIFriendWatchTvDialogLayer::OnShareClicked() {
  ShareButtonObj->SetActive(false);
  ShareOptionsObj->SetActive(true);
}

void UIFriendWatchTvDialogLayer::OnGenerateLinkButtonClicked() {
  const std::string link = fightingADuel ? FightingADuelModel::GenerateALink(*fightingADuel) : std::string();
  if (link.empty()) return;
  engine::Device::SetClipboard(link);
  ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Lobby_Friend_TV_4"));
}

void UIFriendWatchTvDialogLayer::OnShareMomentButtonClicked() {
  FriendController::ShowPostFightingMomentDialog(fightingADuel);
}

// ---------------------------------------------------------------- by its code

void UIWatchVideoLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  CodeInputField->SetText(TrimAdditionalInformation(intent->Extras().Get(kCode)));
}

void UIWatchVideoLayer::OnEndEdit(const std::string& text) {
  // The field has been filled already: whoever pastes the code as well has one beside or within the other.
  Code code;
  const std::string copied = TrimAdditionalInformation(engine::Device::Clipboard());
  // With "abc" copied and a valid code, "abcabc" in the field becomes "abc". Parse has to succeed
  // as well, since an empty clipboard would be found in any text.
  const bool is_pasted = Parse(copied, code) && text.find(copied) != std::string::npos;
  CodeInputField->SetText(is_pasted ? copied : TrimAdditionalInformation(text));
}

// Returns the first line that is neither blank nor begins with '#', trimmed: "# title\r\n  abc
// \r\n# end" gives "abc". Turning '\r' into '\n' makes either line ending work; the extra blank
// lines are skipped. Without such a line the result is empty.
std::string UIWatchVideoLayer::TrimAdditionalInformation(const std::string& src) {
  std::string text = src;
  std::ranges::replace(text, '\r', '\n');
  for (const std::string_view part : Split(text, '\n'))
    if (const std::string line = Utility::Trimmed(part); !line.empty() && line[0] != '#') return line;
  return {};
}

// The decoded text is userId:battleId, with an optional vsUserId: "12:3_1000_42:34" gives 12,
// "3_1000_42" and 34. Only the battle id is required to be sound; a user id that is no number
// becomes 0. The code is cleared first, so a failure leaves nothing of an earlier one.
bool UIWatchVideoLayer::Parse(const std::string& src, Code& code) {
  code = {};
  const std::string text = SecurityTool::Base64::Decrypt(src);
  const std::vector<std::string_view> parts = Split(text, ':');
  // Accepts '!' to '~'. Bytes above 127 fail one of the two tests whether char is signed or not.
  const auto is_plain = [](char c) { return c > ' ' && c < 127; };  // other bytes would not arrive
  if (parts.size() < 2 || parts[1].empty() || !std::ranges::all_of(parts[1], is_plain)) return false;
  code.userId = ParseInt(parts[0]).value_or(0);
  code.battleId = parts[1];
  if (parts.size() > 2) code.vsUserId = ParseInt(parts[2]).value_or(0);
  return true;
}

void UIWatchVideoLayer::OnConfirmClicked() {
  Code code;
  if (!Parse(CodeInputField->text, code)) {
    constexpr float kSeconds = 0.3f;
    // Ends a shake that is still running, so that repeated taps don't add up.
    engine::KillTweens(CodeInputField->Object(), true);
    engine::ShakeLocal(CodeInputField->Object(), kSeconds, {.strength = 8});
    AudioMgr::PlayEffect("UiCardError");
    return ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_MainUI_WatchVideo_Prefab_5"));
  }
  // Checked after parsing, so a mistyped code can be corrected and sent without waiting.
  if (!HasCooled(_clickTime)) return;
  // The dialog stays open with its code until the callback runs.
  Singleton<FriendController>::Ref().OnReq1938(code.userId, code.battleId, code.vsUserId,
                                               {this, [this] {
                                                  AudioMgr::PlayEffect("Btn001");
                                                  CloseSelf();
                                                }});
}

}  // namespace Game
