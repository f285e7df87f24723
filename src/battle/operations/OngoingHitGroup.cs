namespace KalnBattle;

/// <summary>The hits that one instruction to deal damage makes.</summary>
public sealed class OngoingHitGroup
{
    public required IEntity Attacker;
    public required IEntity Defender;
    public DamageProfileType DamageProfileType = DamageProfileType.None;
    public AbilityOrEffect AbilityOrEffect;

    /// <summary>Later hits may still be critical.</summary>
    public bool IsCriticalDamageAllowed;

    public bool DidCrit;
    public bool DidBlock;

    /// <summary>Before any of it is transferred, as the health damage.</summary>
    public int TotalDamage;

    public int TotalHealthDamage;
    public int TotalCrits;

    /// <summary>The defender's health when the group was set up; 0 for one that is no unit.</summary>
    public int InitialHealth;

    /// <summary>Hits earned during the group, which run after the others.</summary>
    public int PendingBonusHits;

    /// <summary>What gave the attack more hits, or fewer.</summary>
    public List<DamageBonus>? HitsModifiers;

    /// <summary>Blocks that failed during the attack.</summary>
    public List<EntityId> FailedBlockIds = [];
}
