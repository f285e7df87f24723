using KalnCore;

namespace KalnMeta;

/// <summary>Levels that each end with a chest. The player opens it, which begins the next level.</summary>
public interface IXpLevelWithChestProgression
{
    /// <returns>Null beyond the last level.</returns>
    int? GetXpNeededForLevelUp();

    /// <summary>The experience gained since the level began.</summary>
    int GetXpOfCurrentLevel();

    /// <summary>The chest at the end of the current level. Despite the name of this method, the experience comes from waves, not from quests.</summary>
    /// <returns>None beyond the last level.</returns>
    ChestId? GetChestIdForNextQuestLevelUp();
    bool HasPendingLevelUp();
    Level GetCurrentLevel();

    /// <summary>Ends one level and opens its chest, however much experience there is.</summary>
    LootResult ClaimPendingLevelUp();

    /// <summary>Whether the current level can be completed.</summary>
    bool HasNextLevel();

    /// <summary>The experience needed from the beginning of the first level up to the given one.</summary>
    int GetAccumulatedXpNeededForLevel(Level level);
    void CheatToState(Level level, int accumulatedXp);

    /// <summary>The chests that are still to be won, the next one first.</summary>
    List<ChestId> GetRemainingChests();
}

public sealed class XpLevelWithChestProgression(
    IXpLevelWithChestProgressionData data, MetaServices services, LogTopic logTopic, IProductProgression productProgression, Action<int>? handleOnClaimPendingLevelUp)
    : IXpLevelWithChestProgression
{
    private List<XpLevelWithChestDto> _config = [];

    public void UpdateConfig(List<XpLevelWithChestDto>? levels) => _config = levels ?? [];

    public Level GetCurrentLevel() => data.GetLevel();
    public int GetAccumulatedXp() => data.GetAccumulatedXp();
    public int GetLevelCount() => _config.Count;

    public int? GetXpNeededForLevelUp() => Of(GetCurrentLevel())?.xp;
    public int GetAccumulatedXpNeededForLevel(Level level) => _config.Take(level.ToZeroBasedIndex()).Sum(entry => entry.xp);
    public int? GetAcummulatedXpNeededForLevelUp() =>
        !GetCurrentLevel().IsLocked && HasNextLevel() ? GetAccumulatedXpNeededForLevel(GetCurrentLevel() + 1) : null;
    public int GetXpOfCurrentLevel() => Math.Max(0, GetAccumulatedXp() - GetAccumulatedXpNeededForLevel(GetCurrentLevel()));
    public bool HasPendingLevelUp() => GetAccumulatedXp() >= GetAcummulatedXpNeededForLevelUp();
    public bool HasNextLevel() => HasNextLevel(GetCurrentLevel());
    public bool HasNextLevel(Level level) => level.ToZeroBasedIndex() < GetLevelCount();
    public ChestId? GetChestIdForNextQuestLevelUp() => GetCurrentLevel().IsLocked ? null : Of(GetCurrentLevel())?.chestId;
    public List<ChestId> GetRemainingChests() => [.. _config.Skip(GetCurrentLevel().ToZeroBasedIndex()).Select(entry => entry.chestId)];

    public void AddXpLocally(int amount)
    {
        data.AddXp(amount);
        Save();
    }

    public void CheatToState(Level level, int accumulatedXp)
    {
        data.SetLevel(level);
        data.SetAccumulatedXp(accumulatedXp);
        Save();
    }

    public LootResult ClaimPendingLevelUp()
    {
        if (!HasPendingLevelUp())
        {
            services.Logger.Log(LogLevel.Warning, logTopic, "ClaimPendingLevelUp: No pending level up");
            return LootResult.Empty();
        }
        services.Logger.Log(LogLevel.Debug, logTopic, "ClaimPendingLevelUp: Claim pending level-up");
        if (GetChestIdForNextQuestLevelUp() is not { } chestId || string.IsNullOrEmpty(chestId.GetStringValue()))
        {
            services.Logger.Log(LogLevel.Error, logTopic, "ClaimPendingLevelUp: Couldn't find chest id");
            return LootResult.Empty();
        }
        return services.Claim(
            random =>
            {
                data.LevelUp();
                return productProgression.GetChestLootResult(random, chestId, LootSource.Chest);
            },
            (_, seed) => handleOnClaimPendingLevelUp?.Invoke(seed));
    }

    private XpLevelWithChestDto? Of(Level level) => _config.ElementAtOrDefault(level.ToZeroBasedIndex());
    private void Save() => services.Save.Save(UserProgressionSaveType.All);
}
