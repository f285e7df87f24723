namespace KalnBattle;

/// <summary>How a unit is killed.</summary>
public struct KillUnitOperationOptions
{
    public static readonly KillUnitOperationOptions ForDefault = default;

    public static readonly KillUnitOperationOptions ForReplaceUnit =
        new() { DeathReason = DamageReason.Ability, IsDirect = true, BlockRevive = true, ForceOverkill = true };

    public static readonly KillUnitOperationOptions ForSteppable =
        new() { DeathReason = DamageReason.Steppable, IsDirect = true, BlockRevive = true };

    /// <summary>The reason for a kill without damage.</summary>
    public DamageReason DeathReason;

    /// <summary>The ability or effect behind the kill.</summary>
    public AbilityOrEffect? Ability;

    /// <summary>Whether the unit is killed without damage.</summary>
    public bool IsDirect;

    public bool BlockRevive;
    public bool ForceOverkill;
}
