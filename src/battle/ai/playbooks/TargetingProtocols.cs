
namespace KalnBattle.AI;

/// <summary>Takes two turns, and marks whoever comes first.</summary>
public sealed class TargetingProtocolsPlaybook() : Playbook<TargetingProtocolsAbility>(ActiveAbilityType.TargetingProtocols)
{
    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucketWithActionForEveryEligibleTarget(caster, casterPosition);
}
