namespace KalnBattle;

/// <summary>A stat and one of its parts, such as the current or the initial value.</summary>
public readonly record struct Stat(StatType Type, StatPart Part)
{
    public override string ToString() => $"({Type} {Part})";
}

/// <summary>Sets one part of a stat.</summary>
/// <param name="IsModifiable">Whether an overridden stat can still be modified.</param>
/// <param name="EntityId">The source of the change.</param>
public readonly record struct StatModifier(Stat Stat, int Value, bool IsModifiable, EntityId? EntityId)
{
    public StatModifier(Stat stat, int value, EntityId entityId) : this(stat, value, false, entityId) { }

    public StatModifier(StatType statType, StatPart statPart, int value) : this(new Stat(statType, statPart), value, false, null) { }

    public override string ToString() => $"({Stat} -> {Value})";
}

public readonly record struct StatValue(StatType StatType, int Value)
{
    public override string ToString() => $"[{StatType}:{Value}]";
}

/// <summary>One contribution to a stat that sums several.</summary>
public readonly record struct MultiValueStatChangeEntry(StatType StatType, int Value, EntityId? EntityId);

/// <summary>The configured adjustment of a unit placed at the start of a battle.</summary>
public class UnitModifier
{
    public UnitModificationType ModificationType;
    /// <summary>The stat or ability that is changed.</summary>
    public string? Id;
    /// <summary>For abilities the names of the variables or constants, separated by commas; empty for all variables.</summary>
    public string? SubId;
    public bool IsBuff;
    public bool IsPercentage;
    public int Amount;
}
