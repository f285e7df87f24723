using KalnCore;

namespace KalnBattle.AI;

/// <summary>Chooses the target with the highest attack. The more free tiles are next to it, the more likely is the use.</summary>
public sealed class ToadStoolPlaybook() : Playbook<ToadStoolAbility>(ActiveAbilityType.Toadstool)
{
    private const int Neighbours = 6;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        IEntity? strongest = null;
        int highest = 0;
        foreach (var target in GetEligibleTargetsEntities(caster, casterPosition.MainTile))
            if (target.GetStat(StatType.Attack, StatPart.Current) is var attack && attack > highest) (strongest, highest) = (target, attack);
        if (strongest == null) return new();
        int free = DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Entity(strongest))).Count();
        return Random.NextBool((Fix64)free / Neighbours) ? GenerateBucket(casterPosition, strongest, 1) : new();
    }
}
