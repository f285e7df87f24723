namespace KalnBattle;

/// <summary>What an effect adds to numbers of an attack, a heal or a repair, and when.</summary>
public struct EffectBonus
{
    public AbilityTrigger Trigger;

    /// <summary>In percent; negative to take away.</summary>
    public IAmountFormula? Multiplicator;

    public IAmountFormula? Addition;
    public IAmountFormula? Subtraction;

    /// <summary>Only for hits.</summary>
    public IAmountFormula? Minimum;

    public IAmountFormula? Override;

    /// <summary>Only for hits: back to those of the weapon.</summary>
    public bool Reset;

    /// <summary>Who is shown as the source.</summary>
    public ITargetsSelector? Sources;

    public AbilityOrEffect? AbilityOrEffect;

    public static EffectBonus ForAddition(AbilityTrigger trigger, IAmountFormula addition, ITargetsSelector? sources, AbilityOrEffect? abilityOrEffect) =>
        new() { Trigger = trigger, Addition = addition, Sources = sources, AbilityOrEffect = abilityOrEffect };

    public static EffectBonus ForAdditionWithMinimum(
        AbilityTrigger trigger, IAmountFormula addition, IAmountFormula minimum, ITargetsSelector? sources, AbilityOrEffect? abilityOrEffect) =>
        ForAddition(trigger, addition, sources, abilityOrEffect) with { Minimum = minimum };

    public static EffectBonus ForSubtraction(
        AbilityTrigger trigger, IAmountFormula damageSubtraction, ITargetsSelector? sources, AbilityOrEffect? abilityOrEffect) =>
        new() { Trigger = trigger, Subtraction = damageSubtraction, Sources = sources, AbilityOrEffect = abilityOrEffect };

    public static EffectBonus ForPercentIncrease(
        AbilityTrigger trigger, IAmountFormula bonusPct, ITargetsSelector? sources, AbilityOrEffect? abilityOrEffect) =>
        new() { Trigger = trigger, Multiplicator = bonusPct, Sources = sources, AbilityOrEffect = abilityOrEffect };

    public static EffectBonus ForPercentDecrease(
        AbilityTrigger trigger, IAmountFormula reductionPct, ITargetsSelector? sources, AbilityOrEffect? abilityOrEffect) =>
        ForPercentIncrease(trigger, new MultiplyAmount(new DirectAmount(-1), reductionPct), sources, abilityOrEffect);

    public static EffectBonus ForOverride(AbilityTrigger trigger, IAmountFormula @override, ITargetsSelector? sources, AbilityOrEffect? abilityOrEffect) =>
        new() { Trigger = trigger, Override = @override, Sources = sources, AbilityOrEffect = abilityOrEffect };

    public static EffectBonus ForReset(AbilityTrigger trigger, ITargetsSelector? sources, AbilityOrEffect? abilityOrEffect) =>
        new() { Trigger = trigger, Reset = true, Sources = sources, AbilityOrEffect = abilityOrEffect };

    public static EffectBonus? ForPiercing(AbilityTrigger trigger, IAmountFormula amount) => new EffectBonus { Trigger = trigger, Addition = amount };
}

/// <summary>A percentage that never changes the damage by more than some points.</summary>
public struct CappedEffectBonus
{
    public AbilityTrigger Trigger;
    public IAmountFormula Multiplicator;
    public IAmountFormula Max;

    public static CappedEffectBonus Create(AbilityTrigger trigger, IAmountFormula multiplicator, IAmountFormula max) =>
        new() { Trigger = trigger, Multiplicator = multiplicator, Max = max };
}

/// <summary>Hits that come on top of an attack, with damage of their own.</summary>
public struct EffectAdditionalHits
{
    public AbilityTrigger Trigger;
    public IAmountFormula Damage;
    public IAmountFormula PredictionDamage;

    /// <summary>1 when absent.</summary>
    public IAmountFormula? Hits;

    public IAmountFormula? DamageCap;
    public IDamageProfileSelector DamageProfileType;
    public bool ForceOverkill;

    /// <param name="predictionDamageFormula">The damage itself when absent.</param>
    public static EffectAdditionalHits Create(
        AbilityTrigger trigger, IAmountFormula damageFormula, DamageProfileType damageProfileType, IAmountFormula? hitsFormula = null,
        bool forceOverkill = false, IAmountFormula? predictionDamageFormula = null, IAmountFormula? maxDamage = null) => new()
    {
        Trigger = trigger,
        Damage = damageFormula,
        PredictionDamage = predictionDamageFormula ?? damageFormula,
        Hits = hitsFormula,
        DamageCap = maxDamage,
        DamageProfileType = new DirectDamageProfileSelector(damageProfileType),
        ForceOverkill = forceOverkill,
    };
}

/// <summary>Another damage profile for an attack.</summary>
public struct EffectOverrideDamageProfileType
{
    public AbilityTrigger Trigger;
    public DamageProfileType DamageProfileType;

    public static EffectOverrideDamageProfileType Create(AbilityTrigger trigger, DamageProfileType damageProfileType) =>
        new() { Trigger = trigger, DamageProfileType = damageProfileType };
}

/// <summary>A longer or shorter way to go.</summary>
public struct EffectRangeBonus
{
    /// <summary>None for always.</summary>
    public AbilityTrigger Trigger;

    public int ExtraRange;

    /// <summary>The tiles for which the extra range counts.</summary>
    public Func<IEntity, bool> ExtraRangeCondition;

    public int? ReduceRange;
}
