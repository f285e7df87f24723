namespace KalnBattle;

/// <summary>Hits that come on top of an attack, with damage and a profile of their own.</summary>
public abstract class AddedHitsEffect(AbilityOrEffect sourceAbility, UnitEffectType? unitEffectType = null) : BonusEffect(sourceAbility, unitEffectType)
{
    /// <summary>Anything between the two, and their average in predictions.</summary>
    protected EffectAdditionalHits Hits(
        AbilityTrigger when, IAmountFormula min, IAmountFormula max, DamageProfileType? profile, IAmountFormula hits, bool forceOverkill = false) =>
        EffectAdditionalHits.Create(when, DSL.RandomAmount(min, max), profile ?? DamageProfileType.None, hits, forceOverkill, DSL.Average(min, max));

    protected EffectAdditionalHits Hits(
        AbilityTrigger when, IAmountFormula damage, DamageProfileType? profile, IAmountFormula hits, bool forceOverkill = false) =>
        EffectAdditionalHits.Create(when, damage, profile ?? DamageProfileType.None, hits, forceOverkill);

    /// <summary>The first hit of the attack again, but no more than the ability allows.</summary>
    protected EffectAdditionalHits FirstHitAgain(AbilityTrigger when, IAmountFormula? hits = null) =>
        EffectAdditionalHits.Create(when, DSL.FirstHitDamageInCurrentAttack(), DamageProfileType.None, hits, maxDamage: Variable(Var.maxDmg));
}
