
namespace KalnBattle.AI;

/// <summary>Uses the ability, which takes two turns, on the first valid target.</summary>
public sealed class TargetingProtocolsPlaybook() : Playbook<TargetingProtocolsAbility>(ActiveAbilityType.TargetingProtocols)
{
    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucketWithActionForEveryEligibleTarget(caster, casterPosition);
}
