using KalnBattle.AI;
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Where a person's unit is told to go for a blow. What the blow does comes first; of the places from which it does the same, the safest one is meant, and
/// of these what else speaks for a place decides, such as cover and a short way.
/// </summary>
public sealed class StrikingPlaces(KalnRunner runner)
{
    /// <summary>A blow that is worth so much less than the best one, as a share of it, is as good.</summary>
    private const double SameBlow = 0.02;

    /// <summary>As a share of what the unit has left. Less is worth no detour.</summary>
    private static readonly Fix64 _sameLoss = (Fix64)1 / 10;

    /// <summary>Whoever has a friend this near is not alone.</summary>
    private const int Company = 2;

    private readonly IMatchState _state = runner.Match.GetState();

    /// <returns>None when the target can be reached from nowhere.</returns>
    public IEntity? FindBest(IEntity unit, IEntity target, ActiveAbilityType ability)
    {
        var query = runner.InternalBattleQuery;
        var tiles = query.GetMovableTilesFor(unit);
        if (unit.GetMainTile(_state) is { } here) tiles.Add(here);
        // Whoever is about to be drafted needs his tile.
        List<IEntity> places = [.. tiles.Where(tile => !tile.IsTilePendingDrafting(_state, EntityId.NO_ENTITY) && query.GetInvalidTargetReason(unit, tile, target, ability).IsValid())];
        if (places.Count > 1) KeepSafest(places, unit, target, ability, KeepBestBlows(places, unit, target, ability));
        return runner.AttackQuery.GetBestTileToAttackFrom(unit, [.. places], target, ability);
    }

    /// <returns>Who would fall.</returns>
    private HashSet<EntityId> KeepBestBlows(List<IEntity> places, IEntity unit, IEntity target, ActiveAbilityType ability)
    {
        var blows = places.ConvertAll(place => runner.Forecast.Predict(unit, place, target, ability, isRough: true));
        // The target's plate has promised the best one. Whoever shoots past friends is asked; sent beside an enemy he would strike a third as hard.
        // Whoever is healed loses nothing: below 0, no place would be as good as the best one.
        var losses = blows.ConvertAll(blow => Math.Max(0, blow.Find(concerned => concerned.Unit == target.Id).Most));
        var most = losses.Max();
        // Nor does he strike by hand to spare a friend whom his shots would only hurt: of that he is asked, too.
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
    /// What players are warned of counts first, then enemies beside the unit, then what all of them could do to it once the blow is done, and how many. Ground that
    /// weakens it is as bad as an enemy beside it. Where all that is the same, cover counts for more than to be far from enemies and near to friends, but not for a shooter at whom nobody shoots.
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
        KeepLeast(places, place => foreseen.Count > 0 ? foreseen.Count(zone => zone.Reaches(place)) : threats.CountStrikers(unit, place), 0);
        if (unit.IsRanged() && !enemies.Exists(enemy => enemy.HasRangedWeapon())) KeepLeast(places, place => -GetNearest(place, enemies), 0);
        KeepLeast(places, place => -runner.PlaceUtility.EvaluateMovement(new UtilityMovementCase(unit, place, closestEnemy: target, ability, parent: null)), 0);
        if (unit.IsRanged()) KeepLeast(places, place => -GetNearest(place, enemies), 0);
        List<IEntity> friends = [.. _state.GetPool(EntityPool.AliveUnits).Where(other => other.Id != unit.Id && other.IsFriend(unit, _state))];
        KeepLeast(places, place => Math.Max(Company, GetNearest(place, friends)), 0);
    }

    /// <summary>What mines do when they burst is no blow, and would not count among the losses.</summary>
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

    /// <summary>In points of health. Whoever falls counts for half of all his health more, and whatever lasts for a tenth; the own side's losses count twice.</summary>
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
