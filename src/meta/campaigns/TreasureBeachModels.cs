namespace KalnMeta;

public interface ITreasureBeachTierModel
{
    int Index { get; }
    TreasureBeachStatus Status { get; }
    string? UnlockTeaserHeroId { get; }
    List<ITreasureBeachBattleModel> Battles { get; }
}

public interface ITreasureBeachBattleModel
{
    int Index { get; }
    int TierIndex { get; }
    int TrackIndex { get; }
    TreasureBeachStatus Status { get; }
    List<ITreasureBeachWaveModel> Waves { get; }

    /// <summary>The number of turns in one attempt.</summary>
    int Turns { get; }

    /// <summary>The damage that all attempts together have to deal.</summary>
    int Health { get; }
    int DamageDealt { get; }
    string GrandAlliance { get; }
}

/// <summary>Enemies that come together.</summary>
public interface ITreasureBeachWaveModel
{
    List<TreasureBeachEnemyModel> Enemies { get; }
}

public sealed record TreasureBeachTierModel(int Index, TreasureBeachStatus Status, string? UnlockTeaserHeroId, List<ITreasureBeachBattleModel> Battles)
    : ITreasureBeachTierModel;

public sealed record TreasureBeachBattleModel(
    int Index, int TierIndex, int TrackIndex, TreasureBeachStatus Status, List<ITreasureBeachWaveModel> Waves, int Turns, int Health, int DamageDealt,
    string GrandAlliance) : ITreasureBeachBattleModel;

public sealed record TreasureBeachWaveModel(int Round, List<TreasureBeachEnemyModel> Enemies) : ITreasureBeachWaveModel;

/// <param name="ConfigUnitId">The unit's id in the configuration.</param>
public sealed record TreasureBeachEnemyModel(string ConfigUnitId, IUnitModel Model);

/// <summary>The loot of enemies that was rolled in this battle; it is rolled whenever an enemy is killed.</summary>
public class TreasureBeachBattleState : ILootBattleState
{
    public List<string> GeneratedNpcLootRewards { get; set; } = [];
    public List<Reward> NpcLootRewards { get; set; } = [];
    public List<Reward> GroupedNpcLootRewards { get; set; } = [];
    public int NpcLootRewardsSeed { get; set; }
}
