/*
 * Shows a player's name with its marks and keeps both up to date. OnCreatePlayerName takes a
 * holder from the pool, PlayerName::Show finds or makes the widget, and SetNickNameData binds the
 * record and chooses the marks. For players not known yet the factory sends a request, and
 * OnRefreshPlayerName fills in name and marks when the player's data is told. OnReleasePlayerName
 * recycles the widget and pools the holder.
 */
#include "ui/tiles/player_name.h"

#include "config/task_tables.h"
#include "foundation/singleton.h"
#include "model/offers/active_task_model.h"
#include "model/people/friend_model.h"
#include "model/player/player_model.h"
#include "model/player/player_name_model.h"
#include "ui/parts/html_color.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(PlayerName)

namespace {

/// Marks for a name of 18; larger ones follow it.
constexpr engine::Vec2 kMark{21.76f, 21.76f}, kFollowMark{20.48f, 17.92f};

// A friend's entry or a told record is enough. The player's own id is not covered here; the
// single-id OnReqProtePlayerName checks it separately.
bool IsKnown(int userId) {
  return Singleton<FriendModel>::Ref().FindById(userId) ||
         Singleton<PlayerNameModel>::Ref().GetPlayerNameData(userId);
}

}  // namespace

// The marks go off first, so without data none stays lit, though the old text remains.
// OfficialFlag is not lit again here: SetOfficial has to come after this call.
void PlayerName::SetNickNameData(std::optional<PlayerNickName> data) {
  for (const auto& mark : {BattlePassFlag, FriendAttentionFlag, OfficialFlag})
    mark->Object().SetActive(false);
  nickNameData_ = std::move(data);
  if (!nickNameData_) return;
  const int id = nickNameData_->playerId;
  NickName->SetText(nickNameData_->name);
  SetFont();

  const FriendModel::Friend* as_friend = Singleton<FriendModel>::Ref().FindById(id);
  const PlayerNickName* told = Singleton<PlayerNameModel>::Ref().GetPlayerNameData(id);
  // The flags that came with `data` are overwritten. A friend's entry wins over a told record, and
  // a player found in neither gets no attention mark.
  ChangeFriendAttention(as_friend ? as_friend->attention : told && told->attentionFlag);
  if (as_friend)
    ChangeBattlePass(as_friend->activeState);
  else if (id == Singleton<PlayerModel>::Ref().AccountInfo.userId)
    ChangeBattlePass(Singleton<ActiveTaskModel>::Ref().IsPaid());
  else
    ChangeBattlePass(told && told->battlePassFlag);
}

void PlayerName::SetFont() {
  ParseHtmlColor(FontColor, NickName->color);
  NickName->font_size = FontSize / NickName->unit;
  const auto resize = [&](engine::LayoutElement& mark, engine::Vec2 size) {
    // A font size of 36 doubles the marks: kMark becomes 43.52 by 43.52. The float divisor keeps
    // the fractions of sizes such as 20.
    size *= FontSize / 18.0f;
    mark.preferred_width = mark.min_width = size.x;  // a narrow place shortens the name
    mark.preferred_height = size.y;
    mark.Object().SetSize(size);
  };
  resize(*BattlePassFlag, kMark);
  resize(*OfficialFlag, kMark);
  resize(*FriendAttentionFlag, kFollowMark);
  // The layout keeps the preferred size, but the object gets it with the sides swapped: at 18 the
  // layout counts 20.48 by 17.92, while the object is 17.92 wide and 20.48 high.
  FriendAttentionFlag->Object().SetSize(
      {FriendAttentionFlag->preferred_height, FriendAttentionFlag->preferred_width});
}

void PlayerName::SetOfficial(bool official) {
  official_ = official;
  OfficialFlag->Object().SetActive(official);
}

void PlayerName::ChangeNickName(const std::string& name) {
  if (!nickNameData_) return;
  nickNameData_->name = name;
  NickName->SetText(name);
}

void PlayerName::ChangeBattlePass(bool battlePass) {
  if (!nickNameData_) return;
  nickNameData_->battlePassFlag = battlePass;
  BattlePassFlag->Object().SetActive(battlePass);
}

void PlayerName::ChangeFriendAttention(bool attention) {
  if (!nickNameData_) return;
  nickNameData_->attentionFlag = attention;
  FriendAttentionFlag->Object().SetActive(attention);
}

void PlayerName::OnRefreshPlayerName(int id, const std::string& name, bool followed, int warOrder) {
  // The event may be about anybody, so a widget takes only what concerns the player bound to it.
  if (!nickNameData_ || id != nickNameData_->playerId) return;
  ChangeNickName(name);
  ChangeBattlePass(warOrder > 0);
  ChangeFriendAttention(followed);
}

