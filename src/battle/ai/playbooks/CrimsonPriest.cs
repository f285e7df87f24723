using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers tiles next to friends that the owner can heal, above all next to damaged ones.</summary>
public sealed class CrimsonPriestPlaybook() : TriggeredAbilityPlaybook<CrimsonPriestAbility>(TriggeredAbilityType.CrimsonPriest)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        int sum = 0;
        foreach (var friend in Query.GetAdjacentUnits(utilityCase.MovementTile, friendsOf: utilityCase.Mover))
        {
            if (friend.IsMechanical()) continue;
            sum += utilityConfig.Get("CrimsonPriest_AdjacentNonMechanicalFriend");
            if (friend.IsDamagedUnit()) sum += utilityConfig.Get("CrimsonPriest_AdjacentDamagedNonMechanicalFriend");
        }
        return sum;
    }
}
