using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Proposes which heroes fight, and where they stand.</summary>
public static class LineupHelper
{
    /// <summary>The heroes that may fight, the strongest first. Free places are filled in this order.</summary>
    public static List<string> GetDeployableUnits(ICampaignProgression campaign, int location, IUnitProgression units) =>
        [.. campaign.GetDeployableUnits(location, onlyUnlocked: true).OrderByDescending(unit => unit.Required).ThenByDescending(unit => units.GetPowerForUnit(unit.Id)).Select(unit => unit.Id)];

    /// <summary>How many heroes can fight; 0 when the player can't choose them.</summary>
    public static int CountPlaces(ICampaignProgression campaign, int location) => !campaign.IsDeploymentUnlocked(location) ? 0
        : Math.Min(campaign.GetSpawnPointsForLocation(location), campaign.GetDeployableUnits(location, onlyUnlocked: true).Count);

    /// <summary>The heroes that stand on the board when the battle opens.</summary>
    public static string[] GetCampaignLineup(ICampaignProgression campaign, int location, IUnitProgression units, int amount)
    {
        var (deployable, restrictions) = (GetDeployableUnits(campaign, location, units), campaign.GetBattleRestrictions(location));
        // A hero that was saved only because another battle required it is left out when stronger ones are free. Otherwise the weakest hero would go on fighting unnoticed.
        HashSet<string> demanded = [.. campaign.GetCampaignBattles().SelectMany(battle => battle.requiredUnits ?? []).Except(restrictions.RequiredUnits ?? [])];
        var saved = units.GetBattleLineup($"{campaign.CampaignId}_{amount}").Where(id => !demanded.Contains(id) || deployable.IndexOf(id) < amount).ToList();
        return GetCampaignBattleLineupUsingRequiredUnits(amount, saved, deployable, restrictions, checkForUnitIdsWithSuffix: false);
    }

    /// <summary>Finds a stronger hero that the saved line-up leaves out, for example because it was unlocked later.</summary>
    /// <returns>The strongest hero that stays at home and the weakest in the line-up; null when the one at home is not stronger.</returns>
    public static (string Hero, string Other)? FindStrongerAtHome(ICampaignProgression campaign, int location, IUnitProgression units, string[] lineup)
    {
        if (!campaign.IsDeploymentUnlocked(location)) return null;
        var (deployable, required) = (GetDeployableUnits(campaign, location, units), campaign.GetBattleRestrictions(location).RequiredUnits ?? []);
        var (hero, other) = (deployable.Except(lineup).MaxBy(units.GetPowerForUnit), lineup.Intersect(deployable).Except(required).MinBy(units.GetPowerForUnit));
        return hero != null && other != null && units.GetPowerForUnit(hero) > units.GetPowerForUnit(other) ? (hero, other) : null;
    }

    /// <inheritdoc cref="GetCampaignLineup"/>
    /// <remarks>Where no line-up of the full size is saved, a smaller one is taken.</remarks>
    public static string[] GetCampaignEventLineup(string campaignId, List<IUnitModel> available, CampaignBattleRestrictions restrictions, IUnitProgression units, int amount)
    {
        IReadOnlyList<string> saved = [];
        for (var size = amount; size > 0 && saved.Count == 0; size--) saved = units.GetBattleLineup($"{campaignId}_{size}") ?? [];
        return GetCampaignBattleLineupUsingRequiredUnits(amount, saved, [.. available.OrderByDescending(unit => unit.GetPower()).Select(unit => unit.Id)], restrictions, checkForUnitIdsWithSuffix: true);
    }

    /// <summary>Chooses the heroes that the battle requires, unless the saved line-up has them all, then the saved line-up, then the other heroes.</summary>
    /// <param name="amount">The greatest number of heroes.</param>
    /// <param name="checkForUnitIdsWithSuffix">Whether the saved ids may have a suffix that marks borrowed heroes.</param>
    public static string[] GetCampaignBattleLineupUsingRequiredUnits(
        int amount, IReadOnlyList<string> savedLineup, IReadOnlyList<string> deployableUnitIds, CampaignBattleRestrictions restrictions, bool checkForUnitIdsWithSuffix)
    {
        var required = restrictions.RequiredUnits ?? [];
        var saved = checkForUnitIdsWithSuffix ? savedLineup.Select(UnitNamingConventions.GetUnitIdWithoutSeparatorSuffix) : savedLineup;
        IEnumerable<string> first = required.Except(saved).Any() ? required.Select(GetDeployableId) : [];
        return [.. first.Concat(savedLineup).Where(deployableUnitIds.Contains).Concat(deployableUnitIds).Distinct().Take(amount)];

        // A required hero that the player does not have may be lent at the first level.
        string GetDeployableId(string id) => deployableUnitIds.Contains(id) ? id : new UnitConfigId(id, 1, isBorrowed: false).ToConfigId();
    }

    /// <summary>Places melee fighters in front, those with the strongest armour first, and ranged ones behind them.</summary>
    public static List<(string Unit, AxialCoordinate At)> Arrange(
        IReadOnlyList<AxialCoordinate> places, IReadOnlyList<AxialCoordinate> enemies, IReadOnlyList<string> units, Func<string, UnitStats> getStats)
    {
        if (places.Count == 0) return [];
        var (ahead, middle) = (enemies.Count == 0 || enemies.Average(Depth) >= places.Average(Depth) ? 1 : -1, places.Average(at => at.Column));
        var fromFront = places.OrderByDescending(at => Depth(at) * ahead).ThenBy(at => Math.Abs(at.Column - middle));
        var sturdiestFirst = units.Select(unit => (Unit: unit, Stats: getStats(unit))).OrderBy(it => it.Stats.Weapons?.Exists(weapon => !weapon.IsMelee) == true)
            .ThenByDescending(it => it.Stats.Armor + it.Stats.FixedArmor).ThenByDescending(it => it.Stats.Health);
        return [.. sturdiestFirst.Select(it => it.Unit).Zip(fromFront)];

        static float Depth(AxialCoordinate at) => Art.TileArt.At(at.Column, at.Row, 0).Z;
    }
}
