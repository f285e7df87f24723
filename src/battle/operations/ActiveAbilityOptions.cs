namespace KalnBattle;

/// <summary>How a unit uses an ability. By default it starts one, and a wrong target is an error.</summary>
public struct ActiveAbilityOptions
{
    public InvalidTargetPolicy? InvalidTargetPolicy;
    public ExecutionType? ExecutionType;

    /// <summary>What used this ability.</summary>
    public AbilityOrEffect? ParentAbilityOrEffect;

    public AbilityOrEffect? TriggerAbilityOrEffect;

    /// <summary>The use never ends the unit's turn.</summary>
    public bool SkipEndTurnFlag;

    /// <summary>The ability runs even if the caster died just before.</summary>
    public bool SkipAliveCheck;

    /// <summary>The caster does not count as having used an ability.</summary>
    public bool SkipAbilityFlag;

    /// <summary>Allows a use that starts inside an atomic group.</summary>
    public bool SkipAtomicCheck;

    /// <summary>Replaces the temporary data of the ability's state for this use.</summary>
    public TempData? TempData;
}
