using KalnBattle;
using KalnCore;

namespace KalnMeta;

public interface IRewardsProvider
{
    /// <summary>Returns the rewards that were given since the last call, so that the server can compare them.</summary>
    List<Reward> FlushRewards();
}

/// <summary>Gives rewards to the player.</summary>
public interface ILootProgression : IRewardsProvider
{
    bool HasPendingDraft();
    PendingDraftReward? GetNextPendingDraft();
    void ConsumePendingDraftReward();

    void AddRollLocally(string urnName, string rolledValue);
    Dictionary<string, int> GetRolls(string urnName);
    int GetCurrentIndexOfHardcodedDrop(string dropTableId);
    void IncrementIndexOfHardcodedDrop(string dropTableId);
    void ClearUrnLocally(string urnName);

    RewardResult ApplyReward(Reward reward, bool applyBonuses, LootSource lootSource);

    /// <returns>Whether a reward would have no effect, because the player has it for good or its event is not there. Then nobody should pay for it.</returns>
    bool WouldGiveNothing(Reward reward, LiveEventId? liveEventId = null);
    List<string> GetEligibleUnits();
    PossibleReward CalculatePossibleReward(
        string productIdOrTable, LootSource lootSource, IAdditionalLootSourceData? additionalLootSourceData, LiveEventId? liveEventId);
    List<Reward> GenerateRewardsFromNpcLootLocally(IRandomGenerator random, string unitIdWithLevel, IBreadcrumbLogger? breadcrumbLogger);

    /// <summary>Draws rewards and gives them to the player.</summary>
    LootResult ProcessRewardsLocally(
        IRandomGenerator random, List<Loot> loots, ICollection<LootBonus>? lootBonusesToApply, IBreadcrumbLogger? breadcrumbLogger, LootSource lootSource,
        LiveEventId? liveEventId);
    LootResult ProcessRewardsLocally(List<Reward>? rewards, LootSource lootSource, ICollection<LootBonus>? lootBonusesToApply, bool applyBonuses);

    /// <inheritdoc cref="ProcessRewardsLocally(IRandomGenerator, List{Loot}, ICollection{LootBonus}?, IBreadcrumbLogger?, LootSource, LiveEventId?)"/>
    DetailedLootResult ProcessRewardsLocallyDetailed(
        IRandomGenerator random, List<Loot> loots, ICollection<LootBonus>? lootBonusesToApply, IBreadcrumbLogger? breadcrumbLogger, LootSource lootSource,
        LiveEventId? liveEventId);
    LootResult ProcessBattleRewardsLocally(
        GameMode gameMode, IRandomGenerator random, List<Loot> loots, bool hasLightningVictory, int traitBasedLootMultiplier, LootSource lootSource,
        LiveEventId? liveEventId);
    LootResult ProcessBattleRewardsLocally(
        GameMode gameMode, List<Reward> rewards, LootSource lootSource, bool hasLightningVictory, int traitBasedLootMultiplier);
    LootResult ProcessRewardLocally(Reward reward, LootSource lootSource);

    Reward GetReward(string rewardId, int amount);
    DropTableInfo GetDropTableInfo(string dropTableId);
    DropTableType GetDropTableType(string dropTableId);
    bool IsDropTable(string possibleDropTableId);
    DetailedRewardResult DivideRewards(List<Reward> rewards);
    List<Reward> ResolveDroptableRewards(List<Reward> rewards, IRandomGenerator random, IBreadcrumbLogger? breadcrumbLogger);

    /// <summary>Adds bonuses to the amounts that screens show; the result of giving a reward does not contain them.</summary>
    LootResult AddResourceBonusAmount(LootResult lootResult, LootSource lootSource);
    LootResult AddRewardBonusAmount(LootResult lootResult, LootSource lootSource);

    SummoningProgressData? GetSummoningProgress();
    int GetMercyMisses(string mercyStateIdentifier);
    void ResetMercyMisses(string mercyStateIdentifier);
    void AddMercyMiss(string mercyStateIdentifier);
    Dictionary<string, int> GetMercyMissState();
    void SetMercyMisses(string mercyStateIdentifier, int misses);
    void CheatSetMercyState(string mercyKey, int misses);
    string? GetDropTableLocaKey(string dropTableId);

    /// <summary>The icon of a drop table; null if its name already tells what it gives.</summary>
    string? GetDropTableIcon(string dropTableId);
}
