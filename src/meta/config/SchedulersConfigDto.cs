/*
 * Holds the settings of schedulers, subscriptions and live events as data, with one calculation:
 * ToTimeSpan turns a duration given in separate parts into a TimeSpan.
 */
using Newtonsoft.Json;

namespace KalnMeta;

public class SchedulersConfigDto
{
    public Dictionary<string, SchedulerConfigDto>? schedulers;
}

public class SchedulerConfigDto
{
    public string? schedulerId;
    public DurationConfigurationDto? openDuration;
    public DurationConfigurationDto? closedDuration;
    public TimeSlotConfigDto? activeTimeSlot;
}

/// <summary>A duration, which is the sum of all its fields.</summary>
public class DurationConfigurationDto
{
    /// <summary>
    /// Ignore leaves a zero out of the written JSON, and a part that is missing on reading stays 0,
    /// so nothing is lost.
    /// </summary>
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Ignore)] public int days;
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Ignore)] public int hours;
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Ignore)] public int minutes;
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Ignore)] public int seconds;

    /// <summary>
    /// Parts may exceed their usual range because the constructor adds them up: 1 day and 30 hours
    /// give 2 days and 6 hours.
    /// </summary>
    public TimeSpan ToTimeSpan() => new(days, hours, minutes, seconds);
}

public class TimeSlotConfigDto
{
    public string? start;
    public string? end;
}

public class CooldownConfigurationDto;

public class SubscriptionDto
{
    public string? visualId;
    public List<PossibleRewardString>? rewards;
    public int duration;
    public string? startsWithLiveEvent;
}

public class LiveEventConfigDto
{
    public List<LiveEventConfigDataDto>? kalnLiveEventConfigs;
}
