using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>What developers choose for a match in place of the event.</summary>
public sealed class FindSyncPvpMatchOverrides
{
    public SyncPvpRuleSet OverwrittenRuleSet;

    /// <summary>Seconds.</summary>
    public int OverwrittenTurnTime, OverwrittenBankTime;
    public bool OverwrittenFactionWar;
    public string OverwrittenMapId = null!;
    public string? OverwrittenMatchToken;
}

public partial interface IViewCommandExecutor
{
    /// <summary>The last step before a match outside any event: who fights.</summary>
    /// <param name="groupId">Only who names the same is a possible opponent.</param>
    void ShowFakeSyncPvpBattlePreviewPopup(string groupId, bool ignoreBattleVersion, SyncPvpRuleSet ruleset, bool isFactionWar, int turnSeconds, int turnBankSeconds, string mapId);

    /// <summary>Looks for an opponent, and starts the match.</summary>
    /// <param name="overrides">None for a match of the event.</param>
    void ShowFindSyncPvpEventMatchPopup(
        List<IUnitModel> units, IUnitModel? machineOfWar, string groupId, bool ignoreBattleVersion, SyncPvpMatchType matchType, UnitRarity rarityBid, bool supportsMachinesOfWar,
        bool isFactionWar, FindSyncPvpMatchOverrides? overrides = null);

    /// <param name="liveEvent">None outside any event.</param>
    void StartSyncPvpEventMatch(SyncPvpConfiguration syncPvpConfiguration, LiveEventProgressionData? liveEvent);

    /// <summary>Shows who fights whom until both devices are ready.</summary>
    void AnimateShowSyncPvpOpeningSequence(
        string? friendlyName, AvatarData friendlyAvatar, string? enemyName, AvatarData enemyAvatar, bool iAmStarting, SyncPvpMatchType matchType, SyncPvpRuleSet ruleSet, UnitRarity rarity,
        Action onFinishedHiding, bool supportsMachinesOfWar, bool isFactionWar);

    /// <summary>Lets the player choose another picture.</summary>
    void ShowEditAvatar(AvatarData avatar, Action onClosed);
    ChangePlayerNameResult UpdatePlayerName(string name);
    void ShowNotEnoughResourcesPopup(ResourceType resourceType, Action? onGoToShop = null);
    void ShowMessagePopup(string text, Action? onConfirm, bool showCancel);

    /// <summary>The start of the match counts: this device is ready once the players have been shown.</summary>
    void SyncPvpGameStartCompleted();

    /// <summary>For a match that ends before it has begun.</summary>
    void CancelSyncPvpOpeningSequence();
}
