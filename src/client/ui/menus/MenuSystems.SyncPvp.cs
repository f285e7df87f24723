#nullable disable annotations
namespace KalnClient;

// Matches against players who are there
public sealed partial class MenuSystems
{
    public IMenu<SyncPvpBattleHud> SyncPvpBattleHud { get; init; }
    public IMenu<SyncPvpOpeningSequence> SyncPvpOpeningSequence { get; init; }
    public IMenu<SyncPvpMatchOverSequence> SyncPvpMatchOverSequence { get; init; }
    public IMenu<SyncPvpBattleEndScreen> SyncPvpBattleEndScreen { get; init; }
    public IMenu<SyncPvpEventBattleEndScreen> SyncPvpEventBattleEndScreen { get; init; }
    public IMenu<MessagePopup> messagePopup { get; init; }
}
