namespace KalnClient;

// Matches against players who are there
public sealed partial class MenuSystems
{
    public IMenu<SyncPvpOpeningSequence> SyncPvpOpeningSequence { get; set; } = null!;
    public IMenu<SyncPvpBattlePreviewPopup> SyncPvpBattlePreviewPopup { get; set; } = null!;
    public IMenu<SyncPvpFindMatchPopup>? SyncPvpFindMatchPopup { get; set; }

    /// <summary>None before somebody fights live matches.</summary>
    public ILiveMatches LiveMatches { get; set; } = null!;
}
