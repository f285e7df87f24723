
/*
 * Gates an ability twice, by the caster's started turns and then by each position, before
 * EvaluateInternal scores what is left by the number of units near the target.
 */
namespace KalnBattle.AI;

/// <summary>Uses the ability from positions without adjacent enemies, but not in the caster's first turn.</summary>
public sealed class DeathScreamPlaybook() : Playbook<DeathScreamAbility>(ActiveAbilityType.DeathScream)
{
    public override bool ShouldEvaluate(IEntity unit) => unit.GetBaseUnitComponent()!.StartedTurns > 1;

    public override bool ShouldEvaluate(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions) =>
        Query.GetAdjacentEnemies(position, unit).Count == 0;

    /// <summary>
    /// The added 1 keeps a target without neighbours at the minimum of 1, so it can still be
    /// chosen; three neighbours give 4.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => 1 + Ability.GetAdjacentTargets().SelectUniqueUnits(context).Count, minUtility: 1, fromWholePosition: true);
}
