namespace KalnBattle;

/// <summary>The three alliances of factions, in the order of the game modes' tracks and in that of the reward tracks.</summary>
public static class GrandAlliance
{
    public static readonly IReadOnlyList<string> GrandAlliances = ["Dominion", "Tharix", "Chaos"];

    private static readonly List<string> _grandAlliancesByReward = ["Tharix", "Chaos", "Dominion"];

    public static UnitTrait GetTrait(string grandAlliance) => grandAlliance switch
    {
        "Dominion" => UnitTrait.Dominion,
        "Tharix" => UnitTrait.Tharix,
        "Chaos" => UnitTrait.Chaos,
        _ => throw new ArgumentOutOfRangeException(nameof(grandAlliance), grandAlliance + "is not a known alliance"),
    };

    public static string? GetGrandAllianceId(UnitTrait factionTrait) => factionTrait switch
    {
        UnitTrait.Dominion => "Dominion",
        UnitTrait.Tharix => "Tharix",
        UnitTrait.Chaos => "Chaos",
        _ => null,
    };

    /// <summary>The alliance of a game mode's track; the first alliance for tracks beyond the last one.</summary>
    public static string ToGrandAlliance(int trackIndex) => GrandAlliances[trackIndex < GrandAlliances.Count ? trackIndex : 0];

    public static int? GrandAllianceRewardToTrackIndex(string grandAlliance) =>
        _grandAlliancesByReward.IndexOf(grandAlliance) is var index and >= 0 ? index : null;
}
