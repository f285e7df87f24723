/*
 * Rates attacks by the units around their target and supplies the fire that the strike may leave
 * on a tile.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers targets with many adjacent enemies. Only ranged attacks also hurt the friends next to the target.</summary>
public sealed class FireOfAbsolutionPlaybook()
    : StrikesAroundPlaybook<FireOfAbsolutionAbility>(TriggeredAbilityType.FireOfAbsolution, Var.dmg)
{
    /// <summary>
    /// The configured chance is a percentage, converted here to a probability.
    /// </summary>
    protected override ProbableEffectEvent? GetGround(IEntity tile) => new(tile, EffectType.Fire, Config.GetNumberConstant(Const.chance).Pct());

    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        // The ability's own strikes earn nothing, so its value is not counted again for them.
        if (utilityCase.AbilityType?.TriggeredAbility == TriggeredAbilityType) return 0;
        var player = utilityCase.Caster.GetCurrentOwnerEntityId();
        // Melee attacks get the neighbour weights only, others also the base class's utility.
        return Query.GetAdjacentFriends(utilityCase.Target, player).Count * utilityConfig.Get("FIREOFABSOLUTION_AdjacentFriend")
            + Query.GetAdjacentEnemies(utilityCase.Target, player).Count * utilityConfig.Get("FIREOFABSOLUTION_AdjacentEnemy")
            + (IsMeleeAttack(utilityCase) ? 0 : base.CalculateAttackUtility(utilityCase, utilityConfig));
    }
}
