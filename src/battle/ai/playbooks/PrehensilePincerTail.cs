/*
 * Scores a melee attack by the units besides its target that the tail's selector catches from the
 * attacking position.
 */
using KalnCore;

namespace KalnBattle.AI;

public sealed class PrehensilePincerTailPlaybook() : TriggeredAbilityPlaybook<PrehensilePincerTailAbility>(TriggeredAbilityType.PrehensilePincerTail)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        if (!IsMeleeAttack(utilityCase)) return 0;
        var context = new AbilityEntities(caster: utilityCase.Caster, target: utilityCase.Target, casterTiles: utilityCase.CasterPosition.Tiles);
        // Entities are resolved to their units before the comparison, so the target itself is left
        // out; two others give twice the weight.
        return Ability.GetTargets().Select(context).Count(entity => !Equals(entity.GetUnit(State), utilityCase.Target))
            * utilityConfig.Get("PEHENSILEPINCERTAIL_AdjacentFriend");
    }
}
