namespace KalnBattle;

/// <summary>Who strikes a <see cref="PendingAttack"/>.</summary>
public enum PendingAttacker
{
    /// <summary>The effect sits on the attacker, and marks tell whom it strikes.</summary>
    Owner,

    /// <summary>The effect sits on the one who will be struck, or on a tile, bonded to the attacker.</summary>
    BondedEntity,
}
