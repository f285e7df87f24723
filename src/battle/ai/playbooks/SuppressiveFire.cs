/*
 * Adds a configured value to attacks on a target with the overwatch effect, unless the attacking
 * tile is adjacent to it.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers ranged attacks on enemies in overwatch.</summary>
public sealed class SuppressiveFirePlaybook() : TriggeredAbilityPlaybook<SuppressiveFireAbility>(TriggeredAbilityType.SuppressiveFire)
{
    /// <summary>
    /// An overwatch effect counts even while inactive; both conditions must hold, otherwise the
    /// utility is 0.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.Target.HasEffect(State, EffectType.Overwatch_AutoAttack, onlyActive: false)
        && !Query.AreEntitiesAdjacent(utilityCase.CasterTile, utilityCase.Target)
            ? utilityConfig.Get("SUPPRESSIVEFIRE_TargetWithOverwatch")
            : 0;
}
