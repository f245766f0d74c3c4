/*
 * Gives the game's screens, dialogs and tips an identity that can be compared, used as a map key
 * and turned into the asset path of a template. One macro list pairs member names with resource
 * keys; it is expanded inside the class to declare the constants, and in the source file to define
 * them and to collect their addresses. A type holds nothing but a shared pointer to its key, so
 * equality means the same string object, not equal text. The path comes from the key at each
 * request. The sub-view keys at the end are plain text without such an identity.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Screens by static name and resource key, spelled as the asset is. New ones keep theirs beside their class.
// clang-format off
#define GAME_LAYER_TYPES(X) \
  /* start-up, common dialogs and battle */ \
  X(CommonWeakNetError, "UI_Common_WeakNetError_Prefab") \
  X(CommonLoadingIcon, "UI_Common_LoadingIcon_Prefab") \
  X(UpgraerResLayer, "UI_Common_UpgradeResLayer_Prefab") \
  X(LoginLayer, "UI_Login_LoginLayer_Prefab") \
  X(MaintainDialogLayer, "UI_Common_Maintain_Dialog_Prefab") \
  X(BaseMainLayer, "UI_Common_BaseMainLayer_Prefab") \
  X(PrivacyPolicyDialogLayer, "UI_Common_PrivacyPolicy_Dialog_Prefab") \
  X(AlertDialogLayer, "UI_Common_Alert_Dialog_Prefab") \
  X(ConfirmDialogLayer, "UI_Confirm_Dialog_Prefab") \
  X(EmptyDialogLayer, "UI_Common_Empty_Dialog_Prefab") \
  X(ChooseCardDialogLayer, "UI_Battle_ChooseCard_Dialog_Prefab") \
  X(InitCardDialogLayer, "UI_Battle_InitCard_Dialog_Prefab") \
  X(NpcTips, "Ux_Npc_Tips_Prefab") \
  X(EquipTips, "Ux_Equip_Tips_Prefab") \
  X(ReconnectBattleDialogLayer, "Ux_ReconnectBattle_Dialog_Prefab") \
  X(HardBattleDialogLayer, "UI_Battle_HardBattle_Dialog_Prefab") \
  X(FightLogLayer, "UI_FightLogLayer_Prefab") \
  X(UIBattleMainLayer, "UI_Battle_MainLayer_Prefab") \
  X(UIBattleStatusHelpLayer, "UI_Battle_StatusHelp_Dialog_Prefab") \
  X(UIBattleCardHistoryLayer, "UI_Battle_CardHistory_Dialog_Prefab") \
  X(UIBattleCardLibraryLayer, "UI_Battle_CardLibrary_Layer_Prefab") \
  X(UIBattleRoleInfoTips, "UI_Battle_RoleInfo_Tips_Prefab") \
  X(UIBattleSuperSkillDialogLayer, "UI_Battle_SuperSkill_Dialog_Prefab") \
  X(UIBattleDirectivitySkillDialogLayer, "UI_Battle_DirectivitySkill_Dialog_Prefab") \
  X(UIBattleWatcherListLayer, "UI_Battle_WatcherList_Prefab") \
  X(UIBattleTrialModeCustomItems, "UI_Battle_Trial_Mode_Custom_Items_Prefab") \
  X(UIBattleResultInfoLayer, "UI_Battle_ResultInfoLayer_Prefab") \
  X(UIBattleResultRankLayer, "UI_Battle_Result_Rank_Prefab") \
  /* battle layers, matching and levels */ \
  X(BattleLayer, "Ux_Battle_BattleLayer_Prefab") \
  X(CardPlayLayer, "Ux_Battle_Card_CardPlayLayer_Prefab") \
  X(SelectCardLayer, "Ux_Battle_Card_SelectCardLayer_Prefab") \
  X(SuperSkillCardLayer, "Ux_Battle_Card_SuperSkillCardLayer_Prefab") \
  X(PvpSuperSkillCardLayer, "Ux_Battle_Card_PvpSuperSkillCardLayer_Prefab") \
  X(Ux_Battle_ResultLayer_Prefab, "UI_Battle_ResultLayer_Prefab") \
  X(Ux_Pvp_MainLayer_Prefab, "Ux_Pvp_MainLayer_Prefab") \
  X(Ux_PVP_Match_Prefab, "UI_Lobby_Match_Prefab") \
  X(Ux_PVP_RankingList_Prefab, "Ux_PVP_RankingList_Prefab") \
  X(Ux_PVE_MainLayer_Prefab, "Ux_PVE_MainLayer_Prefab") \
  X(Ux_PVE_GameLevelInfoDialog_Prefab, "Ux_PVE_GameLevelInfoDialog_Prefab") \
  X(Ux_PVE_GameLevelWinDialog_Prefab, "Ux_PVE_GameLevelWinDialog_Prefab") \
  X(Ux_PVE_GameLevelLoseDialog_Prefab, "Ux_PVE_GameLevelLoseDialog_Prefab") \
  /* lobby */ \
  X(UI_Lobby_Main_Prefab, "UI_Lobby_Main_Prefab") \
  X(UI_WatchVideo_Layer, "UI_MainUI_WatchVideo_Prefab") \
  X(DrawCardLayer, "UI_Lobby_DrawCardLayer_Prefab") \
  X(DrawCardRecordsLayer, "UI_Lobby_DrawCard_Records_Prefab") \
  X(WarOrderLayer, "UI_Lobby_WarOrder_Prefab") \
  X(CardLayer, "UI_Lobby_CardMainLayer_Prefab") \
  X(FriendMainLayer, "UI_Lobby_FriendMainLayer_Prefab") \
  X(MomentsLayer, "UI_Lobby_FriendGroup_Moments_Prefab") \
  X(CircleLayer, "UI_Lobby_Circle_Prefab") \
  X(FriendsLayer, "UI_Lobby_Friends_Prefab") \
  X(StarReward, "UI_Lobby_PVPNew_StarRewardLayer_Prefab") \
  X(UI_MainLobbyType_Dialog_Prefab, "UI_MainUI_LobbyType_Prefab") \
  X(ShopLayer, "UI_Lobby_Shop_Prefab") \
  X(RankingLayer, "UI_Lobby_PVP_Merge_NormalRank_Prefab") \
  X(TeamLineupChooseDialog, "UI_Lobby_ChooseLineUp_Prefab") \
  X(ProfileMainLayer, "UI_Lobby_MainProfileLayer_Prefab") \
  X(ScoreInMarketLayer, "UI_Lobby_Main_Score_Dialog_Prefab") \
  X(MainActiveLayer, "UI_Lobby_Active_Prefab") \
  X(TaskLayer, "UI_Lobby_BattlePassTask_Prefab") \
  X(BackAwardLayer, "UI_BackAward_Dialog_Prefab") \
  X(UI_Lobby_Career_Prefab, "UI_Lobby_Career_Prefab") \
  /* team, heroes and notices */ \
  X(Ux_Main_ChooseCardLayer_Prefab, "Ux_Main_ChooseCardLayer_Prefab") \
  X(Ux_Main_ResourceTipLayer_Prefab, "Ux_Main_ResourceTipLayer_Prefab") \
  X(Ux_Team_HeroDetailLayer_Prefab, "Ux_Team_HeroDetailLayer_Prefab") \
  X(Ux_Team_EquipDetailLayer_Prefab, "Ux_Team_EquipDetailLayer_Prefab") \
  X(Ux_Team_ItemDetailLayer_Prefab, "Ux_Team_ItemDetailLayer_Prefab") \
  X(Ux_Team_AtkDetailLayer_Prefab, "Ux_Team_AtkDetailLayer_Prefab") \
  X(Ux_Team_AttribDetailLayer_Prefab, "Ux_Team_AttribDetailLayer_Prefab") \
  X(Ux_Team_PlayerUpAlterLayer_Prefab, "Ux_Team_PlayerUpAlterLayer_Prefab") \
  X(Ux_Main_SelectHeroLayer_Prefab, "Ux_Main_SelectHeroLayer_Prefab") \
  X(Ux_Main_HeroDetailLayer_Prefab, "Ux_Main_HeroDetailLayer_Prefab") \
  X(Ux_Main_HeroIllustrationsLayer_Prefab, "Ux_Main_HeroIllustrationsLayer_Prefab") \
  X(Ux_Main_NoticeLayer_Prefab, "Ux_Main_NoticeLayer_Prefab") \
  X(Ux_Main_QuestionnaireLayer_Prefab, "Ux_Main_QuestionnaireLayer_Prefab") \
  X(UI_ShopCardLayer, "UI_Shop_CardLayer_Prefab") \
  /* mail and social */ \
  X(Ux_MailLayer_Prefab, "UI_MailLayer_Prefab") \
  X(FriendSendFightDialogLayer, "UI_Lobby_TheFriendSendFight_Dialog_Prefab") \
  X(FriendReceiveFightDialogLayer, "UI_Lobby_TheFriendReceiveFight_Dialog_Prefab") \
  X(FriendLineupDialogLayer, "UI_Lobby_TheFriendLineup_Dialog_Prefab") \
  X(FriendLineupWaitDialogLayer, "UI_Lobby_TheFriendLineupWait_Dialog_Prefab") \
  X(FriendGroupPostMomentLayer, "UI_Lobby_FriendGroup_Post_Moment_Prefab") \
  X(FriendGroupPostFightMomentLayer, "UI_Common_Share_FightMoment_Prefab") \
  X(FriendGroupReplyMomentLayer, "UI_Lobby_FriendGroup_Reply_Moment_Prefab") \
  X(FriendGroupCardExchangeChooseRarityLayer, "UI_Lobby_FriendGroup_CardExchange_Choose_Rarity_Prefab") \
  X(FriendGroupCardExchangeLayer, "UI_Lobby_FriendGroup_CardExchange_Prefab") \
  X(FriendGroupCardExchangeRecordsLayer, "UI_Lobby_FriendGroup_CardExchange_Records_Prefab") \
  X(FriendInfoLayer, "UI_Lobby_Friend_Info_Prefab") \
  X(WatchTvLayer, "UI_Lobby_Friend_WatchTv_Prefab") \
  X(AddCallupLayer, "UI_Lobby_Friend_Call-up_Add_Prefab") \
  X(FriendBattleRequest, "UI_Lobby_Friend_BattleResuest_Prefab") \
  X(CallupAutoUnlockLayer, "UI_Lobby_Friend_Call-up_AutoUnlock_Prefab") \
  X(FriendGroupInviteFight, "UI_Lobby_FriendGroup_Invite_Fight_Prefab") \
  X(FriendGroupPassWord, "UI_Lobby_FriendGroup_Password_Prefab") \
  X(FriendGroupMatching, "UI_Lobby_FriendGroup_Match_Prefab") \
  X(FriendGroupPasswordWaiting, "UI_Lobby_FriendGroup_SendPassword_Waiting_Dialog_Prefab") \
  X(UI_Lobby_Social_Layer, "UI_Lobby_Social_Prefab") \
  X(UI_Lobby_Social_Info_Layer, "UI_Lobby_Social_Info_Prefab") \
  /* profile, tutorial layers, settings and shared dialogs */ \
  X(UI_Lobby_OfficialCircle_Profile, "UI_Lobby_OfficialCircle_Profile_Prefab") \
  X(UI_ProfileLayer_Prefab, "UI_NewProfileLayer_Prefab") \
  X(UI_Profile_RenameLayer_Prefab, "UI_Profile_RenameLayer_Prefab") \
  X(UI_Profile_SignLayer_Prefab, "UI_Profile_SignLayer_Prefab") \
  X(UI_Profile_Avatar_Layer, "UI_Lobby_Profile_Avatar") \
  X(Ux_SystemOpenLayer_Prefab, "Ux_SystemOpenLayer_Prefab") \
  X(Ux_TutorialLayer_Prefab, "Ux_TutorialLayer_Prefab") \
  X(Ux_TutorialAnimLayer_Prefab, "Ux_TutorialAnimLayer_Prefab") \
  X(UI_RankDes_Dialog_Prefab, "UI_RankDesTips_Prefab") \
  X(UI_Common_Notice_Dialog_Prefab, "UI_Common_Notice_Dialog_Prefab") \
  X(Ux_QuestionLayer_Prefab, "Ux_Question_Dialog_Prefab") \
  X(UI_SettingsLayer_Prefab, "UI_Common_Setting_Prefab") \
  X(UI_Debug_Dialog_Prefab, "UI_Common_Debug_Dialog_Prefab") \
  X(UI_Rule_Dialog_Prefab, "UI_Rule_Dialog_Prefab") \
  X(UI_MainLobby_CdKey_Prefab, "UI_MainLobby_CdKey_Prefab") \
  X(Ux_Share_TextDescLayer_Prefab, "Ux_Share_TextDescLayer_Prefab") \
  X(Ux_Share_HeroPanel_Prefab, "Ux_Share_HeroPanel_Prefab") \
  X(Ux_Share_HeroIcon_Prefab, "Ux_Share_HeroIcon_Prefab") \
  X(UICustomHeroCardItems, "UI_Lobby_Basic_Custom_HeroCard_Items_Prefab") \
  X(UI_Common_Hero_Talent_Layer, "UI_Common_Hero_Talent_Prefab") \
  X(Ux_Common_RoleItem_Prefab, "Ux_Common_RoleItem_Prefab") \
  X(UI_Common_Scroll_Dialog_Prefab, "UI_Common_Scroll_Dialog_Prefab") \
  X(UI_Common_Story_Prefab, "UI_Common_Story_Prefab") \
  X(UI_CommonActivity_Scroll_Dialog_Prefab, "UI_CommonActivity_Scroll_Dialog_Prefab") \
  /* styled alert, award and activation layers */ \
  X(UIAlertDialogLayer, "UI_Common_Alert_Prefab") \
  X(UI_ItemMerge_Prefab, "UI_Lobby_Basic_ItemMerge_Prefab") \
  X(UI_ItemList_Prefab, "UI_Lobby_Basic_ItemList_Prefab") \
  X(UI_SelectItemLayer_Prefab, "UI_Lobby_Basic_SelectItemLayer_Prefab") \
  X(UI_SelectAwardLayer_Prefab, "UI_Lobby_Basic_MutilSelectAwardLayer_Prefab") \
  X(UI_Common_Reward_Overview_Prefab, "UI_Common_Reward_Overview_Prefab") \
  X(UI_DrawCards_Prefab, "UI_Lobby_Basic_DrawCards_Prefab") \
  X(UI_Hero_Activating_Prefab, "UI_Hero_Activating_Prefab") \
  X(UI_Skin_Activating_Prefab, "UI_Skin_Activating_Prefab") \
  X(UI_Item_Activating_Prefab, "UI_Item_Activating_Prefab") \
  X(UI_Equip_Activating_Prefab, "UI_Equip_Activating_Prefab") \
  X(UI_AwardConvert_Overview_Prefab, "UI_Lobby_Basic_AwardConvert_Overview_Prefab") \
  /* lineups, card details, arena and peak */ \
  X(UI_Lobby_TeamLineup_Prefab, "UI_Lobby_LineUpMainLayer_Prefab") \
  X(UI_Lobby_TeamLineupCreateDialog_Prefab, "UI_Lobby_CreateTeamLineupDialog_Prefab") \
  X(UI_Lobby_TeamLineupAlert_Prefab, "UI_Lobby_TeamLineupALert_Prefab") \
  X(UI_Lobby_TeamLineupReName_Prefab, "UI_Lobby_TeamLineup_RenameLayer_Prefab") \
  X(UI_Lobby_CardDetail_Prefab, "UI_Lobby_CardDetail_Prefab") \
  X(UI_Lobby_CardUpgrade_Prefab, "UI_Lobby_CardUpgrade_Prefab") \
  X(UI_Lobby_CardUpgrade_Award_Layer, "UI_Lobby_CardUpgrade_Award_Prefab") \
  X(UI_Lobby_HeroSkin_Prefab, "UI_Lobby_HeroSkin_Prefab") \
  X(UI_Lobby_Card_BattleType_Dialog_Prefab, "UI_Lobby_Card_BattleType_Dialog_Prefab") \
  X(UI_Lobby_NewArena_StarRewardLayer_Prefab, "UI_Lobby_PVPNew_StarRewardLayer_Prefab") \
  X(UI_Lobby_NewArena_NormalRank_Prefab, "UI_Lobby_PVPNew_NormalRank_Prefab") \
  X(UI_Battle_Star_Prefab, "UI_Battle_Star_Prefab") \
  X(UI_Lobby_Peak_NormalRank_Prefab, "UI_Lobby_Peak_NormalRank_Prefab") \
  X(UI_Lobby_Peak_MainLayer_Prefab, "UI_Lobby_PeakMainLayer_Prefab") \
  X(UI_Lobby_Peak_Buy2_Dialog_Prefab, "UI_Lobby_Peak_Buy2_Dialog_Prefab") \
  X(UI_Lobby_Peak_CardPool_Prefab, "UI_Lobby_Peak_CardPool_Prefab") \
  /* loading, root and tutorial levels */ \
  X(UI_BattleLoadingLayer_Prefab, "UI_BattleLoading_Prefab") \
  X(UI_CommonLoadingLayer_Prefab, "UI_ConnonLoading_Prefab") \
  X(UI_CommonRootLayer, "UI_Common_RootLayer_Prefab") \
  X(UI_Tutorial_Prefab, "UI_Tutorial_Prefab") \
  X(UI_Tutorial_Victory_Prefab, "UI_Tutorial_Victory_Prefab") \
  X(UI_TutorialLevel_FirstCard_Prefab, "UI_TutorialLevel_FirstCard_Prefab") \
  X(UI_TutorialLevel_Prelude_Task_Prefab, "UI_TutorialLevel_Prelude_Task_Prefab") \
  X(UI_TutorialLevel_Reward_Prefab, "UI_TutorialLevel_Reward_Prefab") \
  X(UI_TutorialLevel_Video, "UI_TutorialLevel_Video_Prefab") \
  X(UI_TutorialLevel_Playing_Instrution, "UI_TutorialLevel_Playing_Instrution_Prefab") \
  X(UI_TutorialLevel_Hero_Profile, "UI_TutorialLevel_Hero_Profile_Prefab") \
  X(UI_TutorialLevel_Hero_Profile_1, "UI_TutorialLevel_Hero_Profile_01_Prefab") \
  X(UI_TutorialLevel_Hero_Profile_2, "UI_TutorialLevel_Hero_Profile_02_Prefab") \
  X(UI_TutorialLevel_Equip_Profile, "UI_TutorialLevel_Equip_Profile_Prefab") \
  X(UI_TutorialLevel_Item_Profile, "UI_TutorialLevel_Item_Profile_Prefab") \
  X(UI_Tutorial_ChangeName, "UI_Tutorial_ChangeName_Prefab") \
  /* tips, toasts, details, purchases and account dialogs */ \
  X(UI_Lobby_Tips_Prefab, "UI_Lobby_Tips_Prefab") \
  X(UI_Lobby_AwardTips_Prefab, "UI_Common_AwardTips_Prefab") \
  X(UI_Lobby_CommonToast_Prefab, "UI_Common_Toast_Prefab") \
  X(UI_Common_Item_Tips_Prefab, "UI_Common_Item_Tips_Prefab") \
  X(UI_Lobby_Emotion_Prefab, "UI_Lobby_Emotion_Prefab") \
  X(UI_Lobby_Hero_DetailInfo, "UI_Lobby_Hero_DetailInfo_Prefab") \
  X(UI_Lobby_FlashCard_Layer, "UI_Lobby_FlashCard_Prefab") \
  X(UI_Lobby_Skin_Layer, "UI_Lobby_Skin_Prefab") \
  X(UI_Lobby_Post_Card_Comment, "UI_Lobby_Card_Post_Comment_Prefab") \
  X(UI_Lobby_Item_DetailInfo, "UI_Lobby_Item_DetailInfo_Prefab") \
  X(UI_Lobby_Equip_DetailInfo, "UI_Lobby_Equip_DetailInfo_Prefab") \
  X(UI_Common_VsLayer_Prefab, "UI_Common_VsLayer_Prefab") \
  X(UI_BuyCoins_Prefab, "UI_Lobby_Basic_BuyCoins_Prefab") \
  X(UI_Recharge_Prefab, "UI_Lobby_Basic_Recharge_Prefab") \
  X(UI_BuyOptions_Layer, "UI_Lobby_Basic_Buy_Options_Prefab") \
  X(UI_BuyConfirm_Layer, "UI_Lobby_Shop_Buy_Confirm_Prefab") \
  X(UI_BuySomethingConfirm_Layer, "UI_Lobby_Shop_Something_Buy_Confirm_Prefab") \
  X(UI_MultiItems_BuyConfirm_Layer, "UI_Lobby_Shop_MultiItems_Buy_Confirm_Prefab") \
  X(UI_Card_BuyConfirm_Layer, "UI_Lobby_Shop_Card_Buy_Confirm_Prefab") \
  X(UI_DrawCard_BuyConfirm_Layer, "UI_Lobby_DrawCard_Buy_Confirm_Prefab") \
  X(UI_MyCollecting_Layer, "UI_Lobby_MyCollecting_Prefab") \
  X(UI_BuyWarOrder_Prefab, "UI_BuyWarOrder_Toast_Prefab") \
  X(UI_Sdk_AccountDialog_Prefab, "UI_Sdk_AccountDialog_Prefab") \
  X(UI_Sdk_RuleDialog_Prefab, "UI_Sdk_RuleDialog_Prefab") \
  X(UI_Sdk_AlertDialog_Prefab, "UI_Sdk_AlertDialog_Prefab") \
  X(UI_Sdk_GetMigrationCodeDialog_Prefab, "UI_Sdk_GetMigrationCodeDialog_Prefab") \
  X(UI_Sdk_ConfirmMigrationCodeDialog_Prefab, "UI_Sdk_ConfirmMigrationCodeDialog_Prefab") \
  X(UI_Sdk_AccountLink_Setting_Prefab, "UI_Sdk_AccountLink_Setting_Prefab") \
  X(UI_Sdk_AccountLink_Tips_Prefab, "UI_Sdk_AccountLink_Tips_Prefab")
