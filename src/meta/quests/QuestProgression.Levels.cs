/*
 * Works out quest levels from one running total of experience that is not reset at a level-up.
 * Progress within a level is the total minus the sum of the levels before it. Reaching the
 * threshold only makes a level-up pending; ClaimPendingQuestLevelUp then raises the level, opens
 * its chest and tells the server.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>Quests and login bonuses give experience. A level is reached when the player has enough of it and claims the level.</summary>
public sealed partial class QuestProgression
{
    private int LevelIndex => GetQuestLevel().ToZeroBasedIndex();

    public int GetQuestXp() => _questProgressionData.GetQuestXp();
    public Level GetQuestLevel() => _questProgressionData.GetPlayerQuestLevel();
    /// <summary>
    /// Gives null for an index outside the list, which is how the methods below notice that no
    /// further level exists.
    /// </summary>
    public XpLevelWithChestDto? GetQuestLevel(int index) => _questsConfig?.levels?.ElementAtOrDefault(index);
    public int GetQuestLevelCount() => _questsConfig?.levels?.Count ?? 0;

    /// <summary>
    /// If the levels need 100 and 200 and the player has 150 in total at index 1, this gives 150 -
    /// 100 = 50. GetXpMissingForLevelUp then gives 200 - 50 = 150, and the absolute threshold is
    /// 300.
    /// </summary>
    public int GetQuestXpForCurrentLevel() =>
        _contract.Require(_questsConfig != null, "Quest config is null!") ? 0 : Math.Max(0, GetQuestXp() - SumOfLevels(LevelIndex));

    public int? GetXpNeededForLevelUp() => GetQuestLevel(LevelIndex)?.xp;
    public int? GetXpMissingForLevelUp() => GetXpNeededForLevelUp() is { } needed ? Math.Max(0, needed - GetQuestXpForCurrentLevel()) : null;
    public int? GetAbsoluteQuestXpNeededForLevelUp() => LevelIndex < GetQuestLevelCount() ? SumOfLevels(LevelIndex + 1) : null;
    private int SumOfLevels(int count) => _questsConfig?.levels?.Take(count).Sum(level => level.xp) ?? 0;

    public ChestId? GetChestIdForNextQuestLevelUp() => GetQuestLevel(LevelIndex)?.chestId;

    /// <summary>
    /// After the last level the threshold is null, and a comparison with null is false, so nothing
    /// is pending.
    /// </summary>
    public bool HasPendingQuestLevelUp() =>
        GetQuestXp() >= GetAbsoluteQuestXpNeededForLevelUp() && _featureUnlocker.CanClaimQuestLevelUp(GetQuestLevel() + 1);

    public LootResult? ClaimPendingQuestLevelUp()
    {
        if (!HasPendingQuestLevelUp())
        {
            AddBreadcrumb("Claim pending quest level-up: no pending quest level up");
            return null;
        }
        AddBreadcrumb("Claim pending quest level-up");
        // Read before the claim, because QuestLevelUp moves the index and the chest of the
        // following level would be found instead.
        ChestId? chestId = GetChestIdForNextQuestLevelUp();
        return _services.Claim(
            random =>
            {
                _questProgressionData.QuestLevelUp();
                // Without a chest the level still rises, but there is no loot.
                return chestId is { } chest ? _productProgression.GetChestLootResult(random, chest, LootSource.Chest) : null;
            },
            (_, seed) => _gameEventService.ClaimQuestLevelUp(seed, _questEvents.ClaimQuestChanges()));
    }

    public IChestTiers GetChestTiers()
    {
        ChestTiers tiers = new();
        // Without levels the configuration or its list may be null, so the loop below must not be
        // reached.
        if (GetQuestLevelCount() == 0) return tiers;
        tiers.TierIndex = LevelIndex;
        foreach (XpLevelWithChestDto level in _questsConfig!.levels!) tiers.AddChestTierData(level.chestId, new());
        return tiers;
    }
}
