using KalnMeta;

namespace KalnClient;

/// <summary>Remembers how things stood when a battle or a raid began, until the map has shown what that has changed.</summary>
public sealed class ShowCampaignEventCampaignViewCommand
{
    /// <summary>How things stood when a battle began, so that the map can show what it has changed.</summary>
    /// <param name="UnlockableBattles">Still locked, and this battle helps to open them.</param>
    public sealed record BeforeBattleData(
        CampaignEventBattleConfigData Config,
        int Stars,
        Medal? Medal,
        bool LightningVictoryAchieved,
        Dictionary<string, CampaignEventBattleData> UnlockableBattles,
        TieredProgressRewardsProgress? TieredProgressRewardsProgress,
        bool IsExtremisUnlocked,
        bool WasRaiding);

    private BeforeBattleData? _beforeBattleData;

    public void SaveBeforeBattleData(BeforeBattleData data) => _beforeBattleData = data;
    public BeforeBattleData? GetBeforeBattleData() => _beforeBattleData;
    public void ResetBeforeBattleData() => _beforeBattleData = null;

    /// <summary>The hard road has opened, and nobody has offered yet what helps on it. Whoever taps on before the map has shown all gets to see it later.</summary>
    public bool IsExtremisOfferDue { get; set; }

    /// <summary>The map celebrates new heroes itself, once it has shown how they were won.</summary>
    public bool ShouldSkipUnitUnlockSequence() => _beforeBattleData != null;

    /// <summary>Those that the battle has opened.</summary>
    /// <param name="battles">As they are now.</param>
    public static List<CampaignEventBattleData> GetBattlesUnlocked(BeforeBattleData before, Dictionary<string, CampaignEventBattleData> battles)
    {
        if (before.Config.BattleId is not { } id || battles.GetValueOrDefault(id)?.State.WasBeaten() != true) return [];
        var waiting = battles.GetUnlockableBattles(id);
        return [.. before.UnlockableBattles.Keys.Where(other => !waiting.ContainsKey(other)).Select(battles.GetValueOrDefault).OfType<CampaignEventBattleData>()];
    }
}
