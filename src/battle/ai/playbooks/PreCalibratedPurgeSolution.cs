/*
 * Makes a tile more attractive to move to for each adjacent friend with VengeanceForTheSerathon:
 * their number times a configured value, or zero without such friends.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class PreCalibratedPurgeSolutionPlaybook()
    : TriggeredAbilityPlaybook<PreCalibratedPurgeSolutionAbility>(TriggeredAbilityType.PreCalibratedPurgeSolution)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        Query.GetAdjacentFriends(utilityCase.MovementPosition, utilityCase.Mover)
            .Count(friend => friend.HasTriggeredAbility(TriggeredAbilityType.VengeanceForTheSerathon))
        * utilityConfig.Get("HestovarTrimmet_AdjacentRiggomant");
}
