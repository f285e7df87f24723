using KalnCore;

namespace KalnBattle.AI;

/// <summary>
/// Estimates what the enemies could do to a unit in their next turn at a given position: one normal attack of each enemy that can get there, and the attacks
/// that are announced. Line of sight and other abilities are ignored. The answers are cached until <see cref="Forget"/>.
/// </summary>
/// <param name="foreseen">The tiles that each enemy will be able to reach; an enemy that is missing is expected to be dead. Null takes the current state of the board.</param>
public sealed class Threats(IMatchState state, IBattleQuery query, IReadOnlyList<ZoneOfTerror>? foreseen = null)
{
    /// <summary>Effects that belong to one tile, but also cover tiles around it.</summary>
    private static readonly HashSet<EffectType> _areas =
    [
        EffectType.OverwhelmingWrath_PendingTarget, EffectType.TheWrathOfUlveshUnleashed_PendingTarget,
        EffectType.ZavrithsFirestormFirstCircle, EffectType.ZavrithsFirestormSecondCircle, EffectType.ZavrithsFirestormThirdCircle,
    ];

    /// <summary>Effects on tiles that will be attacked.</summary>
    private static readonly HashSet<EffectType> _announcements =
    [
        EffectType.AnnihilatorBeam_PendingAttack, EffectType.BrunhalRocketLauncher_PendingTarget, EffectType.HereWeCome_PendingAttack,
        EffectType.HereWeCome_PendingTarget, EffectType.NeedsMorePokka_PendingTarget, EffectType.OverwhelmingWrath_PendingTarget, EffectType.PoundThemToDust_PendingTarget,
        EffectType.SolarAtomizer_PendingTarget, EffectType.TargetingProtocols_PendingAttack, EffectType.TheLantern_PendingTarget,
        EffectType.TheWailingDoomStrikes_PendingTarget, EffectType.TheWailingDoomSweeps_PendingTarget,
        EffectType.TheWrathOfUlveshUnleashed_PendingTarget, EffectType.TheWildHost_Tile, EffectType.ValkyrieStrike_Effect, EffectType.ValkyrieStrike_PendingTarget,
    ];

    /// <summary>Announced attacks that hit friends as well.</summary>
    private static readonly HashSet<EffectType> _sparingNobody =
    [
        EffectType.AnnihilatorBeam_PendingAttack, EffectType.BrunhalRocketLauncher_PendingTarget, EffectType.HereWeCome_PendingTarget, EffectType.NeedsMorePokka_PendingTarget,
        EffectType.PoundThemToDust_PendingTarget, EffectType.TargetingProtocols_PendingAttack, EffectType.ValkyrieStrike_Effect, EffectType.ValkyrieStrike_PendingTarget,
    ];

    /// <summary>Effects that harm a unit on their tile, now or later.</summary>
    private static readonly HashSet<EffectType> _harmfulGround =
    [
        EffectType.Fire, EffectType.Vines, EffectType.Contaminated, EffectType.MacroPlasmaIncinerator_Tile, EffectType.GunnersKillOnSight_MarkedTile,
        EffectType.EnvValkyrieStrike, EffectType.ZavrithsFirestormFirstCircle, EffectType.ZavrithsFirestormSecondCircle, EffectType.ZavrithsFirestormThirdCircle,
        EffectType.EnvEndBombardment, EffectType.EnvEndBombardment_Incoming,
    ];

    /// <summary>Harmful effects that spare the friends of their source.</summary>
    private static readonly HashSet<EffectType> _meantForEnemies =
    [
        EffectType.MacroPlasmaIncinerator_Tile, EffectType.GunnersKillOnSight_MarkedTile,
        EffectType.ZavrithsFirestormFirstCircle, EffectType.ZavrithsFirestormSecondCircle, EffectType.ZavrithsFirestormThirdCircle,
    ];

    /// <summary>Effects that make a unit on their tile take more damage.</summary>
    private static readonly HashSet<EffectType> _weakeningGround = [EffectType.Thorns_DefenseReduction, EffectType.SpiderWeb, EffectType.Ice];

    /// <summary>The loss from an announced attack. It is an estimate, as the damage is not known.</summary>
    private static readonly Fix64 _announcedLoss = Fix64.Half;

    private readonly Dictionary<EntityId, List<Enemy>> _enemies = [];

    /// <summary>Clears the cached enemies. Call it before each decision.</summary>
    public void Forget() => _enemies.Clear();

