/*
 * Predicts one hit whose base damage is raised by a percentage for each attack the caster has
 * made.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Predicts the damage, which grows with each attack that the caster has made.</summary>
public sealed class MartialInspirationPlaybook() : ComparablePlaybook<MartialInspirationAbility>(ActiveAbilityType.MartialInspiration)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        int amount = Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState);
        int percentage = Ability.Config.GetVariableForLevel(AbilityVariableType.extraDmgPct, abilityState);
        // A caster without a UnitComponent counts as having made no attacks, which leaves the
        // multiplier at 1.
        int attacks = caster.TryGetComponent(out UnitComponent? unit) ? unit.TotalAttacksMade : 0;
        // The cast comes before the division to keep the fraction: 20 percent and 3 attacks give
        // 160 / 100 = 1.6.
        int damage = (int)DamageCalculations.CalculateBaseDamageWithModifiers(amount, (Fix64)(percentage * attacks + 100) / 100);
        return [new(target, Query.GetMultiHitAttackPrediction(
            caster, target, casterPosition, ActiveAbilityType, damage, Ability.GetDamageProfileOrDefault(DamageProfileType.None), 1))];
    }
}
