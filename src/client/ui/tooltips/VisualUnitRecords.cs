using KalnBattle;

namespace KalnClient;

/// <summary>What replaces a stat.</summary>
public sealed class StatOverrideData
{
    /// <summary>None while nothing replaces the stat.</summary>
    public int? Value;

    /// <summary>Whether modifications still add to the value.</summary>
    public bool IsModifiable;
    public EntityId? EntityId;
}

/// <summary>One icon, and the effects that it stands for.</summary>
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
