namespace KalnMeta;

/// <summary>Rewards of the guild boss that wait, and the attempts left.</summary>
public class GuildBossProgressionData
{
    public GuildBossDto? guildProgressionPlayerState = new();
    public GuildBossBattleTokenProgressionData? bombTokens;
    public GuildBossBattleTokenProgressionData? battleTokens;

    public event Action? OnSyncedLevelsFromPlayerState;

    public void SyncFromPlayerState(GuildBossDto? guildBoss)
    {
        guildProgressionPlayerState = guildBoss;
        if (guildBoss == null) return;
        battleTokens?.SyncFromPlayerState(guildBoss.attempts);
        bombTokens?.SyncFromPlayerState(guildBoss.bombAttempts);
        OnSyncedLevelsFromPlayerState?.Invoke();
    }

    public void Reset() => guildProgressionPlayerState = new();
}
