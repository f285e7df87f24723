using KalnCore;

namespace KalnBattle.AI;

// What a tile is worth to a unit that would go there: its height, what is on it and beside it, and how far it is from things.

/// <summary>The base of utilities that judge an attack by where the caster would stand.</summary>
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

/// <summary>Flees: the farther each enemy, the better.</summary>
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

/// <summary>Gets away: the farther from where the unit stands, the better.</summary>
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

/// <summary>Approaches the closest enemy, if the unit can hurt it.</summary>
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
    /// <summary>The tiles of the shortest way to any tile of the target, both ends included.</summary>
    public static int? GetMinDistance(IPathfinders pathfinders, IMatchState state, IEntity unit, IEntity? from, IEntity target)
    {
        int? shortest = null;
        foreach (var tile in target.GetTiles(state))
            if (pathfinders.GetPath(PathfinderType.IgnoreTerrain, unit, from, tile) is { } path && !(path.Count >= shortest)) shortest = path.Count;
        return shortest;
    }
}

/// <summary>Prefers short ways a little.</summary>
public sealed class TileDistanceUtility : PlaceUtility
{
    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        utilityMovementCase.UnitOrParent is { } unit ? -(Fix64)Query.GetDistance(unit.GetMainTile(State), utilityMovementCase.MovementTile) / 10 : OK;
}

/// <summary>The base of utilities that draw a unit toward another one, which an ability or an effect marks.</summary>
public abstract class MoveTowardsUnitUtility : BaseUtility
{
    public const string PER_TILE_DISTANCE_UTILITY_NAME = "PerTileDistance";

    /// <summary>The weight of one tile of distance.</summary>
    public virtual string GetUtilityName() => PER_TILE_DISTANCE_UTILITY_NAME;

    /// <summary>The mark of those whom it may go to.</summary>
    public virtual AbilityOrEffect UnitIdentifierAbilityOrEffect() => ActiveAbilityType.None;

    /// <summary>Only a target whose effect comes from the unit's parent counts, on whichever side it is.</summary>
    public virtual bool EffectSourceMustBeParent => false;

    /// <summary>Toward a friend, not an enemy.</summary>
    public virtual bool Friends => false;

    /// <summary>None for all units.</summary>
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

/// <summary>The mines of a field go for the target of whoever laid them.</summary>
public sealed class BioMinefield_MoveTowardsTargetUtility : MoveTowardsUnitUtility
{
    public override AbilityOrEffect UnitIdentifierAbilityOrEffect() => EffectType.BioMinefield_Target;
    public override bool EffectSourceMustBeParent => true;
}

/// <summary>Stays where it is rather than go beside an enemy.</summary>
public sealed class NoMovementToTileWithAdjacentEnemiesUtility : PlaceUtility
{
    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        !utilityMovementCase.StaysOnTile(State)
        && GetAdjacentTargetableUnits(utilityMovementCase).Exists(other => IsOpponent(utilityMovementCase.Unit, other)) ? REJECT : OK;
}

/// <summary>Leaves power-ups to those who can use them.</summary>
public sealed class PowerUpTileUtility : PlaceUtility
{
    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        (utilityMovementCase.IsSummonOrSpawningSummon() || utilityMovementCase.Unit?.HasTrait(UnitTrait.Object) == true)
        && utilityMovementCase.MovementTile.HasPowerup(State) ? GetUtilityValue("summons_dislike_tiles_with_powerups") : OK;
}

/// <summary>Keeps archers away from enemies.</summary>
public sealed class RangedAdjacentEnemyUtility : PlaceUtility
{
    public const string HAS_ADJACENT_ENEMY = "HasAdjacentEnemy";

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) =>
        utilityMovementCase.Unit is { } unit && utilityMovementCase.GetAdjacentUnits(Query).Exists(other => other.IsEnemy(unit, State))
        && ShouldApply(unit, utilityMovementCase.AbilityType) ? GetUtilityValue(HAS_ADJACENT_ENEMY) : OK;

    /// <summary>Whether an enemy beside the unit hinders what it is about to do.</summary>
    private bool ShouldApply(IEntity unit, ActiveAbilityType? abilityType) =>
        abilityType is { } ability && !StaticBattleRules.ActiveAbility.IsRegularAttack(ability)
            ? Query.GetAbilityTargetingOptions(ability).ForceMeleeTarget.IsTrue(unit)
            : Query.GetBestWeapon(unit)?.Value is { IsRanged: true };
}

/// <summary>Appears beside those whom it can hinder.</summary>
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

/// <summary>By what the unit would step on.</summary>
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

    /// <summary>It heals its friends and all of its own affinity, and harms the others.</summary>
    private Fix64 EvaluateLifeBlossom(IEntity steppableUnit, IEntity unit)
    {
        if (!unit.IsFriend(steppableUnit, State) && !unit.HasAffinity(UnitAffinity.Green)) return GetUtilityValue("LifeBlossomOnMovementTileDamage");
        return Query.UnitCanBeHealed(unit, HealScope.Unit) ? GetUtilityValue("LifeBlossomOnMovementTileHeal") : OK;
    }
}

/// <summary>Tiles that will vanish are a last resort.</summary>
public sealed class TemporaryTileUtility : PlaceUtility
{
    private static readonly Fix64 _penalty = -10000;

    protected override bool NeedsWeights => false;

    public override Fix64 EvaluateMovement(UtilityMovementCase utilityMovementCase) => utilityMovementCase.MovementTile.IsTemporary() ? _penalty : OK;
}

/// <summary>By the effects and abilities that the tile has.</summary>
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

    /// <summary>Whom it neither heals nor burns would only take a way round, and keep the wounded from their help.</summary>
    private bool Concerns(EffectType effect, IEntity? unit) => effect switch
    {
        EffectType.FirstAidHeal => unit != null && Query.UnitCanBeHealed(unit, HealScope.Unit),
        EffectType.Fire => unit?.HasTrait(UnitTrait.Immune) != true,
        _ => true,
    };
}

/// <summary>Whoever stands on the tile keeps a summon from appearing there.</summary>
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
