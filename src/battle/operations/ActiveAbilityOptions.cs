namespace KalnBattle;

/// <summary>How a unit uses an ability. By default it starts one, and an invalid target is an error.</summary>
public struct ActiveAbilityOptions
{
    public InvalidTargetPolicy? InvalidTargetPolicy;
    public ExecutionType? ExecutionType;

    /// <summary>The ability or effect that used this ability.</summary>
    public AbilityOrEffect? ParentAbilityOrEffect;

    public AbilityOrEffect? TriggerAbilityOrEffect;

    /// <summary>Whether the unit may go on after the use, even if the ability normally ends its turn.</summary>
    public bool SkipEndTurnFlag;

    /// <summary>Whether the ability also runs when the caster has just died.</summary>
    public bool SkipAliveCheck;

    /// <summary>Whether the use does not count as the caster's ability of this turn.</summary>
    public bool SkipAbilityFlag;

    /// <summary>Whether the use may start inside an atomic group.</summary>
    public bool SkipAtomicCheck;

    /// <summary>Replaces the temporary data in the ability's state for this use.</summary>
    public TempData? TempData;
}
