using KalnCore;

namespace KalnBattle.AI;

/// <summary>Likes all who could fall beside it, for others rise in their place.</summary>
public sealed class DaUpheevinPlaybook() : TriggeredAbilityPlaybook<DaUpheevin_SummonAbility>(TriggeredAbilityType.DaUpheevin)
{
    private const int UtilityPerUnit = 20;

    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var summonId = DaUpheevin_SummonAbility.GetVisualId(Query, Ability.Config);
        return utilityCase.GetAdjacentUnits(Query).Count(unit => unit.GetVisualUnitId() != summonId) * UtilityPerUnit;
    }
}
