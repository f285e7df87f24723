/*
 * Turns the ability's extra damage into a score by passing it to ScoreHit as a hit of its own,
 * with the damage profile of the weapon the normal attack would use.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Adds the extra damage of an attack for which the owner has to move next to the target.</summary>
public sealed class AvalancheOfMusclePlaybook() : StrikingPassivePlaybook<AvalancheOfMuscleAbility>(TriggeredAbilityType.AvalancheOfMuscle)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, tile, target) = (utilityCase.Caster, utilityCase.CasterTile, utilityCase.Target);
        // An attack made by this very ability is left out, so its bonus is not added to itself. No
        // tile, or the caster's present one, means no move.
        if (utilityCase.AbilityType?.TriggeredAbility == TriggeredAbilityType || tile == null || !target.IsUnit()
            || tile.Equals(caster.GetMainTile(State))) return 0;
        if (Query.AreEntitiesAdjacent(caster, target) || !Query.AreEntitiesAdjacent(tile, target)) return 0;
        if (Query.GetAttackWeaponForDefaultNormalAttack(caster, [tile], target)?.Value is not { } weapon) return 0;
        return ScoreHit(
            caster, new UnitPosition(tile), target, utilityCase.AbilityType, Ability.GetExtraDamage(GetAbilityState(caster)), weapon.DamageProfileType);
    }
}
