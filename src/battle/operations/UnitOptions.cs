namespace KalnBattle;

/// <summary>The properties of a new unit that differ from its configuration.</summary>
public struct AddUnitOptions
{
    public int? Group;

    /// <summary>The unit that spawned it.</summary>
    public EntityId? Parent;

    public UnitOverrideType? OverrideType;
    public bool IsBoss;
    public List<StatModifier>? OverrideStats;

    /// <summary>The level of all the unit's abilities.</summary>
    public int? OverrideAbilitiesLevel;

    /// <summary>The scale of the abilities' values, used with <see cref="OverrideAbilitiesLevel"/>; 100 when null.</summary>
    public int? OverrideAbilitiesVariableMultiplierPercentage;

    public string? OverrideQuestId;
    public int? OverrideLevel;

    /// <summary>A behaviour that runs on the unit as soon as it is added to a running match.</summary>
    public IAbilityBehaviour? InstantBehaviour;

    public bool IsClone;

    /// <summary>Whether a tile with a steppable unit counts as free.</summary>
    public bool AllowSteppables;

    /// <summary>Whether the unit gets the rarity that its owner has reached.</summary>
    public bool TransformToCurrentRarity;

    public override readonly string ToString() =>
        $"Group:{Group}, Parent:{Parent}, IsBoss:{IsBoss}, OverrideStats:{(OverrideStats == null ? "" : $"[{string.Join(", ", OverrideStats)}]")}";
}

/// <param name="UnitAdded">The new unit; null when none was added.</param>
public readonly record struct AddUnitResult(IEntity? UnitAdded);

public struct AddMachineOptions
{
    public bool IsClone;
}

/// <param name="MachineAdded">The new machine; null when none was added.</param>
public readonly record struct AddMachineResult(IEntity? MachineAdded);

public struct ResurrectUnitOptions
{
    /// <summary>Whether the unit may act at once. Otherwise its turn is over.</summary>
    public bool SkipEndTurn;
}

public struct MoveUnitOptions
{
    /// <summary>The ability with which each step is displayed.</summary>
    public TriggeredAbilityType? MovementAbility;

    /// <summary>Replaces the unit's own way of moving.</summary>
    public PathfinderType? OverridePathfinderType;

    public bool SkipArrivedAtFinalTileFlag;
    public bool SkipMovedFlag;
    public bool SkipPreMoveTrigger;

    /// <summary>Whether the unit moves even if effects prevent it.</summary>
    public bool IgnoreUnitMovementBlockers;

    /// <summary>Whether the unit leaves the board when there is no target position.</summary>
    public bool AllowNullTargetPosition;

    /// <summary>Whether abilities may have blocked the way since the move was planned. The unit then stays, without an error.</summary>
    public bool MayBeBlocked;
}
