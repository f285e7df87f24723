namespace KalnMeta;

/// <summary>The steps of the first hours of play that the server was told.</summary>
public interface IUserFunnelData
{
    void AddFunnelStep(string stepId);
    bool ContainsFunnelStep(string stepId);
    bool IsEmpty();

    /// <summary>In the order in which they were sent.</summary>
    IReadOnlyList<string> GetAlreadySentSteps();
    void Reset();
}

public class UserFunnelData : IUserFunnelData, ISavedRecord
{
    public List<string>? alreadySentUserFunnelSteps = [];

    public void AddFunnelStep(string stepId) => EnsureListExists().Add(stepId);
    public bool ContainsFunnelStep(string stepId) => EnsureListExists().Contains(stepId);
    public bool IsEmpty() => !(alreadySentUserFunnelSteps?.Count > 0);

    public IReadOnlyList<string> GetAlreadySentSteps() => EnsureListExists();
    public void Reset() => EnsureListExists().Clear();

    private List<string> EnsureListExists() => alreadySentUserFunnelSteps ??= [];
}