// clang-format on

namespace Game {

/// The identity of a layer: its resource key and the template that the key stands for. Copies are the same
/// layer type; one made anew from an equal key is another.
class LayerType {
 public:
  // Leaves the pointer null: such a type converts to false, has an empty name and a null id, and
  // equals another default-made one. Path still passes that empty name on to the lookup, so test
  // the type as a bool first where there may be no layer.
  LayerType() = default;
  // Allocates a new string and with it a new identity, even when a registered type has the same
  // text: LayerType("UI_Login_LoginLayer_Prefab") does not equal LoginLayer, though SameName is
  // true for the two. Make such a type once, keep it in a constant and hand out copies. Explicit,
  // so that a plain string does not turn silently into a type that equals no existing one.
  explicit LayerType(std::string name);

  /// The resource key; the layer's scene object is named so.
  const std::string& Name() const;
  /// Asset path of the template, from the resource table as it stands now; empty for an unknown key.
  std::string Path() const;
  // Runs the whole path lookup, so it costs as much as Path. If the lookup gives "a/b" for
  // LoginLayer, the text is "path : a/b name : UI_Login_LoginLayer_Prefab".
  std::string ToString() const;

  // Compares the two addresses. StarReward and UI_Lobby_NewArena_StarRewardLayer_Prefab share the
  // key "UI_Lobby_PVPNew_StarRewardLayer_Prefab", yet each was built by its own constructor call
  // and holds its own string, so this is false for them while SameName is true. Comparing text
  // here would merge such pairs and no longer agree with Id.
  bool operator==(const LayerType& other) const { return name_ == other.name_; }
  // Also matches types built separately from one key. Their scene objects bear the same name too,
  // so a name alone does not tell which of the types an object was made for. A default-made type
  // may stand on either side, as Name answers for it with an empty string.
  bool SameName(const LayerType& other) const { return Name() == other.Name(); }
  // Tells only that a key was given, not that it is known: a type with an unknown key is true and
  // still has an empty path. Explicit, because an implicit conversion would let two types be
  // compared with less-than, as the numbers 0 and 1.
  explicit operator bool() const { return name_ != nullptr; }
  // The address of the shared key string: the same for two types exactly when operator== is true.
  // The type has no ordering of its own, so a sorted map such as the layer manager's cache goes by
  // this address. The pointer owns nothing. For a type made outside the registry, keep a copy as
  // long as its id is in use; once the last copy is gone, a new string may get the same address.
  const void* Id() const { return name_.get(); }

