using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers tiles next to free tiles, where the owner can summon units, and next to units that it has summoned.</summary>
public sealed class TwyrraOstellePlaybook() : TriggeredAbilityPlaybook<TwyrraOstelleAbility>(TriggeredAbilityType.TwyrraOstelle)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var (unit, tile) = (utilityCase.Mover, DSL.Entity(utilityCase.MovementTile));
        var summonId = Ability.Config.GetStringConstant(Const.unitId);
        int free = DSL.CanAddUnit(DSL.AdjacentTiles(tile)).Count(), summons = 0;
        foreach (var neighbour in DSL.AdjacentUnits(tile, unique: true).SelectUniqueUnits())
        {
            if (neighbour.Equals(unit)) free++; // the tile that the owner leaves
            if (neighbour.IsFriend(unit, State) && neighbour.HasUnitId(summonId, State)) summons++;
        }
        return free * utilityConfig.Get("TWYRRAOSTELLE_FreeAdjacentHex") + summons * utilityConfig.Get("TWYRRAOSTELLE_AdjacentAliveSummon");
    }
}
