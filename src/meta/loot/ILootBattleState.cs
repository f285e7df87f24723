namespace KalnMeta;

/// <summary>Loot that enemies have dropped during a battle.</summary>
public interface ILootBattleState
{
    /// <summary>The enemies whose loot was drawn, in the order in which they died.</summary>
    List<string> GeneratedNpcLootRewards { get; }
    List<Reward> NpcLootRewards { get; }

    /// <summary>The same rewards, added up by kind.</summary>
    List<Reward> GroupedNpcLootRewards { get; }
    int NpcLootRewardsSeed { get; }
}

/// <summary>Loot of enemies who drop it only once.</summary>
public class InGameLootBattleState : ILootBattleState
{
    public List<string> GeneratedNpcLootRewards { get; set; } = [];
    public List<Reward> NpcLootRewards { get; set; } = [];
    public List<Reward> GroupedNpcLootRewards { get; set; } = [];
    public int NpcLootRewardsSeed { get; set; }
}
