using KalnBattle.AI;
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Chooses the tile from which a human player's unit attacks when the player only selects the target. The result of the attack comes first. Among tiles with
/// the same result, the safest one is chosen, and then the one with other advantages, such as cover or a short way.
/// </summary>
public sealed class StrikingPlaces(KalnRunner runner)
{
    /// <summary>Attacks count as equally good when they are worth this share less than the best one.</summary>
    private const double SameBlow = 0.02;

    /// <summary>The difference in expected loss that does not matter, as a share of the unit's remaining health.</summary>
    private static readonly Fix64 _sameLoss = (Fix64)1 / 10;

    /// <summary>The distance up to which a friend counts as near.</summary>
    private const int Company = 2;

    private readonly IMatchState _state = runner.Match.GetState();

    /// <returns>The best tile; null when the target cannot be reached from any tile.</returns>
    public IEntity? FindBest(IEntity unit, IEntity target, ActiveAbilityType ability)
    {
        var query = runner.InternalBattleQuery;
        var tiles = query.GetMovableTilesFor(unit);
        if (unit.GetMainTile(_state) is { } here) tiles.Add(here);
        // A tile on which a drafted unit is about to appear must stay free.
        List<IEntity> places = [.. tiles.Where(tile => !tile.IsTilePendingDrafting(_state, EntityId.NO_ENTITY) && query.GetInvalidTargetReason(unit, tile, target, ability).IsValid())];
        if (places.Count > 1) KeepSafest(places, unit, target, ability, KeepBestBlows(places, unit, target, ability));
        return runner.AttackQuery.GetBestTileToAttackFrom(unit, [.. places], target, ability);
    }

    /// <returns>The units that would die.</returns>
    private HashSet<EntityId> KeepBestBlows(List<IEntity> places, IEntity unit, IEntity target, ActiveAbilityType ability)
    {
        var blows = places.ConvertAll(place => runner.Forecast.Predict(unit, place, target, ability, isRough: true));
        // Tiles with less than half of the highest damage are left out, because the player has seen that damage in the preview. Ranged units that would hit
        // friends are not sent into melee, where they are much weaker; the player is asked instead. Healing counts as 0, because a negative maximum would rule
        // out all tiles.
        var losses = blows.ConvertAll(blow => Math.Max(0, blow.Find(concerned => concerned.Unit == target.Id).Most));
        var most = losses.Max();
        // A ranged attack is also preferred when it would only hurt a friend without killing it, because the player is asked about that, too.
        var mostFromAfar = places.Select((place, i) => IsBeside(place) || blows[i].Exists(concerned => concerned.WillDie && !_state.Get(concerned.Unit).IsEnemy(unit, _state)) ? 0 : losses[i]).Max();
        for (var i = places.Count - 1; i >= 0; i--)
        {
            if (losses[i] * 2 >= most && !(losses[i] < mostFromAfar && IsBeside(places[i]))) continue;
            places.RemoveAt(i);
            blows.RemoveAt(i);
        }
        var worths = blows.ConvertAll(blow => blow.Sum(concerned => GetWorth(concerned, unit)));
        var best = worths.Max();
        for (var i = places.Count - 1; i >= 0; i--)
            if (best - worths[i] > Math.Max(1, best * SameBlow)) places.RemoveAt(i);
        return [.. blows[worths.IndexOf(best)].Where(concerned => concerned.WillDie).Select(concerned => concerned.Unit)];

        bool IsBeside(IEntity place) => runner.InternalBattleQuery.GetDistance(place, target.GetMainTile(_state)) <= 1;
    }

