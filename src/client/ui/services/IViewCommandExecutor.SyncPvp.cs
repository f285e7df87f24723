using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Settings by which developers replace those of the event for a match.</summary>
public sealed class FindSyncPvpMatchOverrides
{
    public SyncPvpRuleSet OverwrittenRuleSet;

    /// <summary>Seconds</summary>
    public int OverwrittenTurnTime, OverwrittenBankTime;
    public bool OverwrittenFactionWar;
    public string OverwrittenMapId = null!;
    public string? OverwrittenMatchToken;
}

public partial interface IViewCommandExecutor
{
    /// <summary>Lets developers choose the heroes for a match outside any event.</summary>
    /// <param name="groupId">The name of the group. Only players with the same one can be opponents.</param>
    void ShowFakeSyncPvpBattlePreviewPopup(string groupId, bool ignoreBattleVersion, SyncPvpRuleSet ruleset, bool isFactionWar, int turnSeconds, int turnBankSeconds, string mapId);

    /// <summary>Searches for an opponent and starts the match.</summary>
    /// <param name="overrides">The developers' settings; null for a match of the event.</param>
    void ShowFindSyncPvpEventMatchPopup(
        List<IUnitModel> units, IUnitModel? machineOfWar, string groupId, bool ignoreBattleVersion, SyncPvpMatchType matchType, UnitRarity rarityBid, bool supportsMachinesOfWar,
        bool isFactionWar, FindSyncPvpMatchOverrides? overrides = null);

    /// <param name="liveEvent">The event; null for a match outside any event.</param>
    void StartSyncPvpEventMatch(SyncPvpConfiguration syncPvpConfiguration, LiveEventProgressionData? liveEvent);

    /// <summary>Shows both players until both devices are ready.</summary>
    void AnimateShowSyncPvpOpeningSequence(
        string? friendlyName, AvatarData friendlyAvatar, string? enemyName, AvatarData enemyAvatar, bool iAmStarting, SyncPvpMatchType matchType, SyncPvpRuleSet ruleSet, UnitRarity rarity,
        Action onFinishedHiding, bool supportsMachinesOfWar, bool isFactionWar);

    /// <summary>Lets the player choose another picture.</summary>
    void ShowEditAvatar(AvatarData avatar, Action onClosed);
    ChangePlayerNameResult UpdatePlayerName(string name);
    void ShowNotEnoughResourcesPopup(ResourceType resourceType, Action? onGoToShop = null);
    void ShowMessagePopup(string text, Action? onConfirm, bool showCancel);

    /// <summary>Tells that the start of the match was processed. This device is ready as soon as the players have been shown.</summary>
    void SyncPvpGameStartCompleted();

    /// <summary>Ends the opening sequence of a match that has ended before its beginning.</summary>
    void CancelSyncPvpOpeningSequence();
}
