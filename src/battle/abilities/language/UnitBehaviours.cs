/*
 * Carries out ability actions that bring units back, place new ones, change their stats or turn
 * them. Each behaviour resolves its selectors and formulas when it is executed, then acts through
 * the operation processor. Revival is the exception: it only stores a pending revival on the unit
 * component. Spawning is the only action here that reports something in its result, namely the
 * units that were placed.
 */
namespace KalnBattle;

// Behaviours that revive, spawn, change and rotate units.

/// <summary>Prepares the revival of dead units, which takes place after all current events have been handled.</summary>
public sealed class ReviveBehaviour(
    ITargetsSelector caster, ITargetsSelector targets, IAmountFormula hp, HealType healType, IMatchState state, IBattleQuery battleQuery,
    ITargetsSelector? targetsTile, AbilityOrEffect? triggeringAbility) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var reviver = caster.SelectUnit(entities, UnitSelectionType.Any);
        var units = targets.SelectUniqueUnits(entities, UnitSelectionType.Any);
        // Tiles are matched to units by index, and a unit that is skipped still uses up its index.
        // With three units and two tiles, the third unit gets no position.
        var tiles = targetsTile?.SelectTiles(entities);
        for (var i = 0; i < units.Count; i++)
        {
            if (!IsValidTarget(units[i])) continue;
            // The amount is capped by what the unit may have: 10 with a maximum of 6 gives 6.
            var health = Math.Min(hp.Calculate(entities), battleQuery.GetMaximumReviveHealth(units[i]));
            var component = units[i].GetComponent<UnitComponent>();
            // The stronger revival wins, and on equal health the earlier one stays. Without a
            // pending revival the comparison with null is false, so a new one is stored.
            if (component.PendingRevive?.Health >= health) continue;
            component.PendingRevive = new()
            {
                Health = health,
                Position = i < tiles?.Count ? new UnitPosition(tiles[i]) : (UnitPosition?)null,
                TriggeringCaster = reviver?.Id,
                TriggeringAbilityOrEffect = triggeringAbility,
            };
        }
        return default;
    }

    /// <summary>
    /// The unit needs a main tile that is not temporary, even when another tile has been chosen for
    /// its return.
    /// </summary>
    private bool IsValidTarget(IEntity unit) =>
        battleQuery.GetMaximumReviveHealth(unit) > 0 && unit.GetMainTile(state) is { } tile && !tile.IsTemporary() && battleQuery.CanBeRevived(unit, healType);
}

/// <summary>Spawns units on tiles. Units that arrive in their own side's turn do not act in it, unless they are heroes or steppable.</summary>
public sealed class SpawnUnitBehaviour : AbilityBehaviour
{
    private readonly ITargetsSelector _parentSelector, _tilesSelector;
    private readonly IStringFormula? _spawnUnitId;
    private readonly SpawnUnitOptions _options;
    private readonly List<(IStringFormula UnitId, SpawnUnitOptions Options)>? _randomUnitOptions;
    private readonly IMatchState _state;
    private readonly IPseudoRNG _random;

    /// <summary>
    /// Delegates with a null list and then sets the fixed unit, so only one of the two sources of
    /// units is filled.
    /// </summary>
    public SpawnUnitBehaviour(
        ITargetsSelector parentSelector, ITargetsSelector tilesSelector, IStringFormula spawnUnitId, SpawnUnitOptions options, IMatchState state,
        IPseudoRNG random)
        : this(parentSelector, tilesSelector, null, state, random) => (_spawnUnitId, _options) = (spawnUnitId, options);

    /// <summary>Spawns units of one kind, chosen at random from several.</summary>
    public SpawnUnitBehaviour(
        ITargetsSelector parentSelector, ITargetsSelector tilesSelector, List<(IStringFormula UnitId, SpawnUnitOptions Options)>? randomUnitOptions,
        IMatchState state, IPseudoRNG random)
    {
        _parentSelector = parentSelector;
        _tilesSelector = tilesSelector;
        _randomUnitOptions = randomUnitOptions;
        _state = state;
        _random = random;
    }

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var parent = _parentSelector.SelectFirst(entities);
        var playerId = parent.GetOriginalPlayer(_state)?.Id ?? EntityId.NO_ENTITY;
        // A fixed unit takes precedence and draws no random number. Otherwise one draw is made for
        // the whole execution, so all tiles get the same kind of unit. Without any options the
        // formula is null and nothing is spawned.
        var (unitIdFormula, options) = _spawnUnitId != null ? (_spawnUnitId, _options)
            : _randomUnitOptions is { Count: > 0 } ? _randomUnitOptions[_random.Next(_randomUnitOptions.Count)]
            : default;
        if (unitIdFormula?.Calculate(entities)?.Value is not { } unitId) return default;

