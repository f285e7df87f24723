
/*
 * Draws one unit from the eligible targets and gives it the fixed utility 1, so no target is
 * preferred for its stats.
 */
namespace KalnBattle.AI;

/// <summary>Fires at a random target.</summary>
public sealed class TwinSeekerMissileSystemPlaybook() : Playbook<TwinSeekerMissileSystemAbility>(ActiveAbilityType.TwinSeekerMissileSystem)
{
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var targets = GetEligibleTargetsEntities(caster, casterPosition);
        // With no eligible target the draw yields null, and the empty bucket offers no action.
        return DSL.PickRandomly(DSL.Entities([.. targets]), 1).SelectUnit() is { } target ? GenerateBucket(casterPosition, target, 1) : new();
    }
}
