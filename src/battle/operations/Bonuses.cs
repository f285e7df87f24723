namespace KalnBattle;

/// <summary>The change that one source makes to damage. Null numbers change nothing.</summary>
public struct DamageBonus
{
    public DamageModifierSource ModifierSourceType;
    public List<IEntity>? Sources;
    public AbilityOrEffect? AbilityOrEffect;

    /// <summary>The change in percent.</summary>
    public int? Multiplier;

    public int? Addition;
    public int? Subtraction;

    /// <summary>The points of armour that the damage ignores.</summary>
    public int? IgnoreArmor;

    /// <summary>The damage that replaces the computed one.</summary>
    public int? Override;

    /// <summary>A change in percent, limited to <see cref="Cap"/> points.</summary>
    public int? CapModifier;

    public int? Cap;

    /// <summary>The damage that passes armour, in percentage points.</summary>
    public int? Piercing;

    /// <summary>The effect that gives the bonus; null when it comes from the units' positions or traits.</summary>
    public EffectType? Effect;

    /// <summary>1 when the bonus makes the hit stronger, -1 when it makes it weaker.</summary>
    public readonly int Direction =>
        Math.Sign((Multiplier ?? 0) + (Addition ?? 0) - (Subtraction ?? 0) + (CapModifier ?? 0) + (IgnoreArmor ?? 0) + (Piercing ?? 0));

    public override readonly string ToString() =>
        $"[DamageBonus ModifierSourceType:{ModifierSourceType}, Sources:{BonusTexts.Join(Sources)}, AbilityOrEffect:{AbilityOrEffect}, " +
        $"Multiplier:{Multiplier}, Addition:{Addition}, Subtraction:{Subtraction}]";
}

/// <summary>The change that one source makes to healing.</summary>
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

/// <summary>The change that one source makes to repairs.</summary>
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

/// <summary>The change that one source makes to the number of hits.</summary>
public struct HitsBonus
{
    public List<IEntity>? Sources;
    public AbilityOrEffect? AbilityOrEffect;
    public int? Addition;
    public int? Minimum;
    public int? Override;

    /// <summary>Whether the number of hits goes back to the weapon's own.</summary>
    public bool Reset;
}

/// <param name="Addition">The change of the chance, in percentage points.</param>
public readonly record struct ChanceBonus(int Addition);

/// <param name="Amount">The damage that passes armour, in percentage points.</param>
public readonly record struct PiercingBonus(int Amount);

/// <summary>The hits that an effect adds to an attack.</summary>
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
