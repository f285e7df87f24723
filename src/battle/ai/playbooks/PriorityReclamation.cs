using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers tiles next to friends with the configured id, because the owner can remove one of them to strengthen machines.</summary>
public sealed class PriorityReclamationPlaybook() : TriggeredAbilityPlaybook<PriorityReclamationAbility>(TriggeredAbilityType.PriorityReclamation)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var crateId = Ability.Config.GetStringConstant(Const.unitId);
        return Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count(friend => friend.GetUnitIdWithoutLevel() == crateId)
            * utilityConfig.Get("PRIORITYRECLAMATION_LikesAdjacentCrate");
    }
}
