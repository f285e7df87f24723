namespace KalnClient;

// Live matches against other players
public sealed partial class MenuSystems
{
    public IMenu<SyncPvpOpeningSequence> SyncPvpOpeningSequence { get; set; } = null!;
    public IMenu<SyncPvpBattlePreviewPopup> SyncPvpBattlePreviewPopup { get; set; } = null!;
    public IMenu<SyncPvpFindMatchPopup>? SyncPvpFindMatchPopup { get; set; }

    /// <summary>Null until the player first plays a live match.</summary>
    public ILiveMatches LiveMatches { get; set; } = null!;
}
