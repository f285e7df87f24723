/*
 * Stores the suspension as the server reports it: the flag, the reason and the two dates.
 */
namespace KalnMeta;

/// <summary>Whether the account is suspended. Only the server changes that.</summary>
public interface ISuspensionProgressionData
{
    bool GetIsSuspended();
}

public class SuspensionProgressionData : ISuspensionProgressionData, ISavedRecord
{
    public bool IsSuspended;
    public string? Reason;
    public string? StartDate;
    public string? EndDate;

    public void Reset() => (IsSuspended, Reason, StartDate, EndDate) = (false, null, null, null);
    public bool GetIsSuspended() => IsSuspended;
    /// <summary>
    /// Overwrites all four fields, so nothing of an earlier suspension remains. The dates are kept
    /// as the text received.
    /// </summary>
    public void SyncFromPlayerState(SuspensionPlayerStateDto dto) => (IsSuspended, Reason, StartDate, EndDate) = (dto.active, dto.reason, dto.startDate, dto.endDate);
}
