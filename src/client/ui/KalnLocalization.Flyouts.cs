/*
 * Builds short messages for the player: why an ability can't be used, how the level of an effect
 * changed, the name of a league and the date of a news post. A broken targeting rule is mapped to
 * a term, which AbilityError shows and others can take from GetAbilityErrorTerm.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Short messages
public static partial class KalnLocalization
{
    public static partial class Flyouts
    {
        public static void AbilityError(IBrokenTargetingRule brokenRule, Localize label) => label.Show(GetAbilityErrorTerm(brokenRule));

        /// <summary>
        /// The switch binds more tightly than the plus, so the prefix goes before whichever ending
        /// is chosen: TargetIsInRange gives "UI/BattleFlyout_OutOfRange". Related rules share an
        /// ending, and a rule that is not listed gets the general "no effect" message.
        /// </summary>
        public static string GetAbilityErrorTerm(IBrokenTargetingRule brokenRule) => "UI/BattleFlyout_" + brokenRule.Type switch
        {
            TargetingRule.CasterHasNotMoved or TargetingRule.CasterCanMove => "AbilityError_CantMove",
            TargetingRule.TargetHasFreeAdjacentTile or TargetingRule.CasterHasFreeAdjacentTile or TargetingRule.TargetTileIsFree => "AbilityError_NeedsUnoccupiedAdjacentTiles",
            TargetingRule.TargetIsAtRange or TargetingRule.TargetIsNotAdjacent or TargetingRule.TargetIsNotAdjacentToEnemy => "AbilityError_CantAttackAdjacentEnemies",
            TargetingRule.AddCasterIfAtLeastOneTarget => "NoTargetsInRange",
            TargetingRule.TargetIsEnemy => "AbilityError_SelectEnemy",
            TargetingRule.TargetIsUnobscured => "AbilityError_LineOfSightIsObscured",
            TargetingRule.TargetIsInRange => "OutOfRange",
            TargetingRule.CasterHasCompletedOneTurn or TargetingRule.AlreadyUseThisTurn => "AbilityError_CanBeUsedNextTurn",
            _ => "AbilityError_NoEffect",
        };

        /// <summary>
        /// An effect without a name gives an empty parameter instead of null.
        /// </summary>
        public static void EffectLevelIncrease(Localize label, EffectType effectType, int amount) =>
            label.Show("UI/BattleFlyout_EffectLevelIncrease", ("EFFECT_NAME", UnitEffects.Name(effectType, null) ?? ""), ("INCREASE", amount));

        /// <summary>
        /// One effect is shown without its name on purpose of this check, even if it has one; the
        /// rest is as for an increase.
        /// </summary>
        public static void EffectLevelDecrease(Localize label, EffectType effectType, int amount) => label.Show(
            "UI/BattleFlyout_EffectLevelDecrease", ("EFFECT_NAME", effectType == EffectType.MasterAnnihilator_extraHit ? "" : UnitEffects.Name(effectType, null) ?? ""), ("DECREASE", amount));
    }

    public static partial class PvP
    {
        public static string? GetLeagueName(string leagueId) => Translate($"PvP/Title_{leagueId}");
    }

    public static partial class Notifications
    {
    }

    /// <summary>News.</summary>
    public static partial class DoduvAdo
    {
        /// <summary>
        /// The month goes in as a term and the day as a number. Year and time of day are not passed
        /// on.
        /// </summary>
        public static void Post_Date(Localize label, DateTime date) => label.Show("UI/DoduvAdoScreen_Post_Date", ("DAY", date.Day), ("MONTH", Date.ShortMonthNameTerm(date.Month)));
    }
}
