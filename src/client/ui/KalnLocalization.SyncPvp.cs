/*
 * Fills labels with the texts of live matches between players: each method builds a term from a
 * rule set, a rarity or the direction of a change and hands it to the label with its parameters.
 * Terms that end in a rule set pass through Known first.
 */
using Engine;
using KalnBattle;

namespace KalnClient;

// Texts of matches against players who are there
public static partial class KalnLocalization
{
    public static partial class Ui
    {
        /// <param name="climbed">Negative for a fall.</param>
        public static void SyncPvp_BES_PositionChange(Localize label, int climbed) => label.Show(
            climbed < 0 ? "UI/SyncPvp_BES_PositionChange_Negative" : "UI/SyncPvp_BES_PositionChange_Positive", ("POSITION_CHANGE", Math.Abs(climbed)));
    }

    public static partial class SyncPvp
    {
        public static void Ruleset_Name(Localize label, SyncPvpRuleSet ruleSet) => label.Show(Known($"UI/SyncPvp_GameModeButton_EventName_{ruleSet}"));
        public static void RulesetExplanation_short(Localize label, SyncPvpRuleSet ruleSet) => label.Show(Known($"UI/SyncPvp_BPP_RulesetExplanation_short_{ruleSet}"));

        public static void RulesetExplanation_long(Localize label, SyncPvpRuleSet ruleSet, IReadOnlyDictionary<string, string> vars) =>
            label.Show(Known($"UI/SyncPvp_BPP_RulesetExplanation_long_{ruleSet}"), [.. vars.Select(entry => (entry.Key, (object)entry.Value))]);

        public static void SyncPvP_SelectFaction_Tooltip_Description(Localize label, Rarity rarity, int fullPoints, int partialPoints) => label.Show(
            "UI/SyncPvP_SelectFaction_Tooltip_Description", ("RARITY", $"UnitDetails/ColouredRarityName_{rarity}"), ("POINTS_FULL", fullPoints), ("POINTS_PARTIAL", partialPoints));

        /// <summary>
        /// Asks only whether the term exists and logs nothing. A rule set without texts gets the
        /// general term for missing translations, so the label never receives a term that Terms
        /// doesn't have.
        /// </summary>
        private static string Known(string term) => Terms.Has(term) ? term : "Abilities/NotLocalized";
    }
}
