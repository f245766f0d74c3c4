/*
 * Opens the player's screens, sends requests about name, profile, stamina and the like, and takes
 * in the server's answers. The request methods only send; their answers arrive later in the Hear
 * functions, which FromServer objects bind to message numbers. These update the shared models
 * where there is something to keep, then tell listeners through MessageCenter or open a screen. A
 * request and its answer share a number: OnReq1608 leads to HearProfile, which shows the profile.
 * The stamina texts are worked out here from the player model.
 */
#include "lobby/player_controller.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/load_config_mgr.h"
#include "foundation/app_info.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "foundation/utility.h"
#include "lobby/profile/profile_layer.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"
#include "model/player/main_ui_model.h"
#include "model/player/player_model.h"
#include "model/player/player_name_model.h"
#include "model/player/player_profile.h"
#include "model/player/red_point_events.h"
#include "model/player/red_point_model.h"
#include "model/player/reports.h"
#include "model/player/requests.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "net/login_model.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/CommonRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/CommonResponse.pb.h"
#include "publisher/analytics.h"
#include "publisher/sdk_manager.h"
#include "publisher/sdk_tesmo_japan.h"
#include "ui/award/award.h"
#include "ui/dialogs/doors.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"
#include "ui/tiles/common_card_simple.h"
#include "ui/tiles/player_name.h"

