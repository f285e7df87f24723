namespace KalnClient;

/// <summary>What the player answered to a popup.</summary>
public enum PopupResult { Dismissed = 0, Accepted = 1 }

/// <summary>Where the player picks an opponent of the arena.</summary>
public interface IPvpDuelScreen
{
    /// <summary>After a chest was claimed.</summary>
    void RefreshAll();
}
