using KalnCore;

namespace KalnMeta;

/// <summary>What developers changed about the clock and the account. Each change of the clock takes effect at once.</summary>
public class DebugProgressionData : ISavedRecord
{
    public long offsetBySeconds;
    /// <summary>The time at which a developer has stopped the clock; null while it runs.</summary>
    public DateTime? frozenInTimeAt;
    /// <summary>The segment that a developer has chosen for the player, by group.</summary>
    public Dictionary<string, string> segments = [];
    public bool suppressLiveEventEvaluation;

    /// <summary>Called after the state was read.</summary>
    public void OnLoad() => UpdateTimeTravel();

    public void UpdateTimeTravel()
    {
        const long longest = long.MaxValue / TimeSpan.TicksPerSecond / 4;
        TimeManager.SetTimeTravel(Math.Clamp(offsetBySeconds, -longest, longest) * TimeSpan.TicksPerSecond, frozenInTimeAt);
    }

    public void SetTimeTravel(long offsetBySeconds, DateTime? frozenInTimeAt)
    {
        (this.offsetBySeconds, this.frozenInTimeAt) = (offsetBySeconds, frozenInTimeAt);
        UpdateTimeTravel();
    }

    /// <summary>Moves the clock. If it was stopped, it runs again from there.</summary>
    public void AddOffset(long offset) => SetTimeTravel(offsetBySeconds + offset, null);

    /// <returns>False when the clock stands already.</returns>
    public bool FreezeTime()
    {
        if (frozenInTimeAt != null) return false;
        SetTimeTravel(0, TimeManager.ServerTimeUtc());
        return true;
    }

    /// <summary>Lets the clock run on from where it was stopped.</summary>
    /// <returns>False when it did not stand.</returns>
    public bool UnfreezeTime()
    {
        if (frozenInTimeAt is not { } frozen) return false;
        SetTimeTravel((long)(frozen - TimeManager.ConvertToServerTime(TimeManager.CurrentClientTimeUtcNoTimeTravel())).TotalSeconds, null);
        return true;
    }

    public void ResetTimeTravel() => SetTimeTravel(0, null);
    public void SetSegments(IReadOnlyDictionary<string, string>? segments) => this.segments = new(segments ?? new Dictionary<string, string>());
    /// <param name="assignedLockId">The lock that puts the player into the segment; null for the segment without a lock.</param>
    public void AssignSegmentGroup(string lockConfigGroupId, string? assignedLockId) => segments[lockConfigGroupId] = assignedLockId!;
    public void RemoveSegmentGroup(string lockConfigGroupId) => segments.Remove(lockConfigGroupId);
    public void ResetSegments() => segments = [];
    public void SetLiveEventSuppression(bool suppress) => suppressLiveEventEvaluation = suppress;
    public bool GetLiveEventSuppression() => suppressLiveEventEvaluation;

    public void Reset()
    {
        ResetTimeTravel();
        ResetSegments();
    }
}
