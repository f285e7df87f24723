namespace KalnBattle;

/// <summary>A bonus of an effect to an attack, healing or a repair, and its condition.</summary>
public struct EffectBonus
{
    public AbilityTrigger Trigger;

    /// <summary>The change in percent; negative for a reduction.</summary>
    public IAmountFormula? Multiplicator;

    public IAmountFormula? Addition;
    public IAmountFormula? Subtraction;

    /// <summary>The lowest result; only for hits.</summary>
    public IAmountFormula? Minimum;

    public IAmountFormula? Override;

    /// <summary>Whether the number of hits goes back to the weapon's own; only for hits.</summary>
    public bool Reset;

    /// <summary>The entities displayed as the source.</summary>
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

/// <summary>A change in percent that is limited to a number of points.</summary>
public struct CappedEffectBonus
{
    public AbilityTrigger Trigger;
    public IAmountFormula Multiplicator;
    public IAmountFormula Max;

    public static CappedEffectBonus Create(AbilityTrigger trigger, IAmountFormula multiplicator, IAmountFormula max) =>
        new() { Trigger = trigger, Multiplicator = multiplicator, Max = max };
}

/// <summary>Additional hits for an attack, with their own damage.</summary>
public struct EffectAdditionalHits
{
    public AbilityTrigger Trigger;
    public IAmountFormula Damage;
    public IAmountFormula PredictionDamage;

    /// <summary>The number of hits; 1 when null.</summary>
    public IAmountFormula? Hits;

    public IAmountFormula? DamageCap;
    public IDamageProfileSelector DamageProfileType;
    public bool ForceOverkill;

    /// <param name="predictionDamageFormula">The damage for predictions; the damage itself when null.</param>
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

/// <summary>A damage profile that replaces that of an attack.</summary>
public struct EffectOverrideDamageProfileType
{
    public AbilityTrigger Trigger;
    public DamageProfileType DamageProfileType;

    public static EffectOverrideDamageProfileType Create(AbilityTrigger trigger, DamageProfileType damageProfileType) =>
        new() { Trigger = trigger, DamageProfileType = damageProfileType };
}

/// <summary>A change of a unit's movement range.</summary>
public struct EffectRangeBonus
{
    /// <summary>The condition; null when the bonus always applies.</summary>
    public AbilityTrigger Trigger;

    public int ExtraRange;

    /// <summary>The tiles for which the extra range applies.</summary>
    public Func<IEntity, bool> ExtraRangeCondition;

    public int? ReduceRange;
}
