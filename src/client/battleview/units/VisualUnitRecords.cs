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
    public AUnitView? BondedUnit;
    public AUnitView? SourceUnit;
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

/// <param name="FeetTiles">What the unit stands on after this node.</param>
/// <param name="IsSwitch">Whether the unit swaps places with another.</param>
/// <param name="LastRotateTarget">What the unit faces at the end; none leaves it as it is.</param>
public readonly record struct UnitMovementPathNode(List<TileView> FeetTiles, bool IsLastOfPath, bool IsSwitch = false, TileView? LastRotateTarget = null);
