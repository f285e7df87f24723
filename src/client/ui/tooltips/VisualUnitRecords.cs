using KalnBattle;

namespace KalnClient;

/// <summary>A value that replaces a statistic.</summary>
public sealed class StatOverrideData
{
    /// <summary>The value; null while the statistic is not replaced.</summary>
    public int? Value;

    /// <summary>Whether modifications are still added to the value.</summary>
    public bool IsModifiable;
    public EntityId? EntityId;
}

/// <summary>An icon with the effects for which it stands.</summary>
public sealed class UnitEffectGroup
{
    public EffectType IconEffectType;
    public List<EntityId> EffectIds = [];
}

public sealed class UnitEffectState
{
    public EffectType Type;
    public int? RemainingTurns;
    public int CurrentLevel;
    public IVisualUnitData? BondedUnit;
    public IVisualUnitData? SourceUnit;
    public AbilityType? SourceAbility;
}

public sealed class UnitViewEffectState
{
    public ViewEffectType Type;
    public int? RemainingTurns;
    public List<UnitViewEffectContributingEffect> ContributingEffects = [];
}

public sealed class UnitViewEffectContributingEffect
{
    public EntityId EffectId;
    public bool isStatModifier;
    public StatType? StatType;
    public int StatValue;
    public bool IsChain;
}