    /// <summary>
    /// Keeps only the safest tiles, by these criteria in order: dangers that players are warned of, adjacent enemies and weakening ground, the expected loss
    /// after the attack, and the number of enemies that can reach the tile. After that, cover counts more than distance from enemies and closeness to friends;
    /// only for ranged units without ranged enemies, distance comes first.
    /// </summary>
    private void KeepSafest(List<IEntity> places, IEntity unit, IEntity target, ActiveAbilityType ability, HashSet<EntityId> fallen)
    {
        var query = runner.InternalBattleQuery;
        List<IEntity> enemies = [.. _state.GetAllEnemyUnitsOfUnit(unit).Where(enemy => !fallen.Contains(enemy.Id) && Threats.CanStrike(enemy, _state))];
        KeepLeast(places, place => Threats.IsWarnedOf(_state, query, place, unit) ? 1 : 0, 0);
        LeaveOutDeadlyBursts(places, unit, target, ability, enemies);
        KeepLeast(places, place => query.GetAdjacentEnemies(place, unit).Count(enemies.Contains) + (Threats.FindWeakening(_state, query, place, unit) != null ? 1 : 0), 0);
        var foreseen = runner.EnemyReach.Find(unit.GetCurrentOwnerEntityId(), unit, EnemyReach.PlanStrike(_state, unit, places[0], target, ability));
        Threats threats = new(_state, query, foreseen.Count > 0 ? foreseen : null);
        KeepLeast(places, place => threats.GetExpectedLoss(unit, new(place)) + Threats.GetLossByAim(_state, query, place, unit), _sameLoss);
        KeepLeast(places, place => foreseen.Count > 0 ? runner.EnemyReach.CountStrikers(place, foreseen) : threats.CountStrikers(unit, place), 0);
        if (unit.IsRanged() && !enemies.Exists(enemy => enemy.HasRangedWeapon())) KeepLeast(places, place => -GetNearest(place, enemies), 0);
        KeepLeast(places, place => -runner.PlaceUtility.EvaluateMovement(new UtilityMovementCase(unit, place, closestEnemy: target, ability, parent: null)), 0);
        if (unit.IsRanged()) KeepLeast(places, place => -GetNearest(place, enemies), 0);
        List<IEntity> friends = [.. _state.GetPool(EntityPool.AliveUnits).Where(other => other.Id != unit.Id && other.IsFriend(unit, _state))];
        KeepLeast(places, place => Math.Max(Company, GetNearest(place, friends)), 0);
    }

    /// <summary>Leaves out tiles on which exploding mines could kill the unit. Explosions are not normal attacks, so the expected loss does not include them.</summary>
    private void LeaveOutDeadlyBursts(List<IEntity> places, IEntity unit, IEntity target, ActiveAbilityType ability, List<IEntity> enemies)
    {
        var mines = enemies.FindAll(enemy => !StaticBattleRules.ActiveAbility.IsRegularAttackThatNeedAttackStat(enemy.GetNormalAttackType()));
        if (mines.Count == 0 || places.Count == 1) return;
        var foreseen = runner.EnemyReach.Find(unit.GetCurrentOwnerEntityId(), unit, EnemyReach.PlanStrike(_state, unit, places[0], target, ability));
        var left = unit.GetStat(StatType.Health, StatPart.Current) + unit.GetStat(StatType.Shield, StatPart.Current);
        KeepLeast(places, place => runner.Forecast.PredictBurstsOf(unit, place, mines.FindAll(mine => foreseen.Any(zone => zone.Unit == mine && zone.Reaches(place))))?.Most >= left ? 1 : 0, 0);
    }

    private int GetNearest(IEntity place, List<IEntity> units) => units.Select(unit => unit.GetMainTile(_state)).OfType<IEntity>().Select(tile => runner.InternalBattleQuery.GetDistance(place, tile)).DefaultIfEmpty(0).Min();

    private static void KeepLeast(List<IEntity> places, Converter<IEntity, Fix64> judge, Fix64 tolerance)
    {
        if (places.Count == 1) return;
        var values = places.ConvertAll(judge);
        var least = values.Min();
        for (var i = places.Count - 1; i >= 0; i--)
            if (values[i] - least > tolerance) places.RemoveAt(i);
    }

    /// <summary>The value of the result for one unit, in points of health. A death adds half of the unit's maximum health, and a lasting effect a tenth. Losses of friends count twice.</summary>
    private double GetWorth(UnitForecast concerned, IEntity attacker)
    {
        var unit = _state.Get(concerned.Unit)!;
        double loss = (concerned.Least + concerned.Most) / 2.0, most = unit.GetStat(StatType.Health, StatPart.Maximum), lasting = most / 10;
        if (concerned.WillDie) loss += most / 2;
        if (concerned.MayBurn) loss += lasting;
        if (unit.IsEnemy(attacker, _state)) return loss + (concerned.IsChanged ? lasting : 0);
        return concerned.IsHelped ? lasting - loss : -2 * loss;
    }
}
