namespace KalnClient;

/// <summary>A tab of the guild's page. Only the open tab is filled.</summary>
public interface IGuildScreenTab
{
    /// <summary>Fills the tab for a guild that it has not shown yet.</summary>
    void Populate();
    void Activate();

    /// <summary>Updates the tab after a change while it is open.</summary>
    void UpdateUi();
    void Deactivate();

    /// <summary>Clears everything that belongs to the guild.</summary>
    void ResetScreen();
}
