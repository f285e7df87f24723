namespace KalnBattle;

/// <summary>What a new unit has other than its configuration says.</summary>
public struct AddUnitOptions
{
    public int? Group;

    /// <summary>The unit that spawned it.</summary>
    public EntityId? Parent;

    public UnitOverrideType? OverrideType;
    public bool IsBoss;
    public List<StatModifier>? OverrideStats;

    /// <summary>The level of all its abilities.</summary>
    public int? OverrideAbilitiesLevel;

    /// <summary>Goes with <see cref="OverrideAbilitiesLevel"/>; 100 when absent.</summary>
    public int? OverrideAbilitiesVariableMultiplierPercentage;

    public string? OverrideQuestId;
    public int? OverrideLevel;

    /// <summary>Runs on the unit as soon as it is added to a running match.</summary>
    public IAbilityBehaviour? InstantBehaviour;

    public bool IsClone;

    /// <summary>A tile with a steppable unit counts as free.</summary>
    public bool AllowSteppables;

    /// <summary>The unit takes on the rarity that its owner has reached.</summary>
    public bool TransformToCurrentRarity;

    public override readonly string ToString() =>
        $"Group:{Group}, Parent:{Parent}, IsBoss:{IsBoss}, OverrideStats:{(OverrideStats == null ? "" : $"[{string.Join(", ", OverrideStats)}]")}";
}

/// <param name="UnitAdded">None when nothing was added.</param>
public readonly record struct AddUnitResult(IEntity? UnitAdded);

public struct AddMachineOptions
{
    public bool IsClone;
}

/// <param name="MachineAdded">None when nothing was added.</param>
public readonly record struct AddMachineResult(IEntity? MachineAdded);

public struct ResurrectUnitOptions
{
    /// <summary>The unit may act at once; otherwise its turn is over.</summary>
    public bool SkipEndTurn;
}

public struct MoveUnitOptions
{
    /// <summary>The ability under which each step is shown.</summary>
    public TriggeredAbilityType? MovementAbility;

    /// <summary>Replaces the unit's own way of moving.</summary>
    public PathfinderType? OverridePathfinderType;

    public bool SkipArrivedAtFinalTileFlag;
    public bool SkipMovedFlag;
    public bool SkipPreMoveTrigger;

    /// <summary>Moves even a unit that effects hold in its place.</summary>
    public bool IgnoreUnitMovementBlockers;

    /// <summary>Without a target position the unit leaves the board.</summary>
    public bool AllowNullTargetPosition;

    /// <summary>What came before may have closed the way. The unit stays then, and nobody has made a mistake.</summary>
    public bool MayBeBlocked;
}
