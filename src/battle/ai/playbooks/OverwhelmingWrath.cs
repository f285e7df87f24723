
namespace KalnBattle.AI;

/// <summary>Strikes all in reach.</summary>
public sealed class OverwhelmingWrathPlaybook() : Playbook<OverwhelmingWrathAbility>(ActiveAbilityType.OverwhelmingWrath)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var targets = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        return targets.Count == 0 ? new() : GenerateBucket(casterPosition, targets[0], targets.Count, minUtility: 1);
    }
}
