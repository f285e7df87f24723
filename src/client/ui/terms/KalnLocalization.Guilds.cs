using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static partial class Guilds
    {
        public static void MaxLevelReached(Localize label) => label.Show("UI/GuildsScreen_Max_Level_Reached");
        public const string MemberActionNoPermissionTooltip = "UI/GuildsScreen_DetailsMemberEditPopup_Action_NoPermission_Tooltip";
        public const string PromoteActionYourselfFlyout = "UI/GuildsScreen_DetailsMemberEditPopup_PromoteButton_No_Yourself";
        public const string DemoteActionYourselfFlyout = "UI/GuildsScreen_DetailsMemberEditPopup_DemoteButton_No_Yourself";
        public const string KickoutActionYourselfFlyout = "UI/GuildsScreen_DetailsMemberEditPopup_KickOutButton_No_Yourself";
        public static void DetailsMemberEditPopupPromoteButtonNoRoleTitle(Localize label) => label.Show("UI/GuildsScreen_DetailsMemberEditPopup_PromoteButton_NoRole_Title");
        public static void DetailsMemberEditPopupDemoteButtonNoRoleTitle(Localize label) => label.Show("UI/GuildsScreen_DetailsMemberEditPopup_DemoteButton_NoRole_Title");
        public static void GuildMissions_InfoPopup_Tooltip_ParticipationBracket(Localize label) => label.Show("UI/GuildMissions_InfoPopup_Tooltip_ParticipationBracket");
        public const string LoadingGuildTitle = "UI/Guilds_LoadingGuildInfo_Popup_Title";
        public static string GuildMemberRoleLocaString(GuildMemberRole role) =>
            Enum.IsDefined(role) ? $"UI/Guilds_Roles_{role}" : throw new ArgumentOutOfRangeException(nameof(role));
        public static void GuildMemberRole(Localize label, GuildMemberRole role) => label.Show(GuildMemberRoleLocaString(role));
        public static void GuildMemberRolePermissions(Localize label, GuildMemberRole role) => label.Show(GuildMemberRoleLocaString(role) + "_Permissions");
        public static void LockedText(Localize label, Level minPowerLevel) =>
            label.Show("UI/GuildScreen_Locked_Message_Text", ("POWER_LEVEL", minPowerLevel));
        public static void DetailsMemberEditPopupPromoteButtonTitle(Localize label, GuildMemberRole role) =>
            label.Show("UI/GuildsScreen_DetailsMemberEditPopup_PromoteButton_Title", ("ROLE", GuildMemberRoleLocaString(role)));
        public static void DetailsMemberEditPopupDemoteButtonTitle(Localize label, GuildMemberRole role) =>
            label.Show("UI/GuildsScreen_DetailsMemberEditPopup_DemoteButton_Title", ("ROLE", GuildMemberRoleLocaString(role)));
        public static string NotInGuildPlayerName() => HudTexts.Get("UI/Guilds_NotInGuild");
        public static void GuildXpReward(Localize label, int amount) => label.Show("UI/GuildMissions_Widget_Reward_XP", ("REWARD_AMOUNT", amount));

        public static partial class Chat
        {
            public const string Offline = "UI/GuildsScreen_Chat_Offline_Text";
            public static void GuildSystemChatMsgGuildLevelUp(Localize label, Level newGuildLevel) =>
                label.Show("UI/Guilds_Event_Msg_GuildLevelUp", ("NEW_LEVEL", newGuildLevel));

            public static partial class Replay
            {
                public const string Fetching_InProgress = "UI/GuildScreen_Replay_Fetching_InProgress";
                public const string Fetching_Error = "UI/GuildScreen_Replay_Fetching_Error";
                public static void UnplayableText(Localize label, bool replayIsOlder) =>
                    label.Show(replayIsOlder ? "UI/GuildScreen_Chat_Replay_OlderVersion" : "UI/GuildScreen_Chat_Replay_NewserVersion");
            }

            public static partial class ChatGiftingRequestWidget
            {
                public static void Title(Localize label) => label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_Title");
                public static void NoDonationIsMine(Localize label) => label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_NoDonation_IsMine");
                public static void NoDonationIsFulfilled(Localize label) => label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_NoDonation_IsFulfilled");
                public static void ReceivedProgress(Localize label, int requestedAmount, int receivedAmount) =>
                    label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_ReceivedProgress", ("REQUESTED_AMOUNT", requestedAmount), ("RECEIVED_AMOUNT", receivedAmount));
                public static void OwnedAmount(Localize label, int amount) =>
                    label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_OwnedAmount", ("OWNED_AMOUNT", amount));
                public static void CompletedTile(Localize label, string upgradeId, int receivedAmount) =>
                    label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_CompletedTitle", ("RECEIVED_AMOUNT", receivedAmount), ("UPGRADE_NAME", Translate(Upgrades.UpgradeNameTerm(upgradeId))));
                public static void NoDonationNoResource(Localize label, string upgradeId) =>
                    label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_NoDonation_NoResource", ("UPGRADE_NAME", Upgrades.UpgradeNameTerm(upgradeId)));
            }

            public static partial class ChatDescriptionEditedWidget
            {
                public static void Title(Localize label, string playerName, GuildMemberRole role) =>
                    label.Show("UI/GuildsScreen_Chat_ChatDescriptionEditedWidget_Title", ("PLAYER_NAME", playerName), ("ROLE", Guilds.GuildMemberRoleLocaString(role)));
                public static void Description(Localize label, string description) =>
                    label.Show("UI/GuildsScreen_Chat_ChatDescriptionEditedWidget_Description", ("DESCRIPTION", description));
            }
        }

        public static partial class GotKickedOutPopup
        {
            public static void Title(Localize label) => label.Show("UI/GuildsScreen_GotKickedOutPopup_Title");
            public static void Description(Localize label) => label.Show("UI/GuildsScreen_GotKickedOutPopup_Description");
            public static void ButtonTitle(Localize label) => label.Show("UI/GuildsScreen_GotKickedOutPopup_ButtonTitle");
        }

        public static partial class GuildCommunityRewardsPopup
        {
            public static void GuildsRewardsFlyout_nofavor(Localize label) => label.Show("UI/GuildsRewardsFlyout_nofavor");
            public static void GuildsRewardsFlyout_ClaimAll(Localize label) => label.Show("UI/GuildsRewardsFlyout_ClaimAll");
            public static void Today(Localize label) => label.Show("UI/GuildCommunityRewardsPopup_Today");
            public static void SingleTimeReward(Localize label) => label.Show("UI/GuildCommunityRewardsPopup_SingleTimeReward");
            public static void SubscriptionReward(Localize label, int day, int totalAmountOfDays) =>
                label.Show("UI/GuildCommunityRewardsPopup_SubscriptionReward", ("DAY", day), ("TOTAL_DAYS", totalAmountOfDays));
            public static void RewardAmount(Localize label, int amount) => label.Show("UI/GuildCommunityRewardsPopup_RewardAmount", ("REWARD_AMOUNT", amount));
            public static void Offer(Localize label, string offerTitleKey) =>
                label.Show("UI/GuildCommunityRewardsPopup_PurchasedOffer", ("OFFER_NAME", offerTitleKey));
        }

        public static partial class GuildDetailsPopup
        {
            public const string JoiningLoadingTerm = "UI/GuildsScreen_DetailsPopup_Join_Loading_Text";
            public const string JoiningServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Join_ServerError_Text";
            public const string LoadingMembersErrorTerm = "UI/GuildsScreen_DetailsPopup_LoadingMember_ServerError_Text";
            public const string LeavingLoadingTerm = "UI/GuildsScreen_DetailsPopup_Leave_Loading_Text";
            public const string LeavingServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Leave_ServerError_Text";
            public const string LeavingLeaderNotLastErrorTerm = "UI/GuildsScreen_DetailsPopup_Leave_LeaderLeaveError_Text";
            public const string EditingLoadingTerm = "UI/GuildsScreen_DetailsPopup_Edit_Loading_Text";
            public const string EditingServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Edit_ServerError_Text";
            public const string KickingLoadingTerm = "UI/GuildsScreen_DetailsPopup_Kicking_Loading_Text";
            public const string KickingServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Kicking_ServerError_Text";
            public const string PromotingLoadingTerm = "UI/GuildsScreen_DetailsPopup_Promoting_Loading_Text";
            public const string PromotingServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Promoting_ServerError_Text";
            public const string DemotingLoadingTerm = "UI/GuildsScreen_DetailsPopup_Demoting_Loading_Text";
            public const string DemotingServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Demoting_ServerError_Text";
            public static void CantJoinPowerLevel(Localize label, int requirePowerLevel) =>
                label.Show("UI/GuildsScreen_DetailsPopup_JoinButton_NotUnlocked", ("POWER_LEVEL", requirePowerLevel));
        }

        public static partial class CreatePopup
        {
            public static void NameDescriptionInfo(Localize label) => label.Show("UI/GuildsScreen_Create_GuildName_Description_Text");
            public static void NameLastTimeChange(Localize label) => label.Show("UI/GuildsScreen_Edit_GuildName_Description_last_time_Text");
            public static void NoMoreNameChangesLeftInfo(Localize label) => label.Show("UI/GuildsScreen_Create_GuildName_NoMoreChangesLeft_Text");
            public const string CreatingLoadingTerm = "UI/GuildsScreen_Create_Loading_Text";
            public const string CreatingServerErrorTerm = "UI/GuildsScreen_Create_ServerError_Text";
            public static void NameTooShortOrLongInfo(Localize label, int minChars, int maxChars) =>
                label.Show("UI/GuildsScreen_Create_GuildName_TooShortOrLong_Text", ("MIN_CHARS", minChars), ("MAX_CHARS", maxChars));
        }

        public static partial class KickOutMemberPopup
        {
            public static void Title(Localize label) => label.Show("UI/Guilds_KickOutMemberPopup_Title");
            public static void ConfirmButtonTitle(Localize label) => label.Show("UI/Guilds_KickOutMemberPopup_ConfirmButtonTitle");
            public static void CancelButtonTitle(Localize label) => label.Show("UI/Guilds_KickOutMemberPopup_CancelButtonTitle");
            public static void Description(Localize label, string playerName, string guildName) =>
                label.Show("UI/Guilds_KickOutMemberPopup_Description", ("PLAYER_NAME", playerName), ("GUILD_NAME", guildName));
        }

        public static partial class PromoteMemberPopup
        {
            public static void Title(Localize label) => label.Show("UI/Guilds_PromoteMemberPopup_Title");
            public static void CoLeaderWarning(Localize label) => label.Show("UI/Guilds_PromoteMemberPopup_CoLeaderPromotionWarning");
            public static void ConfirmButtonTitle(Localize label) => label.Show("UI/Guilds_PromoteMemberPopup_ConfirmButtonTitle");
            public static void AreYouSure(Localize label, string playerName, GuildMemberRole newRole) =>
                label.Show("UI/Guilds_PromoteMemberPopup_Description", ("PLAYER_NAME", playerName), ("ROLE", Guilds.GuildMemberRoleLocaString(newRole)));
            public static void ARoleCan(Localize label, GuildMemberRole newRole) =>
                label.Show("UI/Guilds_DemotePromoteMemberPopup_ARoleCan", ("ROLE", Guilds.GuildMemberRoleLocaString(newRole)));
            public static void Permissions(Localize label, GuildMemberRole newRole) => Guilds.GuildMemberRolePermissions(label, newRole);
        }

        public static partial class DemoteMemberPopup
        {
            public static void Title(Localize label) => label.Show("UI/Guilds_DemoteMemberPopup_Title");
            public static void ConfirmButtonTitle(Localize label) => label.Show("UI/Guilds_DemoteMemberPopup_ConfirmButtonTitle");
            public static void AreYouSure(Localize label, string playerName, GuildMemberRole newRole) =>
                label.Show("UI/Guilds_DemoteMemberPopup_Description", ("PLAYER_NAME", playerName), ("ROLE", Guilds.GuildMemberRoleLocaString(newRole)));
            public static void ARoleCan(Localize label, GuildMemberRole newRole) =>
                label.Show("UI/Guilds_DemotePromoteMemberPopup_ARoleCan", ("ROLE", Guilds.GuildMemberRoleLocaString(newRole)));
            public static void Permissions(Localize label, GuildMemberRole newRole) => Guilds.GuildMemberRolePermissions(label, newRole);
        }

        public static partial class LeaveGuildPopup
        {
            public static void Title(Localize label) => label.Show("UI/Guilds_LeaveGuildPopup_Title");
            public static void Description2ForLeader(Localize label) => label.Show("UI/Guilds_LeaveGuildPopup_Description_Leader");
            public static void Description2ForLast(Localize label) => label.Show("UI/Guilds_LeaveGuildPopup_Description_Last");
            public static void ConfirmButtonTitle(Localize label) => label.Show("UI/Guilds_LeaveGuildPopup_ConfirmButtonTitle");
            public static void CancelButtonTitle(Localize label) => label.Show("UI/Guilds_LeaveGuildPopup_CancelButtonTitle");
            public static void Description(Localize label, string guildName) => label.Show("UI/Guilds_LeaveGuildPopup_Description", ("GUILD_NAME", guildName));
        }

        public static partial class GuildGiftsReceivedPopup
        {
            public static void UpgradeReceived(Localize label, string upgradeId, int amount) =>
                label.Show("UI/GuildsScreen_GiftsReceivedPopup_UpgradeReceived", ("AMOUNT", amount), ("UPGRADE_NAME", Upgrades.UpgradeNameTerm(upgradeId)));
        }

        public static partial class GuildLevelInspectPopup
        {
            public static void LevelTitle(Localize label, int level) => label.Show("UI/GuildLevelInspectPopup_Level_Title_Amount", ("LEVEL", level));
            public static void ImprovementInfo(Localize label, GuildImprovementType improvementType) =>
                label.Show($"UI/GuildLevelInspectPopup_Improvement_Info_{improvementType}");
        }
    }
}
