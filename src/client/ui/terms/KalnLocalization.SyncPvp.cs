/*
 * Supplies the texts of the synchronous PvP mode: its event screen, battle preparation, faction
 * choice, rulesets and tiebreaker. Names of ranks, factions, rarities and units are passed as term
 * keys inside the parameters, while the tiebreaker's figures are written out first. Some keys are
 * built from a ruleset or an index, and the ruleset texts go through SetTermOrNotLocalized instead
 * of Show. Parameters or links that a text relies on are put on the label before its term.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public static partial class KalnLocalization
{
    public static class SyncPvp
    {
        public static void SyncPvp_Redemption_Tooltip_Info(Localize label) => label.Show("UI/SyncPvp_Redemption_Tooltip_Info");
        public static void SyncPvp_Error_FailedToStartGame(Localize label) => label.Show("UI/SyncPvp_Error_FailedToStartGame");
        public static void SyncPvP_SelectFaction_Tooltip_Title(Localize label) => label.Show("UI/SyncPvP_SelectFaction_Tooltip_Title");
        public static void SyncPvP_SelectFaction_Tooltip_Info(Localize label) => label.Show("UI/SyncPvP_SelectFaction_Tooltip_Info");
        public static void SyncPvP_SelectFaction_NoFactionSelected(Localize label) => label.Show("UI/SyncPvP_SelectFaction_NoFactionSelected");
        public static void Rating_Tooltip(Localize label) => label.Show("UI/SyncPvp_Rating_Tooltip");
        public static void Position_Tooltip(Localize label) => label.Show("UI/SyncPvp_Position_Tooltip");
        /// <summary>
        /// The rank number is turned into the term of its name, so the player reads a name and not
        /// a number.
        /// </summary>
        public static void SyncPvp_BPP_Flyout_Character_TooWeak(Localize label, int minRank) => label.Show("UI/SyncPvp_BPP_Flyout_Character_TooWeak", ("RANK", Units.RankNameTerm(minRank)));
        /// <summary>
        /// Names the same kind of minimum rank as the message for a single weak character, but
        /// under a term of its own.
        /// </summary>
        public static void SyncPvp_BPP_Flyout_Rarity_notEnoughCharacters(Localize label, int minRank) =>
            label.Show("UI/SyncPvp_BPP_Flyout_Rarity_notEnoughCharacters", ("RANK", Units.RankNameTerm(minRank)));
        public static void SyncPvp_BPP_Flyout_Rarity_notInThisEvent(Localize label) => label.Show("UI/SyncPvp_BPP_Flyout_Rarity_notInThisEvent");

        /// <summary>
        /// The title is fixed, while the description depends on whether accounts are available,
        /// which SyncPvpEventScreen_Tooltip decides.
        /// </summary>
        public static void SyncPvpScreen_Tooltip(Localize title, Localize description)
        {
            title.Show("UI/SyncPvpScreen_Tooltip_Title");
            SyncPvpEventScreen_Tooltip(description);
        }

        /// <summary>
        /// The index goes straight into the key with no range check, so index 3 needs a term
        /// UI/SyncPvp_SpeechBubble_3.
        /// </summary>
        public static void SpeechBubble(Localize label, int index) => label.Show($"UI/SyncPvp_SpeechBubble_{index}");

        /// <summary>
        /// Takes finished numbers from the caller. MAX_POINTS_FOR_WIN_C is the same parameter name
        /// that RarityBidsExplanationTooltip fills with the points for Common.
        /// </summary>
        public static void LeaderboardExplanationTooltip(Localize label, int maxPossiblePointsForWinAtCommon, int minPossiblePointsForDefeat, int maxPossiblePointsForDefeat) =>
            label.Show("UI/SyncPvp_Leaderboard_Tooltip_info", ("MAX_POINTS_FOR_WIN_C", maxPossiblePointsForWinAtCommon), ("MIN_POINTS_FOR_DEFEAT", minPossiblePointsForDefeat),
                ("MAX_POINTS_FOR_DEFEAT", maxPossiblePointsForDefeat));

        /// <param name="pointsForWin">Gets the greatest number of points for a victory at a rarity.</param>
        public static void RarityBidsExplanationTooltip(Localize title, Localize description, Func<UnitRarity, int> pointsForWin)
        {
            title.Show("UI/SyncPvp_BPP_Tooltip_rarityBid_Title");
            // Calls pointsForWin once for each of the five rarities from Common to Legendary, so
            // the function must accept all of these. A further rarity would need a new parameter
            // both here and in the term.
            description.Show(
                "UI/SyncPvp_BPP_Tooltip_rarityBid", ("MAX_POINTS_FOR_WIN_C", pointsForWin(UnitRarity.Common)), ("MAX_POINTS_FOR_WIN_UC", pointsForWin(UnitRarity.Uncommon)),
                ("MAX_POINTS_FOR_WIN_R", pointsForWin(UnitRarity.Rare)), ("MAX_POINTS_FOR_WIN_E", pointsForWin(UnitRarity.Epic)), ("MAX_POINTS_FOR_WIN_L", pointsForWin(UnitRarity.Legendary)));
        }

        /// <summary>
        /// Passes the faction's name as a term, made from its id.
        /// </summary>
        public static void SyncPvP_SelectFaction_Button(Localize label, string factionId) =>
            label.Show("UI/SyncPvP_SelectFaction_Button", ("FACTION", Units.FactionNameTerm(factionId)));
        public static void SyncPvP_SelectFaction_ExtraPoints(Localize label, int extraPoints) =>
            label.Show("UI/SyncPvP_SelectFaction_ExtraPoints", ("POINTS", extraPoints));
        /// <summary>
        /// Chooses between two whole sentences instead of inserting a name, so no parameter is
        /// needed.
        /// </summary>
        public static void OpeningSequenceGoesFirstBannerText(Localize label, bool isEnemy) =>
            label.Show(isEnemy ? "UI/SyncPvpOpeningSequence_first_enemy" : "UI/SyncPvpOpeningSequence_first");
        public static void SyncPvp_BPP_Flyout_Character_TooMany(Localize label, int amount) =>
            label.Show("UI/SyncPvp_BPP_Flyout_Character_TooMany", ("AMOUNT", amount));
        /// <summary>
        /// The ruleset's enum name is part of the key, so renaming a value of SyncPvpRuleSet also
        /// changes which term is looked up. The same holds for both explanations.
        /// </summary>
        public static void Ruleset_Name(Localize label, SyncPvpRuleSet ruleSet) => label.SetTermOrNotLocalized($"UI/SyncPvp_GameModeButton_EventName_{ruleSet}");
        public static void RulesetExplanation_short(Localize label, SyncPvpRuleSet ruleSet) => label.SetTermOrNotLocalized($"UI/SyncPvp_BPP_RulesetExplanation_short_{ruleSet}");

        public static void RulesetExplanation_long(Localize label, SyncPvpRuleSet ruleSet, IReadOnlyDictionary<string, string> vars)
        {
            // The dictionary's keys serve as parameter names and so must match those in the
            // ruleset's text. They are set before the term, and an empty dictionary sets nothing.
            foreach (var (name, value) in vars) label.SetParameter(name, value);
            label.SetTermOrNotLocalized($"UI/SyncPvp_BPP_RulesetExplanation_long_{ruleSet}");
        }

        /// <summary>
        /// Builds the term for the coloured rarity directly from the enum name, so that name must
        /// match the end of the key.
        /// </summary>
        public static void SyncPvP_SelectFaction_Tooltip_Description(Localize label, Rarity rarity, int fullPoints, int partialPoints) => label.Show(
            "UI/SyncPvP_SelectFaction_Tooltip_Description", ("RARITY", $"UnitDetails/ColouredRarityName_{rarity}"), ("POINTS_FULL", fullPoints), ("POINTS_PARTIAL", partialPoints));
        /// <summary>
        /// Binds the clickable links first and shows the text afterwards. Labels without such links
        /// skip the first step and need the ability for nothing else.
        /// </summary>
        public static void SyncPvp_BPP_FactionSummons_Tooltip_Decription(Localize label, IUnitModel unitModel, int amount, StatefulAbilityConfiguration abilityConfig)
        {
            // The links belong to the label, and need the ability for their values.
            if (label.Label.GetInChildren<ClickableTextLinks>(inactive: true).Length > 0) ClickableTextLinks.On(label.Label, abilityConfig);
            // The summoned unit is named by the short-name term for its id.
            label.Show("UI/SyncPvp_BPP_FactionSummons_Tooltip_Decription", ("AMOUNT", amount), ("SUMMON", Units.UnitShortNameTerm(unitModel.Id)));
        }

        public static void TeaserGameModeButtonFlyout(Localize label) => label.Show("UI/SyncPvp_GameModeButton_Flyout");
        public static void GameModeButtonEventEndedFlyout(Localize label) => label.Show("UI/SyncPvp_EndOfTournament3");
        public static void OutOfTokensFlyout(Localize label) => label.Show("UI/SyncPvp_BattleButton_OutOfBattleTokens_Flyout");
        /// <summary>
        /// If the globals or the game services are null, the chain gives null, the comparison with
        /// true fails, and the text for play without a server is shown. Calling this early is
        /// therefore possible, but the choice is made anew only at the next call.
        /// </summary>
        public static void SyncPvpEventScreen_Tooltip(Localize label) =>
            label.Show(Globals.Get()?.gameServices?.HasAccounts == true ? "UI/SyncPvp_Main_tooltip_GameMode_Server" : "UI/SyncPvp_Main_tooltip_GameMode");

        /// <param name="isRanked">Whether the match is ranked, where a lower rarity brings more points.</param>
        public static void MainScreenTierCapped(Localize label, UnitRarity rarity, bool isRanked) =>
            label.Show(isRanked ? "UI/SyncPvp_BPP_Rarity_Ranked" : "UI/SyncPvp_BPP_Rarity", ("RARITY", Ui.ColouredRarityNameTerm(rarity.ToRarity())));
        /// <summary>
        /// The three values are formatted by Numbers.Write beforehand, so the label receives text
        /// and inserts it as it is.
        /// </summary>
        public static void TieBreaker_tooltip(Localize label, DamageTiebreakerDto tiebreaker) => label.Show(
            "UI/SyncPvp_DamageTieBreaker_tooltip", ("DAMAGE_DEALT", Numbers.Write(tiebreaker.damageDealt)), ("DAMAGE_TAKEN", Numbers.Write(tiebreaker.damageTaken)),
            ("TIEBREAKER_SCORE", Numbers.Write(tiebreaker.tiebreakerScore)));
    }
}
