using KalnCore;
using Newtonsoft.Json;

namespace KalnMeta;

/// <summary>The configuration of something that gives points in a live event.</summary>
[JsonConverter(typeof(TrackerConfigJsonConverter))]
public abstract class ATrackerConfig
{
    public TrackerType type;
    public TrackerScope scope;
    /// <summary>The points for each time.</summary>
    public int points;
    public string? locaKey;

    public override string ToString() => $"type: {type}, scope: {scope}, points: {points}, locaKey: {locaKey}";
}

public class TrackerConfig_Unknown : ATrackerConfig;

public class TrackerConfig_KillUnits : ATrackerConfig, IGameModeRestrictions
{
    public GameModeRestrictions? gameModeRestrictions;
    public TraitRestrictions? traitRestrictions;
    /// <summary>The id of the only unit that counts; null for all.</summary>
    public string? unitId;

    [JsonIgnore] public GameModeRestrictions? GameModeRestrictions => gameModeRestrictions;
}

public class TrackerConfig_RaidBattles : ATrackerConfig, IGameModeRestrictions
{
    public GameModeRestrictions? gameModeRestrictions;
    public TraitRestrictions? traitRestrictions;
    /// <summary>Whether each enemy in the raided battle gives the points, and not the raid as a whole.</summary>
    public bool pointsBasedOnEnemiesInBattle;

    [JsonIgnore] public GameModeRestrictions? GameModeRestrictions => gameModeRestrictions;

    public override string ToString() =>
        $"{base.ToString()}, gameModeRestrictions: {gameModeRestrictions}, traitRestrictions: {traitRestrictions}, pointsBasedOnEnemiesInBattle: {pointsBasedOnEnemiesInBattle}";
}

public sealed class TrackerConfigJsonConverter : AEnumTypeToClassJsonConverter<TrackerType, ATrackerConfig>
{
    protected override IReadOnlyDictionary<TrackerType, Func<ATrackerConfig>> Creators { get; } = new Dictionary<TrackerType, Func<ATrackerConfig>>
    {
        [TrackerType.killUnits] = () => new TrackerConfig_KillUnits(),
        [TrackerType.raidBattles] = () => new TrackerConfig_RaidBattles(),
    };

    protected override TrackerType DefaultType => TrackerType.unknown;
    protected override ATrackerConfig CreateDefault() => new TrackerConfig_Unknown();
}
