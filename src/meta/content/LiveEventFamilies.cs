using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>A live event that comes again and again. Days are counted from the Monday on which the calendar begins.</summary>
public class LiveEventFamilyDto
{
    public string? liveEventConfigId;
    /// <summary>The day on which the event runs for the first time; null for events that something else starts.</summary>
    public int? firstDay;
    public int everyDays;
    /// <summary>The duration in days; null for an event without an end.</summary>
    public int? days;
    /// <summary>Whether the event begins on a player's first day.</summary>
    public bool forNewPlayers;
    /// <summary>The event that is left out while this one runs.</summary>
    public string? insteadOf;
    /// <summary>For how many days the event is announced before it begins.</summary>
    public int announcedDays;
    /// <summary>For how many days the event is shown after its end, so that players can collect their rewards.</summary>
    public int daysToCollect = 1;
    /// <summary>
    /// The event's modules in the form of their classes. "@" at the beginning of a text becomes the event's id, "$start" and "$end" its times. An offer is written as a server would send it.
    /// </summary>
    public List<JObject> modules = [];
    /// <summary>Groups of quests from the configuration that come with the event.</summary>
    public Dictionary<QuestTimeUnit, List<string>> questGroups = [];
    public LiveEventLeaderboardDto? leaderboard;
}

/// <summary>A ranking of the player among made-up ones.</summary>
public class LiveEventLeaderboardDto
{
    /// <summary>The number of parts of the event, each with a score and rewards of its own.</summary>
    public int periods = 1;
    /// <summary>The best score of the others at the end of a part.</summary>
    public int bestScore;
    /// <summary>The percentage of their final score that the others have from the start. It is above 0 where one good battle counts instead of many.</summary>
    public int startPct;
    /// <summary>The chests by the position, counted from 0, from which on they are given.</summary>
    public List<LeaderboardRewardConfigDto> rewards = [];
    /// <summary>The chests for each day in the same form.</summary>
    public List<PvpPositionRewardConfigDto> dailyRewards = [];
}
