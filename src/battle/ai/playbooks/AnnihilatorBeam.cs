
namespace KalnBattle.AI;

/// <summary>Takes two turns, and fires on whoever comes first.</summary>
public sealed class AnnihilatorBeamPlaybook() : Playbook<AnnihilatorBeamAbility>(ActiveAbilityType.AnnihilatorBeam)
{
    public override bool ShouldEvaluate(IEntity unit) =>
        Ability.Config.GetNumberConstant(AbilityConstantType.nrOfTargets) >= 1 && Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucketWithActionForEveryEligibleTarget(caster, casterPosition);
}
