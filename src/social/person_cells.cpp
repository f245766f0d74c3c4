/*
 * Draws the cells that show a person in social and friend lists, and finds the large pictures for
 * faces. SetSocial and SetFriend store a copy of the person, then call the shared ShowFace,
 * ShowName and ShowDoing of PersonCell. Events about a person are compared with the stored id and
 * redraw only the cell that shows him. PersonCell owns the avatar and the name holder and gives
 * both back in Clear, which OnDestroy also calls.
 */
#include "social/person_cells.h"

#include <string_view>

#include "config/collectable_tables.h"
#include "config/hero_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"
#include "model/people/doing.h"
#include "model/player/player_model.h"
#include "social/friend_controller.h"
#include "ui/dialogs/doors.h"
#include "ui/parts/picture.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(DoingLine)
DESCRIBED(PersonCell)
DESCRIBED(UISocialItem)
DESCRIBED(UIFriendItem)

void DoingLine::Show(int status, int offlineTime) {
  // Indexed by the number of the DoingSign, so the order must match that enum and a new sign needs
  // an icon here.
  static constexpr const char* kIcons[] = {"UI_Lobby_Friends_OnLine", "UI_Lobby_Friends_Busy",
                                           "UI_Lobby_Friends_Offline"};
  const Doing& doing = DoingOf(status);
  const auto look = static_cast<size_t>(doing.sign);
  SetPicture(StatusIcon, kIcons[look]);
  // Somebody offline gets a text made from his offline time; the other signs have a fixed text
  // looked up by key.
  StatusTxt->SetText(doing.sign == DoingSign::Offline ? FriendController::MakeOfflineText(offlineTime)
                                                      : LanguageMgr::LanguageUI(doing.text));
  // With fewer colours than signs, the text keeps the colour it had.
  if (look < Colors.size()) StatusTxt->color = Colors[look];
}

// ---------------------------------------------------------------- what all cells have

void PersonCell::ShowFace(int avatarID, int avatarFrameID) {
  // Face, Bust and AvatarTrans are each optional: a cell draws those that it has.
  if (Face) SetPicture(Face, FaceOf(avatarID));
  if (Bust) SetPicture(Bust, BustOf(CollectingModel::AvatarPath(avatarID)));
  if (!AvatarTrans) return;
  // Made once and then reused, so filling the cell with another person only calls Init again.
  if (!avatar_)
    avatar_ = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, AvatarTrans.Get());
  if (!avatar_) return;
  avatar_->Init(avatarID, avatarFrameID);
  avatar_->SetClickAction([cell = engine::Ref<PersonCell>(this)](PlayerAvatar*) {
    if (cell) cell->OnClick();
  });
}

void PersonCell::ShowName(int userId, const std::string& name) {
  PlayerNameFactory::OnCreatePlayerName(name_, PlayerNameRoot.Get(), name, userId, NameSize, "#241a26");
}

void PersonCell::ShowDoing(int status, int offlineTime) {
  Doing->Show(status, offlineTime);
  const bool is_away = DoingOf(status).sign == DoingSign::Offline;
  if (Away) Away->SetActive(is_away);
  // The avatar comes from ShowFace, so that must run before ShowDoing; otherwise this step is
  // skipped.
  if (avatar_) avatar_->LeanOut(!is_away);
}

void PersonCell::Clear() {
  if (avatar_) avatar_->DoRecycle();
  // Emptied so that a second Clear, such as the one in OnDestroy, does not recycle it again, and
  // the next ShowFace makes a new one.
  avatar_ = nullptr;
  PlayerNameFactory::OnReleasePlayerName(name_);
}

void PersonCell::OnDestroy() {
  engine::Component::OnDestroy();
  Clear();
}

// ---------------------------------------------------------------- of the social lists

void UISocialItem::SetSocial(const SocialModel::Social& social) {
  social_ = social;
  ShowFace(social.AvatarID, social.AvatarFrameID);
  ShowName(social.UserID, social.NickName);
  ShowDoing(social.Status, social.OfflineTime);
  ShowRelationship();
}

void UISocialItem::ShowRelationship() {
  struct Look {
    const char *icon, *text;
  };
  static constexpr Look kFollow{"UI_Lobby_Friends_SubscribeAddIcon", "UI_Lobby_Social_Info_Prefab_6"};
  // Indexed by RelationshipState, which must therefore lie between 0 and 3. States 0 and 3 share
  // the look that invites to follow.
  static constexpr Look kLooks[] = {
      kFollow,
      {"UI_Lobby_Friends_SubscribeDoneIcon", "UI_Lobby_Social_Info_Prefab_7"},
      {"UI_Lobby_Friends_SubscribeTogetherIcon", "UI_Lobby_Social_Info_Prefab_8"},
      kFollow};
  const Look& look = kLooks[static_cast<int>(social_.RelationshipState)];
  if (RelationshipIcon) SetPicture(RelationshipIcon, look.icon);
  if (RelationshipTxt) RelationshipTxt->SetText(LanguageMgr::LanguageUI(look.text));
  if (FollowButton) FollowButton->SetActive(!social_.IsFollowed());
}

