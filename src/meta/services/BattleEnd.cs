using KalnBattle;

namespace KalnMeta;

/// <summary>What every mode learns when a battle is over.</summary>
/// <param name="Xp">What each hero who fought gained.</param>
/// <param name="LootMultiplier">In percent, by the traits of those who are still alive.</param>
/// <param name="IsCheat">A developer has ended it by force.</param>
public sealed record BattleEnd(
    TempBattleData Battle, IBattleStatisticQuery Statistics, List<BattleEndHealthDto> Heroes, List<BattleEndHealthDto> Enemies, Dictionary<string, int> Xp,
    string? Replay = null, int LootMultiplier = 0, bool IsCheat = false)
{
    /// <summary>For the server. Takes what quests and trackers owe it, so it comes after they were told of the battle.</summary>
    /// <param name="loot">Without it the server is told of no rewards, not even that there were none.</param>
    public CompleteLocationParameterHelper TakeReport(
        IQuestEvents questEvents, ITrackerProgression trackerProgression, int seed, LootResult? loot = null, int lootMultiplierPct = 0) => new(
        this, seed, questEvents.ClaimQuestChanges(), trackerProgression.ClaimTrackerChanges(),
        loot == null ? null : [.. loot.Rewards.Select(reward => reward.Reward).OfType<Reward>()], lootMultiplierPct);
}
