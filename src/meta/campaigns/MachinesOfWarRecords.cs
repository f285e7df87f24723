using KalnBattle;

namespace KalnMeta;

public record MachineOfWarMapNode(int NodeIndex, MapNodeType MapNodeType);

public record BattleChest(ChestId ChestId, string? ChestType, bool Collected) : IViewMapNodeConfig;

public record MachineOfWarBattleConfig(LinearBattleLevelConfigurationDto? LevelConfiguration, CampaignBattleType CampaignBattleType, int NodeIndex) : IViewMapNodeConfig;

/// <param name="UnitAmount">How many heroes the player chooses for it; null or 0 for all.</param>
/// <param name="Stacks">Whether it gets stronger each time it is taken.</param>
public record MachineOfWarEnhancementConfig(MachineOfWarEventEnhancementType Type, int? UnitAmount, string? AbilityId, bool Stacks, string? EnhancementId) : IViewMapNodeConfig
{
    public TriggeredAbilityType? GetTriggeredAbilityType() =>
        AbilityId != null && Enum.IsDefined(typeof(TriggeredAbilityType), AbilityId) ? Enum.Parse<TriggeredAbilityType>(AbilityId) : null;
}

public record MachineOfWarBattleState(BattleLevelProgressDto BattleLevelProgress, MachineOfWarMapNodeState MapNodeState) : IViewMapNodeState;

public record MachineOfWarChestState(BattleChest BattleChest, MachineOfWarMapNodeState MapNodeState) : IViewMapNodeState;

public record MachineOfWarEnhancementState(MachineOfWarMapNodeState MapNodeState) : IViewMapNodeState;

/// <summary>An enhancement that lasts for the rest of the run.</summary>
public record MachineOfWarActiveEnhancement(MachineOfWarEnhancementConfig Config, int Stack, List<string>? Units)
{
    public int Stack { get; set; } = Stack;
    /// <summary>The heroes who have the enhancement; null for all.</summary>
    public List<string>? Units { get; set; } = Units;
}
