namespace KalnBattle;

/// <summary>How a unit is killed.</summary>
public struct KillUnitOperationOptions
{
    public static readonly KillUnitOperationOptions ForDefault = default;

    public static readonly KillUnitOperationOptions ForReplaceUnit =
        new() { DeathReason = DamageReason.Ability, IsDirect = true, BlockRevive = true, ForceOverkill = true };

    public static readonly KillUnitOperationOptions ForSteppable =
        new() { DeathReason = DamageReason.Steppable, IsDirect = true, BlockRevive = true };

    /// <summary>Why the unit dies when it is killed directly.</summary>
    public DamageReason DeathReason;

    /// <summary>What is behind the kill.</summary>
    public AbilityOrEffect? Ability;

    /// <summary>A kill without damage.</summary>
    public bool IsDirect;

    public bool BlockRevive;
    public bool ForceOverkill;
}
