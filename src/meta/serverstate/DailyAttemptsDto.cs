namespace KalnMeta;

/// <summary>Counts attempts, until the server starts anew.</summary>
public class DailyAttemptsDto
{
    public int currentAmount;
    /// <summary>Milliseconds since 1970 as a text.</summary>
    public string? lastUpdateAt;

    public DailyAttemptsDto CreateDeepCopy() => new() { currentAmount = currentAmount, lastUpdateAt = lastUpdateAt };
}
