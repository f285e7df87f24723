namespace KalnBattle;

// The calculations that need no battle: ranged units in melee, and the members of squads.
public partial class DamageCalculations
{
    /// <summary>Whether an enemy stands so close that a ranged attacker has to fight hand to hand.</summary>
    /// <param name="ignoreTrait">Whether attackers that are not ranged are checked too.</param>
    public static bool ShouldApplyRangedInMelee(IEntity attacker, List<IEntity>? attackerTiles, IMatchState state, bool ignoreTrait)
    {
        if (attackerTiles == null || !ignoreTrait && !attacker.HasTrait(UnitTrait.Ranged)) return false;
        foreach (var tile in attackerTiles)
        {
            foreach (var neighbourId in tile.GetComponent<ConnectivityComponent>().NeighbourIds)
            {
                if (state.Get(neighbourId) is not { } neighbour || neighbour.GetUnit(state) is not { } unit) continue;
                if (!unit.IsFriend(attacker, state) && !unit.IsSteppable() && CanMeleeAttackOverElevationDifference(tile, neighbour)
                    && unit.IsTargetable() && unit.IsAlive(state)) return true;
            }
        }
        return false;
    }

    public static bool CanMeleeAttackOverElevationDifference(IEntity attackerTile, IEntity defenderTile) =>
        attackerTile.GetElevationDifference(defenderTile) < 2;

    /// <summary>The health of one member of a squad at full strength. A remainder of the division goes to the first members.</summary>
    public static int GetGroupUnitMemberHealth(int initialHealth, int totalMembers, int memberIndex) =>
        memberIndex < 0 || memberIndex >= totalMembers ? 0
        : initialHealth / totalMembers + (memberIndex < initialHealth % totalMembers ? 1 : 0);

    /// <summary>The number of squad members that are alive at a given health.</summary>
    public static int GetGroupUnitRemainingMemberCount(int initialHealth, int totalMembers, int currentHealth)
    {
        for (int alive = totalMembers; alive > 0; alive--)
        {
            if (GetGroupUnitMaxHealthWithRemainingMembers(initialHealth, totalMembers, alive - 1) < currentHealth) return alive;
        }
        return 0;
    }

    public static int GetGroupUnitMaxHealthWithRemainingMembers(int initialHealth, int totalMembers, int aliveMembers)
    {
        int health = 0;
        for (int index = 0; index < aliveMembers; index++) health += GetGroupUnitMemberHealth(initialHealth, totalMembers, index);
        return health;
    }
}
