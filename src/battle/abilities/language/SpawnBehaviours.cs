namespace KalnBattle;

// Behaviours that copy, replace and resurrect units, and that give points for drafts and reinforcements.

public struct CloneUnitOptions
{
    /// <summary>Runs for each clone when all of them are on the board, with the clone as the target.</summary>
    public IAbilityBehaviour? Behaviour;

    public List<StatModifierFormula>? OverrideStatsFormulas;
}

/// <summary>Spawns copies of a unit on tiles, for the cloner's first owner. They do not act this turn.</summary>
public sealed class CloneUnitBehaviour(
    IMatchState state, IOperationProcessor operationProcessor, ITargetsSelector clonerSelector, ITargetsSelector targetSelector,
    ITargetsSelector tilesSelector, CloneUnitOptions options = default) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var cloner = clonerSelector.SelectFirst(entities);
        List<IEntity> spawned = [];
        if (targetSelector.SelectFirst(entities) is not { } original) return new() { SpawnedUnits = spawned };
        var playerId = cloner.GetOriginalPlayer(state)?.Id ?? EntityId.NO_ENTITY;
        var stats = GetStatsToOverride(entities);
        foreach (var tile in tilesSelector.SelectTiles(entities))
        {
            var clone = processor.AddUnit(
                original.GetUnitId(), [tile.Id], playerId, SpawnSource.Ability, new() { OverrideStats = stats, IsClone = true }).UnitAdded;
            if (clone == null) continue;
            operationProcessor.FinishUnitTurn(clone);
            spawned.Add(clone);
        }
        foreach (var clone in spawned) options.Behaviour?.Execute(entities with { Target = clone }, processor);
        return new() { SpawnedUnits = spawned };
    }

    public List<StatModifier> GetStatsToOverride(in AbilityEntities entities)
    {
        List<StatModifier> stats = [];
        foreach (var formula in options.OverrideStatsFormulas ?? []) stats.Add(new(formula.Stat, formula.Formula.Calculate(entities), false, null));
        return stats;
    }
}

public struct CloneMachineOptions
{
    /// <summary>Runs with the clone as the target.</summary>
    public IAbilityBehaviour? Behaviour;
}

/// <summary>Gives the cloner's first owner a copy of a machine. It does not act this turn.</summary>
public sealed class CloneMachineBehaviour(
    IMatchState state, IOperationProcessor operationProcessor, ITargetsSelector clonerSelector, ITargetsSelector targetSelector,
    CloneMachineOptions options = default) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var cloner = clonerSelector.SelectFirst(entities);
        if (targetSelector.SelectMachine(entities) is not { } original) return default;
        List<IEntity> spawned = [];
        var playerId = cloner.GetOriginalPlayer(state)?.Id ?? EntityId.NO_ENTITY;
        if (processor.AddMachine(original.GetUnitId(), playerId, new() { IsClone = true }).MachineAdded is { } clone)
        {
            operationProcessor.FinishUnitTurn(clone);
            spawned.Add(clone);
            options.Behaviour?.Execute(entities with { Target = clone }, processor);
        }
        return new() { SpawnedUnits = spawned };
    }
}

/// <summary>Replaces each unit by another. Of the options only the stats are used.</summary>
public sealed class ReplaceUnitBehaviour(ITargetsSelector unit, IStringFormula unitToSpawnId, IMatchState state, SpawnUnitOptions options) : AbilityBehaviour
{
    public ReplaceUnitBehaviour(ITargetsSelector unit, string unitToSpawnId, IMatchState state, SpawnUnitOptions options)
        : this(unit, new DirectStringFormula(unitToSpawnId), state, options) { }

    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (unitToSpawnId.Calculate(entities)?.Value is not { } unitId) return default;
        foreach (var replaced in unit.SelectUniqueUnits(entities))
        {
            var tileId = replaced.GetMainTileId(state);
            // A unit that is off the board, for example because it has burrowed, has no tile for a replacement.
            if (tileId == EntityId.NO_ENTITY) continue;
            var playerId = replaced.GetOriginalPlayer(state)?.Id ?? EntityId.NO_ENTITY;
            var group = replaced.GetComponent<UnitComponent>().Group;
            List<StatModifier> stats = [.. options.OverrideStats ?? []];
            foreach (var formula in options.OverrideStatsFormulas ?? []) stats.Add(new(formula.Stat, formula.Formula.Calculate(entities), false, null));
            processor.RemoveUnit(replaced, removeEffects: true, keepActive: false);
            processor.AddUnit(unitId, [tileId], playerId, SpawnSource.Replace, new() { Group = group, Parent = replaced.Id, OverrideStats = stats });
        }
        return default;
    }
}

/// <summary>Resurrects dead units on tiles, the first unit on the first tile, and so on.</summary>
public sealed class ResurrectBehaviour(
    IMatchState state, IBattleQuery battleQuery, ITargetsSelector targets, ITargetsSelector targetTiles, IAmountFormula hp, HealType healType,
    AbilityType? abilityType, ResurrectUnitOptions options = default) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        var health = hp.Calculate(entities);
        var units = targets.SelectUniqueUnits(entities, UnitSelectionType.Any).FindAll(IsValidTarget);
        var tiles = targetTiles.SelectTiles(entities);
        for (var i = 0; i < units.Count && i < tiles.Count; i++) processor.ResurrectUnit(units[i], healType, tiles[i], health, abilityType, options);
        return default;
    }

    public bool IsValidTarget(IEntity target) => !target.IsAlive(state) && battleQuery.CanBeResurrected(target, healType);
}

/// <summary>A chain that spawns units at its targets.</summary>
/// <param name="extraBehaviour">A further behaviour that gets the units spawned at each target.</param>
public sealed class ChainSpawnBehaviour(
    DSLFactory dsl, IAmountFormula maxTargets, AbilityBehaviour spawnUnitBehaviour, ITargetsSelector preselectedTargetsSelector,
    Func<TargetsSelector, TargetsSelector> targetsSelector, AbilityBehaviour? extraBehaviour = null,
    Func<TargetsSelector, IAmountFormula>? maxTargetsExtra = null, ChainBehaviourOptions? chainOptions = null)
    : ChainBehaviourBehaviour(
        dsl, maxTargets, preselectedTargetsSelector, targetsSelector, spawnUnitBehaviour & (extraBehaviour ?? dsl.Nothing()), chainOptions, maxTargetsExtra);

/// <summary>Gives the entity's player a reinforcement point.</summary>
public sealed class AddReinforcementPointBehaviour(ITargetsSelector entitySelector, IMatchState state) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (entitySelector.SelectFirst(entities).GetCurrentPlayer(state) is { } player) processor.AddReinforcementPoint(player);
        return default;
    }
}

/// <summary>Gives the entity's player a draft of a fallen hero.</summary>
public sealed class AddResurrectDraftPointBehaviour(ITargetsSelector entitySelector, IMatchState state) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (entitySelector.SelectFirst(entities).GetCurrentPlayer(state) is { } player) processor.AddResurrectDraftPoint(player);
        return default;
    }
}

/// <summary>Raises the loot that the player gets for the units. The target is only published.</summary>
public sealed class IncreaseLootMultiplierBehaviour(ITargetsSelector units, ITargetsSelector target, IAmountFormula amount) : AbilityBehaviour
{
    public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor)
    {
        if (target.SelectUnit(entities, UnitSelectionType.OnlyTargetable) is not { } richer) return default;
        var percentage = amount.Calculate(entities);
        foreach (var unit in units.SelectUniqueUnits(entities)) processor.IncreaseLootMultiplier(unit, richer, percentage);
        return default;
    }
}