void PlayerName::StandRight(bool right) {
  if (auto* row = Get<engine::HorizontalLayout>())
    row->align_children = right ? engine::TextAnchor::MiddleRight : engine::TextAnchor::MiddleLeft;
}

PlayerName* PlayerName::Show(const PlayerNickName& data, engine::Object* parent, int fontSize,
                             const std::string& fontColor) {
  PlayerName* shown = parent ? parent->GetBelow<PlayerName>(true) : nullptr;
  if (!shown) {
    shown = UxShareManager::CreateShareUI<PlayerName>(UxShareManager::PlayerName, parent);
    if (!shown) return nullptr;
    // The font has to be set before SetNickNameData, which applies it through SetFont.
    shown->FontSize = fontSize;
    shown->FontColor = fontColor;
  }
  shown->SetNickNameData(data);
  return shown;
}

void PlayerName::Change(const std::string& name, bool battlePass, bool attention) {
  ChangeNickName(name);
  ChangeBattlePass(battlePass);
  ChangeFriendAttention(attention);
}

// The next user finds the name at the left again, and with no record bound a late answer about the
// former player changes nothing.
void PlayerName::OnRecycle() {
  RecycleAsset::OnRecycle();
  StandRight(false);
  nickNameData_.reset();
}

void PlayerNameBase::CreatePlayerName(engine::Object* parent, const std::string& name, int playerId,
                                      int fontSize, const std::string& fontColor) {
  playerName_ = PlayerName::Show({.name = name, .playerId = playerId}, parent, fontSize, fontColor);
}

std::optional<PlayerNickName> PlayerNameBase::PlayerNameData() const {
  return playerName_ ? playerName_->NickNameData() : std::nullopt;
}

void PlayerNameBase::SetPlayerNameData(const PlayerNickName& data) {
  const auto shown = PlayerNameData();
  // A record exists only while there is a widget, so PlayName() needs no check of its own.
  if (shown && shown->playerId == data.playerId)
    PlayName()->Change(data.name, data.battlePassFlag, data.attentionFlag);
}

void PlayerNameBase::OnDoRecycle() {
  if (playerName_) playerName_->DoRecycle();
  playerName_ = nullptr;
}

std::vector<PlayerNameFactory::Holder>& PlayerNameFactory::Pool() {
  // Never deleted, so the pool can still be used while other statics are destroyed at exit.
  static auto& pool = *new std::vector<Holder>;
  return pool;
}

PlayerNameFactory::Holder PlayerNameFactory::GetPlayerNameBase() {
  if (Pool().empty()) return std::make_shared<PlayerNameBase>();
  Holder holder = std::move(Pool().back());
  Pool().pop_back();
  return holder;
}

void PlayerNameFactory::OnCreatePlayerName(Holder& holder, engine::Object* root, const std::string& name,
                                           int userId, int fontSize, const std::string& fontColor) {
  if (!holder) holder = GetPlayerNameBase();
  holder->CreatePlayerName(root, name, userId, fontSize, fontColor);
  // Official ids are not asked about; for others the request is dropped again if the player is
  // known or is the user.
  if (!Cfg_OfficialCircle_JsonReader::IsOfficial(userId)) OnReqProtePlayerName(userId);
}

// Nobody may keep a copy of the holder beyond this: it would share the pooled object with whoever
// gets it next.
void PlayerNameFactory::OnReleasePlayerName(Holder& holder) {
  if (!holder) return;
  holder->OnDoRecycle();
  Pool().push_back(std::move(holder));
  holder = nullptr;
}

void PlayerNameFactory::OnResetPlayerName(const Holder& holder) {
  // An empty record instead of none: with none, SetNickNameData would return before replacing the
  // old text.
  if (holder && holder->PlayName()) holder->PlayName()->SetNickNameData(PlayerNickName{});
}

void PlayerNameFactory::OnReqProtePlayerName(int userId) {
  if (!IsKnown(userId) && userId != Singleton<PlayerModel>::Ref().AccountInfo.userId)
    OnReqProtePlayerName(std::vector{userId});
}

// Drops known ids and those below kFirstPlayerId. Repeated ids stay repeated, and Ask is called
// even when the list ends up empty.
void PlayerNameFactory::OnReqProtePlayerName(const std::vector<int>& userIds) {
  std::vector<int> unknown;
  for (const int id : userIds)
    if (id >= PlayerNameModel::kFirstPlayerId && !IsKnown(id)) unknown.push_back(id);
  PlayerNameModel::Ask(unknown);
}

}  // namespace Game
