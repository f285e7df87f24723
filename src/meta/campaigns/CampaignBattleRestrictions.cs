namespace KalnMeta;

/// <summary>Who may and who must fight in a battle of a campaign.</summary>
public class CampaignBattleRestrictions
{
    /// <summary>The factions whose heroes may fight; null for all.</summary>
    public List<string>? RequiredFactions;

    /// <summary>Heroes who must take part, of any faction.</summary>
    public List<string>? RequiredUnits;

    public bool HasBattleRestrictions() => RequiredFactions is { Count: > 0 } || HasRequiredUnits();
    public bool HasRequiredUnits() => RequiredUnits is { Count: > 0 };

    public bool IsUnitAllowed(IUnitModel unit) =>
        RequiredUnits?.Contains(unit.Id) == true || RequiredFactions is not { Count: > 0 } factions || factions.Contains(unit.GetProperties().FactionId ?? "");

    public void RemoveUnallowedUnitsInPlace(List<IUnitModel> units) => units.RemoveAll(unit => !IsUnitAllowed(unit));
}
