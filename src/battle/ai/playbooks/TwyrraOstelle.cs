using KalnCore;

namespace KalnBattle.AI;

/// <summary>Likes room for its summons beside it, and those that are there already.</summary>
public sealed class TwyrraOstellePlaybook() : TriggeredAbilityPlaybook<TwyrraOstelleAbility>(TriggeredAbilityType.TwyrraOstelle)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var (unit, tile) = (utilityCase.Mover, DSL.Entity(utilityCase.MovementTile));
        var summonId = Ability.Config.GetStringConstant(Const.unitId);
        int free = DSL.CanAddUnit(DSL.AdjacentTiles(tile)).Count(), summons = 0;
        foreach (var neighbour in DSL.AdjacentUnits(tile, unique: true).SelectUniqueUnits())
        {
            if (neighbour.Equals(unit)) free++; // the tile that it leaves
            if (neighbour.IsFriend(unit, State) && neighbour.HasUnitId(summonId, State)) summons++;
        }
        return free * utilityConfig.Get("TWYRRAOSTELLE_FreeAdjacentHex") + summons * utilityConfig.Get("TWYRRAOSTELLE_AdjacentAliveSummon");
    }
}
