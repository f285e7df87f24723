/*
 * Interprets TargetingRule values, which serve both as a set of demands on an ability and as the
 * single rule that a check found broken. The bit tests read the first use, while the validity
 * tests and the display priority read the second. The methods are pure and keep no state.
 */
namespace KalnBattle;

public static class TargetingRuleExtensions
{
    /// <summary>
    /// None is the value that checks return when nothing is broken.
    /// </summary>
    public static bool IsValid(this TargetingRule rule) => rule == TargetingRule.None;
    public static bool IsInvalid(this TargetingRule rule) => rule != TargetingRule.None;

    public static IBrokenTargetingRule GenericBrokenTargetingRule(this TargetingRule rule) => new GenericBrokenTargetingRule(rule);

    /// <summary>
    /// Tests one bit, so other rules in the same value don't matter, and several kinds of target
    /// can be set together.
    /// </summary>
    public static bool IsTileTargeting(this TargetingRule rule) => (rule & TargetingRule.TargetIsTile) != 0;
    public static bool IsMachineTargeting(this TargetingRule rule) => (rule & TargetingRule.TargetIsMachine) != 0;
    public static bool IsActorTargeting(this TargetingRule rule) => (rule & TargetingRule.TargetIsActor) != 0;
    public static bool IsEnemyTargeting(this TargetingRule rule) => (rule & TargetingRule.TargetIsEnemy) != 0;

    public static IEnumerable<TargetingRule> RangeRules() =>
        [TargetingRule.TargetIsInRange, TargetingRule.TargetIsAtRange, TargetingRule.TargetIsNotAdjacent];

    /// <summary>
    /// Includes AllowSteppableUnit, a permission and not a demand, so that flag alone makes
    /// HasTargetFreeTileRule true.
    /// </summary>
    public static IEnumerable<TargetingRule> FreeTileRules() =>
        [TargetingRule.AllowSteppableUnit, TargetingRule.TargetTileIsFree, TargetingRule.TargetTileIsFreeOrEnemy];

    /// <summary>Whether the rule contains any of the flags.</summary>
    public static bool HasFlag(this TargetingRule rule, IEnumerable<TargetingRule> flags)
    {
        // A flag made of several bits must be contained completely, but one matching flag is
        // enough. An empty sequence gives false.
        foreach (var flag in flags)
            if ((rule & flag) == flag)
                return true;
        return false;
    }

    public static bool IsRangeRule(this TargetingRule rule) => rule.HasFlag(RangeRules());
    public static bool HasTargetFreeTileRule(this TargetingRule rule) => rule.HasFlag(FreeTileRules());

    /// <summary>The priority for display; a lower value is more informative. Problems of the caster come first, then the type of the target, its state, and its distance.</summary>
    public static int GetDisplayPriority(this TargetingRule rule)
    {
        // Compares the whole value and not single bits, so it expects one broken rule; a
        // combination of flags falls to the default of 3. If one target fails with
        // TargetIsHealable (3) and another with TargetIsInRange (10), the first is the more
        // informative.
        switch (rule)
        {
            case TargetingRule.CasterMatchesDynamicRule:
            case TargetingRule.CasterHasNotMoved:
            case TargetingRule.CasterCanMove:
            case TargetingRule.AllowNullCasterTile:
            case TargetingRule.CasterHasCompletedOneTurn:
            case TargetingRule.TargetIsNotAnObject:
            case TargetingRule.CasterHas1Tiles:
            case TargetingRule.CasterHas3Tiles:
            case TargetingRule.CasterHas7Tiles:
            case TargetingRule.AlreadyUseThisTurn:
                return 1;
            case TargetingRule.TargetIsTile:
            case TargetingRule.TargetIsFriendly:
            case TargetingRule.TargetIsSummon:
            case TargetingRule.TargetIsEnemy:
            case TargetingRule.TargetIsCaster:
            case TargetingRule.TargetIsHero:
                return 2;
            case TargetingRule.TargetIsAtRange:
            case TargetingRule.TargetIsInRange:
            case TargetingRule.TargetIsNotAdjacent:
                return 10;
            case TargetingRule.ValidRequest:
                return 50;
            case TargetingRule.None:
                return 100;
            default:
                return 3;
        }
    }
}
