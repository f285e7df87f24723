namespace KalnMeta;

/// <summary>The balls that were drawn from an urn since it was last filled.</summary>
public class UrnOfBallsProgressData
{
    public Dictionary<string, int> savedRolls = [];
}

/// <summary>What has to be remembered from one draw to the next.</summary>
public interface ILootProgressionData
{
    bool HasPendingDraftReward();
    PendingDraftReward? GetNextDraftPendingReward();
    void AddPendingDraftReward(PendingDraftReward reward);
    void ConsumePendingDraftReward();
    SummoningProgressData? GetSummoningProgress();

    /// <summary>The counts themselves, not a copy.</summary>
    Dictionary<string, int> GetMercyMissState();
    int GetMercyMisses(string identifier);
    void AddMercyMiss(string identifier);
    void ResetMercyMisses(string identifier);
    void SetMercyMisses(string identifier, int misses);
    bool HasUrn(string urnName);

    /// <summary>The counts themselves, not a copy; null when there is no such urn.</summary>
    Dictionary<string, int> GetRolls(string urnName);
    void SaveRoll(string urnName, string value);

    /// <summary>Adds draws to those that were made before.</summary>
    void SetRolls(string urnName, string value, int rolls);
    void Clear(string urnName);
    void Reset();
}

public class LootProgressionData : ILootProgressionData, ISavedRecord
{
    public Dictionary<string, UrnOfBallsProgressData> urnOfBalls = [];
    /// <summary>Choices that the player has not made yet, the oldest first.</summary>
    public List<PendingDraftReward> pendingDraftRewards = [];
    public SummoningProgressData? summoningProgress;
    /// <summary>The rolls since the last hit, by name.</summary>
    public Dictionary<string, int> mercyMisses = [];

    public bool HasPendingDraftReward() => pendingDraftRewards.Count > 0;
    public PendingDraftReward? GetNextDraftPendingReward() => pendingDraftRewards.FirstOrDefault();
    public void AddPendingDraftReward(PendingDraftReward reward) => pendingDraftRewards.Add(reward);

    public void ConsumePendingDraftReward()
    {
        if (HasPendingDraftReward()) pendingDraftRewards.RemoveAt(0);
    }

    public SummoningProgressData? GetSummoningProgress() => summoningProgress;

    public Dictionary<string, int> GetMercyMissState() => mercyMisses;
    public int GetMercyMisses(string identifier) => mercyMisses.GetValueOrDefault(identifier);
    public void AddMercyMiss(string identifier) => mercyMisses[identifier] = GetMercyMisses(identifier) + 1;
    public void ResetMercyMisses(string identifier) => mercyMisses[identifier] = 0;
    public void SetMercyMisses(string identifier, int misses) => mercyMisses[identifier] = misses;

    /// <summary>Starts the track of rewards for summons, in games without a server. A player who has one keeps it.</summary>
    public void JoinSummoningProgress(LootConfigDto config)
    {
        if (config.tieredProgressRewards?.ContainsKey(SummoningProgressData.ConfigId) != true) return;
        summoningProgress ??= new()
        {
            rewardComponent = new() { uuid = TieredProgressRewardInstances.SummoningProgressComponentUuid, progressRewardsConfigId = SummoningProgressData.ConfigId }, progress = new(),
        };
    }

    public bool HasUrn(string urnName) => urnOfBalls.ContainsKey(urnName);

    public Dictionary<string, int> GetRolls(string urnName) => urnOfBalls.GetValueOrDefault(urnName)?.savedRolls ?? [];
    public void SaveRoll(string urnName, string value) => SetRolls(urnName, value, 1);

    public void SetRolls(string urnName, string value, int rolls)
    {
        if (rolls <= 0) return;
        if (!urnOfBalls.TryGetValue(urnName, out var urn)) urnOfBalls[urnName] = urn = new();
        urn.savedRolls[value] = urn.savedRolls.GetValueOrDefault(value) + rolls;
    }

    public void Clear(string urnName) => urnOfBalls.GetValueOrDefault(urnName)?.savedRolls.Clear();

    public void Reset()
    {
        urnOfBalls.Clear();
        pendingDraftRewards.Clear();
        summoningProgress = null;
        mercyMisses.Clear();
    }
}
