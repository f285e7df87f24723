/*
 * Scores an attack as the number of targets the ability would reach from the caster's ranged
 * weapon, times a configured weight.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers targets with many other enemies around them, because the attack hits several.</summary>
public sealed class ShotsquallPlaybook() : TriggeredAbilityPlaybook<ShotsquallAbility>(TriggeredAbilityType.Shotsquall)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        // Without a ranged weapon there is no range to count targets in, so the utility is zero.
        if (Query.FindRangedWeapon(utilityCase.Caster)?.Value is not { } weapon) return 0;
        // A weapon whose range is null is queried with 0. Three counted targets at a weight of 2
        // give 6.
        return ShotsquallAbility.GetAllTargets(DSL, DSL.Direct(weapon.Range ?? 0))
                .Count(new AbilityEntities(caster: utilityCase.Caster, owner: utilityCase.Caster, target: utilityCase.Target))
            * utilityConfig.Get("SHOTSQUALL_AdjacentEnemies");
    }
}

public sealed class Shotsquall_NormalAttackPlaybook() : ABrem_NormalAttackPlaybook<IActiveAbility>(ActiveAbilityType.Shotsquall_NormalAttack);
