namespace KalnBattle;

/// <summary>The entity that carries out a <see cref="PendingAttack"/>.</summary>
public enum PendingAttacker
{
    /// <summary>The owner of the effect attacks. Its targets have marks.</summary>
    Owner,

    /// <summary>The bonded entity attacks. The owner of the effect is the unit or tile that will be struck.</summary>
    BondedEntity,
}
