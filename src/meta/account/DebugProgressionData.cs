using KalnCore;

namespace KalnMeta;

/// <summary>What developers changed about the clock and the account. Each change of the clock takes effect at once.</summary>
public class DebugProgressionData : ISavedRecord
{
    public long offsetBySeconds;
    /// <summary>The clock stands here.</summary>
    public DateTime? frozenInTimeAt;
    /// <summary>By group, the segment to which the player was put.</summary>
    public Dictionary<string, string> segments = [];
    public bool suppressLiveEventEvaluation;

    /// <summary>To be called when the state was read.</summary>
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

    /// <summary>The clock moves on from there, if it stood.</summary>
    public void AddOffset(long offset) => SetTimeTravel(offsetBySeconds + offset, null);

    /// <returns>False when the clock stands already.</returns>
    public bool FreezeTime()
    {
        if (frozenInTimeAt != null) return false;
        SetTimeTravel(0, TimeManager.ServerTimeUtc());
        return true;
    }

    /// <summary>The clock moves on from where it stood.</summary>
    /// <returns>False when it did not stand.</returns>
    public bool UnfreezeTime()
    {
        if (frozenInTimeAt is not { } frozen) return false;
        SetTimeTravel((long)(frozen - TimeManager.ConvertToServerTime(TimeManager.CurrentClientTimeUtcNoTimeTravel())).TotalSeconds, null);
        return true;
    }

    public void ResetTimeTravel() => SetTimeTravel(0, null);
    public void SetSegments(IReadOnlyDictionary<string, string>? segments) => this.segments = new(segments ?? new Dictionary<string, string>());
    /// <param name="assignedLockId">None for a group without a lock.</param>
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
