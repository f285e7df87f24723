using KalnCore;

namespace KalnBattle.AI;

/// <summary>Uses the ability when it reaches at least two other units, preferably next to an enemy.</summary>
public sealed class FoulInfusionPlaybook() : Playbook<FoulInfusionAbility>(ActiveAbilityType.FoulInfusion)
{
    private const int MinUtility = 2;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int reached = GetEligibleTargetsEntities(caster, casterPosition.MainTile).Count(target => !target.Equals(caster));
        if (reached >= MinUtility && Query.GetAdjacentEnemies(casterPosition.MainTile, caster).Count > 0) reached++;
        return GenerateBucket(casterPosition, caster, reached, MinUtility);
    }
}
