/*
 * Values a movement position by the friends within the ability's current range of the tiles the
 * unit would occupy.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class StandVigilPlaybook() : TriggeredAbilityPlaybook<StandVigil_UpdateEffectRangeAbility>(TriggeredAbilityType.StandVigil)
{
    public override Fix64 CalculateMovementUtility(UtilityMovementCase utilityCase, UtilityConfig utilityConfig)
    {
        var unit = utilityCase.Mover;
        // The unit fills all four roles, so the range can be calculated whichever of them it
        // refers to.
        int range = Ability.GetCurrentRange().Calculate(new AbilityEntities(caster: unit, actor: unit, target: unit, owner: unit));
        return Query.GetSurroundingFriends(unit, utilityCase.MovementPosition.Tiles, range).Count(friend => !friend.Equals(unit))
            * utilityConfig.Get("StandVigil_SurroundingFriend");
    }
}
