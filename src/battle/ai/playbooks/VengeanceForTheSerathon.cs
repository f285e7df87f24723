/*
 * Gives a movement tile one fixed, configured bonus if a friendly machine stands next to it.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers tiles next to a friendly machine. More than one adds nothing.</summary>
public sealed class VengeanceForTheSerathonPlaybook()
    : TriggeredAbilityPlaybook<VengeanceForTheSerathonAbility>(TriggeredAbilityType.VengeanceForTheSerathon)
{
    /// <summary>
    /// The mover is skipped because it may still stand next to the tile that it considers, and
    /// would otherwise count as its own neighbour.
    /// </summary>
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Exists(friend => !friend.Equals(utilityCase.Mover) && friend.IsMechanical())
            ? utilityConfig.Get("VengeanceForTheSerathon_LikesAdjacentMechanical")
            : 0;
}
