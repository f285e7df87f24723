using KalnBattle;

namespace KalnMeta;

/// <summary>The data that every mode gets when a battle is over.</summary>
/// <param name="Xp">The experience that each hero in the battle has gained.</param>
/// <param name="LootMultiplier">The factor for loot in percent, which follows from the traits of the surviving units.</param>
/// <param name="IsCheat">Whether a developer has ended the battle by force.</param>
public sealed record BattleEnd(
    TempBattleData Battle, IBattleStatisticQuery Statistics, List<BattleEndHealthDto> Heroes, List<BattleEndHealthDto> Enemies, Dictionary<string, int> Xp,
    string? Replay = null, int LootMultiplier = 0, bool IsCheat = false)
{
    /// <summary>Creates the report for the server. It contains the waiting progress of quests and trackers, so they have to be told about the battle before.</summary>
    /// <param name="loot">The loot; null to leave rewards out of the report.</param>
    public CompleteLocationParameterHelper TakeReport(
        IQuestEvents questEvents, ITrackerProgression trackerProgression, int seed, LootResult? loot = null, int lootMultiplierPct = 0) => new(
        this, seed, questEvents.ClaimQuestChanges(), trackerProgression.ClaimTrackerChanges(),
        loot == null ? null : [.. loot.Rewards.Select(reward => reward.Reward).OfType<Reward>()], lootMultiplierPct);
}
