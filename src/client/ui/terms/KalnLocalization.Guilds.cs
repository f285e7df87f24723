/*
 * Supplies the guild screens, popups and chat with localized text, in three forms. Most methods
 * take a Localize label and call Show on it with a key and named parameters. The constants and
 * GuildMemberRoleLocaString give only a key, which the receiver still has to translate. A few
 * methods return finished text for places that need a string, by fetching a translation and
 * filling in its values. Names, tags and descriptions written by players go through PlayerText.Of
 * before they are inserted, while role, upgrade and unit names are passed as keys. Nested classes
 * group the texts by popup or widget and keep no state.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class Guilds
    {
        public static void MaxLevelReached(Localize label) => label.Show("UI/GuildsScreen_Max_Level_Reached");
        /// <summary>
        /// This and the next three constants are bare keys, not text. Each has to be translated or
        /// given to a label before a player sees it.
        /// </summary>
        public const string MemberActionNoPermissionTooltip = "UI/GuildsScreen_DetailsMemberEditPopup_Action_NoPermission_Tooltip";
        public const string PromoteActionYourselfFlyout = "UI/GuildsScreen_DetailsMemberEditPopup_PromoteButton_No_Yourself";
        public const string DemoteActionYourselfFlyout = "UI/GuildsScreen_DetailsMemberEditPopup_DemoteButton_No_Yourself";
        public const string KickoutActionYourselfFlyout = "UI/GuildsScreen_DetailsMemberEditPopup_KickOutButton_No_Yourself";
        /// <summary>
        /// Takes no role because this title is for the case without a role to promote to;
        /// DetailsMemberEditPopupPromoteButtonTitle is the variant that names one. The demote pair
        /// is split in the same way.
        /// </summary>
        public static void DetailsMemberEditPopupPromoteButtonNoRoleTitle(Localize label) => label.Show("UI/GuildsScreen_DetailsMemberEditPopup_PromoteButton_NoRole_Title");
        public static void DetailsMemberEditPopupDemoteButtonNoRoleTitle(Localize label) => label.Show("UI/GuildsScreen_DetailsMemberEditPopup_DemoteButton_NoRole_Title");
        public static void GuildsInfoTooltip(Localize label) => label.Show("UI/Guilds_Info");
        public static void GuildMissions_InfoPopup_Tooltip_ParticipationBracket(Localize label) => label.Show("UI/GuildMissions_InfoPopup_Tooltip_ParticipationBracket");
        /// <summary>
        /// The key is a lookup string and must match the localization data letter for letter, so it
        /// can't be changed here alone, even where it differs from the method name.
        /// </summary>
        public static void GUildMissions_InfoPopup_RewardInfo_Eligible(Localize label) => label.Show("UI/GuildMissions_InfoPopup_RewardInfo_Elligibility");
        public static void GUildMissions_InfoPopup_RewardInfo_Locked(Localize label) => label.Show("UI/GuildMissions_InfoPopup_RewardInfo_Guildhopping");
        public const string LoadingGuildTitle = "UI/Guilds_LoadingGuildInfo_Popup_Title";
        /// <summary>
        /// Builds the key from the enum member's name, so renaming a role also changes the key that
        /// is looked up. A number outside the enum would otherwise be formatted as digits and give
        /// a key such as UI/Guilds_Roles_99; the check turns that into an exception. The methods
        /// below that name a role all go through here and can throw in the same way.
        /// </summary>
        public static string GuildMemberRoleLocaString(GuildMemberRole role) =>
            Enum.IsDefined(role) ? $"UI/Guilds_Roles_{role}" : throw new ArgumentOutOfRangeException(nameof(role));
        public static void GuildMemberRole(Localize label, GuildMemberRole role) => label.Show(GuildMemberRoleLocaString(role));
        /// <summary>
        /// Extends the role's own key, so each role needs two terms: UI/Guilds_Roles_ plus its
        /// name, and the same key ending in _Permissions. The promote and demote popups both reuse
        /// this method.
        /// </summary>
        public static void GuildMemberRolePermissions(Localize label, GuildMemberRole role) => label.Show(GuildMemberRoleLocaString(role) + "_Permissions");
        /// <summary>
        /// The tag is what a player typed into the search, so it is wrapped as player text and not
        /// passed as a key.
        /// </summary>
        public static void SearchNoGuildWithTagFound(Localize label, string tag) => label.Show("UI/Guilds_Search_TagNotFound", ("TAG", PlayerText.Of(tag)));
        public static void LockedText(Localize label, Level minPowerLevel) =>
            label.Show("UI/GuildScreen_Locked_Message_Text", ("POWER_LEVEL", minPowerLevel));
        /// <summary>
        /// ROLE receives the role's key rather than its translated name, because a label translates
        /// its parameter values by itself.
        /// </summary>
        public static void DetailsMemberEditPopupPromoteButtonTitle(Localize label, GuildMemberRole role) =>
            label.Show("UI/GuildsScreen_DetailsMemberEditPopup_PromoteButton_Title", ("ROLE", GuildMemberRoleLocaString(role)));
        public static void DetailsMemberEditPopupDemoteButtonTitle(Localize label, GuildMemberRole role) =>
            label.Show("UI/GuildsScreen_DetailsMemberEditPopup_DemoteButton_Title", ("ROLE", GuildMemberRoleLocaString(role)));
        /// <summary>
        /// Returns translated text instead of filling a label, so it can stand where a player's
        /// name is expected as a string. NotAMemberPlayerName works alike with a different key.
        /// </summary>
        public static string NotInGuildPlayerName() => HudTexts.Get("UI/Guilds_NotInGuild");
        public static string NotAMemberPlayerName() => HudTexts.Get("UI/Generic_NotGuildMember_Text");
        public static void GuildXpReward(Localize label, int amount) => label.Show("UI/GuildMissions_Widget_Reward_XP", ("REWARD_AMOUNT", amount));

        /// <summary>
        /// Fills two labels in one call so that the title and the description of the tooltip stay a
        /// matching pair.
        /// </summary>
        public static void GuildQuests_Widget_Tooltip_Personal_Reward_Locked(Localize title, Localize description)
        {
            title.Show("UI/GuildMissions_Widget_Tooltip_Personal_Reward_Locked");
            description.Show("UI/GuildMissions_Widget_Tooltip_Personal_Reward_Locked_Description");
        }

        public static class Chat
        {
            public const string Offline = "UI/GuildsScreen_Chat_Offline_Text";
            /// <summary>
            /// The level is passed as a Level value, not as an int, unlike LevelTitle in
            /// GuildLevelInspectPopup.
            /// </summary>
            public static void GuildSystemChatMsgGuildLevelUp(Localize label, Level newGuildLevel) =>
                label.Show("UI/Guilds_Event_Msg_GuildLevelUp", ("NEW_LEVEL", newGuildLevel));

            public static class Replay
            {
                /// <summary>
                /// These two are keys for the states of fetching a replay; they carry no parameters
                /// and are translated by whoever displays them.
                /// </summary>
                public const string Fetching_InProgress = "UI/GuildScreen_Replay_Fetching_InProgress";
                public const string Fetching_Error = "UI/GuildScreen_Replay_Fetching_Error";
                /// <summary>
                /// The caller has already found that the replay can't be played, so there is no
                /// text for a matching version: true picks the older version message and false the
                /// newer one.
                /// </summary>
                public static void UnplayableText(Localize label, bool replayIsOlder) =>
                    label.Show(replayIsOlder ? "UI/GuildScreen_Chat_Replay_OlderVersion" : "UI/GuildScreen_Chat_Replay_NewserVersion");

                public static void Title(Localize label, GameMode gameMode)
                {
                    // The label is prepared before Show hands it the GAME_MODE parameter;
                    // ImprovementValue keeps the same order.
                    FixParametersNotBeingReplaced(label);
                    // The mode is given as a key from Ui.QuestGameModeTerm, and the label turns it
                    // into words when it fills the title.
                    label.Show("UI/GuildScreen_Chat_Replay_Title", ("GAME_MODE", Ui.QuestGameModeTerm(gameMode)));
                }
            }

            /// <summary>
            /// Texts for a chat entry in which a member asks for upgrades and others donate them.
            /// The methods don't look at the request's state; the caller picks the one that fits,
            /// for instance among the three reasons why no donation is possible.
            /// </summary>
            public static class ChatGiftingRequestWidget
            {
                public static void Title(Localize label) => label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_Title");
                /// <summary>
                /// The two names are treated differently: the upgrade is a known item and goes in
                /// as a key, while the player's name is free text and is wrapped by PlayerText.Of.
                /// </summary>
                public static void Thanks(Localize label, string upgradeId, string playerName) =>
                    label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_Thanks", ("UPGRADE_NAME", Upgrades.UpgradeNameTerm(upgradeId)), ("PLAYER_NAME", PlayerText.Of(playerName)));
                public static void NoDonationIsMine(Localize label) => label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_NoDonation_IsMine");
                public static void NoDonationIsFulfilled(Localize label) => label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_NoDonation_IsFulfilled");
                /// <summary>
                /// Both counts are inserted as given, without a limit or a comparison. With 10
                /// requested and 4 received, REQUESTED_AMOUNT is 10 and RECEIVED_AMOUNT is 4. As
                /// both arguments are ints, swapping them in a call compiles without complaint.
                /// </summary>
                public static void ReceivedProgress(Localize label, int requestedAmount, int receivedAmount) =>
                    label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_ReceivedProgress", ("REQUESTED_AMOUNT", requestedAmount), ("RECEIVED_AMOUNT", receivedAmount));
                public static void OwnedAmount(Localize label, int amount) =>
                    label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_OwnedAmount", ("OWNED_AMOUNT", amount));
                /// <summary>
                /// Here the upgrade name is translated before it is passed, so the label receives
                /// words, whereas Thanks and NoDonationNoResource pass the key.
                /// </summary>
                public static void CompletedTile(Localize label, string upgradeId, int receivedAmount) =>
                    label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_CompletedTitle", ("RECEIVED_AMOUNT", receivedAmount), ("UPGRADE_NAME", Translate(Upgrades.UpgradeNameTerm(upgradeId))));
                public static void NoDonationNoResource(Localize label, string upgradeId) =>
                    label.Show("UI/GuildsScreen_Chat_ChatGiftingRequestWidget_NoDonation_NoResource", ("UPGRADE_NAME", Upgrades.UpgradeNameTerm(upgradeId)));
            }

            public static class ChatDescriptionEditedWidget
            {
                /// <summary>
                /// The role is turned into a key by the shared method, so an undefined role throws
                /// before the label is touched.
                /// </summary>
                public static void Title(Localize label, string playerName, GuildMemberRole role) =>
                    label.Show("UI/GuildsScreen_Chat_ChatDescriptionEditedWidget_Title", ("PLAYER_NAME", PlayerText.Of(playerName)), ("ROLE", Guilds.GuildMemberRoleLocaString(role)));
                /// <summary>
                /// The description is text written by a player, so it enters as a parameter of a
                /// fixed term and is never used as a key itself.
                /// </summary>
                public static void Description(Localize label, string description) =>
                    label.Show("UI/GuildsScreen_Chat_ChatDescriptionEditedWidget_Description", ("DESCRIPTION", PlayerText.Of(description)));
            }

            /// <returns>The text of a chat message; empty for events that the chat does not show.</returns>
            public static string GuildSystemChatMsgLocaString(GuildEventType eventType, string sourcePlayerName, string targetPlayerName)
            {
                // Maps the event to the last part of its key. The mapping is written out because
                // several names differ: Replay becomes FailedReplay, SuspensionKick becomes
                // KickAfterBan and InactiveLeader becomes AutomaticLeaderPromotion. An event type
                // that is not listed gives null, so a new type stays invisible in the chat until
                // it gets a line here and a term.
                var message = eventType switch
                {
                    GuildEventType.FailedChatMessage => "FailedMessage", GuildEventType.Replay => "FailedReplay", GuildEventType.Join => "Join", GuildEventType.Leave => "Leave",
                    GuildEventType.Kick => "Kick", GuildEventType.InactiveLeader => "AutomaticLeaderPromotion", GuildEventType.SuspensionKick => "KickAfterBan", _ => null,
                };
                // The values are handed over by position, not by name: the source player comes
                // first and the target second. Swapping them would, in a kick message, exchange
                // the one who kicks and the one who is kicked. Kick, for example, uses the key
                // UI/Guilds_Event_Msg_Kick.
                return message == null ? "" : Replace(GetTranslatedString($"UI/Guilds_Event_Msg_{message}"), PlayerText.Of(sourcePlayerName), PlayerText.Of(targetPlayerName)) ?? "";
            }

            public static void GuildSystemChatMsgGuildBoss(
                Localize label, GuildBossEncounterType guildBossEncounterType, string sourcePlayerName, string bossUnitId, Rarity rarity, EncounterIndex encounterIndex, string bossType)
            {
                // Decides both the sentence and the source of the name. For a boss the name comes
                // from bossUnitId, and bossType and encounterIndex are ignored. Otherwise the name
                // comes from those two and bossUnitId is ignored.
                var isBoss = guildBossEncounterType == GuildBossEncounterType.Boss;
                // The parameter names are the same for a killed boss and a destroyed crystal, so
                // both translations can use PLAYER_NAME, BOSS_NAME and RARITY. The boss and rarity
                // values are keys; only the player's name is literal text.
                label.Show(
                    isBoss ? "UI/Guilds_Event_Msg_GuildBossKilled" : guildBossEncounterType == GuildBossEncounterType.Crystal ? "UI/Guilds_Event_Msg_GuildBossCrystalKilled" : null, ("PLAYER_NAME", PlayerText.Of(sourcePlayerName)),
                    ("BOSS_NAME", isBoss ? Units.UnitNameTerm(bossUnitId) : Ui.GuildBossScreen_BattleName_Term(bossType, encounterIndex)), ("RARITY", Ui.RarityRawNameTerm(rarity)));
            }

            /// <param name="timeDiff">The age as a text.</param>
            public static string ChatMsgTimeDiff(string timeDiff) => ReplaceWithErrorDefault(GetTranslatedString("UI/GuildsScreen_Chat_TimeDiff_Text"), timeDiff, timeDiff) ?? timeDiff;

            /// <summary>
            /// The name is passed twice: first as the text to fall back on if the replacement
            /// fails, then as the first value to insert. The role is the second value and must be
            /// translated here, since the result is a plain string and no label will do it later. A
            /// role without a translation leaves its place empty, but an undefined role throws.
            /// </summary>
            public static string ChatPlayerNameAndRole(string playerName, GuildMemberRole role) =>
                ReplaceWithErrorDefault(GetTranslatedString("UI/GuildsScreen_Chat_NameAndRole"), PlayerText.Of(playerName), PlayerText.Of(playerName), GetTranslatedString(GuildMemberRoleLocaString(role)) ?? "")!;
        }

        public static class GotKickedOutPopup
        {
            public static void Title(Localize label) => label.Show("UI/GuildsScreen_GotKickedOutPopup_Title");
            public static void Description(Localize label) => label.Show("UI/GuildsScreen_GotKickedOutPopup_Description");
            public static void ButtonTitle(Localize label) => label.Show("UI/GuildsScreen_GotKickedOutPopup_ButtonTitle");
        }

        public static class GuildCommunityRewardsPopup
        {
            public static void GuildsRewardsFlyout_nofavor(Localize label) => label.Show("UI/GuildsRewardsFlyout_nofavor");
            public static void GuildsRewardsFlyout_ClaimAll(Localize label) => label.Show("UI/GuildsRewardsFlyout_ClaimAll");
            public static void Today(Localize label) => label.Show("UI/GuildCommunityRewardsPopup_Today");
            public static void SingleTimeReward(Localize label) => label.Show("UI/GuildCommunityRewardsPopup_SingleTimeReward");
            /// <summary>
            /// Shows progress through a subscription, for example DAY 3 and TOTAL_DAYS 30. The
            /// numbers are not checked against each other, and day is shown as it comes, so the
            /// caller must already count from one if players should see it so.
            /// </summary>
            public static void SubscriptionReward(Localize label, int day, int totalAmountOfDays) =>
                label.Show("UI/GuildCommunityRewardsPopup_SubscriptionReward", ("DAY", day), ("TOTAL_DAYS", totalAmountOfDays));
            public static void RewardAmount(Localize label, int amount) => label.Show("UI/GuildCommunityRewardsPopup_RewardAmount", ("REWARD_AMOUNT", amount));
            /// <summary>
            /// Chooses between a general purchase message and one that names the offer. The offer's
            /// title is expected to be a key, which the label translates as the OFFER_NAME
            /// parameter.
            /// </summary>
            public static void Offer(Localize label, string offerTitleKey)
            {
                if (offerTitleKey == "") label.Show("UI/GuildCommunityRewardsPopup_PurchasedSomething");
                else label.Show("UI/GuildCommunityRewardsPopup_PurchasedOffer", ("OFFER_NAME", offerTitleKey));
            }
        }

        public static class GuildDetailsPopup
        {
            /// <summary>
            /// Keys for the progress and failure messages of each server action in the details
            /// popup. Most actions have a loading and a server error key; loading members has just
            /// an error key.
            /// </summary>
            public const string JoiningLoadingTerm = "UI/GuildsScreen_DetailsPopup_Join_Loading_Text";
            public const string JoiningServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Join_ServerError_Text";
            public const string LoadingMembersErrorTerm = "UI/GuildsScreen_DetailsPopup_LoadingMember_ServerError_Text";
            public const string LeavingLoadingTerm = "UI/GuildsScreen_DetailsPopup_Leave_Loading_Text";
            public const string LeavingServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Leave_ServerError_Text";
            /// <summary>
            /// Leaving has a second failure beside the server error: a leader who is not the last
            /// member. It is kept apart so that the player learns the reason instead of seeing a
            /// general error.
            /// </summary>
            public const string LeavingLeaderNotLastErrorTerm = "UI/GuildsScreen_DetailsPopup_Leave_LeaderLeaveError_Text";
            public const string EditingLoadingTerm = "UI/GuildsScreen_DetailsPopup_Edit_Loading_Text";
            public const string EditingServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Edit_ServerError_Text";
            public const string KickingLoadingTerm = "UI/GuildsScreen_DetailsPopup_Kicking_Loading_Text";
            public const string KickingServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Kicking_ServerError_Text";
            public const string PromotingLoadingTerm = "UI/GuildsScreen_DetailsPopup_Promoting_Loading_Text";
            public const string PromotingServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Promoting_ServerError_Text";
            public const string DemotingLoadingTerm = "UI/GuildsScreen_DetailsPopup_Demoting_Loading_Text";
            public const string DemotingServerErrorTerm = "UI/GuildsScreen_DetailsPopup_Demoting_ServerError_Text";
            /// <summary>
            /// Receives the level as a plain int, while LockedText, which also shows a required
            /// power level, takes a Level.
            /// </summary>
            public static void CantJoinPowerLevel(Localize label, int requirePowerLevel) =>
                label.Show("UI/GuildsScreen_DetailsPopup_JoinButton_NotUnlocked", ("POWER_LEVEL", requirePowerLevel));
            /// <summary>
            /// The time is already formatted by the caller and is inserted as it stands; the
            /// cooldown message below takes a TimeSpan and formats it itself.
            /// </summary>
            public static void MemberElementLastActive(Localize label, string timeString) =>
                label.Show("UI/GuildsScreen_DetailsPopup_MemberElement_LastActive", ("TIME", timeString));

            /// <summary>
            /// The label gets a snapshot of the remaining time as text and does not count down, so
            /// the method has to be called again to refresh it.
            /// </summary>
            public static void JoinButton_Cooldown_Message(Localize label, TimeSpan remainingTime) =>
                label.Show("UI/GuildsScreen_DetailsPopup_JoinButton_Cooldown_Message", ("TIME", TimeStringUtil.GetPrimaryTimeLeft(remainingTime)));
        }

        public static class CreatePopup
        {
            public static void NameDescriptionInfo(Localize label) => label.Show("UI/GuildsScreen_Create_GuildName_Description_Text");
            /// <summary>
            /// Warns that the next rename is the last one, whereas NoMoreNameChangesLeftInfo is for
            /// when none is left. Neither method counts the changes; the caller must know which
            /// state applies.
            /// </summary>
            public static void NameLastTimeChange(Localize label) => label.Show("UI/GuildsScreen_Edit_GuildName_Description_last_time_Text");
            public static void NoMoreNameChangesLeftInfo(Localize label) => label.Show("UI/GuildsScreen_Create_GuildName_NoMoreChangesLeft_Text");
            public const string CreatingLoadingTerm = "UI/GuildsScreen_Create_Loading_Text";
            public const string CreatingServerErrorTerm = "UI/GuildsScreen_Create_ServerError_Text";
            /// <summary>
            /// The limits come from the caller, so the message follows the rule that was checked
            /// there. One text covers both a name that is too short and one that is too long.
            /// </summary>
            public static void NameTooShortOrLongInfo(Localize label, int minChars, int maxChars) =>
                label.Show("UI/GuildsScreen_Create_GuildName_TooShortOrLong_Text", ("MIN_CHARS", minChars), ("MAX_CHARS", maxChars));
        }

        public static class KickOutMemberPopup
        {
            public static void Title(Localize label) => label.Show("UI/Guilds_KickOutMemberPopup_Title");
            public static void ConfirmButtonTitle(Localize label) => label.Show("UI/Guilds_KickOutMemberPopup_ConfirmButtonTitle");
            public static void CancelButtonTitle(Localize label) => label.Show("UI/Guilds_KickOutMemberPopup_CancelButtonTitle");
            /// <summary>
            /// A null guild name is handed to PlayerText.Of as it is; no substitute is chosen here.
            /// </summary>
            public static void Description(Localize label, string playerName, string? guildName) =>
                label.Show("UI/Guilds_KickOutMemberPopup_Description", ("PLAYER_NAME", PlayerText.Of(playerName)), ("GUILD_NAME", PlayerText.Of(guildName)));
        }

        public static class PromoteMemberPopup
        {
            public static void Title(Localize label) => label.Show("UI/Guilds_PromoteMemberPopup_Title");
            /// <summary>
            /// Does not look at the role. The caller must show this warning only when the promotion
            /// is to co-leader.
            /// </summary>
            public static void CoLeaderWarning(Localize label) => label.Show("UI/Guilds_PromoteMemberPopup_CoLeaderPromotionWarning");
            public static void ConfirmButtonTitle(Localize label) => label.Show("UI/Guilds_PromoteMemberPopup_ConfirmButtonTitle");
            /// <summary>
            /// Expects the role after the promotion, not the current one. The same role should go
            /// to ARoleCan and Permissions, so that the question, the heading and the list of
            /// rights agree.
            /// </summary>
            public static void AreYouSure(Localize label, string playerName, GuildMemberRole newRole) =>
                label.Show("UI/Guilds_PromoteMemberPopup_Description", ("PLAYER_NAME", PlayerText.Of(playerName)), ("ROLE", Guilds.GuildMemberRoleLocaString(newRole)));
            /// <summary>
            /// The key is shared with DemoteMemberPopup, so a change to its text or its ROLE
            /// parameter affects both popups.
            /// </summary>
            public static void ARoleCan(Localize label, GuildMemberRole newRole) =>
                label.Show("UI/Guilds_DemotePromoteMemberPopup_ARoleCan", ("ROLE", Guilds.GuildMemberRoleLocaString(newRole)));
            public static void Permissions(Localize label, GuildMemberRole newRole) => Guilds.GuildMemberRolePermissions(label, newRole);
        }

        public static class DemoteMemberPopup
        {
            public static void Title(Localize label) => label.Show("UI/Guilds_DemoteMemberPopup_Title");
            public static void ConfirmButtonTitle(Localize label) => label.Show("UI/Guilds_DemoteMemberPopup_ConfirmButtonTitle");
            /// <summary>
            /// Mirrors the promote popup with a term of its own; newRole is the lower role that the
            /// member will have afterwards.
            /// </summary>
            public static void AreYouSure(Localize label, string playerName, GuildMemberRole newRole) =>
                label.Show("UI/Guilds_DemoteMemberPopup_Description", ("PLAYER_NAME", PlayerText.Of(playerName)), ("ROLE", Guilds.GuildMemberRoleLocaString(newRole)));
            public static void ARoleCan(Localize label, GuildMemberRole newRole) =>
                label.Show("UI/Guilds_DemotePromoteMemberPopup_ARoleCan", ("ROLE", Guilds.GuildMemberRoleLocaString(newRole)));
            public static void Permissions(Localize label, GuildMemberRole newRole) => Guilds.GuildMemberRolePermissions(label, newRole);
        }

        public static class LeaveGuildPopup
        {
            public static void Title(Localize label) => label.Show("UI/Guilds_LeaveGuildPopup_Title");
            /// <summary>
            /// The Description2 methods are alternatives for the second paragraph: one for a
            /// leader, one for the last member and one for a cooldown before joining again. Each
            /// replaces what the others wrote if they share a label, so the caller chooses one.
            /// </summary>
            public static void Description2ForLeader(Localize label) => label.Show("UI/Guilds_LeaveGuildPopup_Description_Leader");
            public static void Description2ForLast(Localize label) => label.Show("UI/Guilds_LeaveGuildPopup_Description_Last");
            public static void ConfirmButtonTitle(Localize label) => label.Show("UI/Guilds_LeaveGuildPopup_ConfirmButtonTitle");
            public static void CancelButtonTitle(Localize label) => label.Show("UI/Guilds_LeaveGuildPopup_CancelButtonTitle");
            public static void Description(Localize label, string? guildName) => label.Show("UI/Guilds_LeaveGuildPopup_Description", ("GUILD_NAME", PlayerText.Of(guildName)));

            /// <summary>
            /// Formats the whole waiting time that leaving would cause, with the same helper as the
            /// join button's cooldown, so both places word a duration alike.
            /// </summary>
            public static void Description2ForJoinCooldown(Localize label, TimeSpan cooldown, string? guildName) =>
                label.Show("UI/Guilds_LeaveGuildPopup_Description_Cooldown", ("GUILD_NAME", PlayerText.Of(guildName)), ("TIME", TimeStringUtil.GetPrimaryTimeLeft(cooldown)));
        }

        public static class GuildGiftsReceivedPopup
        {
            public static void UpgradeReceived(Localize label, string upgradeId, int amount) =>
                label.Show("UI/GuildsScreen_GiftsReceivedPopup_UpgradeReceived", ("AMOUNT", amount), ("UPGRADE_NAME", Upgrades.UpgradeNameTerm(upgradeId)));

            /// <summary>
            /// Builds one donor's line as a string, with values inserted by position: the amount
            /// first, then the name. A translation's placeholders must follow that order.
            /// </summary>
            public static string Donor(string playerName, int donatedAmount) => Replace(GetTranslatedString("UI/GuildsScreen_GiftsReceivedPopup_DonorDonatedAmount"), donatedAmount, PlayerText.Of(playerName)) ?? "";
        }

        public static class GuildLevelInspectPopup
        {
            public static void LevelTitle(Localize label, int level) => label.Show("UI/GuildLevelInspectPopup_Level_Title_Amount", ("LEVEL", level));
            /// <summary>
            /// The enum member's name is part of the key, so each improvement type needs its own
            /// term, and renaming a member breaks the lookup until the term is renamed too.
            /// </summary>
            public static void ImprovementInfo(Localize label, GuildImprovementType improvementType) =>
                label.Show($"UI/GuildLevelInspectPopup_Improvement_Info_{improvementType}");

            /// <param name="value2">The upper end of a range; null for a single value.</param>
            /// <param name="value1Change">The increase since the previous level; null at the first level with this value.</param>
            public static void ImprovementValue(Localize label, int value1, int? value2, int? value1Change, int? value2Change)
            {
                FixParametersNotBeingReplaced(label);
                // Picks one of four terms by which values are null. With 10, 20 and no changes,
                // the initial range text is shown. With 10, 20 and a change of 5 for the first
                // value alone, the range text shows gains of 5 and 0. With just 10 and a change of
                // 5, the single text is used, and with 10 alone the initial single text. A change
                // of zero is not null, so it still selects a text with a gain.
                if (value2 is { } high && value1Change == null && value2Change == null) label.Show("UI/Guild_Level_Improvement_Range_Initial", ("VALUE_1", value1), ("VALUE_2", high));
                else if (value2 is { } top)
                    label.Show("UI/Guild_Level_Improvement_Range", ("VALUE_1", value1), ("VALUE_2", top), ("VALUE_1_GAIN", value1Change ?? 0), ("VALUE_2_GAIN", value2Change ?? 0));
                else if (value1Change is { } gain) label.Show("UI/Guild_Level_Improvement_Single", ("VALUE_1", value1), ("VALUE_1_GAIN", gain));
                else label.Show("UI/Guild_Level_Improvement_Single_Initial", ("VALUE_1", value1));
            }
        }

        /// <summary>
        /// String version of the fixed amount in GuildCreditsReward. It uses the same key, so the
        /// REWARD_AMOUNT placeholder must be replaced by hand here, where a label would do it.
        /// </summary>
        public static string GuildMissions_Widget_Reward_Credits_Specific_String(int amount) =>
            ReplaceParamInString(GetTranslatedString("UI/GuildMissions_Widget_Reward_Credits_Specific") ?? "", "REWARD_AMOUNT", $"{amount}");

        /// <param name="maxAmount">The greatest amount; null for a fixed one.</param>
        public static void GuildCreditsReward(Localize label, int amount, int? maxAmount)
        {
            // Only null means a fixed amount. Equal values, such as 50 and 50, still use the range
            // text, so a caller who wants a single number must pass null.
            if (maxAmount is { } max) label.Show("UI/GuildMissions_Widget_Reward_Credits_Range", ("VALUE_1", amount), ("VALUE_2", max));
            else label.Show("UI/GuildMissions_Widget_Reward_Credits_Specific", ("REWARD_AMOUNT", amount));
        }

        /// <summary>
        /// Offers the waiting time in two forms, so a translation can use either. AMOUNT is in
        /// whole days, rounded up so that the wait is not understated: 30 hours are 1.25 days and
        /// give 2, and one hour gives 1. TIME is the formatted duration of the same span.
        /// </summary>
        public static void GuildRequest_JoinButton_RequestRejected_Flyout(Localize label, TimeSpan timeToWaitToRequestGuildJoinAgain) =>
            label.Show(
                "UI/GuildRequest_JoinButton_RequestRejected_Flyout", ("AMOUNT", (int)Math.Ceiling(timeToWaitToRequestGuildJoinAgain.TotalDays)),
                ("TIME", TimeStringUtil.GetPrimaryTimeLeft(timeToWaitToRequestGuildJoinAgain)));
    }
}
