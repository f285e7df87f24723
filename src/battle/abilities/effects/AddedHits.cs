namespace KalnBattle;

/// <summary>Base of effects that add hits to an attack, with their own damage and damage profile.</summary>
public abstract class AddedHitsEffect(AbilityOrEffect sourceAbility, UnitEffectType? unitEffectType = null) : BonusEffect(sourceAbility, unitEffectType)
{
    /// <summary>Hits with a random damage in the range. Predictions use its average.</summary>
    protected EffectAdditionalHits Hits(
        AbilityTrigger when, IAmountFormula min, IAmountFormula max, DamageProfileType? profile, IAmountFormula hits, bool forceOverkill = false) =>
        EffectAdditionalHits.Create(when, DSL.RandomAmount(min, max), profile ?? DamageProfileType.None, hits, forceOverkill, DSL.Average(min, max));

    protected EffectAdditionalHits Hits(
        AbilityTrigger when, IAmountFormula damage, DamageProfileType? profile, IAmountFormula hits, bool forceOverkill = false) =>
        EffectAdditionalHits.Create(when, damage, profile ?? DamageProfileType.None, hits, forceOverkill);

    /// <summary>Repeats the first hit of the attack, with at most the configured damage.</summary>
    protected EffectAdditionalHits FirstHitAgain(AbilityTrigger when, IAmountFormula? hits = null) =>
        EffectAdditionalHits.Create(when, DSL.FirstHitDamageInCurrentAttack(), DamageProfileType.None, hits, maxDamage: Variable(Var.maxDmg));
}
