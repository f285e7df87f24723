using KalnCore;

namespace KalnBattle;

// Selectors of units by attacks and kills, past and possible.

public sealed class UnitsAttackedThisTurnSelector(IMatchState state, ITargetsSelector attacker) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var units = new OrderedSet<IEntity>();
        if (attacker.SelectActor(entities, UnitSelectionType.Any)?.GetBaseUnitComponent() is not { } component) return units;
        foreach (var id in component.GetUnitsAttackedThisTurn())
            if (State.Get(id) is { } unit && unit.IsUnit())
                units.Add(unit);
        return units;
    }
}

public sealed class LastUnitAttackedBySelector(IMatchState state, ITargetsSelector attacker) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        attacker.SelectUnit(entities) is { } unit && State.Get(unit.GetComponent<UnitComponent>().GetLastUnitAttacked()) is { } attacked && attacked.IsUnit()
            ? [attacked]
            : [];
}

/// <summary>The killer of each unit. A killer of several units is selected several times.</summary>
public sealed class UnitKillerSelector(IMatchState state, ITargetsSelector units) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var killers = new List<IEntity>();
        foreach (var unit in units.SelectUniqueUnits(entities, UnitSelectionType.Any))
            if (unit.GetComponent<UnitComponent>().DeathReason is { } death && State.Get(death.KillerId) is { } killer && killer.IsUnit())
                killers.Add(killer);
        return killers;
    }
}

/// <summary>The dead units that were killed in melee.</summary>
/// <param name="ignoreDeathSource">Abilities and effects whose kills do not count.</param>
public sealed class WasKilledInMeleeSelector(IMatchState state, ITargetsSelector deadUnits, AbilityOrEffect[] ignoreDeathSource)
    : UnitFilterSelector(state, deadUnits, UnitSelectionType.Any, false)
{
    protected override bool Keeps(IEntity unit)
    {
        var component = unit.GetComponent<UnitComponent>();
        return component.KilledByMelee && unit.GetComponent<HealthComponent>().IsDead() &&
            !(component.DeathReason?.AbilityOrEffect is { } source && Array.IndexOf(ignoreDeathSource, source) >= 0);
    }
}

/// <summary>The targets that the unit is forced to attack.</summary>
public sealed class UnitForcedAttackTargetsSelector(IMatchState state, ITargetsSelector unit) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        unit.SelectFirst(entities) is { } selected ? State.Get(selected.GetOnlyTargets()) : [];
}

/// <summary>The units that can reach the target with their regular attack from their position.</summary>
public sealed class UnitsWhoCanAttackTargetSelector(IMatchState state, IBattleQuery battleQuery, ITargetsSelector units, ITargetsSelector target)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        if (target.SelectUnit(entities) is not { } attacked) return [];
        var attackers = new List<IEntity>();
        foreach (var unit in units.SelectAllUnits(entities))
            if (unit != null && battleQuery.GetInvalidTargetReason(unit, unit.GetMainTile(State), attacked, unit.GetNormalAttackType()).IsValid())
                attackers.Add(unit);
        return attackers;
    }
}

/// <summary>The targets that the unit could attack from the tile.</summary>
/// <param name="range">A range that replaces that of the attack. With it, the attack's own check of targets is skipped.</param>
/// <param name="ignoreRule">The targeting rules that are ignored.</param>
public sealed class ValidNormalAttackTargetsSelector(
    IMatchState state, ITargetingQuery targetingQuery, IBattleQuery battleQuery, ITargetsSelector unit, ITargetsSelector unitTile,
    IAmountFormula? range = null, TargetingRule? ignoreRule = null) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        if (unit.SelectUnit(entities, UnitSelectionType.Any) is not { } attacker || unitTile.SelectTile(entities) is not { } tile) return [];
        var options = battleQuery.GetAbilityTargetingOptions(attacker.GetNormalAttackType());
        if (range != null)
        {
            options.Range = TargetingRange.CustomRange(range.Calculate(entities));
            options.Rules &= ~TargetingRule.TargetMatchesDynamicRule;
        }
        options.Rules &= ~(ignoreRule ?? TargetingRule.None);
        return targetingQuery.GetValidTargets(attacker, tile, options, onlySendFirst: false).AllTargets;
    }
}

/// <summary>The units that the targeting options allow for the unit at its position.</summary>
public sealed class UnitsFromTargetingOptionsSelector(
    IMatchState state, ITargetingQuery targetingQuery, ITargetsSelector unit, TargetingOptions targetingOptions) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        unit.SelectUnit(entities) is { } caster
            ? targetingQuery.GetValidTargets(caster, caster.GetMainTile(State), targetingOptions, onlySendFirst: false).AllTargets
            : [];
}

/// <summary>The targets that terrain does not hide from the caster.</summary>
public sealed class UnobscuredEntitiesSelector(IMatchState state, ITargetingQuery targetingQuery, ITargetsSelector targets, ITargetsSelector caster)
    : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default)
    {
        var selected = targets.Select(entities);
        var visible = new List<IEntity>();
        if (caster.SelectUnit(entities, UnitSelectionType.Any) is not { } observer) return visible;
        var tile = observer.GetMainTile(State);
        foreach (var target in selected)
            if (!targetingQuery.HasTilesObscuringTerrain(observer, tile, target, default))
                visible.Add(target);
        return visible;
    }
}
