/*
 * Self-cast summon that needs a free tile beside the caster. It spawns a unit on a random one of
 * these tiles, overrides its stats with formulas built from _inheritedStats, and has the AI attack
 * with it at once.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>Spawns a unit with the stats of the caster.</summary>
public sealed class ScarabSummonAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.CasterIsPossibleTarget | TargetingRule.CasterHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    private static readonly StatType[] _inheritedStats =
        [StatType.Health, StatType.FixedArmor, StatType.Attack, StatType.Movement, StatType.NumberOfMembers];

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Spawn(
            DSL.Caster, GetTargetTile(), Config.GetStringConstant(Const.unitId),
            new() { OverrideStatsFormulas = GetSummonStatFormulas(), Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget) }),
        entities);

    private TargetsSelector GetTargetTile() => DSL.RandomAdjacentFreeTile(DSL.Caster, DSL.One);

    /// <summary>
    /// Reads the owner's Initial part and writes the same part of the new unit, so current values
    /// don't count: with initial Attack 5 and current Attack 8, the unit starts from 5.
    /// </summary>
    private List<StatModifierFormula> GetSummonStatFormulas() =>
        [.. _inheritedStats.Select(stat => new StatModifierFormula(stat, StatPart.Initial, DSL.StatAmount(DSL.Owner, stat, StatPart.Initial)))];
}
