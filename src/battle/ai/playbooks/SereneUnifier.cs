/*
 * Rewards a tile for each adjacent friend, by a fixed amount and not a configured one.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers tiles next to friends over everything else.</summary>
public sealed class SereneUnifierPlaybook() : TriggeredAbilityPlaybook<SereneUnifierAbility>(TriggeredAbilityType.SereneUnifier)
{
    private const int UtilityPerFriend = 101;

    /// <summary>
    /// The mover is left out because it may itself stand next to the tile; two other friends give
    /// 202.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count(friend => !friend.Equals(utilityCase.Mover)) * UtilityPerFriend;
}
