namespace KalnBattle;

/// <summary>What one source adds to damage or takes from it. Absent numbers change nothing.</summary>
public struct DamageBonus
{
    public DamageModifierSource ModifierSourceType;
    public List<IEntity>? Sources;
    public AbilityOrEffect? AbilityOrEffect;

    /// <summary>In percent.</summary>
    public int? Multiplier;

    public int? Addition;
    public int? Subtraction;

    /// <summary>Points of armour.</summary>
    public int? IgnoreArmor;

    /// <summary>Replaces the damage.</summary>
    public int? Override;

    /// <summary>In percent, at most <see cref="Cap"/> points.</summary>
    public int? CapModifier;

    public int? Cap;

    /// <summary>Percentage points of damage that pass armour.</summary>
    public int? Piercing;

    /// <summary>None where it comes from where the units stand or what they are.</summary>
    public EffectType? Effect;

    /// <summary>1 where it makes the blow stronger, -1 where it makes it weaker.</summary>
    public readonly int Direction =>
        Math.Sign((Multiplier ?? 0) + (Addition ?? 0) - (Subtraction ?? 0) + (CapModifier ?? 0) + (IgnoreArmor ?? 0) + (Piercing ?? 0));

    public override readonly string ToString() =>
        $"[DamageBonus ModifierSourceType:{ModifierSourceType}, Sources:{BonusTexts.Join(Sources)}, AbilityOrEffect:{AbilityOrEffect}, " +
        $"Multiplier:{Multiplier}, Addition:{Addition}, Subtraction:{Subtraction}]";
}

/// <summary>What one source adds to healing.</summary>
public struct HealBonus
{
    public DamageModifierSource ModifierSourceType;
    public List<IEntity>? Sources;
    public AbilityOrEffect? AbilityOrEffect;

    /// <inheritdoc cref="DamageBonus.Multiplier"/>
    public int? Multiplier;

    public int? Addition;

    public override readonly string ToString() =>
        BonusTexts.Describe(nameof(HealBonus), ModifierSourceType, Sources, AbilityOrEffect, Multiplier, Addition);
}

/// <summary>What one source adds to repairs.</summary>
public struct RepairBonus
{
    public DamageModifierSource ModifierSourceType;
    public List<IEntity>? Sources;
    public AbilityOrEffect? AbilityOrEffect;

    /// <inheritdoc cref="DamageBonus.Multiplier"/>
    public int? Multiplier;

    public int? Addition;

    public override readonly string ToString() =>
        BonusTexts.Describe(nameof(RepairBonus), ModifierSourceType, Sources, AbilityOrEffect, Multiplier, Addition);
}

/// <summary>What one source changes about the number of hits.</summary>
public struct HitsBonus
{
    public List<IEntity>? Sources;
    public AbilityOrEffect? AbilityOrEffect;
    public int? Addition;
    public int? Minimum;
    public int? Override;

    /// <summary>Back to the hits of the weapon.</summary>
    public bool Reset;
}

/// <param name="Addition">Percentage points.</param>
public readonly record struct ChanceBonus(int Addition);

/// <param name="Amount">Percentage points of damage that pass armour.</param>
public readonly record struct PiercingBonus(int Amount);

/// <summary>Hits that an effect adds to an attack.</summary>
public struct AdditionalHits
{
    public MinMaxDamage Damage;
    public int PredictionDamage;
    public int Hits;
    public DamageProfileType DamageProfileType;
    public bool ForceOverkill;
    public int? MaxDamage;
}

internal static class BonusTexts
{
    public static string Join(List<IEntity>? sources) => sources == null ? "" : string.Join(",", sources);

    public static string Describe(
        string name, DamageModifierSource type, List<IEntity>? sources, AbilityOrEffect? abilityOrEffect, int? multiplier, int? addition) =>
        $"[{name} ModifierSourceType:{type}, Sources:{Join(sources)}, AbilityOrEffect:{abilityOrEffect}, Multiplier:{multiplier}, Addition:{addition}]";
}
