namespace KalnMeta;

/// <summary>Who may and who must fight in a battle of a campaign.</summary>
public class CampaignBattleRestrictions
{
    /// <summary>None allows heroes of all factions.</summary>
    public List<string>? RequiredFactions;

    /// <summary>They may come from any faction.</summary>
    public List<string>? RequiredUnits;

    public bool HasBattleRestrictions() => RequiredFactions is { Count: > 0 } || HasRequiredUnits();
    public bool HasRequiredUnits() => RequiredUnits is { Count: > 0 };

    public bool IsUnitAllowed(IUnitModel unit) =>
        RequiredUnits?.Contains(unit.Id) == true || RequiredFactions is not { Count: > 0 } factions || factions.Contains(unit.GetProperties().FactionId ?? "");

    public void RemoveUnallowedUnitsInPlace(List<IUnitModel> units) => units.RemoveAll(unit => !IsUnitAllowed(unit));
}
