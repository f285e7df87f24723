namespace KalnMeta;

/// <summary>The arena.</summary>
public class PvpProgressionData
{
    public PvpBattleTokenProgressionData BattleTokens = new();

    public virtual IAbstractStaminaProgressionData GetBattleTokenProgressionData() => BattleTokens;
    public void SyncFromPlayerState(PvpPlayerStateDto pvp) => BattleTokens.SyncFromPlayerState(pvp.stamina);

    /// <summary>The battle tokens stay.</summary>
    /// <param name="resetNonSyncedData">Also what no state of the server replaces.</param>
    public void Reset(bool resetNonSyncedData, bool keepLeaguesCache) { }

    public void MigrateIfNeeded(GameConfigDto gameConfig)
    {
        if (BattleTokens.countdownStartedAt == default) BattleTokens.SetFullEnergy(gameConfig.globalValues.pvpMaxStamina);
    }
}