    /// <summary>The share of its remaining health and shield that the unit would lose if all enemies attacked it. It would die at 1 or more.</summary>
    public Fix64 GetExpectedLoss(IEntity unit, UnitPosition position)
    {
        if (position.MainTile is not { } tile) return 0;
        if (!_enemies.TryGetValue(unit.Id, out var enemies)) _enemies.Add(unit.Id, enemies = FindEnemies(unit));
        var place = tile.GetComponent<PositionComponent>();
        var loss = IsAnnounced(state, tile, unit) ? _announcedLoss : 0;
        List<Fix64> blows = [];
        HashSet<PositionComponent> sides = [];
        foreach (var enemy in enemies)
        {
            bool isBeside = false;
            int nearest = int.MaxValue;
            foreach (var from in enemy.Reach)
            {
                int distance = place.Distance(from);
                if (distance == 0) continue;
                nearest = Math.Min(nearest, distance);
                if (distance != 1 || enemy.Blow <= enemy.Shot) continue;
                isBeside = true;
                sides.Add(from);
            }
            if (isBeside) blows.Add(enemy.Blow);
            else if (nearest <= enemy.Range) loss += enemy.Shot;
        }
        // The number of melee attackers is limited by the free tiles next to the unit.
        blows.Sort();
        for (int i = blows.Count - 1; i >= Math.Max(0, blows.Count - sides.Count); i--) loss += blows[i];
        return loss;
    }

    /// <summary>The number of enemies that could attack the unit on this tile in their next turn.</summary>
    public int CountStrikers(IEntity unit, IEntity tile)
    {
        if (!_enemies.TryGetValue(unit.Id, out var enemies)) _enemies.Add(unit.Id, enemies = FindEnemies(unit));
        var place = tile.GetComponent<PositionComponent>();
        return enemies.Count(enemy => Math.Max(enemy.Blow > 0 ? 1 : 0, enemy.Shot > 0 ? enemy.Range : 0) is var farthest && enemy.Reach.Exists(from => place.Distance(from) is > 0 and var way && way <= farthest));
    }

    /// <summary>Whether an attack is announced for the tile that would hit the unit. Some attacks spare the friends of the attacker.</summary>
    public static bool IsAnnounced(IMatchState state, IEntity tile, IEntity unit) => HasMeantFor(state, tile, unit, _announcements.Contains);

    /// <summary>The units and machines that have announced an attack on the tile.</summary>
    /// <param name="unit">Attackers that would spare this unit are left out.</param>
    public static List<IEntity> GetAiming(IMatchState state, IEntity tile, IEntity? unit = null)
    {
        List<IEntity> aiming = [];
        using var lying = GetLying(state, tile);
        foreach (var effect in lying)
            if (_announcements.Contains(effect.EffectType) && (unit == null || IsMeantFor(state, effect, unit)) && state.Get(effect.SourceUnitId) is { } source && (source.IsMachine() || source.IsUnit() && source.IsAlive(state))) aiming.Add(source);
        return aiming;
    }

    /// <summary>The units that aim at this unit with a shot that follows it wherever it goes.</summary>
    public static IEnumerable<IEntity> GetMarksmen(IMatchState state, IEntity unit)
    {
        List<IEntity> marksmen = [];
        foreach (var entity in state.GetPool(EntityPool.PlayingEffects))
            if (entity.GetComponent<EffectComponent>() is { } effect && effect.EffectType == EffectType.HeavyRailRifle_PendingTarget
                && (effect.TargetIds.Contains(unit.Id) || unit.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Contains(entity.Id))
                && state.Get(effect.SourceUnitId) is { } source && source.IsUnit() && source.IsAlive(state))
                marksmen.Add(source);
        return marksmen;
    }

    private static bool IsDugUp(IMatchState state, IEntity tile, IEntity unit) => HasMeantFor(state, tile, unit, effect => effect == EffectType.TunnelingHorror_PendingSummon);

    private static bool HasMeantFor(IMatchState state, IEntity tile, IEntity unit, Func<EffectType, bool> isSought)
    {
        using var lying = GetLying(state, tile);
        foreach (var effect in lying)
            if (isSought(effect.EffectType) && IsMeantFor(state, effect, unit)) return true;
        return false;
    }

    /// <summary>Whether the effect would hit the unit. A charging unit does not hit itself.</summary>
    private static bool IsMeantFor(IMatchState state, EffectComponent effect, IEntity unit) =>
        unit.IsEnemy(effect.SourceUnitId, state) || _sparingNobody.Contains(effect.EffectType) && (effect.EffectType != EffectType.HereWeCome_PendingTarget || effect.SourceUnitId != unit.Id);

    /// <returns>The effect on the tile that harms the unit, now or later; null when there is none.</returns>
    public static EffectType? FindHarmful(IMatchState state, IBattleQuery query, IEntity tile, IEntity unit)
    {
        using var lying = GetLying(state, tile);
        foreach (var effect in lying)
            if (_harmfulGround.Contains(effect.EffectType) && !query.IsUnitImmuneTo(unit, effect.EffectType)
                && (!_meantForEnemies.Contains(effect.EffectType) || unit.IsEnemy(effect.SourceUnitId, state)) && !EndsBefore(state, query, effect, unit)) return effect.EffectType;
        return null;
    }

    /// <summary>Whether the effect will have ended when the unit's next turn begins, which is when it would do harm.</summary>
    public static bool EndsBefore(IMatchState state, IBattleQuery query, EffectComponent effect, IEntity unit) =>
        effect is { HasTurns: true, EffectType: EffectType.Fire or EffectType.Vines } && effect.RemainingTurns <= TurnsUntilUnitOwnerTurnFormula.Count(state, query, unit.GetCurrentPlayerId(state));

