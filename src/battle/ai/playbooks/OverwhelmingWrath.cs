
namespace KalnBattle.AI;

/// <summary>Prefers positions with many targets, because the ability hits all of them.</summary>
public sealed class OverwhelmingWrathPlaybook() : Playbook<OverwhelmingWrathAbility>(ActiveAbilityType.OverwhelmingWrath)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var targets = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        return targets.Count == 0 ? new() : GenerateBucket(casterPosition, targets[0], targets.Count, minUtility: 1);
    }
}
