namespace KalnMeta;

/// <summary>Loot that fell while a battle went on.</summary>
public interface ILootBattleState
{
    /// <summary>The enemies whose loot was rolled, in the order of their deaths.</summary>
    List<string> GeneratedNpcLootRewards { get; }
    List<Reward> NpcLootRewards { get; }

    /// <summary>The same rewards, one of each kind.</summary>
    List<Reward> GroupedNpcLootRewards { get; }
    int NpcLootRewardsSeed { get; }
}
