using KalnCore;

namespace KalnBattle.AI;

// Utilities of a tile for a unit that would go there: its height, what is on it and next to it, and its distances

/// <summary>Base of utilities that score an attack by the caster's position.</summary>
public abstract class PlaceUtility : BaseUtility
{
    public sealed override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase) => EvaluateMovement(new UtilityMovementCase(utilityAttackCase));
}

public sealed class ElevationUtility : PlaceUtility
{
    private int _highestTileElevationInMap;
    private int _lowestTileElevationInMap = 10;
    private bool _initialized;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (!_initialized) LoadRelevantTileElevations();
        int elevation = utilityMovementCase.MovementTile.GetTileElevation();
        var value = GetUtilityValue("Multiplier") * elevation;
        if (elevation == _highestTileElevationInMap) value += GetUtilityValue("HighestElevation");
        if (elevation == _lowestTileElevationInMap) value += GetUtilityValue("LowestElevation");
        return value;
    }

    private void LoadRelevantTileElevations()
    {
        foreach (var tile in State.GetAllWith<TileComponent>())
        {
            int elevation = tile.GetTileElevation();
            _highestTileElevationInMap = Math.Max(_highestTileElevationInMap, elevation);
            _lowestTileElevationInMap = Math.Min(_lowestTileElevationInMap, elevation);
        }
        _initialized = true;
    }
}

/// <summary>Prefers tiles far away from all enemies.</summary>
public sealed class MaxDistanceToEnemiesUtility : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (utilityMovementCase.Unit is not { } unit) return OK;
        Fix64 farthest = GetUtilityValue("FarthestEnemy"), closest = GetUtilityValue("ClosestEnemy"), total = Fix64.Zero;
        foreach (var enemy in State.GetAllEnemyUnitsOfUnit(unit))
            if (Pathfinders.GetPath(PathfinderType.IgnoreTerrain, unit, utilityMovementCase.MovementTile, enemy.GetMainTile(State)) is { } path)
                total += farthest - (farthest - closest) / path.Count;
        return total;
    }
}

/// <summary>Prefers tiles far away from the unit's current tile.</summary>
public sealed class MaxDistanceToUnitTileUtility : BaseUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (utilityMovementCase.Unit is not { } unit) return OK;
        Fix64 farthest = GetUtilityValue("FarthestTile"), closest = GetUtilityValue("ClosestTile");
        return Pathfinders.GetPath(PathfinderType.IgnoreTerrain, unit, unit.GetMainTile(State), utilityMovementCase.MovementTile) is { } path
            ? farthest - (farthest - closest) / path.Count
            : OK;
    }
}

/// <summary>Prefers tiles close to the nearest enemy, if the unit can damage it.</summary>
public sealed class MinDistanceToClosestEnemyUtility : PlaceUtility
{
    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (utilityMovementCase.Unit is not { } unit || unit.HasTrait(UnitTrait.NonAttacking)) return OK;
        if (utilityMovementCase.ClosestEnemy is not { } enemy || !UnitCanBeDamagedUtility.UnitCanBeDamaged(unit, enemy)) return OK;
        return Paths.GetMinDistance(Pathfinders, State, unit, utilityMovementCase.MovementTile, enemy) is { } distance
            ? distance * GetUtilityValue("PerTileDistance")
            : REJECT;
    }
}

internal static class Paths
{
    /// <summary>The number of tiles on the shortest path to any tile of the target, including both ends; null when there is no path.</summary>
    public static int? GetMinDistance(IPathfinders pathfinders, IMatchState state, IEntity unit, IEntity? from, IEntity target)
    {
        int? shortest = null;
        foreach (var tile in target.GetTiles(state))
            if (pathfinders.GetPath(PathfinderType.IgnoreTerrain, unit, from, tile) is { } path && !(path.Count >= shortest)) shortest = path.Count;
        return shortest;
    }
}

/// <summary>Slightly prefers tiles near the unit's current tile.</summary>
public sealed class TileDistanceUtility : PlaceUtility
{
    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        utilityMovementCase.UnitOrParent is { } unit ? -(Fix64)Query.GetDistance(unit.GetMainTile(State), utilityMovementCase.MovementTile) / 10 : OK;
}

/// <summary>Base of utilities that draw a unit toward another one, which is recognised by an ability or effect.</summary>
public abstract class MoveTowardsUnitUtility : BaseUtility
{
    public const string PER_TILE_DISTANCE_UTILITY_NAME = "PerTileDistance";

    /// <summary>The name of the weight for each tile of distance.</summary>
    public virtual string GetUtilityName() => PER_TILE_DISTANCE_UTILITY_NAME;

    /// <summary>The ability or effect of the units to approach.</summary>
    public virtual AbilityOrEffect UnitIdentifierAbilityOrEffect() => ActiveAbilityType.None;