bool UISocialItem::Renew(int userId) {
  // An id of 0 means the cell holds nobody, so it matches no event, not even one that carries 0.
  if (!social_.UserID || social_.UserID != userId) return false;
  // If the model no longer knows the person, the old copy stays and the caller redraws from that.
  if (const SocialModel::Social* newer = Singleton<SocialModel>::Ref().Find(userId)) social_ = *newer;
  return true;
}

void UISocialItem::OnUpdateSocialEvent(const SocialModel::Social& social) {
  if (social_.UserID && social_.UserID == social.UserID) SetSocial(social);
}

void UISocialItem::OnSocialStateChangedEvent(int userId) {
  if (Renew(userId)) ShowDoing(social_.Status, social_.OfflineTime);
}

void UISocialItem::OnSocialContentChangedEvent(int userId) {
  if (Renew(userId)) SetSocial(social_);
}

void UISocialItem::OnSocialRelationshipChangedEvent(int userId) {
  if (Renew(userId)) ShowRelationship();
}

void UISocialItem::OnClick() {
  if (!social_.UserID) return;
  // With any other InteractionType a tap does nothing.
  if (InteractionType == InteractionTypes::Profile) ShowProfile(social_.UserID);
  if (InteractionType == InteractionTypes::SocialInfo) FriendController::ShowSocialInfoDialog(social_);
}

void UISocialItem::OnFollowClicked() {
  Singleton<FriendController>::Ref().Follow(social_.UserID);
}

// ---------------------------------------------------------------- friends

void UIFriendItem::SetFriend(const FriendModel::Friend& one) {
  using Type = FriendModel::EnumFriendType;
  friend_ = one;
  ShowFace(one.avatarID, one.avatarFrameID);
  ShowName(one.friendID, one.name);
  ShowDoing(one.status, one.offlineTime);
  // A cell shows either the player number or the status line. With playerID 1024 it reads
  // "ID:1024" and the status is hidden; with 0 the status shows and the number is hidden.
  // ShowDoing has run in both cases, so the away mark and the avatar follow the status even when
  // its line is hidden.
  const bool has_number = one.playerID > 0;
  PersonCell::Doing->Object().SetActive(!has_number);
  if (StarsTxt) StarsTxt->SetText(std::to_string(one.stars));
  if (PlayerIdTxt) {
    PlayerIdTxt->Object().SetActive(has_number);
    PlayerIdTxt->SetText(Format("ID:{0}", one.playerID));
  }
  if (ApplyObj) ApplyObj->SetActive(one.fty == Type::Apply);
  if (RecommendObj) RecommendObj->SetActive(one.fty == Type::Recent);
  // Being in battle is marked for friends only, not for applicants or recent players.
  if (FightingObj) FightingObj->SetActive(one.fty == Type::Friend && IsInBattle(one.status));
}

void UIFriendItem::OnRefreshFriendItemEvent(const FriendModel::Friend& one) {
  if (friend_.friendID && friend_.friendID == one.friendID) SetFriend(one);
}

void UIFriendItem::OnClick() {
  if (!friend_.friendID) return;
  if (InteractionType == InteractionTypes::Profile) ShowProfile(friend_.friendID);
  if (InteractionType == InteractionTypes::FriendInfo) FriendController::ShowFriendInfoDialog(friend_);
}

// ---------------------------------------------------------------- large faces

std::string FaceOf(int avatarID) {
  constexpr std::string_view kSmall = "_Avatar", kLarge = "_Portrait";
  const auto* row = Cfg_Portrait_JsonReader::GetConfig(avatarID);
  std::string path = row ? row->Portrait : "";
  // Only the last match is replaced, so "A_Avatar/B_Avatar" becomes "A_Avatar/B_Portrait". A path
  // without the suffix comes back unchanged, and an unknown id gives an empty one.
  if (const size_t place = path.rfind(kSmall); place != std::string::npos)
    path.replace(place, kSmall.size(), kLarge);
  return path;
}

static std::shared_ptr<const HeroCard> Favourite() {
  // The cast gives null when the favourite is missing or is no hero card; OwnFace and OwnBust then
  // return an empty path.
  return std::dynamic_pointer_cast<const HeroCard>(
      Singleton<CardModel>::Ref().GetBaseCard(Singleton<PlayerModel>::Ref().BaseInfo.favouriteCardId));
}

std::string OwnFace() {
  const auto hero = Favourite();
  // The picture depends on the skin the hero wears now, so the path has to be asked for again
  // after a change of skin.
  return hero ? hero->cfg->GetBattleSettlementIcon(hero->activeSkinID) : "";
}

std::string OwnBust() {
  const auto hero = Favourite();
  return hero ? hero->cfg->GetPeakPortrait(hero->activeSkinID) : "";
}

std::string OwnFigure() {
  return FigureOf(OwnBust());
}

}  // namespace Game
