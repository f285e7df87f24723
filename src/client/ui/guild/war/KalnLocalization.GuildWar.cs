/*
 * Chooses the text key and the parameters for guild war messages whose wording depends on a phase,
 * a missing value or the kind of a log entry. Methods that take a Localize show the text on it at
 * once, while the others return a key, with parameters where needed, for the caller to show.
 * ActivityMessage does the most: it sorts a log entry by its type and names players and zones
 * through small local functions. Nothing is stored between calls.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    // What depends on more than numbers and names
    public static partial class GuildWars
    {
        /// <summary>
        /// Stands in as the visual id when a zone has no config or its config has no id. It passes
        /// through WarZoneNameTerm like a real one.
        /// </summary>
        private const string UnknownZone = "trenches";

        /// <summary>Where nobody fights it says nothing.</summary>
        public static void MainView_ContinueButton(Localize label, GuildWarsStatus phase, bool claimedZone)
        {
            // The label gets no call at all here, so the caller has to deal with a label that
            // shows an older text.
            if (phase == GuildWarsStatus.None) return;
            // During the war the attack text appears with or without a claimed zone. In the
            // preparation it takes a claimed zone, and without one the text of the preparation
            // phase is shown.
            label.Show(phase == GuildWarsStatus.War || claimedZone ? "UI/GuildWars_MainView_Attack_Button" : "UI/GuildWars_MainView_Attack_Button_PrepPhase");
        }

        /// <summary>
        /// The name of the zone is a text key itself, so it is resolved first and put into the
        /// sentence as finished text.
        /// </summary>
        public static void Defense_EditMode_Flyout_CannotMoveWarZone(Localize label, WarZoneConfigDto? config) =>
            label.Show("UI/GuildWars_Defense_EditMode_Flyout_CannotMoveTrenches", ("ZONE_NAME", HudTexts.Get(WarZoneNameTerm(config?.visualId ?? UnknownZone))));

        /// <summary>
        /// Whatever is neither War nor Preparation gets the text for no war, including any status
        /// added later.
        /// </summary>
        public static string Timer_Phase_Term(GuildWarsStatus status) =>
            status switch { GuildWarsStatus.War => "UI/GuildWars_Timer_Phase_War", GuildWarsStatus.Preparation => "UI/GuildWars_Timer_Phase_Preparation", _ => "UI/GuildWars_Timer_Phase_None" };

        public static void BattlefieldStatus(Localize label, int battlefieldLevel)
        {
            // Level 0 means that the guild takes no part, so it has a text of its own without a
            // number.
            if (battlefieldLevel == 0) label.Show("UI/GuildWars_Battlefield_Status_NotParticipating");
            else label.Show("UI/GuildWars_Battlefield_Status_Level", ("LEVEL", battlefieldLevel));
        }

        /// <inheritdoc cref="BattlefieldSelection_LevelWidget_ScoreMultiplier"/>
        public static void BattlefieldSelection_Info_Tooltip_Multiplier(Localize label, int amount) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Info_Tooltip_Multiplier", ("SCORE_MULTIPLIER", amount / 100f));

        /// <summary>
        /// The parameter is called GUILD_LEVEL but carries the guild's power in thousands. The
        /// integer division drops the rest before the formatting: 12,999 becomes 12.
        /// </summary>
        public static void BattlefieldSelection_Zones_Condition3(Localize label, int guildPower) =>
            label.Show("UI/GuildWars_BattlefieldSelection_Condtition3", ("GUILD_LEVEL", Resources.Thousands_Format(guildPower / 1000, formatAsNumber: true)));

        /// <param name="positionMin">Counted from 0, as the other.</param>
        /// <param name="positionMax">None for all that follow.</param>
        public static void LeaderboardSectionHeadline(Localize label, long positionMin, long? positionMax)
        {
            // Positions become ranks by adding one: 0 and 9 are shown as 1 to 10. With 100 and no
            // maximum the other text is used, which gets just 101 as its start.
            if (positionMax is { } last) label.Show("UI/GuildWars_Leaderboard_Section_Header", ("RANGE_MIN", positionMin + 1), ("RANGE_MAX", last + 1));
            else label.Show("UI/GuildWars_Leaderboard_Section_Header_Last", ("RANGE_MIN", positionMin + 1));
        }

        /// <summary>
        /// The parameter names have to agree letter by letter with the placeholders in the text, so
        /// their spelling cannot be changed here alone. The numbers 1 to 6 follow
        /// LineupEliminationScore1 to 6, and the score for the first line-up is a separate value.
        /// </summary>
        public static void ScoreSystem_Tooltip_Description(Localize label, GuildWarPossibleScoreBreakDown scores) => label.Show(
            "UI/GuildWars_ScoreSystem_Tooltip_Description", ("SCORE_FROM_UNITS_KILLED", scores.OneUnitKilled.score), ("SCORE_FOR_LINEUPS_ELEMINATED_1", scores.LineupEliminationScore1.score),
            ("SCORE_FOR_LINEUPS_ELEMINATED_2", scores.LineupEliminationScore2.score), ("SCORE_FOR_LINEUPS_ELEMINATED_3", scores.LineupEliminationScore3.score),
            ("SCORE_FOR_LINEUPS_ELEMINATED_4", scores.LineupEliminationScore4.score), ("SCORE_FOR_LINEUPS_ELEMINATED_5", scores.LineupEliminationScore5.score),
            ("SCORE_FOR_LINEUPS_ELEMINATED_6", scores.LineupEliminationScore6.score), ("MIN_POINTS_ZONE", scores.MinWarZoneScore.score), ("MAX_POINTS_ZONE", scores.MaxWarZoneScore.score),
            ("SCORE_FOR_FIRST_LINEUP_ELEMINATED", scores.FirstLineupEliminationScore.score));

        // The log of a war

        /// <param name="nameOf">Of a player; none for whoever is not known.</param>
        /// <param name="isFriendly">The player's guild did it.</param>
        /// <param name="isLong">For a list that has room.</param>
        /// <returns>None for an entry that nobody understands.</returns>
        public static (string Term, (string, object?)[] Parameters)? ActivityMessage(AGuildWarActivityLogEntryDto entry, Func<string?, string?> nameOf, bool isFriendly, bool isLong)
        {
            // The keys are put together from this start, the name chosen below and perhaps "Long":
            // Enlisted becomes UI/GuildWars_WarStatus_ActivityMessageEnlistedLong. In the switch
            // the case with a battlefield level below 1 has to precede the general one of the same
            // type, as the first match wins.
            const string Start = "UI/GuildWars_WarStatus_ActivityMessage";
            (string, (string, object?)[])? message = entry switch
            {
                PlayerClaimedZoneGuildWarActivityLogEntryDto it => ("Enlisted", [Player("PLAYERNAME", it.userId), Zone(it.zone)]),
                PlayerLeftZoneGuildWarActivityLogEntryDto it => ("LeftZone", [Player("PLAYERNAME", it.userId), Zone(it.zone)]),
                PlayerMovedGuildWarActivityLogEntryDto it => ("Moved", [Player("LEADERNAME", it.userId), Player("PLAYERNAME", it.movedUserId), Zone(it.targetZone)]),
                BattlefieldSelectedGuildWarActivityLogEntryDto { battlefieldLevel: < 1 } it => ("NoWar", [Player("LEADERNAME", it.userId)]),
                BattlefieldSelectedGuildWarActivityLogEntryDto it => ("BattlefieldSelected", [Player("LEADERNAME", it.userId), ("LEVEL", it.battlefieldLevel)]),
                MarkTargetGuildWarActivityLogEntryDto it => ("PriorityTarget", [Player("LEADERNAME", it.userId), Zone(it.zone)]),
                RemoveTargetGuildWarActivityLogEntryDto it => ("PriorityTargetRemoved", [Player("LEADERNAME", it.userId)]),
                ZoneDestroyedGuildWarActivityLogEntryDto it => ("ZoneDestroyed", [Zone(it.zone), ("ATTEMPTS", it.totalAttempts)]),
                // Whoever did it has an entry of their side.
                WipeoutGuildWarActivityLogEntryDto it => (isFriendly ? "WipeOut" : "GotWipedOut", [("ATTEMPTS", it.totalAttempts)]),
                _ => null,
            };
            // The pattern does not match null, so this returns for the types handled above. A
            // finished battle goes on to the next statement, where isLong has no effect on the
            // key. It counts as DefeatedLineup if it was not abandoned and its defender is known
            // and defeated, otherwise as Attacked. Any other type gives null.
            if (message is var (name, parameters)) return ($"{Start}{name}{(isLong ? "Long" : "")}", parameters);
            return entry is BattleFinishedGuildWarActivityLogEntryDto battle
                ? ($"{Start}{(battle is { abandoned: false, defender: { } defender } && defender.IsLineupDefeated() ? "DefeatedLineup" : "Attacked")}", [Attacker(battle.userId), Zone(battle.zone)])
                : null;

            (string, object?) Player(string parameter, string? userId) => (parameter, nameOf(userId) is { } known ? PlayerText.Of(known) : "UI/GuildWars_Team_Unknown");
            // Both guilds may have somebody of that name.
            (string, object?) Attacker(string? userId) =>
                !isFriendly && nameOf(userId) is { } known ? ("PLAYERNAME", HudTexts.Get("UI/GuildWars_Team_Enemy", ("NAME", PlayerText.Of(known)))) : Player("PLAYERNAME", userId);
            // A zone that is missing or has no visual id is called hidden. The value handed over
            // is a text key and not the finished name.
            static (string, object?) Zone(GuildWarActivityLogZoneDto? zone) => ("ZONENAME", zone?.visualId is { } id ? WarZoneNameTerm(id) : "UI/GuildWars_WarZone_Hidden");
        }

        // What came of it

        public static string EndOfWarRewardPopup_Disclaimer(bool win, bool participated, bool lastWar) => "UI/GuildWars_WarEndRewardPopup_Tooltip_Disclaimer_"
            + (lastWar ? "LastWar" : !participated ? "NotElligible" : win ? "WarWon" : "WarLost");

        /// <param name="rank">Counted from 0, as the one before.</param>
        public static void EndOfWarRewardPopup_RankChange(Localize label, long rank, long? previousRank) => label.Show(
            "UI/GuildWars_WarEndRewardPopup_SeasonalWidget_Placement_" + (previousRank is not { } before || rank < before ? "RankUp" : rank == before ? "NoChange" : "RankDown"), ("AMOUNT", rank + 1));
    }
}
