using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Proposes who fights.</summary>
public static class LineupHelper
{
    /// <summary>First those whom the battle demands, unless the saved line-up has them all, then that line-up, then all others.</summary>
    /// <param name="amount">How many there are at most.</param>
    /// <param name="checkForUnitIdsWithSuffix">The saved ids may say that a hero is borrowed.</param>
    public static string[] GetCampaignBattleLineupUsingRequiredUnits(
        int amount, IReadOnlyList<string> savedLineup, IReadOnlyList<string> deployableUnitIds, CampaignBattleRestrictions restrictions, bool checkForUnitIdsWithSuffix)
    {
        var required = restrictions.RequiredUnits ?? [];
        var saved = checkForUnitIdsWithSuffix ? savedLineup.Select(UnitNamingConventions.GetUnitIdWithoutSeparatorSuffix) : savedLineup;
        IEnumerable<string> first = required.Except(saved).Any() ? required.Select(GetDeployableId) : [];
        return [.. first.Concat(savedLineup).Where(deployableUnitIds.Contains).Concat(deployableUnitIds).Distinct().Take(amount)];

        // A hero whom the player does not have may be lent at the first level.
        string GetDeployableId(string id) => deployableUnitIds.Contains(id) ? id : new UnitConfigId(id, 1, isBorrowed: false).ToConfigId();
    }
}
