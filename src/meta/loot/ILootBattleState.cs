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

/// <summary>The loot of enemies that give it once.</summary>
public class InGameLootBattleState : ILootBattleState
{
    public List<string> GeneratedNpcLootRewards { get; set; } = [];
    public List<Reward> NpcLootRewards { get; set; } = [];
    public List<Reward> GroupedNpcLootRewards { get; set; } = [];
    public int NpcLootRewardsSeed { get; set; }
}
