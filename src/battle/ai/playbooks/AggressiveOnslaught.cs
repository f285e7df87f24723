using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers charges at targets with free adjacent tiles, where the summoned units can appear.</summary>
public sealed class AggressiveOnslaughtPlaybook() : TriggeredAbilityPlaybook<AggressiveOnslaught_SummonAbility>(TriggeredAbilityType.AggressiveOnslaught)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, tile, target) = (utilityCase.Caster, utilityCase.CasterTile, utilityCase.Target);
        if (target == null || !Query.AreEntitiesAdjacent(tile, target) || !Query.WillBeCharging(caster, tile, target)) return 0;
        int free = Query.GetFreeAdjacentTiles(target)
            .Count(place => place.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false));
        // One of the tiles may be taken by the time the units appear.
        int counted = Math.Min(free, Ability.Config.GetNumberConstant(Const.nrOfSummons) - 1);
        return Math.Max(counted, 0) * utilityConfig.Get("AggressiveOnslaught_PerFreeTileAfterCharge");
    }
}
