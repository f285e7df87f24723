namespace KalnClient;

/// <summary>A view of the guild's page. Only the one that is chosen is filled.</summary>
public interface IGuildScreenTab
{
    /// <summary>For a guild that it has not shown yet.</summary>
    void Populate();
    void Activate();

    /// <summary>Something has changed while it is shown.</summary>
    void UpdateUi();
    void Deactivate();

    /// <summary>Forgets the guild.</summary>
    void ResetScreen();
}
