/*
 * Values a move by the friends next to the new tile that have this same triggered ability: two of
 * them give twice the configured utility, while staying gives 0.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class HarmonizePlaybook() : TriggeredAbilityPlaybook<HarmonizeAbility>(TriggeredAbilityType.Harmonize)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.StaysOnTile(State)
            ? 0
            : Query.GetAdjacentFriends(utilityCase.MovementTile, utilityCase.Mover).Count(friend => friend.HasTriggeredAbility(TriggeredAbilityType))
                * utilityConfig.Get("HARMONIZE_HasAdjacentHarmonizeFriend");
}
