namespace KalnMeta;

/// <summary>An amount that starts anew every day, such as the attempts left for a battle.</summary>
public class DailyAttemptsDto
{
    public int currentAmount;
    /// <summary>When currentAmount last changed, in milliseconds since 1970 as a text.</summary>
    public string? lastUpdateAt;

    public DailyAttemptsDto CreateDeepCopy() => new() { currentAmount = currentAmount, lastUpdateAt = lastUpdateAt };
}
