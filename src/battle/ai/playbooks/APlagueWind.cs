
/*
 * Builds damage predictions for an attack that spreads outwards from its target in three rings,
 * each with its own damage formula, and joins them into one list.
 */
namespace KalnBattle.AI;

/// <summary>Predicts the damage to the target, to the units around it, and to those around them.</summary>
public abstract class APlagueWindPlaybook<TAbility>(ActiveAbilityType activeAbilityType, UseWhen useWhen)
    : ComparablePlaybook<TAbility>(activeAbilityType, useWhen) where TAbility : PlagueWind
{
    protected (TargetsSelector Target, TargetsSelector Second, TargetsSelector Third) GetRings()
    {
        // The order matters: the second selector is built from the first, and the third from both.
        var target = Ability.GetTarget();
        var second = Ability.GetTargets2(target);
        return (target, second, Ability.GetTargets3(target, second));
    }

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var rings = GetRings();
        return
        [
            .. Strike(rings.Target, Ability.GetDamage1(abilityState)), .. Strike(rings.Second, Ability.GetDamage2(abilityState)),
            .. Strike(rings.Third, Ability.GetDamage3(abilityState)),
        ];

        // Hits and damage profile are the same for each ring. The chosen target stays the
        // reference point, while the ring's selector determines who is struck.
        List<ProbableDamageEvent> Strike(TargetsSelector ring, IAmountFormula damage) => GenerateMultiHitAttackPredictions(
            caster, casterPosition, target, ring, damage, Ability.GetHits(), Ability.GetDamageProfile());
    }
}
