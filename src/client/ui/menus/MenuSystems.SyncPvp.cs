#nullable disable annotations
namespace KalnClient;

// Matches against players who are there
public sealed partial class MenuSystems
{
    public IMenu<SyncPvpBattleHud> SyncPvpBattleHud { get; set; }
    public IMenu<SyncPvpOpeningSequence> SyncPvpOpeningSequence { get; set; }
    public IMenu<SyncPvpMatchOverSequence> SyncPvpMatchOverSequence { get; set; }
    public IMenu<SyncPvpBattleEndScreen> SyncPvpBattleEndScreen { get; set; }
    public IMenu<SyncPvpEventBattleEndScreen> SyncPvpEventBattleEndScreen { get; set; }
    public IMenu<SyncPvpBattlePreviewPopup> SyncPvpBattlePreviewPopup { get; set; }
    public IMenu<SyncPvpFindMatchPopup> SyncPvpFindMatchPopup { get; set; }

    /// <summary>None before somebody fights live matches.</summary>
    public LiveMatchServices LiveMatches { get; set; }
}
