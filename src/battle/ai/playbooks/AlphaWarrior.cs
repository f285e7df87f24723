
namespace KalnBattle.AI;

/// <summary>Summons a unit where it can attack an enemy at once, but not in the caster's first turn.</summary>
public sealed class AlphaWarriorPlaybook() : Playbook<AlphaWarriorAbility>(ActiveAbilityType.AlphaWarrior)
{
    public override bool ShouldEvaluate(IEntity unit) => unit.GetBaseUnitComponent()!.StartedTurns > 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => Query.HasSummonTargetInAttackRangeAtTile(caster, Ability.GetSummonId(), context.Target) ? 1 : 0, minUtility: 1);
}
