/*
 * Fills translated guild texts with names, amounts and times. Methods that take a Localize hand it
 * a term with named parameters, while those that return a string translate the term themselves,
 * replace its placeholders and fall back to an empty text or a plain value where no translation is
 * found. Nothing is stored here, so the calls need no order. The parameter names, such as
 * REWARD_AMOUNT, have to match the placeholders in the translations.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

// Texts of guilds that are put together
public static partial class KalnLocalization
{
    public static partial class Guilds
    {
        /// <summary>
        /// Uses the same term and placeholder as the label version below for a certain amount, so a
        /// change of the translation affects both. A missing translation becomes an empty text
        /// before the replacement.
        /// </summary>
        public static string GuildMissions_Widget_Reward_Credits_Specific_String(int amount) =>
            ReplaceParamInString(GetTranslatedString("UI/GuildMissions_Widget_Reward_Credits_Specific") ?? "", "REWARD_AMOUNT", $"{amount}");

        /// <param name="maxAmount">None for an amount that is certain.</param>
        public static void GuildCreditsReward(Localize label, int amount, int? maxAmount)
        {
            if (maxAmount is { } max) label.Show("UI/GuildMissions_Widget_Reward_Credits_Range", ("VALUE_1", amount), ("VALUE_2", max));
            else label.Show("UI/GuildMissions_Widget_Reward_Credits_Specific", ("REWARD_AMOUNT", amount));
        }

        /// <summary>
        /// Rounds up to whole days, so that the player isn't told too short a wait: 3 hours give 1
        /// and 1.2 days give 2.
        /// </summary>
        public static void GuildRequest_JoinButton_RequestRejected_Flyout(Localize label, TimeSpan timeToWaitToRequestGuildJoinAgain) =>
            label.Show("UI/GuildRequest_JoinButton_RequestRejected_Flyout", ("AMOUNT", (int)Math.Ceiling(timeToWaitToRequestGuildJoinAgain.TotalDays)));

        public static partial class Chat
        {
            /// <returns>Nothing for events of which the chat does not tell.</returns>
            public static string GuildSystemChatMsgLocaString(GuildEventType eventType, string sourcePlayerName, string targetPlayerName)
            {
                // The names are the ends of translation terms, so renaming one loses its text. An
                // event without an entry gives null, which becomes an empty message below.
                var message = eventType switch
                {
                    GuildEventType.FailedChatMessage => "FailedMessage", GuildEventType.Replay => "FailedReplay", GuildEventType.Join => "Join", GuildEventType.Leave => "Leave",
                    GuildEventType.Kick => "Kick", GuildEventType.InactiveLeader => "AutomaticLeaderPromotion", GuildEventType.SuspensionKick => "KickAfterBan", _ => null,
                };
                return message == null ? "" : Replace(GetTranslatedString($"UI/Guilds_Event_Msg_{message}"), sourcePlayerName, targetPlayerName) ?? "";
            }

            public static void GuildSystemChatMsgGuildBoss(
                Localize label, GuildBossEncounterType guildBossEncounterType, string sourcePlayerName, string bossUnitId, Rarity rarity, EncounterIndex encounterIndex, string bossType)
            {
                var isBoss = guildBossEncounterType == GuildBossEncounterType.Boss;
                // BOSS_NAME and RARITY are given as terms, not as finished texts. A boss is named
                // after its unit; for other encounters the unit id is ignored and the name comes
                // from the boss type and the encounter index.
                label.Show(
                    isBoss ? "UI/Guilds_Event_Msg_GuildBossKilled" : "UI/Guilds_Event_Msg_GuildBossCrystalKilled", ("PLAYER_NAME", sourcePlayerName),
                    ("BOSS_NAME", isBoss ? Units.UnitNameTerm(bossUnitId) : Ui.GuildBossScreen_BattleName_Term(bossType, encounterIndex)), ("RARITY", Ui.RarityRawNameTerm(rarity)));
            }

            /// <param name="timeDiff">How long ago.</param>
            public static string ChatMsgTimeDiff(string timeDiff) => ReplaceWithErrorDefault(GetTranslatedString("UI/GuildsScreen_Chat_TimeDiff_Text"), timeDiff, timeDiff) ?? timeDiff;

            /// <summary>
            /// The role is translated first and then put into the outer text. If that text can't be
            /// built, the bare player name is left.
            /// </summary>
            public static string ChatPlayerNameAndRole(string playerName, GuildMemberRole role) =>
                ReplaceWithErrorDefault(GetTranslatedString("UI/GuildsScreen_Chat_NameAndRole"), playerName, playerName, GetTranslatedString(GuildMemberRoleLocaString(role)) ?? "") ?? playerName;

            public static partial class Replay
            {
                public static void Title(Localize label, GameMode gameMode)
                {
                    // Has to come before Show, since it prepares the same label whose parameters
                    // are filled in next. ImprovementValue keeps this order too.
                    FixParametersNotBeingReplaced(label);
                    label.Show("UI/GuildScreen_Chat_Replay_Title", ("GAME_MODE", Ui.QuestGameModeTerm(gameMode)));
                }
            }
        }

        public static partial class GuildGiftsReceivedPopup
        {
            /// <summary>
            /// The amount goes in before the name, and the translation has to fit this order.
            /// </summary>
            public static string Donor(string playerName, int donatedAmount) => Replace(GetTranslatedString("UI/GuildsScreen_GiftsReceivedPopup_DonorDonatedAmount"), donatedAmount, playerName) ?? "";
        }

        public static partial class GuildLevelInspectPopup
        {
            /// <param name="value2">The upper end of a range.</param>
            /// <param name="value1Change">None at the first level that has a value.</param>
            public static void ImprovementValue(Localize label, int value1, int? value2, int? value1Change, int? value2Change)
            {
                FixParametersNotBeingReplaced(label);
                // The initial range needs both changes to be missing. With 5 to 10 and changes of
                // 2 and null, the next branch shows gains of 2 and 0. Without an upper end,
                // value2Change is ignored: 5 with a change of 2 shows the single text with a gain,
                // and 5 without one the initial single text.
                if (value2 is { } high && value1Change == null && value2Change == null) label.Show("UI/Guild_Level_Improvement_Range_Initial", ("VALUE_1", value1), ("VALUE_2", high));
                else if (value2 is { } top)
                    label.Show("UI/Guild_Level_Improvement_Range", ("VALUE_1", value1), ("VALUE_2", top), ("VALUE_1_GAIN", value1Change ?? 0), ("VALUE_2_GAIN", value2Change ?? 0));
                else if (value1Change is { } gain) label.Show("UI/Guild_Level_Improvement_Single", ("VALUE_1", value1), ("VALUE_1_GAIN", gain));
                else label.Show("UI/Guild_Level_Improvement_Single_Initial", ("VALUE_1", value1));
            }
        }

        public static partial class GuildDetailsPopup
        {
            public static void JoinButton_Cooldown_Message(Localize label, TimeSpan remainingTime) =>
                label.Show("UI/GuildsScreen_DetailsPopup_JoinButton_Cooldown_Message", ("TIME", TimeStringUtil.GetPrimaryTimeLeft(remainingTime)));
        }

        public static partial class LeaveGuildPopup
        {
            /// <summary>
            /// Takes the whole wait that leaving would bring, whereas the join button's message
            /// above takes what remains of it. Both are formatted by the same helper.
            /// </summary>
            public static void Description2ForJoinCooldown(Localize label, TimeSpan cooldown, string guildName) =>
                label.Show("UI/Guilds_LeaveGuildPopup_Description_Cooldown", ("GUILD_NAME", guildName), ("TIME", TimeStringUtil.GetPrimaryTimeLeft(cooldown)));
        }
    }
}