        // A new list, so that adding the calculated modifiers does not change the configured ones.
        var stats = new List<StatModifier>(options.OverrideStats ?? []);
        foreach (var formula in options.OverrideStatsFormulas ?? []) stats.Add(new(formula.Stat, formula.Formula.Calculate(entities), false, null));
        var tiles = _tilesSelector.SelectUniqueTiles(entities).GetIds();

        var spawned = new List<IEntity>();
        if (_options.IsMultiTileUnit) Spawn(entities, tiles);
        else foreach (var tile in tiles) Spawn(entities, [tile]);

        // Runs after all units have been placed, so a behaviour that looks at the board sees the
        // whole group.
        foreach (var unit in spawned)
        {
            // The new unit is added to the context, which lets the behaviour refer to it.
            options.Behaviour?.Execute(new AbilityEntities(entities, unit), processor);
            if (playerId == _state.GetCurrentPlayerEntityId() && !unit.HasTrait(UnitTrait.Steppable) && !unit.HasTrait(UnitTrait.Hero))
                processor.FinishUnitTurn(unit);
            // This option ends the turn whichever side is playing, and for heroes and steppable
            // units too.
            if (options.EndUnitsTurn) processor.FinishUnitTurn(unit);
        }
        return new() { SpawnedUnits = spawned };

        // One blocked tile prevents the whole unit: if one of four feet is taken, nothing is
        // placed. A tile whose occupant is steppable counts as free.
        void Spawn(in AbilityEntities context, List<EntityId> feet)
        {
            // Another unit that was spawned at the same moment may have taken the tiles.
            if (feet.Exists(id => _state.Get(id) is { } tile && !tile.IsEmpty() && !tile.HasSteppableUnit(_state))) return;
            var unit = processor.AddUnit(unitId, feet, playerId, SpawnSource.Ability, new()
            {
                Parent = parent?.Id ?? EntityId.NO_ENTITY,
                OverrideType = options.OverrideType,
                OverrideStats = stats,
                OverrideAbilitiesLevel = options.OverriderAbilitiesLevel?.Calculate(context),
                OverrideAbilitiesVariableMultiplierPercentage = options.OverrideAbilitiesVariableMultiplierPercentage?.Calculate(context),
                OverrideQuestId = options.QuestId,
                OverrideLevel = options.Level,
                InstantBehaviour = options.BehaviourBeforeTriggers,
                TransformToCurrentRarity = options.TransformToCurrentRarity,
            }).UnitAdded;
            // Adding can fail and give no unit, so only units that exist reach the follow-up steps
            // and the result.
            if (unit != null) spawned.Add(unit);
        }
    }
}

/// <summary>Changes stats permanently.</summary>
public sealed class TransformUnitBehaviour(
    ITargetsSelector unitsSelector, IEnumerable<StatModifierFormula>? statModifierFormulas, IEnumerable<StatModifier>? statModifiers,
    UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable, bool isHiddenModification = false) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var stats = new List<StatModifier>(statModifiers ?? []);
        // Formulas are calculated once, before any unit is changed, so all units get the same
        // amounts and changing the first cannot affect the next.
        foreach (var formula in statModifierFormulas ?? [])
            stats.Add(new(formula.Stat, formula.Formula.Calculate(entities), false, formula.Entity?.SelectFirst(entities)?.Id ?? EntityId.NO_ENTITY));
        // Each unit gets its own copy of the list, because the operation may change it.
        foreach (var unit in unitsSelector.SelectUniqueActors(entities, selectionType)) processor.TransformUnit(unit, [.. stats], isHiddenModification);
        return default;
    }
}

/// <summary>Turns a unit to face a direction. Does nothing without a direction.</summary>
public sealed class RotateUnitBehavior(ITargetsSelector unitSelector, IVectorFormula directionFormula) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (unitSelector.SelectUnit(entities) is { } unit && directionFormula.Calculate(entities) is { } direction) processor.RotateUnit(unit, direction);
        return default;
    }
}
