/*
 * Answers whether the account is suspended by asking the suspension data at each call.
 */
namespace KalnMeta;

/// <summary>Whether the account is suspended.</summary>
public interface ISuspensionProgression
{
    bool IsSuspended();
}

public class SuspensionProgression(ISuspensionProgressionData data) : ISuspensionProgression
{
    public bool IsSuspended() => data.GetIsSuspended();
}
