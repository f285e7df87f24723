using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers tiles next to many units, because a new unit is summoned for each one that dies there.</summary>
public sealed class DaUpheevinPlaybook() : TriggeredAbilityPlaybook<DaUpheevin_SummonAbility>(TriggeredAbilityType.DaUpheevin)
{
    private const int UtilityPerUnit = 20;

    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var summonId = DaUpheevin_SummonAbility.GetVisualId(Query, Ability.Config);
        return utilityCase.GetAdjacentUnits(Query).Count(unit => unit.GetVisualUnitId() != summonId) * UtilityPerUnit;
    }
}