  /// Finds the asset path of a resource key in place of the packed assets; tests use it.
  inline static std::function<std::string(std::string_view key)> ResolveKey;

  /// The whole registry, in its order.
  static const std::vector<const LayerType*>& All();

// X(LoginLayer, "UI_Login_LoginLayer_Prefab") becomes "static const LayerType LoginLayer;" here,
// and the key waits for the source file's own X. Only a declaration is possible at this point: the
// class is still incomplete, so a member of its own type cannot be built inline. A new list entry
// is thus declared, defined and registered in one step, while a constant written by hand needs its
// own definition and is missing from All.
#define X(name, key) static const LayerType name;
  // Entry names become members, so they must differ from each other and from the methods and
  // constants of this class, or the build fails. Keys are not checked: two entries with one key
  // give two layer types. The constants are built at program start in list order, but nothing
  // orders them before the static initialisers of other source files, which therefore must not
  // read a type's key. Taking a constant's address, as All does, works even then.
  GAME_LAYER_TYPES(X)
#undef X

  // Resource keys of sub-views, which are no layers.
  static constexpr std::string_view Prefix = "Assets/";
  // With the prefix above, one of the two ends of an asset path, not a key. The slash and the dot
  // are included: around "ui/a" they give "Assets/ui/a.prefab". Path adds neither and returns what
  // the lookup gives.
  static constexpr std::string_view Suffix = ".prefab";
  // From here on the constants are text fixed at compile time, so static initialisers anywhere may
  // read them. They have no id, do not appear in All and do not convert to a LayerType by
  // themselves; that takes an explicit std::string and the explicit constructor, and makes a new
  // identity each time.
  static constexpr std::string_view UIBattleTrialModeView = "UI_Battle_TrialMode_View";
  static constexpr std::string_view LobbyMainBatterPassLayer = "UI_MainUI_BattlePass_Prefab";
  static constexpr std::string_view LobbyMainStarRewardLayer = "UI_MianUI_StarReward_Prefab";
  static constexpr std::string_view LobbyMainAchieveTaskLayer = "UI_MianUI_AchieveTask_Prefab";
  static constexpr std::string_view ProfileRecentRecord = "UI_Profile_RecentRecordPanel_Prefab";
  static constexpr std::string_view ProfileInfoLayer = "UI_Profile_InfoPanel_Prefab";
  static constexpr std::string_view ProfileCardRecordLayer = "UI_Profile_CardRecordPanel_Prefab";
  static constexpr std::string_view ProfileCareerDataLayer = "UI_Profile_DataPanel_Prefab";
  static constexpr std::string_view ProfileBattleRecord = "UI_Profile_BattleRecordPanel_Prefab";
  static constexpr std::string_view SignLayer = "UIActive_Sign_Prefab";
  static constexpr std::string_view SignLayer2 = "UIActive_Sign2_Prefab";
  static constexpr std::string_view Magiclimbec = "UIActive_MagicLimbec_Prefab";
  static constexpr std::string_view CommonActiviy = "UIActive_Common_Prefab";
  static constexpr std::string_view BattlePassLayer = "UI_Lobby_BattlePass_Prefab";
  // This and PeakLayer hold the same key, so both stand for one template and the two constants
  // compare equal. Code that must tell them apart needs another mark than the key.
  static constexpr std::string_view ArenaLayer = "UI_Lobby_Peak_Prefab";
  static constexpr std::string_view PeakLayer = "UI_Lobby_Peak_Prefab";
  static constexpr std::string_view AchieveLayer = "UI_Lobby_Achieve_Prefab";
  // Keys have no common ending: this one stops at _View, MatchLevelLayer and TimeLineupLayer have
  // neither _View nor _Prefab, and UI_Lobby_Followers_View is a constant whose key ends in
  // _Prefab. Use the constant's value rather than building a key from its name. Suffix does not
  // help either: it is ".prefab" with a dot, for file paths.
  static constexpr std::string_view UI_Lobby_VicOrDef_ViewLayer = "UI_Lobby_VicOrDef_View";
  static constexpr std::string_view MatchLevelLayer = "MatchLevelInfo";
  static constexpr std::string_view TimeLineupLayer = "UI_Lobby_TeamLineup";
  static constexpr std::string_view FriendSeach = "UI_Lobby_Friend_Search_Prefab";
  // The key contains a hyphen, which a C++ identifier cannot, so a constant's name cannot always
  // repeat its key. AddCallupLayer in the list above is such a case as well.
  static constexpr std::string_view FriendCallup = "UI_Lobby_Friend_Call-up_Prefab";
  static constexpr std::string_view UI_Lobby_Followers_View = "UI_Lobby_Followers_Prefab";
  static constexpr std::string_view UI_Lobby_Fans_View = "UI_Lobby_Fans_Prefab";
  static constexpr std::string_view UI_Lobby_Challengers_View = "UI_Lobby_Challengers_Prefab";
  static constexpr std::string_view UI_Lobby_Visitors_View = "UI_Lobby_Visitors_Prefab";
  static constexpr std::string_view UI_Lobby_Socail_Search_Layer = "UI_Lobby_Social_Search_Prefab";
  // The same text as the key of MomentsLayer, so MomentsLayer.Name() compares equal to it. Calls
  // that want a LayerType still need the registered constant.
  static constexpr std::string_view UI_Lobby_Moments_View = "UI_Lobby_FriendGroup_Moments_Prefab";
  static constexpr std::string_view UI_Lobby_OfficialCircle_View =
      "UI_Lobby_FriendGroup_OfficialCircle_Prefab";
  static constexpr std::string_view UI_Lobby_Moments_WorldChannel_View =
      "UI_Lobby_Moments_WorldChannel_Prefab";
  static constexpr std::string_view UI_Lobby_Moments_Mine_View = "UI_Lobby_Moments_Mine_Prefab";
  // The keys of the tutorial pieces from here on end in _Item, even where the constant's own name
  // does not, as with the two ending in ArrowTextCompositeField. Search the assets by the key, not
  // by the constant's name.
  static constexpr std::string_view TutorialTextFieldItem = "UI_Tutorial_ColoredTextField_Item";
  static constexpr std::string_view TutorialArrowStyle1TextFieldItem =
      "UI_Tutorial_ArrowStyle1TextField_Item";
  static constexpr std::string_view TutorialArrowStyle2TextFieldItem =
      "UI_Tutorial_ArrowStyle2TextField_Item";
  static constexpr std::string_view TutorialEmotionFieldItem = "UI_Tutorial_EmotionField_Item";
  static constexpr std::string_view TutorialMultiTextCompositeFieldItem =
      "UI_Tutorial_MultiTextCompositeField_Item";
  static constexpr std::string_view Tutorial2DDecoratedTextCompositeFieldItem =
      "UI_Tutorial_2DDecoratedTextCompositeField_Item";
  static constexpr std::string_view Tutorial2DDecoratedEmotionCompositeFieldItem =
      "UI_Tutorial_2DDecoratedEmotionCompositeField_Item";
  static constexpr std::string_view Tutorial3DDecoratedEmotionCompositeFieldItem =
      "UI_Tutorial_3DDecoratedEmotionCompositeField_Item";
  static constexpr std::string_view Tutorial2DDecoratedEmotionArrowTextCompositeField =
      "UI_Tutorial_2DDecoratedEmotionArrowTextCompositeField_Item";
  static constexpr std::string_view Tutorial3DDecoratedEmotionArrowTextCompositeField =
      "UI_Tutorial_3DDecoratedEmotionArrowTextCompositeField_Item";
  static constexpr std::string_view TutorialMixedDecoratedEmotionTextCompositeFieldItem =
      "UI_Tutorial_MixedDecoratedEmotionTextCompositeField_Item";
  static constexpr std::string_view UI_Lobby_Hero_Info_View = "UI_Lobby_Hero_Info_View";
  static constexpr std::string_view UI_Lobby_Hero_Story_View = "UI_Lobby_Hero_Story_View";
  static constexpr std::string_view UI_Lobby_Hero_Voice_View = "UI_Lobby_Hero_Voice_View";
  static constexpr std::string_view UI_Lobby_Rank_View = "UI_Lobby_Rank_View";
  static constexpr std::string_view UI_Lobby_Card_Comments_View = "UI_Lobby_Card_Comments_View";
  static constexpr std::string_view UI_Lobby_Item_Info_View = "UI_Lobby_Item_Info_View";
  static constexpr std::string_view UI_Lobby_Equip_Info_View = "UI_Lobby_Equip_Info_View";
  // The number is fixed text within the key: x10 and x1 are two separate keys, and none is put
  // together from a count. A further size needs its own constant.
  static constexpr std::string_view UI_Lobby_DrawCard_View = "UI_Lobby_DrawCard_x10_ItemVFX";
  static constexpr std::string_view UI_Lobby_DrawCard_Single_View = "UI_Lobby_DrawCard_x1_ItemVFX";

 private:
  // Shared so that a copy costs no new string and keeps the address on which operator== and Id
  // rely. The text is const because a change would rename every copy at once. Name returns a
  // reference into this string, which lasts only while some copy of the type does; do not keep it
  // from a temporary type that is the sole owner. Null in a default-made type and in one that was
  // moved from.
  std::shared_ptr<const std::string> name_;
};

}  // namespace Game
