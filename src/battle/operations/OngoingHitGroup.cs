namespace KalnBattle;

/// <summary>The series of hits that one damage operation deals.</summary>
public sealed class OngoingHitGroup
{
    public required IEntity Attacker;
    public required IEntity Defender;
    public DamageProfileType DamageProfileType = DamageProfileType.None;
    public AbilityOrEffect AbilityOrEffect;

    /// <summary>Whether later hits may still be critical.</summary>
    public bool IsCriticalDamageAllowed;

    public bool DidCrit;
    public bool DidBlock;

    /// <summary>The damage before any of it is transferred to others. The health damage counts in the same way.</summary>
    public int TotalDamage;

    public int TotalHealthDamage;
    public int TotalCrits;

    /// <summary>The defender's health before the first hit; 0 when it is no unit.</summary>
    public int InitialHealth;

    /// <summary>The bonus hits earned during the series, which follow at its end.</summary>
    public int PendingBonusHits;

    /// <summary>The effects that gave the attack more or fewer hits.</summary>
    public List<DamageBonus>? HitsModifiers;

    /// <summary>The blocks that failed during the attack.</summary>
    public List<EntityId> FailedBlockIds = [];
}