    /// <summary>Whether only a unit counts whose effect comes from the moving unit's parent, no matter which side it is on.</summary>
    public virtual bool EffectSourceMustBeParent => false;

    /// <summary>Whether the unit approaches friends instead of enemies.</summary>
    public virtual bool Friends => false;

    /// <summary>The traits of which the moving unit needs at least one; null when every unit may approach.</summary>
    public virtual UnitTrait[]? OnlyUnitsWithAny => null;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (utilityMovementCase.Unit is not { } unit || OnlyUnitsWithAny is { } traits && !traits.Any(unit.HasTrait)) return OK;
        return FindTarget(unit)?.GetMainTile(State) is { } tile
            && Paths.GetMinDistance(Pathfinders, State, unit, utilityMovementCase.MovementTile, tile) is { } distance
                ? distance * GetUtilityValue(GetUtilityName())
                : OK;
    }

    private IEntity? FindTarget(IEntity unit)
    {
        var mark = UnitIdentifierAbilityOrEffect();
        if (mark.Effect is { } type)
        {
            var parent = EffectSourceMustBeParent ? unit.GetParent(State, root: false) : null;
            if (EffectSourceMustBeParent && parent == null) return null;
            foreach (var effect in Query.GetActiveEffects(type))
                if (State.Get(effect.GetComponent<EffectComponent>().OwnerId) is { } owner && owner.IsUnit() && owner.IsAlive(State)
                    && (parent != null ? IsFrom(parent, owner, type) : IsWanted(unit, owner))) return owner;
            return null;
        }
        foreach (var other in Query.GetAllAliveUnits())
            if ((mark.ActiveAbility is { } active && !other.Equals(unit) && other.HasActiveAbility(active)
                 || mark.TriggeredAbility is { } triggered && other.HasTriggeredAbility(triggered)) && IsWanted(unit, other)) return other;
        return null;
    }

    private bool IsFrom(IEntity source, IEntity owner, EffectType type) => owner.GetOwnedEffect(State, type)?.GetComponent<EffectComponent>().SourceUnitId == source.Id;
    private bool IsWanted(IEntity unit, IEntity other) => Friends ? other.IsFriend(unit, State) : other.IsEnemy(unit, State);
}

public sealed class MasterOfTheTutelaries_MoveTowardsTargetUtility : MoveTowardsUnitUtility
{
    public override AbilityOrEffect UnitIdentifierAbilityOrEffect() => ActiveAbilityType.MasterOfTheTutelaries;
    public override bool Friends => true;
    public override UnitTrait[] OnlyUnitsWithAny { get; } = [UnitTrait.Chaos, UnitTrait.Daemon];
}

/// <summary>Draws the mines of a field toward the target that their parent has marked.</summary>
public sealed class BioMinefield_MoveTowardsTargetUtility : MoveTowardsUnitUtility
{
    public override AbilityOrEffect UnitIdentifierAbilityOrEffect() => EffectType.BioMinefield_Target;
    public override bool EffectSourceMustBeParent => true;
}

/// <summary>Rejects moves to a tile next to an enemy. Staying there is allowed.</summary>
public sealed class NoMovementToTileWithAdjacentEnemiesUtility : PlaceUtility
{
    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        !utilityMovementCase.StaysOnTile(State)
        && GetAdjacentTargetableUnits(utilityMovementCase).Exists(other => IsOpponent(utilityMovementCase.Unit, other)) ? REJECT : OK;
}

/// <summary>Keeps summoned units and objects off tiles with power-ups, which they cannot use.</summary>
public sealed class PowerUpTileUtility : PlaceUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        (utilityMovementCase.IsSummonOrSpawningSummon() || utilityMovementCase.Unit?.HasTrait(UnitTrait.Object) == true)
        && utilityMovementCase.MovementTile.HasPowerup(State) ? GetUtilityValue("summons_dislike_tiles_with_powerups") : OK;
}

/// <summary>Keeps ranged units away from enemies.</summary>
public sealed class RangedAdjacentEnemyUtility : PlaceUtility
{
    public const string HAS_ADJACENT_ENEMY = "HasAdjacentEnemy";

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        utilityMovementCase.Unit is { } unit && utilityMovementCase.GetAdjacentUnits(Query).Exists(other => other.IsEnemy(unit, State))
        && ShouldApply(unit, utilityMovementCase.AbilityType) ? GetUtilityValue(HAS_ADJACENT_ENEMY) : OK;

    /// <summary>Whether an adjacent enemy would force the unit into melee, with the ability or with its usual weapon.</summary>
    private bool ShouldApply(IEntity unit, ActiveAbilityType? abilityType) =>
        abilityType is { } ability && !StaticBattleRules.ActiveAbility.IsRegularAttack(ability)
            ? Query.GetAbilityTargetingOptions(ability).ForceMeleeTarget.IsTrue(unit)
            : Query.GetBestWeapon(unit)?.Value is { IsRanged: true };
}