namespace Game {

// ---------------------------------------------------------------- screens

void PlayerController::ShowProfile(int userId) {
  // Opens nothing yet: the screen appears when the answer reaches HearProfile.
  OnReq1608(userId);
}

void PlayerController::ShowProfileMainLayer(std::shared_ptr<PlayerProfile> profile) {
  // The profile travels in the bundle under ProfileLayer::kProfile, the same key that the
  // shared_ptr overload of ShowProfile uses for its own layer.
  LayerManager::ShowLayer(LayerType::ProfileMainLayer, LayerKind::Screen,
                          Bundle().Put(ProfileLayer::kProfile, std::move(profile)));
}

void PlayerController::ShowProfile(std::shared_ptr<PlayerProfile> profile) {
  LayerManager::ShowLayer(LayerType::UI_ProfileLayer_Prefab, LayerKind::Screen,
                          Bundle().Put(ProfileLayer::kProfile, std::move(profile)));
}

void PlayerController::ShowReNameLayer(const std::string&) {
  LayerManager::ShowLayer(LayerType::UI_Profile_RenameLayer_Prefab, LayerKind::PopUpTapOutside);
}

void PlayerController::ShowSignLayer(const std::string&) {
  LayerManager::ShowLayer(LayerType::UI_Profile_SignLayer_Prefab, LayerKind::PopUpTapOutside);
}

void PlayerController::ShowSettingsLayer(bool isFight) {
  ShowSettings(isFight);
}

void PlayerController::ShowDebugLayer() {
  LayerManager::ShowLayer(LayerType::UI_Debug_Dialog_Prefab, LayerKind::PopUpTapOutside);
}

void PlayerController::ShowQuestionnaireLayer() {
  LayerManager::ShowLayer(LayerType::Ux_Main_QuestionnaireLayer_Prefab, LayerKind::PopUpTapOutside);
}

// The publisher answers for accounts and questions; where there is none, nothing leads here.

void PlayerController::ShowUserCenter() {
  if (!SysPlatform::IsUsingSDK()) return;
  // Japan has an account dialog of its own, which needs no player data; elsewhere the user center
  // is given the id and the nickname.
  if (SysPlatform::SDKArea() == SysPlatform::Japan) return SDKTesmoJapan::ShowSdkAccountDialog();
  const PlayerModel::Account& account = Singleton<PlayerModel>::Ref().AccountInfo;
  SDKManager::GetInstance().DoUserCenter(account.userId, account.nickname);
}

void PlayerController::ShowCustomer(bool enterGame) {
  if (!SysPlatform::IsUsingSDK()) return;
  const PlayerModel& player = Singleton<PlayerModel>::Ref();
  SDKManager::GetInstance().ServiceShowService(
      Singleton<LoginModel>::Ref().serverID, player.AccountInfo.userId, player.AccountInfo.nickname,
      player.BaseInfo.playerLv, player.BaseInfo.vipLevel, AppInfo::BundleVersion,
      Singleton<SDKData>::Ref().Uuid, enterGame);
}

// ---------------------------------------------------------------- requests

void PlayerController::OnReq1602(const std::string& newName, ReplyAction callback) {
  ChangeName(newName, std::move(callback));
}

void PlayerController::OnReq1603(ReplyAction callback) {
  AnswerQuestionnaire(std::move(callback));
}

void PlayerController::OnReq1606(const std::string& sign, ReplyAction callback) {
  Protocol::request1606 request;
  request.set_sign(sign);
  Ask(request, std::move(callback), Loading::Icon);
}

void PlayerController::OnReq1607(int avatarID, int avatarFrameID, ReplyAction callback) {
  ChangeAvatar(avatarID, avatarFrameID, std::move(callback));
}

void PlayerController::OnReq1608(int userId, ReplyAction callback) {
  // The qualifier is needed: inside the class a plain ShowProfile finds the member overloads first
  // and hides the free function that takes a callback.
  Game::ShowProfile(userId, std::move(callback));
}

void PlayerController::OnReq1609(ReplyAction callback) {
  AskForZest(std::move(callback));
}

void PlayerController::OnReq1614(int heroId, ReplyAction callback) {
  ChooseFavourite(heroId, std::move(callback));
}

void PlayerController::OnReq1619(int userId, ReplyAction callback) {
  Protocol::request1619 request;
  request.set_likeid(userId);
  AskOnce(request, std::move(callback));
}

void PlayerController::OnReq2102(const Protocol::request2102& seen, ReplyAction callback) {
  Ask(seen, std::move(callback));
}

void PlayerController::OnReq1605(Constant::EnumGameModelType ty) {
  ReportDoing(ty);
}

// ---------------------------------------------------------------- answers

namespace {

// The model is brought up to date before the messages go out, so that listeners read the new name
// and holdings. A cost is booked only if the reply carries one, but kHoldingsChanged is sent
// either way.
void HearNewName(const Protocol::response1602& reply) {
  PlayerModel& player = Singleton<PlayerModel>::Ref();
  player.ParsePlayerInfoReNameData(reply.nickname(), reply.cd());
  player.BaseInfo.isNewbie = false;
  if (reply.has_cost()) Singleton<ItemModel>::Ref().ParseAward(reply.cost());
  SDKAppsFlyer::TrackEvent(AFInAppEvents::AF_EVT_zq_ChangeName);
  MessageCenter::DispatchMessage(kNameChanged);
  MessageCenter::DispatchMessage(kHoldingsChanged);
}
// Constructing this object at namespace scope ties the number 1602 to HearNewName; nothing else
// here calls the function. The objects after the other handlers work the same way.
const FromServer kNewName(1602, HearNewName);

void HearQuestionnaire(const Protocol::response1603& reply) {
  Singleton<PlayerModel>::Ref().BaseInfo.isQuestionnaire = reply.questionnaire() == 1;
  // The page opens for any answer, whatever value the questionnaire flag has.
  Utility::OpenURL(LoadConfigMgr::GetGlobalText("questionnaireUrl"));
  MessageCenter::DispatchMessage(kQuestionnaireAnswered);
}
const FromServer kQuestionnaire(1603, HearQuestionnaire);

/// Awards that nobody has asked for.
void HearPresents(const Protocol::response1604& push) {
  const Award awards(push.awards());
  // Zero leads to Present() and any other value to Take(); the holdings message follows both.
  push.isalert() == 0 ? awards.Present() : awards.Take();
  MessageCenter::DispatchMessage(kHoldingsChanged);
}
const FromServer kPresents(1604, HearPresents);

void HearNewSign(const Protocol::response1606& reply) {
  Singleton<PlayerModel>::Ref().BaseInfo.sign = reply.sign();
  MessageCenter::DispatchMessage(kSignChanged);
}
const FromServer kNewSign(1606, HearNewSign);

void HearNewAvatar(const Protocol::response1607& reply) {
  PlayerModel::Base& player = Singleton<PlayerModel>::Ref().BaseInfo;
  // The answer has a single avatarid, from which both the avatar and the frame are set.
  CollectingModel::ParseAvatar(reply.avatarid(), player.avatarID, player.avatarFrameID);
  MessageCenter::DispatchMessage(kAvatarChanged);
}
const FromServer kNewAvatar(1607, HearNewAvatar);

void HearProfile(const Protocol::response1608& reply) {
  PlayerModel& player = Singleton<PlayerModel>::Ref();
  // Must be compared before the next line replaces ProfileData. It is true when the answer
  // concerns the player whose profile was held last, and false when none was held.
  const bool is_newer = player.ProfileData && player.ProfileData->userId == reply.userid();
  // A new object takes the place of the old one, so whoever still holds the earlier pointer keeps
  // the earlier data.
  player.ProfileData = std::make_shared<PlayerProfile>(reply);
  // If player 7 is on screen and 7 arrives again, the open layer is only told of the change. If 8
  // arrives, or the layer is closed, the profile is shown afresh below.
  if (is_newer && LayerManager::IsOpen(LayerType::ProfileMainLayer))
    return MessageCenter::DispatchMessage(kProfileChanged);
  LayerManager::Close(LayerType::ProfileMainLayer);  // somebody else's, perhaps far below
  Singleton<PlayerController>::Ref().ShowProfileMainLayer(player.ProfileData);
}
const FromServer kProfile(1608, HearProfile);

void HearZest(const Protocol::response1609& reply) {
  Singleton<PlayerModel>::Ref().ParseCheese(reply.cheese());
  MessageCenter::DispatchMessage(kHoldingsChanged);
}
const FromServer kZest(1609, HearZest);

void HearFavourite(const Protocol::response1614& reply) {
  Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId = reply.cardid();
  MessageCenter::DispatchMessage(kFavouriteHeroChanged, reply.cardid());
}
const FromServer kFavourite(1614, HearFavourite);

void HearFunctions(const Protocol::response1616& push) {
  // Only the functions named in the push change; entries already in the map under other names stay
  // as they are.
  for (const auto& [name, state] : push.unlocks())
    Singleton<PlayerModel>::Ref().functionSweitchMap.insert_or_assign(name, state);
  MessageCenter::DispatchMessage(kFunctionsOpened);
}
const FromServer kFunctions(1616, HearFunctions);

void HearPlayerName(const Protocol::response1617& reply) {
  // The model keeps only whether the pass is paid, while the message below hands on activestate as
  // it came.
  const bool paid = reply.activestate() > 0;
  Singleton<PlayerNameModel>::Ref().SavePlayerNameData(
      {reply.nickname(), reply.userid(), paid, reply.attention()});
  MessageCenter::DispatchMessage(kPlayerNameTold, reply.userid(), reply.nickname(), reply.attention(),
                                 reply.activestate());
}
const FromServer kPlayerName(1617, HearPlayerName);

void HearLikes(const Protocol::response1619& reply) {
  // The number of likes is stored nowhere here; it reaches listeners only through this message.
  MessageCenter::DispatchMessage(kLiked, reply.likeid(), reply.likenum());
}
const FromServer kLikes(1619, HearLikes);

/// What the player holds now.
void HearHoldings(const Protocol::response2101& push) {
  Singleton<ItemModel>::Ref().ParseAwards(push.awards());
  MessageCenter::DispatchMessage(kHoldingsChanged);
}
const FromServer kHoldings(2101, HearHoldings);

void HearBadgeMarks(const Protocol::response2102& message) {
  Singleton<RedPointModel>::Ref().ParseRedPos(message);
  MessageCenter::DispatchMessage(kMarksChanged);
}
const FromServer kBadgeMarks(2102, HearBadgeMarks);

}  // namespace

// ---------------------------------------------------------------- stamina

std::string PlayerController::GetCheeseString() {
  PlayerModel& player = Singleton<PlayerModel>::Ref();
  // Brings the stored count up to date before it is read; the text would otherwise show the number
  // from the last refresh.
  player.RefreshCheese();
  return std::to_string(player.CheeseData.cheeseNum);
}

void PlayerController::SendRefreshCheese() {
  RefreshZest();
}

// Builds the tip in one line, or two while stamina is not full. With an interval of 36000 s, a
// point takes 3600 s: at 3 of 5 it is full 7200 s after cheeseUpdateTime. If 1830 s of that have
// passed, 5370 s are left, which round up to 90 minutes and are written as 1 hour and 30 minutes.
// Unlike GetCheeseString it does not refresh the count first.
std::string PlayerController::GetCheeseTipsInfo() {
  const PlayerModel::Cheese& cheese = Singleton<PlayerModel>::Ref().CheeseData;
  const auto words = [](int part) {
    return LanguageMgr::LanguageUI(fmt::format("UI_Lobby_MainLayer_TopBars_Prefab_{}", part));
  };
  // Whole hours only: the division drops any remainder.
  std::string tip = Format(words(1), cheese.cheeseIncreaseInterval / 3600);
  if (cheese.cheeseNum >= cheese.cheeseMaxNum) return tip;
  // A tenth of the interval for each point.
  const int64_t full = cheese.cheeseUpdateTime +
                       int64_t{cheese.cheeseIncreaseInterval / 10} * (cheese.cheeseMaxNum - cheese.cheeseNum);
  // Once the computed moment has passed, the time left stays at 0 and does not turn negative.
  const int64_t left = std::max<int64_t>(0, full - Singleton<TimeTools>::Ref().GetServerTime());
  // Rounds up, so 61 seconds count as 2 minutes and the last second still as 1.
  const int64_t minutes = (left + 59) / 60;
  tip += "\n";
  // Below an hour this part is left out, whereas the minutes are written even when they are 0.
  if (minutes >= 60) tip += std::to_string(minutes / 60) + words(2);
  return tip + std::to_string(minutes % 60) + words(3) + words(4);
}

// ---------------------------------------------------------------- what screens share

void PlayerController::OnReq1617(const std::vector<int>& userIds, ReplyAction callback) {
  PlayerNameModel::Ask(userIds, std::move(callback));
}

void PlayerController::OnReq1617(int userId, ReplyAction callback) {
  // A single id below the first player id sends no request, and the callback is then not passed
  // on, so callers must not wait for it. The overload for a list hands its ids over unfiltered.
  if (userId >= PlayerNameModel::kFirstPlayerId) OnReq1617(std::vector{userId}, std::move(callback));
}

void PlayerController::OnReq1618(int stepId) {
  ReportStep(stepId);
}

PlayerName* PlayerController::ShowPlayerName(const PlayerNickName& nameData, engine::Object* parent,
                                             int fontSize, const std::string& fontColor) {
  return PlayerName::Show(nameData, parent, fontSize, fontColor);
}

void PlayerController::ChangePlayNameData(PlayerName* playerName, const std::string& name, bool battlePass,
                                          bool attention) {
  // A null playerName is accepted and simply ignored.
  if (playerName) playerName->Change(name, battlePass, attention);
}

void PlayerController::AddPreLoadCommonCardSimple() {
  CommonCardSimple::AddPreLoad();
}

}  // namespace Game
