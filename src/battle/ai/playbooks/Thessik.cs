/*
 * Values the passive as the mean score of its extra hit over the possible targets, since which
 * unit will be struck is not known beforehand.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Adds the psychic damage to a random unit next to the target of a ranged attack.</summary>
public sealed class ThessikPlaybook() : StrikingPassivePlaybook<ThessikExtraAttackAbility>(TriggeredAbilityType.ThessikExtraAttack)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        var (caster, position, target) = (utilityCase.Caster, utilityCase.CasterPosition, utilityCase.Target);
        // The negated pattern also matches null, so a missing weapon gives 0 just like a melee or
        // non-psychic one.
        if (!IsRegularAttack(utilityCase)
            || Query.GetAttackWeaponForDefaultNormalAttack(caster, position.Tiles, target)?.Value is not { IsMelee: false, DamageProfileType: DamageProfileType.Psychic })
            return 0;
        int damage = Ability.GetAttackDamage().Calculate(new AbilityEntities(owner: caster));
        // Hits scored 4, 0 and 2 would add 2.
        return Average(
            Ability.PossibleTargets().SelectUniqueUnits(new AbilityEntities(caster: caster, target: target)),
            unit => ScoreHit(caster, position, unit, TriggeredAbilityType, damage, DamageProfileType.Psychic));
    }
}
