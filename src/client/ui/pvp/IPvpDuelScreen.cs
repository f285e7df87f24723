namespace KalnClient;

/// <summary>The player's answer to a popup.</summary>
public enum PopupResult { Dismissed = 0, Accepted = 1 }

/// <summary>The choice of an opponent in the arena.</summary>
public interface IPvpDuelScreen
{
    /// <summary>Updates everything after a chest was claimed.</summary>
    void RefreshAll();
}