/// <summary>Prefers a tile next to an enemy, above all next to a ranged one.</summary>
public sealed class SingleAdjacencyUtility : BaseUtility
{
    public const string IS_RANGED = "IsRanged";
    public const string IS_NOT_RANGED = "IsNotRanged";

    public override Fix64 EvaluateAttack(UtilityAttackCase utilityAttackCase)
    {
        var best = Fix64.Zero;
        foreach (var enemy in Query.GetAdjacentEnemies(utilityAttackCase.CasterTile, utilityAttackCase.Caster))
            best = Fix64.Max(best, GetUtilityValue(enemy.IsRanged() ? IS_RANGED : IS_NOT_RANGED));
        return best;
    }
}

/// <summary>Scores a tile by the steppable unit on it.</summary>
public sealed class SteppableUnitUtility : PlaceUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        if (!utilityMovementCase.MovementTile.GetSteppableUnit(State, out var steppable)) return OK;
        var unit = utilityMovementCase.Unit;
        if (steppable.HasTriggeredAbility(TriggeredAbilityType.SpikySting)) return GetUtilityValue("SpikyStingOnMovementTile");
        if (steppable.HasTriggeredAbility(TriggeredAbilityType.LifeblossomSacrifice)) return unit == null ? OK : EvaluateLifeBlossom(steppable, unit);
        if (steppable.HasTriggeredAbility(TriggeredAbilityType.SupplyCrate)) return GetUtilityValue("SupplyCrate");
        if (steppable.HasTriggeredAbility(TriggeredAbilityType.LandMine)) return GetUtilityValue("Landmine");
        if (unit == null) return OK;
        bool isFriend = steppable.IsFriend(unit, State);
        return steppable.HasTrait(UnitTrait.Decoy) ? GetUtilityValue(isFriend ? "FriendlyDecoy" : "EnemyDecoy")
            : GetUtilityValue(isFriend ? "FriendlySteppableUnit" : "EnemySteppableUnit");
    }

    /// <summary>A life blossom heals its friends and all green units, and harms all others.</summary>
    private Fix64 EvaluateLifeBlossom(IEntity steppableUnit, IEntity unit)
    {
        if (!unit.IsFriend(steppableUnit, State) && !unit.HasAffinity(UnitAffinity.Green)) return GetUtilityValue("LifeBlossomOnMovementTileDamage");
        return Query.UnitCanBeHealed(unit, HealScope.Unit) ? GetUtilityValue("LifeBlossomOnMovementTileHeal") : OK;
    }
}

/// <summary>Avoids temporary tiles unless there is no other.</summary>
public sealed class TemporaryTileUtility : PlaceUtility
{
    private static readonly Fix64 _penalty = -10000;

    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) => utilityMovementCase.MovementTile.IsTemporary() ? _penalty : OK;
}

/// <summary>Scores a tile by its effects and abilities.</summary>
public sealed class TileEffectsUtility : PlaceUtility
{
    private Dictionary<EffectType, Fix64> OfEffects => field ??= GetUtilityValues<EffectType>();
    private Dictionary<TriggeredAbilityType, Fix64> OfAbilities => field ??= GetUtilityValues<TriggeredAbilityType>();

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        var tile = utilityMovementCase.MovementTile;
        var total = Fix64.Zero;
        foreach (var effectId in tile.GetComponent<EffectsOwnedComponent>().ActiveEffectIds)
            if (State.Get(effectId)?.GetComponent<EffectComponent>().EffectType is { } effect && Concerns(effect, utilityMovementCase.Unit))
                total += OfEffects.GetValueOrDefault(effect);
        foreach (var ability in tile.GetComponent<TriggeredAbilityComponent>().Abilities) total += OfAbilities.GetValueOrDefault(ability.Type);
        return total;
    }

    /// <summary>Whether the effect matters to the unit. A unit that healing or fire does not affect should neither avoid nor occupy such a tile.</summary>
    private bool Concerns(EffectType effect, IEntity? unit) => effect switch
    {
        EffectType.FirstAidHeal => unit != null && Query.UnitCanBeHealed(unit, HealScope.Unit),
        EffectType.Fire => unit?.HasTrait(UnitTrait.Immune) != true,
        _ => true,
    };
}

/// <summary>Scores tiles on which a summoned unit is about to appear, because a unit on the tile prevents that.</summary>
public sealed class TilePendingBlockableSummonUtility : PlaceUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase)
    {
        var total = Fix64.Zero;
        if (utilityMovementCase.UnitOrParent is not { } unit) return total;
        foreach (var effect in utilityMovementCase.MovementTile.GetOwnedEffects(State, EffectType.CallGnawerSwarms_PendingSummon))
            total += GetUtilityValue(unit.IsEnemy(effect.GetComponent<BondComponent>().BondedEntityId, State) ? "EnemySummon" : "FriendlySummon");
        return total;
    }
}