    /// <returns>The effect on the tile that makes the unit take more damage; null when there is none.</returns>
    public static EffectType? FindWeakening(IMatchState state, IBattleQuery query, IEntity tile, IEntity unit)
    {
        if (unit.HasTrait(UnitTrait.Immune)) return null;
        using var lying = GetLying(state, tile);
        return lying.Find(effect => _weakeningGround.Contains(effect.EffectType) && !query.IsUnitImmuneTo(unit, effect.EffectType))?.EffectType;
    }

    /// <summary>All effects on the tile, whichever player they belong to.</summary>
    private static DisposableList<EffectComponent> GetLying(IMatchState state, IEntity tile)
    {
        var lying = ListPool<EffectComponent>.GetDisposable();
        foreach (var id in tile.GetComponent<EffectsOwnedComponent>().ActiveEffectIds)
            if (state.Get(id)?.GetComponent<EffectComponent>() is { } effect && !_areas.Contains(effect.EffectType)) lying.Add(effect);
        foreach (var entity in state.GetPool(EntityPool.PlayingEffects))
            if (entity.GetComponent<EffectComponent>() is { } effect && _areas.Contains(effect.EffectType) && effect.TargetIds.Contains(tile.Id)) lying.Add(effect);
        return lying;
    }

    /// <summary>Whether players are warned of the tile: an attack on it is announced, its ground does harm, or a burrowed enemy will appear on it or next to it.</summary>
    public static bool IsWarnedOf(IMatchState state, IBattleQuery query, IEntity tile, IEntity unit) =>
        IsAnnounced(state, tile, unit)
        || FindHarmful(state, query, tile, unit) != null
        || IsNearDigger(state, tile, unit);

    /// <summary>Whether a burrowed enemy will appear on the tile or next to it.</summary>
    public static bool IsNearDigger(IMatchState state, IEntity tile, IEntity unit) => IsDugUp(state, tile, unit) || tile.TileNeighbours(state).Any(neighbour => IsDugUp(state, neighbour, unit));

    /// <summary>The share of its health that the unit would lose to a shot that is aimed at it, as in <see cref="GetExpectedLoss"/>. The shot becomes weaker the farther the unit moves away.</summary>
    public static Fix64 GetLossByAim(IMatchState state, IBattleQuery query, IEntity tile, IEntity unit) =>
        unit.HasEffect(state, EffectType.HeavyRailRifle_PendingTarget, onlyActive: false) && unit.GetMainTile(state) is { } start ? _announcedLoss / (1 + query.GetDistance(start, tile)) : 0;

    /// <summary>Whether the enemy may attack in its next turn.</summary>
    public static bool CanStrike(IEntity enemy, IMatchState state) =>
        !enemy.IsDead(state) && !enemy.CurrentOwnerIsEnvironment(state) && !enemy.IsIrrelevantObject() && !enemy.IsNonAttacking() && enemy.GetMainTile(state) != null;

    private List<Enemy> FindEnemies(IEntity unit)
    {
        List<Enemy> enemies = [];
        var left = (Fix64)unit.GetStat(StatType.Health, StatPart.Current) + unit.GetStat(StatType.Shield, StatPart.Current);
        if (left <= 0) return enemies;
        foreach (var enemy in state.GetAllEnemyUnitsOfUnit(unit))
        {
            if (!CanStrike(enemy, state)) continue;
            var zone = foreseen?.FirstOrDefault(zone => zone.Unit == enemy);
            if (foreseen != null && zone == null) continue;
            Fix64 blow = 0, shot = 0;
            int range = 0;
            foreach (var weapon in enemy.GetComponent<WeaponsComponent>().Weapons)
            {
                var share = query.GetMultiHitAttackPrediction(
                    enemy, unit, enemy.GetUnitPosition(state), enemy.GetNormalAttackType(), enemy.GetStat(StatType.Attack, StatPart.Current),
                    weapon.DamageProfileType, weapon.Hits).CalculateProbabilisticDamage() / left;
                if (weapon.IsMelee) blow = Fix64.Max(blow, share);
                else
                {
                    shot = Fix64.Max(shot, share);
                    range = Math.Max(range, weapon.Range!.Value + enemy.GetExtraRange());
                }
            }
            var reach = zone != null ? [.. zone.MovableTiles ?? []] : query.GetMovableTilesFor(enemy, ignoreFlags: true, new MovementOptions { IsDangerZone = true });
            reach.AddRange(enemy.GetTiles(state));
            enemies.Add(new([.. reach.Select(tile => tile.GetComponent<PositionComponent>())], blow, shot, range));
        }
        return enemies;
    }

    /// <param name="Reach">The tiles that the enemy can reach.</param>
    /// <param name="Blow">The share of the unit's health that a melee attack takes.</param>
    /// <param name="Shot">The share of the unit's health that a ranged attack takes.</param>
    private sealed record Enemy(List<PositionComponent> Reach, Fix64 Blow, Fix64 Shot, int Range);
}
