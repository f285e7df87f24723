using Newtonsoft.Json.Linq;

namespace KalnMeta;

/// <summary>A live event that comes again and again. Its days are counted from the Monday on which the calendar begins.</summary>
public class LiveEventFamilyDto
{
    public string? liveEventConfigId;
    /// <summary>On which it runs for the first time. None for an event that something else begins.</summary>
    public int? firstDay;
    public int everyDays;
    /// <summary>None for one without an end.</summary>
    public int? days;
    /// <summary>Begins on the day on which somebody plays for the first time.</summary>
    public bool forNewPlayers;
    /// <summary>The event that waits while this one is there.</summary>
    public string? insteadOf;
    /// <summary>How long it is seen before.</summary>
    public int announcedDays;
    /// <summary>How long it is seen after its end, so that what was won can be collected.</summary>
    public int daysToCollect = 1;
    /// <summary>
    /// As their records have them. "@" at the beginning of a text becomes the id of the event, "$start" and "$end" its times. An offer is written in the form in which a server
    /// sends it.
    /// </summary>
    public List<JObject> modules = [];
    /// <summary>Groups of the configuration, whose quests the event brings.</summary>
    public Dictionary<QuestTimeUnit, List<string>> questGroups = [];
    public LiveEventLeaderboardDto? leaderboard;
}

/// <summary>The player's place among others who are made up.</summary>
public class LiveEventLeaderboardDto
{
    /// <summary>Parts of the event, each with a score and rewards of its own.</summary>
    public int periods = 1;
    /// <summary>What the best of the others has at the end of a period.</summary>
    public int bestScore;
    /// <summary>What part of their scores, in percent, the others have from the start, where one good battle counts instead of many.</summary>
    public int startPct;
    /// <summary>Chests from a position on, which counts from 0.</summary>
    public List<LeaderboardRewardConfigDto> rewards = [];
    /// <summary>Each day, likewise.</summary>
    public List<PvpPositionRewardConfigDto> dailyRewards = [];
}
