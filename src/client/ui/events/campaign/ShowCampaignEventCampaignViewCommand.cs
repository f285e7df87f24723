using KalnMeta;

namespace KalnClient;

/// <summary>Remembers the state before a battle or a raid, until the map has shown the changes.</summary>
public sealed class ShowCampaignEventCampaignViewCommand
{
    /// <summary>The state before a battle, from which the map shows the changes.</summary>
    /// <param name="UnlockableBattles">The locked battles that this battle helps to unlock.</param>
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

    /// <summary>Whether the offer for the newly unlocked extremis road was not shown yet. If the player leaves the map too early, it comes later.</summary>
    public bool IsExtremisOfferDue { get; set; }

    /// <summary>Whether the map itself shows unlocked heroes, after the battle's results.</summary>
    public bool ShouldSkipUnitUnlockSequence() => _beforeBattleData != null;

    /// <summary>The battles that the last one has unlocked.</summary>
    /// <param name="battles">The battles in their present state.</param>
    public static List<CampaignEventBattleData> GetBattlesUnlocked(BeforeBattleData before, Dictionary<string, CampaignEventBattleData> battles)
    {
        if (before.Config.BattleId is not { } id || battles.GetValueOrDefault(id)?.State.WasBeaten() != true) return [];
        var waiting = battles.GetUnlockableBattles(id);
        return [.. before.UnlockableBattles.Keys.Where(other => !waiting.ContainsKey(other)).Select(battles.GetValueOrDefault).OfType<CampaignEventBattleData>()];
    }
}
