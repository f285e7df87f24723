namespace KalnMeta;

/// <summary>When the client is to ask the server for a fresh state.</summary>
public interface IRefreshStateProgressionData
{
    DateTime? GetNextStateRefreshTime();
    void SetNextStateRefreshTime(DateTime? nextRefresh);
}

public class RefreshStateProgressionData : IRefreshStateProgressionData, ISavedRecord
{
    public DateTime? nextRefresh;

    public DateTime? GetNextStateRefreshTime() => nextRefresh;
    public void SetNextStateRefreshTime(DateTime? nextRefresh) => this.nextRefresh = nextRefresh;
    public void Reset() => nextRefresh = null;
}
