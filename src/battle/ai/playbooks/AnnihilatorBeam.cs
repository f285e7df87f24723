
/*
 * Offers the beam as an action against eligible targets without any scoring of its own, provided
 * that the config allows at least one target and the unit has two turns left.
 */
namespace KalnBattle.AI;

/// <summary>Fires the beam, which takes two turns, at the first valid target.</summary>
public sealed class AnnihilatorBeamPlaybook() : Playbook<AnnihilatorBeamAbility>(ActiveAbilityType.AnnihilatorBeam)
{
    public override bool ShouldEvaluate(IEntity unit) =>
        Ability.Config.GetNumberConstant(AbilityConstantType.nrOfTargets) >= 1 && Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucketWithActionForEveryEligibleTarget(caster, casterPosition);
}
